#include "portal/app/home/start_prompts.h"

#include "portal/api/client_version.h"
#include "portal/api/endpoints/app_config.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/session_notice.h"
#include "portal/app/home/app_upgrade.h"
#include "portal/app/home/game_notices.h"
#include "portal/app/home/remote_config.h"
#include "portal/app/home/web_page.h"
#include "portal/app/views/dialogs.h"
#include "portal/app/views/web_links.h"
#include "portal/login/logout.h"
#include "portal/login/user_data.h"
#include "portal/login/user_state.h"

namespace portal {
namespace {

constexpr auto landscapeKey = "rj_show_land_scape_dialog";
constexpr auto usualNotes = "本次更新：\n- 问题修复及性能优化\n- 改进用户使用体验";

enum NoticeType { TextNotice = 1, UpdateNotice = 2, LinkNotice = 3 };

bool updateOpen = false;    // the update's dialog shows
bool expiryPending = false; // the session ended meanwhile

bool hasContent(const AppNoticeConfig& notice)
{
    const Num type = notice.type.value_or(0);
    const auto& needed = type == TextNotice ? notice.notice : notice.url;
    return type >= TextNotice && type <= LinkNotice && !needed.value_or("").isEmpty();
}

class AppNoticeLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QString text READ text CONSTANT)
    Q_PROPERTY(QString mainText READ mainText CONSTANT)
    Q_PROPERTY(QString secondText READ secondText CONSTANT)
public:
    explicit AppNoticeLogic(AppNoticeConfig notice) : m_notice(std::move(notice)) {}

    QString text() const { return m_notice.notice.value_or(""); }
    QString mainText() const { return isLink() ? "去看看" : "我知道了"; }
    QString secondText() const { return isLink() && m_notice.isClose == 1 ? "下次再说" : ""; }
    Q_INVOKABLE void choose(int button)
    {
        if (button == int(Choice::Main) && isLink())
            launchExternal(*m_notice.url);
        close(true);
    }

private:
    bool isLink() const { return m_notice.type == LinkNotice; }

    AppNoticeConfig m_notice;
};

// False when the user sent an update into the background: nothing more is asked then.
Task<bool> showAppNoticeIfAny()
{
    static std::optional<AppNoticeConfig> known; // one answer does for the whole run
    if (!known) {
        const auto reply = co_await api(ep::getNoticeConfig);
        known = reply.entity;
        QObject::connect(&app().clock, &QObject::destroyed, [] { known.reset(); });
    }
    if (!known || !hasContent(*known))
        co_return true;
    const AppNoticeConfig notice = *known;
    co_await router().mainScreenOnTop();
    if (notice.type == UpdateNotice) {
        const QString title = "更新公告";
        const QString message = notice.notice.value_or("").isEmpty() ? QString(usualNotes) : *notice.notice;
        const bool forced = notice.isClose == 0;
        const QString address = *notice.url;
        const bool goesOn = co_await showAppUpdateDialog(title, message, address, forced);
        co_return goesOn;
    }
    ShowOptions options;
    options.kind = PageKind::Dialog;
    options.dismissable = false;
    const auto logic = std::make_shared<AppNoticeLogic>(notice);
    const QFuture<QVariant> closed = router().show("app/home/AppNoticeDialog.qml", logic, options)->result();
    co_await closed;
    co_return true;
}

// Whether there is a newer version that the user hasn't put off.
Task<bool> findUpdate()
{
    const ClientVersionInfo& published = clientVersion();
    if (!published.ver || app().globals.buildNumber >= *published.ver)
        co_return false;
    const int package = int(app().config.packageType);
    const int masterPackage = published.MasterPackageId;
    const auto reply = co_await api(ep::getVersionUpdateContent, package, masterPackage);
    const QString notes = reply.entity ? reply.entity->content.value_or(usualNotes) : QString(usualNotes);
    appUpgradeService().releaseNotes = notes;
    co_return !notes.isEmpty() && isUpdatePromptDue();
}

class LandscapePicture : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QString url READ url CONSTANT)
public:
    QString url() const { return remoteConfig().haoSoufuMap; }
};

Task<> showLandscapeTip()
{
    if (!app().prefs.getBool(landscapeKey, true))
        co_return;
    co_await router().mainScreenOnTop();
    DialogText text;
    text.title = "横屏提示";
    text.message = "竖屏选服，横屏激战，三端互通！";
    text.mainText = "去找服";
    text.content = "app/home/LandscapePicture.qml";
    text.contentLogic = std::make_shared<LandscapePicture>();
    DialogPicture picture;
    picture.name = "alert_land_scape_top";
    picture.centred = true;
    picture.closesOutside = true;
    const Choice choice = co_await showPictureDialog(text, picture);
    if (choice == Choice::Main)
        app().prefs.setBool(landscapeKey, false);
}

// The first piece of news that this device hasn't shown.
Task<> showNewestNotice()
{
    const auto& group = userState().loggerConfig;
    if (!app().config.isCommon() || (group && !group->displayFlag.value_or(true)))
        co_return;
    co_await loadLatestNotices();
    const List<ActivityInfo>& notices = userState().latestNotices;
    const auto isNews = [](const ActivityInfo& notice) {
        return !notice.activity.value_or("").isEmpty() && isUnread(notice);
    };
    const auto news = std::ranges::find_if(notices, isNews);
    if (news == notices.end())
        co_return;
    const Num id = news->id.value_or(0);
    co_await router().mainScreenOnTop();
    co_await showNoticeDialog(id);
}

// The server no longer knows the session: logs out, says so and leads to the login page. Ends when the user has read
// it.
Task<> showLoginExpiredDialog()
{
    const auto& user = userState().user;
    const QVariantMap arguments{{"userName", user ? user->userName.value_or("") : ""}};
    const Answer<bool> led;
    sessionNotice = led.future();
    logout();
    co_await tell("账号登录已失效，需重新登录");
    if (const auto shop = openWebPageOn(app().settings.text("sessionWebHosts").split(';', Qt::SkipEmptyParts)))
        shop->replaceWith("/login_screen", arguments);
    else
        router().open("/login_screen", {.arguments = arguments});
    led.give(true);
}

} // namespace

Task<> runStartPrompts()
{
    const bool goesOn = co_await showAppNoticeIfAny();
    if (!goesOn)
        co_return;
    const bool isOld = co_await findUpdate();
    if (!isOld) {
        co_await showLandscapeTip();
    } else {
        co_await router().mainScreenOnTop();
        updateOpen = true;
        co_await showNewVersionDialog();
        updateOpen = false;
        if (std::exchange(expiryPending, false))
            co_await showLoginExpiredDialog();
    }
    co_await showNewestNotice();
}

Task<> tellSessionExpired()
{
    if (updateOpen)
        expiryPending = true;
    else
        co_await showLoginExpiredDialog();
}

} // namespace portal

#include "start_prompts.moc"

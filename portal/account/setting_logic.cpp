#include "portal/account/setting_logic.h"

#include "portal/account/cache_folder.h"
#include "portal/api/endpoints/app_config.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"
#include "portal/app/home/app_upgrade.h"
#include "portal/app/home/theme_download.h"
#include "portal/app/theme/theme_util.h"
#include "portal/app/views/dialogs.h"
#include "portal/login/account_risk.h"
#include "portal/login/album.h"
#include "portal/login/logout.h"

#include <nlohmann/json.hpp>

#include <QBuffer>
#include <QImage>

namespace portal {
namespace {

QString cacheFolder()
{
    return app().globals.localPath("/res/extra/");
}

void offerNewVersion()
{
    if (appUpgradeService().releaseNotes.isEmpty()) {
        showToast("已经是最新版本");
        return;
    }
    spawn(nullptr, [] { return []() -> Task<> { co_await showNewVersionDialog(); }(); });
}

// Whether this launcher can show a dark skin that needs a newer one. If not, offers the update.
Task<bool> supportsDarkMode(int neededPackage)
{
    if (app().config.masterPackageId >= neededPackage)
        co_return true;
    DialogText text;
    text.message = "当前登录器版本不支持使用深色模式，请您先升级后再进行模式切换";
    text.mainText = "以后再说";
    text.secondText = "立即更新";
    const Choice choice = co_await showCommonDialog(text);
    if (choice == Choice::Second)
        offerNewVersion();
    co_return false;
}

class ThemeModeLogic : public PageLogic {
    Q_OBJECT
public:
    Q_INVOKABLE void choose(bool dark)
    {
        if (dark != theme().isDarkMode())
            theme().setMode(dark ? RJThemeMode::DARK_MODE : RJThemeMode::LIGHT_MODE);
    }
};

} // namespace

void SettingLogic::onInit()
{
    on<LoginStateChangeEvent>([this](const LoginStateChangeEvent&) { emit userChanged(); });
    on<ThemeChangedEvent>([this](const ThemeChangedEvent&) { emit themeChanged(); });
}

void SettingLogic::onReady()
{
    spawn([this] { return measureCache(); });
}

bool SettingLogic::profileRisk() const
{
    return hasSecurityRisk();
}

bool SettingLogic::switchesTheme() const
{
    return !app().config.isQwyMulti();
}

QString SettingLogic::themeText() const
{
    if (!theme().hasSkin())
        return "深色模式/浅色模式";
    return theme().isDarkMode() ? "切换为浅色模式" : "切换为深色模式";
}

QString SettingLogic::cacheText() const
{
    return formatMegabytes(m_cacheSize) + "M";
}

QString SettingLogic::playerGroup() const
{
    return app().config.isKwzMulti() ? app().settings.text("playerGroup") : QString();
}

QString SettingLogic::versionText() const
{
    const QString& version = app().globals.version;
    const qsizetype lastDot = version.lastIndexOf('.');
    return "当前版本" + (lastDot > 0 ? version.left(lastDot) : version);
}

bool SettingLogic::hasOfficialAccount() const
{
    return app().config.isKwzMulti();
}

Task<> SettingLogic::measureCache()
{
    const QFuture<qint64> size = folderSize(cacheFolder());
    m_cacheSize = co_await size;
    emit cacheChanged();
}

void SettingLogic::clearCache()
{
    if (!std::exchange(m_clearing, true))
        spawn([this] { return deleteCache(); });
}

Task<> SettingLogic::deleteCache()
{
    const auto busy = showBusyDialog();
    const auto ended = qScopeGuard([this, busy] {
        busy->close();
        m_clearing = false;
        qInfo("清理成功");
    });
    const QFuture<qint64> size = folderSize(cacheFolder());
    const qint64 found = co_await size;
    if (found == 0)
        co_return;
    try {
        const QFuture<bool> deleted = deleteFolder(cacheFolder());
        co_await deleted;
        m_cacheSize = 0;
        emit cacheChanged();
        showToast("清除缓存成功");
    } catch (const std::exception& error) {
        qInfo("the cache isn't cleared: %s", error.what());
        showToast("清除缓存失败");
    }
}

void SettingLogic::toggleTheme()
{
    throttleTap([this] { spawn([this] { return switchTheme(); }); });
}

// A dark skin pack belongs to the dark mode; light needs none.
Task<> SettingLogic::switchTheme()
{
    if (theme().isDarkMode()) {
        theme().setMode(RJThemeMode::LIGHT_MODE);
        showToast("切换成功");
        co_return;
    }
    if (!theme().skinMatchesApp()) {
        const auto pack = co_await askForThemePack();
        if (!pack) {
            showToast("获取主题有误，请重试");
            co_return;
        }
        if (!isThemeSkinCurrent(pack->md5.value_or(""))) {
            const int neededPackage = pack->andVersionNum.value_or("0").toInt();
            const bool isSupported = co_await supportsDarkMode(neededPackage);
            if (!isSupported)
                co_return;
            const bool hasSkin = theme().hasSkin();
            co_await showThemeSwitchDialog(*pack, hasSkin); // switches by itself
            if (theme().isDarkMode())
                showToast("切换成功");
            co_return;
        }
    }
    theme().setMode(RJThemeMode::DARK_MODE);
    showToast("切换成功");
}

// The host opens the messenger with it, or not.
void SettingLogic::joinPlayerGroup()
{
    const auto setting = [](const char* name) { return app().settings.text(name).toStdString(); };
    const OrderedJson group{{"qqNumber", setting("playerGroup")},
                            {"qqKey", setting("playerGroupKey")},
                            {"qqKeyAndroid", setting("playerGroupKeyAndroid")}};
    const QVariant argument = QString::fromStdString(group.dump());
    spawn([argument] {
        return [](QVariant text) -> Task<> { co_await app().bridge.call("joinQQGroup", text); }(argument);
    });
}

void SettingLogic::checkVersion()
{
    offerNewVersion();
}

void SettingLogic::askLogout()
{
    spawn([this] { return showLogoutPrompt([this] { open("/replace_account_screen"); }); });
}

void SettingLogic::saveOfficialCode()
{
    spawn([this] { return saveCode(); });
}

Task<> SettingLogic::saveCode()
{
    const QString source = theme().url("kwz_multi_or_code", "png", theme().isDarkMode()).path();
    QByteArray picture;
    QBuffer buffer(&picture);
    QImage(':' + source).save(&buffer, "PNG");
    const QString name = "wechat_or_code";
    const bool isSaved = co_await saveToAlbum(picture, name);
    showToast(isSaved ? "保存成功" : "保存失败");
}

void showThemeModeSheet()
{
    ShowOptions options;
    options.kind = PageKind::Sheet;
    router().show("account/ThemeModeSheet.qml", std::make_shared<ThemeModeLogic>(), options);
}

} // namespace portal

#include "setting_logic.moc"

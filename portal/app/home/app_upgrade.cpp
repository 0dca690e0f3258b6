#include "portal/app/home/app_upgrade.h"

#include "portal/api/client_version.h"
#include "portal/api/downloads.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/device.h"
#include "portal/app/core/helpers.h"
#include "portal/app/views/dialogs.h"
#include "portal/app/views/permissions.h"

#include <QFile>
#include <QFileInfo>

namespace portal {
namespace {

constexpr auto postponedKey = "RJ_UPDATE_APP_DATETIME";

// The update's dialog, while it shows.
std::weak_ptr<Dialog>& updateDialog()
{
    static std::weak_ptr<Dialog> dialog;
    return dialog;
}

// Named after the address, the version and the agent, so that a complete package is found again.
QString packagePath(const QString& folder, const QString& address)
{
    QString name = address.section('?', 0, 0).section('/', -1);
    if (name.contains('.'))
        name.truncate(name.lastIndexOf('.'));
    const auto isOdd = [](QChar c) { return !c.isLetterOrNumber() && !QString("._-").contains(c); };
    std::ranges::replace_if(name, isOdd, QChar('_'));
    return QString("%1/veltor/%2_%3_%4.apk")
        .arg(folder, name, QString::number(clientVersion().ver.value_or(0)), app().host.subAgentId);
}

} // namespace

AppUpgradeService& appUpgradeService()
{
    static AppUpgradeService service;
    return service;
}

void AppUpgradeService::set(DownloadAppState state, double progress)
{
    if (state == m_state && progress == m_progress)
        return;
    m_state = state;
    m_progress = progress;
    emit changed();
}

Task<> AppUpgradeService::startUpgrade(QString address, bool forced)
{
    if (m_state == DownloadAppState::Downloading) {
        qInfo("AppUpgradeService is downloading now~~~~~~~~~~~~~~~ ");
        co_return;
    }
    const CancelToken cancel = m_cancel = CancelToken();
    set(DownloadAppState::Downloading, 0);
    const auto ended = qScopeGuard([this, &cancel] {
        if (!cancel.cancelled() && m_state == DownloadAppState::Downloading)
            set(DownloadAppState::NotStart, 0);
    });
    const bool mayStore = co_await ensurePermission();
    const NetworkKind network = co_await readNetworkKind();
    if (cancel.cancelled())
        co_return;
    const QString noPermission = "当前无权限, 请确保您的储存权限";
    const QString noNetwork = "当前无网络, 请确保您的网络处于可用状态";
    if (!mayStore) {
        co_await tell(noPermission, "好的");
        co_return;
    }
    if (network == NetworkKind::NO_NET) {
        co_await tell(noNetwork, "好的");
        co_return;
    }
    if (network == NetworkKind::MOBILE && !forced) {
        const bool agreed = co_await confirm("当前非wifi状态, 是否继续下载?", "取消", "确定");
        if (!agreed)
            co_return;
    }
    co_await downloadWithRetry(address, forced, cancel);
}

Task<> AppUpgradeService::downloadWithRetry(QString address, bool forced, CancelToken cancel)
{
    while (true) {
        const bool isDone = co_await downloadAndInstall(address, cancel);
        if (isDone || cancel.cancelled())
            co_return;
        set(DownloadAppState::NotStart, 0);
        DialogText text;
        text.message = "网络异常, 更新失败，请重试！";
        text.mainText = forced ? "重试" : "以后再说";
        text.secondText = forced ? "" : "重试";
        const Choice again = forced ? Choice::Main : Choice::Second;
        const Choice choice = co_await showCommonDialog(text);
        if (choice == again) {
            set(DownloadAppState::Downloading, 0);
            continue;
        }
        if (const auto dialog = updateDialog().lock())
            dialog->close(int(Choice::Second));
        co_return;
    }
}

Task<bool> AppUpgradeService::downloadAndInstall(QString address, CancelToken cancel)
{
    try {
        const QVariant folder = co_await app().bridge.call("getExternalStorageDirectory");
        const QString path = packagePath(folder.toString(), address);
        const qint64 length = co_await FileDownloader::headContentLength(address, cancel);
        qInfo("savePath--->%s  downloadLength--->%lld", qUtf8Printable(path), length);
        const QFileInfo known(path);
        if (known.exists() && known.size() > 0 && known.size() == length) {
            const bool isInstalled = co_await install(path);
            if (isInstalled || cancel.cancelled())
                co_return isInstalled;
        }
        set(DownloadAppState::Downloading, 0);
        DownloadOptions options;
        options.receiveMs = largeFileMs;
        options.cancel = cancel;
        options.progress = [this, cancel](qint64 received, qint64 total) {
            const double fraction = total > 0 ? std::clamp(double(received) / double(total), 0.0, 1.0) : 0;
            if (!cancel.cancelled())
                set(DownloadAppState::Downloading, fraction);
        };
        const bool isThere = co_await FileDownloader::download(address, path, options);
        if (!isThere) {
            qInfo("download apk error:");
            co_return false;
        }
        qInfo("download apk success");
        const bool isInstalled = co_await install(path);
        co_return isInstalled;
    } catch (const std::exception& error) {
        qInfo("download apk exception: %s", error.what());
    }
    co_return false;
}

// The host refuses a package that isn't the publisher's, or was changed on the way. Such a one is worth nothing.
Task<bool> AppUpgradeService::install(QString path)
{
    set(DownloadAppState::Finish, 1);
    app().prefs.setBool("RJ_APP_IS_UPGRADE", true);
    const QVariant argument = path;
    const QVariant answer = co_await app().bridge.call("installApp", argument);
    if (!answer.toBool()) {
        qInfo("the host refused %s", qUtf8Printable(path));
        QFile::remove(path);
    }
    co_return answer.toBool();
}

void AppUpgradeService::cancelUpgrade()
{
    m_cancel.cancel("cancel");
    set(DownloadAppState::NotStart, 0);
    app().prefs.setString(postponedKey, app().clock.now().toString(Qt::ISODateWithMs));
}

bool isUpdatePromptDue()
{
    constexpr int restDays = 7;
    if (!app().prefs.containsKey(postponedKey))
        return true;
    const QDateTime postponed = readDate(app().prefs.getString(postponedKey));
    return postponed.isValid() && postponed.addDays(restDays) < app().clock.now();
}

namespace {

// The progress inside the dialog, from the first tap on.
class UpdatePanel : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(bool shown MEMBER m_shown NOTIFY changed)
    Q_PROPERTY(double progress READ progress NOTIFY changed)
    Q_PROPERTY(QString label READ label CONSTANT)
public:
    void onInit() override { connect(&appUpgradeService(), &AppUpgradeService::changed, this, &UpdatePanel::follow); }
    double progress() const { return appUpgradeService().progress(); }
    QString label() const { return "正在下载最新版本"; }

signals:
    void changed();

private:
    void follow()
    {
        const DownloadAppState state = appUpgradeService().state();
        m_shown = state == DownloadAppState::Downloading || (m_shown && state == DownloadAppState::Finish);
        emit changed();
    }

    bool m_shown = appUpgradeService().state() == DownloadAppState::Downloading;
};

// What the buttons say now.
void label(DialogText& text, bool forced, bool isMobile)
{
    const DownloadAppState state = appUpgradeService().state();
    const bool idle = state == DownloadAppState::NotStart;
    text.mainText = state == DownloadAppState::Downloading ? (forced ? "正在下载" : "后台下载")
                    : state == DownloadAppState::Finish    ? "立即安装"
                    : isMobile                             ? "流量下载"
                                                           : "立即更新";
    text.secondText = forced ? "" : !idle ? "取消更新" : isMobile ? "下次提醒" : "以后再说";
}

} // namespace

Task<bool> showAppUpdateDialog(QString title, QString message, QString address, bool forced)
{
    const NetworkKind network = co_await readNetworkKind();
    const bool isMobile = network == NetworkKind::MOBILE;
    DialogText text;
    text.title = title;
    text.message = message.replace("\r\n", "\n");
    text.content = "app/views/DownloadPanel.qml";
    text.contentLogic = std::make_shared<UpdatePanel>();
    text.mayClose = [address, forced](Choice choice) {
        if (choice == Choice::Second) {
            appUpgradeService().cancelUpgrade();
            return true;
        }
        if (!acceptTap())
            return false;
        if (appUpgradeService().state() == DownloadAppState::Downloading)
            return !forced;
        spawnTap(nullptr, [address, forced] { return appUpgradeService().startUpgrade(address, forced); });
        return false;
    };
    label(text, forced, isMobile);
    DialogPicture picture;
    picture.name = "new_version_top";
    const auto dialog = openDialog(text, picture);
    updateDialog() = dialog;
    const auto relabel = [shown = dialog.get(), forced, isMobile] {
        DialogText next = shown->text();
        label(next, forced, isMobile);
        shown->change(next);
    };
    QObject::connect(&appUpgradeService(), &AppUpgradeService::changed, dialog.get(), relabel);
    const Choice choice = co_await dialog->choice();
    updateDialog().reset();
    co_return choice != Choice::Main;
}

Task<bool> showNewVersionDialog()
{
    const QString title = "版本更新";
    const QString notes = appUpgradeService().releaseNotes;
    const QString address = clientVersion().firstUrl();
    const bool forced = clientVersion().ForceUpdateApp;
    const bool goesOn = co_await showAppUpdateDialog(title, notes, address, forced);
    co_return goesOn;
}

} // namespace portal

#include "app_upgrade.moc"

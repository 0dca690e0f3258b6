#include "portal/app/home/home_view_logic.h"

#include "portal/api/api_client.h"
#include "portal/api/client_version.h"
#include "portal/api/downloads.h"
#include "portal/api/endpoints/reports.h"
#include "portal/api/reports.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"
#include "portal/app/home/open_area_cache.h"
#include "portal/app/home/privacy_consent.h"
#include "portal/app/home/remote_config.h"
#include "portal/app/home/splash.h"
#include "portal/app/home/theme_download.h"
#include "portal/app/theme/theme_util.h"
#include "portal/app/views/dialogs.h"
#include "portal/launcher/oem_server_list.h"
#include "portal/login/login_ways.h"
#include "portal/login/start_steps.h"
#include "portal/login/user_data.h"
#include "portal/login/user_state.h"

namespace portal {
namespace {

// The operator's own channel may replace the agent that this build came with.
Task<> resetSubAgentId()
{
    constexpr int patienceMs = 5000;
    qInfo("_resetSubAgentId");
    const QString method = "getHumeChannel";
    const QVariant none;
    const QVariant channel = co_await app().bridge.ask(HostChannel::App, method, none, none, patienceMs);
    if (!channel.toString().isEmpty())
        app().host.subAgentId = channel.toString();
    qInfo("final sub agent id--->%s", qUtf8Printable(app().host.subAgentId));
}

Task<> countPageView()
{
    const QString tid = app().host.subAgentId;
    const QString product = app().settings.text("counterProduct");
    co_await api(ep::browsecount, tid, product);
}

Task<> loadGameTypes()
{
    co_await remoteConfig().loadCloudGameTypes();
}

template <OpenArea area>
Task<> loadServers()
{
    co_await openAreaCache().load(area, true);
}

// What decides about the main screen's tabs and where it begins, all asked at the same time.
Task<> loadTabSettings()
{
    const AppConfig& config = app().config;
    const auto group = loadLoggerConfig();
    const auto beginning = remoteConfig().loadPlayPage();
    if (config.isKwzMulti() || config.isCps())
        co_await loadAppLoggerConfig();
    co_await group;
    co_await beginning;
}

Task<> runAndTell(Task<> (*step)(), Answer<bool> done)
{
    const auto ended = qScopeGuard([&] { done.give(true); });
    co_await step();
}

// Ends with the step, or without it when it takes longer.
Task<> waitAtMost(int ms, Task<> (*step)())
{
    const Answer<bool> done;
    spawn(nullptr, [step, done] { return runAndTell(step, done); });
    const Timer limit = app().clock.after(ms, [done] { done.give(false); });
    const QFuture<bool> ended = done.future();
    co_await ended;
}

// Steps that nobody waits for.
template <class Step>
void alongside(Step step)
{
    spawn(nullptr, step);
}

} // namespace

void HomeViewLogic::onInit()
{
    constexpr int tickMs = 40;
    m_progressTicker = every(tickMs, [this] { tickProgress(); });
    m_splash = storedSplash();
    if (!m_splash) {
        startLoading();
        return;
    }
    constexpr int usualSeconds = 5;
    m_splashSeconds = std::max(1, int(m_splash->seconds.value_or(usualSeconds)));
    m_splashTicker = every(1000, [this] { tickSplash(); });
}

QUrl HomeViewLogic::splashPicture() const
{
    return m_splash ? QUrl::fromLocalFile(*m_splash->localFilePath) : QUrl();
}

QString HomeViewLogic::splashText() const
{
    return QString::number(m_splashSeconds) + (splashSkips() ? "s 跳过" : "s");
}

void HomeViewLogic::tickSplash()
{
    if (--m_splashSeconds < 1)
        startLoading();
    else
        emit splashChanged();
}

void HomeViewLogic::skipSplash()
{
    if (splashSkips())
        startLoading();
}

bool HomeViewLogic::is3D() const
{
    return app().launcher.is3DGame();
}

bool HomeViewLogic::isCommon() const
{
    return app().config.isCommon();
}

bool HomeViewLogic::isMultiEdition() const
{
    return app().config.isMultiEdition();
}

QString HomeViewLogic::versionText() const
{
    return "App v" + app().globals.version;
}

QString HomeViewLogic::healthNotice() const
{
    return healthNoticeText();
}

void HomeViewLogic::tickProgress()
{
    if (m_shownProgress < targetProgress) {
        ++m_shownProgress;
        emit progressChanged();
    } else if (m_shownProgress > 99) {
        m_progressTicker.stop();
        app().startPromptsDue = true;
        replaceWith("/main_screen");
    }
}

void HomeViewLogic::startLoading()
{
    m_splashTicker.stop();
    m_splash.reset();
    emit splashChanged();
    spawn([this] { return load(); });
}

Task<> HomeViewLogic::load()
{
    co_await prepareDevice();
    targetProgress = 10;
    co_await loadClientVersion();
    targetProgress = 30;
    alongside([] { return resetSubAgentId(); });
    if (!app().config.isQwyMulti()) {
        co_await loadServerList();
        targetProgress = 50;
    }
    co_await loadAppData();
    targetProgress = 100;
}

Task<> HomeViewLogic::prepareDevice()
{
    constexpr int patienceMs = 5000; // vendors' libraries take their time
    lastDownloadError() = {};
    for (const char* folder : {"/tmp", "/res"})
        ensureDirectory(app().globals.localPath(folder));
    const bool isAgreed = co_await showPrivacyConsentOnce();
    if (!isAgreed)
        throw Failure("the user leaves the app");
    const QString method = "initThirdSDk";
    const QVariant none;
    co_await app().bridge.ask(HostChannel::App, method, none, none, patienceMs);
    // A phone names itself only after the user's consent.
    const QString naming = "getUuidForDevice";
    const QVariant known = app().globals.deviceId;
    const QVariant deviceId = co_await app().bridge.ask(HostChannel::App, naming, none, known, patienceMs);
    app().globals.deviceId = deviceId.toString();
}

Task<> HomeViewLogic::loadClientVersion()
{
    while (true) {
        const QStringList addresses = app().host.clientVersionUrls;
        qInfo("load client version : %s", qUtf8Printable(addresses.join(';')));
        const bool isLoaded = co_await clientVersion().load(addresses);
        if (isLoaded)
            co_return;
        co_await waitForNetwork();
    }
}

Task<> HomeViewLogic::loadServerList()
{
    app().launcher.serverListUrls = clientVersion().OEMServerList;
    while (true) {
        const QStringList addresses = app().launcher.serverListUrls.split(';', Qt::SkipEmptyParts);
        const ServerListPtr list = co_await serverLists().fetch(addresses);
        if (list) {
            serverLists().activate(list);
            co_return;
        }
        qInfo("oem is  null");
        co_await waitForNetwork();
    }
}

// A backend that takes requests and never answers keeps nobody out: these steps share one patience, and go on by
// themselves when it ends.
Task<> HomeViewLogic::waitFor(Task<> (*step)())
{
    const qint64 begun = app().clock.ticks();
    co_await waitAtMost(m_patienceMs, step);
    m_patienceMs = std::max(0, m_patienceMs - int(app().clock.ticks() - begun));
}

// None of these fails: what can't be loaded stays as it was.
Task<> HomeViewLogic::loadAppData()
{
    // Without its settings the main screen would show for the whole session what the operators have switched off, so
    // they don't share the others' patience.
    const auto tabSettings = waitAtMost(m_patienceMs, loadTabSettings);
    co_await waitFor(loadGameTypes);
    constexpr int leastMs = 3000;
    co_await waitFor(applyStartupTheme);
    m_patienceMs = std::max(m_patienceMs, leastMs); // a large skin may have taken it all
    co_await waitFor(checkLoginAtStart);
    alongside([] { return loadHrefModules(); });
    alongside([] { return refreshSplash(); });
    userState().loadNoticeTexts();
    targetProgress = 60;
    co_await waitFor(loadServers<OpenArea::Today>);
    targetProgress = 70;
    co_await waitFor(loadServers<OpenArea::Future>);
    targetProgress = 75;
    co_await waitFor(loadServers<OpenArea::History>);
    targetProgress = 80;
    co_await tabSettings;
    alongside([] { return remoteConfig().load(); });
    reportAppOpen();
    reportThemeMode(theme().isDarkMode());
    co_await waitFor(selectOneKeyLoginProvider);
    const auto& group = userState().loggerConfig;
    initWechatForPackage(group ? group->wxAppId.value_or("") : "");
    targetProgress = 90;
    if (app().config.isQwyMulti())
        alongside([] { return countPageView(); });
}

Task<> HomeViewLogic::waitForNetwork()
{
    constexpr int retryMs = 800;
    const DownloadError error = lastDownloadError();
    alongside([error] { return ReportService::reportError(0, int(error.kind), error.detail, "home"); });
    copyToClipboard(error.detail);
    DialogText text;
    text.message = "当前网络不可用，请检查是否连接了可用的Wifi或移动网络。";
    text.mainText = "退出游戏";
    text.secondText = "重新加载";
    const Choice choice = co_await showCommonDialog(text);
    if (choice == Choice::Main) {
        co_await app().bridge.call("exit");
        throw Failure("the user leaves the app");
    }
    co_await app().clock.pause(retryMs);
}

QString healthNoticeText()
{
    const AppInfoConfig& info = app().info;
    return "抵制不良游戏，拒绝盗版游戏；注意自我保护，谨防受骗上当；\n"
           "适度游戏益脑，沉迷游戏伤身；合理安排时间，享受健康生活。\n"
           "适龄提示：本游戏适合18岁以上的成年人进入，请您确定已如实进行实名认证，\n"
           "为了您的健康，请合理控制游戏时间，适度娱乐，理性消费。\n"
           "著作权号：" +
           info.copyright + "｜著作权人：" + info.companyName + "\n审批文号：" + info.approvalNumber + "｜出版物号：" +
           info.publicationNumber + '\n' + info.icpText();
}

} // namespace portal

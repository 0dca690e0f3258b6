#include "portal/app/home/home_view_logic.h"

#include "portal/api/client_version.h"
#include "portal/api/downloads.h"
#include "portal/api/reports.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"
#include "portal/app/core/not_built.h"
#include "portal/app/views/dialogs.h"

namespace portal {

void HomeViewLogic::onInit()
{
    constexpr int tickMs = 40;
    m_progressTicker = app().clock.every(tickMs, [this] { tickProgress(); });
}

void HomeViewLogic::tickProgress()
{
    if (m_shownProgress < targetProgress) {
        ++m_shownProgress;
        emit progressChanged();
        return;
    }
    if (m_shownProgress >= 100)
        m_progressTicker.stop();
    goMainWhenLoaded();
}

void HomeViewLogic::goMainWhenLoaded()
{
    if (m_shownProgress > 99)
        router().open("/main_screen", {.replace = true});
}

Task<> HomeViewLogic::loadClientVersion()
{
    constexpr int retryMs = 800;
    while (true) {
        const QStringList addresses = app().host.clientVersionUrls;
        qInfo("load client version : %s", qUtf8Printable(addresses.join(';')));
        const bool loaded = co_await clientVersion().load(addresses);
        if (loaded)
            break;
        const bool again = co_await showNoNetwork();
        if (!again)
            co_return;
        co_await app().clock.pause(retryMs);
    }
    targetProgress = 30;
    NotBuilt("steps of the start after the client version file");
}

Task<bool> HomeViewLogic::showNoNetwork()
{
    const DownloadError error = lastDownloadError();
    spawn([error] { return ReportService::reportError(0, int(error.kind), error.detail, "home"); });
    copyToClipboard(error.detail);
    DialogText text;
    text.message = "当前网络不可用，请检查是否连接了可用的Wifi或移动网络。";
    text.mainText = "退出游戏";
    text.secondText = "重新加载";
    const Choice choice = co_await showCommonDialog(text);
    if (choice == Choice::Main)
        co_await app().bridge.call("exit");
    co_return choice == Choice::Second;
}

} // namespace portal

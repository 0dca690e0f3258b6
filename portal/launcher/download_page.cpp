#include "portal/launcher/download_page.h"

#include "portal/api/downloads.h"
#include "portal/api/endpoints/app_config.h"
#include "portal/api/reports.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/device.h"
#include "portal/app/core/helpers.h"
#include "portal/app/core/router.h"
#include "portal/app/core/screen.h"
#include "portal/app/views/dialogs.h"

namespace portal {

void DownloadPageLogic::onInit()
{
    enterLandscapeLoading();
}

void DownloadPageLogic::onReady()
{
    spawn([this] { return loadPictures(); });
    spawn([this] { return askCloud(); });
    spawn([this] { return startDownload(true); });
}

// Back from the login page: what the server said before may have been that the session had ended.
void DownloadPageLogic::onShown()
{
    m_cloudAsked = {};
    spawn([this] { return askCloud(); });
}

void DownloadPageLogic::onClose()
{
    qInfo("dismiss");
    if (m_run)
        m_run->cancel();
    m_pictureTransfer.cancel("the page closed");
    app().gameLoadingOpen = false;
    releaseKeepScreenOn();
    setPortrait();
}

QString DownloadPageLogic::percentText() const
{
    return QString::number(m_progress.share() * 100, 'f', 0) + "%";
}

QString DownloadPageLogic::notice() const
{
    return "抵制不良游戏，拒绝盗版游戏；注意自我保护，谨防受骗上当；适度游戏益脑，沉迷游戏伤身；合理安排时间，享受健康"
           "生活。\n"
           "适龄提示：本游戏适合18岁以上的成年人进入，请您确定已如实进行实名认证。为了您的健康，请合理控制游戏时间，适"
           "度娱乐，"
           "理性消费。\n审批文号：" +
           app().info.approvalNumber + " 出版物号：" + app().info.publicationNumber;
}

void DownloadPageLogic::onProgress()
{
    m_progress = m_run->progress();
    const qint64 now = app().clock.ticks();
    constexpr int sampleMs = 200;
    if (m_sampleTime == 0 || m_progress.bytesDone < m_sampleBytes) {
        m_sampleTime = now;
        m_sampleBytes = m_progress.bytesDone;
    } else if (now - m_sampleTime > sampleMs) {
        m_speed = int(double(m_progress.bytesDone - m_sampleBytes) / 1024 / (double(now - m_sampleTime) / 1000));
        m_sampleTime = now;
        m_sampleBytes = m_progress.bytesDone;
    }
    emit changed();
}

// Tries until the game starts, or the user leaves.
Task<> DownloadPageLogic::startDownload(bool checksNetwork)
{
    std::optional<DownloadException> fault;
    bool hasFailed = true;
    try {
        co_await runDownload(checksNetwork);
        hasFailed = false;
    } catch (const DownloadException& error) {
        fault = error;
    } catch (const std::exception& error) {
        qInfo("error:%s", error.what());
    }
    if (hasFailed && !closed())
        co_await triggerError(fault);
}

Task<> DownloadPageLogic::runDownload(bool checksNetwork)
{
    m_run = std::make_shared<DownloadRun>(m_start.paths, m_start.list, m_start.server, [this] { onProgress(); });
    const std::shared_ptr<DownloadRun> run = m_run; // a retry makes another one
    co_await run->measure();
    if (run->progress().bytes > 0 && checksNetwork) {
        const bool goesOn = co_await mayUseNetwork();
        if (!goesOn) {
            close();
            co_return;
        }
    }
    co_await run->fetchAll();
    co_await launch();
}

Task<bool> DownloadPageLogic::mayUseNetwork()
{
    const NetworkKind kind = co_await readNetworkKind();
    constexpr qint64 freeBytes = 5 * 1048576;
    if (kind == NetworkKind::NO_NET) {
        co_await tell("当前无网络, 请确保您的网络处于可用状态");
        co_return false;
    }
    if (kind != NetworkKind::MOBILE || m_progress.bytes < freeBytes)
        co_return true;
    const QString megabytes = QString::number(double(m_progress.bytes) / 1048576, 'f', 2);
    const QString question = "当前非wifi状态, 需要更新" + megabytes + "M, 是否继续?";
    const bool agreed = co_await confirm(question, "取消", "是的");
    co_return agreed;
}

Task<> DownloadPageLogic::launch()
{
    constexpr int patience = 3000;
    do { // the session may have ended meanwhile, and the last answer may say so
        const bool isLoggedIn = co_await ensureLogin();
        if (!isLoggedIn)
            close();
        const Timer limit = app().clock.after(patience, [asked = m_cloudAsked] { asked.give(false); });
        const QFuture<bool> asked = m_cloudAsked.future();
        co_await asked;
    } while (!closed() && !app().isLoggedIn());
    if (closed())
        co_return;
    const SoUpdater& library = m_run->library();
    const LibraryChoice choice{library.hookType, library.showVerName, library.libraryPath()};
    qInfo("[hookInfo] hookType:%d, showVerName:%s ", int(choice.hookType), qUtf8Printable(choice.showVerName));
    launchGame(m_start, choice, m_cloud.server && m_cloud.device);
    close();
}

Task<> DownloadPageLogic::triggerError(std::optional<DownloadException> fault)
{
    m_run->cancel();
    const NetworkKind kind = co_await readNetworkKind();
    QString words = "更新出错，请联系客服。";
    if (kind == NetworkKind::NO_NET) {
        words = "加载失败，请检查网络是否正常~";
    } else if (fault) {
        words = QString("更新出错，错误信息已复制到剪切板，请稍后重试或者联系客服。错误码：%1").arg(fault->code);
        copyToClipboard(fault->clip);
        const ReportService::GameIds game{m_start.server->serverId.value_or(0), m_start.list->agentId(),
                                          m_start.list->groupId()};
        spawn([code = fault->code, clip = fault->clip, game] {
            return ReportService::reportError(0, code, clip, "download", game);
        });
    }
    const bool again = co_await confirm(words, "重新选区", "重新下载");
    if (closed())
        co_return;
    if (!again) {
        close();
        co_return;
    }
    qInfo("重新下载 restartDownload = true");
    spawn([this] { return startDownload(false); });
}

Task<> DownloadPageLogic::askCloud()
{
    const auto done = qScopeGuard([asked = m_cloudAsked] { asked.give(true); });
    m_cloud = co_await checkCloudSupport(m_start.server->serverId.value_or(0), m_start.paths.is3D(), m_start.stopCloud);
}

// One that can't be had is replaced by the built-in one, so that each keeps its turn.
Task<> DownloadPageLogic::loadPictures()
{
    const Num group = m_start.list->groupId(), server = m_start.server->serverId.value_or(0);
    const Num game = gameInfoId(m_start.paths.kind);
    const auto config = co_await api(ep::getLoadedPicByTemplate, group, server, game);
    const List<Text> addresses = config.entity ? config.entity->pics.value_or(List<Text>()) : List<Text>();
    QStringList pictures;
    for (const Text& address : addresses) {
        const QString name = QUrl(address).fileName();
        const bool isNamed = !name.isEmpty() && name != "." && name != "..";
        QString picture = "assets/images/ad_picture_error.png";
        if (isNamed)
            picture = co_await cachePicture(address, m_pictureTransfer);
        pictures += picture;
    }
    if (pictures.isEmpty() || closed())
        co_return;
    m_pictures = pictures;
    emit picturesChanged();
}

void DownloadPageLogic::showAgeTips()
{
    const QQuickItem* page = router().top() ? router().top()->item() : nullptr;
    if (page)
        spawn([width = page->width() * 0.607, height = page->height() * 0.872] {
            return showAgeTipsDialog(width, height);
        });
}

Task<> openDownloadPage(GameStart start)
{
    if (app().gameLoadingOpen)
        co_return;
    const std::shared_ptr<RouteEntry> page =
        router().show("launcher/DownloadPage.qml", std::make_shared<DownloadPageLogic>(std::move(start)));
    const QFuture<QVariant> closed = page->result();
    co_await closed;
}

} // namespace portal

#include "portal/launcher/start_game.h"

#include "portal/api/api_client.h"
#include "portal/api/endpoints/cloud.h"
#include "portal/api/endpoints/games.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/device.h"
#include "portal/app/core/router.h"
#include "portal/app/views/dialogs.h"
#include "portal/launcher/download_page.h"
#include "portal/login/account_risk.h"
#include "portal/login/logout.h"
#include "portal/login/real_name_prompt.h"
#include "portal/login/user_state.h"

#include <QPointer>

namespace portal {

std::function<Task<>(std::function<void()> stopAndPlay)> showCloudConflict;

namespace {

// Throws once the user has gone to another page, or started another game.
auto expectStay()
{
    return [stays = router().stay(), tap = app().lastStart] {
        if (!stays() || tap != app().lastStart)
            throw HttpError(HttpErrorKind::Cancel, "the user went elsewhere");
    };
}

// A token that is about to end would end in the middle of the game.
Task<bool> requireLoginForStart()
{
    if (userState().isLoggedIn()) {
        const auto checkPlace = expectStay();
        const auto token = co_await api(ep::checkLoginToken);
        checkPlace();
        try {
            token.check(); // only an answer ends a login
        } catch (const ApiException&) {
            // A refusal is one.
        } catch (const HttpError&) {
            if (userState().isLoggedIn()) // else it said that the session has ended
                throw;
        }
        const bool isValid = token.entity && token.entity->valid.value_or(false);
        if (isValid && !token.entity->toExpire.value_or(false))
            co_return true;
        logout();
    }
    const QVariantMap arguments{
        {"needToStartGame", true}, {"showTouristLogin", true}, {"needShowRealNameAuthDialog", false}};
    co_return co_await ensureLogin(arguments);
}

Task<bool> requireRealNameForStart()
{
    const auto checkPlace = expectStay();
    co_await refreshRealName();
    checkPlace();
    if (needsRealNameAuth()) {
        co_await showRealNameAuthDialogIfNeeded();
        co_return false;
    }
    constexpr Num beingVerified = 2;
    const auto& result = userState().realNameResult;
    if (!result || result->code != beingVerified)
        co_return true;
    app().toast.show("实名认证中，请实名成功后再试", false, 1000);
    co_return false;
}

Task<bool> isPermitted(QString permission)
{
    const bool isGranted = co_await permissionStatus(permission);
    if (isGranted)
        co_return true;
    const PermissionAnswer answer = co_await requestPermission(permission);
    if (answer != PermissionAnswer::Granted) // the second text stands for a refusal for good, odd as it reads
        qInfo("%s", answer == PermissionAnswer::Denied ? "拒绝权限" : "拒绝一次");
    co_return answer == PermissionAnswer::Granted;
}

// The phone's state is asked for seldom, and isn't needed.
Task<bool> requestStartPermissions(bool is3D)
{
    constexpr auto lastRequest = "SP_LAST_REQUEST_PERMISSION_TIME";
    constexpr qint64 pauseMs = 2 * 60 * 60 * 1000;
    const qint64 now = app().clock.now().toMSecsSinceEpoch();
    if (now - app().prefs.getInt(lastRequest) > pauseMs) {
        const QString phone = "phone";
        const bool isGranted = co_await isPermitted(phone);
        if (!isGranted)
            app().prefs.setInt(lastRequest, now);
    }
    const QString needed = is3D ? "storage" : "microphone";
    const bool isGranted = co_await isPermitted(needed);
    if (!isGranted)
        showToast(is3D ? "请先确认存储权限" : "请先确认麦克风权限");
    co_return isGranted;
}

Task<> sendPlayed(Body body)
{
    co_await api(ep::addPlayed, body);
}

void addPlayed(const StartRequest& request, const FoundServer& found)
{
    if (!request.addToPlayed || !userState().isLoggedIn())
        return;
    const Body body = bodyOf(AddPlayedReqVO{
        .groupId = request.groupId,
        .groupName = request.groupName,
        .mainAgentId = found.list->agentId(),
        .mainAgentName = request.agentName,
        .oemUrl = request.oemUrl,
        .serverId = found.server->serverId,
        .serverName = request.serverName.isEmpty() ? found.server->serverName : request.serverName,
        .location = request.location,
        .subLocation = request.subLocation,
        .qvxPro = request.qvxSign ? 1 : 0,
    });
    spawn(nullptr, [body] { return sendPlayed(body); });
}

// False when the way ends before the download page.
Task<bool> runStartSteps(StartRequest request, bool stopCloud)
{
    std::optional<Num> named = request.serverId;
    if (request.serverRecord && request.serverRecord->serverId)
        named = request.serverRecord->serverId;
    const Num wanted = named.value_or(0);
    const Num group = request.groupId.value_or(0);
    const auto checkPlace = expectStay();
    const std::function<bool()> onMissing = [checkPlace, known = request.onServerMissing] {
        checkPlace();
        return known && known();
    };
    const auto found = co_await findServerForStart(request.serverList, wanted, request.oemUrl, group, onMissing);
    checkPlace();
    if (!found)
        co_return false;
    const Num id = found->server->serverId.value_or(wanted);
    const auto isIt = [&](const ServerPtr& server) { return server->serverId == id; };
    const bool isOutsideList = std::ranges::none_of(found->list->servers, isIt);
    const bool isOpen = co_await checkServerStatusForStart(found->status, id, isOutsideList);
    if (!isOpen)
        co_return false;

    const auto game = co_await api(ep::getGameInfo, id);
    checkPlace();
    const std::optional<Num> gameId = game.entity ? game.entity->gameInfoId : std::nullopt;
    qInfo("startgame: server---->%s \ngameStatus--->%lld", qUtf8Printable(found->server->toString()),
          gameId.value_or(0));
    const bool is3D = gameId == gameInfoId(GameKind::Game3D) || found->server->gameInfoId == 23;
    const bool isPermitted = co_await requestStartPermissions(is3D);
    if (!isPermitted || !userState().isLoggedIn()) // the session may have ended by now
        co_return false;
    if (request.onResult)
        request.onResult(true);
    if (request.onBeforeDownload)
        request.onBeforeDownload(*found);

    GameStart start;
    start.list = found->list;
    start.server = found->server;
    const GameKind kind = is3D ? GameKind::Game3D : GameKind::Game2D;
    start.paths = co_await findGamePaths(kind);
    start.serverName = request.serverName.isEmpty() ? found->server->serverName : request.serverName;
    start.cloudDeviceId = stopCloud ? -1 : request.cloudDeviceId;
    start.stopCloud = stopCloud;
    start.qvxSign = request.qvxSign;
    // Both are known by the time that the game runs, when this app sleeps.
    addPlayed(request, *found);
    lastEnteredGame() = {.groupId = request.groupId,
                         .groupName = request.groupName,
                         .mainAgentId = found->list->agentId(),
                         .mainAgentName = request.agentName,
                         .oemUrl = request.oemUrl,
                         .type = 1};
    co_await openDownloadPage(start);
    if (request.onStarted)
        request.onStarted(*found);
    qInfo("enter game");
    co_return true;
}

Task<> startAndTell(StartRequest request, bool stopCloud)
{
    const bool isStarted = co_await runStartSteps(request, stopCloud);
    if (!isStarted && request.onResult)
        request.onResult(false);
}

Task<> startWithCloudCheck(StartRequest request)
{
    hideFloatingOverlay();
    hideTopNotice();
    if (request.checkCloudConflict) {
        const Num id = request.serverId.value_or(request.serverRecord ? request.serverRecord->id : 0);
        const auto checkPlace = expectStay();
        const auto device = co_await api(ep::getByGameServer, id);
        checkPlace();
        if (device && device.entity) {
            const std::function<void()> stopAndPlay = [request] {
                spawnTap(nullptr, [request] { return startAndTell(request, true); });
            };
            co_await showCloudConflict(stopAndPlay);
            co_return;
        }
    }
    co_await startAndTell(request, request.stopCloud);
}

bool isClickAllowed()
{
    constexpr int pauseMs = 2000;
    const qint64 now = app().clock.ticks();
    if (app().lastStart && now - *app().lastStart <= pauseMs)
        return false;
    app().lastStart = now;
    return true;
}

Task<> runChecks(StartRequest request)
{
    if (!isClickAllowed())
        co_return;
    if (!request.available) {
        const QString message = "该区服当前正在维护，请稍后再试或者选择其他区服进行游戏";
        co_await tell(message);
        co_return;
    }
    const auto refuse = [&request] {
        if (request.onResult)
            request.onResult(false);
    };
    if (!request.serverList && !request.oemUrl.contains("mobile")) {
        const QString message = "只可在微端进行游戏";
        co_await tell(message);
        refuse();
        co_return;
    }
    if (app().bridge.isGameOpen()) { // it would lose its files to the next one
        showToast("游戏正在运行，请先退出游戏");
        refuse();
        co_return;
    }
    const NetworkKind network = co_await readNetworkKind();
    if (network == NetworkKind::NO_NET) {
        showToast("当前无网络, 请确保您的网络处于可用状态");
        refuse();
        co_return;
    }
    const bool isLoggedIn = co_await requireLoginForStart();
    const bool hasRealName = co_await requireRealNameForStart();
    if (!isLoggedIn || !hasRealName) {
        refuse();
        co_return;
    }
    co_await startWithCloudCheck(request);
}

} // namespace

void startGame(const StartRequest& request)
{
    spawnTap(nullptr, [request] { return checkAndStartGame(request); });
}

Task<> checkAndStartGame(StartRequest request)
{
    std::exception_ptr fault;
    try {
        co_await runChecks(request);
    } catch (const std::exception&) {
        fault = std::current_exception();
    }
    if (!fault)
        co_return;
    if (request.onResult)
        request.onResult(false);
    std::rethrow_exception(fault);
}

} // namespace portal

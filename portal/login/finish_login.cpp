#include "portal/login/finish_login.h"

#include "portal/api/api_client.h"
#include "portal/api/identity.h"
#include "portal/api/reports.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/router.h"
#include "portal/app/views/dialogs.h"
#include "portal/login/user_data.h"
#include "portal/login/user_state.h"

namespace portal {
namespace {

constexpr int hostPatience = 3000; // ms

// A host that fails or stays silent costs a log line.
Task<> tellHost(QString method, QString platformUserId)
{
    const QVariant argument = platformUserId;
    const QVariant nothing;
    co_await app().bridge.ask(HostChannel::App, method, argument, nothing, hostPatience);
}

// Games and settings are for everybody, and whoever logs in is still on the pages for that. All others may show what is
// the last user's, as do two among these: the shop or a payment, and a comment that isn't finished.
bool isForEverybody(const RouteEntry& entry)
{
    const Route* const route = router().find(entry.name());
    const QString page = entry.page(), folder = page.section('/', 0, 0);
    return (!route || route->login == Login::No) && page != "app/home/WebPage.qml" &&
           page != "games/CommentEditPage.qml" &&
           (folder == "games" || folder == "login" || folder == "app" || page == "account/SettingPage.qml");
}

void closePagesOfLastUser()
{
    const auto entries = router().entries();
    bool goes = false;
    for (const auto& entry : entries) {
        const bool isPart = !router().find(entry->name()); // of the one below it
        goes = !isForEverybody(*entry) || (isPart && goes);
        if (goes)
            entry->close();
    }
}

} // namespace

void reportLogin()
{
    spawn(nullptr, [] { return ReportService::sendReport(5, 5, ""); });
}

std::function<void()> expectLogin()
{
    HttpRequest next;
    next.number = apiClient().http.lastSent() + 1;
    return [next, isAsker = userState().asker()] {
        if (!isAsker() || apiClient().isOfEarlierSession(next))
            throw HttpError(HttpErrorKind::Cancel, "the login comes too late");
    };
}

Task<std::optional<LoginEntity>> loginByPassword(QString account, QString password)
{
    LoginReqVO request = newLoginRequest();
    request.userName = account;
    request.passWord = password;
    return requestLogin(ep::login, loginBody(request));
}

Task<std::optional<UserInfo>> loginByCaptcha(QString phone, QString code, Num isNew)
{
    LoginReqVO request = newLoginRequest();
    request.userName = phone;
    request.cellphone = phone;
    request.isNew = isNew;
    request.verycode = code;
    return requestLogin(ep::mobileLogin, loginBody(request));
}

Task<std::optional<LoginEntity>> registerAccount(QString account, QString password, QString again)
{
    const AppContext& context = app();
    const Body request = bodyOf(TargetRegistReqVO{
        .gId = currentGroupId(),
        .mainAgentId = currentAgentId(),
        .mainAgentName = context.launcher.appName,
        .password = password,
        .password2 = again,
        .regtype = "1",
        .tId = tidNumber(),
        .username = account.toLower(),
        .web = "2",
        .deviceId = context.globals.deviceId,
        .traceId = traceId(),
        .appVersion = context.globals.version,
        .clientType = "1",
    });
    const auto checkTime = expectLogin();
    auto reply = co_await api(ep::registerAccount, request); // no login to the statistics
    checkTime();
    co_return std::move(reply.entity);
}

Task<bool> finishLogin(LoginDone done)
{
    UserState& state = userState();
    if (done.entity && done.entity->user)
        done.user = done.entity->user;
    if (!done.user)
        co_return false;
    apiClient().ignoreEarlierReplies();
    const Num lastId = state.user ? state.user->userId.value_or(0) : state.lastUserId;
    if (done.type == LoginType::Password && done.entity)
        state.setSessionEntity(*done.entity);
    else
        state.setSessionUser(*done.user);
    const std::shared_ptr<UserInfo> user = state.user;
    const Num userId = user->userId.value_or(0);
    if (lastId != 0 && lastId != userId)
        closePagesOfLastUser();

    const QString platformUserId = QString::number(user->platformUsrId.value_or(0));
    if (done.isRegister || user->isQvxNew == 1) {
        qInfo("isQvxNew uploading!!!!!!!!!!!!!!");
        spawn(nullptr, [platformUserId] { return tellHost("reportRegister", platformUserId); });
    }
    const QString method = "reportLogin";
    co_await tellHost(method, platformUserId);
    if (state.user != user) // gone again, or somebody else's turn
        co_return false;
    updateSavedAccount(userId, {.accountType = Num(done.type), .password = done.password});
    co_await loadBindInfo();
    if (state.user != user)
        co_return false;
    markLoggedInAccount(userId);
    if (done.askRealName)
        state.realNamePromptPending = true;
    spawn(nullptr, [&state] { return state.refreshMessageHints(); });
    app().prefs.remove("RJ_QUESTION_MESSAGE_KEY");
    if (done.revokedNotice && user->cancelFlag == 1)
        co_await tell("登录成功，此前的账号注销申请已经撤销");
    co_return true;
}

void handleLoginError(const std::exception& error)
{
    const auto* failure = dynamic_cast<const HttpError*>(&error);
    const auto* refusal = dynamic_cast<const ApiException*>(&error);
    qInfo("login error---->%s", failure ? kindName(failure->kind) : refusal ? "refused" : error.what());
    if (refusal && refusal->code == accountExists)
        showToast("该账号已经存在，请切换后重试", true);
    else
        showErrorToast(error, true);
}

} // namespace portal

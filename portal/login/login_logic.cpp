#include "portal/login/login_logic.h"

#include "common/json.h"
#include "portal/api/identity.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"
#include "portal/app/theme/theme_util.h"
#include "portal/app/views/dialogs.h"
#include "portal/login/guest_login.h"
#include "portal/login/login_ways.h"
#include "portal/login/user_state.h"
#include "portal/login/wechat_phone_logic.h"

namespace portal {
namespace {

constexpr auto hostListener = "login_state_key";
constexpr auto wechatFailed = "授权失败，请稍后重试";

// What the host sends as text or number, as text.
QString textOf(const Json& object, const char* name)
{
    const auto found = object.find(name);
    if (found == object.end() || found->is_null())
        return {};
    return QString::fromStdString(found->is_string() ? found->get<std::string>() : found->dump());
}

} // namespace

LoginLogic::LoginLogic(const Arguments& arguments)
    : m_sourceScreen(arguments.value<QString>("sourceScreen")),
      m_askRealName(arguments.value<bool>("needShowRealNameAuthDialog", true)),
      m_showTouristLogin(arguments.value<bool>("showTouristLogin")), m_smsMode(arguments.value<bool>("loginByCaptcha")),
      m_account(arguments.value<QString>("userName"))
{
}

void LoginLogic::onInit()
{
    if (m_smsMode)
        useCaptcha(CaptchaPurpose::LOGIN);
    app().bridge.addListener(hostListener, [this](const QString& method, const QVariant& arguments) {
        // Anybody may send one: only the answer to our own question counts, and only once.
        if (method == "WechatLoginCallBack" && std::exchange(m_asksWechat, false))
            spawn([this, answer = arguments.toMap()] { return onWechatAuthorized(answer); });
    });
}

void LoginLogic::onReady()
{
    spawn([this] { return tryOneKey(); });
}

void LoginLogic::onClose()
{
    LoginFormLogic::onClose();
    app().bridge.removeListener(hostListener);
}

bool LoginLogic::showOtherWays() const
{
    const auto& config = userState().loggerConfig;
    return !config || config->needRegistEntrance.value_or(true);
}

bool LoginLogic::hasOneKey() const
{
    return loginWays().oneKeyProvider == OneKeyProvider::Umeng;
}

bool LoginLogic::hasWechat() const
{
    return loginWays().wechatReady;
}

void LoginLogic::switchMode(const QString& typed)
{
    if (!acceptTap())
        return;
    m_account = typed;
    m_smsMode = !m_smsMode;
    useCaptcha(m_smsMode ? std::optional(CaptchaPurpose::LOGIN) : std::nullopt);
    emit modeChanged();
}

void LoginLogic::loginByCode(const QString& phone, const QString& code)
{
    if (isAgreed())
        submit([this, phone, code] { return askCode(phone, code); });
}

Task<> LoginLogic::askCode(QString phone, QString code)
{
    LoginDone done;
    done.type = LoginType::Captcha;
    const Num isNew = isNewPhone();
    done.user = co_await loginByCaptcha(phone, code, isNew);
    done.isRegister = isNew == 1;
    co_await completeLogin(done);
}

void LoginLogic::loginByPassword(const QString& account, const QString& password)
{
    if (isAgreed())
        submit([this, account, password] { return askPassword(account, password); });
}

Task<> LoginLogic::askPassword(QString account, QString password)
{
    LoginDone done;
    done.type = LoginType::Password;
    done.password = password;
    done.entity = co_await portal::loginByPassword(account, password);
    co_await completeLogin(done);
}

void LoginLogic::loginByOneKey()
{
    submit([this] { return runOneKey(true); });
}

// Without a tap, as soon as the page shows.
Task<> LoginLogic::tryOneKey()
{
    if (!hasOneKey())
        co_return;
    const QVariant isPossible = co_await app().bridge.callOneKey("preLoginIsSuccess");
    if (isPossible.toBool() && !closed())
        submitQuietly([this] { return runOneKey(false); });
}

// The host shows the carrier's page and answers with a token, or with why there is none.
Task<> LoginLogic::runOneKey(bool tellsFaults)
{
    setBusy(true);
    const QVariant mode = QVariantMap{{"themeIndex", int(theme().mode())}};
    const QVariant reply = co_await app().bridge.callOneKey("oneKeyLogin", mode);
    if (reply.toString().isEmpty())
        co_return;
    const Json answer = Json::parse(reply.toString().toStdString());
    const QString token = textOf(answer, "token");
    if (token.isEmpty()) {
        const QString code = textOf(answer, "code");
        const QString message = textOf(answer, "message");
        qInfo("umeng code = %s, message = %s", qUtf8Printable(code), qUtf8Printable(message));
        const bool isUsersWish = code == "700000" || code == "700001"; // another way, or none
        if (tellsFaults && !isUsersWish)
            showToast(message.isEmpty() ? "一键登录异常，请选择其他登录方式" : message, true);
        co_return;
    }
    LoginReqVO request = newLoginRequest();
    request.appKey = textOf(answer, "appKey");
    request.token = token;
    const Body body = loginBody(request);
    LoginDone done;
    done.type = LoginType::UmengOneKey;
    done.user = co_await requestLogin(ep::oneClickLogin, body);
    if (done.user)
        co_await completeLogin(done);
}

void LoginLogic::loginByWechat()
{
    submit([this] { return startWechat(); });
}

Task<> LoginLogic::startWechat()
{
    const QVariant isInstalled = co_await app().bridge.call("wechatHasInstalled");
    qInfo("wechatHasInstalled :%s", isInstalled.toBool() ? "true" : "false");
    if (!isInstalled.toBool()) {
        showToast("微信未安装或未启动，请使用其他登录方式", true);
        co_return;
    }
    m_asksWechat = true; // it may answer at once
    const bool isOpen = co_await openWechatLogin();
    if (isOpen)
        co_return;
    m_asksWechat = false;
    showToast(wechatFailed, true);
}

// The messenger's answer, which the host sends when the user is back. An account that it doesn't know yet proves its
// phone first.
Task<> LoginLogic::onWechatAuthorized(QVariantMap answer)
{
    const QString authCode = answer["authCode"].toString();
    if (answer["code"].toString() != "0" || authCode.isEmpty()) {
        showToast(wechatFailed, true);
        co_return;
    }
    const auto& config = userState().loggerConfig;
    const QString appId = app().config.isCommon() && config ? config->wxAppId.value_or("")
                                                            : app().launcher.wechatAppId(app().config, app().settings);
    if (app().config.isCommon() && config && appId.isEmpty()) {
        qInfo("当前微信登录不可使用，请联系客服");
        co_return;
    }
    setBusy(true);
    const auto ended = qScopeGuard([this] { setBusy(false); });
    try {
        LoginReqVO request = newLoginRequest();
        request.code = authCode;
        request.appId = appId;
        request.groupId = currentGroupId();
        const Body body = loginBody(request);
        const auto login = co_await requestLogin(ep::wechatLogin, body);
        if (login && login->bindAuth.value_or(false)) {
            LoginDone done;
            done.type = LoginType::Wechat;
            done.user = login->userResVO;
            co_await completeLogin(done);
            co_return;
        }
        setBusy(false);
        if (!closed())
            showWechatPhonePage(m_sourceScreen, login ? login->authId : std::nullopt);
    } catch (const std::exception& error) {
        handleLoginError(error);
    }
}

Task<> LoginLogic::completeLogin(LoginDone done)
{
    done.askRealName = m_askRealName;
    const bool isDone = co_await finishLogin(done);
    if (!isDone)
        throw Failure("the backend named no user");
    if (!closed())
        returnTo(m_sourceScreen);
}

void LoginLogic::loginAsGuest()
{
    if (isAgreed())
        showGuestLogin(m_sourceScreen);
}

void LoginLogic::openRegistration()
{
    open("/register_screen", {{"sourceScreen", m_sourceScreen}});
}

void LoginLogic::forgotPassword(const QString& account)
{
    throttleTap([this, account] { spawnOnce("forgot", [this, account] { return findAccount(account); }); });
}

// Only an account with a phone can prove itself.
Task<> LoginLogic::findAccount(QString account)
{
    const auto stays = router().stay();
    const auto reply = co_await api(ep::checkBindPhone, account);
    if (!stays())
        co_return;
    constexpr int noPhone = 9002;
    if (reply.error) {
        showToast("加载失败，请检查网络是否正常~", true);
    } else if (reply.code == 0) {
        open("/reset_pwd_screen", {{"sourceScreen", "/login_screen"}, {"username", account}});
    } else {
        const QString message =
            reply.code == noPhone ? "该账号未绑定手机，不支持找回密码，请联系客服人员为您处理" : "该账号不存在";
        co_await tell(message, "好的");
    }
}

} // namespace portal

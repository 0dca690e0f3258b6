#include "portal/account/security_pages.h"

#include "portal/api/user_errors.h"
#include "portal/app/core/app_context.h"
#include "portal/app/views/dialogs.h"
#include "portal/login/account_text.h"
#include "portal/login/captcha.h"
#include "portal/login/finish_login.h"
#include "portal/login/logout.h"
#include "portal/login/user_data.h"
#include "portal/login/user_state.h"

namespace portal {
namespace {

QString userName()
{
    const auto& user = userState().user;
    return user ? user->userName.value_or("") : QString();
}

void setBoundPhone(const QString& phone)
{
    userState().phoneBound = !phone.isEmpty();
    userState().boundPhone = phone;
    app().events.post(AccountChangedEvent{});
}

} // namespace

Task<> askForPassword()
{
    const bool agreed =
        co_await confirm("当前账号未设置密码，请设置密码后再操作解绑，避免解绑后无法再登录账号！", "取消", "去设置");
    if (agreed)
        router().open("/setting_reset_pwd_start_screen");
}

BindPhoneLogic::BindPhoneLogic(const Arguments& arguments) : m_binds(arguments.value<bool>("toBindPhone", true)) {}

// Whoever leaves may send a code from the login page at once.
void BindPhoneLogic::onClose()
{
    endSmsCooldown();
}

QString BindPhoneLogic::boundPhone() const
{
    return maskPhoneNumber(userState().boundPhone);
}

void BindPhoneLogic::sendCode(const QString& phone)
{
    if (m_code.ready())
        submit([this, phone] { return requestCode(phone); }, Centred);
}

Task<> BindPhoneLogic::requestCode(QString phone)
{
    m_code.begin();
    if (m_binds) {
        const std::optional<QString> name = userState().user ? userState().user->userName : std::nullopt;
        co_await api(ep::sendBindCode, phone, name);
    } else {
        const QString bound = userState().boundPhone;
        const auto reply = co_await api(ep::sendVerifyCode, bound);
        if (reply.error)
            std::rethrow_exception(reply.error);
    }
    showToast("验证码发送成功");
}

void BindPhoneLogic::change(const QString& phone, const QString& code)
{
    if (m_binds || userState().passwordSet == true)
        submit([this, phone, code] { return ask(phone, code); }, Centred);
    else
        spawnOnce("password", [] { return askForPassword(); });
}

Task<> BindPhoneLogic::ask(QString phone, QString code)
{
    const QString verb = m_binds ? "绑定" : "解绑";
    const QString tel = m_binds ? phone : userState().boundPhone;
    const auto endpoint = m_binds ? ep::bindTel : ep::untieTel;
    const auto isAsker = userState().asker();
    const auto reply = co_await api(endpoint, tel, code);
    bool isDone = reply.entity && reply.entity->success.value_or(false);
    m_mayBeDone |= isUnanswered(reply.error);
    if (!isDone && m_mayBeDone) {
        co_await askBindings();
        isDone = userState().boundPhone == (m_binds ? phone : "");
    }
    showToast("手机号码" + verb + (isDone ? "成功" : "失败"));
    if (!isDone)
        co_return;
    if (isAsker())
        setBoundPhone(m_binds ? phone : "");
    close();
}

QString IdentityCheckLogic::boundPhone() const
{
    return maskPhoneNumber(userState().boundPhone);
}

QString ResetLoginPasswordLogic::boundPhone() const
{
    return maskPhoneNumber(userState().boundPhone);
}

void ResetLoginPasswordLogic::resend()
{
    if (m_code.ready())
        sendCode();
}

void ResetLoginPasswordLogic::sendCode()
{
    spawnOnce("send", [this] { return requestCode(); });
}

Task<> ResetLoginPasswordLogic::requestCode()
{
    const QString phone = userState().boundPhone, name = userName();
    try {
        co_await portal::sendCode(phone, CaptchaPurpose::RESET_PASSWORD, name);
    } catch (const std::exception& error) {
        tellFault(error);
        m_code.offerAgain();
        co_return;
    }
    m_code.begin();
    emit sent();
}

void ResetLoginPasswordLogic::prove(const QString& code)
{
    submit([this, code] { return check(code); });
}

Task<> ResetLoginPasswordLogic::check(QString code)
{
    const QString name = userName().isEmpty() ? userState().boundPhone : userName();
    co_await api(ep::findPasswordRecheck, name, code);
    m_typedCode = code;
    m_proved = true;
    emit provedChanged();
}

void ResetLoginPasswordLogic::change(const QString& password)
{
    submit([this, password] { return ask(password); });
}

Task<> ResetLoginPasswordLogic::ask(QString password)
{
    const QString name = userName();
    const Body body = bodyOf(EditPasswordReqVO{password, name, m_typedCode});
    const auto isAsker = userState().asker();
    std::exception_ptr fault;
    try {
        co_await api(ep::editPassword, body);
    } catch (const std::exception&) {
        fault = std::current_exception();
    }
    if (!isAsker()) // the next user's login has another one
        co_return;
    m_mayBeDone |= isUnanswered(fault);
    if (fault && m_mayBeDone)
        try {
            co_await loginByPassword(name, password);
            fault = nullptr;
        } catch (const std::exception&) {
            // It is still the old one, or nobody knows.
        }
    if (fault)
        std::rethrow_exception(fault);
    logout();
    spawn([this] { return tellLogout(); });
}

Task<> ResetLoginPasswordLogic::tellLogout()
{
    DialogText text;
    text.title = "下线通知";
    text.message = "你的登录密码已修改，请重新登录。";
    co_await showAppDialog(text);
    constexpr int pauseMs = 200; // the keyboard goes first
    co_await app().clock.pause(pauseMs);
    router().backToMain();
}

} // namespace portal

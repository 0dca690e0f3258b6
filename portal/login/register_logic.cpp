#include "portal/login/register_logic.h"

#include "portal/api/user_errors.h"
#include "portal/app/views/dialogs.h"

namespace portal {

void RegisterViewLogic::switchMode()
{
    m_phoneMode = !m_phoneMode;
    useCaptcha(m_phoneMode ? std::optional(CaptchaPurpose::REGISTER) : std::nullopt);
    emit modeChanged();
}

void RegisterViewLogic::registerPhone(const QString& phone, const QString& code)
{
    if (isAgreed())
        submit([this, phone, code] { return askPhone(phone, code); });
}

// The login with a code makes the account where the phone has none.
Task<> RegisterViewLogic::askPhone(QString phone, QString code)
{
    LoginDone done;
    done.type = LoginType::Captcha;
    const Num isNew = isNewPhone();
    done.isRegister = isNew == 1;
    done.user = co_await loginByCaptcha(phone, code, isNew);
    co_await completeLogin(done);
}

void RegisterViewLogic::registerName(const QString& account, const QString& password, const QString& again)
{
    if (isAgreed())
        submit([this, account, password, again] { return askName(account, password, again); });
}

// An account that was made while the answer got lost exists at the next try: with the same password it is this user's.
Task<std::optional<LoginEntity>> RegisterViewLogic::registerOnce(QString account, QString password, QString again)
{
    const std::pair words(account, password);
    std::exception_ptr refusal;
    try {
        auto made = co_await registerAccount(account, password, again);
        co_return std::move(made);
    } catch (const ApiException& error) {
        if (error.code != accountExists || m_unanswered != words)
            throw;
        refusal = std::current_exception();
    } catch (const std::exception&) {
        if (isUnanswered(std::current_exception()))
            m_unanswered = words;
        throw;
    }
    try {
        auto login = co_await loginByPassword(account, password);
        co_return std::move(login);
    } catch (const ApiException&) {
        // Somebody else's, then.
    }
    std::rethrow_exception(refusal);
}

Task<> RegisterViewLogic::askName(QString account, QString password, QString again)
{
    LoginDone done;
    done.type = LoginType::Password;
    done.isRegister = true;
    done.password = password;
    done.entity = co_await registerOnce(account, password, again);
    co_await completeLogin(done);
}

Task<> RegisterViewLogic::completeLogin(LoginDone done)
{
    done.askRealName = true;
    const bool isDone = co_await finishLogin(done);
    if (!isDone)
        throw Failure("the backend named no user");
    const QString words = done.isRegister ? "注册并登录成功" : "该手机号已经注册, 登录成功";
    co_await tell(words);
    if (!closed())
        returnTo(m_sourceScreen);
}

} // namespace portal

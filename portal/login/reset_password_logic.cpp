#include "portal/login/reset_password_logic.h"

#include "portal/app/core/app_context.h"

namespace portal {

void ResetPasswordLogic::change(const QString& code, const QString& password)
{
    submit([this, code, password] { return ask(code, password); });
}

Task<> ResetPasswordLogic::ask(QString code, QString password)
{
    const Body body = bodyOf(EditPasswordReqVO{password, m_account, code});
    try {
        co_await api(ep::editPassword, body);
    } catch (const std::exception& error) {
        showErrorToast(error); // at the bottom: here the inputs fill the middle
        co_return;
    }
    showToast("密码修改成功，请重新登录");
    if (!closed())
        returnTo(m_sourceScreen);
}

} // namespace portal

#include "portal/login/login_logic.h"

#include "portal/api/http.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/not_built.h"
#include "portal/login/user_state.h"

namespace portal {

LoginLogic::LoginLogic(const Arguments& arguments) : m_userName(arguments.value<QString>("userName")) {}

void LoginLogic::submit(const QString& name)
{
    if (name.trimmed().isEmpty()) {
        showToast("请输入账号");
        return;
    }
    spawn([this, name] { return login(name.trimmed()); });
}

Task<> LoginLogic::login(QString name)
{
    NotBuilt("login with a password");
    LoginReqVO request = newLoginRequest();
    request.userName = name;
    const Body body = loginBody(request);
    try {
        const auto reply = co_await api(ep::login, body);
        if (!reply.entity || !reply.entity->user)
            throw ApiException(0, "登录失败，请稍后重试");
        userState().setSessionUser(*reply.entity->user);
        close();
    } catch (const std::exception& error) {
        showErrorToast(error);
    }
}

} // namespace portal

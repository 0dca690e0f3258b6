#include "portal/login/login_logic.h"

#include "portal/app/core/app_context.h"
#include "portal/app/core/not_built.h"
#include "portal/login/user_state.h"

#include <QUuid>

namespace portal {

LoginLogic::LoginLogic(const Arguments& arguments) : m_userName(arguments.value<QString>("userName")) {}

void LoginLogic::submit(const QString& name)
{
    if (name.trimmed().isEmpty()) {
        showToast("请输入账号");
        return;
    }
    NotBuilt("login at the backend");
    UserInfo user;
    user.userName = name.trimmed();
    user.nickName = name.trimmed();
    user.userId = 1;
    user.loginToken = QUuid::createUuid().toString(QUuid::Id128);
    app().prefs.setString("RJ_LOGIN_COOKIE", *user.loginToken);
    userState().setSessionUser(user);
    close();
}

} // namespace portal

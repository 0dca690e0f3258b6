#include "portal/login/routes.h"

#include "portal/login/login_logic.h"

namespace portal {

std::span<const Route> loginRoutes()
{
    static const Route rows[]{
        {"/login_screen", "login/LoginPage.qml", Login::No, make<LoginLogic>},
    };
    return rows;
}

} // namespace portal

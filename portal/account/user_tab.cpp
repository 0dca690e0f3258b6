#include "portal/account/user_tab.h"

#include "portal/app/core/router.h"
#include "portal/login/user_state.h"

namespace portal {

void UserTabLogic::onShown()
{
    spawn([] { return userState().refreshMessageHints(); });
}

void UserTabLogic::openUser()
{
    spawnOnce("enter", [this] { return enter(); });
}

Task<> UserTabLogic::enter()
{
    const bool wasLoggedIn = userState().isLoggedIn();
    const bool isLoggedIn = co_await ensureLogin();
    if (isLoggedIn && wasLoggedIn)
        open("/setting_screen");
}

} // namespace portal

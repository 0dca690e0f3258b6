// The user's own tab of the main screen: who is logged in, and the ways to the pages about the account and this app.
#pragma once

#include "portal/app/core/page_logic.h"

namespace portal {

class UserTabLogic : public PageLogic {
    Q_OBJECT
public:
    void onShown() override;
    // The account's settings, after a login where there is no user.
    Q_INVOKABLE void openUser();

private:
    Task<> enter();
};

} // namespace portal

#include "portal/account/routes.h"

#include "portal/account/agreements.h"
#include "portal/account/real_name_logic.h"
#include "portal/account/setting_logic.h"

namespace portal {

std::span<const Route> accountRoutes()
{
    static const Route rows[]{
        {"/setting_screen", "account/SettingPage.qml", Login::No, make<SettingLogic>},
        {"/about_screen", "account/AboutPage.qml", Login::No, make<AboutLogic>},
        {"/contact_screen", "account/ContactPage.qml", Login::No, make<ContactLogic>},
        {"/permission_setting_screen", "account/PermissionPage.qml", Login::No, make<PermissionLogic>},
        {"/protocol_screen", "account/ProtocolPage.qml", Login::No, make<ProtocolLogic>},
        {"/real_name_auth_screen", "account/RealNamePage.qml", Login::Yes, make<RealNameAuthLogic>},
    };
    return rows;
}

} // namespace portal

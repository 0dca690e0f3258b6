#include "portal/login/routes.h"

#include "portal/login/login_logic.h"
#include "portal/login/register_logic.h"
#include "portal/login/replace_account_logic.h"
#include "portal/login/reset_password_logic.h"
#include "portal/login/scan_logic.h"

namespace portal {

std::span<const Route> loginRoutes()
{
    static const Route rows[]{
        {"/login_screen", "login/LoginPage.qml", Login::No, make<LoginLogic>},
        {"/register_screen", "login/RegisterPage.qml", Login::No, make<RegisterViewLogic>},
        {"/reset_pwd_screen", "login/ResetPasswordPage.qml", Login::No, make<ResetPasswordLogic>,
         [] { return QVariantMap{{"username", "13800000001"}}; }},
        {"/replace_account_screen", "login/ReplaceAccountPage.qml", Login::No, make<ReplaceAccountLogic>},
        {"/scan_tip_screen", "login/ScanTipPage.qml", Login::Yes, make<ScanTipLogic>},
        {"/scan_qrcode_screen", "login/ScanQrCodePage.qml", Login::No, make<ScanQrCodeLogic>},
    };
    return rows;
}

} // namespace portal

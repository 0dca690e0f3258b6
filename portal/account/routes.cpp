#include "portal/account/routes.h"

#include "portal/account/agreements.h"
#include "portal/account/appeal.h"
#include "portal/account/personal_data.h"
#include "portal/account/real_name_logic.h"
#include "portal/account/security_pages.h"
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
        {"/personal_data_screen", "account/PersonalDataPage.qml", Login::Yes, make<PersonalDataLogic>},
        {"/change_nickname_screen", "account/ChangeNicknamePage.qml", Login::No, make<ChangeNicknameLogic>},
        {"/bind_phone_screen", "account/BindPhonePage.qml", Login::No, make<BindPhoneLogic>},
        {"/setting_reset_pwd_start_screen", "account/IdentityCheckPage.qml", Login::No, make<IdentityCheckLogic>},
        {"/setting_reset_pwd_screen", "account/ResetLoginPasswordPage.qml", Login::No, make<ResetLoginPasswordLogic>},
        {"/play_in_pc", "account/PcLauncherPage.qml", Login::No, make<PageLogic>},
        {"/account_appeal_statement_screen", "account/AppealStatementPage.qml", Login::No, make<AppealStatementLogic>},
        {"/account_appeal_screen", "account/AppealFormPage.qml", Login::No, make<AppealFormLogic>,
         [] { return QVariantMap{{"accountAppealUserResponse", R"({"userName": "ache", "hasRecharge": true})"}}; }},
        {"/account_appeal_success_screen", "account/AppealResultPage.qml", Login::No, make<AppealResultLogic>},
    };
    return rows;
}

} // namespace portal

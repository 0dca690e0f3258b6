#include "game/stores/company.h"

#include "game/stores/family_data.h"
#include "game/stores/friend_data.h"
#include "game/stores/mail_data.h"
#include "game/stores/team_data.h"

void ForgetCompany()
{
    TeamDataMgr::Instance().ClearTeam();
    FamilyDataMgr::Instance().ClearFamilyData(true);
    FriendDataMgr::Instance().ClearData();
    MailDataMgr::Instance().ClearData();
}

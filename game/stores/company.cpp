#include "game/stores/company.h"

#include "game/stores/friend_data.h"
#include "game/stores/mail_data.h"
#include "game/stores/team_data.h"

void ForgetCompany()
{
    TeamDataMgr::Instance().ClearTeam();
    FriendDataMgr::Instance().ClearData();
    MailDataMgr::Instance().ClearData();
}

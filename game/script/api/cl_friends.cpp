// CL and UI: what one can do with another player by his name, and the lists of friends.
#include "game/net/net_module.h"
#include "game/player/tools.h"
#include "game/protocol/role_messages.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_manager.h"
#include "game/script/api/guid_argument.h"
#include "game/script/api/window_arguments.h"
#include "game/session/game_status.h"
#include "game/stores/chat_sending.h"
#include "game/stores/friend_data.h"
#include "game/stores/team_data.h"

namespace {

bool IsOther(std::string_view name)
{
    return !name.empty() && name != GameStatus::Instance().m_PlayerSelfName;
}

void LookAt(const std::string& name)
{
    if (IsOther(name))
        Modules::Net()->Send(protocol::PlayerQuery{.player_name = name});
}

void TalkTo(const std::string& name)
{
    ChatSending::StartPrivateChat(name);
}

void Invite(const std::string& name)
{
    TeamDataMgr::Instance().TeamCatchReq(name);
}

template <void (*Act)(const std::string& name)>
ScriptMember With(const char* name)
{
    return Member(name, [](TextOrNil other) { Act(std::string(other)); });
}
// UI answers whether there is another one at all.
template <void (*Act)(const std::string& name)>
ScriptMember WithOther(const char* name)
{
    return Member(name, [](TextOrNil other) {
        const bool isOther = IsOther(other);
        if (isOther)
            Act(std::string(other));
        return isOther;
    });
}

const ClMembers s_others = {
    With<LookAt>("LogicLookInfo"),
    With<TalkTo>("LogicSendPrivateTalk"),
    With<FriendDataMgr::ReqForAddFriend>("LogicAddFriend"),
    With<FriendDataMgr::ReqForDelFriend>("LogicDelFriend"),
    With<FriendDataMgr::ReqForAddBlackList>("LogicAddToBlackList"),
    With<Invite>("LogicTeamInvite"),
    Member("LogicTeamInviteEx", [](TextOrNil name) { TeamDataMgr::Instance().TeamCatchReqEx(std::string(name)); }),
};

const UiMembers s_uiOthers = {
    WithOther<LookAt>("Lua_LogicLookInfo"),
    WithOther<TalkTo>("Lua_LogicSendPrivateTalk"),
    WithOther<FriendDataMgr::ReqForAddFriend>("Lua_LogicAddFriend"),
    WithOther<FriendDataMgr::ReqForAddBlackList>("Lua_LogicAddToBlackList"),
    WithOther<Invite>("Lua_LogicTeamInvite"),
};

// Rows of name, whether online, and friendship: 0 friends, 1 players around, others the black list.
void ReturnFriends(int which)
{
    enum { kFriends, kAround };
    LuaTable rows = LuaTable::New();
    int count = 0;
    if (which == kAround) {
        for (const Player* const player : Managers::Role()->GetNearbyPlayers())
            rows.Set(++count, LuaTable::Of(player->m_RoleProperty.roleName, 1, 0));
    } else {
        for (const auto& [name, data] : FriendDataMgr::Instance().GetFriendDataMap())
            if ((data.friendship >= 0) == (which == kFriends))
                rows.Set(++count, LuaTable::Of(data.name, data.is_online, data.friendship));
    }
    Return(rows);
}

// Whether another player nearby is of the same team, family, alliance and camp.
bool ReturnRelation(TextOrNil text)
{
    const uint64_t guid = text.empty() ? 0 : ScriptGuid::Read(text);
    const Player* const self = Managers::Role()->GetPlayerSelf();
    const Player* const other = self && guid ? Managers::Role()->GetOtherPlayer(guid, false) : nullptr;
    if (!other || other == self)
        return false;
    const std::string family = Tools::GetPlayerSelfFamilyName();
    const std::string& others = other->m_RoleProperty.family_name;
    return Return(LuaTable::Of(TeamDataMgr::Instance().IsPlayerInTeam(guid), !family.empty() && family == others,
                               RoleDataManager::IsFamilyWarAlly(others),
                               self->GetRoleCamp() != 0 && self->GetRoleCamp() == other->GetRoleCamp()));
}

const ClMembers s_lists = {
    Member("GetFriendList", ReturnFriends),
    Member("GetRelationByPlayerGUID", ReturnRelation),
};

} // namespace

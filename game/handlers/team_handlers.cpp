#include "game/handlers/friend_handlers.h"
#include "game/handlers/shortcuts.h"
#include "game/protocol/handlers.h"
#include "game/protocol/tunnel.h"
#include "game/roles/role_data_manager.h"
#include "game/session/game_status.h"
#include "game/stores/team_data.h"

#include "ClientGS.pb.h"

namespace {

using namespace protocol;

TeamDataMgr& Team()
{
    return TeamDataMgr::Instance();
}

// Newer servers tell more of them, to each script that waits; the scripts go on waiting.
void AskForDetails(const GetAroundTeamAck& ack)
{
    pb::ClientGS::BatchRoleInfoReq request;
    for (const TEAM_MEMBER& member : ack.list_data)
        request.add_guid_list(member.guid);
    for (const auto& [key, function] : LuaManager::Instance().GetCallBack(LuaScriptCallbackTag::AROUND_TEAM))
        if (!function.empty()) {
            request.set_param(function);
            Modules::Net()->SendProtobufMsg(request);
        }
}

void OnRecv_GetAroundTeamAck(GetAroundTeamAck& ack)
{
    constexpr u64 kLastWithoutDetails = 2;
    if (GameStatus::Instance().m_ServerVersion > kLastWithoutDetails && !ack.list_data.empty())
        return AskForDetails(ack);
    LuaTable rows = LuaTable::New(int(ack.list_data.size()));
    int count = 0;
    for (const TEAM_MEMBER& member : ack.list_data) {
        LuaTable row = LuaTable::New();
        row.Set(2, member.name);
        row.Set(5, member.level);
        row.Set(6, member.job);
        row.Set(7, member.gender);
        rows.Set(++count, row);
    }
    LuaManager::Instance().Call(LuaScriptCallbackTag::AROUND_TEAM, rows);
}

// Roles that the team asked about.
void OnRecv_BatchRoleInfoAck(const pb::ClientGS::BatchRoleInfoAck& ack)
{
    constexpr uint32_t kTeam = 1;
    if (ack.tag() == kTeam)
        for (const pb::ClientGS::ROLE_INFO& role : ack.role_list())
            Team().UpdateMemberExAttr(role);
}

const bool s_knows = RoleDataManager::IsInTeam.Fill([](uint64_t player) { return Team().IsPlayerInTeam(player); });

} // namespace

void HandleTeamMessages()
{
    Handlers::On<TeamNtf>([](TeamNtf& ntf) { Team().OnRecv_TeamNtf(ntf.info); });
    Handlers::On<TeamLeaveNtf>([](TeamLeaveNtf& ntf) { Team().OnRecv_TeamLeaveNtf(ntf); });
    Handlers::On<TeamLeaderNtf>([](TeamLeaderNtf& ntf) { Team().OnRecv_TeamLeaderNtf(ntf.leader_guid); });
    Handlers::On<TeamInviteNtf>([](TeamInviteNtf& ntf) { Team().OnRecv_TeamInviteNtf(ntf.inviter_name); });
    Handlers::On<TeamJoinNtf>([](TeamJoinNtf& ntf) { TellScripts(LUA_EVENT_JOINTEAM, ntf.joiner); });
    Handlers::On<TeamMemberNtf>([](TeamMemberNtf& ntf) { Team().OnRecv_TeamMemberNtf(ntf); });
    Handlers::On<GetAroundTeamAck>(OnRecv_GetAroundTeamAck);
    Tunnel::On<pb::ClientGS::BatchRoleInfoAck>(OnRecv_BatchRoleInfoAck);
}

// CL and UI: the player's team, for scripts.
#include "game/base/timer_manager.h"
#include "game/data/map_tables.h"
#include "game/data/skill_tables.h"
#include "game/net/net_module.h"
#include "game/player/player_self.h"
#include "game/protocol/team_messages.h"
#include "game/roles/role_data_manager.h"
#include "game/scene/game_scene_manager.h"
#include "game/script/api/guid_argument.h"
#include "game/script/api/shared_members.h"
#include "game/stores/team_data.h"

#include <algorithm>

using namespace protocol;

namespace {

TeamDataMgr& Team()
{
    return TeamDataMgr::Instance();
}

// ---- Requests. Some are the leader's alone.

enum : u8 { kCreate = 1, kDismiss, kHandOver = 4 };

bool Lead()
{
    return Team().GetTeamInfo().guid != 0 && Team().IsLeader();
}

template <class Message>
bool SendAsLeader(const Message& message)
{
    if (Lead())
        Modules::Net()->Send(message);
    return Lead();
}

template <class Message>
bool SendAndWait(LuaScriptCallbackTag answer, std::string_view key, std::string_view function, const Message& message)
{
    LuaManager::Instance().RegisterScript(answer, key, function);
    return Modules::Net()->Send(message);
}

bool Apply(std::string member)
{
    if (Team().GetTeamInfo().guid != 0)
        return false;
    Modules::Net()->Send(TeamJoin{.team_member = std::move(member)});
    return true;
}

const ClMembers s_requests = {
    Member("CreateTeam",
           [](std::string_view key, std::string_view function) {
               return SendAndWait(LuaScriptCallbackTag::CREATE_TEAM, key, function,
                                  Teamoperation{.operation = kCreate, .content = {}});
           }),
    Member("LeaveTeam", [] { return Modules::Net()->Send(TeamLeaveEx()), true; }),
    Member("DismissTeam", [] { return SendAsLeader(Teamoperation{.operation = kDismiss, .content = {}}); }),
    Member("TransferTeamLeader",
           [](std::string name) { return SendAsLeader(Teamoperation{kHandOver, std::move(name)}); }),
    Member("KickOutOfTeam", [](std::string name) { return SendAsLeader(TeamKickEx{std::move(name)}); }),
    Member("ApplyForTeam", Apply),
    Member("AcceptTeamInvite", [](std::string inviter, bool accepts) { Team().AcceptTeamInvite(inviter, accepts); }),
    Member("AcceptApplyTeam",
           [](std::string joiner, bool accepts) {
               Modules::Net()->Send(TeamJoinResponse{.joiner = std::move(joiner), .accepted = accepts});
               return true;
           }),
    Member("GetRoleTeamStatus", [] { return Return(Team().GetRoleTeamStatus()); }),
    Member("SetRoleTeamStatus", [](int status) { return Team().SetRoleTeamStatus(status); }),
    Member("GetNearbyTeamInfo",
           [](std::string_view key, std::string_view function) {
               return SendAndWait(LuaScriptCallbackTag::AROUND_TEAM, key, function, GetAroundTeamReq());
           }),
};

// ---- Members

// The leader changes places with the first one.
bool ReturnMembers()
{
    const TEAM_INFO& team = Team().GetTeamInfo();
    if (team.guid == 0)
        return false;
    std::vector<u64> guids;
    for (const TEAM_MEMBER& member : team.members)
        guids.push_back(member.guid);
    if (const auto leader = std::ranges::find(guids, team.leader_guid); leader != guids.end())
        std::iter_swap(guids.begin(), leader);
    LuaTable rows = LuaTable::New(int(guids.size()));
    for (size_t i = 0; i < guids.size(); ++i)
        rows.Set(int(i) + 1, std::to_string(guids[i]));
    return Return(rows);
}

// Rows of id, stack, whether it ends, how long it lasts and how long still, in seconds.
template <class Buffs>
bool ReturnBuffs(const Buffs& buffs)
{
    LuaTable rows = LuaTable::New();
    int count = 0;
    for (const auto& buff : buffs)
        if (const BuffDB* const row = BuffDBMgr::Instance().Get(buff.BuffID)) {
            const u32 passed = (TimerManager::Instance().g_curTime - buff.BuffStartTime) / 1000;
            rows.Set(++count, LuaTable::Of(buff.BuffID, buff.Stack, row->TimeLimit != 0, buff.BuffLife,
                                           buff.BuffLife - std::min(buff.BuffLife, passed)));
        }
    return Return(rows);
}

enum { kName, kHead, kIsOnline, kLevel, kJob, kGender, kMap, kMapName, kFamily, kHp, kMaxHp, kMp, kMaxMp, kBuffs };

bool OwnProperty(const Player& self, int which)
{
    const auto value = [&](role_attr attribute) { return Return(double(self.m_RoleProperty.Property[attribute])); };
    const std::string& map = Managers::Scene()->Map.MapName;
    switch (which) {
    case kName:
        return Return(self.m_RoleProperty.roleName);
    case kHead:
        return value(role_head);
    case kIsOnline:
        return Return(true);
    case kLevel:
        return value(role_level);
    case kJob:
        return value(role_job);
    case kGender:
        return value(role_gender);
    case kMap:
        return Return(map);
    case kMapName: {
        const MapDB* const row = MapDBMgr::Instance().GetByKeyName(map);
        return Return(row ? row->Name : std::string());
    }
    case kFamily:
        return Return(self.m_RoleProperty.family_name);
    case kHp:
        return value(role_hp);
    case kMaxHp:
        return value(role_max_hp);
    case kMp:
        return value(role_mp);
    case kMaxMp:
        return value(role_max_mp);
    case kBuffs:
        return ReturnBuffs(self.m_RoleBuffInfo);
    default:
        return false;
    }
}

bool MemberProperty(const TeamMemberInfo& info, int which)
{
    switch (which) {
    case kName:
        return Return(info.member.name);
    case kHead:
        return Return(info.member.head);
    case kIsOnline:
        return Return(info.member.is_online != 0);
    case kLevel:
        return Return(info.member.level);
    case kJob:
        return Return(info.member.job);
    case kGender:
        return Return(info.member.gender);
    case kMap:
        return Return(double(info.member.map_code));
    case kMapName:
        return Return(info.member.map_name);
    case kFamily:
        return Return(info.member_ex_attr.family);
    case kHp:
        return Return(double(info.member_cache.Hp));
    case kMaxHp:
        return Return(double(info.member_cache.MaxHp));
    case kMp:
        return Return(double(info.member_cache.Mp));
    case kMaxMp:
        return Return(double(info.member_cache.MaxMp));
    case kBuffs:
        return ReturnBuffs(info.member_cache.RoleBuffInfo);
    default:
        return false;
    }
}

bool ReturnProperty(ScriptGuid guid, int which)
{
    if (const Player* const self = PlayerSelf::Get(); self && guid == self->DBID)
        return OwnProperty(*self, which);
    const TeamMemberInfo* const info = Team().GetMemberInfo(guid);
    return info && MemberProperty(*info, which);
}

// The older one knows fewer of them, and a map's code as text.
bool ReturnFirstProperties(ScriptGuid guid, int which)
{
    const TeamMemberInfo* const info = which == kMap ? Team().GetMemberInfo(guid) : nullptr;
    return info ? Return(std::to_string(info->member.map_code)) : which <= kMapName && ReturnProperty(guid, which);
}

// UI knows the others only.
bool ReturnOthersProperties(ScriptGuid guid, int which)
{
    return Team().GetMemberInfo(guid) && ReturnFirstProperties(guid, which);
}

const SharedMembers s_shared = {{Member("GetTeamPropByPlayerGUID", ReturnFirstProperties),
                                 Member("GetTeamPropByPlayerGUID", ReturnOthersProperties)}};

void TintTeam(int r, int g, int b, int a)
{
    const auto part = [](int value) { return float(value) / 255; };
    RoleDataManager::Instance().TEAMCOLOR =
        a < 1 ? engine::Color{0, 0, 0, 0} : engine::Color{part(r), part(g), part(b), part(a)};
}

const ClMembers s_members = {
    Member("GetTeamMemberGUIDList", ReturnMembers),
    Member("GetTeamPropByPlayerGUIDAll", ReturnProperty),
    Member("SetTeamColor", TintTeam),
};

} // namespace

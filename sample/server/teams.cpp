// Teams of up to ten. They last as long as somebody is in them. Whose line is cut stays in his team until he comes
// back, or his session ends.
#include "sample/server/teams.h"

#include "sample/server/feature.h"
#include "sample/server/players.h"
#include "sample/server/town.h"

#include "game/data/map_tables.h"
#include "game/protocol/error_codes.h"
#include "game/protocol/game_codes.h"
#include "game/protocol/servant_messages.h"
#include "game/protocol/team_messages.h"
#include "game/util/guid_utility.h"

#include "ClientGS.pb.h"

#include <algorithm>
#include <memory>
#include <set>
#include <vector>

#include "game/protocol/tables.h"

namespace protocol {
RECORD(SampleSwitches, (u8, isSet)(u8, joinsTeams))
} // namespace protocol

namespace sample {
namespace {

using namespace protocol;

struct Team {
    u64 guid = 0, leader = 0;
    std::vector<u64> members;
    TeamNtf told; // but for where they stand
};

struct World {
    std::vector<std::unique_ptr<Team>> teams;
    std::set<std::pair<u64, u64>> invited; // by whom, and who
    std::set<std::pair<u64, u64>> applied; // who, and whose team
    u64 last = 0;
    int64_t tellsAt = 0;
};

Team* Find(GameServer& server, u64 role)
{
    for (const auto& team : server.Get<World>().teams)
        if (std::ranges::count(team->members, role))
            return team.get();
    return nullptr;
}

Team* Of(Client& client)
{
    return Find(client.Server(), client.session->role);
}

void Refuse(Client& client, i32 code)
{
    Players::Tell(client, std::string(CErrInfo::GetErrDesc(code)));
}

template <Declared T>
void TellTeam(GameServer& server, const std::vector<u64>& members, const T& message)
{
    for (const u64 member : members)
        if (Client* const client = Players::Find(server, member))
            client->Send(message);
}

TEAM_MEMBER MemberOf(GameServer& server, u64 guid)
{
    TEAM_MEMBER member;
    member.guid = guid;
    if (const ROLE_BRIEF_INFO* const role = Players::Known(server, guid)) {
        member.name = role->name;
        member.head = u16(role->head);
        member.level = u32(role->level);
        member.job = u8(role->job);
        member.gender = u8(role->gender);
    }
    if (Client* const client = Players::Find(server, guid)) {
        const Visitor& visitor = client->Get<Visitor>();
        const MapDB* const map = MapDBMgr::Instance().GetByKeyName(visitor.map);
        member.is_online = 1;
        member.map_code = map ? map->Id : 0;
        member.map_name = map ? map->Name : visitor.map;
        member.x = u16(visitor.look.dst_x);
        member.y = u16(visitor.look.dst_y);
    }
    return member;
}

TeamNtf NewsOf(GameServer& server, const Team& team)
{
    TeamNtf ntf;
    ntf.info.guid = team.guid;
    ntf.info.leader_guid = team.leader;
    for (const u64 guid : team.members) {
        ntf.info.members.push_back(MemberOf(server, guid));
        if (guid == team.leader)
            ntf.info.leader_name = ntf.info.members.back().name;
    }
    SetCounts(ntf.info);
    return ntf;
}

void ShowTeam(GameServer& server, Team& team)
{
    const TeamNtf ntf = NewsOf(server, team);
    team.told = ntf;
    for (TEAM_MEMBER& member : team.told.info.members)
        member.x = member.y = 0;
    TellTeam(server, team.members, ntf);
}

Team& Found(Client& client)
{
    World& world = client.Server().Get<World>();
    const u64 guid = u64(E_OBJ_TEAM) << 60 | ++world.last;
    Team& team = *world.teams.emplace_back(std::make_unique<Team>());
    team.guid = guid;
    team.leader = client.session->role;
    team.members = {team.leader};
    ShowTeam(client.Server(), team);
    return team;
}

void Join(Client& client, Team& team)
{
    constexpr size_t kMost = 10;
    if (Of(client))
        return Refuse(client, ERR_TEAM_ALREADY_EXIST);
    if (team.members.size() >= kMost)
        return Refuse(client, ERR_TEAM_FULL);
    team.members.push_back(client.session->role);
    ShowTeam(client.Server(), team);
}

enum Leaving : u8 { kOnHisOwn, kSentAway, kDismissed };

// The next one leads when the leader goes.
void Remove(GameServer& server, Team& team, u64 member, Leaving why)
{
    TellTeam(server, team.members, TeamLeaveNtf{member, why});
    std::erase(team.members, member);
    if (team.members.empty()) {
        std::erase_if(server.Get<World>().teams, [&](const auto& one) { return one.get() == &team; });
    } else if (team.leader == member) {
        team.leader = team.members.front();
        TellTeam(server, team.members, TeamLeaderNtf{team.leader});
    }
}

bool MayBeInvited(Client& client)
{
    const SampleSwitches& switches = client.OfRole<SampleSwitches>();
    return !switches.isSet || switches.joinsTeams;
}

void OnInvite(Client& client, const TeamInvite& request)
{
    GameServer& server = client.Server();
    Client* const other = Players::Find(server, request.invitee_name);
    const Team* const own = Of(client);
    if (!other || other == &client)
        return Refuse(client, Stroller(client, request.invitee_name) ? ERR_TEAM_REFUSE : ERR_TEAM_NO_PLAYER);
    if (own && own->leader != client.session->role)
        return Refuse(client, ERR_TEAM_NO_RIGHT);
    if (Of(*other))
        return Refuse(client, ERR_TEAM_TARGET_HAS_TEAM);
    if (!MayBeInvited(*other))
        return Refuse(client, ERR_TEAM_SWITCH_REFUSE);
    server.Get<World>().invited.insert({client.session->role, other->session->role});
    TeamInviteNtf ntf;
    ntf.inviter_name = Players::NameOf(client);
    other->Send(ntf);
}

void OnResponse(Client& client, const TeamInviteResponse& response)
{
    GameServer& server = client.Server();
    Client* const inviter = Players::Find(server, response.inviter_name);
    if (!inviter)
        return Refuse(client, ERR_TEAM_INVITER_OFFLINE);
    if (!server.Get<World>().invited.erase({inviter->session->role, client.session->role}))
        return Refuse(client, ERR_TEAM_INVITE_EXPIRE);
    if (!response.accepted)
        return Refuse(*inviter, ERR_TEAM_REFUSE);
    if (Of(client))
        return Refuse(client, ERR_TEAM_ALREADY_EXIST);
    Team* const team = Of(*inviter);
    if (team && team->leader != inviter->session->role) // he follows somebody else by now
        return Refuse(client, ERR_TEAM_INVITE_EXPIRE);
    Join(client, team ? *team : Found(*inviter));
}

// One of the leader's people; 0, and he is told, when there is none of that name.
u64 MateNamed(Client& client, const Team& team, const std::string& name)
{
    const ROLE_BRIEF_INFO* const mate = Players::Known(client.Server(), name);
    if (mate && mate->guid != team.leader && std::ranges::count(team.members, mate->guid))
        return mate->guid;
    Players::Tell(client, "你带的人里没有叫“" + name + "”的。");
    return 0;
}

template <Declared T>
void OnKick(Client& client, const T& request)
{
    Team* const team = Of(client);
    if (!team || team->leader != client.session->role)
        return Refuse(client, ERR_TEAM_NO_RIGHT);
    if (const u64 mate = MateNamed(client, *team, request.name))
        Remove(client.Server(), *team, mate, kSentAway);
}

void Leave(Client& client)
{
    if (Team* const team = Of(client))
        Remove(client.Server(), *team, client.session->role, kOnHisOwn);
}

template <Declared T>
void OnLeave(Client& client, const T&)
{
    Leave(client);
}

void OnOperation(Client& client, const Teamoperation& request)
{
    enum : u8 { kCreate = 1, kDismiss, kHandOver = 4 };
    GameServer& server = client.Server();
    Team* const team = Of(client);
    if (request.operation == kCreate) {
        team ? Refuse(client, ERR_TEAM_ALREADY_EXIST) : void(Found(client));
        return;
    }
    if (!team || team->leader != client.session->role)
        return Refuse(client, ERR_TEAM_NO_RIGHT);
    if (request.operation == kDismiss) {
        TellTeam(server, team->members, TeamLeaveNtf{0, kDismissed});
        std::erase_if(server.Get<World>().teams, [&](const auto& one) { return one.get() == team; });
    } else if (request.operation == kHandOver) {
        if (const u64 mate = MateNamed(client, *team, request.content)) {
            team->leader = mate;
            TellTeam(server, team->members, TeamLeaderNtf{mate});
        }
    }
}

// The leader decides.
void OnApply(Client& client, const TeamJoin& request)
{
    GameServer& server = client.Server();
    const ROLE_BRIEF_INFO* const member = Players::Known(server, request.team_member);
    const Team* const team = member ? Find(server, member->guid) : nullptr;
    if (!team)
        return Refuse(client, ERR_TEAM_TARGET_NO_TEAM);
    Client* const leader = Players::Find(server, team->leader);
    if (!leader)
        return Refuse(client, ERR_TEAM_TARGET_LEADER_OFFLINE);
    server.Get<World>().applied.insert({client.session->role, team->guid});
    leader->Send(TeamJoinNtf{Players::NameOf(client)});
}

void OnApplicant(Client& client, const TeamJoinResponse& response)
{
    Client* const applicant = Players::Find(client.Server(), response.joiner);
    Team* const team = Of(client);
    if (!team || team->leader != client.session->role)
        return Refuse(client, ERR_TEAM_NO_RIGHT);
    if (!applicant || !client.Server().Get<World>().applied.erase({applicant->session->role, team->guid}))
        return Refuse(client, ERR_TEAM_JOIN_EXPIRE);
    response.accepted ? Join(*applicant, *team) : Refuse(*applicant, ERR_TEAM_JOIN_REFUSE);
}

// Their leaders stand for them.
void OnLookAround(Client& client, const GetAroundTeamReq&)
{
    GetAroundTeamAck ack;
    for (const auto& team : client.Server().Get<World>().teams)
        ack.list_data.push_back(MemberOf(client.Server(), team->leader));
    client.Send(ack);
}

void TellSwitch(Client& client)
{
    TellAttributes(client, {{role_team_switch, MayBeInvited(client)}});
}

void OnSwitch(Client& client, const PlayerSwitch& request)
{
    constexpr u8 kTeam = 1;
    if (request.id != kTeam)
        return;
    client.OfRole<SampleSwitches>() = {1, request.value};
    TellSwitch(client);
}

// He may have been away for a while.
void OnEnters(Client& client)
{
    TellSwitch(client);
    if (Team* const team = Of(client))
        ShowTeam(client.Server(), *team);
    else
        client.Send(TeamNtf());
}

// What ends with the sessions of those who don't come back.
void ForgetGone(GameServer& server)
{
    World& world = server.Get<World>();
    const auto isGone = [&](u64 role) { return !Players::IsStaying(server, role); };
    for (size_t i = world.teams.size(); i-- > 0;)
        for (const u64 member : std::vector(world.teams[i]->members))
            if (isGone(member))
                Remove(server, *world.teams[i], member, kOnHisOwn);
    std::erase_if(world.invited, [&](const auto& pair) { return isGone(pair.first) || isGone(pair.second); });
    std::erase_if(world.applied, [&](const auto& pair) { return isGone(pair.first); });
}

// Where everybody is and how he is, also far away.
void OnLives(GameServer& server)
{
    constexpr int kStep = 1000; // milliseconds
    constexpr u32 kOfTeam = 1;  // the request that this answers before it is made
    World& world = server.Get<World>();
    if (Now() < world.tellsAt)
        return;
    world.tellsAt = Now() + kStep;
    ForgetGone(server);
    for (const auto& team : world.teams) {
        TeamNtf now = NewsOf(server, *team);
        pb::ClientGS::BatchRoleInfoAck health;
        health.set_tag(kOfTeam);
        for (TEAM_MEMBER& member : now.info.members) {
            if (member.is_online) {
                TellTeam(server, team->members, TeamMemberNtf{member.guid, member.x, member.y});
                Players::Describe(server, member.guid, *health.add_role_list());
            }
            member.x = member.y = 0;
        }
        if (!IsEqual(TeamNtf::kLayout, &now, &team->told))
            ShowTeam(server, *team);
        for (const u64 guid : team->members)
            if (Client* const client = Players::Find(server, guid))
                client->Send(health);
    }
}

const Enter s_teams{{
    .inWorld = {On(OnInvite), On(OnResponse), On(OnKick<TeamKick>), On(OnKick<TeamKickEx>), On(OnLeave<TeamLeave>),
                On(OnLeave<TeamLeaveEx>), On(OnOperation), On(OnApply), On(OnApplicant), On(OnLookAround),
                On(OnSwitch)},
    .enters = OnEnters,
    .lives = OnLives,
}};

} // namespace

bool Teams::AreTogether(Client& one, Client& other)
{
    const Team* const team = Of(one);
    return team && team == Of(other);
}

int Teams::SizeOf(Client& client)
{
    const Team* const team = Of(client);
    return team ? int(team->members.size()) : 0;
}

} // namespace sample

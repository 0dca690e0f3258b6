// Friends and black lists. Everybody has his own; the other one is only told that he was chosen.
#include "sample/server/feature.h"
#include "sample/server/players.h"
#include "sample/server/teams.h"
#include "sample/server/town.h"

#include "game/data/map_tables.h"
#include "game/protocol/friend_messages.h"

#include <fmt/format.h>

#include <algorithm>

#include "game/protocol/tables.h"

namespace protocol {
RECORD(SampleRelation, (u64, guid)(i16, friendship)) // -1 is on the black list
RECORD(SampleRelations, (u16, num)(SampleRelation, list, num))
} // namespace protocol

namespace sample {
namespace {

using namespace protocol;

enum Change : u8 { kAdded = 1, kRemoved, kChanged };
constexpr i16 kFriend = 1, kBlocked = -1;

SampleRelations& RelationsOf(GameServer& server, u64 role)
{
    return server.Kept().Of<SampleRelations>(std::to_string(role));
}

SampleRelation* FindIn(SampleRelations& relations, u64 guid)
{
    const auto found = std::ranges::find(relations.list, guid, &SampleRelation::guid);
    return found == relations.list.end() ? nullptr : &*found;
}

FRIEND_INFO InfoOf(GameServer& server, const SampleRelation& relation)
{
    const ROLE_BRIEF_INFO* const role = Players::Known(server, relation.guid);
    return {relation.guid, role ? role->name : std::string(), Players::Find(server, relation.guid) != nullptr,
            relation.friendship};
}

void Tell(Client& client, Change change, const SampleRelation& relation)
{
    client.Send(FriendListChg{change, InfoOf(client.Server(), relation)});
}

// Whoever knows the role hears that it came or went.
void TellOthers(Client& client, bool isOnline)
{
    for (const auto& other : client.Server().Clients())
        if (other.get() != &client && other->IsInWorld())
            if (const SampleRelation* const relation =
                    FindIn(RelationsOf(client.Server(), other->session->role), client.session->role)) {
                FRIEND_INFO info = InfoOf(client.Server(), *relation);
                info.is_online = isOnline;
                other->Send(FriendListChg{kChanged, info});
            }
}

void OnEnters(Client& client)
{
    FriendList ntf;
    ntf.friend_list.guid = client.session->role;
    for (const SampleRelation& relation : client.OfRole<SampleRelations>().list)
        ntf.friend_list.friends.push_back(InfoOf(client.Server(), relation));
    SetCounts(ntf.friend_list);
    client.Send(ntf);
    TellOthers(client, true);
}

// The new relation takes the place of the old one.
void Relate(Client& client, u64 guid, i16 friendship)
{
    SampleRelations& relations = client.OfRole<SampleRelations>();
    if (SampleRelation* const known = FindIn(relations, guid)) {
        known->friendship = friendship;
        return Tell(client, kChanged, *known);
    }
    relations.list.push_back({guid, friendship});
    SetCounts(relations);
    Tell(client, kAdded, relations.list.back());
}

void OnAdd(Client& client, const FriendAddReq& request)
{
    enum : u8 { kDone, kNobody = 2, kUnwanted, kIsFriend = 6, kAway };
    GameServer& server = client.Server();
    const ROLE_BRIEF_INFO* const role = Players::Known(server, request.player_name);
    Client* const other = role ? Players::Find(server, role->guid) : nullptr;
    const SampleRelation* const known = role ? FindIn(client.OfRole<SampleRelations>(), role->guid) : nullptr;
    const u8 result = !role                                                           ? kNobody
                      : known && known->friendship >= 0                               ? kIsFriend
                      : !other                                                        ? kAway
                      : Players::HasBlocked(server, role->guid, client.session->role) ? kUnwanted
                                                                                      : kDone;
    client.Send(FriendAddReqAck{request.player_name, result});
    if (result != kDone)
        return;
    Relate(client, role->guid, kFriend);
    other->Send(FriendAddReqVerify{Players::NameOf(client)});
}

void OnRemove(Client& client, const FriendDelReq& request)
{
    const ROLE_BRIEF_INFO* const role = Players::Known(client.Server(), request.applicant_name);
    if (!role || role->guid == client.session->role)
        return;
    if (request.move_blacklist) {
        Relate(client, role->guid, kBlocked);
        return Players::Tell(client, fmt::format("你不再听见{}说话。", role->name));
    }
    SampleRelations& relations = client.OfRole<SampleRelations>();
    if (const SampleRelation* const known = FindIn(relations, role->guid)) {
        const SampleRelation gone = *known;
        std::erase_if(relations.list, [&](const SampleRelation& one) { return one.guid == gone.guid; });
        SetCounts(relations);
        Tell(client, kRemoved, gone);
    }
}

void OnDetail(Client& client, const FriendDetailReq& request)
{
    GameServer& server = client.Server();
    const ROLE_BRIEF_INFO* const role = Players::Known(server, request.player_name);
    if (!role)
        return;
    Client* const other = Players::Find(server, role->guid);
    const SampleRelation* const known = FindIn(client.OfRole<SampleRelations>(), role->guid);
    FRIEND_DETAIL detail;
    detail.guid = role->guid;
    detail.name = role->name;
    detail.head = u16(role->head);
    detail.job = u8(role->job);
    detail.gender = u8(role->gender);
    detail.level = u32(role->level);
    detail.friendship = known ? known->friendship : i16(0);
    detail.is_online = other != nullptr;
    if (other) {
        const MapDB* const map = MapDBMgr::Instance().GetByKeyName(other->Get<Visitor>().map);
        detail.position = map ? map->Name : std::string();
        detail.members_num = u8(Teams::SizeOf(*other));
        detail.is_in_team = detail.members_num > 0;
    }
    client.Send(FriendDetailAck{detail});
}

const Enter s_friends{{
    .inWorld = {On(OnAdd), On(OnRemove), On(OnDetail)},
    .enters = OnEnters,
    .leaves = [](Client& client) { TellOthers(client, false); },
}};

} // namespace

bool Players::HasBlocked(GameServer& server, uint64_t role, uint64_t other)
{
    const SampleRelation* const relation = FindIn(RelationsOf(server, role), other);
    return relation && relation->friendship == kBlocked;
}

} // namespace sample

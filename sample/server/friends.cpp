// Friends and black lists. Who wants a friend asks him first; each has a list of his own then.
#include "sample/server/feature.h"
#include "sample/server/players.h"
#include "sample/server/teams.h"
#include "sample/server/town.h"

#include "game/data/map_tables.h"
#include "game/protocol/dialog_messages.h"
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
constexpr u32 kQuestion = 8; // among the server's own
enum Result : u8 { kFriends, kRefused, kNobody, kUnwanted, kIsFriend = 6, kAway };

// Who waits for the role's answer, in their order.
struct Applicants {
    u64 role = 0;
    std::vector<u64> list;
};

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

// The new relation takes the place of the old one. He may be away.
void Relate(GameServer& server, u64 role, u64 guid, i16 friendship)
{
    SampleRelations& relations = RelationsOf(server, role);
    SampleRelation* known = FindIn(relations, guid);
    const Change change = known ? kChanged : kAdded;
    if (!known)
        known = &relations.list.emplace_back(SampleRelation{.guid = guid});
    known->friendship = friendship;
    SetCounts(relations);
    if (Client* const client = Players::Find(server, role))
        Tell(*client, change, *known);
}

// One question at a time: a client that shows one already doesn't hear the next, and is asked again when it answers.
void Ask(Client& client)
{
    const std::vector<u64>& applicants = client.Get<Applicants>().list;
    if (applicants.empty())
        return;
    MsgDlgReq question;
    question.dlg_id = kQuestion;
    question.str = fmt::format("{}想加你为好友。#BUTTON1#好#BUTTONEND##BUTTON2#不了#BUTTONEND#",
                               Players::Known(client.Server(), applicants.front())->name);
    client.Send(question);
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
    if (Applicants& applicants = client.Get<Applicants>(); applicants.role != client.session->role)
        applicants = {.role = client.session->role};
    Ask(client);
}

void OnAnswer(Client& client, const MsgDlgAck& answer)
{
    GameServer& server = client.Server();
    std::vector<u64>& applicants = client.Get<Applicants>().list;
    if (answer.dlg_id == kQuestion && !applicants.empty()) {
        const u64 own = client.session->role, applicant = applicants.front();
        applicants.erase(applicants.begin());
        const auto likes = [&](u64 role, u64 other) {
            const SampleRelation* const known = FindIn(RelationsOf(server, role), other);
            return known && known->friendship == kFriend;
        };
        if (likes(own, applicant) && likes(applicant, own)) // both asked, and the other one has agreed meanwhile
            return Ask(client);
        if (answer.key == 0 && Players::HasBlocked(server, applicant, own)) { // he doesn't want any more
            client.Send(FriendAddReqAck{Players::Known(server, applicant)->name, kUnwanted});
            return Ask(client);
        }
        const Result result = answer.key == 0 ? kFriends : kRefused;
        if (result == kFriends) {
            Relate(server, own, applicant, kFriend);
            Relate(server, applicant, own, kFriend);
            client.Send(FriendAddReqAck{Players::Known(server, applicant)->name, kFriends});
        }
        if (Client* const other = Players::Find(server, applicant))
            other->Send(FriendAddReqAck{Players::NameOf(client), result});
    }
    Ask(client);
}

void OnAdd(Client& client, const FriendAddReq& request)
{
    GameServer& server = client.Server();
    const ROLE_BRIEF_INFO* const role = Players::Known(server, request.player_name);
    Client* const other = role ? Players::Find(server, role->guid) : nullptr;
    const SampleRelation* const known = role ? FindIn(client.OfRole<SampleRelations>(), role->guid) : nullptr;
    if (other == &client || !Players::Of(client)) // his hero has no friends
        return;
    const u8 result = !role                             ? (Stroller(client, request.player_name) ? kRefused : kNobody)
                      : known && known->friendship >= 0 ? kIsFriend
                      : !other                          ? kAway
                      : Players::HasBlocked(server, role->guid, client.session->role) ? kUnwanted
                                                                                      : kFriends;
    if (result != kFriends)
        return client.Send(FriendAddReqAck{request.player_name, result});
    Players::Tell(client, fmt::format("已经问了{}，等对方答复。", role->name));
    std::vector<u64>& applicants = other->Get<Applicants>().list;
    if (std::ranges::count(applicants, client.session->role) == 0)
        applicants.push_back(client.session->role);
    Ask(*other);
}

void OnRemove(Client& client, const FriendDelReq& request)
{
    const ROLE_BRIEF_INFO* const role = Players::Known(client.Server(), request.applicant_name);
    if (!role || role->guid == client.session->role)
        return;
    if (request.move_blacklist) {
        Relate(client.Server(), client.session->role, role->guid, kBlocked);
        return Players::Tell(client, fmt::format("你不再听见{}说话。", role->name));
    }
    SampleRelations& relations = client.OfRole<SampleRelations>();
    std::erase_if(relations.list, [&](const SampleRelation& one) { return one.guid == role->guid; });
    SetCounts(relations);
    Tell(client, kRemoved, {.guid = role->guid}); // again, when the first answer was lost with his line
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
    .inWorld = {On(OnAdd), On(OnAnswer), On(OnRemove), On(OnDetail)},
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

// Rooms where players gather for a match. Nobody plays one here: they open, fill and close.
#include "sample/server/feature.h"
#include "sample/server/players.h"

#include "game/protocol/room_messages.h"

#include <algorithm>
#include <vector>

namespace sample {
namespace {

using namespace protocol;

struct Room {
    MOBA_ROOM_INFO info;
    std::string password;
    std::vector<u64> members; // the host comes first
};

struct Rooms {
    std::vector<Room> open;
    i32 last = 0;
};

Room* RoomOf(Client& client)
{
    for (Room& room : client.Server().Get<Rooms>().open)
        if (std::ranges::count(room.members, client.session->role))
            return &room;
    return nullptr;
}

void TellMembers(GameServer& server, const Room& room)
{
    MobaRoomMemberListNtf ntf;
    ntf.room_id = room.info.room_id;
    for (const u64 guid : room.members) {
        const ROLE_BRIEF_INFO* const role = Players::Known(server, guid);
        MOBA_ROOM_MEMBER_INFO member;
        member.guid = guid;
        member.name = role ? role->name : std::string();
        member.job = role ? u8(role->job) : u8(0);
        member.site = u8(ntf.member_list.size());
        member.host = guid == room.members.front();
        ntf.member_list.push_back(member);
    }
    for (const u64 guid : room.members)
        if (Client* const client = Players::Find(server, guid))
            client->Send(ntf);
}

// The last one closes it.
void Remove(GameServer& server, Room& room, u64 member)
{
    std::erase(room.members, member);
    room.info.cur_num = u16(room.members.size());
    if (!room.members.empty())
        return TellMembers(server, room);
    auto& open = server.Get<Rooms>().open;
    open.erase(open.begin() + (&room - open.data()));
}

void Leave(Client& client)
{
    if (Room* const room = RoomOf(client))
        Remove(client.Server(), *room, client.session->role);
}

void OnLives(GameServer& server)
{
    std::vector<Room>& open = server.Get<Rooms>().open;
    for (size_t i = open.size(); i-- > 0;)
        for (const u64 member : std::vector(open[i].members))
            if (!Players::IsStaying(server, member))
                Remove(server, open[i], member);
}

void OnCreate(Client& client, const CreateMobaRoomReq& request)
{
    Leave(client);
    Rooms& rooms = client.Server().Get<Rooms>();
    Room room;
    room.info = {.room_id = ++rooms.last,
                 .room_name = request.room_name,
                 .max_num = u16(request.vs_num * 2),
                 .cur_num = 1,
                 .lock_ = !request.room_pwd.empty(),
                 .map_id = request.map_id,
                 .room_mode = request.room_mode};
    room.password = request.room_pwd;
    room.members = {client.session->role};
    client.Send(CreateMobaRoomAck{room.info.room_id, 0, {}});
    rooms.open.push_back(std::move(room));
    TellMembers(client.Server(), rooms.open.back());
}

void OnList(Client& client, const GetMobaRoomListReq& request)
{
    MobaRoomListAck ack;
    ack.begin_pos = request.begin_pos;
    for (const Room& room : client.Server().Get<Rooms>().open)
        ack.room_list.push_back(room.info);
    ack.all_pos = u16(ack.room_list.size());
    client.Send(ack);
}

void OnGoIn(Client& client, const EnterMobaRoomReq& request)
{
    Leave(client);
    auto& open = client.Server().Get<Rooms>().open;
    const auto room = std::ranges::find_if(open, [&](const Room& one) { return one.info.room_id == request.room_id; });
    const char* const why = room == open.end()                         ? "没有这个房间。"
                            : room->password != request.room_pwd       ? "密码不对。"
                            : room->info.cur_num >= room->info.max_num ? "房间已经满了。"
                                                                       : "";
    client.Send(EnterMobaRoomAck{request.room_id, *why ? 1 : 0, why});
    if (*why)
        return;
    room->members.push_back(client.session->role);
    ++room->info.cur_num;
    TellMembers(client.Server(), *room);
}

void OnGoOut(Client& client, const ExitMobaRoomReq&)
{
    const Room* const room = RoomOf(client);
    client.Send(ExitMobaRoomAck{room ? room->info.room_id : 0, 0, {}});
    Leave(client);
}

const Enter s_rooms{{.inWorld = {On(OnCreate), On(OnList), On(OnGoIn), On(OnGoOut)}, .lives = OnLives}};

} // namespace
} // namespace sample

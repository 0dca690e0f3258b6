// Talk: with the team, the family, those on the same map or everybody. Nobody hears whom he has blocked.
#include "sample/server/families.h"
#include "sample/server/feature.h"
#include "sample/server/players.h"
#include "sample/server/teams.h"
#include "sample/server/town.h"

#include "game/protocol/chat_messages.h"
#include "game/protocol/script_messages.h"

#include <fmt/format.h>

namespace sample {
namespace {

using namespace protocol;

// As chat lines name a speaker: with level, VIP, gender and job.
std::string SpeakerOf(Client& client)
{
    const ROLE_BRIEF_INFO* role = Players::Of(client);
    return role ? fmt::format("{}:{}:0:{}:{}", role->name, role->level, role->gender, role->job) : "";
}

template <Declared T, class Test>
void TellThose(Client& client, const T& message, Test hear)
{
    GameServer& server = client.Server();
    for (const auto& other : server.Clients())
        if (other->IsInWorld() && hear(*other) &&
            !Players::HasBlocked(server, other->session->role, client.session->role))
            other->Send(message);
}

enum Channel : u8 { kNear = 1, kTeam, kFamily, kMap };

bool Hears(Client& other, Client& client, u8 channel)
{
    switch (channel) {
    case kTeam:
        return Teams::AreTogether(client, other);
    case kFamily:
        return Families::AreTogether(client, other);
    case kNear:
    case kMap:
        return client.Get<Visitor>().map == other.Get<Visitor>().map;
    default:
        return true;
    }
}

void OnChat(Client& client, const RelationChatReq& request)
{
    if (!Hears(client, client, request.type))
        return Players::Tell(client,
                             request.type == kTeam ? "你还没有队伍，没有人听见。" : "你还没有家族，没有人听见。");
    RelationChatNtf ntf;
    ntf.type = request.type;
    ntf.chat_message.role_name = SpeakerOf(client);
    ntf.chat_message.message = request.message;
    TellThose(client, ntf, [&](Client& other) { return Hears(other, client, request.type); });
}

void OnWhisper(Client& client, const PrivateChatNtf& request)
{
    PrivateChatNtf ntf = request;
    ntf.chat_message.role_name = SpeakerOf(client);
    GameServer& server = client.Server();
    Client* const other = Players::Find(server, request.chat_message.role_name);
    if (!other)
        return Players::Tell(client,
                             request.chat_message.role_name +
                                 (Stroller(client, request.chat_message.role_name) ? "没有理你。" : "不在线。"));
    if (!Players::HasBlocked(server, other->session->role, client.session->role))
        other->Send(ntf);
}

void OnSpeaker(Client& client, const SpeakerMsgReq& request)
{
    SpeakerMsgNtf ntf;
    ntf.sender = SpeakerOf(client);
    ntf.msg = request.msg;
    TellThose(client, ntf, [](Client&) { return true; });
}

// A line that begins with "@". Nobody plays the master here.
void OnCommand(Client& client, const GMCommandReq& request)
{
    Players::Tell(client, fmt::format("“@{}”不是这里的命令，也没有人听见。", request.cmd));
}

const Enter s_chat{{.inWorld = {On(OnChat), On(OnWhisper), On(OnSpeaker), On(OnCommand)}}};

} // namespace
} // namespace sample

// Talk: in this small world everybody who is there is near, in one team and in one family.
#include "sample/server/feature.h"
#include "sample/server/players.h"

#include "game/protocol/chat_messages.h"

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

void OnChat(Client& client, const RelationChatReq& request)
{
    RelationChatNtf ntf;
    ntf.type = request.type;
    ntf.chat_message.role_name = SpeakerOf(client);
    ntf.chat_message.message = request.message;
    client.Server().SendAll(ntf);
}

void OnWhisper(Client& client, const PrivateChatNtf& request)
{
    PrivateChatNtf ntf = request;
    ntf.chat_message.role_name = SpeakerOf(client);
    GameServer& server = client.Server();
    Client* const other = Players::Find(server, request.chat_message.role_name);
    if (!other)
        return Players::Tell(client, request.chat_message.role_name + "不在线。");
    if (!Players::HasBlocked(server, other->session->role, client.session->role))
        other->Send(ntf);
}

void OnSpeaker(Client& client, const SpeakerMsgReq& request)
{
    SpeakerMsgNtf ntf;
    ntf.sender = SpeakerOf(client);
    ntf.msg = request.msg;
    client.Server().SendAll(ntf);
}

const Enter s_chat{{.inWorld = {On(OnChat), On(OnWhisper), On(OnSpeaker)}}};

} // namespace
} // namespace sample

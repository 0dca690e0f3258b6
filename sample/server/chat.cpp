// Talk: in this small world everybody who is there is near, in one team and in one family.
#include "sample/server/accounts.h"
#include "sample/server/feature.h"

#include "game/protocol/chat_messages.h"
#include "game/protocol/game_codes.h"
#include "game/protocol/notice_messages.h"

#include <fmt/format.h>

namespace sample {
namespace {

using namespace protocol;

const ROLE_BRIEF_INFO* RoleOf(Client& client)
{
    for (const ROLE_BRIEF_INFO& role : client.OfAccount<SampleAccount>().roles)
        if (role.guid == client.session->role)
            return &role;
    return nullptr;
}

// As chat lines name a speaker: with level, VIP, gender and job.
std::string SpeakerOf(Client& client)
{
    const ROLE_BRIEF_INFO* role = RoleOf(client);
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
    for (const auto& other : client.Server().Clients())
        if (const ROLE_BRIEF_INFO* role = other->IsInWorld() ? RoleOf(*other) : nullptr;
            role && role->name == request.chat_message.role_name)
            return other->Send(ntf);
    CSSysMsgNtf refusal;
    refusal.msg_type = eMsgType_PlayerNotice;
    refusal.msg = request.chat_message.role_name + "不在线。";
    client.Send(refusal);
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

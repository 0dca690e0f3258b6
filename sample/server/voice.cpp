// Gives people the token with which the voice server turns speech into text.
#include "game/protocol/chat_messages.h"
#include "sample/server/feature.h"
#include "sample/server/voice_service.h"

namespace sample {
namespace {

void OnToken(Client& client, const protocol::Voice2TextAuthReq&)
{
    protocol::Voice2TextAuthAck ack;
    ack.token = SpeechToken(client.session->role);
    client.Send(ack);
}

const Enter s_voice{{.inWorld = {On(OnToken)}}};

} // namespace
} // namespace sample

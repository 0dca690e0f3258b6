#include "sample/server/frame_server.h"

namespace sample {

void FrameServer::Poll(const std::function<void(Guest&)>& greet,
                       const std::function<bool(Guest&, protocol::Bytes)>& answer)
{
    while (Descriptor socket = m_listener.Accept()) {
        m_guests.push_back(std::make_unique<Guest>(Guest{FrameStream(std::move(socket))}));
        greet(*m_guests.back());
    }
    for (const auto& guest : m_guests) {
        const auto received = guest->stream.Receive([&](protocol::Bytes frame) { return answer(*guest, frame); });
        guest->isDone = !guest->stream.Flush() || received >= FrameStream::Received::End;
    }
    std::erase_if(m_guests, [](const auto& guest) { return guest->isDone; });
}

} // namespace sample

// A server for connections that speak in frames (frame_stream.h), on the loopback address.
#pragma once

#include "game/net/frame_stream.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace sample {

class FrameServer {
public:
    struct Guest {
        FrameStream stream;
        bool isKnown = false; // for whoever answers: it has greeted
        bool isDone = false;
    };

    // Port 0 takes a free one. Throws std::runtime_error, with the name, when it can't listen.
    FrameServer(uint16_t port, const std::string& name);
    uint16_t Port() const { return m_port; }

    // All that has arrived. `answer` may say that the guest is to go.
    void Poll(const std::function<void(Guest&)>& greet, const std::function<bool(Guest&, protocol::Bytes)>& answer);

private:
    Descriptor m_listener;
    uint16_t m_port = 0;
    std::vector<std::unique_ptr<Guest>> m_guests;
};

} // namespace sample

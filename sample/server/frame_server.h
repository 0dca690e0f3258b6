// A server for connections that speak in frames (frame_stream.h), on the loopback address.
#pragma once

#include "sample/server/listener.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string_view>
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
    FrameServer(uint16_t port, std::string_view name) : m_listener(name, port) {}
    uint16_t Port() const { return m_listener.Port(); }

    // All that has arrived. `answer` may say that the guest is to go.
    void Poll(const std::function<void(Guest&)>& greet, const std::function<bool(Guest&, protocol::Bytes)>& answer);

private:
    Listener m_listener;
    std::vector<std::unique_ptr<Guest>> m_guests;
};

} // namespace sample

// A port of the loopback address that people connect to.
#pragma once

#include "game/net/frame_stream.h"

#include <cstdint>
#include <string_view>

namespace sample {

class Listener {
public:
    // Port 0 takes a free one. Throws std::runtime_error, which names the owner, when it can't listen.
    Listener(std::string_view owner, uint16_t port);

    uint16_t Port() const { return m_port; }
    int Socket() const { return m_socket.Get(); }

    // None when nobody waits.
    Descriptor Accept();

private:
    Descriptor m_socket;
    uint16_t m_port;
};

} // namespace sample

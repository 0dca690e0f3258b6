// Counted frames that a server counts too. At the start of each frame the program says how much time has passed, and
// goes on as soon as the server has done what falls into it: neither sleeps, and an hour of play takes minutes.
#pragma once

#include <cstdint>
#include <string>

namespace engine {

class SharedTime {
public:
    // The server's "address:port". Answers an error text.
    static std::string Join(const std::string& server);
    // No longer when that server has ended.
    static bool IsOn();

    // Called by the clock. Comes back when the server's time is there too.
    static void Pass(uint32_t milliseconds);
};

} // namespace engine

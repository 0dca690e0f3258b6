// The servers' time. It follows the clock on the wall, or the frames of those clients that count theirs: while there
// are such, it goes on as soon as each of them has ended a frame, and none has to sleep.
#pragma once

#include "sample/server/listener.h"

#include <cstdint>
#include <vector>

namespace sample {

// Milliseconds of a clock that only goes forward.
int64_t Now();
// The same as a time of day, from 1970 on: what is kept for the server's next start goes by it.
int64_t TimeOfDay();
uint32_t UnixTime(); // the same in seconds

class WorldTime {
public:
    // Where such clients tell their frames. Time stands still until so many of them have come.
    explicit WorldTime(uint16_t port, int clients = 1);
    ~WorldTime();

    uint16_t Port() const { return m_listener.Port(); }

    // Lets newcomers in, and waits at most so long for the ends of the frames. Answers whether time has gone on: once
    // everything that falls into it is done, call Answer.
    bool Wait(int milliseconds);
    void Answer();
    // There is somebody to wait for.
    bool IsCounted() const { return !m_clients.empty(); }

private:
    struct Counting {
        Descriptor socket;
        int64_t until; // the end of its frame
        bool waits = false;
    };

    void Accept();
    void Listen(Counting& client);

    Listener m_listener;
    std::vector<Counting> m_clients;
    int m_missing;
};

} // namespace sample

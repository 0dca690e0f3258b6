#include "sample/server/world_time.h"

#include <algorithm>
#include <chrono>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>

namespace sample {
namespace {

int64_t OnTheWall()
{
    using namespace std::chrono;
    return duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count();
}

bool s_isCounted = false;
int64_t s_counted = 0; // the time, when it is counted
int64_t s_ahead = 0;   // of the wall, when it isn't
int64_t s_later = 0;   // than it is outside, where frames are counted

void Count(bool isCounted)
{
    if (isCounted == s_isCounted)
        return;
    s_counted = Now();
    s_ahead = s_counted - OnTheWall();
    s_isCounted = isCounted;
}

} // namespace

int64_t Now()
{
    return s_isCounted ? s_counted : OnTheWall() + s_ahead;
}

int64_t TimeOfDay()
{
    using namespace std::chrono;
    static const int64_t s_difference =
        duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count() - OnTheWall();
    return Now() + s_difference + s_later;
}

uint32_t UnixTime()
{
    return uint32_t(TimeOfDay() / 1000);
}

// Who counts frames plays the same at every hour: no midnight comes in between.
WorldTime::WorldTime(uint16_t port, int clients) : m_listener("the count of frames", port), m_missing(clients)
{
    constexpr int64_t kHour = 3'600'000, kZone = 8, kAfternoon = 14;
    s_later = (kAfternoon - (TimeOfDay() / kHour + kZone) % 24) * kHour;
}

WorldTime::~WorldTime()
{
    Count(false);
    s_later = 0;
}

bool WorldTime::Wait(int milliseconds)
{
    Accept();
    std::vector<pollfd> polled;
    for (const Counting& client : m_clients)
        polled.push_back({client.socket.Get(), POLLIN, 0});
    ::poll(polled.data(), polled.size(), milliseconds);
    for (size_t i = 0; i < polled.size(); ++i)
        if (polled[i].revents)
            Listen(m_clients[i]);
    std::erase_if(m_clients, [](const Counting& client) { return !client.socket; });
    Count(IsCounted());
    if (!IsCounted())
        return false;
    const int64_t next = std::ranges::min_element(m_clients, {}, &Counting::until)->until;
    if (m_missing > 0 || !std::ranges::all_of(m_clients, &Counting::waits))
        return false;
    s_counted = next;
    return true;
}

void WorldTime::Answer()
{
    for (Counting& client : m_clients)
        if (client.waits && client.until <= s_counted) {
            client.waits = false;
            const uint8_t answer = 1;
            ::send(client.socket.Get(), &answer, sizeof answer, MSG_NOSIGNAL);
        }
}

void WorldTime::Accept()
{
    while (Descriptor socket = m_listener.Accept()) {
        const int on = 1;
        ::setsockopt(socket.Get(), IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
        m_clients.push_back({std::move(socket), Now()});
        --m_missing;
        Count(true);
    }
}

// Without its socket the client is gone.
void WorldTime::Listen(Counting& client)
{
    constexpr uint32_t kLongest = 60'000;
    uint32_t passed;
    const ssize_t size = ::recv(client.socket.Get(), &passed, sizeof passed, 0);
    if (size != sizeof passed || passed > kLongest || client.waits) {
        client.socket = Descriptor();
        return;
    }
    client.until = std::max(client.until, s_counted) + passed;
    client.waits = true;
}

} // namespace sample

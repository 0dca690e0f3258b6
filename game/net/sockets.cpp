#include "game/net/sockets.h"

#include "engine/core/log.h"
#include "engine/core/shared_time.h"
#include "game/net/name_lookup.h"

#include <arpa/inet.h>
#include <cerrno>
#include <linux/sockios.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <optional>
#include <poll.h>
#include <sys/ioctl.h>
#include <sys/socket.h>
#include <utility>

namespace {

constexpr uint64_t kConnectTime = 10'000; // milliseconds
constexpr uint64_t kClosingTime = 5'000;  // for the last bytes to leave
constexpr int kSilence = 20'000;          // in which the other end hasn't confirmed what was sent

void SetOption(int socket, int level, int name, int value)
{
    ::setsockopt(socket, level, name, &value, sizeof value);
}

} // namespace

struct Sockets::Connection {
    enum State { Resolving, Connecting, Established, kClosing, Gone } state = Resolving;
    SocketSession session = 0;
    SocketEvents* events = nullptr;
    int port = 0;
    uint64_t since = 0; // when the state began
    std::unique_ptr<NameLookup> lookup;
    std::optional<FrameStream> stream;
    bool isUnconfirmed = false; // something that was sent

    // While a phone sleeps its line may die without a word; left alone, the system notices after a quarter of an hour.
    // The limit stands only while something is on its way: with one, a single lost probe would end a quiet line.
    void Await(bool confirmation)
    {
        if (std::exchange(isUnconfirmed, confirmation) != confirmation)
            SetOption(stream->Socket(), IPPROTO_TCP, TCP_USER_TIMEOUT, confirmation ? kSilence : 0);
    }
    tcp_info Measured() const
    {
        tcp_info info{};
        socklen_t size = sizeof info;
        if (state == Established)
            ::getsockopt(stream->Socket(), IPPROTO_TCP, TCP_INFO, &info, &size);
        return info;
    }
    void Enter(State next)
    {
        state = next;
        since = engine::Clock::Milliseconds();
    }
    bool IsLate(uint64_t span) const { return engine::Clock::Milliseconds() - since >= span; }
};

Sockets& Sockets::Instance()
{
    static Sockets sockets;
    return sockets;
}

Sockets::Sockets() = default;
Sockets::~Sockets() = default;

SocketSession Sockets::Connect(const std::string& host, int port, SocketEvents& events)
{
    auto connection = std::make_unique<Connection>();
    connection->session = ++m_last;
    connection->events = &events;
    connection->port = port;
    connection->lookup = std::make_unique<NameLookup>(host);
    connection->Enter(Connection::Resolving);
    if (connection->lookup->IsDone())
        StartConnecting(*connection, connection->lookup->Address());
    m_connections.push_back(std::move(connection));
    if (!m_busy)
        m_busy = std::make_unique<engine::RealTimeWork>();
    return m_last;
}

bool Sockets::Send(SocketSession session, protocol::Bytes bytes)
{
    Connection* connection = Find(session);
    if (!connection || connection->state != Connection::Established)
        return false;
    connection->Await(true);
    return connection->stream->Send(bytes);
}

int Sockets::RoundTripTime(SocketSession session) const
{
    const Connection* connection = Find(session);
    return connection ? int((connection->Measured().tcpi_rtt + 999) / 1000) : 0;
}

bool Sockets::IsStuck(SocketSession session) const
{
    const Connection* connection = Find(session);
    const tcp_info info = connection ? connection->Measured() : tcp_info{};
    return info.tcpi_retransmits > 0 || info.tcpi_probes > 0;
}

void Sockets::Disconnect(SocketSession session)
{
    Connection* connection = Find(session);
    if (!connection)
        return;
    if (connection->state != Connection::Established) {
        connection->Enter(Connection::Gone);
        return;
    }
    // Closing while answers lie unread would throw away what the peer hasn't read yet: so first everything leaves, then
    // the peer closes.
    connection->Enter(Connection::kClosing);
    if (!connection->stream->HasUnsent())
        connection->stream->FinishSending();
}

void Sockets::Run(int rounds)
{
    if (m_isRunning) // asked by a callback
        return;
    m_isRunning = true;
    while (rounds-- > 0 && Poll()) {
    }
    m_isRunning = false;
    std::erase_if(m_connections, [](const auto& connection) { return connection->state == Connection::Gone; });
    // A server that counts the frames itself is never behind; a name is looked up in real time all the same.
    if (std::ranges::none_of(m_connections, [](const auto& connection) {
            return !engine::SharedTime::IsOn() || connection->state == Connection::Resolving;
        }))
        m_busy.reset();
    else if (!m_busy)
        m_busy = std::make_unique<engine::RealTimeWork>();
}

Sockets::Connection* Sockets::Find(SocketSession session) const
{
    for (const auto& connection : m_connections)
        if (connection->session == session && connection->state < Connection::kClosing)
            return connection.get();
    return nullptr;
}

void Sockets::StartConnecting(Connection& connection, const std::string& address)
{
    connection.state = Connection::Connecting; // the time for the name counts too
    connection.lookup.reset();
    sockaddr_in target{};
    target.sin_family = AF_INET;
    target.sin_port = htons(uint16_t(connection.port));
    Descriptor socket(::socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0));
    // Who waits for a seat on a full server says nothing, and would lose it with the line: there the system asks, and
    // half a minute without an answer ends nothing yet.
    constexpr int kAsks = 1, kAfter = 15, kPause = 12, kTimes = 4; // the spans in seconds
    SetOption(socket.Get(), SOL_SOCKET, SO_KEEPALIVE, kAsks);
    SetOption(socket.Get(), IPPROTO_TCP, TCP_KEEPIDLE, kAfter);
    SetOption(socket.Get(), IPPROTO_TCP, TCP_KEEPINTVL, kPause);
    SetOption(socket.Get(), IPPROTO_TCP, TCP_KEEPCNT, kTimes);
    if (!socket || connection.port <= 0 || connection.port > 65535 ||
        ::inet_pton(AF_INET, address.c_str(), &target.sin_addr) != 1)
        return; // reported by the next Run
    if (::connect(socket.Get(), reinterpret_cast<const sockaddr*>(&target), sizeof target) == 0 || errno == EINPROGRESS)
        connection.stream.emplace(std::move(socket));
}

// One look at every connection. Answers whether anything happened.
bool Sockets::Poll()
{
    // Callbacks may add connections: those wait for the next look.
    const size_t count = m_connections.size();
    std::vector<pollfd>& polled = m_polled;
    polled.assign(count, {-1, 0, 0});
    for (size_t i = 0; i < count; ++i) {
        Connection& connection = *m_connections[i];
        if (connection.state == Connection::Resolving && connection.lookup->IsDone())
            StartConnecting(connection, connection.lookup->Address());
        if (connection.state == Connection::Gone || !connection.stream)
            continue;
        const bool writes = connection.state == Connection::Connecting || connection.stream->HasUnsent();
        polled[i] = {connection.stream->Socket(), short(POLLIN | (writes ? POLLOUT : 0)), 0};
    }
    const bool isAnyReady = ::poll(polled.data(), count, 0) > 0;
    for (size_t i = 0; i < count; ++i)
        Work(*m_connections[i], polled[i].revents);
    return isAnyReady;
}

void Sockets::Work(Connection& connection, short ready)
{
    switch (connection.state) {
    case Connection::Resolving:
        if (connection.IsLate(kConnectTime))
            Fail(connection, ETIMEDOUT);
        break;

    case Connection::Connecting:
        if (!connection.stream) {
            Fail(connection, EHOSTUNREACH);
        } else if (ready) {
            int error = 0;
            socklen_t size = sizeof error;
            ::getsockopt(connection.stream->Socket(), SOL_SOCKET, SO_ERROR, &error, &size);
            if (error)
                return Fail(connection, error);
            connection.Enter(Connection::Established);
            connection.events->OnEstablish(connection.session);
        } else if (connection.IsLate(kConnectTime)) {
            Fail(connection, ETIMEDOUT);
        }
        break;

    case Connection::Established: {
        if (int bytes = 0; connection.isUnconfirmed && ::ioctl(connection.stream->Socket(), SIOCOUTQ, &bytes) == 0)
            connection.Await(bytes > 0);
        const bool isBroken = ready & POLLOUT && !connection.stream->Flush();
        if (isBroken || ready & (POLLIN | POLLHUP | POLLERR)) { // the peer's last words still count
            const auto received = connection.stream->Receive([&](protocol::Bytes frame) {
                connection.events->OnRecv(connection.session, frame);
                return connection.state == Connection::Established;
            });
            if (received == FrameStream::Received::BadLength)
                engine::LogWarning("a server sent a frame of impossible length; the connection ends");
            if (received != FrameStream::Received::Stopped && (isBroken || received >= FrameStream::Received::End))
                Terminate(connection);
        }
        break;
    }

    case Connection::kClosing: {
        const bool isUnsent = connection.stream->HasUnsent();
        if (ready & POLLOUT && !connection.stream->Flush())
            connection.Enter(Connection::Gone);
        else if (isUnsent && !connection.stream->HasUnsent())
            connection.stream->FinishSending();
        const bool isOver = ready & (POLLIN | POLLHUP | POLLERR) && connection.stream->Receive([](protocol::Bytes) {
            return true;
        }) > FrameStream::Received::Something;
        if (isOver || connection.IsLate(kClosingTime))
            connection.Enter(Connection::Gone);
        break;
    }

    case Connection::Gone:
        break;
    }
}

void Sockets::Fail(Connection& connection, int systemError)
{
    connection.Enter(Connection::Gone);
    connection.events->OnError(connection.session, systemError);
}

void Sockets::Terminate(Connection& connection)
{
    connection.Enter(Connection::Gone);
    connection.events->OnTerminate(connection.session);
}

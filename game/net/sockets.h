// All TCP sessions of the client. Nothing blocks, and callbacks come only out of Run, on its thread.
//
//     m_session = Sockets::Instance().Connect("127.0.0.1", 9000, *this);
#pragma once

#include "game/net/frame_stream.h"

#include "engine/core/clock.h"

#include <cstdint>
#include <memory>
#include <poll.h>
#include <string>
#include <vector>

// Names a session; 0 is none. Never used again.
using SocketSession = uint64_t;

// Each session has one, which outlives it: disconnect before it goes. All of them may connect and disconnect anyone.
class SocketEvents {
public:
    virtual void OnEstablish(SocketSession) {}
    // One whole frame, its length included. The bytes are valid during the call.
    virtual void OnRecv(SocketSession, protocol::Bytes frame) = 0;
    // The connection didn't come about. The session is gone.
    virtual void OnError(SocketSession, int systemError) = 0;
    // An established connection has ended, from the other side or by a fault. The session is gone.
    virtual void OnTerminate(SocketSession) = 0;

protected:
    ~SocketEvents() = default;
};

class Sockets {
public:
    static Sockets& Instance();

    Sockets();
    ~Sockets();

    // Answers at once; OnEstablish or OnError follows, the latter after 10 seconds at most. The host may be a name.
    SocketSession Connect(const std::string& host, int port, SocketEvents& events);

    // Takes all the bytes or, with false, none: the session isn't established, or is broken.
    bool Send(SocketSession session, protocol::Bytes bytes);

    // Milliseconds that a package takes there and back, measured by the system: frames don't count. 0 when unknown.
    int RoundTripTime(SocketSession session) const;
    // What was sent doesn't get through: the system has to repeat it.
    bool IsStuck(SocketSession session) const;

    // No callback comes any more. What was sent still leaves.
    void Disconnect(SocketSession session);

    // All pending work, once a frame. After `rounds` the rest waits for the next frame.
    void Run(int rounds = 10);

private:
    struct Connection;
    Connection* Find(SocketSession session) const;
    void StartConnecting(Connection& connection, const std::string& address);
    void Work(Connection& connection, short ready);
    void Fail(Connection& connection, int systemError);
    void Terminate(Connection& connection);
    bool Poll();

    std::vector<std::unique_ptr<Connection>> m_connections;
    std::vector<pollfd> m_polled;
    SocketSession m_last = 0;
    bool m_isRunning = false;
    std::unique_ptr<engine::RealTimeWork> m_busy; // while there are connections
};

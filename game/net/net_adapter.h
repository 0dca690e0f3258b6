// Finds the best of several addresses of one server: all are tried at once, each with the handshake, and the answers
// tell delay and load. Main thread only.
#pragma once

#include "game/net/net_status.h"
#include "game/net/sockets.h"

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

// What the client says first on every connection to a game or login server: length, version, zone.
std::array<uint8_t, 12> GetHandshakePkg(uint32_t version, uint32_t zone);

// One address under test.
class NetTester final : SocketEvents {
public:
    // With a port that is no number it never connects.
    NetTester(std::string host, const std::string& port, uint32_t zone, int timeOut);
    ~NetTester();
    NetTester(const NetTester&) = delete;
    NetTester& operator=(const NetTester&) = delete;

    void Update(); // looks at the clock

    bool ConnectSuccess() const { return m_status == NETSTATE_TEST_SUCESS; }
    bool ConnectFinish() const { return ConnectSuccess() || m_status == NETSTATE_TEST_FAILED; }
    bool IsHandTimeOut() const { return m_isHandTimeOut; } // connected, but no answer came in time
    int64_t DelayTime() const;                             // milliseconds; -1 without success
    int OverLoadNum() const;                               // likewise
    const std::string& CurrentIP() const { return m_host; }
    int CurrentPort() const { return m_port; }

private:
    void OnEstablish(SocketSession) override;
    void OnRecv(SocketSession, protocol::Bytes frame) override;
    void OnError(SocketSession, int systemError) override;
    void OnTerminate(SocketSession) override { m_session = 0; } // the clock settles the result
    void Disconnect();
    void Fail(const char* reason);

    std::string m_host;
    int m_port = 0;
    uint32_t m_zone;
    int m_timeOut;
    int64_t m_startedAt;
    int64_t m_delay = 0;
    int32_t m_load = 0;
    bool m_isHandTimeOut = false;
    NetStatus m_status = NETSTATE_INI;
    SocketSession m_session = 0;
};

class NetAdapter {
public:
    // The winner, or an empty host and port 0 when no address answered; `text` tells how many were slow and how many
    // there were.
    using End = std::function<void(const std::string& host, int port, const std::string& text)>;

    int m_IPOverload = 100; // a server with more than 95 % of this is taken only when all have
    int m_IPDelay = 3000;   // milliseconds for the whole test

    // Ends a running test first. False, and no call of `end`, without addresses or with lists of different length.
    bool Start(const std::vector<std::string>& hosts, const std::vector<std::string>& ports, uint32_t zone, End end);
    void Stop(); // without a call of `end`
    bool IsRunning() const { return !m_testers.empty(); }

    void Update(); // once a frame

    struct Candidate {
        int64_t delay;
        int load;
    };
    // The best one's index, -1 of none: near the shortest delay and not crowded, then the smallest load.
    static int ChooseBest(const std::vector<Candidate>& candidates, int fullLoad);

private:
    std::vector<std::unique_ptr<NetTester>> m_testers; // in the order of the list
    int64_t m_endsAt = 0;
    End m_end;
};

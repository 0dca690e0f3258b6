// One request to the gateway for payments and accounts, on a connection of its own: the fastest address is found,
// greets with a check code, gets the enciphered request and answers. Main thread only.
#pragma once

#include "game/net/sockets.h"

#include "engine/core/clock.h"
#include "engine/core/routine.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

struct GatewayRequest {
    int16_t protocolId = 0;
    std::string text;
};

class GatewayExchange final : SocketEvents {
public:
    // The text that came back; none when nobody answered in time. Called once, in a later frame, unless the exchange is
    // gone by then.
    using End = std::function<void(const std::string* reply)>;

    // Addresses are "host:port".
    GatewayExchange(const std::vector<std::string>& addresses, GatewayRequest request, End end);
    ~GatewayExchange();

    // Of the gateway that was chosen; empty before.
    const std::string& Address() const { return m_address; }

    // Milliseconds.
    static constexpr int kChoosing = 5000, kAnswering = 15000;

private:
    struct Candidate {
        std::string host;
        int port;
        SocketSession session;
        int64_t delay = -1; // until it greeted
    };
    struct Alive {
        GatewayExchange* exchange;
    };
    static engine::Routine Run(std::shared_ptr<Alive> alive);
    bool Choose();
    void Open();
    void Close();
    void Finish();

    void OnRecv(SocketSession session, protocol::Bytes frame) override;
    void OnError(SocketSession session, int) override { OnTerminate(session); }
    void OnTerminate(SocketSession session) override;

    std::vector<Candidate> m_candidates;
    GatewayRequest m_request;
    End m_end;
    std::string m_address, m_reply;
    int64_t m_startedAt;
    size_t m_chosen = 0;
    SocketSession m_session = 0;
    bool m_isSent = false, m_hasReply = false;
    std::shared_ptr<Alive> m_alive;
    engine::RealTimeWork m_busy; // counted frames wait for the gateway
};

// Requests to the gateway for payments and accounts, one at a time, and what it answers.
//
//     const bool isSent = net.Send(5, "act=…", [window](const GatewayReply& reply) { … });
//
// Main thread only.
#pragma once

#include "common/json.h"
#include "game/platform/gateway_exchange.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>

struct GatewayReply {
    // 1: done; 10000: nobody could read the answer; -1: there was none; else the gateway's own number.
    int state = -1;
    std::string message;   // for the player
    std::string data;      // or
    nlohmann::json object; // the same as an object
    std::string userId;
    bool isNewAccount = false;
    std::string orderNo, paySence, referer;
    int channelId = 0;
    uint32_t rate = 100; // goods for one of money
    // Secrets: never logged.
    std::string phoneAuthToken, phoneLoginToken, token;
    std::string wxAccessToken, openId, unionId, wxNickName;

    bool HasAnswer() const { return state != -1; }
};

class PayRegisterNet {
public:
    enum Kind { Registration = 1, Payment = 2 };
    explicit PayRegisterNet(Kind kind) : m_kind(kind) {}

    using Done = std::function<void(const GatewayReply&)>;
    // `done` is called once, however the request ends, unless this object is gone by then. While one is under way the
    // last other one for accounts waits. Answers false when neither happens: the same again, or a second payment.
    bool Send(int16_t protocolId, const std::string& text, Done done);
    bool IsBusy() const { return m_exchange != nullptr; }

    // What the gateway's text says.
    static GatewayReply Parse(const std::string& text);

private:
    struct Request {
        int16_t protocolId;
        std::string text;
        Done done;
    };
    void Start(Request request);
    void End(const std::string* text);

    Kind m_kind;
    Request m_request; // under way
    std::optional<Request> m_next;
    std::unique_ptr<GatewayExchange> m_exchange;
};

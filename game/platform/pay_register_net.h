// Requests to the gateway for payments and accounts, one at a time, and what it answers.
//
//     const bool isSent = net.Send(5, "act=…", [window](const GatewayReply& reply) { … });
//
// Main thread only.
#pragma once

#include "game/platform/gateway_exchange.h"

#include <nlohmann/json.hpp>

#include <functional>
#include <memory>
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
    // False while another request is under way: nothing was sent then, and `done` isn't called. Else it is called once,
    // however the request ends, unless this object is gone by then.
    bool Send(int16_t protocolId, const std::string& text, Done done);
    bool IsBusy() const { return m_exchange != nullptr; }

    // What the gateway's text says.
    static GatewayReply Parse(const std::string& text);

private:
    void End(const std::string* text, int16_t protocolId, const Done& done);

    Kind m_kind;
    std::unique_ptr<GatewayExchange> m_exchange;
};

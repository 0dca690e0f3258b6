// Buying: an order from the payment service first, then the phone, a page or the browser with the address that it
// gives. The server credits it on its own. Main thread only.
#pragma once

#include "game/base/owner.h"
#include "game/platform/pay_register_net.h"

#include <functional>
#include <string>
#include <string_view>

class Payment {
public:
    // The key under which orders are signed. The game server hands it out, enciphered, after each login.
    static void DecodeKey(std::string_view crypted);
    static inline Owned<Owner::Account, std::string> m_AgentKey; // secret: never logged

    enum class Way { Alipay, WeChat };
    using Done = PayRegisterNet::Done;

    // False when nothing is sent: a request is under way, or the session lacks something.
    bool Order(Way way, int money, const std::string& customParam, Done done);
    bool QueryBonus(Done done);
    bool RequestPayResult(const std::string& orderId, Done done);
    bool IsBusy() const { return m_net.IsBusy(); }

    // For payments inside of live streams.
    using DouyinPreOrderCallback =
        std::function<void(const std::string& sdkParam, int code, const std::string& message)>;
    void GetDouyinLivePreOrderInfo(int money, const std::string& productId, const std::string& productName,
                                   const std::string& productDesc, DouyinPreOrderCallback done);

private:
    PayRegisterNet m_net{PayRegisterNet::Payment};
};

class PayHelper : public Singleton<PayHelper> {
public:
    // From the order to the payment. A purchase while another is under way is only told about, and so is a refused
    // order unless `refused` takes it.
    void Buy(Payment::Way way, int money, const std::string& productName, const std::string& customParam,
             std::function<void(const GatewayReply&)> refused = {});
    // Goes on with an accepted order.
    void Continue(Payment::Way way, int money, const std::string& productName, const GatewayReply& order);
    Payment& GetPayment() { return m_payment; }

    // A page over the whole screen; `referer` is where it believes to come from.
    static void ShowPayWebView(const std::string& address, const std::string& referer);

private:
    Payment m_payment;
};

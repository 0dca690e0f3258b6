#pragma once

#include "portal/api/http.h"

class QNetworkReply;

namespace portal {

// The real network. Ordinary cookies live in memory as long as this does, or until they are forgotten. Any number of
// requests may wait for one host.
class NetworkTransport : public Transport {
public:
    NetworkTransport();
    // Ends what is still under way: its callers get the cancellation.
    ~NetworkTransport() override;

    Task<HttpReply> send(std::shared_ptr<const HttpRequest> request) override;
    void forgetCookies() override;

private:
    class Network;
    std::unique_ptr<Network> m_network;
};

} // namespace portal

// The services around the game: the gateway that takes orders, and the web addresses that reports go to. They check
// what real ones check, the signatures above all.
#pragma once

#include "sample/server/frame_server.h"
#include "sample/server/register_service.h"
#include "sample/server/web_server.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace sample {

class PayGateway {
public:
    // Listens on the loopback address; 0 takes a free port. Throws std::runtime_error when it can't. Paid is at `shop`;
    // requests about accounts go to the other service.
    PayGateway(uint16_t port, std::string shop,
               std::shared_ptr<KeptRecords> accounts = std::make_shared<KeptRecords>());
    uint16_t Port() const { return m_server.Port(); }
    void Poll();

    // What an order gets. One of more than 5,000 is refused.
    static std::string Answer(const std::string& order, const std::string& shop);

private:
    FrameServer m_server;
    std::string m_shop;
    RegisterService m_accounts;
};

// As the game server hands it out to those in the world.
std::string EncipheredAgentKey();

// The list of the web services, and those that take reports.
void ServeReports(WebServer& web);

} // namespace sample

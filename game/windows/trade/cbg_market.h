// The treasure house, the players' market for money, outside of its window: what it says of itself, its web service,
// and its pages, which open in the browser with a ticket of the game server.
#pragma once

#include "game/gui/wnd_ref.h"
#include "game/protocol/game_codes.h"

#include <nlohmann/json_fwd.hpp>

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

// Once, at start-up.
void HandleTreasureHouseMessages();

// Holds for as long as the program runs.
struct CBGRules {
    protocol::u32 openStatus = protocol::e_CBG_OPEN_ITEM_AND_ROLE;
    int commissionRate = 0, roleMinimumServiceFee = 0; // for the scripts
    int errCode = 0;                                   // below 0 the text says why nobody comes in
    std::string errMsg;
    int64_t testEndTime = 0; // Unix seconds; nobody comes in before

    static CBGRules& The();
    bool SellsItems() const
    {
        return openStatus == protocol::e_CBG_OPEN_ITEM || openStatus > protocol::e_CBG_OPEN_ROLE;
    }
    bool SellsRoles() const { return openStatus > protocol::e_CBG_OPEN_ITEM; }
    // What the text doesn't name stays. A text that is none changes nothing; the log has it.
    void Read(std::string_view json);
};

struct CBGMarket {
    // The page for that opens as soon as the ticket comes. "SellBuy|123" is a good; see CbgPageAddress.
    static void GetTicket(const std::string& params);
    static void OnTicket(const std::string& ticket, const std::string& params);
    // In the browser, unless the launcher forbids that while the game is being left.
    static void OpenPage(const std::string& address);

    // Asks the web service, in the name of the account. A fault is told to the player; `done` gets the answer's data,
    // and isn't called when the window is gone by then.
    static void Ask(std::string_view path, const std::string& tag, const RDWndBase& window,
                    std::function<void(const nlohmann::json& data)> done);
};

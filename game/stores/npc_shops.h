// What the servers say about buying from people and selling to them, on its way to the windows.
#pragma once

#include "game/base/door.h"
#include "game/protocol/shop_messages.h"

struct NpcShops {
    static inline Door<void(const protocol::TradeNpcShopNtf& goods)> Show{"people's shops"};
    // To the shop that is open.
    static inline Door<void(const protocol::TradeNpcShopNumNtf& stock)> SetStock{"the stock of people's shops"};
    static inline Door<void(const protocol::TaobaoNpcShopAck64& pieces)> ShowPieces{"single pieces in people's shops"};
    // What the chosen thing brings, or what its repair costs.
    static inline Door<void(int32_t gold)> ShowValue{"selling to people, and repairs"};
};

// What the servers say about buying from people and selling to them, on its way to the windows.
#pragma once

#include "game/base/door.h"
#include "game/protocol/game_codes.h"
#include "game/protocol/shop_messages.h"

struct NpcShops {
    static inline Door<void(const protocol::TradeNpcShopNtf& goods)> Show{"people's shops"};
    // To the shop that is open.
    static inline Door<void(const protocol::TradeNpcShopNumNtf& stock)> SetStock{"the stock of people's shops"};
    static inline Door<void(const protocol::TaobaoNpcShopAck64& pieces)> ShowPieces{"single pieces in people's shops"};
    // The window in which the player gives one of his things.
    static inline Door<void(protocol::FIXSELL_TYPE type)> OpenFixSell{"the window for selling and repairs"};
    // What the chosen thing brings, or what its repair costs.
    static inline Door<void(int32_t gold)> ShowValue{"selling to people, and repairs"};
};

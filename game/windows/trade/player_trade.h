// A trade between the player and another one nearby: who asks whom, and how far both are. Everything is a request; the
// window (item_exchange.h) shows only what the server says.
#pragma once

#include "game/base/owner.h"

#include <cstdint>

class TradeP2PDataMgr : public OwnedStore<TradeP2PDataMgr, Owner::Role> {
public:
    static constexpr const char* kRequests = "交易请求消息"; // in CallBackMgr

    void DoTradeP2PRequest(uint64_t target);
    void InterruptTradeP2P(); // from this side
    // Tells the player why not.
    static bool MayTradeWith(uint64_t role, int notThere);

    struct Side {
        bool isLocked = false, isConfirmed = false;
    };
    Side self, target;
};

// Once, at start-up.
void HandlePlayerTradeMessages();

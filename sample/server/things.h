// What other features ask of a role's things.
#pragma once

#include "sample/server/game_server.h"

#include <cstdint>

namespace sample {

struct Belongings {
    static int Count(Client& client, uint16_t kind); // in the bag
    static void Take(Client& client, uint16_t kind, int amount);
    static bool Give(Client& client, uint16_t kind, int amount); // false without room
    static void GiveGold(Client& client, int64_t amount);        // a price is below 0; see CanPay
    static bool CanPay(Client& client, int64_t amount);

    // Of one thing, by its number; 0 and false when it isn't there.
    static int Value(Client& client, uint64_t thing); // all of the stack
    static bool Destroy(Client& client, uint64_t thing);
    static int RepairCost(Client& client, uint64_t thing);
    static void Repair(Client& client, uint64_t thing);
};

} // namespace sample

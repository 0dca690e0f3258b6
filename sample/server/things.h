// What other features ask of a role's things.
#pragma once

#include "game/protocol/game_codes.h"
#include "game/protocol/item_records.h"
#include "sample/server/game_server.h"

#include <cstdint>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace sample {

struct Belongings {
    static int Count(Client& client, uint16_t kind); // in the bag
    static std::vector<const protocol::ITEM_INFO_64*> Worn(Client& client);
    // Of the charms that the role wears; the last use destroys it. False when there is none of that kind.
    static bool UseCharm(Client& client, uint8_t kind, int times);
    static void Take(Client& client, uint16_t kind, int amount);
    static bool Give(Client& client, uint16_t kind, int amount); // false without room
    using Kinds = std::vector<std::pair<uint16_t, int>>;         // and how many of each
    // Out of the bag and into it. False, and nothing has changed, when some are missing or don't fit.
    static bool Exchange(Client& client, const Kinds& taken, const Kinds& given);
    // A price is below 0; see CanPay.
    static void GiveMoney(Client& client, protocol::role_attr_ext kind, int64_t amount);
    static bool CanPay(Client& client, protocol::role_attr_ext kind, int64_t amount);
    static void GiveGold(Client& client, int64_t amount) { GiveMoney(client, protocol::role_gold, amount); }
    static bool CanPay(Client& client, int64_t amount) { return CanPay(client, protocol::role_gold, amount); }

    // In words: "红莲汁×3"; "20元宝" or gold.
    static std::string NameOf(uint16_t kind, int amount);
    static std::string SumOf(protocol::role_attr_ext kind, int64_t amount);

    // ---- From hand to hand. What may change hands lies in the bag, isn't bound and can be traded.

    static const protocol::ITEM_INFO_64* Tradable(Client& client, uint64_t thing); // none when it may not
    // Everything about it but its place. What was offered and has another mark now isn't what was offered.
    static std::vector<uint8_t> Mark(protocol::ITEM_INFO_64 thing);
    static int FreeCells(Client& client);
    // Off the stack; the rest stays. None when there aren't as many.
    static std::optional<protocol::ITEM_INFO_64> TakeOut(Client& client, uint64_t thing, int amount);
    static std::optional<protocol::ITEM_INFO_64> TakeWhole(Client& client, uint64_t thing);
    // A new one, which nobody has yet.
    static protocol::ITEM_INFO_64 Make(Client& client, uint16_t kind, int amount);
    // False without room. One without a number gets a new one.
    static bool PutIn(Client& client, protocol::ITEM_INFO_64 thing);
    // At that place, or joined or exchanged with what lies there. False when it may not.
    static bool PutAt(Client& client, protocol::ITEM_INFO_64 thing, int site);
    // To where it lay until it was taken just now.
    static void PutBack(Client& client, protocol::ITEM_INFO_64 thing);

    // By its place; none when nothing lies there.
    static const protocol::ITEM_INFO_64* At(Client& client, int site);
    static void GiveAt(Client& client, uint16_t kind, int site);
    // What is new about it; it keeps its number and its place.
    static void Change(Client& client, const protocol::ITEM_INFO_64& thing);

    // Of one thing, by its number; 0 and false when it isn't there.
    static int Value(Client& client, uint64_t thing); // all of the stack
    static bool Destroy(Client& client, uint64_t thing);
    static int RepairCost(Client& client, uint64_t thing);
    static std::string Repair(Client& client, uint64_t thing); // its name; empty when it isn't there

    // ---- What is worn

    static std::vector<protocol::ITEM_INFO_64> Worn(KeptRecords& kept, uint64_t role);
    // A little of its durability goes; it stays at 0.
    static void WearOut(Client& client, int site);

    // To one who comes: all that he has, his bags and his money. The first time he finds some gifts.
    static void Tell(Client& client);
};

} // namespace sample

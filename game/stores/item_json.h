// Items as short JSON texts, in which they travel through scripts and the family's warehouse; and three small helps for
// other JSON texts.
#pragma once

#include "game/protocol/item_records.h"

#include <nlohmann/json_fwd.hpp>

#include <string_view>

struct GameItemJson {
    //     {"g": "1A2B3C", "i": 501, "n": "Potion", "s": 23, "a": 5}
    // GUID, template, name, site, amount; more may follow. False when one of these is missing or anything can't be
    // read; what stood before the fault is in the record.
    static bool Json2Item(protocol::ITEM_INFO_64& item, std::string_view json);

    // Whether it looks like an object or a list.
    static bool IsJson(std::string_view text);
    // False for an empty object too. A zero byte at the end doesn't count.
    static bool TryParse(std::string_view text, nlohmann::json& data);
    // None without such a member.
    static const nlohmann::json* GetJsonValue(const nlohmann::json& data, std::string_view key);
};

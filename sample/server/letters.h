// Letters that other features send.
#pragma once

#include "game/protocol/item_records.h"
#include "sample/server/game_server.h"

#include <cstdint>
#include <string>
#include <vector>

namespace sample {

struct Letter {
    static constexpr size_t kMostThings = 5;

    std::string from, text;
    int32_t gold = 0, ingots = 0;
    std::vector<protocol::ITEM_INFO_64> things = {};

    // To the client's role, who hears of it at once.
    static void Send(Client& client, Letter letter);
};

} // namespace sample

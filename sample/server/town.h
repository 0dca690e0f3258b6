// The town that roles come to, as its other features see it.
#pragma once

#include "sample/server/feature.h"
#include "sample/server/market_scene.h"

#include "game/protocol/role_messages.h"

#include <map>
#include <optional>

struct ItemDB;

namespace sample {

struct Town {
    std::optional<Market> market; // none in a world without the town
    int64_t goesOnAt = 0;
};

// A role as the others see it.
struct Visitor {
    protocol::PlayerAppearNtf64 look;
};

void TellAll(GameServer& server, const std::vector<protocol::AnyMessage>& told);
void TellAttributes(Client& client, const std::map<int, int64_t>& attributes);

// Something bit a visitor of the town, and he drinks against it.
void OnBite(GameServer& server, const Market::Bite& bite);
void OnDrink(Client& client, const ItemDB& potion);

} // namespace sample

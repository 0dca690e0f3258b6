// The town that roles come to, as its other features see it.
#pragma once

#include "sample/server/feature.h"
#include "sample/server/market_scene.h"

#include "game/protocol/role_messages.h"

#include <map>
#include <optional>
#include <string>
#include <utility>

struct ItemDB;

namespace sample {

struct Town {
    std::optional<Market> market; // none in a world without the town
    int64_t goesOnAt = 0;
};

// A role as the others see it.
struct Visitor {
    protocol::PlayerAppearNtf64 look;
    std::string map = Market::kMap; // its name in the tables
};

// To all on the role's map, who see it with their own eyes.
template <protocol::Declared T>
void TellHere(Client& client, const T& message)
{
    const uint64_t hero = std::exchange(client.hero, 0);
    for (const auto& other : client.Server().Clients())
        if (other->IsInWorld() && other->Get<Visitor>().map == client.Get<Visitor>().map)
            other->Send(message);
    client.hero = hero;
}
// To all in the town.
void TellAll(GameServer& server, const std::vector<protocol::AnyMessage>& told);
void TellAttributes(Client& client, const std::map<int, int64_t>& attributes);

// Something bit a visitor of the town, and he drinks against it.
void OnBite(GameServer& server, const Market::Bite& bite);
void OnDrink(Client& client, const ItemDB& potion);

} // namespace sample

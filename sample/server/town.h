// The world that roles come to, as its other features see it.
#pragma once

#include "sample/server/feature.h"
#include "sample/server/living_map.h"

#include "game/protocol/role_messages.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

struct BuffDB;
struct ItemDB;

namespace sample {

struct Town {
    static constexpr const char* kName = "reed_town"; // in the tables, like all maps' names
    static constexpr const char* kField = "evening_field";

    std::map<std::string, std::unique_ptr<LivingMap>> maps; // none in a world without the town
    int64_t goesOnAt = 0;
};

// A role as the others see it, and how strong it is.
struct Visitor {
    protocol::PlayerAppearNtf64 look;
    std::string map = Town::kName;
    std::pair<int, int> attack{2, 5}, defence{0, 1}; // at least, at most
    int accuracy = 0, dodge = 0;
    int64_t stepsUntil = 0;  // the time that its steps take
    int64_t sparedUntil = 0; // by creatures, since it got up among them
};

// The life around the role; none in a world without the town.
LivingMap* MapOf(Client& client);
// To all who are on a map.
template <protocol::Declared T>
void TellOn(GameServer& server, const std::string& map, const T& message)
{
    for (const auto& client : server.Clients())
        if (client->IsInWorld() && client->Get<Visitor>().map == map)
            client->Send(message);
}
// To all on the role's map, who see it with their own eyes.
template <protocol::Declared T>
void TellHere(Client& client, const T& message)
{
    const uint64_t hero = std::exchange(client.hero, 0);
    TellOn(client.Server(), client.Get<Visitor>().map, message);
    client.hero = hero;
}
// What has happened on a map, and what comes of it for those who did it.
void TellMap(GameServer& server, const std::string& map, const std::vector<protocol::AnyMessage>& told);
void TellAttributes(Client& client, const std::map<int, int64_t>& attributes);
void TellHealth(Client& client); // also to those who see it
// The role as it appears to those who come now, with all that it suffers from.
protocol::PlayerAppearNtf64 LookOf(Client& client);
// What a role or a creature suffers from.
std::vector<protocol::BUFF_INFO> MarksOn(GameServer& server, uint64_t target);
// Who only strolls about on the role's map, by his name; none when nobody there is called so.
const protocol::PlayerAppearNtf64* Stroller(Client& client, std::string_view name);

// To another place. Those who are there see the role come.
void Travel(Client& client, const std::string& map, int x, int y);
// To where the dead of the town get up.
void ReturnToTown(Client& client);

// Something bit a visitor, and he drinks against it.
void OnBite(GameServer& server, const LivingMap::Bite& bite);
void OnDrink(Client& client, const ItemDB& potion);
constexpr uint8_t kLeadsHome = 3; // ItemDB::SubType of what is used up
// The role is in that state for so many seconds, with what it does.
void PutInState(Client& client, const BuffDB& state, int seconds);

} // namespace sample

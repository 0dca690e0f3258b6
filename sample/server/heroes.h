// The player's hero: a lantern's spirit with a bag, skills and a head of his own. He follows, guards a place or fights,
// as he is told, and what he asks for himself is answered as if he were a player.
#pragma once

#include "game/protocol/appearance_messages.h"
#include "sample/server/game_server.h"
#include "sample/server/living_map.h"

#include <memory>
#include <optional>
#include <string>

namespace sample {

struct Heroes {
    static const protocol::PlayerAppearNtf64* Out(Client& client); // beside the player; none while he is at home
    // False when the bitten one is no hero.
    static bool Bite(GameServer& server, const LivingMap::Bite& bite);
    // The scripts' forms that call him and send him home; none for other forms.
    static std::optional<std::string> Answer(Client& client, const std::string& script, const std::string& function);
};

// The client speaks for its hero, and hears what is for him, as long as this lasts.
class AsHero {
public:
    AsHero(Client& client, std::shared_ptr<Session> hero);
    ~AsHero();
    AsHero(const AsHero&) = delete;
    AsHero& operator=(const AsHero&) = delete;

private:
    Client& m_client;
    std::shared_ptr<Session> m_player;
};

} // namespace sample

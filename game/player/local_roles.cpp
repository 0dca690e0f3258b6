// The roles that this client leads: the player's own and his hero companion.
#include "game/roles/role_manager.h"

namespace {

class LocalPlayer : public Player {
public:
    eRoleType RoleType() const override { return eRoleType::PlayerSelf; }
};

class HeroCompanion : public Player {
public:
    eRoleType RoleType() const override { return eRoleType::PlayerHero; }
};

const bool s_filled = RoleManager::MakePlayerSelf.Fill([]() -> NodeRef<Player> { return Node::Make<LocalPlayer>(); }) &&
                      RoleManager::MakePlayerHero.Fill([]() -> NodeRef<Player> { return Node::Make<HeroCompanion>(); });

} // namespace

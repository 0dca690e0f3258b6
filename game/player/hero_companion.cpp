// The hero companion, whom the player leads beside his own role.
#include "game/roles/role_manager.h"

namespace {

class HeroCompanion : public Player {
public:
    eRoleType RoleType() const override { return eRoleType::PlayerHero; }
};

const bool s_filled = RoleManager::MakePlayerHero.Fill([]() -> NodeRef<Player> { return Node::Make<HeroCompanion>(); });

} // namespace

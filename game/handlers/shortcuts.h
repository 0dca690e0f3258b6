// What every handler of the world's messages says again and again.
#pragma once

#include "game/lua/game_gui_data_bridge.h"
#include "game/lua/script_words.h"
#include "game/net/net_module.h"
#include "game/roles/role_manager.h"

inline RoleManager& Roles()
{
    return *Managers::Role();
}

// The message came for the hero companion, inside a package of his.
inline bool IsForHero()
{
    return Modules::Net()->IsUseDummyPkg();
}

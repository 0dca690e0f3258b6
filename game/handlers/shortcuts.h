// What every handler of the world's messages says again and again.
#pragma once

#include "game/net/net_module.h"
#include "game/roles/role_manager.h"
#include "game/script/runtime/game_gui_data_bridge.h"
#include "game/script/runtime/script_words.h"

inline RoleManager& Roles()
{
    return *Managers::Role();
}

// The message came for the hero companion, inside a package of his.
inline bool IsForHero()
{
    return Modules::Net()->IsUseDummyPkg();
}

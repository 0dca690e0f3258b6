// What every handler of the world's messages says again and again.
#pragma once

#include "game/net/net_module.h"
#include "game/roles/role_manager.h"
#include "game/script/runtime/game_gui_data_bridge.h"

inline RoleManager& Roles()
{
    return *Managers::Role();
}

// The message came for the hero companion, inside a package of his.
inline bool IsForHero()
{
    return Modules::Net()->IsUseDummyPkg();
}

template <class... Values>
void TellScripts(int event, const Values&... values)
{
    GameGUIDataBridge::Instance().OnGameLuaEvent(event, values...);
}

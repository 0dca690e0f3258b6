// The two things that the game says to its scripts all day.
#pragma once

#include "game/lua/game_gui_data_bridge.h"
#include "game/lua/lua_manager.h"

// Something has happened: an event with its values.
template <class... Values>
void TellScripts(int event, const Values&... values)
{
    GameGUIDataBridge::Instance().OnGameLuaEvent(event, values...);
}

// What they set under that name.
template <class T>
T ScriptGlobal(const char* name, T otherwise)
{
    return LuaManager::Instance().GetLuaGlobal(name, otherwise);
}

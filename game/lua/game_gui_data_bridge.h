// How the scripts hear of what happens in the game.
//
//     GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_ONADDITEM, name, guid, templateId, amount);
#pragma once

#include "game/base/singleton.h"
#include "game/lua/lua_event_define.h"
#include "game/lua/lua_manager.h"

class GameGUIDataBridge : public Singleton<GameGUIDataBridge> {
public:
    // Calls their OnGameLuaEvent with the event; its values are in LuaParam. 64-bit numbers come as decimal text, a
    // list as its elements joined with "#". Always returns: an error of the scripts is only logged.
    template <class... Args>
    void OnGameLuaEvent(int event, const Args&... args)
    {
        LuaManager::SetParams(args...);
        LuaManager::CallFunction("OnGameLuaEvent", event);
    }

    // An event of a window, for the function that the scripts named for it.
    void CallUIEventLuaFunc(std::string_view function, int window, int64_t lParam, int x, int y, std::string_view param)
    {
        LuaManager::Instance().SetTemporary(window);
        LuaManager::CallFunction(function, window, lParam, x, y, param);
    }
};

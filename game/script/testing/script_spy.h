// Lets a test see that the game calls a function of its scripts.
//
//     const ScriptSpy spy("OnGameLuaEvent", [&](int event) { told += event == 30; }); // gets the first argument
#pragma once

#include "game/lua/lua_state.h"

#include <lua.hpp>

#include <functional>
#include <string>

class ScriptSpy {
public:
    ScriptSpy(std::string function, std::function<void(int first)> call)
        : m_function(std::move(function)), m_call(std::move(call)), m_isOpener(!LuaState::Current())
    {
        if (m_isOpener)
            LuaState::Open();
        lua_State* L = LuaState::Current();
        lua_pushlightuserdata(L, this);
        lua_pushcclosure(
            L,
            [](lua_State* L) {
                static_cast<const ScriptSpy*>(lua_touserdata(L, lua_upvalueindex(1)))->m_call(int(lua_tointeger(L, 1)));
                return 0;
            },
            1);
        lua_setglobal(L, m_function.c_str());
    }
    ~ScriptSpy()
    {
        if (m_isOpener) {
            LuaState::Close();
        } else if (lua_State* L = LuaState::Current()) {
            lua_pushnil(L);
            lua_setglobal(L, m_function.c_str());
        }
    }
    ScriptSpy(const ScriptSpy&) = delete;
    ScriptSpy& operator=(const ScriptSpy&) = delete;

private:
    std::string m_function;
    std::function<void(int)> m_call;
    bool m_isOpener;
};

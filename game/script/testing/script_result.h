// What scripts get for their calls.
#pragma once

#include "game/script/runtime/lua_manager.h"

#include <gtest/gtest.h>

#include <initializer_list>
#include <string>

// All that the chunk returns, tables with their elements, with blanks between. "error" when it fails.
inline std::string ScriptResult(const std::string& chunk)
{
    LuaState::DoString("function Text(...) local t = {} for i = 1, select('#', ...) do local v = select(i, ...) "
                       "t[i] = type(v) == 'table' and '{' .. Text(unpack(v)) .. '}' or tostring(v) end return "
                       "table.concat(t, ' ') end",
                       "test");
    LuaState::SetVar("result", "error");
    LuaManager::Instance().RunLuaString("LuaRet = nil result = Text((function() " + chunk + " end)())", "test");
    return LuaState::GetVar<std::string>("result");
}

struct ScriptCase {
    const char* chunk; // an expression, or statements that return
    const char* result;
};
inline void CheckScripts(std::initializer_list<ScriptCase> cases)
{
    for (const ScriptCase& one : cases) {
        const std::string chunk = one.chunk;
        EXPECT_EQ(ScriptResult((chunk.find("return ") == chunk.npos ? "return " : "") + chunk), one.result) << chunk;
    }
}

// What scripts get for their calls.
#pragma once

#include "game/lua/lua_manager.h"
#include "game/lua/script_api.h"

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

// Some calls with arguments of all kinds, among them what `own` returns, which is run before each.
inline void CallWithAnything(ScriptApi api, const ScriptMember& member, const std::string& own)
{
    constexpr const char* objects[] = {"GUI", "UI", "CL"};
    const std::string call = std::string(objects[int(api)]) + ", '" + member.name + "'";
    SCOPED_TRACE(call);
    LuaManager::Instance().RunLuaString(
        "local api, name = " + call + " for round = 1, 12 do local things = {(function() " + own +
            " end)()} for _, thing in ipairs({0, 1, -1, 2, 7, 255, 65536, 4294967295, 1e300, 0.5, '', '-1', 'x,y', "
            "'<a>', "
            "'{', true, false, {}, {1, 2}, {{1}}, function() return 1 end}) do things[#things + 1] = thing end "
            "local passed, count = {}, " +
            std::to_string(member.arguments) +
            " for i = 1, count do passed[i] = things[math.random(#things + 1)] end "
            "pcall(api[name], api, unpack(passed, 1, count)) end",
        "test");
}

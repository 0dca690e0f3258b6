// What the layer between the game and its scripts costs, against the bare calls of Lua that do the same.
#include "bench/ratio.h"
#include "game/base/debug.h"
#include "game/script/runtime/game_gui_data_bridge.h"
#include "game/script/runtime/lua_module.h"
#include "game/script/runtime/script_api.h"

#include <lua.hpp>

namespace {

int s_sum = 0;

const ClMembers s_members = {Member("BenchAdd", [](int a, int b, int c) { s_sum += a + b + c; })};

int PlainAdd(lua_State* L)
{
    s_sum += int(luaL_checkinteger(L, 2)) + int(luaL_checkinteger(L, 3)) + int(luaL_checkinteger(L, 4));
    return 0;
}

lua_State* Scripts()
{
    static lua_State* const L = [] {
        LuaModule::InitializationScriptEngine();
        LuaState::DoString("CL = Veltor3DGame.GameLuaAPI.Instance Plain = {} "
                           "function OnGameLuaEvent(id) sum = LuaParam[1] + LuaParam[2] + #LuaParam[3] end "
                           "function Members() local CL = CL for i = 1, 1000 do CL:BenchAdd(i, 2, 3) end end "
                           "function Plains() local Plain = Plain for i = 1, 1000 do Plain:Add(i, 2, 3) end end",
                           "bench");
        lua_getglobal(LuaState::Current(), "Plain");
        lua_pushcfunction(LuaState::Current(), PlainAdd);
        lua_setfield(LuaState::Current(), -2, "Add");
        lua_pop(LuaState::Current(), 1);
        return LuaState::Current();
    }();
    return L;
}

void EventByHand(benchmark::State& state)
{
    lua_State* L = Scripts();
    for (auto _ : state) {
        lua_createtable(L, 3, 0);
        lua_pushnumber(L, 43);
        lua_rawseti(L, -2, 1);
        lua_pushnumber(L, 7);
        lua_rawseti(L, -2, 2);
        lua_pushlstring(L, "12345", 5);
        lua_rawseti(L, -2, 3);
        lua_setglobal(L, "LuaParam");
        lua_getglobal(L, "OnGameLuaEvent");
        lua_pushnumber(L, LUA_EVENT_PROPERTYDATA);
        if (lua_pcall(L, 1, 0, 0) != 0)
            state.SkipWithError(lua_tostring(L, -1));
    }
}
BENCHMARK(EventByHand);

void Event(benchmark::State& state)
{
    Scripts();
    for (auto _ : state)
        GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_PROPERTYDATA, 43, 7, "12345");
}
BENCHMARK(Event);

void ThousandPlainCalls(benchmark::State& state)
{
    Scripts();
    for (auto _ : state)
        LuaState::CallFunction("Plains");
}
BENCHMARK(ThousandPlainCalls);

void ThousandMemberCalls(benchmark::State& state)
{
    Scripts();
    for (auto _ : state)
        LuaState::CallFunction("Members");
}
BENCHMARK(ThousandMemberCalls);

void Setting(benchmark::State& state)
{
    Scripts();
    LuaManager::Instance().Init();
    for (auto _ : state)
        benchmark::DoNotOptimize(LuaManager::Instance().GetLuaGlobal("HintDefaultWidth", 0));
}
BENCHMARK(Setting);

void OpenScriptMachine(benchmark::State& state)
{
    for (auto _ : state)
        LuaModule::InitializationScriptEngine();
}
BENCHMARK(OpenScriptMachine)->Unit(benchmark::kMillisecond);

} // namespace

int main(int argc, char** argv)
{
    CDebug::SetLevel(CDebug::OnlyError);
    return RunWithRatios(argc, argv, {{"Event", "EventByHand", 3}, {"ThousandMemberCalls", "ThousandPlainCalls", 3}});
}

// What the layer between the game and its scripts costs, against the bare calls of Lua that do the same.
#include "bench/desktop.h"
#include "bench/ratio.h"
#include "game/base/debug.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/lua/lua_module.h"

#include <lua.hpp>

namespace {

struct {
    int window = 0, x = 0, y = 0;
} s_plain;

int PlainSet(lua_State* L)
{
    s_plain = {int(luaL_checkinteger(L, 2)), int(luaL_checkinteger(L, 3)), int(luaL_checkinteger(L, 4))};
    return 0;
}

// Anew after OpenScriptMachine, since all of them may be measured more than once.
lua_State* Scripts()
{
    if (!LuaState::HasVar("Plain")) {
        static UIManager windows;
        windows.Open();
        LuaModule::InitializationScriptEngine();
        LuaState::DoString(
            "GUI = Veltor3DGame.GUIScriptAPI.Instance Plain = {} button = GUI:ButtonCreate(0, 'B', 0, 0, 0) "
            "function OnGameLuaEvent(id) sum = LuaParam[1] + LuaParam[2] + #LuaParam[3] end "
            "function Setters() local GUI, b = GUI, button "
            "for i = 1, 1000 do GUI:ButtonSetSelectRange(b, i, 3) end end "
            "function Plains() local Plain, b = Plain, button "
            "for i = 1, 1000 do Plain:Set(b, i, 3) end end",
            "bench");
        lua_getglobal(LuaState::Current(), "Plain");
        lua_pushcfunction(LuaState::Current(), PlainSet);
        lua_setfield(LuaState::Current(), -2, "Set");
        lua_pop(LuaState::Current(), 1);
    }
    return LuaState::Current();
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

void ThousandSetters(benchmark::State& state)
{
    Scripts();
    for (auto _ : state)
        LuaState::CallFunction("Setters");
}
BENCHMARK(ThousandSetters);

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
    PrepareDesktop();
    return RunWithRatios(argc, argv, {{"Event", "EventByHand", 2}, {"ThousandSetters", "ThousandPlainCalls", 3}});
}

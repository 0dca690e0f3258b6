#include "game/lua/lua_module.h"

#include "game/lua/lua_const.h"
#include "game/lua/lua_libraries.h"
#include "game/lua/script_api.h"

#include "game/base/debug.h"

#include "engine/core/routine.h"

#include <fmt/format.h>
#include <lua.hpp>

#include <algorithm>
#include <filesystem>
#include <map>

GAME_CLASS(Module, LuaModule)

namespace {

std::map<std::string, int, std::less<>> s_samples; // by function
lua_State* s_profiled = nullptr;

void Sample(void*, lua_State* L, int samples, int)
{
    size_t length = 0;
    const char* function = luaJIT_profile_dumpstack(L, "F", 1, &length);
    s_samples[std::string(function, length)] += samples;
}

} // namespace

engine::Routine LuaModule::OnStart()
{
    InitializationScriptEngine();
    co_await engine::NextFrame();
}

void LuaModule::InitializationScriptEngine()
{
    DetachProfiler();
    Open();
    if (LuaConst::openLuaDebugger)
        OpenZbsDebugger("127.0.0.1");
    LuaBinder::Bind(Current());
}

void LuaModule::OpenZbsDebugger(const std::string& ip)
{
    const std::string folder = LuaConst::zbsDir();
    if (!std::filesystem::is_directory(folder)) {
        CDebug::LogWarning("ZeroBraneStudio not install or LuaConst.zbsDir not right");
        return;
    }
    if (!LuaConst::openLuaSocket)
        OpenLuaSocket(Current());
    LuaTable(GetVar<LuaTable>("package"))
        .Set("path", GetVar<LuaTable>("package").Get<std::string>("path") + ";" + folder + "?.lua");
    DoString(fmt::format("DebugServerIp = '{0}'", ip), "@LuaClient");
}

void LuaModule::AttachProfiler()
{
    if (s_profiled || !Current())
        return;
    s_profiled = Current();
    luaJIT_profile_start(s_profiled, "f", Sample, nullptr);
}

void LuaModule::DetachProfiler()
{
    if (!s_profiled)
        return;
    luaJIT_profile_stop(s_profiled);
    s_profiled = nullptr;

    std::vector<std::pair<int, std::string>> busiest;
    int total = 0;
    for (const auto& [function, samples] : s_samples) {
        busiest.emplace_back(samples, function);
        total += samples;
    }
    s_samples.clear();
    std::ranges::sort(busiest, std::greater());
    busiest.resize(std::min<size_t>(busiest.size(), 20));
    for (const auto& [samples, function] : busiest)
        CDebug::Log("{:5.1f} % of the scripts' time: {}", 100.0 * samples / total, function);
}

void LuaModule::OnRelease()
{
    DetachProfiler();
    Close();
}

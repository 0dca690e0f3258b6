#include "game/script/runtime/lua_module.h"

#include "game/script/runtime/lua_const.h"
#include "game/script/runtime/script_api.h"

#include "game/base/debug.h"

#include "engine/core/routine.h"

#include <fmt/format.h>

#include <filesystem>

GAME_CLASS(Module, LuaModule)

engine::Routine LuaModule::OnStart()
{
    InitializationScriptEngine();
    co_await engine::NextFrame();
}

void LuaModule::InitializationScriptEngine()
{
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
    LuaTable(GetVar<LuaTable>("package"))
        .Set("path", GetVar<LuaTable>("package").Get<std::string>("path") + ";" + folder + "?.lua");
    DoString(fmt::format("DebugServerIp = '{0}'", ip), "@LuaClient");
}

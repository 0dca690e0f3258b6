// The module of the script machine: it opens the Lua state, with its libraries and what scripts may call of the game.
// Scripts themselves are loaded by LuaManager, which is also how game code calls them.
#pragma once

#include "game/framework/modules.h"
#include "game/lua/lua_state.h"

class LuaModule : public Module, public LuaState {
public:
    ModuleType Type() const override { return ModuleType::LuaModule; }

    // The state with everything in it; what the start does.
    static void InitializationScriptEngine();
    // Prepares scripts for the remote debugger at that address, if it is installed.
    static void OpenZbsDebugger(const std::string& ip);

    // Watches where the scripts spend their time, and logs it at the end: the busiest functions with their shares.
    static void AttachProfiler();
    static void DetachProfiler();

protected:
    engine::Routine OnStart() override;
    void OnRelease() override;
};

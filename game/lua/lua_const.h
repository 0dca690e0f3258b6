// Switches and folders of the script machine. Set before it starts.
#pragma once

#include "game/util/files/path_utility.h"

#include <string>

struct LuaConst {
    static inline std::string osDir = "Android";
    static std::string luaResDir() { return PathUtility::GetResource3DPath(""); }
    static std::string luaLibsDir() { return PathUtility::GetResource3DPath("Lua/Libs"); }
    static std::string zbsDir() { return luaLibsDir() + "/mobdebug/"; } // of the remote debugger
    static inline bool openLuaSocket = true;
    static inline bool openLuaDebugger = false;
};

// Starts the scripts and calls their functions by name. Main thread only.
#pragma once

#include "game/base/singleton.h"

#include <string_view>

class LuaManager : public Singleton<LuaManager> {
public:
    // After all managers have started. True when the start scripts were found.
    bool Init();
    bool FunctionExist(std::string_view name) const;
    void CallFunction(std::string_view name);
};

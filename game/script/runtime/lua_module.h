// The module of the script machine.
#pragma once

#include "game/framework/modules.h"

class LuaModule : public Module {
public:
    ModuleType Type() const override { return ModuleType::LuaModule; }
};

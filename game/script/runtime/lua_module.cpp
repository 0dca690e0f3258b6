#include "game/script/runtime/lua_module.h"

GAME_CLASS(Module, LuaModule)

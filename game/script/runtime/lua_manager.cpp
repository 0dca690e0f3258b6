#include "game/script/runtime/lua_manager.h"

#include "game/base/not_built.h"
#include "game/script/runtime/lua_gui_manager.h"

bool LuaManager::Init()
{
    LuaGUIManager::Instance().Load();
    NotBuilt("the start of the scripts");
    return false;
}

bool LuaManager::FunctionExist(std::string_view) const
{
    return false;
}

void LuaManager::CallFunction(std::string_view)
{
    NotBuilt("calls of script functions");
}

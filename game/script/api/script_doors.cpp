// What lower rooms ask of the scripts.
#include "game/index/font_config.h"
#include "game/script/runtime/lua_manager.h"

namespace {

const bool s_joined = [] {
    FontCfgDataPool::CorrectFontWidth.Fill(
        [] { return LuaManager::Instance().GetLuaGlobal("CorrectFontWidth", false); });
    FontCfgDataPool::CorrectFontHeight.Fill(
        [] { return LuaManager::Instance().GetLuaGlobal("CorrectFontHeight", false); });
    return true;
}();

} // namespace

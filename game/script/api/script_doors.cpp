// What lower rooms ask of the scripts.
#include "game/index/font_config.h"
#include "game/lua/game_base_bridge.h"
#include "game/lua/script_changes.h"

namespace {

const bool s_joined = [] {
    FontCfgDataPool::CorrectFontWidth.Fill(UntilScriptsRun<GameBaseBridge::CorrectFontWidth>);
    FontCfgDataPool::CorrectFontHeight.Fill(UntilScriptsRun<GameBaseBridge::CorrectFontHeight>);
    return true;
}();

} // namespace

// What lower rooms ask of the scripts.
#include "game/index/font_config.h"
#include "game/script/runtime/game_base_bridge.h"

namespace {

const bool s_joined = [] {
    FontCfgDataPool::CorrectFontWidth.Fill(GameBaseBridge::CorrectFontWidth);
    FontCfgDataPool::CorrectFontHeight.Fill(GameBaseBridge::CorrectFontHeight);
    return true;
}();

} // namespace

// Joins the windows to the scripts: what windows ask of them, and the frame's step that runs their tasks.
#include "game/gui/gui_calls.h"
#include "game/gui/gui_events.h"
#include "game/gui/ui_manager.h"
#include "game/gui/wnd_base.h"
#include "game/index/font_config.h"
#include "game/script/runtime/game_gui_data_bridge.h"
#include "game/script/runtime/lua_task.h"

namespace {

const bool s_joined = [] {
    GuiCalls::CallUIEventLuaFunc = [](std::string_view function, const EventDataD& data, std::string_view param) {
        if (data.sender)
            GameGUIDataBridge::Instance().CallUIEventLuaFunc(function, data.sender->GetGUIID(), data.lParam, data.pos.x,
                                                             data.pos.y, param);
    };
    GuiCalls::OnGameLuaEvent = [](int event) { GameGUIDataBridge::Instance().OnGameLuaEvent(event); };
    GuiCalls::RunLuaString = [](const std::string& chunk, const std::string& name) {
        LuaManager::Instance().RunLuaString(chunk, name);
    };
    UIManager::FrameSteps[UIManager::ScriptTasks] = [] { LuaTask::Instance().Run(); };
    FontCfgDataPool::CorrectFontWidth.Fill(
        [] { return LuaManager::Instance().GetLuaGlobal("CorrectFontWidth", false); });
    FontCfgDataPool::CorrectFontHeight.Fill(
        [] { return LuaManager::Instance().GetLuaGlobal("CorrectFontHeight", false); });
    return true;
}();

} // namespace

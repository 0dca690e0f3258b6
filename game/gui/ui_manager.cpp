#include "game/gui/ui_manager.h"

#include "game/base/timer_manager.h"
#include "game/resources/fonts.h"

GAME_CLASS(Manager, UIManager)

engine::Routine UIManager::OnStart()
{
    co_await LoadFonts();
}

void UIManager::OnUpdate()
{
    // The game's clock moves here and nowhere else.
    TimerManager::Instance().RDSetTickCount();
    TimerManager::Instance().RDAddFrameCount();
}

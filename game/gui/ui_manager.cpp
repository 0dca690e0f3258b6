#include "game/gui/ui_manager.h"

#include "game/base/timer_manager.h"

GAME_CLASS(Manager, UIManager)

void UIManager::OnUpdate()
{
    // The game's clock moves here and nowhere else.
    TimerManager::Instance().RDSetTickCount();
    TimerManager::Instance().RDAddFrameCount();
}

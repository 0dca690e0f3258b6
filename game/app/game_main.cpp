#include "game/app/game_main.h"

#include "engine/core/log.h"
#include "engine/core/scene_file.h"

void GameMain::OnWake()
{
    engine::LogInfo("the game client wakes");
}

ENGINE_COMPONENT(GameMain)

#include "game/scene/game_scene_manager.h"

#include "game/base/not_built.h"

GAME_CLASS(Manager, GameSceneManager)

bool GameSceneManager::OnEnterMap(const std::string&, uint64_t)
{
    NotBuilt("maps");
    return false;
}

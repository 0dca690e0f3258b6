#include "game/scene/game_scene_manager.h"

#include "game/scene/map_regions.h"

GAME_CLASS(Manager, GameSceneManager)

bool GameSceneManager::OnEnterMap(const std::string& logic, uint64_t mapcode)
{
    m_Map.Regions().Clear();
    if (!m_Map.LoadMap(logic))
        return false;
    m_Map.MapGUID = mapcode;
    m_Map.Regions().Build();
    return true;
}

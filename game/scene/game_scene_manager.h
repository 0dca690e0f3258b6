// The manager of the map that the player is on.
#pragma once

#include "game/framework/managers.h"
#include "game/scene/map.h"

#include <cstdint>
#include <string>

class GameSceneManager : public Manager {
public:
    ::Map& Map() { return m_Map; }

    // Whether roles block their tiles for each other, as the map's table says.
    void SetRoleTakeGrid(bool takes) { m_RoleTakeGridEnable = takes; }
    bool IsRoleTakeGrid() const { return m_RoleTakeGridEnable; }
    void SetMonsterTakeGrid(bool takes) { m_MonsterTakeGridEnable = takes; }
    bool IsMonsterTakeGrid() const { return m_MonsterTakeGridEnable; }

    void OnEnterGame() {}
    void OnExitGame() { m_Map.OnExitGame(); }
    bool OnEnterMap(const std::string& logic, uint64_t mapcode); // false when the map can't be loaded
    void OnLowMemory() {}
    bool IsSceneLoading() const { return false; }

private:
    ::Map m_Map;
    bool m_RoleTakeGridEnable = false, m_MonsterTakeGridEnable = false;
};

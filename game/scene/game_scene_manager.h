// The manager of the map that the player is on: entering and leaving it, its camera, its music, and what lies under the
// pointer.
#pragma once

#include "game/base/door.h"
#include "game/framework/managers.h"
#include "game/scene/main_camera.h"
#include "game/scene/map.h"

#include <cstdint>
#include <map>
#include <string>

class GameSceneManager : public Manager {
public:
    GameSceneManager();

    ::Map Map;
    ::MainCamera* MainCamera() const { return m_MainCamera.Get(); }

    // ---- Entering and leaving

    void OnEnterGame();
    void OnExitGame();
    bool OnEnterMap(const std::string& mapname, uint64_t mapcode); // false when the map can't be loaded
    void OnLowMemory();
    bool IsSceneLoading() const;
    void SetActive(bool active) { m_IsActive = active; }

    // ---- The map

    const std::string& GetMapKeyName() const { return Map.MapName; }
    std::string GetMapName() const; // as players read it
    bool MapMask() const;           // night comes in from the edges
    // Scene effects, and those of the outlines of zones.
    void EnableSceneEffect(bool on);
    bool IsReposition = false;
    bool IsRoleTakeGrid = false, IsMonsterTakeGrid = false; // they block each other here
    void SwitchDebugMode();

    // ---- The pointer

    void SetMouseOnPosDirty() { m_MouseOnPosDirty = true; }
    const glm::vec3& MouseOnPos();
    Tile MouseOnTile();
    Tile GetMouseTile() const; // under the last touch

    // ---- Music: a name, or "name:seconds" with silence between two rounds

    void StopSounds(); // all, wherever they come from
    void PlayBGM(const std::string& info);
    bool ResumeBGM();
    void SetMapBGMLoopCount(const std::string& map, int32_t count) { m_BGMLoopCountMap[map] = count; }
    int32_t GetMapBGMLoopCount(const std::string& map) const; // -1: as the map's table says

protected:
    void OnUpdate() override;
    void OnLateUpdate() override;
    void OnRelease() override;

private:
    int32_t StartMusic(const std::string& info);
    void FindMousePoint();

    NodeRef<::MainCamera> m_MainCamera;
    bool m_IsActive = false;
    bool m_EnableSceneEffect = true;
    bool m_MouseOnPosDirty = true;
    glm::vec3 m_MouseOnPos{0};
    Tile m_MouseOnTile;
    std::string m_SoundInfo; // the music that was started last
    std::map<std::string, int32_t> m_BGMLoopCountMap;
};

// Loads the scene of a map and streams its objects in and out around the player.
#pragma once

#include <string>

class SceneLoader {
public:
    void LoadLevel(const std::string& scene);
    void Update() {}
    void OnExitGame() {}
    void ClearCacheObj() {}

    bool IsSceneLoading() const { return false; }
    bool IsFogMap() const { return false; }
};

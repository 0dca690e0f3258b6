// The local player as the scene sees him: the camera follows him, scenery comes and goes around him, sounds start where
// he walks. Whoever plays him enters; who enters later takes the earlier one's place. Main thread only.
#pragma once

#include "game/scene/tile.h"

#include <glm/vec3.hpp>

#include <cstdint>
#include <vector>

class ScenePlayer {
public:
    virtual ~ScenePlayer() { LeaveScene(); }

    virtual glm::vec3 ScenePosition() const = 0; // in the world, at his feet
    virtual Tile SceneTile() const = 0;
    virtual bool IsMoving() const = 0;
    virtual uint32_t StepTime() const { return 50; } // a tenth of what one step takes, in ms
    virtual bool IsAlive() const { return true; }
    virtual std::vector<Tile> ScenePath() const { return {}; } // the way that he goes

    void EnterScene() { s_self = this; }
    void LeaveScene()
    {
        if (s_self == this)
            s_self = nullptr;
    }
    // None outside the world.
    static ScenePlayer* Self() { return s_self; }

private:
    static inline ScenePlayer* s_self = nullptr;
};

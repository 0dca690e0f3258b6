// Rays onto the ground. Main thread only.
#pragma once

#include <glm/vec3.hpp>

class SceneExpandUtil {
public:
    // Moves the place down onto the ground; false, and unchanged, when there is none so far below.
    static bool RaycastTerrain(glm::vec3& position, float height);
    // Somewhere between the corners, on what lies there; at height 0 over nothing.
    static glm::vec3 RandomMapPosition(const glm::vec3& min, const glm::vec3& max);
    // The place at the height of what lies within the range below; unchanged over nothing.
    static glm::vec3 GetMapY(const glm::vec3& from, float range);
};

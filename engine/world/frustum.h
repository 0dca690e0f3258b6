// What a camera sees, or a light reaches.
#pragma once

#include "engine/world/model_mesh.h"

#include <glm/geometric.hpp>
#include <glm/mat4x4.hpp>
#include <glm/matrix.hpp>

#include <algorithm>
#include <array>

namespace engine {

struct Frustum {
    std::array<glm::vec4, 6> sides;

    explicit Frustum(const glm::mat4& toScreen)
    {
        const glm::mat4 rows = glm::transpose(toScreen);
        for (int i = 0; i < 3; ++i) {
            sides[size_t(i) * 2] = rows[3] + rows[i];
            sides[size_t(i) * 2 + 1] = rows[3] - rows[i];
        }
        for (glm::vec4& side : sides)
            side /= glm::length(glm::vec3(side));
    }
    // The sphere on its whole way along `path`.
    bool Sees(const Sphere& sphere, const glm::vec3& path) const
    {
        for (const glm::vec4& side : sides)
            if (const float at = glm::dot(glm::vec3(side), sphere.middle) + side.w;
                std::max(at, at + glm::dot(glm::vec3(side), path)) < -sphere.radius)
                return false;
        return true;
    }
    bool Sees(const Sphere& sphere) const
    {
        for (const glm::vec4& side : sides)
            if (glm::dot(glm::vec3(side), sphere.middle) + side.w < -sphere.radius)
                return false;
        return true;
    }
};

} // namespace engine

// A rectangle with y up.
#pragma once

#include <glm/common.hpp>
#include <glm/vec2.hpp>

namespace engine {

struct Rect {
    glm::vec2 min{0}; // lower left
    glm::vec2 max{0}; // upper right

    glm::vec2 Size() const { return max - min; }
    glm::vec2 Centre() const { return (min + max) * 0.5f; }
    bool IsEmpty() const { return max.x <= min.x || max.y <= min.y; }
    bool Contains(glm::vec2 point) const
    {
        return point.x >= min.x && point.y >= min.y && point.x < max.x && point.y < max.y;
    }
    // Empty when they don't meet.
    Rect Common(const Rect& other) const { return {glm::max(min, other.min), glm::min(max, other.max)}; }
    friend bool operator==(const Rect& a, const Rect& b) { return a.min == b.min && a.max == b.max; }
};

// Reaches everywhere: no clipping.
inline constexpr Rect kEverywhere{{-1e9f, -1e9f}, {1e9f, 1e9f}};

} // namespace engine

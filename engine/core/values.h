// The engine's small values beside GLM's vectors and quaternion: colours, rectangle, curve, gradient, hash.
#pragma once

#include <glm/gtc/quaternion.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <vector>

namespace engine {

// Components from 0 to 1.
struct Color {
    float r = 0, g = 0, b = 0, a = 0;
    bool operator==(const Color&) const = default;

    static constexpr Color White() { return {1, 1, 1, 1}; }
};

struct Color32 {
    uint8_t r = 0, g = 0, b = 0, a = 0;
    bool operator==(const Color32&) const = default;

    constexpr operator Color() const { return {r / 255.f, g / 255.f, b / 255.f, a / 255.f}; }
    static constexpr Color32 From(const Color& color)
    {
        auto byte = [](float part) { return uint8_t(std::clamp(part, 0.f, 1.f) * 255.f + 0.5f); };
        return {byte(color.r), byte(color.g), byte(color.b), byte(color.a)};
    }
};

// By its upper left or lower left corner, as whoever uses it says.
struct Area {
    float x = 0, y = 0, width = 0, height = 0;
    bool operator==(const Area&) const = default;
};

struct Keyframe {
    float time = 0, value = 0, inTangent = 0, outTangent = 0;
    bool operator==(const Keyframe&) const = default;
};

// A value over time through its keys, which stand in order of time. Before the first and after the last key the value
// stands still.
struct AnimationCurve {
    std::vector<Keyframe> keys;
    bool operator==(const AnimationCurve&) const = default;

    float Evaluate(float time) const
    {
        if (keys.empty())
            return 0;
        auto next =
            std::upper_bound(keys.begin(), keys.end(), time, [](float t, const Keyframe& key) { return t < key.time; });
        if (next == keys.begin())
            return keys.front().value;
        if (next == keys.end())
            return keys.back().value;
        const Keyframe& from = *(next - 1);
        const Keyframe& to = *next;
        // An infinite tangent holds the value until the next key.
        if (!std::isfinite(from.outTangent) || !std::isfinite(to.inTangent))
            return from.value;
        float span = to.time - from.time;
        float t = (time - from.time) / span;
        float t2 = t * t, t3 = t2 * t;
        return (2 * t3 - 3 * t2 + 1) * from.value + (t3 - 2 * t2 + t) * span * from.outTangent +
               (3 * t2 - 2 * t3) * to.value + (t3 - t2) * span * to.inTangent;
    }
};

struct GradientAlphaKey {
    float alpha = 0, time = 0;
    bool operator==(const GradientAlphaKey&) const = default;
};

struct GradientColorKey {
    Color color;
    float time = 0;
    bool operator==(const GradientColorKey&) const = default;
};

// Colour and alpha over 0 to 1, each between its own keys.
struct Gradient {
    std::vector<GradientAlphaKey> alphaKeys;
    std::vector<GradientColorKey> colorKeys;
    bool operator==(const Gradient&) const = default;

    Color Evaluate(float time) const
    {
        Color color = At(colorKeys, time, Color::White(), [](const GradientColorKey& key) { return key.color; });
        Color alpha =
            At(alphaKeys, time, Color::White(), [](const GradientAlphaKey& key) { return Color{0, 0, 0, key.alpha}; });
        color.a = alpha.a;
        return color;
    }

private:
    template <class Key, class Value>
    static Color At(const std::vector<Key>& keys, float time, Color none, Value value)
    {
        if (keys.empty())
            return none;
        auto next = std::find_if(keys.begin(), keys.end(), [time](const Key& key) { return key.time > time; });
        if (next == keys.begin())
            return value(keys.front());
        if (next == keys.end())
            return value(keys.back());
        Color a = value(*(next - 1)), b = value(*next);
        float t = (time - (next - 1)->time) / (next->time - (next - 1)->time);
        return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t, a.a + (b.a - a.a) * t};
    }
};

struct Hash128 {
    std::array<uint8_t, 16> bytes{};
    bool operator==(const Hash128&) const = default;
};

} // namespace engine

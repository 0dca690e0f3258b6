// Small numeric helpers of effects and windows.
#pragma once

#include "engine/core/random.h"
#include "engine/core/values.h"

#include <bit>
#include <cmath>
#include <cstdint>

class MathUtil {
public:
    // The curve at a fraction of its length; 0 without keys.
    static float CurveEvaluate(const engine::AnimationCurve& curve, float t)
    {
        return curve.keys.empty() ? 0 : curve.Evaluate(t * curve.keys.back().time);
    }
    static float CurveEvaluate(const engine::AnimationCurve* curve, float t)
    {
        return curve ? CurveEvaluate(*curve, t) : 0;
    }

    // How far `now` is from `from` to `to`, on the first axis of x, z and y where these differ; 1 when they don't.
    static float Lerp(const glm::vec3& from, const glm::vec3& to, const glm::vec3& now)
    {
        for (int axis : {0, 2, 1})
            if (from[axis] != to[axis])
                return (now[axis] - from[axis]) / (to[axis] - from[axis]);
        return 1;
    }

    // Colours in one number. Red is the highest byte of RGBA, alpha that of ARGB.
    static int32_t RGBA(uint8_t r, uint8_t g, uint8_t b, uint8_t a)
    {
        return int32_t(uint32_t(r) << 24 | uint32_t(g) << 16 | uint32_t(b) << 8 | a);
    }
    static int32_t ARGB(uint8_t a, uint8_t r, uint8_t g, uint8_t b) { return RGBA(a, r, g, b); }
    static int32_t RGBA(engine::Color32 color) { return RGBA(color.r, color.g, color.b, color.a); }
    static int32_t RGBA(const engine::Color& color) { return RGBA(engine::Color32::From(color)); }
    static int32_t RGBAToARGB(int32_t color) { return int32_t(std::rotr(uint32_t(color), 8)); }
    static void UnpackRGBA(int32_t color, uint8_t& r, uint8_t& g, uint8_t& b, uint8_t& a)
    {
        r = uint8_t(color >> 24);
        g = uint8_t(color >> 16);
        b = uint8_t(color >> 8);
        a = uint8_t(color);
    }
    static engine::Color ToEngineColor(engine::Color32 color) { return color; }
    static engine::Color32 ToEditorColor(const engine::Color& color) { return engine::Color32::From(color); }

    // The next multiple of `align`, which is `n` itself when it is one. 0 for no `align`.
    static int Align(int n, int align)
    {
        if (align == 0)
            return 0;
        int rest = align == -1 ? 0 : n % align;
        return rest == 0 ? n : n + align - rest;
    }

    static glm::vec3 RandomRange(const glm::vec3& min, const glm::vec3& max)
    {
        float x = engine::Random::Float(min.x, max.x);
        float y = engine::Random::Float(min.y, max.y);
        return {x, y, engine::Random::Float(min.z, max.z)};
    }

    static int16_t LoPart(int32_t n) { return int16_t(n); }
    static int16_t HiPart(int32_t n) { return int16_t(n >> 16); }
};

struct Vec2 {
    static constexpr float MATH_FLOAT_SMALL = 1e-37f;

    float x = 0, y = 0;

    Vec2() = default;
    Vec2(float x_, float y_) : x(x_), y(y_) {}
    bool operator==(const Vec2&) const = default;

    static float Dot(const Vec2& a, const Vec2& b) { return a.x * b.x + a.y * b.y; }
    // Radians from 0 to pi.
    static float Angle(const Vec2& a, const Vec2& b)
    {
        return std::atan2(std::abs(a.x * b.y - a.y * b.x) + MATH_FLOAT_SMALL, Dot(a, b));
    }
    float Length() const { return std::sqrt(x * x + y * y); }
    // Whether both components are 0.
    bool Zero() const { return x == 0 && y == 0; }
};

class Vector2Extension {
public:
    // Counter-clockwise.
    static glm::vec2 Rotate(const glm::vec2& vector, float degrees)
    {
        float angle = degrees * 0.017453292f;
        float sine = std::sin(angle), cosine = std::cos(angle);
        return {vector.x * cosine - vector.y * sine, vector.x * sine + vector.y * cosine};
    }
};

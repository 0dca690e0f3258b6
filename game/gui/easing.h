// Courses of time: how far something is, for the part of its time that is over. They begin at 0 and end at 1, may go
// beyond, and one ends a little before.
#pragma once

#include <array>
#include <span>
#include <string_view>

namespace action {

using EaseParams = std::array<float, 4>;

// By the names that documents use.
struct EaseKind {
    enum Numbers : char { None, Rate, Period, Bezier };

    std::string_view name;
    float (*curve)(float time, const EaseParams& params);
    std::string_view reverse; // what plays it backwards
    Numbers numbers = None;   // what the curve takes

    EaseParams ReverseOf(const EaseParams& params) const;
    static std::span<const EaseKind> All();
    static const EaseKind* Find(std::string_view name); // or none
};

class tweenfunc {
public:
    enum TweenType : int {
        CUSTOM_EASING = -1,
        Linear,
        Sine_EaseInOut = 3,
        Elastic_EaseIn = 22,
        TWEEN_EASING_MAX = 10000
    };

    // By number: straight, then sine, quad, cubic, quart, quint, expo, circ, elastic, back and bounce, each as in, out
    // and in-out. Others are Sine_EaseInOut.
    static float tweenTo(float time, int type, std::span<const float> params = {});
    // Through four points, of which the heights count.
    static float customEase(float time, std::span<const float> params);
    static float bezieratFunction(float a, float b, float c, float d, float t);
};

} // namespace action

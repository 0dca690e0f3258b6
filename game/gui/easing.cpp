#include "game/gui/easing.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <string>

namespace action {
namespace {

constexpr float kPi = std::numbers::pi_v<float>;

using In = float (*)(float time);

// ---- Curves that begin slowly

template <int Power>
float PowerIn(float t)
{
    float value = t;
    for (int i = 1; i < Power; ++i)
        value *= t;
    return value;
}

float SineIn(float t)
{
    return 1 - std::cos(t * kPi / 2);
}

float CircIn(float t)
{
    return 1 - std::sqrt(1 - t * t);
}

float BackIn(float t)
{
    constexpr float kBeyond = 1.70158f;
    return t * t * ((kBeyond + 1) * t - kBeyond);
}

float BounceTime(float t)
{
    constexpr float kSteep = 7.5625f;
    for (const auto& [until, middle, height] :
         {std::array{1 / 2.75f, 0.f, 0.f}, {2 / 2.75f, 1.5f / 2.75f, 0.75f}, {2.5f / 2.75f, 2.25f / 2.75f, 0.9375f}})
        if (t < until)
            return kSteep * (t - middle) * (t - middle) + height;
    const float left = t - 2.625f / 2.75f;
    return kSteep * left * left + 0.984375f;
}

float BounceIn(float t)
{
    return 1 - BounceTime(1 - t);
}

// ---- The same at the end, and at both

template <In Curve>
float OutOf(float t)
{
    return 1 - Curve(1 - t);
}

template <In Curve>
float InOutOf(float t)
{
    return t < 0.5f ? Curve(2 * t) / 2 : 1 - Curve(2 - 2 * t) / 2;
}

float BackInOut(float t)
{
    constexpr float kBeyond = 1.70158f * 1.525f;
    const auto in = [](float u) { return u * u * ((kBeyond + 1) * u - kBeyond); };
    return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2;
}

// Not one family: the first ends before 1, and the others meet their ends exactly.
float ExpoIn(float t)
{
    return t == 0 ? 0 : std::exp2(10 * (t - 1)) - 0.001f;
}

float ExpoOut(float t)
{
    return t == 1 ? 1 : 1 - std::exp2(-10 * t);
}

float ExpoInOut(float t)
{
    if (t == 0 || t == 1)
        return t;
    const float v = 2 * t - 1;
    return t < 0.5f ? std::exp2(10 * v) / 2 : 1 - std::exp2(-10 * v) / 2;
}

float ElasticIn(float t, float period)
{
    if (t == 0 || t == 1)
        return t;
    period = period == 0 ? 0.3f : period;
    return -std::exp2(10 * (t - 1)) * std::sin((t - 1 - period / 4) * 2 * kPi / period);
}

float ElasticOut(float t, float period)
{
    return 1 - ElasticIn(1 - t, period);
}

float ElasticInOut(float t, float period)
{
    if (t == 0 || t == 1)
        return t;
    period = period == 0 ? 0.45f : period;
    const float v = 2 * t - 1, swing = std::sin((v - period / 4) * 2 * kPi / period) / 2;
    return v < 0 ? -std::exp2(10 * v) * swing : std::exp2(-10 * v) * swing + 1;
}

// ---- With numbers

template <In Curve>
float Plain(float t, const EaseParams&)
{
    return Curve(t);
}

template <float (*Curve)(float, float)>
float OneNumber(float t, const EaseParams& params)
{
    return Curve(t, params[0]);
}

float RateIn(float t, float rate)
{
    return std::pow(t, rate);
}

float RateOut(float t, float rate)
{
    return std::pow(t, 1 / rate);
}

float RateInOut(float t, float rate)
{
    return t < 0.5f ? std::pow(2 * t, rate) / 2 : 1 - std::pow(2 - 2 * t, rate) / 2;
}

float BezierOf(float t, const EaseParams& p)
{
    return tweenfunc::bezieratFunction(p[0], p[1], p[2], p[3], t);
}

constexpr EaseKind kKinds[] = {
    {"EaseExponentialIn", Plain<ExpoIn>, "EaseExponentialOut"},
    {"EaseExponentialOut", Plain<ExpoOut>, "EaseExponentialIn"},
    {"EaseExponentialInOut", Plain<ExpoInOut>, "EaseExponentialInOut"},
    {"EaseSineIn", Plain<SineIn>, "EaseSineOut"},
    {"EaseSineOut", Plain<OutOf<SineIn>>, "EaseSineIn"},
    {"EaseSineInOut", Plain<InOutOf<SineIn>>, "EaseSineInOut"},
    {"EaseBounceIn", Plain<BounceIn>, "EaseBounceOut"},
    {"EaseBounceOut", Plain<BounceTime>, "EaseBounceIn"},
    {"EaseBounceInOut", Plain<InOutOf<BounceIn>>, "EaseBounceInOut"},
    {"EaseBackIn", Plain<BackIn>, "EaseBackOut"},
    {"EaseBackOut", Plain<OutOf<BackIn>>, "EaseBackIn"},
    {"EaseBackInOut", Plain<BackInOut>, "EaseBackInOut"},
    {"EaseQuadraticActionIn", Plain<PowerIn<2>>, "EaseQuadraticActionIn"},
    {"EaseQuadraticActionOut", Plain<OutOf<PowerIn<2>>>, "EaseQuadraticActionOut"},
    {"EaseQuadraticActionInOut", Plain<InOutOf<PowerIn<2>>>, "EaseQuadraticActionInOut"},
    {"EaseQuarticActionIn", Plain<PowerIn<4>>, "EaseQuarticActionIn"},
    {"EaseQuarticActionOut", Plain<OutOf<PowerIn<4>>>, "EaseQuarticActionOut"},
    {"EaseQuarticActionInOut", Plain<InOutOf<PowerIn<4>>>, "EaseQuarticActionInOut"},
    {"EaseQuinticActionIn", Plain<PowerIn<5>>, "EaseQuinticActionIn"},
    {"EaseQuinticActionOut", Plain<OutOf<PowerIn<5>>>, "EaseQuinticActionOut"},
    {"EaseQuinticActionInOut", Plain<InOutOf<PowerIn<5>>>, "EaseQuinticActionInOut"},
    {"EaseCircleActionIn", Plain<CircIn>, "EaseCircleActionIn"},
    {"EaseCircleActionOut", Plain<OutOf<CircIn>>, "EaseCircleActionOut"},
    {"EaseCircleActionInOut", Plain<InOutOf<CircIn>>, "EaseCircleActionInOut"},
    {"EaseCubicActionIn", Plain<PowerIn<3>>, "EaseCubicActionIn"},
    {"EaseCubicActionOut", Plain<OutOf<PowerIn<3>>>, "EaseCubicActionOut"},
    {"EaseCubicActionInOut", Plain<InOutOf<PowerIn<3>>>, "EaseCubicActionInOut"},
    {"EaseIn", OneNumber<RateIn>, "EaseIn", EaseKind::Rate},
    {"EaseOut", OneNumber<RateOut>, "EaseOut", EaseKind::Rate},
    {"EaseInOut", OneNumber<RateInOut>, "EaseInOut", EaseKind::Rate},
    {"EaseElasticIn", OneNumber<ElasticIn>, "EaseElasticIn", EaseKind::Period},
    {"EaseElasticOut", OneNumber<ElasticOut>, "EaseElasticOut", EaseKind::Period},
    {"EaseElasticInOut", OneNumber<ElasticInOut>, "EaseElasticInOut", EaseKind::Period},
    {"EaseBezierAction", BezierOf, "EaseBezierAction", EaseKind::Bezier},
};

} // namespace

std::span<const EaseKind> EaseKind::All()
{
    return kKinds;
}

const EaseKind* EaseKind::Find(std::string_view name)
{
    const auto found = std::ranges::find(kKinds, name, &EaseKind::name);
    return found == std::end(kKinds) ? nullptr : found;
}

EaseParams EaseKind::ReverseOf(const EaseParams& params) const
{
    EaseParams back = params;
    if (numbers == Rate)
        back[0] = 1 / params[0];
    else if (numbers == Bezier)
        std::ranges::reverse(back);
    return back;
}

float tweenfunc::bezieratFunction(float a, float b, float c, float d, float t)
{
    const float left = 1 - t;
    return left * left * left * a + 3 * t * left * left * b + 3 * t * t * left * c + t * t * t * d;
}

float tweenfunc::customEase(float time, std::span<const float> params)
{
    return params.size() < 8 ? time : bezieratFunction(params[1], params[3], params[5], params[7], time);
}

float tweenfunc::tweenTo(float time, int type, std::span<const float> params)
{
    constexpr std::string_view kFamilies[] = {
        "EaseSine",        "EaseQuadraticAction", "EaseCubicAction", "EaseQuarticAction", "EaseQuinticAction",
        "EaseExponential", "EaseCircleAction",    "EaseElastic",     "EaseBack",          "EaseBounce"};
    constexpr std::string_view kEnds[] = {"In", "Out", "InOut"};
    if (type == Linear)
        return time;
    if (type == CUSTOM_EASING)
        return customEase(time, params);
    if (type < 0 || type > int(std::size(kFamilies) * 3))
        type = Sine_EaseInOut;
    const size_t number = size_t(type - 1);
    const EaseKind* const kind = EaseKind::Find(std::string(kFamilies[number / 3]).append(kEnds[number % 3]));
    return kind->curve(time, {params.empty() ? 0.3f : params[0]});
}

} // namespace action

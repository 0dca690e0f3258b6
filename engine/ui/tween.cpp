#include "engine/ui/tween.h"

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/world.h"

#include <algorithm>
#include <cmath>

namespace engine::ui {

// ---- Ease

namespace {

constexpr float Pi = 3.14159265358979f;

float BounceOut(float t)
{
    constexpr float Strength = 7.5625f, Part = 2.75f;
    const auto hop = [&](float middle, float floor) { return Strength * (t - middle) * (t - middle) + floor; };
    if (t < 1 / Part)
        return hop(0, 0);
    if (t < 2 / Part)
        return hop(1.5f / Part, 0.75f);
    if (t < 2.5f / Part)
        return hop(2.25f / Part, 0.9375f);
    return hop(2.625f / Part, 0.984375f);
}

// How each family starts; the other two kinds follow from it.
float In(int family, float t)
{
    constexpr float Overshoot = 1.70158f, Period = 0.3f;
    switch (family) {
    case 0:
        return 1 - std::cos(t * Pi / 2);
    case 1:
    case 2:
    case 3:
    case 4:
        return std::pow(t, float(family + 1));
    case 5:
        return t <= 0 ? 0 : std::pow(2.f, 10 * (t - 1));
    case 6:
        return 1 - std::sqrt(std::max(0.f, 1 - t * t));
    case 7:
        return t * t * ((Overshoot + 1) * t - Overshoot);
    case 8:
        return t <= 0 || t >= 1 ? t : -std::pow(2.f, 10 * (t - 1)) * std::sin((t - 1 - Period / 4) * 2 * Pi / Period);
    default:
        return 1 - BounceOut(1 - t);
    }
}

} // namespace

float Eased(Ease ease, float time)
{
    const float t = glm::clamp(time, 0.f, 1.f);
    if (ease == Ease::Linear || t == 0 || t == 1)
        return t;
    const int family = (int(ease) - 1) / 3;
    switch ((int(ease) - 1) % 3) {
    case 0:
        return In(family, t);
    case 1:
        return 1 - In(family, 1 - t);
    default:
        return t < 0.5f ? In(family, t * 2) / 2 : 1 - In(family, 2 - t * 2) / 2;
    }
}

// ---- Tween

struct Tween::Run {
    struct Step {
        double seconds = 0;
        Ease ease = Ease::Linear;
        std::function<void(Box&)> start; // before `apply`, when its turn comes
        std::function<void(Box&, float)> apply;
        std::function<void()> call;
    };
    Ref<Box> box;
    std::vector<Step> steps;
    size_t at = 0;
    double since = -1; // start of the step
    bool isStopped = false;
};

struct Tweens {
    std::vector<std::shared_ptr<Tween::Run>> runs;
    World::Hook hook;

    static Tweens& The()
    {
        static Tweens tweens;
        return tweens;
    }

    void Add(std::shared_ptr<Tween::Run> run)
    {
        std::erase_if(runs, [](const auto& one) { return one->isStopped || !one->box; });
        if (runs.empty()) // the hook of an earlier world may be left
            hook = World::The().OnFrameStep(FrameStep::Input, [] { The().Step(); });
        runs.push_back(std::move(run));
    }

    void Step()
    {
        const size_t count = runs.size(); // those that callbacks start have their turn in the next frame
        for (size_t i = 0; i < count; ++i) {
            const std::shared_ptr<Tween::Run> run = runs[i];
            Advance(*run);
        }
        std::erase_if(runs, [](const auto& one) { return one->isStopped || !one->box; });
        if (runs.empty())
            hook.reset();
    }

    static void Advance(Tween::Run& run)
    {
        if (run.since < 0)
            run.since = Clock::Now() - Clock::FrameTime();
        while (!run.isStopped && run.box) {
            if (run.at == run.steps.size()) {
                run.isStopped = true;
                return;
            }
            const Tween::Run::Step& step = run.steps[run.at];
            if (step.start && run.since >= 0) {
                const std::function<void(Box&)> start = std::exchange(run.steps[run.at].start, nullptr);
                start(*run.box);
            }
            const double passed = Clock::Now() - run.since;
            const bool isOver = passed >= step.seconds - 1e-6; // frames add up with rounding errors
            if (step.apply)
                step.apply(*run.box, Eased(step.ease, isOver ? 1.f : float(passed / step.seconds)));
            if (!isOver)
                return;
            run.since += step.seconds;
            ++run.at;
            if (const std::function<void()> call = step.call) {
                try {
                    call();
                } catch (const std::exception& error) {
                    LogError("what follows a tween of {} failed: {}", run.box ? run.box->Owner().Path() : "a gone box",
                             error.what());
                }
            }
        }
    }
};

Tween::Tween(Box& box) : m_run(std::make_shared<Run>())
{
    m_run->box = &box;
    Tweens::The().Add(m_run);
}

namespace {

// A step from the value at its start to another one.
template <class Value, class Get, class Put>
auto Way(Value to, Get get, Put put)
{
    const auto from = std::make_shared<Value>(to);
    return std::pair{std::function<void(Box&)>([=](Box& box) { *from = get(box); }),
                     std::function<void(Box&, float)>(
                         [=](Box& box, float part) { put(box, part == 1 ? to : *from + (to - *from) * part); })};
}

} // namespace

Tween& Tween::MoveTo(glm::vec2 position, double seconds, Ease ease)
{
    auto [start, apply] = Way(
        position, [](Box& box) { return box.Position(); }, [](Box& box, glm::vec2 at) { box.SetPosition(at); });
    m_run->steps.push_back({seconds, ease, start, apply, {}});
    return *this;
}

Tween& Tween::ScaleTo(glm::vec2 scale, double seconds, Ease ease)
{
    auto [start, apply] = Way(
        scale, [](Box& box) { return box.Scale(); }, [](Box& box, glm::vec2 value) { box.SetScale(value); });
    m_run->steps.push_back({seconds, ease, start, apply, {}});
    return *this;
}

Tween& Tween::FadeTo(float alpha, double seconds, Ease ease)
{
    auto [start, apply] = Way(
        alpha, [](Box& box) { return box.Alpha(); },
        [](Box& box, float value) { box.SetAlpha(glm::clamp(value, 0.f, 1.f)); });
    m_run->steps.push_back({seconds, ease, start, apply, {}});
    return *this;
}

Tween& Tween::TurnTo(float degrees, double seconds, Ease ease)
{
    auto [start, apply] = Way(
        degrees, [](Box& box) { return box.Angle(); }, [](Box& box, float value) { box.SetAngle(value); });
    m_run->steps.push_back({seconds, ease, start, apply, {}});
    return *this;
}

Tween& Tween::MoveAlong(std::vector<Leg> legs, Ease ease)
{
    double seconds = 0;
    for (const Leg& leg : legs)
        seconds += std::max(leg.seconds, 0.0);
    const auto from = std::make_shared<glm::vec2>();
    const auto apply = [=](Box& box, float part) {
        double time = double(part) * seconds;
        glm::vec2 at = *from;
        for (const Leg& leg : legs) {
            if (time < leg.seconds) {
                at += (leg.to - at) * float(time / leg.seconds);
                break;
            }
            time -= std::max(leg.seconds, 0.0);
            at = leg.to;
        }
        box.SetLocalPosition(part == 1 && !legs.empty() ? legs.back().to : at);
    };
    m_run->steps.push_back({seconds, ease, [=](Box& box) { *from = box.LocalPosition(); }, apply, {}});
    return *this;
}

Tween& Tween::Wait(double seconds)
{
    m_run->steps.push_back({seconds, Ease::Linear, {}, {}, {}});
    return *this;
}

Tween& Tween::Then(std::function<void()> call)
{
    m_run->steps.push_back({0, Ease::Linear, {}, {}, std::move(call)});
    return *this;
}

bool Tween::IsRunning(const Box& box)
{
    return std::any_of(Tweens::The().runs.begin(), Tweens::The().runs.end(),
                       [&](const auto& run) { return !run->isStopped && run->box == &box; });
}

void Tween::StopAll(const Box& box)
{
    for (const std::shared_ptr<Run>& run : Tweens::The().runs)
        if (run->box == &box)
            run->isStopped = true;
}

} // namespace engine::ui

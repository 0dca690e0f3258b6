// Boxes glide, fade and scale by themselves. A tween ends with its box, without its callback.
//
//     ui::Tween(box).MoveTo({40, -20}, 0.3, Ease::OutBack).FadeTo(0, 0.3).Then([] { ... });
//
// The steps run one after the other, the first one at once; a step of 0 seconds jumps. Main thread only.
#pragma once

#include "engine/ui/box.h"

#include <functional>
#include <memory>
#include <vector>

namespace engine::ui {

enum class Ease {
    Linear,
    InSine,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InQuart,
    OutQuart,
    InOutQuart,
    InQuint,
    OutQuint,
    InOutQuint,
    InExpo,
    OutExpo,
    InOutExpo,
    InCirc,
    OutCirc,
    InOutCirc,
    InBack,
    OutBack,
    InOutBack,
    InElastic,
    OutElastic,
    InOutElastic,
    InBounce,
    OutBounce,
    InOutBounce,
};
// 0 at 0 and 1 at 1; some leave that range in between.
float Eased(Ease ease, float time);

struct Leg {
    glm::vec2 to;
    double seconds;
};

class Tween {
public:
    explicit Tween(Box& box);

    Tween& MoveTo(glm::vec2 position, double seconds, Ease ease = Ease::OutQuad); // Box::Position
    // Local positions one after the other, eased as one way.
    Tween& MoveAlong(std::vector<Leg> legs, Ease ease = Ease::InOutSine);
    Tween& FadeTo(float alpha, double seconds, Ease ease = Ease::Linear);
    Tween& ScaleTo(glm::vec2 scale, double seconds, Ease ease = Ease::OutQuad);
    Tween& TurnTo(float degrees, double seconds, Ease ease = Ease::OutQuad);
    Tween& Wait(double seconds);
    // Called when the steps before it are done.
    Tween& Then(std::function<void()> call);

    static bool IsRunning(const Box& box);
    // Those of the box, where they are, without their callbacks.
    static void StopAll(const Box& box);

private:
    struct Run;
    friend struct Tweens;
    std::shared_ptr<Run> m_run;
};

} // namespace engine::ui

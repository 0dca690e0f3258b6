// Animations of windows: one action after the other, or side by side, each for its seconds.
//
//     banner->runAction(action::Sequence::create({
//         action::Ease::create(action::ScaleTo::create(0.3f, 1, 1), action::backEaseOut),
//         action::DelayTime::create(1.4f),
//         action::FadeOut::create(0.5f),
//         action::RemoveSelf::create(),
//     }));
//
// An action runs on one window at a time, and ends with it. Functions that are called may do anything to any window.
#pragma once

#include "game/base/singleton.h"
#include "game/gui/gui_types.h"
#include "game/gui/wnd_base.h"
#include "game/gui/wnd_ref.h"

#include <functional>
#include <memory>
#include <utility>
#include <vector>

class Action {
public:
    virtual ~Action() = default;
    Action(const Action&) = delete;
    Action& operator=(const Action&) = delete;

    float getDuration() const { return _duration; } // seconds; instant ones take none
    bool isDone() const { return _done; }

    virtual void startWithTarget(RDWndBase& window);
    virtual void stop() { _target = {}; }
    // Shows the state at that part of its time, from 0 to 1. Composites call it; it may go back.
    virtual void update(float time) = 0;
    // So much later. The first step shows the start, whatever frame it falls into.
    void step(float seconds);

protected:
    explicit Action(float duration) : _duration(duration) {}
    RDWndBase* Target() const { return _target.Get(); }

    float _duration;

private:
    WndRef _target;
    float _elapsed = 0;
    bool _firstTick = true, _done = false;
};

class ActionManager : public Singleton<ActionManager>, public NodeActions {
public:
    void addAction(const std::shared_ptr<Action>& action, RDWndBase& window) override;
    void removeAllActionsFromTarget(RDWndBase& window) override;
    void update(float seconds); // once a frame

private:
    struct Running {
        WndRef window;
        std::shared_ptr<Action> action; // none once it is over
    };
    std::vector<Running> m_running; // in the order of adding
};

namespace action {

using ActionPtr = std::shared_ptr<Action>;

template <class Self>
struct Creatable {
    template <class... Args>
    static ActionPtr create(Args&&... args)
    {
        return std::make_shared<Self>(std::forward<Args>(args)...);
    }
};

struct DelayTime : Action, Creatable<DelayTime> {
    explicit DelayTime(float duration) : Action(duration) {}
    void update(float) override {}
};

class MoveBy : public Action, public Creatable<MoveBy> {
public:
    MoveBy(float duration, RDPoint delta) : Action(duration), _positionDelta(delta) {}
    void startWithTarget(RDWndBase& window) override;
    void update(float time) override;

private:
    const RDPoint _positionDelta;
    RDPoint _startPosition;
};

class ScaleTo : public Action, public Creatable<ScaleTo> {
public:
    ScaleTo(float duration, float x, float y) : Action(duration), _endScaleX(x), _endScaleY(y) {}
    void startWithTarget(RDWndBase& window) override;
    void update(float time) override;

private:
    const float _endScaleX, _endScaleY;
    float _startScaleX = 1, _startScaleY = 1;
};

class FadeTo : public Action, public Creatable<FadeTo> {
public:
    FadeTo(float duration, uint8_t opacity) : Action(duration), _toOpacity(opacity) {}
    void startWithTarget(RDWndBase& window) override;
    void update(float time) override;

private:
    const uint8_t _toOpacity;
    uint8_t _fromOpacity = 255;
};
struct FadeOut : FadeTo, Creatable<FadeOut> {
    explicit FadeOut(float duration) : FadeTo(duration, 0) {}
    using Creatable<FadeOut>::create;
};

struct CallFunc : Action, Creatable<CallFunc> {
    explicit CallFunc(std::function<void()> function) : Action(0), _function(std::move(function)) {}
    void update(float) override { _function(); }
    const std::function<void()> _function;
};
struct RemoveSelf : Action, Creatable<RemoveSelf> {
    RemoveSelf() : Action(0) {}
    void update(float) override;
};

// One after the other. None of them may be none.
class Sequence : public Action {
public:
    static ActionPtr create(std::vector<ActionPtr> actions);
    explicit Sequence(std::vector<ActionPtr> actions);
    void startWithTarget(RDWndBase& window) override;
    void stop() override;
    void update(float time) override;

private:
    const std::vector<ActionPtr> _actions;
    size_t _current = 0;
    float _begun = 0; // seconds before the current one
    bool _isStarted = false;
};

// The same with another course of time.
using Curve = float (*)(float time);
float backEaseOut(float time); // beyond the end, and back
class Ease : public Action, public Creatable<Ease> {
public:
    Ease(ActionPtr inner, Curve curve) : Action(inner->getDuration()), _inner(std::move(inner)), _curve(curve) {}
    void startWithTarget(RDWndBase& window) override;
    void stop() override;
    void update(float time) override { _inner->update(_curve(time)); }

private:
    const ActionPtr _inner;
    const Curve _curve;
};

} // namespace action

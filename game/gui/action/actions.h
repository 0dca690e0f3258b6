// The actions that there are, made by their `create`. Places are pixels of the interface, angles degrees, opacity goes
// from 0 to 255.
#pragma once

#include "game/gui/action/action.h"
#include "game/gui/easing.h"

#include <array>
#include <cstdint>
#include <functional>

namespace action {

using ActionPtr = std::shared_ptr<Action>;

// The usual ways to make one and a copy of it.
template <class Self, class Base = Action>
class Made : public Base {
public:
    using Base::Base;
    template <class... Args>
    static ActionPtr create(Args&&... args)
    {
        // Never null; the arguments go to Self's constructor, which therefore has to be public.
        return std::make_shared<Self>(std::forward<Args>(args)...);
    }
    // Copies the whole object as a Self, so a MoveTo doesn't become a MoveBy. Notes of an earlier
    // start come along, and the next start overwrites them.
    ActionPtr clone() const override { return std::make_shared<Self>(static_cast<const Self&>(*this)); }
};

// ---- Over some time. Each begins with what the window is when it starts.

struct DelayTime : Made<DelayTime> {
    explicit DelayTime(float duration) : Made(duration) {}
    // Waiting is the same both ways, and a sequence with a delay can still be reversed.
    ActionPtr reverse() const override { return clone(); }
    void update(float) override {}
};

class MoveBy : public Made<MoveBy> {
public:
    MoveBy(float duration, RDPoint delta) : Made(duration), _positionDelta(delta) {}
    // Takes the opposite way from wherever the window then is, not from the place noted here.
    ActionPtr reverse() const override { return create(_duration, RDPoint{-_positionDelta.x, -_positionDelta.y}); }
    void startWithTarget(RDWndBase& window) override;
    void update(float time) override;

protected:
    // In a MoveTo the delta is empty until the start computes it.
    RDPoint _positionDelta, _startPosition;
};

class MoveTo : public Made<MoveTo, MoveBy> {
public:
    MoveTo(float duration, RDPoint position) : Made(duration, RDPoint{}), _endPosition(position) {}
    // Knows its end but not where it will begin, so there is no way back to offer.
    ActionPtr reverse() const override { return nullptr; }
    void startWithTarget(RDWndBase& window) override;

private:
    const RDPoint _endPosition;
};

class RotateBy : public Made<RotateBy> {
public:
    RotateBy(float duration, float delta) : Made(duration), _angle(delta) {}
    // Turns by the opposite angle from where the window is when the reverse starts.
    ActionPtr reverse() const override { return create(_duration, -_angle); }
    void startWithTarget(RDWndBase& window) override;
    void update(float time) override;

protected:
    // The angle to turn by. RotateTo sets both anew at each start.
    float _angle, _startAngle = 0;
};

// The shorter way round.
class RotateTo : public Made<RotateTo, RotateBy> {
public:
    // The 0 is replaced at the start, when the angle of the window is known.
    RotateTo(float duration, float angle) : Made(duration, 0.f), _endAngle(angle) {}
    ActionPtr reverse() const override { return nullptr; }
    void startWithTarget(RDWndBase& window) override;

private:
    const float _endAngle;
};

class ScaleTo : public Made<ScaleTo> {
public:
    ScaleTo(float duration, float x, float y) : Made(duration), _endScaleX(x), _endScaleY(y) {}
    void startWithTarget(RDWndBase& window) override;
    void update(float time) override;

protected:
    // The scale to reach, or in a ScaleBy the factor to multiply with.
    const float _endScaleX, _endScaleY;
    // Written at the start; update only reads them.
    float _startScaleX = 1, _startScaleY = 1, _deltaX = 0, _deltaY = 0;
};

// Times what it was.
class ScaleBy : public Made<ScaleBy, ScaleTo> {
public:
    using Made::Made;
    // Replaces only the differences, so update is ScaleTo's.
    void startWithTarget(RDWndBase& window) override;
};

class FadeTo : public Made<FadeTo> {
public:
    FadeTo(float duration, uint8_t opacity) : Made(duration), _toOpacity(opacity) {}
    void startWithTarget(RDWndBase& window) override;
    void update(float time) override;

protected:
    // The end isn't const, as FadeOut chooses its own when it starts.
    uint8_t _toOpacity, _fromOpacity = 255;
};

class FadeIn : public Made<FadeIn, FadeTo> {
public:
    explicit FadeIn(float duration) : Made(duration, uint8_t(255)) {}
    // The copy that Made makes would share _began, and each run would overwrite the other's note.
    ActionPtr clone() const override { return create(_duration); } // with a beginning of its own
    ActionPtr reverse() const override;                            // back to the opacity that this one began with
    void startWithTarget(RDWndBase& window) override;

private:
    // The opacity at the last start, 0 before the first. Shared with each FadeOut that reverse
    // makes, which may outlive this action.
    const std::shared_ptr<uint8_t> _began = std::make_shared<uint8_t>(uint8_t(0));
};

class FadeOut : public Made<FadeOut, FadeTo> {
public:
    explicit FadeOut(float duration, std::shared_ptr<const uint8_t> to = nullptr)
        : Made(duration, uint8_t(0)), _to(std::move(to))
    {
    }
    ActionPtr clone() const override { return create(_duration); }
    ActionPtr reverse() const override { return FadeIn::create(_duration); }
    void startWithTarget(RDWndBase& window) override;

private:
    // Null means fading to 0.
    const std::shared_ptr<const uint8_t> _to;
};

// ---- At once

class Instant : public Action {
public:
    // Tells those that hold it to take care: a Spawn wraps it so that it acts once, a Repeat
    // doesn't update it for a part of a round, and Ease refuses it.
    bool isInstant() const override { return true; }

protected:
    // With length 0 it is over in the first update that a Sequence gives it.
    Instant() : Action(0) {}
};

struct Show : Made<Show, Instant> {
    // Defined in the source file, as Hide is declared only below.
    ActionPtr reverse() const override;
    void update(float) override;
};
struct Hide : Made<Hide, Instant> {
    ActionPtr reverse() const override { return Show::create(); }
    void update(float) override;
};
struct ToggleVisibility : Made<ToggleVisibility, Instant> {
    // A second flip undoes the first, so it is its own reverse.
    ActionPtr reverse() const override { return clone(); }
    void update(float) override;
};
struct RemoveSelf : Made<RemoveSelf, Instant> {
    // Closing can't be undone. A copy instead of none keeps a sequence with it reversible.
    ActionPtr reverse() const override { return clone(); }
    void update(float) override;
};
class Place : public Made<Place, Instant> {
public:
    explicit Place(RDPoint position) : _position(position) {}
    // Sets the same place again in a reversed sequence; the place before isn't kept.
    ActionPtr reverse() const override { return clone(); }
    void update(float) override;

private:
    const RDPoint _position;
};
// The function may be none.
class CallFunc : public Made<CallFunc, Instant> {
public:
    explicit CallFunc(std::function<void()> function) : _function(std::move(function)) {}
    ActionPtr reverse() const override { return clone(); }
    void update(float) override;

private:
    const std::function<void()> _function;
};
class CallFuncN : public Made<CallFuncN, Instant> {
public:
    explicit CallFuncN(std::function<void(RDWndBase* window)> function) : _function(std::move(function)) {}
    // The copy calls the same function again, as it can't know how to undo it.
    ActionPtr reverse() const override { return clone(); }
    void update(float) override;

private:
    const std::function<void(RDWndBase*)> _function;
};

// ---- Of others. They answer none when one of those is none; what can't go back makes the whole one-way.

// One after the other.
class Sequence : public Action {
public:
    // The way to make one: it answers none for an empty list or a null in it. The constructor is
    // public for make_shared and checks nothing.
    static ActionPtr create(std::vector<ActionPtr> actions);
    explicit Sequence(std::vector<ActionPtr> actions);
    ActionPtr clone() const override;
    ActionPtr reverse() const override;
    void startWithTarget(RDWndBase& window) override;
    void stop() override;
    void update(float time) override;
    // True from the start until the last one has been stopped, so it can outlast the time when an
    // inner action needs more steps.
    bool hasMore() const override { return _current < _actions.size(); }

private:
    // Fixed, because the length of the whole is summed up once, when it is made.
    const std::vector<ActionPtr> _actions;
    // Index of the one whose turn it is; equal to the size when all are over.
    size_t _current = 0;
    float _begun = 0; // seconds before the current one
    // Whether the current one has been given its start, and so needs a stop.
    bool _isStarted = false;
};

// Side by side; the shorter ones wait for the longest.
class Spawn : public Action {
public:
    static ActionPtr create(std::vector<ActionPtr> actions);
    // Expects a list that isn't empty and is already filled up to one length, as create leaves it:
    // the first one's length is taken for all.
    explicit Spawn(std::vector<ActionPtr> actions);
    ActionPtr clone() const override;
    ActionPtr reverse() const override;
    void startWithTarget(RDWndBase& window) override;
    void stop() override;
    void update(float time) override;
    // True while any of them has more to do, even if the others are through.
    bool hasMore() const override;

private:
    const std::vector<ActionPtr> _actions; // all of one length
};

class Repeat : public Action {
public:
    static ActionPtr create(ActionPtr inner, uint32_t times);
    Repeat(ActionPtr inner, uint32_t times);
    // The inner action is copied too, so the two don't disturb each other's rounds.
    ActionPtr clone() const override { return create(_innerAction->clone(), _times); }
    ActionPtr reverse() const override { return create(_innerAction->reverse(), _times); }
    void startWithTarget(RDWndBase& window) override;
    void stop() override;
    void update(float time) override;
    // Can be true at time 1, when a step has reached its limit of rounds. Whoever holds it must
    // then update it again rather than stop it.
    bool hasMore() const override { return _total < _times; }

private:
    const ActionPtr _innerAction;
    const uint32_t _times;
    // Set to 0 at the start. Counts a round only when the inner action is really through with it.
    uint32_t _total = 0; // that are over
};

// Only when it runs by itself: within others it does nothing.
class RepeatForever : public Action {
public:
    static ActionPtr create(ActionPtr inner);
    // Length 0 makes a Sequence pass over it at once, and the empty update leaves the window
    // alone.
    explicit RepeatForever(ActionPtr inner) : Action(0), _innerAction(std::move(inner)) {}
    ActionPtr clone() const override { return create(_innerAction->clone()); }
    ActionPtr reverse() const override { return create(_innerAction->reverse()); }
    void startWithTarget(RDWndBase& window) override;
    // Steps the inner action itself and starts it again when it is done, taking along the time
    // beyond its end.
    void step(float seconds) override;
    void update(float) override {}

private:
    const ActionPtr _innerAction;
};

// The same with another course of time.
class Ease : public Action {
public:
    // None for an unknown name, an instant action, or none. What the numbers mean is the curve's business.
    static ActionPtr create(ActionPtr inner, std::string_view ease, const EaseParams& params = {});
    Ease(ActionPtr inner, const EaseKind& kind, const EaseParams& params);
    ActionPtr clone() const override { return create(_inner->clone(), _kind.name, _params); }
    ActionPtr reverse() const override;
    void startWithTarget(RDWndBase& window) override;
    void stop() override;
    // Only the time is changed. A curve may answer less than 0 or more than 1, as EaseBackOut
    // does, so what is eased has to bear such times.
    void update(float time) override { _inner->update(_kind.curve(time, _params)); }
    bool hasMore() const override { return _inner->hasMore(); }

private:
    const ActionPtr _inner;
    // A reference, not a copy: the kind that EaseKind::Find answers has to outlive the action.
    const EaseKind& _kind;
    // Kept as given for copies; the reverse gets what ReverseOf makes of them, 0.5 for an EaseIn
    // with rate 2.
    const EaseParams _params;
};

} // namespace action

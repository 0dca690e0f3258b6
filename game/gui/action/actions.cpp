/*
 * Turns a share of an action's time into changes of its window. startWithTarget notes what the
 * window is at that moment, and update computes from this note and a time that runs from 0 to 1,
 * so small steps don't add up errors; it must therefore come after the start. Sequence, Spawn,
 * Repeat and Ease pass the same calls on to the actions they hold and decide when each begins,
 * what time it is given and when it stops. Target is asked again before a window is touched, as it
 * can be none by then.
 */
#include "game/gui/action/actions.h"

#include <algorithm>
#include <cmath>

namespace action {

// ---- Over some time

void MoveBy::startWithTarget(RDWndBase& window)
{
    Action::startWithTarget(window);
    _startPosition = window.GetPosM();
}

// The offset is cut toward zero, whichever way it goes: -7 at half time is -3.
void MoveBy::update(float time)
{
    if (RDWndBase* window = Target())
        window->SetPosM(_startPosition.x + int(float(_positionDelta.x) * time),
                        _startPosition.y + int(float(_positionDelta.y) * time));
}

// The way can be known only now. MoveBy's start has to come first, as it fills in the place that
// the difference is taken from.
void MoveTo::startWithTarget(RDWndBase& window)
{
    MoveBy::startWithTarget(window);
    _positionDelta = {_endPosition.x - _startPosition.x, _endPosition.y - _startPosition.y};
}

void RotateBy::startWithTarget(RDWndBase& window)
{
    Action::startWithTarget(window);
    _startAngle = window.getRotation();
}

void RotateBy::update(float time)
{
    if (RDWndBase* window = Target())
        window->setRotation(_startAngle + _angle * time);
}

void RotateTo::startWithTarget(RDWndBase& window)
{
    RotateBy::startWithTarget(window);
    // Whole turns are dropped and the sign stays: 720 becomes 0, and -450 becomes -90. The window
    // is turned from this reduced angle on.
    _startAngle = std::fmod(_startAngle, 360.f);
    _angle = _endAngle - _startAngle;
    // More than half a turn is replaced by its counterpart: 270 becomes -90, and -340 becomes 20.
    // Exactly 180 stays either way.
    if (_angle > 180)
        _angle -= 360;
    if (_angle < -180)
        _angle += 360;
}

void ScaleTo::startWithTarget(RDWndBase& window)
{
    Action::startWithTarget(window);
    _startScaleX = window.getScaleX();
    _startScaleY = window.getScaleY();
    _deltaX = _endScaleX - _startScaleX;
    _deltaY = _endScaleY - _startScaleY;
}

void ScaleTo::update(float time)
{
    if (RDWndBase* window = Target()) {
        window->setScaleX(_startScaleX + _deltaX * time);
        window->setScaleY(_startScaleY + _deltaY * time);
    }
}

// Here the end scales are factors. The base notes the present scale, then its differences are
// replaced: from 2 with factor 1.5 the difference is 2 * 1.5 - 2 = 1, which ends at 3.
void ScaleBy::startWithTarget(RDWndBase& window)
{
    ScaleTo::startWithTarget(window);
    _deltaX = _startScaleX * _endScaleX - _startScaleX;
    _deltaY = _startScaleY * _endScaleY - _startScaleY;
}

void FadeTo::startWithTarget(RDWndBase& window)
{
    Action::startWithTarget(window);
    _fromOpacity = window.getOpacity();
}

void FadeTo::update(float time)
{
    // The subtraction is done in int, so fading down gives a negative difference: 0 - 255 at half
    // time, plus 255, is 127.5.
    const float opacity = float(_toOpacity - _fromOpacity) * time + float(_fromOpacity);
    // An ease can go beyond 0 and 1. Without the clamp, 277 or -22 would be converted to uint8_t,
    // which is undefined for a float out of its range.
    if (RDWndBase* window = Target())
        window->setOpacity(uint8_t(std::clamp(opacity, 0.f, 255.f)));
}

// Hands over the shared note, not its present value, so the reverse may be made before this fade
// has run.
ActionPtr FadeIn::reverse() const
{
    return FadeOut::create(_duration, _began);
}

// The base reads the opacity first; then it is written where a FadeOut made by reverse will find
// it.
void FadeIn::startWithTarget(RDWndBase& window)
{
    FadeTo::startWithTarget(window);
    *_began = _fromOpacity;
}

// The note is read at the start and not at creation, as the FadeIn may have begun in between.
void FadeOut::startWithTarget(RDWndBase& window)
{
    FadeTo::startWithTarget(window);
    _toOpacity = _to ? *_to : 0;
}

// ---- At once

ActionPtr Show::reverse() const
{
    return Hide::create();
}

void Show::update(float)
{
    if (RDWndBase* window = Target())
        window->SetVisibleM(true);
}

void Hide::update(float)
{
    if (RDWndBase* window = Target())
        window->SetVisibleM(false);
}

// Flips with each update, so whoever holds it must update it once only.
void ToggleVisibility::update(float)
{
    if (RDWndBase* window = Target())
        window->SetVisibleM(!window->GetVisibleM());
}

void RemoveSelf::update(float)
{
    if (RDWndBase* window = Target())
        window->CloseM();
}

void Place::update(float)
{
    if (RDWndBase* window = Target())
        window->SetPosM(_position.x, _position.y);
}

void CallFunc::update(float)
{
    if (_function)
        _function();
}

// The function may be given a null window and has to check.
void CallFuncN::update(float)
{
    if (_function)
        _function(Target());
}

// ---- Sequence

namespace {

bool HasNone(const std::vector<ActionPtr>& actions)
{
    return actions.empty() || std::ranges::count(actions, nullptr) > 0;
}

// Expects no nulls in the list, which create has seen to. The change may answer null; the create
// that takes the result then refuses it.
template <class Change>
std::vector<ActionPtr> EachOf(const std::vector<ActionPtr>& actions, Change change)
{
    std::vector<ActionPtr> changed;
    for (const ActionPtr& one : actions)
        changed.push_back(change(*one));
    return changed;
}

float SumOf(const std::vector<ActionPtr>& actions)
{
    float duration = 0;
    for (const ActionPtr& one : actions)
        duration += one->getDuration();
    return duration;
}

} // namespace

// The base is initialized before the members, so the sum is taken while the list is still filled.
Sequence::Sequence(std::vector<ActionPtr> actions) : Action(SumOf(actions)), _actions(std::move(actions)) {}

ActionPtr Sequence::create(std::vector<ActionPtr> actions)
{
    return HasNone(actions) ? nullptr : std::make_shared<Sequence>(std::move(actions));
}

// Copies the held actions too, as their progress can't be shared by two runs.
ActionPtr Sequence::clone() const
{
    return create(EachOf(_actions, [](const Action& one) { return one.clone(); }));
}

ActionPtr Sequence::reverse() const
{
    std::vector<ActionPtr> back = EachOf(_actions, [](const Action& one) { return one.reverse(); });
    std::ranges::reverse(back);
    return create(std::move(back));
}

// None of the held actions starts yet. Each does when its turn comes, and so sees what the ones
// before it have left.
void Sequence::startWithTarget(RDWndBase& window)
{
    Action::startWithTarget(window);
    _current = 0;
    _begun = 0;
    _isStarted = false;
}

// Only the current one can be running; those before it were stopped as they ended.
void Sequence::stop()
{
    if (_isStarted && _current < _actions.size())
        _actions[_current]->stop();
    Action::stop();
}

// Those whose time is over by then are done on the way. An ease may go back into earlier ones.
void Sequence::update(float time)
{
    const float now = time * getDuration();
    while (_current > 0 && now < _begun) {
        // False once all are over, when _current is past the end and mustn't be used as an index.
        // One that has begun is put back to its beginning before it is stopped.
        if (std::exchange(_isStarted, false)) {
            _actions[_current]->update(0);
            _actions[_current]->stop();
        }
        _begun -= _actions[--_current]->getDuration();
    }
    // With lengths 1, 1 and 1, time 0.5 is 1.5 s: the first gets 1 and is stopped, the second
    // starts and gets 0.5. The window is asked for in each round, since the action before may have
    // closed it.
    while (RDWndBase* window = _current < _actions.size() ? Target() : nullptr) {
        // A pointer of its own keeps the action alive through its update.
        const ActionPtr current = _actions[_current];
        if (!std::exchange(_isStarted, true))
            current->startWithTarget(*window);
        const float duration = current->getDuration();
        // At 1 everything is over, even if the sum of the lengths was rounded to slightly more.
        const bool isOver = time >= 1 || now >= _begun + duration;
        current->update(isOver ? 1 : std::max(now - _begun, 0.f) / duration);
        // Its time may be over while rounds are left, as with a long Repeat of instant actions. It
        // then stays current and goes on with the next update.
        if (!isOver || current->hasMore())
            return;
        current->stop();
        _begun += duration;
        ++_current;
        _isStarted = false;
    }
}

// ---- Spawn

ActionPtr Spawn::create(std::vector<ActionPtr> actions)
{
    if (HasNone(actions))
        return nullptr;
    // Shorter ones are filled up with a delay: beside one of 2 s, one of 0.5 s gets 1.5 s more. An
    // instant one is wrapped even if all take no time, because a Spawn updates all it holds in
    // every step, and the Sequence remembers that it has acted.
    float longest = 0;
    for (const ActionPtr& one : actions)
        longest = std::max(longest, one->getDuration());
    for (ActionPtr& one : actions)
        if (one->getDuration() < longest || one->isInstant()) // which acts once
            one = Sequence::create({one, DelayTime::create(longest - one->getDuration())});
    return std::make_shared<Spawn>(std::move(actions));
}

Spawn::Spawn(std::vector<ActionPtr> actions) : Action(actions.front()->getDuration()), _actions(std::move(actions)) {}

ActionPtr Spawn::clone() const
{
    return create(EachOf(_actions, [](const Action& one) { return one.clone(); }));
}

// The filling is reversed as well, so a shorter one now waits first and acts at the end.
ActionPtr Spawn::reverse() const
{
    return create(EachOf(_actions, [](const Action& one) { return one.reverse(); }));
}

// All start before any is updated, so they note the same state of the window.
void Spawn::startWithTarget(RDWndBase& window)
{
    Action::startWithTarget(window);
    for (const ActionPtr& one : _actions)
        one->startWithTarget(window);
}

void Spawn::stop()
{
    for (const ActionPtr& one : _actions)
        one->stop();
    Action::stop();
}

void Spawn::update(float time)
{
    for (const ActionPtr& one : _actions)
        one->update(time);
}

bool Spawn::hasMore() const
{
    return std::ranges::any_of(_actions, [](const ActionPtr& one) { return one->hasMore(); });
}

// ---- Repeat

ActionPtr Repeat::create(ActionPtr inner, uint32_t times)
{
    return inner ? std::make_shared<Repeat>(std::move(inner), times) : nullptr;
}

// The length is read before the pointer is moved, as the base comes first.
Repeat::Repeat(ActionPtr inner, uint32_t times)
    : Action(inner->getDuration() * float(times)), _innerAction(std::move(inner)), _times(times)
{
}

void Repeat::startWithTarget(RDWndBase& window)
{
    Action::startWithTarget(window);
    _total = 0;
    _innerAction->startWithTarget(window);
}

void Repeat::stop()
{
    _innerAction->stop();
    Action::stop();
}

void Repeat::update(float time)
{
    constexpr uint32_t kMost = 1000; // in one step, of those that take no time
    // A double holds every uint32_t exactly, which a float doesn't.
    const double rounds = double(time) * _times;
    // For nine rounds of 0.9 s, 4.96 s are 5.51 rounds, so 5 are due. At time 1 the count itself
    // is taken, so rounding can't lose the last.
    const uint32_t due = time >= 1 ? _times : uint32_t(std::max(rounds, 0.));
    for (uint32_t left = kMost; _total < due && left > 0; --left) {
        // Each round is brought to its end before it is stopped, even if a long step skips over
        // it. The next starts from there, which lets a MoveBy add up.
        _innerAction->update(1);
        // The round isn't counted until the inner action has finished its own rounds.
        if (_innerAction->hasMore())
            return;
        _innerAction->stop();
        RDWndBase* const window = Target();
        if (!window)
            return;
        if (++_total < _times)
            _innerAction->startWithTarget(*window);
    }
    // The begun round gets the rest, 0.51 above. Not if rounds are still owed after kMost, nor if
    // an ease has gone back behind those that are over. An instant action would act too early.
    if (_total == due && due < _times && !_innerAction->isInstant())
        _innerAction->update(float(rounds - due));
}

ActionPtr RepeatForever::create(ActionPtr inner)
{
    return inner ? std::make_shared<RepeatForever>(std::move(inner)) : nullptr;
}

void RepeatForever::startWithTarget(RDWndBase& window)
{
    Action::startWithTarget(window);
    _innerAction->startWithTarget(window);
}

// Works with seconds instead of a share, as it has no length of its own.
void RepeatForever::step(float seconds)
{
    _innerAction->step(seconds);
    const float duration = _innerAction->getDuration();
    RDWndBase* const window = Target();
    // An inner action without length isn't started again; fmod by zero below would give no number.
    if (!window || !_innerAction->isDone() || duration <= 0)
        return;
    // With a length of 1 s and 1.2 s elapsed, 0.2 s belong to the next round.
    const float beyond = std::fmod(_innerAction->getElapsed() - duration, duration);
    _innerAction->startWithTarget(*window);
    // The first step after a start counts no time, so an empty one is spent to save the rest for
    // the next.
    _innerAction->step(0);
    _innerAction->step(beyond);
}

// ---- Ease

ActionPtr Ease::create(ActionPtr inner, std::string_view ease, const EaseParams& params)
{
    const EaseKind* const kind = EaseKind::Find(ease);
    return kind && inner && !inner->isInstant() ? std::make_shared<Ease>(std::move(inner), *kind, params) : nullptr;
}

Ease::Ease(ActionPtr inner, const EaseKind& kind, const EaseParams& params)
    : Action(inner->getDuration()), _inner(std::move(inner)), _kind(kind), _params(params)
{
}

// If the inner action has no way back, create is given a null and answers none.
ActionPtr Ease::reverse() const
{
    return create(_inner->reverse(), _kind.reverse, _kind.ReverseOf(_params));
}

void Ease::startWithTarget(RDWndBase& window)
{
    Action::startWithTarget(window);
    _inner->startWithTarget(window);
}

void Ease::stop()
{
    _inner->stop();
    Action::stop();
}

} // namespace action

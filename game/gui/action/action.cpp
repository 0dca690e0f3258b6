#include "game/gui/action/action.h"

#include "game/gui/ui_manager.h"

#include "engine/core/clock.h"

#include <algorithm>

namespace {

const bool s_runs = [] {
    RDWndBase::m_ActionMgr = &ActionManager::Instance();
    return UIManager::FrameSteps[UIManager::Actions].Fill(
        [] { ActionManager::Instance().update(float(engine::Clock::GameFrameTime())); });
}();

} // namespace

// ---- Action

void Action::startWithTarget(RDWndBase& window)
{
    _target = &window;
    _elapsed = 0;
    _firstTick = true;
    _done = false;
}

void Action::step(float seconds)
{
    if (!std::exchange(_firstTick, false))
        _elapsed += seconds;
    _done = _elapsed >= _duration;
    update(_done ? 1 : std::max(_elapsed / _duration, 0.f));
}

// ---- ActionManager

void ActionManager::addAction(const std::shared_ptr<Action>& action, RDWndBase& window)
{
    if (!action)
        return;
    m_running.push_back({&window, action});
    window.setActionActive(true);
    window.SetActionRunning(true);
    action->startWithTarget(window);
}

void ActionManager::removeAllActionsFromTarget(RDWndBase& window)
{
    for (Running& one : m_running)
        if (one.window == WndRef(&window))
            one.action = nullptr;
    window.SetActionRunning(false);
}

// Whatever a function adds, removes or closes meanwhile.
void ActionManager::update(float seconds)
{
    for (size_t i = 0, count = m_running.size(); i < count; ++i) {
        const std::shared_ptr<Action> action = m_running[i].action;
        if (!action || !m_running[i].window)
            continue;
        action->step(seconds);
        if (action->isDone()) {
            action->stop();
            m_running[i].action = nullptr;
        }
    }
    std::vector<WndRef> ended;
    std::erase_if(m_running, [&](const Running& one) {
        const bool isOver = !one.action || !one.window;
        if (isOver)
            ended.push_back(one.window);
        return isOver;
    });
    for (const WndRef& window : ended)
        if (RDWndBase* live = window.Get(); live && std::ranges::count(m_running, window, &Running::window) == 0)
            live->SetActionRunning(false);
}

namespace action {

// ---- On windows

void MoveBy::startWithTarget(RDWndBase& window)
{
    Action::startWithTarget(window);
    _startPosition = window.GetPosM();
}

void MoveBy::update(float time)
{
    if (RDWndBase* window = Target())
        window->SetPosM(_startPosition.x + int(float(_positionDelta.x) * time),
                        _startPosition.y + int(float(_positionDelta.y) * time));
}

void ScaleTo::startWithTarget(RDWndBase& window)
{
    Action::startWithTarget(window);
    _startScaleX = window.getScaleX();
    _startScaleY = window.getScaleY();
}

void ScaleTo::update(float time)
{
    if (RDWndBase* window = Target()) {
        window->setScaleX(_startScaleX + (_endScaleX - _startScaleX) * time);
        window->setScaleY(_startScaleY + (_endScaleY - _startScaleY) * time);
    }
}

void FadeTo::startWithTarget(RDWndBase& window)
{
    Action::startWithTarget(window);
    _fromOpacity = window.getOpacity();
}

void FadeTo::update(float time)
{
    const float opacity = float(_toOpacity - _fromOpacity) * time + float(_fromOpacity);
    if (RDWndBase* window = Target())
        window->setOpacity(uint8_t(std::clamp(opacity, 0.f, 255.f)));
}

void RemoveSelf::update(float)
{
    if (RDWndBase* window = Target())
        window->CloseM();
}

// ---- Sequence

static float DurationOf(const std::vector<ActionPtr>& actions)
{
    float duration = 0;
    for (const ActionPtr& one : actions)
        duration += one->getDuration();
    return duration;
}

Sequence::Sequence(std::vector<ActionPtr> actions) : Action(DurationOf(actions)), _actions(std::move(actions)) {}

ActionPtr Sequence::create(std::vector<ActionPtr> actions)
{
    return std::make_shared<Sequence>(std::move(actions));
}

void Sequence::startWithTarget(RDWndBase& window)
{
    Action::startWithTarget(window);
    _current = 0;
    _begun = 0;
    _isStarted = false;
}

void Sequence::stop()
{
    if (_isStarted && _current < _actions.size())
        _actions[_current]->stop();
    Action::stop();
}

// Those whose time is over by then are done on the way.
void Sequence::update(float time)
{
    const float now = time * getDuration();
    while (RDWndBase* window = _current < _actions.size() ? Target() : nullptr) {
        Action& current = *_actions[_current];
        if (!std::exchange(_isStarted, true))
            current.startWithTarget(*window);
        const float duration = current.getDuration();
        const bool isOver = time >= 1 || now >= _begun + duration;
        current.update(isOver ? 1 : std::max(now - _begun, 0.f) / duration);
        if (!isOver)
            return;
        current.stop();
        _begun += duration;
        ++_current;
        _isStarted = false;
    }
}

// ---- Ease

float backEaseOut(float time)
{
    constexpr float Overshoot = 1.70158f;
    const float left = time - 1;
    return left * left * ((Overshoot + 1) * left + Overshoot) + 1;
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

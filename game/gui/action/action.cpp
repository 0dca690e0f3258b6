#include "game/gui/action/action.h"

#include "game/gui/action/action_documents.h"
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
    const bool isOver = _elapsed >= _duration;
    update(_duration < 0 ? 0 : isOver ? 1 : _elapsed / _duration);
    _done = isOver && !hasMore();
}

// ---- ActionManager

void ActionManager::addAction(const std::shared_ptr<Action>& action, RDWndBase& window)
{
    if (!action)
        return;
    m_running.push_back({&window, &window, action});
    window.setActionActive(true);
    window.SetActionRunning(true);
    action->startWithTarget(window);
}

Expected<bool> ActionManager::addAction(std::string_view document, RDWndBase& window)
{
    const Expected<std::shared_ptr<Action>> action = action::Serialization::Instance().addAction(document);
    if (!action)
        return ExpectedError{action.Error()};
    const std::string& tag = action.Value()->tag;
    if (getActionByTag(tag, &window))
        return ExpectedError{"[RunAction] Tag:(" + tag + ") already exist"};
    addAction(action.Value(), window);
    return true;
}

std::shared_ptr<Action> ActionManager::getActionByTag(std::string_view tag, const RDWndBase* window) const
{
    const auto found = std::ranges::find_if(
        m_running, [&](const Running& one) { return one.action && one.action->tag == tag && one.window == window; });
    return tag.empty() || !window || found == m_running.end() ? nullptr : found->action;
}

void ActionManager::removeAllActionsFromTarget(RDWndBase& window)
{
    for (Running& one : m_running)
        if (one.window == &window)
            End(one);
    if (Action::s_step.window == &window)
        Action::s_step = {0, nullptr};
    window.SetActionRunning(false);
}

void ActionManager::removeAllActions()
{
    for (Running& one : m_running)
        End(one);
}

void ActionManager::End(Running& one)
{
    if (one.action)
        m_ending.push_back(std::move(one.action));
    one.action = nullptr;
}

// Whatever a function adds, removes or closes meanwhile.
void ActionManager::update(float seconds)
{
    bool hasEnded = false;
    for (size_t i = 0, count = m_running.size(); i < count; ++i) {
        if (Action* const action = m_running[i].action.get()) {
            Action::s_step = {m_running[i].handle.Handle(), m_running[i].window};
            action->step(seconds);
            if (action->isDone()) {
                action->stop();
                End(m_running[i]);
            }
        }
        hasEnded |= !m_running[i].action;
    }
    Action::s_step = {0, nullptr};
    std::exchange(m_ending, {}).clear();
    if (!hasEnded)
        return;
    std::vector<WndRef> ended;
    std::erase_if(m_running, [&](const Running& one) {
        if (!one.action)
            ended.push_back(one.handle);
        return !one.action;
    });
    for (const WndRef& window : ended)
        if (RDWndBase* live = window.Get(); live && std::ranges::count(m_running, live, &Running::window) == 0)
            live->SetActionRunning(false);
}

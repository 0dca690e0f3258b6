// Runs an action when the block is left, however that happens.
//
//     const ScopeGuard guard([this] { m_busy = false; });
#pragma once

#include <utility>

template <class Action>
class [[nodiscard]] ScopeGuard {
public:
    explicit ScopeGuard(Action action) : m_action(std::move(action)) {}
    ScopeGuard(const ScopeGuard&) = delete;
    ScopeGuard& operator=(const ScopeGuard&) = delete;
    ~ScopeGuard() { m_action(); }

private:
    Action m_action;
};

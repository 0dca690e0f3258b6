// Long steps are coroutines on the event loop. What is awaited gets only names, literals and plain calls as arguments:
// g++ 12 miscompiles braces, ?: and lambdas there without a word.
#pragma once

#include <QCoro/QCoroTask>

#include <memory>

namespace portal {

// What a step returns. Await it or hand it to spawn(): dropping it doesn't compile, since its failure would be lost.
template <class T = void>
class [[nodiscard]] Task {
public:
    using promise_type = typename QCoro::Task<T>::promise_type;
    Task(QCoro::Task<T>&& task) : m_task(std::move(task)) {}
    auto operator co_await() const noexcept { return m_task.operator co_await(); }

private:
    QCoro::Task<T> m_task;
};

// Logs type and text, as of a step that nobody awaits.
void logException(const std::exception& error);

// Runs a step to its end and keeps its owner alive so long. Without an owner, pass nullptr.
template <class Step>
Task<> runStep(std::shared_ptr<void> /*owner*/, Step step)
{
    try {
        co_await step();
    } catch (const std::exception& error) {
        logException(error);
    }
}

template <class Step>
void spawn(std::shared_ptr<void> owner, Step step)
{
    auto running = runStep(std::move(owner), std::move(step));
}

} // namespace portal

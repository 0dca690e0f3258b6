// File work of a starting game, off the main thread: one job after the other, in the order of asking.
#pragma once

#include "portal/api/http.h"
#include "portal/app/core/answer.h"

#include <functional>
#include <stop_token>

namespace portal {

// Whether a run is still wanted. Ending it aborts the transfer and the job that are under way.
class RunControl {
public:
    void cancel() const;
    bool cancelled() const { return m_network.cancelled(); }
    void goOnOrThrow() const; // throws an HttpError of the kind Cancel

    const CancelToken& network() const { return m_network; }
    std::stop_token files() const { return m_files.get_token(); }

private:
    CancelToken m_network;
    mutable std::stop_source m_files;
};

namespace detail {
void runOnWorker(std::function<void()> job, std::stop_token stop);
}

// `const QFuture<int> job = onWorker(control, [path] { return count(path); }); co_await job;`
// What the job throws arrives as a Failure with its text.
template <class Job>
auto onWorker(const RunControl& control, Job job)
{
    using Result = std::invoke_result_t<Job>;
    const Answer<Result> answer;
    detail::runOnWorker(
        [answer, job = std::move(job)] {
            try {
                answer.give(job());
            } catch (const std::exception& error) {
                answer.fail(QString::fromUtf8(error.what()));
            }
        },
        control.files());
    return answer.future();
}

} // namespace portal

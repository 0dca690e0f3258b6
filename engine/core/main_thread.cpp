#include "engine/core/main_thread.h"

#include "engine/core/log.h"

#include <cstdint>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

namespace engine {
namespace {

struct Work {
    std::function<void()> run;
    MainThread::When when;
    uint64_t frame; // in which it was posted
};

std::mutex s_lock;
std::deque<Work> s_posted;
uint64_t s_frame = 0;
const std::thread::id s_mainThread = std::this_thread::get_id(); // libraries load on it

} // namespace

void MainThread::Post(std::function<void()> run, When when)
{
    const std::lock_guard guard(s_lock);
    s_posted.push_back({std::move(run), when, s_frame});
}

bool MainThread::IsCurrent()
{
    return std::this_thread::get_id() == s_mainThread;
}

void MainThread::RunPosted(When when)
{
    std::vector<std::function<void()>> due;
    {
        const std::lock_guard guard(s_lock);
        s_frame += when == InFrame;
        const auto isDue = [when](const Work& work) {
            return work.when == when || (work.when == InFrame && work.frame < s_frame);
        };
        for (; !s_posted.empty() && isDue(s_posted.front()); s_posted.pop_front())
            due.push_back(std::move(s_posted.front().run));
    }
    for (const std::function<void()>& run : due) {
        try {
            run();
        } catch (const std::exception& error) {
            LogError("work handed to the main thread failed: {}", error.what());
        }
    }
}

void MainThread::DropPosted()
{
    std::deque<Work> dropped;
    const std::lock_guard guard(s_lock);
    dropped.swap(s_posted);
}

} // namespace engine

#include "engine/core/main_thread.h"

#include "engine/core/log.h"

#include <mutex>
#include <thread>
#include <vector>

namespace engine {
namespace {

std::mutex s_lock;
std::vector<std::function<void()>> s_posted;
const std::thread::id s_mainThread = std::this_thread::get_id(); // libraries load on it

} // namespace

void MainThread::Post(std::function<void()> run)
{
    const std::lock_guard guard(s_lock);
    s_posted.push_back(std::move(run));
}

bool MainThread::IsCurrent()
{
    return std::this_thread::get_id() == s_mainThread;
}

void MainThread::RunPosted()
{
    std::vector<std::function<void()>> due;
    {
        const std::lock_guard guard(s_lock);
        if (s_posted.empty())
            return;
        due.swap(s_posted);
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
    std::vector<std::function<void()>> dropped;
    const std::lock_guard guard(s_lock);
    dropped.swap(s_posted);
}

} // namespace engine

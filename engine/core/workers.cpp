#include "engine/core/workers.h"

#include "common/stop.h"
#include "engine/core/clock.h"
#include "engine/core/log.h"

#include <pthread.h>

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

namespace engine {
namespace {

constexpr int kCount = 2;

class Pool {
public:
    Pool()
    {
        for (int i = 0; i < kCount; ++i)
            m_threads.emplace_back([this] { Work(); });
    }
    ~Pool()
    {
        {
            const std::lock_guard guard(m_lock);
            m_stop.request_stop();
        }
        m_changed.notify_all();
        for (std::thread& thread : m_threads)
            thread.join();
    }

    void Add(std::function<void()> work)
    {
        {
            const std::lock_guard guard(m_lock);
            m_waiting.push_back(std::move(work));
        }
        m_changed.notify_one();
    }

private:
    void Work()
    {
        pthread_setname_np(pthread_self(), "engine worker");
        common::HeedStop(m_stop.get_token());
        std::unique_lock guard(m_lock);
        for (;;) {
            m_changed.wait(guard, [this] { return m_stop.stop_requested() || !m_waiting.empty(); });
            if (m_stop.stop_requested())
                return;
            std::function<void()> work = std::move(m_waiting.front());
            m_waiting.pop_front();
            guard.unlock();
            try {
                work();
            } catch (const common::StoppedError&) {
                return;
            } catch (const std::exception& error) {
                LogError("a worker failed: {}", error.what());
            }
            work = nullptr;
            guard.lock();
        }
    }

    std::mutex m_lock;
    std::condition_variable m_changed;
    std::deque<std::function<void()>> m_waiting;
    std::stop_source m_stop;
    std::vector<std::thread> m_threads;
};

} // namespace

void Workers::Run(std::function<void()> work)
{
    static Pool pool;
    pool.Add([work = std::move(work), own = std::make_shared<OwnWork>()] { work(); });
}

} // namespace engine

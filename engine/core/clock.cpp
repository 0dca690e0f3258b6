#include "engine/core/clock.h"

#include "engine/core/shared_time.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <ctime>
#include <thread>

namespace engine {
namespace {

using Steady = std::chrono::steady_clock;

// How long the machine slept since it was started.
int64_t SleptMilliseconds()
{
    timespec with{}, without{};
    clock_gettime(CLOCK_MONOTONIC, &without);
    clock_gettime(CLOCK_BOOTTIME, &with);
    return (with.tv_sec - without.tv_sec) * 1000 + (with.tv_nsec - without.tv_nsec) / 1'000'000;
}

struct State {
    Steady::time_point start = Steady::now();
    int64_t startUtc =
        std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::system_clock::now().time_since_epoch())
            .count();
    std::atomic<double> now = 0; // workers stamp their log lines with it
    int64_t sleptAtStart = SleptMilliseconds();
    std::atomic<int64_t> slept = 0; // while the program ran: the clock above stands still then, the one on the wall not
    double frameTime = 0;
    double gameTime = 0;
    double scale = 1;
    uint64_t frames = 0;
    uint32_t step = 0;
};

State& The()
{
    static State state;
    return state;
}

std::atomic<int> s_realTimeWork{0}, s_ownWork{0};

} // namespace

double Clock::Now()
{
    return The().now;
}

uint64_t Clock::Milliseconds()
{
    return uint64_t(The().now * 1000 + 1e-6);
}

double Clock::FrameTime()
{
    return The().frameTime;
}

double Clock::GameFrameTime()
{
    return The().frameTime * The().scale;
}

double Clock::GameTime()
{
    return The().gameTime;
}

uint64_t Clock::FrameCount()
{
    return The().frames;
}

double Clock::TimeScale()
{
    return The().scale;
}

void Clock::SetTimeScale(double scale)
{
    The().scale = std::max(0.0, scale);
}

int64_t Clock::UtcMilliseconds()
{
    return The().startUtc + int64_t(Milliseconds()) + The().slept;
}

void Clock::SetStep(uint32_t milliseconds)
{
    State& state = The();
    if (!milliseconds) // real time goes on from where the counted time stands
        state.start =
            Steady::now() - std::chrono::duration_cast<Steady::duration>(std::chrono::duration<double>(state.now));
    state.step = milliseconds;
}

uint32_t Clock::Step()
{
    return The().step;
}

void Clock::BeginFrame()
{
    State& state = The();
    double now;
    if (state.step) {
        OwnWork::Wait();
        now = state.now + state.step / 1000.0;
        SharedTime::Pass(state.step);
        if (RealTimeWork::Any())
            std::this_thread::sleep_for(std::chrono::milliseconds(state.step));
    } else {
        now = std::chrono::duration<double>(Steady::now() - state.start).count();
        state.slept = std::max<int64_t>(state.slept, SleptMilliseconds() - state.sleptAtStart);
    }
    state.frameTime = now - state.now;
    state.now = now;
    state.gameTime += state.frameTime * state.scale;
    ++state.frames;
}

RealTimeWork::RealTimeWork()
{
    ++s_realTimeWork;
}

RealTimeWork::~RealTimeWork()
{
    --s_realTimeWork;
}

bool RealTimeWork::Any()
{
    return s_realTimeWork > 0;
}

OwnWork::OwnWork()
{
    ++s_ownWork;
}

OwnWork::~OwnWork()
{
    if (--s_ownWork == 0)
        s_ownWork.notify_all();
}

void OwnWork::Wait()
{
    for (int left = s_ownWork; left > 0; left = s_ownWork)
        s_ownWork.wait(left);
}

} // namespace engine

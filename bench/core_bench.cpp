// What the frame costs beside what it must do.
#include "bench/allocations.h"
#include "bench/ratio.h"
#include "engine/core/clock.h"
#include "engine/core/world.h"

#include <benchmark/benchmark.h>

namespace {

using engine::World;

constexpr int kCount = 10000;

struct Idle : engine::Behaviour {
    void OnFrame() override { benchmark::ClobberMemory(); }
};

engine::Routine WaitForEver()
{
    while (true)
        co_await engine::NextFrame();
}

void PlainCalls(benchmark::State& state)
{
    std::vector<std::unique_ptr<engine::Behaviour>> all;
    for (int i = 0; i < kCount; ++i)
        all.push_back(std::make_unique<Idle>());
    for (auto _ : state)
        for (const auto& one : all)
            one->OnFrame();
}

void FrameOverIdleBehaviours(benchmark::State& state)
{
    for (int i = 0; i < kCount; ++i)
        engine::GameObject::Create("idle")->Add<Idle>();
    World::The().Frame();
    for (auto _ : state)
        World::The().Frame();
    World::End();
}

void ResumeRoutines(benchmark::State& state)
{
    for (int i = 0; i < kCount; ++i)
        World::The().Host().StartRoutine(WaitForEver());
    World::The().Frame();
    const AllocationCount before;
    for (auto _ : state)
        World::The().Frame();
    state.counters["allocations"] = double(before.Since()) / double(state.iterations());
    World::End();
}

BENCHMARK(PlainCalls);
BENCHMARK(FrameOverIdleBehaviours);
BENCHMARK(ResumeRoutines);

} // namespace

int main(int argc, char** argv)
{
    engine::Clock::SetStep(16);
    return RunWithRatios(argc, argv, {{"FrameOverIdleBehaviours", "PlainCalls", 3}}, {{"ResumeRoutines", 0}});
}

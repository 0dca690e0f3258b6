// What a frame pays for the update tree and for the log, as ratios within one run.
#include "game/base/debug.h"
#include "game/framework/node.h"

#include "engine/core/log.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <cstdlib>
#include <new>

namespace {

size_t s_allocations = 0;

} // namespace

void* operator new(size_t size)
{
    ++s_allocations;
    if (void* memory = std::malloc(size ? size : 1))
        return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept
{
    std::free(memory);
}
void operator delete(void* memory, size_t) noexcept
{
    std::free(memory);
}

namespace {

constexpr int kCount = 10'000;

// Two kinds, so that the compiler can't know which one a call reaches.
class Worker : public Node {
public:
    virtual void Plain() = 0;
    int steps = 0;
};
class Walker : public Worker {
    void Update() override
    {
        Node::Update();
        ++steps;
    }
    void Plain() override { ++steps; }
};
class Flyer : public Worker {
    void Update() override
    {
        Node::Update();
        steps += 2;
    }
    void Plain() override { steps += 2; }
};

using Seconds = std::chrono::duration<double>;

template <class Step>
double Time(const Step& step)
{
    const auto start = std::chrono::steady_clock::now();
    step();
    return Seconds(std::chrono::steady_clock::now() - start).count();
}

// A hundred parents with ninety-nine children each, as roles with their parts.
void WalkOfTheTree(benchmark::State& state)
{
    const NodeRef<Node> root = Node::Make<Node>();
    std::vector<Worker*> all;
    const auto add = [&all](Node& parent, bool flies) {
        all.push_back(flies ? static_cast<Worker*>(parent.AddChildNode<Flyer>()) : parent.AddChildNode<Walker>());
        return all.back();
    };
    for (int i = 0; i < kCount / 100; ++i) {
        Worker* parent = add(*root, i % 2);
        for (int k = 1; k < 100; ++k)
            add(*parent, i % 2);
    }

    // The best of each: others may be at work on the machine.
    double tree = 1;
    double loop = 1;
    for (auto _ : state) {
        const double walked = Time([&] { root->Update(); });
        tree = std::min(tree, walked);
        loop = std::min(loop, Time([&] {
                            for (Worker* const one : all)
                                one->Plain();
                        }));
        state.SetIterationTime(walked);
    }
    state.counters["ratio to plain calls (3)"] = tree / loop;
}
BENCHMARK(WalkOfTheTree)->UseManualTime();

void LogLine(benchmark::State& state)
{
    engine::Log::SetConsole(false);
    std::string taken;
    // The file takes the lines once a frame.
    const auto frame = [&] {
        for (int i = 0; i < 100; ++i)
            CDebug::Log("{0} loads {1} of {2}, {3:.3f} s", "BundleModule", i, 100, 0.25);
        CDebug::Save(taken);
    };
    for (int i = 0; i < 3; ++i)
        frame();
    const size_t before = s_allocations;
    for (auto _ : state)
        frame();
    state.counters["allocations (0)"] = double(s_allocations - before);
    state.SetItemsProcessed(state.iterations() * 100);
}
BENCHMARK(LogLine);

} // namespace

BENCHMARK_MAIN();

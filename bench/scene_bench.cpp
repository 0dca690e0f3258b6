// A crowd's messages, from the package to the handler.
#include "bench/allocations.h"
#include "bench/packages.h"
#include "bench/ratio.h"
#include "game/protocol/handlers.h"

#include <benchmark/benchmark.h>

namespace {

using namespace protocol;

const std::vector<Package>& Packages()
{
    static const std::vector<Package> packages = [] {
        std::vector<Package> all;
        for (const AnyMessage& message : sample::MarketScene().messages)
            all.emplace_back(message);
        return all;
    }();
    return packages;
}

void DecodeAndCall(benchmark::State& state)
{
    Handlers::Clear();
    for (const AnyMessage& message : sample::MarketScene(1).messages)
        if (!Handlers::HasAny(message.GetLayout()))
            Handlers::Add(message.GetLayout(), [](void* decoded) { benchmark::DoNotOptimize(decoded); });
    std::string fault;
    const auto playScene = [&] {
        for (const Package& package : Packages())
            Handlers::Dispatch(package.module, package.protocol, package.body, fault);
    };
    playScene();
    const AllocationCount before;
    for (auto _ : state)
        playScene();
    const double messages = double(state.iterations()) * double(Packages().size());
    state.counters["allocations"] = double(before.Since()) / messages;
    state.counters["messages/s"] = benchmark::Counter(messages, benchmark::Counter::kIsRate);
}
BENCHMARK(DecodeAndCall);

} // namespace

int main(int argc, char** argv)
{
    return RunWithRatios(argc, argv, {}, {{"DecodeAndCall", 0}});
}

// A table of 100,000 rows arrives while the game runs: what the main thread does for it, against the work that the
// reader thread does meanwhile.
#include "bench/ratio.h"
#include "game/util/tables/data_pools.h"

namespace {

struct Ware {
    uint32_t ID = 0;
    std::string Name;
    int32_t Price = 0;
    RECORD_FIELDS(Ware, {"ID", &Self::ID}, {"Name", &Self::Name}, {"Price", &Self::Price})
};

struct Wares : MapDataPool<uint32_t, Ware> {
    std::string Path() const override { return "db/ware.xml"; }
    std::string DesName() const override { return "wares"; }
    uint32_t GetKey(const Ware& row) const override { return row.ID; }
};

const std::string& Binary()
{
    static const std::string bytes = [] {
        Wares wares;
        for (uint32_t i = 0; i < 100000; ++i)
            wares.Add(i, Ware{i, fmt::format("ware {}", i), int32_t(i * 13)});
        return wares.BinaryTable({"ID", "Name", "Price"});
    }();
    return bytes;
}

void ReaderThread(benchmark::State& state)
{
    const Wares wares;
    for (auto _ : state)
        benchmark::DoNotOptimize(wares.Parse(PoolForm::Binary, Binary()).get());
}
BENCHMARK(ReaderThread)->Unit(benchmark::kMillisecond);

void MainThread(benchmark::State& state)
{
    for (auto _ : state) {
        state.PauseTiming();
        auto wares = std::make_unique<Wares>();
        wares->FromBinary(Binary());
        std::unique_ptr<PoolGeneration> rows = wares->Parse(PoolForm::Binary, Binary());
        state.ResumeTiming();
        wares->Publish(std::move(rows));
        state.PauseTiming();
        wares.reset();
        state.ResumeTiming();
    }
}
BENCHMARK(MainThread)->Unit(benchmark::kMillisecond)->Iterations(50);

} // namespace

int main(int argc, char** argv)
{
    Binary(); // made before anything is measured
    return RunWithRatios(argc, argv, {{"MainThread/iterations:50", "ReaderThread", 0.1}});
}

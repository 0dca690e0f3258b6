// What a report of use costs the frame in which it is made: reading the facts, writing and signing them.
#include "bench/desktop.h"
#include "game/platform/game_report.h"
#include "game/session/game_status.h"

namespace {

double s_each = 0; // milliseconds

void MakeReport(benchmark::State& state)
{
    GameStatus::Instance().m_LauncherType = LAUNCHER_TYPE_KWZ;
    const GameReport& reports = GameReport::Instance();
    size_t made = 0;
    const auto begin = std::chrono::steady_clock::now();
    for (auto _ : state) {
        benchmark::DoNotOptimize(reports.GetGameTimeSendReportData());
        ++made;
    }
    s_each = std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count() / double(made);
}
BENCHMARK(MakeReport)->Unit(benchmark::kMicrosecond);

} // namespace

int main(int argc, char** argv)
{
    if (!FindSampleContent())
        return 1;
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
    fmt::print("{} a report takes {:.3f} ms (at most 1)\n", s_each <= 1 ? "good  " : "MISSED", s_each);
}

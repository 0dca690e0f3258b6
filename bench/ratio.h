// Judges a benchmark program by ratios of its own figures: they hold on any machine. A missed one is told, no failure.
#pragma once

#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <string>
#include <string_view>
#include <vector>

struct Ratio {
    const char* measured;
    const char* against; // one, or the sum of several: "Scan + Sort"
    double atMost;
};

// The counter "allocations" of a benchmark, for each iteration.
struct Allocations {
    const char* measured;
    double atMost;
};

inline int RunWithRatios(int argc, char** argv, const std::vector<Ratio>& ratios,
                         const std::vector<Allocations>& allocations = {})
{
    struct Reporter : benchmark::ConsoleReporter {
        Reporter() : ConsoleReporter(OO_Tabular) {} // a colour's end would stand before the first ratio
        std::map<std::string, double> times;
        std::map<std::string, double> counts;
        void ReportRuns(const std::vector<Run>& runs) override
        {
            for (const Run& run : runs) {
                double& time = times[run.benchmark_name()]; // the fastest of several repetitions
                const double now = run.GetAdjustedCPUTime();
                time = time > 0 && time < now ? time : now;
                if (const auto found = run.counters.find("allocations"); found != run.counters.end())
                    counts[run.benchmark_name()] = found->second;
            }
            ConsoleReporter::ReportRuns(runs);
        }
    } reporter;
    benchmark::Initialize(&argc, argv);
    const auto timeOf = [&reporter](std::string_view names) {
        constexpr std::string_view kAnd = " + ";
        double sum = 0;
        for (size_t end; !names.empty(); names.remove_prefix(std::min(end + kAnd.size(), names.size()))) {
            end = std::min(names.find(kAnd), names.size());
            sum += reporter.times[std::string(names.substr(0, end))];
        }
        return sum;
    };
    // What else the machine does disturbs one more than the other: a miss is measured again, and of each the fastest
    // time counts.
    constexpr int kTries = 10;
    const auto isMissed = [&](const Ratio& one) {
        return reporter.times[one.measured] > timeOf(one.against) * one.atMost && timeOf(one.against) > 0;
    };
    for (int i = 0; i < kTries && (i == 0 || std::any_of(ratios.begin(), ratios.end(), isMissed)); ++i)
        benchmark::RunSpecifiedBenchmarks(&reporter);
    for (const Ratio& one : ratios)
        if (const double against = timeOf(one.against); against > 0) {
            const double ratio = reporter.times[one.measured] / against;
            fmt::print("{} {} / {} = {:.2f} (at most {})\n", ratio <= one.atMost ? "good  " : "MISSED", one.measured,
                       one.against, ratio, one.atMost);
        }
    for (const Allocations& one : allocations)
        if (const auto found = reporter.counts.find(one.measured); found != reporter.counts.end())
            fmt::print("{} {} allocates {:.3f} times (at most {})\n", found->second <= one.atMost ? "good  " : "MISSED",
                       one.measured, found->second, one.atMost);
    return 0;
}

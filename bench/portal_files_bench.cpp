// Bringing a game up to date: comparing the lists of its files, checking what arrived, and unpacking a large pack while
// the page goes on.
#include "bench/large_pack.h"
#include "bench/ratio.h"
#include "common/archive.h"
#include "common/digest.h"
#include "common/file.h"
#include "portal/launcher/stage_plans.h"

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QTemporaryDir>

#include <unistd.h>

namespace {

using namespace portal;

// ---- Lists of 50,000 files, of which every tenth has changed

std::string listText(int version)
{
    common::ResourceList list(50'000);
    for (size_t i = 0; i < list.size(); ++i) {
        const int content = i % 10 == 0 ? version : 0;
        list[i].path = fmt::format("/GUIRes/lantern{}/picture{}.png", i / 100, i);
        list[i].size = int64_t(i + 1);
        list[i].md5 = common::Md5Hex(fmt::format("{} {}", i, content));
    }
    return common::ResourceListText(list);
}
const std::string before = listText(1), after = listText(2);

void ReadBothLists(benchmark::State& state)
{
    for (auto _ : state) {
        benchmark::DoNotOptimize(common::ParseResourceList(before));
        benchmark::DoNotOptimize(common::ParseResourceList(after));
    }
}
BENCHMARK(ReadBothLists)->Unit(benchmark::kMillisecond);

void ReadAndCompare(benchmark::State& state)
{
    for (auto _ : state) {
        const common::ResourceList local = common::ParseResourceList(before);
        const common::ResourceList remote = common::ParseResourceList(after);
        if (common::ChangedFiles(local, remote).size() != 5'000)
            state.SkipWithError("other files changed");
    }
}
BENCHMARK(ReadAndCompare)->Unit(benchmark::kMillisecond);

// ---- Files as they arrive, from small pictures to packs

struct Arrived {
    QTemporaryDir folder;
    common::ResourceList list{200};
    Arrived()
    {
        for (size_t i = 0; i < list.size(); ++i) {
            const std::string bytes(4'000 + i * i * 20, char('a' + i % 26));
            list[i].path = std::to_string(i);
            list[i].size = int64_t(bytes.size());
            list[i].md5 = common::Md5Hex(bytes);
            common::ReplaceFile(file(i), bytes);
        }
    }
    std::string file(size_t i) const { return folder.path().toStdString() + "/" + std::to_string(i); }
};

void DigestsAlone(benchmark::State& state)
{
    const Arrived arrived;
    for (auto _ : state)
        for (size_t i = 0; i < arrived.list.size(); ++i)
            benchmark::DoNotOptimize(common::Md5HexOfFile(arrived.file(i)));
}
BENCHMARK(DigestsAlone)->Unit(benchmark::kMillisecond);

void CheckFiles(benchmark::State& state)
{
    const Arrived arrived;
    for (auto _ : state)
        for (size_t i = 0; i < arrived.list.size(); ++i)
            if (checkArrived(QString::fromStdString(arrived.file(i)), arrived.list[i]).kind != Verdict::Good)
                state.SkipWithError("a good file is refused");
}
BENCHMARK(CheckFiles)->Unit(benchmark::kMillisecond);

// ---- A pack of 500 MB

void unpackWhileThePageGoesOn()
{
    const QTemporaryDir folder;
    const QString pack = folder.path() + "/pack.dz";
    MakeLargePack(pack.toStdString());
    const RunControl control;
    const double atFirst = ResidentMegabytes();
    double most = atFirst, longestPause = 0;
    const QFuture<bool> unpacked = onWorker(control, [pack, target = folder.path() + "/unpacked"] {
        common::Md5HexOfFile(pack.toStdString());
        unpackArchive(pack, target);
        return true;
    });
    while (!unpacked.isFinished()) {
        QElapsedTimer pause;
        pause.start();
        QCoreApplication::processEvents(QEventLoop::AllEvents);
        usleep(2'000);
        longestPause = std::max(longestPause, double(pause.nsecsElapsed()) / 1e6);
        most = std::max(most, ResidentMegabytes());
    }
    fmt::print(
        "{} a pack of 500 MB takes {:.0f} MB more memory while it is unpacked (at most 60); the page never waits "
        "longer than {:.0f} ms\n",
        most - atFirst <= 60 ? "good  " : "MISSED", most - atFirst, longestPause);
}

} // namespace

int main(int argc, char** argv)
{
    const QCoreApplication program(argc, argv);
    unpackWhileThePageGoesOn();
    return RunWithRatios(argc, argv, {{"ReadAndCompare", "ReadBothLists", 3}, {"CheckFiles", "DigestsAlone", 1.3}});
}

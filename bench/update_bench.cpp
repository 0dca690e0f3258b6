// Bringing the game's resources up to date: comparing what the server lists with what is there, and a large pack that
// is fetched, checked and unpacked while the frames go on.
#include "bench/large_pack.h"
#include "bench/processor_time.h"
#include "bench/ratio.h"
#include "common/digest.h"
#include "engine/core/device.h"
#include "engine/core/world.h"
#include "game/base/executors.h"
#include "game/resources/resource_update.h"
#include "game/session/launcher_shared_data.h"

#include <filesystem>

namespace {

namespace fs = std::filesystem;

const std::string folder = fs::temp_directory_path() / ("update_bench_" + std::to_string(getpid()));

// ---- Lists of 50,000 files, of which every tenth has changed

void WriteList(const std::string& file, int version)
{
    common::ResourceList list(50'000);
    // Only the digest depends on the version. Entry 20 hashes "20 1" in one list and "20 2" in the
    // other, while entry 21 hashes "21 0" in both, so versions 1 and 2 differ in 5,000 entries.
    for (size_t i = 0; i < list.size(); ++i)
        list[i] = {.path = fmt::format("GUIRes/lantern{}/picture{}.png", i / 100, i),
                   .size = int64_t(i + 1),
                   .md5 = common::Md5Hex(fmt::format("{} {}", i, i % 10 == 0 ? version : 0))};
    common::ReplaceFile(file, common::ResourceListText(list));
}

std::string LocalList()
{
    return folder + "/data/Resource3D/full.txt";
}

void ReadBothLists(benchmark::State& state)
{
    const BaseFileData files(BaseFileData::Official);
    for (auto _ : state) {
        benchmark::DoNotOptimize(common::ReadResourceList(LocalList()));
        benchmark::DoNotOptimize(common::ReadResourceList(files.ServerFile()));
    }
}
BENCHMARK(ReadBothLists)->Unit(benchmark::kMillisecond);

void ReadAndCompare(benchmark::State& state)
{
    BaseFileData files(BaseFileData::Official);
    // A comparison that finds nothing would give a meaningless time, so it is reported as an
    // error.
    for (auto _ : state)
        if (!files.calcDiffFileList(files.ServerFile()) || !files.Next())
            state.SkipWithError("nothing has changed");
}
BENCHMARK(ReadAndCompare)->Unit(benchmark::kMillisecond);

// ---- A pack of 500 MB

void UpdateWhileTheGameGoesOn()
{
    // The 7 in this path has to agree with serverId, with the argument of AddUrls and with the
    // Extra/7 folder looked for at the end.
    const std::string mirror = folder + "/mirror/7/", pack = mirror + "Maps.dz";
    MakeLargePack(pack);
    // Size and digest are taken from the finished pack, so it must be made before the list.
    const common::ResourceList list{
        {.path = "Maps.dz", .size = int64_t(fs::file_size(pack)), .md5 = common::Md5HexOfFile(pack).value_or("")}};
    common::ReplaceFile(mirror + "filelist.txt", common::ResourceListText(list));
    LauncherSharedData::Instance().serverId = 7;
    std::vector<BaseFileData> lists{BaseFileData(BaseFileData::Extra)};
    lists[0].AddUrls("file://" + folder + "/mirror", "7");
    const auto update = std::make_shared<ResourceUpdate>(std::move(lists));
    const auto run = Executors::RunOnCoroutine(ResourceUpdate::Run(update));

    // Read after the pack is made, so memory left over from making it isn't charged to the update.
    const double atFirst = ResidentMegabytes();
    double most = atFirst, longest = 0;
    while (!run->IsDone()) {
        const double before = ProcessorTime();
        engine::World::The().Frame();
        // Taken right after the frame, so neither the memory reading nor the sleep counts as the
        // frame's work.
        longest = std::max(longest, ProcessorTime() - before);
        most = std::max(most, ResidentMegabytes());
        usleep(5'000);
    }
    // An empty failure text isn't enough: a file from inside the pack must also have been
    // unpacked.
    const bool isThere = update->Failure().empty() && fs::exists(folder + "/data/Resource3D/Extra/7/Maps/maps/9");
    fmt::print("{} a pack of 500 MB{} takes {:.0f} MB more memory while it arrives (at most 60), and no frame's work "
               "more than {:.0f} ms (at most 33)\n",
               isThere && most - atFirst <= 60 && longest <= 33 ? "good  " : "MISSED", isThere ? "" : " that fails",
               most - atFirst, longest);
}

} // namespace

int main(int argc, char** argv)
{
    // Comes first, since the lists and the update work under these folders.
    engine::Folders::Set(folder + "/package", folder + "/data");
    Executors::Create();
    WriteList(LocalList(), 1);
    WriteList(BaseFileData(BaseFileData::Official).ServerFile(), 2);
    UpdateWhileTheGameGoesOn();
    const int result = RunWithRatios(argc, argv, {{"ReadAndCompare", "ReadBothLists", 3}});
    Executors::Destroy();
    engine::World::End();
    fs::remove_all(folder);
    return result;
}

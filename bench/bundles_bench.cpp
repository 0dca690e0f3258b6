// What the bundle module costs while nothing happens, and how much of a bundle is read.
#include "bench/ratio.h"

#include "common/archive.h"
#include "common/digest.h"
#include "common/file.h"
#include "game/index/resource_index.h"
#include "game/resources/bundle_module.h"

#include "engine/core/device.h"
#include "engine/core/world.h"

#include <filesystem>

#include <unistd.h>

namespace {

constexpr int kBundles = 1000, kAssetsEach = 9; // ten thousand requests together

const std::string& Folder()
{
    static const std::string folder =
        std::filesystem::temp_directory_path() / fmt::format("bundles_bench.{}", getpid());
    return folder;
}

void WriteBundle(const std::string& name, const std::string& prefix, int assets, size_t size)
{
    common::ZipWriter zip(0);
    for (int i = 0; i < assets; ++i) {
        const std::string asset = prefix + std::to_string(i);
        zip.Add(asset, std::string(size, 'a'));
        AssetInfoDataPool::Instance().Add(asset, AssetInfo{asset, asset, name});
    }
    const uint32_t before = common::Crc32(std::filesystem::path(name).stem().string()) & 31;
    common::ReplaceFile(Folder() + "/Resource3D/Android/" + name, std::string(before, '#') + zip.Finish());
    BundleInfoDataPool::Instance().Add(name, BundleInfo{name, 0});
}

BundleModule& LiveModule()
{
    static BundleModule* module = [] {
        engine::Folders::Set(Folder(), Folder());
        Framework::Instance().OnInitialization();
        BundleModule* made = Modules::Bundle();
        for (int i = 0; i < kBundles; ++i) {
            WriteBundle(fmt::format("07/{}.enc", i), fmt::format("asset{}.", i), kAssetsEach, 10);
            for (int j = 0; j < kAssetsEach; ++j)
                made->LoadAsset(fmt::format("asset{}.{}", i, j), engine::AssetKind::Text);
        }
        made->Step();
        return made;
    }();
    return *module;
}

void Step(benchmark::State& state)
{
    BundleModule& module = LiveModule();
    for (auto _ : state)
        module.Step();
}
BENCHMARK(Step)->Name("10000 live requests")->Repetitions(5);

void Walk(benchmark::State& state)
{
    std::vector<std::unique_ptr<AssetRequest>> objects;
    for (int i = 0; i < kBundles * (kAssetsEach + 1); ++i) {
        objects.push_back(std::make_unique<BundleRequest>());
        objects.back()->Retain();
    }
    for (auto _ : state) {
        int64_t sum = 0;
        for (const auto& object : objects)
            sum += object->refCount;
        benchmark::DoNotOptimize(sum);
    }
}
BENCHMARK(Walk)->Name("plain walk")->Repetitions(5);

void LoadOne(benchmark::State& state)
{
    constexpr size_t kSize = 20000;
    WriteBundle("07/large.enc", "large", 1000, kSize);
    const std::string path = Folder() + "/Resource3D/Android/07/large.enc";
    uint64_t read = 0;
    for (auto _ : state) {
        std::string error;
        const auto file = engine::BundleFile::Open(path, common::Crc32("large") & 31, error);
        benchmark::DoNotOptimize(file->Read("large500", error));
        read = file->BytesRead();
    }
    state.counters["bytes read"] = double(read);
    state.counters["of"] = double(std::filesystem::file_size(path));
}
BENCHMARK(LoadOne)->Name("one asset of 1000");

} // namespace

int main(int argc, char** argv)
{
    const int result = RunWithRatios(argc, argv, {{"10000 live requests/repeats:5", "plain walk/repeats:5", 3}});
    Framework::Instance().Release();
    engine::World::End();
    std::filesystem::remove_all(Folder());
    return result;
}

// A pack of 1,000 armoured scripts of 10 KB: opening it, against only unpacking its bytes.
#include "bench/own_folder.h"
#include "bench/ratio.h"
#include "common/archive.h"
#include "common/file.h"
#include "game/util/files/gzip_utility.h"
#include "game/util/files/zrc4.h"

namespace {

const std::string& Pack()
{
    static const std::string path = [] {
        std::string script;
        for (int i = 0; script.size() < 10000; ++i)
            script += fmt::format("function OnClick{}(window) GUI:WndClose(window) end -- 关闭\n", i * 7919);
        common::ZipWriter zip;
        for (int i = 0; i < 1000; ++i)
            zip.Add(fmt::format("{}.lua", i), "--DEBEG--\r\n" + ZRc4::Encode(script) + "\r\n--DEEND--");
        std::string file = engine::Folders::Data() + "/scripts.dz";
        common::ReplaceFile(file, zip.Finish());
        return file;
    }();
    return path;
}

void OnlyUnpack(benchmark::State& state)
{
    const std::string& pack = Pack();
    for (auto _ : state) {
        GZipUtility::FileDic files;
        GZipUtility::UnzipToDic(pack, files);
        benchmark::DoNotOptimize(files.size());
    }
}
BENCHMARK(OnlyUnpack)->Unit(benchmark::kMillisecond);

void OpenScripts(benchmark::State& state)
{
    const std::string& pack = Pack();
    for (auto _ : state) {
        GZipUtility::FileDic files;
        GZipUtility::UnzipToLuaDic(pack, files);
        benchmark::DoNotOptimize(files.size());
    }
}
BENCHMARK(OpenScripts)->Unit(benchmark::kMillisecond);

} // namespace

int main(int argc, char** argv)
{
    const OwnFolder folder;
    return RunWithRatios(argc, argv, {{"OpenScripts", "OnlyUnpack", 2}});
}

// How long a player waits behind the loading screen when the tables are large, against reading and decoding the same
// files one after the other. And the most work in a frame meanwhile, since the screen stands still in it. The rest of
// the content is the sample's, which must be there (tools/content).
#include "bench/desktop.h"
#include "bench/processor_time.h"
#include "engine/core/scene_file.h"
#include "game/data/creature_tables.h"
#include "game/data/item_tables.h"
#include "game/data/skill_tables.h"
#include "game/data/table_lists.h"
#include "game/gui/gui_form_manager.h"
#include "game/login/server_select.h"
#include "game/settings/setting_lists.h"
#include "game/util/tables/config_file_manager.h"
#include "game/util/tables/load_manager.h"

#include "common/file.h"
#include "engine/core/log.h"

#include <chrono>
#include <thread>

namespace {

using Clock = std::chrono::steady_clock;

double Milliseconds(Clock::time_point since)
{
    return std::chrono::duration<double, std::milli>(Clock::now() - since).count();
}

constexpr int kRows = 20000;

// The sample's rows, and copies of the first under all other ids.
template <class Pool>
void Grow(const std::filesystem::path& file)
{
    Pool pool;
    if (const std::string error = pool.FromFile(file.string()); !error.empty() || pool.Count() == 0) {
        fmt::print("{} can't be used: {}\n", file.string(), error);
        std::exit(1);
    }
    const auto first = *pool.Data().begin()->second;
    for (int id = 1; id <= kRows; ++id)
        if (!pool.Get(uint16_t(id))) {
            auto row = first;
            row.Id = uint16_t(id);
            pool.Add(uint16_t(id), row);
        }
    pool.ToXml(file.string());
}

double ReadPlainly()
{
    const Clock::time_point begin = Clock::now();
    for (const auto* const list : {&DBDataPoolsInfo::GetDataPools(), &GameSettingDataPoolsInfo::GetDataPools()})
        for (const IDataPool* const pool : *list) {
            ConfigForm form;
            const std::string path = ConfigFileManager::Instance().GetUrl(*pool, form);
            if (const std::optional<std::string> bytes = common::ReadFile(path))
                benchmark::DoNotOptimize(pool->Parse(PoolForm::Xml, pool->Decode(*bytes)).get());
        }
    return Milliseconds(begin);
}

struct Start {
    double whole = 0, longestFrame = 0;
};

Start StartGame(const std::string& scene)
{
    engine::World& world = engine::World::The();
    if (const std::string error = engine::LoadScene(common::ReadFile(scene).value_or("")); !error.empty()) {
        fmt::print("{}: {}\n", scene, error);
        std::exit(1);
    }
    constexpr float kTables = 0.2f; // where the loading screen's bar stands when they begin
    constexpr double kPatience = 120000;
    Start start;
    std::optional<Clock::time_point> begin;
    const Clock::time_point now = Clock::now();
    while (!GUIFormManager::Instance().GetClass<ServerSelect>()) {
        const double before = ProcessorTime();
        world.Frame();
        if (begin)
            start.longestFrame = std::max(start.longestFrame, ProcessorTime() - before);
        else if (LoadManager::Instance().Percent() >= kTables)
            begin = Clock::now();
        if (Milliseconds(now) > kPatience) {
            fmt::print("the game doesn't come to the choice of servers\n");
            std::exit(1);
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    start.whole = begin ? Milliseconds(*begin) : 0;
    return start;
}

void Judge(double value, double atMost, std::string_view what)
{
    fmt::print("{} {} {:.2f} (at most {})\n", value <= atMost ? "good  " : "MISSED", what, value, atMost);
}

} // namespace

int main()
{
    const auto data = std::filesystem::temp_directory_path() / fmt::format("halvric_start_{}", getpid());
    if (!FindSampleContent(data))
        return 1;
    engine::Device::drawsNothing = true;
    const auto tables = data / "Resource3D" / "DB";
    Grow<ItemDBMgr>(tables / "item.xml");
    Grow<MonsterDBMgr>(tables / "monster.xml");
    Grow<BuffDBMgr>(tables / "buff.xml");
    ReadPlainly(); // the files are in memory from here on
    const double plain = ReadPlainly();
    const Start start = StartGame(engine::Folders::Package() + "/scenes/start.json");
    fmt::print("plain reading {:.0f} ms, until the servers are shown {:.0f} ms\n", plain, start.whole);
    Judge(start.whole / plain, 1.5, "the start / plain reading =");
    Judge(start.longestFrame, 33, "milliseconds of the longest frame:");
    std::fflush(stdout);
    std::filesystem::remove_all(data);
    std::_Exit(0); // nothing is kept
}

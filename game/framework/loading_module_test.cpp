/*
 * Checks the loading queue and the framework's base tables against real files in a temporary
 * folder. No frame runs by itself: the helpers call World::Frame until a condition ends. The
 * progress and exit callbacks write lines into m_steps, which the tests compare as a whole.
 * Module, managers and world are shared by the process, so the fixture sets them up and clears
 * them around each test.
 */
#include "game/framework/loading_module.h"

#include "common/file.h"
#include "game/framework/modules.h"
#include "game/index/framework_pools.h"
#include "game/util/files/path_utility.h"
#include "game/util/tables/config_file_manager.h"
#include "game/util/tables/data_pools.h"
#include "game/util/tables/load_manager.h"

#include "engine/core/device.h"
#include "engine/core/world.h"

#include <gtest/gtest.h>

#include <filesystem>

namespace {

struct Row {
    int ID = 0;
    RECORD_FIELDS(Row, {"ID", &Self::ID})
};

// Every table of this type reads the same file with its single row, so a count of 1 means loaded
// and 0 means never read.
struct Table : ListDataPool<Row> {
    std::string Path() const override { return "row.xml"; }
    std::string DesName() const override { return "行"; }
    PathType CfgPathType() const override { return PathType::Config; }
};

class Loading : public testing::Test {
protected:
    // The process id keeps test programs that run at the same time out of each other's folder.
    const std::string m_root = std::filesystem::temp_directory_path() / fmt::format("loading_module.{}", getpid());
    LoadingModule& m_module = LoadingModule::Instance();
    std::vector<std::string> m_steps;

    void SetUp() override
    {
        engine::Folders::Set(m_root, m_root);
        LoadManager::Instance() = LoadManager();
        common::ReplaceFile(PathUtility::GetResource3DPath("Config/row.xml"), R"(<root><content ID="1"/></root>)");
        m_module.OnUpdateProcess = [this](int current, int total, const std::string& name) {
            m_steps.push_back(fmt::format("{}/{} {}", current, total, name));
        };
        m_module.OnExit = [this](int current, int total, const std::string& name) {
            m_steps.push_back(fmt::format("end {}/{} {}", current, total, name));
        };
    }
    void TearDown() override
    {
        // The load is dropped first, while the table manager and the world it runs on still exist;
        // the files go last.
        m_module.Clear();
        ConfigFileManager::Instance().Exit();
        engine::World::End();
        std::filesystem::remove_all(m_root);
    }
    void RunToEnd()
    {
        RunWhile([&] { return m_module.IsRunning(); });
    }
    static void RunWhile(const std::function<bool()>& goesOn)
    {
        // The sleep gives reads beside the frames time to finish. The limit of 5000 passes, five
        // seconds or more, lets a load that hangs fail in the expectations instead of blocking the
        // run.
        for (int i = 0; i < 5000 && goesOn(); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            engine::World::The().Frame();
        }
    }
};

} // namespace

// Two config tables, none in the empty task and two agent tables make 4 units; the two closing
// tasks bring the total to 6. The empty task must neither count nor hold up the queue.
TEST_F(Loading, CountsEveryUnitInOrder)
{
    Table tables[4];
    m_module.AddLoadingConfig(tables[0]);
    m_module.AddLoadingConfig(tables[1]);
    m_module.AddTask<LoadingConfigTask>(); // nothing to do
    m_module.AddTask<LoadingAgentTask>().Set({&tables[2], &tables[3]});
    m_module.SetMapKey("InitLoad");
    m_module.Begin();
    // The second call must change nothing; if it ran, two more closing tasks would raise the total
    // to 8.
    m_module.Begin();
    RunToEnd();
    EXPECT_EQ(m_steps, (std::vector<std::string>{"1/6 InitLoad", "2/6 InitLoad", "3/6 InitLoad", "4/6 InitLoad",
                                                 "5/6 InitLoad", "6/6 InitLoad", "end 6/6 InitLoad"}));
    for (const Table& table : tables)
        EXPECT_EQ(table.Count(), 1);
    // The end clears the name, yet the last line above still carried it, since the callback gets a
    // copy.
    EXPECT_EQ(m_module.CurrentMapName(), "");
}

TEST_F(Loading, EndsAtOnceWithoutTasks)
{
    m_module.SetMapKey("AgentLoad");
    // No frame is run here: the exit callback has to come from within Begin.
    m_module.Begin();
    EXPECT_EQ(m_steps, std::vector<std::string>{"end 0/0 AgentLoad"});
}

// The first unit of the first load clears it and begins another, all inside the old task's Step.
// The old task must then stop before tables[1], and the old Run must leave the new queue alone.
// The new load has one table and two closing units, hence 3/3; this progress callback records
// nothing, so only the end shows.
TEST_F(Loading, MayBeClearedAndBegunAgainFromItsOwnCallback)
{
    Table tables[3];
    m_module.AddTask<LoadingAgentTask>().Set({&tables[0], &tables[1]});
    m_module.OnUpdateProcess = [&](int, int, const std::string& name) {
        if (name == "first") {
            m_module.Clear();
            m_module.AddLoadingConfig(tables[2]);
            m_module.SetMapKey("second");
            m_module.Begin();
        }
    };
    m_module.SetMapKey("first");
    m_module.Begin();
    RunToEnd();
    EXPECT_EQ(m_steps, std::vector<std::string>{"end 3/3 second"});
    EXPECT_EQ(tables[1].Count(), 0);
    EXPECT_EQ(tables[2].Count(), 1);
}

TEST_F(Loading, FrameworkTablesArriveBesideTheFrames)
{
    const std::vector<IDataPool*>& pools = FrameworkSettingDataPoolsInfo::GetDataPools();
    std::string damaged;
    for (const IDataPool* pool : pools) {
        const std::string rows = pool->ItemName();
        // The item name holds the root element and the row element, parted by a slash; the file is
        // built from both.
        const size_t slash = rows.find('/');
        const std::string root = rows.substr(0, slash), row = rows.substr(slash + 1);
        // Each pass overwrites the path, so after the loop it names the file of the last pool, the
        // one that is broken below.
        PathUtility::GetRealPath(PathUtility::GetFileName(pool->Path()), damaged, pool->CfgPathType(), false);
        common::ReplaceFile(damaged, fmt::format(R"(<{0}><{1} FontUseName="1" ID="1" Name="1" BundlName="1" Key="1"
                                                         PackageName="1"/></{0}>)",
                                                 root, row));
    }
    LoadManager& screen = LoadManager::Instance();
    const auto load = [&] {
        std::vector<float> percents;
        const engine::RoutineId id = engine::World::The().Host().StartRoutine(Framework::LoadBaseConfig());
        RunWhile([&] {
            // Only changes are kept, so more than one entry shows that the bar moved while the
            // routine was running.
            if (percents.empty() || percents.back() != screen.Percent())
                percents.push_back(screen.Percent());
            return engine::World::The().Host().IsRoutineRunning(id);
        });
        return percents;
    };

    const std::vector<float> percents = load();
    EXPECT_GT(percents.size(), 1u) << "frames went on meanwhile";
    EXPECT_TRUE(std::is_sorted(percents.begin(), percents.end()));
    EXPECT_FLOAT_EQ(screen.Percent(), 0.1f);
    EXPECT_EQ(screen.ErrorText(), "");
    for (const IDataPool* pool : pools)
        EXPECT_EQ(pool->Count(), 1) << pool->Path();

    // Cut off inside a tag, so this file can't be parsed. The second load must name it, forbid
    // entry and keep the row read before.
    common::ReplaceFile(damaged, "<root><content");
    load();
    EXPECT_TRUE(screen.ForbiddenEnter);
    EXPECT_NE(screen.ErrorText().find(damaged), std::string::npos);
    EXPECT_EQ(pools.back()->Count(), 1) << "the live rows stay";
    // Shared by the process: the error and the ban on entering must not reach tests outside this
    // fixture.
    screen = LoadManager();
}

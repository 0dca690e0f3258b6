#include "game/framework/loading_module.h"

#include "common/file.h"
#include "game/util/config_file_manager.h"
#include "game/util/data_pools.h"
#include "game/util/path_utility.h"

#include "engine/core/device.h"
#include "engine/core/world.h"

#include <gtest/gtest.h>

#include <filesystem>

namespace {

struct Row {
    int ID = 0;
    RECORD_FIELDS(Row, {"ID", &Self::ID})
};

struct Table : ListDataPool<Row> {
    std::string Path() const override { return "row.xml"; }
    std::string DesName() const override { return "行"; }
    PathType CfgPathType() const override { return PathType::Config; }
};

class Loading : public testing::Test {
protected:
    const std::string m_root = std::filesystem::temp_directory_path() / fmt::format("loading_module.{}", getpid());
    LoadingModule& m_module = LoadingModule::Instance();
    std::vector<std::string> m_steps;

    void SetUp() override
    {
        engine::Folders::Set(m_root, m_root);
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
        m_module.Clear();
        ConfigFileManager::Instance().Exit();
        engine::World::End();
        std::filesystem::remove_all(m_root);
    }
    void RunToEnd()
    {
        for (int i = 0; i < 5000 && m_module.IsRunning(); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            engine::World::The().Frame();
        }
    }
};

} // namespace

TEST_F(Loading, CountsEveryUnitInOrder)
{
    Table tables[4];
    m_module.AddLoadingConfig(tables[0]);
    m_module.AddLoadingConfig(tables[1]);
    m_module.AddTask<LoadingConfigTask>(); // nothing to do
    m_module.AddTask<LoadingAgentTask>().Set({&tables[2], &tables[3]});
    m_module.SetMapKey("InitLoad");
    m_module.Begin();
    m_module.Begin();
    RunToEnd();
    EXPECT_EQ(m_steps, (std::vector<std::string>{"1/6 InitLoad", "2/6 InitLoad", "3/6 InitLoad", "4/6 InitLoad",
                                                 "5/6 InitLoad", "6/6 InitLoad", "end 6/6 InitLoad"}));
    for (const Table& table : tables)
        EXPECT_EQ(table.Count(), 1);
    EXPECT_EQ(m_module.CurrentMapName(), "");
}

TEST_F(Loading, EndsAtOnceWithoutTasks)
{
    m_module.SetMapKey("AgentLoad");
    m_module.Begin();
    EXPECT_EQ(m_steps, std::vector<std::string>{"end 0/0 AgentLoad"});
}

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

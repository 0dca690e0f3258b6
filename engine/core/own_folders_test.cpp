// Each process of tests keeps its files in a folder of its own, so that cases that run beside each other never meet.
#include "engine/core/device.h"

#include <gtest/gtest.h>

#include <filesystem>

namespace {

class OwnFolders : public testing::Environment {
public:
    void SetUp() override { engine::Folders::Set(engine::Folders::Package(), m_data); }
    void TearDown() override
    {
        std::error_code ignored;
        std::filesystem::remove_all(m_data, ignored);
    }

private:
    const std::string m_data = testing::TempDir() + "halvric-data-" + std::to_string(getpid());
};

const testing::Environment* const s_folders = testing::AddGlobalTestEnvironment(new OwnFolders);

} // namespace

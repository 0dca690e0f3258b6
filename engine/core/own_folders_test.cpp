// Each process of tests keeps its files in a folder of its own, so that cases that run beside each other never meet.
// Chance takes the same course each time; HALVRIC_SEED=N is another one.
#include "engine/core/device.h"
#include "engine/core/random.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

namespace {

class OwnFolders : public testing::Environment {
public:
    void SetUp() override
    {
        engine::Folders::Set(engine::Folders::Package(), m_data);
        const char* const seed = std::getenv("HALVRIC_SEED");
        engine::Random::Seed(seed ? uint32_t(std::atoi(seed)) : 1);
    }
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

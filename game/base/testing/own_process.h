// For a case that does whatever it can: nobody could put back what it changes. Beside other cases it runs in a process
// of its own.
//
//     TEST_F(Rooms, AnythingMayHappen) { if (!InOwnProcess()) return; … }
#pragma once

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <string>

// False when it has run elsewhere, and what failed there has failed here.
inline bool InOwnProcess()
{
    const testing::UnitTest& program = *testing::UnitTest::GetInstance();
    if (program.test_to_run_count() == 1)
        return true;
    const testing::TestInfo& test = *program.current_test_info();
    const std::string call = "env -u GTEST_TOTAL_SHARDS -u GTEST_SHARD_INDEX '" +
                             std::filesystem::read_symlink("/proc/self/exe").string() +
                             "' --gtest_filter=" + test.test_suite_name() + "." + test.name();
    EXPECT_EQ(std::system(call.c_str()), 0) << call;
    return false;
}

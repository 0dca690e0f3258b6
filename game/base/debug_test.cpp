#include "game/base/debug.h"
#include "game/base/log_module.h"

#include "common/file.h"
#include "engine/core/log.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

using testing::HasSubstr;
using testing::MatchesRegex;

namespace {

std::string Pending()
{
    std::string text;
    CDebug::Save(text);
    return text;
}

class Debug : public testing::Test {
protected:
    void SetUp() override { Pending(); }
    void TearDown() override
    {
        CDebug::LogLv = CDebug::All;
        CDebug::IsEditorUse = false;
    }
};

} // namespace

TEST_F(Debug, LinesCarryKindTimeAndFrame)
{
    CDebug::frameCount = 999 + 12;
    CDebug::LogWarning("{0} of {1}", 3, "four");
    EXPECT_THAT(Pending(), MatchesRegex("\\[Warning --- [0-9]+\\.[0-9][0-9]\\.[0-9][0-9] - "
                                        "[0-9][0-9]:[0-9][0-9]:[0-9][0-9]\\.[0-9]+-12\\] : 3 of four\n"));
}

TEST_F(Debug, TheLevelDecidesWhatPasses)
{
    CDebug::IsEditorUse = true;
    const std::pair<CDebug::LogLevel, const char*> cases[] = {
        {CDebug::All, "log\nwarning\nerror\nquiet\nexception\n"},
        {CDebug::OnlyWarning, "warning\nerror\nquiet\nexception\n"},
        {CDebug::OnlyError, "error\nquiet\nexception\n"},
        {CDebug::OnlyException, "exception\n"},
        {CDebug::Close, ""},
    };
    for (const auto& [level, expected] : cases) {
        std::string shown;
        const auto subscription =
            engine::Log::Subscribe([&](const engine::LogLine& line) { shown += std::string(line.text) + "\n"; });
        CDebug::LogLv = level;
        CDebug::Log("log");
        CDebug::Test("only for testers");
        CDebug::LogWarning("warning");
        CDebug::LogError("error");
        CDebug::LogError("quiet", DebugError::No);
        CDebug::LogException(std::runtime_error("exception"));
        std::string written = Pending();
        EXPECT_EQ(written, expected);
        if (const size_t quiet = written.find("quiet\n"); quiet != std::string::npos)
            written.erase(quiet, 6);
        EXPECT_EQ(shown, written);
    }
}

TEST_F(Debug, TheEnginesErrorsAreCapturedOnce)
{
    CDebug::IsEditorUse = true;
    ASSERT_TRUE(DebugView::AddSysLog());
    engine::LogError("no picture");
    engine::LogInfo("fine");
    CDebug::LogError("own");
    EXPECT_FALSE(DebugView::AddSysLog());
    engine::LogError("unheard");
    EXPECT_EQ(Pending(), "OrvexLog:no picture\nown\n");
}

TEST_F(Debug, TheFileBeginsAnewAndHasAllLines)
{
    CDebug::IsEditorUse = true;
    const std::string folder = std::filesystem::temp_directory_path() / ("log." + std::to_string(getpid()));
    LogModule& log = LogModule::Instance();
    for (int run = 0; run < 2; ++run) {
        CDebug::Log("early");
        log.Start(folder, "header\n");
        log.Flush();
        CDebug::Log("late");
        log.Close();
        EXPECT_FALSE(log.IsOpen());
        EXPECT_EQ(common::ReadFile(folder + "/log_content.txt"), "header\nearly\nlate\n");
    }
    log.Start("/proc/nowhere", "");
    EXPECT_FALSE(log.IsOpen());
    EXPECT_THAT(Pending(), HasSubstr("日志文件全部被占用"));
    std::filesystem::remove_all(folder);
}

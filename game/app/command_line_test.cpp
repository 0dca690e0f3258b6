#include "game/app/game_main.h"
#include "game/base/debug.h"
#include "game/session/cloud_config.h"
#include "game/session/game_status.h"
#include "game/util/files/vxk.h"

#include "common/cipher_keys.h"
#include "common/file.h"

#include "engine/core/device.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using testing::HasSubstr;
using testing::Not;

namespace {

class CommandLine : public testing::Test {
protected:
    void SetUp() override { ASSERT_EQ(common::CipherKeys::Load("sample/content/settings/ciphers.cfg"), ""); }
    // As the launcher hands it over.
    static std::string Enveloped(const std::string& text)
    {
        return WebEnvelope::CryptData(text, 1, common::Encoding::Utf8).value();
    }
    static std::string Log()
    {
        std::string text;
        CDebug::Save(text);
        return text;
    }
    GameStatus& status = GameStatus::Instance();
    CloudConfig& cloud = CloudConfig::Instance();
};

} // namespace

TEST_F(CommandLine, PlainWordsReachTheSession)
{
    Log();
    status.autoLogin = true;
    GameMain::ProcessCmdLine({"user=ann", "tock=se=cret==", "plat=webrj", "alone", "role=Ash Tree", "rjpoint=12"}, "");
    EXPECT_EQ(status.m_UserNameStr, "ann");
    EXPECT_EQ(status.m_UserTockenStr, "se=cret==");
    EXPECT_EQ(status.m_LoginUserName, "ann");
    EXPECT_EQ(status.m_CharName, "Ash Tree");
    EXPECT_EQ(status.m_RjPoint, "12");
    EXPECT_FALSE(status.autoLogin);
    const std::string log = Log();
    EXPECT_THAT(log, HasSubstr("tock"));
    EXPECT_THAT(log, Not(HasSubstr("cret")));

    GameMain::ProcessCmdLine({"user=ann"}, "user=bob plat=webrj"); // the server list's come first
    EXPECT_EQ(status.m_LoginUserName, "bob");
}

TEST_F(CommandLine, TheLaunchersTextIsOpened)
{
    const std::string text = R"({"user":"eve","tock":"hush1","role":7,"plat":"pc","trace_id":"t9"})";
    std::string value = Enveloped(text);
    status.m_CharName = "kept";
    GameMain::ProcessCmdLine({"user=plain", "cloud=ignored", "kwz=" + value}, "");
    EXPECT_EQ(status.m_UserNameStr, "eve");
    EXPECT_EQ(status.m_UserTockenStr, "hush1");
    EXPECT_EQ(status.m_CharName, "kept"); // no text
    EXPECT_EQ(status.m_KwzGameUpdateWndName, "KWZGameUpdate_t9");

    for (const std::string name : {"e", "ev", "eve", "eve a"}) { // plain, of any length
        for (const char* const envelope : {"", "VXK0"}) {
            status.m_UserNameStr.clear();
            GameMain::ProcessCmdLine({std::string("kwz=") + envelope + R"({"user": ")" + name + "\"}"}, "");
            EXPECT_EQ(status.m_UserNameStr, name) << envelope;
        }
    }
}

TEST_F(CommandLine, ACloudDeviceIsToldWhatToPlay)
{
    // Nonsense among the phone's settings doesn't keep the account from what comes behind them.
    const std::string settings = engine::Folders::Data() + "/phone.json";
    ASSERT_TRUE(common::ReplaceFile(
        settings,
        R"({"GlobalVar":{},"GameSetting":{},"ReportData":{"gametime":{"url":5,"data":"{\"represent\":7}"}}})"));
    const std::string text =
        R"({"cloud_mode":"console","zone_id":"12","cloud_session_id":"18446744073709551615","cloud_port":4711,)"
        R"("cloud_game_config_file":")" +
        settings + R"(","cloud_online_debug":true,"user":"bot","tock":"hush2","cloud_game_type":5})";
    GameMain::ProcessCmdLine({"cloud=" + Enveloped(text)}, "");
    EXPECT_TRUE(GameMain::CloudClient);
    EXPECT_TRUE(GameMain::CloudUnRenderImages);
    EXPECT_EQ(cloud.zone_id, 12u);
    EXPECT_EQ(cloud.cloud_session_id, 18446744073709551615u);
    EXPECT_EQ(cloud.cloud_port, 4711);
    EXPECT_EQ(cloud.cloud_game_type, 0u); // only texts count
    EXPECT_TRUE(cloud.cloud_online_debug);
    EXPECT_EQ(cloud.user_account, "bot");
    EXPECT_EQ(status.m_UserNameStr, "bot");
}

TEST_F(CommandLine, BrokenTextsAreToldWithoutTheirSecrets)
{
    for (const std::string text : {R"({"tock":"hush3",)", R"(["hush3"])", "hush3", R"({"zone_id":"hush3"})"}) {
        Log();
        GameMain::ProcessCmdLine({"cloud=" + Enveloped(text)}, "");
        const std::string log = Log();
        EXPECT_THAT(log, HasSubstr("Json 解析失败:")) << text;
        EXPECT_THAT(log, Not(HasSubstr("hush3")));
    }
    GameMain::ProcessCmdLine({"kwz=VXK1!!!!", "kwz="}, "");
    GameMain::ProcessCmdLine({"kwz="}, "");
}

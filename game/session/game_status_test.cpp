#include "game/session/game_status.h"

#include "common/base64.h"
#include "common/cipher_keys.h"
#include "common/rc4.h"

#include <gtest/gtest.h>

TEST(GameStatus, SceneScalesAreFew)
{
    GameStatus& status = GameStatus::Instance();
    const std::pair<float, float> cases[] = {{0.5f, 1},    {1.1f, 1},      {1.2f, 1.25f}, {1.345f, 1.25f},
                                             {1.5f, 1.5f}, {1.745f, 1.5f}, {1.75f, 2},    {3, 2}};
    for (const auto& [asked, expected] : cases) {
        status.SetSceneScale(asked);
        EXPECT_EQ(status.m_SenceScale, expected) << asked;
    }
}

TEST(GameStatus, SkillLocksComeAsGroups)
{
    using Groups = std::map<int, std::vector<int>>;
    GameStatus& status = GameStatus::Instance();
    const std::pair<const char*, Groups> cases[] = {
        {"1,10,11|2,20", {{1, {10, 11}}, {2, {20}}}},
        {"", {{1, {10, 11}}, {2, {20}}}}, // stays
        {"|3||3,4", {{3, {4}}}},
        {"5|six,6|7,x", {{5, {}}}},
        {"1, 10, 11 | 2,20", {{1, {10, 11}}, {2, {20}}}},
    };
    for (const auto& [text, expected] : cases) {
        status.SetSkillLockList(text);
        EXPECT_EQ(status.m_SkillLockList, expected) << text;
    }
}

TEST(GameStatus, TheServerSetsSwitchesByName)
{
    GameStatus& status = GameStatus::Instance();
    EXPECT_TRUE(status.SetSwitch("NpcDistance", 12));
    EXPECT_TRUE(status.SetSwitch("ClassicalNPCTalk", 0));
    EXPECT_TRUE(status.SetSwitch("EnableBillInNtf", 0)); // its presence is enough
    EXPECT_FALSE(status.SetSwitch("Unheard", 1));
    EXPECT_EQ(status.m_NPCTalkDistance, 12u);
    EXPECT_FALSE(status.m_ClassicalNPCTalk);
    EXPECT_TRUE(status.m_UseServerBillIn);
}

namespace {

// Undoes what the payment service undoes.
std::string OpenPayParam(std::string text)
{
    for (char& c : text)
        c = c == '*' ? '+' : c == '-' ? '/' : c == '.' ? '=' : c;
    std::string bytes = common::DecodeBase64(text).value();
    const std::string& key = common::CipherKeys::Get("pay.xor_key");
    for (size_t i = 0; i < bytes.size(); ++i)
        bytes[i] = char(bytes[i] ^ key[i % key.size()]);
    return common::Rc4(common::CipherKeys::Get("pay.rc4_key"), bytes);
}

} // namespace

TEST(GameStatus, OnlyKnownPaymentHostsLearnWhoTheUserIs)
{
    ASSERT_EQ(common::CipherKeys::Load("sample/content/settings/ciphers.cfg"), "");
    GameStatus& status = GameStatus::Instance();
    status.m_DefPayUrls = "https://pay.trova.com/a?x=1;http://shop.trova.com:8080/b";
    status.m_CurLoginUserID = 4711;
    for (const std::string known : {"https://pay.trova.com/money?id=1", "http://user@SHOP.trova.com/"}) {
        std::string url = known;
        status.AddParamToPayUrl(url);
        ASSERT_EQ(url.find(known + "&secret="), 0u) << url;
        const size_t begin = known.size() + 8;
        const std::string secret = url.substr(begin, url.find_first_of("&?", begin) - begin);
        EXPECT_NE(OpenPayParam(secret).find("|userId:4711|"), std::string::npos);
        EXPECT_NE(url.find("subpackageid="), std::string::npos);
    }
    for (const std::string stranger :
         {"https://pay.trova.com.evil.org/?id=1", "https://evil.org/https://pay.trova.com/",
          "https://pay.trova.com@evil.org/", "https://evil.org\\@pay.trova.com/", "https://trova.com/", "pay.trova.com",
          "https://", ""}) {
        std::string url = stranger;
        status.AddParamToPayUrl(url);
        EXPECT_EQ(url, stranger);
    }
}

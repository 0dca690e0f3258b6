#include "game/session/game_status.h"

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

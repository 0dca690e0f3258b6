/*
 * Checks that a role's named values and its battle configuration come back from their files as
 * they were saved, stay apart from those of other roles, and take only what fits from a faulty
 * text. PlayerSelfCustomData is told the role in Load, while CustomAutoBattleConfiguration goes by
 * GameStatus, so m_PlayerSelfID has to be set before toFile and fromFile. Files are really
 * written, and the tests use different role numbers to keep out of each other's way.
 */
#include "game/settings/auto_battle_config.h"
#include "game/settings/custom_data.h"

#include "common/file.h"
#include "game/session/game_status.h"
#include "game/util/files/path_utility.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

TEST(CustomData, EachRoleHasItsOwn)
{
    PlayerSelfCustomData data;
    data.Load(61);
    data.SetINTData("灯", -3);
    data.SetStringData("灯", "<红>");
    data.Save();
    // Both changes come after Save, so the file still has -3 and no "later"; the reload puts -3
    // back over the 4.
    data.SetINTData("later", 1);
    data.SetINTData("灯", 4);
    data.Load(61);
    int32_t number = 0;
    EXPECT_TRUE(data.GetINTData("灯", number) && number == -3);
    EXPECT_TRUE(data.GetINTData("later", number)) << "a reload of the same role keeps what the file lacks";

    data.Load(62);
    EXPECT_FALSE(data.GetINTData("灯", number));
    data.Load(61);
    std::string text;
    EXPECT_TRUE(data.GetStringData("灯", text) && text == "<红>");

    const std::string path = PathUtility::GetExtraPath("Config/63/CustomSetting.xml");
    // Without a Type the 5 counts as a number; b is dropped because x is no number, c because of
    // its type.
    ASSERT_TRUE(common::ReplaceFile(path,
                                    "<Root><_CustomData Key='a' Data='5'/><_CustomData Key='b' Type='int' Data='x'/>"
                                    "<_CustomData Key='c' Type='bits' Data='1'/></Root>"));
    data.Load(63);
    EXPECT_THAT(data.GetIntData(), ElementsAre(std::pair<const std::string, int32_t>("a", 5)));
    ASSERT_TRUE(common::ReplaceFile(path, "<Root><"));
    data.Load(63);
    EXPECT_EQ(common::ReadFile(path + ".damaged"), "<Root><");
}

TEST(AutoBattleConfig, TakesWhatFits)
{
    CustomAutoBattleConfiguration config;
    const std::string untouched = config.toJson();
    EXPECT_EQ(untouched,
              R"({"MOVE":{"TIMES":0,"SKILLS":[0,0,0]},"RESTORE":{"THRESHOLD":0,"INTERVAL":0,"SKILLS":[0,0,0]},)"
              R"("BUFF":{"SKILLS":[0,0,0]},"SUMMON":{"SKILLS":[0,0,0]},"DEBUFF":{"SKILLS":[0,0,0]},)"
              R"("AOE":{"NUM":2,"SKILLS":[0,0,0]},"NORMAL":{"SKILLS":[0,0,0]}})");
    // Values unlike the defaults show what the flag does: with true the rejected 2.5 leaves 5 in
    // place, with false the default 2 returns.
    config.aoe_skills = {1, 2, 3};
    config.aoe_monster_num = 5;
    // 150 is cut to 100 and 90 ends at 60000; 7.9 becomes 7, true 1 and "x" 0, and the fourth
    // skill finds no place.
    const char* text =
        R"({"RESTORE":{"THRESHOLD":150,"INTERVAL":90},"BUFF":{"SKILLS":[7.9,true,"x",4]},"AOE":{"NUM":2.5}})";
    EXPECT_TRUE(config.fromJson(text, true));
    EXPECT_EQ(config.restore_hp_warn, 100);
    EXPECT_EQ(config.restore_interval, 60000);
    EXPECT_THAT(config.buff_skills, ElementsAre(7, 1, 0));
    EXPECT_EQ(config.aoe_monster_num, 5);
    EXPECT_TRUE(config.fromJson(text, false));
    EXPECT_EQ(config.aoe_monster_num, 2);
    EXPECT_THAT(config.aoe_skills, ElementsAre(0, 0, 0));
    for (const char* bad : {"", "{", "no"})
        EXPECT_FALSE(config.fromJson(bad, false)) << bad;
    EXPECT_EQ(config.restore_hp_warn, 100);

    GameStatus::Instance().m_PlayerSelfID = 71;
    config.toFile();
    GameStatus::Instance().m_PlayerSelfID = 72;
    CustomAutoBattleConfiguration other;
    other.fromFile();
    EXPECT_EQ(other.toJson(), untouched) << "that was another role's";
    GameStatus::Instance().m_PlayerSelfID = 71;
    other.fromFile();
    EXPECT_EQ(other.toJson(), config.toJson());
}

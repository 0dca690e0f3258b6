#include "game/platform/cloud_settings.h"
#include "game/settings/battle_setting.h"
#include "game/settings/protect_setting.h"

#include "common/cipher_keys.h"
#include "common/file.h"
#include "game/player/testing/test_fight.h"
#include "game/session/cloud_config.h"
#include "game/session/game_status.h"
#include "game/settings/auto_battle_config.h"
#include "game/settings/game_setting_parse.h"

#include "engine/core/device.h"

#include <gtest/gtest.h>

namespace {

// One process plays both: the phone, and then the device, which begins with nothing.
TEST(CloudSettings, ADevicePlaysOnWithThePhonesChoices)
{
    ASSERT_EQ(common::CipherKeys::Load("sample/content/settings/ciphers.cfg"), "");
    TestTown town;
    GameStatus& status = GameStatus::Instance();
    status.m_PlayerSelfID = TestTown::kSelf;
    const GameSettingParse& settings = GameSettingParse::Instance();
    RoleManager& roles = TestTown::Roles();
    auto& player = static_cast<PlayerSelf&>(TestTown::Me());

    settings.GetGameBattleSettingData()->m_DelayTime = 1234;
    settings.GetGameBattleSettingData()->m_BattleSettingData[AUTO_FIRE] = true;
    settings.GetGameProtectSettingData()->m_HPData.assign(10, 35);
    status.m_PickUpAllItem = true;
    roles.SetUnableAttackMonster("泥壳蟹,扑灯蛾");
    player.Auto.AddAutoSkillLinkID(55);
    player.Costs.SetForbidSkill(3, true);
    status.m_ToggleAutoBattleLogic = true;
    CustomAutoBattleConfiguration::Own().aoe_monster_num = 7;
    std::string text = MakeCloudGameConfig();

    // One item of a list that is no number costs that list alone.
    const std::string good = R"("ForbidSkills":"3")";
    ASSERT_NE(text.find(good), std::string::npos) << text;
    text.replace(text.find(good), good.size(), R"("ForbidSkills":"3,x")");
    const std::string file = engine::Folders::Data() + "/handed_over.json";
    ASSERT_TRUE(common::ReplaceFile(file, text));

    CloudMode::CloudClient = true;
    CloudConfig::Instance().set_cloud_game_config_file(file);
    status.m_PickUpAllItem = false;
    roles.SetUnableAttackMonster("");
    settings.GetGameBattleSettingData()->m_DelayTime = 0;
    settings.GetGameBattleSettingData()->m_BattleSettingData[AUTO_FIRE] = false;
    settings.GetGameProtectSettingData()->m_HPData.assign(10, 60);
    Leave(Owner::Role);
    roles.ReCreatePlayerInstance(TestTown::kSelf + 1);
    roles.InitStaticVarsByLua();

    EXPECT_EQ(settings.GetGameBattleSettingData()->m_DelayTime, 1234);
    EXPECT_TRUE(settings.GetGameBattleSettingData()->m_BattleSettingData[AUTO_FIRE]);
    EXPECT_EQ(settings.GetGameProtectSettingData()->m_HPData, std::vector<int32_t>(10, 35));
    EXPECT_TRUE(status.m_PickUpAllItem);
    EXPECT_EQ(roles.GetUnableAttackMonster(), "扑灯蛾,泥壳蟹");
    const auto& device = static_cast<PlayerSelf&>(TestTown::Me());
    EXPECT_EQ(device.Auto.AutoSkillLinks(), std::vector<int>{55});
    EXPECT_EQ(device.Costs.GetForbidSkills(), "");
    CustomAutoBattleConfiguration::LoadOwn();
    EXPECT_EQ(CustomAutoBattleConfiguration::Own().aoe_monster_num, 7);
    status.m_ToggleAutoBattleLogic = CloudMode::CloudClient = false;
}

} // namespace

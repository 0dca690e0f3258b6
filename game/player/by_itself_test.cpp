// The role by itself: each switch and limit that its player has chosen does what it says, and things are picked up and
// used as their rows want it.
#include "game/data/item_tables.h"
#include "game/lua/lua_event_define.h"
#include "game/player/game_proc.h"
#include "game/player/hero_companion.h"
#include "game/player/skill_links.h"
#include "game/player/testing/test_fight.h"
#include "game/roles/role_data_manager.h"
#include "game/scene/auto_find_path.h"
#include "game/session/cloud_mode.h"
#include "game/settings/battle_setting.h"
#include "game/settings/game_setting_parse.h"
#include "game/settings/item_setting.h"
#include "game/settings/protect_setting.h"
#include "game/skills/skill_player.h"
#include "game/stores/chat_data.h"
#include "game/stores/game_item_data.h"
#include "game/stores/gui_data_manager.h"

#include <gmock/gmock.h>

using namespace protocol;

namespace {

// Counts what he drinks.
class ThirstyHero : public PlayerHeroCL {
public:
    using PlayerHeroCL::SendPkg;
    void SendPkg(const Layout& layout, const void*) override { drunk += &layout == &ItemApply::kLayout; }
    int drunk = 0;
};

class ByItself : public testing::Test, protected TestFight {
protected:
    ByItself() { GameStatus::Instance().m_PlayerSelfID = TestTown::kSelf; }
    ~ByItself() override
    {
        Leave(Owner::Role);
        ItemDBMgr::Instance().Clear();
        GameStatus::Instance().m_PlayerSelfID = 0;
    }

    // One of them lies in the bag, under a number that ends like the item's.
    static void Carry(uint16_t item)
    {
        ItemDB row;
        row.Id = item;
        row.Type = item_type_consumable;
        ItemDBMgr::Instance().Add(item, row);
        ITEM_INFO_64 thing;
        thing.guid = 1000u + item;
        thing.id = item;
        thing.role = TestTown::kSelf;
        GameItemData::Instance().AddItem(thing);
        ItemGUIDataCL& slot = GUIDataManager::Instance().m_PackageData.Data[item];
        slot.ItemID = item;
        slot.ItemGUID = thing.guid;
    }
    bool Does(const std::string& deed, int milliseconds)
    {
        me.Sent();
        me.Pass(milliseconds);
        return me.Sent().find(deed) != std::string::npos;
    }

    TestPlayer& me = Me();
};

TEST_F(ByItself, EachSwitchOfTheFightDoesWhatItSays)
{
    struct Case {
        const char* name;
        int job;
        AutoSetting option;
        uint16_t link; // of the skill that it is about
        const char *off, *on;
        bool fights = false;
    };
    const Case cases[] = {
        {"the mage's shield", job_mage, KEEP_SHIELD, MAGICSHIELD_SKILLLINK, "", "75>0"},
        {"the warlock's first charm", job_tao, KEEP_CURSE, TAOSKILL1_SKILLLINK, "", "46>0"},
        {"his second", job_tao, KEEP_PROTECTION, TAOSKILL2_SKILLLINK, "", "47>0"},
        {"his third", job_tao, AUTO_PURIFY, TAOSKILL3_SKILLLINK, "", "3130>0"},
        {"he hides while he rests", job_tao, AUTO_HIDE, IVISIABLE_SKILLLINK, "", "52>0"},
        {"the warrior's fire", job_warrior, AUTO_FIRE, FIRE_SKILLLINK, "", "59>0"},
        {"the skill to practise", job_mage, AUTO_PRACTICE, 100, "", "100>0"},
        {"a sweep for one alone, or not", job_warrior, SMART_BANYUE, BANYUE_SKILLLINK, "58@", "25@", true},
        {"a dash before the first blow", job_warrior, AUTO_RUSH, RUSH_SKILLLINK, "25@", "48@", true},
    };
    for (const Case& one : cases)
        for (const bool isOn : {false, true}) {
            SCOPED_TRACE(one.name);
            SCOPED_TRACE(isOn ? "on" : "off");
            me.Appear(one.job, {20, 20});
            me.m_PlayerSkillList.clear();
            me.Learn(one.link, one.link, [&](SkillDB& row) {
                if (!one.fights)
                    row.Type = skill_type_restore, row.NeedTargetClient = true;
            });
            me.Auto.m_SkillSwitch = {};
            me.Auto.m_SkillSwitch[BANYUE_INDEX] = one.link == BANYUE_SKILLLINK;
            me.Settings.m_UseRushBeforeAttack = true;
            GameStatus::Instance().m_MobilePracticeSkillID = one.option == AUTO_PRACTICE ? one.link : 0;
            GameSettingParse::Instance().GetGameBattleSettingData()->m_BattleSettingData[one.option] = isOn;
            me.Sent();
            if (one.fights) {
                me.Attack(&Crab(1, 21, 20));
                me.Targets.UseCommonAttack();
            }
            GameStatus::Instance().m_IsEnterGame = true;
            for (int i = 0; i < 40; ++i) {
                me.Pass(100);
                GameProc::Instance().Render();
            }
            GameStatus::Instance().m_IsEnterGame = false;
            const std::string sent = me.Sent(), expected = isOn ? one.on : one.off;
            EXPECT_EQ(sent.substr(0, expected.empty() ? sent.npos : expected.size()), expected);
            GameSettingParse::Instance().GetGameBattleSettingData()->m_BattleSettingData[one.option] = false;
            if (one.fights) {
                me.Commands.StopCommand();
                me.CancelAttack();
            }
            me.Pass(3000);
        }
}

TEST_F(ByItself, ALostStrikeIsSwitchedOff)
{
    HandleSkillMessages();
    me.Learn(60, CHISHA_SKILLLINK);
    me.FindSkill(60)->Active = 1;
    me.Auto.UpdataSwitchSkillStatus();
    EXPECT_TRUE(me.Auto.m_SkillSwitch[CHISHA_INDEX]);
    SkillDestroyAck lost;
    lost.id = 60;
    TestTown::Tell(lost);
    EXPECT_FALSE(me.Auto.m_SkillSwitch[CHISHA_INDEX]);
}

TEST_F(ByItself, WhatOthersStruckFirstIsTheirs)
{
    me.Appear(job_warrior, {20, 20});
    RoleManager& roles = TestTown::Roles();
    roles.m_IntelligentAutoFight = true;
    TestTown::Come(TestTown::Guest(100, 30, 30));
    Monster &free = Crab(1, 21, 20), &taken = Crab(2, 22, 20);
    const auto strike = [](Monster& crab, uint64_t who) { crab.BeAttack(who, -1, 0, 0, 25); };
    me.Auto.SetAutoAttac(true);
    for (Monster* const crab : {&free, &taken}) {
        roles.SetCurSelect(crab);
        me.Attack(crab);
        if (crab == &free)
            strike(*crab, TestTown::kSelf);
        strike(*crab, 100);
        EXPECT_EQ(roles.GetCurSelect(), crab == &free ? crab : nullptr);
        EXPECT_EQ(me.HasAttackObject(), crab == &free);
    }
    roles.m_IntelligentAutoFight = false;
}

TEST_F(ByItself, WhoeverWasFoughtElsewhereIsLeftThere)
{
    for (const bool isInSight : {true, false}) {
        me.Appear(job_warrior, {20, 20});
        Monster &chosen = Crab(1, isInSight ? 30 : 45, 20), &near = Crab(2, 23, 20);
        TestTown::Roles().SetCurSelect(&chosen);
        me.Auto.SetAutoAttac(true);
        me.Pass(1000);
        EXPECT_EQ(TestTown::Roles().GetCurSelect(), isInSight ? &chosen : &near);
        me.Auto.SetAutoAttac(false);
    }
}

TEST_F(ByItself, ScriptsMayGiveItemsAClockOfTheirOwn)
{
    constexpr uint16_t kPotion = 5, kDrinking = 77;
    me.Appear(job_warrior, {20, 20});
    Carry(kPotion);
    ItemDBMgr::Instance().Get(kPotion)->SkillId = kDrinking;
    SkillDB drinking;
    drinking.Id = drinking.Chain = kDrinking;
    drinking.ClientCD = 1000;
    SkillDBMgr::Instance().Add(kDrinking, drinking);
    me.SkillOnCD(kDrinking);
    bool& hasOwnClock = RoleDataManager::Instance().USENODELAYITEM;
    for (const bool own : {false, true}) {
        hasOwnClock = own;
        me.Sent();
        me.UseItem(1000 + kPotion);
        EXPECT_EQ(me.Sent(), own ? "item1005 " : "");
    }
    me.UseItem(1000 + kPotion);
    EXPECT_EQ(me.Sent(), "") << "it was drunk just now";
    hasOwnClock = false;
}

TEST_F(ByItself, ARushWithoutAFingerGoesStraightAhead)
{
    me.Appear(job_warrior, {20, 20});
    me.Learn(RUSH_SKILLLINK, RUSH_SKILLLINK);
    GameSettingParse::Instance().GetGameBattleSettingData()->m_RushUseMouseDir = true;
    EXPECT_TRUE(me.Spells.UseSkill(RUSH_SKILLLINK));
    EXPECT_EQ(me.Sent(), fmt::format("48@{},{} ", me.FrontTile().x, me.FrontTile().z));
    GameSettingParse::Instance().GetGameBattleSettingData()->m_RushUseMouseDir = false;
}

// Else a shot flies on through whom it was for.
TEST_F(ByItself, AShotKnowsItsTargetAndItsPoison)
{
    constexpr uint16_t kPoison = 9, kShot = 100, kRedShot = 7;
    static SkillEffectCfg looks[2]; // as rows of tables, they stay
    looks[0].m_Id = kShot * 100;
    looks[1].m_Id = kRedShot * 100;
    for (SkillEffectCfg& look : looks)
        SkillEffectCfgMgr::Instance().AddTemplate(look);
    me.Appear(job_tao, {20, 20});
    Carry(kPoison);
    ItemDB& poison = *ItemDBMgr::Instance().Get(kPoison);
    poison.Type = item_type_equip;
    poison.SubType = equip_juju;
    poison.JuJuType = juju_poison;
    poison.JuJuSubType = 1;
    GUIDataManager::Instance().m_RoleEquiment.Data[0] = GUIDataManager::Instance().m_PackageData.Data[kPoison];
    int32_t& redShot = RoleDataManager::Instance().REDDRUG_SKILLID;
    const int32_t before = std::exchange(redShot, kRedShot);
    Monster& crab = Crab(1, 24, 20);
    for (const uint8_t takes : {juju_null, juju_poison}) {
        me.Learn(kShot, kShot, [=](SkillDB& row) { row.MaxCastDistance = 7, row.JuJuType = takes; });
        TestTown::Roles().SetCurSelect(&crab);
        EXPECT_TRUE(me.Spells.UseSkill(kShot));
        const SkillPlayer* const shot = me.NewestSkill();
        ASSERT_TRUE(shot);
        EXPECT_EQ(shot->RefTarget, crab.DBID);
        EXPECT_EQ(shot->Cfg.m_Id, (takes ? kRedShot : kShot) * 100);
        me.Pass(3000);
    }
    redShot = before;
}

TEST_F(ByItself, PotionsThatNeverRestWaitForNoSpell)
{
    constexpr uint16_t kPotion = 5, kDrinking = 77;
    me.Appear(job_mage, {20, 20});
    Carry(kPotion);
    ItemDBMgr::Instance().Get(kPotion)->SkillId = kDrinking;
    me.Learn(100, 100, [](SkillDB& row) { row.Type = skill_type_restore, row.NeedTargetClient = true; });
    for (const uint32_t rest : {0, 1000}) {
        SkillDB drinking;
        drinking.Id = drinking.Chain = kDrinking;
        drinking.ClientCD = rest;
        SkillDBMgr::Instance().Add(kDrinking, drinking);
        me.Spells.UseSkill(100);
        EXPECT_EQ(me.Sent(), "100>0 ");
        me.UseItem(1000 + kPotion);
        EXPECT_EQ(me.Sent(), rest ? "" : "item1005 ");
        me.Pass(3000);
    }
}

TEST_F(ByItself, PotionsAreDrunkAtTheirLimits)
{
    struct Case {
        const char* name;
        int row;
        bool byRate;
        int limit;
        int64_t health, mana; // of 200
        bool drinks;
        bool isHit = false;
    };
    const Case cases[] = {
        {"health below the amount", 0, false, 60, 59, 200, true},
        {"health at the amount", 3, false, 60, 60, 200, false},
        {"health below the percentage", 1, true, 30, 59, 200, true},
        {"health at the percentage", 1, true, 30, 60, 200, false},
        {"mana below the amount", 4, false, 50, 200, 49, true},
        {"mana at the percentage", 7, true, 25, 200, 50, false},
        {"mana below the percentage", 7, true, 25, 200, 49, true},
        {"only when he is hit", 8, false, 60, 10, 200, false},
        {"he is hit", 8, false, 60, 59, 200, true, true},
        {"he is hit but well", 9, true, 30, 60, 200, false, true},
    };
    constexpr uint16_t kPotion = 5;
    me.Appear(job_warrior, {20, 20});
    Carry(kPotion);
    me.m_RoleProperty.Property[role_max_hp] = me.m_RoleProperty.Property[role_max_mp] = 200;
    for (const Case& one : cases)
        for (const bool isOn : {true, false}) {
            SCOPED_TRACE(one.name);
            SCOPED_TRACE(isOn ? "on" : "off");
            me.m_RoleProperty.Property[role_hp] = one.health;
            me.m_RoleProperty.Property[role_mp] = one.mana;
            GameProtectSettingData& settings = *GameSettingParse::Instance().GetGameProtectSettingData();
            const size_t row = size_t(one.row);
            std::ranges::fill(settings.m_CheckData, false);
            settings.m_CheckData[row] = isOn;
            settings.m_UseHPRate = one.byRate;
            settings.m_HPData[row] = settings.m_HPRateData[row] = one.limit;
            settings.m_DelayTime[row] = 1000;
            settings.Offered(one.row) = {kPotion};
            settings.m_SelectDataIndex[row] = 0;
            me.Potions.LoadProtectSettingData();
            EXPECT_FALSE(Does("item", 900)) << "too early";
            me.Pass(200);
            if (one.isHit)
                me.Potions.SelfOnAttack(0);
            EXPECT_EQ(me.Sent().find("item1005") != std::string::npos, isOn && one.drinks);
        }
}

TEST_F(ByItself, TheHeroDrinksOrGoesHome)
{
    struct Case {
        const char* name;
        int row;
        int limit;            // in percent
        int64_t health, mana; // of 200
        bool drinks, goesHome;
    };
    const Case cases[] = {
        {"health below the limit", 0, 30, 59, 200, true, false}, {"health at the limit", 0, 30, 60, 200, false, false},
        {"mana below the limit", 4, 30, 200, 59, true, false},   {"too hurt to stay", 8, 20, 39, 200, false, true},
        {"not too hurt", 8, 20, 40, 200, false, false},          {"hurt and without mana", 9, 20, 199, 39, false, true},
        {"only without mana", 9, 20, 200, 39, false, false},
    };
    constexpr uint64_t kHero = 900;
    constexpr uint16_t kPotion = 5;
    const DoorFilled<NodeRef<Player>()> heroes{RoleManager::MakePlayerHero,
                                               []() -> NodeRef<Player> { return Node::Make<ThirstyHero>(); }};
    LuaState::DoString("LuaGlobal.left = 0 function HeroQuite() LuaGlobal.left = LuaGlobal.left + 1 end", "test");
    me.Appear(job_warrior, {60, 60});
    TestTown::Roles().CreateHero(kHero);
    TestTown::Tell(TestTown::Guest(kHero, 62, uint16_t(TestTown::kSize - 1 - 60), "小棠"));
    auto& hero = static_cast<ThirstyHero&>(*PlayerHeroCL::Get());
    Carry(kPotion);
    ITEM_INFO_64 thing;
    thing.guid = 2000;
    thing.id = kPotion;
    thing.role = kHero;
    GameItemData::Instance().AddItem(thing);
    ItemGUIDataCL& slot = GUIDataManager::Instance().m_HeroPackageData.Data[0];
    slot.ItemID = kPotion;
    slot.ItemGUID = thing.guid;
    auto& numbers = hero.m_RoleProperty.Property;
    me.Pass(61'000); // he stays a minute at least
    for (const Case& one : cases)
        for (const bool isOn : {true, false}) {
            SCOPED_TRACE(one.name);
            SCOPED_TRACE(isOn ? "on" : "off");
            numbers[role_max_hp] = numbers[role_max_mp] = 200;
            numbers[role_hp] = one.health;
            numbers[role_mp] = one.mana;
            GameProtectSettingData& settings = *GameSettingParse::Instance().GetHeroProtectSettingData();
            const size_t row = size_t(one.row);
            std::ranges::fill(settings.m_CheckData, false);
            settings.m_CheckData[row] = isOn;
            settings.m_UseHPRate = true;
            settings.m_HPRateData[row] = one.limit;
            settings.m_DelayTime[row] = 1000;
            settings.Offered(one.row) = {kPotion};
            settings.m_SelectDataIndex[row] = 0;
            hero.LoadProtectSettingData();
            hero.drunk = 0;
            const int left = LuaManager::Instance().GetLuaGlobal("left", 0);
            me.Pass(11'000); // so long from one call home to the next
            EXPECT_EQ(hero.drunk > 0, isOn && one.drinks);
            EXPECT_EQ(LuaManager::Instance().GetLuaGlobal("left", 0) > left, isOn && one.goesHome);
        }
    GUIDataManager::Instance().m_HeroPackageData.ClearData();
}

TEST_F(ByItself, ScriptsHearWhatTheBagHolds)
{
    me.m_RoleProperty.Property[role_bag_size_0] = 40;
    TestTown::Events();
    ITEM_INFO_64 juice;
    juice.guid = 5;
    juice.id = 201;
    juice.role = TestTown::kSelf;
    juice.site = 22;
    ItemDB row;
    row.Id = juice.id;
    ItemDBMgr::Instance().Add(juice.id, row);
    GameItemData::Instance().AddItem(juice);
    GameItemData::Instance().UpdataItemToUI();
    EXPECT_NE(TestTown::Events().find("102 1 40; "), std::string::npos);
}

TEST_F(ByItself, OnlyWantedThingsArePickedUp)
{
    struct Case {
        const char* name;
        std::function<void(GameItemSettingData&)> choose;
        bool takes;
    };
    const Case cases[] = {
        {"all", [](GameItemSettingData&) {}, true},
        {"no coins", [](GameItemSettingData& wishes) { wishes.m_Gold = false; }, false},
        {"no material", [](GameItemSettingData& wishes) { wishes.m_Material = false; }, true},
        {"nothing by himself", [](GameItemSettingData& wishes) { wishes.m_Auto = false; }, false},
        {"the scripts forbid it", [](GameItemSettingData&) { TestTown::Roles().m_AllowAutoPickUpItem = false; }, false},
        {"nothing beside monsters",
         [this](GameItemSettingData&) {
             GameStatus::Instance().m_NoPickUpWhenMonstersAround = true;
             GameStatus::Instance().m_CustomMonsterDistance = 9;
             Crab(1, 26, 20).IsDead = false;
         },
         false},
    };
    constexpr uint16_t kCoins = 65531; // they need no room in the bag
    ItemDB coins;
    coins.Id = kCoins;
    coins.Type = item_type_gold;
    ItemDBMgr::Instance().Add(kCoins, coins);
    GameItemSettingData& wishes = *GameSettingParse::Instance().GetGameItemSettingData();
    const GameItemSettingData before = wishes;
    for (const Case& one : cases) {
        SCOPED_TRACE(one.name);
        wishes = before;
        TestTown::Roles().m_AllowAutoPickUpItem = GameStatus::Instance().m_PickUpAllItem = true;
        me.Appear(job_warrior, {20, 20});
        ItemAppearNtf5 thing;
        thing.item_guid = TestTown::Id(E_OBJ_ITEM, 1);
        thing.template_id = kCoins;
        thing.dst_x = 23;
        thing.dst_y = TestTown::kSize - 1 - 20;
        TestTown::Tell(thing);
        one.choose(wishes);
        me.Auto.SetAutoAttac(true);
        EXPECT_EQ(Does("takes", 4000), one.takes);
        me.Auto.SetAutoAttac(false);
        TestTown::Vanish(thing.item_guid);
        me.Pass(1000);
    }
    wishes = before;
    GameStatus::Instance().m_NoPickUpWhenMonstersAround = false;
}

// Where he stands for the coins.
TEST_F(ByItself, WhatIsTooHeavyIsNotAskedFor)
{
    ItemDB shell;
    shell.Id = 101;
    Carry(shell.Id); // it joins them
    shell.Type = item_type_material;
    shell.Stack = 99;
    shell.SelfWeight = 5;
    ItemDBMgr::Instance().Add(shell.Id, shell);
    TestTown::Roles().m_AllowAutoPickUpItem = GameStatus::Instance().m_PickUpAllItem = true;
    me.Appear(job_warrior, {20, 20});
    ItemAppearNtf5 thing;
    thing.item_guid = TestTown::Id(E_OBJ_ITEM, 1);
    thing.template_id = shell.Id;
    thing.dst_x = 20;
    thing.dst_y = TestTown::kSize - 1 - 20;
    TestTown::Tell(thing);
    for (const int carried : {94, 95}) { // of 100
        me.m_RoleProperty.Property[role_weight] = carried;
        EXPECT_EQ(Does("takes", 1500), carried == 94) << carried;
    }
    TestTown::Vanish(thing.item_guid);
}

// The server takes whatever lies on top, and each answer needs its time.
TEST_F(ByItself, EachThingIsAskedForOnce)
{
    constexpr uint16_t kCoins = 65531;
    ItemDB coins;
    coins.Id = kCoins;
    coins.Type = item_type_gold;
    ItemDBMgr::Instance().Add(kCoins, coins);
    TestTown::Roles().m_AllowAutoPickUpItem = GameStatus::Instance().m_PickUpAllItem = true;
    me.Appear(job_mage, {20, 20});
    ItemAppearNtf5 thing;
    thing.template_id = kCoins;
    thing.dst_x = 20;
    thing.dst_y = TestTown::kSize - 1 - 20;
    for (const uint64_t number : {1, 2}) {
        thing.item_guid = TestTown::Id(E_OBJ_ITEM, number);
        TestTown::Tell(thing);
    }
    me.Pass(2500);
    EXPECT_EQ(me.Sent(), "takes takes ");
    EXPECT_TRUE(Does("takes", 2000)) << "no answer came";
    TestTown::Events();
    me.Loot.SetAutoPickUpItem(true);
    me.Pass(300);
    EXPECT_EQ(TestTown::Events().find(std::to_string(LUA_EVENT_AUTOMOVEEND) + "; "), std::string::npos);
}

// He picked up what lies around, and was sent elsewhere before he had come there.
TEST_F(ByItself, WhoIsSentElsewhereDoesNotTurnBackForThings)
{
    constexpr uint16_t kCoins = 65531;
    ItemDB coins;
    coins.Id = kCoins;
    coins.Type = item_type_gold;
    ItemDBMgr::Instance().Add(kCoins, coins);
    TestTown::Roles().m_AllowAutoPickUpItem = GameStatus::Instance().m_PickUpAllItem = true;
    me.Appear(job_mage, {20, 20});
    ItemAppearNtf5 thing;
    thing.item_guid = TestTown::Id(E_OBJ_ITEM, 1);
    thing.template_id = kCoins;
    thing.dst_x = 14;
    thing.dst_y = TestTown::kSize - 1 - 20;
    TestTown::Tell(thing);
    me.Loot.SetAutoPickUpItem(true);
    me.Pass(300);
    EXPECT_THAT(me.Sent(), testing::HasSubstr("18,20")) << "there it lies";
    me.StopMove(false);
    me.ClearAutoMoveData();
    me.SetAutoMove(0, 23, 20);
    me.Pass(6000);
    EXPECT_EQ(me.GetCurGridPos(), (::Tile{23, 20}));
    TestTown::Vanish(thing.item_guid);
}

// Who hunts for hours reads why he earns nothing more, and the next role does too.
TEST_F(ByItself, AFullBagIsToldOnce)
{
    constexpr uint16_t kSword = 102;
    ItemDB sword;
    sword.Id = kSword;
    sword.Type = item_type_material;
    ItemDBMgr::Instance().Add(kSword, sword);
    ItemAppearNtf5 thing;
    thing.item_guid = TestTown::Id(E_OBJ_ITEM, 1);
    thing.template_id = kSword;
    thing.dst_x = 23;
    thing.dst_y = TestTown::kSize - 1 - 20;
    const auto told = [&](int weight) {
        TestTown::Roles().m_AllowAutoPickUpItem = GameStatus::Instance().m_PickUpAllItem = true;
        me.Appear(job_warrior, {20, 20});
        me.m_RoleProperty.Property[role_weight] = weight;
        me.m_RoleProperty.Property[role_max_weight] = 100;
        TestTown::Tell(thing);
        CloudMode::CloudUnRenderImages = false; // else nobody reads it
        for (int i = 0; i < 2; ++i)
            TestTown::Roles().GetNearestSenceItem(9);
        CloudMode::CloudUnRenderImages = true;
        std::string text;
        for (const auto& line : ChatDataMgr::Instance().GetChatRecords())
            text += line->text;
        TestTown::Vanish(thing.item_guid);
        Leave(Owner::Role);
        return text;
    };
    EXPECT_EQ(told(0), "背包已满，地上的东西捡不起来了。");
    EXPECT_EQ(told(100), "负重已满，地上的东西捡不起来了。");
}

// A warlock poisons who bears neither poison; with turns, until he bears both.
TEST_F(ByItself, PoisonsTakeTurns)
{
    constexpr uint16_t kFirst = 118;
    BuffDB row;
    row.Id = kFirst;
    row.Group = 18;
    BuffDBMgr::Instance().Add(kFirst, row);
    for (const bool takesTurns : {false, true}) {
        SCOPED_TRACE(takesTurns);
        me.Appear(job_tao, {20, 20});
        me.m_PlayerSkillList.clear();
        for (const uint16_t link : {HUOFU_SKILLLINK, DRUG_SKILLLINK})
            me.Learn(link, link, [](SkillDB& skill) { skill.NeedTargetClient = true, skill.MaxCastDistance = 7; });
        GameSettingParse::Instance().GetGameBattleSettingData()->m_BattleSettingData[AUTO_REDGREEN] = takesTurns;
        Crab(1, 25, 20).m_RoleBuffInfo.push_back({.BuffID = kFirst});
        me.Auto.SetAutoAttac(true);
        EXPECT_EQ(Does("11>1", 3000), takesTurns);
        me.Auto.SetAutoAttac(false);
        me.Pass(1000);
    }
    BuffDBMgr::Instance().Clear();
}

TEST_F(ByItself, EachWayEndsWithAnArrival)
{
    const std::string arrival = std::to_string(LUA_EVENT_AUTOMOVEEND) + "; ";
    const auto goesTo = [&](int x, int beside = 0) {
        TestTown::Events();
        me.SetAutoMove(0, x, 20);
        me.Pass(5000);
        EXPECT_EQ(me.GetCurGridPos().Distance(Here(x, 20)), beside);
        return TestTown::Events().find(arrival) != std::string::npos;
    };
    me.Appear(job_warrior, {20, 20});
    me.SetAutoMove(7, 21, 20);
    me.Pass(300);
    EXPECT_FALSE(me.HasAutoMove()) << "he stands beside somebody";
    EXPECT_TRUE(goesTo(23));
    EXPECT_TRUE(goesTo(23)) << "he stands there";
    me.delay = 900;
    me.SetAutoMove(0, 30, 20);
    me.Pass(40);
    me.ForgetAutoMove();
    EXPECT_TRUE(goesTo(23)) << "he has left, but the server doesn't know yet";
    Crab(1, 30, 20);
    EXPECT_TRUE(goesTo(30, 1)) << "somebody stands there";
    TestTown::Events();
    me.SetAutoMove(0, 20, 20);
    me.Pass(300);
    Crab(2, 20, 20);
    me.Pass(5000);
    EXPECT_THAT(TestTown::Events(), testing::HasSubstr(arrival)) << "somebody came there before him";
    me.SetAutoMove(7, 40, 20); // to somebody
    me.Pass(300);
    me.StopMove(false);
    me.Pass(8000);
    EXPECT_LE(me.GetCurGridPos().Distance(Here(40, 20)), 1) << "a blow or a thing held him up";
    TestTown::Events();
    me.ForgetAutoMove();
    me.SetAutoMove(0, 35, 20);
    me.Pass(300);
    const ServerTile goal = TestTown::Town().ToServer({35, 20});
    me.OnMoveAck(goal.x, goal.y, 0, false);
    me.Pass(300);
    EXPECT_THAT(TestTown::Events(), testing::HasSubstr(arrival)) << "the server has put him there";
}

// On each map he goes to the first tile of the next gate that is open, and waits while none is.
TEST_F(ByItself, AWayOverSeveralMapsGoesThroughOpenGates)
{
    const uint32_t row = TestTown::kSize - 1 - 20;
    for (const auto& [from, to] : {std::pair{"town", "field"}, {"field", "ferry"}}) {
        JumpDB gate;
        gate.from_map = from, gate.to_map = to, gate.from_left = 30, gate.from_top = row, gate.from_width = 1;
        JumpConfig::Instance().Add(gate);
    }
    AutoFindPathObject& route = AutoFindPathObject::Instance();
    route.Initialize();
    me.Appear(job_warrior, {20, 20});
    ASSERT_TRUE(route.Find("town", "ferry", TestTown::Town()));
    route.SetTargetPlace("ferry", 0, {5, 5});
    me.SetAutoMove(0, 30, 20);
    me.delay = 900; // he is at the gate before the server knows
    me.Pass(6000);
    EXPECT_EQ(me.GetCurGridPos(), Here(30, 20));

    me.OnReConnect(); // his last step was lost with the line
    me.OnJumpMap();
    me.Appear(job_warrior, {28, 20});
    me.Pass(6000);
    EXPECT_EQ(me.GetCurGridPos(), Here(30, 20)) << "he stops before the gate";

    ASSERT_TRUE(TestTown::Go("field"));
    me.OnJumpMap();
    me.Appear(job_warrior, {20, 20});
    Crab(1, 30, 20);
    Crab(2, 31, 20);
    me.Pass(6000);
    EXPECT_EQ(me.GetCurGridPos(), Here(20, 20)) << "both tiles are taken";
    TestTown::Vanish(TestTown::Id(E_OBJ_MONSTER, 2));
    me.Pass(8000);
    EXPECT_EQ(me.GetCurGridPos(), Here(31, 20));
}

// Whoever began to hunt on his way to another map goes on hunting when his line comes back.
TEST_F(ByItself, ACutLineTakesNobodyFromHisHunt)
{
    JumpDB gate;
    gate.from_map = "town", gate.to_map = "field", gate.from_left = 40, gate.from_top = TestTown::kSize - 1 - 20,
    gate.from_width = 1;
    JumpConfig::Instance().Add(gate);
    AutoFindPathObject& route = AutoFindPathObject::Instance();
    route.Initialize();
    me.Appear(job_mage, {20, 20});
    me.Learn(3, 3, [](SkillDB& row) { row.MaxCastDistance = 6; });
    ASSERT_TRUE(route.Find("town", "field", TestTown::Town()));
    route.SetTargetPlace("field", 0, {5, 5});
    me.SetAutoMove(0, 40, 20);
    me.Pass(500);
    Crab(1, 24, 20);
    me.Auto.SetAutoAttac(true);
    me.Pass(4000);
    TestTown::Vanish(TestTown::Id(E_OBJ_MONSTER, 1));
    me.ForgetAutoMove(); // he stands for a moment
    me.OnReConnect();
    me.OnJumpMap();
    EXPECT_FALSE(me.HasAutoMove()) << me.AutoMovePos().x << "," << me.AutoMovePos().z;
    me.Auto.SetAutoAttac(false);
}

} // namespace

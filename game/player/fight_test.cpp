#include "game/player/testing/test_fight.h"
#include "game/settings/protect_setting.h"

#include "game/handlers/login_handlers.h"
#include "game/lua/lua_event_define.h"
#include "game/player/assistant_ai.h"
#include "game/player/hero_companion.h"
#include "game/player/skill_links.h"
#include "game/protocol/login_messages.h"
#include "game/scene/known_ways.h"
#include "game/settings/game_setting_parse.h"
#include "game/skills/skill_player.h"
#include "game/stores/gui_data_manager.h"
#include "game/util/controller_mgr.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace protocol;

namespace {

class Fights : public testing::Test, protected TestFight {
protected:
    TestPlayer& me = Me();
};

// ---- Blows

TEST_F(Fights, TwoTapsChaseAndStrikeUntilItIsOver)
{
    me.Appear(job_warrior, {20, 20});
    Monster& crab = Crab(1, 26, 20);
    me.Pointer.Tap(&crab, crab.Tile);
    me.Pass(200);
    EXPECT_EQ(me.Sent(), "") << "the first tap only chooses";
    me.Pointer.Tap(&crab, crab.Tile);
    me.Pass(4000);
    EXPECT_EQ(me.Tile.Distance(crab.Tile), 1);
    const std::string sent = me.Sent();
    EXPECT_NE(sent.find("25@26,20 25@26,20"), std::string::npos) << sent;
    TestTown::Die(crab.DBID);
    me.Pass(500);
    me.Sent();
    me.Pass(3000);
    EXPECT_EQ(me.Sent(), "");
    EXPECT_TRUE(me.Commands.IsIdle());
}

TEST_F(Fights, PreyThatComesToHimOnHisWayIsStruck)
{
    for (const int from : {26, 27, 28, 29}) {
        SCOPED_TRACE(from);
        me.Appear(job_warrior, {20, 20});
        Monster& crab = Crab(1, from, 20);
        me.Attack(&crab);
        me.Targets.UseCommonAttack();
        MoveNtf step;
        step.guid = crab.DBID;
        step.dst_y = u16(TestTown::kSize - 1 - 20);
        while (crab.GetServerPos().Distance(me.Tile) > 1) {
            step.dst_x = u16(crab.GetServerPos().x - 1);
            TestTown::Tell(step);
            me.Pass(200);
        }
        me.Sent();
        me.Pass(3000);
        EXPECT_THAT(me.Sent(), testing::HasSubstr("25@"));
        TestTown::Die(crab.DBID);
        me.Pass(1000);
    }
}

TEST_F(Fights, TheNextTargetInTheListEndsTheChase)
{
    me.Appear(job_warrior, {20, 20});
    Monster& crab = Crab(1, 30, 20);
    Monster& other = Crab(2, 20, 30);
    TestTown::Roles().SetCurSelect(&crab);
    me.Attack(&crab);
    me.Targets.UseCommonAttack();
    ASSERT_TRUE(me.Commands.IsAttacking());
    TestTown::Roles().ChangeSelect(2);
    EXPECT_EQ(TestTown::Roles().GetCurSelect(), &other);
    EXPECT_TRUE(me.Commands.IsIdle());
}

TEST_F(Fights, AfterAWalkTheNextTargetIsTheOneBesideHim)
{
    me.Appear(job_warrior, {20, 20});
    Crab(1, 21, 22);
    Crab(2, 23, 22);
    Monster& beside = Crab(3, 33, 21);
    EXPECT_TRUE(TestTown::Roles().OnSelectTargetMonster());
    me.Commands.PushMoveCommand({32, 20});
    me.Pass(5000);
    EXPECT_TRUE(TestTown::Roles().OnSelectTargetMonster());
    EXPECT_EQ(TestTown::Roles().GetCurSelect(), &beside);
}

// Each warrior strikes the best way that his switches and charges allow.
TEST_F(Fights, EachSwingIsTheStrikeThatTheRulesChoose)
{
    struct Case {
        const char* name;
        std::function<void(TestPlayer&)> prepare;
        const char* strike;
    };
    const auto turnOn = [](int index) {
        return [index](TestPlayer& self) { self.Auto.m_SkillSwitch[size_t(index)] = 1; };
    };
    const Case cases[] = {
        {"the common blow", [](TestPlayer&) {}, "25@"},
        {"a sweep needs a victim", turnOn(BANYUE_INDEX), "58@"},
        {"the thrust needs someone behind", turnOn(CHISHA_INDEX), "57@"},
        {"armour first", turnOn(POJI_INDEX), "128@"},
        {"then shields", turnOn(PODUN_INDEX), "129@"},
        {"a granted heart strike",
         [](TestPlayer& self) { self.Auto.AddGongShaCount(), self.Auto.m_SkillSwitch[GONGSHA_INDEX] = 1; }, "56@"},
        {"the fire goes before all", [](TestPlayer& self) { self.Charges.AddFireCount(); }, "59@"},
        {"without mana only blows are left",
         [](TestPlayer& self) {
             self.Charges.AddFireCount();
             self.m_RoleProperty.Property[role_mp] = 0;
         },
         "25@"},
    };
    me.Appear(job_warrior, {20, 20});
    Monster& crab = Crab(1, 21, 20);
    Crab(2, 22, 20);
    for (const uint16_t link : {56, 57, 58, 59, 128, 129})
        me.Learn(link, link, [](SkillDB& row) { row.CostAtt1 = role_mp, row.CostAttValue1 = 1; });
    for (const Case& one : cases) {
        SCOPED_TRACE(one.name);
        one.prepare(me);
        me.Sent();
        me.Attack(&crab);
        me.Targets.UseCommonAttack();
        me.Pass(600);
        EXPECT_EQ(me.Sent().substr(0, strlen(one.strike)), one.strike);
        me.Commands.StopCommand();
        me.CancelAttack();
        me.Pass(3000);
    }
}

// ---- Skills

TEST_F(Fights, SkillsGoToWhomTheyAreFor)
{
    me.Appear(job_mage, {20, 20});
    me.Learn(100, 100, [](SkillDB& row) { row.NeedTargetClient = row.NeedTarget = true, row.MaxCastDistance = 7; });
    me.Learn(101, 101, [](SkillDB& row) { row.Type = skill_type_restore, row.NeedTargetClient = true; });
    me.Learn(102, 102, [](SkillDB& row) { row.SkillOnGrid = true, row.MaxCastDistance = 7; });
    me.Learn(103, 103, [](SkillDB& row) { row.Shape = shape_type_line, row.MouseTurn = true; });
    me.Learn(104, CHISHA_SKILLLINK,
             [](SkillDB& row) { row.Switch = true, row.NormalAttackType = normal_attack_cisha; });
    me.Learn(105, 105, [](SkillDB& row) { row.IsNewStoreSkill = true; });
    const auto use = [&](uint16_t skill) {
        me.Spells.UseSkill(skill);
        me.Pass(1500);
        return me.Sent();
    };
    EXPECT_EQ(use(100), "") << "there is nobody";
    EXPECT_EQ(use(101), "101>0 ");
    EXPECT_EQ(use(104), "104=1 ");
    EXPECT_EQ(use(104), "104=0 ");
    EXPECT_EQ(use(105), "105>0 ");
    me.Charges.AddPreStoredSkillCount(105);
    EXPECT_EQ(use(105), "") << "one is held";
    Monster& crab = Crab(1, 24, 20);
    TestTown::Roles().SetCurSelect(&crab);
    EXPECT_EQ(use(100), "100>1 ");
    EXPECT_EQ(use(103), "103@24,20 ");
    me.m_LastClickTile = {22, 23};
    EXPECT_EQ(use(102), "102@22,23 ");
}

// Some begin at once and go off when the server says so.
TEST_F(Fights, WhatTheServerTimesIsShownInTwoParts)
{
    static SkillEffectCfg look; // as rows of tables, it stays
    look.m_Id = 10000;
    SkillEffectCfgMgr::Instance().AddTemplate(look);
    me.Appear(job_mage, {20, 20});
    me.Learn(100, 100, [](SkillDB& row) { row.SkillOnGrid = row.SeverDelay = true, row.MaxCastDistance = 7; });
    me.m_LastClickTile = {24, 20};
    EXPECT_TRUE(me.Spells.UseSkill(100));
    ASSERT_TRUE(me.NewestSkill());
    EXPECT_EQ(me.NewestSkill()->SkillState, 1);
    me.ClearSkillEffect();
    SpellAck sign;
    sign.id = 100;
    TestTown::Tell(sign);
    ASSERT_TRUE(me.NewestSkill()) << "nobody stands there";
    EXPECT_EQ(me.NewestSkill()->SkillState, 2);
    EXPECT_EQ(me.NewestSkill()->TargetPos, TestTown::Town().TileToWorld({24, 20}));
}

// A scroll, say. Those that he began himself are his own affair.
TEST_F(Fights, WhatTheServerCastsForHimRestsAndHoldsHim)
{
    me.Appear(job_mage, {20, 20});
    for (const bool isOwn : {false, true}) {
        SCOPED_TRACE(isOwn);
        const uint16_t id = isOwn ? 101 : 100;
        me.Learn(id, ITEM_BACKCITY_SKILLLINKID,
                 [=](SkillDB& row) { row.CD = 5000, row.ClientStiffCD = 900, row.Initiative = isOwn; });
        SpellNtf spell;
        spell.actor = me.DBID;
        spell.id = id;
        TestTown::Tell(spell);
        EXPECT_EQ(me.Spells.CheckSkillInCD(id), !isOwn);
        EXPECT_EQ(me.CanMove(), isOwn);
        me.Pass(1100);
        EXPECT_TRUE(me.CanMove());
    }
}

TEST_F(Fights, RefusedSkillsCanBeUsedAtOnce)
{
    me.Appear(job_mage, {20, 20});
    me.Learn(100, 100, [](SkillDB& row) { row.NeedTargetClient = true, row.MaxCastDistance = 7, row.CD = 5000; });
    TestTown::Roles().SetCurSelect(&Crab(1, 24, 20));
    me.refusal = 7;
    EXPECT_TRUE(me.Spells.UseSkill(100));
    EXPECT_FALSE(me.Spells.UseSkill(100)) << "it waits for the answer";
    me.Pass(400);
    EXPECT_FALSE(me.Spells.CheckSkillInCD(100));
    me.refusal = 0;
    me.Pass(400);
    EXPECT_TRUE(me.Spells.UseSkill(100));
    me.Pass(1000);
    EXPECT_TRUE(me.Spells.CheckSkillInCD(100));
    me.m_RoleProperty.Property[role_mp] = 0;
    me.Learn(101, 101, [](SkillDB& row) { row.CostAtt1 = role_mp, row.CostAttValue1 = 5; });
    told.clear();
    EXPECT_FALSE(me.Auto.AutoUseSkill(101));
    EXPECT_EQ(told, "") << "nobody asked for it";
    EXPECT_FALSE(me.Spells.UseSkill(101));
    EXPECT_EQ(told, "条件不足!;");
}

TEST_F(Fights, ASkillWaitsForTheEndOfAWalk)
{
    me.Appear(job_mage, {20, 20});
    me.Learn(100, 100, [](SkillDB& row) { row.NeedTargetClient = true, row.MaxCastDistance = 9; });
    TestTown::Roles().SetCurSelect(&Crab(1, 28, 20));
    me.SetAutoMove(0, 20, 22);
    me.Pass(500);
    me.Sent();
    TestTown::Events();
    EXPECT_FALSE(me.Spells.UseSkill(100));
    me.Pass(2500);
    EXPECT_NE(me.Sent().find("100>1 "), std::string::npos);
    EXPECT_FALSE(me.Spells.HasMoveEndSpell());
    const std::string events = TestTown::Events(), arrival = std::to_string(LUA_EVENT_AUTOMOVEEND) + "; ";
    EXPECT_EQ(events.find(arrival), events.rfind(arrival)) << "he has come there once";
}

TEST_F(Fights, NoWayIsLookedForTwiceWhileNothingMoves)
{
    me.Appear(job_warrior, {60, 60});
    for (int i = 0; i < 100; ++i)
        Crab(uint64_t(i + 1), 40 + i % 10 * 4, 36 + i / 10 * 5);
    me.Pass(1000);
    const auto look = [] {
        const uint64_t before = KnownWays::Instance().Searches();
        EXPECT_NE(TestTown::Roles().GetNearestMonster(TileArea::Around({60, 60}, 50), false), nullptr);
        return KnownWays::Instance().Searches() - before;
    };
    EXPECT_LE(look(), 10u) << "few are near enough to be worth it";
    EXPECT_EQ(look(), 0u);
}

// Left alone, the role fights one after the other, and then looks for more; with the server's own logic too.
TEST_F(Fights, TheAssistantFightsUntilNobodyIsLeft)
{
    for (const bool isCustom : {false, true}) {
        SCOPED_TRACE(isCustom);
        GameStatus::Instance().m_ToggleAutoBattleLogic = isCustom;
        me.Appear(job_warrior, {60, 60});
        const uint64_t first = isCustom ? 11 : 1;
        for (uint64_t i = 0; i < 3; ++i)
            Crab(first + i, 64 + 4 * int(i), 60);
        me.Auto.SetAutoAttac(true);
        std::vector<uint64_t> fallen;
        for (int time = 0; time < 30'000 && fallen.size() < 3; time += 500) {
            me.Pass(500);
            const std::string sent = me.Sent();
            const Role* const prey = TestTown::Roles().GetCurSelect();
            if (prey && sent.find("25@") != std::string::npos) {
                fallen.push_back(prey->DBID & 0xff);
                TestTown::Die(prey->DBID);
            }
        }
        EXPECT_EQ(fallen, (std::vector<uint64_t>{first, first + 1, first + 2}));
        const ::Tile last = me.Tile;
        me.Pass(5000);
        EXPECT_NE(me.Tile, last);
        me.Auto.SetAutoAttac(false);
        me.Pass(1500);
        me.Sent();
        me.Pass(1000);
        EXPECT_EQ(me.Sent(), "");
    }
    GameStatus::Instance().m_ToggleAutoBattleLogic = false;
}

TEST_F(Fights, AWarlockWithoutCharmsHealsHimself)
{
    me.Appear(job_tao, {20, 20});
    me.Learn(3, HUOFU_SKILLLINK, [](SkillDB& row) { row.JuJuType = juju_juju; });
    me.Learn(4, HUICHUN_SKILLLINK, [](SkillDB& row) { row.Type = skill_type_restore, row.NeedTargetClient = true; });
    me.Settings.CHECKDRUG_AUTOATTC = true;
    Crab(1, 21, 20);
    me.Auto.SetAutoAttac(true);
    for (const bool isHurt : {false, true}) {
        me.m_RoleProperty.Property[role_max_hp] = 100;
        me.m_RoleProperty.Property[role_hp] = isHurt ? 49 : 51;
        me.Sent();
        me.Pass(5000);
        const std::string sent = me.Sent();
        EXPECT_EQ(sent.find("4>0") != sent.npos, isHurt) << sent;
        EXPECT_NE(sent.find("25@"), sent.npos) << sent;
    }
    me.Auto.SetAutoAttac(false);
    me.Settings.CHECKDRUG_AUTOATTC = false;
}

TEST_F(Fights, WhoHasFallenWaitsForTheServer)
{
    me.Appear(job_warrior, {20, 20});
    me.Auto.SetAutoAttac(true);
    me.Commands.PushMoveCommand({30, 20});
    me.Pass(700);
    TestTown::Die(me.DBID);
    me.Pass(500);
    me.Sent();
    me.Commands.PushMoveCommand({30, 20});
    me.Attack(Aim::Ground({21, 20}));
    me.Targets.UseCommonAttack();
    me.Pass(3000);
    EXPECT_FALSE(me.IsAlive());
    EXPECT_EQ(me.GetCurStatus(), STATE_DIE);
    EXPECT_EQ(me.Sent(), "");
    me.Auto.SetAutoAttac(false);
    me.Appear(job_warrior, {20, 20});
    me.Commands.PushMoveCommand({24, 20});
    me.Pass(3000);
    EXPECT_TRUE(me.IsAlive());
    EXPECT_EQ(me.Tile, (::Tile{24, 20}));
}

TEST_F(Fights, TheHeroGoesWhereTheServerLeadsHim)
{
    constexpr uint64_t kHero = 900;
    me.Appear(job_warrior, {60, 60});
    TestTown::Roles().CreateHero(kHero);
    TestTown::Tell(TestTown::Guest(kHero, 62, uint16_t(TestTown::kSize - 1 - 60), "小棠"));
    PlayerHeroCL* const hero = PlayerHeroCL::Get();
    ASSERT_NE(hero, nullptr);
    me.Pass(500);
    const int z = hero->Tile.z;
    MoveNtf step;
    step.guid = kHero;
    step.type = move_run;
    step.dst_x = 64;
    step.dst_y = uint16_t(TestTown::kSize - 1 - z);
    TestTown::Tell(step);
    me.Pass(3000);
    EXPECT_EQ(hero->Tile, (::Tile{64, z}));
    EXPECT_EQ(me.Tile, (::Tile{60, 60}));
}

TEST_F(Fights, PeopleFaceWhoTalksToThem)
{
    me.Appear(job_warrior, {20, 20});
    NPCAppearNtf smith;
    smith.npc_guid = TestTown::Id(E_OBJ_NPC, 1);
    smith.template_id = TestTown::kSmith;
    smith.dst_x = 20;
    smith.dst_y = TestTown::kSize - 1 - 22;
    uint8_t& isFixed = NpcDBMgr::Instance().Get(TestTown::kSmith)->FixDirection;
    for (const uint8_t stays : {1, 0}) {
        isFixed = stays;
        TestTown::Tell(smith);
        Role& person = *TestTown::Roles().FindRole(smith.npc_guid);
        me.Pass(500);
        const glm::vec3 before = person.GetRotation() * glm::vec3(0, 0, 1);
        EXPECT_GT(before.z, 0.9f) << "he looks away";
        me.SelectNPC(person);
        me.Pass(500);
        const glm::vec3 after = person.GetRotation() * glm::vec3(0, 0, 1);
        EXPECT_EQ(after.z < -0.9f, stays == 0);
    }
}

// ---- Ways

TEST_F(Fights, TheRoleWalksOnAfterAnyNumberOfMaps)
{
    me.Appear(job_warrior, {20, 20});
    for (int i = 0; i < 4; ++i) {
        me.Commands.PushMoveCommand({40, 20});
        me.Pass(500); // steps are under way
        me.OnJumpMap();
        me.Appear(job_warrior, {20, 20});
        me.Pass(1200);
    }
    me.Sent();
    me.Commands.PushMoveCommand({24, 20});
    me.Pass(3000);
    EXPECT_EQ(me.Tile, (::Tile{24, 20}));
}

TEST_F(Fights, AWayWithCornersIsWalkedInStepsThatServersAllow)
{
    me.Appear(job_warrior, {20, 20});
    for (const ::Tile goal : {::Tile{27, 23}, {20, 32}, {33, 31}, {20, 20}}) {
        me.Commands.PushMoveCommand(goal);
        me.Pass(8000);
        EXPECT_EQ(me.Tile, goal);
    }
    EXPECT_EQ(me.tooLong, 0) << me.Sent();
}

TEST_F(Fights, AHeldStickRunsWithoutAStop)
{
    me.Appear(job_warrior, {20, 20});
    ControllerMgr& stick = ControllerMgr::Instance();
    stick.SetDir({1, 0});
    stick.SetScale(2);
    stick.SetActive(true);
    int still = 0, longest = 0;
    glm::vec3 before = me.GetPosition();
    for (int time = 0; time < 8000; time += 20) {
        me.Pass(20);
        still = me.GetPosition() == before ? still + 20 : 0;
        longest = std::max(longest, still);
        before = me.GetPosition();
    }
    EXPECT_LT(longest, 200);
    EXPECT_EQ(me.tooLong, 0);
    EXPECT_GT(me.Tile.x, 35);
    stick.SetActive(false);
    me.Pass(1500);
    const ::Tile end = me.Tile;
    me.Pass(1000);
    EXPECT_EQ(me.Tile, end);
    EXPECT_EQ(me.GetServerPos(), end);
}

// Whatever the user does among creatures that step into his way, on a line that stutters.
TEST_F(Fights, NoDeedLeadsToAStepThatServersRefuse)
{
    Managers::Scene()->IsMonsterTakeGrid = true;
    ControllerMgr& stick = ControllerMgr::Instance();
    std::minstd_rand random(5);
    const auto roll = [&](int below) { return int(random() % uint32_t(below)); };
    const auto place = [&] { return ::Tile{50 + roll(20), 50 + roll(20)}; };
    me.Appear(job_warrior, {60, 60});
    me.Learn(100, 100, [](SkillDB& row) { row.NeedTargetClient = true, row.MaxCastDistance = 7; });
    me.uneven = 700;
    std::vector<Monster*> crabs;
    for (int i = 0; i < 30; ++i)
        crabs.push_back(&Crab(uint64_t(i + 1), 50 + i % 6 * 4, 50 + i / 6 * 4));
    std::string deeds;
    for (int i = 0; i < 800 && me.tooLong == 0; ++i) {
        const int deed = roll(10);
        deeds += char('0' + deed);
        Monster& crab = *crabs[size_t(roll(int(crabs.size())))];
        if (deed < 3)
            me.Pointer.Tap(nullptr, place());
        else if (deed == 3)
            me.Pointer.Tap(&crab, crab.Tile);
        else if (deed == 4)
            me.Commands.PushAttackTargetCommand(25, crab.DBID);
        else if (deed == 5)
            TestTown::Roles().SetCurSelect(&crab), me.Spells.UseSkill(100);
        else if (deed == 6)
            me.Commands.PushMoveCommand(place());
        else if (deed == 7)
            me.StopMove(roll(2) == 0);
        else if (deed == 8)
            stick.SetDir({float(roll(3) - 1), float(roll(3) - 1)}), stick.SetScale(1 + roll(2)), stick.SetActive(true);
        else
            stick.SetActive(false);
        for (int time = roll(600); time > 0; time -= 100) {
            const Monster& one = *crabs[size_t(roll(int(crabs.size())))];
            MoveNtf step;
            step.guid = one.DBID;
            step.dst_x = u16(one.Tile.x + roll(3) - 1);
            step.dst_y = u16(TestTown::kSize - 1 - one.Tile.z + roll(3) - 1);
            TestTown::Tell(step);
            me.Pass(100);
        }
    }
    stick.SetActive(false);
    EXPECT_EQ(me.tooLong, 0) << me.sent.substr(me.sent.size() - std::min<size_t>(me.sent.size(), 300)) << deeds;
    me.Pass(5000);
    me.Commands.PushMoveCommand({30, 30});
    me.Pass(60'000);
    EXPECT_EQ(me.Tile, (::Tile{30, 30})) << "he can still go anywhere";
}

// A refusal puts him back while the next step is under way, and the server takes that one.
TEST_F(Fights, AHunterWhomTheServerHasAtHisGoalGoesOn)
{
    Managers::Scene()->IsRoleTakeGrid = true;
    me.Appear(job_mage, {20, 20});
    me.Learn(3, 3, [](SkillDB& row) { row.NeedTargetClient = true, row.MaxCastDistance = 7; });
    TestTown::Roles().SetCurSelect(&Crab(1, 25, 20));
    me.AutoMoveTo({21, 20});
    me.Pass(40);
    const ServerTile before = TestTown::Town().ToServer({20, 20});
    me.OnMoveAck(before.x, before.y, 0, false);
    me.Pass(1500);
    ASSERT_EQ(me.GetServerPos(), Here(21, 20));
    me.SetCurAction(AVATARACTION_SKILL_01); // his last spell
    me.Auto.SetAutoAttac(true);
    me.Sent();
    me.Pass(3000);
    EXPECT_NE(me.Sent().find("3>1 "), std::string::npos);
    EXPECT_EQ(me.Tile, Here(21, 20));
    me.Auto.SetAutoAttac(false);
}

// Steps hardly ever end with a frame.
TEST_F(Fights, TheStickLeadsHimAtOnePace)
{
    me.Appear(job_warrior, {20, 20});
    me.m_RoleProperty.Property[role_move_speed] = 330;
    ControllerMgr& stick = ControllerMgr::Instance();
    stick.SetDir({1, 0});
    stick.SetActive(true);
    for (const int tiles : {1, 2}) { // he walks or runs
        stick.SetScale(tiles);
        me.Pass(1000);
        float least = 1, most = 0;
        for (int frame = 0; frame < 100; ++frame) {
            const float before = me.GetPosition().x;
            me.Pass(20);
            const float way = me.GetPosition().x - before;
            least = std::min(least, way);
            most = std::max(most, way);
        }
        EXPECT_NEAR(most, 0.02f / 0.33f * float(tiles) / 2, 0.001f) << tiles;
        EXPECT_NEAR(least, most, 0.002f) << tiles;
    }
    me.m_RoleProperty.Property[role_move_speed] = 165; // on his way he mounts
    const float before = me.GetPosition().x;
    me.Pass(2000);
    EXPECT_GT(me.GetPosition().x - before, 11);
    stick.SetActive(false);
}

// The servers say where he is when his line is back: a step of before would lead them elsewhere.
TEST_F(Fights, WhoseLineWasCutStandsStillUntilHeAppears)
{
    HandleLoginMessages();
    LuaManager::Instance().SetLuaGlobal("RefreshData", true);
    me.Appear(job_warrior, {20, 20});
    me.AutoMoveTo({40, 20});
    me.Pass(1000);
    EXPECT_NE(me.Sent(), "");
    TestTown::Tell(ReLoginAck());
    me.Pass(1500);
    EXPECT_EQ(me.Sent(), "");
    me.Appear(job_warrior, {22, 20});
    me.Pass(1000);
    EXPECT_EQ(me.Sent().substr(0, 10), "run 24,20 ") << "he goes on";
}

TEST_F(Fights, AMineIsWorkedFromTheGroundUntilTheBagIsFull)
{
    GUIDataManager& windows = GUIDataManager::Instance();
    const auto free = [&](size_t slots) {
        for (size_t i = 0; i < windows.m_PackageData.Data.size(); ++i)
            windows.m_PackageData.Data[i].Invalidate = i < slots;
    };
    me.Appear(job_warrior, {20, 20});
    me.Learn(DIGMINE_SKILLID, DIGMINE_SKILLID, [](SkillDB& row) { row.CD = 1400; });
    TestTown::Town().Data()->m_LogicData.AddTileType(26, 20, eTilePropType::DickPro | eTilePropType::Forbid);
    free(2);
    me.Pointer.Tap(nullptr, {26, 20});
    EXPECT_EQ(told, "没有装备挖矿道具！;");
    windows.m_RoleEquiment.Data[0].ItemID = DIGWEAP_ITEMID;
    me.SetAvatarPart(AVATAR_HORSE, 1);
    me.OnRideHorseNtf(true);
    me.Pointer.Tap(nullptr, {26, 20});
    me.Pass(4000);
    EXPECT_EQ(me.Tile, (::Tile{25, 20}));
    EXPECT_TRUE(me.sent.ends_with(" ride ")) << me.sent;
    me.OnRideHorseNtf(false);
    me.Sent();
    me.Pass(5000);
    EXPECT_TRUE(me.Sent().starts_with("68@26,20 68@26,20 "));
    free(0);
    me.Pass(2000);
    EXPECT_TRUE(told.ends_with("您的包裹已满！;")) << told;
    me.Sent();
    me.Pass(3000);
    EXPECT_EQ(me.Sent(), "");
    windows.m_RoleEquiment.ClearData();
    free(0);
}

TEST_F(Fights, WhoHasLeftAMineIsntSentBackByHisSpells)
{
    GUIDataManager& windows = GUIDataManager::Instance();
    windows.m_PackageData.Data[0].Invalidate = true; // room for what he finds
    windows.m_RoleEquiment.Data[0].ItemID = DIGWEAP_ITEMID;
    TestTown::Town().Data()->m_LogicData.AddTileType(26, 20, eTilePropType::DickPro | eTilePropType::Forbid);
    me.Appear(job_mage, {25, 20});
    me.Learn(DIGMINE_SKILLID, DIGMINE_SKILLID, [](SkillDB& row) { row.CD = 1400; });
    me.Learn(100, 100, [](SkillDB& row) { row.NeedTargetClient = true, row.MaxCastDistance = 7; });
    me.Pointer.Tap(nullptr, {26, 20});
    me.Pass(500);
    EXPECT_EQ(me.GetCurStatus(), STATE_DIGMINE);
    me.Pointer.Tap(nullptr, {20, 26});
    me.Pass(4000);
    EXPECT_EQ(me.Tile, (::Tile{20, 26}));
    TestTown::Roles().SetCurSelect(&Crab(1, 22, 26));
    EXPECT_TRUE(me.Spells.UseSkill(100));
    me.Pass(2000);
    EXPECT_NE(me.GetCurStatus(), STATE_DIGMINE);
    windows.m_RoleEquiment.ClearData();
    windows.m_PackageData.Data[0].Invalidate = false;
}

// ---- Charges

TEST(StoredChargesTest, TheBestIsSpentFirst)
{
    StoredCharges charges;
    const auto skill = [](uint16_t id, uint8_t priority) {
        SkillDB row;
        row.Id = row.Linkage = id;
        row.StoreSkillPriority = priority;
        return row;
    };
    for (const auto& [id, priority] : {std::pair{1, 5}, {2, 3}, {3, 4}, {4, 4}})
        EXPECT_TRUE(charges.Expect(skill(uint16_t(id), uint8_t(priority))));
    std::vector<int> order;
    for (const PreStoredSkillData& one : charges.GetPreStoreSkillList())
        order.push_back(one.SkillLink);
    EXPECT_EQ(order, (std::vector<int>{1, 3, 4, 2}));
    charges.AddPreStoredSkillCount(3);
    EXPECT_FALSE(charges.Expect(skill(3, 4)));
    charges.SubPreStoredSkillCount(3);
    EXPECT_EQ(charges.GetPreStoreSkillList().size(), 3u);
    charges.SubFireCount(0);
    EXPECT_FALSE(charges.FireAttackIsReady());
}

TEST(SkillShapesTest, CoverTheirTiles)
{
    EXPECT_TRUE(SkillShapes::Line({3, 3}, 5));
    EXPECT_TRUE(SkillShapes::Line({0, -5}, 5));
    EXPECT_FALSE(SkillShapes::Line({2, 1}, 5));
    EXPECT_FALSE(SkillShapes::Line({0, -6}, 5));
    for (int z = -3; z <= 3; ++z)
        for (int x = -3; x <= 3; ++x) {
            const bool isAbout = std::max(std::abs(x), std::abs(z)) <= 2;
            EXPECT_EQ(SkillShapes::FrontRect({x, z}, 2, 1), isAbout && (x || z)) << x << "," << z;
        }
}

// ---- Potions

TEST_F(Fights, OnlyWhoIsHurtDrinks)
{
    struct Rules : Protection {
        explicit Rules(PlayerSelf& self) : Protection(self)
        {
            m_SelfProtectData[0] = {.Type = SelfProtectData::Health, .ItemID = 1, .HpData = 100};
        }
        bool SearchBag(const std::function<bool(const ItemGUIDataCL&)>&) override { return hasDrunk = true; }
        bool hasDrunk = false;
    };
    me.Appear(job_warrior, {20, 20});
    me.Pass(100);
    struct Case {
        int health, most;
        bool drinks;
    };
    for (const Case& one : {Case{54, 54, false}, {53, 54, true}, {99, 150, true}, {100, 150, false}}) {
        SCOPED_TRACE(one.health);
        me.m_RoleProperty.Property[role_hp] = one.health;
        me.m_RoleProperty.Property[role_max_hp] = one.most;
        Rules rules(me);
        rules.Update();
        EXPECT_EQ(rules.hasDrunk, one.drinks);
    }
}

} // namespace

// How roles move, stand, fall and vanish, each alone.
#include "game/data/item_tables.h"
#include "game/data/look_tables.h"
#include "game/protocol/item_messages.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/testing/test_town.h"
#include "game/scene/map_regions.h"
#include "game/scene/scene_loader.h"
#include "game/stores/gui_data_manager.h"

#include <gtest/gtest.h>

#include <functional>

using namespace protocol;

namespace {

class RolesTest : public testing::Test, public TestTown {
protected:
    static void Move(uint64_t id, uint16_t x, uint16_t y, uint8_t type = move_run)
    {
        MoveNtf move;
        move.guid = id;
        move.type = type;
        move.dst_x = x;
        move.dst_y = y;
        Tell(move);
    }
    static bool IsTaken(uint16_t x, uint16_t y) { return Town().DynamicTileData.IsForbid(Town().ToClient({x, y})); }

    // A body with movements of half a second.
    static void GiveBody(Avatar& avatar)
    {
        engine::GameObject* const body = engine::GameObject::Create("Body");
        auto* const movements = body->Add<engine::Animation>();
        for (const char* const name : {"Stand", "Walk", "Hurt", "Die", "Attack", "Morph", "Stand2"})
            for (const char* const riding : {"", "Horse"})
                movements->AddClip(std::make_shared<engine::AnimationClip>(name, 0.5f,
                                                                           std::vector<engine::AnimationClip::Track>(),
                                                                           std::vector<engine::BonePose>()),
                                   std::string(riding) + name);
        avatar.SetModelObject(body);
    }
};

TEST_F(RolesTest, AStepTakesItsTime)
{
    struct Case {
        const char* name;
        bool isMonster;
        uint8_t type;
        uint16_t x, y;
        int milliseconds;
    };
    uint64_t id = 100;
    for (const Case& one :
         {Case{"a run", false, move_run, 11, 10, 500}, Case{"a walk", false, move_walk, 11, 10, 900},
          Case{"a run aslant", false, move_run, 11, 9, 500}, Case{"a creature's step", true, move_walk, 10, 11, 500}}) {
        SCOPED_TRACE(one.name);
        Role& role = one.isMonster ? static_cast<Role&>(Come(Creature(++id, 10, 10))) : Come(Guest(++id, 10, 10));
        const glm::vec3 goal = Town().TileToWorld(Town().ToClient({one.x, one.y}));
        Move(role.DBID, one.x, one.y, one.type);
        EXPECT_EQ(role.Tile, Town().ToClient({one.x, one.y})) << "it counts as there at once";
        Pass(one.milliseconds - 40);
        EXPECT_TRUE(role.IsMoving());
        EXPECT_GT(glm::length((role.GetPosition() - goal) * glm::vec3(1, 0, 1)), 0.01f);
        Pass(60);
        EXPECT_FALSE(role.IsMoving());
        EXPECT_NEAR(glm::length((role.GetPosition() - goal) * glm::vec3(1, 0, 1)), 0, 0.001f);
        EXPECT_EQ(role.GetCurStatus(), STATE_IDLE);
        EXPECT_NEAR(role.GetPosition().y, 0.5f, 0.01f) << "on the ground";
    }
}

TEST_F(RolesTest, NobodyStopsBetweenStepsThatComeUnevenly)
{
    const Player& guest = Come(Guest(100, 10, 10));
    uint16_t x = 10;
    for (const int untilNext : {400, 460, 340, 440, 420, 340, 480}) {
        ++x;
        Move(100, x, x % 3 == 0 ? 11 : 10);
        for (int passed = 0; passed < untilNext; passed += 20) {
            const glm::vec3 before = guest.GetPosition();
            Pass(20);
            EXPECT_GT(glm::length(guest.GetPosition() - before), 0.02f) << "on the way to " << x;
        }
    }
    Pass(500);
    EXPECT_EQ(guest.GetCurGridPos(), guest.Tile) << "he is where the server has him";
}

TEST_F(RolesTest, StepsThatCameTogetherAreOne)
{
    Managers::Scene()->IsMonsterTakeGrid = true;
    const Monster& crab = Come(Creature(1, 10, 10));
    const uint64_t id = crab.DBID;
    Come(Guest(100, 20, 20));
    Frame();
    Events();
    const auto hear = [](uint64_t who, uint16_t x, uint16_t y) { // among others of the same frame
        MoveNtf move;
        move.guid = who;
        move.type = move_run;
        move.dst_x = x;
        move.dst_y = y;
        Handlers::Call(move);
    };
    for (uint16_t i = 1; i <= 3; ++i) {
        hear(id, uint16_t(10 + i), 10);
        hear(100, uint16_t(20 + i), 20);
    }
    EXPECT_EQ(Roles().GetOtherRoleOnGrid(Town().ToClient({13, 10})), &crab) << "whoever asks finds it there";
    EXPECT_TRUE(IsTaken(13, 10));
    EXPECT_FALSE(IsTaken(11, 10));
    EXPECT_EQ(Roles().FindRole(100)->Tile, Town().ToClient({23, 20}));
    EXPECT_EQ(Events(), "") << "no script runs in the middle of a question";
    Frame();
    EXPECT_EQ(Events(), fmt::format("187 {} 2; 187 100 2; ", id));

    LuaManager::Instance().SetLuaGlobal("TellsRoleTurns", false);
    hear(100, 23, 21);
    Frame();
    EXPECT_EQ(Events(), "") << "nobody listens";
    LuaManager::Instance().SetLuaGlobal("TellsRoleTurns", true);

    hear(id, 14, 10);
    Vanish(id);
    Frame();
    EXPECT_FALSE(IsTaken(14, 10));
    EXPECT_EQ(Events(), "");
}

TEST_F(RolesTest, WhoCameBeforeTheMapStandsWhereTheServerSaid)
{
    Managers::Scene()->OnExitGame();
    const Player& guest = Come(Guest(100, 12, 20));
    Frame();
    ASSERT_TRUE(Managers::Scene()->OnEnterMap("field", 1));
    Frame();
    Frame();
    EXPECT_EQ(guest.Tile, (Tile{12, kSize - 1 - 20}));
    EXPECT_EQ(guest.GetCurGridPos(), guest.Tile);
    ASSERT_TRUE(Managers::Scene()->OnEnterMap("town", 1)); // was there before: all are placed anew
    Frame();
    EXPECT_EQ(guest.Tile, (Tile{12, kSize - 1 - 20}));
}

TEST_F(RolesTest, OutlinesAreThereAfterTheSameMapIsEnteredAgain)
{
    RegionInfoDB square;
    square.KeyName = "town";
    square.left = square.top = 10;
    square.width = square.height = 2;
    square.type = 1;
    SafeRegionConfig& safe = SafeRegionConfig::Instance();
    safe.OnItemLoadDone(*safe.New(square));
    uint64_t placed = 0;
    const DoorFilled<uint64_t(uint32_t, const glm::vec3&, float)> place(
        MapRegions::PlaceEffect, [&](uint32_t, const glm::vec3&, float) { return ++placed; });
    Town().Loader().UnloadScene(); // none is on its way
    CloudMode::CloudUnRenderImages = false;
    EXPECT_TRUE(Go("town"));
    EXPECT_EQ(placed, 8u);
    CloudMode::CloudUnRenderImages = true;
    safe.Clear();
}

TEST_F(RolesTest, TilesAreFreedOnceAndByWhoHeldThem)
{
    Managers::Scene()->IsMonsterTakeGrid = true;
    Managers::Scene()->IsRoleTakeGrid = true;
    const uint64_t crab = Come(Creature(1, 10, 10)).DBID;
    Die(crab);
    EXPECT_FALSE(IsTaken(10, 10));
    Come(Guest(100, 10, 10));
    Vanish(crab);
    Pass(3000); // the body fades
    EXPECT_EQ(Roles().FindRole(crab), nullptr);
    EXPECT_TRUE(IsTaken(10, 10)) << "the guest stands there";

    Move(100, 11, 10);
    EXPECT_FALSE(IsTaken(10, 10));
    EXPECT_TRUE(IsTaken(11, 10));
    Roles().SetRoleCanThrough(true);
    EXPECT_FALSE(IsTaken(11, 10));
    Move(100, 12, 10);
    Roles().SetRoleCanThrough(false);
    EXPECT_TRUE(IsTaken(12, 10));
    Vanish(100);
    EXPECT_FALSE(IsTaken(12, 10));
}

TEST_F(RolesTest, PeopleWhoAreGoneBlockNothingOnTheNextVisit)
{
    NPCAppearNtf smith;
    smith.npc_guid = Id(E_OBJ_NPC, 1);
    smith.template_id = kSmith;
    smith.dst_x = smith.dst_y = 10;
    Tell(smith);
    const Tile tile = Town().ToClient({10, 10});
    EXPECT_TRUE(Town().IsNPCPoint(tile));
    ASSERT_TRUE(Go("field"));
    EXPECT_FALSE(Town().IsNPCPoint(tile));
    ASSERT_TRUE(Go("town"));
    EXPECT_FALSE(Town().IsNPCPoint(tile));
}

TEST_F(RolesTest, WhoVanishesLeavesNothingBehind)
{
    const uint64_t crab = Id(E_OBJ_MONSTER, 1);
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"chosen", [&] { Roles().SetCurSelect(Roles().FindRole(crab)); }},
        {"followed", [&] { Me().SetFollowPlayerID(crab, true); }},
        {"about to be hit", [&] { Roles().AddDelayAttac(kSelf, crab, -5, 0, 0, 25); }},
        {"striking", [&] { Roles().AddDelayAttac(crab, kSelf, -5, 0, 0, 25); }},
        {"the aim of a player", [&] { Me().SetAttacObj(Roles().FindRole(crab)); }},
        {"the aim of two", [&] { Me().ReadyToJoinHit(25, {crab}, 100); }},
        {"walking", [&] { Move(crab, 15, 11); }},
        {"fading", [&] { Die(crab); }},
    };
    for (const auto& [name, hold] : cases)
        for (const bool isReplaced : {false, true}) {
            SCOPED_TRACE(name);
            Come(Guest(kSelf, 10, 12, "我"));
            Role* const before = &Come(Creature(1, 10, 10));
            const RoleRef kept = before;
            hold();
            Vanish(crab);
            Pass(40);
            if (isReplaced) // its object may be another's now
                Come(Creature(2, 20, 20));
            Pass(3000);
            EXPECT_EQ(Roles().FindRole(crab), nullptr);
            EXPECT_EQ(kept.Get(), nullptr);
            EXPECT_EQ(Roles().GetCurSelect(), nullptr);
            EXPECT_EQ(Me().GetAttacRole(), nullptr);
            Vanish(Id(E_OBJ_MONSTER, 2));
            Pass(40);
            EXPECT_TRUE(Roles().GetAllMonsters().empty());
        }
}

TEST_F(RolesTest, StatesThatTheDeadRefuse)
{
    Monster& crab = Come(Creature(1, 10, 10));
    Die(crab.DBID);
    for (const RoleState state : {STATE_WALK, STATE_RUN, STATE_GATHER, STATE_ATTACK, STATE_DAMAGE})
        EXPECT_FALSE(crab.SetCurStatus(state));
    EXPECT_TRUE(crab.SetCurStatus(STATE_IDLE));
    Player& guest = Come(Guest(100, 10, 10));
    guest.SetCurStatus(STATE_SKILL);
    EXPECT_FALSE(guest.SetCurStatus(STATE_DAMAGE)) << "a spell isn't broken off";
}

// A mount moves like its rider.
TEST_F(RolesTest, MovementsAreSeenOnceUnlessTheyGoRound)
{
    CloudMode::CloudUnRenderImages = false;
    Monster& rider = Come(Creature(1, 10, 10));
    GiveBody(*rider.RoleAvatar());
    GiveBody(*rider.MountAvatar());
    rider.SetAvatarPart(AVATAR_HORSE, 118);
    rider.m_OnHorse = true;
    using engine::WrapMode;
    for (const auto& [action, own, wrap] : {std::tuple{AVATARACTION_STAND, "", WrapMode::Loop},
                                            {AVATARACTION_WALK, "", WrapMode::Loop},
                                            {AVATARACTION_DAMAGE, "", WrapMode::Once},
                                            {AVATARACTION_PHYATT, "", WrapMode::Once},
                                            {AVATARACTION_MORPH, "", WrapMode::Once},
                                            {AVATARACTION_STAND2, "", WrapMode::Once},
                                            {AVATARACTION_DIE, "", WrapMode::ClampForever},
                                            {AVATARACTION_HORSESTAND, "Stand", WrapMode::Loop},
                                            {AVATARACTION_HORSEDAMAGE, "Hurt", WrapMode::Once},
                                            {AVATARACTION_HORSEDIE, "Die", WrapMode::ClampForever}}) {
        SCOPED_TRACE(action);
        EXPECT_TRUE(rider.PlayAnimation(action));
        EXPECT_EQ(rider.RoleAvatar()->animationCtrl.CurrentAnimState->wrapMode, wrap);
        if (*own) {
            EXPECT_EQ(rider.MountAvatar()->animationCtrl.CurrentAnimState->Name(), own);
            EXPECT_EQ(rider.MountAvatar()->animationCtrl.CurrentAnimState->wrapMode, wrap);
        }
    }
    CloudMode::CloudUnRenderImages = true;
}

TEST_F(RolesTest, MovementsThatWereSeenLeadOn)
{
    CloudMode::CloudUnRenderImages = Overhead::ShowRender = false;
    constexpr uint32_t kOther = 6102;
    Monster& crab = Come(Creature(1, 10, 10));
    NPCAppearNtf person;
    person.npc_guid = Id(E_OBJ_NPC, 1);
    person.template_id = kSmith;
    NpcDBMgr::Instance().Get(kSmith)->HasRandomAction = 1;
    Tell(person);
    Role& smith = *Roles().FindRole(person.npc_guid);
    for (Role* const role : {static_cast<Role*>(&crab), &smith}) {
        GiveBody(*role->RoleAvatar());
        role->SetActive(true);
    }
    crab.m_NeedMorph = true;
    crab.Morph(kOther);
    Pass(300);
    EXPECT_EQ(crab.GetCurStatus(), STATE_MORPH);
    EXPECT_NE(crab.m_AvatarPartList[AVATAR_BODY], kOther) << "it is still turning";
    Pass(400);
    EXPECT_EQ(crab.m_AvatarPartList[AVATAR_BODY], kOther);

    const auto passUntil = [&](RoleState state) {
        int time = 0;
        for (; smith.GetCurStatus() != state && time < 30000; time += 20)
            Frame();
        return time;
    };
    const int stood = passUntil(STATE_IDLE2);
    EXPECT_GE(stood, 19000);
    EXPECT_LE(stood, 25000);
    EXPECT_NEAR(passUntil(STATE_IDLE), 500, 60);
    EXPECT_GE(passUntil(STATE_IDLE2), 19000);
    CloudMode::CloudUnRenderImages = Overhead::ShowRender = true;
}

// Whatever it puts on meanwhile.
TEST_F(RolesTest, WhoTwoSkillsHideIsSeenAfterBoth)
{
    CloudMode::CloudUnRenderImages = false;
    Monster& crab = Come(Creature(1, 10, 10));
    crab.SetModel(6101);
    EXPECT_TRUE(crab.IsDrawn());
    for (const bool hides : {true, true, false}) {
        crab.Hide(hides);
        crab.SetModel(6102);
        EXPECT_FALSE(crab.IsDrawn());
    }
    crab.Hide(false);
    EXPECT_TRUE(crab.IsDrawn());
    CloudMode::CloudUnRenderImages = true;
}

TEST_F(RolesTest, ATileHidesItsOldestBodies)
{
    std::vector<uint64_t> bodies;
    for (uint64_t i = 1; i <= 7; ++i) {
        bodies.push_back(Come(Creature(i, 10, 10)).DBID);
        Die(bodies.back());
        Pass(20);
    }
    const auto lying = std::ranges::count_if(
        bodies, [](uint64_t id) { return static_cast<const Monster*>(Roles().FindRole(id))->m_ShowDieBody; });
    EXPECT_EQ(lying, 5);
}

TEST_F(RolesTest, WhoMayBeAttackedInWhichMode)
{
    Come(Guest(kSelf, 10, 10, "我"));
    Me().m_RoleProperty.family_name = "守灯人";
    Me().m_RoleProperty.Property[role_camp] = 1;
    RoleDataManager& rules = RoleDataManager::Instance();
    const DoorFilled team(RoleDataManager::IsInTeam, [](uint64_t player) { return player == 101; });
    const DoorFilled allies(RoleDataManager::IsFamilyWarAlly,
                            [](const std::string& family) { return family == "晚归船"; });
    struct Target {
        const char* name;
        Role& role;
        const char* modes; // in which it may be attacked, by their numbers
    };
    const auto player = [&](uint64_t id, const char* family, int pk, int camp) -> Player& {
        PlayerAppearNtf64 guest = Guest(id, 11, 10, std::to_string(id));
        guest.family_name = family;
        guest.pk = pk;
        Player& one = Come(guest);
        one.m_RoleProperty.Property[role_camp] = camp;
        return one;
    };
    const auto servant = [&](uint64_t id, const char* master, uint64_t masterId) -> Monster& {
        Monster& one = Come(Creature(id, 12, 10));
        one.SetMasterName(master);
        one.m_MasterGuid = masterId;
        return one;
    };
    const Target targets[] = {
        {"a stranger", player(100, "", 100, 0), "02356"},
        {"a murderer of the own family", player(102, "守灯人", 101, 1), "0245"},
        {"a friend of the team", player(101, "晚归船", 0, 2), "036"},
        {"a creature", servant(1, "", 0), "0123456"},
        {"the own servant", servant(2, "我", 0), "0"},
        {"a murderer's servant", servant(3, "102", 0), "0245"},
        {"a servant whose master is away", servant(4, "", 999), "02356"},
    };
    for (const Target& target : targets) {
        std::string modes;
        for (int mode = 0; mode <= 7; ++mode) {
            Me().m_RoleProperty.Property[role_atk_mode] = mode;
            if (rules.canAttackTargetInCurrentMode(&target.role))
                modes += std::to_string(mode);
        }
        EXPECT_EQ(modes, target.modes) << target.name;
    }
    Me().m_RoleProperty.Property[role_atk_mode] = atk_mode_all;
    EXPECT_FALSE(rules.canAttackTargetInCurrentMode(&Me()));
    Die(targets[3].role.DBID);
    EXPECT_FALSE(rules.canAttackTargetInCurrentMode(&targets[3].role));
}

TEST_F(RolesTest, WhoHasNoFamilyHidesNobodyWithIt)
{
    Come(Guest(kSelf, 10, 10, "我"));
    const Player& guest = Come(Guest(100, 12, 10));
    Roles().m_HideFamilyPlayer = true;
    EXPECT_TRUE(guest.GetShowAvater());
    Me().m_RoleProperty.family_name = guest.m_RoleProperty.family_name + "守灯人";
    EXPECT_TRUE(guest.GetShowAvater());
    Roles().m_HideFamilyPlayer = false;
}

TEST_F(RolesTest, SettingsOfTheScripts)
{
    const auto read = [](const char* settings) {
        LuaState::DoString("for name in pairs(LuaGlobal) do LuaGlobal[name] = nil end for name, value in pairs({" +
                               std::string(settings) + "}) do LuaGlobal[name] = value end",
                           "test");
        Roles().InitStaticVarsByLua();
    };
    const RoleDataManager& data = RoleDataManager::Instance();
    read("");
    EXPECT_TRUE(data.SHOW_OTHERTLAKSTRING);
    EXPECT_EQ(data.MAN_BODYID, 8000);
    EXPECT_EQ(data.ROLE_HP_FONT, "ItemName");
    EXPECT_EQ(data.m_VipIcons.size(), 10u);
    EXPECT_EQ(data.m_QuestHeadImages[2], 1043200000u);

    read("ManBodyID = 25000, REDDRUG_SKILLID = '7,x,9', NpcQuestHeadImage = '1,2', MonsterNoHighlight = '4,?,6',"
         "InnerForceOffsetY = 3, PlayerInnerPosOffset = 4, RedPKData = 300");
    EXPECT_EQ(data.MAN_BODYID, 8000);
    EXPECT_EQ(data.m_QuestHeadImages[2], 1043200000u);
    EXPECT_TRUE(Roles().IsMonsterNoHighLight(4));
    EXPECT_TRUE(Roles().IsMonsterNoHighLight(6)) << "what is no number doesn't stop the others";
    EXPECT_FALSE(Roles().IsMonsterNoHighLight(5));
    EXPECT_EQ(Roles().m_InnerForceOffsetY, 7);
    EXPECT_EQ(data.RED_PKDATA, 300);

    read("MonsterNoHighlight = '*', REDDRUG_SKILLID = '7,9', NpcQuestHeadImage = '1,2,3'");
    EXPECT_TRUE(Roles().IsMonsterNoHighLight(5));
    EXPECT_EQ(data.REDDRUG_SKILLID, 7);
    EXPECT_EQ(data.MULTIREDDRUG_SKILLID, 9);
    EXPECT_EQ(data.m_QuestHeadImages[2], 2u);
    EXPECT_EQ(RoleDataManager::GetMotionKey(1, 2, 3, 4, 5), 1'400'020'305u);
}

TEST_F(RolesTest, NamesOfPeopleHaveLines)
{
    const std::pair<const char*, std::vector<std::string>> cases[] = {
        {"顾三", {"顾三"}},
        {"铁匠\\n顾三", {"铁匠", "顾三"}},
        {"\\n顾三", {"顾三"}},
        {"a\\n\\nb", {"a", "", "b"}},
        {"a\\b", {"ab"}},
        {"a\\", {"a"}},
        {"", {}},
    };
    for (const auto& [name, lines] : cases)
        EXPECT_EQ(Npc::AnalyzeName(name), lines) << name;
}

TEST_F(RolesTest, ACostumeMayUncoverThePlayersHair)
{
    constexpr uint32_t kHat = 300, kHair = 7002;
    Player& me = Come(Guest(kSelf, 10, 10, "我"));
    Player& guest = Come(Guest(100, 12, 10));
    for (Player* const player : {&me, &guest}) {
        player->m_RoleProperty.HairStyle = kHat;
        player->m_RoleProperty.Property[role_hair] = 2;
    }
    ItemDB clothes;
    clothes.Id = 900;
    clothes.FashionId = 90;
    ItemDBMgr::Instance().Add(clothes.Id, clothes);
    FashionDB look;
    look.Id = 90;
    FashionDBMgr::Instance().Add(look.Id, look);
    ItemGUIDataCL& worn = *GUIDataManager::Instance().m_RoleEquiment.At(site_fashion);
    worn.ItemID = clothes.Id;
    bool& isShown = RoleDataManager::Instance().m_OwnFashion.clothes;
    EXPECT_EQ(me.GetHairStyle(), kHat);
    isShown = true;
    EXPECT_EQ(me.GetHairStyle(), kHair);
    EXPECT_EQ(guest.GetHairStyle(), kHat);
    FashionDBMgr::Instance().Get(90)->HatShow = 1;
    EXPECT_EQ(me.GetHairStyle(), kHat);
    isShown = false;
    worn.ItemID = 0;
}

} // namespace

// Whom the player chooses, by his finger and one after the other, and what he may pick up from the ground.
#include "game/data/item_tables.h"
#include "game/lua/lua_event_define.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/testing/test_town.h"
#include "game/settings/game_setting_parse.h"
#include "game/settings/item_setting.h"
#include "game/stores/gui_data_manager.h"

#include "engine/world/collider.h"

#include <gmock/gmock.h>

using namespace protocol;
using testing::ElementsAre;

namespace {

class TargetsTest : public testing::Test, public TestTown {
protected:
    TargetsTest() { Come(Guest(kSelf, 30, 30, "我")); }

    static RoleItem& Lay(uint64_t number, uint16_t kind, uint16_t x, uint16_t y, uint16_t amount = 0,
                         std::vector<u32> owner = {})
    {
        ItemAppearNtf5 thing;
        thing.item_guid = Id(E_OBJ_ITEM, number);
        thing.template_id = kind;
        thing.skill_id = amount;
        thing.dst_x = x;
        thing.dst_y = y;
        thing.reserve_values = std::move(owner);
        Tell(thing);
        return *static_cast<RoleItem*>(Roles().FindRole(thing.item_guid));
    }
    static ItemDB& Know(uint16_t id, uint8_t type)
    {
        ItemDB row;
        row.Id = id;
        row.Type = type;
        row.Name = std::to_string(id);
        ItemDBMgr::Instance().Add(id, row);
        return *ItemDBMgr::Instance().Get(id);
    }
};

TEST_F(TargetsTest, OneAfterTheOther)
{
    Come(Creature(1, 36, 30));
    Come(Creature(2, 33, 30));
    Come(Creature(3, 30, 33));
    Come(Creature(4, 38, 30, kTurtle)); // of the great ones, which come first
    std::vector<uint64_t> chosen;
    const auto next = [&] {
        EXPECT_TRUE(Roles().OnSelectTargetMonster());
        chosen.push_back(Roles().GetCurSelect()->DBID & 0xff);
    };
    for (int i = 0; i < 5; ++i)
        next();
    EXPECT_THAT(chosen, ElementsAre(4, 2, 3, 1, 4));
    Die(Id(E_OBJ_MONSTER, 2));
    next();
    EXPECT_EQ(chosen.back(), 3u);
    Vanish(Id(E_OBJ_MONSTER, 1));
    Come(Creature(9, 50, 50)); // its object may be another's now
    next();
    EXPECT_EQ(chosen.back(), 4u);
    Roles().ClearSelectTarget();
    next();
    EXPECT_EQ(chosen.back(), 4u);

    Come(Guest(100, 35, 30));
    Come(Guest(101, 33, 30));
    Me().m_RoleProperty.Property[role_atk_mode] = atk_mode_peace;
    EXPECT_FALSE(Roles().OnSelectTargetPlayer());
    Me().m_RoleProperty.Property[role_atk_mode] = atk_mode_all;
    EXPECT_TRUE(Roles().OnSelectTargetPlayer());
    EXPECT_EQ(Roles().GetCurSelect()->DBID, 101u);
}

TEST_F(TargetsTest, TheNextInTheList)
{
    for (uint64_t i = 1; i <= 3; ++i)
        Come(Creature(i, uint16_t(40 + i), 30));
    Come(Guest(100, 35, 30));
    std::vector<uint64_t> chosen;
    for (const int kind : {2, 2, 2, 2, 1, 0, 0}) {
        Roles().ChangeSelect(kind);
        chosen.push_back(Roles().GetCurSelect()->DBID & 0xff);
    }
    EXPECT_THAT(chosen, ElementsAre(1, 2, 3, 1, 100, 1, 2));
}

TEST_F(TargetsTest, TheNearestWorthIt)
{
    Come(Creature(1, 40, 30));
    Come(Creature(2, 36, 30));
    Come(Creature(3, 32, 30, kMoth));
    Come(Creature(4, 33, 30)).SetMasterName("我");
    Roles().SetUnableAttackMonster("扑灯蛾,苇尾狐");
    EXPECT_EQ(Roles().GetUnableAttackMonster(), "扑灯蛾,苇尾狐");
    const auto nearest = [](int32_t reach) {
        const Monster* const found = Roles().GetNearestMonster(TileArea::Around(Me().GetServerPos(), reach), false);
        return found ? found->DBID & 0xff : 0;
    };
    EXPECT_EQ(nearest(20), 2u);
    EXPECT_EQ(nearest(5), 0u);
    Roles().SetUnableAttackMonster("");
    EXPECT_EQ(nearest(20), 3u);
}

TEST_F(TargetsTest, WhoLiesUnderTheFinger)
{
    CloudMode::CloudUnRenderImages = false; // bodies are there
    uint64_t crabs[2];
    for (uint64_t i = 0; i < 2; ++i) { // one before the other
        Monster& crab = Come(Creature(i + 1, uint16_t(40 + i), 30));
        crabs[i] = crab.DBID;
        crab.SetModel(1);
        engine::GameObject* const body = engine::GameObject::Create("Crab");
        auto* const shape = body->Add<engine::Collider>();
        shape->size = {3, 3, 3};
        crab.RoleAvatar()->SetModelObject(body);
        crab.RoleAvatar()->SetCollider(shape);
        crab.LateUpdate();
        body->Place().SetWorldPosition(crab.GetPosition());
    }
    const glm::vec3 start = Roles().FindRole(crabs[0])->GetPosition() + glm::vec3(-10, 1, 0), way(1, 0, 0);
    const auto tap = [&](RoleManager::FindRoleMouseOnType type) {
        Role* const role = Roles().FindRoleOnRay(type, start, way);
        Roles().SetCurSelect(role);
        return role ? role->DBID & 0xff : 0;
    };
    EXPECT_EQ(tap(RoleManager::Nearest), 1u);
    EXPECT_EQ(tap(RoleManager::Toggle), 2u);
    EXPECT_EQ(tap(RoleManager::Toggle), 1u);
    EXPECT_EQ(tap(RoleManager::Nearest), 1u);
    EXPECT_EQ(tap(RoleManager::Retain), 1u);
    Vanish(crabs[1]);
    Frame();
    EXPECT_EQ(tap(RoleManager::Toggle), 1u) << "there is no other";
    Events();
    Roles().SetCurSelect(nullptr);
    EXPECT_NE(Events().find(std::to_string(LUA_EVENT_TOGGLE_SELECTED_TARGET)), std::string::npos);
    CloudMode::CloudUnRenderImages = true;
}

TEST_F(TargetsTest, ThingsOnOneTileLieOnEachOther)
{
    Know(301, item_type_material);
    RoleItem *const one = &Lay(1, 301, 40, 40), *const two = &Lay(2, 301, 40, 40), *const other = &Lay(3, 301, 41, 40);
    EXPECT_EQ(one->m_StackIndex + two->m_StackIndex * 10 + other->m_StackIndex * 100, 10);
    EXPECT_EQ(Roles().GetItemOnGrid(one->GetCurGridPos()).size(), 2u);
    Roles().SetCurSelect(one);
    EXPECT_EQ(Roles().GetCurSelect(), nullptr) << "nobody chooses things";
    Vanish(one->DBID);
    Frame();
    EXPECT_EQ(two->m_StackIndex, 0);
    constexpr std::pair<int, int> kPiles[] = {{29, 1},  {30, 2},  {149, 2}, {150, 3},
                                              {299, 3}, {300, 4}, {999, 4}, {1000, 5}};
    for (const auto& [amount, pile] : kPiles)
        EXPECT_EQ(Lay(4, 65531, 50, 50, uint16_t(amount)).DropIcon(), 1990265530 + pile) << amount;
}

TEST_F(TargetsTest, WhatThePlayerTakesByHimself)
{
    Know(301, item_type_gold); // needs no room in the bag
    Know(302, item_type_skill);
    GameStatus::Instance().m_PickUpAllItem = true;
    if (GameItemSettingData* const wishes = GameSettingParse::Instance().GetGameItemSettingData())
        *wishes = {};
    Me().m_RoleProperty.Property[role_max_weight] = 100;
    const RoleItem& shell = Lay(1, 301, 33, 30);
    EXPECT_TRUE(Roles().FilterUnAutoPickupItem(shell));
    EXPECT_EQ(Roles().GetNearestSenceItem(10), &shell);
    EXPECT_EQ(Roles().GetNearestSenceItem(3), nullptr);
    EXPECT_FALSE(Roles().FilterUnAutoPickupItem(Lay(2, 302, 33, 30))) << "a spell's";
    EXPECT_FALSE(Roles().FilterUnAutoPickupItem(Lay(3, 999, 33, 30))) << "unknown";
    const RoleItem& others = Lay(4, 301, 30, 30, 0, {0, 100, 1});
    EXPECT_FALSE(Roles().FilterUnAutoPickupItem(others)) << "for a second it is another's";
    Pass(1040);
    EXPECT_TRUE(Roles().FilterUnAutoPickupItem(others));
    Roles().InsertDirtyItem(kSelf); // it couldn't be taken
    EXPECT_FALSE(Roles().FilterUnAutoPickupItem(others));
    Roles().ClearDirtyItemMap();
    Know(303, item_type_material);
    bool& isFree = GUIDataManager::Instance().m_PackageData.Data[0].Invalidate;
    isFree = true;
    const RoleItem& ore = Lay(5, 303, 30, 30);
    EXPECT_TRUE(Roles().FilterUnAutoPickupItem(ore));
    Me().m_RoleProperty.Property[role_weight] = 100;
    EXPECT_FALSE(Roles().FilterUnAutoPickupItem(ore)) << "too heavy";
    EXPECT_TRUE(Roles().FilterUnAutoPickupItem(others)) << "coins weigh nothing";
    isFree = false;
}

} // namespace

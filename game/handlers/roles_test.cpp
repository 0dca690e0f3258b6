// What the servers say of roles, from a single notice to a market full of people.
#include "game/data/item_tables.h"
#include "game/handlers/family_handlers.h"
#include "game/handlers/item_handlers.h"
#include "game/handlers/refusal_handlers.h"
#include "game/lua/lua_event_define.h"
#include "game/net/net_module.h"
#include "game/protocol/family_messages.h"
#include "game/protocol/frame.h"
#include "game/protocol/global_messages.h"
#include "game/protocol/role_messages.h"
#include "game/protocol/script_messages.h"
#include "game/protocol/servant_messages.h"
#include "game/protocol/skill_messages.h"
#include "game/roles/testing/test_town.h"
#include "game/settings/item_setting.h"
#include "game/stores/chat_data.h"
#include "game/stores/game_item_data.h"
#include "sample/server/market_scene.h"

#include <gmock/gmock.h>

#include <map>

using namespace protocol;
using testing::HasSubstr;

namespace {

class RoleHandlersTest : public testing::Test, public TestTown {
protected:
    static CUSTOM_INFO Custom(std::initializer_list<std::pair<const char*, int>> numbers,
                              std::initializer_list<std::pair<const char*, const char*>> texts = {})
    {
        CustomMap values;
        for (const auto& [key, value] : numbers)
            values.SetInt(key, value);
        for (const auto& [key, value] : texts)
            values.SetStr(key, value);
        CUSTOM_INFO info;
        values.Serialize(info);
        return info;
    }
    static void TellCustom(uint64_t id, const CUSTOM_INFO& values)
    {
        ObjCustomNtf ntf;
        ntf.obj_guid = id;
        ntf.info = values;
        Tell(ntf);
    }
    static void TellAttribute(uint64_t id, uint16_t name, int64_t value)
    {
        RoleAttrNtf64 ntf;
        ntf.role_guid = id;
        ntf.attr_name = {name};
        ntf.attr_value = {value};
        Tell(ntf);
    }

    // All that a role is.
    static std::string Portrait(Role& role)
    {
        std::string attributes;
        for (size_t i = 0; i < role.m_RoleProperty.Property.size(); ++i)
            if (role.m_RoleProperty.Property[i])
                attributes += fmt::format(" {}={}", i, role.m_RoleProperty.Property[i]);
        const auto* const player = dynamic_cast<const Player*>(&role);
        const auto* const monster = dynamic_cast<const Monster*>(&role);
        return fmt::format(
            "{} '{}' kind {} tile {},{} told {},{} at {:.2f},{:.2f},{:.2f} yaw {:.0f} dir {} state {} action {} dead "
            "{} "
            "end {} moving {} steps {} path {} buffs {} hits {} ghost {} horse {} parts {}/{}/{} body {} master '{}' "
            "family '{}' custom {} stall {} title {} kindId {} level {} speed {}{}",
            role.DBID, role.name(), int(role.RoleType()), role.Tile.x, role.Tile.z, role.GetServerPos().x,
            role.GetServerPos().z, role.GetPosition().x, role.GetPosition().y, role.GetPosition().z, role.Yaw(),
            int(role.GetDir()), int(role.GetCurStatus()), int(role.m_CurAction), role.IsDead, role.m_DeadEnd,
            role.IsMoving(), role.CurrentMoveSteps, role.MovePath.size(), role.m_RoleBuffInfo.size(),
            role.m_HPDelayList.size(), role.m_IsGhost, role.m_OnHorse, role.m_AvatarPartList[AVATAR_BODY],
            role.m_AvatarPartList[AVATAR_WEAP], role.m_AvatarPartList[AVATAR_HORSE], role.m_ShowDieBody,
            role.GetMasterName(), role.m_RoleProperty.family_name,
            player ? player->m_CustomData.IntMap().size() + player->m_CustomData.StrMap().size() : 0,
            player && player->GetInStallState(), player ? player->m_PlayerTitleColor.size() : 0,
            monster ? monster->m_TemplateID : 0, monster ? monster->m_MonsterLevel : 0, role.m_Speed, attributes);
    }
    static std::map<uint64_t, std::string> Portraits()
    {
        std::map<uint64_t, std::string> all;
        for (const auto& [id, role] : Roles().Roles())
            if (id != kSelf)
                all[id] = Portrait(*role);
        return all;
    }
};

TEST_F(RoleHandlersTest, AMarketLivesAndASecondAfternoonIsLikeTheFirst)
{
    Managers::Scene()->IsMonsterTakeGrid = true;
    const auto play = [] {
        sample::Market market(200, 300);
        for (const AnyMessage& message : market.Show())
            Tell(message);
        size_t most = 0;
        for (int step = 0; step < 200; ++step) {
            for (const AnyMessage& message : market.Step())
                Tell(message);
            Pass(sample::Market::kStep);
            most = std::max(most, Roles().GetAllMonsters().size());
        }
        EXPECT_EQ(Roles().GetNearbyPlayers().size(), 200u);
        EXPECT_EQ(Roles().GetNpcList().size(), 11u);
        EXPECT_LE(most, 300u);
        return Portraits();
    };
    const auto first = play();
    int moved = 0, riding = 0, hurt = 0, dead = 0;
    for (const Player* const guest : Roles().GetNearbyPlayers()) {
        moved += guest->IsMoving();
        riding += guest->m_OnHorse;
    }
    for (const Monster* const creature : Roles().GetAllMonsters()) {
        hurt += creature->m_RoleProperty.Property[role_hp] < creature->m_RoleProperty.Property[role_max_hp];
        dead += creature->IsDead;
    }
    EXPECT_GT(moved, 20);
    EXPECT_GT(riding, 20);
    EXPECT_GT(hurt, 10);
    EXPECT_GT(dead, 0);
    for (const auto& [id, role] : Roles().Roles()) { // whom the way brought somewhere stands there
        if (id != kSelf && !role->IsMoving() && role->IsAlive()) {
            EXPECT_EQ(role->GetCurGridPos(), role->GetServerPos()) << Portrait(*role);
        }
    }

    ASSERT_TRUE(Go("field"));
    EXPECT_EQ(Roles().Roles().size(), 1u) << "only the player goes along";
    ASSERT_TRUE(Go("town"));
    const auto second = play();
    ASSERT_EQ(first.size(), second.size());
    for (const auto& [id, portrait] : first)
        ASSERT_EQ(second.at(id), portrait);
}

TEST_F(RoleHandlersTest, APlayerComesWithAllThatIsKnownOfHim)
{
    PlayerAppearNtf64 guest = Guest(100, 10, 10);
    guest.dir = 12; // only three bits count
    guest.buffs = {{5, 1, 60, 0}, {71, 1, 60, 0}};
    guest.stall = stall_state_ok;
    guest.stall_name = "旧灯笼";
    guest.equips = {{3, 9}, {site_shield, 33}};
    guest.custom = Custom({{"__camp", 2}, {"intimacy", 9}}, {{"_tc_", "#FF0000,#00FF00"}, {"配偶姓名", "芦花"}});
    Events();
    Player& player = Come(guest);
    EXPECT_EQ(Events(), "187 100 4; 14 100; ");
    EXPECT_EQ(int(player.GetDir()), 4);
    EXPECT_TRUE(player.HasBuff(5));
    EXPECT_EQ(player.m_StallName, "旧灯笼");
    EXPECT_EQ(player.GetCurStatus(), STATE_STALL);
    EXPECT_EQ(player.GetRoleCamp(), 2);
    EXPECT_EQ(player.m_RoleProperty.lover_name, "芦花");
    EXPECT_EQ(player.m_PlayerTitleColor.size(), 2u);
    EXPECT_EQ(player.m_RoleProperty.HairStyle, 7000u);

    guest = Guest(100, 20, 10); // seen anew
    guest.status = 1;
    EXPECT_EQ(&Come(guest), &player);
    EXPECT_EQ(Roles().GetNearbyPlayers().size(), 1u);
    EXPECT_TRUE(player.IsDead);
    EXPECT_FALSE(player.HasBuff(5));
    EXPECT_TRUE(player.m_PlayerTitleColor.empty());
    EXPECT_FALSE(player.GetInStallState());
    EXPECT_EQ(player.Tile, Town().ToClient({20, 10}));
    guest.status = 0;
    Come(guest);
    EXPECT_EQ(player.GetCurStatus(), STATE_IDLE);
    guest.status = 1;
    Come(guest);
    MoveNtf revived;
    revived.guid = 100;
    revived.type = move_rush;
    revived.dst_x = revived.dst_y = 30;
    Tell(revived);
    EXPECT_TRUE(player.IsAlive());
    EXPECT_EQ(player.GetCurGridPos(), Town().ToClient({30, 30}));
}

TEST_F(RoleHandlersTest, NamedValues)
{
    Player& guest = Come(Guest(100, 10, 10));
    Come(Guest(kSelf, 11, 10, "我"));
    Events();
    GameStatus::Instance().m_DefendLockState = false;
    TellCustom(100, Custom({{"set_lock_pwd", 0}}, {{"master_name", "老白"}}));
    TellCustom(100, Custom({}, {{"master_name", "闻溪"}}));
    EXPECT_EQ(Events(), "15; ") << "a master is an event once";
    EXPECT_EQ(guest.m_RoleProperty.master_name, "闻溪");
    EXPECT_FALSE(GameStatus::Instance().m_DefendLockState) << "another's lock";
    TellCustom(kSelf, Custom({{"set_lock_pwd", 0}}));
    EXPECT_TRUE(GameStatus::Instance().m_DefendLockState);

    TellCustom(100, Custom({{"shengwang", 3}}, {{"_na_", "第一行"}, {"_tc_", "RED,#00FF00"}}));
    TellCustom(100, Custom({}, {{"_na_", "上行\n下行"}}));
    EXPECT_EQ(guest.m_CustomLines.size(), 2u);
    EXPECT_EQ(guest.m_PlayerTitleColor.size(), 2u) << "nothing was said of them";
    EXPECT_EQ(guest.m_PrestigeData, 3);

    TellCustom(100, Custom({{"_p_wp_", 6001}}));
    EXPECT_EQ(guest.m_AvatarPartList[AVATAR_WEAP], 6001u);
    TellCustom(100, Custom({{"_p_wp_", 0}}));
    EXPECT_EQ(guest.m_AvatarPartList[AVATAR_WEAP], guest.m_RoleProperty.WeaponID);
    const Monster& crab = Come(Creature(1, 10, 10));
    TellCustom(crab.DBID, Custom({}, {{"_m_na_", "老壳"}}));
    EXPECT_EQ(crab.GetMonsterName(), "老壳");
    Roles().OnMonsterServantEx(crab.DBID, kSelf);
    Come(Creature(1, 10, 10));
    EXPECT_EQ(crab.GetMonsterName(), crab.GetMonsterDB()->Name) << "the server tells all of it anew";
    EXPECT_FALSE(crab.HasMaster());
    CUSTOM_INFO broken;
    broken.buf = {1, 2, 3};
    TellCustom(100, broken);
    TellCustom(Id(E_OBJ_MONSTER, 99), Custom({{"_m_bd_", 1}}));
}

TEST_F(RoleHandlersTest, WhoIsntThereYetIsAskedForNothing)
{
    Roles().OnExitGame();
    Tell(PlayerQueryNtf64());
    TellAttribute(0, role_level, 1);
    Tell(RoleAttrExtNtf());
    TellCustom(0, Custom({{"shengwang", 3}}));
}

TEST_F(RoleHandlersTest, NamedValuesOfItems)
{
    HandleItemMessages();
    ITEM_INFO_64 juice;
    juice.guid = Id(E_OBJ_ITEM, 5);
    juice.custom = Custom({{"kept", 1}, {"changed", 1}});
    GameItemData::Instance().AddTempItem(juice);
    ItemAppearNtf3 fallen;
    fallen.item_guid = juice.guid;
    Tell(fallen);
    TellCustom(juice.guid, Custom({{"changed", 2}, {"__item_color", 0x7F00FF00}}));
    CustomMap values;
    ASSERT_TRUE(values.Deserialize(GameItemData::Instance().GetItemInfoByID(juice.guid)->custom));
    EXPECT_EQ(values.GetInt("kept") * 10 + values.GetInt("changed"), 12);
    const auto& card = dynamic_cast<RoleItem&>(*Roles().FindRole(juice.guid));
    EXPECT_EQ(card.m_ItemNameColorFromAppearNtf, RDColor(0x7F00FF00));
    TellCustom(Id(E_OBJ_ITEM, 6), Custom({{"__item_color", 1}})); // nobody's
    GameItemData::Instance().DelTempItem(juice.guid);
}

TEST_F(RoleHandlersTest, Attributes)
{
    Player& guest = Come(Guest(100, 10, 10));
    Events();
    TellAttribute(100, role_hp, 40);
    TellAttribute(100, 699, 5);
    TellAttribute(100, 700, 5); // there is none
    EXPECT_EQ(Events(), "43 100 2 40; 43 100 699 5; ");
    EXPECT_EQ(guest.m_RoleProperty.Property[role_hp], 40);
    TellAttribute(Id(E_OBJ_NPC, 1), role_hp, 1);
    TellAttribute(999, role_hp, 1);

    AttrShowNtfEx64 hit;
    hit.actor = kSelf;
    hit.target = 100;
    hit.skill_id = 25;
    hit.target_hp_ref = -30;
    hit.target_hp = 10;
    Tell(hit);
    EXPECT_EQ(guest.m_RoleProperty.Property[role_hp], 40) << "the blow isn't seen yet";
    Pass(640);
    EXPECT_EQ(guest.m_RoleProperty.Property[role_hp], 10);
    Tell(hit);
    TellAttribute(100, role_hp, 90); // newer than the blow
    Pass(640);
    EXPECT_EQ(guest.m_RoleProperty.Property[role_hp], 90);

    RoleAttrExtNtf money;
    money.player_guid = kSelf;
    money.attr_name = {role_gold, 9};
    money.attr_value = {5'000'000'000, 1};
    Events();
    Tell(money);
    EXPECT_EQ(Events(), "99 7 4 5000000000; ");
}

TEST_F(RoleHandlersTest, AttributesOfAnySizeStayNumbers)
{
    for (const int64_t value : {std::numeric_limits<int64_t>::min(), std::numeric_limits<int64_t>::max(),
                                int64_t(std::numeric_limits<int32_t>::max())}) {
        for (uint16_t name = 0; name < role_attr_max; ++name)
            TellAttribute(kSelf, name, value);
        Me().SetPlayerWalk(true);
        EXPECT_GE(Me().m_CurPlayerMoveSpeed, 0) << value;
        EXPECT_LE(Me().Job() + Me().Gender(), 2 * 255) << value;
    }
}

TEST_F(RoleHandlersTest, TheChatKeepsWhereGreatOnesAre)
{
    MonsterDBMgr::Instance().Get(kTurtle)->Announce = true;
    Come(Guest(kSelf, 10, 10, "我"));
    CloudMode::CloudUnRenderImages = false; // else nobody reads it
    Tell(Creature(1, 12, 10, kTurtle));
    CloudMode::CloudUnRenderImages = true;
    const auto& said = ChatDataMgr::Instance().GetChatRecords();
    ASSERT_FALSE(said.empty());
    EXPECT_THAT(said.back()->text, HasSubstr("沉钟龟(12, 10) →"));

    ItemDB row;
    row.Id = 1;
    row.Name = "红莲汁";
    ItemDBMgr::Instance().Add(u16(1), row);
    DroppedItems::m_HighLevelItemMap[1] = true;
    ItemAppearNtf3 fallen;
    fallen.item_guid = Id(E_OBJ_ITEM, 5);
    fallen.template_id = 1;
    fallen.dst_x = 10;
    fallen.dst_y = 14;
    CloudMode::CloudUnRenderImages = false;
    Tell(fallen);
    CloudMode::CloudUnRenderImages = true;
    EXPECT_THAT(said.back()->text, HasSubstr("红莲汁(10,14)↓"));
    DroppedItems::m_HighLevelItemMap.clear();
    ItemDBMgr::Instance().Clear();
}

TEST_F(RoleHandlersTest, TheHeroCompanion)
{
    const uint64_t hero = Id(E_OBJ_DUMMY, 1), other = Id(E_OBJ_DUMMY, 2);
    const auto create = [](uint64_t id) {
        HeroCreateNtf ntf;
        ntf.dummy_guid = id;
        Tell(ntf);
    };
    const auto destroy = [](uint64_t id) {
        HeroDestroyNtf ntf;
        ntf.dummy_guid = id;
        Tell(ntf);
    };
    create(hero);
    EXPECT_EQ(Roles().GetPlayerHeroGUID(), hero);
    destroy(hero); // never came into view
    EXPECT_EQ(Roles().GetPlayerHeroGUID(), 0u);
    create(hero);
    PlayerAppearNtf64 look = Guest(hero, 10, 10, "阿苇");
    EXPECT_EQ(Come(look).RoleType(), eRoleType::PlayerHero);
    Come(Creature(1, 12, 10));
    ASSERT_TRUE(Go("field"));
    EXPECT_EQ(Roles().Roles().size(), 2u) << "the player and the hero";
    create(other); // in the first one's place
    EXPECT_EQ(Roles().FindRole(hero), nullptr);
    look.player_guid = other;
    Come(look);
    Vanish(other); // out of view, not gone
    EXPECT_TRUE(Roles().FindRole(other));
    Events();
    destroy(other);
    EXPECT_EQ(Roles().FindRole(other), nullptr);
    EXPECT_EQ(Events(), fmt::format("71 {}; ", other));
    Pass(40);
}

TEST_F(RoleHandlersTest, ScriptsHearOnlyOfThePlayersOwnNewSkills)
{
    HandleSkillMessages();
    SkillDB row;
    row.Id = row.Linkage = 60;
    SkillDBMgr::Instance().Add(row.Id, row);
    const uint64_t hero = Id(E_OBJ_DUMMY, 1);
    Tell(HeroCreateNtf{hero});
    Come(Guest(hero, 10, 10, "阿苇"));
    SkillAddAck2 learned;
    learned.info.push_back({.id = 60});
    SetCounts(learned);
    Buffer frame;
    AppendFrame(learned, frame);
    Events();
    Modules::Net()->HandleDummyPkg(Bytes(frame).subspan(sizeof(u32))); // his package has no length inside
    EXPECT_EQ(Events(), "");
    Tell(learned);
    EXPECT_EQ(Events(), fmt::format("{} 60; ", int(LUA_EVENT_ONADDSKILL)));
}

TEST_F(RoleHandlersTest, WhatTheHeroSeesGoesToHisLists)
{
    Roles().OnMonsterAppear({.GuiID = Id(E_OBJ_MONSTER, 1), .MonsterID = kCrab}, true);
    EXPECT_TRUE(Roles().GetMonster(Id(E_OBJ_MONSTER, 1), true));
    EXPECT_FALSE(Roles().GetMonster(Id(E_OBJ_MONSTER, 1), false));
    Come(Creature(1, 10, 10)); // now the player sees it too
    Vanish(Id(E_OBJ_MONSTER, 1));
    EXPECT_EQ(Roles().FindRole(Id(E_OBJ_MONSTER, 1)), nullptr);
    Roles().OnMonsterAppear({.GuiID = Id(E_OBJ_MONSTER, 2), .MonsterID = kCrab}, true);
    Roles().ClearSceneObj();
    EXPECT_EQ(Roles().Roles().size(), 1u);
}

TEST_F(RoleHandlersTest, TheFamilyOfAPlayer)
{
    HandleFamilyMessages();
    Come(Guest(kSelf, 10, 10, "我"));
    PlayerFamilyChangeNtf ntf;
    ntf.player_guid = kSelf;
    ntf.family_name = "守灯人";
    Events();
    Tell(ntf);
    EXPECT_EQ(Me().m_RoleProperty.family_name, "守灯人");
    EXPECT_EQ(Events(), "20; 17; ");
    ntf.family_name.clear();
    ntf.castle_name = "石灯门";
    Tell(ntf);
    EXPECT_EQ(Events(), "19; 18; ");
}

TEST_F(RoleHandlersTest, ScriptsHearOfThePlayersBuffs)
{
    Come(Guest(kSelf, 10, 10, "我"));
    Events();
    BuffAddAck ack;
    ack.role_guid = kSelf;
    ack.info = {{5, 1, 60, 0}};
    Tell(ack);
    EXPECT_EQ(Events(), "75 5 60; 13 5; ");
    BuffDestroyAck end;
    end.role_guid = kSelf;
    end.id = 5;
    Tell(end);
    EXPECT_EQ(Events(), "76 5; ");
}

TEST_F(RoleHandlersTest, ScriptsOfBuffsMayFail)
{
    BuffDB row;
    row.Id = 5;
    row.ClientShow = true;
    row.BuffAddScript = "Breaks";
    BuffDBMgr::Instance().Add(uint16_t(5), row);
    LuaState::DoString("function Breaks() error('no') end", "test");
    BuffAddAck ack;
    ack.role_guid = Come(Guest(100, 10, 10)).DBID;
    ack.info = {{5, 1, 60, 0}, {6, 1, 60, 0}};
    Tell(ack);
    EXPECT_TRUE(Roles().GetPlayerByGuid(100)->HasBuff(6));
}

TEST_F(RoleHandlersTest, SomeRefusalsAreSeenInTheWorld)
{
    HandleRefusals();
    ItemDB row;
    row.Id = 1;
    row.Name = "红莲汁";
    ItemDBMgr::Instance().Add(u16(1), row);
    ITEM_INFO_64 juice;
    juice.guid = Id(E_OBJ_ITEM, 5);
    juice.id = 1;
    GameItemData::Instance().AddTempItem(juice);
    CloudMode::CloudUnRenderImages = false; // else nobody reads it
    Tell(ErrorAck{ERR_ITEM_USEZEROAUTODEL, juice.guid, ""});
    CloudMode::CloudUnRenderImages = true;
    const auto& said = ChatDataMgr::Instance().GetChatRecords();
    ASSERT_FALSE(said.empty());
    EXPECT_EQ(said.back()->text, "[红莲汁]次数用尽，已消失");
    ItemDBMgr::Instance().Clear();

    Role& guest = Come(Guest(100, 10, 10));
    Tell(ErrorAck{ERR_SKILL_REPEL_COLLIDE, 100, ""});
    EXPECT_NE(guest.GetCurStatus(), STATE_RUSH) << "unless the scripts want it";
    LuaManager::Instance().SetLuaGlobal("RushSkillFailedShake", true);
    Tell(ErrorAck{ERR_SKILL_REPEL_COLLIDE, 100, ""});
    EXPECT_EQ(guest.GetCurStatus(), STATE_RUSH);
}

} // namespace

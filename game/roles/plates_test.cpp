// What stands over whose head, and in which colour.
#include "game/data/quest_tables.h"
#include "game/gui/testing/system_font.h"
#include "game/handlers/chat_handlers.h"
#include "game/index/resource_index.h"
#include "game/protocol/dialog_messages.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_plate.h"
#include "game/roles/testing/test_town.h"
#include "game/settings/basic_setting.h"
#include "game/stores/family_data.h"

#include <gmock/gmock.h>

using namespace protocol;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

namespace {

class PlatesTest : public testing::Test, public TestTown {
protected:
    PlatesTest()
    {
        KnowSystemFont();
        CloudMode::CloudUnRenderImages = false;
        GameStatus::Instance().m_IsEnterGame = true;
        LuaState::DoString("LuaGlobal.RoleFontName = 'system' LuaGlobal.PlayerTextPosType = 1", "test");
        Roles().InitStaticVarsByLua();
        Switch(SHOWPLAYERNAME, true);
        Switch(SHOWALIAS, true);
        Switch(SHOWFAMILYNAME, true);
        Switch(SHOWHPIMAGE, true);
        Switch(HURTIMAGE, true);
        Switch(HIDEHP, false);
        Come(Guest(kSelf, 30, 30, "我"));
    }
    ~PlatesTest() override { GameStatus::Instance().m_IsEnterGame = false; }

    static void Switch(int setting, bool on) { GameBasicConfigDataPool::Instance().Turn(setting, on, false); }

    static std::vector<std::string> Texts(const Role& role)
    {
        for (int i = 0; i < 3; ++i)
            Frame();
        std::vector<std::string> texts;
        if (role.ShownPlate() && role.ShownPlate()->m_pName.GetVisibleM())
            for (const std::string_view text : role.ShownPlate()->m_pName.Texts())
                texts.emplace_back(text);
        return texts;
    }
};

TEST_F(PlatesTest, LinesAroundANameComeAndGo)
{
    Player& guest = Come(Guest(100, 32, 30));
    EXPECT_THAT(Texts(guest), UnorderedElementsAre("小棠"));
    guest.m_RoleProperty.family_name = "守灯人";
    guest.SetCastleName("石灯门&沉钟渡");
    guest.m_RoleProperty.alias = "提灯的";
    guest.m_TextNearName = "★";
    EXPECT_THAT(Texts(guest), UnorderedElementsAre("守灯人(石灯门,沉钟渡)", "小棠", "提灯的", "★"));
    Switch(SHOWALIAS, false);
    EXPECT_THAT(Texts(guest), UnorderedElementsAre("守灯人(石灯门,沉钟渡)", "小棠", "★"));
    Roles().SetCurSelect(&guest); // then all of it is shown
    EXPECT_EQ(Texts(guest).size(), 4u);
    Roles().SetCurSelect(nullptr);
    Switch(SHOWPLAYERNAME, false);
    EXPECT_THAT(Texts(guest), UnorderedElementsAre("守灯人(石灯门,沉钟渡)"));
    Switch(SHOWPLAYERNAME, true);

    guest.UpdatePlayerCustomNames("第一行\n第二#IMAGE1907700000#行");
    Roles().SetCurSelect(&guest);
    EXPECT_THAT(Texts(guest), testing::IsSupersetOf({"第一行", "第二", "行"}));
    Vanish(100);
    Frame();
    EXPECT_THAT(Texts(Come(Guest(101, 32, 30, "老白"))), UnorderedElementsAre("老白")) << "nothing of the last life";
}

TEST_F(PlatesTest, FurtherLinesHaveWordsAndPictures)
{
    GUIAtlas picture;
    picture.Name = 1234, picture.Width = 20, picture.Height = 44;
    GUIAtlasDataPool::Instance().Add(picture.Name, picture);
    PlayerNames names;
    names.UpdatePlayerCustomNames("#IMAGE1234#灯主\n\n守灯人#IMAGE");
    GUIAtlasDataPool::Instance().Remove(picture.Name);
    const auto& lines = names.m_CustomLines;
    ASSERT_EQ(lines.size(), 2u);
    ASSERT_EQ(lines[0].size(), 2u);
    EXPECT_EQ(lines[0][0].image, 1234);
    EXPECT_EQ(lines[0][1].text, "灯主");
    EXPECT_GT(lines[0][1].offsetY, lines[0][0].offsetY) << "the picture is higher";
    ASSERT_EQ(lines[1].size(), 1u);
    EXPECT_EQ(lines[1][0].text, "守灯人#IMAGE") << "without an end it is no picture";
}

TEST_F(PlatesTest, NamesInBracketsSayWhoseItIs)
{
    Player& guest = Come(Guest(100, 32, 30));
    const struct {
        const char *full, *name, *master, *filter;
    } cases[] = {{"阿澈", "阿澈", "", ""},
                 {"萤(小棠的英雄)", "萤", "小棠", "小棠的英雄"},
                 {"阿澈(一区)", "阿澈", "", "一区"},
                 {"(", "", "", ""}};
    for (const auto& [full, name, master, filter] : cases) {
        guest.m_RoleProperty.master_name.clear();
        guest.m_FilterName.clear();
        guest.SetName(full);
        EXPECT_EQ(guest.name(), name);
        EXPECT_EQ(guest.m_RoleProperty.master_name, master);
        EXPECT_EQ(guest.m_FilterName, filter);
    }
}

TEST_F(PlatesTest, ColoursTellFriendsFromFoes)
{
    Player& guest = Come(Guest(100, 32, 30));
    Me().m_RoleProperty.family_name = "守灯人";
    guest.m_RoleProperty.family_name = "晚归船";
    LuaState::DoString("LuaGlobal.RedPKData = 200 LuaGlobal.YellowPKData = 100", "test");
    Roles().InitStaticVarsByLua();
    FamilyDataMgr& families = FamilyDataMgr::Instance();
    const auto color = [&] {
        Pass(1100); // wars are looked at once a second
        return guest.m_PlayerNameColor.Color();
    };
    const uint32_t white = ColorUtility::COLOR_WHITE_CONST.Color();
    EXPECT_EQ(color(), white);
    guest.m_RoleProperty.Property[role_pk] = 150;
    EXPECT_EQ(color(), ColorUtility::COLOR_YELLOW.Color());
    guest.m_RoleProperty.Property[role_pk] = 201;
    EXPECT_EQ(color(), ColorUtility::SYS_FILLCOLOR.Color());

    families.OnRecv_FamilyWarNtf({.families = {{"晚归船"}}});
    const uint32_t enemy = color();
    families.OnRecv_FamilyAllyAck({.ally = {{5, "晚归船"}}});
    const uint32_t ally = color();
    EXPECT_NE(enemy, ColorUtility::SYS_FILLCOLOR.Color()) << "a war counts more than murders";
    EXPECT_NE(enemy, ally);
    families.Forget();

    guest.m_RoleProperty.Property[role_pk] = 0;
    guest.m_PlayerTitleColor = {RDColor(1, 2, 3, 255), RDColor(4, 5, 6, 255)};
    const uint32_t first = color();
    Pass(3000);
    EXPECT_NE(color(), first) << "it goes through the colours of his title";
    guest.m_IsForceNameColor = true;
    guest.m_ForceNameColor = RDColor(7, 7, 7, 255);
    EXPECT_EQ(color(), guest.m_ForceNameColor.Color());
}

TEST_F(PlatesTest, BarsShowWhoIsHurt)
{
    Player& guest = Come(Guest(100, 32, 30));
    Monster& crab = Come(Creature(1, 33, 30));
    const auto shown = [](const Role& role) {
        for (int i = 0; i < 3; ++i)
            Frame();
        return role.ShownPlate() && role.ShownPlate()->m_pHp.GetVisibleM() ? role.ShownPlate()->m_pHp.GetPercent() : -1;
    };
    EXPECT_EQ(shown(guest), -1);
    EXPECT_EQ(shown(crab), -1);
    guest.m_RoleProperty.Property[role_hp] = 40;
    crab.m_RoleProperty.Property[role_hp] = 15;
    EXPECT_EQ(shown(guest), 40);
    EXPECT_EQ(shown(crab), 25);
    Switch(HIDEHP, true);
    EXPECT_EQ(shown(guest), -1);
    Switch(HIDEHP, false);
    guest.m_RoleProperty.Property[role_hp] = 500; // more than there can be
    EXPECT_EQ(shown(guest), -1);
    Die(crab.DBID);
    EXPECT_EQ(shown(crab), -1);
}

TEST_F(PlatesTest, CreaturesAreNamedWhenItMatters)
{
    Monster &crab = Come(Creature(1, 33, 30)), &pet = Come(Creature(2, 34, 30));
    Switch(SHOWMONSTERNAME, true);
    EXPECT_THAT(Texts(crab), UnorderedElementsAre("泥壳蟹"));
    pet.SetMasterName("我");
    EXPECT_THAT(Texts(pet), UnorderedElementsAre("泥壳蟹(我)"));
    Switch(HIDEPETNAME, true);
    EXPECT_THAT(Texts(pet), UnorderedElementsAre()) << "the player's own too";
    Switch(HIDEPETNAME, false);
    crab.m_CustomMonsterName = "大\\n螃蟹";
    EXPECT_THAT(Texts(crab), UnorderedElementsAre("大", "螃蟹"));
    NPCAppearNtf smith;
    smith.npc_guid = Id(E_OBJ_NPC, 1);
    smith.template_id = kSmith;
    smith.name = "铁匠\\n顾三";
    smith.dst_x = smith.dst_y = 10;
    Tell(smith);
    EXPECT_THAT(Texts(*Roles().FindRole(smith.npc_guid)), UnorderedElementsAre("铁匠", "顾三"));
}

TEST_F(PlatesTest, TheServerLetsThemSpeak)
{
    HandleChatMessages();
    const Monster& crab = Come(Creature(1, 31, 30));
    Tell(RoleTalkNtf{crab.DBID, "咔嗒"});
    Tell(RoleTalkNtf{Id(E_OBJ_MONSTER, 2), "谁?"}); // nobody sees it
    Frame();
    ASSERT_TRUE(crab.ShownPlate() && crab.ShownPlate()->m_Talk.Bubble());
    EXPECT_EQ(crab.ShownPlate()->m_Talk.Bubble()->Texts(), std::vector<std::string_view>{"咔嗒"});
}

TEST_F(PlatesTest, NumbersWaitTheirTurnAndAreNeverTooMany)
{
    Player& guest = Come(Guest(100, 32, 30));
    for (int i = 0; i < 40; ++i)
        guest.BeAttack(0, -5, 0, i % 2, 25);
    Frame();
    EXPECT_EQ(guest.ShownPlate()->m_Hurt.List().size(), 30u);
    Pass(3000);
    EXPECT_THAT(guest.ShownPlate()->m_Hurt.List(), IsEmpty());
    Switch(HURTIMAGE, false);
    guest.BeAttack(0, -5, 0, 0, 25);
    EXPECT_THAT(guest.ShownPlate()->m_Hurt.List(), IsEmpty());
    Switch(HURTIMAGE, true);
}

} // namespace

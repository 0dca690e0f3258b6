/*
 * Runs the settings groups against real files: what a role chose must survive a restart, stay out
 * of other roles' records and fall back to templates or defaults where a file is damaged, short or
 * absent. Most tests follow one pattern: load a group, put a text in the place of its file, make
 * the group forget its record and look at what the next Get reads. A restart is played by EnterAs
 * or Reset. The pools and groups are shared by the whole program, so tests enter as roles of their
 * own or reset a group before they use it.
 */
#include "game/settings/audio_setting.h"
#include "game/settings/auto_chat_setting.h"
#include "game/settings/basic_setting.h"
#include "game/settings/battle_setting.h"
#include "game/settings/game_setting_parse.h"
#include "game/settings/graphics_setting.h"
#include "game/settings/item_classes.h"
#include "game/settings/item_setting.h"
#include "game/settings/protect_setting.h"
#include "game/settings/setting_data_ext.h"
#include "game/settings/trace_quest_setting.h"

#include "common/file.h"
#include "engine/core/world.h"
#include "game/data/item_tables.h"
#include "game/session/game_status.h"
#include "game/session/start_setting.h"
#include "game/settings/setting_templates.h"
#include "game/util/files/path_utility.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <set>

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

const GameSettingParse& Settings()
{
    return GameSettingParse::Instance();
}

// Leaving comes first: it resets the former role's groups, which writes what still waits and
// forgets the records. Entering again as the same role therefore reads its files anew, as after a
// restart.
void EnterAs(uint64_t role)
{
    Leave(Owner::Role);
    GameStatus::Instance().m_PlayerSelfID = role;
}

void SetItems(std::string_view rows)
{
    // FromXml answers with an empty text when it succeeds. A failed ASSERT leaves only this
    // helper, and the test that called it goes on.
    ASSERT_EQ(ItemDBMgr::Instance().FromXml(fmt::format("<root>{}</root>", rows)), "");
}

// Where a role's file stands, with its first copy written.
template <class Group>
std::string PathAfterFirstGet(Group& group)
{
    // Get binds the group to the role, without which Path would not name its folder. The write is
    // then forced, because one that still waited would later overwrite the text that a test puts
    // there.
    group.Get();
    SettingsFile::WriteChanged();
    return group.Path();
}

// Four rows, but item 2 has nothing beyond its name. The choices in ItemChoicesFollowTheItemTable
// run over the other three, in the order 1, 3, 4.
constexpr const char* kThreeItems =
    "<content Id='1' Name='红莲汁' WhetherShowinHack='1' WhetherPick='1'/><content Id='2' Name='蟹壳'/>"
    "<content Id='3' Name='蛾粉' WhetherShowinHack='1' WhetherShowinEarth='1'/>"
    "<content Id='4' Name='铁桨' WhetherShowinHack='1' WhetherAcuraTip='1'/>";

} // namespace

TEST(Settings, RolesKeepTheirOwnOverARestart)
{
    EnterAs(0);
    EXPECT_FALSE(Settings().GetGameBattleSettingData());
    EXPECT_FALSE(Settings().GetGameProtectSettingData());
    EXPECT_FALSE(Settings().GetGameSettingDataExt());
    // Without a record Save queues nothing, so the forced write has no file to make.
    Settings().SaveGameBattleSettingData();
    SettingsFile::WriteChanged();
    EXPECT_FALSE(std::filesystem::exists(GameBattleConfigDataPool::Instance().Path())) << "nobody's choice";

    EnterAs(11);
    Settings().GetGameBattleSettingData()->SetRedGreenState(3);
    Settings().GetGameBattleSettingData()->m_AutoLockSKillList = {46, 75};
    Settings().SaveGameBattleSettingData();
    Settings().GetGameProtectSettingData()->m_HPData[2] = 77;
    Settings().SaveGameProtectSettingData();
    Settings().GetHeroProtectSettingData()->m_CheckData[9] = true;
    Settings().SaveHeroProtectSettingData();
    // The "<" has to be escaped in the XML, or the file could not be read back.
    Settings().GetGameAutoChatSetting()->m_ChatWord2 = "收狐尾草 <3";
    Settings().SaveGameAutoChatSetting();
    Settings().GetGameTraceQuestSetting()->m_CancelTraceList = {5, -1};
    Settings().SaveGameTraceQuestSetting();
    Settings().GetGameSettingDataExt()->m_BattleSettingData.SkillLockTargetList[46] = true;
    Settings().SaveGameSettingDataExt();

    // No frame has ended since the saves. Leaving writes them, and to role 11's folder, because a
    // group remembers the role that it was loaded for.
    EnterAs(12); // before the frame ends
    EXPECT_EQ(Settings().GetGameBattleSettingData()->GetRedGreenState(), 0);
    // What a role without a file of its own begins with, not the 77 that the shared record held a
    // moment ago.
    EXPECT_EQ(Settings().GetGameProtectSettingData()->m_HPData[2], 500);
    EXPECT_FALSE(Settings().GetHeroProtectSettingData()->m_CheckData[9]);
    EXPECT_EQ(Settings().GetGameAutoChatSetting()->m_ChatWord2, "");
    EXPECT_THAT(Settings().GetGameTraceQuestSetting()->m_CancelTraceList, ElementsAre());
    EXPECT_TRUE(Settings().GetGameSettingDataExt()->m_BattleSettingData.SkillLockTargetList.empty());

    // The records were filled with role 12's values in between, so what is seen now can only come
    // from the files of role 11.
    EnterAs(11);
    EXPECT_EQ(Settings().GetGameBattleSettingData()->GetRedGreenState(), 3);
    EXPECT_THAT(Settings().GetGameBattleSettingData()->m_AutoLockSKillList, ElementsAre(46, 75));
    EXPECT_EQ(Settings().GetGameProtectSettingData()->m_HPData[2], 77);
    EXPECT_TRUE(Settings().GetHeroProtectSettingData()->m_CheckData[9]);
    EXPECT_EQ(Settings().GetGameAutoChatSetting()->m_ChatWord2, "收狐尾草 <3");
    EXPECT_THAT(Settings().GetGameTraceQuestSetting()->m_CancelTraceList, ElementsAre(5, -1));
    EXPECT_TRUE(Settings().GetGameSettingDataExt()->m_BattleSettingData.SkillLockTargetList[46]);
}

TEST(Settings, ADamagedFileIsKeptAsideAndTheTemplateHolds)
{
    // Only m_nBGMVol is named, so the 31 shows that the template was used, and the 80 expected
    // below shows what becomes of a value that it lacks.
    ASSERT_EQ(GameAudioSettingDataPool::Instance().FromXml(
                  "<root><class><group name='AudioSetting'><data name='m_nBGMVol' value='31'/></group></class></root>"),
              "");
    GameAudioConfigDataPool& audio = GameAudioConfigDataPool::Instance();
    struct Case {
        const char *text, *what;
        bool isKept;
    };
    // The first two texts can't be read and are set aside. The last is sound XML that merely has
    // no row, so the template is used but no copy is kept.
    for (const auto& [text, what, isKept] :
         {Case{"<root><class", "cut off", true}, Case{"", "empty", true}, Case{"<root/>", "without a record", false}}) {
        // Before the file is replaced: Reset first writes what may still wait, which would
        // otherwise overwrite the text of this case.
        audio.Reset();
        ASSERT_TRUE(common::ReplaceFile(audio.Path(), text));
        // Removes the copy of an earlier case or run, so that the last check speaks of this text
        // alone.
        std::filesystem::remove(audio.Path() + ".damaged");
        EXPECT_EQ(audio.Get()->m_nBGMVol, 31) << what;
        EXPECT_EQ(audio.Get()->m_nSEVol, 80) << what;
        EXPECT_EQ(std::filesystem::exists(audio.Path() + ".damaged"), isKept) << what;
    }
    audio.Get()->m_nBGMVol = 32;
    audio.Save();
    // No frame runs here; Reset itself writes the waiting change before it forgets the record, and
    // the next Get finds 32 in the file.
    audio.Reset();
    EXPECT_EQ(audio.Get()->m_nBGMVol, 32);
}

TEST(Settings, AFileIsWrittenOnceAtTheEndOfTheFrame)
{
    GameBasicConfigDataPool& basic = GameBasicConfigDataPool::Instance();
    basic.Get();
    const std::string folder = std::filesystem::path(basic.Path()).parent_path();
    // Takes away a file from before, so that its existence tells whether something was written.
    std::filesystem::remove(basic.Path());
    for (int i = 0; i < 1000; ++i) {
        // On for even i and off for odd, so each round changes the switch, and still no round may
        // touch the file.
        basic.Turn(HURTIMAGE, i % 2 == 0, true);
        ASSERT_FALSE(std::filesystem::exists(basic.Path()));
    }
    // The frame reaches its Present step, where WriteChanged runs.
    engine::World::The().Frame();
    ASSERT_TRUE(std::filesystem::exists(basic.Path()));
    // With the file gone, a needless second write would show after the next frame.
    std::filesystem::remove(basic.Path());
    engine::World::The().Frame();
    EXPECT_FALSE(std::filesystem::exists(basic.Path())) << "nothing changed since";
}

TEST(Settings, BattleSettingsOfOtherLengthsAreTaken)
{
    std::string flags;
    // Odd places are on and even ones off, with "no" standing for off. So 98 must come out false
    // and 99 true, although the text goes on to 119.
    for (int i = 0; i < 120; ++i)
        flags += fmt::format("<vec value='{}'/>", i % 2 ? "True" : "no");
    EnterAs(21);
    ASSERT_TRUE(
        common::ReplaceFile(PathAfterFirstGet(GameBattleConfigDataPool::Instance()),
                            "<root><class><group name='GameBattleSettingData'><data name='m_DelayTime' value='2500'/>"
                            "<data name='m_BattleSettingData'>" +
                                flags + "</data></group></class></root>"));
    // Entering a second time drops the record that PathAfterFirstGet loaded; without it Get would
    // answer from memory and never see the new text.
    EnterAs(21);
    const GameBattleSettingData* battle = Settings().GetGameBattleSettingData();
    EXPECT_EQ(battle->m_DelayTime, 2500);
    EXPECT_FALSE(battle->m_BattleSettingData[98]);
    EXPECT_TRUE(battle->m_BattleSettingData[99]);
}

TEST(Settings, PotionRowsAreFilledUp)
{
    EnterAs(31);
    ASSERT_TRUE(
        common::ReplaceFile(PathAfterFirstGet(GameProtectConfigDataPool::Instance()),
                            "<root><class><group name='ProtectData'><data name='m_HPData'><vec value='9'/></data>"
                            "<data name='m_Combox1ItemID'><vec value='7'/><vec value='8'/></data>"
                            "<data name='m_SelectDataIndex'><vec value='0'/><vec value='1'/><vec "
                            "value='-1'/></data></group></class></root>"));
    EnterAs(31);
    GameProtectSettingData* protect = Settings().GetGameProtectSettingData();
    // The 9 from the file keeps its place, and the nine missing rows are filled with 500.
    EXPECT_THAT(protect->m_HPData, ElementsAre(9, 500, 500, 500, 500, 500, 500, 500, 500, 500));
    EXPECT_EQ(protect->m_DelayTime[9], 5000);
    EXPECT_EQ(protect->ChosenItem(0), 0u) << "nothing is offered";
    // Index 1 into the offered 7 and 8 gives 8. The index -1 of the next row means that nothing is
    // chosen, and the answer is 0.
    EXPECT_EQ(protect->ChosenItem(1), 8u);
    EXPECT_EQ(protect->ChosenItem(2), 0u);
}

TEST(Settings, SwitchesByNumber)
{
    EnterAs(0);
    // This switch is kept with a role, so without one there is no answer, which is different from
    // an answer of off.
    EXPECT_EQ(Settings().GetSwitch(2001), std::nullopt);
    EnterAs(41);
    // Numbers at the edges of what is known: 99 but not 100, 103 but not 104, 2001 but neither of
    // its neighbours, and 3001 and 3012 but not 3000 or 3013.
    for (const int id : {0, 3, 99, 101, 103, 2001, 3001, 3011, 3012}) {
        EXPECT_EQ(Settings().GetSwitch(id), false) << id;
        Settings().TurnSwitch(id, true);
        EXPECT_EQ(Settings().GetSwitch(id), true) << id;
        Settings().TurnSwitch(id, false);
    }
    for (const int id : {-5, 100, 104, 1000, 2000, 2002, 3000, 3013, 4000}) {
        // Turning an unknown number must pass without harm, and it stays unknown afterwards.
        Settings().TurnSwitch(id, true);
        EXPECT_EQ(Settings().GetSwitch(id), std::nullopt) << id;
    }
    // A second stick needs a first one that stays in its place.
    Settings().TurnSwitch(SHOWTWOROCKER, true);
    EXPECT_EQ(Settings().GetSwitch(FIXEDROCKER), true);
    // The tie works both ways: turning on the second stick fixed the first, and freeing the first
    // now takes the second away.
    Settings().TurnSwitch(FIXEDROCKER, false);
    EXPECT_EQ(Settings().GetSwitch(SHOWTWOROCKER), false);
}

TEST(Settings, NumbersOfThePictureTakeEffectWithItsSwitches)
{
    GameGraphicsQualityConfigDataPool& graphics = GameGraphicsQualityConfigDataPool::Instance();
    std::vector<float> applied;
    // Fills the door for as long as this object lives, so that ApplyStored calls the function here
    // with the stored record.
    const DoorFilled<void(const GameGraphicsQualitySettingData&)> apply(
        GameGraphicsQualityConfigDataPool::ApplyNumbers, [&](const GameGraphicsQualitySettingData& stored) {
            // The number of players is made a float so that both values fit into one list. 7 and
            // 0.5 are exact as floats, so they can be compared for equality.
            applied = {float(stored.m_PlayerMaxNum), stored.m_Brightness};
        });
    graphics.Get()->m_PlayerMaxNum = 7;
    graphics.Get()->m_Brightness = 0.5f;
    graphics.ApplyStored();
    EXPECT_THAT(applied, ElementsAre(7, 0.5f));
}

TEST(Settings, ExtensionTakesWhatTheTextHas)
{
    GameSettingDataExt ext;
    // The 5 is no boolean and leaves the second switch off, and the fourth entry goes beyond the
    // three defaults. The battle part has no list, so its single default stays. Of the skills only
    // 46 counts: x is no number, and the 1 for 47 is no boolean.
    EXPECT_TRUE(ext.LoadFromString(R"({"basic_setting":{"setting_bool_list":[true,5,true,true]},
        "battle_setting":{"skill_lock_Target_list":{"46":true,"x":true,"47":1}}})"));
    EXPECT_THAT(ext.m_BasicSettingData.SettingList, ElementsAre(true, false, true, true));
    EXPECT_THAT(ext.m_BattleSettingData.SettingList, ElementsAre(false));
    EXPECT_THAT(ext.m_BattleSettingData.SkillLockTargetList, ElementsAre(std::pair(46, true)));
    GameSettingDataExt again;
    // Reading the saved text into a fresh record and saving again must give the same text, so
    // nothing is lost on the way.
    EXPECT_TRUE(again.LoadFromString(ext.SaveToString()));
    EXPECT_EQ(again.SaveToString(), ext.SaveToString());
    for (const char* text : {"", "null", "{", "[1"})
        EXPECT_FALSE(ext.LoadFromString(text)) << text;
    // Sound JSON without either part: it is accepted and changes nothing.
    EXPECT_TRUE(ext.LoadFromString("[]"));
}

TEST(Settings, ItemChoicesFollowTheItemTable)
{
    GameItemConfigDataPool& group = GameItemConfigDataPool::Instance();
    const auto read = [&](std::string_view choices) {
        // Reset before the file is replaced, so that a waiting write can't cover the new text and
        // Get has to read it.
        group.Reset();
        common::ReplaceFile(
            group.Path(),
            fmt::format("<root><class><group name='GameItemSettingData'><data name='m_CheckInfo'>{}</data>"
                        "<data name='m_Auto' value='False'/><data name='m_Gold' value='False'/>"
                        "<data name='m_ItemColor' value='|255|'/></group></class></root>",
                        choices));
        return group.Get();
    };
    // The maps may also hold items that are off, so only those that are on are gathered. The set
    // sorts them, as ElementsAre needs a fixed order.
    const auto chosen = [](const std::unordered_map<uint32_t, bool>& map) {
        std::set<uint32_t> ids;
        for (const auto& [id, isOn] : map)
            if (isOn)
                ids.insert(id);
        return ids;
    };
    SetItems("");
    read("<vec value='1|0|1'/>");
    EXPECT_TRUE(DroppedItems::m_ShowNameMap.empty()) << "nobody knows the items yet";

    SetItems(kThreeItems);
    // Each text is for one item, in the order 1, 3, 4, and its parts stand for high level, picked
    // up and name shown. So "0|1|1" has item 3 picked up and its name shown. "0|0" is a part
    // short, and item 4 goes by its WhetherAcuraTip.
    const GameItemSettingData* items = read("<vec value='1|0|1'/><vec value='0|1|1'/><vec value='0|0'/>");
    // True although the file says False, while m_Gold below keeps the False of the file.
    EXPECT_TRUE(items->m_Auto);
    EXPECT_FALSE(items->m_Gold);
    EXPECT_THAT(chosen(DroppedItems::m_HighLevelItemMap), ElementsAre(1, 4)) << "the last as the table says";
    EXPECT_THAT(chosen(DroppedItems::m_AutoPickNameMap), ElementsAre(3));
    EXPECT_THAT(chosen(DroppedItems::m_ShowNameMap), ElementsAre(1, 3));
    // Of "|255|" only the middle part has a number; the empty parts put no colour into the map.
    EXPECT_THAT(DroppedItems::m_ItemDropColorMap, ElementsAre(std::pair(DROP_AUTO_PICK, 255u)));

    // Two choices for three items can't be matched, so they are dropped as a whole. Item 1 falls
    // back to its WhetherPick and gives "0|1|0".
    items = read("<vec value='1|0|1'/><vec value='0|1|1'/>");
    EXPECT_THAT(items->m_CheckInfo, ElementsAre("0|1|0", "0|0|1", "1|0|0")) << "the table has changed since";
    EXPECT_THAT(chosen(DroppedItems::m_AutoPickNameMap), ElementsAre(1));
}

TEST(Settings, ClassesOfItemsDecide)
{
    SetItems(kThreeItems);
    // The first class turns picking up off, and the second names no switches. Item 1 is in both
    // classes, 3 only in the first, 4 in none, and 9 is missing from the item table.
    ASSERT_EQ(GameItemSettingData2Pool::Instance().FromXml(
                  "<root><classify name='药' auto_pickup='False'/><classify name='料'/>"
                  "<item id='1' classify='药|料'/><item id='3' classify='药'/><item id='4' classify=''/>"
                  "<item id='9' classify='料'/></root>"),
              "");
    EnterAs(51);
    GameItemSettingData2* rules = Settings().GetGameItemSettingData2();
    EXPECT_TRUE(rules->GetItemAttribute(1, E_AUTO_PICKUP)) << "one class is enough";
    EXPECT_FALSE(rules->GetItemAttribute(3, E_AUTO_PICKUP));
    EXPECT_TRUE(rules->GetItemAttribute(3, E_SHOW_NAME));
    EXPECT_FALSE(rules->GetItemAttribute(4, E_SHOW_NAME)) << "in no class";
    EXPECT_TRUE(rules->GetItemAttribute(2, E_AUTO_PICKUP)) << "without a rule";
    EXPECT_FALSE(rules->GetItemAttribute(0, E_SHOW_NAME));
    EXPECT_FALSE(rules->GetItemConfig(9)) << "no such item";

    // Three kinds of change: the switches of a class, the switches of one item and the members of
    // a class. Item 1 is not among the new members of the second class, so only the first is left
    // to it.
    rules->SetClassificationInfo("药", true, true, true);
    rules->SetItemInfo(1, false, true, true);
    rules->SetClassificationItems("料", {3, 9});
    EXPECT_THAT(rules->GetItemConfig(1)->m_ClassifyList, ElementsAre("药"));
    rules->SetClassificationInfo("新", true, true, true);
    // Taken after the changes, so that the bytes can be held against the file further down.
    const std::string bytes = GameItemConfigData2Pool::Instance().ToBytes();
    Settings().SaveGameItemSettingData2();

    // Classes and members are the template's again, the switches stay.
    const auto expectKept = [](const GameItemSettingData2& kept) {
        EXPECT_THAT(kept.m_ClassificationIdxList, ElementsAre("药", "料"));
        // Still on through the class's changed switch, for the template has it off. Item 1 below
        // keeps the switches that were set for it alone.
        EXPECT_TRUE(kept.GetItemAttribute(3, E_AUTO_PICKUP));
        EXPECT_FALSE(kept.GetItemAttribute(1, E_SHOW_NAME));
        EXPECT_EQ(kept.GetItemConfig(1)->GetString(), "1,红莲汁,0,1,1");
        EXPECT_THAT(kept.GetItemConfig(1)->m_ClassifyList, ElementsAre("药", "料"));
    };
    EnterAs(51);
    expectKept(*Settings().GetGameItemSettingData2());
    // A role without choices of its own sees the template, where the name of item 1 is shown.
    EnterAs(52);
    EXPECT_TRUE(Settings().GetGameItemSettingData2()->GetItemAttribute(1, E_SHOW_NAME));
    // Cuts the bytes at each length short of the full one, from none to one byte less; none of
    // these may be taken.
    for (size_t length = 0; length < bytes.size(); ++length)
        EXPECT_FALSE(GameItemConfigData2Pool::Instance().FromBytes(std::string_view(bytes).substr(0, length)));
    // The full bytes carry role 51's choices into role 52's record, and the same checks hold as
    // after reading the file.
    EXPECT_TRUE(GameItemConfigData2Pool::Instance().FromBytes(bytes));
    expectKept(*Settings().GetGameItemSettingData2());
}

TEST(Settings, WhatThePortalWritesBeforeAStartHoldsAndLosesNothingElse)
{
    const auto start = [](int screen) -> GameStartSetting& {
        // EXPECT and not ASSERT, because ASSERT returns without a value and this function has to
        // return a setting.
        EXPECT_TRUE(common::ReplaceFile(
            PathUtility::GetResource3DPath("Setting/GameStartSetting.xml"),
            fmt::format("<root><class><group><data name='m_ScreenSizeIndex' value='{}'/><data name='m_Package' "
                        "value='com.trova.veltor'/></group></class></root>",
                        screen)));
        // Both the table that the portal wrote and the player's own record are dropped, so that
        // they are read anew as at a start.
        GameStartSettingDataPool::Instance().Clear();
        GameStartConfigDataPool::Instance().Clear();
        return Settings().GetGameStartSetting();
    };
    GameStartSetting& first = start(3);
    EXPECT_EQ(first.m_ScreenSizeIndex, 3);
    first.m_LoginName = "achen";
    first.m_UseSkinFrame = false;
    Settings().SaveGameStartSetting();
    // The second start brings 5 from the portal's file, while the name and the skin switch, which
    // that file doesn't mention, come from what was saved.
    const GameStartSetting& second = start(5);
    EXPECT_EQ(second.m_ScreenSizeIndex, 5);
    EXPECT_EQ(second.m_LoginName, "achen");
    EXPECT_FALSE(second.m_UseSkinFrame);
}

// The forge: what lies in its cells is what the server is asked to change, and whatever it answers, nothing stays
// locked.
#include "game/gui/testing/open_box.h"
#include "game/gui/testing/window_looks.h"
#include "game/gui/testing/window_test.h"
#include "game/net/sent_watch.h"
#include "game/roles/testing/test_town.h"

#include "game/data/item_tables.h"
#include "game/data/language_texts.h"
#include "game/data/skill_tables.h"
#include "game/gui/gui_form_manager.h"
#include "game/player/player_self.h"
#include "game/protocol/form_messages.h"
#include "game/protocol/item_extension.h"
#include "game/protocol/role_messages.h"
#include "game/stores/forge_forms.h"
#include "game/stores/game_data_obsever.h"
#include "game/stores/game_item_data.h"
#include "game/stores/gui_data_manager.h"
#include "game/stores/npc_talks.h"
#include "game/util/files/path_utility.h"
#include "game/windows/forge/forge_window.h"

#include <gmock/gmock.h>

namespace {

using namespace protocol;
using testing::ElementsAre;
using testing::IsEmpty;

// What all windows of the forge have between them, and what scripts say of prices.
constexpr const char* kForgeParts = R"lua(
    local top = LuaGlobal.AttachPartent
    for i = 0, 2 do GUI:ItemCtrlCreate(top, "Item" .. i, 0, i * 60, 0, 50, 50) end
    for name in ("Enhance AutoEnhance ChangeBtn Transfer OK Identify Restore Close"):gmatch("%S+") do
        GUI:ButtonCreate(top, name, 0, 0, 60)
    end
    for name in ("EnhaceTypeEdit AutoEnhanceLevelEdit EnhanceType PearNum Money EditSuccessPct Price " ..
        "AttrName0 AttrVal0"):gmatch("%S+") do
        GUI:EditCreate(top, name, 0, 100, 100, 20)
    end
    for i = 0, 7 do GUI:EditCreate(top, "Edit" .. i, 0, 0, 50, 20) end
    for i = 0, 6 do
        for _, name in ipairs({ "Add", "EAdd", "Sub", "ESub" }) do GUI:ButtonCreate(top, name .. i, 0, 0, 0) end
    end
)lua";
constexpr const char* kPrices = R"lua(
    EnhanceTypeStr = { { "攻击", 10 }, { "防御", 6 } }
    ItemCanEnhanceTypes = { { 1, { "攻击" } } }
    EquipmentEnhanceParam = { 1, 2, 3, 4, 5, 6, 7, 8, 9 }
    EquipmentEnhanceParam2 = EquipmentEnhanceParam
    function GetEquipmentEnhanceStoneByLevel(level) return level + 1 end
    function GetEquipmentEnhanceGoldByLevel(level) return 10 end
    GetEquipmentEnhance2StoneByLevel, GetEquipmentEnhance2GoldByLevel =
        GetEquipmentEnhanceStoneByLevel, GetEquipmentEnhanceGoldByLevel
    function GetEquipmentEnhance2SuccessPctByLevel(level) return 4550 end
    function GetXinyunPctAddByItemID(item) return 1099 end
    function GetEquipmentEnhanceDesc() return "" end
    function GetEnhanceTypeStrByType(kind) return "T" .. kind end
    for _, name in ipairs({ "EnhanceChange", "EnhanceTransfer", "EquipmentIdentify", "HorseIdentify", "HorseRestore" }) do
        _G["Get" .. name .. "Gold"] = function() return 100 end
    end
)lua";

constexpr const char* kWindows[] = {"EquimentEnhance",  "EquimentEnhance2", "EnhanceChange", "EnhanceTransfer",
                                    "EquimentIdentify", "HorseIdentify",    "HorseRestore",  "EnhanceProperty"};

class ForgeTest : public testing::Test {
protected:
    // Of the table, and at once the GUID less 100000 of the one in the bag.
    enum Kind : u16 {
        Sword = 1,
        OldSword, // refined to level 2
        Hat,      // can't be refined
        Potion,
        Stones,
        Luck,
        Essence,
        TransferStone,
        Sand,
        Egret,
        YoungEgret,
        Whistle,
        Herb,
        Shell
    };

    ForgeTest()
    {
        m_windows.Open();
        for (int i = 0; i < MultiLanguageManager::TextCount; ++i)
            MultiLanguageManager::Instance().Add({"t" + std::to_string(i)});
        LuaState::DoString(kPrices, "test");
        const struct {
            u16 id;
            u8 type, subType;
            const char* key;
        } rows[] = {{Sword, 1, 1, "sword"},   {OldSword, 1, 1, "old"},        {Hat, 1, 2, "hat"},
                    {Potion, 2, 1, "potion"}, {Stones, 4, 10, "s"},           {Luck, 4, 21, "l"},
                    {Essence, 4, 22, "t272"}, {TransferStone, 4, 13, "t252"}, {Sand, 4, 3, "sand"},
                    {Egret, 1, 14, "egret"},  {YoungEgret, 4, 16, "young"},   {Whistle, 4, 17, "w"},
                    {Herb, 5, 0, "t159"},     {Shell, 4, 0, "shell"}};
        for (const auto& [id, type, subType, key] : rows) {
            ItemDB row;
            row.Id = id;
            row.Type = type;
            row.SubType = subType;
            row.Name = row.KeyName = key;
            row.Stack = 99;
            row.CanRefine = row.Identify = type == 1;
            ItemDBMgr::Instance().Add(id, row);
        }
        AttDB health;
        health.Id = 3;
        health.ChinaName = "生命";
        AttDBMgr::Instance().Add(u16(3), health);
        Self().m_RoleProperty.Property[role_bag_size_0] = 40;
        Self().m_RoleProperty.Property64[role_gold] = 1000;
        GameStatus::Instance().m_IsEnterMap = true;
        TimerManager::Instance().g_curTime += 100'000; // away from what earlier cases did
        for (const auto& row : rows)
            Store().AddItem(Thing(row.id, row.id == OldSword ? 2 : 0, row.type == 1 ? 1 : 9));
        Pass();
        SentWatch::See = [this](const Layout& layout, const void* message) {
            if (&layout == &SubmitForm::kLayout)
                sent.push_back(Shown(*static_cast<const SubmitForm*>(message)));
            else if (std::string_view(layout.name).starts_with("RoleAddPoint"))
                sent.push_back(Dump(layout, message));
        };
    }
    ~ForgeTest() override
    {
        SentWatch::See = nullptr;
        for (const char* const window : kWindows)
            GUIFormManager::Instance().CloseByName(window);
        Pass();
        Store().Forget();
        GUIDataManager::Instance().Forget();
        GameStatus::Instance().m_IsEnterMap = false;
        ItemDBMgr::Instance().Clear();
        AttDBMgr::Instance().Clear();
        MultiLanguageManager::Instance().Clear();
    }

    static PlayerSelf& Self() { return *PlayerSelf::Get(); }
    static GameItemData& Store() { return GameItemData::Instance(); }
    static std::string Shown(const SubmitForm& form)
    {
        std::string text = form.script_name + "." + form.function_name;
        for (const PARAM_INFO& value : form.info)
            text += " " + std::string(value.value.begin() + 2, value.value.end());
        return text;
    }
    // It lies in the cell of its own number.
    static ITEM_INFO_64 Thing(u16 kind, int level = 0, int amount = 1, u16 refinedAs = 10)
    {
        ITEM_INFO_64 thing;
        thing.guid = 100000u + kind;
        thing.id = kind;
        thing.role = TestTown::kSelf;
        thing.site = u16(kBagSlots.first + kind);
        thing.amount = u16(amount);
        Equip64 equip;
        equip.RefineLevel = u8(level);
        if (level > 0)
            equip.RefineData = {refinedAs, level};
        WriteExtension(thing, equip);
        return thing;
    }
    void Pass(int milliseconds = 120)
    {
        for (; milliseconds > 0; milliseconds -= 40) {
            Store().UpdataItemToUI();
            TimerManager::Instance().g_curTime += 40;
            m_windows.UpDatedataM();
        }
    }
    ForgeWindow& Open(const std::string& form)
    {
        EXPECT_TRUE(ForgeForms::Show(form, ""));
        Pass();
        return *ForgeWindow::Open().back();
    }
    // As the bag does it.
    std::string Tap(u16 kind)
    {
        OpenBox::Close();
        ItemWindow::MoveToCurrent(GUIDataManager::Instance().m_PackageData.Data[kind]);
        Pass();
        return OpenBox::Text();
    }
    void Press(const ForgeWindow& window, const char* button)
    {
        OpenBox::Close();
        RDWndBase* const found = window.FindChildM(button);
        ASSERT_TRUE(found);
        if (found->GetEnableM())
            found->RaiseEventM(mouse_lbClick);
        Pass();
    }
    static std::vector<uint64_t> Held(const ForgeWindow& window)
    {
        std::vector<uint64_t> guids;
        window.AddHeldItems(guids);
        for (uint64_t& guid : guids)
            guid -= 100000;
        return guids;
    }
    std::vector<std::string> Sent() { return std::exchange(sent, {}); }
    static void Set(const ForgeWindow& window, const char* field, const char* text)
    {
        window.FindChildM(field)->SetTextM(text);
    }

    const WindowLooks m_looks{kForgeParts, kWindows};
    const TestTown m_town;
    TestWindows m_windows;
    std::vector<std::string> sent;
    bool isNear = true;
    const DoorFilled<bool()> m_near{NpcTalks::CheckShowNPCWndForm, [this] { return isNear; }};
};

TEST_F(ForgeTest, ThingsGoWhereTheyBelongOrAreRefused)
{
    struct Case {
        const char* form;
        std::vector<std::pair<u16, std::string>> taps; // and what is said
        std::vector<uint64_t> held;
    };
    const Case cases[] = {
        {"精炼表单", {{Potion, "t228"}, {Hat, "t226"}, {Shell, ""}, {Stones, ""}, {Sword, ""}}, {Sword, Stones}},
        {"精炼表单2", {{Shell, "t228"}, {Luck, ""}, {Stones, ""}, {OldSword, ""}}, {OldSword, Stones, Luck}},
        {"精炼改变表单",
         {{Potion, "t259"}, {Shell, "t256"}, {Hat, "t258"}, {Sword, "t257"}, {Essence, ""}, {OldSword, ""}},
         {OldSword, Essence}},
        {"精炼转移表单",
         {{Potion, ""}, {OldSword, ""}, {TransferStone, ""}, {Sword, ""}},
         {OldSword, TransferStone, Sword}},
        {"鉴定表单", {{Potion, "t210"}, {Stones, ""}, {Sand, ""}, {Hat, ""}}, {Hat, Sand}},
        {"开光表单", {{Sword, "t166"}, {YoungEgret, ""}, {Sword, ""}, {Whistle, ""}}, {YoungEgret, Whistle}},
        {"归元表单", {{Sword, "t160"}, {Egret, ""}, {Sword, ""}, {Herb, ""}}, {Egret, Herb}},
    };
    for (const Case& one : cases) {
        ForgeWindow& window = Open(one.form);
        for (const auto& [thing, answer] : one.taps)
            EXPECT_EQ(Tap(thing), answer) << one.form << " " << thing;
        EXPECT_EQ(Held(window), one.held) << one.form;
        window.CloseM();
        Pass();
    }
    EXPECT_THAT(ForgeWindow::Open(), IsEmpty());
}

TEST_F(ForgeTest, EachAsksForItsOwnWork)
{
    const struct {
        const char *form, *button;
        std::vector<u16> things;
        const char *asks, *sends;
    } cases[] = {
        {"精炼表单", "Enhance", {Sword, Stones}, "", "精炼表单.main 23 27 10"},
        {"精炼表单2", "Enhance", {Sword, Stones}, "", "精炼表单2.main 23 27  10"},
        {"精炼改变表单",
         "ChangeBtn",
         {OldSword, Essence},
         "t261#COLORCOLOR_RED#[T10]#COLOREND#t265#COLORCOLOR_RED#[防御]#COLOREND#t266",
         "精炼改变表单.main 24 29 6"},
        {"精炼转移表单", "Transfer", {OldSword, TransferStone, Sword}, "", "精炼转移表单.main 24 30 23"},
        {"鉴定表单", "OK", {Hat, Sand}, "", "鉴定表单.main 25 31"},
        {"开光表单", "Identify", {YoungEgret, Whistle}, "", "开光表单.main 33 34"},
        {"开光表单", "Identify", {Egret, Whistle}, "t168", "开光表单.main2 32 34"},
        {"归元表单", "Restore", {Egret, Herb}, "", "归元表单.main 32 35"},
    };
    for (const auto& one : cases) {
        ForgeWindow& window = Open(one.form);
        Press(window, one.button);
        EXPECT_FALSE(OpenBox::Text().empty()) << one.form << ": the cells are empty";
        for (const u16 thing : one.things)
            Tap(thing);
        Set(window, "EnhaceTypeEdit", "攻击");
        Set(window, "EnhanceType", "防御");
        Set(window, "AutoEnhanceLevelEdit", "5");
        Press(window, one.button);
        EXPECT_EQ(OpenBox::Text(), one.asks);
        if (*one.asks) {
            EXPECT_THAT(Sent(), IsEmpty()) << one.form;
            OpenBox::Ok();
        }
        EXPECT_THAT(Sent(), ElementsAre(one.sends));
        const RDWndBase& button = *window.FindChildM(one.button);
        EXPECT_FALSE(button.GetEnableM()) << one.form << ": a second tap would pay again";
        ForgeForms::Answer(one.form, "");
        Pass(6000);
        EXPECT_TRUE(button.GetEnableM()) << one.form;
        window.CloseM();
        Pass();
    }
}

TEST_F(ForgeTest, AnAnswerCountsForTheThingsThatItWasAskedAbout)
{
    ForgeWindow& window = Open("精炼表单");
    Tap(OldSword);
    Tap(Stones);
    Set(window, "EnhaceTypeEdit", "防御"); // it is refined for attack
    Set(window, "AutoEnhanceLevelEdit", "5");
    Press(window, "Enhance");
    ITEM_INFO_64 moved = Thing(OldSword, 2);
    moved.site = 60;
    Store().OnUpdataItem(moved);
    Pass();
    OpenBox::Ok();
    EXPECT_THAT(Sent(), IsEmpty()) << "it lies elsewhere: asked anew";
    OpenBox::Ok();
    EXPECT_THAT(Sent(), ElementsAre("精炼表单.main 60 27 6"));
    ForgeForms::Forget();
    Press(window, "Enhance");
    Store().OnReciveDelItem(100000 + OldSword);
    Pass();
    OpenBox::Ok();
    EXPECT_THAT(Sent(), IsEmpty());
}

TEST_F(ForgeTest, WhateverHappensNothingStaysLocked)
{
    const auto isAwake = [](const ForgeWindow& window) { return window.FindChildM("Enhance")->GetEnableM(); };
    const auto request = [&](ForgeWindow& window) {
        Press(window, "Enhance");
        EXPECT_FALSE(isAwake(window));
        EXPECT_EQ(Sent().size(), 1u);
    };
    ForgeWindow& window = Open("精炼表单");
    Tap(Sword);
    Tap(Stones);
    Set(window, "EnhaceTypeEdit", "攻击");
    Set(window, "AutoEnhanceLevelEdit", "5");

    request(window);
    EXPECT_FALSE(ForgeForms::Answer("精炼表单", "铁太凉")) << "scripts hear of it too";
    EXPECT_TRUE(isAwake(window));
    request(window);
    ForgeForms::Forget(); // the line was cut
    EXPECT_TRUE(isAwake(window));
    request(window);
    Store().OnUpdataItem(Thing(Sword, 1)); // done
    Pass();
    EXPECT_FALSE(isAwake(window)) << "while it sparks";
    Tap(OldSword);
    request(window);
    Pass(1200);
    EXPECT_FALSE(isAwake(window)) << "the sparks are over, the answer isn't there";
    Store().OnUpdataItem(Thing(OldSword, 3));
    Pass(1200);
    EXPECT_TRUE(isAwake(window));

    Pass();
    EXPECT_EQ(ItemWindow::AllHeldItems().size(), 2u);
    isNear = false;
    Pass();
    EXPECT_THAT(ForgeWindow::Open(), IsEmpty()) << "he has walked away";
    EXPECT_THAT(ItemWindow::AllHeldItems(), IsEmpty());
    ForgeForms::Show("精炼表单Ex", "");
    Pass();
    EXPECT_EQ(ForgeWindow::Open().size(), 1u) << "this one stays";
}

TEST_F(ForgeTest, RefinesByItselfUpToALevel)
{
    ForgeWindow& window = Open("精炼表单2");
    Tap(Sword);
    Tap(Stones);
    Set(window, "EnhaceTypeEdit", "攻击");
    Set(window, "AutoEnhanceLevelEdit", "x");
    Press(window, "AutoEnhance");
    EXPECT_EQ(OpenBox::Text(), "t218");
    Set(window, "AutoEnhanceLevelEdit", "5");
    Press(window, "AutoEnhance");
    int tries = 0, level = 0;
    for (; tries < 20 && !Sent().empty(); ++tries) {
        EXPECT_EQ(OpenBox::Text(), "");
        level += tries != 2; // one fails
        Store().OnUpdataItem(Thing(Sword, level));
        Pass(1200);
    }
    EXPECT_EQ(tries, 6);
    EXPECT_EQ(OpenBox::Text(), "t217");
    EXPECT_EQ(window.FindChildM("EditSuccessPct")->GetTextM(), "45%");
    Tap(Luck);
    EXPECT_EQ(window.FindChildM("EditSuccessPct")->GetTextM(), "55%");

    Store().OnUpdataItem(Thing(Sword, 5));
    Set(window, "AutoEnhanceLevelEdit", "7");
    Press(window, "AutoEnhance");
    EXPECT_EQ(Sent().size(), 1u);
    Store().OnUpdataItem(Thing(Sword, 6));
    Pass(400);
    Tap(Stones); // a hand on the things stops it
    Pass(2000);
    EXPECT_THAT(Sent(), IsEmpty());
}

TEST_F(ForgeTest, ShowsWhatIsFoundInAThing)
{
    ForgeWindow& window = Open("鉴定表单");
    Tap(Hat);
    Tap(Sand);
    Press(window, "OK");
    Pass(4500);
    EXPECT_FALSE(window.FindChildM("OK")->GetEnableM()) << "the answer is late, and another tap would pay again";
    Pass(1000);
    EXPECT_TRUE(window.FindChildM("OK")->GetEnableM()) << "there may be none";
    ITEM_INFO_64 hat = Thing(Hat);
    Equip64 equip;
    equip.Identifies = {Property64{3, 7}, Property64{3, 9}, Property64{99, 4}};
    WriteExtension(hat, equip);
    Store().OnUpdataItem(hat);
    Pass();
    EXPECT_EQ(window.FindChildM("AttrName0")->GetTextM(), "生命");
    EXPECT_EQ(window.FindChildM("AttrVal0")->GetTextM(), "+7");
    Pass(2000);
    Press(window, "OK");
    EXPECT_EQ(OpenBox::Text(), "t212“#COLORCOLOR_RED#2#COLOREND#”t213");
}

TEST_F(ForgeTest, AGrownMountTakesTheYoungOnesPlace)
{
    ForgeWindow& window = Open("开光表单");
    Tap(YoungEgret);
    Tap(Whistle);
    Store().OnReciveDelItem(100000 + YoungEgret);
    ForgeForms::Show("开光成功表单", std::to_string(kBagSlots.first + Egret));
    Pass();
    EXPECT_THAT(Held(window), ElementsAre(Egret, Whistle));
    ForgeForms::Show("开光成功表单", std::to_string(kBagSlots.first + Sword));
    EXPECT_THAT(Held(window), ElementsAre(Whistle));
    EXPECT_TRUE(ForgeForms::Answer("开光表单", ""));
}

TEST_F(ForgeTest, PointsMoveAndComeBack)
{
    auto& points = Self().m_RoleProperty.Property;
    points[role_point] = 330;
    points[role_point_hp] = 50;
    GUIFormManager::Instance().ShowByName("EnhanceProperty");
    RDWndBase* const window = GUIFormManager::Instance().GetByName("EnhanceProperty");
    ASSERT_TRUE(window);
    const auto press = [&](const char* button) { window->FindChildM(button)->RaiseEventM(mouse_lbUp); };
    const auto shown = [&] {
        return window->FindChildM("Edit0")->GetTextM() + " " + window->FindChildM("Edit7")->GetTextM();
    };
    EXPECT_EQ(shown(), "50 330");
    const std::pair<const char*, const char*> steps[] = {
        {"Sub0", "50 330"}, {"Add0", "51 329"},   {"EAdd0", "151 229"}, {"EAdd0", "251 129"}, {"EAdd0", "351 29"},
        {"EAdd0", "380 0"}, {"Add0", "380 0"},    {"Sub0", "379 1"},    {"ESub0", "279 101"}, {"EAdd0", "379 1"},
        {"Sub0", "378 2"},  {"ESub0", "278 102"}, {"ESub0", "178 202"}, {"ESub0", "78 302"},  {"ESub0", "50 330"}};
    for (const auto& [button, expected] : steps) {
        press(button);
        EXPECT_EQ(shown(), expected) << button;
    }
    for (const char* const button : {"EAdd0", "EAdd0", "EAdd0", "Add1"})
        press(button);
    press("OK");
    EXPECT_THAT(Sent(), ElementsAre("RoleAddPoint hp=44 mp=1 phy_atk=0 mag_atk=0 tao_atk=0 phy_def=0 mag_def=0",
                                    "RoleAddPointEx hp=300 mp=1 phy_atk=0 mag_atk=0 tao_atk=0 phy_def=0 mag_def=0"));
    press("OK"); // before the answer
    EXPECT_EQ(Sent().back(), "RoleAddPointEx hp=0 mp=0 phy_atk=0 mag_atk=0 tao_atk=0 phy_def=0 mag_def=0");
    points[role_point] = 29;
    points[role_point_hp] = 350;
    GameDataObsever::Instance().RolePropertyUpdata();
    EXPECT_EQ(shown(), "350 29");
}

} // namespace

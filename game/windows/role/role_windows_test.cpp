// The windows of the player and his hero: they show what is, each change once a frame, and ask the server for exactly
// what was meant.
#include "game/gui/testing/open_box.h"
#include "game/gui/testing/window_looks.h"
#include "game/gui/testing/window_test.h"
#include "game/net/testing/sent_messages.h"
#include "game/roles/testing/test_town.h"

#include "game/cells/wnd_item_ctrl.h"
#include "game/data/growth_tables.h"
#include "game/data/item_tables.h"
#include "game/data/quest_tables.h"
#include "game/gui/color_utility.h"
#include "game/gui/controls/wnd_button.h"
#include "game/gui/controls/wnd_list_box.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/mouse_manager.h"
#include "game/gui/paged_window.h"
#include "game/gui/testing/system_font.h"
#include "game/player/hero_companion.h"
#include "game/player/player_controls.h"
#include "game/protocol/quest_messages.h"
#include "game/protocol/ranking_messages.h"
#include "game/protocol/servant_messages.h"
#include "game/stores/achieve_data.h"
#include "game/stores/game_data_obsever.h"
#include "game/stores/game_item_data.h"
#include "game/stores/gui_data_manager.h"
#include "game/stores/quest_data.h"
#include "game/stores/rank_data.h"
#include "game/windows/main/game_wnd_lib_api.h"
#include "game/windows/role/hero_package.h"
#include "game/windows/role/other_role_equiment.h"
#include "game/windows/role/rank_wnd.h"
#include "game/windows/role/role_gui.h"
#include "game/windows/role/skill_page.h"
#include "game/windows/role/title_page.h"
#include "game/windows/role/value_pages.h"

#include "engine/core/device.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <random>

namespace {

using namespace protocol;
using testing::ElementsAre;
using testing::IsEmpty;

// The windows have only what the cases press or read.
constexpr const char* kRoleParts = R"lua(
    local top = LuaGlobal.AttachPartent
    GUI:WndSetSizeM(top, 400, 300)
    local parts = ({
        RoleGUI = { buttons = "RoleEquimentPage RolePropertyPage RoleSkillPage RoleTitlePage RoleSkillSetPage" },
        RoleEquiment = { items = "Equiment0 Equiment13 Equiment14", edits = "RoleLevel ExpEdit", texts = "FamilyNameEdit" },
        RolePropertyGUI = { edits = "HPEdit PhyAttacEdit HitEdit ExpEdit" },
        RoleStatus = { edits = "Edit0 Edit2 Edit4 Edit7" },
        RoleOther = { edits = "Edit0 Edit1 Edit2" },
        PlayerTitle = { edits = "CurTitleEdit", buttons = "ShowTitle HideTitle", texts = "CurTitleDescRE",
            titles = "TitleBtn1 TitleBtn2 TitleBtn3" },
        RoleSkill = { items = "Skill0 Skill1", edits = "Name0 Name1 Level0 Edit0 RateEdit0 PageEdit",
            buttons = "LeftBtn RightBtn HotKey0 HotKey1" },
        RoleSkillSet = { slots = 30 },
        HeroGUI = { buttons = "HeroPropertyPage HeroSkillPage HeroProtectPage" },
        HeroEquiment = { items = "Equiment13" },
        HeroPropertyGUI = { edits = "HPEdit JobEdit" },
        HeroSkill = { items = "Skill0 Skill1", edits = "Name0 Name1", buttons = "SkillEnable0 SkillEnable1" },
        HeroTitle = { lists = "TitlesLB", buttons = "ShowTitle HideTitle" },
        HeroProtectSetting = { checks = "DataType Check0", edits = "HPEdit0" },
        HeroPackage = { items = "Item0 Item1 Item5" },
        OtherRoleEquiment = { items = "Equiment13 Equiment14", edits = "RoleName" },
        QuestDlg = { buttons = "DropQuest" },
        RankWnd = { lists = "RANK_LIST", edits = "EDIT_MYRANK",
            buttons = "BTN_LEVEL BTN_LEVEL_TOTAL BTN_LEVEL_WAR BTN_LEVEL_ARCHER BTN_BEAUTY BTN_BEAUTY_TOTAL" },
    })[GUI:WndGetIDM(top)] or {}
    Parts(top, parts)
    if parts.titles then
        local list = GUI:WndCreateWnd(top, "titleList", 0, 0, 100)
        Each(parts.titles, function(name) GUI:ButtonCreate(list, name, 0, 0, 0) end)
    end
    for slot = 0, (parts.slots or 0) - 1 do
        local target = GUI:ImageCreate(top, "SkillDestBtn" .. slot, 0, slot % 10 * 40, math.floor(slot / 10) * 40)
        GUI:WndSetSizeM(target, 40, 40)
        GUI:WndSetIDParam(target, slot)
        GUI:WndSetParam(GUI:ButtonCreate(top, "ClearBtn" .. slot, 0, 0, 200), slot)
    end
)lua";

constexpr const char* kRoleLooks[] = {
    "RoleGUI",   "RoleEquiment",       "RolePropertyGUI", "RoleStatus",        "RoleOther",       "PlayerTitle",
    "RoleSkill", "RoleSkillSet",       "HeroGUI",         "HeroEquiment",      "HeroPropertyGUI", "HeroSkill",
    "HeroTitle", "HeroProtectSetting", "HeroPackage",     "OtherRoleEquiment", "RankWnd",         "QuestDlg"};

class RoleWindows : public testing::Test {
protected:
    static constexpr uint64_t kSelf = TestTown::kSelf, kSword = 100001, kArmour = 100002, kPotions = 100003;
    const uint64_t kHero = TestTown::Id(E_OBJ_DUMMY, 5);

    RoleWindows()
    {
        KnowSystemFont();
        m_windows.Open();
        HandleSkillMessages();
        AddThing(1, "sword", item_type_equip, 1);
        AddThing(2, "armour", item_type_equip, 1);
        AddThing(3, "potion", item_type_consumable, 20);
        AddSkill(1011, 101, 1, 3, 1);
        AddSkill(1021, 102, 1, 1, 1);
        AddSkill(1031, 103, 1, 2, 1);
        AddSkill(1012, 101, 1, 3, 2);
        AddSkill(2011, 201, 2, 1, 1);
        for (const auto& [id, isShown] : {std::pair(5, false), {7, true}, {9, false}}) {
            TitleDB row;
            row.Id = u16(id);
            row.Name = "T" + std::to_string(id);
            row.Tips = "worn";
            row.TipsSource = "earn it";
            row.TetelShow = isShown;
            TitleDBMgr::Instance().Add(row.Id, row);
        }
        RoleDB level;
        level.Level = 5;
        level.Job = job_warrior;
        level.UpgradeExp = 1000;
        level.HPRec = 100;
        RoleDBMgr::Instance().Add(level.Level, level.Job, level);
        LuaManager::Instance().SetLuaGlobal("PackItemCanDrag", true);
        LuaManager::Instance().SetLuaGlobal("RoleSkillItemCount", 2);
        LuaManager::Instance().SetLuaGlobal("SkillLevel", 0);
        TestTown::Tell(TestTown::Guest(kSelf, 10, 10, "阿澈"));
        Set(Self(), role_bag_size_0, 40);
        GameStatus::Instance().m_IsEnterMap = true;
        TimerManager::Instance().g_curTime += 100'000; // away from what earlier cases did
        Pass();
        sent.Take();
    }
    ~RoleWindows() override
    {
        for (const char* const window : {"RoleGUI", "HeroGUI", "HeroPackage", "OtherRoleEquiment", "RankWnd"})
            GUIFormManager::Instance().CloseByName(window);
        Pass();
        GameItemData::Instance().Forget();
        GUIDataManager::Instance().Forget();
        GameStatus::Instance().m_IsEnterMap = false;
        ItemDBMgr::Instance().Clear();
        TitleDBMgr::Instance().Clear();
        RoleDBMgr::Instance().Clear();
        RankDataMgr::Instance().Forget();
    }

    static void AddThing(uint16_t id, const char* name, item_type type, uint16_t stack)
    {
        ItemDB row;
        row.Id = id;
        row.Name = row.KeyName = name;
        row.Type = type;
        row.Stack = stack;
        row.Icon = 1000;
        ItemDBMgr::Instance().Add(id, row);
    }
    static void AddSkill(uint16_t id, uint16_t link, uint8_t job, uint8_t site, uint32_t level)
    {
        SkillDB row;
        row.Id = id;
        row.Name = "S" + std::to_string(id);
        row.Linkage = link;
        row.Job = job;
        row.Site = site;
        row.Level = level;
        row.Type = skill_type_fight;
        row.HeroOrMasterPanel = 3;
        row.Proficiency = 200;
        row.Icon = 7000 + id;
        SkillDBMgr::Instance().Add(id, row);
    }

    static PlayerSelf& Self() { return *PlayerSelf::Get(); }
    static void Set(Role& role, role_attr attribute, int64_t value) { role.m_RoleProperty.Property[attribute] = value; }
    void Summon()
    {
        TestTown::Tell(HeroCreateNtf{kHero});
        TestTown::Come(TestTown::Guest(kHero, 11, 10, "阿苇"));
        Set(*PlayerHeroCL::Get(), role_bag_size_0, 40);
        Pass();
    }
    static void Learn(PlayerSelf& role, std::initializer_list<uint16_t> skills)
    {
        for (const uint16_t id : skills) {
            const SkillDB& row = *SkillDBMgr::Instance().Get(id);
            role.m_PlayerSkillList.push_back({.ID = id, .LinkID = u16(row.Linkage), .Site = row.Site});
        }
    }
    static void Give(uint64_t guid, uint16_t id, int site, uint64_t owner = kSelf, int amount = 1, bool isBound = false)
    {
        ITEM_INFO_64 item;
        item.guid = guid;
        item.id = id;
        item.name = ItemDBMgr::Instance().Get(id)->Name;
        item.role = owner;
        item.site = u16(site);
        item.amount = u16(amount);
        item.is_bound = isBound;
        item.durability = item.max_durability = 9000;
        GameItemData::Instance().AddItem(item);
    }
    void Pass(uint32_t milliseconds = 40)
    {
        for (int i = 0; i < 3; ++i) {
            GameItemData::Instance().UpdataItemToUI();
            TimerManager::Instance().g_curTime += milliseconds;
            m_windows.UpDatedataM();
        }
    }

    // ---- What is open

    static void Open(const char* window, int page) { PagedWindow::Show(window, page); }
    RDWndBase* Window(const char* name) { return m_windows.GetDeskTopM()->FindChildM(name); }
    template <class T = RDWndBase>
    T& Part(const char* window, const char* part)
    {
        T* const found = Window(window) ? dynamic_cast<T*>(Window(window)->GetChildM(part)) : nullptr;
        if (!found)
            throw std::runtime_error(std::string(window) + " has no " + part);
        return *found;
    }
    std::string Text(const char* window, const char* part) { return Part(window, part).GetTextM(); }
    void Press(const char* window, const char* part)
    {
        Part(window, part).RaiseEventM(mouse_lbClick);
        Pass();
    }
    // What hangs on the finger comes to a cell, as the toolkit tells it.
    void DropOn(RDWndBase& cell)
    {
        cell.RaiseEventM(mouse_lbUp);
        Pass();
    }
    uint64_t Shown(const char* window, const char* part)
    {
        const ItemGUIData* const slot = Part<RDWndItemCtrl>(window, part).GetItemData();
        return slot && slot->HasData() ? slot->ItemGUID : 0;
    }

    const WindowLooks m_looks{kRoleParts, kRoleLooks};
    const TestTown m_town;
    TestWindows m_windows;
    SentMessages sent;
};

// ---- Pages

TEST_F(RoleWindows, EachPageIsShownAlone)
{
    Open("RoleGUI", RolePages::Equipment);
    Pass();
    const char* const pages[] = {"RoleEquiment", "RolePropertyGUI", "RoleStatus",  "RoleSkill",
                                 "PlayerTitle",  "RoleOther",       "RoleSkillSet"};
    auto* const window = GUIFormManager::Instance().GetClass<RoleGUI>();
    for (const int page : {3, 6, 0, 1, 7, -1}) { // the last two change nothing
        window->SelectPage(page);
        const int shown = page < 0 || page > 6 ? 1 : page;
        for (int i = 0; i < 7; ++i)
            EXPECT_EQ(Part("RoleGUI", pages[i]).GetVisibleM(), i == shown) << page << " " << pages[i];
        EXPECT_EQ(window->GetActivePageIdx(), shown);
        const int front = GUIFormManager::Instance().GetCurItemWindow();
        EXPECT_EQ(front == ITEMWINDOW_ROLEEQUIPMENT, shown == 0) << page;
    }
    PagedWindow::Toggle("RoleGUI", RolePages::Skills);
    EXPECT_TRUE(GUIFormManager::Instance().GetClass<RoleGUI>());
    PagedWindow::Toggle("RoleGUI", RolePages::Skills);
    EXPECT_FALSE(GUIFormManager::Instance().GetClass<RoleGUI>());
}

TEST_F(RoleWindows, NumbersFollowOnceAFrame)
{
    Set(Self(), role_hp, 30);
    Set(Self(), role_max_hp, 100);
    Set(Self(), role_min_phy_atk, 2);
    Set(Self(), role_max_phy_atk, 9);
    Set(Self(), role_hp_rec, 150);
    Set(Self(), role_attack_speed_pct, -15);
    Self().m_RoleProperty.Property64[role_exp] = 1500;
    Open("RoleGUI", RolePages::Equipment);
    Pass();
    EXPECT_EQ(Text("RoleGUI", "RolePropertyGUI\\HPEdit"), "30 / 100");
    EXPECT_EQ(Text("RoleGUI", "RolePropertyGUI\\PhyAttacEdit"), "2 - 9");
    EXPECT_EQ(Text("RoleGUI", "RolePropertyGUI\\ExpEdit"), "1500 / 1000");
    EXPECT_EQ(Text("RoleGUI", "RoleStatus\\Edit4"), "+50%");
    EXPECT_EQ(Text("RoleGUI", "RoleStatus\\Edit7"), "-15%");

    int changes = 0;
    Part("RoleGUI", "RolePropertyGUI\\HPEdit").SetEventM(str_change, [&](EventDataD&) { ++changes; });
    for (int health = 31; health <= 80; ++health) {
        Set(Self(), role_hp, health);
        GameDataObsever::Instance().RolePropertyUpdata();
    }
    Pass();
    EXPECT_EQ(Text("RoleGUI", "RolePropertyGUI\\HPEdit"), "80 / 100") << "though the page is hidden";
    EXPECT_EQ(changes, 1);

    constexpr std::tuple<int64_t, int64_t, const char*> kRecovery[] = {
        {100, 100, "+0%"}, {50, 100, "-50%"}, {150, 100, "+50%"}, {199, 200, "-0%"}, {70, 0, "+0%"}};
    for (const auto& [value, usual, text] : kRecovery)
        EXPECT_EQ(StatusPage::RecoveryText(value, usual), text);
}

// ---- What is worn

TEST_F(RoleWindows, WornThingsAreDraggedAndSnapBack)
{
    Give(kSword, 1, site_weapon);
    Give(kArmour, 2, site_bag_0);
    Open("RoleGUI", RolePages::Equipment);
    Pass();
    EXPECT_EQ(Shown("RoleGUI", "RoleEquiment\\Equiment13"), kSword) << "cell 13 shows the weapon";
    sent.Take();

    // From the bag, and the server's word.
    MouseManager::Instance().SetMouseGUIItem(&GUIDataManager::Instance().m_PackageData.Data[0]);
    RDWndItemCtrl& armour = Part<RDWndItemCtrl>("RoleGUI", "RoleEquiment\\Equiment14");
    GameWndLibAPI::RoleEquimentOnLBtnUp(armour);
    EXPECT_THAT(sent.Take(), ElementsAre("ItemMove item_guid=100002 dest_site=5"));
    EXPECT_EQ(Shown("RoleGUI", "RoleEquiment\\Equiment14"), kArmour) << "most likely";
    GameItemData::Instance().InvalidateGUIData(); // as a refusal does
    Pass();
    EXPECT_EQ(Shown("RoleGUI", "RoleEquiment\\Equiment14"), 0u);
    GameItemData::Instance().ChangeItem(kArmour, item_att_pos, site_armor);
    Pass();
    EXPECT_EQ(Shown("RoleGUI", "RoleEquiment\\Equiment14"), kArmour);

    Part("RoleGUI", "RoleEquiment\\Equiment13").RaiseEventM(mouse_rbUp);
    EXPECT_THAT(sent.Take(), ElementsAre("ItemMove item_guid=100001 dest_site=22"));
}

TEST_F(RoleWindows, WhoeverIsLookedAtTwiceShowsOnlyWhatHeWearsNow)
{
    PlayerQueryNtf64 seen;
    seen.player_guid = 11;
    seen.name = "小棠";
    seen.gender = 1;
    seen.job = 1;
    const auto wears = [&](uint64_t guid, uint16_t id, int site) {
        ITEM_INFO_64 item;
        item.guid = guid;
        item.id = id;
        item.site = u16(site);
        item.amount = 1;
        item.role = 11;
        seen.item_info.push_back(item);
    };
    wears(200001, 1, site_weapon);
    wears(200002, 2, site_armor);
    wears(200003, 3, site_bag_0);
    TestTown::Tell(seen);
    Pass();
    EXPECT_EQ(Shown("OtherRoleEquiment", "Equiment13"), 200001u);
    EXPECT_TRUE(GameItemData::Instance().GetTempItemInfoByID(200002));
    seen.item_info.resize(1);
    TestTown::Tell(seen);
    Pass();
    EXPECT_EQ(Shown("OtherRoleEquiment", "Equiment13"), 200001u);
    EXPECT_EQ(Shown("OtherRoleEquiment", "Equiment14"), 0u);
    EXPECT_FALSE(GameItemData::Instance().GetTempItemInfoByID(200002));
    EXPECT_EQ(GUIDataManager::Instance().m_TarRoleGUID, 11u);
    GUIFormManager::Instance().CloseClass<OtherRoleEquiment>();
    Pass();
    EXPECT_FALSE(GameItemData::Instance().GetTempItemInfoByID(200001));
    EXPECT_EQ(GUIDataManager::Instance().m_TarRoleGUID, 0u);
}

// ---- Skills

TEST_F(RoleWindows, SkillsStandInTheirOrderWithThoseToLearnBehind)
{
    Learn(Self(), {1011, 1021});
    Self().FindSkill(1021)->Proficiency = 100;
    Open("RoleGUI", RolePages::Skills);
    Pass();
    EXPECT_EQ(Text("RoleGUI", "RoleSkill\\Name0"), "S1021");
    EXPECT_EQ(Text("RoleGUI", "RoleSkill\\Edit0"), "100 / 200");
    EXPECT_EQ(Text("RoleGUI", "RoleSkill\\RateEdit0"), "0.5");
    EXPECT_EQ(Text("RoleGUI", "RoleSkill\\Name1"), "S1011");
    EXPECT_EQ(Text("RoleGUI", "RoleSkill\\PageEdit"), "1 / 2");
    Press("RoleGUI", "RoleSkill\\RightBtn");
    EXPECT_TRUE(Text("RoleGUI", "RoleSkill\\Name0").starts_with("S1031"));
    EXPECT_FALSE(Part("RoleGUI", "RoleSkill\\HotKey0").GetEnableM());
    EXPECT_EQ(Text("RoleGUI", "RoleSkill\\Name1"), "");
    Press("RoleGUI", "RoleSkill\\RightBtn");
    EXPECT_EQ(Text("RoleGUI", "RoleSkill\\PageEdit"), "2 / 2");
    Learn(Self(), {1031}); // while the page is seen
    Pass();
    EXPECT_EQ(Text("RoleGUI", "RoleSkill\\Name0"), "S1011");

    constexpr std::tuple<uint32_t, uint32_t, const char*> kRates[] = {
        {2, 3, "0.666"}, {3, 3, "1"}, {3, 2, "1.5"}, {29, 100, "0.29"}, {5, 0, "0"}, {4000000000u, 1, "4000000000"}};
    for (const auto& [value, most, text] : kRates)
        EXPECT_EQ(SkillPage::RateText(value, most), text);
}

TEST_F(RoleWindows, SlotsOfTheBarsAreFilledMovedAndEmptied)
{
    Open("RoleGUI", RolePages::SkillSet);
    Pass();
    auto& slots = GUIDataManager::Instance().m_SkillBarData.Data;
    MouseManager& mouse = MouseManager::Instance();
    const auto at = [&](int slot) -> RDWndBase& {
        return Part("RoleGUI", ("RoleSkillSet\\SkillDestBtn" + std::to_string(slot)).c_str());
    };
    slots[2].ItemGUID = 77; // of an item that was there
    mouse.SetMouseImageInfo({.ImageID = 1, .ItemID = 1011, .ItemType = GUIITEM_SKILL});
    DropOn(at(2));
    EXPECT_EQ(slots[2].ItemID, 1011);
    EXPECT_EQ(slots[2].Type, GUIITEM_SKILL);
    EXPECT_EQ(slots[2].ItemGUID, 2u) << "none but the slot's own number";
    EXPECT_EQ(sent.Take().size(), 30u + 2u) << "the whole table, and what the window asked when it opened";

    at(2).RaiseEventM(mouse_lbDown);
    EXPECT_EQ(slots[2].ItemID, 0);
    EXPECT_EQ(mouse.GetMouseImageInfo().ItemID, 1011);
    DropOn(at(25));
    EXPECT_EQ(slots[2].ItemID, 0);
    EXPECT_EQ(slots[25].ItemID, 1011);
    PlayerControls::m_PrepareSkillID = 1011;
    mouse.SetMouseImageInfo({.ImageID = 1, .ItemID = 1021, .ItemType = GUIITEM_SKILL});
    DropOn(at(25));
    EXPECT_EQ(PlayerControls::m_PrepareSkillID, -1) << "what was prepared is gone from there";
    Press("RoleGUI", "RoleSkillSet\\ClearBtn25");
    EXPECT_EQ(slots[25].ItemID, 0);
    for (const bool isAllowed : {false, true}) {
        ItemDB box;
        box.Id = 9000;
        box.CanShortcut = isAllowed;
        ItemDBMgr::Instance().Add(box.Id, box);
        mouse.SetMouseImageInfo({.ImageID = 1, .ItemID = box.Id, .ItemType = GUIITEM_ITEM});
        DropOn(at(25));
        EXPECT_EQ(slots[25].ItemID, isAllowed ? box.Id : 0);
    }
    ItemDBMgr::Instance().Remove(uint16_t(9000));
}

// ---- Titles

TEST_F(RoleWindows, TheChosenTitleStaysChosenWhenOthersCome)
{
    GUIDataManager& data = GUIDataManager::Instance();
    data.m_PlayerTitle = {9};
    Open("RoleGUI", RolePages::Titles);
    Pass();
    sent.Take();
    EXPECT_EQ(Text("RoleGUI", "PlayerTitle\\titleList\\TitleBtn2"), "T7");
    Press("RoleGUI", "PlayerTitle\\titleList\\TitleBtn2"); // to be earned
    Press("RoleGUI", "PlayerTitle\\ShowTitle");
    EXPECT_THAT(sent.Take(), IsEmpty());
    EXPECT_EQ(Part<RDWndRichEdit>("RoleGUI", "PlayerTitle\\CurTitleDescRE").GetTextM(), "earn it");
    TitleAddAck earned;
    earned.titles = {{7, 0}, {5, 0}, {5, 0}, {0, 0}};
    TestTown::Tell(earned);
    Pass();
    EXPECT_EQ(Text("RoleGUI", "PlayerTitle\\titleList\\TitleBtn3"), "T5");
    EXPECT_NE(Part("RoleGUI", "PlayerTitle\\titleList\\TitleBtn2").GetTextColorM(), ColorUtility::COLOR_GRAY.Color());
    Press("RoleGUI", "PlayerTitle\\ShowTitle");
    EXPECT_THAT(sent.Take(), ElementsAre("TitleApply title_id=7"));
    Set(Self(), role_title, 7);
    GameDataObsever::Instance().RolePropertyUpdata();
    Pass();
    EXPECT_EQ(Text("RoleGUI", "PlayerTitle\\CurTitleEdit"), "T7");
    Press("RoleGUI", "PlayerTitle\\HideTitle");
    EXPECT_THAT(sent.Take(), ElementsAre("TitleApply title_id=0"));
}

// ---- The hero

TEST_F(RoleWindows, TheHerosSkillsAreSwitchedByTheServersWord)
{
    Summon();
    Learn(*PlayerHeroCL::Get(), {1021, 1011});
    Open("HeroGUI", HeroPages::Skills);
    Pass();
    sent.Take();
    EXPECT_EQ(Text("HeroGUI", "HeroSkill\\Name0"), "S1011") << "the last place comes first";
    Press("HeroGUI", "HeroSkill\\SkillEnable0");
    EXPECT_THAT(sent.Take(),
                ElementsAre("HeroSkillSwitchReq hero_guid=" + std::to_string(kHero) + " skill_id=1011 disable=1"));
    EXPECT_EQ(Part("HeroGUI", "HeroSkill\\SkillEnable0").GetImageID(), 1906300133) << "until the server agrees";
    HeroSkillSwitchAck off;
    off.hero_guid = kHero;
    off.skill_id = {101};
    TestTown::Tell(off);
    Pass();
    EXPECT_EQ(Part("HeroGUI", "HeroSkill\\SkillEnable0").GetImageID(), 1906300137);
    GUIFormManager::Instance().CloseClass<HeroGUI>();
    Open("HeroGUI", HeroPages::Skills);
    Pass();
    EXPECT_EQ(Part("HeroGUI", "HeroSkill\\SkillEnable0").GetImageID(), 1906300137);
    off.skill_id.clear();
    TestTown::Tell(off);
    Pass();
    EXPECT_EQ(Part("HeroGUI", "HeroSkill\\SkillEnable0").GetImageID(), 1906300133);
}

TEST_F(RoleWindows, TheHerosBagSpeaksInHisName)
{
    Summon();
    Give(kPotions, 3, site_bag_0, kHero, 5);
    Give(kPotions + 1, 3, site_bag_0 + 1, kHero, 5, true);
    Give(kSword, 1, site_bag_0);
    GUIFormManager::Instance().ShowClass<HeroPackage>();
    Pass();
    sent.Take();
    auto* const bag = GUIFormManager::Instance().GetClass<HeroPackage>();
    EXPECT_EQ(Shown("HeroPackage", "Item0"), kPotions);
    ASSERT_TRUE(bag->MoveItemIn(GUIDataManager::Instance().m_PackageData.Data[0]));
    EXPECT_THAT(sent.Take(), ElementsAre("DummyItemMove src_guid=7 dst_guid=" + std::to_string(kHero) +
                                         " dst_site=24 item_guid=100001"));
    GUIFormManager::Instance().OpenItemWindow(ITEMWINDOW_PACK, {}); // his master's lies in front, and takes nothing
    Part("HeroPackage", "Item0").RaiseEventM(mouse_rbUp);
    EXPECT_THAT(sent.Take(), ElementsAre("hero: ItemApply item_guid=100003"));
    GUIFormManager::Instance().CloseItemWindow(ITEMWINDOW_PACK);

    const auto drag = [&](int from, const char* to) {
        RDWndItemCtrl& cell = Part<RDWndItemCtrl>("HeroPackage", ("Item" + std::to_string(from)).c_str());
        cell.RaiseEventM(mouse_lbDown);
        DropOn(Part("HeroPackage", to));
    };
    drag(0, "Item5");
    EXPECT_THAT(sent.Take(), ElementsAre("hero: ItemMove item_guid=100003 dest_site=27"));
    GameItemData::Instance().InvalidateGUIData();
    Pass();
    drag(0, "Item1"); // one stack is bound
    EXPECT_THAT(sent.Take(), IsEmpty());
    OpenBox::Ok();
    EXPECT_THAT(sent.Take(), ElementsAre("hero: ItemMove item_guid=100003 dest_site=23"));

    TestTown::Tell(HeroDestroyNtf{kHero});
    Pass();
    EXPECT_FALSE(GUIFormManager::Instance().GetClass<HeroPackage>());
}

TEST_F(RoleWindows, PlayerAndHeroHitTogetherWithWhatTheHeroKnows)
{
    AddSkill(1041, 104, 1, 4, 1);
    SkillDBMgr::Instance().Get(1041)->Type = skill_type_joint;
    GameWndLibAPI::Run("OnHeroDoJoinHit");
    Summon();
    Learn(*PlayerHeroCL::Get(), {1011, 1041});
    sent.Take();
    GameWndLibAPI::Run("OnHeroDoJoinHit");
    EXPECT_THAT(sent.Take(), ElementsAre(testing::StartsWith("JointHit id=1041")));
}

TEST_F(RoleWindows, TheHerosTitlesAreAskedForInHisName)
{
    Summon();
    GUIDataManager::Instance().m_HeroTitle = {5};
    auto* const page = new HeroTitle("HeroTitle", m_windows.GetDeskTopM());
    Pass();
    sent.Take();
    auto& list = Part<RDWndListBox>("HeroTitle", "TitlesLB");
    EXPECT_EQ(list.GetStrNum(), 2);
    list.SetCurSel(1);
    Press("HeroTitle", "ShowTitle");
    EXPECT_THAT(sent.Take(), IsEmpty()) << "he hasn't earned it";
    list.SetCurSel(0);
    Press("HeroTitle", "ShowTitle");
    EXPECT_THAT(sent.Take(), ElementsAre("hero: TitleApply title_id=5"));
    page->CloseM();
}

// ---- Top lists and achievements

TEST_F(RoleWindows, AListIsAskedForOnceWhileItHolds)
{
    GameStatus::Instance().m_PlayerSelfName = "阿澈";
    ToplistAck list;
    list.time = 1000;
    list.info.resize(2);
    list.info[0].player_name = "小棠";
    list.info[1].player_name = "阿澈";
    RankDataMgr::Instance().SetLevelRank(list);
    Pass();
    EXPECT_TRUE(GUIFormManager::Instance().GetClass<RankWnd>()) << "it opens with the list";
    auto& rows = Part<RDWndListBox>("RankWnd", "RANK_LIST");
    EXPECT_EQ(rows.GetStrNum(), 2);
    EXPECT_TRUE(Text("RankWnd", "EDIT_MYRANK").ends_with("2"));
    EXPECT_THAT(sent.Take(), IsEmpty());
    const auto choose = [&](const char* button) { Part("RankWnd", button).RaiseEventM(mouse_lbDown); };
    choose("BTN_LEVEL_WAR");
    EXPECT_THAT(sent.Take(), ElementsAre("ToplistReq type=1"));
    EXPECT_EQ(rows.GetStrNum(), 0);
    list.type = 5;
    RankDataMgr::Instance().SetLevelRank(list); // another one, for scripts
    EXPECT_EQ(rows.GetStrNum(), 0);
    list.type = 1;
    RankDataMgr::Instance().SetLevelRank(list);
    EXPECT_EQ(rows.GetStrNum(), 2);
    choose("BTN_LEVEL_TOTAL");
    EXPECT_THAT(sent.Take(), IsEmpty());
    EXPECT_EQ(rows.GetStrNum(), 2);
    Pass(1000);
    choose("BTN_LEVEL_WAR");
    EXPECT_THAT(sent.Take(), ElementsAre("ToplistReq type=1")) << "too old now";
    choose("BTN_LEVEL_ARCHER");
    EXPECT_THAT(sent.Take(), ElementsAre("ToplistReq type=7"));
    list.type = 7;
    RankDataMgr::Instance().SetLevelRank(list);
    EXPECT_EQ(rows.GetStrNum(), 2);

    choose("BTN_BEAUTY");
    EXPECT_FALSE(Part("RankWnd", "BTN_LEVEL_WAR").GetVisibleM());
    EXPECT_TRUE(Part("RankWnd", "BTN_BEAUTY_TOTAL").GetVisibleM());
    choose("BTN_BEAUTY");
    EXPECT_FALSE(Part("RankWnd", "BTN_BEAUTY_TOTAL").GetVisibleM());
}

TEST_F(RoleWindows, NamesAreCopiedFromAList)
{
    std::string clipboard;
    engine::Device::writeClipboard = [&](const std::string& text) { clipboard = text; };
    ToplistAck list;
    list.time = 1000;
    list.info.resize(2);
    list.info[0].player_name = "小棠";
    list.info[0].ext1 = "守灯人";
    list.info[1].player_name = "老白";
    RankDataMgr::Instance().SetLevelRank(list);
    Pass();
    auto& rows = Part<RDWndListBox>("RankWnd", "RANK_LIST");
    RDWndBase& menu = *Window(("RankWndMenu" + std::to_string(Window("RankWnd")->GetGUIID())).c_str());
    const auto choose = [&](int row, int item) {
        rows.SetCurSel(row);
        EventDataD data{&menu};
        data.lParam = item;
        menu.RaiseEventM(popupMenu_click, data);
        return std::exchange(clipboard, "");
    };
    EXPECT_EQ(choose(0, 0), "小棠");
    EXPECT_EQ(choose(0, 1), "守灯人");
    EXPECT_EQ(choose(1, 0), "老白");
    EXPECT_EQ(choose(1, 1), "") << "he is in none";
    choose(1, 2);
    EXPECT_THAT(sent.Take(), ElementsAre(testing::HasSubstr("PlayerQuery")));
    engine::Device::writeClipboard = nullptr;
}

TEST_F(RoleWindows, AchievementsAreCountedByKind)
{
    for (const auto& [id, type] : {std::pair(1, 1), {2, 1}, {3, 2}}) {
        AchievementDB row;
        row.Id = uint32_t(id);
        row.Type = u16(type);
        row.Name = "A" + std::to_string(id);
        AchievementDBMgr::Instance().Add(row.Id, row);
    }
    AchieveDataMgr& data = AchieveDataMgr::Instance();
    GloryStateAck states;
    states.glories = {{1, 2}, {2, 1}, {3, 0}, {99, 2}};
    TestTown::Events();
    data.OnRecv_GloryStateAck(states);
    EXPECT_TRUE(TestTown::Events().starts_with("118 table"));
    EXPECT_EQ(data.AllFinishStatic().All, 3);
    EXPECT_EQ(data.AllFinishStatic().Finish, 2);
    EXPECT_EQ(data.FinishStaticByAchieveTypeID(1)->Finish, 1);
    EXPECT_FALSE(data.FinishStaticByAchieveTypeID(9));
    EXPECT_EQ(data.StateByAchieveID(99), 0);
    data.OnRecv_GloryStateAck({});
    EXPECT_EQ(data.AllFinishStatic().All, 0);
    AchievementDBMgr::Instance().Clear();
}

TEST_F(RoleWindows, TwoTapsGiveUpOneQuest)
{
    for (const u16 id : {71, 72, 73}) {
        QuestTemplate::Instance().Parse("test", fmt::format(R"(<quests><quest id="{0}" name="{0}"/></quests>)", id));
        QuestData::Instance().Add(QuestAddNtf{.quest_id = id});
    }
    GUIFormManager::Instance().ShowByName("QuestDlg");
    const auto player = m_windows.HearPlayer();
    for (const uint32_t later : {0u, 120u, 1000u}) {
        TimerManager::Instance().g_curTime += later;
        Part("QuestDlg", "DropQuest").RaiseEventM(mouse_lbUp);
    }
    EXPECT_THAT(sent.Take(), ElementsAre("QuestDrop quest_id=71", "QuestDrop quest_id=72"));

    TimerManager::Instance().g_curTime += 1000;
    QuestData::Instance().Remove(71); // the chosen one, just before the tap
    Pass();
    Part("QuestDlg", "DropQuest").RaiseEventM(mouse_lbUp);
    EXPECT_THAT(sent.Take(), IsEmpty());
    GUIFormManager::Instance().CloseByName("QuestDlg");
    QuestData::Instance().Forget();
}

// ---- Whatever happens meanwhile

TEST_F(RoleWindows, RandomDeedsBreakNothing)
{
    std::mt19937 random(7);
    const auto roll = [&](int below) { return int(random() % unsigned(below)); };
    const char* const windows[] = {"RoleGUI", "HeroGUI", "HeroPackage", "OtherRoleEquiment", "RankWnd"};
    Give(kSword, 1, site_weapon);
    const std::function<void()> deeds[] = {
        [&] { Open("RoleGUI", roll(9) - 1); },
        [&] { Open("HeroGUI", roll(5) - 1); },
        [&] { GUIFormManager::Instance().ShowByName("HeroPackage"); },
        [&] { GUIFormManager::Instance().CloseByName(windows[roll(5)]); },
        [&] { Summon(); },
        [&] { TestTown::Tell(HeroDestroyNtf{kHero}); },
        [&] { Give(kSword + unsigned(roll(9)), u16(1 + roll(3)), roll(60), roll(2) ? kSelf : kHero, 1 + roll(9)); },
        [&] { GameItemData::Instance().OnReciveDelItem(kSword + unsigned(roll(9))); },
        [&] {
            PlayerQueryNtf64 seen;
            seen.player_guid = uint64_t(10 + roll(3));
            seen.item_info.resize(size_t(roll(3)));
            for (ITEM_INFO_64& item : seen.item_info)
                item = {.guid = uint64_t(300000 + roll(4)), .id = u16(roll(5)), .site = u16(roll(600))};
            TestTown::Tell(seen);
        },
        [&] {
            ToplistAck list;
            list.type = u8(roll(256));
            list.info.resize(size_t(roll(3)));
            RankDataMgr::Instance().SetLevelRank(list);
        },
        [&] { Self().m_PlayerSkillList.clear(); },
        [&] { Learn(Self(), {1011, 1021, 1031, 1012}); },
        [&] { GUIDataManager::Instance().AddTitle(roll(12)); },
        [&] { // any event on any control, from any handler
            RDWndBase* at = Window(windows[roll(5)]);
            while (at && at->GetChildCount() > 0 && roll(4))
                at = at->GetChildM(roll(at->GetChildCount()));
            constexpr int kEvents[] = {mouse_lbDown, mouse_lbUp,    mouse_lbClick,
                                       mouse_rbUp,   mouse_rbClick, mouse_lbDbClick};
            if (at)
                at->RaiseEventM(kEvents[roll(6)], {at, 0, {}});
        },
    };
    for (int i = 0; i < 4000; ++i) {
        deeds[roll(int(std::size(deeds)))]();
        if (roll(3) == 0)
            Pass(uint32_t(roll(400)));
    }
    MouseManager::Instance().ClearMouseGUIItem();
}

} // namespace

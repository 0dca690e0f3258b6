// Bag and warehouse under fingers: a thing is always where the server says, and no cell keeps a ghost of it.
#include "game/gui/testing/window_test.h"
#include "game/stores/testing/items_fixture.h"

#include "game/cells/wnd_item_ctrl.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/gui_tip.h"
#include "game/lua/lua_manager.h"
#include "game/stores/chat_sending.h"
#include "game/windows/items/item_split_dlg.h"
#include "game/windows/items/package.h"
#include "game/windows/items/ware_house.h"

#include "engine/ui/text.h"

#include "common/archive.h"
#include "common/file.h"
#include "game/lua/lua_module.h"
#include "game/util/files/path_utility.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <filesystem>
#include <memory>

namespace {

using namespace protocol;
using testing::ElementsAre;
using testing::IsEmpty;

struct Things : ItemsFixture {
    using ItemsFixture::Item;
    using ItemsFixture::player;
    using ItemsFixture::Store;
    void TestBody() override {}
};

// Both windows have their cells in rows of eight, 50 apart: the bag on the left, the warehouse on the right.
constexpr const char* kCells = R"(
    local top = LuaGlobal.AttachPartent
    GUI:WndSetPosM(top, ({Package = 0, WareHouse = 500})[GUI:WndGetIDM(top)] or 0, 0)
    GUI:WndSetSizeM(top, 400, 250)
    for i = 0, 39 do
        GUI:WndAddProperty(GUI:ItemCtrlCreate(top, "Item" .. i, 0, i % 8 * 50, math.floor(i / 8) * 50, 50, 50),
            "db_click_use_item", "1")
    end
)";

struct Scripts {
    Scripts()
    {
        common::ZipWriter pack;
        for (const char* window : {"Package.lua", "WareHouse.lua"})
            pack.Add(window, kCells);
        pack.Add("ItemSplitDlg.lua", R"(
            GUI:EditCreate(LuaGlobal.AttachPartent, "ItemNum", 0, 0, 100, 20)
            GUI:ButtonCreate(LuaGlobal.AttachPartent, "OK", 0, 0, 30))");
        file = PathUtility::GetResource3DPath("Lua/GUILayout.zip");
        std::filesystem::create_directories(std::filesystem::path(file).parent_path());
        common::ReplaceFile(file, pack.Finish());
        LuaModule::InitializationScriptEngine();
        LuaManager::Instance().Init();
        LuaManager::Instance().SetLuaGlobal("PackItemCanDrag", true);
    }
    ~Scripts()
    {
        std::filesystem::remove(file);
        LuaState::Close();
    }
    std::string file;
};

class ItemWindows : public WindowTest {
protected:
    ItemWindows()
    {
        things.player.attributes[role_warehouse_size] = 20;
        GameStatus::Instance().m_EnableUseRemoteWarehouse = true;
        Add(100001, 1, 22);
        Add(100002, 2, 23, 12);
        Add(100003, 2, 24, 3);
        GUIFormManager::Instance().ShowClass<Package>();
        GUIFormManager::Instance().ShowClass<WareHouse>();
        Settle();
        things.player.sent.clear();
    }
    ~ItemWindows() override
    {
        GUIFormManager::Instance().CloseClass<Package>();
        GUIFormManager::Instance().CloseClass<WareHouse>();
        Settle();
        GameStatus::Instance().m_EnableUseRemoteWarehouse = false;
    }

    void Add(uint64_t guid, uint16_t id, int site, int amount = 1)
    {
        things.Store().AddItem(things.Item(guid, id, site, amount));
    }
    void Settle()
    {
        for (int i = 0; i < 4; ++i) {
            things.Store().UpdataItemToUI(); // as the game does once a frame
            Pass();
        }
    }
    static RDPoint Bag(int cell) { return {cell % 8 * 50 + 25, cell / 8 * 50 + 25}; }
    static RDPoint House(int cell) { return Bag(cell) + RDPoint{500, 0}; }
    void Down(RDPoint at, int finger = 0) { WindowTest::Down(float(at.x), float(at.y), finger); }
    void Up(RDPoint at, int finger = 0)
    {
        WindowTest::Move(float(at.x), float(at.y), 0, finger);
        WindowTest::Up(float(at.x), float(at.y), finger);
    }
    void Drag(RDPoint from, RDPoint to)
    {
        Down(from);
        Settle();
        Up(to);
    }
    // The item that the cell shows; 0 for none.
    template <class Window>
    static uint64_t Shown(int cell)
    {
        const auto* const window = GUIFormManager::Instance().GetClass<Window>();
        const auto* const control =
            window ? window->template Part<RDWndItemCtrl>("Item" + std::to_string(cell)) : nullptr;
        return control && control->HasItem() ? control->GetItemData()->ItemGUID : 0;
    }
    std::vector<std::string> Sent() { return std::exchange(things.player.sent, {}); }

    Scripts scripts;
    Things things;
};

TEST_F(ItemWindows, DragsAskTheServerAndShowItsAnswer)
{
    Drag(Bag(0), Bag(9));
    EXPECT_THAT(Sent(), ElementsAre("move 100001 to 31"));
    EXPECT_EQ(Shown<Package>(9), 100001u) << "most likely";
    things.Store().ChangeItem(100001, item_att_pos, 40); // it decides otherwise
    Settle();
    EXPECT_EQ(Shown<Package>(9), 0u);
    EXPECT_EQ(Shown<Package>(18), 100001u);

    Drag(Bag(18), House(3));
    EXPECT_THAT(Sent(), ElementsAre("move 100001 to 225"));
    things.Store().ChangeItem(100001, item_att_pos, 225);
    Settle();
    EXPECT_EQ(Shown<Package>(18), 0u);
    EXPECT_EQ(Shown<WareHouse>(3), 100001u);

    Drag(House(3), House(30)); // not open
    EXPECT_THAT(Sent(), IsEmpty());
    Settle();
    EXPECT_EQ(Shown<WareHouse>(3), 100001u);
}

TEST_F(ItemWindows, WhatNoWindowTakesIsBackOrDropped)
{
    Drag(Bag(0), {450, 600}); // the scene
    EXPECT_EQ(Shown<Package>(0), 0u);
    Settle();
    EXPECT_THAT(Sent(), ElementsAre("drop 100001"));
    EXPECT_EQ(Shown<Package>(0), 100001u) << "until the server says otherwise";

    auto* const other = new RDWndBase("Other", Desktop());
    other->SetPosM(0, 400);
    other->SetSizeM(400, 300);
    Settle();
    Drag(Bag(0), {200, 500});
    Settle();
    EXPECT_THAT(Sent(), IsEmpty());
    EXPECT_EQ(Shown<Package>(0), 100001u);
    EXPECT_FALSE(MouseManager::Instance().HasMouseGUIItemData());
}

TEST_F(ItemWindows, ADestroyedItemLeavesNoGhostUnderTheFinger)
{
    Down(Bag(0));
    Settle();
    ASSERT_TRUE(MouseManager::Instance().HasMouseGUIItemData());
    things.Store().OnReciveDelItem(100001);
    Settle();
    Up(Bag(5));
    Settle();
    EXPECT_THAT(Sent(), IsEmpty());
    EXPECT_EQ(Shown<Package>(0), 0u);
    EXPECT_EQ(Shown<Package>(5), 0u);
    EXPECT_FALSE(MouseManager::Instance().HasMouseGUIItemData());
}

TEST_F(ItemWindows, ACellShowsNothingOfASlotThatIsGone)
{
    auto slot = std::make_unique<ItemGUIData>();
    slot->ItemID = 2;
    slot->Invalidate = slot->ItemLock = true;
    auto* const cell = new RDWndItemCtrl("Guest", Desktop(), 0, 0xffffffff, 0, 500, 50, 50);
    cell->SetItemInfo(slot.get());
    slot->ImageID = 1900000001;
    Settle();
    std::vector<engine::ui::Text*> texts;
    cell->ComponentTransform->Owner().GetAll(texts);
    const auto lock = std::ranges::find(texts, "锁定", &engine::ui::Text::String);
    ASSERT_NE(lock, texts.end());
    slot.reset();
    Settle();
    EXPECT_EQ((*lock)->String(), "");
}

TEST_F(ItemWindows, ASecondFingerNeitherTakesNorEndsTheDrag)
{
    Down(Bag(0));
    Settle();
    Down(Bag(1), 1);
    Settle();
    EXPECT_EQ(MouseManager::Instance().GetMouseGUIItemData().ItemGUID, 100001u);
    Up(Bag(7), 1);
    EXPECT_THAT(Sent(), IsEmpty());
    Up(Bag(6));
    EXPECT_THAT(Sent(), ElementsAre("move 100001 to 28"));
}

TEST_F(ItemWindows, ASecondTapUsesAndOneTapExplains)
{
    Tap(75, 25);
    Pass(100);
    Tap(75, 25);
    Settle();
    EXPECT_THAT(Sent(), ElementsAre("use 100002"));
    EXPECT_EQ(Shown<Package>(1), 100002u);
    EXPECT_FALSE(Desktop()->FindChildM("GUITipPanel"));
    Pass(1000);
    Tap(25, 25);
    for (int i = 0; i < 20; ++i)
        Pass();
    EXPECT_TRUE(Desktop()->FindChildM("GUITipPanel"));
    EXPECT_THAT(Sent(), IsEmpty());
}

TEST_F(ItemWindows, APressBesideATipGoesOn)
{
    const auto wait = [this] {
        for (int i = 0; i < 20; ++i)
            Pass();
    };
    const auto owner = [this]() -> std::string {
        const RDWndBase* const panel = Desktop()->FindChildM("GUITipPanel");
        const auto* const tip = panel ? panel->Part<GUITip>("GUITipBase0") : nullptr;
        return tip && tip->m_Owner ? tip->m_Owner.Get()->GetIDM() : "";
    };
    Tap(25, 25);
    wait();
    EXPECT_EQ(owner(), "Item0");
    Tap(75, 25);
    wait();
    ASSERT_EQ(owner(), "Item1");
    RDWndBase* const panel = Desktop()->FindChildM("GUITipPanel");
    panel->SetSizeM(1280, 720);
    RDWndBase* const tip = panel->FindChildM("GUITipBase0");
    tip->SetPosM(0, 0);
    tip->SetSizeM(50, 50); // above the first cell
    wait();
    Tap(25, 25);
    wait();
    EXPECT_EQ(owner(), "Item1") << "a press on it is its own";
}

TEST_F(ItemWindows, AClickWithControlLinksTheThingIntoTheChat)
{
    std::vector<uint64_t> linked;
    const DoorFilled<void(uint64_t)> link{ChatSending::LinkItem, [&](uint64_t item) { linked.push_back(item); }};
    engine::Input::Send({.kind = engine::KeyEvent::Down, .key = engine::Key::LeftControl});
    Frame();
    Tap(25, 25);
    Settle();
    EXPECT_THAT(linked, ElementsAre(100001u));
    EXPECT_EQ(Shown<Package>(0), 100001u);
    EXPECT_FALSE(MouseManager::Instance().HasMouseGUIItemData());
    engine::Input::Send({.kind = engine::KeyEvent::Up, .key = engine::Key::LeftControl});
    Frame();
    Tap(25, 25);
    EXPECT_EQ(linked.size(), 1u);
}

TEST_F(ItemWindows, ThoseThatOpenAgainAtOnceStayKnown)
{
    GUIFormManager& windows = GUIFormManager::Instance();
    windows.CloseClass<WareHouse>();
    windows.ShowClass<WareHouse>();
    Settle();
    EXPECT_TRUE(windows.GetClass<WareHouse>());
    Sent(); // it asks for its things
    GUIFormManager::Instance().GetClass<Package>()->PackItem_OnRButtonUp(0);
    EXPECT_THAT(Sent(), ElementsAre("move 100001 to 222")) << "it is stored, not worn";
}

TEST_F(ItemWindows, ABagThatOpensAgainLocksNothingOfBefore)
{
    ItemGUIDataCL& slot = GUIDataManager::Instance().m_PackageData.Data[1];
    GUIFormManager::Instance().CloseClass<Package>();
    Settle();
    slot.ItemLock = true; // a window had the thing, and has closed meanwhile
    GUIFormManager::Instance().ShowClass<Package>();
    Settle();
    EXPECT_FALSE(slot.ItemLock);
}

TEST_F(ItemWindows, ShowWhatScriptsLock)
{
    const ItemGUIDataCL& slot = GUIDataManager::Instance().m_PackageData.Data[1];
    GUIDataManager::Instance().CustomLockItem(100002);
    Settle();
    EXPECT_TRUE(slot.ItemLock);
    things.Store().ChangeItem(100002, item_att_amount, 11);
    Settle();
    EXPECT_TRUE(slot.ItemLock) << "the views are new, the lock is old";
    GUIDataManager::Instance().CustomUnLockItem(100002);
    Settle();
    EXPECT_FALSE(slot.ItemLock);
}

TEST_F(ItemWindows, SplittingAsksForANumberBelowTheStacks)
{
    std::function<void()> meanwhile = [] {};
    const auto split = [&](const char* number) {
        MouseManager::Instance().SetMouseStatus(MOUSESTATUS_SPLIT);
        Drag(Bag(1), Bag(1));
        RDWndBase* const dialog = Desktop()->FindChildM("ItemSplitDlg");
        ASSERT_TRUE(dialog);
        dialog->FindChildM("ItemNum")->SetTextM(number);
        meanwhile();
        dialog->FindChildM("OK")->RaiseEventM(mouse_lbClick);
        Settle();
        EXPECT_FALSE(Desktop()->FindChildM("ItemSplitDlg"));
        EXPECT_EQ(MouseManager::Instance().GetMouseStatus(), MOUSESTATUS_NORMAL);
    };
    for (const char* const wrong : {"", "0", "12", "99999999999999999999"})
        split(wrong);
    EXPECT_THAT(Sent(), IsEmpty());
    split("11");
    EXPECT_THAT(Sent(), ElementsAre("ItemSplit"));
    meanwhile = [this] { // another thing comes to the stack's place
        things.Store().ChangeItem(100002, item_att_pos, 40);
        things.Store().ChangeItem(100001, item_att_pos, 23);
        Settle();
    };
    split("11");
    EXPECT_THAT(Sent(), ElementsAre("ItemSplit"));
}

TEST_F(ItemWindows, TheWarehouseAsksAnewWhenAllIsForgotten)
{
    Settle();
    Sent();
    things.Store().Forget(); // the line was cut
    Settle();
    Settle();
    EXPECT_THAT(Sent(), ElementsAre("ItemSeg"));
}

} // namespace

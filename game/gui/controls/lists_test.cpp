// Lists, choices, trees, menus, pages and boxes, driven as fingers do it. Lines of lists are 30 high here.
#include "game/gui/controls/message_box.h"
#include "game/gui/controls/rd_scroll_wnd.h"
#include "game/gui/controls/wnd_combo_box.h"
#include "game/gui/controls/wnd_popup_menu.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/controls/wnd_tree.h"
#include "game/gui/controls/wnd_view.h"
#include "game/gui/testing/window_test.h"
#include "game/gui/text_tools.h"

#include "engine/ui/text.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

class Lists : public WindowTest {
protected:
    Lists()
    {
        for (const int64_t id : {1900100100, 1900100104, 1900100108})
            KnowPicture(id, 20, 20);
    }
    RDWndListBox& List(int rows, int height = 150)
    {
        auto* list = new RDWndListBox("List", Desktop(), 100, 100, 300, height);
        for (int i = 0; i < rows; ++i)
            list->ListAddString(std::to_string(i));
        list->SetOnSelectChange([this](EventDataD& data) { told.push_back(data.pos.y); });
        list->SetOnPosChange([this](EventDataD&) { told.push_back(-100); });
        Pass();
        return *list;
    }
    void Wheel(float x, float y, int lines) { m_windows->PostMessageM(MOUSEWHEEL, uint32_t(lines), x, y, 0); }
    std::vector<int> Told() { return std::exchange(told, {}); }

    std::vector<int> told;
};

// ---- Lists

TEST_F(Lists, CellsFillRowByRow)
{
    RDWndListBox& list = List(0);
    list.SetColumnNum(2);
    for (const char* text : {"a", "b", "c"})
        list.ListAddString(text);
    EXPECT_EQ(list.GetStrNum(), 2);
    EXPECT_EQ(list.GetString(0, 1), "b");
    list.DelString(1); // the half-filled one: the next text begins a new row
    list.ListAddString("d");
    EXPECT_EQ(list.GetString(1, 0), "d");
    EXPECT_EQ(list.GetString(1, 1), "");
    EXPECT_EQ(list.GetString(7, 0), "");
    list.SetColumnNum(-3);
    EXPECT_EQ(list.GetColumnNum(), 1);
    list.SortByText(true, 0);
    EXPECT_EQ(list.GetString(0), "d");
}

TEST_F(Lists, RowsAreChosenAndScrolled)
{
    RDWndListBox& list = List(12); // five are seen
    Tap(150, 100 + 31);
    EXPECT_THAT(Told(), ElementsAre(1));
    Tap(150, 100 + 31); // again
    EXPECT_THAT(Told(), ElementsAre());
    Wheel(150, 150, -1);
    EXPECT_EQ(list.GetTopIdx(), 1);
    EXPECT_THAT(Told(), ElementsAre(-100));
    Tap(150, 100 + 31);
    EXPECT_THAT(Told(), ElementsAre(2));
    list.SetCurSel(9);
    EXPECT_EQ(list.GetTopIdx(), 7);
    EXPECT_THAT(Told(), ElementsAre(-100, 9));
    Wheel(150, 150, -1); // at the end
    EXPECT_THAT(Told(), ElementsAre());
    while (list.GetStrNum() > 3)
        list.DelString(0);
    EXPECT_EQ(list.GetTopIdx(), 0);
    Pass();
    EXPECT_EQ(list.FindChildM("scrollV"), nullptr);
}

TEST_F(Lists, TheSameRowStaysChosen)
{
    RDWndListBox& list = List(12);
    list.SetCurSel(6);
    Told();
    const int top = list.GetTopIdx();
    const auto fill = [&](int from, int to) {
        list.FillAnew([&] {
            for (int i = from; i > to; --i)
                list.ListAddString(std::to_string(i));
        });
    };
    fill(15, 0); // the other way round
    EXPECT_EQ(list.GetString(list.GetCurSel().y), "6");
    EXPECT_EQ(list.GetTopIdx(), top);
    list.DelString(0);
    EXPECT_EQ(list.GetString(list.GetCurSel().y), "6");
    EXPECT_THAT(Told(), ElementsAre());
    fill(5, 0);
    EXPECT_THAT(Told(), ElementsAre(-1));
    list.SetCurSel(2);
    list.DelString(2);
    EXPECT_EQ(list.GetCurSel().y, -1) << "the next one wasn't chosen by anybody";
    list.SetCurSel(1);
    list.DelOnlyString(1);
    EXPECT_EQ(list.GetCurSel().y, 1);
}

// Half of the frames come without a pass.
TEST_F(Lists, WhatIsFilledAnewDoesNotBlink)
{
    RDWndListBox& list = List(2);
    auto& text = *new RDWndRichEdit("Text", Desktop(), 500, 100, 200, 104);
    text.AppendString("0\n1");
    Pass();
    const auto seen = [](const RDWndBase& window) {
        std::vector<engine::ui::Text*> texts;
        window.ComponentTransform->Owner().GetAll(texts);
        std::string all;
        for (const engine::ui::Text* one : texts)
            if (one->Owner().IsActiveInTree())
                all += one->String();
        return all;
    };
    const auto both = [&] { return seen(list) + "|" + seen(text); };
    EXPECT_EQ(both(), "01|01");
    list.Clear();
    list.ListAddString("2");
    text.Clear();
    text.AppendString("2");
    EXPECT_EQ(both(), "01|01");
    Pass();
    EXPECT_EQ(both(), "2|2");
    list.Clear();
    text.Clear();
    Pass();
    EXPECT_EQ(both(), "|");
}

TEST_F(Lists, RowsFollowTheFingerAndAreNotChosenByIt)
{
    RDWndListBox& list = List(100);
    Down(150, 240);
    for (int y = 230; y >= 110; y -= 10)
        Move(150, float(y), 10);
    EXPECT_EQ(list.GetTopIdx(), 0); // not unless it is asked for
    Up(150, 110);
    Told();
    list.SetSlidable(true);
    struct Marked : RDWndListBoxItemBase {
        int GetHeight() const override { return 30; }
        void Draw(bool isPointerOnRow) override { isMarked |= isPointerOnRow; }
        bool isMarked = false;
    } rows;
    for (int row = 0; row < list.GetStrNum(); ++row)
        list.SetItemWnd(row, 0, &rows);
    Down(150, 240);
    for (int y = 230; y >= 110; y -= 10)
        Move(150, float(y), 10);
    Up(150, 110);
    EXPECT_EQ(list.GetTopIdx(), 4);
    EXPECT_THAT(Told(), testing::Each(-100));
    Pass();
    EXPECT_FALSE(rows.isMarked);
    Down(150, 200);
    Move(160, 200);
    Pass();
    EXPECT_TRUE(std::exchange(rows.isMarked, false)) << "as long as a finger is on it";
    Up(700, 200); // beside the list
    Pass();
    EXPECT_FALSE(rows.isMarked);
}

TEST_F(Lists, TheBarShowsAnyPlace)
{
    RDWndListBox& list = List(105);
    auto* bar = static_cast<RDWndScrollBarV*>(list.FindChildM("scrollV"));
    ASSERT_TRUE(bar);
    EXPECT_EQ(bar->GetRengeM().max, 101);
    bar->SetCurPos(51);
    EXPECT_EQ(list.GetTopIdx(), 50);
    const float x = 100 + 300 - 10;
    Down(x, 100 + 75);
    Move(x, 400);
    Up(x, 400);
    EXPECT_EQ(list.GetTopIdx(), 100);
    Tap(x, 100 + 10); // one step up
    EXPECT_EQ(list.GetTopIdx(), 99);
}

// ---- Choices

TEST_F(Lists, AComboBoxShowsWhatIsChosen)
{
    auto* box = new RDWndComboBox("Box", Desktop(), 0, 100, 100, 120, 20, 90);
    int changes = 0;
    box->SetOnStringChange([&](EventDataD&) { ++changes; });
    for (uint32_t id = 10; const char* text : {"甲", "乙", "丙"})
        box->AddString(text, id++);
    Pass();
    const auto choose = [&](float y) {
        Tap(210, 110); // the button
        ASSERT_TRUE(box->GetListBoxM()->GetVisibleM());
        Tap(110, 120 + y);
        EXPECT_FALSE(box->GetListBoxM()->GetVisibleM());
    };
    choose(10); // the first one too, while nothing is shown yet
    EXPECT_EQ(box->GetTextM(), "甲");
    choose(10);
    EXPECT_EQ(changes, 1);
    choose(70);
    EXPECT_EQ(box->GetCurSelectID(), 12u);
    EXPECT_EQ(changes, 2);
    box->SetCurSelect(1);
    EXPECT_EQ(box->GetListBoxM()->GetCurSel().y, 1);
    for (uint32_t id = 13; id < 20; ++id)
        box->AddString("丁", id);
    Tap(150, 110); // its text opens the list too
    EXPECT_TRUE(box->GetListBoxM()->GetVisibleM());
    const int top = box->GetListBoxM()->GetTopIdx();
    Down(150, 200);
    Move(150, 160, 40);
    Move(150, 130, 30);
    Up(150, 130);
    EXPECT_EQ(box->GetListBoxM()->GetTopIdx(), top + 2) << "a drag scrolls";
    EXPECT_EQ(box->GetTextM(), "乙");
    EXPECT_TRUE(box->GetListBoxM()->GetVisibleM());
    box->SafeDelete();
    EXPECT_EQ(m_windows->GetDragDownBox(), nullptr);
}

// ---- Trees

TEST_F(Lists, TreesStandFurtherInBelowARootThatIsShown)
{
    auto* tree = new RDWndTree("Tree", 100, 100, 300, 180, Desktop());
    EXPECT_TRUE(tree->ReadFromString(R"(<t><item id="a" title="甲"/></t>)"));
    const auto left = [&](bool isRootShown) {
        tree->SetRootIsVisible(isRootShown);
        Pass();
        Pass();
        std::vector<engine::ui::Text*> texts;
        tree->ComponentTransform->Owner().GetAll(texts);
        const auto title = std::ranges::find(texts, "甲", &engine::ui::Text::String);
        glm::vec2 place(0);
        EXPECT_TRUE(title != texts.end() && (*title)->Box().ToScreen(glm::vec2(0), place));
        return place.x;
    };
    const float usual = left(false); // and the root is open from now on
    EXPECT_GT(left(true), usual);
    EXPECT_EQ(left(false), usual);
}

TEST_F(Lists, ATreeOpensWhatIsTapped)
{
    auto* tree = new RDWndTree("Tree", 100, 100, 300, 180, Desktop());
    tree->SetRootIsVisible(false);
    EXPECT_TRUE(tree->ReadFromString(R"(<t><item id="a" title="甲"/><item id="a1" parent="a" title="乙" content="话"/>)"
                                     R"(<item id="b" parent="" title="丙" content=""/></t>)"));
    EXPECT_FALSE(tree->ReadFromString(R"(<t><item id="c" reduce="perhaps"/></t>)"));
    std::vector<std::string> chosen;
    tree->SetOnClickItem([&](EventDataD&) { chosen.push_back(tree->GetCurSelectItemID()); });
    Pass();
    Pass();
    EXPECT_EQ(tree->GetTotalLineNum(), 2);
    Tap(150, 109); // no move came before
    Pass();
    EXPECT_EQ(tree->GetTotalLineNum(), 3);
    Tap(150, 127);
    Pass();
    EXPECT_EQ(tree->GetTotalLineNum(), 4); // with its text
    Tap(150, 145);                         // the text is no item
    Tap(150, 163);
    EXPECT_THAT(chosen, ElementsAre("a", "a1", "b"));
    tree->DelItem("b");
    EXPECT_EQ(tree->GetCurSelectItemID(), "");
    tree->DelItem("root");
    Pass();
    EXPECT_EQ(tree->GetTotalLineNum(), 0);
}

TEST_F(Lists, ATreeScrollsByLines)
{
    auto* tree = new RDWndTree("Tree", 100, 100, 300, 180, Desktop());
    for (int i = 0; i < 29; ++i)
        tree->GetRoot()->AddChild(RDWndTree::CreateTreeItem(std::to_string(i), "", "", "t", "", true, ""));
    tree->FoldItem("root", tree_open);
    Pass();
    Pass();
    tree->SetScrollPos(50);
    EXPECT_EQ(tree->GetTopLineIdx(), 10);
    EXPECT_EQ(tree->GetScrollPos(), 50);
    Wheel(150, 150, -3);
    EXPECT_EQ(tree->GetTopLineIdx(), 13);
    tree->SetCurSelectItemByID("28");
    Pass();
    EXPECT_EQ(tree->GetTopLineIdx(), 20);
}

TEST_F(Lists, AFingerScrollsATreeWithoutChoosing)
{
    auto* tree = new RDWndTree("Tree", 100, 100, 300, 180, Desktop());
    for (int i = 0; i < 29; ++i)
        tree->GetRoot()->AddChild(RDWndTree::CreateTreeItem(std::to_string(i), "", "", "t", "", true, ""));
    tree->FoldItem("root", tree_open);
    tree->SetOnClickItem([&](EventDataD&) { told.push_back(1); });
    Pass();
    Pass();
    Down(150, 250);
    Move(150, 214, 36);
    Move(150, 178, 36);
    Up(150, 178);
    EXPECT_EQ(tree->GetTopLineIdx(), 4);
    EXPECT_THAT(Told(), testing::IsEmpty());
}

TEST_F(Lists, ATreeMayBeFilledAnewWhileItTellsOfItsLines)
{
    auto* tree = new RDWndTree("Tree", 100, 100, 300, 180, Desktop());
    const auto fill = [tree](int count) {
        tree->ClearAll();
        for (int i = 0; i < count; ++i)
            tree->GetRoot()->AddChild(RDWndTree::CreateTreeItem(std::to_string(i), "", "", "t", "", true, ""));
    };
    tree->SetOnTopChange([&](EventDataD&) { fill(3); });
    tree->FoldItem("root", tree_open);
    fill(5);
    Pass();
    Pass();
    EXPECT_EQ(tree->GetTotalLineNum(), 4);
}

// ---- Menus

TEST_F(Lists, MenusOpenTheirMenus)
{
    auto* menu = new RDWndPopupMenu("Menu", Desktop());
    menu->SetPosM(100, 100);
    for (const auto& [id, parent] : {std::pair(1, -1), {2, -1}, {3, 2}, {4, 3}})
        menu->AddItem(id, "AA", 0, parent);
    menu->SetOnPopupMenuClick([this](EventDataD& data) { told.push_back(int(data.lParam)); });
    EXPECT_EQ(menu->GetSizeM(), (RDSize{10 + 20 + 20, 40}));
    menu->ShowPopupMenu(false);
    Pass();
    Tap(110, 130); // what has a menu tells nothing
    Pass();
    RDWndPopupMenu* second = menu->GetItem(2)->childMenu.Get();
    EXPECT_TRUE(second->GetVisibleM());
    EXPECT_EQ(second->GetPosM(), (RDPoint{50, 20}));
    Tap(160, 130);
    Pass();
    EXPECT_EQ(menu->GetItem(3)->childMenu.Get()->GetParentM(), second);
    EXPECT_THAT(Told(), ElementsAre());
    Tap(210, 130);
    EXPECT_THAT(Told(), ElementsAre(4));
    EXPECT_FALSE(menu->GetVisibleM());

    menu->SetItemVisiable(1, false);
    menu->ShowPopupMenu(false);
    EXPECT_EQ(menu->GetSizeM().cy, 20);
    Tap(900, 600);
    EXPECT_FALSE(menu->GetVisibleM());

    // Where the screen ends it opens above the finger, whose second tap chooses nothing.
    menu->SetItemVisiable(1, true);
    menu->SetItemVisiable(2, false);
    Tap(300, 715);
    menu->ShowPopupMenu(true);
    Tap(300, 715);
    EXPECT_THAT(Told(), ElementsAre());
    EXPECT_TRUE(menu->GetVisibleM());
    Pass(600);
    Tap(300, 715);
    EXPECT_THAT(Told(), ElementsAre(1));
}

// ---- Pages and scrolling windows

TEST_F(Lists, PagesTurnOneAtATime)
{
    auto* view = new RDWndView("View", Desktop());
    view->SetPosM(100, 100);
    view->SetSizeM(3 * 410, 200);
    view->SetPenetratType(PenetratPages);
    int clicks = 0, presses = 0;
    auto* inside = new RDWndBase("Inside", view);
    inside->SetSizeM(3 * 410, 200);
    inside->SetOnLButtonClick([&](EventDataD&) { ++clicks; });
    inside->SetOnPress([&](EventDataD&) { ++presses; });
    view->SetEventM(rdwndview_page_change, [this](EventDataD& data) { told.push_back(int(data.lParam)); });
    Pass();
    const auto swipe = [&](int way) {
        Down(300, 150);
        for (int x = 0; x != way; x += way / 10)
            Move(float(300 + x), 150);
        Move(float(300 + way), 150);
        Up(float(300 + way), 150);
        for (int i = 0; i < 60; ++i)
            Pass();
        return (100 - view->GetPosM().x) / 410;
    };
    EXPECT_EQ(swipe(-50), 0); // falls back
    EXPECT_EQ(swipe(-100), 1);
    EXPECT_EQ(swipe(-100), 2);
    EXPECT_EQ(swipe(-100), 2);
    EXPECT_EQ(swipe(100), 1);
    EXPECT_EQ(clicks + presses, 0);
    Tap(300, 150);
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(presses, 1);
    view->SetCurPage(99);
    Pass();
    EXPECT_EQ(view->GetPosM().x, 100 - 820);
    EXPECT_THAT(Told(), ElementsAre(2, 3, 2, 3));
    view->SetAutoScrollRatio(0.01f); // slow, but it arrives
    view->SetCurPage(1);
    Pass();
    swipe(-100);
    for (int i = 0; i < 400; ++i)
        Pass();
    EXPECT_EQ(view->GetPosM().x, 100 - 410);
}

TEST_F(Lists, AScrollWindowMovesWhatIsInIt)
{
    auto* window = new RDScrollWnd("Scroll", Desktop());
    window->SetSizeM(200, 100);
    auto* inside = new RDWndListBox("Inside", window, 0, 0, 150, 250); // leaves the wheel to it
    for (int i = 0; i < 100; ++i)
        inside->ListAddString("row");
    for (int i = 0; i < 8; ++i)
        Pass();
    Wheel(50, 50, -1);
    EXPECT_EQ(window->GetTopPos(), 15);
    for (int i = 0; i < 20; ++i)
        Wheel(50, 50, -1);
    EXPECT_EQ(window->GetTopPos(), 150);
    window->SetScrollPos(33); // 49.5: halves go to even numbers
    for (int i = 0; i < 8; ++i)
        Pass();
    EXPECT_EQ(window->GetTopPos(), 50);
    Down(50, 80);
    Move(50, 60, 20);
    Move(50, 50, 10);
    Up(50, 50);
    EXPECT_EQ(window->GetTopPos(), 80); // the content stays under the finger
    inside->CloseM();
    for (int i = 0; i < 8; ++i)
        Pass();
    EXPECT_EQ(window->GetTopPos(), 0);
    Pass(500);
    EXPECT_TRUE(Down(50, 50)); // nothing lies there
}

// ---- Boxes

TEST_F(Lists, QuestionsWaitBesideEachOther)
{
    const auto ask = [&](const char* ID, int yes, int no) {
        auto* box = new MessageBox(ID, MESSAGE_DEFAULT, MESSAGE_STYLE_OKCANCEL);
        box->SetOnCloseOK([this, yes](EventDataD&) { told.push_back(yes); });
        box->SetOnCloseCancel([this, no](EventDataD&) { told.push_back(no); });
        new RDWndBase("MessageBox_Cancle", box);
        return box;
    };
    MessageBox *first = ask("First", 1, -1), *second = ask("Second", 2, -2);
    first->OK_OnLButtonUp(); // not in the order of asking
    second->Cancle_OnLButtonUp();
    EXPECT_THAT(Told(), ElementsAre(1, -2));
    second->OK_OnLButtonUp(); // answered already
    const WndRef older = ask("Same", 3, -3);
    ask("Same", 4, -4);
    Pass();
    EXPECT_FALSE(older);
    EXPECT_THAT(Told(), ElementsAre());

    auto* owner = new RDWndBase("Owner", Desktop());
    const WndRef owned = ask("Owned", 5, -5);
    static_cast<MessageBox*>(owned.Get())->SetOwner(*owner);
    owner->CloseM();
    for (int i = 0; i < 3; ++i)
        Pass();
    EXPECT_FALSE(owned);
    EXPECT_THAT(Told(), ElementsAre());

    // The back key says no to the one in front, and closes nothing behind it.
    const WndRef behind = new RDWndBase("Behind", Desktop());
    behind.Get()->SetIsESCClose(true);
    ask("Below", 6, -6);
    ask("Above", 7, -7);
    for (const int answer : {-7, -6, -4}) {
        EXPECT_TRUE(UIManager::The().CloseWindowByESC());
        Pass();
        EXPECT_THAT(Told(), ElementsAre(answer));
        EXPECT_TRUE(behind);
    }
    EXPECT_TRUE(UIManager::The().CloseWindowByESC());
    for (int i = 0; i < 3; ++i)
        Pass();
    EXPECT_FALSE(behind);

    MessageBox::SetNeedShow(MESSAGE_DEFAULT, false);
    MessageBox::SetNeedShow(BUY_GAMEMALL_ITEM, false);
    EXPECT_TRUE(MessageBox::GetNeedShow(MESSAGE_DEFAULT));
    EXPECT_FALSE(MessageBox::GetNeedShow(BUY_GAMEMALL_ITEM));
    MessageBox::SetNeedShow(BUY_GAMEMALL_ITEM, true);
}

// ---- Texts

TEST(TextTools, NumbersAndCutsAsPeopleReadThem)
{
    EXPECT_EQ(WrapNum(9999), "9999");
    for (const auto& [number, text] :
         {std::pair(10500, "1"), {12345, "1.2"}, {100'500'000, "1"}, {120'500'000, "1.2"}, {123'456'789, "1.23"}})
        EXPECT_EQ(WrapNum(number).substr(0, std::string_view(text).size()), text) << number;
    FontInfo font;
    font.FontWidth = 20;
    EXPECT_EQ(RDCutString(&font, "ab\ncd", 100, true).first, "ab\n");
    EXPECT_EQ(RDCutString(&font, "灯河", 10).second, "灯河");
    EXPECT_EQ(RDCutString(&font, "灯河", 39).first, "灯");
    const CutText cut = RDCutU8String(&font, "ab\ncd", 100, true);
    EXPECT_EQ(cut.rest, "cd");
    EXPECT_EQ(cut.width, 20);
    EXPECT_THAT(SplitImageIDFromStr("1,,20", ','), ElementsAre(1, 20));
}

} // namespace

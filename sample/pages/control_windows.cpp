// A window for each family of controls, opened from the sample desktop.
#include "control_windows.h"

#include "game/gui/controls/input_box.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/controls/progress_bar.h"
#include "game/gui/controls/rd_scroll_wnd.h"
#include "game/gui/controls/wnd_check.h"
#include "game/gui/controls/wnd_combo_box.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/controls/wnd_list_box.h"
#include "game/gui/controls/wnd_popup_menu.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/controls/wnd_scroll_bar.h"
#include "game/gui/controls/wnd_slider.h"
#include "game/gui/controls/wnd_tree.h"
#include "game/gui/controls/wnd_view.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "sample_window.h"

#include <fmt/format.h>

namespace {

constexpr int64_t kFirstThing = 1856000000;
constexpr const char* kPeople[] = {"阿澈", "小棠", "老白", "闻溪", "桨声", "夜渡人", "芦花"};

// ---- Lists: a ranking of ten thousand, and choices above it

class SampleLists : public SampleWindow {
public:
    static constexpr const char* kTitle = "灯会名录";

    explicit SampleLists(const std::string& ID) : SampleWindow(ID, kTitle, 760, 540)
    {
        Caption("PlaceLabel", "地方", 40, 76, 60);
        Choices("Place", 104, {"苇桥镇", "晚汀野", "石灯门", "灯河", "沉钟渡"});
        Caption("OrderLabel", "次序", 390, 76, 60);
        Choices("Order", 454, {"先到先列", "灯数由多到少"})->SetOnStringChange([this](EventDataD&) {
            if (auto* list = Child<RDWndListBox>("List"))
                list->SortByKey(Child<RDWndComboBox>("Order")->GetCurSelect() == 1,
                                Child<RDWndComboBox>("Order")->GetCurSelect());
        });

        AddFrame(*this, "ListFrame", kThinFrame, 30, 126, 700, 336);
        auto* list = new RDWndListBox("List", this, 44, 140, 672, 308);
        list->SetColumnNum(3);
        list->SetOffsetY(10);
        list->SetSlidable(true);
        for (int i = 0; i < kRows; ++i) {
            const int lanterns = (i * 7919) % 10007;
            for (std::string text : {fmt::format("第 {} 位", i + 1), std::string(kPeople[i % std::size(kPeople)]),
                                     fmt::format("{} 盏灯", lanterns)})
                list->ListAddString(std::move(text), RDColor(i < 3 ? Gold : Ink));
            list->SetTextKey(i, 0, i); // as they came, or by their lanterns
            list->SetTextKey(i, 1, lanterns);
        }
        list->SetOnSelectChange([this, list](EventDataD& data) {
            SetChildText("Chosen",
                         data.pos.y < 0 ? "" : list->GetString(data.pos.y) + "  " + list->GetString(data.pos.y, 1));
        });
        Caption("Chosen", "点一行看看", 40, 480, 680, kWarm);
    }

private:
    static constexpr int kRows = 10000;

    RDWndComboBox* Choices(const char* ID, int x, std::initializer_list<const char*> rows)
    {
        AddFrame(*this, ID == std::string_view("Place") ? "PlaceFrame" : "OrderFrame", kThinFrame, x - 10, 70, 246, 42);
        auto* box = new RDWndComboBox(ID, this, 1900100108, x, 76, 226, 30, int(std::size(rows)) * 36);
        for (uint32_t id = 0; const char* row : rows)
            box->AddString(row, ++id, RDColor(Ink));
        if (RDWndListBox* list = box->GetListBoxM())
            list->SetOffsetY(12);
        box->SetCurSelect(0);
        return box;
    }
};

// ---- A tree with its text, and a bar beside it

class SampleTree : public SampleWindow {
public:
    static constexpr const char* kTitle = "浮灯洲指南";

    explicit SampleTree(const std::string& ID) : SampleWindow(ID, kTitle, 620, 520)
    {
        AddFrame(*this, "TreeFrame", kThinFrame, 30, 70, 560, 370);
        auto* tree = new RDWndTree("Tree", 46, 86, 500, 338, this);
        tree->SetLineHeight(32);
        tree->SetRootIsVisible(false);
        std::string items;
        int chapter = 0;
        for (const char* place : {"苇桥镇", "晚汀野", "石灯门", "灯河", "沉钟渡"}) {
            items += fmt::format(R"(<item id="p{}" parent="" title="{}" content=""/>)", ++chapter, place);
            for (int i = 0; i < 4; ++i)
                items += fmt::format(
                    R"(<item id="p{0}_{1}" parent="p{0}" title="{2}" content="{2}在{3}，天黑以后提着灯去找更好认。"/>)",
                    chapter, i, kPeople[(chapter * 3 + i) % std::size(kPeople)], place);
        }
        tree->ReadFromString("<guide>" + items + "</guide>");
        tree->FoldItem("p1", tree_open);
        auto* bar = new RDWndScrollBarV("Bar", this, 1900100104, 1900100108, 1900100100, 0, 560, 86, 338, 0, true);
        tree->SetOnTopChange([tree, bar](EventDataD&) { bar->SetCurPosNoEvent(tree->GetScrollPos()); });
        bar->SetOnScroll([tree](EventDataD& data) { tree->SetScrollPos(int(data.lParam)); });
        tree->SetOnClickItem([this, tree](EventDataD&) {
            if (const RDWndTreeItem* item = tree->GetCurSelectItem())
                SetChildText("Chosen", item->GetTitle());
        });
        Caption("Chosen", "点开一处地方", 30, 458, 560, kWarm);
    }
};

// ---- Pages to swipe through, and a window onto something larger

class SamplePages : public SampleWindow {
public:
    static constexpr const char* kTitle = "灯谱";

    explicit SamplePages(const std::string& ID) : SampleWindow(ID, kTitle, 760, 520)
    {
        AddFrame(*this, "PagesFrame", kThinFrame, 30, 70, 438, 370);
        auto* pages = new RDWndView("Pages", this, flg_wndBase_useBkBuffer);
        pages->SetPosM(44, 84);
        pages->SetSizeM(kPages * 410, 342);
        pages->SetWndViewPortSize(410, 342);
        pages->SetPenetratType(PenetratPages);
        for (int page = 0; page < kPages; ++page)
            for (int i = 0; i < 20; ++i) {
                auto* thing = new RDWndImage(fmt::format("Thing{}_{}", page, i), pages, kFirstThing + page * 20 + i,
                                             page * 410 + 18 + i % 5 * 76, 20 + i / 5 * 78);
                thing->SetOnLButtonClick([this, page, i](EventDataD&) {
                    SetChildText("Page", fmt::format("第 {} 页，第 {} 样", page + 1, i + 1));
                });
            }
        pages->SetEventM(rdwndview_page_change, [this](EventDataD& data) {
            SetChildText("Page", fmt::format("第 {} 页，共 {} 页", data.lParam, kPages));
        });
        Caption("Page", fmt::format("第 1 页，共 {} 页", kPages), 30, 458, 438, kWarm);

        AddFrame(*this, "ScrollFrame", kThinFrame, 486, 70, 244, 370);
        auto* scroll = new RDScrollWnd("Scroll", this);
        scroll->SetPosM(498, 84);
        scroll->SetSizeM(222, 342);
        for (int i = 0; i < 12; ++i) {
            auto* row = new RDWndButton(fmt::format("Row{}", i), scroll, kKnob, 36, i * 48 + 6, 0, 0);
            row->SetTextM(kPeople[size_t(i) % std::size(kPeople)]);
            row->SetTextColorM(kWarm);
        }
    }

private:
    static constexpr int kPages = 3;
};

// ---- Questions, and a menu below the finger

class SampleBoxes : public SampleWindow {
public:
    static constexpr const char* kTitle = "问答";

    explicit SampleBoxes(const std::string& ID) : SampleWindow(ID, kTitle, 560, 400)
    {
        Button("One", "告知", 60, 90, [] { MessageBox::Tell("河灯已经备好，天黑就能放。"); });
        Button("Two", "询问", 220, 90, [this] { Ask("AskSell", "要把这盏灯让给别人吗？", "让了", "留着"); });
        Button("Three", "连问两次", 380, 90, [this] {
            Ask("AskFirst", "先问：要去灯河吗？", "去灯河", "不去");
            Ask("AskSecond", "再问：要带上桨吗？", "带桨", "不带");
        });
        Button("Name", "起名", 60, 160, [] {
            auto* box = new InputBox("InputBox", UIManager::The().GetDeskTopM(), eInputBoxType_AddFriendReq);
            box->SetTextMaxCharNum(14);
            box->SetInputBoxTitle("想加谁为好友？");
        });
        Button("Gold", "存钱", 220, 160, [] {
            auto* box = new InputBox("InputBox", UIManager::The().GetDeskTopM(), eInputBoxType_SAVEMONEY);
            box->SetInputBoxTitle("存多少金币？");
        });
        Button("Menu", "菜单", 380, 160, [this] { ShowMenu(); });
        Button("Wait", "编灯", 60, 230, [] {
            GUIFormManager::Instance().ShowClass<ProgressBar>();
            if (auto* bar = GUIFormManager::Instance().GetClass<ProgressBar>()) {
                bar->SetPosM((GetDeviceWidth() - bar->GetSizeM().cx) / 2, GetDeviceHeight() - 180);
                bar->SetProgegressText("正在编一盏河灯");
                bar->StartProgess(3000);
                bar->AddTimer(1, 3500, [](int) { GUIFormManager::Instance().CloseClass<ProgressBar>(); });
            }
        });
        Caption("Answer", "还没有回答", 30, 320, 500, kWarm);
    }

private:
    void Ask(const char* ID, const std::string& text, std::string yes, std::string no)
    {
        auto* box = new MessageBox(ID, MESSAGE_DEFAULT, MESSAGE_STYLE_OKCANCEL);
        box->SetMessageText(text);
        box->SetOwner(*this);
        box->SetOnCloseOK([this, yes](EventDataD&) { SetChildText("Answer", yes); });
        box->SetOnCloseCancel([this, no](EventDataD&) { SetChildText("Answer", no); });
    }
    void ShowMenu()
    {
        auto* menu = new RDWndPopupMenu("Menu", UIManager::The().GetDeskTopM());
        menu->SetOffsetY(40);
        const char* names[] = {"私聊", "组队", "更多", "拉黑", "举报", "更多原因", "刷屏", "骂人"};
        for (const auto& [id, parent] : {std::pair(0, -1), {1, -1}, {2, -1}, {3, 2}, {4, 2}, {5, 2}, {6, 5}, {7, 5}})
            menu->AddItem(id, names[id], 0, parent);
        menu->SetOnPopupMenuClick([this, names = std::vector<std::string>(std::begin(names), std::end(names))](
                                      EventDataD& data) { SetChildText("Answer", names[size_t(data.lParam)]); });
        menu->ShowPopupMenu(true);
    }
};

// ---- One of each

class SampleControls : public SampleWindow {
public:
    static constexpr const char* kTitle = "所有控件";

    explicit SampleControls(const std::string& ID) : SampleWindow(ID, kTitle, 1000, 590)
    {
        Buttons();
        Pictures();
        Fields();
        Texts();
        Lists();
    }

private:
    static constexpr int kLeft = 30, kTop = 70, kWidth = 300, kMiddle = kLeft + kWidth + 20,
                         kRight = kMiddle + kWidth + 20;

    void Group(const char* name, int x, int y, int height)
    {
        AddFrame(*this, name, kThinFrame, x, y, kWidth, height);
        Caption(fmt::format("{}Name", name).c_str(), name, x, y + 4, kWidth, kWarm);
    }
    void Buttons()
    {
        Group("按钮", kLeft, kTop, 230);
        auto* plain = Button("Plain", "普通", kLeft + 20, kTop + 42, [this] { SetChildText("Plain", "按过了"); });
        plain->SetHint("按住时会变暗");
        Button("Disabled", "不可用", kLeft + 160, kTop + 42, [] {})->SetEnableM(false);
        Button("Shining", "发光", kLeft + 20, kTop + 92, [] {})->SetButtonShine(true);
        (new RDWndAniButton("Moving", this, 1855021000, kLeft + 190, kTop + 84, 48, 48))->SetImageCount(6);
        (new RDWndCheck("Check", this, 1900112013, "勾选", kLeft + 20, kTop + 146))->SetCheckM(true);
        new RDWndCheck("Check2", this, 1900112013, "未勾选", kLeft + 160, kTop + 146);
        auto* radio = new RDWndRadio("Radio", this, kLeft + 20, kTop + 186, 1900112013);
        for (int i = 0; const char* name : {"甲", "乙", "丙"})
            radio->AddItem(name, i++ * 90, 0, name);
        radio->SetSizeM(270, 26);
        radio->SetSelect(0);
    }
    void Pictures()
    {
        const int top = kTop + 250;
        Group("图片", kLeft, top, 245);
        new RDWndImage("Still", this, kFirstThing + 3, kLeft + 20, top + 44);
        (new RDWndImage("Turned", this, kFirstThing + 3, kLeft + 110, top + 44))->SetImageScale(0.8f, 0.8f, 0.5f);
        (new RDWndImage("Gray", this, kFirstThing + 3, kLeft + 200, top + 44))->SetGrayImage(true);
        (new RDWndImage("Moving2", this, 1855021000, kLeft + 30, top + 134))->SetAnimateEnable(true, 150);
        (new RDWndImage("Masked", this, kFirstThing + 9, kLeft + 106, top + 126))->SetMaskTextureID(1900300042);
        auto* gauge = new RDWndImage("Gauge", this, 1900300021, kLeft + 190, top + 150);
        gauge->SetDrawRect(0, 0.4f, 0, 1);
        auto* slider =
            new RDWndSlider("Slider", this, 1900300020, 1900300021, 1900300022, kLeft + 40, top + 212, 180, 12);
        slider->SetPercent(40);
    }
    void Fields()
    {
        Group("输入", kMiddle, kTop, 230);
        const struct {
            const char *ID, *text;
            void (*prepare)(RDWndEdit& edit);
        } fields[] = {
            {"Line", "灯河", [](RDWndEdit&) {}},
            {"Secret", "lantern1", [](RDWndEdit& e) { e.SetIsPassWord(true); }},
            {"Money", "1234567", [](RDWndEdit& e) { e.SetMaxNumber(2, "99999999"); }},
        };
        for (int y = kTop + 44; const auto& [ID, text, prepare] : fields) {
            auto* edit = new RDWndEdit(ID, this, kMiddle + 24, y, kWidth - 48, 30);
            prepare(*edit);
            edit->SetTextM(text);
            edit->SetTextColorM(Ink);
            y += 38;
        }
        auto* letter = new RDWndEdit("Letter", this, kMiddle + 24, kTop + 162, kWidth - 48, 60);
        letter->SetIsMultipleLine(true);
        letter->SetInputTotalLine(2);
        letter->SetTextColorM(Ink);
        letter->SetTextM("第一行\n第二行");
    }
    void Texts()
    {
        const int top = kTop + 250;
        Group("文字", kMiddle, top, 245);
        auto* text =
            new RDWndRichEdit("Words", this, kMiddle + 20, top + 44, kWidth - 56, 186, flg_wndBase_useBkBuffer);
        text->SetEditEnable(false);
        text->SetDefaultTextColor(Ink);
        for (int i = 1; i <= 12; ++i)
            text->AppendString(fmt::format(
                "{}. #COLORCOLOR_ORANGE#红灯#COLOREND#、#ITEMLINK<STR:铜灯佩,ID:115>##IMAGE1857010001#\n", i));
        auto* bar = new RDWndScrollBarV("TextBar", this, 1900100104, 1900100108, 1900100100, 0, kMiddle + kWidth - 30,
                                        top + 44, 186, 0, true);
        bar->SetRangeM(0, 100);
        bar->SetWndParam(uint32_t(text->GetGUIID()));
        text->SetWndParam(uint32_t(bar->GetGUIID()));
        bar->SetOnScroll([bar](EventDataD&) { SetRichEditScrollBarPos(nullptr, bar); });
        text->SetOnPosChange([text](EventDataD&) { SetRichEditScrollBarPos(text, nullptr); });
    }
    void Lists()
    {
        Group("列表", kRight, kTop, 230);
        auto* choice = new RDWndComboBox("Choice", this, 1900100108, kRight + 24, kTop + 40, kWidth - 60, 30, 108);
        auto* list = new RDWndListBox("List", this, kRight + 20, kTop + 80, kWidth - 40, 140);
        list->SetOffsetY(8);
        for (uint32_t id = 0; const char* name : kPeople) {
            choice->AddString(name, ++id, RDColor(Ink));
            list->ListAddString(name, RDColor(Ink));
        }
        choice->SetCurSelect(0);
        const int top = kTop + 250;
        Group("树与菜单", kRight, top, 245);
        auto* tree = new RDWndTree("Tree", kRight + 20, top + 40, kWidth - 40, 160, this);
        tree->SetLineHeight(32);
        tree->SetRootIsVisible(false);
        tree->ReadFromString(
            R"(<t><item id="a" parent="" title="苇桥镇"/><item id="b" parent="a" title="铁匠顾三"/>)"
            R"(<item id="c" parent="a" title="药师芷姑"/><item id="d" parent="" title="晚汀野"/></t>)");
        tree->FoldItem("a", tree_open);
        Button("Menu", "菜单", kRight + 90, top + 200, [] {
            auto* menu = new RDWndPopupMenu("Menu", UIManager::The().GetDeskTopM());
            menu->AddItem(0, "私聊");
            menu->AddItem(1, "更多");
            menu->AddItem(2, "拉黑", 0, 1);
            menu->ShowPopupMenu(true);
        });
    }
};

template <class Window>
void Open()
{
    GUIFormManager::Instance().ShowClass<Window>();
    if (auto* window = GUIFormManager::Instance().GetClass<Window>())
        window->BringTopM();
}

} // namespace

const std::vector<ControlWindow>& ControlWindows()
{
    static const std::vector<ControlWindow> all{
        {"OpenLists", "名录", Open<SampleLists>},       {"OpenTree", "指南", Open<SampleTree>},
        {"OpenPages", "灯谱", Open<SamplePages>},       {"OpenBoxes", "问答", Open<SampleBoxes>},
        {"OpenControls", "控件", Open<SampleControls>},
    };
    return all;
}

// GUI: lists, choices, trees, menus, pages and whatever scrolls.
#include "game/gui/controls/rd_scroll_wnd.h"
#include "game/gui/controls/wnd_combo_box.h"
#include "game/gui/controls/wnd_list_box.h"
#include "game/gui/controls/wnd_popup_menu.h"
#include "game/gui/controls/wnd_tree.h"
#include "game/gui/controls/wnd_view.h"
#include "game/script/api/window_arguments.h"
#include "game/util/values/number_text.h"
#include "game/util/values/utility.h"

namespace {

constexpr int kMenuSlot = 9; // of the owner's data

bool ReturnImages(const RDWndScrollBarV::Images& images)
{
    return ReturnTable(images.up, images.down, images.thumb, images.back);
}

int HandleOf(const RDWndBase* window)
{
    return window ? window->GetGUIID() : 0;
}

const GuiMembers s_lists = {
    Member("ListBoxCreate",
           [](Root0 parent, TextOrNil ID, int x, int y, int width, int height) {
               return ID.data() ? (new RDWndListBox(std::string(ID), parent.window, x, y, width, height))->GetGUIID()
                                : 0;
           }),
    Member("ListBoxAddStr", [](Wnd<RDWndListBox> list, std::string text) { list->ListAddString(std::move(text)); }),
    Member("ListBoxAddString", [](Wnd<RDWndListBox> list, std::string text,
                                  uint32_t colour) { list->ListAddString(std::move(text), RDColor(colour)); }),
    Gui<&RDWndListBox::DelOnlyString>("ListBoxDelString"),
    Gui<&RDWndListBox::Clear>("ListBoxClear"),
    Gui<&RDWndListBox::GetStrNum>("ListBoxGetLineCount"),
    Member("ListBoxGetLineString", [](Wnd<RDWndListBox> list, int row) { return list->GetString(row); }),
    Gui<&RDWndListBox::GetString>("ListBoxGetString"),
    Gui<&RDWndListBox::SetCurSel>("ListBoxSetCurSel"),
    Member("ListBoxGetCurSelLine", [](Wnd<RDWndListBox> list) { return list->GetCurSel().y; }),
    Member("ListBoxGetCurSelCol", [](Wnd<RDWndListBox> list) { return list->GetCurSel().x; }),
    Gui<&RDWndListBox::SetDefaultColor>("ListBoxSetDefaultColor"),
    Gui<&RDWndListBox::SetColumnNum>("ListBoxSetColumnNum"),
    Gui<&RDWndListBox::SetColumnPos>("ListBoxSetColumnPos"),
    Gui<&RDWndListBox::SetColumnFmt>("ListBoxSetColumnFmt"),
    Gui<&RDWndListBox::SetOffsetX>("ListBoxSetOffsetX"),
    Gui<&RDWndListBox::SetOffsetY>("ListBoxSetOffsetY"),
    Gui<&RDWndListBox::SetFillAllLineBack>("ListBoxSetFillAllLineBack"),
    Gui<&RDWndListBox::SetSlidable>("ListBoxSetSlideUpDown"),
    Gui<&RDWndListBox::SetScrollBarImage>("ListBoxSetScrollBarImage"),
    Member("ListBoxGetScrollBarImageData",
           [](Wnd<RDWndListBox> list) { return ReturnImages(list->GetScrollBarImageData()); }),
};

const GuiMembers s_choices = {
    Member(
        "ComboBoxCreate",
        [](Root0 parent, TextOrNil ID, int64_t image, int x, int y, int width, int height, int length) {
            if (!ID.data())
                return 0;
            return (new RDWndComboBox(std::string(ID), parent.window, image, x, y, width, height, length))->GetGUIID();
        }),
    Member("ComboBoxSetEditSize",
           [](Forced<RDWndComboBox> box, int width, int height) { box->SetEditSizeM(width, height); }),
    Member("ComboBoxGetEditSize",
           [](Forced<RDWndComboBox> box) { return ReturnTable(box->GetComboxWidth(), box->GetComboxHeight()); }),
    Member("ComboBoxSetListLength", [](Forced<RDWndComboBox> box, int length) { box->SetListLengthM(length); }),
    Member("ComboBoxGetListLength", [](Forced<RDWndComboBox> box) { return box->GetListLength(); }),
    Member("ComboBoxAddString",
           [](Forced<RDWndComboBox> box, std::string text, int id, uint32_t colour) {
               box->AddString(std::move(text), uint32_t(id), RDColor(colour));
           }),
    Member("ComboBoxSetCurSelect", [](Forced<RDWndComboBox> box, int index) { box->SetCurSelect(index); }),
    Member("ComboBoxGetCurSelect", [](Forced<RDWndComboBox> box) { return box->GetCurSelect(); }),
    Member("ComboBoxGetCurSelectID", [](Forced<RDWndComboBox> box) { return int(box->GetCurSelectID()); }),
    Member("ComboBoxSetScrollBarImage", [](Forced<RDWndComboBox> box, uint32_t up, uint32_t mid, uint32_t down,
                                           uint32_t back) { box->SetScrollBarImage(up, mid, down, back); }),
    Member("ComboBoxGetScrollBarImage",
           [](Forced<RDWndComboBox> box) {
               const RDWndListBox* list = box->GetListBoxM();
               return ReturnImages(list ? list->GetScrollBarImageData() : RDWndScrollBarV::Images());
           }),
    Member("ComboBoxSetListFillImage",
           [](Forced<RDWndComboBox> box, uint32_t image) { box->SetListFillImage(image, true); }),
    Member("ComboBoxGetListFillImage",
           [](Forced<RDWndComboBox> box) {
               const RDWndListBox* list = box->GetListBoxM();
               return list ? int(list->GetBackFillImageID()) : 0;
           }),
    Member("ComboBoxClear", [](Forced<RDWndComboBox> box) { box->Clear(); }),
    Member("ComboBoxGetListHandle", [](Forced<RDWndComboBox> box) { return HandleOf(box->GetListBoxM()); }),
    Member("ComboBoxGetEdit", [](Forced<RDWndComboBox> box) { return HandleOf(box->GetEditM()); }),
};

const GuiMembers s_trees = {
    Member("TreeCreate",
           [](Root0 parent, TextOrNil ID, int x, int y, int width, int height) {
               return ID.data() ? (new RDWndTree(std::string(ID), x, y, width, height, parent.window))->GetGUIID() : 0;
           }),
    Gui<&RDWndTree::ClearAll>("TreeClearAll"),
    Gui<&RDWndTree::SetRootIsVisible>("TreeSetRootIsVisible"),
    Member("TreeReadFromString", [](Wnd<RDWndTree> tree, std::string xml) { tree->ReadFromString(xml); }),
    Gui<&RDWndTree::GetCurSelectItemID>("TreeGetCurSelectItemID"),
    Member("TreeGetCurSelectUserData",
           [](Wnd<RDWndTree> tree) {
               const RDWndTreeItem* item = tree->FindItem(tree->GetCurSelectItemID());
               return item ? item->GetUserData() : std::string();
           }),
    Member("TreeGetTitleByID",
           [](Wnd<RDWndTree> tree, std::string ID) {
               const RDWndTreeItem* item = tree->FindItem(ID);
               return item ? item->GetTitle() : std::string();
           }),
    Member("TreeSetTitleByID",
           [](Wnd<RDWndTree> tree, std::string ID, std::string title) {
               if (RDWndTreeItem* item = tree->FindItem(ID))
                   item->SetTitle(std::move(title));
           }),
    Member("TreeSetCurSelectItemByID", [](Wnd<RDWndTree> tree, std::string ID) { tree->SetCurSelectItemByID(ID); }),
    Gui<&RDWndTree::SetScrollPos>("TreeSetScrollPos"),
    Gui<&RDWndTree::GetScrollPos>("TreeGetScrollPos"),
};

// The menu that belongs to a window; none when it is gone.
RDWndPopupMenu* MenuOf(const RDWndBase& owner)
{
    return dynamic_cast<RDWndPopupMenu*>(UIManager::The().GetWndHandle(int(owner.GetUserData(kMenuSlot))));
}

const RDWndBase* CreateMenu(RDWndBase& owner, std::string ID)
{
    const auto* menu = new RDWndPopupMenu(std::move(ID), UIManager::The().GetDeskTopM());
    owner.SetUserData(menu->GetGUIID(), kMenuSlot);
    return menu;
}

// "x, RDWndPopupMenu" makes a menu with that name. Another kind only has its numbers checked.
bool CreateByString(Cur<> owner, std::string text)
{
    constexpr size_t kFirstNumber = 2, kNumbers = 6;
    std::erase_if(text, [](char c) { return c == ' ' || c == '\t'; });
    Utility::Texts fields;
    Utility::SplitStringBy(text, fields, ',');
    std::erase(fields, "");
    if (!owner->IsLiveM() || fields.size() < 2)
        return false;
    if (fields[0] == "RDWndGuideImage") {
        int64_t number;
        for (size_t i = kFirstNumber; i < std::min(fields.size(), kFirstNumber + kNumbers); ++i)
            if (!ParseNumber(fields[i], number))
                throw ScriptError(fields[i] + " is no number");
        return true;
    }
    return fields[1] == "RDWndPopupMenu" && MakeCurrent(CreateMenu(*owner, fields[1]));
}

const GuiMembers s_menus = {
    {Member("MenuCreate", [](Wnd<> owner, std::string ID) { return CreateMenu(*owner, std::move(ID))->GetGUIID(); }),
     Member("MenuCreate", [](Cur<> owner, std::string ID) { return MakeCurrent(CreateMenu(*owner, std::move(ID))); })},
    {Member("MenuGetMenu", [](Wnd<> owner) { return HandleOf(MenuOf(*owner)); }),
     Member("MenuGetMenu", [](Cur<> owner) { return MakeCurrent(MenuOf(*owner)); })},
    {Member("MenuDeleteMenu",
            [](Cur<> owner) {
                if (RDWndPopupMenu* menu = MenuOf(*owner))
                    menu->CloseM();
                return false;
            }),
     Member("MenuDeleteMenu", [](Cur<> owner) { return MenuOf(*owner) != nullptr; })}, // deletes nothing
    OfCurrent(Member("MenuAddItem",
                     [](Cur<RDWndPopupMenu> menu, int id, std::string text, uint32_t flag, int parent, uint32_t image) {
                         return menu->AddItem(id, std::move(text), flag, parent, image), true;
                     })),
    OfCurrent(Member("MenuDelItem", [](Cur<RDWndPopupMenu> menu, int id) { return menu->DelItem(id), true; })),
    OfCurrent(Member("MenuShowPopupMenu",
                     [](Cur<RDWndPopupMenu> menu, bool atPointer) { return menu->ShowPopupMenu(atPointer), true; })),
    OfCurrent(Member("MenuDestroyMenu", [](Cur<RDWndPopupMenu> menu) { return menu->DestroyMenu(), true; })),
    OfCurrent(Member("MenuFlushMenu", [](Cur<RDWndPopupMenu> menu) { return menu->FlushMenu(), true; })),
    OfCurrent(Member("MenuSetItemVisiable",
                     [](Cur<RDWndPopupMenu> menu, int id, bool on) { return menu->SetItemVisiable(id, on), true; })),
    OfCurrent(Member("MenuSetAllItemVisiable",
                     [](Cur<RDWndPopupMenu> menu, bool on) { return menu->SetAllItemVisiable(on), true; })),
};

const UiMembers s_current = {
    Member("Lua_CreateWndByString", CreateByString),
    Ui<&RDWndComboBox::SetEditSizeM>("Lua_ComboBoxSetEditSize"),
    Ui<&RDWndComboBox::SetListLengthM>("Lua_ComboBoxSetListLength"),
    Ui<&RDWndComboBox::GetTextM>("Lua_ComboBoxGetText"),
    Ui<&RDWndComboBox::SetTextM>("Lua_ComboBoxSetText"),
    Member("Lua_ComboBoxAddString", [](Cur<RDWndComboBox> box, std::string text,
                                       int id) { return box->AddString(std::move(text), uint32_t(id)), true; }),
    Member("Lua_ComboBoxAddStringEx",
           [](Cur<RDWndComboBox> box, std::string text, int id, uint32_t colour) {
               return box->AddString(std::move(text), uint32_t(id), RDColor(colour)), true;
           }),
    Ui<&RDWndComboBox::SetCurSelect>("Lua_ComboBoxSetCurSelect"),
    Ui<&RDWndComboBox::GetCurSelect>("Lua_ComboBoxGetCurSelect"),
    Ui<&RDWndComboBox::GetCurSelectID>("Lua_ComboBoxGetCurSelectID"),
    Ui<&RDWndComboBox::SetImageID>("Lua_ComboBoxSetImageID"),
    Ui<&RDWndComboBox::SetScrollBarImage>("Lua_ComboBoxSetScrollBarImage"),
    Member("Lua_ComboBoxSetListFillImage",
           [](Cur<RDWndComboBox> box, uint32_t image) { return box->SetListFillImage(image, true), true; }),
    Member("Lua_ComboBoxGetEdit", [](Cur<RDWndComboBox> box) { return Return(HandleOf(box->GetEditM())); }),
    Ui<&RDWndComboBox::Clear>("Lua_ComboBoxClear"),
};

template <bool IsVertical>
int CreateBar(Root0 parent, TextOrNil ID, int64_t up, int64_t down, int64_t thumb, int64_t back, int x, int y,
              int length)
{
    if (!ID.data())
        return 0;
    return (new RDWndScrollBarV(std::string(ID), parent.window, up, down, thumb, back, x, y, length, 0, IsVertical))
        ->GetGUIID();
}

const GuiMembers s_scrolling = {
    Member("ScrollBarVCreate", CreateBar<true>),
    Member("ScrollBarHCreate", CreateBar<false>),
    Member("ScrollBarGetImageData", [](Wnd<RDWndScrollBarV> bar) { return ReturnImages(bar->GetImageDataM()); }),
    Gui<&RDWndScrollBarV::SetStep>("ScrollBarSetSetp"),
    Gui<&RDWndScrollBarV::GetStep>("ScrollBarGetSetp"),
    Gui<&RDWndScrollBarV::SetCurPosNoEvent>("ScrollBarSetPos"),
    Gui<&RDWndScrollBarV::GetCurPos>("ScrollBarGetPos"),
    Gui<&RDWndScrollBarV::GetLength>("ScrollBarGetLenght"),

    Member("WndCreateScrollWnd",
           [](Root0 parent, std::string ID, int x, int y, int width, int height) {
               if (ID.empty())
                   return 0;
               auto* window = new RDScrollWnd(std::move(ID), parent.window);
               window->SetPosM(x, y);
               window->SetSizeM(width, height);
               return window->GetGUIID();
           }),
    Gui<&RDScrollWnd::SetScrollBarImage, Forced<RDScrollWnd>>("ScrollWndSetScrollBarImage"),
    Gui<&RDScrollWnd::SetScrollWndFlushFrameCount, Forced<RDScrollWnd>>("ScrollWndSetFlushFrameCount"),
    Gui<&RDScrollWnd::SetScrollPos, Forced<RDScrollWnd>>("ScrollWndSetScrollPos"),
    Gui<&RDScrollWnd::GetScrollPos, Forced<RDScrollWnd>>("ScrollWndGetScrollPos"),
    Gui<&RDScrollWnd::SetScrollStep, Forced<RDScrollWnd>>("ScrollWndSetScrollStep"),
    Gui<&RDScrollWnd::RecvMouseWheelMsgFromParent, Forced<RDScrollWnd>>("ScrollWndRecvMouseWheelMsgFromParent"),

    Member("WndViewCreat",
           [](Root0 parent, std::string ID) { return (new RDWndView(std::move(ID), parent.window))->GetGUIID(); }),
    Member("WndViewSetActionSpeed", [](Wnd<RDWndView>, int) {}),
    Gui<&RDWndView::SetPageSize>("WndViewSetPageSize"),
    Gui<&RDWndView::GetCurPageXIndex>("WndViewGetCurrentPage"),
    Gui<&RDWndView::SetCurPage>("WndViewSetCurrentPage"),
    Gui<&RDWndView::SetAutoScrollRatio>("WndViewSetAutoScrollRatio"),
    Gui<&RDWndBase::CloseAllChildM, RDWndView>("WndViewClear"),
};

} // namespace

// A menu below the pointer, whose items may have menus of their own beside them. Raises popupMenu_click with the id of
// the item that was pressed, and closes. It closes by itself when something else is touched, and can be shown again.
//
//     auto* menu = new RDWndPopupMenu("Menu", desktop);
//     menu->AddItem(1, "私聊");
//     menu->AddItem(2, "更多");
//     menu->AddItem(21, "拉黑", 0, 2);
//     menu->SetOnPopupMenuClick([](EventDataD& data) { Do(data.lParam); });
//     menu->ShowPopupMenu(true);
#pragma once

#include "game/gui/controls/wnd_button.h"
#include "game/gui/wnd_ref.h"

#include <string>
#include <string_view>
#include <vector>

class RDWndPopupMenu;

// One item of a menu, with a picture for each state or in plain colours.
class RDWndPupupMenuBtn : public RDWndButton {
public:
    enum PupupMenuBtnAlign { align_left, align_center };
    RDWndPupupMenuBtn(std::string ID, RDWndPopupMenu& menu, int64_t flagImage);

    void SetItemImg(int64_t id); // and the three behind it; an unknown one changes nothing
    int64_t GetItemImg() const { return m_ItemImg; }
    void SetItemVisiable(bool on);
    bool GetItemVisiableFlag() const { return m_ItemVisiable; }
    void SetOffsetX(int x) { m_offsetX = x; } // of the text, beside a flag
    void SetHaveChild(bool on) { m_haveChild = on; }
    bool IsMouseOn() const { return m_curMouseOn; }
    void ForgetPointer() { m_curMouseOn = false; }

    bool FocusInM(uint32_t flags, RDPoint point) override;
    bool FocusOutM(uint32_t flags, RDPoint point) override;

protected:
    void OnCreate() override;
    void LowDrawM() override;

private:
    TexturePtr m_pictures;
    ImagePart m_back, m_strip, m_flag;
    TextPart m_text, m_arrow;
    int64_t m_flagImage, m_ItemImg = 0;
    int m_offsetX = 5;
    bool m_curMouseOn = false, m_haveChild = false, m_ItemVisiable = true;
};

class RDWndPopupMenu : public RDWndBase {
public:
    static constexpr int64_t kItemPicture = 1900340224; // behind the items of the game's own menus, as high as a finger

    struct ItemD {
        int ID = 0;
        RefTo<RDWndPupupMenuBtn> btn;
        RefTo<RDWndPopupMenu> childMenu;
        int64_t image = 0;
        std::string str, strID; // the text, and the button's name
    };
    RDWndPopupMenu(std::string ID, RDWndBase* parent);

    // With another item's id as parent it stands in that one's menu.
    virtual void AddItem(int id, std::string text, int64_t image = 0, int parentId = -1, int64_t itemImage = 0);
    virtual void SetItemVisiable(int id, bool on);
    // Places the items anew.
    virtual void Tidy();
    ItemD* GetItem(int id) { return Find(id).second; } // in the menus of items too
    void DelItem(int id);
    void ClearMenu();
    void DestroyMenu() { ClearMenu(); }

    void ShowPopupMenu(bool atPointer);
    void FlushMenu();                                      // shows the menus of the items that the pointer is on or in
    void SetOffsetY(int height) { m_ItemHeight = height; } // of an item
    void SetOnPopupMenuClick(EventHandler handler) { SetEventM(popupMenu_click, std::move(handler)); }

    bool PtInWindowM(int x, int y) override { return GetVisibleM() && RDWndBase::PtInWindowM(x, y); }

protected:
    void OnClick(const EventDataD& data); // a press on an item
    std::vector<ItemD> m_itemLst;

private:
    std::pair<RDWndPopupMenu*, ItemD*> Find(int id);
    RDWndPopupMenu& Root();
    void ForgetPointer();
    void HideAllMenu();
    bool ShowUnderPointer();
    void PlaceBeside(RDWndPopupMenu& menu, int y) const;
    void SentClickToParent(int id);

    RefTo<RDWndPopupMenu> m_ParentMenu;
    int m_ItemHeight = 20;
};

// The menu that game windows derive from. With the scripts' "UsePopupMenu" its look is theirs: "PopupMenu.lua" makes a
// button "btn_7" for item 7, and the menu names and binds those that there are.
class PopupMenu : public RDWndPopupMenu {
public:
    PopupMenu(std::string ID, RDWndBase* parent);
    void AddItem(int id, std::string text, int64_t image = 0, int parentId = -1, int64_t itemImage = 0) override;
    void SetItemVisiable(int id, bool on) override;
    void Tidy() override;

private:
    bool m_UseNewStyle;
};

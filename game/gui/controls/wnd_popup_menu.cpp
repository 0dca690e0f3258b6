#include "game/gui/controls/wnd_popup_menu.h"

#include "game/gui/controls/game_window.h"
#include "game/gui/ui_manager.h"
#include "game/index/resource_index.h"
#include "game/lua/lua_manager.h"

#include <algorithm>

namespace {

// By the button's state: normal, pointed at, pressed, off.
struct Look {
    RDColor back, text, textOnPicture;
};
const Look kLooks[RDWndButton::kStatusCount] = {
    {{62, 36, 21, 255}, {186, 166, 126, 255}, {166, 146, 106, 255}},
    {{211, 120, 60, 255}, {236, 218, 186, 255}, {206, 198, 156, 255}},
    {{31, 21, 16, 255}, {206, 178, 156, 255}, {166, 146, 106, 255}},
    {{100, 100, 100, 255}, {200, 200, 200, 255}, {200, 200, 200, 255}},
};
constexpr int kFlagColumn = 20, kArrowColumn = 20, kTopOrder = 50;

} // namespace

// ---- RDWndPupupMenuBtn

RDWndPupupMenuBtn::RDWndPupupMenuBtn(std::string ID, RDWndPopupMenu& menu, int64_t flagImage)
    : RDWndButton(std::move(ID), &menu, 0, 0, 0, 0, 0), m_flagImage(flagImage)
{
    SetDrawCenter(false);
}

void RDWndPupupMenuBtn::SetItemImg(int64_t id)
{
    if (!GUIAtlasDataPool::Instance().Has(id))
        return;
    m_ItemImg = id;
    SetImageID(id);
}

void RDWndPupupMenuBtn::SetItemVisiable(bool on)
{
    m_ItemVisiable = on;
    SetVisibleM(on);
}

bool RDWndPupupMenuBtn::FocusInM(uint32_t flags, RDPoint point)
{
    m_curMouseOn = true;
    const bool isTaken = RDWndButton::FocusInM(flags, point);
    static_cast<RDWndPopupMenu*>(GetParentM())->FlushMenu();
    return isTaken;
}

bool RDWndPupupMenuBtn::FocusOutM(uint32_t flags, RDPoint point)
{
    m_curMouseOn = false;
    return RDWndButton::FocusOutM(flags, point);
}

void RDWndPupupMenuBtn::OnCreate()
{
    RDWndButton::OnCreate();
    m_back.Create("BackImage", *ComponentTransform);
    m_strip.Create("OffsetImage", *ComponentTransform);
    m_flag.Create("FlagImage", *ComponentTransform);
    m_text.Create("String", *ComponentTransform);
    m_arrow.Create("Have", *ComponentTransform);
}

void RDWndPupupMenuBtn::LowDrawM()
{
    const Look& look = kLooks[GetButtonStatus()];
    const auto fill = [&](ImagePart& part, int width, const RDColor& colour, bool on) {
        part.Image().SetEnabled(on);
        part.Box().SetSize({width, m_UISize.cy});
        part.Image().SetColour(colour.GetColor());
    };
    const bool hasFlags = m_offsetX > kFlagColumn;
    fill(m_back, m_UISize.cx, look.back, m_ItemImg == 0);
    fill(m_strip, kFlagColumn, {150, 150, 150, 255}, m_ItemImg == 0 && hasFlags);
    if (m_ItemImg != 0)
        ShowImage(GUIAtlasDataPool::Instance().Has(m_ItemImg + GetButtonStatus()) ? m_ItemImg + GetButtonStatus()
                                                                                  : m_ItemImg);
    m_flag.Show(m_pictures, m_flagImage);
    m_flag.FitInto(0, 0, kFlagColumn, float(m_UISize.cy));

    const RDColor& colour = m_ItemImg ? look.textOnPicture : look.text;
    const auto write = [&](TextPart& part, std::string_view text, int x) {
        part.SetText(text);
        part.TakeLook(*this);
        part.SetColour(colour);
        part.Place(x, (m_UISize.cy - (part.Font() ? part.Font()->GetHeight() : 0)) / 2);
    };
    write(m_text, m_StringOnControl, m_offsetX);
    if (m_flagImage == 0 && !hasFlags)
        m_text.Place((m_UISize.cx - (m_haveChild ? kArrowColumn : 0) - m_text.Width()) / 2,
                     (m_UISize.cy - (m_text.Font() ? m_text.Font()->GetHeight() : 0)) / 2);
    write(m_arrow, m_haveChild ? "->" : "", m_UISize.cx - kArrowColumn);
    RDWndBase::LowDrawM();
}

// ---- RDWndPopupMenu

RDWndPopupMenu::RDWndPopupMenu(std::string ID, RDWndBase* parent) : RDWndBase(std::move(ID), parent)
{
    SetVisibleM(false);
    if (parent)
        parent->SetLocalZOrder(*this, kTopOrder);
}

std::pair<RDWndPopupMenu*, RDWndPopupMenu::ItemD*> RDWndPopupMenu::Find(int id)
{
    for (ItemD& item : m_itemLst) {
        if (item.ID == id)
            return {this, &item};
        if (RDWndPopupMenu* menu = item.childMenu.Get())
            if (const auto found = menu->Find(id); found.second)
                return found;
    }
    return {nullptr, nullptr};
}

void RDWndPopupMenu::AddItem(int id, std::string text, int64_t image, int parentId, int64_t itemImage)
{
    if (const auto [holder, above] = Find(parentId); above) {
        RDWndPopupMenu* menu = above->childMenu.Get();
        if (!menu) {
            above->childMenu = menu = new RDWndPopupMenu("menu_" + std::to_string(parentId), holder);
            menu->m_ParentMenu = holder;
            menu->m_ItemHeight = m_ItemHeight;
            menu->SetFontIDM(GetFontIDM());
            menu->SetFontSize(GetFontSize());
        }
        menu->AddItem(id, std::move(text), image, -1, itemImage);
        return Tidy();
    }
    ItemD& item = m_itemLst.emplace_back();
    item.ID = id;
    item.image = image;
    item.str = text;
    item.strID = "btn_" + std::to_string(id);
    auto* button = new RDWndPupupMenuBtn(item.strID, *this, image);
    button->SetOnLButtonDown([this](EventDataD& data) { OnClick(data); });
    button->SetTextM(std::move(text));
    button->SetFontIDM(GetFontIDM());
    button->SetFontSize(GetFontSize());
    button->SetItemImg(itemImage);
    item.btn = button;
    MoveTempChildLstToChildLst();
    Tidy();
}

void RDWndPopupMenu::DelItem(int id)
{
    std::erase_if(m_itemLst, [&](const ItemD& item) {
        if (RDWndPopupMenu* menu = item.childMenu.Get())
            menu->DelItem(id);
        if (item.ID != id)
            return false;
        for (RDWndBase* part : {item.btn.WndRef::Get(), item.childMenu.WndRef::Get()})
            if (part)
                part->CloseM();
        return true;
    });
    Tidy();
}

void RDWndPopupMenu::ClearMenu()
{
    for (const ItemD& item : std::exchange(m_itemLst, {}))
        for (RDWndBase* part : {item.btn.WndRef::Get(), item.childMenu.WndRef::Get()})
            if (part)
                part->SafeDelete();
}

void RDWndPopupMenu::SetItemVisiable(int id, bool on)
{
    if (const ItemD* item = GetItem(id))
        if (RDWndPupupMenuBtn* button = item->btn.Get())
            button->SetItemVisiable(on);
}

void RDWndPopupMenu::Tidy()
{
    constexpr int kMargin = 10;
    const FontInfo font = ScopeFontM();
    int text = 0;
    bool hasFlags = false, hasMenus = false;
    for (const ItemD& item : m_itemLst) {
        text = std::max(text, font.GetStrWidth(item.str));
        hasFlags |= item.image != 0;
        hasMenus |= bool(item.childMenu);
    }
    int width = kMargin + text + (hasFlags ? kFlagColumn : 0) + (hasMenus ? kArrowColumn : 0);
    const RDWndPupupMenuBtn* first = m_itemLst.empty() ? nullptr : m_itemLst[0].btn.Get();
    const GUIAtlas* picture = first ? GUIAtlasDataPool::Instance().Get(first->GetItemImg()) : nullptr;
    if (picture) {
        width = std::max(width, picture->Width);
        m_ItemHeight = std::max(m_ItemHeight, picture->Height);
    }

    SetSizeM(width, 0);
    int y = 0;
    for (const ItemD& item : m_itemLst) {
        RDWndPupupMenuBtn* button = item.btn.Get();
        if (!button || !button->GetItemVisiableFlag())
            continue;
        button->SetPosM(0, y);
        button->SetSizeM(width, m_ItemHeight);
        if (picture && picture->Width > 0) // as wide as the longest text
            button->ButtonSetScale(float(width) / float(picture->Width), 1);
        button->SetOffsetX(5 + (hasFlags ? kFlagColumn : 0));
        button->SetHaveChild(bool(item.childMenu));
        if (RDWndPopupMenu* menu = item.childMenu.Get()) {
            menu->Tidy();
            PlaceBeside(*menu, y);
        }
        y += m_ItemHeight;
    }
    SetSizeM(width, y);
}

// To the right, or to the left where the screen ends.
void RDWndPopupMenu::PlaceBeside(RDWndPopupMenu& menu, int y) const
{
    const RDPoint own = GetPosInScreenM();
    const RDSize size = menu.GetSizeM();
    const bool isTooWide = own.x + m_UISize.cx + size.cx > GetDeviceWidth() && own.x >= size.cx;
    menu.SetPosM(isTooWide ? -size.cx : m_UISize.cx,
                 std::min(y, std::max(GetDeviceHeight() - own.y - size.cy, -own.y)));
}

// ---- Showing

RDWndPopupMenu& RDWndPopupMenu::Root()
{
    RDWndPopupMenu* menu = this;
    while (RDWndPopupMenu* above = menu->m_ParentMenu.Get())
        menu = above;
    return *menu;
}

void RDWndPopupMenu::ForgetPointer()
{
    for (const ItemD& item : m_itemLst) {
        if (RDWndPupupMenuBtn* button = item.btn.Get())
            button->ForgetPointer();
        if (RDWndPopupMenu* menu = item.childMenu.Get())
            menu->ForgetPointer();
    }
}

void RDWndPopupMenu::ShowPopupMenu(bool atPointer)
{
    ForgetPointer();
    FlushMenu();
    UIManager::The().SetPopupMenu(this, atPointer);
    Tidy(); // its menus lie where it has room for them
    SetVisibleM(true);
}

void RDWndPopupMenu::FlushMenu()
{
    RDWndPopupMenu& root = Root();
    root.HideAllMenu();
    root.ShowUnderPointer();
    root.SetVisibleM(true);
}

void RDWndPopupMenu::HideAllMenu()
{
    SetVisibleM(false);
    for (const ItemD& item : m_itemLst)
        if (RDWndPopupMenu* menu = item.childMenu.Get())
            menu->HideAllMenu();
}

// Answers whether the pointer is on an item, here or further in.
bool RDWndPopupMenu::ShowUnderPointer()
{
    bool isIn = false;
    for (const ItemD& item : m_itemLst) {
        const RDWndPupupMenuBtn* button = item.btn.Get();
        const bool isOn = button && button->IsMouseOn();
        RDWndPopupMenu* menu = item.childMenu.Get();
        const bool isInside = menu && menu->ShowUnderPointer();
        if (menu && (isOn || isInside))
            menu->SetVisibleM(true);
        isIn |= isOn || isInside;
    }
    return isIn;
}

// ---- Presses

void RDWndPopupMenu::OnClick(const EventDataD& data)
{
    const auto item = std::ranges::find(m_itemLst, data.sender->GetIDM(), &ItemD::strID);
    if (item == m_itemLst.end())
        return;
    if (item->childMenu)
        FlushMenu();
    SentClickToParent(item->ID);
}

void RDWndPopupMenu::SentClickToParent(int id)
{
    RDWndPopupMenu& root = Root();
    const ItemD* item = root.GetItem(id);
    if (!item || item->childMenu)
        return;
    const WndRef ref = &root;
    root.RaiseEventM(popupMenu_click, {&root, id, {}});
    if (!ref)
        return;
    root.SetAllItemVisiable(false);
    if (UIManager::The().GetPopupMenu() == &root)
        UIManager::The().ClosePopupMenu();
    else
        root.SetVisibleM(false);
}

// ---- PopupMenu

PopupMenu::PopupMenu(std::string ID, RDWndBase* parent)
    : RDWndPopupMenu(std::move(ID), parent), m_UseNewStyle(LuaManager::Instance().GetLuaGlobal("UsePopupMenu", false))
{
    if (m_UseNewStyle)
        OpenWindowScript(*this, "PopupMenu");
}

void PopupMenu::AddItem(int id, std::string text, int64_t image, int parentId, int64_t itemImage)
{
    if (!m_UseNewStyle)
        return RDWndPopupMenu::AddItem(id, std::move(text), image, parentId, itemImage);
    ItemD& item = m_itemLst.emplace_back();
    item.ID = id;
    item.image = image;
    item.str = text;
    item.strID = "btn_" + std::to_string(id);
    if (RDWndBase* button = FindChildM(item.strID)) {
        button->SetVisibleM(true);
        button->SetTextM(std::move(text));
        button->SetOnLButtonDown([this](EventDataD& data) { OnClick(data); });
    }
    Tidy();
}

void PopupMenu::SetItemVisiable(int id, bool on)
{
    if (!m_UseNewStyle)
        return RDWndPopupMenu::SetItemVisiable(id, on);
    if (const ItemD* item = GetItem(id))
        ShowChild(item->strID, on);
}

void PopupMenu::Tidy()
{
    if (!m_UseNewStyle)
        return RDWndPopupMenu::Tidy();
    if (LuaManager::FunctionExist("PopupMenuCountChange"))
        LuaManager::CallFunction("PopupMenuCountChange", int(m_itemLst.size()));
}

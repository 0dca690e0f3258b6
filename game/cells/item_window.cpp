#include "game/cells/item_window.h"

#include "game/gui/gui_calls.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/mouse_manager.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/gui/window_script.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/lua/lua_help.h"
#include "game/settings/hot_key_manager.h"
#include "game/stores/bag.h"
#include "game/stores/chat_sending.h"
#include "game/stores/gui_data_manager.h"

#include <algorithm>

namespace {

int s_dragFinger = -1;

std::vector<ItemTaker*>& Open()
{
    static auto& open = *new std::vector<ItemTaker*>;
    return open;
}

} // namespace

ItemTaker::ItemTaker(ITEMWINDOW kind) : m_ItemWindowType(kind)
{
    GUIFormManager::Instance().OpenItemWindow(kind, "");
    Open().push_back(this);
}

void ItemTaker::Leave()
{
    if (std::erase(Open(), this) > 0 && !Find(m_ItemWindowType)) // a new one may be open already
        GUIFormManager::Instance().CloseItemWindow(m_ItemWindowType);
}

ItemTaker* ItemTaker::Find(int kind)
{
    const auto found = std::ranges::find(Open(), kind, &ItemTaker::Kind);
    return found == Open().end() ? nullptr : *found;
}

ItemWindow::ItemWindow(const std::string& ID, ITEMWINDOW kind, std::string_view look, RDWndBase* parent)
    : RDWndBase(ID, parent ? parent : UIManager::The().GetDeskTopM(), flg_wndBase_autoTop), ItemTaker(kind),
      m_canDrag(BagTools::PackItemCanDrag())
{
    GuiCalls::Play2D("Sound/UI/mianbantanchu");
    OpenWindowLook(*this, look);
    if (m_canDrag)
        RegDragHookWnd(this);
}

void ItemWindow::OnDestroy()
{
    Leave();
    UnRegDragHookWnd(this);
    LeaveDrag();
    GuiCalls::Play2D("Sound/UI/guanbi");
    RDWndBase::OnDestroy();
}

void ItemWindow::UpDatedataM()
{
    EndLostDrag();
    RDWndBase::UpDatedataM();
}

bool ItemWindow::OnActiveM(bool active)
{
    if (active)
        GUIFormManager::Instance().ActiveItemWindow(Kind());
    return false;
}

// ---- Controls

RDWndItemCtrl* ItemWindow::GetItemCtrl(int cell) const
{
    return Part<RDWndItemCtrl>("Item" + std::to_string(cell));
}

void ItemWindow::ShowPageMarks(const RDWndBase& view, int current)
{
    for (int mark = 0; mark < int(view.GetUserData(0)); ++mark)
        if (RDWndBase* const image = view.GetParentM()->GetChildM("PageImage" + std::to_string(mark)))
            image->SetImageID(image->GetUserData(mark == current));
}

bool ItemWindow::PickUp(RDWndItemCtrl& cell, ItemGUIDataCL& slot)
{
    MouseManager& mouse = MouseManager::Instance();
    const int finger = UIManager::The().GetCurTouchID();
    if (HotKeyManager::IsControlHeld() ||
        (mouse.HasMouseGUIItemData() && s_dragFinger != finger && UIManager::The().IsTouchHeld(s_dragFinger)))
        return false;
    mouse.ClearMouseGUIItem();
    if (!slot.HasData() || slot.ItemLock)
        return false;
    cell.SetItemInfo(&slot);
    mouse.SetMouseGUIItem(&slot);
    slot.ClearData();
    s_dragFinger = finger;
    return true;
}

ItemGUIDataCL* ItemWindow::Dropped()
{
    ItemGUIDataCL& carried = MouseManager::Instance().GetMouseGUIItemData();
    const bool isReal = carried.HasData() && carried.GUIDInvalidata();
    return isReal && s_dragFinger == UIManager::The().GetCurTouchID() ? &carried : nullptr;
}

void ItemWindow::PutDown(ItemGUIDataCL& slot, bool joinsStack)
{
    MouseManager& mouse = MouseManager::Instance();
    if (!joinsStack) {
        const int site = slot.ItemPos, type = slot.Type; // his bag's and the hero's are of two types
        slot.Copy(mouse.GetMouseGUIItemData());
        slot.ItemPos = site;
        slot.Type = type;
    }
    mouse.PutMouseGUIItem(&mouse.GetMouseGUIItemData());
}

bool ItemWindow::LinkIntoChat(RDWndItemCtrl& cell)
{
    if (!HotKeyManager::IsControlHeld() || !cell.HasItem())
        return false;
    cell.m_RenderTip = false;
    ChatSending::LinkItem(cell.GetItemData()->ItemGUID);
    return true;
}

void ItemWindow::EndLostDrag()
{
    const UIManager& windows = UIManager::The();
    if (s_dragFinger < 0 || windows.IsTouchHeld(s_dragFinger))
        return;
    s_dragFinger = -1;
    if (!MouseManager::Instance().HasMouseGUIItemData())
        return;
    if (windows.GetCurMouseInWndM())
        MouseManager::Instance().RestoreDrag();
    else
        MouseManager::Instance().GameSenceOnLBtnUp();
}

void ItemWindow::LeaveDrag()
{
    if (Open().empty() && s_dragFinger >= 0)
        MouseManager::Instance().RestoreDrag();
}

// ---- Among each other

int ItemWindow::CurrentTaker()
{
    const auto isForUse = [](int kind) {
        return kind == ITEMWINDOW_PACK || kind == ITEMWINDOW_ROLEEQUIPMENT || kind == ITEMWINDOW_HEROEQUIPMENT;
    };
    const auto& open = GUIFormManager::Instance().GetItemwWindowList();
    const auto last = std::ranges::find_if(open, [&](const auto& window) { return !isForUse(window.first); });
    return last == open.end() ? 0 : last->first;
}

bool ItemWindow::MoveToCurrent(const ItemGUIData& item)
{
    const int kind = CurrentTaker();
    if (kind == 0)
        return false;
    if (kind > ITEMWINDOW_LUA_MIN)
        GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_ITEMWNDMOVEITEMIN, kind, item.Handle);
    else if (ItemTaker* const window = Find(kind))
        window->MoveItemIn(item);
    return true;
}

std::vector<uint64_t> ItemWindow::AllHeldItems()
{
    std::vector<uint64_t> held;
    for (const ItemTaker* const window : Open())
        window->AddHeldItems(held);
    for (const auto& [kind, function] : GUIFormManager::Instance().GetItemwWindowList())
        if (!function.empty())
            for (const uint64_t guid : LuaHelp::Instance().GetItemGUIDByLuaFunc(kind, function))
                held.push_back(guid);
    const GUIDataManager& slots = GUIDataManager::Instance();
    for (const auto* side : {&slots.m_ItemTradeData.TarData, &slots.m_ItemTradeData.SelfData})
        for (const ItemGUIDataCL& slot : *side)
            if (slot.ItemGUID != 0)
                held.push_back(slot.ItemGUID);
    if (Find(ITEMWINDOW_SELFSTALL) || (ItemOwner::Player && ItemOwner::Player->IsInStall()))
        for (const auto* list : {&slots.m_StallItemData, &slots.m_StallSellData})
            for (const StallItemData& good : *list)
                held.push_back(good.ItemGUID);
    return held;
}

void PackageMouseRButtonUPCtrl::MobilePackItem_OnRButtonUp(uint64_t guid)
{
    const std::optional<int> site = GameItemData::Instance().GetPackagePosByGuid(guid);
    const ItemGUIDataCL* const slot = site ? GUIDataManager::Instance().m_PackageData.At(*site) : nullptr;
    if (slot && !slot->ItemLock)
        ItemWindow::MoveToCurrent(*slot);
}

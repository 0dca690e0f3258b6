// What the buttons of an item's tip do: they hand the item to the window that shows it.
#include "game/cells/item_window.h"
#include "game/cells/wnd_item_ctrl.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/gui_tip.h"
#include "game/gui/mouse_manager.h"
#include "game/stores/bag.h"
#include "game/stores/gui_data_manager.h"
#include "game/windows/items/ware_house.h"

namespace {

template <class Window>
Window* Open()
{
    return GUIFormManager::Instance().GetClass<Window>();
}

int CellOf(const GUITip& tip)
{
    return int(tip.GetWndParam());
}

uint64_t GuidOf(const GUITip& tip)
{
    const std::string* const text = tip.GetParam("GUID");
    return text ? std::strtoull(text->c_str(), nullptr, 10) : 0;
}

ItemGUIDataCL* Find(auto& row, uint64_t guid)
{
    for (ItemGUIDataCL& slot : row.Data)
        if (guid != 0 && slot.ItemGUID == guid)
            return &slot;
    return nullptr;
}

// As a right click on its cell, in whichever bag it lies. A link has a cell of its own, which knows nothing of bags.
void Use(GUITip& tip)
{
    const WndRef cell = tip.m_Owner;
    const uint64_t guid = GuidOf(tip);
    tip.GetParentM()->CloseM();
    const auto* const link = dynamic_cast<const RDWndItemCtrl*>(cell.Get());
    ItemGUIDataCL* const own =
        link && link->m_RButtonUse ? Find(GUIDataManager::Instance().m_PackageData, guid) : nullptr;
    if (own) {
        if (!ItemWindow::MoveToCurrent(*own))
            own->OnMouseUseItem();
    } else if (RDWndBase* const there = cell.Get()) {
        there->RaiseEventM(mouse_rbUp);
    }
}

// A thing that extends the bag goes back into it, anything else falls to the ground.
void Drop(GUITip& tip)
{
    GUIDataManager& slots = GUIDataManager::Instance();
    const uint64_t guid = GuidOf(tip);
    tip.GetParentM()->CloseM();
    if (const ItemGUIDataCL* const tool = Find(slots.m_PackToolData, guid))
        BagTools::MoveItemToPakage(*tool);
    else if (const ItemGUIDataCL* const item = Find(slots.m_PackageData, guid))
        MouseManager::Instance().GameSenceOnLBtnUp(*item);
    else if (const ItemGUIDataCL* const heros = Find(slots.m_HeroPackageData, guid))
        MouseManager::Instance().GameSenceOnLBtnUp(*heros);
}

void TakeOff(GUITip& tip)
{
    const auto* const cell = dynamic_cast<const RDWndItemCtrl*>(tip.m_Owner.Get());
    const SlotRef worn(cell ? cell->GetItemData() : nullptr);
    tip.GetParentM()->CloseM();
    if (const ItemGUIData* const slot = worn.Get())
        BagTools::TakeOff(*slot);
}

template <class Window>
void TakeBack(GUITip& tip)
{
    const int cell = CellOf(tip);
    const auto* const owner = dynamic_cast<const RDWndItemCtrl*>(tip.m_Owner.Get());
    const bool isLink = owner && owner->m_RButtonUse;
    tip.GetParentM()->CloseM();
    if (Window* const window = isLink ? nullptr : Open<Window>())
        window->TakeBack(cell);
}

const bool s_fillsTipActions = GUITip::Actions[GUITip::Use].Fill(Use) && GUITip::Actions[GUITip::Drop].Fill(Drop) &&
                               GUITip::Actions[GUITip::UnEquip].Fill(TakeOff) &&
                               GUITip::Actions[GUITip::WarehouseBack].Fill(TakeBack<WareHouse>) &&
                               GUITip::Actions[GUITip::AdvWarehouseBack].Fill(TakeBack<AdvWareHouse>);

} // namespace

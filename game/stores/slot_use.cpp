// What a slot does when it is used or tapped.
#include "game/gui/gui_form_manager.h"
#include "game/stores/bag.h"

namespace {

void Use(const ItemGUIDataCL& slot)
{
    ItemOwner* const player = ItemOwner::Player;
    if (!player)
        return;
    if (!slot.IsItem())
        player->UseSkill(uint16_t(slot.ItemID));
    else if (ItemOwner* const owner = slot.Type == HEROGUIITEM_ITEM ? ItemOwner::Hero : player)
        owner->UseItem(slot.ItemGUID, true);
}

void Tap(ItemGUIDataCL& slot)
{
    switch (GUIFormManager::Instance().GetCurItemWindow()) {
    case ITEMWINDOW_WAREHOUSE:
    case ITEMWINDOW_ADVWAREHOUSE:
        BagTools::MoveItemToPakage(slot);
        break;
    case ITEMWINDOW_PACK:
    case ITEMWINDOW_HEROPACKAGE:
        slot.UseItem();
        break;
    case ITEMWINDOW_ROLEEQUIPMENT:
        BagTools::TakeOff(slot);
        break;
    }
}

const bool s_filled = ItemGUIDataCL::Use.Fill(Use) && ItemGUIDataCL::Tap.Fill(Tap);

} // namespace

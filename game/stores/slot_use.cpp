// What a slot does when it is used or tapped.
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

// It goes by where the thing lies, whatever window is in front.
void Tap(ItemGUIDataCL& slot)
{
    const GUIITEM_POS place = slot.GetItemPos();
    if (place == PACKAGE_POS || place == SKILLBAR_POS || !slot.IsItem())
        slot.UseItem();
    else if (place == EQUIMENT_POS)
        BagTools::TakeOff(slot);
    else if (kStoreSlots.Has(slot.ItemPos))
        BagTools::MoveItemToPakage(slot);
}

const bool s_fillsUse = ItemGUIDataCL::Use.Fill(Use) && ItemGUIDataCL::Tap.Fill(Tap);

} // namespace

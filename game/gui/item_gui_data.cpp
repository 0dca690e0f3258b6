#include "game/gui/item_gui_data.h"

#include "game/base/timer_manager.h"
#include "game/data/item_tables.h"

#include <unordered_map>

namespace {

std::unordered_map<uint32_t, ItemGUIData*>& Living()
{
    static auto& living = *new std::unordered_map<uint32_t, ItemGUIData*>(4000);
    return living;
}

uint32_t NextHandle()
{
    static uint32_t last = 0;
    return ++last;
}

const ItemDB* RowOf(const ItemGUIData& slot)
{
    return ItemDBMgr::Instance().Get(uint16_t(slot.ItemID));
}

} // namespace

ItemGUIData::ItemGUIData() : Handle(NextHandle())
{
    Living().emplace(Handle, this);
}

ItemGUIData::~ItemGUIData()
{
    Living().erase(Handle);
    ++SlotRef::s_gone;
}

ItemGUIData* ItemGUIData::GetItemGUIData(uint32_t handle)
{
    const auto found = Living().find(handle);
    return found == Living().end() ? nullptr : found->second;
}

void ItemGUIData::ForEach(const std::function<void(ItemGUIData&)>& call)
{
    for (const auto& [handle, slot] : Living())
        call(*slot);
}

bool ItemGUIData::IsCoolingDown() const
{
    return InCDState && TimerManager::Instance().g_curTime - CDStartTick < CDTime;
}

void ItemGUIData::ClearData()
{
    ItemCount = 0;
    ItemGUID = 0;
    ImageID = 0;
    ItemID = 0;
    ItemPrice = 0;
    Param = ItemPriceType = -1;
    IsShowBind = IsRoleIcon = IsNewCBG = false;
}

std::unique_ptr<ItemGUIData> ItemGUIData::Copy() const
{
    auto copy = std::make_unique<ItemGUIData>();
    copy->Copy(*this);
    return copy;
}

bool ItemGUIData::HasData() const
{
    if (Type == GUIITEM_SKILL)
        return ItemID != 0;
    if (!IsItem())
        return false;
    return GetItemPos() == SKILLBAR_POS ? ItemID != 0 && ItemCount != 0 : ItemGUID != 0;
}

std::unique_ptr<ItemGUIData> ItemGUIDataCL::Copy() const
{
    auto copy = std::make_unique<ItemGUIDataCL>();
    copy->Copy(*this);
    copy->IsRoleIcon = copy->IsNewCBG = false;
    return copy;
}

GUIITEM_POS ItemGUIDataCL::GetItemPos() const
{
    if (kBagSlots.Has(ItemPos))
        return PACKAGE_POS;
    if (kWornSlots.Has(ItemPos) || kFurtherWornSlots.Has(ItemPos))
        return EQUIMENT_POS;
    if (kSkillBarSlots.Has(ItemPos))
        return SKILLBAR_POS;
    if (kStallSlots.Has(ItemPos))
        return GAMESTALL_POS;
    return kVisitedStallSlots.Has(ItemPos) ? VISITSTALL_POS : INVALID_POS;
}

void ItemGUIDataCL::UseItem()
{
    if (!ItemLock)
        Use(*this);
}

void ItemGUIDataCL::OnMouseUseItem()
{
    if (!ItemLock)
        Tap(*this);
}

std::string ItemGUIDataCL::GetDescribtion() const
{
    const ItemDB* const row = RowOf(*this);
    return row ? row->Desc : "";
}

std::string ItemGUIDataCL::GetBrief() const
{
    const ItemDB* const row = RowOf(*this);
    return row ? row->Brief : "";
}

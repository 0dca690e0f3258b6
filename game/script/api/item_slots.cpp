// CL and UI: the slots of bags, equipment and skill bar, what hangs on the pointer, and moving, splitting and locking
// items.
#include "game/cells/item_window.h"
#include "game/data/item_tables.h"
#include "game/gui/mouse_manager.h"
#include "game/player/player_self.h"
#include "game/player/under_pointer.h"
#include "game/protocol/item_messages.h"
#include "game/protocol/servant_messages.h"
#include "game/script/api/guid_argument.h"
#include "game/script/api/slot_fields.h"
#include "game/script/api/window_arguments.h"
#include "game/stores/bag.h"
#include "game/stores/gui_data_manager.h"
#include "game/stores/prompts.h"

#include <algorithm>

using namespace protocol;

namespace {

GUIDataManager& Slots()
{
    return GUIDataManager::Instance();
}

GameItemData& Store()
{
    return GameItemData::Instance();
}

// ---- Lists of slots

template <class List, class Value>
LuaTable ListOf(const List& slots, Value value)
{
    LuaTable table = LuaTable::New();
    int count = 0;
    for (const ItemGUIDataCL& slot : slots)
        if (const auto one = value(slot))
            table.Set(++count, *one);
    return table;
}

template <class Value>
bool ReturnFilled(Value value)
{
    const auto& bag = Slots().m_PackageData.Data;
    Return(ListOf(bag, [&](const ItemGUIDataCL& slot) {
        return slot.ItemGUID != 0 ? std::optional(value(slot)) : std::nullopt;
    }));
    return std::ranges::any_of(bag, [](const ItemGUIDataCL& slot) { return slot.ItemGUID != 0; });
}

bool ListFilledSlots()
{
    return ReturnFilled([](const ItemGUIDataCL& slot) { return slot.Handle; });
}

bool ListFilledGuids()
{
    return ReturnFilled([](const ItemGUIDataCL& slot) { return std::to_string(slot.ItemGUID); });
}

bool ReturnHandles(const RoleEquimentData& worn)
{
    return Return(ListOf(worn.Data, [](const ItemGUIDataCL& slot) { return std::optional(slot.Handle); }));
}

// An empty place is "0".
bool ReturnGuids(const RoleEquimentData& worn)
{
    return Return(
        ListOf(worn.Data, [](const ItemGUIDataCL& slot) { return std::optional(std::to_string(slot.ItemGUID)); }));
}

bool LooksAtSomeone()
{
    return Slots().m_TarRoleGUID != 0;
}

template <RoleEquimentData GUIDataManager::* Worn>
int SlotAt(int site)
{
    const ItemGUIDataCL* const slot = (Slots().*Worn).At(site);
    return slot ? int(slot->Handle) : 0;
}

// ---- The bag

bool FindById(int itemId)
{
    const ITEM_INFO_64* const item = Store().FindInPackage(u16(itemId));
    return item && ReturnTable((item->site - kBagSlots.first) / PackData::SIZE,
                               (item->site - kBagSlots.first) % PackData::SIZE);
}

int CountByKeyName(std::string_view keyName)
{
    const ItemDB* const row = ItemDBMgr::Instance().GetByKeyName(keyName);
    Store().UpdataItemToUI();
    int count = 0;
    for (const ItemGUIDataCL& slot : Slots().m_PackageData.Data)
        if (row && slot.ItemID == row->Id)
            count += int(slot.ItemCount);
    return count;
}

// Counts the open cells as if they were one run.
int FreeCell()
{
    const auto& bag = Slots().m_PackageData.Data;
    const int open = ItemOwner::Player ? std::min(ItemOwner::Player->GetPakageSiteCount(), int(bag.size())) : 0;
    const auto free = std::find_if(bag.begin(), bag.begin() + open, [](const auto& slot) { return !slot.HasData(); });
    return free == bag.begin() + open ? -1 : int(free - bag.begin());
}

int FreeSite()
{
    BagTools::UpdatePackageValid();
    const auto& bag = Slots().m_PackageData.Data;
    const auto free = std::ranges::find_if(bag, [](const auto& slot) { return slot.Invalidate && !slot.HasData(); });
    return free == bag.end() || !ItemOwner::Player ? -1 : free->ItemPos;
}

void MoveItem(ScriptGuid guid, int site)
{
    if (ItemOwner::Player)
        ItemOwner::Player->SendPkg(ItemMove{.item_guid = guid, .dest_site = u16(site)});
}

void SplitItem(ScriptGuid guid, int count)
{
    const std::optional<int> site = Store().GetPackagePosByGuid(guid);
    const ItemGUIDataCL* const slot = site ? Slots().m_PackageData.At(*site) : nullptr;
    if (!slot || slot->ItemLock || Slots().IsCustomLockItem(guid))
        return;
    if (count <= 0 || count >= int(slot->ItemCount))
        return Prompts::Show(1005);
    if (ItemOwner::Player)
        ItemOwner::Player->SendPkg(
            ItemSplit{.item_guid = slot->ItemGUID, .item_amount = u16(count), .dest_site = u16(slot->ItemPos)});
}

bool GiveToHero(ScriptGuid guid)
{
    return Store().GetItemInfoByID(guid) && BagTools::GiveToHero(guid);
}

void LockItem(ScriptGuid guid, bool lock)
{
    if (guid == 0)
        return;
    if (lock)
        Slots().CustomLockItem(guid);
    else
        Slots().CustomUnLockItem(guid);
}

int ListWornOut()
{
    const std::vector<BagTools::BrokenHintData> hints = BagTools::GetBrokenHintStringList();
    if (hints.empty())
        return 0;
    LuaTable table = LuaTable::New();
    for (size_t i = 0; i < hints.size(); ++i)
        table.Set(int(i) + 1, LuaTable::Of(hints[i].BrokenHintString, hints[i].HintColor));
    Return(table);
    return int(hints.size());
}

// ---- Single fields of a slot, by their numbers (ITEMGUIDATA_ITEMGUID and so on)

struct SlotField {
    bool (*get)(const ItemGUIData& slot);
    void (*set)(ItemGUIData& slot); // to LuaArg
};

// Ids and prices are decimal text.
template <auto Member>
constexpr SlotField kField = {[](const ItemGUIData& slot) {
                                  if constexpr (std::is_same_v<decltype(slot.*Member), const uint64_t&>)
                                      return Return(std::to_string(slot.*Member));
                                  else
                                      return Return(slot.*Member);
                              },
                              [](ItemGUIData& slot) {
                                  using Value = std::remove_reference_t<decltype(slot.*Member)>;
                                  if constexpr (std::is_same_v<Value, uint64_t>)
                                      slot.*Member = ScriptGuid::Read(LuaManager::Instance().GetLuaArg<std::string>());
                                  else
                                      slot.*Member = LuaManager::Instance().GetLuaArg<Value>();
                              }};

constexpr SlotField kFields[] = {
    kField<&ItemGUIData::ItemGUID>,   kField<&ItemGUIData::ImageID>,       kField<&ItemGUIData::Type>,
    kField<&ItemGUIData::ItemID>,     kField<&ItemGUIData::Param>,         kField<&ItemGUIData::ItemCount>,
    kField<&ItemGUIData::Invalidate>, kField<&ItemGUIData::IsStackItem>,   kField<&ItemGUIData::ItemPos>,
    kField<&ItemGUIData::CDTime>,     kField<&ItemGUIData::CDStartTick>,   kField<&ItemGUIData::InCDState>,
    kField<&ItemGUIData::ItemLock>,   kField<&ItemGUIData::ItemPriceType>, kField<&ItemGUIData::ItemPrice>,
    kField<&ItemGUIData::IsShowBind>,
};

ItemGUIData* SlotWithField(uint32_t handle, int field)
{
    return field >= 0 && field < int(std::size(kFields)) ? ItemGUIData::GetItemGUIData(handle) : nullptr;
}

// ---- What hangs on the pointer

uint32_t Carried()
{
    const ItemGUIData& carried = MouseManager::Instance().GetMouseGUIItemData();
    return carried.HasData() ? carried.Handle : 0;
}

void Carry(uint32_t handle)
{
    MouseManager::Instance().SetMouseGUIItem(ItemGUIData::GetItemGUIData(handle));
}

void PutDown(uint32_t handle)
{
    MouseManager::Instance().PutMouseGUIItem(ItemGUIData::GetItemGUIData(handle));
}

const ClMembers s_bag = {
    Member("PackageFindItemPosById", FindById),
    Member("PackageFindItemPosByGUID",
           [](ScriptGuid guid) {
               const std::optional<int> site = Store().GetPackagePosByGuid(guid);
               return site && Return(*site);
           }),
    Member("PackageGetGUIDByPos",
           [](int position) {
               const uint64_t guid = Store().GetItemGUIDByPackagePos(position);
               return guid ? std::to_string(guid) : std::string();
           }),
    Member("GetPackageItemGUIDataList", ListFilledSlots),
    Member("GetPackageItemGUIDList", ListFilledGuids),
    Member("GetPackageItemCountByKeyName", [](TextOrNil keyName) { return CountByKeyName(keyName); }),
    Member("PlayerGetPakageFreeSiteIdx", FreeCell),
    Member("PlayerGetPakageFreeSiteIdxEx", FreeSite),
    Member("PlayerMoveItem", MoveItem),
    Member("DoItemArrange",
           [](int type) {
               if (ItemOwner::Player)
                   ItemOwner::Player->SendPkg(ItemArrange{.type = u8(type)});
           }),
    Member("SplitItem", SplitItem),
    Member("MobilePackItem_OnRButtonUp",
           [](ScriptGuid guid) { PackageMouseRButtonUPCtrl::MobilePackItem_OnRButtonUp(guid); }),
    Member("SetPackageItemOpState",
           [](int state) {
               if (ItemOwner::Player)
                   ItemOwner::Player->m_PackageItemOpState = state;
           }),
    Member("CustomLockItem", LockItem),
    Member("ClearCustomLockItem", [] { Slots().ClearCustomLockItem(); }),
    Member("GameItemDataDelTempItem", [](ScriptGuid guid) { Store().DelTempItem(guid); }),
    Member("MouseSelectAndPickUpItem", MouseSelectAndPickUpItem),
    Member("MoveItemToHeroPackage", GiveToHero),
};

const ClMembers s_equipment = {
    Member("GetEquimentItemDataList", [] { return ReturnHandles(Slots().m_RoleEquiment); }),
    Member("GetHeroEquimentItemDataList", [] { return ReturnHandles(Slots().m_HeroEquiment); }),
    Member("GetPlayerTargetEquipData", [] { return LooksAtSomeone() && ReturnHandles(Slots().m_TarRoleEquiment); }),
    Member("GetEquimentItemDataPart", SlotAt<&GUIDataManager::m_RoleEquiment>),
    Member("GetOtherEquimentItemDataPart", SlotAt<&GUIDataManager::m_TarRoleEquiment>),
    Member("GetPlayerSelfEquipGUID",
           [](int site) {
               const ItemGUIDataCL* const slot = Slots().m_RoleEquiment.At(site);
               return slot && slot->ItemGUID ? std::to_string(slot->ItemGUID) : std::string();
           }),
    Member("GetBrokenEquiment", ListWornOut),
};

const ClMembers s_slots = {
    Member("GetItemGUIDataPropByType", GetSlotField),
    Member("SetItemGUIDataPropByType", SetSlotField),
    Nothing<int, int>("UpdataItemGUIDataByItemID"),
    Member("GetMouseGUIItemData", Carried),
    Member("SetMouseGUIItemData", Carry),
    Member("PutMouseGUIItemData", PutDown),
    Member("ClearMouseGUIItemData", [] { MouseManager::Instance().ClearMouseGUIItem(); }),
};

const UiMembers s_windowScripts = {
    Member("Lua_GetPackageItemGUIDataList", ListFilledSlots),
    Member("Lua_GetPackageItemGUIDList", ListFilledGuids),
    Member("Lua_PackageFindItemPosById", FindById),
    Member("Lua_PackageGetGUIDByPos",
           [](int position) {
               const uint64_t guid = Store().GetItemGUIDByPackagePos(position);
               return Return(std::to_string(guid)) && guid != 0;
           }),
    Member("Lua_SkillBarGetItemIdByPos",
           [](int position) {
               const auto& bar = Slots().m_SkillBarData.Data;
               if (position < 0 || position >= int(bar.size()))
                   return false;
               const ItemGUIDataCL& slot = bar[size_t(position)];
               return Return(slot.HasData() ? slot.ItemID : 0);
           }),
    Member("Lua_GetItemGUIDataPropByType", GetSlotField),
    Member("Lua_SetItemGUIDataPropByType", SetSlotField),
    Member("Lua_GetMouseGUIItemData", [] { return Carried() != 0 && Return(Carried()); }),
    Member("Lua_SetMouseGUIItemData", [](uint32_t handle) { return Carry(handle), true; }),
    Member("Lua_PutMouseGUIItemData", [](uint32_t handle) { return PutDown(handle), true; }),
    Member("Lua_ClearMouseGUIItemData", [] { return MouseManager::Instance().ClearMouseGUIItem(), true; }),
    Member("Lua_GetBrokenEquiment",
           [] {
               const std::vector<BagTools::BrokenHintData> hints = BagTools::GetBrokenHintStringList();
               LuaTable lines = LuaTable::Of(int(hints.size()));
               for (size_t i = 0; i < hints.size(); ++i)
                   lines.Set(int(i) + 2, hints[i].BrokenHintString);
               return Return(lines);
           }),
    Member("Lua_MoveItemToHeroPackage",
           [](ScriptGuid guid) {
               constexpr int kMovesToHero = 1;
               return ItemOwner::Player && ItemOwner::Player->m_PackageItemOpState == kMovesToHero && GiveToHero(guid);
           }),
    Member("Lua_GetPlayerTargetEquipData", [] { return LooksAtSomeone() && ReturnGuids(Slots().m_TarRoleEquiment); }),
    Member("Lua_GetPlayerSelfEquipData", [] { return ReturnGuids(Slots().m_RoleEquiment); }),
    Member("Lua_GetPlayerHeroEquipData", [] { return ReturnGuids(Slots().m_HeroEquiment); }),
};

} // namespace

bool GetSlotField(uint32_t handle, int field)
{
    ItemGUIData* const slot = SlotWithField(handle, field);
    if (!slot)
        return false;
    slot->InCDState &= slot->IsCoolingDown();
    return kFields[field].get(*slot);
}

bool SetSlotField(uint32_t handle, int field)
{
    ItemGUIData* const slot = SlotWithField(handle, field);
    if (slot)
        kFields[field].set(*slot);
    return slot;
}

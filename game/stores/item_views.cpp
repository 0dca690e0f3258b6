// How the slots of all item windows are filled from the store.
#include "game/data/item_tables.h"
#include "game/data/skill_tables.h"
#include "game/gui/mouse_manager.h"
#include "game/index/resource_index.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/stores/game_item_data.h"
#include "game/stores/gui_data_manager.h"

#include <bitset>

using namespace protocol;

namespace {

constexpr int64_t kNoPicture = 1990000000;

void Show(ItemGUIDataCL& slot, const ITEM_INFO_64& item, int64_t picture)
{
    slot.Invalidate = true;
    slot.ImageID = picture;
    slot.ItemCount = item.amount;
    slot.ItemGUID = item.guid;
    slot.ItemPos = item.site;
    slot.ItemID = item.id;
}

bool IsWornSite(int site)
{
    return kWornSlots.Has(site) || kFurtherWornSlots.Has(site);
}

bool NeedsRepair(const ITEM_INFO_64& item)
{
    constexpr int kLasting = 8000;
    return item.durability <= (item.max_durability > kLasting ? item.max_durability / 5 : 1600);
}

void OpenBag(const ItemOwner& player, PackData& bag)
{
    for (int page = 0; page < PackData::PAGE_COUNT; ++page) {
        const int open = player.GetBagPageSize(page);
        for (int cell = 0; cell < PackData::SIZE; ++cell)
            bag.Data[size_t(page * PackData::SIZE + cell)].Invalidate = cell < open;
    }
}

// The templates on the skill bar, so that most items of the bag are passed over at once.
std::bitset<65536>& OnSkillBar()
{
    static std::bitset<65536> templates;
    return templates;
}

} // namespace

struct GameItemData::Refresh {
    struct PutOn {
        std::string name;
        uint64_t guid;
        uint16_t id, site;
    };
    std::array<uint64_t, RoleEquimentData::SIZE> worn; // what was worn before, and isn't found again
    std::vector<PutOn> putOn;
};

void GameItemData::UpdataItemToUI()
{
    if (!m_UpdataDate)
        return;
    Refresh refresh;
    FillSlots(refresh);
    UpdataSkillBar();
    UpdateMouseItem();
    ItemView::TellAll([](ItemView& view) { view.OnBagFilled(); });
    if (ItemOwner::Player)
        ItemOwner::Player->OnPackageChange();
    TellOfEquipment(refresh);
    ItemView::TellAll([](ItemView& view) { view.OnSlotsFilled(); });
    m_UpdataDate = false;
}

// One walk over the records fills every view.
void GameItemData::FillSlots(Refresh& refresh)
{
    GUIDataManager& slots = GUIDataManager::Instance();
    const ItemOwner* const player = ItemOwner::Player;
    const ItemOwner* const hero = ItemOwner::Hero;
    const uint64_t playerId = player ? player->GetID() : 0, heroId = hero ? hero->GetID() : 0;
    const ItemGUIDataCL& carried = MouseManager::Instance().GetMouseGUIItemData();
    const uint64_t carriedId = carried.HasData() ? carried.ItemGUID : 0;

    for (size_t i = 0; i < refresh.worn.size(); ++i)
        refresh.worn[i] = slots.m_RoleEquiment.Data[i].ItemGUID;
    slots.m_PackageData.ClearData();
    slots.m_PackToolData.ClearData();
    slots.m_RoleEquiment.ClearData();
    slots.m_WareHouseData.ClearData();
    slots.m_AdvWareHouseData.ClearData();
    slots.m_HeroPackageData.ClearData();
    if (player)
        OpenBag(*player, slots.m_PackageData);
    if (hero) {
        slots.m_HeroEquiment.ClearData();
        const int open = hero->GetPakageSiteCount();
        for (int i = 0; i < HeroPackData::SIZE; ++i)
            slots.m_HeroPackageData.Data[size_t(i)].Invalidate = i < open;
    }

    static std::vector<const Item*> s_worn[2]; // out by use, of player and hero; kept for their memory
    for (auto& list : s_worn)
        list.clear();
    m_CurPakageSize = m_CurHeroPakageSize = 0;
    for (const auto& [guid, item] : m_ItemDic) {
        const bool isPlayers = player && item.role == playerId, isHeros = !isPlayers && hero && item.role == heroId;
        if (!isPlayers && !isHeros)
            continue;
        const bool isWorn = IsWornSite(item.site);
        if (isWorn && item.site != site_juju && NeedsRepair(item) && (isPlayers || item.durability > 0))
            s_worn[isHeros].push_back(&item);
        const ItemDB* const row = ItemDBMgr::Instance().Get(item.id);
        if (!row || (guid == carriedId && !isWorn))
            continue;
        if (isHeros) {
            ItemGUIDataCL* const slot =
                isWorn ? slots.m_HeroEquiment.At(item.site) : slots.m_HeroPackageData.At(item.site);
            if (!slot)
                continue;
            Show(*slot, item, GUIAtlasDataPool::Instance().Has(row->Icon) ? row->Icon : kNoPicture);
            m_CurHeroPakageSize += !isWorn;
        } else if (isWorn) {
            Show(*slots.m_RoleEquiment.At(item.site), item, row->Icon);
            uint64_t& before = refresh.worn[size_t(slots.m_RoleEquiment.At(item.site) - &slots.m_RoleEquiment.Data[0])];
            if (before != guid)
                refresh.putOn.push_back({item.name, guid, item.id, item.site});
            before = 0;
        } else if (ItemGUIDataCL* const cell = slots.m_PackageData.At(item.site)) {
            Show(*cell, item, row->Icon);
            ++m_CurPakageSize;
        } else if (ItemGUIDataCL* const tool = slots.m_PackToolData.At(item.site)) {
            Show(*tool, item, row->Icon);
        } else if (ItemGUIDataCL* const stored = slots.m_WareHouseData.At(item.site)) {
            Show(*stored, item, row->Icon);
        } else if (ItemGUIDataCL* const kept = slots.m_AdvWareHouseData.At(item.site)) {
            Show(*kept, item, row->Icon);
        }
    }

    m_BrokenEquimentItemList.resize(s_worn[0].size() + s_worn[1].size());
    auto notice = m_BrokenEquimentItemList.begin();
    for (const auto& list : s_worn)
        for (const Item* const item : list) {
            const ItemDB* const row = ItemDBMgr::Instance().Get(item->id);
            notice->ItemGUID = item->guid;
            notice->CurDrab = item->durability;
            notice->MaxDrab = item->max_durability;
            notice->EquimentName = item->name;
            notice->IsHorse = row && row->SubType == equip_mount;
            ++notice;
        }
}

void GameItemData::TellOfEquipment(Refresh& refresh)
{
    GameGUIDataBridge& scripts = GameGUIDataBridge::Instance();
    for (const uint64_t guid : refresh.worn)
        if (guid != 0)
            scripts.OnGameLuaEvent(LUA_EVENT_OFFEQUIPMENT, guid);
    for (const Refresh::PutOn& item : refresh.putOn)
        scripts.OnGameLuaEvent(LUA_EVENT_ONEQUIPMENT, item.name, item.guid, item.id, item.site);
}

// Items there stand for all of their kind in the bag.
void GameItemData::UpdataSkillBar()
{
    SkillBarData& bar = GUIDataManager::Instance().m_SkillBarData;
    std::bitset<65536>& templates = OnSkillBar();
    bar.ClearSkillBarData();
    bool hasItems = false;
    for (const ItemGUIDataCL& slot : bar.Data)
        if (slot.Type == GUIITEM_ITEM && slot.ItemID != 0)
            hasItems = templates[uint16_t(slot.ItemID)] = true;
    if (hasItems && ItemOwner::Player) {
        const uint64_t player = ItemOwner::Player->GetID();
        for (const auto& [guid, item] : m_ItemDic)
            if (templates[item.id] && item.role == player && IsInPackage(item))
                for (ItemGUIDataCL& slot : bar.Data)
                    if (slot.Type == GUIITEM_ITEM && slot.ItemID == item.id)
                        slot.ItemCount += item.amount;
    }
    for (size_t i = 0; i < bar.Data.size(); ++i) {
        ItemGUIDataCL& slot = bar.Data[i];
        templates[uint16_t(slot.ItemID)] = false;
        if (slot.Type == GUIITEM_SKILL) {
            if (const SkillDB* const row = SkillDBMgr::Instance().Get(uint16_t(slot.ItemID))) {
                slot.ImageID = row->Icon;
                slot.ItemGUID = i;
            }
        } else if (slot.Type == GUIITEM_ITEM) {
            if (const ItemDB* const row = ItemDBMgr::Instance().Get(uint16_t(slot.ItemID)))
                slot.ImageID = row->Icon;
        }
    }
}

// The item under the pointer: as the server has it, and gone when it is gone there.
void GameItemData::UpdateMouseItem()
{
    ItemGUIDataCL& carried = MouseManager::Instance().GetMouseGUIItemData();
    if (!carried.HasData() || !carried.IsItem() || !carried.GUIDInvalidata())
        return;
    if (const Item* const item = GetItemInfoByID(carried.ItemGUID)) {
        carried.ItemCount = item->amount;
        if (carried.GetItemPos() != SKILLBAR_POS)
            carried.ItemPos = item->site;
    } else if (carried.GetItemPos() != SKILLBAR_POS) {
        carried.ClearData();
    }
}

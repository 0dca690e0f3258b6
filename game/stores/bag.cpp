#include "game/stores/bag.h"

#include "game/data/item_tables.h"
#include "game/data/language_texts.h"
#include "game/gui/color_utility.h"
#include "game/index/resource_index.h"
#include "game/lua/lua_manager.h"
#include "game/protocol/item_messages.h"
#include "game/protocol/servant_messages.h"
#include "game/settings/item_setting.h"
#include "game/stores/chat_data.h"
#include "game/stores/gui_data_manager.h"
#include "game/stores/item_util.h"

#include <fmt/format.h>

#include <algorithm>
#include <numeric>
#include <span>

using namespace protocol;

// ---- Pages

BagPages BagPages::Of(const ItemOwner* owner)
{
    BagPages pages;
    for (int page = 0; owner && page < PackData::PAGE_COUNT; ++page)
        pages.open[size_t(page)] = std::clamp(owner->GetBagPageSize(page), 0, PackData::SIZE);
    return pages;
}

int BagPages::Capacity() const
{
    return std::accumulate(open.begin(), open.end(), 0);
}

int BagPages::ToData(int viewIndex) const
{
    for (int page = 0; viewIndex >= 0 && page < PackData::PAGE_COUNT; ++page) {
        if (viewIndex < open[size_t(page)])
            return page * PackData::SIZE + viewIndex;
        viewIndex -= open[size_t(page)];
    }
    return -1;
}

// ---- Moving into the bag

bool BagTools::PackItemCanDrag()
{
    return LuaManager::Instance().GetLuaGlobal("PackItemCanDrag", false);
}

void BagTools::UpdatePackageValid()
{
    if (!ItemOwner::Player)
        return;
    const BagPages pages = BagPages::Of(ItemOwner::Player);
    auto& slots = GUIDataManager::Instance().m_PackageData.Data;
    for (int i = 0; i < int(slots.size()); ++i)
        slots[size_t(i)].Invalidate = i % PackData::SIZE < pages.open[size_t(i / PackData::SIZE)];
}

namespace {

void Move(const ItemOwner* from, const ItemOwner* to, uint64_t item, int site)
{
    if (from && to)
        ItemOwner::Player->SendPkg(DummyItemMove{
            .src_guid = from->GetID(), .dst_guid = to->GetID(), .dst_site = u16(site), .item_guid = item});
}

auto FindFree(std::span<const ItemGUIDataCL> bag)
{
    const auto free =
        std::ranges::find_if(bag, [](const ItemGUIDataCL& slot) { return slot.Invalidate && !slot.HasData(); });
    return free == bag.end() ? nullptr : &*free;
}

} // namespace

void BagTools::MoveToHero(uint64_t item, int site)
{
    Move(ItemOwner::Player, ItemOwner::Hero, item, site);
}

void BagTools::MoveFromHero(uint64_t item, int site)
{
    Move(ItemOwner::Hero, ItemOwner::Player, item, site);
}

bool BagTools::GiveToHero(uint64_t item)
{
    const ItemGUIDataCL* const free = FindFree(GUIDataManager::Instance().m_HeroPackageData.Data);
    if (!free || !ItemOwner::Hero || !ItemOwner::Player)
        return false;
    MoveToHero(item, free->ItemPos);
    return true;
}

bool BagTools::MoveItemToPakage(const ItemGUIData& item)
{
    constexpr int kHerosIsFull = 185, kIsFull = 186;
    const bool isHeros = item.Type == HEROGUIITEM_ITEM;
    ItemOwner* const owner = isHeros ? ItemOwner::Hero : ItemOwner::Player;
    if (!item.HasData() || !item.IsItem() || !owner)
        return false;
    UpdatePackageValid();
    const GUIDataManager& data = GUIDataManager::Instance();
    const ItemGUIDataCL* const free =
        isHeros ? FindFree(data.m_HeroPackageData.Data) : FindFree(data.m_PackageData.Data);
    if (!free) {
        ChatDataMgr::Instance().AddSystemInfo(
            MultiLanguageManager::Instance().GetText(isHeros ? kHerosIsFull : kIsFull));
        return false;
    }
    ItemMove move;
    move.item_guid = item.ItemGUID;
    move.dest_site = u16(free->ItemPos);
    owner->SendPkg(move);
    return true;
}

void BagTools::TakeOff(const ItemGUIData& worn)
{
    ItemOwner* const owner = worn.Type == HEROGUIITEM_ITEM ? ItemOwner::Hero : ItemOwner::Player;
    if (MoveItemToPakage(worn))
        owner->PlayItemSound(int(worn.ItemID), ITEMSOUNDTYPE_FANGXIASOUND);
}

void BagTools::UpdateItemGUIDataIcon(ItemGUIData& slot)
{
    constexpr int64_t kNoPicture = 1990000000;
    const ItemDB* const row = slot.ImageID == kNoPicture ? ItemDBMgr::Instance().Get(uint16_t(slot.ItemID)) : nullptr;
    if (row && GUIAtlasDataPool::Instance().Has(row->Icon))
        slot.ImageID = row->Icon;
}

bool BagTools::CompareBetter(uint64_t guid)
{
    const ITEM_INFO_64* const item = guid ? GameItemData::Instance().GetItemInfoByID(guid) : nullptr;
    const ItemDB* const row = item ? ItemDBMgr::Instance().Get(item->id) : nullptr;
    const ItemOwner* const player = ItemOwner::Player;
    if (!row || row->Type != item_type_equip || !player ||
        (row->Gender != 0 && row->Gender != player->GetProperty(role_gender)) ||
        (row->Job != 0 && row->Job != player->GetProperty(role_job)) || row->Level > player->GetProperty(role_level))
        return false;
    bool wearsOne = false;
    for (const ItemGUIDataCL& worn : GUIDataManager::Instance().m_RoleEquiment.Data) {
        const ItemDB* const other = worn.HasData() ? ItemDBMgr::Instance().Get(uint16_t(worn.ItemID)) : nullptr;
        if (!other || other->SubType != row->SubType)
            continue;
        if (other->Quality < row->Quality)
            return true;
        wearsOne = true;
    }
    return !wearsOne;
}

// ---- Warnings

std::string BagTools::GetSellInfo(uint64_t guid)
{
    const ITEM_INFO_64* const item = GameItemData::Instance().GetItemInfoByID(guid);
    if (!item)
        return {};
    const ItemDB* const row = ItemDBMgr::Instance().Get(item->id);
    const auto valuable = DroppedItems::m_HighLevelItemMap.find(item->id);
    if ((row && row->TipSell) || (valuable != DroppedItems::m_HighLevelItemMap.end() && valuable->second))
        return "此为贵重物品，你确定出售吗？";
    const Equip64 equip = ItemUtil::GetItemExt(item);
    if (std::ranges::any_of(equip.Quality, [](const Property64& quality) { return quality.attr_value > 0; }) ||
        equip.RefineData.attr_value >= 1 || equip.Identifies[0].attr_value >= 1)
        return "此为极品装备，你确定出售吗？";
    return {};
}

BagTools::Wear BagTools::GetYelloRedStatus(const EquimentDurabilityNotice& notice)
{
    if (notice.MaxDrab > 8000)
        return notice.CurDrab < notice.MaxDrab / 10 ? Red : notice.CurDrab < notice.MaxDrab / 5 ? Yellow : Fine;
    return notice.CurDrab <= 1000 ? Red : notice.CurDrab <= 1600 ? Yellow : Fine;
}

std::vector<BagTools::BrokenHintData> BagTools::GetBrokenHintStringList()
{
    std::vector<BrokenHintData> hints;
    for (const EquimentDurabilityNotice& notice : GameItemData::Instance().GetBrokenEquimentList()) {
        const Wear wear = GetYelloRedStatus(notice);
        if (wear == Fine)
            continue;
        // "#COLOR…#name"
        const std::string name = notice.EquimentName.substr(notice.EquimentName.rfind('#') + 1);
        hints.push_back({fmt::format(fmt::runtime(notice.IsHorse ? "{} 饥饿度 {} / {}" : "{} {} / {}"), name,
                                     notice.CurDrab, notice.MaxDrab),
                         (wear == Red ? ColorUtility::COLOR_RED : ColorUtility::COLOR_YELLOW).Color()});
    }
    return hints;
}

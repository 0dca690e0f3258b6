#include "game/stores/game_item_data.h"

#include "game/base/now.h"
#include "game/data/item_tables.h"
#include "game/gui/mouse_manager.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/protocol/game_codes.h"
#include "game/session/cloud_mode.h"
#include "game/session/game_status.h"
#include "game/settings/basic_setting.h"
#include "game/settings/game_setting_parse.h"
#include "game/stores/gui_data_manager.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

using namespace protocol;

namespace {

bool LastsForATime(const ITEM_INFO_64& item)
{
    const ItemDB* const row = ItemDBMgr::Instance().Get(item.id);
    return row && row->TimeLimit != 0;
}

void SetAttribute(ITEM_INFO_64& item, uint32_t attribute, int32_t value)
{
    switch (attribute) {
    case item_att_pos:
        item.site = u16(value);
        break;
    case item_att_amount:
        item.amount = u16(value);
        break;
    case item_att_durability:
        item.durability = value;
        break;
    case item_att_max_durability:
        item.max_durability = value;
        break;
    case item_att_use_count:
        item.use_count = u16(value);
        break;
    case item_att_is_bound:
        item.is_bound = u8(value);
        break;
    case item_att_life:
        item.life = u32(value);
        break;
    default:
        throw std::runtime_error("error");
    }
}

template <class Slots>
int CountFree(const Slots& slots)
{
    return int(
        std::ranges::count_if(slots, [](const ItemGUIDataCL& slot) { return slot.Invalidate && !slot.HasData(); }));
}

} // namespace

template class Singleton<GameItemData>;

// ---- What the servers say

void GameItemData::AddItem(Item item)
{
    const ItemOwner* const player = ItemOwner::Player;
    if (!player)
        return;
    const uint64_t guid = item.guid;
    const bool isOwn = IsOf(item, player) || IsOf(item, ItemOwner::Hero);
    if (LastsForATime(item))
        (isOwn ? m_AddTime : m_AddTempTime)[guid] = Now();
    const auto held = m_ItemDic.find(guid);
    const bool isNew = held == m_ItemDic.end();
    if (!isNew)
        held->second = std::move(item);
    else if (isOwn)
        m_ItemDic.emplace(guid, std::move(item));
    else
        m_TempItemList.emplace(guid, std::move(item));
    InvalidateGUIData();
    if (isOwn)
        TellOfNewItem(m_ItemDic.at(guid), isNew);

    // The scripts that heard of it may have done anything.
    if (const Item* const waited = GetItemInfoByID(guid)) {
        if (RDWndBase* const cell = m_TipsItem.Get(); cell && ShowsItem(*cell, *waited))
            m_TipsItem = {};
        ItemView::TellAll([&](ItemView& view) { view.OnNewItem(*waited); });
    }
}

void GameItemData::TellOfNewItem(const Item& item, bool isNew)
{
    const ItemDB* const row = ItemDBMgr::Instance().Get(item.id);
    if (!GameStatus::Instance().m_IsEnterMap || !row || !IsInPackage(item))
        return;
    const uint64_t guid = item.guid;
    if (isNew || LuaManager::Instance().GetLuaGlobal("RefreshDataIsShowMessage", true)) {
        if (IsOf(item, ItemOwner::Player))
            GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_ONADDITEM, row->Name, guid, item.id, item.amount);
        else
            GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_ONHEROADDITEM, row->Name, guid, item.id);
    }
    const bool stacks = GameSettingParse::Instance().GetGameBasicSetting()->m_BasicSettingData[ITEMOVERLAP];
    if (const Item* const still = stacks ? GetItemInfoByIDNoTemp(guid) : nullptr; still && m_ItemOverlap.erase(guid))
        DoItemOverlap(*still);
}

void GameItemData::AddTempItem(Item item)
{
    if (LastsForATime(item))
        m_AddTempTime[item.guid] = Now();
    const auto [first, end] = m_TempItemList.equal_range(item.guid);
    if (first != end)
        first->second = std::move(item);
    else
        m_TempItemList.emplace(item.guid, std::move(item));
}

void GameItemData::OnUpdataItem(Item item)
{
    const auto held = m_ItemDic.find(item.guid);
    if (held == m_ItemDic.end())
        return;
    held->second = std::move(item);
    InvalidateGUIData();
    ItemView::TellAll([&](ItemView& view) { view.OnItemReplaced(held->second); });
}

void GameItemData::ChangeItem(uint64_t guid, uint32_t attribute, int32_t value)
{
    if (const auto held = m_ItemDic.find(guid); held != m_ItemDic.end()) {
        SetAttribute(held->second, attribute, value);
        ItemGUIDataCL& carried = MouseManager::Instance().GetMouseGUIItemData();
        if (attribute == item_att_pos && carried.HasData() && carried.ItemGUID == guid)
            carried.ClearData();
    }
    InvalidateGUIData();
}

void GameItemData::ChangeTempItem(uint64_t guid, uint32_t attribute, int32_t value)
{
    const auto [first, end] = m_TempItemList.equal_range(guid);
    for (auto one = first; one != end; ++one)
        if (!IsOf(one->second, ItemOwner::Player))
            SetAttribute(one->second, attribute, value);
}

void GameItemData::SetCustom(uint64_t guid, const CUSTOM_INFO& custom)
{
    const Item* const item = GetItemInfoByID(guid);
    if (!item || custom.num == 0)
        return;
    const_cast<Item*>(item)->custom = custom;
    InvalidateGUIData();
}

void GameItemData::OnReciveDelItem(uint64_t guid)
{
    if (const Item* const item = GetItemInfoByIDNoTemp(guid)) {
        AutoUnPackItem(*item);
        ItemView::TellAll([&](ItemView& view) { view.OnItemGone(guid); });
        GUIDataManager::Instance().RemoveStallSellData(guid);
        m_AddTime.erase(guid);
        m_ItemDic.erase(guid);
    }
    if (CloudMode::CloudClient)
        DelTempItem(guid);
    InvalidateGUIData();
}

void GameItemData::DelTempItem(uint64_t guid)
{
    if (const auto [first, end] = m_TempItemList.equal_range(guid); first != end)
        m_TempItemList.erase(first);
    m_AddTempTime.erase(guid);
    InvalidateGUIData();
}

void GameItemData::Forget()
{
    const uint32_t version = m_Version, beginning = m_Beginning + 1;
    OwnedStore::Forget();
    m_Version = version;
    m_Beginning = beginning;
    InvalidateGUIData();
}

// ---- Looking up

const GameItemData::Item* GameItemData::GetItemInfoByIDNoTemp(uint64_t guid) const
{
    const auto held = m_ItemDic.find(guid);
    return held == m_ItemDic.end() ? nullptr : &held->second;
}

const GameItemData::Item* GameItemData::GetTempItemInfoByID(uint64_t guid) const
{
    const auto [first, end] = m_TempItemList.equal_range(guid);
    return first == end ? nullptr : &first->second;
}

const GameItemData::Item* GameItemData::GetItemInfoByID(uint64_t guid) const
{
    const Item* const held = GetItemInfoByIDNoTemp(guid);
    return held ? held : GetTempItemInfoByID(guid);
}

std::optional<uint32_t> GameItemData::GetItemTime(uint64_t guid) const
{
    for (const auto* times : {&m_AddTime, &m_AddTempTime})
        if (const auto found = times->find(guid); found != times->end())
            return found->second;
    return std::nullopt;
}

bool GameItemData::IsItemTimeOut(uint64_t guid) const
{
    const Item* const item = GetItemInfoByID(guid);
    if (!item)
        return true;
    return LastsForATime(*item) && (item->life == 0 || !GetItemTime(guid));
}

const GameItemData::Item* GameItemData::FindInPackage(uint16_t templateId) const
{
    for (const auto& [guid, item] : m_ItemDic)
        if (item.id == templateId && IsInPackage(item))
            return &item;
    return nullptr;
}

std::optional<int> GameItemData::GetPackagePosByGuid(uint64_t guid) const
{
    const Item* const item = GetItemInfoByIDNoTemp(guid);
    return item && IsInPackage(*item) ? std::optional<int>(item->site) : std::nullopt;
}

uint64_t GameItemData::GetItemGUIDByPackagePos(int position) const
{
    if (position >= 0 && position < kBagSlots.count)
        for (const auto& [guid, item] : m_ItemDic)
            if (item.site == kBagSlots.first + position && IsOf(item, ItemOwner::Player))
                return guid;
    return 0;
}

bool GameItemData::ReachMaxStackNum(uint16_t templateId) const
{
    const ItemDB* const row = ItemDBMgr::Instance().Get(templateId);
    return !row || std::ranges::none_of(m_ItemDic, [&](const auto& held) {
        const Item& item = held.second;
        return item.id == templateId && IsOf(item, ItemOwner::Player) && item.amount < row->Stack;
    });
}

int GameItemData::GetPackSiteCount() const
{
    return CountFree(GUIDataManager::Instance().m_PackageData.Data);
}

int GameItemData::GetHeroPackSiteCount() const
{
    return CountFree(GUIDataManager::Instance().m_HeroPackageData.Data);
}

// What the store does with items: using them, opening packs, stacking what was picked up, dropping.
#include "game/base/now.h"
#include "game/data/item_tables.h"
#include "game/data/language_texts.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/mouse_manager.h"
#include "game/lua/game_base_bridge.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/protocol/item_messages.h"
#include "game/stores/chat_data.h"
#include "game/stores/game_item_data.h"
#include "game/stores/gui_data_manager.h"

#include <algorithm>
#include <span>

using namespace protocol;

namespace {

constexpr uint32_t kForgetAfter = 10000; // milliseconds until a thing that was reached for won't come any more

const bool s_fillsItemRequests =
    MessageBox::FillCancel(MESSAGE_DROPBINDITEM, [](MessageBox&) { GameItemData::Instance().InvalidateGUIData(); });

} // namespace

// ---- Using

void GameItemData::UseItemByItemGUIID(uint64_t guid)
{
    const Item* const item = GetItemInfoByIDNoTemp(guid);
    if (!item || !IsInPackage(*item))
        return;
    if (ItemOwner* const owner = IsOf(*item, ItemOwner::Hero) ? ItemOwner::Hero : ItemOwner::Player)
        owner->UseItem(guid, true);
}

bool GameItemData::UseItemByItemID(uint16_t templateId)
{
    const auto found = std::ranges::find_if(m_ItemDic, [&](const auto& held) {
        return held.second.id == templateId && IsOf(held.second, ItemOwner::Player) && IsInPackage(held.second);
    });
    if (found == m_ItemDic.end())
        return false;
    ItemOwner::Player->UseItem(found->first, true);
    return true;
}

bool GameItemData::CheckUseItemOnTarg(uint64_t carried, uint64_t other)
{
    enum : uint8_t { kApplied = 1, kTakes = 2 }; // ItemDB::DragType
    const Item *const moved = GetItemInfoByID(carried), *const met = GetItemInfoByID(other);
    if (!ItemOwner::Player || !moved || !met || moved->id == met->id)
        return false;
    const ItemDB *const movedRow = ItemDBMgr::Instance().Get(moved->id), *const metRow =
                                                                             ItemDBMgr::Instance().Get(met->id);
    if (!movedRow || !metRow || (metRow->DragType != kTakes && movedRow->DragType != kApplied))
        return false;
    ItemApplyOnTarget apply;
    apply.item_guid = metRow->DragType == kTakes ? other : carried;
    apply.target = metRow->DragType == kTakes ? carried : other;
    MouseManager::Instance().PutMouseGUIItem(nullptr);
    ItemOwner::Player->SendPkg(apply);
    InvalidateGUIData();
    return true;
}

// ---- Opening packs

struct GameItemData::Bag {
    ItemOwner* owner;
    std::span<const ItemGUIDataCL> slots;
    int free;
    std::unordered_map<uint16_t, uint32_t>& lastTries;
    int fullText;
};

bool GameItemData::UNPackItemByItemID(uint16_t templateId)
{
    return UNPack({ItemOwner::Player, GUIDataManager::Instance().m_PackageData.Data, GetPackSiteCount(),
                   m_LastUnpackItemTickMap, 342},
                  templateId);
}

bool GameItemData::HeroUNPackItemByItemID(uint16_t templateId)
{
    return UNPack({ItemOwner::Hero, GUIDataManager::Instance().m_HeroPackageData.Data, GetHeroPackSiteCount(),
                   m_HeroLastUnpackItemTickMap, 343},
                  templateId);
}

bool GameItemData::UNPack(const Bag& bag, uint16_t templateId)
{
    constexpr uint32_t kPause = 1000;
    const auto [last, isFirst] = bag.lastTries.try_emplace(templateId, Now());
    if (!isFirst && Now() - last->second <= kPause)
        return false;
    last->second = Now();
    const ItemDB* const row = ItemDBMgr::Instance().Get(templateId);
    if (bag.free < 1 || !row)
        return false;
    const auto pack = std::ranges::find_if(bag.slots, [&](const ItemGUIDataCL& slot) {
        return slot.Invalidate && slot.GUIDInvalidata() && slot.ItemID == row->BundleDstId;
    });
    if (pack == bag.slots.end())
        return false;
    if (bag.free < row->Bundle) {
        ChatDataMgr::Instance().AddSystemInfo(LanguageText(bag.fullText));
        return true;
    }
    if (bag.owner)
        bag.owner->UseItem(pack->ItemGUID);
    return bag.owner;
}

// The last of a kind was used up: the next pack is opened, when the skill bar still shows it.
void GameItemData::AutoUnPackItem(const Item& item)
{
    if (!IsOf(item, ItemOwner::Player) || !GameBaseBridge::AutoUnPackItem())
        return;
    const GUIDataManager& slots = GUIDataManager::Instance();
    const bool isLast = std::ranges::none_of(slots.m_PackageData.Data, [&](const ItemGUIDataCL& slot) {
        return slot.ItemID == item.id && slot.ItemGUID != item.guid && slot.ItemCount != 0;
    });
    const auto shows = [&](const ItemGUIDataCL& slot) { return slot.ItemGUID == item.guid; };
    if (isLast && std::ranges::any_of(slots.m_SkillBarData.Data, shows))
        UNPackItemByItemID(item.id);
}

// ---- Stacking what was picked up

void GameItemData::AddItemOverlap(uint64_t guid)
{
    std::erase_if(m_ItemOverlap, [](const auto& mark) { return Now() - mark.second > kForgetAfter; });
    m_ItemOverlap[guid] = Now();
}

void GameItemData::DoItemOverlap(const Item& item)
{
    const ItemDB* const row = ItemDBMgr::Instance().Get(item.id);
    if (!ItemOwner::Player || !row || row->Stack < 2 || !IsInPackage(item))
        return;
    const bool joinsBound = LuaManager::Instance().GetLuaGlobal("OverlapBindItem", false);
    // The hero's bag has the same sites: only a stack of the same owner is meant by one.
    for (const auto& [guid, other] : m_ItemDic)
        if (guid != item.guid && other.id == item.id && other.role == item.role && IsInPackage(other) &&
            (!other.is_bound || joinsBound)) {
            ItemMove move;
            move.item_guid = item.guid;
            move.dest_site = other.site;
            ItemOwner* const owner = IsOf(item, ItemOwner::Hero) ? ItemOwner::Hero : ItemOwner::Player;
            return owner->SendPkg(move);
        }
}

// ---- Dropping

void GameItemData::OnReqItem(uint64_t guid)
{
    const Item* const item = GetItemInfoByIDNoTemp(guid);
    if (item && MayDrop(*item, nullptr))
        Drop(*item, nullptr);
    UpdataItemToUI();
}

void GameItemData::OnReqHeroItem(uint64_t guid)
{
    const Item* const item = GetItemInfoByIDNoTemp(guid);
    if (item && IsOf(*item, ItemOwner::Hero) && MayDrop(*item, ItemOwner::Hero))
        Drop(*item, ItemOwner::Hero);
    UpdataItemToUI();
}

// False when the player is told why not, or asked first.
bool GameItemData::MayDrop(const Item& item, const ItemOwner* hero)
{
    const ItemDB* const row = ItemDBMgr::Instance().Get(item.id);
    if (!IsInPackage(item)) {
        MessageBox::Tell(LanguageText(344));
    } else if (row && !row->Dropable) {
        MessageBox::Tell(LanguageText(346));
    } else if (item.is_bound) {
        MessageBox::Ask(
            LanguageText(345),
            [this, guid = item.guid, isHeros = hero != nullptr] {
                if (const Item* const still = GetItemInfoByIDNoTemp(guid))
                    Drop(*still, isHeros ? ItemOwner::Hero : nullptr);
            },
            [this] { InvalidateGUIData(); });
        return false;
    } else {
        return true;
    }
    InvalidateGUIData();
    return false;
}

void GameItemData::Drop(const Item& item, const ItemOwner* hero)
{
    ItemOwner* const owner = hero ? ItemOwner::Hero : ItemOwner::Player;
    if (!owner)
        return;
    const uint64_t guid = item.guid;
    const uint16_t id = item.id;
    ItemDrop drop;
    drop.item_guid = guid;
    owner->SendPkg(drop);
    if (const ItemDB* const row = ItemDBMgr::Instance().Get(id)) {
        GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_ONDROPITEM, row->Name, guid, guid);
        if (ItemOwner::Player)
            ItemOwner::Player->PlayItemSound(id, ITEMSOUNDTYPE_FANGXIASOUND);
    }
}

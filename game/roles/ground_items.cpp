// Things on the ground: how they lie on each other, which the player may pick up by himself, and pictures of those
// that he has just taken.
#include "game/base/timer_manager.h"
#include "game/data/item_tables.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_effects.h"
#include "game/roles/role_manager.h"
#include "game/scene/game_scene_manager.h"
#include "game/scene/search_path.h"
#include "game/session/game_status.h"
#include "game/settings/game_setting_parse.h"
#include "game/settings/item_setting.h"
#include "game/stores/chat_data.h"
#include "game/stores/game_item_data.h"

#include "common/text.h"

#include <algorithm>

using namespace protocol;

void RoleManager::ItemAppear(RoleItem& item)
{
    item.SetItem();
    if (std::ranges::find(m_SenceItemList, &item) == m_SenceItemList.end())
        m_SenceItemList.push_back(&item);
    UpdataItemStackIndex(item.Tile);
}

void RoleManager::ItemDisappear(RoleItem& item)
{
    CacheFlyItem(item);
    std::erase(m_SenceItemList, &item);
    UpdataItemStackIndex(item.Tile);
}

// From the lowest one on. An item of a spell takes a number without using it up.
void RoleManager::UpdataItemStackIndex(::Tile tile)
{
    int32_t next = 0;
    for (RoleItem* const item : m_SenceItemList)
        if (item->Tile == tile) {
            item->m_StackIndex = next;
            next += !item->IsMagicItem();
        }
}

std::vector<RoleItem*> RoleManager::GetItemOnGrid(::Tile tile) const
{
    std::vector<RoleItem*> found;
    std::ranges::copy_if(m_SenceItemList, std::back_inserter(found),
                         [tile](const RoleItem* item) { return item->GetCurGridPos() == tile; });
    return found;
}

bool RoleManager::IsItemOnGrid(::Tile tile) const
{
    return tile != ::Tile::invalid && std::ranges::any_of(m_SenceItemList, [tile](const RoleItem* item) {
               return !item->IsMagicItem() && item->GetCurGridPos() == tile;
           });
}

void RoleManager::ReDrawItemName()
{
    for (RoleItem* const item : m_SenceItemList)
        item->ReDrawName();
}

void RoleManager::InsertDirtyItem(uint64_t player)
{
    if (!m_PlayerSelf || player != m_PlayerSelf->DBID)
        return;
    const std::vector<RoleItem*> here = GetItemOnGrid(m_PlayerSelf->GetServerPos());
    if (!here.empty())
        m_UnQualifyIDMap.insert(here.front()->DBID);
}

// ---- Which the player may take by himself

// Who hunts by himself for hours would wonder why he earns nothing more. Once, until he has laid down a good part.
static Owned<Owner::Role, bool> s_knowsOfFullBag;

static void TellOfFullBag(bool isHeavy)
{
    if (s_knowsOfFullBag)
        return;
    s_knowsOfFullBag = true;
    ChatDataMgr::Instance().AddSystemInfo(isHeavy ? "负重已满，地上的东西捡不起来了。"
                                                  : "背包已满，地上的东西捡不起来了。");
}

bool RoleManager::FilterUnAutoPickupItem(const RoleItem& item) const
{
    Player* const self = GetPlayerSelf();
    const ItemDB* const kind = item.GetItemDB();
    if (!self || !kind || kind->Type == item_type_skill)
        return false;
    const ::Tile tile = item.GetCurGridPos();
    if (tile != self->GetServerPos() && Managers::Scene()->Map.IsForbid(tile))
        return false;
    if (!QualifyToPickUpItem(item.DBID) || !(m_EnableCustomFilterMethods || GameStatus::Instance().m_PickUpAllItem) ||
        (IsAutoFighting() && !m_AllowAutoPickUpItem))
        return false;
    const auto& own = self->m_RoleProperty.Property;
    if (!item.IsAutoPickUp())
        return false;
    const bool isProtected = int32_t(item.m_ProtectEndTick - TimerManager::Instance().g_curTime) >= 0;
    if (item.m_ItemOwnerGUID && item.m_ItemOwnerGUID != self->DBID && isProtected &&
        !RoleDataManager::IsInTeam(item.m_ItemOwnerGUID))
        return false;
    if (kind->Type == item_type_gold && m_EnableCustomFilterMethods)
        return true;

    const GameItemSettingData* const wishes = GameSettingParse::Instance().GetGameItemSettingData();
    if (!m_EnableCustomFilterMethods && wishes) {
        if (!wishes->m_Auto || !wishes->Takes(*kind))
            return false;
        if (kind->Type == item_type_gold)
            return true;
    }
    const GameItemData& bag = GameItemData::Instance();
    const bool hasRoom = bag.GetPackSiteCount() > 0 || (kind->Stack > 1 && !bag.ReachMaxStackNum(item.m_TemplateID) &&
                                                        !m_NeedIgnoreItems.contains(item.m_TemplateID));
    const bool isTooHeavy = kind->Type != item_type_gold && own[role_weight] + kind->SelfWeight >= own[role_max_weight];
    if (!hasRoom || isTooHeavy)
        TellOfFullBag(isTooHeavy);
    else if (bag.GetPackSiteCount() > 2 && own[role_weight] * 10 < own[role_max_weight] * 9)
        s_knowsOfFullBag = false;
    return hasRoom && !isTooHeavy;
}

RoleItem* RoleManager::GetNearestSenceItem(int32_t radius) const
{
    constexpr int32_t kMostSteps = 2000;
    if (!m_PlayerSelf || m_SenceItemList.empty())
        return nullptr;
    const ::Map& map = Managers::Scene()->Map;
    const ::Tile here = m_PlayerSelf->GetServerPos();
    RoleItem* nearest = nullptr;
    size_t shortest = 100'000'000;
    SearchPath::Path path;
    for (RoleItem* const item : m_SenceItemList) {
        const ::Tile tile = item->GetCurGridPos();
        const int32_t distance = tile.Distance(here);
        if ((distance >= radius && distance) || size_t(distance) >= shortest || !FilterUnAutoPickupItem(*item))
            continue;
        if (distance == 0)
            return item;
        if (map.Data() && SearchPath(map).SearchTilePath(here, tile, path, kMostSteps, false) &&
            path.size() < shortest) {
            shortest = path.size();
            nearest = item;
        }
    }
    return nearest;
}

// ---- Pictures that fly into the bag

void RoleManager::CacheFlyItem(RoleItem& item)
{
    if (!m_bPickupAnimation)
        return;
    if (const auto seen = item.GetItemDrawInfo())
        m_FlyItemMap[item.DBID] = {*seen, TimerManager::Instance().g_curTime};
}

void RoleManager::UpdateFlyItemCache()
{
    const uint32_t kept = 5000, now = TimerManager::Instance().g_curTime; // milliseconds
    std::erase_if(m_FlyItemMap, [=](const auto& entry) { return now - entry.second.time > kept; });
}

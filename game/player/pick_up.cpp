#include "game/player/pick_up.h"

#include "game/data/item_tables.h"
#include "game/player/around_player.h"
#include "game/player/player_self.h"
#include "game/protocol/item_messages.h"
#include "game/roles/role_item.h"
#include "game/session/cloud_mode.h"
#include "game/session/game_status.h"
#include "game/settings/game_setting_parse.h"
#include "game/settings/item_setting.h"
#include "game/stores/game_item_data.h"

#include <algorithm>

using namespace around;
using namespace protocol;

// It lies there until the answer comes. A second question would be refused, and what lies below it taken for unfit.
static bool IsAsked(const RoleItem& item)
{
    constexpr uint32_t kPatience = 3000; // milliseconds
    return item.m_AskedTick && Now() - *item.m_AskedTick < kPatience;
}

bool PickUp::MayTake() const
{
    const bool isPaced = m_Self.Settings.m_UsePickItemInterval;
    const uint32_t pause = isPaced ? uint32_t(m_Self.Settings.m_PickItemInterval) : 0;
    if (m_LastPickTick && Now() - *m_LastPickTick <= pause)
        return false;
    if (!m_Self.Auto.IsAutoAttac())
        return true;
    const GameItemSettingData* const wishes = GameSettingParse::Instance().GetGameItemSettingData();
    const RoleManager& roles = Roles();
    return !(wishes && !wishes->m_Auto) &&
           (roles.m_EnableCustomFilterMethods || GameStatus::Instance().m_PickUpAllItem) &&
           (CloudMode::CloudClient || roles.m_AllowAutoPickUpItem);
}

bool PickUp::Wants(const RoleItem& item, int wishes) const
{
    const ItemDB* const kind = item.GetItemDB();
    if (!kind || kind->Type == item_type_skill)
        return false;
    const RoleManager& roles = Roles();
    const GameItemSettingData* const settings = GameSettingParse::Instance().GetGameItemSettingData();
    if (m_Self.Auto.IsAutoAttac() && !roles.m_EnableCustomFilterMethods && settings && !settings->Takes(*kind))
        return false;
    if (!GameItemData::ItemIsGold(item.m_TemplateID)) {
        const bool isFull = m_Self.GetPakageUsedSiteCount() >= m_Self.GetPakageSiteCount();
        if (isFull && (kind->Stack < 2 || GameItemData::Instance().ReachMaxStackNum(item.m_TemplateID) ||
                       roles.m_NeedIgnoreItems.contains(item.m_TemplateID)))
            return false;
        // The server would refuse it, and say so at each coin that lies on it.
        if ((wishes & Auto) &&
            double(m_Self.GetProperty(role_weight)) + kind->SelfWeight >= double(m_Self.GetProperty(role_max_weight)))
            return false;
    }
    return (wishes & Force) || ((wishes & Auto) && item.IsAutoPickUp()) || ((wishes & Manual) && item.IsManualPickUp());
}

void PickUp::Ask(const RoleItem& item)
{
    m_Self.SendPkg(ItemPickUp());
    GameItemData::Instance().AddItemOverlap(item.DBID);
    if (GameItemData::ItemIsGold(item.m_TemplateID))
        m_Self.PlayItemSound(item.m_TemplateID, ITEMSOUNDTYPE_NAQISOUND);
}

void PickUp::DoPickUpItem(int wishes)
{
    const Tile here = m_Self.GetCurGridPos();
    const bool isTold = m_Self.GetServerPos() == here; // the server gives him what lies where it has him
    if (!MayTake() || (!isTold && !(wishes & Force)))
        return;
    m_LastPickTick = Now();
    const bool takesAllGold = !Roles().m_EnableCustomFilterMethods;
    for (RoleItem* const item : Roles().GetItemOnGrid(here)) {
        if (!(wishes & Force) && IsAsked(*item))
            continue;
        const bool isGold = takesAllGold && GameItemData::ItemIsGold(item->m_TemplateID);
        if (!Wants(*item, isGold ? int(Force) : wishes))
            continue;
        item->m_AskedTick = Now();
        Ask(*item);
        if (!isGold)
            return;
    }
}

void PickUp::TakeUsual()
{
    const bool isByItself = !Roles().m_EnableCustomFilterMethods || m_Self.Auto.IsAutoAttac() || m_bAutoPickUpItem;
    DoPickUpItem(isByItself ? Auto : Manual);
}

// ---- By himself

void PickUp::SetAutoPickUpItem(bool on)
{
    m_bAutoPickUpItem = on;
    if (on) {
        Roles().ClearDirtyItemMap();
    } else if (m_pAutoPickItem) {
        m_Self.ClearAutoMoveData();
        m_pAutoPickItem = 0;
    }
}

void PickUp::GoTo(const RoleItem& item)
{
    Roles().SetCurSelect(nullptr);
    m_Self.Targets.SetCurSelectRole(nullptr);
    m_Self.ClearAttacObj();
    m_Self.AutoMoveTo(item.GetCurGridPos());
}

void PickUp::Update()
{
    constexpr int kRadius = 10;
    if (m_bAutoPickUpItem && !m_Self.GetInStallState()) {
        const RoleItem* const item = Roles().GetNearestSenceItem(kRadius);
        if (item && (item->DBID != m_pAutoPickItem || !m_Self.HasAutoMove())) {
            m_pAutoPickItem = item->DBID;
            GoTo(*item);
        } else if (!item) {
            m_pAutoPickItem = 0;
            m_bAutoPickUpItem = false;
        }
    }
    const bool isDue = !m_LastPickTick || Now() - *m_LastPickTick > uint32_t(m_Self.Settings.m_PickItemInterval);
    if (isDue && m_Self.GetCurStatus() == STATE_IDLE && !m_Self.GetInStallState())
        TakeUsual();
}

void PickUp::Reset()
{
    m_bAutoPickUpItem = false;
    m_pAutoPickItem = 0;
}

bool PickUp::Fetch(int distance)
{
    const RoleItem* const item = Roles().GetNearestSenceItem(distance);
    if (!item)
        return false;
    const Tile there = item->GetCurGridPos(), here = m_Self.GetCurGridPos();
    if (m_Self.AutoMovePos() == there && (here == there || !World().IsForbid(there))) {
        m_Self.SetCurStatus(STATE_IDLE); // what he rests on he takes
        return true;
    }
    if (m_Self.GetCurStatus() == STATE_ATTACK)
        return true;
    const bool goes = m_Self.AutoMoveTo(there);
    if (!goes && here != there)
        return m_Self.Spells.IsStiff(); // from the saddle the last blow isn't over yet: he goes in a moment
    m_Self.Targets.SetCurSelectRole(nullptr);
    m_Self.ClearAttacObj();
    if (!goes)
        m_Self.SetCurStatus(STATE_IDLE);
    return true;
}

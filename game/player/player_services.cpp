// What else asks the player's own role: his things, his stall, his shields, and how he is drawn behind scenery.
#include "game/data/item_tables.h"
#include "game/data/map_tables.h"
#include "game/data/skill_tables.h"
#include "game/gui/controls/input_box.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/lua/lua_manager.h"
#include "game/player/around_player.h"
#include "game/player/player_self.h"
#include "game/protocol/item_messages.h"
#include "game/protocol/map_messages.h"
#include "game/protocol/trade_messages.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_effects.h"
#include "game/roles/role_manager.h"
#include "game/roles/role_sounds.h"
#include "game/scene/main_camera.h"
#include "game/scene/record_manager.h"
#include "game/session/game_status.h"
#include "game/settings/basic_setting.h"
#include "game/skills/magic_manager.h"
#include "game/stores/chat_data.h"
#include "game/stores/game_item_data.h"
#include "game/stores/gui_data_manager.h"
#include "game/util/values/utility.h"

#include <algorithm>
#include <utility>

using namespace protocol;

// ---- Items

bool PlayerSelf::UseItem(uint64_t guid, bool tells)
{
    const ITEM_INFO_64* const item = GameItemData::Instance().GetItemInfoByIDNoTemp(guid);
    if (!item)
        return true;
    if (item->role != GetID())
        return false;
    if (item->id == 0)
        return true;
    if (IsPlayerSelf() && ItemForbidInCurMap(item->id)) {
        if (tells)
            ChatDataMgr::Instance().AddSystemInfo("本地图禁止使用此物品");
        return false;
    }
    const ItemDB* const row = ItemDBMgr::Instance().Get(item->id);
    if (!row)
        return true;
    if (!PutOn(guid, *row))
        Apply(guid, *row);
    return true;
}

// Bracelets and rings: two of a kind are worn, and the next one goes to the place that has waited longer.
bool PlayerSelf::PutOn(uint64_t guid, const ItemDB& row)
{
    constexpr std::pair<int, item_site> kPairs[] = {
        {equip_wrist, site_wrist_0}, {equip_ring, site_ring_0}, {equip_bracelet, site_bracelet_0}};
    for (size_t i = 0; i < std::size(kPairs); ++i) {
        if (row.Type != item_type_equip || row.SubType != kPairs[i].first)
            continue;
        ItemMove move;
        move.item_guid = guid;
        move.dest_site = u16(kPairs[i].second + m_SpecEquimentItem[i]);
        m_SpecEquimentItem[i] ^= 1;
        SendPkg(move);
        PlayItemSound(row.Id, ITEMSOUNDTYPE_FANGXIASOUND);
        return true;
    }
    return false;
}

void PlayerSelf::Apply(uint64_t guid, const ItemDB& row)
{
    const SkillDB* const skill = SkillDBMgr::Instance().Get(row.SkillId);
    // Some editions give items a clock of their own, which doesn't wait for answers to spells.
    const bool hasOwnClock = RoleDataManager::Instance().USENODELAYITEM;
    if (skill && GetClientSkillCD(*skill) != 0 &&
        (hasOwnClock ? m_ItemCDs.IsResting(skill->Id) : Spells.CheckSkillInCD(skill->Id)))
        return;
    ItemApply apply;
    apply.item_guid = guid;
    SendPkg(apply);
    if (skill && hasOwnClock)
        m_ItemCDs.Begin(skill->Id, Faster(), LearnedSkills());
    else if (skill)
        SkillOnCD(skill->Id);
    PlayItemSound(row.Id, row.Type == item_type_equip ? ITEMSOUNDTYPE_FANGXIASOUND : ITEMSOUNDTYPE_SHIYONGSOUND);
    // Last: the scripts may end the role's stay in the world.
    if (IsPlayerSelf())
        GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_ONAPPLYITEM, row.Name, guid, row.Id);
}

void PlayerSelf::PlayItemSound(int itemID, ITEMSOUNDTYPE sound)
{
    RoleSounds::PlayItemSound(*this, RoleSounds::Item(sound), ItemDBMgr::Instance().Get(uint16_t(itemID)));
}

bool PlayerSelf::ItemForbidInCurMap(uint16_t itemId)
{
    const ItemDB* const row = ItemDBMgr::Instance().Get(itemId);
    return row && ItemForbidInCurMap(row->KeyName);
}

bool PlayerSelf::ItemForbidInCurMap(std::string_view itemKeyName)
{
    const ItemDB* const row = ItemDBMgr::Instance().GetByKeyName(itemKeyName);
    const MapDB* const map = row ? MapDBMgr::Instance().GetByKeyName(World().MapName) : nullptr;
    if (!map)
        return false;
    Utility::Texts types, names;
    Utility::SplitStringBy(map->ItemType, types, ',');
    Utility::SplitStringBy(map->ItemId, names, ',');
    return std::ranges::any_of(types, [&](const auto& type) { return Utility::Atoi(type) == row->Type; }) ||
           std::ranges::find(names, row->KeyName) != names.end();
}

bool PlayerSelf::CheckCountCanUse(uint16_t useCount, uint16_t needCount)
{
    return useCount >= needCount || (useCount == 0 && GameStatus::Instance().m_EnableUseCountUnlimited);
}

int PlayerSelf::GetPakageUsedSiteCount() const
{
    return GameItemData::Instance().GetCurPackageSize();
}

void PlayerSelf::OnPackageChange()
{
    const auto used = std::ranges::count_if(GUIDataManager::Instance().m_PackageData.Data, [](const ItemGUIData& slot) {
        return slot.Type != GUIITEM_NONE && slot.ItemGUID != 0;
    });
    GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_PACKAGECOUNT, int(used), GetPakageSiteCount());
}

int PlayerSelf::GetPrestigeData() const
{
    return LuaManager::Instance().GetLuaGlobal("PrestigeDataType", true) ? int(GetProperty(role_prestige))
                                                                         : m_PrestigeData;
}

// ---- Other players' stalls

void PlayerSelf::OnQueryPlayerStall(uint64_t player, bool force)
{
    constexpr uint32_t kInterval = 1000; // milliseconds
    if (!force && m_LastQueryStallTick && Now() - *m_LastQueryStallTick <= kInterval)
        return;
    m_LastQueryStallTick = Now();
    TradeStallQuery request;
    request.player_guid = player;
    SendPkg(request);
}

// ---- Buffs

void PlayerSelf::OnAddMessageBuffState(const RoleBuffState& buff)
{
    const int event = IsPlayerSelf() ? LUA_EVENT_PLAYERADDBUFF : LUA_EVENT_HEROADDBUFF;
    GameGUIDataBridge::Instance().OnGameLuaEvent(event, buff.BuffID, buff.BuffLife);
    const BuffDB* const row = BuffDBMgr::Instance().Get(buff.BuffID);
    const bool isShape = row && (row->Avatar || row->Att1 == role_avatar);
    if (isShape && m_OnHorse && !row->OnRidingCanUse)
        SendPkg(RideReq{}); // gets off: that shape can't ride
}

void PlayerSelf::OnDestoryMessageBuffState(uint16_t buff)
{
    const int event = IsPlayerSelf() ? LUA_EVENT_PLAYERDESTORYBUFF : LUA_EVENT_HERODESTORYBUFF;
    GameGUIDataBridge::Instance().OnGameLuaEvent(event, buff);
}

// ---- How he is seen

// For whoever wants to find himself in a crowd.
void PlayerSelf::ShowHighEffect()
{
    const int32_t id = Settings.m_HightSelfMagicID;
    const bool isWanted = id > 0 && around::IsOn(HIGHLIGHTSELF);
    if (isWanted && MagicCfgMgr::Instance().Get(id) && !Managers::Magic()->GetMagicByID(m_HighEffect))
        m_HighEffect = RoleEffects::Add(*this, uint32_t(id), true); // the last one went with its map
    RoleEffects::SetActive(m_HighEffect, isWanted);
}

bool PlayerSelf::IsBehindScenery() const
{
    const MainCamera* const camera = MainCamera::Current();
    const bool givesWay = GameStatus::Instance().m_NewOcclude;
    return IsPlayerSelf() && camera && camera->GetOcclude() && !givesWay;
}

// ---- What lower rooms ask of him

static const bool s_answers = InputBox::PlayerMoney.Fill([] {
    const PlayerSelf* const self = PlayerSelf::Get();
    return self ? self->GetProperty(role_gold) : int64_t(0);
}) && RecordManager::PlayerName.Fill([] { return GameStatus::Instance().m_PlayerSelfName; });

#include "game/player/player_self.h"

#include "game/base/not_built.h"
#include "game/data/item_tables.h"
#include "game/data/map_tables.h"
#include "game/framework/managers.h"
#include "game/net/net_module.h"
#include "game/protocol/item_messages.h"
#include "game/roles/role_data.h"
#include "game/roles/role_manager.h"
#include "game/scene/sound_manager.h"
#include "game/script/runtime/game_gui_data_bridge.h"
#include "game/session/game_status.h"
#include "game/stores/chat_data.h"
#include "game/stores/game_data_obsever.h"
#include "game/stores/game_item_data.h"
#include "game/stores/gui_data_manager.h"
#include "game/stores/quest_data.h"
#include "game/util/dir_cfg.h"
#include "game/util/values/utility.h"

#include <algorithm>
#include <utility>

using namespace protocol;

namespace {

void OnNumbersChanged(bool)
{
    GameDataObsever::Instance().RolePropertyUpdata();
    GameItemData::Instance().InvalidateGUIData(); // the bags may have other sizes
}

const bool s_filled = RoleManager::MakePlayerSelf.Fill([]() -> NodeRef<Player> { return Node::Make<PlayerSelf>(); }) &&
                      RoleData::PropertyChanged.Fill(OnNumbersChanged) &&
                      DirCfg::PlayerDBID.Fill([] { return PlayerSelf::Get() ? PlayerSelf::Get()->GetID() : 0; });

} // namespace

PlayerSelf* PlayerSelf::Get()
{
    const RoleManager* const roles = Managers::Role();
    auto* const self = static_cast<PlayerSelf*>(roles ? roles->GetPlayerSelf() : nullptr);
    return self && self->DBID ? self : nullptr;
}

void PlayerSelf::Leave(bool isDisconnected)
{
    GUIDataManager::Instance().OnQuteGame(isDisconnected);
    GameItemData::Instance().ResetData();
    QuestData::Instance().ClearData();
}

PlayerSelf::~PlayerSelf()
{
    if (ItemOwner::Player == this)
        ItemOwner::Player = nullptr;
}

void PlayerSelf::Init(uint64_t id)
{
    ::Player::Init(id);
    SkillCoolDowns::ForgetLasting();
    m_PlayerSkillList.clear();
    m_SkillCDs = {};
    m_KillerName.clear();
    m_MoveRequests.Reset();
    m_MoveCommand.reset();
    m_MoveFailedTick.reset();
    m_CurMovePathTile = m_TargetTile = ::Tile::invalid;
    m_DisableControllerMove = false;
    ItemOwner::Player = this;
    EnterScene();
}

void PlayerSelf::OnDestroy()
{
    if (ItemOwner::Player == this)
        ItemOwner::Player = nullptr;
    LeaveScene();
    ::Player::OnDestroy();
}

void PlayerSelf::SendPkg(const Layout& layout, const void* message)
{
    Modules::Net()->Send(layout, message);
}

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
    if (ItemForbidInCurMap(item->id)) {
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
    if (skill && GetClientSkillCD(*skill) != 0 && m_SkillCDs.IsResting(skill->Id))
        return;
    ItemApply apply;
    apply.item_guid = guid;
    SendPkg(apply);
    if (skill)
        SkillOnCD(skill->Id);
    PlayItemSound(row.Id, row.Type == item_type_equip ? ITEMSOUNDTYPE_FANGXIASOUND : ITEMSOUNDTYPE_SHIYONGSOUND);
    // Last: the scripts may end the role's stay in the world.
    GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_ONAPPLYITEM, row.Name, guid, row.Id);
}

void PlayerSelf::PlayItemSound(int itemID, ITEMSOUNDTYPE sound)
{
    const ItemDB* const row = ItemDBMgr::Instance().Get(uint16_t(itemID));
    SoundManager* const sounds = Managers::Sound();
    if (!row || !sounds)
        return;
    const std::string& name = sound == ITEMSOUNDTYPE_NAQISOUND      ? row->NaQiSound
                              : sound == ITEMSOUNDTYPE_FANGXIASOUND ? row->FangXiaSound
                                                                    : row->ShiYongSound;
    if (!name.empty() && name != "0")
        sounds->Play2D("Sound/Item/" + name, SOUNDEFFECTTYPE_3D_SSE);
}

bool PlayerSelf::ItemForbidInCurMap(uint16_t itemId)
{
    const ItemDB* const row = ItemDBMgr::Instance().Get(itemId);
    return row && ItemForbidInCurMap(row->KeyName);
}

bool PlayerSelf::ItemForbidInCurMap(std::string_view itemKeyName)
{
    const ItemDB* const row = ItemDBMgr::Instance().GetByKeyName(itemKeyName);
    const MapDB* const map = row ? MapDBMgr::Instance().GetByKeyName(MapKeyName()) : nullptr;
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

// ---- Skills

void PlayerSelf::UseSkill(uint16_t)
{
    NotBuilt("the player's skills");
}

PlayerSkillInfo* PlayerSelf::FindSkill(uint16_t id)
{
    const auto found = std::ranges::find(m_PlayerSkillList, id, &PlayerSkillInfo::ID);
    return found == m_PlayerSkillList.end() ? nullptr : &*found;
}

uint16_t PlayerSelf::GetSkillIDByLinkID(uint16_t link) const
{
    const auto found = std::ranges::find(m_PlayerSkillList, link, &PlayerSkillInfo::LinkID);
    return found == m_PlayerSkillList.end() ? uint16_t(0) : found->ID;
}

std::optional<ItemOwner::CoolDown> PlayerSelf::GetSkillCD(uint16_t skill) const
{
    const auto rest = m_SkillCDs.Get(skill);
    return rest ? std::optional(CoolDown{rest->start, rest->length}) : std::nullopt;
}

void PlayerSelf::SkillOnCD(uint16_t skill)
{
    std::vector<uint16_t> learned;
    for (const PlayerSkillInfo& one : m_PlayerSkillList)
        learned.push_back(one.ID);
    m_SkillCDs.Begin(skill, Faster(), learned);
    GameDataObsever::Instance().CDTimeNotify(skill, 0);
}

void PlayerSelf::InitSkillCD(uint16_t skill, uint32_t left)
{
    const SkillDB* const row = SkillDBMgr::Instance().Get(skill);
    if (!row || left == 0)
        return;
    m_SkillCDs.Init(skill, Faster(), left);
    GameDataObsever::Instance().CDTimeNotify(skill, GetClientSkillCD(*row) - left);
}

// Who comes into view and leaves it, as the servers say.
#include "game/base/debug.h"
#include "game/data/creature_tables.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_effects.h"
#include "game/roles/role_manager.h"
#include "game/util/guid_utility.h"

#include <algorithm>

using namespace protocol;

namespace {

constexpr uint8_t kDead = 1;
constexpr uint8_t kElite = 2; // MonsterDB::Type
constexpr uint32_t kEliteEffect = 100000630;
constexpr uint8_t kFreeDirection = 8; // MonsterDB::Direction: the message decides

// What a player's message says of his attributes; the others have messages of their own.
constexpr role_attr kShown[] = {
    role_level,
    role_move_speed,
    role_has_team,
    role_hp,
    role_max_hp,
    role_pk,
    role_attack_speed,
    role_title,
    role_vip_level,
    role_camp,
    role_inner_force,
    role_max_inner_force,
    role_mp,
    role_max_mp,
    role_only_show_mp,
    role_fashion_switch,
    role_fashion_weapon_switch,
};

} // namespace

// ---- Players

void RoleManager::OnPlayerAppear(Player* player, const CRoleProperty& record, bool hero)
{
    if (player) {
        player->ResetParam();
    } else {
        if (record.RoleID == m_CurHeroGUID && m_PlayerHero) {
            if (Role* const other = FindRole(record.RoleID); other != m_PlayerHero.Get())
                RemoveRole(other); // the number was another's
            m_Roles.Put(record.RoleID, m_PlayerHero);
            m_HasChanged = true;
            player = m_PlayerHero.Get();
            player->Init(record.RoleID);
        } else {
            player = dynamic_cast<Player*>(AddRole(record.RoleID, eRoleType::Player));
        }
        if (!player)
            return;
        std::vector<Player*>& list = hero ? m_HeroPlayerList : m_PlayerList;
        if (std::ranges::find(list, player) == list.end())
            list.push_back(player);
        player->m_Sight |= hero ? 2 : 1;
        m_HasModelToSpare |= std::ranges::any_of(m_PlayerList, [&](const Player* other) { // his companion came first
            return other->IsHiddenModel && other->IsPlayerHero() &&
                   other->m_RoleProperty.master_name == record.roleName;
        });
    }
    Place(*player, record, hero);
}

void RoleManager::Place(Player& player, const CRoleProperty& record, bool hero)
{
    player.OnRoleRelive();
    player.SetID(record.RoleID);
    CRoleProperty merged = record; // what else was known of him stays
    merged.Property = player.m_RoleProperty.Property;
    merged.Property64 = player.m_RoleProperty.Property64;
    for (const role_attr attribute : kShown)
        merged.Property[attribute] = record.Property[attribute];
    merged.Property[role_gender] = record.Property[role_gender];
    merged.Property[role_job] = record.Property[role_job];
    merged.UseSameWeapon = 0;
    player.m_HairColorIdx = record.HairColor;

    player.m_RoleProperty.Property[role_move_speed] = record.Property[role_move_speed];
    player.SetPositionTile(record.PosX, record.PosY, true, true);
    player.SetServerPos(record.PosX, record.PosY, false);
    player.UpdateAppearData(merged);
    player.SetMagicWeaponID(record.MagicWeapID);
    player.TurnDir(eDirection8(record.Dir & 7));
    if (record.Status == kDead) {
        player.SetCurStatus(STATE_DIE);
        player.m_DeadEnd = true;
        player.SetRoleAlive(false);
    } else {
        player.TakeGrid(record.PosX, record.PosY, hero);
        player.SetRoleAlive(true);
    }
    if (GUIDUtility::IS_DUMMY_GUID(record.RoleID))
        player.SetSpeedExtra(m_HeroDelaySpeed);
}

// ---- Monsters

void RoleManager::OnMonsterAppear(const SMonsterAppear& record, bool hero)
{
    auto* monster = dynamic_cast<Monster*>(FindRole(record.GuiID));
    if (monster)
        monster->ResetParam();
    else
        monster = dynamic_cast<Monster*>(AddRole(record.GuiID, eRoleType::Monster));
    if (!monster)
        return CDebug::LogError("Add Monster {0} failed!", record.MonsterID);
    // One whom the hero saw first comes into the player's own view too.
    std::vector<Monster*>& list = hero ? m_HeroMonsterList : m_MonsterList;
    const uint8_t sight = hero ? 2 : 1;
    if (!(monster->m_Sight & (sight | 1))) {
        list.push_back(monster);
        monster->m_Sight |= sight;
    }

    monster->SetTemplateID(record.MonsterID);
    monster->OnRoleRelive();
    CRoleProperty& property = monster->m_RoleProperty;
    property.RoleID = record.GuiID;
    property.Property[role_hp] = record.CurHP;
    property.Property[role_max_hp] = record.MaxHP;
    property.Property[role_camp] = record.Camp;
    if (record.AttacSpeed)
        property.Property[role_attack_speed] = record.AttacSpeed;
    monster->SetPositionTile(record.PosX, record.PosY, true, true);
    monster->SetServerPos(record.PosX, record.PosY, false);
    monster->SetRunSpeed(record.MoveSpeed);
    monster->SetMasterName(record.MasterName);
    monster->m_MasterGuid = 0; // this and a name of its own are told behind this record, if at all
    monster->m_CustomMonsterName.clear();
    monster->m_MonsterLevel = record.Level;

    if (const MonsterDB* const kind = monster->GetMonsterDB()) {
        monster->m_IsSelectTalk = kind->CanTalk;
        monster->SetAvatarPart(AVATAR_WEAP, kind->WeaponImage);
        monster->SetAvatarPart(AVATAR_WING, kind->WingImage);
        monster->SetAvatarPart(AVATAR_ARMET, kind->HelmetImage);
        monster->SetCustomModel(0);
        monster->UpdateModelScale();
        const bool isFree = kind->Direction == kFreeDirection;
        monster->TurnDir(eDirection8((isFree ? record.Dir : kind->Direction) & 7));
        monster->m_EnableTurnDir = isFree;
    }
    if (const MonsterDB* const kind = monster->GetMonsterDB(); kind && kind->Type == kElite && !hero)
        RoleEffects::Add(*monster, kEliteEffect, true);
    const bool isDead = record.Status == kDead;
    monster->m_DeadEnd = isDead;
    monster->SetCurStatus(isDead ? STATE_DIE : STATE_IDLE);
    if (!isDead)
        monster->TakeGrid(record.PosX, record.PosY, hero);
    monster->SetRoleAlive(!isDead);
    if (!isDead && !hero)
        monster->PlayRoleSound(STATE_IDLE);
    GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_ONMONSTERAPPEAR, record.GuiID, record.MonsterID, record.PosX,
                                                 record.PosY);
}

void RoleManager::OnMonsterServant(uint64_t id, std::string_view master, int32_t level)
{
    auto* const monster = dynamic_cast<Monster*>(FindRole(id));
    if (!monster)
        return;
    monster->SetMasterName(master);
    monster->SetStaticShadow(m_bMonsterStaticShadow);
    monster->m_MonsterLevel = level;
    GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_ONSERVANTAPPEAR, id, master);
}

void RoleManager::OnMonsterServantEx(uint64_t id, uint64_t master)
{
    if (Monster* const monster = GetMonster(id, false))
        monster->m_MasterGuid = master;
}

void RoleManager::OnMoveNtf(uint64_t id, ServerTile tile, move_type type)
{
    Role* const role = m_Roles.Find(id);
    if (role && role->m_Sight & 1) {
        if (!role->m_IsStepTold)
            m_Stepping.emplace_back(role);
        role->TellStep(tile, type);
        m_AreStepsTold = true;
    } else if (role && role == m_PlayerSelf.Get()) {
        role->OnMoveAckNtf(tile.x, tile.y, type, false);
    }
}

// The five who died last lie there; it hides one at a time.
void RoleManager::RefreshShowDieBody(::Tile tile)
{
    constexpr int m_MonsterDieBodyMax = 5;
    Monster* oldest = nullptr;
    int bodies = 0;
    for (Monster* const monster : m_MonsterList) { // the dead have taken their last step
        if (monster->Tile != tile || !monster->IsDead || !monster->m_ShowDieBody || ++bodies <= m_MonsterDieBodyMax)
            continue;
        if (!oldest || monster->m_RoleDieTick < oldest->m_RoleDieTick)
            oldest = monster;
    }
    if (oldest) {
        oldest->m_ShowDieBody = false;
        oldest->ClearBuff();
        for (Avatar* const avatar : {oldest->RoleAvatar(), oldest->MountAvatar()})
            if (avatar)
                avatar->DestroyModel();
    }
}

// ---- People

void RoleManager::OnNPCAppear(const NPCAppear& record)
{
    RemoveRole(GetNPC(record.GuiID));
    auto* const npc = dynamic_cast<Npc*>(AddRole(record.GuiID, eRoleType::Npc));
    if (!npc)
        return;
    npc->SetTemplateID(record.TemplateID);
    m_NpcList.push_back(npc);
    npc->m_Sight = 1;
    npc->m_RoleProperty.RoleID = record.GuiID;
    if (const auto status = m_NPCQuestStatusMap.find(record.TemplateID); status != m_NPCQuestStatusMap.end())
        npc->m_QuestStatus = status->second;
    npc->SetPositionTile(record.PosX, record.PosY, true, true);
    npc->SetServerPos(record.PosX, record.PosY, false);
    npc->TakeGrid(record.PosX, record.PosY, false);

    const NpcDB* const kind = npc->GetNpcDB();
    std::string name = record.NpcName;
    if (m_NPCChangeNameLineBreak)
        std::ranges::replace(name, '\n', ' ');
    if (kind) {
        if (RoleDataManager::Instance().IsPlayerBody(kind->Model)) {
            const bool isMan = kind->Model < RoleDataManager::Instance().WOMEN_BODYID;
            npc->SetAvatarPart(AVATAR_ARMET, isMan ? 7000 : 7300);
        }
        const auto wear = [npc](int part, uint32_t model) {
            if (model)
                npc->SetAvatarPart(part, model);
        };
        wear(AVATAR_ARMET, kind->HelmetImage);
        wear(AVATAR_WEAP, kind->WeaponImage);
        wear(AVATAR_WING, kind->WingImage);
        npc->SetModel(kind->Model);
        npc->UpdateModelScale();
        if (!kind->MobileNPCName.empty() && (!m_FirstShowNPCChangeName || name.empty()))
            name = kind->MobileNPCName;
        else if (name.empty())
            name = kind->Name;
    }
    npc->SetNpcName(name);
    npc->SetCurStatus(STATE_IDLE);
    npc->TurnDir(eDirection8(record.Dir & 7));
}

void RoleManager::SetNPCQuestStatus(uint32_t npc, int32_t status)
{
    m_NPCQuestStatusMap[npc] = status;
    for (Npc* const person : m_NpcList)
        if (person->m_TemplateID == npc)
            person->m_QuestStatus = status;
}

// ---- Leaving

void RoleManager::OnObjDisappearNtf(uint64_t id, bool hero, bool tellsOfNpc)
{
    if (hero)
        return;
    Role* const role = FindRole(id);
    const auto leave = [&] {
        if (!role)
            return;
        if (role->m_CurState == STATE_DIE && role->IsMonster()) // its death plays to the end
            static_cast<Monster*>(role)->OnDeleteRole();
        else
            RemoveRole(role);
    };
    GameGUIDataBridge& scripts = GameGUIDataBridge::Instance();
    switch (GUIDUtility::GUID_TYPE_PART(id)) {
    case E_OBJ_PLAYER:
    case E_OBJ_DUMMY:
        if (!role)
            CDebug::Log("没有找到角色");
        else if (IsOwn(id)) { // they stay, wherever they are
            role->ClearTakeGrid(false);
            if (id == m_CurHeroGUID) {
                role->ClearBuff();
                role->DestroyBindMagic();
            }
        } else
            RemoveRole(role);
        return scripts.OnGameLuaEvent(LUA_EVENT_ONPLAYERDISAPPEAR, id);
    case E_OBJ_MONSTER:
        return leave();
    case E_OBJ_NPC:
        leave();
        if (tellsOfNpc)
            scripts.OnGameLuaEvent(LUA_EVENT_OBJDISPEAR, id);
        return;
    case E_OBJ_ITEM:
        return RemoveRole(role);
    default:
        return;
    }
}

void RoleManager::ClearSceneObj()
{
    std::vector<uint64_t> others;
    for (const auto& [id, role] : m_Roles)
        if (!IsOwn(id))
            others.push_back(id);
    for (const uint64_t id : others) {
        OnObjDisappearNtf(id, false, false);
        RemoveRole(id); // corpses too
    }
    SetCurSelect(nullptr);
}

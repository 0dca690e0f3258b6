#include "game/roles/role_manager.h"

#include "common/text.h"
#include "game/base/debug.h"
#include "game/base/timer_manager.h"
#include "game/data/skill_tables.h"
#include "game/lua/lua_manager.h"
#include "game/overhead/scene_talk.h"
#include "game/roles/role_data_manager.h"
#include "game/scene/game_scene_manager.h"
#include "game/scene/scene_loader.h"
#include "game/session/cloud_config.h"
#include "game/session/cloud_mode.h"
#include "game/settings/basic_setting.h"
#include "game/settings/game_setting_parse.h"
#include "game/skills/skill_effect_cfg.h"
#include "game/stores/chat_data.h"

#include "engine/core/clock.h"

#include <algorithm>

GAME_CLASS(Manager, RoleManager)

using namespace protocol;

namespace {

template <class T>
void Forget(std::vector<T*>& list, const Role* role)
{
    std::erase(list, role);
}

template <class T>
std::vector<T> Numbers(const char* name)
{
    std::vector<T> numbers;
    const std::string list = LuaManager::Instance().GetLuaGlobal(name, std::string());
    for (const std::string_view item : common::Split(list, ','))
        if (const auto number = common::WholeNumber<T>(item))
            numbers.push_back(*number);
        else if (!item.empty() && item != "*")
            CDebug::LogError("the scripts' setting {0} has \"{1}\" for a number", name, item);
    return numbers;
}

} // namespace

RoleManager::RoleManager() = default;
RoleManager::~RoleManager() = default;

bool RoleManager::OnInitialization()
{
    ::Map::UpdateRolePos.Fill([this] { UpdateRolePos(); });
    MainCamera::RefreshHeadInfo.Fill([] {}); // names follow in each frame
    SceneLoader::RefreshRolesHeight.Fill([this] { RefreshRolesHeight(); });
    ChatDataMgr::SetRoleTalkString.Fill([this](const std::string& name, const std::string& text) {
        Role* const role = RoleDataManager::Instance().SHOW_OTHERTLAKSTRING ? FindRoleByName(name) : nullptr;
        if (role)
            role->SetRoleTalkString(text);
    });
    if (!CloudMode::CloudUnRenderImages)
        Overhead::The().Open();
    return true;
}

void RoleManager::OnEnterGame()
{
    m_IsActive = true;
    InitStaticVarsByLua();
}

void RoleManager::OnExitGame()
{
    RemoveAllRoles();
    m_IsActive = false;
}

void RoleManager::InitStaticVarsByLua()
{
    LuaManager& scripts = LuaManager::Instance();
    const auto read = [&]<class T>(T& member, const char* global, T missing) {
        member = scripts.GetLuaGlobal(global, missing);
    };
#define READ(type, member, global, missing) read.operator()<type>(member, global, missing);
    ROLE_MANAGER_SETTINGS(READ)
#undef READ
    m_InnerForceOffsetY =
        scripts.GetLuaGlobal("InnerForceOffsetY", 0) + scripts.GetLuaGlobal("PlayerInnerPosOffset", 0);
    const std::string gray = scripts.GetLuaGlobal("PlayerNameGrayColor", std::string());
    m_PlayerNameGrayColor = gray.empty() ? ColorUtility::COLOR_GRAY : ColorUtility::GetColor(gray);
    m_NpcSubNameColor = ColorUtility::GetColor(scripts.GetLuaGlobal("NpcSubNameColor", std::string("WHITE")));
    const std::vector<int64_t> bubble = Numbers<int64_t>("RoleTalkBubbleImage");
    if (bubble.size() == 3) {
        SceneTalk::m_TopImage = bubble[0];
        SceneTalk::m_MidImage = bubble[1];
        SceneTalk::m_BotImage = bubble[2];
    }
    m_TaoCustomDefensePhysicBuffID = Numbers<int32_t>("TaoCustomDefensePhysicBuffID");
    m_TaoCustomDefenseMagicBuffID = Numbers<int32_t>("TaoCustomDefenseMagicBuffID");
    m_MonsterNoHighlightIDSet = Numbers<uint32_t>("MonsterNoHighlight");
    m_AllMonsterNoHighlight |= scripts.GetLuaGlobal("MonsterNoHighlight", std::string()) == "*";
    RoleDataManager::Instance().ReadLuaSettings();
    if (const CloudGameConfig* const config = CloudConfig::Instance().GetCloudConfigPtr()) {
        m_AllowAutoPickUpItem = config->GlobalVar.AllowAutoPickUpItem;
        if (config->GlobalVar.UnAttackMonsterSet)
            SetUnableAttackMonster(*config->GlobalVar.UnAttackMonsterSet);
    }
    const auto& switches = GameSettingParse::Instance().GetGameBasicSetting()->m_BasicSettingData;
    Player::HIDE_HAT = switches[HIDEHAT];
    Player::HIDE_SHIELD = switches[HIDESHIELD];
}

// ---- The table

template <class T>
NodeRef<T> RoleManager::Pool<T>::Take()
{
    if (free.empty())
        return Node::Make<T>();
    NodeRef<T> role = std::move(free.back());
    free.pop_back();
    return role;
}

template <class T>
void RoleManager::Pool<T>::Give(T* role)
{
    if (free.size() < most)
        free.emplace_back(role);
}

Role* RoleManager::AddRole(uint64_t id, eRoleType type)
{
    std::erase(m_RolesToRemove, id);
    if (Role* const known = FindRole(id))
        return known;
    NodeRef<Role> role;
    switch (type) {
    case eRoleType::PlayerSelf:
        if (!m_PlayerSelf)
            m_PlayerSelf = MakePlayerSelf();
        if (m_PlayerSelf && m_Roles.Find(m_PlayerSelf->DBID) == m_PlayerSelf.Get())
            m_Roles.Take(m_PlayerSelf->DBID); // there is one of him, whatever his number
        role = m_PlayerSelf;
        break;
    case eRoleType::Player:
        role = m_PlayerPool.Take();
        break;
    case eRoleType::Monster:
        role = m_MonsterPool.Take();
        break;
    case eRoleType::Npc:
        role = m_NpcPool.Take();
        break;
    case eRoleType::Item:
        role = m_ItemPool.Take();
        break;
    default:
        break;
    }
    if (!role)
        return nullptr;
    m_Roles.Put(id, role);
    m_HasChanged = true;
    role->Init(id);
    return role.Get();
}

void RoleManager::RemoveRole(Role* role)
{
    if (!role || m_Roles.Find(role->DBID) != role)
        return;
    if (m_IsUpdating)
        return m_RolesToRemove.push_back(role->DBID);
    const NodeRef<Role> held = m_Roles.Take(role->DBID);
    m_HasChanged = true;
    Forget(m_PlayerList, role);
    Forget(m_HeroPlayerList, role);
    Forget(m_MonsterList, role);
    Forget(m_HeroMonsterList, role);
    Forget(m_NpcList, role);
    role->m_Sight = 0;
    if (role->IsItem())
        ItemDisappear(static_cast<RoleItem&>(*role));
    role->Destroy(true);
    switch (role->RoleType()) {
    case eRoleType::Player:
        m_HasModelToSpare = true;
        return m_PlayerPool.Give(static_cast<Player*>(role));
    case eRoleType::Monster:
        return m_MonsterPool.Give(static_cast<Monster*>(role));
    case eRoleType::Npc:
        return m_NpcPool.Give(static_cast<Npc*>(role));
    case eRoleType::Item:
        return m_ItemPool.Give(static_cast<RoleItem*>(role));
    default:
        return;
    }
}

void RoleManager::RemoveAllRoles()
{
    m_PlayerList.clear();
    m_HeroPlayerList.clear();
    m_MonsterList.clear();
    m_HeroMonsterList.clear();
    m_NpcList.clear();
    m_SenceItemList.clear();
    m_DelayAttacList.clear();
    m_HasChanged = true;
    for (const auto& [id, role] : m_Roles.TakeAll())
        role->Destroy(true);
    DestroyHero(m_CurHeroGUID); // who may never have come into view
    m_PlayerSelf = nullptr;
}

void RoleManager::RemoveAllRolesExceptMe()
{
    std::vector<uint64_t> others;
    for (const auto& [id, role] : m_Roles)
        if (!IsOwn(id))
            others.push_back(id);
    for (const uint64_t id : others)
        RemoveRole(id);
}

bool RoleManager::CreateHero(uint64_t id)
{
    if (m_CurHeroGUID == id)
        return false;
    DestroyHero(m_CurHeroGUID);
    m_CurHeroGUID = id;
    m_PlayerHero = MakePlayerHero();
    if (m_PlayerHero) {
        m_PlayerHero->SetID(id);
        m_PlayerHero->m_RoleProperty.RoleID = id;
    }
    return true;
}

void RoleManager::DestroyHero(uint64_t id)
{
    if (id != m_CurHeroGUID || !id)
        return;
    RemoveRole(m_PlayerHero.Get()); // not whoever else has the number
    if (m_PlayerHero && !m_PlayerHero->isDestroyed())
        m_PlayerHero->Destroy(true);
    m_PlayerHero = nullptr;
    m_CurHeroGUID = 0;
}

// ---- Frames

// Roles may come and go in the middle of it: the ones that were there have their turn, the gone go afterwards.
template <class Skip, class Step>
void RoleManager::Walk(Skip skip, Step step)
{
    if (!m_IsActive)
        return;
    if (std::exchange(m_HasChanged, false)) {
        m_Walked.clear();
        for (const auto& [id, role] : m_Roles)
            m_Walked.push_back(role);
    }
    m_IsUpdating = true;
    for (const NodeRef<Role>& role : m_Walked)
        if (role->DBID && !skip(*role)) // without a number it went while the others had their turn
            Guarded("a role's frame: ", [&] { step(*role); });
    m_IsUpdating = false;
    for (const uint64_t id : std::exchange(m_RolesToRemove, {}))
        RemoveRole(id);
}

// Scripts hear of it and may do anything: more may come while they do.
void RoleManager::TakeSteps()
{
    for (size_t i = 0; i < m_Stepping.size(); ++i) {
        const NodeRef<Role> role = m_Stepping[i];
        role->TakeStep();
        role->TellTurn();
    }
    m_Stepping.clear();
    m_AreStepsTold = false;
}

void RoleManager::OnUpdate()
{
    TakeSteps();
    const auto seconds = float(engine::Clock::GameFrameTime());
    Walk([seconds](Role& role) { return role.GoOn(seconds); },
         [](Role& role) {
             role.Update();
             role.ChoosePace();
         });
    UpdateSelectRole();
    if (!m_DelayAttacList.empty())
        FireDelayAttac();
    if (!m_FlyItemMap.empty())
        UpdateFlyItemCache();
    if (std::exchange(m_HasModelToSpare, false))
        ShowWithheldPlayers();
}

void RoleManager::OnLateUpdate()
{
    TakeSteps(); // the frame's messages have come since the update
    const MainCamera* const view = CloudMode::CloudUnRenderImages ? nullptr : Managers::Scene()->MainCamera();
    if (view && view->camera())
        Overhead::The().TakeView(*view->camera());
    Walk([](const Role& role) { return role.m_Pace != Role::Busy; }, [](Role& role) { role.LateUpdate(); });
}

// ---- Hits that wait until the weapon lands

void RoleManager::AddDelayAttac(uint64_t actor, uint64_t target, int64_t hp, int64_t mp, int32_t type, int32_t skill)
{
    constexpr int kSwing = 5; // a fifth of the time between two blows
    const Role* const attacker = FindRole(actor);
    const SkillDB* const row = SkillDBMgr::Instance().Get(uint16_t(skill));
    DelayAttac hit{actor, target, hp, mp, type, TimerManager::Instance().g_curTime, skill, 0};
    const SkillEffectCfg* const effect =
        attacker && row ? SkillEffectCfgMgr::Instance().Get(attacker->GetEffectID(row, false)) : nullptr;
    if (row && row->UseAttackSpeed && attacker && attacker->RoleType() == eRoleType::Player)
        hit.Delay = uint32_t(attacker->m_RoleProperty.Property[role_attack_speed] / kSwing);
    if (effect && effect->m_SendDelayTime > 0)
        hit.Delay += uint32_t(effect->m_SendDelayTime * 1000);
    m_DelayAttacList.push_back(hit);
}

void RoleManager::FireDelayAttac()
{
    const uint32_t now = TimerManager::Instance().g_curTime;
    engine::RecycledList<DelayAttac> due;
    std::erase_if(m_DelayAttacList, [&](const DelayAttac& hit) {
        const bool isDue = now - hit.Time > uint32_t(RoleDataManager::DELAYTIME) + hit.Delay;
        if (isDue)
            due.push_back(hit);
        return isDue;
    });
    for (const DelayAttac& hit : due)
        if (Role* const target = FindRole(hit.GUID)) {
            if (target->IsAlive())
                target->BeAttack(hit.ActorGUID, hit.Hp, hit.MPData, hit.Type, hit.SkillID);
            if (hit.Hp < 0) // it may have fallen by that very blow
                target->ShowHurtMagic(SkillDBMgr::Instance().Get(uint16_t(hit.SkillID)));
        }
}

#include "game/roles/role.h"

#include "game/base/not_built.h"
#include "game/base/timer_manager.h"
#include "game/data/skill_tables.h"
#include "game/models/after_image_manager.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_manager.h"
#include "game/scene/game_scene_manager.h"
#include "game/scene/sound_manager.h"
#include "game/script/runtime/game_gui_data_bridge.h"
#include "game/session/cloud_mode.h"
#include "game/session/game_status.h"
#include "game/settings/game_setting_parse.h"

#include "engine/core/clock.h"

using namespace protocol;

RoleBuffState RoleBuffState::From(const BUFF_INFO& info)
{
    return {info.id, info.stack, info.life, TimerManager::Instance().g_curTime, info.host};
}

Role::Role() = default;
Role::~Role() = default;

::Map& Role::World()
{
    return Managers::Scene()->Map;
}

uint32_t Role::Now()
{
    return TimerManager::Instance().g_curTime;
}

bool Role::IsOn(int basicSetting)
{
    const GameBasicSetting* const settings = GameSettingParse::Instance().GetGameBasicSetting();
    return !settings || settings->m_BasicSettingData[size_t(basicSetting)];
}

// ---- Who

bool Role::IsPlayer() const
{
    const eRoleType type = RoleType();
    return type == eRoleType::Player || type == eRoleType::PlayerSelf || type == eRoleType::PlayerHero;
}

bool Role::IsPlayerHero() const
{
    const eRoleType type = RoleType();
    return type == eRoleType::PlayerHero || (type == eRoleType::Player && !m_RoleProperty.master_name.empty());
}

void Role::SetName(std::string_view name)
{
    m_RoleProperty.roleName = name;
    GONode::SetName(name);
}

void Role::SetCustom(const CustomMap& values)
{
    if (!m_Custom)
        m_Custom = std::make_unique<CustomMap>();
    m_Custom->Merge(values);
}

// ---- Life

void Role::Init(uint64_t id)
{
    Restart();
    m_Enabled = true;
    m_Stage = Running;
    DBID = id;
    m_RoleProperty = {};
    m_Custom.reset();
    m_MasterGuid = LastTarget = m_FollowRoleID = 0;
    m_DirValue = eDirection8::Up;
    m_Yaw = m_ToYaw = 0;
    InitBaseAttackStillTick();
    if (!CloudMode::CloudUnRenderImages)
        CreateObj("Role", nullptr, true);
    InitAvatar();
    InitParam();
}

void Role::InitBaseAttackStillTick()
{
    const SkillDB* const blow = SkillDBMgr::Instance().Get(RoleDataManager::COMMON_ATTACK_SKILLID);
    m_CurAttackStillTick = m_BaseAttackStillTick = blow ? blow->ClientStiffCD : 100;
}

void Role::ResetParam()
{
    InitParam();
}

void Role::InitParam()
{
    CancelLoading();
    ClearSkillEffect();
    DestroyBindMagic();
    ClearTakeGrid(false);
    SetAvatarAlpha(1);
    static_cast<RoleMove&>(*this) = {};
    static_cast<RoleStatus&>(*this) = {};
    static_cast<RoleLook&>(*this) = {};
    MovePath.clear();
    m_ModelRoleType = IsPlayer() ? int32_t(type_player) : int32_t(type_grid);
    m_RotateDirty = m_ChangeHeight = false;
    m_HeightDirty = m_ObjectIsBehind = true;
    SetDeadState(false);
}

void Role::Update()
{
    if (IsDead) {
        UpdateHeight();
        UpdateRotation();
        UpdateAvatar();
        UpdateDieEffect();
        UpdateDelayHP();
        return;
    }
    UpdateSkill();
    UpdateAvatar();
    UpdateMove();
    UpdateHeight();
    UpdateRotation();
    UpdatePos();
    UpdateDelayHP();
    UpdateAfterImage();
}

// Health drops when the blow is seen.
void Role::UpdateDelayHP()
{
    if (m_HPDelayList.empty())
        return;
    const uint32_t now = Now();
    std::erase_if(m_HPDelayList, [&](const RoleHPDelayData& waiting) {
        if (now - waiting.StartTick < uint32_t(waiting.DelayTime))
            return false;
        if (!waiting.HPInvalid)
            m_RoleProperty.Property[role_hp] = waiting.HPData;
        return true;
    });
}

void Role::AddHPDelayData(int64_t hp, int32_t delay)
{
    m_HPDelayList.push_back({hp, Now(), delay});
}

void Role::InvalidHPDelayData()
{
    for (RoleHPDelayData& waiting : m_HPDelayList)
        waiting.HPInvalid = true;
}

void Role::UpdateAfterImage()
{
    const bool rushes =
        m_InRushState && (m_CurAction == AVATARACTION_SKILL_03 || m_CurAction == AVATARACTION_HORSESKILL_03);
    if (!rushes) {
        UpdateAfterImageTimer = 0;
        return;
    }
    const double now = engine::Clock::GameTime();
    if (UpdateAfterImageTimer == 0) {
        UpdateAfterImageTimer = now;
    } else if (RoleDataManager::Instance().EnableRushTrail && !IsInVisible() &&
               now - UpdateAfterImageTimer > AfterImageManager::FadeInterval) {
        AfterImageManager::Instance().CreateImage(*this);
        UpdateAfterImageTimer = now;
    }
}

void Role::LateUpdate()
{
    PlaceObject();
    if (CloudMode::CloudUnRenderImages)
        return;
    const bool shows = GetShowAvater() && ShowsBody();
    for (const NodeRef<Avatar>& avatar : {m_RoleAvatar, m_MountAvatar})
        if (avatar && avatar->active() != shows)
            avatar->SetActive(shows);
}

void Role::PlaceObject()
{
    if (!std::exchange(m_ObjectIsBehind, false))
        return;
    if (engine::GameObject* const object = go()) {
        object->Place().SetPosition(m_Position);
        object->Place().SetRotation(GetRotation());
    }
}

void Role::OnDestroy()
{
    ClearBuff();
    ClearSkillEffect();
    DestroyBindMagic();
    ClearTakeGrid(false);
    DBID = 0;
    m_Custom.reset();
    CancelLoading();
    for (NodeRef<Avatar>* const avatar : {&m_RoleAvatar, &m_MountAvatar}) {
        if (*avatar)
            (*avatar)->Destroy(true);
        *avatar = nullptr;
    }
    if (const NodeRef<ModelObj> shadow = std::exchange(m_ShadowObj, nullptr))
        shadow->Destroy(true);
    AfterImageManager::Instance().RemoveImage(*this);
    GONode::OnDestroy();
}

void Role::PlaySound(const std::string& sound) const
{
    SoundManager* const sounds = Managers::Sound();
    if (!sounds || CloudMode::CloudUnRenderImages)
        return;
    SoundPlayD request;
    request.nType = SOUNDTYPE_3D;
    request.EventFullName = sound;
    request.Pos = m_Position;
    sounds->Play(request, SOUNDEFFECTTYPE_3D_ESE);
}

// ---- Hits and buffs

int32_t Role::HurtTypeOf(int32_t type, bool isSelf)
{
    constexpr int32_t kSelf[] = {self_small_num, self_zheming_num, self_zheming_num2, self_attach_num};
    constexpr int32_t kOthers[] = {other_small_num, other_zhiming_num, other_zhiming_num2, other_attach_num};
    if (type >= 0 && type < 4)
        return (isSelf ? kSelf : kOthers)[type];
    return type >= 4 && type <= 12 ? other_attach_num1 + type - 4 : int32_t(hurt_none);
}

void Role::ShowHit(uint64_t, int64_t hp, int64_t mp, int32_t type, bool mayFlinch)
{
    const RoleManager& roles = *Managers::Role();
    const auto number = [](int32_t kind, int64_t) {
        if (kind != hurt_none)
            NotBuilt("numbers over roles that were hit");
    };
    if (hp < 0) {
        if (m_RoleAvatar && !CloudMode::CloudUnRenderImages)
            m_RoleAvatar->EnableRim();
        if (mayFlinch)
            SetCurStatus(STATE_DAMAGE);
        number(HurtTypeOf(type, IsPlayerSelf()), -hp);
    } else if (hp > 0) {
        number(add_hp_num, hp);
    } else if (mp == 0 && roles.m_ShowMissWhenHurtZero) {
        return number(other_miss, 0);
    }
    if (mp != 0 && roles.m_ShowMpHurt)
        number(mp < 0 ? mp_num : mp_num_add, std::abs(mp));
}

void Role::BeAttack(uint64_t, int64_t, int64_t, int32_t, int32_t) {}

void Role::OnAttacMiss(int32_t type)
{
    if (type == 1 || type == 2)
        NotBuilt("numbers over roles that were hit");
}

void Role::AddBuffState(const RoleBuffState& buff)
{
    const auto known = std::ranges::find(m_RoleBuffInfo, buff.BuffID, &RoleBuffState::BuffID);
    if (known != m_RoleBuffInfo.end())
        *known = buff;
    else
        m_RoleBuffInfo.push_back(buff);
    NotBuilt("what buffs do to roles");
}

void Role::EndBuffState(uint16_t buff)
{
    std::erase_if(m_RoleBuffInfo, [buff](const RoleBuffState& state) { return state.BuffID == buff; });
}

bool Role::HasBuff(uint16_t buff) const
{
    return std::ranges::any_of(m_RoleBuffInfo, [buff](const RoleBuffState& state) { return state.BuffID == buff; });
}

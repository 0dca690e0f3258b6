#include "game/roles/role.h"

#include "game/base/timer_manager.h"
#include "game/data/buff_life.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/models/after_image_manager.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_manager.h"
#include "game/roles/role_plate.h"
#include "game/scene/game_scene_manager.h"
#include "game/scene/sound_manager.h"
#include "game/session/cloud_mode.h"
#include "game/session/game_status.h"
#include "game/settings/basic_setting.h"
#include "game/settings/game_setting_parse.h"
#include "game/settings/setting_data_ext.h"
#include "game/util/guid_utility.h"

#include "engine/core/clock.h"

using namespace protocol;

RoleBuffState RoleBuffState::From(const BUFF_INFO& info)
{
    return {info.id, info.stack, BuffSeconds(info.id, info.life), TimerManager::Instance().g_curTime, info.host};
}

Role::Role() = default;
Role::~Role() = default;

// Asked many times at each step of everybody.
::Map& Role::World()
{
    static const Manager* s_scene = nullptr;
    static ::Map* s_map = nullptr;
    const Manager* const scene = Client::Instance().Manager(ManagerType::GameSceneManager);
    if (std::exchange(s_scene, scene) != scene)
        s_map = &Managers::Scene()->Map;
    return *s_map;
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

bool Role::GetHideHpInSetting()
{
    return IsOn(HIDEHP);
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
    return type == eRoleType::PlayerHero ||
           (type == eRoleType::Player && GUIDUtility::IS_DUMMY_GUID(DBID) && !m_RoleProperty.master_name.empty());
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
    m_Selected = false;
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
    ClearBuff();
    m_EquipMagic.Clear();
    ReleaseHead();
    m_Moving = m_IsStepTold = m_HasTurned = false;
    CurrentMoveSpeed = 0;
    Tile = ::Tile::invalid;
    m_Pace = Busy;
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
    if (!m_DelayDestoryBuff.empty())
        UpdataDelayDestoryBuff();
    UpdateDelayHP();
    UpdateAfterImage();
}

void Role::ChoosePace()
{
    m_Pace = Busy;
    const bool isQuiet = CloudMode::CloudUnRenderImages && IsAlive() && IsAtLeisure() && !m_RotateDirty &&
                         !m_HeightDirty && !m_ChangeHeight && !m_PlaceWaits && m_HPDelayList.empty() &&
                         m_DelayDestoryBuff.empty() && SkillPlayers().empty();
    if (!isQuiet)
        return;
    if (!m_Moving && m_CurState == STATE_IDLE) {
        m_Pace = Rests;
    } else if (m_Moving && (m_CurState == STATE_RUN || m_CurState == STATE_WALK) && World().Data() &&
               size_t(MovePathIndex) < MovePath.size()) {
        m_StepGoal = World().Data()->TileToWorldPos(MovePath[size_t(MovePathIndex)], m_Position.y);
        m_Pace = Walks;
    }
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
    m_Pace = Busy;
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
    if (m_pMagicWeapon) {
        m_pMagicWeapon->Update();
        m_pMagicWeapon->LateUpdate();
    }
    const GameStatus& status = GameStatus::Instance();
    const bool isSeen = GetShowAvater(), showsBody = isSeen && m_IsDrawWanted && ShowsBody();
    if (m_ShowHeadInfo && Overhead::ShowRender && status.m_IsEnterGame && !status.m_WaitPlayerSelfAppear)
        Render(isSeen);
    if (m_Plate && showsBody) {
        m_Plate->m_Hurt.Draw(*this, HeadPoint(), Now());
        m_Plate->m_Actions.Draw(HeadPoint(), Now());
    } else if (m_Plate) {
        m_Plate->m_Hurt.Hide();
    }
    if (!m_RoleAvatar || m_RoleAvatar->active() == showsBody)
        return;
    m_RoleAvatar->SetActive(showsBody);
    m_MountAvatar->SetActive(showsBody);
    SetStaticShadow(NeedShowStaticShadow());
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
    m_EquipMagic.Clear();
    ClearSkillEffect();
    DestroyBindMagic();
    ReleaseHead();
    RemoveMagicWeapon();
    ClearTakeGrid(false);
    m_IsStepTold = m_HasTurned = false;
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

HurtType Role::HurtTypeOf(int32_t type, bool isSelf)
{
    constexpr HurtType kSelf[] = {self_small_num, self_zheming_num, self_zheming_num2, self_attach_num};
    constexpr HurtType kOthers[] = {other_small_num, other_zhiming_num, other_zhiming_num2, other_attach_num};
    if (type >= 0 && type < 4)
        return (isSelf ? kSelf : kOthers)[type];
    return type >= 4 && type <= 12 ? HurtType(other_attach_num1 + type - 4) : hurt_none;
}

namespace {

// From one point of the screen to another: 0 is up, then clockwise.
int GetAttackDir(RDPoint from, RDPoint to)
{
    const int dx = to.x - from.x, dy = to.y - from.y;
    constexpr float kSteep = 2.414f, kFlat = 0.414f;
    const float slope = dx ? std::abs(float(dy) / float(dx)) : kSteep;
    if (slope >= kSteep)
        return dy > 0 ? 4 : 0;
    if (slope <= kFlat)
        return dx > 0 ? 2 : 6;
    return dx > 0 ? dy > 0 ? 3 : 1 : dy > 0 ? 5 : 7;
}

} // namespace

void Role::ShowHit(uint64_t attacker, int64_t hp, int64_t mp, int32_t type, bool mayFlinch)
{
    const RoleManager& roles = *Managers::Role();
    constexpr int64_t kMost = std::numeric_limits<int64_t>::max();
    hp = std::max(hp, -kMost); // the lowest number has no opposite
    mp = std::max(mp, -kMost);
    const auto direction = [&] {
        const Role* const from = attacker ? roles.FindRole(attacker) : nullptr;
        const Overhead& screen = Overhead::The();
        return from ? GetAttackDir(screen.ToUI(from->GetPosition()), screen.ToUI(m_Position)) : -1;
    };
    if (hp < 0) {
        if (m_RoleAvatar && !CloudMode::CloudUnRenderImages)
            m_RoleAvatar->EnableRim();
        if (mayFlinch)
            SetCurStatus(STATE_DAMAGE);
        SetHurtNum(-hp, HurtTypeOf(type, IsPlayerSelf()), direction());
    } else if (hp > 0) {
        SetHurtNum(hp, add_hp_num);
    } else if (mp == 0 && roles.m_ShowMissWhenHurtZero) {
        return SetHurtNum(0, other_miss);
    }
    if (mp != 0 && roles.m_ShowMpHurt)
        SetHurtNum(std::abs(mp), mp < 0 ? mp_num : mp_num_add, mp < 0 ? direction() : -1);
}

void Role::BeAttack(uint64_t, int64_t, int64_t, int32_t, int32_t) {}

void Role::OnAttacMiss(int32_t type)
{
    if (type == 1)
        SetHurtNum(0, IsPlayerSelf() ? self_miss : other_miss);
    else if (type == 2)
        SetHurtNum(0, IsPlayerSelf() ? self_mianyi : other_mianyi);
}

// ---- Over its head

RolePlate& Role::Plate()
{
    return PlateOf<RolePlate>();
}

void Role::ReleaseHead()
{
    m_Plate.reset();
}

void Role::SetHurtNum(int64_t number, HurtType type, int direction)
{
    if (!CloudMode::CloudUnRenderImages && IsOn(HURTIMAGE) && type != hurt_none)
        Plate().m_Hurt.Add(number, type, direction);
}

void Role::SetRoleTalkString(std::string_view text)
{
    if (!CloudMode::CloudUnRenderImages)
        Plate().m_Talk.SetRoleTalkString(text, Now(), Managers::Role()->m_TalkBubbleUseEnter,
                                         [this](std::string_view words) { return OnBadKeyWord(words); });
}

int32_t Role::CreateBindRoleImage(const BindRoleAction::Images& images)
{
    return CloudMode::CloudUnRenderImages ? -1 : Plate().m_Actions.CreateImageAction(images);
}

void Role::AddBindRoleAction(int32_t tag, const NodeAction& action)
{
    if (m_Plate)
        m_Plate->m_Actions.AddAction(tag, action);
}

bool Role::GetShowPlayerNameVisibleInSetting() const
{
    if (!RoleDataManager::Instance().SeparateShowNameSetting)
        return IsOn(SHOWPLAYERNAME);
    const GameSettingDataExt* const more = GameSettingParse::Instance().GetGameSettingDataExt();
    const size_t isHidden = IsPlayerSelf() ? 1 : 2;
    return !more || more->m_BasicSettingData.SettingList.size() <= isHidden ||
           !more->m_BasicSettingData.SettingList[isHidden];
}

// What roles look like: bodies, mounts, what they wear, how they move, and whether the player wants to see them.
//
// A mount comes first, then the body on its seat, then the parts on the body's bones.
#include "game/data/look_tables.h"
#include "game/data/skill_tables.h"
#include "game/models/animation_mgr.h"
#include "game/models/animation_script.h"
#include "game/resources/resource_manager.h"
#include "game/roles/role.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_effects.h"
#include "game/roles/role_manager.h"
#include "game/scene/game_scene_manager.h"
#include "game/scene/map_regions.h"
#include "game/session/cloud_mode.h"
#include "game/skills/magic_manager.h"
#include "game/util/layer_util.h"
#include "game/util/obj_util.h"

#include "engine/world/collider.h"

#include <algorithm>

using namespace protocol;
using engine::GameObject;

// ---- Models

void Role::InitAvatar()
{
    if (!go())
        return;
    for (NodeRef<Avatar>* const avatar : {&m_RoleAvatar, &m_MountAvatar}) {
        if (*avatar)
            (*avatar)->Destroy(true);
        *avatar = Node::Make<Avatar>(avatar == &m_RoleAvatar ? "Avatar" : "MountAvatar", go());
    }
    m_MountAvatar->SetLayer(int(eLayer::Role));
}

void Role::Load(std::string& awaited, uint32_t model, void (Role::*call)(std::string, GameObject*))
{
    const std::string id = std::to_string(model);
    if (awaited == id)
        return;
    CancelLoading(awaited, call);
    awaited = id;
    ResourceManager::Instance().LoadAssetAsync<GameObject>(id, {this, call});
}

void Role::CancelLoading(std::string& awaited, void (Role::*call)(std::string, GameObject*))
{
    if (const std::string id = std::exchange(awaited, {}); !id.empty())
        ResourceManager::Instance().UnLoadAsset<GameObject>(id, {this, call});
}

void Role::CancelLoading()
{
    CancelLoading(m_AwaitedBody, &Role::OnAvatarLoaded);
    CancelLoading(m_AwaitedMount, &Role::OnMountAvatarLoaded);
}

void Role::SetModel(uint32_t model)
{
    m_AvatarPartList[AVATAR_BODY] = model;
    RefreshAvatar();
}

// The player sees no others, or as many as he wants already.
bool Role::IsModelWithheld() const
{
    if (RoleType() != eRoleType::Player)
        return false;
    const RoleManager& roles = *Managers::Role();
    if (roles.m_HideOtherPlayer)
        return true;
    if (roles.m_HideRoleFlag & 1 && (!roles.m_OnlyHidePlayerInSafeZone || IsInSafeZone()))
        return true;
    if (IsPlayerHero())
        return roles.IsMasterModelHidden(m_RoleProperty.master_name);
    return roles.IsPlayerMax(*this);
}

void Role::DropMount()
{
    m_RoleAvatar->SetParentGO(go());
    m_MountAvatar->DestroyModel();
    if (RoleDataManager::IsHorseAction(m_CurAction)) { // he doesn't sit on the ground
        m_RideHorseChange = true;
        SetCurAction(AVATARACTION_STAND);
    }
}

void Role::Hide(bool hide)
{
    m_HidingSkills = std::max(0, m_HidingSkills + (hide ? 1 : -1));
    SetActive(m_AvatarPartList[AVATAR_BODY] && !m_HidingSkills);
}

void Role::RefreshAvatar()
{
    const uint32_t body = m_AvatarPartList[AVATAR_BODY], mount = m_AvatarPartList[AVATAR_HORSE];
    if (m_AwaitedBody != std::to_string(body))
        CancelLoading(m_AwaitedBody, &Role::OnAvatarLoaded);
    SetActive(body && !m_HidingSkills);
    if (!body)
        return;
    m_ModelRoleType = ResourceManager::GetTypeById(body);
    if (m_ModelRoleType == type_player)
        UpdateModelGenderJob(body);
    if (!m_RoleAvatar)
        return;
    m_RoleAvatar->IsHumanoid = m_ModelRoleType == type_player;
    if (IsModelWithheld()) {
        CancelLoading();
        DropMount();
        m_RoleAvatar->DestroyModel();
        IsHiddenModel = true;
        SetStaticShadow(NeedShowStaticShadow());
        return RefreshHeight();
    }
    IsHiddenModel = false;
    if (m_MountAvatar->modelID != mount) {
        if (m_MountAvatar->IsDone())
            DropMount();
        if (mount)
            return Load(m_AwaitedMount, mount, &Role::OnMountAvatarLoaded);
    }
    if (!mount)
        CancelLoading(m_AwaitedMount, &Role::OnMountAvatarLoaded);
    if (m_RoleAvatar->modelID != body)
        return Load(m_AwaitedBody, body, &Role::OnAvatarLoaded);
    for (int site = site_weapon; site <= site_jewelry; ++site)
        RefreshEquip(site);
    UpdateModelScale();
}

void Role::OnAvatarLoaded(std::string id, GameObject* model)
{
    m_AwaitedBody.clear();
    if (!model)
        return;
    if (!m_RoleAvatar || !m_AvatarPartList[AVATAR_BODY] || m_CurState == STATE_STALL)
        return ResourceManager::Instance().Destroy(model);
    Managers::Magic()->SetTargetLoading(DBID);
    m_RoleAvatar->SetModelObject(model);
    m_RoleAvatar->modelID = uint32_t(std::stoul(id));
    Prepare();
    RefreshAvatar();
}

// A mount that can't be had leaves its rider on foot.
void Role::OnMountAvatarLoaded(std::string id, GameObject* model)
{
    m_AwaitedMount.clear();
    if (!model) {
        m_AvatarPartList[AVATAR_HORSE] = 0;
        return RefreshAvatar();
    }
    if (!m_MountAvatar || !m_AvatarPartList[AVATAR_BODY] || m_CurState == STATE_STALL)
        return ResourceManager::Instance().Destroy(model);
    m_RoleAvatar->SetParentGO(go());
    m_MountAvatar->SetModelObject(model);
    m_MountAvatar->modelID = uint32_t(std::stoul(id));
    Prepare();
    RefreshAvatar();
}

namespace {

// A human's steps sound, and some movements bring effects with them.
void ListenToMovements(Role& role, const Avatar& avatar, bool isHuman)
{
    GameObject* const model = avatar.Model();
    const bool bringsEffects = model && model->tag == "MotionEffect";
    if (!model || (!isHuman && !bringsEffects))
        return;
    AnimationScript* script = model->Get<AnimationScript>();
    if (script)
        script->ResetParam();
    else
        script = model->Add<AnimationScript>();
    if (bringsEffects)
        script->SetMagicTarget([self = RoleRef(&role)](int32_t magic) {
            if (Role* const target = self.Get(); target && target->IsAlive())
                Managers::Magic()->AddMagicToRole(magic, target);
        });
}

} // namespace

void Role::Prepare()
{
    if (GameObject* const mount = m_MountAvatar->Model()) {
        GameObject* const seat = mount->Find("Seat", true);
        m_RoleAvatar->SetParentGO(seat ? seat : m_MountAvatar->go());
    }
    ListenToMovements(*this, *m_RoleAvatar, m_ModelRoleType == type_player);
    ListenToMovements(*this, *m_MountAvatar, false);
    UpdateCollider();
    RefreshHeight();
    SetStaticShadow(NeedShowStaticShadow());
    m_RideHorseChange = true;
    const ACTION action = std::exchange(m_CurAction, AVATARACTION_NUM); // what it does, with the new body
    SetCurAction(action == AVATARACTION_NUM ? AVATARACTION_STAND : action);
    m_RideHorseChange = RoleOnHorse(); // he sits at once
    OnAvatarPrepared();
}

void Role::OnAvatarPrepared() {}

void Role::UpdateAvatar()
{
    if (!m_RoleAvatar)
        return;
    const AvatarLook look = Look();
    m_RoleAvatar->SetLook(look);
    m_MountAvatar->SetLook(look);
    if (IsHiddenModel || !m_RoleAvatar->active())
        return;
    m_RoleAvatar->Update();
    m_MountAvatar->Update();
    if (m_IsStone)
        StopAllAnimation();
    if (m_RoleAvatar->IsDone())
        UpdateAvatarPart();
    if (!m_EquipMagic.IsEmpty())
        m_EquipMagic.Update(*m_RoleAvatar, [this](uint32_t magic) { return RoleEffects::Add(*this, magic, true); });
    if (!m_Moving || m_ModelRoleType != type_player || !m_RoleAvatar->Model())
        return;
    if (AnimationScript* const script = m_RoleAvatar->Model()->Get<AnimationScript>()) {
        script->SetSoundPosition(m_Position);
        script->SetSoundTile(Tile);
        script->SetOnHorse(RoleOnHorse());
    }
}

// ---- What it wears

void Role::SetAvatarPart(int part, uint32_t model)
{
    m_AvatarPartList[size_t(part)] = model;
    if (part == AVATAR_BODY)
        UpdateModelGenderJob(model);
}

void Role::SetAvatarComponent(int part, uint32_t model)
{
    if (m_RoleAvatar)
        m_RoleAvatar->SetAvatarComponent(part, model, gender_null);
}

void Role::SetEquipMagic(int part, uint32_t magic)
{
    if (magic)
        m_EquipMagic.Add(part, magic);
    else
        m_EquipMagic.Clear(part);
}

void Role::RefreshEquip(int site)
{
    if (m_ModelRoleType != type_player)
        return;
    const auto wear = [this](int part, bool wears = true) {
        SetAvatarComponent(part, wears ? m_AvatarPartList[size_t(part)] : 0);
    };
    const uint32_t weapon = m_AvatarPartList[AVATAR_WEAP];
    switch (site) {
    case site_weapon:
        SetAvatarComponent(IsLeftHandWeapon() ? AVATAR_WEAP : AVATAR_LEFTHAND, 0);
        return SetAvatarComponent(IsLeftHandWeapon() ? AVATAR_LEFTHAND : AVATAR_WEAP, weapon);
    case site_helmet:
        return wear(AVATAR_ARMET);
    case site_wings:
        return wear(AVATAR_WING);
    case site_shield:
        return wear(AVATAR_SHIELD, !IsLeftHandWeapon());
    default:
        return;
    }
}

// A player's body says whose it is, which monsters and people that look like players need to know.
void Role::UpdateModelGenderJob(uint32_t model)
{
    const RoleDataManager& settings = RoleDataManager::Instance();
    if (!settings.IsPlayerBody(model))
        return;
    const bool isMan = model < settings.WOMEN_BODYID;
    m_ModelGender = isMan ? gender_male : gender_female;
    if (!IsMonster() && !IsNpc())
        return;
    const int32_t number = int32_t(model) - settings.MAN_BODYID - (isMan ? 0 : 500);
    m_RoleProperty.Property[role_gender] = m_ModelGender;
    m_RoleProperty.Property[role_job] = number < 100 ? 1 : number / 100;
}

void Role::UpdateModelScale()
{
    if (!m_RoleAvatar)
        return;
    const auto scale = [this](int part, uint32_t model, uint8_t percent) {
        if (model)
            m_RoleAvatar->SetAvatarComponentScale(part, percent ? float(percent) / 100 : 1);
    };
    scale(IsLeftHandWeapon() ? AVATAR_LEFTHAND : AVATAR_WEAP, m_RoleProperty.WeaponID, m_RoleProperty.WeaponSize);
    scale(AVATAR_WING, m_RoleProperty.WingsID, m_RoleProperty.WingSize);
    const AvatarDB* const shape = GetAvatarData();
    const float body = shape && shape->Bodysize && !m_UniformState ? float(shape->Bodysize) / 100 : 1;
    if (!RidesLoadedMount())
        return SetAvatarScale(body);
    const float mount = m_RoleProperty.MountSize ? float(m_RoleProperty.MountSize) / 100 : 1;
    m_MountAvatar->SetScale(mount);
    SetAvatarScale(body / mount); // the rider stays as he is
}

void Role::SetAvatarScale(float scale)
{
    if (m_RoleAvatar)
        m_RoleAvatar->SetScale(scale);
    RefreshHeight();
}

// All that decides how it is seen, whatever it wears.
AvatarLook Role::Look() const
{
    constexpr engine::Color kFriend{1, 0.54f, 0.13f, 1}, kEnemy{1, 0, 0, 1};
    const RoleDataManager& settings = RoleDataManager::Instance();
    AvatarLook look;
    look.colour = m_TeamRenderColor.a > 0 ? m_TeamRenderColor : m_AvatarRenderColor;
    look.alpha = IsInVisible() && !m_ForeceShowAvatar ? m_AvatarAlpha * settings.STEALTH_ALPHA : m_AvatarAlpha;
    look.shinesThrough = IsBehindScenery();
    if (m_Selected && IsHightLightSpriteWhenSelected())
        look.outline = settings.canAttackTargetInCurrentMode(this) ? kEnemy : kFriend;
    return look;
}

bool Role::NeedShowStaticShadow() const
{
    const RoleManager& roles = *Managers::Role();
    if (IsHiddenModel)
        return true; // all that shows where somebody stands
    return IsPlayer()    ? roles.m_bPlayerStaticShadow
           : IsMonster() ? roles.m_bMonsterStaticShadow
                         : IsNpc() && roles.m_bNPCStaticShadow;
}

void Role::SetStaticShadow(bool on)
{
    ShowShadow(on ? Shadow::Plain : Shadow::Thrown);
}

void Role::ShowShadow(Shadow shadow)
{
    if (!go())
        return;
    const bool on = shadow == Shadow::Plain && !IsDead && m_RoleAvatar->active() &&
                    (m_RoleAvatar->IsDone() || (IsHiddenModel && m_CurState != STATE_STALL));
    if (on && !m_ShadowObj) {
        m_ShadowObj = Node::Make<ModelObj>();
        m_ShadowObj->CreateObj("Shadow", go());
        m_ShadowObj->SetLocalPosition({0, 0.05f, 0});
        m_ShadowObj->LoadModel("Shadow");
    }
    if (m_ShadowObj)
        m_ShadowObj->SetActive(on);
    for (const NodeRef<Avatar>& avatar : {m_RoleAvatar, m_MountAvatar}) {
        if (shadow == Shadow::Thrown && avatar->IsDone())
            avatar->EnableShadow();
        else
            avatar->DisableShadow();
    }
}

void Role::UpdateCollider()
{
    // Humans are touched where they stand, whatever they wear, and behind their stalls.
    const bool isStall = m_CurState == STATE_STALL;
    if (m_RoleAvatar && !m_RoleAvatar->Collider() &&
        (isStall || (m_RoleAvatar->IsDone() && m_ModelRoleType == type_player))) {
        GameObject* const place = m_RoleAvatar->go();
        engine::Collider* body = place->Get<engine::Collider>();
        if (!body)
            body = place->Add<engine::Collider>();
        body->middle = {0, 1, 0};
        body->size = isStall ? glm::vec3(2, 2.5f, 2) : glm::vec3(1.2f, 2.5f, 1.2f);
        m_RoleAvatar->SetCollider(body);
    }
    for (const NodeRef<Avatar>& avatar : {m_RoleAvatar, m_MountAvatar})
        if (engine::Collider* const collider = avatar ? avatar->Collider() : nullptr)
            collider->SetEnabled(!IsDead);
}

float Role::SeatHeight() const
{
    const GameObject* const mount = m_MountAvatar ? m_MountAvatar->Model() : nullptr;
    const GameObject* const seat = mount ? mount->Find("Seat", true) : nullptr;
    return seat ? std::floor(std::max(seat->Place().WorldPosition().y - m_Position.y, 1.f))
                : RoleDataManager::MountOffsetY;
}

void Role::RefreshHeight()
{
    constexpr uint8_t kWithRider = 2; // BuffDB::OnRidingCanUse
    const float seat = m_OnHorse ? SeatHeight() : 0;
    Height = GetColliderHeight() + seat;
    for (const RoleBuffEffect& effect : m_BuffEffects) {
        const BuffDB* const buff = BuffDBMgr::Instance().Get(effect.BuffID);
        const bool rises = buff && buff->OnRidingCanUse == kWithRider;
        if (Magic* const magic = rises ? Managers::Magic()->GetMagicByID(effect.Handle) : nullptr)
            magic->SetOffsetY(seat);
    }
}

glm::vec3 Role::GetBonePos(std::string_view bone) const
{
    if (bone.empty())
        return m_Position;
    const GameObject* const found = m_RoleAvatar ? m_RoleAvatar->FindChildByBoneName(bone, true) : nullptr;
    return found ? found->Place().WorldPosition() : m_Position + glm::vec3(0, GetColliderHeight() / 2, 0);
}

float Role::GetColliderHeight() const
{
    if (!m_RoleAvatar)
        return 2;
    const engine::Collider* const collider = IsPlayer() ? nullptr : m_RoleAvatar->Collider();
    const float height = !collider                                             ? 2
                         : collider->shape == engine::Collider::Shape::Capsule ? collider->height
                                                                               : collider->size.y;
    return height * m_RoleAvatar->GetScale().y;
}

// ---- Who is seen

bool Role::GetShowAvater() const
{
    const RoleManager& roles = *Managers::Role();
    const Role* const self = roles.GetPlayerSelf();
    if (!self)
        return false;
    if (this == self)
        return true;
    const bool isPlayer = m_RoleType == type_player, isMonster = m_RoleType == type_monster;
    const std::string& family = self->m_RoleProperty.family_name;
    const auto isOwn = [&] { return GetMasterName() == self->name() || GetMasterGuid() == self->DBID; };
    if (isPlayer && roles.m_HideFamilyPlayer && !family.empty() && m_RoleProperty.family_name == family)
        return false;
    if (isMonster && roles.m_HideOtherMonster && !isOwn())
        return false;
    if (roles.m_HideOtherPlayer)
        return !isPlayer && (!isMonster || (HasMaster() && GetMasterName() == self->name()));
    if (roles.m_HideSelfGuildPlayer) {
        const Role* const owner = isPlayer ? this : isMonster ? roles.FindMaster(*this) : nullptr;
        return !owner || owner == self || family.empty() || owner->m_RoleProperty.family_name != family;
    }
    if (isPlayer && roles.m_HideRoleFlag & 1)
        return roles.m_OnlyHidePlayerInSafeZone && !IsInSafeZone(GetCurGridPos());
    return !isMonster || !(roles.m_HideRoleFlag & 2) || !HasMaster() || isOwn();
}

// ---- Movements

namespace {

constexpr ACTION kLoops[] = {
    AVATARACTION_STAND,      AVATARACTION_WALK,      AVATARACTION_RUN,         AVATARACTION_ATTSTAND,
    AVATARACTION_HORSESTAND, AVATARACTION_HORSEWALK, AVATARACTION_HORSERUN,    AVATARACTION_STAND0,
    AVATARACTION_WALK0,      AVATARACTION_RUN0,      AVATARACTION_HORSESTAND0, AVATARACTION_HORSEWALK0,
    AVATARACTION_HORSERUN0,
};

// Who carries no weapon holds his arms otherwise.
ACTION Unarmed(ACTION action)
{
    constexpr std::pair<ACTION, ACTION> kPairs[] = {
        {AVATARACTION_STAND, AVATARACTION_STAND0},
        {AVATARACTION_WALK, AVATARACTION_WALK0},
        {AVATARACTION_RUN, AVATARACTION_RUN0},
        {AVATARACTION_HORSESTAND, AVATARACTION_HORSESTAND0},
        {AVATARACTION_HORSEWALK, AVATARACTION_HORSEWALK0},
        {AVATARACTION_HORSERUN, AVATARACTION_HORSERUN0},
    };
    const auto* const found = std::ranges::find(kPairs, action, &std::pair<ACTION, ACTION>::first);
    return found == std::end(kPairs) ? action : found->second;
}

bool IsMountAction(ACTION action)
{
    return RoleDataManager::IsHorseAction(action) || action == AVATARACTION_HORSEREPEL;
}

} // namespace

// A player in a monster's shape has the few movements of one.
ACTION Role::MotionOf(ACTION action, float& speed) const
{
    if (m_ModelRoleType == type_player)
        return m_AvatarPartList[AVATAR_WEAP] ? action : Unarmed(action);
    if (!IsPlayer())
        return action;
    switch (action) {
    case AVATARACTION_RUN:
    case AVATARACTION_WALK0:
    case AVATARACTION_RUN0:
        speed *= 2;
        return AVATARACTION_WALK;
    case AVATARACTION_ATTSTAND:
    case AVATARACTION_STAND0:
        return AVATARACTION_STAND;
    default:
        return action > AVATARACTION_SKILL_01 && action <= AVATARACTION_SKILL_09 ? AVATARACTION_SKILL_01 : action;
    }
}

// Humans share their movements, which come by id; others have their own by name.
std::string Role::MotionNameOf(ACTION action) const
{
    if (m_ModelRoleType == type_player) {
        constexpr int kArcher = 4;
        const int random = RoleDataManager::IsRandomAction(action) ? m_RandomMotionIndex : 0;
        const std::string& id = RoleDataManager::Instance().MotionId(AVATAR_BODY, ModelGender(), action,
                                                                     IsLeftHandWeapon() ? kArcher : Job(), random);
        if (!id.empty())
            return id;
    }
    return AnimationType::GetName(action);
}

// What isn't told otherwise is seen once; the dead stay as they fell.
eAniamtionWrapMode Role::WrapOf(ACTION action, float start, eAniamtionWrapMode told) const
{
    using enum eAniamtionWrapMode;
    if (std::ranges::find(kLoops, action) != std::end(kLoops))
        return Loop;
    if (action == AVATARACTION_DIE || action == AVATARACTION_HORSEDIE)
        return m_DeadEnd || start >= 1 ? PlayOnEnd : ClampForever;
    return told == Default ? Once : told;
}

// Humans are given each when it is first needed.
void Role::LearnMotion(const std::string& name) const
{
    engine::Animation* const body = m_RoleAvatar->animation();
    if (m_ModelRoleType != type_player || !body || m_RoleAvatar->animationCtrl.IsAnimationExist(name))
        return;
    if (const auto clip = AnimationMgr::Instance().GetAnimationClip(name))
        body->AddClip(clip, name);
}

bool Role::PlayAnimation(ACTION action, float speed, float start, eAniamtionWrapMode wrap)
{
    if (!m_RoleAvatar || IsHiddenModel)
        return false;
    if (RidesLoadedMount() && IsMountAction(action))
        PlayMountAnimation(action, speed, start, wrap);
    engine::Animation* const body = m_RoleAvatar->animation();
    if (!body || IsAvatarLoading() ||
        (IsMonster() && m_MorphID && action != AVATARACTION_DIE && action != AVATARACTION_MORPH))
        return false;
    const bool isSpell = RoleDataManager::IsSkillAction(action);
    if (action == AVATARACTION_DAMAGE &&
        (IsPlayerSelf() || m_InRushState || m_InAttackBackState || IsPlayingAnim(AVATARACTION_DAMAGE) ||
         IsPlayingAnim(AVATARACTION_PHYATT) || RoleDataManager::IsSkillAction(m_CurAction)))
        return true;
    if (m_InRushState && (action == AVATARACTION_HORSESKILL_07 || action == AVATARACTION_SHIFTFOWARD))
        speed = m_ShiftAnimSpeed;
    if (m_CurState == STATE_RUSH && m_ModelRoleType == type_player && !m_ShiftMoveSpeed)
        wrap = eAniamtionWrapMode::Loop;
    wrap = WrapOf(action, start, wrap);

    const std::string name = MotionNameOf(MotionOf(action, speed));
    AnimationCtrl& movements = m_RoleAvatar->animationCtrl;
    LearnMotion(name);
    if ((action == AVATARACTION_PHYATT || isSpell) && speed != 1)
        speed *= std::max(1.f, movements.GetAnimationLength(name)); // the speed says how often in a second
    if (m_ModelRoleType == type_player)
        PlayAvatarPartAnimation(action, speed);
    const bool isAtOnce = std::exchange(m_RideHorseChange, false);
    const bool plays = movements.PlayAnimation(name, speed, start, wrap, isAtOnce ? 0.f : -1.f);
    if (isAtOnce)
        body->Pose(); // the picture of this frame shows it already
    return plays;
}

// Hair and wings move along; on a mount as on foot.
void Role::PlayAvatarPartAnimation(ACTION action, float speed)
{
    if (IsMountAction(action))
        action = ACTION(action - AVATARACTION_HORSESTAND);
    if (AvatarComponent* const hair = m_RoleAvatar->GetAvatarComponent(AVATAR_ARMET, false))
        hair->PlayAnimation(RoleDataManager::Instance().MotionId(AVATAR_ARMET, Gender(), action, Job()), speed);
    if (AvatarComponent* const wings = m_RoleAvatar->GetAvatarComponent(AVATAR_WING, false))
        wings->PlayAnimation(AnimationType::GetName(AVATARACTION_STAND), 1);
}

void Role::PlayMountAnimation(ACTION action, float speed, float start, eAniamtionWrapMode wrap)
{
    AnimationCtrl& movements = m_MountAvatar->animationCtrl;
    ACTION own = ACTION(action - AVATARACTION_HORSESTAND);
    if (m_CurState == STATE_BACK)
        own = AVATARACTION_REPEL;
    else if (RoleDataManager::IsSkillAction(action) || action == AVATARACTION_HORSEPHYATT)
        own = m_CurState == STATE_RUSH ? AVATARACTION_RUN : AVATARACTION_STAND;
    if (!movements.IsAnimationPlaying(own))
        movements.PlayAnimation(own, speed, start,
                                own == AVATARACTION_REPEL ? eAniamtionWrapMode::Loop : WrapOf(own, start, wrap));
}

bool Role::IsPlayingAnim(ACTION action) const
{
    if (!m_RoleAvatar || IsHiddenModel || IsAvatarLoading())
        return true;
    if (!m_RoleAvatar->animation())
        return false;
    float speed = 1;
    return m_RoleAvatar->animationCtrl.IsAnimationPlaying(MotionNameOf(MotionOf(action, speed)));
}

float Role::GetAnimationLength(ACTION action) const
{
    if (!m_RoleAvatar)
        return 0;
    float speed = 1;
    const std::string name = MotionNameOf(MotionOf(action, speed));
    LearnMotion(name);
    return m_RoleAvatar->animationCtrl.GetAnimationLength(name);
}

void Role::StopAllAnimation()
{
    for (const NodeRef<Avatar>& avatar : {m_RoleAvatar, m_MountAvatar})
        if (avatar)
            avatar->animationCtrl.StopAllAnimation();
    for (const int part : {AVATAR_ARMET, AVATAR_WING})
        if (AvatarComponent* const worn = m_RoleAvatar ? m_RoleAvatar->GetAvatarComponent(part, false) : nullptr)
            worn->StopAllAnimation();
}

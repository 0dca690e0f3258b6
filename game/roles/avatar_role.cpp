#include "game/roles/avatar_role.h"

#include "game/models/animation_mgr.h"
#include "game/resources/resource_manager.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_records.h"
#include "game/skills/magic_manager.h"
#include "game/util/layer_util.h"

#include <utility>

using namespace protocol;
using engine::GameObject;

namespace {

constexpr const char* kTimeline = "Timeline";
// Seconds behind the entrance, by gender and job: from here on a figure's play is repeated.
constexpr float kIdleTimes[] = {20 / 3.f, 12, 16, 12, 176 / 15.f, 38 / 3.f, 16, 38 / 3.f};

} // namespace

AvatarRole::AvatarRole()
{
    CreateObj("AvatarRole", nullptr, true);
    m_RoleAvatar = Node::Make<Avatar>("Avatar", go());
}

void AvatarRole::OnDestroy()
{
    CancelLoading();
    Effects.Clear();
    if (const NodeRef<Avatar> avatar = std::exchange(m_RoleAvatar, nullptr))
        avatar->Destroy(true);
    GONode::OnDestroy();
}

// ---- Who it looks like

void AvatarRole::SetPlayerInfo(int gender, int job)
{
    if (gender == Gender() && job == Job())
        return;
    m_RoleProperty.Property[role_gender] = gender;
    m_RoleProperty.Property[role_job] = job;
    SetAnimationDirty();
}

void AvatarRole::SetModel(uint32_t body)
{
    m_RoleProperty.ClothesID = body;
    SetActive(body != 0);
    if (body == 0)
        return CancelLoading();
    m_IsHumanoid = ResourceManager::GetTypeById(body) == type_player;
    RefreshAvatar();
}

void AvatarRole::RefreshAvatar()
{
    const uint32_t body = Body();
    m_RoleAvatar->IsHumanoid = m_IsHumanoid;
    if (m_RoleAvatar->modelID == body)
        return Dress();
    const RoleDataManager& settings = RoleDataManager::Instance();
    if (settings.IsPlayerBody(body))
        m_ModelGender = body < settings.WOMEN_BODYID ? gender_male : gender_female;
    std::string id = std::to_string(body);
    if (m_IsHumanoid) // windows have finer models
        id += layer() == int(eLayer::UIChannel1) ? "_b" : "_h";
    if (id == m_Awaited)
        return;
    CancelLoading();
    m_Awaited = id;
    ResourceManager::Instance().LoadAssetAsync<GameObject>(id, {this, &AvatarRole::OnAvatarLoaded});
}

void AvatarRole::CancelLoading()
{
    if (const std::string id = std::exchange(m_Awaited, {}); !id.empty())
        ResourceManager::Instance().UnLoadAsset<GameObject>(id, {this, &AvatarRole::OnAvatarLoaded});
}

void AvatarRole::OnAvatarLoaded(std::string id, GameObject* model)
{
    m_Awaited.clear();
    if (!model)
        return;
    if (!m_RoleAvatar || !active())
        return ResourceManager::Instance().Destroy(model);
    m_RoleAvatar->SetModelObject(model);
    m_RoleAvatar->modelID = uint32_t(std::stoul(id));
    RefreshLayer();
    if (m_IsHumanoid)
        m_CurAction = Pose();
    if (HasTimeline())
        m_RoleAvatar->animationCtrl.PlayAnimation(kTimeline, 1, 0, eAniamtionWrapMode::Once);
    Dress();
}

// ---- What it wears

uint32_t* AvatarRole::Worn(int site)
{
    switch (site) {
    case site_weapon:
        return &m_RoleProperty.WeaponID;
    case site_helmet:
        return &m_RoleProperty.HelmetID;
    case site_wings:
        return &m_RoleProperty.WingsID;
    case site_shield:
        return &m_RoleProperty.ShieldID;
    default:
        return nullptr;
    }
}

uint32_t AvatarRole::Equip(int site) const
{
    const uint32_t* const worn = const_cast<AvatarRole*>(this)->Worn(site);
    return worn ? *worn : 0;
}

void AvatarRole::SetEquip(int site, uint32_t model)
{
    uint32_t* const worn = Worn(site);
    if (!worn)
        return;
    *worn = model;
    DressSite(site);
    if (site == site_weapon)
        SetCurAction(Pose());
    m_IsPlaying = PlayAnimation(m_CurAction);
}

void AvatarRole::Dress()
{
    if (m_IsHumanoid)
        for (const int site : {site_weapon, site_helmet, site_wings, site_shield})
            DressSite(site);
    UpdateModelScale();
    m_IsPlaying = PlayAnimation(m_CurAction);
}

void AvatarRole::DressSite(int site)
{
    const auto wear = [this](int part, uint32_t model, int gender = gender_null) {
        m_RoleAvatar->SetAvatarComponent(part, model, gender);
    };
    const bool isLeft = IsLeftHandWeapon();
    switch (site) {
    case site_weapon:
        wear(isLeft ? AVATAR_WEAP : AVATAR_LEFTHAND, 0);
        return wear(isLeft ? AVATAR_LEFTHAND : AVATAR_WEAP, m_RoleProperty.WeaponID);
    case site_helmet:
        return wear(AVATAR_ARMET, m_RoleProperty.HelmetID, Gender());
    case site_wings:
        return wear(AVATAR_WING, m_RoleProperty.WingsID);
    case site_shield:
        return wear(AVATAR_SHIELD, isLeft ? 0 : m_RoleProperty.ShieldID);
    default:
        return;
    }
}

void AvatarRole::SetSizes(float body, float weapon, float wings)
{
    if (m_BodySize == body && m_WeaponSize == weapon && m_WingSize == wings)
        return;
    m_BodySize = body;
    m_WeaponSize = weapon;
    m_WingSize = wings;
    UpdateModelScale();
}

void AvatarRole::UpdateModelScale()
{
    SetScale(m_BodySize);
    const auto scale = [this](int part, float factor) {
        const AvatarComponent* const component = m_RoleAvatar->GetAvatarComponent(part, false);
        if (component && component->Model() && component->Model()->Place().Scale().x != factor)
            m_RoleAvatar->SetAvatarComponentScale(part, factor);
    };
    scale(IsLeftHandWeapon() ? AVATAR_LEFTHAND : AVATAR_WEAP, m_WeaponSize);
    scale(AVATAR_WING, m_WingSize);
}

uint64_t AvatarRole::MakeEffect(uint32_t id)
{
    const auto* const cfg = dynamic_cast<const TargetMagicCfg*>(MagicCfgMgr::Instance().Get(int32_t(id)));
    if (!cfg || cfg->targetType >= eTargetMagicType::TargetPos) // nobody is aimed at here
        return 0;
    GameObject* const bone = cfg->bone.empty() ? nullptr : m_RoleAvatar->FindChildByBoneName(cfg->bone, true);
    Magic* const magic = Managers::Magic()->CreateAvatarMagic(cfg, cfg->duration, bone ? bone : go(), cfg->position);
    if (!magic)
        return 0;
    magic->IsUI = magic->IsPersistent = magic->Loop = true;
    magic->SetLayer(layer());
    return magic->MagicID;
}

// ---- What it does

void AvatarRole::Update()
{
    GONode::Update();
    m_RoleAvatar->Update();
    UpdateModelScale(); // parts come when they are loaded
    if (!Effects.IsEmpty())
        Effects.Update(*m_RoleAvatar, [this](uint32_t magic) { return MakeEffect(magic); });
    if (HasTimeline())
        UpdateTimeline();
    else if (!m_IsPlaying)
        m_IsPlaying = PlayAnimation(m_CurAction);
}

bool AvatarRole::HasTimeline() const
{
    return layer() == int(eLayer::UIChannel1) && m_RoleAvatar->animationCtrl.IsAnimationExist(kTimeline);
}

void AvatarRole::UpdateTimeline()
{
    engine::Animation* const play = m_RoleAvatar->animation();
    if (!play || play->IsPlaying(kTimeline))
        return;
    const int which = Job() + Gender() * 4 - 5;
    play->Play(kTimeline);
    play->Find(kTimeline)->time = which >= 0 && which < int(std::size(kIdleTimes)) ? kIdleTimes[which] : 0;
}

ACTION AvatarRole::Pose() const
{
    return m_RoleProperty.WeaponID ? AVATARACTION_EQUIP : AVATARACTION_EQUIP0;
}

int32_t AvatarRole::MotionJob() const
{
    return IsLeftHandWeapon() ? int32_t(job_archer) : Job();
}

void AvatarRole::SetCurAction(ACTION action)
{
    const bool isBusy = m_CurAction == AVATARACTION_DAMAGE || m_CurAction == AVATARACTION_PHYATT;
    if (action == m_CurAction || (isBusy && action != AVATARACTION_DIE && m_RoleAvatar->animation() &&
                                  m_RoleAvatar->animation()->IsPlaying() && !AnimLoop))
        return;
    m_CurAction = action;
    m_IsPlaying = PlayAnimation(action);
}

// False until the movement is there; something else may play meanwhile.
bool AvatarRole::PlayAnimation(ACTION action)
{
    engine::Animation* const body = m_RoleAvatar->animation();
    if (!body || HasTimeline())
        return bool(body);
    AnimationCtrl& movements = m_RoleAvatar->animationCtrl;
    const auto wrap = AnimLoop ? eAniamtionWrapMode::Loop : eAniamtionWrapMode::Once;
    if (m_IsHumanoid && m_ModelGender && Job()) {
        const std::string& id = RoleDataManager::Instance().MotionId(AVATAR_BODY, m_ModelGender, action, MotionJob());
        if (!id.empty()) {
            if (!movements.IsAnimationExist(id))
                if (const auto clip = AnimationMgr::Instance().GetAnimationClip(id))
                    body->AddClip(clip, id);
            if (movements.PlayAnimation(id, AnimSpeed, 0, wrap)) {
                PlayAvatarPartAnimation(AVATARACTION_STAND);
                return true;
            }
        }
    }
    if (RoleDataManager::IsSkillAction(action) && !movements.IsAnimationExist(action))
        action = AVATARACTION_PHYATT;
    if (movements.PlayAnimation(action, AnimSpeed, 0, wrap))
        return true;
    if (!movements.IsAnimationPlaying(AVATARACTION_STAND))
        movements.PlayAnimation(AVATARACTION_STAND, AnimSpeed, 0, wrap);
    return false;
}

void AvatarRole::PlayAvatarPartAnimation(ACTION action)
{
    if (AvatarComponent* const hair = m_RoleAvatar->GetAvatarComponent(AVATAR_ARMET, false))
        hair->PlayAnimation(RoleDataManager::Instance().MotionId(AVATAR_ARMET, m_ModelGender, action, Job()),
                            AnimSpeed);
    if (AvatarComponent* const wings = m_RoleAvatar->GetAvatarComponent(AVATAR_WING, false))
        wings->PlayAnimation(AnimationType::GetName(AVATARACTION_STAND), 1);
}

/*
 * Runs one effect from its making to its end. Create takes a waiting effect from the MagicCache or
 * makes a new one, Init places it and starts its clock and sound, and the first Update loads the
 * model by an id cut from the name. From then on Update moves the clock, shows, hides and ends the
 * effect, while LateUpdate turns it, hangs it on its bone and moves it. What belongs to one use
 * lies in MagicUse, which OnRestart wipes before Init fills it again.
 */
#include "game/skills/magic.h"

#include "game/base/timer_manager.h"
#include "game/resources/resource_manager.h"
#include "game/scene/main_camera.h"
#include "game/scene/scene_expand_util.h"
#include "game/scene/scene_player.h"
#include "game/scene/sound_manager.h"
#include "game/session/cloud_mode.h"
#include "game/skills/magic_cache.h"
#include "game/util/obj_util.h"

#include "engine/core/clock.h"
#include "engine/world/animation.h"
#include "engine/world/particles.h"

#include <glm/geometric.hpp>

#include <algorithm>

using engine::Clock;
using engine::GameObject;

namespace {

constexpr size_t kIdLength = 10;
constexpr float kBoneSearch = 10; // seconds until an effect gives up

uint64_t s_nextId = 1; // 0 is no effect

GameObject* FindBone(const SkillRole& role, const TargetMagicCfg& cfg)
{
    const Avatar* const mount = role.MountAvatar();
    const bool onMount = cfg.mountBone && role.RoleOnHorse() && mount && mount->active();
    const Avatar* const avatar = onMount ? mount : role.RoleAvatar();
    return avatar && !cfg.bone.empty() ? avatar->FindChildByBoneName(cfg.bone, true) : nullptr;
}

} // namespace

Magic::Magic()
{
    CreateObj("New Magic");
}

// ---- Making

NodeRef<Magic> Magic::Create(CfgPtr cfg, float duration, GameObject* parent, const glm::vec3& position)
{
    if (!cfg || CloudMode::CloudUnRenderImages)
        return nullptr;
    // Only plain effects are asked for, since the cache keeps a stack for each class. What comes
    // out was restarted by Take, so Init finds the fields at their defaults.
    NodeRef<Magic> magic = cfg->CanRecycle() ? MagicCache::The().Take<Magic>(cfg->id) : nullptr;
    if (!magic)
        magic = Make<Magic>();
    if (magic->Init(std::move(cfg), duration, parent, position))
        return magic;
    magic->Destroy();
    return nullptr;
}

NodeRef<Magic> Magic::Create(std::string_view prefab, float duration, GameObject* parent, const glm::vec3& position)
{
    if (prefab.empty())
        return nullptr;
    const NodeRef<Magic> magic = Make<Magic>();
    magic->Init(prefab, duration, parent, position);
    return magic;
}

bool Magic::Init(CfgPtr cfg, float duration, GameObject* parent, const glm::vec3& position)
{
    Cfg = std::move(cfg);
    return Cfg && Init(Cfg->prefab, duration, parent, position);
}

bool Magic::Init(std::string_view prefab, float duration, GameObject* parent, const glm::vec3& position)
{
    if (prefab.empty())
        return false;
    // The name becomes the file without folder and ending: "fx/hit1234567890.prefab" gives
    // "hit1234567890", whose last ten characters OnStart reads as the id. Without a slash npos + 1
    // is 0 and the whole text is taken.
    const std::string_view file = prefab.substr(prefab.find_last_of('/') + 1);
    SetName(file.substr(0, file.find('.')));
    IdentityTransform();
    SetParentGO(parent);
    if (!parent && go())
        go()->KeepAcrossScenes();
    Duration = duration;
    // A fresh number for each use, so that one remembered from an earlier use no longer finds this
    // object. PlayMagicSound passes it on, so it must be set before.
    MagicID = s_nextId++;
    m_StartTime = Clock::GameTime();
    m_OriginPos = position;
    SetLocalPosition(position);
    m_IsShown = !Cfg || Cfg->delay <= 0;
    SetActive(m_IsShown);
    PlayMagicSound();
    return true;
}

void Magic::PlayMagicSound()
{
    SoundManager* const sounds = Managers::Sound();
    if (!Cfg || Cfg->m_SoundName.empty() || !sounds)
        return;
    static SoundPlayD request{.Flag = SoundPlayD::HasUserData, .nType = SOUNDTYPE_3D}; // keeps room for names
    request.EventFullName = Cfg->m_SoundName;
    request.Pos = Position();
    request.Loop = Cfg->m_SoundLoop;
    request.UserData = uint32_t(MagicID);
    m_nSoundID = Cfg->m_SoundDelayTime < 1
                     ? sounds->Play(request, SOUNDEFFECTTYPE_3D_ESE)
                     : sounds->AddDelaySound(request, SOUNDEFFECTTYPE_3D_SSE, uint32_t(Cfg->m_SoundDelayTime));
}

NodeRef<Magic> Magic::CreateTarget(const std::shared_ptr<const TargetMagicCfg>& cfg, SkillRole* role,
                                   const glm::vec3& point)
{
    if (!cfg)
        return nullptr;
    using enum eTargetMagicType;
    const auto atPoint = [&] { return Create(cfg, cfg->duration, nullptr, point + cfg->position); };
    if (cfg->targetType == WorldPos)
        return atPoint();
    if (!role && cfg->targetType != TargetPos)
        return nullptr;
    GameObject* const bone = role && !role->IsItem() ? FindBone(*role, *cfg) : nullptr;
    GameObject* const anchor = bone ? bone : role ? role->go() : nullptr;

    NodeRef<Magic> magic;
    switch (cfg->targetType) {
    case BindBone:
        magic = Create(cfg, cfg->duration, anchor, cfg->position);
        break;
    case BonePos: {
        if (!anchor)
            return nullptr;
        const engine::Transform& place = anchor->Place();
        // The offset turns with the anchor, but the effect gets no parent: it stays where the
        // anchor was at this moment. TargetId isn't set on this way out.
        magic = Create(cfg, cfg->duration, nullptr, glm::vec3(place.ToWorld() * glm::vec4(cfg->position, 1)));
        if (!magic)
            return nullptr;
        // With rotateY only the heading is kept and a tilt of the bone is dropped: a forward of
        // (1, 0, 0) gives atan2(1, 0), a quarter turn about the y axis.
        const glm::vec3 forward = place.Forward();
        magic->SetLocalRotation(cfg->rotateY ? glm::angleAxis(std::atan2(forward.x, forward.z), glm::vec3(0, 1, 0))
                                             : place.WorldRotation());
        return magic;
    }
    case BonePosInRole:
        if (!anchor)
            return nullptr;
        magic = Create(cfg, cfg->duration, role->go(), glm::vec3(0));
        if (magic)
            magic->SetWorldPosition(anchor->Place().WorldPosition() + cfg->position);
        break;
    case TargetPos:
    case FollowTargetPos:
        magic = atPoint();
        if (magic && cfg->targetType == FollowTargetPos)
            magic->FollowTarget = role;
        break;
    default:
        return nullptr;
    }
    if (magic && role)
        magic->TargetId = role->GetID();
    return magic;
}

void Magic::OnRestart()
{
    // Must come before the reset below, because UpdateScaleSpeed needs the old m_LastSpeed to undo
    // the last use: after Speed 2 the particles are multiplied by 1 / 2 and have their own speed
    // again.
    Speed = 1; // for its model, which stays
    UpdateScaleSpeed();
    static_cast<MagicUse&>(*this) = {};
    SetLayer(0);
    // Backwards, and with the count asked again, because destroying one child may take others with
    // it.
    for (size_t i = go() ? go()->ChildCount() : 0; i-- > 0;) // what others hung onto it
        if (i < go()->ChildCount() && go()->Child(i) != Model())
            go()->Child(i)->DestroyNow();
    ModelObj::OnRestart();
}

// ---- Life

bool Magic::OnStart()
{
    const std::string name = this->name();
    if (name.size() < kIdLength) {
        LogError("Magic物件不存在编号！{}", name);
        return false;
    }
    const std::string id = name.substr(name.size() - kIdLength);
    if (ResourceManager::GetAssetName(id, ResourceKind::Object).empty())
        return false;
    // With the model still there nothing gets loaded, so OnModelPrepared has to be called from
    // here.
    if (IsDone() && ModelID() == id) { // from its last use
        engine::ParticleSystem::ReplayAll(*Model());
        OnModelPrepared();
    } else {
        LoadModel(id);
    }
    return !isEnded();
}

void Magic::OnModelPrepared()
{
    // A duration of 0 asks the model for its length and whether it loops. With a duration given,
    // Loop stays as it was set, so a looping model can end on time too.
    if (Duration == 0) {
        Duration = ObjUtil::CalcDuration(Model());
        Loop = ObjUtil::CalcLoop(Model());
    }
    UpdateScaleSpeed();
    if (const TargetMagicCfg* const target = Target())
        UpdateTargetMagicBone(*target);
}

void Magic::UpdateScaleSpeed()
{
    if (!IsDone())
        return;
    // Animations take Speed as it is. Particle systems have speeds of their own, so those are
    // multiplied by the ratio to the last value: a system at 1.5 goes to 3 at Speed 2, and back to
    // 1.5 at Speed 1.
    if (Speed != m_LastSpeed) {
        static std::vector<engine::Animation*> animations;
        animations.clear();
        go()->GetAll(animations);
        for (engine::Animation* const animation : animations)
            animation->speed = Speed;
        static std::vector<engine::ParticleSystem*> particles; // each effect asks
        particles.clear();
        go()->GetAll(particles);
        for (engine::ParticleSystem* const system : particles)
            system->playbackSpeed *= Speed / m_LastSpeed;
        m_LastSpeed = Speed;
    }
    // m_Scale is in hundredths: 150 with an EffectScale of 2 gives 3. Zero or less counts as 100.
    const float scale = EffectScale * (Cfg && Cfg->m_Scale > 0 ? float(Cfg->m_Scale) / 100 : 1.f);
    if (scale != m_LastScale)
        SetLocalScale(glm::vec3(m_LastScale = scale));
}

float Magic::CalcDuration() const
{
    return Duration > 0 ? Duration : ObjUtil::CalcDuration(go());
}

void Magic::Update()
{
    // Keeps the object alive through this call, even if ending it drops the other references.
    const NodeRef<Magic> self(this);
    if (isNotStarted()) {
        m_Stage = Running;
        if (!OnStart())
            return End();
    }
    if (!isRunning())
        return;
    if (!go())
        return End();
    if (m_nSoundID)
        Managers::Sound()->UpdateSoundPos(m_nSoundID, Position());
    lastTime = currentTime;
    // Negative while the delay runs, which shrinks with the speed: 1 second at Speed 2 is over
    // after 0.5.
    currentTime = float(Clock::GameTime() - m_StartTime) - (Cfg && Cfg->delay > 0 ? Cfg->delay / Speed : 0);
    UpdateActive();
    // Time ends nothing before the model is there, though the clock runs on while it loads.
    // LifeCycle is in plain seconds and holds for loops too; a Duration of 3 at Speed 2 ends after
    // 1.5.
    if (IsDone() && ((LifeCycle > 0 && currentTime > LifeCycle) || (!Loop && currentTime > Duration / Speed)))
        return End();
    if (currentTime >= 0 && !OnUpdate())
        End();
}

bool Magic::IsDue() const
{
    return EventStartTime > 0 ? EventStartTime < Clock::GameTime() : !Cfg || Cfg->delay <= 0 || currentTime >= 0;
}

// Only changes count: others may hide it too.
void Magic::UpdateActive()
{
    const bool isShown = IsDue() && !m_WaitsForBone;
    if (std::exchange(m_IsShown, isShown) == isShown)
        return;
    SetActive(isShown);
    const TargetMagicCfg* const target = Target();
    // The role may have walked on during the delay, so the effect is put at its present place in
    // the moment it appears.
    if (isShown && TargetId && target && target->targetType == eTargetMagicType::TargetPos)
        if (const SkillRole* const role = SkillRole::Find(TargetId))
            SetPosition(role->GetPosition() + target->position);
}

void Magic::LateUpdate()
{
    if (!go() || !isRunning())
        return;
    // It looks along the line from the player to the camera, not at the camera itself, so that
    // such effects face the same way wherever they stand. With the player at (0, 0, 0) and the
    // camera at (0, 8, -6), one at (5, 0, 5) looks at (5, 8, -1).
    if (LookAtCamera)
        if (const ScenePlayer* const player = ScenePlayer::Self(); player && MainCamera::Current())
            go()->Place().LookAt(Position() + MainCamera::Current()->Position() - player->ScenePosition());
    const TargetMagicCfg* const target = Target();
    if (target)
        UpdateTargetMagicBone(*target);
    if (m_MoveSpeed > 0 && IsDone())
        UpdateTravel();
    if (target && isRunning())
        UpdateTargetPlace(*target);
}

void Magic::OnEnd()
{
    ModelObj::OnEnd();
    StopMagicSound();
    if (Cfg && !Cfg->CanRecycle())
        DestroyModel();
}

void Magic::OnDestroy()
{
    ModelObj::OnDestroy();
    StopMagicSound();
}

// A loop plays to the end of its round.
void Magic::StopMagicSound()
{
    // Cleared first, so that OnDestroy after OnEnd finds nothing left to stop.
    const int32_t sound = std::exchange(m_nSoundID, 0);
    if (!sound || !Managers::Sound())
        return;
    if (Cfg && Cfg->m_SoundLoop)
        Managers::Sound()->SetLoop(sound, false);
    else
        Managers::Sound()->Stop(sound);
}

// ---- Where it is

void Magic::UpdateTargetMagicBone(const TargetMagicCfg& cfg)
{
    using enum eTargetMagicType;
    if (m_FindBone)
        return;
    if (cfg.targetType == BonePos || cfg.targetType == WorldPos || cfg.bone.empty()) {
        m_FindBone = true;
        return;
    }
    const SkillRole* const role = SkillRole::Find(TargetId);
    const Avatar* const avatar = role ? role->RoleAvatar() : nullptr;
    // Hides the effect, through UpdateActive, until the bone is found. A body that is missing,
    // loading or hidden returns before the timer, so waiting for it doesn't count as searching.
    m_WaitsForBone = true;
    if (!avatar || role->IsAvatarLoading() || !avatar->active())
        return UpdateActive();
    GameObject* const bone = FindBone(*role, cfg);
    SetParentGO(bone);
    m_FindBone = bone;
    m_WaitsForBone = !bone;
    UpdateActive();
    if (bone)
        return;
    // Starts with the first failed search on a loaded body; later failures end the effect once
    // more than kBoneSearch seconds have passed.
    if (m_FindBoneTimer == 0)
        m_FindBoneTimer = Clock::GameTime();
    else if (Clock::GameTime() - m_FindBoneTimer > kBoneSearch)
        End();
}

void Magic::SetTargetLoading()
{
    const TargetMagicCfg* const target = Target();
    if (!parentGO() || !TargetId || !target || target->bone.empty())
        return;
    // Off the old body and with the search open again, the effect looks for its bone anew in the
    // next LateUpdate.
    SetParentGO(nullptr);
    m_FindBone = false;
    m_FindBoneTimer = 0;
}

void Magic::UpdateTargetPlace(const TargetMagicCfg& cfg)
{
    const SkillRole* const role = FollowTarget.Get();
    const Avatar* const avatar = role ? role->RoleAvatar() : nullptr;
    if (!role && cfg.targetType == eTargetMagicType::FollowTargetPos && !IsUI)
        return End();
    if (!avatar) {
        if (!m_AutoHeight)
            SetHigh(m_OffsetY + m_OriginPos.y);
        return;
    }
    glm::vec3 place = avatar->Position() + cfg.position;
    if (const Avatar* const mount = role->MountAvatar(); mount && role->RoleOnHorse())
        place.y = cfg.mountBone ? avatar->Position().y : m_OffsetY + mount->Position().y;
    SetPosition(place);
}

void Magic::SetTracePoint(const glm::vec3& from, const glm::vec3& to, int32_t speed)
{
    const glm::vec3 way = to - from;
    // Normalizing a zero vector would give NaN, so equal points give no direction and no speed.
    m_MoveDir = way == glm::vec3(0) ? way : glm::normalize(way);
    m_MoveSpeed = m_MoveDir == glm::vec3(0) ? 0.f : float(speed) / 1000;
    m_MoveEndPos = to;
}

void Magic::UpdateTravel()
{
    const glm::vec3 place = LocalPosition(), left(m_MoveEndPos.x - place.x, 0, m_MoveEndPos.z - place.z);
    const float step = m_MoveSpeed * float(Clock::GameFrameTime());
    // Only x and z count here. A step that would reach or pass the end is replaced by the end
    // itself, and the speed of 0 stops the travel.
    if (step >= glm::length(left)) {
        SetLocalPosition({m_MoveEndPos.x, place.y, m_MoveEndPos.z});
        m_MoveSpeed = 0;
    } else {
        SetLocalPosition({place.x + m_MoveDir.x * step, place.y, place.z + m_MoveDir.z * step});
    }
    if (m_AutoHeight)
        UpdateHeight();
}

void Magic::SetAutoHeight(bool on)
{
    m_AutoHeight = on;
    UpdateHeight();
}

void Magic::UpdateHeight()
{
    glm::vec3 place = LocalPosition();
    // Searched from a fixed height, whatever the present one is. place is a copy, so a miss leaves
    // the effect where it was.
    place.y = 1000;
    if (!m_AutoHeight || !SceneExpandUtil::RaycastTerrain(place, 2000))
        return;
    SetLocalPosition(place);
    m_OriginPos.y = place.y;
}

GameObject* Magic::GetParticleSystemByName(std::string_view name) const
{
    std::vector<engine::ParticleSystem*> systems;
    if (go())
        go()->GetAll(systems);
    const auto found = std::ranges::find_if(systems, [&](const engine::ParticleSystem* system) {
        return system->Owner().IsActiveInTree() && system->Owner().Name() == name;
    });
    return found == systems.end() ? nullptr : &(*found)->Owner();
}

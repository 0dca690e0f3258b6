/*
 * Owns the living effects in m_Magices and leads them through each frame. The making methods find
 * a configuration, let the effect's class build from it and pass the result through Add, so
 * callers get plain pointers while the list keeps the effect alive. OnUpdate runs the effects and
 * drops ended and surplus ones; DestroyMagic hands them to the MagicCache or destroys them. Map
 * regions, scene loader and bundle module reach this through the functions filled in below.
 */
#include "game/skills/magic_manager.h"

#include "game/resources/bundle_module.h"
#include "game/scene/map_regions.h"
#include "game/scene/scene_loader.h"
#include "game/skills/magic_cache.h"

#include "engine/world/scenery.h"

#include <algorithm>
#include <cmath>

using engine::GameObject;

GAME_CLASS(Manager, MagicManager)

namespace {

const bool s_height = SceneLoader::UpdateMagicHeight.Fill([] {
    if (MagicManager* const magices = Managers::Magic())
        magices->UpdateHeight();
});
// The outlines of safe areas and the like.
const bool s_place = MapRegions::PlaceEffect.Fill([](uint32_t magic, const glm::vec3& position, float turn) {
    return Managers::Magic()->AddMagicToPoint(int32_t(magic), position, turn);
});
const bool s_destroy = MapRegions::DestroyEffect.Fill([](uint64_t number) { Managers::Magic()->DestroyMagic(number); });
const bool s_active = MapRegions::SetEffectActive.Fill([](uint64_t number, bool active) {
    if (Magic* const magic = Managers::Magic()->GetMagicByID(number))
        magic->SetActive(active);
});
const bool s_cache = BundleModule::ClearMagicCache.Fill([] { MagicCache::The().Clear(); });

template <class T>
std::shared_ptr<const T> ConfigOf(int32_t id)
{
    // A row of another kind fails the cast and becomes an empty pointer, from which nothing is
    // made. The pointer doesn't own the row.
    return Magic::Shared(dynamic_cast<const T*>(MagicCfgMgr::Instance().Get(id)));
}

// What is over in a moment, and silent, isn't made where nobody would see it: a full square is full of blows.
bool IsMissed(const TargetMagicCfg& cfg, const SkillRole* role, const glm::vec3& point)
{
    constexpr float kMoment = 3, kReach = 4; // seconds; metres
    using enum eTargetMagicType;
    const bool isAtPoint = !role || cfg.targetType == WorldPos || cfg.targetType == TargetPos;
    // A duration of 0 means the model's own length, which isn't known yet, so such effects are
    // made in any case. A silent one of 2 seconds is left out when its surroundings weren't seen.
    return cfg.duration > 0 && cfg.duration <= kMoment && cfg.m_SoundName.empty() &&
           !engine::Scenery::WasSeen({isAtPoint ? point + cfg.position : role->GetPosition(), kReach});
}

} // namespace

// ---- Making

template <class T>
T* MagicManager::Add(const NodeRef<T>& magic, bool persistent)
{
    if (!magic)
        return nullptr;
    magic->IsPersistent = persistent;
    m_Magices.push_back(magic);
    return magic.Get();
}

Magic* MagicManager::CreateMagic(int32_t id, float duration, GameObject* parent, const glm::vec3& position)
{
    return Add(Magic::Create(ConfigOf<MagicCfg>(id), duration, parent, position), true);
}

Magic* MagicManager::CreateMagic(std::string_view prefab, float duration, GameObject* parent, const glm::vec3& position)
{
    return Add(Magic::Create(prefab, duration, parent, position), true);
}

Magic* MagicManager::CreateAvatarMagic(const MagicCfg* cfg, float duration, GameObject* parent,
                                       const glm::vec3& position)
{
    return Add(Magic::Create(Magic::Shared(cfg), duration, parent, position));
}

Magic* MagicManager::CreateTargetMagic(int32_t id, SkillRole* role, const glm::vec3& point)
{
    return CreateTargetMagic(ConfigOf<TargetMagicCfg>(id), role, point);
}

Magic* MagicManager::CreateTargetMagic(const std::shared_ptr<const TargetMagicCfg>& cfg, SkillRole* role,
                                       const glm::vec3& point)
{
    return cfg && IsMissed(*cfg, role, point) ? nullptr : Add(Magic::CreateTarget(cfg, role, point));
}

BulletMagic* MagicManager::CreateBulletMagic(const std::shared_ptr<const BulletMagicCfg>& cfg, SkillRole* start,
                                             SkillRole* end, const glm::vec3& point)
{
    return Add(BulletMagic::Create(cfg, start, end, point));
}

PathMagic* MagicManager::CreatePathMagic(const PathMagicCfg* cfg, int32_t pathIndex, SkillRole* start)
{
    return Add(PathMagic::Create(Magic::Shared(cfg), pathIndex, start));
}

ChainMagic* MagicManager::CreateChainMagic(const ChainMagicCfg* cfg, SkillRole* start, SkillRole* end)
{
    return Add(ChainMagic::Create(Magic::Shared(cfg), start, end));
}

Magic* MagicManager::AddMagicToRole(int32_t id, SkillRole* role)
{
    Magic* const magic = role ? CreateTargetMagic(id, role, role->GetPosition()) : nullptr;
    if (magic) {
        magic->IsPersistent = true;
        role->SetBindMagic(magic);
    }
    return magic;
}

uint64_t MagicManager::AddMagicToPoint(int32_t id, const glm::vec3& point)
{
    const Magic* const magic = CreateMagic(id, 0, nullptr, point);
    return magic ? magic->MagicID : 0;
}

uint64_t MagicManager::AddMagicToPoint(int32_t id, const glm::vec3& point, float angle)
{
    Magic* const magic = CreateMagic(id, 0, nullptr, point);
    if (!magic)
        return 0;
    magic->SetRotation(0, angle, 0);
    magic->SetAutoHeight(true);
    return magic->MagicID;
}

Magic* MagicManager::AddMagicFromPointAToB(int32_t id, const glm::vec3& from, const glm::vec3& to, int32_t speed)
{
    Magic* const magic = CreateMagic(id, 0, nullptr, from);
    if (magic) {
        magic->SetTracePoint(from, to, speed);
        // With this on, UpdateTravel looks for the ground after each step, so the effect follows
        // the terrain between the two points.
        magic->SetAutoHeight(true);
    }
    return magic;
}

// ---- Ending

void MagicManager::DestroyMagic(Magic* one)
{
    const auto found = std::ranges::find_if(m_Magices, [one](const auto& magic) { return magic == one; });
    if (!one || found == m_Magices.end())
        return;
    // Taken out of the list before anything else, so that whatever End sets off finds the list in
    // order and can't destroy this one a second time. The local reference keeps it alive
    // meanwhile.
    const NodeRef<Magic> magic = std::move(*found);
    m_Magices.erase(found);
    if (magic->Cfg && magic->Cfg->CanRecycle() && magic->go() && !magic->IsUI) { // those have another layer
        // Ending comes before Give, so that the sound is stopped and no running effect waits in
        // the cache.
        if (!magic->isEnded())
            magic->End();
        MagicCache::The().Give(magic);
    } else {
        magic->Destroy();
    }
}

void MagicManager::DelMagicFromPoint(int32_t id, float x, float z)
{
    const auto found = std::ranges::find_if(m_Magices, [&](const NodeRef<Magic>& magic) {
        const glm::vec3 place = magic->GetPosition();
        // The height is left out, since the ground may have changed it. 10.05 matches 10 and 10.2
        // doesn't; of several that match, only the first in the list goes.
        return magic->Cfg && magic->Cfg->id == id && std::abs(place.x - x) < 0.1f && std::abs(place.z - z) < 0.1f;
    });
    if (found != m_Magices.end())
        DestroyMagic(found->Get());
}

void MagicManager::DelMagicFromRole(int32_t id, uint64_t role)
{
    const auto found = std::ranges::find_if(m_Magices, [&](const NodeRef<Magic>& magic) {
        return magic->Cfg && magic->Cfg->id == id && magic->TargetId == role;
    });
    if (found != m_Magices.end())
        DestroyMagic(found->Get());
}

// Those in windows end with them.
void MagicManager::DestroyAllMagices()
{
    // Numbers are gathered first, because DestroyMagic erases from the list and would break a loop
    // over it.
    std::vector<uint64_t> ofTheWorld;
    for (const NodeRef<Magic>& magic : m_Magices)
        if (!magic->IsUI)
            ofTheWorld.push_back(magic->MagicID);
    for (const uint64_t id : ofTheWorld)
        DestroyMagic(id);
}

// ---- Frames

// From the newest to the oldest, so that those go of which there are too many. Any effect may end others.
void MagicManager::OnUpdate()
{
    // Counts only effects that aren't persistent. As the newest come first, the oldest are those
    // found beyond m_MagicMaxNum.
    size_t kept = 0;
    for (size_t i = m_Magices.size(); i-- > 0;) {
        // Effects updated before this one may have ended others and shortened the list. The
        // reference taken next keeps this one alive should its own Update remove it from the list.
        if (i >= m_Magices.size())
            continue;
        const NodeRef<Magic> magic = m_Magices[i];
        if (magic->go())
            magic->Update();
        if (!magic->go() || magic->isEnded() || (kept > m_MagicMaxNum && !magic->IsPersistent))
            DestroyMagic(magic.Get());
        else
            kept += !magic->IsPersistent;
    }
}

void MagicManager::OnLateUpdate()
{
    for (size_t i = m_Magices.size(); i-- > 0;)
        if (i < m_Magices.size())
            m_Magices[i]->LateUpdate();
    // Called in each frame, but Trim itself acts only when more than a second has passed.
    MagicCache::The().Trim();
}

// ---- Asking

Magic* MagicManager::GetMagicByID(uint64_t number) const
{
    const auto found = std::ranges::find_if(m_Magices, [&](const auto& magic) { return magic->MagicID == number; });
    // 0 is what AddMagicToPoint answers when nothing was made, so it must not find an effect.
    return number == 0 || found == m_Magices.end() ? nullptr : found->Get();
}

Magic* MagicManager::FindMagicByObj(const GameObject* object) const
{
    // Climbs from the object through its parents, so that any part of an effect's tree finds it. A
    // null object finds none.
    const auto owns = [object](const NodeRef<Magic>& magic) {
        const GameObject* above = object;
        while (above && above != magic->go())
            above = above->Parent();
        return above != nullptr;
    };
    const auto found = std::ranges::find_if(m_Magices, owns);
    return found == m_Magices.end() ? nullptr : found->Get();
}

bool MagicManager::Exist(const Magic* one) const
{
    // Only compares the address. An effect that waits in the cache counts as gone; once taken out
    // again it has the same address but a new MagicID, so only the number tells two uses apart.
    return std::ranges::any_of(m_Magices, [one](const auto& magic) { return magic == one; });
}

void MagicManager::UpdateHeight()
{
    for (const NodeRef<Magic>& magic : m_Magices)
        magic->UpdateHeight();
}

void MagicManager::SetTargetLoading(uint64_t role)
{
    // Goes by TargetId, which CreateTarget leaves at 0 for WorldPos and BonePos, so effects
    // standing free in the world aren't touched by a change of body.
    for (const NodeRef<Magic>& magic : m_Magices)
        if (magic->TargetId == role)
            magic->SetTargetLoading();
}

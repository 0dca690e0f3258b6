#include "game/models/animation_mgr.h"

#include "game/resources/resource_manager.h"

std::shared_ptr<engine::AnimationClip> AnimationMgr::GetAnimationClip(std::string_view name)
{
    const auto known = m_CacheAnimationList.find(name);
    if (known != m_CacheAnimationList.end())
        return known->second;
    std::shared_ptr<engine::AnimationClip> clip = ResourceManager::Instance().LoadAsset<engine::AnimationClip>(name);
    if (clip)
        m_CacheAnimationList.emplace(name, clip);
    return clip;
}

// Movements by their ids, loaded once and shared by all models that play them. A model that is done with one drops only
// its own share. Main thread only.
#pragma once

#include "game/base/singleton.h"

#include "engine/world/animation_clip.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>

class AnimationMgr : public Singleton<AnimationMgr> {
public:
    // Loads it at once when it isn't there yet; none when that fails.
    std::shared_ptr<engine::AnimationClip> GetAnimationClip(std::string_view name);

private:
    std::map<std::string, std::shared_ptr<engine::AnimationClip>, std::less<>> m_CacheAnimationList;
};

// On body and mount models: what their movements set off, steps and effects. Main thread only.
#pragma once

#include "game/base/door.h"
#include "game/scene/tile.h"

#include "engine/core/behaviour.h"

#include <cstdint>
#include <functional>
#include <vector>

class AnimationScript : public engine::Behaviour {
public:
    void ResetParam(); // for another role's use; where it is and whom effects go to stay
    void SetSoundPosition(const glm::vec3& position) { m_SoundPosition = position; }
    void SetSoundTile(Tile tile) { m_SoundTile = tile; }
    void SetOnHorse(bool onHorse) { m_OnHorse = onHorse; }
    // Gives an effect to the role; does nothing for one that is dead.
    void SetMagicTarget(std::function<void(int32_t magicId)> target) { m_MagicTarget = std::move(target); }

    // The sound of a step onto that tile; answers its id, 0 when the ground is silent or there is no map.
    static inline Door<int32_t(const char* sound, Tile tile, const glm::vec3& position)> PlayStep{
        "steps that sound by their ground"};
    static inline Door<bool(int32_t sound)> IsStepPlaying{"whether a step still sounds"};

    // Called by the movements' events.
    void PlaySound(int32_t key); // a step; the last digit 1 is a run
    void PlayEffect(int32_t magicId);

    void OnWake() override;
    void OnFrame() override;

private:
    static constexpr size_t kMostSteps = 3; // that sound at once

    glm::vec3 m_SoundPosition{0};
    Tile m_SoundTile = Tile::invalid;
    bool m_OnHorse = false;
    std::function<void(int32_t)> m_MagicTarget;
    std::vector<int32_t> m_PlaySoundList;
};

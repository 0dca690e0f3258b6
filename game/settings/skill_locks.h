// Groups of skills that keep their target until it is gone, as the scripts form them: each is turned as one.
#pragma once

#include "game/base/door.h"

#include <cstdint>
#include <optional>

class SkillLocks {
public:
    // Below 0 turns each skill of the group to the other side. False when there is no such group. Saved.
    static bool SetSkillLockTargetSetting(int group, int value);
    // As its first known skill has it; none for a group without one.
    static std::optional<bool> Get(int group);

    // The skill no longer keeps its target, so it isn't ready for that one either.
    static inline Door<void(uint32_t skill)> ChangePrepareSkill{"the skill that is ready to be used"};
};

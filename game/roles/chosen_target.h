// The player takes another target from the list around him.
#pragma once

#include "game/base/door.h"

struct ChosenTarget {
    // What he does to the one before ends.
    static inline Door<void()> StopCommand{"what ends when the player chooses another target"};
};

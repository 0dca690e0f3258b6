// Some maps keep their scenery for the player's return. Whoever looks for a fault may do without.
#pragma once

struct SceneCache {
    static inline bool isOn = true;
};

// Layers that cameras select, and their masks.
#pragma once

#include <initializer_list>

enum class eLayer {
    Default = 0,
    TransparentFX = 1,
    IgnoreRaycast = 2,
    Water = 4,
    UI = 5,
    PlayerSelf = 16,
    Player = 18,
    Corpse = 19,
    Role = 20,
    Terrain = 21,
    SceneObj = 22,
    UIChannel1 = 23,
    Effects = 24,
    RolePreview = 25,
    SceneObjRealTime = 26,
    UIChannel2 = 27,
    ShadowReceiver = 28,
    UIChannel3 = 29,
};

class LayerUtil {
public:
    static constexpr int LayerToMask(int layer) { return int(1u << (unsigned(layer) % 32)); }
    static constexpr int LayerToMask(eLayer layer) { return LayerToMask(int(layer)); }
    static constexpr int LayerToMask(std::initializer_list<eLayer> layers)
    {
        int mask = 0;
        for (eLayer layer : layers)
            mask |= LayerToMask(layer);
        return mask;
    }
    static constexpr bool IsUserLayer(int layer) { return layer > 7; }

    static constexpr int DEFAULT_MASK = 1;
    static constexpr int TERRAIN_MASK = 1 << 21;
    static constexpr int MAIN_CAMERA_OFF_MASK = 1 << 5;
};

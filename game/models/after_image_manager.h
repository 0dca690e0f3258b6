// The trail of a role that rushes: copies of it that stay behind and fade. Main thread only.
#pragma once

#include "game/base/singleton.h"
#include "game/framework/go_node.h"

#include "engine/gfx/material.h"
#include "engine/world/scenery.h"

#include <memory>
#include <unordered_map>
#include <vector>

class AfterImageManager : public Singleton<AfterImageManager> {
public:
    static inline float Alpha = 1;           // of a new copy
    static inline float FadeInterval = 0.1f; // seconds between two copies of a role; the role keeps to it
    static constexpr float FadeTime = 0.5f;  // seconds

    // Copies it as it stands now.
    void CreateImage(const GONode& role);
    // In each frame.
    void Update();
    // The rush is over.
    void RemoveImageData(const GONode& role);
    // The role goes.
    void RemoveImage(const GONode& role);
    size_t CountOf(const GONode& role) const;

private:
    struct Shape {
        std::shared_ptr<const engine::FrozenModel> model;
        std::shared_ptr<engine::Material> material;
    };
    struct AfterImageData {
        double endTime;
        std::vector<Shape> shapes;
    };
    std::unordered_map<uint32_t, std::vector<AfterImageData>> m_RoleAfterImageList; // by the role's instance id
};

// Draws what is in the world for each camera. For the rooms' own use: everyone else has renderers, particles and
// Scenery::Draw.
#pragma once

#include "engine/gfx/surface.h"
#include "engine/world/model_renderer.h"

#include <memory>

namespace engine {

class WorldPainter {
public:
    // The world takes part in the frame as long as anyone holds this.
    static std::shared_ptr<void> Part();

    static void Add(const std::shared_ptr<const FrozenModel>& model, const std::shared_ptr<Material>& material,
                    int layer);
    static bool WasSeen(const Sphere& sphere);
    // How many slots of renderers the cameras of the last picture drew.
    static size_t DrawnCount();
};

} // namespace engine

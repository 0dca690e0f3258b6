// Particles, lines and trails: flat things that turn to the camera. For the painter's own use.
#pragma once

#include "engine/gfx/camera.h"
#include "engine/world/frustum.h"
#include "engine/world/pencil.h"

namespace engine {

// Over all that the camera has drawn so far.
void DrawSprites(Pencil& pencil, const Camera& camera, const Frustum& frustum);

} // namespace engine

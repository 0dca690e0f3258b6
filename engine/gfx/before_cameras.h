// What a camera's picture needs in targets of their own: shadows, say. A phone writes a target back each time that it
// is left, so they are drawn before the camera's own is begun.
#pragma once

#include "engine/gfx/camera.h"

#include <functional>

namespace engine {

// Called for each camera that draws, as long as the answer lives.
[[nodiscard]] FrameParts::Part DrawBeforeCameras(std::function<void(Camera&)> draw);

} // namespace engine

// A sprite's pixels in memory, read back from the driver. Main thread only.
#pragma once

#include "engine/gfx/picture.h"

namespace engine {

struct Sprite;

// The untrimmed picture. Empty without a surface.
Picture PictureOf(const Sprite& sprite);

} // namespace engine

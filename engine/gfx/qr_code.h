// A text as a square picture that phones read.
#pragma once

#include "engine/gfx/picture.h"

#include <string>

namespace engine {

// Black on white, with the empty edge that readers need. Empty when the text is too long.
Picture QrCode(const std::string& utf8, int pixelsPerSquare = 4);

} // namespace engine

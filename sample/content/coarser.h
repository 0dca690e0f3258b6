// The same shape in fewer triangles, for those who are far away.
#pragma once

#include "sample/content/solid.h"

#include <cstdint>
#include <vector>

namespace sample {

// Triangles between the shape's own vertices. It differs by about `size` metres, and where it `keepsLook` its colours
// and its shading as little.
std::vector<uint32_t> Coarser(const Solid& shape, float size, bool keepsLook);

} // namespace sample

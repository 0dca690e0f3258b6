// How deep a JSON text nests.
#pragma once

#include <string_view>

namespace common {

// Whoever reads, copies or writes JSON goes down with its levels: one that nests without end overflows the stack.
bool NestsTooDeep(std::string_view json);

} // namespace common

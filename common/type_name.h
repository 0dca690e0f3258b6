// The names of classes as people write them.
#pragma once

#include <string>
#include <typeindex>

namespace common {

// "engine::Box".
std::string TypeName(std::type_index type);
// Without the spaces of names around it: "Box".
std::string ShortTypeName(std::type_index type);

} // namespace common

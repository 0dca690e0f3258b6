#include "common/type_name.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>

namespace common {

std::string TypeName(std::type_index type)
{
    const std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr),
                                                      std::free);
    return name ? name.get() : type.name();
}

std::string ShortTypeName(std::type_index type)
{
    const std::string full = TypeName(type);
    const size_t colon = full.rfind("::");
    return colon == full.npos ? full : full.substr(colon + 2);
}

} // namespace common

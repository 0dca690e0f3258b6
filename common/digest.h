#pragma once

#include <string>
#include <string_view>

namespace common {

// The MD5 digest as 32 lower-case hexadecimal digits.
std::string Md5Hex(std::string_view bytes);

} // namespace common

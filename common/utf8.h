// UTF-8 from outside: files, peers, the platform.
#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace common {

// Length of the longest start that is well-formed UTF-8.
size_t ValidUtf8(std::string_view text);

// Replaces each malformed sequence by U+FFFD. `target` keeps its memory.
void AssignUtf8(std::string& target, std::string_view text);

// The longest start of at most `bytes` bytes that ends with a whole character.
std::string_view CutUtf8(std::string_view text, size_t bytes);

} // namespace common

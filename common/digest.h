// Digests and check sums. None of them protects against a forger; they tell damaged or changed content.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace common {

// The 16 bytes themselves.
std::string Md5(std::string_view bytes);
// As 32 hexadecimal digits.
std::string Md5Hex(std::string_view bytes);
std::string Md5HexUpper(std::string_view bytes);

// The common CRC-32 (zip, PNG). `before` is the sum of what came earlier.
uint32_t Crc32(std::string_view bytes, uint32_t before = 0);

// Read block by block; none when the file can't be read.
std::optional<std::string> Md5HexOfFile(const std::string& path);
std::optional<std::string> Md5HexUpperOfFile(const std::string& path);
std::optional<uint32_t> Crc32OfFile(const std::string& path);

} // namespace common

// GBK texts as the portal's peers write them: two-byte codes with the characters that GB 18030-2000 gives them.
#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace portal {

// The characters of the codes from 0x8140 to 0xFE9F in order, 0 where there is none. Built when first used.
std::span<const char16_t> gbkCodeTable();

// Whatever follows a lead byte (0x81 and above) belongs to it. Codes outside the table are dropped. Throws
// std::out_of_range when the last byte is a lead byte.
std::vector<char16_t> gbkToCodePoints(std::string_view bytes);
std::string codePointsToUtf8(std::span<const char16_t> points);
std::string gbkToUtf8(std::string_view bytes);

} // namespace portal

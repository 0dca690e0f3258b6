// Bytes as text (RFC 4648).
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace common {

// With "=" padding and without line breaks.
std::string EncodeBase64(std::string_view bytes);

// Ignores white space; anything else that isn't right (another character, missing padding) gives none.
std::optional<std::string> DecodeBase64(std::string_view text);

// The reader of old enveloped files: line breaks may stand between groups of four, and a stray character counts as
// zero bits. None for an incomplete last group or a character above "z".
std::optional<std::string> DecodeBase64Loosely(std::string_view text);

// "-" and "_" in place of "+" and "/", no padding: for addresses and tokens.
std::string EncodeBase64Url(std::string_view bytes);
std::optional<std::string> DecodeBase64Url(std::string_view text);

// Appends the "=" that got lost on the way.
std::string WithBase64Padding(std::string_view text);

} // namespace common

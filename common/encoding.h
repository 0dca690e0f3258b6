// Texts inside the program are UTF-8. These turn the encodings of files and peers into it and back, and count in UTF-16
// units where the data does. Any thread.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

namespace common {

enum class Encoding {
    Utf8,   // without byte-order mark
    Gb2312, // code page 936, which "GBK" names too
    Big5,   // code page 950
};

// Whether the bytes have the structure of UTF-8. Bytes that end inside a sequence don't.
bool IsUtf8(std::string_view bytes);

// The same text with U+FFFD in place of everything that isn't well-formed UTF-8.
std::string CleanUtf8(std::string text);

// Bytes of an encoding as UTF-8. What the encoding doesn't know becomes U+FFFD; a UTF-8 byte-order mark is dropped.
std::string Decode(std::string_view bytes, Encoding encoding);

// Bytes of unknown encoding: UTF-16 behind its byte-order mark, UTF-8 when they have its structure, else GB2312.
std::string DecodeUnknown(std::string_view bytes);

// A character that the encoding doesn't know becomes "?".
std::string Encode(std::string_view text, Encoding encoding);

// The bytes of one character in a double-byte encoding: (lead << 8) | trail, a plain byte below 0x80, or 0 when it has
// none. A table look-up.
uint16_t DoubleByteCode(char32_t character, Encoding encoding);

// The character at `position`, which moves behind it. Malformed bytes give U+FFFD, one byte at a time.
char32_t NextCharacter(std::string_view text, size_t& position);
void AppendCharacter(std::string& text, char32_t character);

// How many UTF-16 units the text has, and the same text in them.
size_t Utf16Length(std::string_view text);
std::u16string ToUtf16(std::string_view text);
std::string FromUtf16(std::u16string_view text);

// The longest beginning of at most `units` UTF-16 units. Never cuts inside a character.
std::string_view Utf16Prefix(std::string_view text, size_t units);
// The same in bytes.
std::string_view Utf8Prefix(std::string_view text, size_t bytes);

// A value inside a web address: everything but letters, digits and -._~ as %XX.
std::string PercentEncode(std::string_view text);
// The same as forms have it: a blank is "+", -_.!*() stay, digits are in lower case.
std::string FormEncode(std::string_view text);
std::string FormDecode(std::string_view text);

} // namespace common

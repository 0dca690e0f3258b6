#include "common/encoding.h"

#include "common/text.h"

#include <iconv.h>

#include <algorithm>
#include <array>
#include <cstring>
#include <memory>

namespace common {
namespace {

constexpr char32_t kUnknown = 0xFFFD;

// A double-byte encoding both ways. Built once from the system's converter, only read afterwards.
struct DoubleByte {
    std::array<char16_t, 0x10000> characters{}; // by (lead << 8) | trail, or by a single byte
    std::array<uint16_t, 0x10000> codes{};      // by character

    explicit DoubleByte(const char* name)
    {
        iconv_t converter = iconv_open("UTF-16LE", name);
        if (converter == iconv_t(-1))
            return;
        for (unsigned lead = 0x80; lead <= 0xFF; ++lead) {
            Learn(converter, lead);
            for (unsigned trail = 0x40; trail <= 0xFE; ++trail)
                Learn(converter, lead << 8 | trail);
        }
        iconv_close(converter);
    }

private:
    void Learn(iconv_t converter, unsigned code)
    {
        char bytes[2] = {char(code >> 8), char(code)};
        char* in = code > 0xFF ? bytes : bytes + 1;
        size_t inLeft = code > 0xFF ? 2 : 1;
        char16_t character[2] = {};
        char* out = reinterpret_cast<char*>(character);
        size_t outLeft = sizeof character;
        iconv(converter, nullptr, nullptr, nullptr, nullptr);
        if (iconv(converter, &in, &inLeft, &out, &outLeft) != 0 || inLeft || outLeft != 2)
            return;
        characters[code] = character[0];
        if (!codes[character[0]])
            codes[character[0]] = uint16_t(code);
    }
};

const DoubleByte& Table(Encoding encoding)
{
    if (encoding == Encoding::Big5) {
        static const std::unique_ptr<const DoubleByte> big5 = std::make_unique<DoubleByte>("CP950");
        return *big5;
    }
    static const std::unique_ptr<const DoubleByte> gbk = std::make_unique<DoubleByte>("CP936");
    return *gbk;
}

// How many of the next bytes are plain.
size_t PlainLength(std::string_view text, size_t from)
{
    size_t at = from;
    for (uint64_t eight; at + 8 <= text.size(); at += 8) {
        std::memcpy(&eight, text.data() + at, 8);
        if (eight & 0x8080808080808080ull)
            break;
    }
    while (at < text.size() && uint8_t(text[at]) < 0x80)
        ++at;
    return at - from;
}

bool IsTrail(char byte)
{
    return (uint8_t(byte) & 0xC0) == 0x80;
}

// The length of the well-formed character at `at`, 0 when there is none.
size_t WellFormed(std::string_view text, size_t at)
{
    uint8_t lead = uint8_t(text[at]);
    size_t length = lead < 0x80                    ? 1
                    : lead >= 0xC2 && lead < 0xE0  ? 2
                    : (lead & 0xF0) == 0xE0        ? 3
                    : lead >= 0xF0 && lead <= 0xF4 ? 4
                                                   : 0;
    if (!length || at + length > text.size())
        return 0;
    for (size_t i = 1; i < length; ++i)
        if (!IsTrail(text[at + i]))
            return 0;
    uint8_t second = length > 2 ? uint8_t(text[at + 1]) : 0;
    bool outside = (lead == 0xE0 && second < 0xA0) || (lead == 0xED && second >= 0xA0) ||
                   (lead == 0xF0 && second < 0x90) || (lead == 0xF4 && second >= 0x90);
    return outside ? 0 : length;
}

std::string DecodeDoubleByte(std::string_view bytes, const DoubleByte& table)
{
    std::string text;
    text.reserve(bytes.size() + bytes.size() / 2);
    for (size_t at = 0; at < bytes.size();) {
        size_t plain = PlainLength(bytes, at);
        text.append(bytes, at, plain);
        at += plain;
        if (at >= bytes.size())
            break;
        uint8_t lead = uint8_t(bytes[at++]);
        char16_t character = at < bytes.size() ? table.characters[size_t(lead << 8 | uint8_t(bytes[at]))] : 0;
        if (character)
            ++at;
        else
            character = table.characters[lead];
        AppendCharacter(text, character ? character : kUnknown);
    }
    return text;
}

} // namespace

bool IsUtf8(std::string_view bytes)
{
    for (size_t at = PlainLength(bytes, 0); at < bytes.size(); at += PlainLength(bytes, at)) {
        uint8_t lead = uint8_t(bytes[at]);
        size_t length = lead < 0xC0   ? 0
                        : lead < 0xE0 ? 2
                        : lead < 0xF0 ? 3
                        : lead < 0xF8 ? 4
                        : lead < 0xFC ? 5
                        : lead < 0xFE ? 6
                                      : 0;
        if (!length || at + length > bytes.size())
            return false;
        for (size_t i = 1; i < length; ++i)
            if (!IsTrail(bytes[at + i]))
                return false;
        at += length;
    }
    return true;
}

std::string CleanUtf8(std::string text)
{
    size_t at = 0;
    while (at < text.size()) {
        at += PlainLength(text, at);
        size_t length = at < text.size() ? WellFormed(text, at) : 0;
        if (!length)
            break;
        at += length;
    }
    if (at >= text.size())
        return text;
    std::string clean(text, 0, at);
    while (at < text.size())
        AppendCharacter(clean, NextCharacter(text, at));
    return clean;
}

std::string Decode(std::string_view bytes, Encoding encoding)
{
    if (encoding != Encoding::Utf8)
        return DecodeDoubleByte(bytes, Table(encoding));
    if (bytes.starts_with("\xEF\xBB\xBF"))
        bytes.remove_prefix(3);
    return CleanUtf8(std::string(bytes));
}

std::string DecodeUnknown(std::string_view bytes)
{
    // Neither mark can begin a text in GB2312.
    const bool isLittle = bytes.starts_with("\xFF\xFE");
    if (isLittle || bytes.starts_with("\xFE\xFF")) {
        std::u16string units;
        for (size_t at = 2; at + 1 < bytes.size(); at += 2) {
            const uint8_t first = uint8_t(bytes[at]), second = uint8_t(bytes[at + 1]);
            units += char16_t(isLittle ? second << 8 | first : first << 8 | second);
        }
        return FromUtf16(units);
    }
    return Decode(bytes, IsUtf8(bytes) ? Encoding::Utf8 : Encoding::Gb2312);
}

std::string Encode(std::string_view text, Encoding encoding)
{
    if (encoding == Encoding::Utf8)
        return std::string(text);
    std::string bytes;
    bytes.reserve(text.size());
    for (size_t at = 0; at < text.size();) {
        size_t plain = PlainLength(text, at);
        bytes.append(text, at, plain);
        at += plain;
        if (at >= text.size())
            break;
        uint16_t code = DoubleByteCode(NextCharacter(text, at), encoding);
        if (code > 0xFF)
            bytes += char(code >> 8);
        bytes += code ? char(code) : '?';
    }
    return bytes;
}

uint16_t DoubleByteCode(char32_t character, Encoding encoding)
{
    if (character < 0x80)
        return uint16_t(character);
    return character <= 0xFFFF ? Table(encoding).codes[character] : 0;
}

char32_t NextCharacter(std::string_view text, size_t& position)
{
    uint8_t lead = uint8_t(text[position]);
    // Nearly every text is Chinese.
    if (lead > 0xE0 && lead < 0xF0 && lead != 0xED && position + 2 < text.size() && IsTrail(text[position + 1]) &&
        IsTrail(text[position + 2])) {
        const char32_t high = lead & 0x0F, middle = text[position + 1] & 0x3F, low = text[position + 2] & 0x3F;
        position += 3;
        return high << 12 | middle << 6 | low;
    }
    size_t length = WellFormed(text, position);
    if (length <= 1) {
        ++position;
        return length ? lead : kUnknown;
    }
    char32_t character = lead & (0x7F >> length);
    for (size_t i = 1; i < length; ++i)
        character = character << 6 | (uint8_t(text[position + i]) & 0x3F);
    position += length;
    return character;
}

void AppendCharacter(std::string& text, char32_t character)
{
    if (character < 0x80) {
        text += char(character);
    } else if (character < 0x800) {
        text += char(0xC0 | character >> 6);
        text += char(0x80 | (character & 0x3F));
    } else if (character < 0x10000) {
        text += char(0xE0 | character >> 12);
        text += char(0x80 | (character >> 6 & 0x3F));
        text += char(0x80 | (character & 0x3F));
    } else {
        text += char(0xF0 | character >> 18);
        text += char(0x80 | (character >> 12 & 0x3F));
        text += char(0x80 | (character >> 6 & 0x3F));
        text += char(0x80 | (character & 0x3F));
    }
}

size_t Utf16Length(std::string_view text)
{
    size_t units = 0;
    for (size_t at = 0; at < text.size();) {
        size_t plain = PlainLength(text, at);
        units += plain;
        at += plain;
        if (at < text.size())
            units += NextCharacter(text, at) > 0xFFFF ? 2 : 1;
    }
    return units;
}

std::u16string ToUtf16(std::string_view text)
{
    std::u16string units;
    units.reserve(text.size());
    for (size_t at = 0; at < text.size();) {
        char32_t character = NextCharacter(text, at);
        if (character > 0xFFFF) {
            units += char16_t(0xD7C0 + (character >> 10));
            units += char16_t(0xDC00 | (character & 0x3FF));
        } else {
            units += char16_t(character);
        }
    }
    return units;
}

std::string FromUtf16(std::u16string_view text)
{
    std::string result;
    result.reserve(text.size());
    for (size_t at = 0; at < text.size(); ++at) {
        char32_t unit = text[at];
        bool pair = (unit & 0xFC00) == 0xD800 && at + 1 < text.size() && (text[at + 1] & 0xFC00) == 0xDC00;
        if (pair)
            unit = 0x10000 + ((unit & 0x3FF) << 10) + (text[++at] & 0x3FF);
        AppendCharacter(result, (unit & 0xFFFFF800) == 0xD800 ? kUnknown : unit);
    }
    return result;
}

std::string_view Utf16Prefix(std::string_view text, size_t units)
{
    size_t at = 0;
    while (at < text.size()) {
        size_t next = at;
        size_t width = NextCharacter(text, next) > 0xFFFF ? 2 : 1;
        if (width > units)
            break;
        units -= width;
        at = next;
    }
    return text.substr(0, at);
}

std::string_view Utf8Prefix(std::string_view text, size_t bytes)
{
    if (text.size() <= bytes)
        return text;
    while (bytes > 0 && IsTrail(text[bytes]))
        --bytes;
    return text.substr(0, bytes);
}

namespace {

std::string EncodeWith(std::string_view text, std::string_view plain, std::string_view digits)
{
    std::string encoded;
    for (const char letter : text) {
        const auto byte = uint8_t(letter);
        if ((byte >= '0' && byte <= '9') || ((byte | 0x20) >= 'a' && (byte | 0x20) <= 'z') ||
            plain.find(letter) != std::string_view::npos)
            encoded += letter;
        else
            (encoded += '%') += {digits[byte >> 4], digits[byte & 15]};
    }
    return encoded;
}

} // namespace

std::string PercentEncode(std::string_view text)
{
    return EncodeWith(text, "-._~", "0123456789ABCDEF");
}

std::string FormEncode(std::string_view text)
{
    std::string encoded = EncodeWith(text, "-_.!*() ", "0123456789abcdef");
    std::replace(encoded.begin(), encoded.end(), ' ', '+');
    return encoded;
}

std::string FormDecode(std::string_view text)
{
    std::string decoded;
    for (size_t i = 0; i < text.size(); ++i) {
        const std::optional<int> byte =
            text[i] == '%' && i + 2 < text.size() ? WholeNumber<int>(text.substr(i + 1, 2), 16) : std::nullopt;
        if (byte && *byte >= 0) {
            decoded += char(*byte);
            i += 2;
        } else {
            decoded += text[i] == '+' ? ' ' : text[i];
        }
    }
    return decoded;
}

} // namespace common

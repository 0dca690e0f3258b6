#include "game/util/values/utility.h"

#include "common/base64.h"
#include "common/encoding.h"
#include "engine/core/log.h"
#include "game/util/values/number_text.h"

#include <stdexcept>

namespace {

constexpr std::string_view kDigits = "0123456789abcdefghijklmnopqrstuvwxyz";

bool IsBlank(char32_t c)
{
    return c == ' ' || (c >= 9 && c <= 13) || c == 0x85 || c == 0xA0 || c == 0x1680 || (c >= 0x2000 && c <= 0x200A) ||
           c == 0x2028 || c == 0x2029 || c == 0x202F || c == 0x205F || c == 0x3000;
}

// Digits of other scripts go on with the number, which is then unreadable.
bool IsForeignDigit(char32_t c)
{
    return (c >= 0xFF10 && c <= 0xFF19) || c == 0xB2 || c == 0xB3 || c == 0xB9 || (c >= 0xBC && c <= 0xBE) ||
           (c >= 0x2150 && c <= 0x218B) || (c >= 0x2460 && c <= 0x249B) || (c >= 0x0660 && c <= 0x0669);
}

template <class T>
T LeadingNumber(std::string_view text, std::string_view signs)
{
    size_t from = 0;
    for (size_t next = 0; next < text.size() && IsBlank(common::NextCharacter(text, next));)
        from = next;
    size_t end = from;
    if (end < text.size() && signs.find(text[end]) != signs.npos)
        ++end;
    while (end < text.size() && text[end] >= '0' && text[end] <= '9')
        ++end;
    if (size_t next = end; next < text.size() && IsForeignDigit(common::NextCharacter(text, next)))
        return 0;
    return NumberOr(text.substr(from, end - from), T(0));
}

} // namespace

int32_t Utility::Atoi(std::string_view text)
{
    return LeadingNumber<int32_t>(text, "+-");
}

int64_t Utility::Atoll(std::string_view text)
{
    return LeadingNumber<int64_t>(text, "+");
}

bool Utility::IsEmojiCharacter(char16_t c)
{
    auto in = [c](char16_t from, char16_t to) { return c >= from && c <= to; };
    if (c < 0x20)
        return c != 0 && c != '\t' && c != '\n' && c != '\r';
    return in(0xD800, 0xDFFF) || c >= 0xFFFE || c == 0xA9 || c == 0xAE || c == 0x2122 || c == 0x3030 || c == 0x2328 ||
           in(0x23E9, 0x23FA) || in(0x25B6, 0x27BF);
}

void Utility::SplitStringBy(std::string_view text, Texts& pieces, char separator)
{
    for (size_t from = 0; !text.empty() && from <= text.size();) {
        size_t end = std::min(text.find(separator, from), text.size());
        pieces.emplace_back(text.substr(from, end - from));
        from = end + 1;
    }
}

int Utility::Split_by(std::string_view text, Texts& pieces, char separator, bool bIgnoreSpace)
{
    pieces.clear();
    if (bIgnoreSpace)
        text = Trimmed(text);
    if (text.ends_with(separator) && text.size() > 1)
        text.remove_suffix(1);
    else if (text.size() == 1 && text[0] == separator)
        pieces.emplace_back();
    if (pieces.empty())
        SplitStringBy(text, pieces, separator);
    return int(pieces.size());
}

int Utility::Split_by_times(std::string_view text, Texts& pieces, char separator, int limit)
{
    pieces.clear();
    while (!text.empty()) {
        size_t end = std::min(text.find(separator), text.size());
        pieces.emplace_back(text.substr(0, end));
        text.remove_prefix(std::min(end + 1, text.size()));
        if (limit > 1 && int(pieces.size()) == limit - 1) {
            pieces.emplace_back(text);
            break;
        }
    }
    return int(pieces.size());
}

void Utility::EraseEmptyStr(Texts& texts)
{
    std::erase_if(texts, [](const std::string& text) { return text.empty(); });
}

std::string Utility::Replace_all(std::string_view text, std::string_view old, std::string_view replacement)
{
    std::string result;
    size_t from = 0;
    for (size_t at; !old.empty() && (at = text.find(old, from)) != text.npos; from = at + old.size()) {
        result += text.substr(from, at - from);
        result += replacement;
    }
    return result += text.substr(from);
}

void Utility::Trim_right(std::string& text, std::string_view from)
{
    if (size_t at = text.rfind(from); at != text.npos)
        text.resize(at);
}

int Utility::Memcmp(std::string_view a, std::string_view b, int count)
{
    size_t length = std::min({size_t(std::max(count, 0)), a.size(), b.size()});
    return a.substr(0, length) != b.substr(0, length);
}

int Utility::Strcmp(std::string_view a, std::string_view b)
{
    std::u16string first = common::ToUtf16(a), second = common::ToUtf16(b);
    if (first.size() != second.size())
        return int(first.size()) - int(second.size());
    return first < second ? -1 : first > second;
}

uint32_t Utility::String_to_time(std::string_view text)
{
    Texts parts;
    SplitStringBy(text, parts, ':');
    if (parts.size() != 3)
        return 0xFFFFFFFF;
    return uint32_t(Atoi(parts[0])) * 3600 + uint32_t(Atoi(parts[1])) * 60 + uint32_t(Atoi(parts[2]));
}

uint64_t Utility::ParseUInt64(std::string_view text, int radix)
{
    if (radix == 0) {
        bool hexadecimal = text.starts_with("0x");
        radix = hexadecimal ? 16 : 10;
        text.remove_prefix(hexadecimal ? 2 : 0);
    }
    if (radix < 2 || radix > 36)
        engine::LogError("radix参数错误");
    uint64_t value = 0;
    for (char16_t unit : common::ToUtf16(text)) {
        if (unit >= 'A' && unit <= 'Z')
            unit += 'a' - 'A';
        size_t digit = unit < 0x80 ? kDigits.find(char(unit)) : kDigits.npos;
        if (digit == kDigits.npos) {
            engine::LogError("字符串为非0-9非a-z");
            digit = unit;
        }
        if (digit >= uint64_t(radix))
            engine::LogError("digit >= radix");
        value = value * uint64_t(radix) + digit;
    }
    return value;
}

std::string Utility::GUID2Str(std::string_view text)
{
    uint64_t value = ParseUInt64(text, 10);
    std::string digits;
    do
        digits.insert(digits.begin(), kDigits[value % 32]);
    while (value /= 32);
    return digits;
}

int Utility::IsButton(std::string_view text, int& id)
{
    constexpr std::string_view kKeyword = "BUTTON";
    if (!text.starts_with('#'))
        return 0;
    std::string_view tag = text.substr(1, text.find('#', 1) - 1);
    if (!tag.starts_with(kKeyword) || tag.size() == kKeyword.size())
        return 0;
    std::string_view number = tag.substr(kKeyword.size());
    if (number[0] < '0' || number[0] > '9')
        return 0;
    id = Atoi(number);
    return int(std::min(tag.size() + 2, text.size()));
}

int Utility::IsButtonEnd(std::string_view text)
{
    if (!text.starts_with("#BUTTONEND"))
        return 0;
    return int(std::min(text.substr(1, text.find('#', 1) - 1).size() + 2, text.size()));
}

std::string Utility::FromBase64String(std::string_view text)
{
    std::optional<std::string> bytes = common::DecodeBase64(common::WithBase64Padding(text));
    if (!bytes)
        throw std::runtime_error("no Base64 text");
    return std::move(*bytes);
}

std::string Utility::Base64Decode(std::string_view text)
{
    return common::EncodeBase64(text);
}

void Utility::CheckTextLimit(std::string& text, int limit)
{
    if (limit < 1 || common::Utf16Length(text) <= size_t(limit) / 2)
        return;
    int width = 0;
    for (size_t at = 0; at < text.size();) {
        size_t from = at;
        char32_t character = common::NextCharacter(text, at);
        width += character < 0x80 ? 1 : character > 0xFFFF ? 4 : 2;
        if (width > limit) {
            text.resize(from);
            return;
        }
    }
}

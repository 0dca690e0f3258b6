#include "common/utf8.h"

#include <cstdint>
#include <cstring>

namespace common {
namespace {

struct Sequence {
    size_t length; // bytes of the character, or of the malformed start that one replacement stands for
    bool valid;
};

Sequence NextSequence(std::string_view text)
{
    const auto byte = [&](size_t i) { return uint8_t(text[i]); };
    const uint8_t lead = byte(0);
    if (lead < 0x80)
        return {1, true};
    if (lead < 0xC2 || lead > 0xF4)
        return {1, false};
    const size_t length = lead < 0xE0 ? 2 : lead < 0xF0 ? 3 : 4;
    // The second byte also rules out overlong forms, surrogates and what lies beyond U+10FFFF.
    const uint8_t low = lead == 0xE0 ? 0xA0 : lead == 0xF0 ? 0x90 : 0x80;
    const uint8_t high = lead == 0xED ? 0x9F : lead == 0xF4 ? 0x8F : 0xBF;
    if (text.size() < 2 || byte(1) < low || byte(1) > high)
        return {1, false};
    for (size_t i = 2; i < length; ++i)
        if (i >= text.size() || (byte(i) & 0xC0) != 0x80)
            return {i, false};
    return {length, true};
}

} // namespace

size_t ValidUtf8(std::string_view text)
{
    size_t at = 0;
    while (at < text.size()) {
        uint64_t word;
        if (text.size() - at >= sizeof word) {
            std::memcpy(&word, text.data() + at, sizeof word);
            if (!(word & 0x8080808080808080u)) {
                at += sizeof word;
                continue;
            }
        }
        const Sequence next = NextSequence(text.substr(at));
        if (!next.valid)
            break;
        at += next.length;
    }
    return at;
}

void AssignUtf8(std::string& target, std::string_view text)
{
    size_t valid = ValidUtf8(text);
    target.assign(text.substr(0, valid));
    while (valid < text.size()) {
        text.remove_prefix(valid);
        target += "\xEF\xBF\xBD";
        text.remove_prefix(NextSequence(text).length);
        valid = ValidUtf8(text);
        target += text.substr(0, valid);
    }
}

std::string_view CutUtf8(std::string_view text, size_t bytes)
{
    if (text.size() <= bytes)
        return text;
    size_t end = bytes;
    while (end > 0 && (uint8_t(text[end]) & 0xC0) == 0x80)
        --end;
    return text.substr(0, end);
}

} // namespace common

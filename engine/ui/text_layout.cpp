#include "engine/ui/text_layout.h"

namespace engine::ui {

char32_t NextCharacter(std::string_view utf8, size_t& position)
{
    constexpr char32_t Malformed = 0xfffd;
    const auto byte = [&](size_t at) { return at < utf8.size() ? uint8_t(utf8[at]) : 0; };
    const uint8_t first = byte(position++);
    if (first < 0x80)
        return first;
    const int more = first >= 0xf0 && first < 0xf5 ? 3 : first >= 0xe0 ? 2 : first >= 0xc2 ? 1 : 0;
    if (more == 0 || first >= 0xf5)
        return Malformed;
    char32_t character = first & (0x3f >> more);
    for (int i = 0; i < more; ++i) {
        const uint8_t next = byte(position + size_t(i));
        if ((next & 0xc0) != 0x80)
            return Malformed;
        character = character << 6 | (next & 0x3f);
    }
    constexpr char32_t Least[] = {0, 0x80, 0x800, 0x10000};
    if (character < Least[more] || character > 0x10ffff || (character >= 0xd800 && character < 0xe000))
        return Malformed;
    position += size_t(more);
    return character;
}

void AppendUtf8(std::string& target, char32_t character)
{
    if (character < 0x80) {
        target += char(character);
    } else if (character < 0x800) {
        target += char(0xc0 | character >> 6);
        target += char(0x80 | (character & 0x3f));
    } else if (character < 0x10000) {
        target += char(0xe0 | character >> 12);
        target += char(0x80 | (character >> 6 & 0x3f));
        target += char(0x80 | (character & 0x3f));
    } else {
        target += char(0xf0 | character >> 18);
        target += char(0x80 | (character >> 12 & 0x3f));
        target += char(0x80 | (character >> 6 & 0x3f));
        target += char(0x80 | (character & 0x3f));
    }
}

std::u16string ToUtf16(std::string_view utf8)
{
    std::u16string text;
    text.reserve(utf8.size());
    for (size_t at = 0; at < utf8.size();) {
        const char32_t character = NextCharacter(utf8, at);
        if (character < 0x10000) {
            text += char16_t(character);
        } else {
            text += char16_t(0xd800 + ((character - 0x10000) >> 10));
            text += char16_t(0xdc00 + ((character - 0x10000) & 0x3ff));
        }
    }
    return text;
}

std::string ToUtf8(std::u16string_view text)
{
    std::string utf8;
    utf8.reserve(text.size() * 3);
    for (size_t i = 0; i < text.size(); ++i) {
        char32_t character = text[i];
        if (character >= 0xd800 && character < 0xdc00 && i + 1 < text.size() && (text[i + 1] & 0xfc00) == 0xdc00)
            character = 0x10000 + ((character - 0xd800) << 10) + (text[++i] - 0xdc00);
        else if (character >= 0xd800 && character < 0xe000)
            character = 0xfffd;
        AppendUtf8(utf8, character);
    }
    return utf8;
}

void BreakLines(FontSize& font, std::string_view utf8, int width, std::vector<TextLine>& lines)
{
    lines.clear();
    TextLine line;
    for (size_t at = 0; at < utf8.size();) {
        const size_t from = at;
        const char32_t character = NextCharacter(utf8, at);
        if (character == '\n') {
            line.to = from;
            lines.push_back(line);
            line = {at, at, 0};
            continue;
        }
        const int advance = font.Advance(character);
        if (width > 0 && line.width + advance > width && from > line.from) {
            line.to = from;
            lines.push_back(line);
            line = {from, from, 0};
        }
        line.width += advance;
    }
    line.to = utf8.size();
    lines.push_back(line);
}

size_t FittingStart(FontSize& font, std::string_view utf8, int width)
{
    int used = 0;
    for (size_t at = 0; at < utf8.size();) {
        const size_t from = at;
        used += font.Advance(NextCharacter(utf8, at));
        if (used > width && from > 0)
            return from;
    }
    return utf8.size();
}

} // namespace engine::ui

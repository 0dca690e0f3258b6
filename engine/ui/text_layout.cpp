#include "engine/ui/text_layout.h"

#include "common/encoding.h"

#include <unicode/brkiter.h>

#include <algorithm>

namespace engine::ui {

size_t FindLineEnd(std::string_view utf8, size_t fits)
{
    UErrorCode status = U_ZERO_ERROR;
    static const std::unique_ptr<icu::BreakIterator> ends(
        icu::BreakIterator::createLineInstance(icu::Locale::getChinese(), status));
    if (fits >= utf8.size() || !ends)
        return fits;
    const icu::LocalUTextPointer text(utext_openUTF8(nullptr, utf8.data(), int64_t(utf8.size()), &status));
    ends->setText(text.getAlias(), status);
    return ends->isBoundary(int32_t(fits)) ? fits : size_t(std::max(ends->preceding(int32_t(fits)), 0));
}

void BreakLines(FontSize& font, std::string_view utf8, int width, std::vector<TextLine>& lines)
{
    lines.clear();
    TextLine line;
    for (size_t at = 0; at < utf8.size();) {
        const size_t from = at;
        const char32_t character = common::NextCharacter(utf8, at);
        if (character == '\n') {
            line.to = from;
            lines.push_back(line);
            line = {at, at, 0};
            continue;
        }
        const int advance = font.Advance(character);
        if (width > 0 && line.width + advance > width && from > line.from && character != ' ') {
            const size_t end = FindLineEnd(utf8.substr(line.from), from - line.from);
            line.to = end > 0 ? line.from + end : from;
            line.width = font.Width(utf8.substr(line.from, line.to - line.from));
            lines.push_back(line);
            at = line.to;
            line = {at, at, 0};
            continue;
        }
        line.width += advance;
    }
    line.to = utf8.size();
    lines.push_back(line);
}

} // namespace engine::ui

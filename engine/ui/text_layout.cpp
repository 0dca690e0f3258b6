#include "engine/ui/text_layout.h"

#include "common/encoding.h"

namespace engine::ui {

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

} // namespace engine::ui

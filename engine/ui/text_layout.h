// How a text falls into lines, and where its characters stand. Texts and text fields share it, so carets, measures and
// pictures agree.
#pragma once

#include "engine/gfx/font.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine::ui {

struct TextLine {
    size_t from = 0; // bytes; the line feed that ends it belongs to no line
    size_t to = 0;
    int width = 0;
};

// Breaks at line feeds and, with a width above 0, before each character that wouldn't fit: between any two characters,
// and never before a line's first. An empty text is one empty line. `lines` keeps its memory.
void BreakLines(FontSize& font, std::string_view utf8, int width, std::vector<TextLine>& lines);

} // namespace engine::ui

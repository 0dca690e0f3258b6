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

// The last place within the first `fits` bytes where readers expect a line to end: before no closing sign, after no
// opening one, within no word or number. 0 when there is none.
size_t FindLineEnd(std::string_view utf8, size_t fits);

// Breaks at line feeds and, with a width above 0, where readers expect it; a word that no line can hold breaks between
// any two characters. Blanks stay at a line's end, however many. An empty text is one empty line. `lines` keeps its
// memory.
void BreakLines(FontSize& font, std::string_view utf8, int width, std::vector<TextLine>& lines);

} // namespace engine::ui

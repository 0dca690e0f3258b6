/*
 * Measures a string, breaks it into lines and turns these into quads of glyphs. Width and lines
 * are worked out when asked for and kept until the string, the font or, for lines, the wrap width
 * differs. FillMesh notes the scale and the atlas version it worked with, and IsMadeFor compares
 * them later to tell whether the mesh still fits.
 */
#include "engine/ui/text.h"

#include "common/encoding.h"
#include "engine/ui/canvas.h"

#include <cmath>

namespace engine::ui {

void Text::SetString(std::string_view utf8)
{
    if (utf8 == m_string)
        return;
    m_string = utf8;
    m_linesFor.isStale = m_widthFor.isStale = true;
    MeshChanged();
}

const std::shared_ptr<engine::Font>& Text::Font() const
{
    return m_font ? m_font : engine::Font::Default();
}

void Text::SetFont(std::shared_ptr<engine::Font> font)
{
    Set(m_font, font);
}

int Text::TextWidth() const
{
    engine::FontSize& font = Measure();
    if (m_widthFor.isStale || m_widthFor.font != &font) {
        // Ignores wrapping: only line feeds end a line here, so the box has no say in this width.
        m_widthFor = {&font, 0, false};
        m_width = 0;
        int width = 0;
        for (size_t at = 0; at < m_string.size();) {
            const char32_t character = common::NextCharacter(m_string, at);
            width = character == '\n' ? 0 : width + font.Advance(character);
            m_width = std::max(m_width, width);
        }
    }
    return m_width;
}

int Text::TextHeight() const
{
    // The spacing applies between lines only: three lines of 20 with a spacing of 1.5 take 20 + 2
    // * 30 = 80.
    return int(std::ceil(float(Measure().LineHeight()) + float(Lines().size() - 1) * LineHeight()));
}

float Text::LineHeight() const
{
    return float(Measure().LineHeight()) * m_lineSpacing;
}

const std::vector<TextLine>& Text::Lines() const
{
    engine::FontSize& font = Measure();
    // 0 stands for no wrapping, so a box without width counts as 1.
    const int width = m_wraps ? std::max(int(Box().Size().x), 1) : 0;
    if (m_linesFor.isStale || m_linesFor.font != &font || m_linesFor.wrapWidth != width) {
        m_linesFor = {&font, width, false};
        BreakLines(font, m_string, width, m_lines);
    }
    return m_lines;
}

glm::vec2 Text::LineStart(size_t line) const
{
    const std::vector<TextLine>& lines = Lines();
    const Rect area = Box().Area();
    // The alignment counts through three columns, row by row from the top: 5 is column 2, row 1,
    // so right and halfway down.
    const int column = int(m_align) % 3, row = int(m_align) / 3;
    const float width = line < lines.size() ? float(lines[line].width) : 0;
    const float restAcross = area.Size().x - width;
    const float restAbove = area.Size().y - float(TextHeight());
    // Whole units, so that all characters of a line meet the pixels alike.
    return {area.min.x + std::floor(restAcross * 0.5f * float(column)),
            area.max.y - std::floor(restAbove * 0.5f * float(row)) - std::round(float(line) * LineHeight())};
}

void Text::FillMesh(engine::Mesh& mesh)
{
    engine::Font& font = *Font();
    const ui::Canvas* canvas = Box().Canvas();
    const float scale = canvas ? canvas->PixelsPerUnit() : 1;
    m_madeScale = scale;
    // Taken before the glyphs are fetched: if the atlas changes during the loop, IsMadeFor answers
    // false and the mesh does not pass as current.
    m_madeGlyphs = GlyphAtlas::Version();
    const Pixel colour = ToPixel(Colour());

    for (size_t i = 0; i < Lines().size(); ++i) {
        const TextLine line = Lines()[i];
        AddCharacters(mesh, font, m_size, scale, LineStart(i),
                      std::string_view(m_string).substr(line.from, line.to - line.from), colour);
    }
}

void AddCharacters(Mesh& mesh, Font& font, int size, float pixelsPerUnit, glm::vec2 corner, std::string_view utf8,
                   Pixel colour)
{
    FontSize& measure = font.At(size);
    // The corner is the upper left one, while glyphs are placed from the baseline.
    glm::vec2 pen = corner - glm::vec2(0, measure.Ascent());
    for (size_t at = 0; at < utf8.size();) {
        const char32_t character = common::NextCharacter(utf8, at);
        const Glyph glyph = font.GlyphOf(character, size, pixelsPerUnit);
        if (!glyph.isEmpty)
            mesh.AddQuad(pen + glyph.from, pen + glyph.to, glyph.uvFrom, glyph.uvTo, colour);
        // Empty glyphs draw nothing but still take their width. The advance does not depend on
        // pixelsPerUnit, so the layout is the same at any scale.
        pen.x += float(measure.Advance(character));
    }
}

// Characters are drawn at the size they have on the screen, and move within their texture when it overflows.
bool Text::IsMadeFor(float pixelsPerUnit) const
{
    return m_madeScale == pixelsPerUnit && m_madeGlyphs == GlyphAtlas::Version();
}

Texture* Text::ShownTexture()
{
    return GlyphAtlas::Sheet().get();
}

} // namespace engine::ui

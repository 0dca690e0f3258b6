// Texts in boxes. They are never scaled to their box: the box gives the place and the width to wrap at.
#pragma once

#include "engine/gfx/font.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text_layout.h"

#include <string>
#include <string_view>

namespace engine::ui {

enum class Align {
    UpperLeft,
    UpperCentre,
    UpperRight,
    MiddleLeft,
    MiddleCentre,
    MiddleRight,
    LowerLeft,
    LowerCentre,
    LowerRight,
};

class Text : public Graphic {
public:
    const std::string& String() const { return m_string; }
    void SetString(std::string_view utf8);

    // None is the default font.
    const std::shared_ptr<engine::Font>& Font() const;
    void SetFont(std::shared_ptr<engine::Font> font);
    int FontSize() const { return m_size; }
    void SetFontSize(int size) { Set(m_size, size); }
    // The font's measures at that size.
    engine::FontSize& Measure() const { return Font()->At(m_size); }

    ui::Align Align() const { return m_align; }
    void SetAlign(ui::Align align) { Set(m_align, align); }
    // At the box's width, between any two characters. Off, it runs on beyond the box.
    void SetWraps(bool on) { Set(m_wraps, on); }
    // Times the font's line height.
    void SetLineSpacing(float factor) { Set(m_lineSpacing, factor); }

    // Of the longest line, without wrapping. Remembered until text or font change.
    int TextWidth() const;
    // Of all lines, wrapped as it will be drawn.
    int TextHeight() const;

    // Where the characters stand, in the box's own space.
    float LineHeight() const;
    const std::vector<TextLine>& Lines() const;
    // The left end of a line's top.
    glm::vec2 LineStart(size_t line) const;

    std::string ShownText() const override { return m_string; }

protected:
    void FillMesh(engine::Mesh& mesh) override;
    Texture* ShownTexture() override;
    bool IsCrisp() const override { return true; }
    bool IsMadeFor(float pixelsPerUnit) const override;

private:
    std::string m_string;
    std::shared_ptr<engine::Font> m_font;
    int m_size = 20;
    ui::Align m_align = ui::Align::UpperLeft;
    float m_lineSpacing = 1;
    bool m_wraps = false;
    float m_madeScale = 0; // of the characters' pictures in the mesh
    uint32_t m_madeGlyphs = 0;

    // What was measured last, and for what.
    struct Measured {
        engine::FontSize* font = nullptr;
        int wrapWidth = -1;
        bool isStale = true;
    };
    mutable std::vector<TextLine> m_lines;
    mutable Measured m_linesFor;
    mutable int m_width = 0;
    mutable Measured m_widthFor;
};

// Adds one line of characters, whose box has its upper left corner there, to a mesh of GlyphAtlas::Sheet(): for
// graphics that draw many short texts at once.
void AddCharacters(Mesh& mesh, Font& font, int size, float pixelsPerUnit, glm::vec2 corner, std::string_view utf8,
                   Pixel colour);

} // namespace engine::ui

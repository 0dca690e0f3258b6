// One text that a control draws, on an engine object of its own. Setting what it has already costs a comparison, and
// all may be set before there is an object.
#pragma once

#include "game/gui/gui_types.h"
#include "game/gui/rj_outline.h"
#include "game/index/font_config.h"

#include "engine/core/object.h"
#include "engine/ui/text.h"

#include <optional>
#include <string>
#include <string_view>

class RDWndBase;

class TextPart {
public:
    // Makes the object: from the upper left, without wrapping. No presses are for it.
    void Create(std::string_view name, engine::ui::Box& parent);
    explicit operator bool() const { return bool(m_text); }
    engine::ui::Text& Text() const { return *m_text; }

    void SetText(std::string_view text);
    // One character below the other, so many units apart; -1 writes in lines again.
    void SetStacked(int distance);
    void SetColour(const RDColor& colour);
    // The font as texts know it, and its size; 0 is the font's own.
    void SetFont(std::string_view name, int size);
    // Size 0 keeps the one that it has.
    void SetOutline(bool on, int size, const RDColor& colour);
    // Font and outline as the window says.
    void TakeLook(const RDWndBase& window);
    // From the parent's upper left corner, y down.
    void Place(int x, int y);

    // With the size that was set; none for a name that the configuration doesn't have.
    const FontInfo* Font() const { return m_font ? &*m_font : nullptr; }
    // Of the text in that font, as layouts count it.
    int Width() const;

private:
    void ShowText();
    void ShowFont();
    void ShowOutline();

    engine::Ref<engine::ui::Text> m_text;
    engine::Ref<RJOutline> m_outline;
    std::string m_string;
    int m_stacked = -1;
    std::string m_fontName;
    int m_fontSize = -1;
    std::optional<FontInfo> m_font;
    mutable int m_width = -1; // unknown
    RDColor m_colour{0xffffffff};
    bool m_isOutlined = false;
    int m_outlineSize = 1;
    RDColor m_outlineColour{0xff000000};
    glm::ivec2 m_place{0};
};

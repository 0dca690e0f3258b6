#include "game/gui/text_part.h"

#include "game/gui/usual_font.h"
#include "game/gui/wnd_base.h"

#include "common/encoding.h"

#include "engine/gfx/font.h"

void TextPart::Create(std::string_view name, engine::ui::Box& parent)
{
    m_text = engine::ui::Create(name, &parent).Owner().Add<engine::ui::Text>();
    m_text->isPointerTarget = false;
    m_text->SetColour(m_colour.GetColor());
    m_text->Box().SetPosition({m_place.x, -m_place.y});
    m_outline = nullptr;
    ShowText();
    ShowFont();
    ShowOutline();
}

void TextPart::SetText(std::string_view text)
{
    if (text == m_string)
        return;
    m_string = text;
    m_width = -1;
    ShowText();
}

void TextPart::SetStacked(int distance)
{
    if (distance == m_stacked)
        return;
    m_stacked = distance;
    ShowText();
}

void TextPart::ShowText()
{
    if (!m_text)
        return;
    const float line = m_font ? float(m_font->GetHeight()) : 0;
    m_text->SetLineSpacing(m_stacked >= 0 && line > 0 ? (line + float(m_stacked)) / line : 1);
    if (m_stacked < 0)
        return m_text->SetString(m_string);
    std::string stacked;
    for (size_t from = 0, at = 0; from < m_string.size(); from = at) {
        common::NextCharacter(m_string, at);
        if (from > 0)
            stacked += '\n';
        stacked.append(m_string, from, at - from);
    }
    m_text->SetString(stacked);
}

void TextPart::SetColour(const RDColor& colour)
{
    if (colour == m_colour)
        return;
    m_colour = colour;
    if (m_text)
        m_text->SetColour(colour.GetColor());
}

void TextPart::SetFont(std::string_view name, int size)
{
    if (size == m_fontSize && name == m_fontName)
        return;
    m_fontName = name;
    m_fontSize = size;
    m_width = -1;
    m_font.reset();
    if (const FontInfo* font = FontOrUsual(name)) {
        m_font = *font;
        if (size > 0 && size != font->FontWidth)
            m_font->SetFontSize(size);
    }
    ShowFont();
}

void TextPart::ShowFont()
{
    if (!m_text)
        return;
    engine::Font* loaded = m_font ? m_font->GetFont() : nullptr;
    m_text->SetFont(loaded ? loaded->shared_from_this() : nullptr);
    m_text->SetFontSize(m_font ? m_font->FontWidth : FontCfgDataPool::defaultSize);
    if (m_stacked >= 0)
        ShowText();
}

void TextPart::SetOutline(bool on, int size, const RDColor& colour)
{
    if (size == 0)
        size = m_outlineSize;
    if (on == m_isOutlined && size == m_outlineSize && colour == m_outlineColour)
        return;
    m_isOutlined = on;
    m_outlineSize = size;
    m_outlineColour = colour;
    ShowOutline();
}

void TextPart::ShowOutline()
{
    if (!m_text)
        return;
    if (m_isOutlined) {
        if (!m_outline)
            m_outline = m_text->Owner().Add<RJOutline>();
        m_outline->SetColour(m_outlineColour.GetColor());
        if (m_outline->OutlineDistance() != m_outlineSize)
            m_outline->SetOutlineDistance(m_outlineSize);
    }
    if (m_outline)
        m_outline->SetEnabled(m_isOutlined);
}

void TextPart::TakeLook(const RDWndBase& window)
{
    SetFont(window.GetFontIDM(), window.GetFontSize());
    SetOutline(window.GetUseTextGrow(), window.GetTextOutlineSize(), window.GetTextGrowColorM());
}

void TextPart::Place(int x, int y)
{
    if (glm::ivec2(x, y) == m_place)
        return;
    m_place = {x, y};
    if (m_text)
        m_text->Box().SetPosition({x, -y});
}

int TextPart::Width() const
{
    if (m_width < 0 && m_font)
        m_width = m_font->GetStrWidth(m_string);
    return std::max(m_width, 0);
}

#include "game/index/font_config.h"

#include "common/encoding.h"

#include "engine/gfx/font.h"
#include "engine/ui/text_layout.h"

#include <algorithm>

namespace {

// Characters in UTF-16 units.
struct Lengths {
    int plain = 0;
    int wide = 0;
};

Lengths LengthsOf(std::string_view text)
{
    Lengths lengths;
    for (char byte : text) {
        lengths.plain += uint8_t(byte) < 0x80;
        lengths.wide += (uint8_t(byte) >= 0xC0) + (uint8_t(byte) >= 0xF0);
    }
    return lengths;
}

} // namespace

POOL_INSTANCE(FontCfgDataPool)

engine::Font* FontInfo::GetFont() const
{
    return FontCfgDataPool::Instance().GetFont(FontName);
}

int FontInfo::GetStrWidth(std::string_view text) const
{
    return FontCfgDataPool::CorrectFontWidth() ? GetStrWidthReal(text) : GetNormalStrWidth(text);
}

int FontInfo::GetStrWidthReal(std::string_view text) const
{
    engine::Font* font = GetFont();
    return font && FontWidth > 0 ? font->At(FontWidth).Width(text) : GetNormalStrWidth(text);
}

int FontInfo::GetNormalStrWidth(std::string_view text) const
{
    return FontCfgDataPool::GetStrWidth(text, FontWidth);
}

int FontInfo::GetHeight() const
{
    return FontCfgDataPool::CorrectFontHeight() ? GetRealHeight() : FontHeight;
}

int FontInfo::GetRealHeight() const
{
    if (FontWidth <= 0)
        return FontHeight;
    engine::Font* font = GetFont();
    return (font ? font : engine::Font::Default().get())->At(FontWidth).LineHeight();
}

size_t FontInfo::GetFittingLength(std::string_view text, int width) const
{
    size_t fitting = 0;
    for (size_t next = 0; next < text.size(); fitting = next) {
        common::NextCharacter(text, next);
        width -= GetStrWidth(text.substr(fitting, next - fitting));
        if (width < 0)
            break;
    }
    return fitting;
}

size_t FontInfo::GetLineLength(std::string_view text, int width, bool mayGoOn) const
{
    const size_t fits = GetFittingLength(text, width);
    const size_t end = engine::ui::FindLineEnd(text, std::min(text.find_first_not_of(' ', fits), text.size()));
    return end > 0 || mayGoOn ? end : fits;
}

int FontInfo::SetFontSize(int size)
{
    FontHeight = size;
    return std::exchange(FontWidth, size);
}

engine::Font* FontCfgDataPool::GetFont(std::string_view fontName) const
{
    auto found = CustomFontMap.find(fontName.empty() ? defaultFont : fontName);
    return found == CustomFontMap.end() ? nullptr : found->second.get();
}

int FontCfgDataPool::GetStrWidth(std::string_view text, std::string_view fontName) const
{
    const FontInfo* font = Get(fontName);
    if (!font)
        return 0;
    if (fontName.find(".png") == fontName.npos) // of pictures, where every character is as wide
        return GetStrWidth(text, font->FontWidth);
    const Lengths lengths = LengthsOf(text);
    return font->FontWidth * (lengths.plain + lengths.wide);
}

int FontCfgDataPool::GetStrWidth(std::string_view text, int FontWidth)
{
    const Lengths lengths = LengthsOf(text);
    return FontWidth * lengths.wide + lengths.plain * FontWidth / 2;
}

int FontCfgDataPool::GetBaseTextHeight(const FontInfo* pFont)
{
    if (pFont && CorrectFontHeight())
        return pFont->GetHeight();
    return pFont && pFont->FontName == g_DroidSans ? 26 : 20;
}

int FontCfgDataPool::GetBaseFontOffsetY(const FontInfo* pFont)
{
    if (!pFont || CorrectFontHeight())
        return 0;
    return pFont->FontName == g_DroidSans ? 4 : pFont->FontName == g_SourceHanSans ? 1 : 0;
}

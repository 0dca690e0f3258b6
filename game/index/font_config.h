// The fonts that texts ask for by name, and how wide and high texts are in them. Widths are estimates, half the size
// for an ASCII character and the whole size for others, unless the scripts want them measured. Asked for every drawn
// text.
#pragma once

#include "game/base/door.h"
#include "game/util/tables/data_pools.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace engine {
class Font;
}

struct FontInfo {
    std::string FontUseName; // the name that texts ask for
    std::string FontName;    // the file, also the asset's name
    uint8_t FontType = 0;
    int32_t FontWidth = 0;  // the size in pixels
    int32_t FontHeight = 0; // of a line, unless heights are measured
    uint8_t FontGrow = 0;   // has an outline
    uint8_t UseMono = 0;
    RECORD_FIELDS(FontInfo, {"FontUseName", &Self::FontUseName}, {"FontName", &Self::FontName},
                  {"FontType", &Self::FontType}, {"FontWidth", &Self::FontWidth}, {"FontHeight", &Self::FontHeight},
                  {"FontGrow", &Self::FontGrow}, {"UseMono", &Self::UseMono})

    // None until it is loaded.
    engine::Font* GetFont() const;
    int GetStrWidth(std::string_view text) const;
    int GetStrWidthReal(std::string_view text) const; // measured, when the font is there
    int GetNormalStrWidth(std::string_view text) const;
    int GetCharWidth(char32_t character) const { return character < 128 ? FontWidth / 2 : FontWidth; }
    int GetHeight() const;
    int GetRealHeight() const; // measured
    // How many bytes of the text, in whole characters, are as wide as that at most. 0 when the first one is wider.
    size_t GetFittingLength(std::string_view text, int width) const;
    // The same for a text that goes on in the next line: it ends where readers expect it, and keeps the blanks there. A
    // first word that is wider breaks between any two characters, unless it may go to the next line.
    size_t GetLineLength(std::string_view text, int width, bool mayGoOn = false) const;
    // Answers the old width.
    int SetFontSize(int size);
};

class FontCfgDataPool : public MapDataPool<std::string, FontInfo> {
public:
    static FontCfgDataPool& Instance();
    static constexpr std::string_view g_MSyahei = "MSyahei.ttf";
    static constexpr std::string_view g_DroidSans = "DroidSans.ttf";
    static constexpr std::string_view g_SourceHanSans = "SourceHanSans.ttf";
    static constexpr std::string_view defaultFont = g_MSyahei;
    static constexpr int defaultSize = 20;

    // Switches of the scripts, asked at each use.
    static inline Door<bool()> CorrectFontWidth{"whether the scripts want the texts' real width"};
    static inline Door<bool()> CorrectFontHeight{"whether the scripts want the texts' real height"};

    std::string Path() const override { return "../../Setting/FrameworkSetting/FontSetting.xml"; }
    std::string DesName() const override { return "字体配置"; }
    std::string ItemName() const override { return "Root/FontData"; }
    std::string ItemReadName() const override { return "FontData"; }
    PathType CfgPathType() const override { return PathType::FrameworkSetting; }
    std::string GetKey(const FontInfo& row) const override { return row.FontUseName; }

    // By file name; an empty one is the default font. None until it is loaded.
    engine::Font* GetFont(std::string_view fontName) const;
    // The first of a name stays.
    void AddFont(std::string_view key, std::shared_ptr<engine::Font> font)
    {
        CustomFontMap.emplace(key, std::move(font));
    }
    bool HasFont(std::string_view key) const { return CustomFontMap.contains(key); }

    // Estimates, in the font that texts know as `fontName` (0 for an unknown one) or of a given size.
    int GetStrWidth(std::string_view text, std::string_view fontName) const;
    static int GetStrWidth(std::string_view text, int FontWidth);

    // Of the font's file rather than of its entry.
    static int GetBaseTextHeight(const FontInfo* pFont);
    static int GetBaseFontOffsetY(const FontInfo* pFont);

private:
    std::map<std::string, std::shared_ptr<engine::Font>, std::less<>> CustomFontMap;
};

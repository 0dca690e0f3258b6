// Fonts: how wide characters are, and their pictures. Main thread only.
//
// Everything is in design units, the interface's own pixels. There is one table of advances for measuring and for
// drawing, whole units, and neither shaping nor kerning, so a text is as wide as its characters together.
#pragma once

#include "common/file.h"
#include "engine/gfx/texture.h"

#include <glm/vec2.hpp>

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace engine {

class Font;

// One font at one size. Lives as long as its font.
class FontSize {
public:
    int Size() const { return m_size; }
    // From one line's top to the next.
    int LineHeight() const { return m_lineHeight; }
    // From a line's top to its baseline.
    int Ascent() const { return m_ascent; }

    int Advance(char32_t character)
    {
        if (character < 0x10000) {
            const uint16_t known = (*m_pages[character >> 8])[character & 0xff];
            if (known != kUnknown)
                return known;
        }
        return FindAdvance(character);
    }
    int Width(std::string_view utf8);
    int Width(std::u16string_view text);

private:
    friend class Font;
    FontSize(Font& font, int size);
    int FindAdvance(char32_t character);

    static constexpr uint16_t kUnknown = 0xffff;
    using Page = std::array<uint16_t, 256>;

    Font& m_font;
    int m_size;
    int m_lineHeight = 0;
    int m_ascent = 0;
    std::array<Page*, 256> m_pages; // those without any known character share one
    std::vector<std::unique_ptr<Page>> m_ownPages;
    std::unordered_map<char32_t, uint16_t> m_rare; // beyond the pages
};

// A character's picture in the atlas. The box goes around the whole picture, transparent edge included.
struct Glyph {
    glm::vec2 from{0}; // lower left, from the pen on the baseline, y up
    glm::vec2 to{0};
    glm::vec2 uvFrom{0};
    glm::vec2 uvTo{0};
    bool isEmpty = true; // nothing to draw, as a space
};

class Font : public std::enable_shared_from_this<Font> {
public:
    // TrueType or OpenType. What can't be read is told, and the answer is the default font.
    static std::shared_ptr<Font> FromFile(std::string name, common::MappedFile file);

    // Has Chinese characters, and those that other fonts lack. It is the file that the setting names, else
    // "fonts/default" (.otf, .ttc, .ttf) of the package folder, else one of the machine's.
    static const std::shared_ptr<Font>& Default();
    static inline std::string defaultFile; // set before its first use

    ~Font();
    Font(const Font&) = delete;
    Font& operator=(const Font&) = delete;

    const std::string& Name() const { return m_name; }
    FontSize& At(int size); // 1 to 500

    // Drawn at `scale` pixels for each design unit. Good as long as GlyphAtlas::Version() stays the same. A character
    // that no font has is a box.
    Glyph GlyphOf(char32_t character, int size, float scale = 1);

private:
    friend class FontSize;
    struct Face;
    struct GlyphKey {
        char32_t character;
        int size;
        float scale;
        friend bool operator==(const GlyphKey&, const GlyphKey&) = default;
    };
    struct GlyphHash {
        size_t operator()(const GlyphKey& key) const;
    };

    explicit Font(std::string name);
    Font* WhoHas(char32_t character); // this one, the default one, or none
    Glyph Draw(char32_t character, int size, float scale);

    std::string m_name;
    std::unique_ptr<Face> m_face;                   // none when there is no font at all
    std::vector<std::unique_ptr<FontSize>> m_sizes; // by size
    std::unordered_map<GlyphKey, Glyph, GlyphHash> m_glyphs;
    uint32_t m_atlasVersion = 0;
};

// The one texture that holds the pictures of all fonts' characters: white, with the shape as alpha.
class GlyphAtlas {
public:
    // Transparent pixels around each character. An outline grows the box itself and samples only inside it.
    static constexpr int kPadding = 1;

    static const std::shared_ptr<Texture>& Sheet();

    // Changes when the pictures moved, since the sheet was full. Then every text's mesh is made anew; that may happen
    // in the middle of making them, so compare again after the last one.
    static uint32_t Version();

private:
    friend class Font;
    // Puts a picture of alpha values on the sheet, rows from the top down. False when it is full for this frame.
    static bool Place(const uint8_t* alpha, glm::ivec2 size, int pitch, Glyph& glyph);
    static void Upload(Texture& texture);
};

} // namespace engine

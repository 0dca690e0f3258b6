// Fonts: how wide characters are, and their pictures. Main thread only.
//
// Everything is in design units, the interface's own pixels. There is one table of advances for measuring and for
// drawing, whole units, and neither shaping nor kerning, so a text is as wide as its characters together.
#pragma once

#include "engine/gfx/texture.h"

#include <glm/vec2.hpp>

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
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
            if (known != Unknown)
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

    static constexpr uint16_t Unknown = 0xffff;
    using Page = std::array<uint16_t, 256>;
    static Page s_unknownPage;

    Font& m_font;
    int m_size;
    int m_lineHeight = 0;
    int m_ascent = 0;
    std::array<Page*, 256> m_pages;
    std::vector<std::unique_ptr<Page>> m_ownPages;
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
    static std::shared_ptr<Font> FromFile(std::string name, std::string bytes);
    // Has Chinese characters, and those that other fonts lack. From the package folder ("fonts/default.otf" or .ttc,
    // .ttf) or else from the machine.
    static const std::shared_ptr<Font>& Default();

    ~Font();

    const std::string& Name() const { return m_name; }
    FontSize& At(int size);

    // Drawn at `scale` pixels for each design unit. Good as long as GlyphAtlas::Version() stays the same.
    Glyph GlyphOf(char32_t character, int size, float scale = 1);

private:
    friend class FontSize;
    friend class GlyphAtlas;
    struct Face;
    Font() = default;

    std::string m_name;
    std::unique_ptr<Face> m_face;
    std::vector<std::unique_ptr<FontSize>> m_sizes; // by size
};

// The one texture that holds the pictures of all fonts' characters: white, with the shape as alpha.
class GlyphAtlas {
public:
    // Transparent pixels around each character. An outline grows the box itself and samples only inside it.
    static constexpr int Padding = 1;

    static const std::shared_ptr<Texture>& Sheet();
    // Changes when the pictures moved, since the texture was full: then all texts are made anew.
    static uint32_t Version();
};

} // namespace engine

/*
 * Measures characters and draws them with FreeType onto one sheet that all fonts share. FontSize
 * keeps rounded advances in pages that fill as characters are asked for. GlyphOf answers from its
 * memory or lets Draw make the picture at size times scale; GlyphAtlas::Place copies that into the
 * sheet's memory and notes the changed lines, which Upload sends to the driver before the texture
 * is used. A full sheet is emptied and its version goes up, and from then on places on it that
 * were handed out earlier are void. Nothing here is locked.
 */
#include "engine/gfx/font.h"

#include "common/encoding.h"

#include "engine/core/clock.h"
#include "engine/core/device.h"
#include "engine/core/log.h"
#include "engine/gfx/surface.h"

#include <epoxy/gl.h>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_ADVANCES_H

#include <cmath>
#include <filesystem>
#include <set>

namespace engine {
namespace {

// Sizes index m_sizes directly. Twice this bounds the pixels of a drawn character: at size 40 the
// scale stops at 25, which makes 1000.
constexpr int kMaxSize = 500;

// Made at the latest while the default font opens its face, so before that static font is
// complete, and therefore freed after it. The other way round, FT_Done_Face would work on a
// library that is gone.
FT_Library Library()
{
    static const struct Holder {
        FT_Library library = nullptr;
        Holder() { FT_Init_FreeType(&library); }
        ~Holder() { FT_Done_FreeType(library); }
    } holder;
    return holder.library;
}

const char* Words(FT_Error error)
{
    const char* words = FT_Error_String(error);
    return words ? words : "not a font";
}

// Characters that take place as others do, or none.
constexpr char32_t Plain(char32_t character)
{
    if (character == 0xa0 || (character >= 0x2000 && character <= 0x200a))
        return ' ';
    return character;
}
constexpr bool HasNoWidth(char32_t character)
{
    return (character < 0x20 && character != '\t') || character == 0x7f ||
           (character >= 0x200b && character <= 0x200f) || (character >= 0xfe00 && character <= 0xfe0f) ||
           character == 0xfeff;
}

} // namespace

struct Font::Face {
    common::MappedFile file; // read as characters are needed: fonts are large, and many clients may run side by side
    FT_Face face = nullptr;

    // FreeType doesn't copy the bytes it is given, so the face has to go while the file is still
    // mapped; members are destroyed after this body.
    ~Face()
    {
        if (face)
            FT_Done_Face(face);
    }

    // The one for that country of a collection, else the first.
    FT_Error Open(std::string_view in, const char* country = nullptr)
    {
        const auto open = [&](FT_Long index, FT_Face& to) {
            return FT_New_Memory_Face(Library(), reinterpret_cast<const FT_Byte*>(in.data()), FT_Long(in.size()), index,
                                      &to);
        };
        if (const FT_Error error = open(0, face))
            return error;
        for (FT_Long i = 1; country && i < face->num_faces; ++i) {
            FT_Face other = nullptr;
            if (open(i, other))
                continue;
            const bool isWanted = other->family_name && std::string_view(other->family_name).ends_with(country);
            // A wanted face takes the place of the first one, which is then released; any other is
            // released itself. Either way one face stays open.
            FT_Done_Face(isWanted ? std::exchange(face, other) : other);
            if (isWanted)
                break;
        }
        return 0;
    }

    // A length in the font's own units at a size.
    double Scaled(long length, int size) const
    {
        return face->units_per_EM ? double(length) * size / face->units_per_EM : size;
    }
};

FontSize::FontSize(Font& font, int size) : m_font(font), m_size(size)
{
    // All pages of all sizes start out as this one, so a new size costs little more than its
    // pointers. It must stay unwritten: a width put here would count for every size.
    static Page unknown = [] {
        Page page;
        page.fill(kUnknown);
        return page;
    }();
    m_pages.fill(&unknown);
    if (const Font::Face* face = font.m_face.get()) {
        m_ascent = int(std::lround(face->Scaled(face->face->ascender, size)));
        m_lineHeight = std::max(1, int(std::lround(face->Scaled(face->face->height, size))));
    } else {
        m_ascent = size;
        m_lineHeight = size * 6 / 5;
    }
}

int FontSize::FindAdvance(char32_t character)
{
    if (character >= 0x10000)
        if (const auto known = m_rare.find(character); known != m_rare.end())
            return known->second;

    double advance = 0;
    if (character == '\t') {
        advance = Advance(' ') * 4;
    } else if (!HasNoWidth(character)) {
        // The character may come from the default font, whose em can differ, so the length is
        // scaled by the face that has it. Unscaled loading gives font units and doesn't depend on
        // the size that Draw last set on the face.
        const Font* font = m_font.WhoHas(Plain(character));
        FT_Fixed units = 0;
        if (font && FT_Get_Advance(font->m_face->face, FT_Get_Char_Index(font->m_face->face, Plain(character)),
                                   FT_LOAD_NO_SCALE, &units) == 0)
            advance = font->m_face->Scaled(units, m_size);
        else
            advance = character < 0x80 ? m_size / 2 : m_size;
    }
    // Ends one below kUnknown, which marks a character not yet looked up; a width equal to it
    // would be sought again each time. A negative advance becomes 0 instead of wrapping.
    const uint16_t whole = uint16_t(std::clamp<long>(std::lround(advance), 0, kUnknown - 1));
    if (character >= 0x10000) {
        m_rare[character] = whole;
        return whole;
    }
    Page*& page = m_pages[character >> 8];
    // A page that isn't this size's own is the shared one and is copied before the write. U+56FD,
    // for example, is entry 0xfd of page 0x56. The pointer taken first is a reference into
    // m_pages, so the copy replaces it there.
    const bool isOwn = std::ranges::any_of(m_ownPages, [&](const auto& own) { return own.get() == page; });
    if (!isOwn)
        page = m_ownPages.emplace_back(std::make_unique<Page>(*page)).get();
    (*page)[character & 0xff] = whole;
    return whole;
}

int FontSize::Width(std::string_view utf8)
{
    int width = 0;
    for (size_t at = 0; at < utf8.size();)
        width += Advance(uint8_t(utf8[at]) < 0x80 ? char32_t(utf8[at++]) : common::NextCharacter(utf8, at));
    return width;
}

int FontSize::Width(std::u16string_view text)
{
    int width = 0;
    for (size_t i = 0; i < text.size(); ++i) {
        char32_t character = text[i];
        // Two halves make one character: D83D and DE00 give 0x10000 + (0x3D << 10) + 0x200, which
        // is U+1F600. A half without its partner is measured as a character of its own.
        if (character >= 0xd800 && character < 0xdc00 && i + 1 < text.size() && text[i + 1] >= 0xdc00 &&
            text[i + 1] < 0xe000)
            character = 0x10000 + ((character - 0xd800) << 10) + (char32_t(text[++i]) - 0xdc00);
        width += Advance(character);
    }
    return width;
}

Font::Font(std::string name) : m_name(std::move(name)), m_sizes(kMaxSize + 1) {}

Font::~Font() = default;

std::shared_ptr<Font> Font::FromFile(std::string name, common::MappedFile file)
{
    auto face = std::make_unique<Face>();
    face->file = std::move(file);
    const FT_Error error = face->Open(face->file.Bytes());
    if (error || !FT_IS_SCALABLE(face->face)) {
        LogError("font \"{}\" can't be read: {}. The default font is shown in its place.", name,
                 error ? Words(error) : "it has only fixed sizes");
        return Default();
    }
    std::shared_ptr<Font> font(new Font(std::move(name)));
    font->m_face = std::move(face);
    return font;
}

// Chosen once, at the first call; a defaultFile set later has no effect. It is tried first, then
// the package's fonts, then those of the system. The answer is never null: with no readable file
// it is a font without a face, which gives estimated widths and boxes.
const std::shared_ptr<Font>& Font::Default()
{
    static const std::shared_ptr<Font> font = [] {
        std::vector<std::string> files;
        if (!defaultFile.empty())
            files.push_back(defaultFile);
        for (const char* ending : {"otf", "ttc", "ttf"})
            files.push_back(fmt::format("{}/fonts/default.{}", Folders::Package(), ending));
        files.push_back("/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc");
        files.push_back("/usr/share/fonts/noto-cjk/NotoSansCJK-Regular.ttc");

        std::shared_ptr<Font> found(new Font("default"));
        for (const std::string& file : files) {
            std::error_code none;
            if (!std::filesystem::exists(file, none)) {
                if (file == defaultFile)
                    LogError("the default font {} isn't there", file);
                continue;
            }
            auto face = std::make_unique<Face>();
            face->file = common::MappedFile(file);
            if (const FT_Error error = face->Open(face->file.Bytes(), " SC")) {
                LogError("font {} can't be read: {}", file, Words(error));
                continue;
            }
            found->m_face = std::move(face);
            LogInfo("default font: {}", file);
            return found;
        }
        LogError("there is no default font: texts show boxes. Install fonts-noto-cjk or put a font at "
                 "{}/fonts/default.otf",
                 Folders::Package());
        return found;
    }();
    return font;
}

FontSize& Font::At(int size)
{
    size = std::clamp(size, 1, kMaxSize);
    std::unique_ptr<FontSize>& found = m_sizes[size_t(size)];
    if (!found)
        found.reset(new FontSize(*this, size));
    return *found;
}

Font* Font::WhoHas(char32_t character)
{
    const auto has = [character](const Font& font) {
        return font.m_face && FT_Get_Char_Index(font.m_face->face, character);
    };
    if (has(*this))
        return this;
    if (Font& other = *Default(); has(other)) // a megabyte, which many never need
        return &other;
    // Shared by all fonts: a character is told once, and after a hundred the set stops growing and
    // the log stays quiet.
    static std::set<char32_t> told;
    if (told.size() < 100 && told.insert(character).second)
        LogWarning("no font has the character U+{:04X}: a box is shown", uint32_t(character));
    return nullptr;
}

size_t Font::GlyphHash::operator()(const GlyphKey& key) const
{
    const uint64_t mixed = uint64_t(key.character) << 32 ^ uint64_t(std::bit_cast<uint32_t>(key.scale)) ^
                           uint64_t(uint32_t(key.size)) << 40;
    // The low bits of a product depend on the low bits of its factors alone, so the shift brings
    // down bits in which the character and size have a part too.
    return size_t(mixed * 0x9e3779b97f4a7c15u >> 16);
}

Glyph Font::GlyphOf(char32_t character, int size, float scale)
{
    character = Plain(character);
    if (character == ' ' || character == '\t' || HasNoWidth(character))
        return {};
    size = std::clamp(size, 1, kMaxSize);
    scale = std::clamp(scale, 0.1f, float(kMaxSize) * 2 / float(size));
    const GlyphKey key{character, size, scale};
    if (m_atlasVersion == GlyphAtlas::Version()) {
        if (const auto known = m_glyphs.find(key); known != m_glyphs.end())
            return known->second;
    }
    const Glyph glyph = Draw(character, size, scale);
    // Asked again because Draw itself may have emptied the sheet. What was remembered then points
    // to places that now hold other characters; the new glyph was placed afterwards and is kept
    // under the new version.
    if (m_atlasVersion != GlyphAtlas::Version()) {
        m_glyphs.clear();
        m_atlasVersion = GlyphAtlas::Version();
    }
    m_glyphs[key] = glyph;
    return glyph;
}

Glyph Font::Draw(char32_t character, int size, float scale)
{
    Glyph glyph;
    const Font* font = WhoHas(character);
    glm::ivec2 corner(0), extent(0); // in pixels: upper left from the pen, size
    std::vector<uint8_t> box;
    const uint8_t* alpha = nullptr;
    int pitch = 0;
    if (font) {
        FT_Face face = font->m_face->face;
        // FreeType counts in 64ths of a point, and at 72 dots an inch a point is a pixel: size 40
        // at scale 2.25 is 90 pixels, or 5760. All sizes share the face, so this is set before
        // each load.
        FT_Set_Char_Size(face, 0, FT_F26Dot6(std::lround(double(size) * scale * 64)), 72, 72);
        // Light hinting sharpens across only, so widths stay those of the table.
        const FT_Error error =
            FT_Load_Glyph(face, FT_Get_Char_Index(face, character), FT_LOAD_RENDER | FT_LOAD_TARGET_LIGHT);
        const FT_Bitmap& bitmap = face->glyph->bitmap;
        if (error || bitmap.pixel_mode != FT_PIXEL_MODE_GRAY) {
            LogWarning("font \"{}\": the character U+{:04X} can't be drawn", font->m_name, uint32_t(character));
            return glyph;
        }
        corner = {face->glyph->bitmap_left, face->glyph->bitmap_top};
        extent = {int(bitmap.width), int(bitmap.rows)};
        alpha = bitmap.buffer;
        pitch = bitmap.pitch;
    } else {
        // A frame for a character that no font has, one pixel in from the pen and standing on the
        // baseline: an advance of 40 at scale 1 gives 38 by 32. Three pixels is the least that
        // leaves a hole.
        const int advance = int(float(At(size).Advance(character)) * scale);
        extent = {std::max(advance - 2, 3), std::max(int(float(size) * scale * 0.8f), 3)};
        corner = {1, extent.y};
        box.resize(size_t(extent.x) * size_t(extent.y));
        for (int y = 0; y < extent.y; ++y)
            for (int x = 0; x < extent.x; ++x)
                if (x == 0 || y == 0 || x == extent.x - 1 || y == extent.y - 1)
                    box[size_t(y) * size_t(extent.x) + size_t(x)] = 255;
        alpha = box.data();
        pitch = extent.x;
    }
    if (extent.x == 0 || extent.y == 0 || !GlyphAtlas::Place(alpha, extent, pitch, glyph))
        return glyph;
    const glm::vec2 edge(GlyphAtlas::kPadding);
    // The corner is the upper left one with y up, so the lower edge is the top less the rows. The
    // padding is added because the place on the sheet includes it too, and dividing by the scale
    // leads back from pixels to units.
    glyph.from = (glm::vec2(corner.x, corner.y - extent.y) - edge) / scale;
    glyph.to = (glm::vec2(corner.x + extent.x, corner.y) + edge) / scale;
    glyph.isEmpty = false;
    return glyph;
}

namespace {

// Rows of pictures, each row as high as its first picture needed.
struct Packing {
    static constexpr int kFirstSide = 1024;
    static constexpr int kLastSide = 4096;

    struct Row {
        int y, height, used;
    };
    std::vector<uint8_t> alpha; // rows from the texture's lower edge up
    int side = kFirstSide;
    std::vector<Row> rows;
    int usedHeight = 0;
    int dirtyFrom = 0, dirtyTo = 0; // lines that the driver hasn't got
    int uploadedSide = 0;
    uint32_t version = 1;
    uint64_t clearedInFrame = ~0ull;
    std::shared_ptr<Texture> texture;

    void Clear(int newSide)
    {
        side = newSide;
        // Emptied even when the side stays, and all lines are marked, or old characters would show
        // around new ones at the driver.
        alpha.assign(size_t(side) * size_t(side), 0);
        rows.clear();
        usedHeight = 0;
        dirtyFrom = 0;
        dirtyTo = side;
    }

    // Takes the lowest row that is high enough but wastes little: a picture 40 high may use rows
    // of 40 to 52. Otherwise a new row is opened above the last. On failure nothing has changed.
    bool Find(glm::ivec2 size, glm::ivec2& at)
    {
        Row* best = nullptr;
        for (Row& row : rows)
            if (row.height >= size.y && row.height <= size.y + size.y / 4 + 2 && row.used + size.x <= side &&
                (!best || row.height < best->height))
                best = &row;
        if (!best) {
            if (usedHeight + size.y > side || size.x > side)
                return false;
            best = &rows.emplace_back(Row{usedHeight, size.y, 0});
            usedHeight += size.y;
        }
        at = {best->used, best->y};
        best->used += size.x;
        return true;
    }
};

Packing& TheSheet()
{
    static Packing sheet = [] {
        Packing fresh;
        fresh.Clear(Packing::kFirstSide);
        return fresh;
    }();
    return sheet;
}

} // namespace

const std::shared_ptr<Texture>& GlyphAtlas::Sheet()
{
    Packing& sheet = TheSheet();
    if (!sheet.texture) {
        sheet.texture.reset(new Texture());
        sheet.texture->m_name = "characters";
        sheet.texture->m_size = glm::ivec2(sheet.side);
        sheet.texture->m_beforeUse = &GlyphAtlas::Upload;
    }
    return sheet.texture;
}

uint32_t GlyphAtlas::Version()
{
    return TheSheet().version;
}

bool GlyphAtlas::Place(const uint8_t* alpha, glm::ivec2 size, int pitch, Glyph& glyph)
{
    Packing& sheet = TheSheet();
    const glm::ivec2 padded = size + 2 * kPadding;
    glm::ivec2 at;
    if (!sheet.Find(padded, at)) {
        const bool grows = sheet.side < Packing::kLastSide;
        // At full size the sheet is emptied at most once a frame. A second time would void
        // characters placed for the same frame, and those would push out others in turn.
        if (!grows && sheet.clearedInFrame == Clock::FrameCount()) {
            LogWarning("more characters at once than the sheet of {0} x {0} pixels holds: some are missing",
                       sheet.side);
            return false;
        }
        if (!grows)
            sheet.clearedInFrame = Clock::FrameCount();
        sheet.Clear(grows ? sheet.side * 2 : sheet.side);
        ++sheet.version;
        Sheet()->m_size = glm::ivec2(sheet.side);
        if (!sheet.Find(padded, at))
            return false;
    }
    // FreeType's first row is the upper one, the sheet's the lowest, so the rows are copied in
    // reverse.
    for (int y = 0; y < size.y; ++y)
        std::copy_n(alpha + ptrdiff_t(size.y - 1 - y) * pitch, size.x,
                    sheet.alpha.data() + size_t(at.y + kPadding + y) * size_t(sheet.side) + size_t(at.x + kPadding));
    sheet.dirtyFrom = std::min(sheet.dirtyFrom, at.y);
    sheet.dirtyTo = std::max(sheet.dirtyTo, at.y + padded.y);
    glyph.uvFrom = glm::vec2(at) / float(sheet.side);
    glyph.uvTo = glm::vec2(at + padded) / float(sheet.side);
    return true;
}

void GlyphAtlas::Upload(Texture& texture)
{
    Packing& sheet = TheSheet();
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    // The texture is made anew when there is none, when the sheet has grown, or when the surface
    // is another one. In the last case the old number isn't deleted, since it may by now name a
    // texture of the new surface.
    if (texture.m_surface != Surface::Serial() || !texture.m_id || sheet.uploadedSide != sheet.side) {
        if (texture.m_id && texture.m_surface == Surface::Serial())
            glDeleteTextures(1, &texture.m_id);
        texture.m_surface = Surface::Serial();
        sheet.uploadedSide = sheet.side;
        glGenTextures(1, &texture.m_id);
        texture.ApplySampling();
        glTexImage2D(GL_TEXTURE_2D, 0, GL_R8, sheet.side, sheet.side, 0, GL_RED, GL_UNSIGNED_BYTE, sheet.alpha.data());
        // The one channel is read as alpha with white as the colour, so a character takes the
        // colour of its vertices.
        for (const GLenum channel : {GL_TEXTURE_SWIZZLE_R, GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B})
            glTexParameteri(GL_TEXTURE_2D, channel, GL_ONE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_A, GL_RED);
    } else if (sheet.dirtyFrom < sheet.dirtyTo) {
        glBindTexture(GL_TEXTURE_2D, texture.m_id);
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, sheet.dirtyFrom, sheet.side, sheet.dirtyTo - sheet.dirtyFrom, GL_RED,
                        GL_UNSIGNED_BYTE, sheet.alpha.data() + size_t(sheet.dirtyFrom) * size_t(sheet.side));
    }
    // An empty range from which the minimum and maximum in Place can start.
    sheet.dirtyFrom = sheet.side;
    sheet.dirtyTo = 0;
}

} // namespace engine

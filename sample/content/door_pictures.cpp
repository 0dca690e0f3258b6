// What one sees before the world: its name as a brush would write it, and the pictures by which roles are chosen.
#include "sample/content/commands.h"
#include "sample/content/painter.h"
#include "sample/content/resources.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_MODULE_H

#include <algorithm>
#include <cmath>
#include <memory>
#include <stdexcept>

namespace sample {
namespace {

const vec4 Brass = Colour(0xd9b56a), OldBrass = Colour(0x6d4c22), PaleBrass = Colour(0xf6e3ad),
           Night = Colour(0x171326);

// ---- The name

// A character of the font as distances from its edge, around its middle.
class Letter {
public:
    Letter(char32_t character, int size)
    {
        constexpr const char* kFile = "/usr/share/fonts/opentype/noto/NotoSerifCJK-Bold.ttc";
        constexpr FT_Long kSimplifiedChinese = 2; // in the collection's order
        FT_Library library = nullptr;
        FT_Face face = nullptr;
        int spread = kSpread;
        const bool isDrawn =
            !FT_Init_FreeType(&library) && !FT_Property_Set(library, "sdf", "spread", &spread) &&
            !FT_New_Face(library, kFile, kSimplifiedChinese, &face) && !FT_Set_Pixel_Sizes(face, 0, FT_UInt(size)) &&
            !FT_Load_Char(face, character, FT_LOAD_NO_HINTING) && !FT_Render_Glyph(face->glyph, FT_RENDER_MODE_SDF);
        if (isDrawn) {
            const FT_Bitmap& drawn = face->glyph->bitmap;
            m_size = {int(drawn.width), int(drawn.rows)};
            for (int y = 0; y < m_size.y; ++y)
                m_values.insert(m_values.end(), drawn.buffer + y * drawn.pitch,
                                drawn.buffer + y * drawn.pitch + m_size.x);
        }
        FT_Done_FreeType(library); // its faces too
        if (!isDrawn)
            throw std::runtime_error(std::string(kFile) + " can't be drawn with");
    }

    float operator()(vec2 at) const
    {
        const vec2 place = vec2(at.x, -at.y) + vec2(m_size) / 2.f - 0.5f, whole = glm::floor(place),
                   part = place - whole;
        const int x = int(whole.x), y = int(whole.y);
        return glm::mix(glm::mix(At(x, y), At(x + 1, y), part.x), glm::mix(At(x, y + 1), At(x + 1, y + 1), part.x),
                        part.y);
    }

private:
    static constexpr int kSpread = 30;
    float At(int x, int y) const
    {
        if (x < 0 || y < 0 || x >= m_size.x || y >= m_size.y)
            return float(kSpread);
        return float(128 - int(m_values[size_t(x) + size_t(y) * size_t(m_size.x)])) / 128 * float(kSpread);
    }

    glm::ivec2 m_size{0};
    std::vector<uint8_t> m_values;
};

float Patches(vec2 at, int seed)
{
    const float row = std::floor(at.y);
    return glm::mix(Noise(at.x + row * 17.3f, seed), Noise(at.x + (row + 1) * 17.3f, seed), Smooth(0, 1, at.y - row));
}

// The font's thin strokes swell, corners grow round, and the edge runs as ink does on paper.
Shape Brushed(std::shared_ptr<const Letter> letter, int seed)
{
    return [=](vec2 at) {
        at += 5.f * vec2(Patches(at * 0.018f + 20.f, seed) - 0.5f, Patches(at * 0.018f + 50.f, seed + 1) - 0.5f);
        float sum = (*letter)(at) * 2;
        for (const vec2 way :
             {vec2(6, 0), vec2(-6, 0), vec2(0, 6), vec2(0, -6), vec2(4, 4), vec2(-4, 4), vec2(4, -4), vec2(-4, -4)})
            sum += (*letter)(at + way);
        const float pressed = 3.6f + 6.2f * Patches(at * 0.016f + 90.f, seed + 2);
        return sum / 10 - pressed + 1.5f * (Patches(at * 0.11f + 30.f, seed + 3) - 0.5f);
    };
}

// Where the brush ran dry, its hairs leave lines along the stroke.
Ink Dry(std::shared_ptr<const Letter> letter, vec4 bottom, vec4 top, float half, int seed)
{
    return [=](vec2 at) {
        vec4 ink = glm::mix(bottom, top, Smooth(-half, half, at.y));
        const float dry = Smooth(0.52f, 0.78f, Patches(at * 0.017f + 70.f, seed + 5));
        if (dry <= 0)
            return ink;
        const auto room = [&](vec2 way) { // to the edge
            float far = 0;
            while (far < 90 && (*letter)(at + way * far) < 0)
                far += 9;
            return far;
        };
        const float lies = room({1, 0}) + room({-1, 0}) - room({0, 1}) - room({0, -1});
        const float hair = lies > 0 ? Noise(at.y * 0.26f + at.x * 0.012f + 300, seed + 7)
                                    : Noise(at.x * 0.26f + at.y * 0.012f + 300, seed + 6);
        ink.a *= 1 - 0.55f * dry * Smooth(0.46f, 0.70f, hair) * Smooth(15, 60, std::abs(lies));
        return ink;
    };
}

// Our seal: a red paper lantern with the river on it.
void Seal(Painter& to, vec2 at)
{
    const Shape body = Moved(Join(Block({0, 0}, {37, 44}, 33), Block({0, 0}, {26, 48}, 10)), at);
    to.Glow(at, 105, Colour(0xff7a3a, 0.42f));
    to.Fill(Join(Stroke(at + vec2(0, 50), at + vec2(0, 84), 4), Stroke(at + vec2(0, -50), at + vec2(0, -90), 7, 4)),
            Plain(Colour(0xb8362a)), 1.5f);
    to.Fill(body, Around(Colour(0xf0603a), Colour(0xa81f22), at + vec2(-6, 8), 60), 1.5f);
    for (const float rib : {-21.f, 0.f, 21.f})
        to.Fill(Common(Grow(body, -1), Without(Disc(at - vec2(std::copysign(140.f, rib) - rib, 0), 140),
                                               Disc(at - vec2(std::copysign(140.f, rib) - rib, 0), 138))),
                Plain(Colour(0x7c1519, 0.4f)), 1.5f);
    for (const float cap : {47.f, -47.f})
        to.Fill(Block(at + vec2(0, cap), {22, 5}, 3), Upward(OldBrass, PaleBrass, at.y + cap - 6, at.y + cap + 6),
                1.2f);
    // The moon over three waves.
    to.Fill(Disc(at + vec2(0, 17), 9), Plain(Colour(0xfff0cf)), 1.2f);
    for (int wave = 0; wave < 3; ++wave)
        to.Fill(
            [=](vec2 point) {
                const vec2 from = point - at - vec2(0, -3.f - 10 * float(wave));
                return std::max(std::abs(from.y - 2.6f * std::sin(from.x * 0.3f + float(wave) * 1.7f)) - 1.9f,
                                std::abs(from.x) - 25 + 4 * float(wave));
            },
            Plain(Colour(0xfff0cf)), 1.2f);
}

Painter Name()
{
    Painter to({1040, 400});
    struct Part {
        char32_t character;
        int size;
        vec2 at;
        float turn;
    };
    constexpr Part kParts[] = {
        {U'浮', 330, {-344, 4}, 2.5f}, {U'灯', 292, {-34, -14}, -1.5f}, {U'洲', 322, {272, 2}, 1.5f}};
    std::vector<std::pair<Shape, Ink>> letters;
    int seed = 11;
    for (const Part& part : kParts) {
        const auto letter = std::make_shared<const Letter>(part.character, part.size);
        const Ink ink = Dry(letter, Colour(0xf7c877), Colour(0xfff8e6), 150, seed);
        const float angle = glm::radians(-part.turn);
        const auto own = [=](vec2 at) {
            const vec2 from = at - part.at;
            return vec2(from.x * std::cos(angle) - from.y * std::sin(angle),
                        from.x * std::sin(angle) + from.y * std::cos(angle));
        };
        const Shape shape = Brushed(letter, seed);
        letters.emplace_back([=](vec2 at) { return shape(own(at)); }, [=](vec2 at) { return ink(own(at)); });
        seed += 10;
    }
    for (const auto& [shape, ink] : letters)
        to.Fill(Grow(Moved(shape, {3, -6}), 2), Plain(Night * vec4(1, 1, 1, 0.62f)), 26);
    for (const auto& [shape, ink] : letters)
        to.Fill(shape, ink, 1.6f);
    Seal(to, {462, 52});
    return to;
}

// ---- Buttons

// The one to go on: lamplight behind paper.
Painter Go(int state)
{
    Painter to({300, 84});
    const float light = state == 1 ? 1.08f : state == 2 ? 0.86f : 1;
    const Shape plate = Block(vec2(0), {138, 30}, 30);
    to.Fill(Grow(plate, 3), Plain(Colour(state == 3 ? 0x20242e : 0xffa040, state == 3 ? 0.5f : 0.34f * light)), 16);
    to.Fill(Grow(plate, 2.5f), Upward(Colour(0x5a3512), Colour(0x8a5a22), -32, 32), 1.2f);
    const uint32_t low = state == 3 ? 0x6a6862 : 0xe9a03c, high = state == 3 ? 0x8f8b80 : 0xffe9b4;
    to.Fill(plate,
            Upward(Colour(low) * vec4(light, light, light, 1), Colour(high) * vec4(light, light, light, 1), -30, 30),
            1.2f);
    to.Fill(Without(Grow(plate, -4), Grow(plate, -5.2f)), Plain(Colour(0x7a4a16, 0.45f)), 1.2f);
    for (const float side : {-1.f, 1.f})
        to.Fill(Turned(Block({side * 112, 0}, vec2(4.5f), 1), 45, {side * 112, 0}), Plain(Colour(0x7a4a16, 0.8f)));
    return to;
}

// Other ways stand back: words on dark glass.
Painter Quiet(int state)
{
    Painter to({128, 44});
    const Shape plate = Block(vec2(0), {62, 20}, 20);
    to.Fill(plate, Plain(Colour(state == 1 ? 0x2c3b5c : state == 2 ? 0x0a0f1c : 0x131a2e, 0.66f)), 1.4f);
    to.Fill(Without(plate, Grow(plate, -1.2f)), Plain(Colour(0xe8cf9a, state == 3 ? 0.1f : 0.28f)), 1.2f);
    return to;
}

// ---- Jobs

void Knots(Painter& to, vec2 from, vec2 way, int count, uint32_t colour)
{
    const vec2 across(-way.y, way.x);
    for (int i = 1; i < count; ++i) {
        const vec2 at = from + way * (44.f * float(i) / float(count));
        to.Fill(Stroke(at - across * 2.6f, at + across * 2.6f, 1.6f), Plain(Colour(colour)));
    }
}

void Emblem(Painter& to, vec2 at, int job)
{
    constexpr uint32_t kGrounds[][2] = {
        {0x8a3a2c, 0x2c1216}, {0x2c6a86, 0x0e1f30}, {0x6a4a86, 0x1c1430}, {0x4a7340, 0x14241a}};
    to.Fill(Disc(at, 29), Upward(OldBrass, PaleBrass, at.y - 29, at.y + 29), 1.2f);
    to.Fill(Disc(at, 26.5f), Around(Colour(kGrounds[job][0]), Colour(kGrounds[job][1]), at + vec2(0, 5), 30), 1.2f);
    const vec4 wood = Colour(0x9a6638), steel = Colour(0xd4dde6);
    const vec2 way = glm::normalize(vec2(1, 1)), back = glm::normalize(vec2(-1, 1));
    switch (job) {
    case 0: { // a sword of bamboo over an iron oar
        const Shape oar = Stroke(at - back * 21.f, at + back * 8.f, 3.4f),
                    blade = Stroke(at + back * 9.f, at + back * 19.f, 9, 11);
        to.Fill(oar, Plain(wood));
        to.Fill(blade, Lit(blade, steel, 4));
        const Shape sword = Stroke(at - way * 12.f, at + way * 22.f, 5.4f, 2.f);
        to.Fill(Grow(sword, 1.2f), Plain(Colour(0x1c1410)));
        to.Fill(sword, Lit(sword, Colour(0xb9d987), 3));
        Knots(to, at - way * 14.f, way, 5, 0x5f8040);
        to.Fill(Stroke(at - way * 13.f - back * 6.f, at - way * 13.f + back * 6.f, 3), Plain(Brass));
        to.Fill(Stroke(at - way * 14.f, at - way * 21.f, 4), Plain(wood));
        break;
    }
    case 1: { // a staff with a stone that glows as fireflies do
        const Shape staff = Stroke(at - way * 22.f, at + way * 6.f, 3.6f, 4.4f);
        to.Fill(staff, Lit(staff, wood, 3));
        to.Glow(at + way * 12.f, 20, Colour(0xb8ffb0, 0.75f));
        to.Fill(Disc(at + way * 12.f, 7.5f),
                Around(Colour(0xfaffe0), Colour(0x6fd88a), at + way * 12.f + vec2(-2, 3), 11));
        for (const float side : {-1.f, 1.f})
            to.Fill(Stroke(at + way * 4.f, at + way * 10.f + back * side * 8.5f, 2.6f), Plain(wood));
        break;
    }
    case 2: { // a paper charm, sealed in red
        const Shape paper = Turned(Block(at, {10, 18}, 1.5f), 10, at);
        to.Glow(at, 26, Colour(0xffc070, 0.35f));
        to.Fill(paper, Upward(Colour(0xe8b85a), Colour(0xffe9ac), at.y - 18, at.y + 18));
        const vec4 red = Colour(0xb3261e);
        for (const auto& [from, end] : {std::pair(vec2(-5, 12), vec2(5, 12)),
                                        {vec2(0, 14), vec2(0, -3)},
                                        {vec2(-5, 6), vec2(5, 6)},
                                        {vec2(-5, 0), vec2(5, -1)},
                                        {vec2(0, -3), vec2(-5, -9)},
                                        {vec2(0, -3), vec2(5, -9)},
                                        {vec2(-4, -13), vec2(4, -13)}})
            to.Fill(Turned(Stroke(at + from, at + end, 2), 10, at), Plain(red));
        break;
    }
    default: { // a bow, drawn
        const vec2 middle = at - vec2(12, 0);
        const Shape bow =
            Common(Without(Disc(middle, 23), Disc(middle - vec2(3.6f, 0), 22.4f)), Block(at + vec2(12, 0), {18, 20}));
        to.Fill(Join(Stroke(at + vec2(-1, 19), at + vec2(-11, 0), 1.2f),
                     Stroke(at + vec2(-11, 0), at + vec2(-1, -19), 1.2f)),
                Plain(PaleBrass));
        to.Fill(bow, Lit(bow, Colour(0xc98a4a), 3));
        to.Fill(Stroke(at + vec2(-14, 0), at + vec2(17, 0), 2.2f), Plain(steel));
        to.Fill(Polygon({at + vec2(16, 4.5f), at + vec2(24, 0), at + vec2(16, -4.5f)}), Plain(steel));
        to.Fill(Join(Stroke(at + vec2(-14, 0), at + vec2(-19, 4), 2), Stroke(at + vec2(-14, 0), at + vec2(-19, -4), 2)),
                Plain(Colour(0xe2624c)));
        break;
    }
    }
}

// Room for a picture at the left and a word at the right. The chosen one is lit.
Painter Card(int state, int job)
{
    constexpr int kChosen = 2;
    Painter to({156, 76});
    const Shape plate = Block(vec2(0), {76, 36}, 12);
    to.Fill(Grow(plate, 1.5f),
            state == kChosen ? Upward(Colour(0xd08a34), PaleBrass, -38, 38) : Plain(Colour(0x6d5a3a, 0.8f)), 1.4f);
    to.Fill(Grow(plate, -0.8f),
            state == kChosen ? Upward(Colour(0x5a3410), Colour(0x8a5a22), -38, 38)
                             : Upward(Colour(0x121829), Colour(state == 1 ? 0x33405e : 0x222b42), -38, 38),
            1.4f);
    if (state == kChosen)
        to.Glow({-40, 0}, 60, Colour(0xffb050, 0.3f));
    if (job >= 0)
        Emblem(to, {-40, 0}, job);
    return to;
}

void MakeDoorPictures(const std::string&, const std::string&)
{
    Paintings all;
    all.emplace(1969000000, Name());
    for (int state = 0; state < 4; ++state) {
        all.emplace(1969000010 + state, Go(state));
        all.emplace(1969000020 + state, Quiet(state));
        for (int job = -1; job < 4; ++job)
            all.emplace(1969000030 + 4 * (job + 1) + state, Card(state, job));
    }
    Resources::The().InstallPictures(SpritesOf(std::move(all)));
}
const ContentStep s_doorPictures{102, "the name and the choice of roles", MakeDoorPictures};

} // namespace
} // namespace sample

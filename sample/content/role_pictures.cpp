// What the windows about roles are drawn with: caps of keys, rows of skills, and the marks of worn things.
#include "sample/content/commands.h"
#include "sample/content/painter.h"
#include "sample/content/resources.h"

#include <array>

namespace sample {
namespace {

const vec4 Brass = Colour(0xd9b56a), OldBrass = Colour(0x6d4c22), PaleBrass = Colour(0xf6e3ad);

Shape Lines(std::initializer_list<std::pair<vec2, vec2>> strokes, vec2 at, float width = 2.4f)
{
    Shape all = [](vec2) { return 1e6f; };
    for (const auto& [from, to] : strokes)
        all = Join(all, Stroke(from + at, to + at, width));
    return all;
}

// Of straight lines, as on an old counter.
Shape Digit(int digit, vec2 at)
{
    constexpr std::array<std::pair<vec2, vec2>, 7> kSegments{{{{-3, 6}, {3, 6}},
                                                              {{3, 6}, {3, 0}},
                                                              {{3, 0}, {3, -6}},
                                                              {{-3, -6}, {3, -6}},
                                                              {{-3, 0}, {-3, -6}},
                                                              {{-3, 6}, {-3, 0}},
                                                              {{-3, 0}, {3, 0}}}};
    constexpr int kLit[] = {0x3f, 0x06, 0x5b, 0x4f, 0x66, 0x6d, 0x7d, 0x07, 0x7f, 0x6f};
    Shape all = [](vec2) { return 1e6f; };
    for (size_t i = 0; i < kSegments.size(); ++i)
        if (kLit[digit] >> i & 1)
            all = Join(all, Stroke(kSegments[i].first + at, kSegments[i].second + at, 2.4f));
    return all;
}

Shape Keyboard()
{
    const Shape keys =
        Lines({{{-8, 3}, {-7, 3}}, {{-3, 3}, {-2, 3}}, {{2, 3}, {3, 3}}, {{7, 3}, {8, 3}}, {{-5, -3}, {5, -3}}},
              vec2(0), 2.6f);
    return Join(Without(Block(vec2(0), {15, 10}, 3), Block(vec2(0), {13, 8}, 2)), keys);
}

// The cap of F1 to F8, of the same with Ctrl, or of one that is still to be chosen; for each state of a button.
void AddKey(Paintings& all, int64_t id, int key)
{
    const Shape letter = key < 8 ? Lines({{{-3, -6}, {-3, 6}}, {{-3, 6}, {3, 6}}, {{-3, 0}, {2, 0}}}, {-7, 1})
                                 : Lines({{{3, 6}, {-3, 6}}, {{-3, 6}, {-3, -6}}, {{-3, -6}, {3, -6}}}, {-7, 1});
    for (int state = 0; state < 4; ++state) {
        Painter to({56, 48});
        const Shape cap = Block(vec2(0), {26, 22}, 7);
        to.Fill(cap, Upward(OldBrass, state == 3 ? OldBrass : Brass, -18, 18));
        to.Fill(Grow(cap, -2), Upward(Colour(0x161b24), Colour(state == 1 ? 0x4a5a6c : 0x2c3946), -18, 18));
        const Ink ink = Plain(state == 3 ? Colour(0x55524c) : PaleBrass);
        if (key < 0)
            to.Fill(Keyboard(), ink);
        else
            to.Fill(Join(letter, Digit(key % 8 + 1, {7, 1})), ink);
        all.emplace(id + state, std::move(to));
    }
}

Painter SkillRow(bool isOn)
{
    Painter to({280, 64});
    const Shape board = Block(vec2(0), {139, 31}, 8);
    to.Fill(board, Upward(OldBrass, isOn ? Brass : Colour(0x555048), -32, 32));
    to.Fill(Grow(board, -1.6f),
            isOn ? Upward(Colour(0x1d1a16), Colour(0x352a1c), -32, 32) : Plain(Colour(0x1b1c1f, 0.92f)));
    return to;
}

// A cracked plate.
Painter Worn(uint32_t light, uint32_t dark)
{
    Painter to({28, 28});
    const Shape plate = Join(Block({0, 4}, {10, 8}, 2), Polygon({{-10, 0}, {10, 0}, {0, -13}}));
    to.Fill(Grow(plate, 1.5f), Plain(Colour(0x140c08)));
    to.Fill(plate, Upward(Colour(dark), Colour(light), -13, 12));
    to.Fill(Lines({{{3, 12}, {-3, 4}}, {{-3, 4}, {3, -1}}, {{3, -1}, {-1, -9}}}, vec2(0), 1.8f),
            Plain(Colour(0x140c08)));
    return to;
}

void MakeRolePictures(const std::string&, const std::string&)
{
    Paintings keys, rows, worn;
    for (int key = -1; key < 16; ++key)
        AddKey(keys, 1931950000 + 4 * (key + 1), key);
    Painter ring({48, 48});
    ring.Fill(Without(Disc(vec2(0), 23), Disc(vec2(0), 19)), Upward(OldBrass, PaleBrass, -23, 23));
    keys.emplace(1931960000, std::move(ring));
    rows.emplace(1906200019, SkillRow(true));
    rows.emplace(1906200020, SkillRow(false));
    Painter bar({230, 8});
    bar.Fill(Block(vec2(0), {115, 4}, 4), Upward(Colour(0xa8601c), Colour(0xffd27a), -4, 4));
    rows.emplace(1906200042, std::move(bar));
    worn.emplace(1902700052, Worn(0xfff0a0, 0xd39a26));
    worn.emplace(1902700053, Worn(0xffb0a0, 0xb01c14));
    for (Paintings* const paintings : {&keys, &rows, &worn})
        Resources::The().InstallPictures(SpritesOf(std::move(*paintings)));
}
const ContentStep s_rolePictures{102, "keys, skills and worn things", MakeRolePictures};

} // namespace
} // namespace sample

// What stands over heads and lies on the ground: bars, numbers of damage with their labels, frames of stalls, marks,
// and heaps of coins.
#include "sample/content/commands.h"
#include "sample/content/painter.h"
#include "sample/content/resources.h"

#include <algorithm>
#include <cmath>

namespace sample {
namespace {

// ---- Bars

void Bars(Paintings& all)
{
    constexpr int64_t kBack = 1850000038;
    constexpr vec2 kHalf(29, 3);
    Painter back({62, 10});
    back.Fill(Block({0, 0}, kHalf + vec2(2), 2), Plain(Colour(0x140d08, 0.85f)));
    back.Fill(Block({0, 0}, kHalf + vec2(1), 2), Plain(Colour(0x6d4c22, 0.9f)));
    back.Fill(Block({0, 0}, kHalf, 1), Plain(Colour(0x1c1210)));
    all.emplace(kBack, back);
    const std::pair<int64_t, uint32_t> fills[] = {
        {kBack + 1, 0xd8402c}, {1850000544, 0xe7c04a}, {1850000545, 0x3f86d8}, {1850000040, 0x58b04a}};
    for (const auto& [id, colour] : fills) {
        Painter fill({62, 10});
        const vec4 ink = Colour(colour);
        fill.Fill(Block({0, 0}, kHalf, 1),
                  Upward(ink * vec4(0.6f, 0.6f, 0.6f, 1), glm::min(ink * 1.35f, vec4(1)), -3, 3));
        all.emplace(id, fill);
    }
}

// ---- Digits, written with a brush

using Line = std::vector<vec2>; // in a box from (-1, -1) to (1, 1)

Line Arc(vec2 middle, vec2 radius, float from, float to)
{
    Line line;
    for (int i = 0; i <= 10; ++i) {
        const float angle = glm::radians(glm::mix(from, to, float(i) / 10));
        line.push_back(middle + radius * vec2(std::cos(angle), std::sin(angle)));
    }
    return line;
}

// Ten digits, plus and minus.
std::vector<std::vector<Line>> Characters()
{
    return {
        {Arc({0, 0}, {0.8f, 1}, 0, 360)},
        {{{-0.5f, 0.6f}, {0.15f, 1}, {0.15f, -1}}},
        {Arc({0, 0.45f}, {0.75f, 0.55f}, 160, -25), {{0.68f, 0.22f}, {-0.8f, -1}, {0.8f, -1}}},
        {Arc({0, 0.5f}, {0.65f, 0.5f}, 150, -90), Arc({0, -0.5f}, {0.75f, 0.5f}, 90, -150)},
        {{{0.35f, -1}, {0.35f, 1}, {-0.85f, -0.35f}, {0.85f, -0.35f}}},
        {{{0.7f, 1}, {-0.6f, 1}, {-0.7f, 0.15f}}, Arc({-0.05f, -0.35f}, {0.8f, 0.65f}, 140, -145)},
        {Arc({0.1f, 0}, {0.85f, 1}, 70, 180), Arc({0, -0.4f}, {0.75f, 0.6f}, 0, 360)},
        {{{-0.75f, 1}, {0.75f, 1}, {-0.2f, -1}}},
        {Arc({0, 0.5f}, {0.6f, 0.5f}, 0, 360), Arc({0, -0.5f}, {0.75f, 0.5f}, 0, 360)},
        {Arc({0, 0.4f}, {0.75f, 0.6f}, 0, 360), Arc({-0.1f, 0}, {0.85f, 1}, 0, -110)},
        {{{-0.7f, 0}, {0.7f, 0}}, {{0, 0.6f}, {0, -0.6f}}},
        {{{-0.6f, 0}, {0.6f, 0}}},
    };
}

void Digits(Paintings& all, int64_t first, float height, uint32_t top, uint32_t bottom)
{
    const float width = height * 0.62f, pen = height * 0.17f;
    const vec2 half(width / 2 - pen, height / 2 - pen);
    int64_t id = first;
    for (const std::vector<Line>& lines : Characters()) {
        Shape ink = [](vec2) { return 1e6f; };
        for (const Line& line : lines)
            for (size_t i = 1; i < line.size(); ++i)
                ink = Join(ink, Stroke(line[i - 1] * half, line[i] * half, pen));
        Painter to({int(width), int(height)});
        to.Fill(Grow(ink, 1.6f), Plain(Colour(0x1d0d08, 0.95f)));
        to.Fill(ink, Upward(Colour(bottom), Colour(top), -height / 3, height / 3));
        all.emplace(id++, to);
    }
}

// ---- Labels beside the numbers: a splash, a gust, a shield, a star

constexpr int64_t kLabels = 1907700000;

void MakeLabels(Paintings& all)
{
    Painter miss({44, 28}), critical({36, 36}), immune({30, 32}), more({28, 28}), learnt({28, 28});
    for (int i = 0; i < 3; ++i) {
        const float y = 7 - 7 * float(i);
        const Shape gust = Stroke({-18 + 4 * float(i), y}, {14 - 3 * float(i), y + 2}, 4, 1);
        miss.Fill(Grow(gust, 1.5f), Plain(Colour(0x1a2838, 0.9f)));
        miss.Fill(gust, Plain(Colour(0xd6ecf7)));
    }
    const auto star = [](float outer, float inner, int points) {
        std::vector<vec2> corners;
        for (int i = 0; i < points * 2; ++i) {
            const float angle = float(M_PI) * (0.5f - float(i) / float(points)), radius = i % 2 ? inner : outer;
            corners.push_back(vec2(std::cos(angle), std::sin(angle)) * radius);
        }
        return Polygon(std::move(corners));
    };
    critical.Fill(star(17, 8, 8), Plain(Colour(0x3a0d08)));
    critical.Fill(star(14, 7, 8), Around(Colour(0xfff0a8), Colour(0xe2452a), {0, 0}, 14));
    const Shape shield = Polygon({{-12, 12}, {0, 14}, {12, 12}, {11, -4}, {0, -14}, {-11, -4}});
    immune.Fill(Grow(shield, 1), Plain(Colour(0x231a10)));
    immune.Fill(shield, Upward(Colour(0x7a5a2c), Colour(0xf6e3ad), -14, 14));
    more.Fill(star(13, 5, 4), Plain(Colour(0x1b1030)));
    more.Fill(star(11, 4, 4), Plain(Colour(0xc99bff)));
    learnt.Fill(star(13, 6, 5), Plain(Colour(0x2b1c08)));
    learnt.Fill(star(11, 5, 5), Plain(Colour(0xffd873)));
    int64_t id = kLabels;
    for (const Painter* const label : {&miss, &critical, &immune, &more, &learnt})
        all.emplace(id++, *label);
    // An arrow over whom the scripts mark.
    Painter mark({28, 32});
    const Shape arrow = Polygon({{-12, 2}, {-5, 2}, {-5, 14}, {5, 14}, {5, 2}, {12, 2}, {0, -14}});
    mark.Fill(arrow, Plain(Colour(0x2b1c08)));
    mark.Fill(Grow(arrow, -2), Upward(Colour(0xe2552f), Colour(0xffd27a), -12, 12));
    all.emplace(id, mark);
}

// ---- Stalls: cloth between two poles, lit while the pointer is on it

void StallFrames(Paintings& all)
{
    constexpr int64_t kFirst = 1907710000;
    constexpr uint32_t kCloths[] = {0x7a2f22, 0xb5522a, 0x2f6f73};
    for (int i = 0; i < 3; ++i) {
        Painter to({160, 32});
        to.Fill(Block({0, 0}, {76, 13}, 4), Plain(Colour(0xd9b56a)));
        to.Fill(Block({0, 0}, {74, 11}, 3),
                Upward(Colour(kCloths[i]) * vec4(0.6f, 0.6f, 0.6f, 1), Colour(kCloths[i]), -11, 11));
        for (const float side : {-1.f, 1.f})
            to.Fill(Block({side * 77, 0}, {2.5f, 16}, 2), Plain(Colour(0x6d4c22)));
        all.emplace(kFirst + i, to);
    }
}

// ---- Coins: the more there are, the higher the heap

void Coins(Paintings& all)
{
    constexpr int64_t kFirst = 1990265531;
    constexpr int kCounts[] = {2, 4, 8, 14, 22};
    for (int heap = 0; heap < 5; ++heap) {
        Painter to({64, 64});
        for (int i = 0; i < kCounts[heap]; ++i) {
            const int row = i < 7 ? 0 : i < 13 ? 1 : i < 18 ? 2 : 3;
            const int inRow = i - (row == 0 ? 0 : row == 1 ? 7 : row == 2 ? 13 : 18);
            const vec2 at((float(inRow) - 3 + float(row) / 2) * 7 + 2 * Noise(float(i), 3), -20 + 9 * float(row));
            const Shape coin = [at](vec2 point) { return std::hypot(point.x - at.x, (point.y - at.y) * 1.6f) - 8; };
            const Shape hole = Block(at, {2, 1.4f});
            to.Fill(Grow(coin, 1), Plain(Colour(0x3a2412)));
            to.Fill(coin, Around(Colour(0xffe9a0), Colour(0xb0762c), at + vec2(-2, 2), 9));
            to.Fill(hole, Plain(Colour(0x5a3a14)));
        }
        all.emplace(kFirst + heap, to);
    }
}

void MakeOverhead(const std::string&, const std::string&)
{
    Paintings parts;
    Bars(parts);
    // The fonts of Setting/FrameworkSetting/FontSetting.xml that are made of pictures.
    constexpr int64_t kNumbers = 1907720000;
    Digits(parts, kNumbers, 26, 0xffffff, 0xf2c26a);       // on others
    Digits(parts, kNumbers + 20, 34, 0xffe27a, 0xf0602a);  // heavily
    Digits(parts, kNumbers + 40, 26, 0xffb0a0, 0xd8281c);  // on the player
    Digits(parts, kNumbers + 60, 34, 0xff8a70, 0xb01010);  // heavily
    Digits(parts, kNumbers + 80, 26, 0xd8ffb0, 0x3fa83a);  // health that comes back
    Digits(parts, kNumbers + 100, 24, 0xc8e8ff, 0x3f86d8); // mana
    Digits(parts, kNumbers + 120, 24, 0xfff0b8, 0xd9a53a); // experience
    Digits(parts, 1853200033, 18, 0xffe27a, 0xf0602a);     // what is given on top of a payment
    MakeLabels(parts);
    StallFrames(parts);
    Coins(parts);
    Resources::The().InstallPictures(SpritesOf(std::move(parts)));
}
const ContentStep s_overhead{103, "bars, numbers and marks over heads", MakeOverhead};

} // namespace
} // namespace sample

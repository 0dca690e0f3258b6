// The pictures of the sample: what stands behind the loading, the parts of windows, and two hundred things to carry.
#include "sample/content/commands.h"
#include "sample/content/files.h"
#include "sample/content/painter.h"
#include "sample/content/resources.h"

#include <fmt/format.h>

#include <array>
#include <cmath>

namespace sample {
namespace {

using engine::LooseSprite;
using engine::Picture;
using glm::vec3;

const vec4 Gold = Colour(0xd9b56a), PaleGold = Colour(0xf6e3ad), DarkGold = Colour(0x6d4c22), Night = Colour(0x141724),
           Steel = Colour(0xc4cfdc), Leather = Colour(0x7a4a2a), Line = Colour(0x0b0c12, 0.9f);

// A shape with its dark line and light from above.
void Solid(Painter& to, const Shape& shape, vec4 colour, float edge = 4, float line = 1.2f)
{
    to.Fill(Grow(shape, line), Plain(Line));
    to.Fill(shape, Lit(shape, colour, edge));
}

// ---- Behind the loading

constexpr glm::ivec2 kScreen(1280, 720);

// The town across the river, in the colours of an hour.
struct Hour {
    uint32_t zenith, sky, horizon, water, depth, wall, roof;
    vec2 moon;
    float stars;
    int seed;
};
constexpr Hour kEvening = {0x2d2f66, 0x8a5a92, 0xf0a07c, 0xb06a7c, 0x1c2748, 0x6a4a58, 0x332f4e, {330, 190}, 0.2f, 5};
constexpr Hour kMoonNight = {0x0c1230, 0x24406a, 0x5a86a0, 0x2c5a78, 0x0a1328, 0x2a3550, 0x141b34, {-300, 210}, 1, 31};
constexpr float kShore = -46; // above it stand the houses, below it is water

// One row of houses, side by side in steps: what stands at a point, seen from its own house.
struct Street {
    float step, base, size;
    int seed;

    struct Place {
        vec2 at; // from the middle of the wall's foot
        float width, height;
        int house;
    };
    Place Of(vec2 point) const
    {
        const float cell = std::floor((point.x + 2000) / step);
        const float width = step * (0.78f + 0.12f * Noise(cell * 3, seed));
        const float middle = (cell + 0.5f) * step - 2000;
        return {point - vec2(middle, base), width, size * (0.8f + 0.5f * Noise(cell * 7, seed + 1)), int(cell)};
    }
    float Wall(vec2 point) const
    {
        const Place place = Of(point);
        return std::max(std::abs(place.at.x) - place.width / 2, std::max(place.at.y - place.height, -place.at.y));
    }
    // Its eaves rise at the ends.
    float Roof(vec2 point) const
    {
        const Place place = Of(point);
        const float rise = size * 0.62f, up = (place.at.y - place.height) / rise, away = std::abs(place.at.x);
        const float half = place.width * (0.34f + 0.3f * std::pow(1 - glm::clamp(up, 0.f, 1.f), 2.2f));
        const float bow = 0.1f * std::pow(away / (place.width * 0.62f), 4.f);
        return std::max(away - std::min(half, step * 0.56f), rise * std::max(up - 1, bow - up) * 0.8f);
    }
    // Paper windows, most of them lit.
    float Window(vec2 point) const
    {
        const Place place = Of(point);
        const float each = size * 0.36f, column = std::floor(place.at.x / each);
        if (Noise(column + float(place.house) * 13, seed + 3) < 0.36f)
            return 9;
        const vec2 in = vec2(place.at.x - (column + 0.5f) * each, place.at.y - place.height * 0.5f);
        const float frame = std::max(std::abs(in.x) - each * 0.34f, std::abs(in.y) - place.height * 0.24f);
        const float bars = std::min(std::abs(in.x), std::abs(in.y)) - each * 0.035f;
        return std::max({frame, -bars, std::abs(place.at.x) - place.width * 0.44f});
    }
};

Picture TownAtRiver(const Hour& hour)
{
    Painter to(kScreen);
    to.Fill([&](vec2 at) {
        const float up = (at.y - kShore) / 400;
        vec4 colour = glm::mix(Colour(hour.horizon), Colour(hour.sky), Smooth(0, 0.42f, up));
        colour = glm::mix(colour, Colour(hour.zenith), Smooth(0.3f, 1, up));
        const float cloud = Noise(at.x / 190 + at.y / 34, hour.seed) * Noise(at.y / 15 + at.x / 800, hour.seed + 4);
        return colour + vec4(0.26f, 0.15f, 0.14f, 0) * Smooth(0.44f, 0.85f, cloud) * Smooth(0.05f, 0.3f, up);
    });
    for (int i = 0; i < int(180 * hour.stars); ++i)
        to.Glow({Noise(float(i), 1) * 1280 - 640, Noise(float(i), 2) * 300 + 60}, 1 + 3 * Noise(float(i), 3),
                Colour(0xf4f0ff, 0.9f));
    to.Glow(hour.moon, 260, Colour(0xffe9c4, 0.4f));
    to.Fill(Disc(hour.moon, 44), Around(Colour(0xfffbea), Colour(0xf3dfb8), hour.moon + vec2(-12, 14), 70), 1.6f);

    const Street streets[] = {{118, kShore + 34, 44, hour.seed + 20}, {176, kShore, 62, hour.seed + 40}};
    const vec4 haze = Colour(hour.horizon), lamp = Colour(0xffd884);
    float far = 0.5f;
    for (const Street& street : streets) {
        to.Fill([&](vec2 at) { return street.Wall(at); }, Plain(glm::mix(Colour(hour.wall), haze, far * 0.5f)));
        to.Fill([&](vec2 at) { return street.Window(at); }, Plain(glm::mix(lamp, haze, far * 0.3f)));
        to.Fill([&](vec2 at) { return street.Roof(at); },
                [&](vec2 at) {
                    const float tile = std::abs(std::sin(at.x * 0.55f)) * 0.12f;
                    return glm::mix(Colour(hour.roof) * vec4(vec3(1 + tile), 1), haze, far * 0.5f);
                });
        far = 0;
    }
    // The river shows the sky, and the light of each window as a broken line.
    to.Fill([](vec2 at) { return at.y - kShore; },
            [&](vec2 at) {
                const float deep = (kShore - at.y) / 320;
                vec4 water = glm::mix(Colour(hour.water), Colour(hour.depth), Smooth(0, 1, deep));
                const float wave = Noise(at.x / 40 + Noise(at.y / 3, 3) * 5, 71) * Noise(at.y / 2.1f, 77);
                const vec2 above(at.x + 14 * (wave - 0.3f), kShore + 31);
                const float lit = Smooth(3, -3, streets[1].Window(above)) * std::exp(-deep * 3.4f);
                const float moonlit = std::exp(-std::pow((at.x - hour.moon.x) / (26 + 90 * deep), 2.f));
                return water + vec4(0.9f, 0.6f, 0.25f, 0) * lit * Smooth(0.12f, 0.5f, wave) +
                       vec4(0.6f, 0.52f, 0.42f, 0) * moonlit * Smooth(0.3f, 0.7f, wave) +
                       vec4(0.05f, 0.06f, 0.09f, 0) * wave;
            });
    // Lanterns drift by, the near ones larger.
    for (int i = 0; i < 17; ++i) {
        const float near = std::pow((float(i) + 0.5f) / 17, 1.5f), size = 3 + 13 * near;
        const vec2 at(Noise(float(i) * 5, hour.seed + 60) * 1320 - 660, kShore - 16 - 270 * near);
        to.Glow(at, size * 6, Colour(0xff9a3c, 0.55f));
        to.Fill(Stroke(at - vec2(0, size * 1.3f), at - vec2(0, size * 3.4f), size * 0.7f, size * 0.2f),
                Plain(Colour(0xffb45a, 0.34f)), 3);
        to.Fill(Block(at, {size, size * 0.8f}, size * 0.35f),
                Around(Colour(0xfff3c4), Colour(0xf08a34), at, size * 1.3f));
        to.Fill(Block(at - vec2(0, size * 0.95f), {size * 1.25f, size * 0.2f}, 1), Plain(Colour(0x4a2a18)));
    }
    // Reeds in both corners frame it.
    for (const float side : {-1.f, 1.f})
        for (int i = 0; i < 26; ++i) {
            const float x = side * (640 - 190 * std::pow(Noise(float(i), 91), 1.4f)),
                        tall = 90 + 130 * Noise(float(i), 92);
            const vec2 foot(x, -364), tip(x - side * (Noise(float(i), 93) * 46 - 8), -364 + tall);
            to.Fill(Stroke(foot, tip, 3.4f, 1), Plain(Colour(0x11131f)));
            if (i % 3 == 0)
                to.Fill(Stroke(tip - vec2(0, 4), tip + vec2(0, 20), 7), Plain(Colour(0x24161a)));
        }
    return std::move(to.picture);
}

// The trough lies ten above the middle; below it hangs an ornament.
Picture BarBack()
{
    Painter to({760, 64});
    const vec2 middle(0, 10);
    const Shape trough = Block(middle, {343, 12}, 12);
    to.Fill(Grow(trough, 4), Plain(Colour(0x05060c, 0.55f)), 4);
    to.Fill(Grow(trough, 1.6f), Upward(DarkGold, PaleGold, -4, 24));
    to.Fill(trough, Upward(Colour(0x1c2136), Colour(0x080a12), -2, 22));
    for (const float side : {-1.f, 1.f}) {
        const Shape gem = Turned(Block({side * 352, 10}, vec2(9), 2), 45, {side * 352, 10});
        Solid(to, gem, Gold, 5);
        to.Fill(Turned(Block({side * 352, 10}, vec2(4), 1), 45, {side * 352, 10}), Plain(Colour(0x3fd0c9)));
    }
    for (const float side : {-1.f, 1.f})
        to.Fill(Stroke({side * 14, -11}, {side * 150, -11}, 2.4f, 0.4f), Plain(Gold));
    Solid(to, Turned(Block({0, -11}, vec2(5), 1), 45, {0, -11}), PaleGold, 3);
    return std::move(to.picture);
}

Picture Bar()
{
    Painter to({666, 16});
    const Shape bar = Block(vec2(0), {333, 8}, 8);
    to.Fill(bar, [](vec2 at) {
        vec4 colour = glm::mix(Colour(0x157a8c), Colour(0x7df0cf), glm::clamp((at.x + 333) / 666, 0.f, 1.f));
        colour *= 0.75f + 0.35f * Smooth(-8, 4, at.y);
        colour += vec4(0.35f, 0.35f, 0.3f, 0) * Smooth(1, 2.5f, at.y) * Smooth(6.5f, 5, at.y);
        colour += vec4(0.10f) * Noise(at.x / 9 + at.y / 3, 8);
        colour.a = 1;
        return colour;
    });
    return std::move(to.picture);
}

// Its head is 55 right of the middle, where the bar ends.
Picture Sparkle(int frame)
{
    Painter to({150, 70});
    const vec2 head(55, 0);
    const float beat = 0.5f + 0.5f * std::sin(float(frame) * 0.785f);
    for (int i = 0; i < 26; ++i) {
        const float away = std::fmod(Noise(float(i), 61) + float(frame) / 8, 1.f);
        const vec2 dust = head - vec2(away * 115, (Noise(float(i), 62) - 0.5f) * 34 * (0.25f + away));
        to.Glow(dust, 2 + 5 * (1 - away), Colour(i % 3 ? 0x9dfbe2 : 0xfff0b8, (1 - away) * 0.95f));
    }
    to.Glow(head, 20 + 5 * beat, Colour(0x8ffbe0, 0.9f));
    to.Glow(head, 9 + 3 * beat, Colour(0xffffff, 1));
    for (const float angle : {0.f, 90.f})
        for (const float side : {-1.f, 1.f}) {
            const float length = (angle == 0 ? 19.f : 30.f) * (0.7f + 0.3f * beat);
            const vec2 way = angle == 0 ? vec2(side, 0) : vec2(0, side);
            to.Fill(Stroke(head, head + way * length, 2.6f, 0.2f),
                    Around(Colour(0xffffff), Colour(0xc8fff0, 0), head, length));
        }
    return std::move(to.picture);
}

void MakeStart(const std::string&, const std::string& out)
{
    const auto save = [&](const std::string& name, const Picture& picture) {
        WriteOrThrow(out + "/package/GUIRes/Start/" + name + ".png", picture.EncodePng());
    };
    save("StartBack0", TownAtRiver(kEvening));
    save("StartBack1", TownAtRiver(kMoonNight));
    save("ProgressBack", BarBack());
    save("ProgressBar", Bar());
    for (int i = 0; i < 8; ++i)
        save(fmt::format("ProgressEffect{}", i), Sparkle(i));
}
const ContentStep s_start{20, "the loading screen", MakeStart};

// ---- The pointer: a blade with its tip in the upper left corner

void MakePointer(const std::string&, const std::string& out)
{
    Painter to({40, 40});
    const vec2 tip(-19, 19), pommel = tip + vec2(27, -27);
    const auto at = [&](float along, float aside) { return tip + vec2(along + aside, aside - along); };
    const Shape blade = Polygon({tip, at(4, 4), at(16, 4.5f), at(16, -4.5f), at(4, -4)});
    to.Fill(Grow(blade, 1), Plain(Line));
    to.Fill(blade, Plain(Colour(0xf4f8ff)));
    to.Fill(Common(blade, Polygon({tip, at(20, 0), at(20, -9), at(4, -9)})), Plain(Colour(0xa9bccd)));
    Solid(to, Stroke(at(16, 0), pommel, 5), Leather, 2);
    Solid(to, Stroke(at(16, 7), at(16, -7), 4.5f), Gold, 3);
    Solid(to, Disc(pommel, 4), Colour(0x3fd0c9), 3);
    WriteOrThrow(out + "/package/Cursor/normal.png", to.picture.EncodePng());
}
const ContentStep s_pointer{21, "the pointer", MakePointer};

// ---- Parts of windows. A control has four pictures in a row: at rest, under the pointer, pressed, not to be used.

using Pictures = std::map<int64_t, LooseSprite>;

LooseSprite& Add(Pictures& all, int64_t id, Painter& painter, float border = 0)
{
    LooseSprite& sprite = all[id];
    sprite = {std::to_string(id), std::move(painter.picture), {border, border, border, border}};
    return sprite;
}

vec4 StateColour(vec4 colour, int state)
{
    constexpr std::array<float, 4> kLight = {1, 1.25f, 0.72f, 0.6f};
    vec4 changed = colour * kLight[size_t(state)];
    if (state == 3)
        changed = vec4(glm::vec3((colour.r + colour.g + colour.b) / 5), 1);
    changed.a = colour.a;
    return changed;
}

template <class Draw>
void AddControl(Pictures& all, int64_t id, glm::ivec2 size, Draw draw, float border = 0)
{
    for (int state = 0; state < 4; ++state) {
        Painter to(size);
        draw(to, state);
        Add(all, id + state, to, border);
    }
}

void Plate(Painter& to, int state, vec4 colour, float radius)
{
    const vec2 half = vec2(to.picture.Size()) / 2.f;
    const Shape plate = Block(vec2(0), half - 1.f, radius);
    const vec4 ground = StateColour(colour, state);
    to.Fill(plate, Upward(StateColour(DarkGold, state), StateColour(PaleGold, state), -half.y, half.y));
    to.Fill(Grow(plate, -1.6f),
            Upward(ground * vec4(0.55f, 0.55f, 0.6f, 1), ground * vec4(1.1f, 1.1f, 1.1f, 1), -half.y, half.y));
    if (state != 2)
        to.Fill(Common(Grow(plate, -2.6f), Block({0, half.y - 3}, {half.x, 1})), Plain(Colour(0xffffff, 0.25f)));
}

void Arrow(Painter& to, int state, float degrees)
{
    Plate(to, state, Colour(0x39425e), 4);
    const float size = float(std::min(to.picture.Size().x, to.picture.Size().y)) * 0.24f;
    to.Fill(Turned(Polygon({{-size, -size * 0.6f}, {size, -size * 0.6f}, {0, size * 0.8f}}), degrees),
            Plain(StateColour(PaleGold, state)));
}

// Lit or not.
template <bool isLit>
void Lantern(Painter& to, int state)
{
    constexpr int kDisabled = 3;
    const Shape paper = Block({0, -2}, {13, 14}, 9);
    const bool burns = isLit && state != kDisabled;
    if (burns)
        to.Glow({0, -2}, 20, Colour(0xffb347, 0.8f));
    to.Fill(Join(Grow(paper, 1.6f), Stroke({0, 14}, {0, 20}, 2.4f)), Plain(Colour(0x6d4c22)));
    to.Fill(paper, burns ? Around(Colour(0xfff2c4), Colour(0xe8702e), {0, -2}, 17)
                         : Upward(Colour(0x26282c), Colour(0x4c4f55), -16, 12));
}

void Cross(Painter& to, int state)
{
    Plate(to, state, Colour(0x8c3036), 8);
    const float arm = std::min(to.picture.Size().x, to.picture.Size().y) * 0.2f;
    const Shape cross =
        Join(Stroke({-arm, -arm}, {arm, arm}, arm * 0.5f), Stroke({-arm, arm}, {arm, -arm}, arm * 0.5f));
    to.Fill(cross, Plain(StateColour(PaleGold, state)));
}

void Frame(Painter& to, vec4 ground, float radius)
{
    const vec2 half = vec2(to.picture.Size()) / 2.f;
    const Shape frame = Block(vec2(0), half - 1.f, radius);
    to.Fill(frame, Upward(DarkGold, PaleGold, -half.y, half.y));
    to.Fill(Grow(frame, -1.5f), Plain(Colour(0x0b0c12)));
    to.Fill(Grow(frame, -3), Upward(ground * vec4(0.8f, 0.8f, 0.85f, 1), ground, -half.y, half.y));
}

void Padlock(Painter& to, float size)
{
    Solid(to,
          Without(Join(Disc({0, size * 0.35f}, size * 0.55f), Block({0, size * 0.1f}, {size * 0.55f, size * 0.25f})),
                  Disc({0, size * 0.35f}, size * 0.3f)),
          Steel, 2);
    Solid(to, Block({0, -size * 0.35f}, {size * 0.8f, size * 0.55f}, 2), Gold, 3);
    to.Fill(Join(Disc({0, -size * 0.25f}, size * 0.16f), Block({0, -size * 0.5f}, {size * 0.07f, size * 0.2f})),
            Plain(Line));
}

using Cells = std::array<glm::ivec2, 9>;

// Nine pictures from `id` on, out of one that is three parts wide and high.
void CutFrame(Pictures& all, const Painter& whole, int side, const Cells& cells, int64_t id)
{
    for (const glm::ivec2 cell : cells) {
        Painter part({side, side});
        for (int y = 0; y < side; ++y)
            for (int x = 0; x < side; ++x)
                part.picture.At(x, y) = whole.picture.At(cell.x * side + x, cell.y * side + y);
        Add(all, id++, part);
    }
}

// Night-blue paper in a thin frame of brass, with a leaf of it in each corner.
Painter WindowFrame()
{
    Painter to({120, 120});
    const Shape edge = Block(vec2(0), vec2(57), 14);
    to.Fill(Grow(edge, 2), Plain(Colour(0x05060a, 0.6f)), 4);
    to.Fill(edge, Upward(Colour(0xa9813f), Colour(0xf1d28a), -58, 58));
    to.Fill(Grow(edge, -2.4f), Plain(Colour(0x111727, 0.97f)));
    to.Fill(Without(Grow(edge, -6), Grow(edge, -7)), Plain(Colour(0xc9a257, 0.35f)));
    for (const vec2 corner : {vec2(-1, -1), vec2(1, -1), vec2(-1, 1), vec2(1, 1)})
        to.Fill(Common(Without(Grow(edge, -5), Grow(edge, -8)), Block(corner * 54.f, vec2(19))), Plain(PaleGold));
    return to;
}

// What lies deeper than the window around it.
void Inset(Painter& to)
{
    const vec2 half = vec2(to.picture.Size()) / 2.f;
    const Shape edge = Block(vec2(0), half - 1.f, 8);
    to.Fill(edge, Upward(Colour(0x6d5a3a, 0.9f), Colour(0x05060c, 0.9f), -half.y, half.y));
    to.Fill(Grow(edge, -1.5f), Plain(Colour(0x0a0d18, 0.95f)));
}

void Plaque(Painter& to)
{
    const vec2 half = vec2(to.picture.Size()) / 2.f;
    const Shape plate = Block(vec2(0), half - vec2(3, 5), half.y);
    to.Fill(Grow(plate, 2.5f), Plain(Colour(0x05060a, 0.55f)), 3);
    to.Fill(plate, Upward(Colour(0xa9813f), Colour(0xf6e3ad), -half.y, half.y));
    to.Fill(Grow(plate, -2.2f), Upward(Colour(0x16233a), Colour(0x2c4566), -half.y, half.y));
    for (const float side : {-1.f, 1.f}) {
        const vec2 at(side * (half.x - 32), 0);
        to.Fill(Turned(Block(at, vec2(4.5f), 1), 45, at), Plain(Gold));
    }
}

void Ripple(Painter& to, float age)
{
    const float radius = 8 + 36 * std::sqrt(age);
    to.Fill(Without(Disc({0, 0}, radius), Disc({0, 0}, radius - 5 * (1 - age))),
            Plain(Colour(0xffe9a8, 0.9f * (1 - age))), 2);
    to.Glow({0, 0}, radius, Colour(0xffc860, 0.5f * (1 - age)));
}

// The box around web pages, which the application brings along.
void MakeWebBox(const std::string&, const std::string& out)
{
    const auto save = [&](int id, const Painter& to) {
        WriteOrThrow(fmt::format("{}/package/GUIRes/WebBox/{}.png", out, id), to.picture.EncodePng());
    };
    Painter frame({96, 96});
    Frame(frame, Colour(0x161a2a), 8);
    save(1932800001, frame);
    for (int state = 0; state < 4; ++state) {
        Painter close({32, 21});
        Cross(close, state);
        save(1932800012 + state, close);
    }
}
const ContentStep s_webBox{20, "the box of web pages", MakeWebBox};

Pictures WindowParts()
{
    Pictures all;
    const auto bar = [](Painter& to, int state) {
        Plate(to, state, Colour(0x56617f), 6);
        for (const float y : {-4.f, 0.f, 4.f})
            to.Fill(Stroke({-3, y}, {3, y}, 1.4f), Plain(StateColour(Gold, state)));
    };
    const auto trough = [](Painter& to, int) {
        to.Fill(Block(vec2(0), vec2(to.picture.Size()) / 2.f - 2.f, 5), Plain(Colour(0x070912, 0.6f)));
    };
    const auto up = [](Painter& to, int state) { Arrow(to, state, 0); };
    const auto down = [](Painter& to, int state) { Arrow(to, state, 180); };
    // Scroll bars, two looks.
    AddControl(all, 1900100100, {18, 40}, bar, 8);
    AddControl(all, 1900100104, {18, 18}, up);
    AddControl(all, 1900100108, {18, 18}, down);
    AddControl(all, 1900100112, {18, 40}, bar, 8);
    AddControl(all, 1900100120, {18, 64}, trough, 8);
    AddControl(all, 1900100130, {48, 48}, bar, 8); // one that is held
    AddControl(all, 1900100134, {48, 40}, up);
    AddControl(all, 1900100138, {48, 40}, down);
    AddControl(all, 1900100142, {48, 64}, trough, 8);
    AddControl(all, 1906300010, {22, 22}, up);
    AddControl(all, 1906300014, {22, 22}, down);
    AddControl(all, 1906300018, {22, 44}, bar, 8);
    Painter back({22, 64});
    trough(back, 0);
    Add(all, 1906300009, back, 8);
    AddControl(all, 1906300005, {44, 44}, Cross);         // closes a window
    AddControl(all, 1906300133, {48, 48}, Lantern<true>); // switches of the hero's skills
    AddControl(all, 1906300137, {48, 48}, Lantern<false>);

    const auto button = [](Painter& to, int state) { Plate(to, state, Colour(0x2f5f7c), 8); };
    AddControl(all, 1900001108, {112, 48}, button, 10);
    AddControl(all, 1900340236, {120, 48}, button, 10);
    const auto entry = [](Painter& to, int state) { Plate(to, state, Colour(state == 1 ? 0x2a3550 : 0x161b2a), 6); };
    AddControl(all, 1900340224, {120, 48}, entry, 10); // of menus, whose letters are brown
    const auto option = [](Painter& to, int state) {   // one of several; the chosen one looks pressed
        constexpr int kPressed = 2;
        Plate(to, state == kPressed ? 0 : state, Colour(state == kPressed ? 0x85571f : 0x2b2f3f), 8);
    };
    AddControl(all, 1900340232, {120, 48}, option, 10);
    // What lies over the world without hiding it.
    const auto glass = [](Painter& to, int state) {
        const vec2 half = vec2(to.picture.Size()) / 2.f - 1.f;
        const Shape plate = Block(vec2(0), half, half.y);
        to.Fill(plate, Upward(Colour(0x8a6a34), Colour(0xe8c98a), -half.y, half.y));
        to.Fill(Grow(plate, -1.8f), Plain(Colour(state == 0 ? 0x1b2f4a : 0x2f5070, 0.92f)));
    };
    AddControl(all, 1900340228, {96, 48}, glass, 24);

    // Talks that are put away, with arrows beside them; and the arrows of the team's column.
    const auto arrow = [](float degrees) { return [=](Painter& to, int state) { Arrow(to, state, degrees); }; };
    AddControl(all, 1901300008, {120, 48}, entry, 10);
    AddControl(all, 1901300102, {44, 44}, up);
    AddControl(all, 1901300106, {44, 44}, down);
    AddControl(all, 1900300100, {26, 26}, arrow(90));
    AddControl(all, 1900300104, {26, 26}, arrow(270));
    AddControl(all, 1900340070, {26, 26}, arrow(270));
    AddControl(all, 1900340074, {26, 26}, arrow(90));

    // Channels of the chat: near, loudspeaker, team, family, private, map, all servers, camp.
    int64_t channel = 1900340110;
    for (const uint32_t colour :
         {0x56617fu, 0x7c4a82u, 0x2f6b45u, 0x8a6a24u, 0x2f6f8cu, 0x8c3b36u, 0x8c7a2au, 0x6d4c2eu}) {
        AddControl(all, channel, {64, 48}, [=](Painter& to, int state) { Plate(to, state, Colour(colour), 6); }, 8);
        channel += 4;
    }

    // Rows: under the pointer, chosen.
    for (const auto& [id, strength] : {std::pair(1900010073, 0.28f), {1900010074, 0.5f}, {1901101040, 0.5f}}) {
        const vec2 half(id == 1901101040 ? 140 : 32, 12); // the last one isn't stretched: as wide as the team's list
        Painter row(glm::ivec2(half * 2.f));
        row.Fill(Block(vec2(0), half - 1.f, 4),
                 Upward(Colour(0xd9b56a, strength * 0.6f), Colour(0xffe2a0, strength), -12, 12));
        Add(all, id, row, 6);
    }
    for (const int64_t id : {1900112013, 1900112014}) { // a box to tick
        Painter box({22, 22});
        Frame(box, Colour(0x1d2338), 4);
        if (id == 1900112014)
            box.Fill(Join(Stroke({-5, 0}, {-1, -5}, 3), Stroke({-1, -5}, {6, 5}, 3)), Plain(Colour(0x8df5c8)));
        Add(all, id, box);
    }
    for (const int64_t id : {1900112023, 1900112024}) { // the same as large as a finger
        Painter box({40, 48});
        const vec2 at(-2, 0);
        const Shape edge = Block(at, vec2(15), 6);
        box.Fill(edge, Upward(DarkGold, PaleGold, -15, 15));
        box.Fill(Grow(edge, -1.6f), Plain(Colour(0x0a0d18)));
        if (id == 1900112024)
            box.Fill(
                Join(Stroke(at + vec2(-7, 0), at + vec2(-2, -6), 4), Stroke(at + vec2(-2, -6), at + vec2(8, 7), 4)),
                Plain(Colour(0x8df5c8)));
        Add(all, id, box);
    }
    // Hints: the nine parts of a frame, and the whole. The edges come before the corners.
    Painter hint({48, 48});
    Frame(hint, Colour(0x161a2a, 0.94f), 8);
    CutFrame(all, hint, 16, {{{1, 0}, {1, 2}, {0, 1}, {2, 1}, {0, 0}, {0, 2}, {2, 0}, {2, 2}, {1, 1}}}, 1900190000);
    Add(all, 1900190009, hint, 16);

    // Windows: left upper corner, right upper, left lower, right lower, middle, upper edge, lower, left, right.
    constexpr Cells kWindows{{{0, 0}, {2, 0}, {0, 2}, {2, 2}, {1, 1}, {1, 0}, {1, 2}, {0, 1}, {2, 1}}};
    CutFrame(all, WindowFrame(), 40, kWindows, 1900300000);
    Painter inset({72, 72});
    Inset(inset);
    CutFrame(all, inset, 24, kWindows, 1900300030);
    Painter sheet({72, 72}); // over the world: a menu, the open chat
    const Shape paper = Block(vec2(0), vec2(34), 14);
    sheet.Fill(Grow(paper, 1.5f), Plain(Colour(0x05060a, 0.5f)), 3);
    sheet.Fill(paper, Upward(Colour(0xa9813f), Colour(0xf1d28a), -36, 36));
    sheet.Fill(Grow(paper, -1.8f), Plain(Colour(0x111727, 0.96f)));
    CutFrame(all, sheet, 24, kWindows, 1900300050);
    Painter veil({48, 48}); // behind texts that always stand there
    veil.Fill(Block(vec2(0), vec2(23), 10), Plain(Colour(0x0e1626, 0.62f)), 1.5f);
    CutFrame(all, veil, 16, kWindows, 1900300060);
    Painter light({48, 48}); // below dark letters
    light.Fill(Block(vec2(0), vec2(23), 7), Upward(DarkGold, PaleGold, -24, 24));
    light.Fill(Block(vec2(0), vec2(21.4f), 6), Upward(Colour(0xcdbd92), Colour(0xece0bd), -24, 24));
    CutFrame(all, light, 16, kWindows, 1900300070);
    Painter plaque({300, 56});
    Plaque(plaque);
    Add(all, 1900300010, plaque);
    // A slider: back, filled part, thumb.
    Painter rail({180, 12});
    rail.Fill(Block(vec2(0), {90, 6}, 6), Upward(Colour(0x3a3f58), Colour(0x070912), -6, 6));
    rail.Fill(Block(vec2(0), {88.5f, 4.5f}, 4.5f), Plain(Colour(0x0b0e1a)));
    Add(all, 1900300020, rail);
    Painter filled({180, 12});
    filled.Fill(Block(vec2(0), {87, 3}, 3), Upward(Colour(0xb57a2c), Colour(0xffe6a0), -4, 4));
    Add(all, 1900300021, filled);
    Painter thumb({28, 28});
    Solid(thumb, Disc({0, 0}, 11), Gold, 6);
    thumb.Fill(Disc({0, 0}, 5), Around(Colour(0xfff6d8), Colour(0x2f86a8), {-1, 2}, 6));
    Add(all, 1900300022, thumb);
    // The same for a finger.
    Painter way({180, 48}), part({180, 48}), knob({48, 48});
    way.Fill(Block(vec2(0), {90, 6}, 6), Upward(Colour(0x3a3f58), Colour(0x070912), -6, 6));
    way.Fill(Block(vec2(0), {88.5f, 4.5f}, 4.5f), Plain(Colour(0x0b0e1a)));
    part.Fill(Block(vec2(0), {87, 3}, 3), Upward(Colour(0xb57a2c), Colour(0xffe6a0), -4, 4));
    Solid(knob, Disc({0, 0}, 17), Gold, 8);
    knob.Fill(Disc({0, 0}, 7), Around(Colour(0xfff6d8), Colour(0x2f86a8), {-1, 2}, 9));
    Add(all, 1900300023, way);
    Add(all, 1900300024, part);
    Add(all, 1900300025, knob);
    // Round things: what cuts them out, and the ring around them.
    int64_t round = 1900300040;
    for (const int side : {132, 64}) {
        const float radius = float(side) / 2;
        Painter disc(glm::ivec2{side});
        disc.Fill(Disc({0, 0}, radius - 2), Plain(vec4(1)));
        Add(all, round++, disc);
        Painter ring(glm::ivec2{side + 12});
        ring.Fill(Without(Disc({0, 0}, radius + 5), Disc({0, 0}, radius - 4)),
                  Upward(DarkGold, PaleGold, -radius, radius));
        ring.Fill(Without(Disc({0, 0}, radius + 3), Disc({0, 0}, radius - 2)),
                  Upward(Colour(0x23180f), Colour(0x4a3320), -radius, radius));
        for (const vec2 way : {vec2(0, 1), vec2(0, -1), vec2(1, 0), vec2(-1, 0)})
            Solid(ring, Turned(Block(way * radius, vec2(4.5f), 1), 45, way * radius), Gold, 3);
        Add(all, round++, ring);
    }
    for (int i = 0; i < 10; ++i) { // where a press lands, and while things are fetched
        Painter ripple({96, 96});
        Ripple(ripple, float(i) / 10);
        Add(all, 3021900400 + i, ripple);
        Painter wheel({64, 64});
        for (int dot = 0; dot < 10; ++dot) {
            const float turn = float(dot) * 0.6283f, age = float((i + 10 - dot) % 10) / 10;
            wheel.Fill(Disc(vec2(std::sin(turn), std::cos(turn)) * 24.f, 5 - 3 * age),
                       Plain(Colour(0xffe6a0, 1 - age)));
        }
        Add(all, 3030860000 + i, wheel);
    }

    // Lists that open: closed, open.
    for (const int64_t id : {1902100009, 1902100010}) {
        Painter sign({18, 18});
        Frame(sign, Colour(0x2a3350), 4);
        sign.Fill(Stroke({-4, 0}, {4, 0}, 2), Plain(PaleGold));
        if (id == 1902100009)
            sign.Fill(Stroke({0, -4}, {0, 4}, 2), Plain(PaleGold));
        Add(all, id, sign);
    }
    for (const int64_t id : {1902000045, 1902000049}) { // signs of stalls
        Painter sign({140, 34});
        Frame(sign, id == 1902000045 ? Colour(0x6a3a1d) : Colour(0x26324d), 9);
        Add(all, id, sign, 12);
    }

    // On items.
    Painter cell({44, 44});
    Frame(cell, Colour(0x20263c), 6);
    Add(all, 1904500013, cell, 8);
    Add(all, 1850400004, cell, 8);
    Painter better({16, 18});
    Solid(better, Polygon({{-6, 0}, {0, 7}, {6, 0}, {3, 0}, {3, -7}, {-3, -7}, {-3, 0}}), Colour(0x4fe08a), 3);
    Add(all, 1850400045, better);
    for (const int64_t id : {1850400046, 1853790037, 1900700001}) {
        Painter lock({26, 30});
        Padlock(lock, 12);
        Add(all, id, lock);
    }
    for (const int64_t id : {1850510000, 1850510001}) {
        Painter shade({64, 64}); // skills are round, things in the bag aren't
        shade.Fill(id == 1850510000 ? Disc({0, 0}, 30) : Block(vec2(0), vec2(31), 8), Plain(Colour(0x05060c, 0.66f)));
        Add(all, id, shade);
    }
    Painter unknown({44, 44});
    Frame(unknown, Colour(0x2a2f45), 6);
    const Shape hook = Without(Without(Disc({0, 6}, 9), Disc({0, 6}, 5)), Block({-8, 0}, {8, 6}));
    Solid(unknown, Join(Join(hook, Stroke({0, -1}, {0, -4}, 4)), Disc({0, -11}, 2.6f)), PaleGold, 2);
    Add(all, 1990199999, unknown);
    return all;
}

// ---- Things to carry

using DrawThing = void (*)(Painter& to, vec4 colour);

void Potion(Painter& to, vec4 colour)
{
    const Shape glass = Join(Disc({0, -6}, 15), Block({0, 11}, {5, 9}, 2));
    Solid(to, glass, Colour(0xb9cfe0), 4);
    const Shape inner = Grow(Disc({0, -6}, 15), -2.5f);
    to.Fill(Common(inner, [](vec2 at) { return at.y + 3 + std::sin(at.x / 4) * 1.2f; }), Lit(inner, colour, 8));
    to.Fill(Stroke({-8, -9}, {-9, -1}, 3, 1.5f), Plain(Colour(0xffffff, 0.7f)));
    for (const vec2 bubble : {vec2(3, -8), vec2(7, -12), vec2(-2, -14)})
        to.Fill(Disc(bubble, 1.6f), Plain(Colour(0xffffff, 0.45f)));
    Solid(to, Block({0, 21}, {6, 3.5f}, 1.5f), Leather, 2);
}

void Sword(Painter& to, vec4 colour)
{
    const auto turn = [](Shape shape) { return Turned(std::move(shape), -45); };
    const Shape blade = turn(Polygon({{-4.5f, -10}, {-4.5f, 20}, {0, 29}, {4.5f, 20}, {4.5f, -10}}));
    Solid(to, blade, glm::mix(Steel, colour, 0.25f), 4.5f);
    to.Fill(turn(Stroke({0, -8}, {0, 20}, 1.4f)), Plain(glm::mix(colour, vec4(1), 0.4f)));
    Solid(to, turn(Stroke({0, -12}, {0, -23}, 5)), Leather, 3);
    Solid(to, turn(Stroke({-11, -11}, {11, -11}, 5)), Gold, 3);
    Solid(to, turn(Disc({0, -26}, 4)), colour, 3);
}

void Shield(Painter& to, vec4 colour)
{
    const auto shape = [](float size) {
        return Common(Common(Disc({-9 * size, 4 * size}, 29 * size), Disc({9 * size, 4 * size}, 29 * size)),
                      Block({0, -4 * size}, {30 * size, 25 * size}, 3));
    };
    Solid(to, shape(1), Gold, 4);
    to.Fill(Grow(shape(1), -4), Lit(Grow(shape(1), -4), colour, 9));
    const Shape star = Join(Turned(Block(vec2(0, 1), vec2(5.5f), 0.5f), 45, {0, 1}), Block({0, 1}, vec2(5.5f), 0.5f));
    Solid(to, star, PaleGold, 3, 0.8f);
}

void Gem(Painter& to, vec4 colour)
{
    const std::vector<vec2> outline = {{-12, 18}, {12, 18}, {23, 5}, {0, -22}, {-23, 5}};
    to.Fill(Grow(Polygon(outline), 1.4f), Plain(Line));
    const std::pair<std::vector<vec2>, float> facets[] = {{{{-12, 18}, {12, 18}, {8, 5}, {-8, 5}}, 1.25f},
                                                          {{{-12, 18}, {-8, 5}, {-23, 5}}, 1.5f},
                                                          {{{12, 18}, {23, 5}, {8, 5}}, 0.95f},
                                                          {{{-23, 5}, {-8, 5}, {0, -22}}, 1.05f},
                                                          {{{-8, 5}, {8, 5}, {0, -22}}, 0.8f},
                                                          {{{8, 5}, {23, 5}, {0, -22}}, 0.55f}};
    for (const auto& [corners, light] : facets) {
        vec4 lit = colour * light + vec4(light > 1 ? (light - 1) * 0.5f : 0);
        lit.a = 1;
        to.Fill(Grow(Polygon(corners), 0.3f), Upward(lit * vec4(0.8f, 0.8f, 0.85f, 1), lit, -22, 18));
    }
    to.Glow({-9, 12}, 9, Colour(0xffffff, 0.9f));
}

void Ring(Painter& to, vec4 colour)
{
    Solid(to, Without(Disc({0, -6}, 17), Disc({0, -6}, 11.5f)), Gold, 3);
    Solid(to, Block({0, 12}, {8, 4}, 2), DarkGold * vec4(1.5f, 1.5f, 1.5f, 1), 2);
    const Shape stone = Turned(Block({0, 17}, vec2(7.5f), 1.5f), 45, {0, 17});
    Solid(to, stone, colour, 6);
    to.Glow({-3, 20}, 6, Colour(0xffffff, 0.9f));
}

void Scroll(Painter& to, vec4 colour)
{
    const auto turn = [](Shape shape) { return Turned(std::move(shape), 18); };
    Solid(to, turn(Block(vec2(0), {15, 19}, 1)), Colour(0xe9d8ae), 3);
    for (const float y : {10.f, 5.f, 0.f, -5.f})
        to.Fill(turn(Stroke({-9, y}, {y == 0 ? 4.f : 9.f, y}, 1.6f)), Plain(Colour(0x7b6540, 0.75f)));
    for (const float y : {19.f, -19.f}) {
        Solid(to, turn(Stroke({-17, y}, {17, y}, 8)), Colour(0xd6bf8c), 4);
        for (const float x : {-21.f, 21.f})
            Solid(to, turn(Disc({x, y}, 3.4f)), Gold, 2);
    }
    Solid(to, turn(Disc({8, -9}, 5.5f)), colour, 4);
}

void Fruit(Painter& to, vec4 colour)
{
    const Shape body = Join(Disc({-6, -4}, 15), Disc({6, -4}, 15));
    Solid(to, body, colour, 13);
    to.Fill(Stroke({0, 9}, {0, 4}, 1.2f), Plain(Colour(0x000000, 0.3f)));
    Solid(to, Stroke({0, 9}, {3, 20}, 3.4f, 2.4f), Leather, 2);
    Solid(to, Turned(Common(Disc({12, 10}, 10), Disc({12, 21}, 10)), 20, {12, 15}), Colour(0x5fae3c), 4);
    to.Glow({-11, 4}, 8, Colour(0xffffff, 0.8f));
}

void Coins(Painter& to, vec4 colour)
{
    const vec4 metal = glm::mix(Colour(0xf0c050), colour, 0.35f);
    for (const vec2 at : {vec2(-11, -12), vec2(11, -13), vec2(0, 6)}) {
        Solid(to, Disc(at, 13), metal, 4);
        to.Fill(Without(Disc(at, 10), Disc(at, 8.7f)), Plain(metal * vec4(0.62f, 0.6f, 0.6f, 1)));
        to.Fill(Block(at, vec2(3.2f), 0.4f), Plain(metal * vec4(0.42f, 0.4f, 0.4f, 1)));
    }
}

void Staff(Painter& to, vec4 colour)
{
    Solid(to, Stroke({-19, -23}, {9, 9}, 5, 4), Leather, 3);
    Solid(to, Without(Disc({13, 14}, 13), Disc({16, 18}, 10)), Gold, 4);
    to.Glow({15, 17}, 21, vec4(glm::vec3(colour), 0.8f));
    Solid(to, Disc({15, 17}, 7), colour, 7, 0.6f);
    to.Glow({13, 20}, 6, Colour(0xffffff, 1));
}

void Book(Painter& to, vec4 colour)
{
    const auto turn = [](Shape shape) { return Turned(std::move(shape), -10); };
    Solid(to, turn(Block({2, -2}, {18, 22}, 3)), Colour(0xefe4c8), 2);
    const Shape cover = turn(Block({-1, 1}, {18, 22}, 3));
    Solid(to, cover, colour * vec4(0.85f, 0.85f, 0.85f, 1), 4);
    to.Fill(turn(Stroke({-14, -20}, {-14, 22}, 2)), Plain(Gold));
    Solid(to, turn(Turned(Block({2, 3}, vec2(7), 1), 45, {2, 3})), Gold, 3, 0.8f);
    Solid(to, turn(Disc({2, 3}, 3.5f)), PaleGold, 3, 0.4f);
}

void Hat(Painter& to, vec4 colour)
{
    Solid(to, Join(Polygon({{-26, -8}, {0, 19}, {26, -8}}), Block({0, -9}, {27, 3.5f}, 3.5f)), colour, 7);
    for (const float x : {-18.f, -9.f, 0.f, 9.f, 18.f})
        to.Fill(Stroke({x * 0.15f, 14}, {x, -8}, 1.2f), Plain(Colour(0x4a3414, 0.45f)));
    to.Fill(Stroke({-13, 3}, {13, 3}, 3), Plain(Colour(0x8a3b2c)));
}

void Boots(Painter& to, vec4 colour)
{
    for (const vec2 at : {vec2(5, 3), vec2(-6, -2)}) {
        const Shape boot = Join(Block(at + vec2(-4, 4), {7, 15}, 3), Block(at + vec2(3, -13), {14, 6.5f}, 6));
        Solid(to, boot, colour, 6);
        to.Fill(Stroke(at + vec2(-9, -19), at + vec2(16, -19), 2.4f), Plain(Colour(0x2a1c12)));
        Solid(to, Block(at + vec2(-4, 18), {8.5f, 3.5f}, 2), glm::mix(colour, vec4(1), 0.35f), 2);
    }
}

void Coat(Painter& to, vec4 colour)
{
    const vec4 trim = glm::mix(colour, Colour(0x20303a), 0.6f);
    for (const float side : {-1.f, 1.f}) {
        Solid(to, Grow(Polygon({{side * 9, 18}, {side * 25, 2}, {side * 18, -7}, {side * 8, 4}}), 1), colour, 5);
        to.Fill(Stroke({side * 25, 2}, {side * 18, -7}, 3.4f), Plain(trim));
    }
    Solid(to, Polygon({{-12, 19}, {12, 19}, {12, -2}, {17, -24}, {-17, -24}, {-12, -2}}), colour, 7);
    to.Fill(Stroke({-16, -22}, {16, -22}, 3), Plain(trim));
    to.Fill(Stroke({7, 19}, {-5, 0}, 3.4f), Plain(trim));
    to.Fill(Stroke({-7, 19}, {0, 9}, 3.4f), Plain(trim));
    Solid(to, Block({0, -3}, {13, 3}, 1), trim * vec4(1.4f, 1.4f, 1.4f, 1), 2);
}

void Bird(Painter& to, vec4 colour)
{
    for (const vec2 tip : {vec2(-19, 22), vec2(-22, 15)})
        to.Fill(Stroke({-2, 13}, tip, 3, 1), Plain(colour * vec4(0.85f, 0.85f, 0.9f, 1)));
    const Shape neck = Join(Stroke({8, -26}, {-9, -8}, 15, 10), Stroke({-9, -8}, {0, 10}, 10, 9));
    Solid(to, Join(neck, Disc({2, 12}, 9)), colour, 7);
    Solid(to, Polygon({{9, 16}, {28, 8}, {9, 8}}), Gold, 3);
    to.Fill(Disc({4, 14}, 2.4f), Plain(Line));
    to.Fill(Disc({4.8f, 14.8f}, 0.9f), Plain(vec4(1)));
}

void Grass(Painter& to, vec4 colour)
{
    for (const auto& [low, high] :
         {std::pair{vec2(-3, -25), vec2(-14, 4)}, {vec2(3, -25), vec2(14, 0)}, {vec2(0, -26), vec2(1, 8)}}) {
        to.Fill(Stroke(low, high, 3.4f, 2.4f), Plain(Colour(0x4f8a3c)));
        Solid(to, Stroke(high, high + (high - low) * 0.5f, 11, 3), colour, 6);
    }
}

void Shell(Painter& to, vec4 colour)
{
    Solid(to, Common(Disc({0, -14}, 28), Block({0, 4}, {27, 18}, 8)), colour, 10);
    for (const vec2 at : {vec2(-11, 2), vec2(9, 5), vec2(-1, -6), vec2(16, -6), vec2(-18, -8)})
        to.Fill(Disc(at, 3.4f), Plain(colour * vec4(0.6f, 0.62f, 0.6f, 1)));
}

void Whistle(Painter& to, vec4 colour)
{
    Solid(to, Join(Disc({8, -5}, 13), Block({-9, 2}, {16, 6}, 2)), colour, 6);
    to.Fill(Block({-2, 5}, {5, 2.4f}, 1), Plain(Line));
    to.Fill(Without(Disc({20, 10}, 6), Disc({20, 10}, 3.6f)), Plain(Gold));
}

void Pick(Painter& to, vec4 colour)
{
    Solid(to, Stroke({-18, -22}, {11, 13}, 5.5f), Leather, 3);
    Solid(to, Join(Stroke({-9, 23}, {12, 14}, 2, 8), Stroke({12, 14}, {23, -6}, 8, 2)), colour, 4);
}

void Pouch(Painter& to, vec4 colour)
{
    const vec4 cloth = Colour(0xb08a5c);
    Solid(to, Join(Disc({0, -8}, 17), Polygon({{-7, 4}, {-12, 18}, {12, 18}, {7, 4}})), cloth, 9);
    to.Fill(Stroke({-9, 7}, {9, 7}, 4), Plain(Gold));
    Solid(to, Disc({0, -9}, 7), colour, 5);
    to.Glow({0, -9}, 12, vec4(glm::vec3(colour), 0.5f));
}

void Bow(Painter& to, vec4 colour)
{
    const Shape wood = Common(Without(Disc({-8, 0}, 26), Disc({-12.5f, 0}, 25.6f)), Block({8, 0}, {13, 22}));
    to.Fill(Join(Stroke({2, 21}, {-9, 0}, 1.4f), Stroke({-9, 0}, {2, -21}, 1.4f)), Plain(PaleGold));
    Solid(to, wood, colour, 4);
    to.Fill(Stroke({-14, 0}, {21, 0}, 2.4f), Plain(Steel));
    to.Fill(Polygon({{20, 5}, {28, 0}, {20, -5}}), Plain(Steel));
}

constexpr DrawThing kThings[] = {Potion, Sword, Shield, Gem, Ring, Scroll, Fruit, Coins, Staff, Book};
constexpr int kThingCount = 200;
constexpr int64_t kFirstThing = 1856000000;

// Those that look like nothing else; their numbers go on from there.
struct OwnThing {
    DrawThing draw;
    uint32_t colour;
    int quality;
};
constexpr OwnThing kOwnThings[] = {
    {Hat, 0xdcb867, 1},   {Boots, 0x8a5c38, 1}, {Coat, 0xcbb78c, 0},  {Coat, 0x3f8f86, 1},    {Bird, 0xf6f4ee, 1},
    {Bird, 0xd8cfba, 1},  {Grass, 0xe0a050, 2}, {Shell, 0xb5714c, 0}, {Whistle, 0xd8b070, 2}, {Pick, 0xb8c4cc, 2},
    {Pouch, 0xf0e4c0, 2}, {Pouch, 0xf0b050, 2}, {Pouch, 0x70e080, 3}, {Pouch, 0xf07060, 1},   {Bow, 0xc98a4a, 1},
};

LooseSprite Thing(int number)
{
    constexpr uint32_t kGrounds[] = {0x39404f, 0x23503a, 0x204a7a, 0x57307c, 0x85521c};
    const int kind = number % int(std::size(kThings)), colour = number / int(std::size(kThings));
    const OwnThing* const own = number < kThingCount ? nullptr : &kOwnThings[number - kThingCount];
    const int quality = own ? own->quality : colour % 5;
    Painter to({64, 64});
    const vec4 ground = Colour(kGrounds[quality]);
    const Shape tile = Block(vec2(0), vec2(31), 9);
    to.Fill(tile, Upward(DarkGold, quality ? PaleGold : Steel, -32, 32));
    to.Fill(Grow(tile, -2),
            Around(ground * vec4(1.7f, 1.7f, 1.7f, 1), ground * vec4(0.4f, 0.4f, 0.45f, 1), {0, 6}, 38));
    if (own)
        own->draw(to, Colour(own->colour));
    else
        kThings[kind](to, Hue(std::fmod(float(colour) * 0.381f + float(kind) * 0.09f, 1.f), 0.72f, 0.92f));
    return {std::to_string(kFirstThing + number), std::move(to.picture), {}};
}

void MakePictures(const std::string&, const std::string&)
{
    Resources& all = Resources::The();
    std::vector<LooseSprite> parts;
    for (auto& [id, sprite] : WindowParts())
        parts.push_back(std::move(sprite));
    parts.push_back({"1900400000", TownAtRiver(kMoonNight), {}}); // behind the sample desktop
    all.InstallPictures(std::move(parts));
    // Ten to an atlas, so that a page of them needs a few bundles.
    constexpr int kInAtlas = 10;
    constexpr int kCount = kThingCount + int(std::size(kOwnThings));
    for (int from = 0; from < kCount; from += kInAtlas) {
        std::vector<LooseSprite> sprites;
        for (int i = from; i < std::min(from + kInAtlas, kCount); ++i)
            sprites.push_back(Thing(i));
        const std::string key = sprites[0].name.substr(0, 9);
        all.AddAtlas(key, std::move(sprites));
    }
    all.AddDivision(std::to_string(kFirstThing).substr(0, 5), 2);
}
const ContentStep s_pictures{100, "pictures", MakePictures};

} // namespace
} // namespace sample

// The main interface: brass around dark glass, with warm light where something can be done.
#include "sample/content/commands.h"
#include "sample/content/map_source.h"
#include "sample/content/painter.h"
#include "sample/content/resources.h"

#include <cmath>
#include <filesystem>
#include <map>

namespace sample {
namespace {

using engine::LooseSprite;
using glm::vec3;

const vec4 Glass = Colour(0x0d1420, 0.62f), Brass = Colour(0xc9a257), PaleBrass = Colour(0xf1d28a),
           DarkBrass = Colour(0x5a401c), Lamp = Colour(0xffd27a), Dark = Colour(0x0b0f18);

Shape Rim(float radius, float width)
{
    return Without(Disc({0, 0}, radius), Disc({0, 0}, radius - width));
}

Ink BrassOf(float height)
{
    return Upward(DarkBrass, PaleBrass, -height, height);
}

// Dark glass with a brass edge.
void Pane(Painter& to, const Shape& shape, float height, float width = 2.5f)
{
    to.Fill(Grow(shape, width), BrassOf(height));
    to.Fill(shape, Plain(Colour(0x05070c)));
    to.Fill(shape, Upward(Colour(0x0e1622), Colour(0x223349), -height, height));
}

// ---- Sticks

engine::Picture StickBase(uint32_t glow)
{
    Painter to({200, 200});
    to.Fill(Disc({0, 0}, 97), Around(Colour(0x0d1420, 0.25f), Colour(glow, 0.5f), {0, 0}, 97), 1.5f);
    to.Fill(Rim(98, 5), Upward(Colour(0x7a5a2c), PaleBrass, -98, 98));
    for (int i = 0; i < 8; ++i) {
        const float angle = float(i) * 0.785398f;
        const vec2 way(std::cos(angle), std::sin(angle));
        to.Fill(Stroke(way * 78.f, way * 88.f, i % 2 ? 2.f : 4.f), Plain(Colour(0xf1d28a, 0.8f)));
    }
    return std::move(to.picture);
}

engine::Picture Knob()
{
    Painter to({96, 96});
    to.Fill(Disc({0, 0}, 46), Plain(Colour(0x2a1c0c, 0.9f)));
    to.Fill(Disc({0, 0}, 43), Lit(Disc({0, 0}, 43), Brass, 14));
    to.Fill(Disc({0, 0}, 24), Around(Colour(0xfff3c8), Colour(0xd98a32), {0, 3}, 26));
    return std::move(to.picture);
}

// Points to the right; it turns to where the finger is.
engine::Picture Pointer()
{
    Painter to({240, 240});
    to.Fill(Polygon({{102, 11}, {118, 0}, {102, -11}}), Plain(Colour(0xffe6a3)));
    return std::move(to.picture);
}

engine::Picture Feet(bool runs)
{
    Painter to({48, 28});
    for (int i = 0; i < (runs ? 3 : 2); ++i) {
        const vec2 at(float(i) * 13 - (runs ? 13.f : 6.f), i % 2 ? 4.f : -4.f);
        to.Fill(Join(Stroke(at - vec2(4, 0), at + vec2(3, 0), 3, 4.2f), Disc(at + vec2(5, 0), 3)),
                Plain(Colour(runs ? 0xffc66b : 0xe6ecf7)));
    }
    return std::move(to.picture);
}

// ---- Heads

// A paper lantern with a face and what its job wears.
void Portrait(Painter& to, bool isWoman, int job)
{
    constexpr uint32_t kCloth[] = {0x6d5a3c, 0x9c3b2c, 0x2f6f8f, 0x6b4a8a};
    to.Fill(Disc({0, 0}, 38), Around(Colour(0x3b5166), Colour(0x101924), {0, 10}, 44));
    to.Fill(Common(Disc({0, 0}, 38), Disc({0, -44}, 31)), Lit(Disc({0, -44}, 31), Colour(kCloth[job % 4]), 8));
    const vec4 hair = Colour(isWoman ? 0x2a1a16 : 0x1b1512);
    if (isWoman)
        to.Fill(Common(Disc({0, 0}, 38), Block({0, -6}, {19, 22}, 14)), Plain(hair));
    to.Fill(Disc({0, 8}, 18.5f), Plain(hair));
    to.Fill(Block({0, 1}, {13, 15}, 12), Around(Colour(0xffe3c0), Colour(0xd9a47a), {-3, 6}, 22));
    to.Fill(Common(Disc({0, 8}, 18.5f), Block({isWoman ? -4.f : 0.f, 19}, {24, 9}, 5)), Plain(hair));
    if (isWoman)
        to.Fill(Disc({13, 20}, 4.5f), Plain(Colour(0xe2552f)));
    else
        to.Fill(Join(Disc({0, 29}, 6), Block({0, 24}, {4, 3}, 1)), Plain(hair));
    for (const float side : {-1.f, 1.f}) {
        to.Fill(Stroke({side * 8 - 2.6f, 2}, {side * 8 + 2.6f, 2}, 2.8f), Plain(Colour(0x241610)));
        to.Fill(Stroke({side * 8 - 3.4f, 6.5f}, {side * 8 + 3.4f, 7.5f}, 1.3f), Plain(hair));
    }
    to.Fill(Stroke({-3, -7}, {3, -7}, 1.6f), Plain(Colour(isWoman ? 0xc23b3b : 0x8a4a36)));
}

Painter RoundPortrait(bool isWoman, int job)
{
    Painter to({84, 84});
    Portrait(to, isWoman, job);
    to.Fill(Rim(41, 4), BrassOf(41));
    return to;
}

// Of one of the account's roles, with room for his name. The chosen one is lit.
Painter RoleCard(bool isWoman, int job, bool isChosen)
{
    const vec2 half(156, 54), head(-102, 0);
    Painter to({int(half.x) * 2, int(half.y) * 2});
    const Shape card = Block({0, 0}, half - 2.f, 14);
    to.Fill(card, isChosen ? Upward(Colour(0xd08a34), Colour(0xffe9b4), -54, 54) : Plain(Colour(0x8a7246, 0.8f)), 1.4f);
    to.Fill(Grow(card, isChosen ? -2.6f : -1.6f),
            isChosen ? Upward(Colour(0x3a2410, 0.96f), Colour(0x6a4418, 0.96f), -54, 54)
                     : Plain(Colour(0x111727, 0.9f)),
            1.4f);
    const Painter face = RoundPortrait(isWoman, job);
    to.Fill(Disc(head, 41), [&](vec2 at) {
        const glm::ivec2 place = glm::ivec2(at - head + 42.f);
        const engine::Pixel dot = face.picture.At(place.x, 83 - place.y);
        return vec4(dot.r, dot.g, dot.b, dot.a) / 255.f;
    });
    return to;
}

Painter UnknownHead()
{
    Painter to({84, 84});
    to.Fill(Disc({0, 0}, 38), Around(Colour(0x40323f), Colour(0x120d14), {0, 8}, 42));
    to.Fill(Join(Disc({-11, 4}, 6), Disc({11, 4}, 6)), Plain(Colour(0xffb347)));
    to.Fill(Stroke({-12, -14}, {12, -14}, 5, 2), Plain(Colour(0xffb347, 0.7f)));
    to.Fill(Rim(41, 4), BrassOf(41));
    return to;
}

Painter Gauge(glm::ivec2 size, uint32_t dark, uint32_t light)
{
    Painter to(size);
    const vec2 half = vec2(size) / 2.f;
    const Shape bar = Block({0, 0}, half, half.y);
    to.Fill(bar, Upward(Colour(dark), Colour(light), -half.y, half.y));
    to.Fill(Block({0, half.y * 0.45f}, {half.x - half.y, half.y * 0.18f}, 1), Plain(Colour(0xffffff, 0.16f)));
    return to;
}

Painter Trough(glm::ivec2 size)
{
    Painter to(size);
    const vec2 half = vec2(size) / 2.f;
    to.Fill(Block({0, 0}, half, half.y), Plain(DarkBrass));
    to.Fill(Block({0, 0}, half - 1.5f, half.y - 1.5f), Plain(Colour(0x0a0d14, 0.92f)));
    return to;
}

// ---- Round buttons

using Emblem = Shape (*)();

Shape Bag()
{
    return Join(Join(Disc({0, -4}, 12), Block({0, 8}, {6, 2.5f}, 2)), Polygon({{-6, 8}, {6, 8}, {10, 14}, {-10, 14}}));
}
Shape Person()
{
    return Join(Disc({0, 7}, 6.5f), Common(Disc({0, -14}, 14), Block({0, -4}, {16, 10})));
}
Shape Flame()
{
    return Join(Disc({0, -5}, 9.5f), Polygon({{-8.5f, -2}, {-3, 7}, {1, 16}, {4, 6}, {9, -2}}));
}
Shape Roll()
{
    return Without(
        Join(Block({0, 0}, {9, 13}, 2), Join(Block({0, 13}, {12, 2.5f}, 2), Block({0, -13}, {12, 2.5f}, 2))),
        Join(Stroke({-5, 5}, {5, 5}, 1.8f), Join(Stroke({-5, 0}, {5, 0}, 1.8f), Stroke({-5, -5}, {2, -5}, 1.8f))));
}
Shape Cog()
{
    Shape teeth = Disc({0, 0}, 9.5f);
    for (int i = 0; i < 8; ++i) {
        const float turn = float(i) * 0.785398f;
        const vec2 way(std::cos(turn), std::sin(turn));
        teeth = Join(teeth, Stroke(way * 8.f, way * 12.5f, 5.5f, 4.5f));
    }
    return Without(teeth, Disc({0, 0}, 4.2f));
}
Shape Letter()
{
    return Without(Block({0, 0}, {13, 9}, 2), Join(Stroke({-12, 8}, {0, -2}, 1.8f), Stroke({12, 8}, {0, -2}, 1.8f)));
}
Shape Friends()
{
    return Join(Moved(Turned(Person(), 0), {-5, 0}),
                Join(Disc({9, 4}, 5), Common(Disc({9, -13}, 10), Block({12, -5}, {9, 8}))));
}
Shape Door()
{
    return Join(Without(Block({-3, 0}, {9, 14}, 1), Block({-3, 0}, {6, 11}, 1)),
                Join(Stroke({0, 0}, {11, 0}, 3), Polygon({{9, 6}, {16, 0}, {9, -6}})));
}
Shape Flag()
{
    return Join(Stroke({-8, -14}, {-8, 14}, 2.6f), Polygon({{-7, 14}, {12, 8}, {-7, 1}}));
}
Shape MapSheet()
{
    return Without(Polygon({{-14, 10}, {-5, 13}, {5, 10}, {14, 13}, {14, -10}, {5, -13}, {-5, -10}, {-14, -13}}),
                   Join(Stroke({-5, 12}, {-5, -9}, 1.5f), Stroke({5, 9}, {5, -12}, 1.5f)));
}
Shape Blades()
{
    const Shape one = Join(Stroke({-12, -12}, {12, 12}, 4.5f, 1.5f), Stroke({-10, -3}, {-3, -10}, 3));
    return Join(one, Join(Stroke({12, -12}, {-12, 12}, 4.5f, 1.5f), Stroke({10, -3}, {3, -10}, 3)));
}
Shape Hand()
{
    return Join(Block({0, -4}, {8, 8}, 4),
                Join(Join(Stroke({-6, 0}, {-7, 10}, 3.4f), Stroke({-2, 2}, {-2, 14}, 3.4f)),
                     Join(Stroke({2.5f, 2}, {3.5f, 13}, 3.4f), Stroke({6.5f, 0}, {9, 8}, 3.4f))));
}
Shape Padlock()
{
    const Shape bow =
        Without(Join(Disc({0, 6}, 8), Block({0, 2}, {8, 4})), Join(Disc({0, 6}, 4.6f), Block({0, 2}, {4.6f, 4})));
    return Without(Join(bow, Block({0, -6}, {12, 8.5f}, 2)),
                   Join(Disc({0, -4}, 2.6f), Stroke({0, -4}, {0, -10}, 2.2f)));
}
Shape Down()
{
    return Polygon({{-9, 5}, {9, 5}, {0, -7}});
}
Shape Up()
{
    return Polygon({{-9, -5}, {9, -5}, {0, 7}});
}

// ---- What else the menu opens

Shape Scaled(Shape shape, float scale, vec2 at)
{
    return [=](vec2 point) { return shape((point - at) / scale) * scale; };
}
Shape Lines()
{
    return Join(Stroke({-10, 8}, {10, 8}, 3.6f),
                Join(Stroke({-10, 0}, {10, 0}, 3.6f), Stroke({-10, -8}, {10, -8}, 3.6f)));
}
Shape Bubble()
{
    const Shape words = Join(Stroke({-6, 6}, {6, 6}, 2), Stroke({-6, 1}, {3, 1}, 2));
    return Without(Join(Block({0, 3}, {13, 9}, 6), Polygon({{-8, -4}, {-9, -14}, {1, -5}})), words);
}
Shape Chevrons()
{
    const Shape one = Polygon({{-12, -3}, {0, 9}, {12, -3}, {12, -9}, {0, 3}, {-12, -9}});
    return Join(Moved(one, {0, 5}), Moved(one, {0, -5}));
}
Shape Helmet()
{
    const Shape dome = Common(Disc({0, -1}, 12.5f), Block({0, 5.5f}, {13, 6.5f}));
    const Shape guards = Join(Block({-9, -6}, {3.4f, 7.5f}, 2), Block({9, -6}, {3.4f, 7.5f}, 2));
    return Join(Join(dome, guards), Join(Stroke({0, 0}, {0, -8}, 3.6f), Stroke({0, 11}, {0, 16}, 5, 2)));
}
Shape Cup()
{
    const Shape handles =
        Join(Without(Disc({-10, 7}, 5.5f), Disc({-10, 7}, 2.8f)), Without(Disc({10, 7}, 5.5f), Disc({10, 7}, 2.8f)));
    const Shape bowl = Common(Disc({0, 9}, 11), Block({0, 5}, {9.5f, 8}));
    return Join(Join(bowl, handles), Join(Stroke({0, -2}, {0, -9}, 4), Block({0, -12}, {8, 2.6f}, 1)));
}
Shape HandMirror()
{
    const Shape glass = Join(Without(Disc({0, 4}, 12), Disc({0, 4}, 8.6f)), Stroke({-4, 3}, {2, 9}, 2.2f));
    return Join(glass, Stroke({0, -8}, {0, -15}, 5.4f, 4));
}
Shape Three()
{
    const Shape middle = Scaled(Person(), 0.86f, {0, -2});
    const Shape others = Join(Scaled(Person(), 0.66f, {-10, 2}), Scaled(Person(), 0.66f, {10, 2}));
    return Join(Without(others, Grow(middle, 1.8f)), middle);
}
Shape House()
{
    return Join(Polygon({{-16, 1}, {-9, 6}, {0, 14}, {9, 6}, {16, 1}, {10, 1}, {0, 9}, {-10, 1}}),
                Without(Polygon({{-10, -13}, {-10, 0}, {0, 7}, {10, 0}, {10, -13}}), Block({0, -9}, {3.2f, 5})));
}
Shape Podium()
{
    const Shape steps =
        Join(Block({0, -4}, {4.2f, 10}, 1), Join(Block({-9.6f, -7}, {4.2f, 7}, 1), Block({9.6f, -9}, {4.2f, 5}, 1)));
    return Join(steps, Disc({0, 11}, 4));
}
Shape OpenBook()
{
    const Shape pages = Join(Polygon({{-1.2f, -10}, {-1.2f, 7}, {-14, 11}, {-14, -6}}),
                             Polygon({{1.2f, -10}, {1.2f, 7}, {14, 11}, {14, -6}}));
    return Without(pages, Join(Join(Stroke({-11, 5}, {-4, 3}, 1.8f), Stroke({-11, 0}, {-4, -2}, 1.8f)),
                               Join(Stroke({11, 5}, {4, 3}, 1.8f), Stroke({11, 0}, {4, -2}, 1.8f))));
}
Shape Shop()
{
    Shape awning = Block({0, 10}, {14, 4}, 1);
    for (const float x : {-10.5f, -3.5f, 3.5f, 10.5f})
        awning = Join(awning, Disc({x, 5}, 3.5f));
    return Join(awning, Without(Block({0, -6}, {11.5f, 8}, 1),
                                Join(Block({-4.5f, -4}, {3.4f, 3.4f}), Block({5, -8}, {3, 6.5f}))));
}
Shape Crown()
{
    const Shape points = Polygon({{-12, -7}, {-14, 8}, {-6, 0}, {0, 12}, {6, 0}, {14, 8}, {12, -7}});
    return Join(points, Block({0, -11}, {12, 2.2f}, 1));
}
Shape Parasol()
{
    const Shape roof = Common(Disc({0, -2}, 15), Block({0, 8}, {15, 5.5f}));
    return Join(
        Join(roof, Stroke({0, 2}, {0, -8}, 2.4f)),
        Join(Block({0, -8}, {12, 2}, 1), Join(Stroke({-9, -9}, {-9, -14}, 2.6f), Stroke({9, -9}, {9, -14}, 2.6f))));
}
Shape Exchange()
{
    const Shape one = Join(Stroke({-11, 6}, {6, 6}, 4), Polygon({{4, 13}, {14, 6}, {4, -1}}));
    return Join(one, Turned(one, 180));
}
Shape Chest()
{
    const Shape box = Join(Block({0, -6}, {13.5f, 7}, 1.5f), Common(Disc({0, -3}, 15), Block({0, 7}, {13.5f, 5})));
    return Join(Without(box, Join(Block({0, 1}, {14, 1}), Disc({0, 0}, 4.4f))), Disc({0, 0}, 2.4f));
}
Shape Coin()
{
    return Without(Disc({0, 0}, 13.5f),
                   Join(Block({0, 0}, {3.6f, 3.6f}), Without(Disc({0, 0}, 10.8f), Disc({0, 0}, 9))));
}
Shape Crate()
{
    return Join(Without(Block({0, 0}, {12.5f, 12.5f}, 2), Block({0, 0}, {8.6f, 8.6f})), Stroke({-9, -9}, {9, 9}, 3.8f));
}
Shape Shelves()
{
    return Join(Block({0, 7.5f}, {6, 5.6f}, 1.5f),
                Join(Block({-7, -6.5f}, {6, 6}, 1.5f), Block({7, -6.5f}, {6, 6}, 1.5f)));
}
Shape Change()
{
    const Shape way =
        Without(Without(Disc({0, 0}, 15), Disc({0, 0}, 11.8f)), Join(Block({14, 4}, {6, 4}), Block({-14, -4}, {6, 4})));
    const Shape tips = Join(Polygon({{8, 1}, {18, 1}, {13, -6}}), Polygon({{-8, -1}, {-18, -1}, {-13, 6}}));
    return Join(Join(way, tips), Scaled(Person(), 0.58f, {0, 0}));
}

// For each state of a button: still, under the pointer, pressed, disabled.
void AddButton(Paintings& all, int64_t id, Emblem emblem, float radius, uint32_t light = 0xffe0a0)
{
    for (int state = 0; state < 4; ++state) {
        Painter to(glm::ivec2(int(radius) * 2 + 4));
        const float glow = state == 1 ? 1.3f : state == 2 ? 0.75f : 1;
        to.Fill(Disc({0, 0}, radius + 1), BrassOf(radius));
        to.Fill(Disc({0, 0}, radius - 2),
                Around(Colour(0x2a3d52) * vec4(vec3(glow), 1), Colour(0x0c121c), {0, 6}, radius));
        const float scale = radius / 26;
        const Shape shape = [emblem = emblem(), scale](vec2 at) { return emblem(at / scale) * scale; };
        to.Fill(Moved(shape, {0, -1.5f}), Plain(Colour(0x05070b, 0.8f)));
        to.Fill(shape, Lit(shape, Colour(state == 3 ? 0x6d6a64 : light) * vec4(vec3(std::min(glow, 1.1f)), 1), 3));
        all.emplace(id + state, std::move(to));
    }
}

// ---- Skills: a medallion with the colour of its kind

struct Skill {
    int64_t id;
    uint32_t ground;
    void (*draw)(Painter& to);
};

void Slash(Painter& to, vec2 from, vec2 to2, float width, uint32_t colour)
{
    to.Fill(Stroke(from, to2, width, 1), Plain(Colour(colour)));
    to.Fill(Stroke(from, to2, width * 0.45f, 0.5f), Plain(Colour(0xffffff, 0.8f)));
}

void Bow(Painter& to, vec2 middle, float radius, float width, uint32_t colour)
{
    const Shape arc = Without(Disc(middle, radius), Disc(middle + vec2(-width, width), radius));
    to.Fill(arc, Lit(arc, Colour(colour), 4));
}

void Light(Painter& to, vec2 at, float radius, uint32_t colour)
{
    to.Glow(at, radius * 2.4f, Colour(colour, 0.8f));
    to.Fill(Disc(at, radius), Around(Colour(0xfffbe6), Colour(colour), at, radius));
}

constexpr Skill kSkills[] = {
    {1861200001, 0x55432c,
     [](Painter& to) { // a plain blow
         Slash(to, {-17, -17}, {17, 17}, 9, 0xd7e2ee);
         to.Fill(Stroke({-16, -4}, {-4, -16}, 5), Plain(Brass));
     }},
    {1861200002, 0x7a2222,
     [](Painter& to) { // 攻心斩
         Slash(to, {-19, 15}, {19, -15}, 8, 0xff8a6a);
         to.Fill(Join(Disc({-5, 2}, 7), Join(Disc({5, 2}, 7), Polygon({{-11, 0}, {11, 0}, {0, -14}}))),
                 Plain(Colour(0xffd0b0)));
     }},
    {1861200003, 0x2f5f4a,
     [](Painter& to) { // 风刺剑法
         for (const float y : {-10.f, 0.f, 10.f})
             Slash(to, {-20, y}, {y == 0 ? 22.f : 14.f, y}, y == 0 ? 8.f : 4.f, 0xb8f0d0);
     }},
    {1861200004, 0x2b3f7a, [](Painter& to) { Bow(to, {2, -2}, 19, 8, 0xd6e4ff); }}, // 月弧弯刀
    {1861200005, 0x8a3a12,
     [](Painter& to) { // 烈焰斩
         const Shape flame = [shape = Flame()](vec2 at) { return shape(at / 1.5f) * 1.5f; };
         to.Fill(flame, Upward(Colour(0xfff0a0), Colour(0xff5a1f), -16, 22));
         Slash(to, {-16, -18}, {16, 18}, 6, 0xfff3d0);
     }},
    {1861200006, 0x3f6a22,
     [](Painter& to) { // 萤弹
         to.Fill(Stroke({-20, -16}, {4, 3}, 2, 9), Plain(Colour(0xd6ff8a, 0.5f)));
         Light(to, {8, 6}, 9, 0xc8ff6a);
     }},
    {1861200007, 0x7a5a1a,
     [](Painter& to) { // 连灯
         to.Fill(Join(Stroke({-15, -10}, {0, 11}, 2.4f), Stroke({0, 11}, {15, -10}, 2.4f)), Plain(PaleBrass));
         for (const vec2 at : {vec2(-15, -10), vec2(0, 11), vec2(15, -10)})
             Light(to, at, 6.5f, 0xffb347);
     }},
    {1861200008, 0x2a5a66,
     [](Painter& to) { // 雾圈
         for (const float radius : {20.f, 13.f, 6.f})
             to.Fill(Moved([radius](vec2 at) { return Rim(radius, 3)(at * vec2(1, 1.7f)) * 0.8f; }, {0, -2}),
                     Plain(Colour(0xc8eef5, 0.9f)));
     }},
    {1861200009, 0x1d4a7a,
     [](Painter& to) { // 渡水步
         for (const float y : {-12.f, -4.f})
             for (int i = -2; i < 2; ++i)
                 to.Fill(Stroke({float(i) * 10, y}, {float(i) * 10 + 9, y + 3}, 2.4f), Plain(Colour(0x8fd4ff)));
         to.Fill(Join(Stroke({-8, 8}, {4, 8}, 6, 8), Disc({9, 8}, 6)), Plain(Colour(0xeaf6ff)));
     }},
    {1861200010, 0x6a5a22,
     [](Painter& to) { // 纸符
         const Shape charm = Turned(Block({0, 0}, {10, 18}, 2), -12);
         to.Fill(charm, Lit(charm, Colour(0xffe9a8), 3));
         for (const float y : {8.f, 0.f, -8.f})
             to.Fill(Turned(Stroke({-5, y}, {5, y - 2}, 2.2f), -12), Plain(Colour(0xb5281e)));
     }},
    {1861200011, 0x7a4a12,
     [](Painter& to) { // 暖灯
         Light(to, {0, 0}, 13, 0xffa53a);
         to.Fill(Join(Stroke({0, -6}, {0, 6}, 3.5f), Stroke({-6, 0}, {6, 0}, 3.5f)), Plain(Colour(0xd0451f)));
     }},
    {1861200012, 0x4a3a7a,
     [](Painter& to) { // 唤灯灵
         Light(to, {0, 2}, 12, 0xb9a2ff);
         to.Fill(Join(Disc({-4.5f, 4}, 2), Disc({4.5f, 4}, 2)), Plain(Colour(0x2a1d4a)));
         to.Fill(Stroke({-6, -16}, {6, -16}, 3), Plain(Colour(0xe6dcff)));
     }},
    {1861200013, 0x8a2a5a,
     [](Painter& to) { // 双灯合击
         Light(to, {-9, 5}, 8, 0xffb347);
         Light(to, {9, 5}, 8, 0x7ad0ff);
         Slash(to, {0, 20}, {0, -20}, 6, 0xffffff);
     }},
    {1861200014, 0x3a5a1a,
     [](Painter& to) { // 撒萤粉
         to.Fill(Stroke({-16, 14}, {-6, 4}, 9, 6), Plain(Colour(0xe8d8b0)));
         for (const vec2 at : {vec2(0, -2), vec2(9, 5), vec2(6, -11), vec2(16, -4), vec2(-5, -14)})
             Light(to, at, 2.6f, 0xa8ff5a);
     }},
    {1861200015, 0x5a4a2a,
     [](Painter& to) { // 苇箭
         Slash(to, {-18, -14}, {14, 11}, 4, 0xd8c890);
         to.Fill(Polygon({{20, 16}, {7, 13}, {15, 4}}), Plain(Colour(0xeef4f8)));
     }},
    {1861200016, 0x2f5f4a,
     [](Painter& to) { // 穿苇
         for (const float x : {-12.f, 0.f, 12.f})
             to.Fill(Stroke({x - 3, -20}, {x + 3, 20}, 3, 1), Plain(Colour(0x9ac07a)));
         Slash(to, {-21, 0}, {21, 0}, 5, 0xf0e6c0);
     }},
    {1861200017, 0x2a4a7a,
     [](Painter& to) { // 落雨箭
         for (const vec2 at : {vec2(-13, 4), vec2(0, 12), vec2(12, 3), vec2(-4, -9), vec2(9, -13)})
             to.Fill(Stroke(at + vec2(4, 9), at - vec2(3, 7), 1.5f, 4), Plain(Colour(0xdfe9ff)));
     }},
};

Painter Medallion(const Skill& skill)
{
    Painter to({64, 64});
    const vec4 ground = Colour(skill.ground);
    to.Fill(Disc({0, 0}, 31), BrassOf(31));
    to.Fill(Disc({0, 0}, 28), Around(ground * vec4(vec3(1.7f), 1), ground * vec4(vec3(0.45f), 1), {0, 8}, 32));
    skill.draw(to);
    return to;
}

// ---- Chrome

void AddChrome(Paintings& all)
{
    Painter head({312, 100});
    Pane(head, Block({44, 0}, {108, 44}, 14), 44);
    head.Fill(Disc({-106, 0}, 47), BrassOf(47));
    head.Fill(Disc({-106, 0}, 43), Plain(Dark));
    all.emplace(1861100001, std::move(head));
    all.emplace(1861100002, Gauge({196, 20}, 0x8a1c14, 0xd8452c));
    all.emplace(1861100003, Gauge({196, 20}, 0x164a86, 0x2f83cc));
    all.emplace(1861100004, Gauge({196, 6}, 0x8a6a14, 0xffe07a));
    all.emplace(1861100005, Trough({200, 24}));
    all.emplace(1861100006, Trough({200, 24}));
    all.emplace(1861100007, Gauge({196, 16}, 0x8c8c8c, 0xffffff)); // for bars that are coloured later

    Painter target({340, 78});
    Pane(target, Block({0, 0}, {164, 34}, 16), 36);
    all.emplace(1861100010, std::move(target));

    Painter plate({216, 38}); // its name stays when it is folded
    Pane(plate, Block({0, 0}, {105, 16}, 10), 18, 2);
    all.emplace(1861100022, std::move(plate));
    Painter frame({216, 186}); // of the map; its inside is open
    const Shape outer = Block({0, 0}, {107, 92}, 12), inner = Block({0, 14}, {103, 74}, 8);
    frame.Fill(Without(outer, inner), BrassOf(96));
    frame.Fill(Block({0, -76}, {103, 13}, 8), Plain(Colour(0x101824, 0.95f)));
    all.emplace(1861100020, std::move(frame));
    Painter mask({206, 148});
    mask.Fill(Block({0, 0}, {103, 74}, 8), Plain(vec4(1)));
    all.emplace(1861100021, std::move(mask));

    Painter slot({72, 72});
    slot.Fill(Disc({0, 0}, 35), BrassOf(35));
    slot.Fill(Disc({0, 0}, 32), Around(Colour(0x1c2a3a, 0.9f), Colour(0x0a0f18, 0.9f), {0, 8}, 34));
    all.emplace(1861100030, std::move(slot));
    Painter ring({136, 136});
    ring.Fill(Disc({0, 0}, 66), Around(Colour(0x2a3a4c, 0.85f), Colour(0x0a0f18, 0.85f), {0, 14}, 68));
    ring.Fill(Rim(67, 5), BrassOf(67));
    all.emplace(1861100031, std::move(ring));
    Painter blades({92, 92});
    const Shape shape = [crossed = Blades()](vec2 at) { return crossed(at / 2.4f) * 2.4f; };
    blades.Fill(Moved(shape, {0, -3}), Plain(Colour(0x000000, 0.6f)));
    blades.Fill(shape, Lit(shape, Colour(0xffe9c2), 6));
    all.emplace(1861100032, std::move(blades));
    Painter square({56, 56}); // of the second bar
    Pane(square, Block({0, 0}, {25, 25}, 7), 26, 2);
    all.emplace(1861100033, std::move(square));

    // Of how many bars a monster has left.
    constexpr uint8_t kLit[] = {0x77, 0x24, 0x5d, 0x6d, 0x2e, 0x6b, 0x7b, 0x25, 0x7f, 0x6f}; // as on a clock
    const std::pair<vec2, vec2> Bars[] = {{{-4, 8}, {4, 8}},  {{-4, 7}, {-4, 1}},   {{4, 7}, {4, 1}},
                                          {{-4, 0}, {4, 0}},  {{-4, -1}, {-4, -7}}, {{4, -1}, {4, -7}},
                                          {{-4, -8}, {4, -8}}};
    for (int digit = 0; digit < 10; ++digit) {
        Painter to({16, 24});
        for (const auto& [grow, colour] : {std::pair(5.f, Dark), std::pair(2.8f, Lamp)})
            for (int bar = 0; bar < 7; ++bar)
                if (kLit[digit] >> bar & 1)
                    to.Fill(Stroke(Bars[bar].first, Bars[bar].second, grow), Plain(colour));
        all.emplace(1861100400 + digit, std::move(to));
    }

    Painter line({64, 8});
    line.Fill(Plain(Colour(0x05070b, 0.85f)));
    all.emplace(1861100040, std::move(line));
    Painter night({16, 128}); // before a map is there
    night.Fill(Upward(Colour(0x1c2a3a), Colour(0x070b14), -64, 64));
    all.emplace(1861100043, std::move(night));
    Painter experience({64, 5});
    experience.Fill(Upward(Colour(0xb5761c), Colour(0xffe08a), -2, 2));
    all.emplace(1861100041, std::move(experience));
    Painter note({260, 44}); // behind a line of words
    note.Fill(Block({0, 0}, {130, 22}, 20), Around(Colour(0x0a0f18, 0.75f), Colour(0x0a0f18, 0.1f), {0, 0}, 130));
    all.emplace(1861100042, std::move(note));

    constexpr Emblem kEmblems[] = {Person, Bag,  Flame,    Roll,   Friends, Letter, Cog,
                                   Door,   Flag, MapSheet, Blades, Hand,    Padlock};
    constexpr Emblem kMore[] = {Lines, Bubble, Chevrons, Helmet,   Cup,   HandMirror, Three, House,   Podium, OpenBook,
                                Shop,  Crown,  Parasol,  Exchange, Chest, Coin,       Crate, Shelves, Change};
    constexpr float kFinger = 32;
    int64_t id = 1861100100;
    for (const Emblem emblem : kEmblems) {
        AddButton(all, id, emblem, kFinger);
        id += 10;
    }
    id = 1861100600;
    for (const Emblem emblem : kMore) {
        AddButton(all, id, emblem, kFinger);
        id += 10;
    }
    AddButton(all, 1861100300, Blades, kFinger, 0xff8a5a); // fighting by itself
    Painter waiting({88, 88});                             // around a skill that waits for its place
    waiting.Fill(Rim(43, 5), Plain(Colour(0xfff0a8)));
    all.emplace(1861100310, std::move(waiting));
    // Folds the map: a plain arrow on its name.
    for (const auto& [first, arrow] : {std::pair(1900500064, Down()), std::pair(1900500068, Up())})
        for (int state = 0; state < 4; ++state) {
            Painter to({44, 36});
            to.Fill(arrow, Plain(Colour(state == 2 ? 0xb08a4a : 0xffe0a0)));
            all.emplace(first + state, std::move(to));
        }
    Painter growth({40, 40}); // before what one learns from a deed
    growth.Fill(Block({0, 0}, {19, 19}, 6), Upward(Colour(0x8a6a30), Colour(0xe8cc88), -20, 20));
    growth.Fill(Block({0, 0}, {17, 17}, 4.5f), Upward(Colour(0x1c3a2a), Colour(0x2f6a48), -18, 18));
    for (const float y : {-11.f, -1.f})
        growth.Fill(Join(Stroke({-9, y}, {0, y + 9}, 5), Stroke({0, y + 9}, {9, y}, 5)), Plain(Colour(0xffe08a)));
    all.emplace(1861100910, std::move(growth));
    Painter news({30, 30}); // behind the number of news
    news.Fill(Disc({0, 0}, 14), Plain(Colour(0x2a0c0a)));
    news.Fill(Disc({0, 0}, 12.5f), Upward(Colour(0xb8261c), Colour(0xe8503c), -12, 12));
    all.emplace(1861100900, std::move(news));
    for (const auto& [picture, bars, colour] :
         {std::tuple(1900500081, 3, 0x8fe08a), std::tuple(1900500084, 2, 0xffd27a),
          std::tuple(1900500080, 1, 0xff6a5a)}) {
        Painter signal({22, 16});
        for (int i = 0; i < 3; ++i)
            signal.Fill(Block({float(i) * 6 - 6, -6 + float(i + 1) * 2.2f}, {2, float(i + 1) * 2.2f}, 1),
                        Plain(Colour(i < bars ? uint32_t(colour) : 0x4a5260)));
        all.emplace(picture, std::move(signal));
    }
    // An arrow that falls into its tray while downloads are allowed, and rests when they aren't.
    for (const auto& [picture, height, colour] :
         {std::tuple(1853730028, 2, 0x8a93a6), std::tuple(1853790030, 5, 0xffe9c2), std::tuple(1853790031, 3, 0xffe9c2),
          std::tuple(1853790032, 1, 0xffe9c2)}) {
        Painter load({56, 48}); // as large as a finger, though little of it is seen
        load.Fill(Disc({0, 0}, 13), Around(Colour(0x1c2a3a, 0.9f), Colour(0x0a0f18, 0.9f), {0, 4}, 14));
        const Shape arrow = Join(Stroke({0, 5}, {0, -3}, 2.4f), Polygon({{-5, -1}, {5, -1}, {0, -6}}));
        load.Fill(Moved(arrow, {0, float(height)}), Plain(Colour(uint32_t(colour))));
        load.Fill(Stroke({-6, -7}, {6, -7}, 2), Plain(Colour(uint32_t(colour))));
        all.emplace(picture, std::move(load));
    }
    Painter self({18, 18});
    self.Fill(Disc({0, 0}, 8), Plain(Colour(0x05070b, 0.7f)));
    self.Fill(Disc({0, 0}, 6), Around(Colour(0xffffff), Colour(0x58e0ff), {0, 0}, 7));
    all.emplace(1859900011, std::move(self));
    Painter mate({14, 14});
    mate.Fill(Disc({0, 0}, 6), Plain(Colour(0x05070b, 0.7f)));
    mate.Fill(Disc({0, 0}, 4.5f), Plain(Colour(0x7ad0ff)));
    all.emplace(1859900012, std::move(mate));
    Painter step({10, 10}); // of the way that the player goes
    step.Fill(Disc({0, 0}, 4.5f), Plain(Colour(0x05070b, 0.6f)));
    step.Fill(Disc({0, 0}, 3), Plain(Lamp));
    all.emplace(1859900024, std::move(step));
    Painter end({36, 36});
    const Shape flag = Join(Stroke({0, 0}, {0, 15}, 3), Polygon({{0, 16}, {14, 11}, {0, 6}}));
    end.Fill(Grow(flag, 1.8f), Plain(Dark));
    end.Fill(flag, Plain(Lamp));
    all.emplace(1859900009, std::move(end));
}

void AddPad(Paintings& all)
{
    constexpr int64_t kWalk = 1942000027, kRun = 1942000028;
    const auto add = [&](int64_t id, engine::Picture picture) {
        Painter to(glm::ivec2(1));
        to.picture = std::move(picture);
        all.emplace(id, std::move(to));
    };
    add(1942000034, StickBase(0x1d3348));
    add(1942000008, Knob());
    add(1942000009, Feet(true));
    add(1942000010, Feet(false));
    Painter arrow({30, 20});
    arrow.Fill(Polygon({{-13, -8}, {0, 9}, {13, -8}, {0, -3}}), Plain(Lamp));
    all.emplace(1942000035, std::move(arrow));
    for (const int64_t id : {kWalk, kRun}) {
        Painter to({64, 64});
        Pane(to, Disc({0, 0}, 28), 28);
        Painter feet(glm::ivec2(1));
        to.Fill(Join(Disc({-6, 8}, 5), Stroke({-6, 2}, {id == kRun ? 8.f : 0.f, -14}, 6, 4)), Plain(Lamp));
        to.Fill(Stroke({-4, 0}, {id == kRun ? -16.f : -8.f, -14}, 5, 4), Plain(Lamp));
        all.emplace(id, std::move(to));
    }
}

// ---- Maps from above, as painted on old paper

Painter MapFromAbove(const MapSource& map)
{
    constexpr float kScale = 5;
    Painter to(glm::ivec2(map.width, map.height) * int(kScale));
    const vec2 half = vec2(to.picture.Size()) / 2.f;
    const auto at = [&](float x, float y) { return vec2(x * kScale - half.x, half.y - y * kScale); };
    const auto area = [&](const MapThing& thing, float grow, float round) {
        const vec2 size = vec2(thing.width, thing.height) * kScale / 2.f;
        return Block(at(float(thing.x) + float(thing.width) / 2, float(thing.y) + float(thing.height) / 2), size + grow,
                     round);
    };
    const vec4 grass = Colour(0x6f8a58);
    to.Fill([=](vec2 point) {
        const float mottle = Noise(point.x / 31, 3) * Noise(point.y / 27, 4) + Noise((point.x + point.y) / 9, 5) * 0.3f;
        return vec4(vec3(grass) * (0.82f + mottle * 0.3f), 1);
    });
    const auto all = [&](std::initializer_list<MapThing::Kind> kinds, auto draw) {
        for (const MapThing& thing : map.things)
            for (const MapThing::Kind kind : kinds)
                if (thing.kind == kind)
                    draw(thing);
    };
    all({MapThing::Water}, [&](const MapThing& thing) {
        to.Fill(area(thing, 5, 8), Plain(Colour(0xd9c48f)), 5);
        to.Fill(area(thing, 0, 6), Upward(Colour(0x2b6f7c), Colour(0x4fa3a8), -half.y, half.y), 2);
    });
    all({MapThing::Road}, [&](const MapThing& thing) { to.Fill(area(thing, 0, 6), Plain(Colour(0xcdb588)), 3); });
    all({MapThing::Bridge}, [&](const MapThing& thing) {
        to.Fill(area(thing, 1, 1), Plain(Colour(0x5d3f22)));
        to.Fill(area(thing, -3, 1), Plain(Colour(0xb58a55)));
    });
    all({MapThing::Reeds},
        [&](const MapThing& thing) { to.Fill(area(thing, -2, 6), Plain(Colour(0x9db06a, 0.8f)), 4); });
    all({MapThing::House}, [&](const MapThing& thing) {
        to.Fill(Moved(area(thing, 0, 2), {3, -3}), Plain(Colour(0x1c1a12, 0.45f)), 2);
        const Shape roof = area(thing, -1, 2);
        to.Fill(roof, Lit(roof, Colour(0xa7603c), 9));
    });
    all({MapThing::Wall, MapThing::Stone}, [&](const MapThing& thing) {
        const Shape wall = area(thing, 0, 2);
        to.Fill(wall, Lit(wall, Colour(0x9a958a), 3));
    });
    all({MapThing::Tree}, [&](const MapThing& thing) {
        const Shape crown = Disc(at(float(thing.x) + 0.5f, float(thing.y) + 0.5f), 6);
        to.Fill(Moved(crown, {2, -2}), Plain(Colour(0x1c1a12, 0.35f)), 2);
        to.Fill(crown, Lit(crown, Colour(0x4a6f3c), 5));
    });
    all({MapThing::Lamp}, [&](const MapThing& thing) {
        const vec2 place = at(float(thing.x) + 0.5f, float(thing.y) + 0.5f);
        to.Glow(place, 16, Colour(0xffc860, 0.5f));
        to.Fill(Disc(place, 2.4f), Plain(Colour(0xfff3c8)));
    });
    return to;
}

// Mist around every map.
Painter Mist()
{
    Painter to({840, 740});
    to.Fill([](vec2 at) {
        const float cloud = Noise(at.x / 70, 11) * 0.5f + Noise(at.y / 50, 12) * 0.5f;
        return vec4(vec3(Colour(0x2b3a44)) * (0.8f + cloud * 0.35f), 1);
    });
    return to;
}

// The island from far above, in the evening: its maps are pictures of their own.
Painter Island()
{
    Painter to({856, 470});
    to.Fill([](vec2 at) {
        const float wave = Noise(at.x / 46 + at.y / 15, 21) * 0.5f + Noise(at.y / 9, 22) * 0.5f;
        return vec4(vec3(Colour(0x1d5561)) * (0.75f + wave * 0.4f + at.y / 900), 1);
    });
    const Shape land = [](vec2 at) {
        const float shore = Noise(at.x / 60, 23) * 34 + Noise(at.y / 44, 24) * 30;
        return glm::length(at * vec2(0.52f, 1)) - 160 - shore;
    };
    to.Fill(Grow(land, 12), Plain(Colour(0x8fd0cc, 0.25f)), 14);
    to.Fill(Grow(land, 5), Plain(Colour(0xd9c48f)), 4);
    to.Fill(
        land,
        [](vec2 at) {
            const float mottle = Noise(at.x / 31, 25) * Noise(at.y / 27, 26) + Noise((at.x + at.y) / 13, 27) * 0.4f;
            return vec4(vec3(Colour(0x5f7a50)) * (0.75f + mottle * 0.5f), 1);
        },
        3);
    to.Fill(Stroke({-150, 10}, {150, -4}, 5), Plain(Colour(0xcdb588, 0.9f)), 3);
    for (int i = 0; i < 26; ++i) { // lanterns that drift
        const vec2 at(Noise(float(i) * 7.3f, 28) * 840 - 420, Noise(float(i) * 5.1f, 29) * 460 - 230);
        if (land(at) < 18)
            continue;
        to.Glow(at, 13, Colour(0xffc860, 0.5f));
        to.Fill(Disc(at, 2.2f), Plain(Colour(0xfff3c8)));
    }
    return to;
}

// A map as a picture on the island, for each state of a button.
void AddSmallMap(Paintings& all, int64_t id, const engine::Picture& map)
{
    const engine::Picture small = map.Half().Half();
    for (int state = 0; state < 4; ++state) {
        Painter to(small.Size() + 12);
        const vec2 half = vec2(to.picture.Size()) / 2.f;
        to.Fill(Block({0, 0}, half - 1.f, 8), BrassOf(half.y));
        const float light = state == 1 ? 1.2f : state == 2 ? 0.8f : 1;
        to.Fill(Block({0, 0}, half - 5.f, 5), [&](vec2 at) {
            const glm::ivec2 place =
                glm::clamp(glm::ivec2(at.x + half.x - 6, half.y - 6 - at.y), {0, 0}, small.Size() - 1);
            const engine::Pixel pixel = small.At(place.x, place.y);
            return vec4(glm::min(vec3(pixel.r, pixel.g, pixel.b) / 255.f * light, vec3(1)), 1);
        });
        all.emplace(id + state, std::move(to));
    }
}

// The turtle under its bell, awake and asleep.
Painter Turtle(bool isAwake)
{
    Painter to({44, 38});
    const vec4 shell = isAwake ? Colour(0xd9a23c) : Colour(0x7d8288),
               skin = isAwake ? Colour(0x6f9a5a) : Colour(0x5a6066);
    const Shape body = Join(Join(Disc({15, -5}, 6), Stroke({-14, -12}, {-14, -8}, 6)), Stroke({9, -12}, {9, -8}, 6));
    const Shape dome = Common(Disc({-2, -8}, 16), Block({-2, 2}, {17, 11}));
    to.Fill(Grow(Join(body, dome), 1.6f), Plain(Dark));
    to.Fill(body, Lit(body, skin, 3));
    to.Fill(dome, Lit(dome, shell, 6));
    return to;
}

void MakeHud(const std::string& sources, const std::string&)
{
    Paintings pictures;
    AddChrome(pictures);
    AddPad(pictures);
    for (const Skill& skill : kSkills)
        pictures.emplace(skill.id, Medallion(skill));
    for (int job = 0; job < 4; ++job)
        for (const bool isWoman : {false, true}) {
            if (job > 0)
                pictures.emplace(1800500231 + (isWoman ? 3 : 0) + job - 1, RoundPortrait(isWoman, job));
            else
                pictures.emplace(isWoman ? 1989905000 : 1989900000, RoundPortrait(isWoman, job));
            for (const bool isChosen : {false, true})
                pictures.emplace(1969100000 + 4 * (job + (isWoman ? 4 : 0)) + (isChosen ? 2 : 0),
                                 RoleCard(isWoman, job, isChosen));
        }
    pictures.emplace(1899100900, UnknownHead());
    pictures.emplace(2099900000, Mist());
    pictures.emplace(1861100500, Island());
    pictures.emplace(1861100510, Turtle(true));
    pictures.emplace(1861100511, Turtle(false));
    std::map<const char*, engine::Picture> maps; // as DB/map.xml names them
    int64_t small = 1861100520;
    for (const auto& [id, name] : {std::pair("1862100000", "reed_town"), std::pair("1862200000", "evening_field")}) {
        maps[id] = std::move(MapFromAbove(MapSource::Read(sources + "/maps/" + name + ".txt")).picture);
        AddSmallMap(pictures, small, maps[id]);
        small += 10;
    }
    std::vector<LooseSprite> sprites = SpritesOf(std::move(pictures));
    sprites.push_back({"1861000001", StickBase(0x1d3348), {}});
    sprites.push_back({"1861000002", StickBase(0x6d4418), {}});
    sprites.push_back({"1861000003", Feet(false), {}});
    sprites.push_back({"1861000004", Feet(true), {}});
    sprites.push_back({"1861000005", Knob(), {}});
    sprites.push_back({"1861000006", Pointer(), {}});
    for (const auto& [id, map] : maps)
        sprites.push_back({id, map, {}});
    Resources::The().InstallPictures(std::move(sprites));
}
const ContentStep s_hud{102, "the main interface", MakeHud};

} // namespace
} // namespace sample

// What people put into their talk: faces of paper lanterns, and the bubbles of spoken messages.
#include "sample/content/commands.h"
#include "sample/content/painter.h"
#include "sample/content/resources.h"

#include <cmath>

namespace sample {
namespace {

// ---- Faces

struct Look {
    uint32_t paper;
    float eyes;  // how far open; 0 is closed
    float mouth; // up at its ends, or down
    bool isOpen; // the mouth
    uint32_t tears = 0;
};

Painter Face(const Look& look)
{
    const vec4 ink = Colour(0x3a1d12);
    Painter to({32, 32});
    const Shape lantern = Common(Disc({0, 0}, 14.5f), Block({0, 0}, {14.5f, 12}, 5));
    to.Fill(Grow(lantern, 1), Plain(Colour(0x4a2412)));
    to.Fill(lantern, Around(Colour(0xfff2c4), Colour(look.paper), {0, 2}, 17));
    for (const float y : {12.5f, -12.5f})
        to.Fill(Block({0, y}, {6, 2}, 1), Plain(Colour(0x6d4c22)));
    for (const float side : {-1.f, 1.f}) {
        const vec2 eye(side * 5, 3);
        if (look.eyes > 0)
            to.Fill(Disc(eye, look.eyes), Plain(ink));
        else
            to.Fill(Stroke(eye - vec2(2.5f, 0), eye + vec2(2.5f, 0), 1.6f), Plain(ink));
        if (look.tears)
            to.Fill(Stroke(eye + vec2(0, -2), eye + vec2(side, -7), 1, 3), Plain(Colour(look.tears)));
    }
    if (look.isOpen) {
        to.Fill(Disc({0, -5}, 3.2f), Plain(ink));
    } else {
        const float lift = look.mouth * 2.2f;
        to.Fill(Join(Stroke({-4.5f, -5 + lift}, {0, -5 - lift}, 1.8f), Stroke({0, -5 - lift}, {4.5f, -5 + lift}, 1.8f)),
                Plain(ink));
    }
    return to;
}

// In the order of Setting/ChatFace.xml.
constexpr Look kFaces[] = {
    {0xffb347, 2, 1, false},   {0xffb347, 2, -1, false, 0x5aa9e6}, {0xe2552f, 2.4f, -0.8f, false},
    {0xffd27a, 2.8f, 0, true}, {0xc9a86a, 0, 0.2f, false},         {0xff9a8a, 0, 1, false},
};

// ---- Bubbles

void Bubble(Paintings& all)
{
    constexpr int kHeight = 29;
    constexpr int64_t kMiddle = 1856510011;
    const auto paper = Upward(Colour(0xe9d2a0), Colour(0xfff4d6), -14, 14);
    const auto end = [&](float side) {
        Painter to({5, kHeight});
        to.Fill(Block({side * -5, 0}, {7, 14}, 5), paper);
        return to;
    };
    const auto tail = [&](float side) {
        Painter to({10, kHeight});
        to.Fill(Polygon({{side * 4.5f, 2}, {side * -5, 7}, {side * -5, -4}}), paper);
        return to;
    };
    Painter middle({5, kHeight});
    middle.Fill(Block({0, 0}, {10, 14}), paper);
    all.emplace(kMiddle, middle);
    all.emplace(kMiddle - 1, end(-1));
    all.emplace(kMiddle + 1, end(1));
    all.emplace(kMiddle + 2, tail(-1));
    all.emplace(kMiddle + 3, tail(1));
    // A horn; while it speaks, its waves come and go.
    for (int waves = 0; waves < 4; ++waves) {
        Painter horn({24, kHeight});
        const vec4 ink = Colour(0x6b4a26);
        horn.Fill(Polygon({{-9, 3}, {-9, -3}, {-5, -3}, {0, -8}, {0, 8}, {-5, 3}}), Plain(ink));
        for (int i = 0; i < waves; ++i) {
            const float radius = 4 + 3.5f * float(i);
            horn.Fill(Common(Without(Disc({0, 0}, radius + 0.8f), Disc({0, 0}, radius - 0.8f)),
                             Block({7, 0}, {5, 2 + 2 * float(i)})),
                      Plain(ink));
        }
        all.emplace(3031099999 + waves, horn);
    }
}

// Over heads: paper that hangs between two sticks, with a tail below.
void SpokenPaper(Paintings& all)
{
    constexpr int64_t kTop = 1856540000;
    constexpr int kWidth = 176;
    const vec4 paper = Colour(0x1b2a30, 0.82f), edge = Colour(0xd9b56a, 0.9f);
    const auto sides = [&](Painter& to, float half) {
        to.Fill(Block({0, 0}, {kWidth / 2, half}), Plain(edge));
        to.Fill(Block({0, 0}, {kWidth / 2 - 1.5f, half}), Plain(paper));
    };
    Painter top({kWidth, 8}), middle({kWidth, 8}), bottom({kWidth, 18});
    const Shape roof = Block({0, -8}, {kWidth / 2, 12}, 8), floor = Block({0, 13}, {kWidth / 2, 14}, 8);
    top.Fill(roof, Plain(edge));
    top.Fill(Grow(roof, -1.5f), Plain(paper));
    sides(middle, 8);
    bottom.Fill(Polygon({{-8, 0}, {8, 0}, {0, -9}}), Plain(edge));
    bottom.Fill(floor, Plain(edge));
    bottom.Fill(Grow(floor, -1.5f), Plain(paper));
    all.emplace(kTop, top);
    all.emplace(kTop + 1, middle);
    all.emplace(kTop + 2, bottom);
}

// ---- The new chat: heads, and bubbles in nine parts with an arrow

// Rows from the upper left, out of one picture that is three parts wide and high.
void Cut(Paintings& all, int64_t id, const Painter& whole, int side)
{
    for (int i = 0; i < 9; ++i) {
        Painter part({side, side});
        for (int y = 0; y < side; ++y)
            for (int x = 0; x < side; ++x)
                part.picture.At(x, y) = whole.picture.At(i % 3 * side + x, i / 3 * side + y);
        all.emplace(id + i, part);
    }
}

void Heads(Paintings& all)
{
    constexpr int64_t kFirst = 1855034000, kFrame = kFirst + 10, kBadge = kFirst + 11;
    // By their jobs: three for men and for women, then the archers.
    constexpr uint32_t kRobes[] = {0x8c3a2e, 0x2f6f73, 0x5a4a86, 0x8c3a2e, 0x2f6f73, 0x5a4a86, 0x4f6b38, 0x4f6b38};
    const vec4 skin = Colour(0xf0c9a0), hair = Colour(0x2a1a16);
    for (int i = 0; i < 8; ++i) {
        const bool isWoman = i >= 3 && i != 6;
        Painter to({66, 66});
        const Shape inside = Block({0, 0}, {33, 33}, 8);
        to.Fill(inside, Upward(Colour(0x20324a), Colour(0x6f93a0), -33, 33));
        to.Fill(Common(inside, Disc({0, -36}, 27)), Plain(Colour(kRobes[i])));
        if (isWoman)
            to.Fill(Block({0, -4}, {15, 18}, 12), Plain(hair));
        to.Fill(Disc({0, 4}, 15), Plain(hair));
        to.Fill(Block({0, -1}, {10, 12}, 9), Plain(skin));
        to.Fill(Disc({0, isWoman ? 20.f : 21.f}, isWoman ? 6 : 4), Plain(hair)); // the knot
        for (const float side : {-1.f, 1.f})
            to.Fill(Disc({side * 4.5f, 0}, 1.4f), Plain(hair));
        to.Fill(Stroke({-2.5f, -7}, {2.5f, -7}, 1.2f), Plain(Colour(0xa8584a)));
        all.emplace(kFirst + i, to);
    }
    Painter frame({70, 70});
    const Shape edge = Block({0, 0}, {34.5f, 34.5f}, 9);
    frame.Fill(Without(edge, Grow(edge, -3)), Upward(Colour(0x6d4c22), Colour(0xf6e3ad), -30, 30));
    all.emplace(kFrame, frame);
    Painter badge({22, 22});
    badge.Fill(Disc({0, 0}, 10.5f), Around(Colour(0x33405e), Colour(0x0c1020), {0, 0}, 11));
    all.emplace(kBadge, badge);
}

void SpeechBubble(Paintings& all)
{
    constexpr int64_t kFirst = 1855033000;
    const vec4 paper = Colour(0x2b4a58, 0.92f), edge = Colour(0x7fb3b5, 0.8f);
    Painter whole({30, 30});
    const Shape shape = Block({0, 0}, {14.5f, 14.5f}, 8);
    whole.Fill(shape, Plain(edge));
    whole.Fill(Grow(shape, -1.2f), Plain(paper));
    Cut(all, kFirst, whole, 10);
    Painter arrow({10, 14});
    arrow.Fill(Polygon({{-5, 6}, {4.5f, 0}, {-5, -6}}), Plain(paper));
    all.emplace(kFirst + 9, arrow);
}

// ---- VIP badges: a jewel and its level

void Digits(Paintings& all)
{
    constexpr int64_t kBadge = 1857010011;
    const vec4 gold = Colour(0xffd873);
    Painter jewel({20, 20});
    jewel.Fill(Polygon({{0, 9}, {9, 2}, {0, -9}, {-9, 2}}), Upward(Colour(0xb5381e), Colour(0xffb08a), -9, 9));
    jewel.Fill(Stroke({-9, 2}, {9, 2}, 1.4f), Plain(gold));
    all.emplace(kBadge, jewel);
    // Strokes: the top, upper right, lower right, bottom, lower left, upper left, middle.
    constexpr vec2 kEnds[][2] = {{{-3, 7}, {3, 7}},   {{3, 7}, {3, 0}},   {{3, 0}, {3, -7}}, {{-3, -7}, {3, -7}},
                                 {{-3, 0}, {-3, -7}}, {{-3, 7}, {-3, 0}}, {{-3, 0}, {3, 0}}};
    constexpr int kLit[] = {0x3f, 0x06, 0x5b, 0x4f, 0x66, 0x6d, 0x7d, 0x07, 0x7f, 0x6f};
    for (int digit = 0; digit < 10; ++digit) {
        Painter to({11, 20});
        for (int i = 0; i < 7; ++i)
            if (kLit[digit] >> i & 1)
                to.Fill(Stroke(kEnds[i][0], kEnds[i][1], 2.2f), Plain(gold));
        all.emplace(kBadge + 1 + digit, to);
    }
}

// ---- Loudspeaker and announcements

Painter Loudspeaker(float size, int waves)
{
    Painter to{glm::ivec2(int(size))};
    const float u = size / 24;
    const Shape horn = Polygon(
        {vec2(-9, 3) * u, vec2(-9, -3) * u, vec2(-4, -3) * u, vec2(3, -8) * u, vec2(3, 8) * u, vec2(-4, 3) * u});
    to.Fill(Grow(horn, 1), Plain(Colour(0x3a2412)));
    to.Fill(horn, Upward(Colour(0xb0762c), Colour(0xffe1a0), -8 * u, 8 * u));
    for (int i = 0; i < waves; ++i) {
        const float radius = (5 + 3 * float(i)) * u;
        to.Fill(Common(Without(Disc({0, 0}, radius + u * 0.6f), Disc({0, 0}, radius - u * 0.6f)),
                       Block(vec2(9, 0) * u, vec2(5, 3 + 2 * float(i)) * u)),
                Plain(Colour(0xffe1a0, 0.9f)));
    }
    return to;
}

void Announcements(Paintings& all)
{
    for (int frame = 0; frame < 8; ++frame)
        all.emplace(3020200500 + frame, Loudspeaker(72, frame % 4));
    all.emplace(1881410168, Loudspeaker(24, 2));

    Painter band({30, 30});
    const Shape shape = Block({0, 0}, {14.5f, 14.5f}, 7);
    band.Fill(shape, Plain(Colour(0xd9b56a, 0.7f)));
    band.Fill(Grow(shape, -1.5f), Plain(Colour(0x0c1020, 0.75f)));
    Cut(all, 1855014000, band, 10);

    Painter edge({522, 6}), ground({64, 30});
    edge.Fill([](vec2 at) { return std::abs(at.y) - 2 * (1 - std::abs(at.x) / 261); }, Plain(Colour(0xf6e3ad)));
    ground.Fill(Plain(Colour(0x2a1410, 0.85f)));
    all.emplace(1853880000, edge);
    all.emplace(1855700005, ground);

    // A scroll that unrolls downwards, and the lantern that calls it back.
    for (int frame = 1; frame <= 5; ++frame) {
        Painter scroll({282, 180});
        const float open = 150 * float(frame - 1) / 4, top = 80;
        scroll.Fill(Block({0, top - open / 2}, {122, open / 2 + 1}),
                    Upward(Colour(0xc49a52), Colour(0xf0d698), -80, 80));
        scroll.Fill(Block({0, top - open / 2}, {117, open / 2 + 1}), // the game writes on it in gold and white
                    Upward(Colour(0x571b1c), Colour(0x7c2a26), -80, 80));
        for (const float y : {top, top - open}) {
            scroll.Fill(Block({0, y}, {130, 8}, 6), Upward(Colour(0x6a3a1c), Colour(0xc98a4a), y - 8, y + 8));
            for (const float side : {-1.f, 1.f})
                scroll.Fill(Disc({side * 133, y}, 7),
                            Around(Colour(0xf6e3ad), Colour(0x6d4c22), {side * 133, y + 2}, 8));
        }
        all.emplace(1855020000 + frame, scroll);
    }
    for (int frame = 0; frame < 6; ++frame) {
        Painter lantern({48, 48});
        const float glow = 0.25f + 0.5f * std::abs(std::sin(float(frame) * 0.6f));
        lantern.Glow({0, 0}, 24, Colour(0xffa040, glow));
        lantern.Fill(Block({0, 0}, {11, 13}, 8), Around(Colour(0xfff0b8), Colour(0xe2552f), {0, 0}, 16));
        for (const float y : {14.f, -14.f})
            lantern.Fill(Block({0, y}, {6, 2}, 1), Plain(Colour(0x6d4c22)));
        all.emplace(1855021000 + frame, lantern);
    }
}

// Open and shut, for each state of the button.
void Locks(Paintings& all)
{
    for (int i = 0; i < 8; ++i) {
        const bool isShut = i >= 4;
        const float bright = i % 4 == 1 ? 1.2f : i % 4 == 3 ? 0.5f : 1;
        const vec4 brass = vec4(glm::vec3(Colour(0xd9b56a)) * bright, 1);
        Painter to({28, 28});
        const float lift = isShut ? 0 : 3;
        to.Fill(Without(Join(Disc({0, 3 + lift}, 7), Block({isShut ? 0.f : -5.f, lift}, {isShut ? 7.f : 2.f, 4})),
                        Join(Disc({0, 3 + lift}, 4), Block({isShut ? 0.f : -2.f, lift}, {isShut ? 4.f : 1.f, 4}))),
                Plain(Colour(0xc4cfdc)));
        to.Fill(Block({0, -6}, {9, 6}, 2), Plain(brass));
        all.emplace(1903600001 + i, to);
    }
}

void MakeTalk(const std::string&, const std::string&)
{
    Paintings parts;
    int64_t id = 1857010001;
    for (const Look& look : kFaces)
        parts.emplace(id++, Face(look));
    Bubble(parts);
    SpokenPaper(parts);
    Heads(parts);
    SpeechBubble(parts);
    Digits(parts);
    Announcements(parts);
    Locks(parts);
    Painter hidden({64, 48}); // over the switch of a channel that isn't seen: it is dark, and struck out
    hidden.Fill(Block({0, 0}, {32, 24}, 6), Plain(Colour(0x10131f, 0.62f)));
    hidden.Fill(Stroke({-24, -10}, {24, 10}, 3), Plain(Colour(0xf6e3ad, 0.9f)));
    parts.emplace(1930000248, hidden);
    Resources::The().InstallPictures(SpritesOf(std::move(parts)));
}
const ContentStep s_talk{101, "faces and bubbles of the chat", MakeTalk};

} // namespace
} // namespace sample

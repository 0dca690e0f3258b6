// What people put into their talk: faces of paper lanterns, and the bubbles of spoken messages.
#include "sample/content/commands.h"
#include "sample/content/painter.h"
#include "sample/content/resources.h"

#include <cmath>

namespace sample {
namespace {

using Parts = std::map<int64_t, Painter>;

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
constexpr Look Faces[] = {
    {0xffb347, 2, 1, false},   {0xffb347, 2, -1, false, 0x5aa9e6}, {0xe2552f, 2.4f, -0.8f, false},
    {0xffd27a, 2.8f, 0, true}, {0xc9a86a, 0, 0.2f, false},         {0xff9a8a, 0, 1, false},
};

// ---- Bubbles

void Bubble(Parts& all)
{
    constexpr int Height = 29;
    constexpr int64_t Middle = 1856510011;
    const auto paper = Upward(Colour(0xe9d2a0), Colour(0xfff4d6), -14, 14);
    const auto end = [&](float side) {
        Painter to({5, Height});
        to.Fill(Block({side * -5, 0}, {7, 14}, 5), paper);
        return to;
    };
    const auto tail = [&](float side) {
        Painter to({10, Height});
        to.Fill(Polygon({{side * 4.5f, 2}, {side * -5, 7}, {side * -5, -4}}), paper);
        return to;
    };
    Painter middle({5, Height});
    middle.Fill(Block({0, 0}, {10, 14}), paper);
    all.emplace(Middle, middle);
    all.emplace(Middle - 1, end(-1));
    all.emplace(Middle + 1, end(1));
    all.emplace(Middle + 2, tail(-1));
    all.emplace(Middle + 3, tail(1));
    // A horn; while it speaks, its waves come and go.
    for (int waves = 0; waves < 4; ++waves) {
        Painter horn({24, Height});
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

void MakeTalk(const std::string&, const std::string&)
{
    Parts parts;
    int64_t id = 1857010001;
    for (const Look& look : Faces)
        parts.emplace(id++, Face(look));
    Bubble(parts);
    Painter hidden({64, 28}); // over the switch of a channel that isn't seen
    hidden.Fill(Stroke({-24, -8}, {24, 8}, 3), Plain(Colour(0xf6e3ad, 0.9f)));
    parts.emplace(1930000248, hidden);
    std::map<std::string, std::vector<engine::LooseSprite>> atlases;
    for (auto& [number, part] : parts) {
        const std::string name = std::to_string(number);
        atlases[name.substr(0, 5)].push_back({name, std::move(part.picture), {}});
    }
    for (auto& [key, sprites] : atlases) {
        Resources::The().Install(key.substr(0, 2) + "/" + key + ".enc");
        Resources::The().AddAtlas(key, std::move(sprites));
    }
}
const ContentStep s_talk{101, "faces and bubbles of the chat", MakeTalk};

} // namespace
} // namespace sample

// What the cells of bags and warehouses are made of, and the tabs of their pages.
#include "sample/content/commands.h"
#include "sample/content/painter.h"
#include "sample/content/resources.h"

#include <algorithm>
#include <map>

namespace sample {
namespace {

const vec4 Brass = Colour(0xd9b56a), PaleBrass = Colour(0xf6e3ad), OldBrass = Colour(0x6d4c22);

Shape Rim(const Shape& outer, float width)
{
    return Without(outer, Grow(outer, -width));
}

// A hollow in dark wood, with a little of the lamp's light on its lower edge.
Painter Cell()
{
    Painter to({64, 64});
    const Shape edge = Block(vec2(0), vec2(31), 9);
    to.Fill(edge, Upward(Colour(0x7a5c34), Colour(0x1a120b), -31, 31));
    to.Fill(Grow(edge, -1.6f), [](vec2 at) {
        const float grain = Noise(at.x / 26 + Noise(at.y / 3, 5) * 0.6f, 3) * Noise(at.y / 2.2f, 8);
        vec4 wood = glm::mix(Colour(0x1b1712), Colour(0x2b221a), Smooth(31, -31, at.y)) + vec4(0.05f) * grain;
        wood.a = 0.94f;
        return wood;
    });
    return to;
}

// Light around the cell under the finger.
Painter Lit()
{
    Painter to({64, 64});
    const Shape edge = Block(vec2(0), vec2(31), 9);
    to.Fill(Rim(edge, 3), Plain(Colour(0xffe6a0)), 1.5f);
    to.Fill(Rim(edge, 12), [](vec2 at) {
        const float in = 31 - std::max(std::abs(at.x), std::abs(at.y));
        return Colour(0xffc860, 0.5f * Smooth(12, 0, in));
    });
    return to;
}

Painter Quality(vec4 colour)
{
    Painter to({64, 64});
    const Shape edge = Block(vec2(0), vec2(31), 9);
    to.Fill(Rim(edge, 2.6f), Upward(colour * vec4(0.6f, 0.6f, 0.6f, 1), colour, -31, 31), 1.2f);
    for (const vec2 corner : {vec2(-1, 1), vec2(1, -1)}) { // two brass leaves hold the frame
        const vec2 at = corner * 25.f;
        to.Fill(Turned(Block(at, vec2(5.5f), 1), 45, at), Plain(Colour(0x0b0c12, 0.9f)));
        to.Fill(Turned(Block(at, vec2(4.2f), 1), 45, at), Upward(OldBrass, PaleBrass, at.y - 6, at.y + 6));
    }
    return to;
}

// A paper tag on a thread: at rest, under the pointer, pressed, not to be used.
Painter Tab(int state)
{
    constexpr int kChosen = 2;
    constexpr uint32_t kPapers[] = {0x2b2a33, 0x4a3f33, 0x85571f, 0x26262a}; // light ink can be read on each
    Painter to({96, 48});
    const Shape tag = Block({0, -8}, {46, 30}, 9); // its lower end lies behind the edge of the window
    const Shape seen = Common(tag, Block(vec2(0), {48, 24}));
    to.Fill(seen, Upward(OldBrass, state == kChosen ? PaleBrass : Brass * vec4(0.7f, 0.7f, 0.7f, 1), -24, 24));
    const vec4 paper = Colour(kPapers[state]);
    to.Fill(Common(Grow(tag, -1.6f), Block(vec2(0), {48, 24})),
            Upward(paper * vec4(0.8f, 0.8f, 0.8f, 1), paper, -24, 20));
    if (state == kChosen)
        to.Fill(Block({0, -22}, {40, 1.6f}, 1), Plain(PaleBrass));
    return to;
}

void MakeItemParts(const std::string&, const std::string&)
{
    Paintings parts;
    parts.emplace(1904600000, Cell());
    int64_t id = 1904600001;
    for (const uint32_t colour : {0x62b58au, 0x5aa6d6u, 0xb077d8u, 0xe79a45u}) // green, blue, purple, orange
        parts.emplace(id++, Quality(Colour(colour)));
    for (int state = 0; state < 4; ++state)
        parts.emplace(1904600010 + state, Tab(state));
    parts.emplace(3030001000, Lit());
    Resources::The().InstallPictures(SpritesOf(std::move(parts)));
}
const ContentStep s_items{102, "cells and tabs of bags", MakeItemParts};

} // namespace
} // namespace sample

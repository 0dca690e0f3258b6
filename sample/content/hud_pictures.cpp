// The sticks that walk the player, as brass and glass.
#include "sample/content/commands.h"
#include "sample/content/painter.h"
#include "sample/content/resources.h"

#include <cmath>

namespace sample {
namespace {

Shape Ring(float radius, float width)
{
    return Without(Disc({0, 0}, radius), Disc({0, 0}, radius - width));
}

// The base, warmer while the player runs.
engine::Picture Base(uint32_t glow)
{
    Painter to({200, 200});
    to.Fill(Disc({0, 0}, 97), Around(Colour(0x0d1420, 0.25f), Colour(glow, 0.5f), {0, 0}, 97), 1.5f);
    to.Fill(Ring(98, 5), Upward(Colour(0x7a5a2c), Colour(0xf1d28a), -98, 98));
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
    to.Fill(Disc({0, 0}, 43), Lit(Disc({0, 0}, 43), Colour(0xc9a257), 14));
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

void MakeHud(const std::string&, const std::string&)
{
    Resources::The().Install("18/18610.enc");
    Resources::The().AddAtlas("18610", {{"1861000001", Base(0x1d3348), {}},
                                        {"1861000002", Base(0x6d4418), {}},
                                        {"1861000003", Feet(false), {}},
                                        {"1861000004", Feet(true), {}},
                                        {"1861000005", Knob(), {}},
                                        {"1861000006", Pointer(), {}}});
}
const ContentStep s_hud{102, "sticks", MakeHud};

} // namespace
} // namespace sample

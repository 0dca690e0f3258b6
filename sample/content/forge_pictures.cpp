// What comes of the work at the forge: sparks when it is done, smoke when it isn't.
#include "sample/content/commands.h"
#include "sample/content/painter.h"
#include "sample/content/resources.h"

#include <cmath>

namespace sample {
namespace {

constexpr int kFrames = 10;

// Sparks fly off in all directions and fall.
Painter Sparks(float time)
{
    Painter to({160, 160});
    to.Glow({0, -10}, 30 + 50 * time, Colour(0xffc860, 0.9f * (1 - time)));
    for (int i = 0; i < 26; ++i) {
        const float angle = Noise(float(i), 1) * 6.28f, speed = 40 + 60 * Noise(float(i), 2);
        const auto at = [&](float when) {
            return vec2(std::cos(angle) * speed * when,
                        std::sin(angle) * speed * when + 40 * when - 70 * when * when - 10);
        };
        const vec4 colour = Colour(i % 3 ? 0xffd070 : 0xfff6d8, 1 - time * 0.8f);
        to.Fill(Stroke(at(std::max(time - 0.08f, 0.f)), at(time), 1, 3.4f * (1 - time) + 0.6f), Plain(colour));
    }
    return to;
}

// A puff rises, grows and thins out.
Painter Smoke(float time)
{
    Painter to({160, 160});
    for (int i = 0; i < 9; ++i) {
        const vec2 at((Noise(float(i), 5) - 0.5f) * (40 + 70 * time), -40 + 90 * time * (0.5f + Noise(float(i), 6)));
        const float size = 10 + 22 * time + 8 * Noise(float(i), 7);
        to.Fill(Disc(at, size), Around(Colour(0x6a6660, 0.5f * (1 - time)), Colour(0x3a3836, 0), at, size), 4);
    }
    return to;
}

void MakeForgePictures(const std::string&, const std::string&)
{
    Paintings frames;
    for (int i = 0; i < kFrames; ++i) {
        const float time = (float(i) + 0.5f) / kFrames;
        frames.emplace(1899000000 + i, Sparks(time));
        frames.emplace(1899000100 + i, Smoke(time));
    }
    Resources::The().InstallPictures(SpritesOf(std::move(frames)));
}
const ContentStep s_forge{102, "sparks and smoke of the forge", MakeForgePictures};

} // namespace
} // namespace sample

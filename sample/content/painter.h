// Draws pictures out of shapes, with soft edges and light from the upper left. Points are pixels from the picture's
// middle, y up.
#pragma once

#include "engine/gfx/mesh.h"
#include "engine/gfx/picture.h"
#include "engine/gfx/sprite_atlas.h"

#include <glm/glm.hpp>

#include <cstdint>
#include <functional>
#include <map>
#include <vector>

namespace sample {

using glm::vec2;
using glm::vec4;

// How far a point is from the edge, negative inside.
using Shape = std::function<float(vec2)>;

Shape Disc(vec2 middle, float radius);
Shape Block(vec2 middle, vec2 halfSize, float radius = 0);
Shape Stroke(vec2 from, vec2 to, float width, float endWidth = -1); // round ends
Shape Polygon(std::vector<vec2> corners);
Shape Join(Shape a, Shape b);
Shape Without(Shape a, Shape b);
Shape Common(Shape a, Shape b);
Shape Grow(Shape shape, float by);
Shape Turned(Shape shape, float degrees, vec2 about = vec2(0)); // counter-clockwise
Shape Moved(Shape shape, vec2 by);

using Ink = std::function<vec4(vec2)>;

vec4 Colour(uint32_t rgb, float alpha = 1);               // 0xRRGGBB
vec4 Hue(float turn, float saturation, float brightness); // turn 0 to 1
Ink Plain(vec4 colour);
Ink Upward(vec4 bottom, vec4 top, float from, float to); // changes with the height
Ink Around(vec4 inner, vec4 outer, vec2 middle, float radius);
// As if the shape were a cushion of that colour, `edge` pixels round.
Ink Lit(Shape shape, vec4 colour, float edge);

// 0 to 1, the same for the same place.
float Noise(float x, int seed);
float Smooth(float from, float to, float value);

class Painter {
public:
    explicit Painter(glm::ivec2 size) : picture(size) {}
    void Fill(const Shape& shape, const Ink& ink, float softness = 1);
    void Fill(const Ink& ink); // everything
    // Adds light.
    void Glow(vec2 middle, float radius, vec4 colour);

    engine::Picture picture;

private:
    void Put(int x, int y, const vec4& colour, float cover);
    vec2 PointOf(int x, int y) const { return vec2(x, picture.Size().y - 1 - y) + 0.5f - vec2(picture.Size()) / 2.f; }
};

// What was painted, by the pictures' ids.
using Paintings = std::map<int64_t, Painter>;
std::vector<engine::LooseSprite> SpritesOf(Paintings paintings);

} // namespace sample

#include "sample/content/painter.h"

#include <algorithm>
#include <cmath>

namespace sample {

Shape Disc(vec2 middle, float radius)
{
    return [=](vec2 at) { return glm::distance(at, middle) - radius; };
}

Shape Block(vec2 middle, vec2 halfSize, float radius)
{
    return [=](vec2 at) {
        const vec2 beyond = glm::abs(at - middle) - halfSize + radius;
        return glm::length(glm::max(beyond, 0.f)) + std::min(std::max(beyond.x, beyond.y), 0.f) - radius;
    };
}

Shape Stroke(vec2 from, vec2 to, float width, float endWidth)
{
    const float end = endWidth < 0 ? width : endWidth;
    return [=](vec2 at) {
        const vec2 way = to - from;
        const float part = glm::clamp(glm::dot(at - from, way) / glm::dot(way, way), 0.f, 1.f);
        return glm::distance(at, from + way * part) - glm::mix(width, end, part) / 2;
    };
}

Shape Polygon(std::vector<vec2> corners)
{
    return [corners = std::move(corners)](vec2 at) {
        float nearest = 1e9f;
        bool isInside = false;
        for (size_t i = 0, j = corners.size() - 1; i < corners.size(); j = i++) {
            const vec2 a = corners[i], b = corners[j], way = b - a;
            const float part = glm::clamp(glm::dot(at - a, way) / glm::dot(way, way), 0.f, 1.f);
            nearest = std::min(nearest, glm::distance(at, a + way * part));
            if ((a.y > at.y) != (b.y > at.y) && at.x < (b.x - a.x) * (at.y - a.y) / (b.y - a.y) + a.x)
                isInside = !isInside;
        }
        return isInside ? -nearest : nearest;
    };
}

Shape Join(Shape a, Shape b)
{
    return [a = std::move(a), b = std::move(b)](vec2 at) { return std::min(a(at), b(at)); };
}

Shape Without(Shape a, Shape b)
{
    return [a = std::move(a), b = std::move(b)](vec2 at) { return std::max(a(at), -b(at)); };
}

Shape Common(Shape a, Shape b)
{
    return [a = std::move(a), b = std::move(b)](vec2 at) { return std::max(a(at), b(at)); };
}

Shape Grow(Shape shape, float by)
{
    return [shape = std::move(shape), by](vec2 at) { return shape(at) - by; };
}

Shape Turned(Shape shape, float degrees, vec2 about)
{
    const float angle = glm::radians(degrees), c = std::cos(angle), s = std::sin(angle);
    return [=, shape = std::move(shape)](vec2 at) {
        const vec2 from = at - about;
        return shape(about + vec2(from.x * c + from.y * s, from.y * c - from.x * s));
    };
}

Shape Moved(Shape shape, vec2 by)
{
    return [shape = std::move(shape), by](vec2 at) { return shape(at - by); };
}

vec4 Colour(uint32_t rgb, float alpha)
{
    return vec4(float(rgb >> 16 & 255), float(rgb >> 8 & 255), float(rgb & 255), 255 * alpha) / 255.f;
}

vec4 Hue(float turn, float saturation, float brightness)
{
    const auto channel = [&](float shift) {
        const float place = std::fmod(turn + shift + 1, 1.f) * 6;
        return brightness * (1 - saturation + saturation * glm::clamp(std::abs(place - 3) - 1, 0.f, 1.f));
    };
    return {channel(0), channel(2 / 3.f), channel(1 / 3.f), 1};
}

Ink Plain(vec4 colour)
{
    return [=](vec2) { return colour; };
}

Ink Upward(vec4 bottom, vec4 top, float from, float to)
{
    return [=](vec2 at) { return glm::mix(bottom, top, glm::clamp((at.y - from) / (to - from), 0.f, 1.f)); };
}

Ink Around(vec4 inner, vec4 outer, vec2 middle, float radius)
{
    return [=](vec2 at) { return glm::mix(inner, outer, Smooth(0, radius, glm::distance(at, middle))); };
}

Ink Lit(Shape shape, vec4 colour, float edge)
{
    return [=, shape = std::move(shape)](vec2 at) {
        const float here = shape(at);
        const vec2 slope(shape(at + vec2(0.5f, 0)) - shape(at - vec2(0.5f, 0)),
                         shape(at + vec2(0, 0.5f)) - shape(at - vec2(0, 0.5f)));
        const float steep = glm::clamp(1 + here / edge, 0.f, 1.f);
        const float light = glm::dot(slope, glm::normalize(vec2(-0.6f, 0.8f))) * steep;
        vec4 lit = colour * (1 + light * (light > 0 ? 0.75f : 0.6f));
        lit += vec4(std::pow(std::max(light, 0.f), 6.f) * 0.35f);
        lit.a = colour.a;
        return lit;
    };
}

float Noise(float x, int seed)
{
    const auto corner = [&](int at) {
        uint32_t bits = uint32_t(at) * 0x9e3779b1u ^ uint32_t(seed) * 0x85ebca77u;
        bits = (bits ^ bits >> 15) * 0x2c1b3c6du;
        bits = (bits ^ bits >> 12) * 0x297a2d39u;
        return float((bits ^ bits >> 15) & 0xffff) / 65535.f;
    };
    const float whole = std::floor(x);
    return glm::mix(corner(int(whole)), corner(int(whole) + 1), Smooth(0, 1, x - whole));
}

float Smooth(float from, float to, float value)
{
    const float part = glm::clamp((value - from) / (to - from), 0.f, 1.f);
    return part * part * (3 - 2 * part);
}

void Painter::Put(int x, int y, const vec4& colour, float cover)
{
    const float alpha = glm::clamp(colour.a, 0.f, 1.f) * cover;
    if (alpha <= 0)
        return;
    engine::Pixel& pixel = picture.At(x, y);
    const vec4 below = vec4(pixel.r, pixel.g, pixel.b, pixel.a) / 255.f;
    const float sum = alpha + below.a * (1 - alpha);
    const glm::vec3 mixed =
        (glm::vec3(glm::clamp(colour, 0.f, 1.f)) * alpha + glm::vec3(below) * below.a * (1 - alpha)) / sum;
    pixel = engine::ToPixel(vec4(mixed, sum));
}

void Painter::Fill(const Shape& shape, const Ink& ink, float softness)
{
    for (int y = 0; y < picture.Size().y; ++y)
        for (int x = 0; x < picture.Size().x; ++x) {
            const vec2 at = PointOf(x, y);
            const float cover = glm::clamp(0.5f - shape(at) / softness, 0.f, 1.f);
            if (cover > 0)
                Put(x, y, ink(at), cover);
        }
}

void Painter::Fill(const Ink& ink)
{
    for (int y = 0; y < picture.Size().y; ++y)
        for (int x = 0; x < picture.Size().x; ++x)
            Put(x, y, ink(PointOf(x, y)), 1);
}

void Painter::Glow(vec2 middle, float radius, vec4 colour)
{
    const vec2 half = vec2(picture.Size()) / 2.f;
    const glm::ivec2 from = glm::max(glm::ivec2(half.x + middle.x - radius, half.y - middle.y - radius), 0);
    const glm::ivec2 to =
        glm::min(glm::ivec2(half.x + middle.x + radius, half.y - middle.y + radius) + 1, picture.Size());
    for (int y = from.y; y < to.y; ++y)
        for (int x = from.x; x < to.x; ++x) {
            const float near = std::max(1 - glm::distance(PointOf(x, y), middle) / radius, 0.f);
            engine::Pixel& pixel = picture.At(x, y);
            const float strength = near * near * colour.a;
            const vec4 below = vec4(pixel.r, pixel.g, pixel.b, pixel.a) / 255.f;
            const float alpha = std::max(below.a, strength);
            if (alpha <= 0)
                continue;
            const glm::vec3 light = (glm::vec3(below) * below.a + glm::vec3(colour) * strength) / alpha;
            pixel = engine::ToPixel(vec4(light, alpha));
        }
}

std::vector<engine::LooseSprite> SpritesOf(Paintings paintings)
{
    std::vector<engine::LooseSprite> sprites;
    for (auto& [id, painter] : paintings)
        sprites.push_back({std::to_string(id), std::move(painter.picture), {}});
    return sprites;
}

} // namespace sample

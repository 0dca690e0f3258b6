#include "sample/server/portal_pictures.h"

#include "common/archive.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <random>

namespace sample {
namespace {

struct Shape {
    const char* word; // in the name
    int width, height;
    int lanterns;
};
// Marks are small plates with a lantern; behind a card stands a strip of the river.
constexpr Shape Shapes[]{{"head", 200, 200, 0},     {"avatar", 200, 200, 0}, {"effects", 96, 48, 1},
                         {"ver_img", 110, 48, 1},   {"label", 110, 48, 1},   {"propAddress", 640, 128, 4},
                         {"icon_img", 640, 128, 4}, {"icon", 200, 200, 1},   {"logo", 200, 200, 1},
                         {"splash", 780, 1688, 24}, {"", 640, 360, 9}};

// As #rrggbb, which is all that the portal's SVG reader knows.
std::string Colour(int hue, double saturation, double lightness)
{
    const auto part = [&](double turn) {
        const double at = std::fmod(turn + hue / 30.0, 12);
        const double reach = saturation * std::min(lightness, 1 - lightness);
        return int(255 * (lightness - reach * std::clamp(std::min(at - 3, 9 - at), -1.0, 1.0)));
    };
    return fmt::format("#{:02x}{:02x}{:02x}", part(0), part(8), part(4));
}

// A lantern of paper with its light on the water.
std::string Lantern(double x, double y, double size)
{
    return fmt::format("<circle cx='{0}' cy='{1}' r='{2}' fill='url(#glow)'/>"
                       "<rect x='{3}' y='{4}' width='{5}' height='{6}' rx='{7}' fill='#ffca6b'/>"
                       "<rect x='{3}' y='{8}' width='{5}' height='{7}' fill='#8a4b22'/>",
                       x, y, size * 2.2, x - size * 0.5, y - size * 0.6, size, size * 1.2, size * 0.18, y + size * 0.5);
}

std::string Face(int hue)
{
    return fmt::format("<circle cx='100' cy='210' r='82' fill='{}'/>"
                       "<circle cx='100' cy='92' r='46' fill='#f3d3b4'/>"
                       "<path d='M52 92a48 50 0 0 1 96 0q-26-26-48-24t-48 24z' fill='#2c2a33'/>"
                       "<circle cx='84' cy='96' r='5' fill='#2c2a33'/><circle cx='116' cy='96' r='5' fill='#2c2a33'/>"
                       "<path d='M88 116q12 9 24 0' stroke='#a4553d' stroke-width='4' fill='none'/>",
                       Colour(hue, 0.45, 0.42));
}

} // namespace

std::string PaintPicture(const std::string& name)
{
    const Shape* shape = Shapes;
    while (name.find(shape->word) == name.npos)
        ++shape;
    std::minstd_rand random(unsigned(std::hash<std::string>()(name)));
    const auto between = [&](double low, double high) { return low + (high - low) * double(random() % 1000) / 1000; };
    const int hue = 170 + int(between(0, 70));
    const int width = shape->width, height = shape->height;
    std::string picture = fmt::format(
        "<svg xmlns='http://www.w3.org/2000/svg' width='{0}' height='{1}' viewBox='0 0 {0} {1}'><defs>"
        "<linearGradient id='sky' x1='0' y1='0' x2='0' y2='1'><stop offset='0' stop-color='{2}'/>"
        "<stop offset='.5' stop-color='{3}'/><stop offset='1' stop-color='{4}'/></linearGradient>"
        "<radialGradient id='glow' cx='.5' cy='.5' r='.5'><stop offset='0' stop-color='#ffd98a' stop-opacity='.75'/>"
        "<stop offset='1' stop-color='#ffb347' stop-opacity='0'/></radialGradient></defs>"
        "<rect width='{0}' height='{1}' fill='url(#sky)'/>",
        width, height, Colour(hue, 0.45, 0.16), Colour(hue, 0.38, 0.38), Colour(hue, 0.5, 0.2));
    if (shape->lanterns == 0)
        return picture + Face(hue + 120) + "</svg>";
    if (shape->lanterns == 1)
        return picture + Lantern(width / 2.0, height / 2.0, height * 0.45) + "</svg>";
    for (int hill = 0; hill < 4; ++hill)
        picture +=
            fmt::format("<ellipse cx='{}' cy='{}' rx='{}' ry='{}' fill='{}' fill-opacity='.55'/>", between(0, width),
                        height * 0.5, between(0.3, 0.6) * width, between(0.06, 0.16) * width, Colour(hue, 0.4, 0.13));
    for (int lantern = 0; lantern < shape->lanterns; ++lantern) {
        const double depth = between(0.55, 0.97); // those further down are nearer
        picture += Lantern(between(0, width), depth * height, (depth - 0.4) * width * 0.07);
    }
    return picture + "</svg>";
}

std::string SkinPack()
{
    common::ZipWriter skin;
    for (const char* name : {"loading_bg", "login/background"})
        skin.Add(fmt::format("assets/images/{}.png", name), PaintPicture(std::string("splash ") + name));
    return skin.Finish();
}

} // namespace sample

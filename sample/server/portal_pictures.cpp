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
constexpr Shape kShapes[]{{"head", 200, 200, 0},     {"avatar", 200, 200, 0}, {"effects", 96, 48, 1},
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

// What the mall and the trading shop sell, on a sheet of paper of 200 x 200.
struct Good {
    const char* word; // in the name, whose digits stand on it
    const char* drawing;
};
constexpr auto kTicket = "<path d='M24 62h152v26a12 12 0 0 0 0 24v26H24v-26a12 12 0 0 0 0-24z' fill='#e2703a'/>"
                         "<path d='M62 66v68' stroke='#ffe2b8' stroke-width='3' stroke-dasharray='6 6'/>"
                         "<text x='118' y='118' font-size='46' fill='#fff4e0' text-anchor='middle'>{}</text>";
constexpr auto kPhone =
    "<rect x='62' y='22' width='76' height='156' rx='14' fill='#2f4858'/>"
    "<rect x='69' y='34' width='62' height='128' rx='5' fill='#8fc7cf'/>"
    "<path d='M82 92a13 13 0 0 1 13-18a17 17 0 0 1 30 8a11 11 0 0 1-3 21H90a9 9 0 0 1-8-11z' "
    "fill='#ffffff'/><text x='100' y='144' font-size='30' fill='#2f4858' text-anchor='middle'>{}</text>";
constexpr auto kPacket = "<rect x='52' y='28' width='96' height='144' rx='10' fill='#c8321e'/>"
                         "<path d='M52 40q48 62 96 0v-2a10 10 0 0 0-10-10H62a10 10 0 0 0-10 10z' fill='#a82516'/>"
                         "<circle cx='100' cy='84' r='24' fill='#ffd65c'/>"
                         "<text x='100' y='96' font-size='32' fill='#8a2a10' text-anchor='middle'>{}</text>";
constexpr Good kGoods[]{
    {"ticket", kTicket},
    {"cloud", kPhone},
    {"packet", kPacket},
    {"cushion", "<path d='M34 42q66 16 132 0q-14 58 0 116q-66-16-132 0q14-58 0-116z' fill='#3f8f8b'/>"
                "<rect x='84' y='78' width='32' height='40' rx='9' fill='#ffca6b'/>"
                "<rect x='84' y='114' width='32' height='7' fill='#8a4b22'/>"},
    {"lantern", "<path d='M100 20v24' stroke='#8a4b22' stroke-width='5'/><ellipse cx='100' cy='96' rx='52' ry='50' "
                "fill='#f0913c'/><path d='M100 46v100M76 52q-18 44 0 88M124 52q18 44 0 88' stroke='#c7651f' "
                "stroke-width='3' fill='none'/><rect x='78' y='40' width='44' height='10' fill='#8a4b22'/>"
                "<rect x='78' y='142' width='44' height='10' fill='#8a4b22'/><path d='M100 152v32' stroke='#c8321e' "
                "stroke-width='6'/>"},
    {"sachet", "<path d='M76 62q-44 42-26 84q50 30 100 0q18-42-26-84z' fill='#7d5aa6'/><path d='M70 62h60' "
               "stroke='#ffd65c' stroke-width='9'/><path d='M78 58l-14-26l36 14l36-14l-14 26z' fill='#9c7cc2'/>"
               "<circle cx='100' cy='114' r='17' fill='#ffd65c'/>"},
    {"badge", "<path d='M76 20h20l10 60h-18zM124 20h-20l-10 60h18z' fill='#c8321e'/><circle cx='100' cy='122' r='50' "
              "fill='#e8a93a'/><circle cx='100' cy='122' r='38' fill='#3f8f8b'/>"
              "<rect x='86' y='102' width='28' height='34' rx='8' fill='#ffca6b'/>"},
    {"sword", "<path d='M150 24l18 8l-92 108l-18-14z' fill='#9fc5a0'/><path d='M130 52l12 10M112 74l12 10M94 96l12 10' "
              "stroke='#5f8a63' stroke-width='4'/><path d='M46 112l46 38' stroke='#8a4b22' stroke-width='10'/>"
              "<path d='M62 134l-28 34' stroke='#5a3417' stroke-width='13'/>"},
    {"staff", "<path d='M62 176l62-112' stroke='#8a4b22' stroke-width='10'/><circle cx='132' cy='48' r='28' "
              "fill='#7fe0c8'/><circle cx='124' cy='40' r='9' fill='#e6fff8'/>"},
    {"pendant", "<path d='M56 24q44 70 88 0' stroke='#8a4b22' stroke-width='5' fill='none'/><circle cx='100' cy='112' "
                "r='46' fill='#c98d3a'/><circle cx='100' cy='112' r='17' fill='#f7ecd8'/><path d='M100 158v28' "
                "stroke='#c8321e' stroke-width='9'/>"},
};

std::string PaintGood(const std::string& name)
{
    const Good* good = std::ranges::find_if(kGoods, [&](const Good& one) { return name.find(one.word) != name.npos; });
    std::string number;
    for (const char letter : name.substr(name.rfind('/') + 1))
        if (std::isdigit(static_cast<unsigned char>(letter)))
            number += letter;
    const std::string drawing = good == std::end(kGoods) ? "" : fmt::format(fmt::runtime(good->drawing), number);
    return "<svg xmlns='http://www.w3.org/2000/svg' width='200' height='200' viewBox='0 0 200 200'>"
           "<rect width='200' height='200' fill='#f7ecd8'/>" +
           drawing + "</svg>";
}

} // namespace

std::string PaintPicture(const std::string& name)
{
    if (name.find("/goods/") != name.npos)
        return PaintGood(name);
    const Shape* shape = kShapes;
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
    std::string login = PaintPicture("splash login/background");
    login.insert(login.rfind("</svg>"), // it lies under quiet texts
                 "<rect width='780' height='1688' fill='#0e1216' fill-opacity='.78'/>");
    skin.Add("assets/images/loading_bg.png", PaintPicture("splash loading_bg"));
    skin.Add("assets/images/login/background.png", login);
    return skin.Finish();
}

} // namespace sample

#include "game/gui/color_utility.h"

#include <algorithm>
#include <charconv>

namespace {

struct NamedColour {
    const char* name; // none for those that texts don't name
    uint8_t r, g, b;
};

constexpr NamedColour kTable[] = {
    {"WHITE", 255, 255, 255},  {"ORANGE", 246, 157, 61},   {"YELLOW", 252, 220, 4},
    {"BLUE", 22, 226, 171},    {"SKYBLUE", 0, 255, 255},   {"DBLUE", 36, 207, 255},
    {"GREENG", 121, 255, 53},  {"DGREENG", 120, 221, 55},  {"BGREENG", 23, 226, 171},
    {"RED", 240, 65, 64},      {"MAGENTA", 252, 1, 166},   {"BROWN", 222, 199, 123},
    {"GOLD", 254, 226, 78},    {"DARKGOLD", 247, 157, 61}, {"PURPLE", 226, 65, 217},
    {"GRAY", 98, 98, 98},      {"PINK", 239, 112, 160},    {"BLACK", 0, 0, 0},
    {"LIGHTBROWN", 93, 32, 4}, {"BROWN2", 153, 107, 79},   {"GOLD2", 255, 199, 49},
    {"DARKGREY", 67, 67, 67},  {"DARK", 161, 149, 91},     {"", 255, 0, 0}, // behind system messages,
    {"", 255, 228, 0},                                                      // those to the world
    {"", 255, 0, 255},                                                      // and those of loudspeakers
    {"", 244, 137, 205},                                                    // a second pink
    {"", 10, 90, 0},                                                        // notices
    {"", 21, 134, 21},                                                      // system messages
    {"", 255, 255, 255},                                                    // and others
    {"", 255, 255, 255},                                                    // hints, and behind them
    {"", 255, 0, 0},           {"", 255, 255, 255},                         // hints of monsters, and behind them
    {"", 0, 30, 255},          {"", 255, 255, 255},                         // hints of items, and behind them
    {"", 0, 30, 255},          {"", 0, 30, 255},                            // a second blue
    {"", 255, 0, 255},
};
static_assert(std::size(kTable) == ColorUtility::COLORTABLE_COUNT);

int Find(std::string_view name)
{
    const auto found =
        std::ranges::find(kTable, name, [](const NamedColour& one) { return std::string_view(one.name); });
    return found == std::end(kTable) || name.empty() ? 0 : int(found - kTable);
}

std::array<RDColor, ColorUtility::COLORTABLE_COUNT>& Colours()
{
    static std::array<RDColor, ColorUtility::COLORTABLE_COUNT> colours = [] {
        std::array<RDColor, ColorUtility::COLORTABLE_COUNT> all;
        std::ranges::transform(kTable, all.begin(),
                               [](const NamedColour& one) { return RDColor(one.r, one.g, one.b, 255); });
        return all;
    }();
    return colours;
}

} // namespace

const std::array<RDColor, ColorUtility::COLORTABLE_COUNT>& ColorUtility::COLORTABLE = Colours();

void ColorUtility::SetTableColor(int number, const RDColor& colour)
{
    if (number >= 0 && number < COLORTABLE_COUNT)
        Colours()[size_t(number)] = colour;
}

const RDColor& ColorUtility::COLOR_WHITE = COLORTABLE[0];
const RDColor& ColorUtility::COLOR_YELLOW = COLORTABLE[size_t(Find("YELLOW"))];
const RDColor& ColorUtility::COLOR_RED = COLORTABLE[size_t(Find("RED"))];
const RDColor& ColorUtility::COLOR_GOLD = COLORTABLE[size_t(Find("GOLD"))];
const RDColor& ColorUtility::COLOR_GRAY = COLORTABLE[size_t(Find("GRAY"))];
const RDColor& ColorUtility::COLOR_BLACK = COLORTABLE[size_t(Find("BLACK"))];
const RDColor& ColorUtility::COLOR_ORANGE = COLORTABLE[size_t(Find("ORANGE"))];
const RDColor& ColorUtility::SYS_FILLCOLOR = COLORTABLE[23];
const RDColor& ColorUtility::WORLD_FILLCOLOR = COLORTABLE[24];
const RDColor& ColorUtility::SPEAKER_FILLCOLOR = COLORTABLE[25];
const RDColor ColorUtility::COLOR_WHITE_CONST(255, 255, 255, 255);
const RDColor ColorUtility::COLOR_BLACK_CONST(0, 0, 0, 0);
const RDColor ColorUtility::COLOR_BLACK_ALPHA(0, 0, 0, 255);

RDColor ColorUtility::GetColor(std::string_view text)
{
    if (!text.starts_with('#'))
        return COLORTABLE[size_t(Find(text))];
    if (text.size() < 7)
        return COLOR_WHITE;
    int parts[4] = {255, 255, 255, 255};
    for (size_t i = 0; i < (text.size() == 9 ? 4u : 3u); ++i) {
        const char* from = text.data() + 1 + 2 * i;
        if (std::from_chars(from, from + 2, parts[i], 16).ptr != from + 2 || parts[i] < 0)
            return COLOR_WHITE;
    }
    return {parts[0], parts[1], parts[2], parts[3]};
}

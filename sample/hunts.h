// Where prey lives, for all who need it: the server's herds, the links of tasks, and the scripts that lead a hunter.
#pragma once

#include <algorithm>
#include <cstdlib>
#include <string>
#include <string_view>

namespace sample {

struct HuntingGround {
    struct Place {
        int x, y;
        bool operator==(const Place&) const = default;
        int Distance(Place other) const { return std::max(std::abs(x - other.x), std::abs(y - other.y)); }
    };
    struct Ground {
        Place from, size;
    };

    static constexpr int kNobody = 0; // is sent there

    const char *name, *map;
    Ground ground;
    Place begin; // where a hunter goes to
    int level;   // from which on he is a match for all that lives there
};

// Of those for the same level, hunters are sent to the first.
constexpr HuntingGround kHunts[] = {
    {"shore", "evening_field", {{30, 50}, {26, 12}}, {42, 56}, 1},
    {"pools", "evening_field", {{34, 22}, {30, 26}}, {61, 32}, 1},
    {"lamps", "evening_field", {{10, 56}, {30, 16}}, {24, 64}, 1},
    {"meadow", "reed_town", {{18, 62}, {38, 13}}, {36, 68}, 1},
    {"reeds", "evening_field", {{62, 44}, {26, 24}}, {72, 58}, 10},
    {"thicket", "evening_field", {{64, 70}, {40, 20}}, {84, 80}, 10},
    {"east", "evening_field", {{108, 56}, {18, 32}}, {116, 70}, 30},
    {"mist", "evening_field", {{14, 88}, {26, 16}}, {30, 88}, 30},
    {"bell", "evening_field", {{97, 17}, {8, 8}}, {100, 21}, HuntingGround::kNobody},
    {"bridge", "reed_town", {{58, 81}, {5, 13}}, {60, 86}, HuntingGround::kNobody}, // when crabs come over it
};

// A name that isn't there doesn't compile.
consteval const HuntingGround& HuntAt(std::string_view name)
{
    for (const HuntingGround& hunt : kHunts)
        if (hunt.name == name)
            return hunt;
    throw "there is no such hunt";
}

// The text of tasks, in which a link says #LINK<STR:…,HUNT:shore>#, as the game reads it. Throws when there is no such
// hunt.
std::string WithPlacesOfHunts(std::string text);

// The same as a script: the table `Hunts`.
std::string HuntsAsScript();

} // namespace sample

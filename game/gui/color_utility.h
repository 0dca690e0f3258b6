// The colours that texts, tables and scripts name.
#pragma once

#include "game/gui/gui_types.h"

#include <array>
#include <string_view>

class ColorUtility {
public:
    static constexpr int COLORTABLE_COUNT = 38;
    // Rich texts name some of them by their numbers.
    static const std::array<RDColor, COLORTABLE_COUNT>& COLORTABLE;
    static void SetTableColor(int number, const RDColor& colour); // nothing for a number that there isn't

    // "#rrggbb", "#rrggbbaa" or a name in capitals ("SKYBLUE"). White for anything else.
    static RDColor GetColor(std::string_view text);

    // What the code itself uses of the table.
    static const RDColor &COLOR_WHITE, &COLOR_YELLOW, &COLOR_RED, &COLOR_GRAY, &COLOR_BLACK, &COLOR_GOLD, &COLOR_ORANGE;
    static const RDColor &SYS_FILLCOLOR, &WORLD_FILLCOLOR, &SPEAKER_FILLCOLOR; // behind texts of the chat

    static const RDColor COLOR_WHITE_CONST;
    static const RDColor COLOR_BLACK_CONST; // transparent, in spite of its name
    static const RDColor COLOR_BLACK_ALPHA; // opaque black
};

// The notice of the age from which the game may be played: it floats over everything until a role is chosen.
#pragma once

#include "game/gui/controls/game_window.h"

class AgeLimit : public GameWindow {
public:
    explicit AgeLimit(const std::string& ID);
};

// Pictures that players made in the game's own editor: true colours with 16, 24 or 32 bits, packed or not.
#pragma once

#include "engine/gfx/picture.h"

#include <optional>
#include <string>
#include <string_view>

class TGALoader {
public:
    // None with a text that says what is wrong.
    static std::optional<engine::Picture> LoadTGA(std::string_view bytes, std::string& error);
};

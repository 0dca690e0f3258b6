// The frames and backgrounds that cells draw around items of a colour. The scripts say them.
#pragma once

#include "game/data/small_settings.h"

#include <cstdint>
#include <string>
#include <string_view>

struct QualityColors {
    // None for a colour without pictures.
    static const QualityColorImageData* Get(std::string_view color);
    static void Set(std::string_view color, int64_t frame, int64_t background);
    // {"color": [{"id": "blue", "rect_image": [1001, "size", 64, 64], "bg_image": [1002]}]}
    // What is left out stays as usual. Answers what is wrong; those in front of it are taken.
    static std::string SetFromJson(std::string_view json);
};

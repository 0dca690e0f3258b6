// The maps as the client has them: where one can't walk, and what is special about a place. In a world without maps
// everything is open.
#pragma once

#include <string>
#include <string_view>

struct RegionInfoDB;

namespace sample {

struct Grounds {
    // From the client's data folder. Answers an error text.
    static std::string Load(const std::string& folder);

    static bool IsOpen(std::string_view map, int x, int y);
    static bool IsSafe(std::string_view map, int x, int y);
    // There is ore in the rock.
    static bool IsMine(std::string_view map, int x, int y);
    // The middle of the first area where the map's dead get up; none when it has none.
    static const RegionInfoDB* RevivalOn(std::string_view map);
};

} // namespace sample

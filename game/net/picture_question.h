// The question that only a person can answer: eight small pictures, of which two must be found. Client and server
// scramble the pictures in the same way, and move the answer's points by a number that follows from the seed.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

class PictureQuestion {
public:
    static constexpr int Cells = 8, Columns = 4, Side = 64;  // pixels
    static constexpr size_t Bytes = Cells * Side * Side / 8; // a bit for each

    // Row by row, a cell after the other; the highest bit lies left.
    using Picture = std::array<uint8_t, Bytes>;
    static bool IsSet(const Picture& picture, int x, int y) // of the whole, four cells in a row
    {
        const int cell = y / Side * Columns + x / Side;
        const int bit = cell * Side * Side + y % Side * Side + x % Side;
        return picture[size_t(bit / 8)] >> (7 - bit % 8) & 1;
    }

    static std::string Pack(uint16_t seed, const Picture& picture);
    // None, with a log line, for data that isn't a whole picture.
    static std::optional<Picture> Unpack(uint16_t seed, std::string_view data);

    static int32_t OffsetOf(uint16_t seed);
};

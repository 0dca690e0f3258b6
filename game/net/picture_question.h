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
    static constexpr int kCells = 8, kColumns = 4, kSide = 64;   // pixels
    static constexpr size_t kBytes = kCells * kSide * kSide / 8; // a bit for each

    // Row by row, a cell after the other; the highest bit lies left.
    using Picture = std::array<uint8_t, kBytes>;
    static bool IsSet(const Picture& picture, int x, int y) // of the whole, four cells in a row
    {
        const int cell = y / kSide * kColumns + x / kSide;
        const int bit = cell * kSide * kSide + y % kSide * kSide + x % kSide;
        return picture[size_t(bit / 8)] >> (7 - bit % 8) & 1;
    }

    static std::string Pack(uint16_t seed, const Picture& picture);
    // None, with a log line, for data that isn't a whole picture.
    static std::optional<Picture> Unpack(uint16_t seed, std::string_view data);

    static int32_t OffsetOf(uint16_t seed);
};

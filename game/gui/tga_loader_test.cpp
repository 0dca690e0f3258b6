#include "game/gui/tga_loader.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {

struct File {
    const char* name;
    int type, width, height, depth, descriptor;
    std::string pixels;
    std::string shown; // the red of each pixel from the upper left on; empty for a file that is refused
};

std::string Bytes(const File& file)
{
    std::string bytes(18, '\0');
    bytes[0] = 2; // of a comment behind the header
    bytes[2] = char(file.type);
    bytes[12] = char(file.width);
    bytes[14] = char(file.height);
    bytes[16] = char(file.depth);
    bytes[17] = char(file.descriptor);
    return fmt::format("{}hi{}", bytes, file.pixels);
}

} // namespace

TEST(TGALoader, ReadsWhatTheGameWrites)
{
    using std::string_literals::operator""s;
    const std::string four = "00a00b00c00d"; // blue, green, red
    const File files[] = {
        {"rows from below", 2, 2, 2, 24, 0, four, "cdab"},
        {"rows from above", 2, 2, 2, 24, 0x20, four, "abcd"},
        {"from the right", 2, 2, 2, 24, 0x10, four, "dcba"},
        {"from the upper right", 2, 2, 2, 24, 0x30, four, "badc"},
        {"packed", 10, 2, 2, 24, 0x20, "\x82"s + "00a" + "\0"s + "00b", "abaa"},
        {"with opacity", 2, 1, 1, 32, 0, "00a1", "a"},
        {"sixteen bits", 2, 1, 1, 16, 0, "\xff\xff", "\xf7"},
        {"too short", 2, 2, 2, 24, 0, "00a00b00c00", ""},
        {"packed, too short", 10, 2, 2, 24, 0, "\x82"s + "00a" + "\0"s + "00", ""},
        {"too many in the last packet", 10, 2, 1, 24, 0, "\xff"s + "00a", "aa"},
        {"no size", 2, 0, 2, 24, 0, four, ""},
        {"eight bits", 2, 2, 2, 8, 0, four, ""},
    };
    for (const File& file : files) {
        std::string error;
        const std::optional<engine::Picture> picture = TGALoader::LoadTGA(Bytes(file), error);
        std::string shown;
        for (int at = 0; picture && at < file.width * file.height; ++at)
            shown += char(picture->At(at % file.width, at / file.width).r);
        EXPECT_EQ(shown, file.shown) << file.name << ": " << error;
        EXPECT_EQ(error.empty(), picture.has_value()) << file.name;
    }
}

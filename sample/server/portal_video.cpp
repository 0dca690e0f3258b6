#include "sample/server/portal_video.h"

#include <cmath>
#include <cstdint>

namespace sample {
namespace {

constexpr int kWidth = 320, kHeight = 180, kFramesASecond = 8, kFrames = 15 * kFramesASecond;
constexpr uint32_t kFrameSize = kWidth * kHeight * 3 / 2;

void Put(std::string& to, uint32_t number)
{
    for (int i = 0; i < 4; ++i)
        to += char(number >> (8 * i));
}

std::string Chunk(const char* name, const std::string& content)
{
    std::string chunk(name);
    Put(chunk, uint32_t(content.size()));
    return chunk + content;
}

struct Colour {
    uint8_t light, blue, red;
};

Colour ColourAt(int x, int y, int frame)
{
    for (int lantern = 8; lantern >= 0; --lantern) { // the nearest first
        const int size = 7 + lantern * 3;
        const int left = (lantern * 97 + frame * (2 + lantern / 2)) % (kWidth + 40) - 40;
        const int top = 70 + lantern * 10 + int(2 * std::sin(frame * 0.3 + lantern));
        if (x >= left && x < left + size && y >= top && y < top + size * 5 / 4)
            return y < top + size ? Colour{200, 75, 165} : Colour{90, 100, 160};
    }
    return {uint8_t(40 + 50 * std::sin(y * 3.14 / kHeight)), 140, 110};
}

// First the brightness of all points, then both colours, each for two by two points.
std::string DrawFrame(int frame)
{
    std::string light, blue, red;
    for (int y = 0; y < kHeight; ++y)
        for (int x = 0; x < kWidth; ++x) {
            const Colour colour = ColourAt(x, y, frame);
            light += char(colour.light);
            if (x % 2 == 0 && y % 2 == 0) {
                blue += char(colour.blue);
                red += char(colour.red);
            }
        }
    return light + blue + red;
}

std::string MakeFilm()
{
    std::string pictures, index;
    for (int frame = 0; frame < kFrames; ++frame) {
        constexpr uint32_t kWhole = 0x10; // needs none of the others
        index += "00dc";
        for (const uint32_t field : {kWhole, uint32_t(4 + pictures.size()), kFrameSize})
            Put(index, field);
        pictures += Chunk("00dc", DrawFrame(frame));
    }

    constexpr uint32_t kHasIndex = 0x10, kPlanesAndBits = 1 | 12 << 16;
    std::string head, stream = "vidsI420", format;
    for (const uint32_t field :
         {1'000'000u / kFramesASecond, kFrameSize * kFramesASecond, 0u, kHasIndex, uint32_t(kFrames), 0u, 1u,
          kFrameSize, uint32_t(kWidth), uint32_t(kHeight), 0u, 0u, 0u, 0u})
        Put(head, field);
    for (const uint32_t field : {0u, 0u, 0u, 1u, uint32_t(kFramesASecond), 0u, uint32_t(kFrames), kFrameSize, ~0u, 0u,
                                 0u, uint32_t(kWidth | kHeight << 16)})
        Put(stream, field);
    for (const uint32_t field : {40u, uint32_t(kWidth), uint32_t(kHeight), kPlanesAndBits})
        Put(format, field);
    format += "I420";
    for (const uint32_t field : {kFrameSize, 0u, 0u, 0u, 0u})
        Put(format, field);

    const std::string track = Chunk("LIST", "strl" + Chunk("strh", stream) + Chunk("strf", format));
    return Chunk("RIFF", "AVI " + Chunk("LIST", "hdrl" + Chunk("avih", head) + track) +
                             Chunk("LIST", "movi" + pictures) + Chunk("idx1", index));
}

} // namespace

const std::string& FilmOfLanterns()
{
    static const std::string film = MakeFilm();
    return film;
}

} // namespace sample

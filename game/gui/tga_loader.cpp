#include "game/gui/tga_loader.h"

#include <algorithm>

namespace {

constexpr size_t kHeaderSize = 18;
constexpr int kPackedColours = 10;
enum Descriptor { RightToLeft = 0x10, TopToBottom = 0x20 };

// Takes pixels from the front of the bytes.
struct Pixels {
    std::string_view rest;
    size_t size; // of one pixel

    bool Has(size_t count) const { return rest.size() >= count * size; }
    uint8_t Byte(size_t at) const { return uint8_t(rest[at]); }
    engine::Pixel Take()
    {
        engine::Pixel pixel;
        if (size == 2) {
            const int bits = Byte(0) | Byte(1) << 8;
            const auto channel = [bits](int from) { return uint8_t(float(bits >> from & 31) / 32 * 255 + 0.5f); };
            pixel = {channel(10), channel(5), channel(0), 255};
        } else {
            pixel = {Byte(2), Byte(1), Byte(0), size == 4 ? Byte(3) : uint8_t(255)};
        }
        rest.remove_prefix(size);
        return pixel;
    }
};

} // namespace

std::optional<engine::Picture> TGALoader::LoadTGA(std::string_view bytes, std::string& error)
{
    const auto fail = [&](const char* what) {
        error = what;
        return std::nullopt;
    };
    constexpr const char* kTooShort = "the TGA file ends too early";
    if (bytes.size() < kHeaderSize)
        return fail(kTooShort);
    const auto byte = [bytes](size_t at) { return uint8_t(bytes[at]); };
    const int width = int16_t(byte(12) | byte(13) << 8), height = int16_t(byte(14) | byte(15) << 8);
    const int depth = byte(16), descriptor = byte(17);
    const bool isPacked = byte(2) == kPackedColours;
    if (width <= 0 || height <= 0 || std::max(width, height) > engine::Picture::kMaxSide)
        return fail("the TGA file has no size that can be shown");
    if (depth != 16 && depth != 24 && depth != 32)
        return fail("TGA texture had non 32/24/16 bit depth.");
    if (bytes.size() < kHeaderSize + byte(0))
        return fail(kTooShort);
    Pixels pixels{bytes.substr(kHeaderSize + byte(0)), size_t(depth) / 8};
    // Before there is memory for them: one packet has up to 128 pixels.
    const int count = width * height;
    const size_t least = isPacked ? (size_t(count) + 127) / 128 * (1 + pixels.size) : size_t(count) * pixels.size;
    if (pixels.rest.size() < least)
        return fail(kTooShort);

    // Files begin with the lowest row, and packed ones always do.
    engine::Picture picture({width, height});
    const auto put = [&](int at, engine::Pixel pixel) {
        int x = at % width, row = at / width;
        if (!isPacked && descriptor & RightToLeft)
            x = width - 1 - x;
        if (!isPacked && descriptor & TopToBottom)
            row = height - 1 - row;
        picture.At(x, height - 1 - row) = pixel;
    };
    for (int at = 0; at < count;) {
        int length = count;
        bool repeats = false;
        if (isPacked) {
            if (pixels.rest.empty())
                return fail(kTooShort);
            const uint8_t packet = pixels.Byte(0);
            pixels.rest.remove_prefix(1);
            repeats = packet & 0x80;
            length = std::min((packet & 0x7f) + 1, count - at);
        }
        if (!pixels.Has(repeats ? 1 : size_t(length)))
            return fail(kTooShort);
        engine::Pixel pixel = pixels.Take();
        for (int i = 0; i < length; ++i) {
            if (i > 0 && !repeats)
                pixel = pixels.Take();
            put(at++, pixel);
        }
    }
    return picture;
}

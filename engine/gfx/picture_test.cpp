/*
 * Checks that pictures survive encoding and decoding, that damaged files are refused with a text,
 * and how Difference and Half count at their limits. The input is made in memory by Colourful and
 * Jpeg, so no files on disk are needed.
 */
#include "engine/gfx/picture.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <jpeglib.h>

#include <cstdlib>

using engine::Picture;
using engine::Pixel;

namespace {

// Every channel follows its own formula over x and y, so swapped channels, rows or columns would
// show up as differences. Values above 255 wrap around.
Picture Colourful(glm::ivec2 size)
{
    Picture picture(size);
    for (int y = 0; y < size.y; ++y)
        for (int x = 0; x < size.x; ++x)
            picture.At(x, y) = {uint8_t(x * 7), uint8_t(y * 5), uint8_t(x + y), uint8_t(255 - x)};
    return picture;
}

std::string Jpeg(glm::ivec2 size, Pixel colour)
{
    jpeg_compress_struct writer{};
    jpeg_error_mgr errors;
    writer.err = jpeg_std_error(&errors);
    jpeg_create_compress(&writer);
    unsigned char* bytes = nullptr;
    // libjpeg allocates the buffer and leaves it to the caller, hence the std::free below. Pointer
    // and length are only final once compressing has finished.
    unsigned long length = 0;
    jpeg_mem_dest(&writer, &bytes, &length);
    writer.image_width = JDIMENSION(size.x);
    writer.image_height = JDIMENSION(size.y);
    writer.input_components = 4;
    writer.in_color_space = JCS_EXT_RGBA;
    jpeg_set_defaults(&writer);
    jpeg_start_compress(&writer, TRUE);
    std::vector<Pixel> row(size_t(size.x), colour);
    for (int y = 0; y < size.y; ++y) {
        JSAMPROW line = reinterpret_cast<JSAMPROW>(row.data());
        jpeg_write_scanlines(&writer, &line, 1);
    }
    jpeg_finish_compress(&writer);
    jpeg_destroy_compress(&writer);
    std::string file(reinterpret_cast<char*>(bytes), length);
    std::free(bytes);
    return file;
}

TEST(Picture, ComesBackFromItsFile)
{
    std::string error;
    const Picture picture = Colourful({37, 21});
    const std::optional<Picture> png = Picture::Decode(picture.EncodePng(), error);
    ASSERT_TRUE(png) << error;
    EXPECT_EQ(png->Difference(picture, 0), 0);

    // JPEG loses detail, so one flat colour is used and 4 steps of difference are allowed. Neither
    // 33 nor 17 is a multiple of 8, so the last blocks are only partly used.
    const std::optional<Picture> jpeg = Picture::Decode(Jpeg({33, 17}, {200, 100, 50, 255}), error);
    ASSERT_TRUE(jpeg) << error;
    EXPECT_EQ(jpeg->Difference(Picture({33, 17}, {200, 100, 50, 255}), 4), 0);
}

TEST(Picture, BrokenFilesAreRefusedWithAReason)
{
    const std::string png = Colourful({64, 64}).EncodePng();
    const std::string jpeg = Jpeg({64, 64}, {1, 2, 3, 255});
    std::string flipped = png;
    // Flips four bits in the middle of the file, so the byte surely changes.
    flipped[png.size() / 2] ^= 0x55;
    std::string huge = png;
    // The width follows 8 bytes of signature, 4 of chunk length and 4 of chunk type. Its highest
    // byte comes first, so 64 becomes 0x7f000040.
    huge[16] = 0x7f; // width

    const std::pair<const char*, std::string> cases[] = {
        {"nothing", ""},
        {"a text", "<html>404</html>"},
        {"only the first bytes of a PNG", png.substr(0, 8)},
        {"half a PNG", png.substr(0, png.size() / 2)},
        {"a PNG with a wrong byte", flipped},
        {"a PNG that claims two thousand million columns", huge},
        {"only the first bytes of a JPEG", jpeg.substr(0, 3)},
        {"a JPEG that ends early", jpeg.substr(0, jpeg.size() - 40)},
    };
    for (const auto& [name, bytes] : cases) {
        std::string error;
        EXPECT_FALSE(Picture::Decode(bytes, error)) << name;
        EXPECT_FALSE(error.empty()) << name;
    }
}

TEST(Picture, DifferenceCountsPixelsBeyondTheTolerance)
{
    const Picture grey({10, 10}, {100, 100, 100, 255});
    Picture other = grey;
    // A difference of exactly 8 is still within a tolerance of 8. The 9 in alpha below is beyond
    // it, which makes one pixel of a hundred, 0.01.
    other.At(3, 3).r += 8;
    EXPECT_EQ(grey.Difference(other, 8), 0);
    other.At(4, 4).a -= 9;
    EXPECT_DOUBLE_EQ(grey.Difference(other, 8), 0.01);
    EXPECT_EQ(grey.Difference(Picture({10, 9}), 255), 1);
}

TEST(Picture, HalvedEdgesKeepTheirColour)
{
    // Three columns halve to one, made from the left two. One visible pixel among four gives red
    // 200 * 255 / 255 = 200 and alpha 255 / 4 = 63; a plain mean would have darkened red to 50.
    Picture picture({3, 2}, {0, 0, 0, 0});
    picture.At(0, 0) = {200, 100, 0, 255};
    const Picture half = picture.Half();
    ASSERT_EQ(half.Size(), glm::ivec2(1, 1));
    EXPECT_EQ(half.At(0, 0), (Pixel{200, 100, 0, 63}));
    EXPECT_EQ(Picture({1, 1}, {1, 2, 3, 4}).Half().Size(), glm::ivec2(1, 1));
}

} // namespace

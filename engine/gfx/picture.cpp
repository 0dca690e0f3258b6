/*
 * Turns PNG and JPEG bytes into RGBA pixels, writes pixels as PNG, and compares and halves
 * pictures. Decode picks a decoder by the first bytes. Both decoders check the size from the
 * header before they allocate the pixels, so a small file can't ask for a huge picture. A failure
 * comes back as no picture plus a text in `error`. On the JPEG side a jump leaves the library on
 * errors, so DecodeJpeg owns the objects and ReadJpeg does the work that may be cut short.
 */
#include "engine/gfx/picture.h"

#include "common/file.h"

#include <fmt/format.h>
#include <glm/common.hpp>

#include <cstdio>
// Needs <cstdio> before it.
#include <jerror.h>
#include <jpeglib.h>
#include <png.h>

#include <csetjmp>
#include <cstdlib>

namespace engine {
namespace {

bool IsTooLarge(uint32_t width, uint32_t height, std::string& error)
{
    if (width > 0 && height > 0 && width <= Picture::kMaxSide && height <= Picture::kMaxSide)
        return false;
    error = fmt::format("{} x {} pixels; a side may have 1 to {}", width, height, Picture::kMaxSide);
    return true;
}

std::optional<Picture> DecodePng(std::string_view bytes, std::string& error)
{
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    // Frees what libpng holds on each way out, also when only the header was read and the size is
    // refused.
    struct Cleaner {
        png_image& image;
        ~Cleaner() { png_image_free(&image); }
    } cleaner{image};

    if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size())) {
        error = image.message;
        return std::nullopt;
    }
    if (IsTooLarge(image.width, image.height, error))
        return std::nullopt;
    // Set after the header is read, so libpng converts whatever the file holds to four bytes a
    // pixel, the layout of Pixel.
    image.format = PNG_FORMAT_RGBA;
    Picture picture(glm::ivec2(image.width, image.height));
    if (!png_image_finish_read(&image, nullptr, picture.Row(0), 0, nullptr)) {
        error = image.message;
        return std::nullopt;
    }
    return picture;
}

// Derives from libjpeg's own struct, so that `common->err` can be cast back to reach the jump
// target and the text.
struct JpegErrors : jpeg_error_mgr {
    jmp_buf leave;
    char message[JMSG_LENGTH_MAX] = {};
};

// libjpeg expects its error_exit never to return, as its state is unusable afterwards. The text is
// stored before the jump because ReadJpeg reads it on landing.
[[noreturn]] void LeaveJpeg(j_common_ptr common)
{
    auto* errors = static_cast<JpegErrors*>(common->err);
    errors->format_message(common, errors->message);
    longjmp(errors->leave, 1);
}

void HearJpeg(j_common_ptr common, int level)
{
    // The decoder would fill up a file that ends early with grey.
    const int code = common->err->msg_code;
    // A level below 0 is a warning, the others are trace messages. Other warnings are passed over
    // and the picture is kept.
    if (level < 0 && (code == JWRN_JPEG_EOF || code == JWRN_HIT_MARKER))
        LeaveJpeg(common);
}

// In a function of its own: nothing with a destructor may live where a jump leaves.
bool ReadJpeg(jpeg_decompress_struct& reader, JpegErrors& errors, std::string_view bytes, Picture& picture,
              std::string& error)
{
    // Gives 0 at first and 1 when LeaveJpeg jumps back here. It has to stand before the first
    // libjpeg call, since creating the reader can already fail.
    if (setjmp(errors.leave)) {
        error = errors.message;
        return false;
    }
    jpeg_create_decompress(&reader);
    jpeg_mem_src(&reader, reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size());
    jpeg_read_header(&reader, TRUE);
    if (IsTooLarge(reader.image_width, reader.image_height, error))
        return false;
    // Only counts between reading the header and starting to decompress. JPEG has no alpha; this
    // format fills it with 255.
    reader.out_color_space = JCS_EXT_RGBA;
    jpeg_start_decompress(&reader);
    picture = Picture(glm::ivec2(reader.output_width, reader.output_height));
    // The library advances output_scanline itself with each row it delivers.
    while (reader.output_scanline < reader.output_height) {
        JSAMPROW row = reinterpret_cast<JSAMPROW>(picture.Row(int(reader.output_scanline)));
        jpeg_read_scanlines(&reader, &row, 1);
    }
    jpeg_finish_decompress(&reader);
    return true;
}

std::optional<Picture> DecodeJpeg(std::string_view bytes, std::string& error)
{
    JpegErrors errors;
    jpeg_decompress_struct reader{};
    reader.err = jpeg_std_error(&errors);
    errors.error_exit = LeaveJpeg;
    errors.emit_message = HearJpeg;
    Picture picture;
    const bool isRead = ReadJpeg(reader, errors, bytes, picture, error);
    // Reached after success, refusal and jump alike, so ReadJpeg needs no cleaning up of its own.
    jpeg_destroy_decompress(&reader);
    return isRead ? std::optional(std::move(picture)) : std::nullopt;
}

} // namespace

Picture::Picture(glm::ivec2 size, Pixel fill)
    : m_size(glm::max(size, 0)), m_pixels(size_t(m_size.x) * size_t(m_size.y), fill)
{
}

std::optional<Picture> Picture::Decode(std::string_view bytes, std::string& error)
{
    if (bytes.starts_with("\x89PNG"))
        return DecodePng(bytes, error);
    if (bytes.starts_with("\xff\xd8"))
        return DecodeJpeg(bytes, error);
    error = bytes.empty() ? "the file is empty" : "neither PNG nor JPEG";
    return std::nullopt;
}

std::string Picture::EncodePng() const
{
    // libpng can't write a picture without pixels. The empty string also stands for a failed
    // write, which SavePng relies on.
    if (IsEmpty())
        return {};
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = png_uint_32(m_size.x);
    image.height = png_uint_32(m_size.y);
    image.format = PNG_FORMAT_RGBA;
    image.flags = PNG_IMAGE_FLAG_FAST;
    // An upper bound for the file. Writing replaces it with the length really used, and the string
    // is cut to that.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::string bytes(size, '\0');
    if (!png_image_write_to_memory(&image, bytes.data(), &size, 0, m_pixels.data(), 0, nullptr))
        size = 0;
    bytes.resize(size);
    return bytes;
}

bool Picture::SavePng(const std::string& path) const
{
    const std::string bytes = EncodePng();
    return !bytes.empty() && common::ReplaceFile(path, bytes);
}

double Picture::Difference(const Picture& other, int tolerance) const
{
    if (m_size != other.m_size)
        return 1;
    if (IsEmpty())
        return 0;
    size_t different = 0;
    for (size_t i = 0; i < m_pixels.size(); ++i) {
        const Pixel &a = m_pixels[i], &b = other.m_pixels[i];
        // The channels are subtracted as int, so 3 - 5 is -2 and doesn't wrap around.
        const int most = std::max(std::max(std::abs(a.r - b.r), std::abs(a.g - b.g)),
                                  std::max(std::abs(a.b - b.b), std::abs(a.a - b.a)));
        different += most > tolerance;
    }
    return double(different) / double(m_pixels.size());
}

Picture Picture::Half() const
{
    // A side of 1 stays 1 and an empty side stays 0. Odd sides round down: 5 x 1 becomes 2 x 1,
    // and the fifth column is not read.
    Picture half(glm::max(m_size / 2, glm::min(m_size, 1)));
    for (int y = 0; y < half.m_size.y; ++y)
        for (int x = 0; x < half.m_size.x; ++x) {
            // The second column is held inside the picture, so a picture one pixel wide reads the
            // same column twice.
            const int x0 = x * 2, x1 = std::min(x0 + 1, m_size.x - 1);
            const int y0 = y * 2, y1 = std::min(y0 + 1, m_size.y - 1);
            const Pixel* four[] = {&At(x0, y0), &At(x1, y0), &At(x0, y1), &At(x1, y1)};
            // Colours count as much as they are seen, else transparent black would darken the edges.
            int r = 0, g = 0, b = 0, a = 0;
            for (const Pixel* pixel : four) {
                r += pixel->r * pixel->a;
                g += pixel->g * pixel->a;
                b += pixel->b * pixel->a;
                a += pixel->a;
            }
            // Colours are divided by the sum of the alphas, alpha itself by the four pixels. With
            // no alpha at all the pixel stays transparent black, and nothing is divided by zero.
            if (a)
                half.At(x, y) = {uint8_t(r / a), uint8_t(g / a), uint8_t(b / a), uint8_t(a / 4)};
        }
    return half;
}

} // namespace engine

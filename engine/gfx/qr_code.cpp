/*
 * Has libqrencode encode the bytes in the smallest code that holds them and paints its squares
 * black on white, or returns an empty picture when there is no code.
 */
#include "engine/gfx/qr_code.h"

#include <qrencode.h>

#include <memory>

namespace engine {

Picture QrCode(const std::string& utf8, int pixelsPerSquare)
{
    constexpr int kEdge = 4;
    const std::unique_ptr<QRcode, void (*)(QRcode*)> code(
        QRcode_encodeData(int(utf8.size()), reinterpret_cast<const unsigned char*>(utf8.data()), 0, QR_ECLEVEL_L),
        QRcode_free);
    if (!code)
        return {};
    // 21 squares at 4 pixels give (21 + 8) * 4 = 116 pixels a side.
    Picture picture(glm::ivec2((code->width + 2 * kEdge) * pixelsPerSquare), {255, 255, 255, 255});
    // Only the lowest bit of a square's byte means black.
    for (int y = 0; y < code->width * pixelsPerSquare; ++y)
        for (int x = 0; x < code->width * pixelsPerSquare; ++x)
            if (code->data[y / pixelsPerSquare * code->width + x / pixelsPerSquare] & 1)
                picture.At(x + kEdge * pixelsPerSquare, y + kEdge * pixelsPerSquare) = {0, 0, 0, 255};
    return picture;
}

} // namespace engine

/*
 * Has ZXing read the pictures that QrCode draws, and expects the same text back, at several sizes
 * and for long and non-Latin texts.
 */
#include "engine/gfx/qr_code.h"

#include <gtest/gtest.h>

#define ZX_USE_UTF8 // text() gives what std::string holds
#include <ZXing/ReadBarcode.h>

namespace {

// As a window shows it: scaled to its place there, without smoothing.
std::string Scanned(const engine::Picture& code, int side)
{
    // Red alone will do as brightness, since the code is black and white.
    std::vector<uint8_t> grey;
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x)
            grey.push_back(code.At(x * code.Size().x / side, y * code.Size().y / side).r);
    ZXing::DecodeHints hints;
    hints.setFormats(ZXing::BarcodeFormat::QRCode);
    const ZXing::Result read = ZXing::ReadBarcode({grey.data(), side, side, ZXing::ImageFormat::Lum}, hints);
    return !read.isValid() ? "unreadable" : read.isMirrored() ? "mirrored" : read.text();
}

} // namespace

TEST(QrCodeTest, ScannersReadIt)
{
    const std::string order = "https://pay.test/order?id=202612240415001804289383&money=30&way=2";
    // The code is 164 pixels wide, so 120 shrinks it and the others enlarge it, with squares of
    // uneven width.
    for (const int side : {120, 180, 400})
        EXPECT_EQ(Scanned(engine::QrCode(order), side), order) << side;
    for (const std::string& text : {std::string("浮灯洲的元宝"), std::string(2000, 'a')}) {
        const engine::Picture code = engine::QrCode(text);
        EXPECT_EQ(Scanned(code, code.Size().x), text);
    }
    // The largest code holds 2953 bytes at the lowest error correction.
    EXPECT_TRUE(engine::QrCode(std::string(3000, 'a')).IsEmpty());
}

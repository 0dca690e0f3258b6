#include "game/gui/controls/wnd_edit.h"
#include "game/gui/controls/wnd_image.h"
#include "game/gui/testing/window_test.h"

namespace {

class Traces : public WindowTest {
protected:
    static constexpr int64_t kCoin = 1900100100;

    Traces() : coin(*new RDWndImage("Coin", Desktop(), kCoin, 100, 100))
    {
        KnowPicture(kCoin, 20, 20);
        coin.SetImageDrawType(RDWndImage::image_trace);
    }

    RDWndImage& coin;
};

TEST_F(Traces, PicturesFlyAlongTheirPoints)
{
    coin.AddTracePoint(500, 500, 0, true, 0, 0); // takes no time: none
    coin.AddTracePoint(200, 100, 500, true, 0, RDWndImage::Standby);
    coin.AddTracePoint(200, 300, 400, true, 200, RDWndImage::Standby);
    coin.SetTraceEndDelete(true);
    const struct {
        uint32_t milliseconds;
        RDPoint place;
    } steps[] = {{250, {150, 100}}, {260, {200, 100}}, {190, {200, 100}}, {200, {200, 200}}, {190, {200, 295}}};
    for (const auto& [milliseconds, place] : steps) {
        Pass(milliseconds);
        EXPECT_EQ(coin.GetPosM(), place) << milliseconds;
        EXPECT_TRUE(coin.IsLiveM());
    }
    Pass(20);
    EXPECT_FALSE(coin.IsLiveM()) << "only the last point closes it";
}

TEST_F(Traces, FadeAndGrowWithTheTextsOnThem)
{
    auto* const words = new RDWndEdit("Words", &coin, 0, 0, 20, 20);
    words->SetTextColorM(0xff102030);
    coin.AddTracePoint(100, 100, 1000, false, 0, RDWndImage::Fade | RDWndImage::ScaleX);
    Pass(500);
    EXPECT_EQ(coin.GetImageAlpha(), 127);
    EXPECT_FLOAT_EQ(coin.GetScaleM().x, 0.5f);
    EXPECT_FLOAT_EQ(coin.GetScaleM().y, 1);
    EXPECT_EQ(words->GetTextColorM(), 0x7f102030u);
    Pass(600);
    EXPECT_EQ(coin.GetImageAlpha(), 0);
    EXPECT_TRUE(coin.IsLiveM());
}

} // namespace

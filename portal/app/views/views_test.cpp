#include "portal/testing/app_test.h"

#include "portal/app/views/dialogs.h"

namespace portal {
namespace {

class Views : public AppTest {};

TEST_F(Views, MarqueeRunsAndTickerTurns)
{
    start("/gallery_screen");
    advance(3000);
    EXPECT_LT(property("line", "x").toDouble(), -15);
}

TEST(Dialogs, EstimateLinesByHalfAndFullWidths)
{
    struct Case {
        const char* name;
        int width, size;
        QString text;
        int lines;
    };
    const Case cases[]{
        {"nothing", 120, 12, "", 0},
        {"no wider than one character", 120, 12, "长", 0},
        {"ten full characters", 120, 12, "一二三四五六七八九十", 1},
        {"twelve need a second line", 120, 12, "一二三四五六七八九十一二", 2},
        {"half widths", 120, 12, QString(40, 'a'), 2},
        {"an empty part is a line", 120, 12, "一二三四五六七八九十\n", 2},
    };
    for (const Case& c : cases)
        EXPECT_EQ(estimateLineCount(c.width, c.size, c.text), c.lines) << c.name;
}

TEST(Pictures, FitTheirBox)
{
    struct Case {
        const char* fit;
        QSizeF picture;
        QRectF place;
    };
    const Case cases[]{
        {"fill", {100, 100}, {0, 0, 200, 100}},      {"cover", {100, 100}, {0, -50, 200, 200}},
        {"contain", {100, 100}, {50, 0, 100, 100}},  {"width", {100, 100}, {0, -50, 200, 200}},
        {"height", {100, 100}, {50, 0, 100, 100}},   {"banner", {1920, 1080}, {0, -6.25, 200, 112.5}},
        {"banner", {1000, 1000}, {50, 0, 100, 100}},
    };
    for (const Case& c : cases)
        EXPECT_EQ(placePicture(c.picture, {200, 100}, c.fit), c.place) << c.fit;
}

} // namespace
} // namespace portal

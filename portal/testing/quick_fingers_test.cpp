// Hasty people. Somebody taps, swipes and goes back wherever he likes, on a line that comes and goes: nothing may
// crash, warn or hang. Another one taps everything twice.
#include "portal/app/main/script.h"
#include "portal/app/views/web_links.h"
#include "portal/testing/sample_pages.h"

#include <random>

namespace portal {
namespace {

// Where the item and its children take taps.
std::vector<QPointF> buttonsOf(const QQuickItem& item)
{
    std::vector<QPointF> places;
    if (!item.isVisible() || !item.isEnabled())
        return places;
    if (item.inherits("QQuickMouseArea"))
        places.push_back(item.mapToScene({item.width() / 2, item.height() / 2}));
    for (const QQuickItem* child : item.childItems())
        std::ranges::copy(buttonsOf(*child), std::back_inserter(places));
    return places;
}

TEST_F(SamplePages, QuickFingersFindTheWayBack)
{
    openOutside = [](const QUrl&) { return true; };
    for (const char* yes : {"isPermissionGranted", "wechatHasInstalled", "openWeChat"})
        host.answers[yes] = true;
    host.answers["requestPermission"] = "granted";
    startAs("ache", "lantern1");
    const char* const seed = std::getenv("PORTAL_SEED");
    std::minstd_rand random(seed ? unsigned(std::atoi(seed)) : 1);
    const auto upTo = [&](int most) { return int(random() % unsigned(most)); };
    const auto place = [&] { return QPointF(upTo(390), 40 + upTo(800)); };
    const auto button = [&] {
        const QQuickItem* const page = shell->router->top()->item();
        const std::vector<QPointF> places = page ? buttonsOf(*page) : std::vector<QPointF>();
        return places.empty() ? place() : places[size_t(upTo(int(places.size())))];
    };
    for (int deed = 0; deed < 600; ++deed) {
        switch (upTo(12)) {
        case 0:
            back();
            break;
        case 1:
            drag(place(), place());
            break;
        case 2:
            online = upTo(4) != 0;
            break;
        case 3:
            tapAt(place());
            break;
        default:
            tapAt(button());
        }
        advance(16 * upTo(25));
        if (HasFailure())
            FAIL() << "after " << deed << " deeds on " << topRoute().toStdString();
    }
    online = true;
    for (int i = 0; i < 40 && topRoute() != "/main_screen"; ++i) {
        if (find("main"))
            tap("main");
        back();
    }
    EXPECT_EQ(topRoute(), "/main_screen");
}

TEST_F(SamplePages, TwoQuickTapsDoWhatOneDoes)
{
    startAs("ache", "lantern1");
    open("/setting_screen");
    const auto tapTwice = [this](const char* button, int pause) {
        const QPointF place = bringIntoSight(*item(button));
        for (int i = 0; i < 2; ++i) {
            tapAt(place);
            advance(pause);
        }
        advance(600);
    };
    for (const int pause : {60, 300}) {
        SCOPED_TRACE(pause);
        tapTwice("about", pause);
        EXPECT_EQ(topRoute(), "/about_screen");
        tapTwice("back", pause);
        EXPECT_EQ(topRoute(), "/setting_screen") << "one page back, not two";
        open("/account_appeal_statement_screen");
        tapTwice("agree", pause);
        advance(5000); // to read it
        EXPECT_TRUE(property("start", "enabled").toBool()) << "agreed, and not taken back";
        back();
    }
}

TEST_F(SamplePages, AQuickTapElsewhereCounts)
{
    startAs("ache", "lantern1");
    open("/setting_screen");
    open("/about_screen");
    advance(400);
    tap("back");
    advance(100); // the page is still on its way out
    tap("profile");
    advance(400);
    EXPECT_EQ(topRoute(), "/personal_data_screen");
}

} // namespace
} // namespace portal

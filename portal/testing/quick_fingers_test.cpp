// Somebody taps, swipes and goes back wherever he likes, on a line that comes and goes: nothing may crash, warn or
// hang.
#include "portal/testing/sample_pages.h"

#include <random>

namespace portal {
namespace {

TEST_F(SamplePages, QuickFingersFindTheWayBack)
{
    for (const char* yes : {"isPermissionGranted", "wechatHasInstalled", "openWeChat"})
        host.answers[yes] = true;
    host.answers["requestPermission"] = "granted";
    startAs("ache", "lantern1");
    const char* const seed = std::getenv("PORTAL_SEED");
    std::minstd_rand random(seed ? unsigned(std::atoi(seed)) : 1);
    const auto upTo = [&](int most) { return int(random() % unsigned(most)); };
    const auto place = [&] { return QPointF(upTo(390), 40 + upTo(800)); };
    for (int deed = 0; deed < 300; ++deed) {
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
        default:
            tapAt(place());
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

} // namespace
} // namespace portal

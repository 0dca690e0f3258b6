// Somebody leaves a page before it has its answer: nothing opens where he is now.
#include "portal/testing/sample_pages.h"

namespace portal {
namespace {

TEST_F(SamplePages, ALateAnswerOpensNothing)
{
    const struct {
        const char *page, *button, *path;
    } cases[]{
        {"/login_screen", "forgot", "/smallTarget/checkBindPhone/ache"},
        {"/personal_data_screen", "realName", "/qvx/app/auth/getCoolingTime"},
        {"/setting_screen", "theme", "/qvx/app/theme/getResourceBundle"},
        {"played_list_screen", "playOnCloud", "/qvxApp/space/getByGameServer"},
        {"/cloud_device_purchase_screen?pageType=0", "buy", "/qvxApp/space/order/payBefore"},
        {"/main_screen", "join", "/smallTarget/score/getPlayerScore"},
        {"navigation/me", "ic_rj_cbg", "/qvx/app/auth/getAccountStatus"},
        {"navigation/kwz", "card0", "/smallTarget/gameZone/gameZoneStatus"},
        {"navigation/kwz", "enter0", "/smallTarget/gameZone/ad/adInfo"},
    };
    startAs("ache", "lantern1");
    for (const auto& [page, button, path] : cases) {
        SCOPED_TRACE(path);
        if (QString(page) == "/main_screen") {
            press("navigation/mission_lobby");
            press("mission0");
        } else if (QString(page).startsWith("navigation")) {
            press(page);
            if (find("second")) // no name today
                press("second");
        } else {
            open(page);
        }
        if (find("accountText"))
            type("account", "ache");
        const Answer<bool> arrival;
        backend->held.insert_or_assign(path, arrival);
        const size_t before = asked(path);
        press(button);
        EXPECT_GT(asked(path), before);
        shell->router->backToMain();
        open("/about_screen");
        arrival.give(true);
        advance(500);
        EXPECT_EQ(topRoute(), "/about_screen");
        back();
    }
}

// A page's own questions die with it, however late their failure comes.
TEST_F(SamplePages, ALateFailureTellsNothing)
{
    startAs("ache", "lantern1");
    const auto laterToasts = [&] {
        constexpr int pieceMs = 500, patienceMs = 70000;
        advance(3000); // what the page has told goes
        QStringList told;
        for (int ms = 0; ms < patienceMs; ms += pieceMs) {
            shell->context.clock.advance(pieceMs); // animations stand
            settle();
            if (!toast().isEmpty() && !told.contains(toast()))
                told += toast();
        }
        return told.join(", ").toStdString();
    };
    for (const Route& route : shell->router->routes()) {
        SCOPED_TRACE(route.path);
        laterToasts();
        line = Line::Silent;
        open(route.path, route.sample ? route.sample() : QVariantMap());
        line = Line::Good;
        shell->router->backToMain();
        EXPECT_EQ(laterToasts(), "");
    }
    open("/login_screen");
    line = Line::Silent;
    loginByPassword("ache", "lantern1");
    line = Line::Good;
    tap("icon");
    EXPECT_EQ(laterToasts(), "");
}

} // namespace
} // namespace portal

// The hall: the calendar of servers, the versions of the game, the search.
#include "portal/games/hall.h"

#include "portal/app/home/remote_config.h"
#include "portal/games/search.h"
#include "portal/testing/sample_pages.h"

#include <QElapsedTimer>
#include <QGuiApplication>
#include <QMouseEvent>
#include <QStyleHints>

#include <set>

namespace portal {
namespace {

// Runs the hall on the sample pages. package() only rewrites the config asset, so a test that
// wants another package than KwzMulti calls it before it starts the app.
class Hall : public SamplePages {
public:
    Hall() { package(PackageType::KwzMulti); }
    void package(PackageType type)
    {
        host.assets["config.xml"] =
            QString("<c><PackageType>%1</PackageType><ClientVersion>a</ClientVersion></c>").arg(int(type));
    }
    // A press that counts as a long one.
    void hold(const QString& name)
    {
        QStyleHints& hints = *QGuiApplication::styleHints();
        const int usual = hints.mousePressAndHoldInterval();
        // After one millisecond a press now counts as long. The setting belongs to the whole
        // application, so the usual value is put back at the end.
        hints.setMousePressAndHoldInterval(1);
        const QPointF place = item(name)->mapToScene({60, 30});
        QElapsedTimer patience;
        patience.start();
        for (const QEvent::Type type : {QEvent::MouseButtonPress, QEvent::MouseButtonRelease}) {
            const bool isDown = type == QEvent::MouseButtonPress;
            QMouseEvent event(type, place, place, Qt::LeftButton, isDown ? Qt::LeftButton : Qt::NoButton, {});
            QCoreApplication::sendEvent(&shell->window, &event);
            // Only the press waits here: events run until the reasons show, for five seconds at
            // most, so the release can't come before the long press was noticed.
            while (isDown && !find("reason1") && patience.elapsed() < 5000)
                settle();
        }
        hints.setMousePressAndHoldInterval(usual);
        settle();
    }
    void type(const QString& text)
    {
        item("searchText")->setProperty("text", text);
        // A text set from code is no edit by the user, so edited is invoked by hand.
        QMetaObject::invokeMethod(item("searchText"), "edited");
    }
};

// Serves to find duplicates: the set is smaller than the list if an id comes twice. Cards without
// an id all count as 0.
std::set<Num> idsOf(const std::vector<GameCard>& cards)
{
    std::set<Num> ids;
    for (const GameCard& card : cards)
        ids.insert(card.id.value_or(0));
    return ids;
}

TEST_F(Hall, WhoeverWantsToWriteACommentIsLedToTheVersions)
{
    package(PackageType::Common);
    startAs("ache", "lantern1");
    open("/user_comment_list_screen");
    press("去评价版本");
    advance(600);
    EXPECT_EQ(topRoute(), "/main_screen");
    EXPECT_TRUE(find("version0")) << "under the head that says so";
    // Both counts are taken right before the double tap, so the checks below see just the requests
    // that it causes.
    const size_t servers = asked("/smallTarget/gameZone/todayOpenAreaPage");
    const size_t versions = asked("/qvx/app/hallManage/appHallListNew");
    shell->context.events.post(DoubleTapRefreshEvent{1, 4, MainTabKind::QwyVersionHall});
    advance(600);
    EXPECT_EQ(asked("/qvx/app/hallManage/appHallListNew"), versions + 1);
    EXPECT_EQ(asked("/smallTarget/gameZone/todayOpenAreaPage"), servers) << "which nobody sees";
}

TEST_F(Hall, TheCalendarPagesOnAndKeepsItsRowsWithoutANetwork)
{
    start("/main_screen");
    advance(500);
    picture("hall-servers");
    const QString firstTime = text("openTime");
    item("list")->setProperty("contentY", 74 * 15);
    settle();
    // The times are compared as texts, which gives their order as long as the hours have two
    // digits: "10" would stand before "9".
    EXPECT_GT(text("openTime"), firstTime) << "the bar follows the rows";
    // A second list of the same area. It has its own rows but loads through the same
    // openAreaCache() as the one on the screen.
    const auto list = std::make_shared<OpenServerListLogic>(OpenArea::Today);
    list->onReady();
    settle();
    EXPECT_EQ(list->rows().count(), 30) << "known from the list that shows already";
    list->loadMore();
    settle();
    list->loadMore();
    settle();
    EXPECT_EQ(idsOf(list->rows().rows()).size(), size_t(list->rows().count())) << "no row comes twice";
    const int whole = list->rows().count();
    EXPECT_GT(whole, 60);
    // For this list a full page is one row, so a page with few rows doesn't end it; it takes this
    // further load, which brings none.
    list->loadMore();
    settle();
    EXPECT_EQ(list->footer(), ListLogicBase::NoMore);
    online = false;
    // loadPage() throws when the request fails, and as the list has rows already, it doesn't touch
    // them before that. The count must therefore stay as it was.
    list->refresh();
    settle();
    EXPECT_EQ(list->header(), ListLogicBase::Failed);
    EXPECT_EQ(toast(), "网络不给力，请稍后尝试");
    EXPECT_EQ(list->rows().count(), whole);
}

TEST_F(Hall, ATapOnATabCountsWhileASwipeIsOnItsWay)
{
    start("/main_screen");
    advance(500);
    // The finger starts at 330 and leaves at 60 in the first case, at 300 in the second; only the
    // long way turns the page.
    const struct {
        const char* name;
        double length;
        int shown; // when the finger has left
    } swipes[]{{"past the middle", 270, 1}, {"a short one", 30, 0}};
    for (const auto& [name, length, shown] : swipes) {
        SCOPED_TRACE(name);
        drag({330, 600}, {330 - length, 600});
        EXPECT_EQ(property("calendarPages", "currentIndex"), shown);
        // No advance() stands between the drag and this tap, so the tap comes before the pages had
        // time to settle.
        tap("今日开区");
        advance(600);
        EXPECT_EQ(property("calendarPages", "currentIndex"), 0);
        // The index alone isn't enough: it may be 0 already while the pages rest somewhere between
        // two.
        EXPECT_NEAR(property("calendarPages", "contentX").toDouble(), 0, 0.5);
    }
}

TEST_F(Hall, NoticesThatCouldNotBeLoadedComeWhenTheUserIsBack)
{
    turn = {"/smallTarget/score/pollMessage", Line::Cut};
    start("/main_screen");
    const auto visitTabs = [this] {
        // The round ends on tab 0. The second round, with the line good again, is the return that
        // has to bring the notices.
        for (const int tab : {1, 2, 0}) {
            shell->context.showMainTab(tab);
            advance(500);
        }
    };
    visitTabs();
    EXPECT_TRUE(userState().noticeTexts().isEmpty());
    line = Line::Good;
    visitTabs();
    EXPECT_FALSE(userState().noticeTexts().isEmpty());
}

TEST_F(Hall, AroundItsOpeningAServersButtonLeadsIntoTheGame)
{
    start("/main_screen");
    // A held clock makes the test independent of the hour at which it runs. At 6:58 the first
    // server is 62 minutes from its opening; the three minutes below bring that to 59, and in
    // between its button changes from choosing a server to starting.
    shell->context.clock.hold(QDateTime(QDate::currentDate(), QTime(6, 58))); // the first one opens at eight
    remoteConfig().chooseServerEnabled = true;
    // Opened once more so that the page starts with the held clock and the flag in place.
    open("/main_screen");
    EXPECT_EQ(text("enter0"), "选服");
    advance(180'000);
    EXPECT_EQ(text("enter0"), "开始");
    EXPECT_EQ(text("enter1"), "选服");
}

TEST_F(Hall, ALongIntroductionFoldsToFourLines)
{
    startAs("ache", "lantern1");
    press("card0");
    // Kept from before the first tap, since folding again has to lead back to exactly this height.
    const double folded = item("introduction")->height();
    picture("introduction");
    tap("unfold");
    advance(300);
    EXPECT_GT(item("introduction")->height(), folded);
    tap("unfold");
    advance(300);
    EXPECT_EQ(item("introduction")->height(), folded);
}

TEST_F(Hall, AGameThatIsSentAwayLeavesEveryList)
{
    start("/main_screen");
    shell->user.setSessionUser(UserInfo{.userId = 1, .userName = "ache"});
    advance(500);
    const auto list = std::make_shared<OpenServerListLogic>(OpenArea::Today);
    // Page logics subscribe to events in onInit(). This list stands beside the one on the screen
    // and has to hear of a game that is sent away there.
    list->onInit();
    list->onReady();
    settle();
    // Both lists show today's servers, so the first row here is the game of card0, which is held
    // below.
    const GameInfo game = list->rows()[0].game;
    const auto has = [&](const std::vector<GameCard>& cards) {
        // Compared by group and not by card: all servers of the game have to go, not just the one
        // that was held.
        return std::ranges::any_of(cards, [&](const GameCard& card) { return card.game.groupId == game.groupId; });
    };
    EXPECT_TRUE(has(list->rows().rows()));
    hold("card0");
    advance(300);
    picture("hall-reasons");
    advance(2100);
    tap("reason1");
    advance(300);
    EXPECT_FALSE(has(list->rows().rows()));
    EXPECT_EQ(toast(), "成功反馈，近7日内将不再推荐该游戏");
}

TEST_F(Hall, EachVersionHasItsOwnServersAndNameOnANarrowPhone)
{
    start("/main_screen");
    // Made narrow before the versions are opened, so they are laid out at 320 from the start. The
    // truncated property then tells whether a name had to be cut.
    shell->window.resize(320, 640);
    tap("navigation/version_hall");
    advance(500);
    picture("hall-narrow");
    for (const auto& [version, name, server] :
         {std::tuple(0, "浮灯·初渡版", "浮灯一区"), {1, "浮灯·双人版", "浮灯二区"}, {2, "苇桥·悠闲版", "苇桥一区"}}) {
        EXPECT_EQ(text("versionName" + QString::number(version)), name);
        EXPECT_FALSE(property("versionName" + QString::number(version), "truncated").toBool()) << name;
        press("version" + QString::number(version));
        const auto servers = shell->router->top()->logic()->property("recentServers").toList();
        // Asserted rather than expected, because the next line reads the first element.
        ASSERT_EQ(servers.size(), 1);
        EXPECT_EQ(servers[0].toMap()["name"], server);
        back();
    }
}

TEST_F(Hall, VersionsComeInThreeOrdersAndLeadToTheirPages)
{
    start("/main_screen");
    advance(300);
    // Has to be in place before a version is pressed, as the detail page asks for it on opening.
    files["/qvx/app/hallManage/appEditionDetailNew"] = R"({"code": 0, "status": true, "entity": {"id": 101}})";
    tap("navigation/version_hall");
    advance(500);
    picture("hall-versions");
    // Hides the fixture's asked(), which counts requests. This one gives the body of the latest
    // list request, looked for from the end because each order asks the same path again.
    const auto asked = [&] {
        const auto& requests = backend->requests;
        const auto last = std::find_if(requests.rbegin(), requests.rend(), [](const HttpRequest& request) {
            return request.path == "/qvx/app/hallManage/appHallListNew";
        });
        return last == requests.rend() ? QByteArray() : last->body;
    };
    EXPECT_TRUE(asked().contains("\"sortType\":1")) << asked().toStdString();
    tap("最近上架");
    advance(300);
    // The request counts orders from 1, so 3 stands for sortOption 2.
    EXPECT_TRUE(asked().contains("\"sortType\":3")) << asked().toStdString();
    press("version0");
    EXPECT_EQ(topRoute(), "/version_detail_screen");
    back();
    press("servers1");
    EXPECT_EQ(topRoute(), "/version_detail_screen");
    // Both presses lead to the same route; only this argument tells the way to the servers from
    // the way to the version.
    EXPECT_EQ(shell->router->top()->arguments()["scrollToServers"], true);
}

TEST_F(Hall, TheLastWordCountsAndBothSearchesShareTheirHistory)
{
    start("/main_screen");
    open("/search_screen", {{"hintText", "苇桥"}});
    advance(300);
    picture("search-home");
    const QString suggestions = "/qvx/app/search/openAreaSearch";
    // The texts follow each other after 100 ms, too soon for a request. Only the longer pause
    // after the last one lets a single request out.
    for (const char* text : {"浮", "浮灯", "浮灯一"}) {
        type(text);
        advance(100);
    }
    EXPECT_EQ(asked(suggestions), 0u);
    advance(600);
    EXPECT_EQ(asked(suggestions), 1u) << "once for each pause";
    type("浮灯");
    advance(600);
    picture("search-suggestions");
    tap("submit");
    advance(400);
    picture("search-results");
    EXPECT_TRUE(find("foundPages"));
    tap("clear");
    advance(300);
    EXPECT_EQ(property("history0", "objectName"), "history0");
    tap("submit");
    advance(300);
    // The field was cleared before submit, so the word comes from the hintText with which the page
    // was opened.
    EXPECT_EQ(text("searchText"), "苇桥") << "an empty field searches for the hint";
    tap("clear");
    // The first submit fails without a network. It must not leave the word marked as searched, or
    // the second submit of the same word would bring nothing.
    online = false;
    tap("submit");
    advance(300);
    online = true;
    tap("submit");
    advance(400);
    EXPECT_TRUE(find("foundPages")) << "the same word again, once there is a network";

    package(PackageType::CPS);
    // Starts the app again as another package. The history written above is still there, with the
    // word searched last in first place.
    start("/main_screen");
    open("/search_agent_screen");
    advance(300);
    tap("history0");
    advance(300);
    EXPECT_EQ(text("searchText"), "苇桥");
    EXPECT_EQ(asked("/cps/app/advert/openAreaSearchDetails"), 1u);
    picture("agent-search-results");
    EXPECT_TRUE(find("enter0")) << "the servers that were found show";
    // The results lie within the search page, so the first step back closes them and only the
    // second leaves the route.
    back();
    EXPECT_EQ(topRoute(), "/search_agent_screen") << "first the results go";
    back();
    EXPECT_EQ(topRoute(), "/main_screen");
}

} // namespace
} // namespace portal

/*
 * Runs the list logics on prepared replies, without a screen, and checks where a list ends, what a
 * failed load leaves behind and how played servers are grouped. A test sets the reply for a path,
 * calls onReady(), refresh() or loadMore(), and reads the rows, header and footer directly
 * afterwards. A reply therefore has to be set before the call that asks for it, and it stays until
 * it is replaced or erased.
 */
#include "portal/app/home/remote_config.h"
#include "portal/app/theme/theme_util.h"
#include "portal/games/comments.h"
#include "portal/games/open_servers.h"
#include "portal/games/played_games_logic.h"
#include "portal/login/user_state.h"
#include "portal/points/coupons.h"
#include "portal/service/message_logic.h"
#include "portal/testing/offline.h"

namespace portal {

class Lists : public OfflineTest {
public:
    // Replies with rows that have these types and, counted on from `first`, ids.
    static QByteArray rows(int first, const std::vector<int>& types)
    {
        Json list = Json::array();
        for (const int type : types)
            list.push_back({{"id", first++}, {"type", type}});
        return QByteArray::fromStdString(list.dump());
    }
    // Built anew with the fixture for each test, so no session or setting passes from one test to
    // the next.
    UserState state;
    RemoteConfig remote;
    ThemeUtil theme{*context};
};

TEST_F(Lists, TheEndIsJudgedByWhatTheServerSent)
{
    const QString path = "/smallTarget/app/gameVersionComment/list";
    answer("/smallTarget/app/gameVersionComment/get", R"({"id": 7})");
    // A user without any data is enough to count as logged in, which is what makes the list look
    // for an own comment.
    state.setSessionUser({});
    // Twenty rows with the ids 1 to 20, among them 7, the user's own comment.
    answer(path, rows(1, std::vector<int>(20)));
    const auto comments = std::make_shared<VersionDetailCommentViewLogic>(5);
    comments->onReady();
    EXPECT_EQ(comments->rows().count(), 19); // the user's own stands above
    // Counted from 0, so the seventh row has position 6.
    EXPECT_EQ(comments->ownComment->listPosition, 6);
    // Only 19 rows are left to show, but 20 were sent. Judged by the rows shown, the list would
    // end here too early.
    EXPECT_EQ(comments->footer(), ListLogicBase::MoreIdle);
    // Now 19 rows are sent, one less than a full page, and that is the end.
    answer(path, rows(21, std::vector<int>(19)));
    comments->loadMore();
    EXPECT_EQ(lastBody()["pageStart"], 2);
    EXPECT_EQ(comments->footer(), ListLogicBase::NoMore);

    comments->refresh();
    EXPECT_EQ(comments->footer(), ListLogicBase::NoMore) << "a first page of 19 is the last";
    state.clearSession();
    answer(path, rows(1, std::vector<int>(20)));
    comments->refresh();
    EXPECT_EQ(comments->rows().count(), 20) << "nobody's own comment is taken out";

    const QString liked = "/smallTarget/app/gameVersionComment/allLikeCommentsList";
    answer(liked, rows(1, {0}));
    const auto mine = std::make_shared<UserCommentListViewLogic>(true);
    mine->onReady();
    // A single row doesn't end this list; only the empty reply below does.
    EXPECT_EQ(mine->footer(), ListLogicBase::MoreIdle);
    answer(liked, "[]");
    mine->refresh();
    EXPECT_EQ(mine->footer(), ListLogicBase::NoMore);

    // Only replies to feedback (7) are shown here; a full page may have none.
    context->config.packageType = PackageType::QwyMulti;
    const QString messages = "/smallTarget/message/queryMessage";
    // A full page of type 8, of which nothing is shown. The list has to go on asking by itself, or
    // it would stand empty though replies follow.
    answer(messages, rows(1, std::vector<int>(200, 8)));
    answer("/smallTarget/message/queryNotReadCount", "3");
    int asked = 0;
    world->onRequest = [&](const HttpRequest& request) {
        // The path is compared first, so other requests don't raise the count. The third page gets
        // its reply just as it is asked for: three rows, which end the list, and two of them are
        // of type 7.
        if (request.path == messages && ++asked == 3)
            answer(messages, rows(401, {8, 7, 7}));
    };
    const auto centre = std::make_shared<MessageLogic>();
    centre->onReady();
    EXPECT_EQ(asked, 3);
    EXPECT_EQ(centre->rows().count(), 2);
    EXPECT_EQ(centre->footer(), ListLogicBase::NoMore);
    EXPECT_EQ(centre->status(), PageLogic::Success);
    EXPECT_EQ(centre->unreadCount, 3);
}

TEST_F(Lists, AFailedLoadKeepsTheRowsAndAsksTheSamePageAgain)
{
    const QString path = "/smallTarget/gameZone/ad/todayOpenAreaPage";
    answer(path, rows(1, {0, 0}));
    // loadPage() goes through openAreaCache(), so a cache has to live while the list loads.
    OpenAreaCache cache;
    const auto servers = std::make_shared<OpenServerListLogic>(OpenArea::Today);
    servers->onReady();
    EXPECT_EQ(servers->header(), ListLogicBase::Completed);
    // Without a reply the request fails.
    world->replies.erase(path);
    servers->refresh();
    EXPECT_EQ(servers->header(), ListLogicBase::Failed);
    EXPECT_EQ(servers->rows().count(), 2);
    EXPECT_EQ(context->toast.text(), "网络不给力，请稍后尝试");
    // Tried twice, because a failed load must not move the page on: the request that succeeds
    // below still asks for page 2, not 4.
    for (int times = 0; times < 2; ++times) {
        servers->loadMore();
        EXPECT_EQ(servers->footer(), ListLogicBase::MoreFailed);
    }
    answer(path, "[]");
    servers->loadMore();
    EXPECT_EQ(query("pageStart"), "2");
    EXPECT_EQ(servers->footer(), ListLogicBase::NoMore);

    // Nothing is answered for messages in this test, so the very first load fails and there are no
    // rows to fall back on.
    const auto messages = std::make_shared<MessageLogic>();
    messages->onReady();
    EXPECT_EQ(messages->status(), PageLogic::Error); // not "no messages"
}

TEST_F(Lists, PlayedServersStandByGame)
{
    // The words to hide; a name that contains one is replaced as a whole, so 秘密区 becomes ***.
    answer("/desensitization/word/list", R"(["秘"])");
    answer("/smallTarget/score/choiceServer", R"([{"groupId": 5, "serverName": "秘密区", "mainAgentName": "甲"},
        {"groupId": 8, "serverName": "二区"}, {"groupId": 5, "serverName": "三区", "mainAgentName": "乙"}])");
    const auto chooser = std::make_shared<CouponServerChooserLogic>(3);
    chooser->onReady();
    // Three servers of two games give two rows, and a closing row makes the third. The servers of
    // group 5 come together although group 8 stands between them in the reply.
    ASSERT_EQ(chooser->rows().count(), 3);
    const PlayedGroup& first = chooser->rows()[0];
    // The group takes this name from its first server, not from the later one with 乙.
    EXPECT_EQ(first.mainAgentName, "甲");
    ASSERT_EQ(first.entries->size(), 2u);
    EXPECT_EQ(first.entries->at(0).serverName, "***");
    EXPECT_EQ(first.entries->at(1).serverName, "三区");
    EXPECT_FALSE(chooser->rows()[2].entries) << "the row that closes the list";

    answer("/smallTarget/score/choiceServer", "[]");
    chooser->refresh();
    // With no servers the closing row is missing too.
    EXPECT_EQ(chooser->rows().count(), 0);
}

TEST_F(Lists, PlayedGamesHideNamesAndStayOpen)
{
    UserInfo user;
    user.userId = 5;
    state.setSessionUser(user);
    answer("/desensitization/word/list", R"(["秘"])");
    answer("/smallTarget/playedList",
           R"([{"groupId": 5, "serverName": "秘密区"}, {"groupId": 8, "serverName": "二区"}])");
    const auto games = std::make_shared<PlayedGamesLogic>();
    // Collects server rows only. The servers of a closed game have no rows, so the result tells
    // which games are open.
    const auto titles = [&] {
        QStringList all;
        for (const PlayedRow& row : games->rows().rows())
            if (row.kind == Num(PlayedGamesLogic::Server))
                all += row.title.value_or("");
        return all;
    };
    games->refresh();
    EXPECT_EQ(titles(), QStringList("***")) << "the first game is open";
    // Closes the first game and opens the second; the refresh after that must keep both choices.
    games->toggleGame(0);
    games->toggleGame(1);
    games->refresh();
    EXPECT_EQ(titles(), QStringList("二区"));

    // Up to here the test called refresh() itself. After onInit() the list listens to events, and
    // showing the main screen is enough to load the new reply.
    games->onInit();
    answer("/smallTarget/playedList", R"([{"groupId": 8, "serverName": "三区"}])");
    app().events.post(MainScreenShownEvent{});
    EXPECT_EQ(titles(), QStringList("三区")) << "the user may have played elsewhere";
}

} // namespace portal

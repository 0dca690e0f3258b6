// The sample backend as pages need it: lists in pages, and people who find again what they did.
#include "portal/testing/backend.h"

#include "common/digest.h"
#include "portal/api/endpoints/account.h"
#include "portal/api/endpoints/games.h"
#include "portal/api/endpoints/hall.h"
#include "portal/api/endpoints/points.h"

#include <QDate>

namespace portal {
namespace {

class SampleWorld : public BackendTest {
public:
    template <class T, class... Arguments>
    auto ask(const Endpoint<T>& endpoint, Arguments... arguments)
    {
        BaseApiResponse<T> reply;
        run([&] { return keep(reply, endpoint, arguments...); });
        return reply.entity;
    }
    void logIn(const char* name, const char* password)
    {
        LoginReqVO login = newLoginRequest();
        login.userName = name;
        login.passWord = password;
        ask(ep::login, loginBody(login));
    }

private:
    template <class T, class... Arguments>
    static Task<> keep(BaseApiResponse<T>& reply, const Endpoint<T>& endpoint, Arguments... arguments)
    {
        BaseApiResponse<T> given = co_await api(endpoint, arguments...);
        reply = std::move(given);
    }
};

TEST_F(SampleWorld, ServesPagesAndDaysThatFit)
{
    const QString today = QDate::currentDate().toString(Qt::ISODate);
    for (const auto& [page, rows] : {std::pair{1, 30u}, {3, 4u}, {4, 0u}})
        EXPECT_EQ(ask(ep::todayOpenAreaPage, page).size(), rows) << page;
    const auto first = ask(ep::todayOpenAreaPage, 1);
    const auto second = ask(ep::todayOpenAreaPage, 2);
    EXPECT_EQ(first[0].id, 101);
    EXPECT_NE(first[0].id, second[0].id);
    EXPECT_EQ(first[0].startTime->left(10), today);
    EXPECT_GT(ask(ep::futureOpenAreaPage, 1)[0].startTime->left(10), today);
    EXPECT_LT(ask(ep::historicalOpenAreaPage, 1)[0].startTime->left(10), today);
}

TEST_F(SampleWorld, PagesOfTheWebLookAsTheAppThatShowsThem)
{
    client.isDark = [] { return true; };
    ask(ep::todayOpenAreaPage, 1);
    for (const char* look : {"1", "2"}) {
        const sample::WebAnswer page = backend->Page({"GET", "/pages/festival.html", "", {{"themeid", look}}, ""});
        EXPECT_EQ(page.body.find("body class='dark") != std::string::npos, look == std::string("1"));
    }
}

TEST_F(SampleWorld, TakesPointsOnlyForTheAppAndAnswersNonsense)
{
    backend->KeepWorld("");
    const auto visit = [&](const char* path, const std::string& query) {
        return backend->Page({"GET", path, query, {}, ""});
    };
    const std::string ache = "platformUsrId=880001&unixTime=1&usersSign=";
    const std::string sign = common::Md5Hex(backend->Settings().value("couponKey", "") + "1880001");
    EXPECT_EQ(visit("/qvxIntegral/draw", ache + "guessed").status, 403);
    EXPECT_EQ(visit("/qvxIntegral/draw", ache + sign).body.find("null"), std::string::npos) << "he has points";
    const std::string turn = ache + sign + "&turn=1", prize = visit("/qvxIntegral/draw", turn).body;
    for (int i = 0; i < 9; ++i)
        EXPECT_EQ(visit("/qvxIntegral/draw", turn).body, prize) << "its answer was lost, and it comes again";
    for (const std::string& text : {std::string(), std::string(5000, 'x')})
        EXPECT_EQ(visit("/pages/code.svg", "text=" + text).body, "");
}

TEST_F(SampleWorld, WhatARequestLeavesOutEndsNoServer)
{
    backend->KeepWorld("");
    const std::string sign = common::Md5Hex(backend->Settings().value("requestKey", ""));
    sample::WebQuery query{"POST", "/api/qvxApp/space/getByGameServer", "", {{"globalsign", sign}}, "{}"};
    for (const char* name : {"packageindex", "appversion", "clienttype", "bundleid", "themeid", "gametype", "apptype"})
        query.headers[name] = "1";
    EXPECT_EQ(backend->Answer(query).status, 200);
    query.path = "/api/qvxApp/space/order/payBefore";
    query.body = R"({"packageId":101,"purchaseCount":1})";
    EXPECT_NE(backend->Answer(query).body.find("订单金额有误"), std::string::npos);
}

TEST_F(SampleWorld, FindsWhatIsSearchedFor)
{
    backend->KeepWorld("");
    const auto games = [&](const char* word, int type) {
        const std::optional<Num> anyService;
        return ask(ep::openAreaSearchDetails, word, type, 1, anyService).size();
    };
    constexpr int word = 1, label = 2;
    EXPECT_EQ(games("晚汀", word), 1u);
    EXPECT_EQ(games("浮灯", word), 3u);
    EXPECT_EQ(games("zzzz", word), 0u);
    EXPECT_EQ(games("金币", label), 4u);
    EXPECT_EQ(ask(ep::appHallSearch, 0, 1, "双人", word).size(), 1u);
    EXPECT_EQ(ask(ep::adInfo, 104)->gameServerName, "晚汀一区") << "the advert behind that card";
}

TEST_F(SampleWorld, RemembersWhatPeopleFollowAndPlay)
{
    const QString file = data.path() + "/world.db";
    backend->KeepWorld(file.toStdString());
    logIn("ache", "lantern1");
    const size_t followed = ask(ep::collectionList, 1).size();
    const Body reeds = bodyOf(CollectionReqVO{.groupId = 77, .groupName = "苇桥", .type = 1});
    EXPECT_EQ(ask(ep::isCollection, reeds)->collectionFlag, false);
    ask(ep::collection, reeds);
    EXPECT_EQ(ask(ep::isCollection, reeds)->collectionFlag, true);
    const Body none = bodyOf(CollectionReqVO{.groupId = 77, .groupName = "苇桥", .type = 0});
    ask(ep::collection, none);
    EXPECT_EQ(ask(ep::isCollection, reeds)->collectionFlag, false);
    ask(ep::collection, reeds);
    const size_t played = ask(ep::playedList).size();
    ask(ep::addPlayed, bodyOf(AddPlayedReqVO{.groupId = 77, .serverId = 700, .serverName = "苇桥一区"}));

    backend->KeepWorld(file.toStdString()); // as after a restart
    EXPECT_EQ(ask(ep::collectionList, 1).size(), followed + 1);
    EXPECT_EQ(ask(ep::playedList).size(), played + 1);
    EXPECT_EQ(ask(ep::playedList)[0].serverName, "苇桥一区");
    ask(ep::deletePlayedByGroupIds, std::vector<Num>{77});
    EXPECT_EQ(ask(ep::playedList).size(), played);
    logIn("xiaotang", "lantern2");
    EXPECT_EQ(ask(ep::isCollection, reeds)->collectionFlag, false) << "somebody else";
}

TEST_F(SampleWorld, TakesNoPointsForWhatAFullDiskDoesNotKeep)
{
    const std::string file = (data.path() + "/world.db").toStdString();
    backend->KeepWorld(file);
    logIn("ache", "lantern1");
    const auto points = ask(ep::getPlayerScore);
    ask(ep::cardCount); // the prizes of the past are there
    sample::Database(file).Run("CREATE TRIGGER full BEFORE INSERT ON records WHEN NEW.kind = 'order' "
                               "BEGIN SELECT RAISE(ROLLBACK, 'database or disk is full'); END");
    bool hasFailed = false;
    const auto buy = [&]() -> Task<> {
        try {
            co_await api(ep::confirmExchangeV2, 101);
        } catch (const std::exception&) {
            hasFailed = true;
        }
    };
    run(buy);
    EXPECT_TRUE(hasFailed);
    EXPECT_EQ(ask(ep::getPlayerScore), points);
}

} // namespace
} // namespace portal

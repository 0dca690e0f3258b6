#include "portal/api/endpoints/account.h"
#include "portal/api/endpoints/cloud.h"
#include "portal/api/endpoints/games.h"
#include "portal/api/endpoints/hall.h"
#include "portal/api/endpoints/messages.h"
#include "portal/api/endpoints/points.h"
#include "portal/api/endpoints/reports.h"
#include "portal/api/endpoints/servers.h"
#include "portal/api/identity.h"
#include "portal/api/reports.h"
#include "portal/api/sensitive_words.h"
#include "portal/testing/offline.h"

namespace portal {

using Api = OfflineTest;

TEST_F(Api, EveryRequestSaysWhoAsks)
{
    context->launcher.serverListConfig = {{"agentid", "5"}, {"groupid", "11"}};
    context->prefs.setString("RJ_LOGIN_COOKIE", "a session");
    client->isDark = [] { return true; };
    answer("/smallTarget/playedList", "[]");
    result(api(ep::playedList));

    const QString now = QString::number(context->clock.now().toMSecsSinceEpoch());
    const std::pair<const char*, QString> headers[] = {
        {"subTid", "0"},
        {"tid", "1001"},
        {"agentId", "5"},
        {"groupId", "11"},
        {"packageIndex", "0"},
        {"appVersion", "1.2.3"},
        {"clientType", "1"},
        {"bundleId", "test.tavenport"},
        {"globalUnixtime", now},
        {"globalSign", md5Text("0123456789abcdef0123456789abcdef" + now + "51110010")},
        {"themeId", "1"},
        {"inviteType", "1"},
        {"gameType", "rj"},
        {"appType", "7"},
        {"rj-cookie", "a session"},
        {"skipLogger", "1"},
    };
    for (const auto& [name, value] : headers)
        EXPECT_EQ(header(name), value) << name;
    EXPECT_EQ(lastRequest().url(), QUrl("https://portal.test/api/smallTarget/playedList"));
    EXPECT_EQ(lastRequest().body, R"({"pageSize":100,"pageStart":0})");

    context->launcher.serverListConfig.clear();
    client->versionHallShown = true;
    result(api(ep::playedList));
    EXPECT_EQ(header("agentId") + header("groupId"), "-1-1");
    EXPECT_EQ(header("appType"), "3");
    context->config.packageType = PackageType::QwyMulti;
    result(api(ep::playedList));
    EXPECT_EQ(header("agentId") + header("groupId") + header("packageIndex"), "001");
}

TEST_F(Api, RowsPutArgumentsWhereTheyBelong)
{
    for (const char* path :
         {"/qvx/app/search/openAreaSearchDetails", "/cps/app/hallManage/hallList", "/qvx/app/hallManage/appHallListNew",
          "/app/task/hall/list", "/smallTarget/score/cardCount", "/smallTarget/message/updateUserAllRead",
          "/smallTarget/score/mallCommodity", "/smallTarget/checkBindPhone/a%2Fb%3F"})
        answer(path, "null");
    answer("/smallTarget/message/updateUserAllRead", "true");
    const std::optional<Num> none;

    result(api(ep::openAreaSearchDetails, "a+b & 浮灯", 1, 2, none));
    EXPECT_EQ(query("sign"), md5Text("0123456789abcdef0123456789abcdef" + query("unixtime")));
    EXPECT_TRUE(lastRequest()
                    .url()
                    .toString(QUrl::FullyEncoded)
                    .contains("&searchName=a%2Bb%20%26%20%E6%B5%AE%E7%81%AF&type=1&pageStart=2&pageSize=20"));
    EXPECT_FALSE(lastRequest().url().query().contains("serviceId"));

    result(api(ep::hallList, 0, 1, 1));
    EXPECT_EQ(header("skipLogger"), "1");
    context->config.packageType = PackageType::CPS;
    result(api(ep::hallList, 3, 1, 1));
    EXPECT_EQ(lastRequest().path, "/cps/app/hallManage/hallList");
    EXPECT_EQ(header("skipLogger"), "");
    EXPECT_EQ(lastRequest().body, R"({"isNew":1,"showLogger":3,"pageSize":20,"pageStart":1,"sortType":1})");

    result(api(ep::taskHallList, 1, none, none));
    EXPECT_EQ(lastRequest().body, R"({"pageSize":20,"pageStart":1})");
    result(api(ep::cardCount));
    EXPECT_EQ(lastRequest().body, "{}");
    result(api(ep::updateUserAllRead, none));
    EXPECT_EQ(lastRequest().body, "{}");
    result(api(ep::mallCommodity));
    EXPECT_EQ(lastRequest().body, "");
    result(api(ep::checkBindPhone, "a/b?"));
    EXPECT_EQ(lastRequest().url().toString(QUrl::FullyEncoded),
              "https://portal.test/api/smallTarget/checkBindPhone/a%2Fb%3F");
}

TEST_F(Api, FailuresAreReportedAndStayFailures)
{
    const QString log = "https://reports.test/api/telegrafLog/writeGameLog";
    answer(log, "{}");
    answer("/smallTarget/score/getPlayerScore", "12.0"); // no integer
    const auto score = result(api(ep::getPlayerScore));
    EXPECT_EQ(score.entity, 0);
    EXPECT_FALSE(score);
    EXPECT_EQ(countOf(log), 1u);
    EXPECT_EQ(lastBody()["subType"], int(ApiReportKind::NetworkError));
    EXPECT_EQ(lastBody()["content"], "an integer expected, number found");
    EXPECT_EQ(lastBody()["agentId"], -1);
    EXPECT_EQ(header("sign"), md5Text("0123456789abcdef0123456789abcdef012202605011230"));

    EXPECT_FALSE(result(api(ep::pollMessage))); // no answer, no empty list that looks like one
    EXPECT_EQ(lastBody()["content"], "[url:https://portal.test/api/smallTarget/score/pollMessage  "
                                     "path:/smallTarget/score/pollMessage method:POST params:{}] "
                                     "no network for /smallTarget/score/pollMessage");
    answer("/smallTarget/score/pollMessage", "{}");
    EXPECT_TRUE(result(api(ep::pollMessage)));
    EXPECT_THROW(result(api(ep::mallList, 1, -1)), HttpError);
    answer("/smallTarget/score/mallList", "[]");
    EXPECT_THROW(result(api(ep::mallList, 1)), std::logic_error);
    EXPECT_THROW(result(api(ep::mallList, 1, -1, 5)), std::logic_error);

    result(api(ep::queryNoChange));
    EXPECT_EQ(lastBody()["subType"], cloudFailure);

    const size_t before = countOf(log);
    finish(ReportService::sendReport(5, 5, ""));
    EXPECT_EQ(countOf(log), before + 1);
    EXPECT_EQ(lastBody()["subType"], 3);
    context->host.subAgentId = "abc";
    answer("https://reports.test/api/smallTarget/reportNew", "null");
    finish(ReportService::sendReport(5, 5, ""));
    EXPECT_EQ(countOf(log), before + 1);
    EXPECT_EQ(lastBody()["tid"], nullptr);
}

TEST_F(Api, TheBaseMovesToItsFallbackOnceAndOnlyWhileConnected)
{
    client->isOnline = [] { return false; };
    result(api(ep::pollMessage));
    EXPECT_EQ(client->address(Service::Portal), "https://portal.test/api");
    client->isOnline = [] { return true; };
    context->settings.set("fallbackApiBase", "");
    result(api(ep::pollMessage));
    EXPECT_EQ(client->address(Service::Portal), "https://portal.test/api");
    context->settings.set("fallbackApiBase", "https://other.test/api");
    result(api(ep::pollMessage));
    EXPECT_EQ(client->address(Service::Portal), "https://other.test/api");
}

TEST_F(Api, TheSessionCookieIsKeptAndCanBeLeftOut)
{
    answer("/smallTarget/score/pollMessage", "[]");
    world->headers["/smallTarget/score/pollMessage"] = {{"RJ-Cookie", "new"}};
    result(api(ep::pollMessage));
    EXPECT_EQ(context->prefs.getString("RJ_LOGIN_COOKIE"), "new");
    world->headers["/smallTarget/score/pollMessage"] = {{"RJ-Cookie", "two, of them"}};
    result(api(ep::pollMessage));
    EXPECT_EQ(context->prefs.getString("RJ_LOGIN_COOKIE"), "new");

    HttpRequest request;
    request.path = "https://portal.test/x";
    request.headers = {{"rjSkipToken", "1"}, {"globalSign", "own"}};
    world->replies[request.path] = "{}";
    result(client->http.send(request));
    EXPECT_EQ(header("rj-cookie"), "");
    EXPECT_EQ(header("globalSign"), "own");
}

TEST_F(Api, AnEndedSessionIsToldByAnyStatus)
{
    int told = 0;
    client->sessionExpired = [&]() -> Task<> {
        ++told;
        co_return;
    };
    answer("https://reports.test/api/telegrafLog/writeGameLog", "{}");
    world->refusals["/smallTarget/score/pollMessage"] = {401, {}, R"({"code":106,"status":false})"};
    result(api(ep::pollMessage));
    EXPECT_EQ(told, 1);
    EXPECT_EQ(client->address(Service::Portal), "https://portal.test/api");
    EXPECT_FALSE(context->toast.shown());
}

TEST_F(Api, UnusualRepliesAreRead)
{
    answer("/smallTarget/gameZone/ad/historicalOpenAreaPage", R"([[{"id": 1}, {"id": 2}], [], {"id": 3}])");
    EXPECT_EQ(result(api(ep::historicalOpenAreaPage, 1)).entity.size(), 3u);

    world->replies["https://reports.test/gameserverapi.do"] = "";
    const auto merged = result(api(ep::getMergeToServerId, 5));
    EXPECT_TRUE(merged);
    EXPECT_FALSE(merged.entity);
    EXPECT_EQ(header("Content-Type"), "application/json");

    const QString counter = context->settings.text("counterHost") + "/browsecount.do";
    world->replies[counter] = "ok";
    EXPECT_TRUE(result(api(ep::browsecount, "1", "tavenport"))) << "the page counter says no more";

    world->replies["/qvxApp/pay/config"] = R"({"code": 1, "status": false, "entity": {"availableChannel": [1]}})";
    EXPECT_EQ(result(api(ep::payConfig)).entity->availableChannel, List<Num>{1});

    const std::pair<QByteArray, QString> texts[] = {{R"(a\\ud83d)", R"(a\ud83d)"},
                                                    {R"(\ud83d\ude00)", "😀"},
                                                    {R"(a\ud83d)", "a\ufffd"},
                                                    {R"(\ude00b)", "\ufffd\x62"},
                                                    {"a\xF0\x9F", "a\ufffd\ufffd"}};
    for (const auto& [sent, read] : texts) {
        answer("/smallTarget/score/pollMessage", R"(["whole", ")" + sent + R"("])");
        const auto reply = result(api(ep::pollMessage));
        ASSERT_EQ(reply.entity.size(), 2u) << sent.toStdString();
        EXPECT_EQ(reply.entity[1], read);
    }
}

TEST_F(Api, WhoGetsNoAnswerToAnExchangeAsksWhatBecameOfIt)
{
    int asked = 0;
    const Subscription heard = context->events.listen<PointsChangedEvent>([&](const auto&) { ++asked; });
    for (const HttpErrorKind kind : {HttpErrorKind::Connection, HttpErrorKind::ReceiveTimeout}) {
        world->onRequest = [&](const HttpRequest&) { throw HttpError(kind, "no answer"); };
        EXPECT_TRUE(result(api(ep::receiveScore, 1)).error);
        EXPECT_TRUE(result(api(ep::taskList)).error);
        EXPECT_EQ(asked, kind == HttpErrorKind::ReceiveTimeout ? 1 : 0);
    }
}

TEST_F(Api, RepliesAreCachedForThoseWhoAsk)
{
    HttpRequest request;
    request.path = "https://portal.test/x";
    request.headers = {{"rjSaveRespCache", "5000"}};
    request.body = R"({"empty":"","a":2})";
    world->replies[request.path] = R"({"n":1})";
    result(client->http.send(request));
    request.body = R"({"a":2})";
    EXPECT_EQ(result(client->http.send(request)).body, R"({"n":1})");
    EXPECT_EQ(countOf(request.path), 1u);
    request.body = R"({"a":3})";
    result(client->http.send(request));
    client->userId = 7;
    result(client->http.send(request));
    EXPECT_EQ(countOf(request.path), 3u);
    context->clock.advance(5000);
    result(client->http.send(request));
    EXPECT_EQ(countOf(request.path), 4u);
}

TEST_F(Api, CallsWithRulesOfTheirOwn)
{
    EXPECT_EQ(result(checkOneClick()), 0);
    EXPECT_TRUE(world->requests.empty());
    context->config.packageType = PackageType::KwzMulti;
    answer("/qvx/user/checkOneClick", R"({"config": 2})");
    EXPECT_EQ(result(checkOneClick()), 2);

    CollectionReqVO game{11, "g", 5, "a", ""};
    const size_t before = world->requests.size();
    EXPECT_EQ(result(isCollection(game)), -1);
    EXPECT_EQ(world->requests.size(), before);
    game.oemUrl = "http://list";
    answer("/smallTarget/isCollection", "{}");
    EXPECT_EQ(result(isCollection(game)), 0);
    EXPECT_EQ(lastBody()["type"], 1);
    answer("/smallTarget/isCollection", R"({"collectionFlag": true})");
    EXPECT_EQ(result(isCollection(game)), 1);

    answer("/smallTarget/getDic", R"(["a"])");
    EXPECT_EQ(result(hotSearch()).entity.at(0).hiLight, "0");
    context->config.packageType = PackageType::QwyMulti;
    answer("/smallTarget/gameZone/openAreaLabelNew", R"({"list": [{"hiLight": "1", "verName": "b"}]})");
    EXPECT_EQ(result(hotSearch()).entity.at(0).verName, "b");

    answer("/smallTarget/sendCode", "null");
    result(sendCode("13800000001", CaptchaPurpose::LOGIN));
    EXPECT_EQ(lastRequest().body, R"({"appType":0,"cellphone":"13800000001","userName":"13800000001"})");

    answer("/qvxApp/space/playerReport/checkSwitch", "null");
    result(api(ep::checkSwitch, 3));
    EXPECT_EQ(lastRequest().body, R"({"spaceInfoId":3,"reportCheckSwitch":false})");

    LoginReqVO login = newLoginRequest();
    login.userName = "me";
    login.passWord = "";
    login.isNew = 0;
    EXPECT_TRUE(loginBody(login).json.endsWith(R"("platform":"1","subTid":"0","userName":"me","isNew":0})"));
}

TEST(SensitiveWords, HideNamesAndTakeBrokenPatternsAsText)
{
    const SensitiveWords words({"浮.区", "[坏的", "x{2}"});
    const std::pair<const char*, const char*> cases[] = {
        {"浮灯区服", "****"}, {"苇桥", "苇桥"}, {"有[坏的名", "*****"}, {"axx", "***"}, {"ax", "ax"}};
    for (const auto& [name, shown] : cases)
        EXPECT_EQ(words.masked(name), shown);
    EXPECT_EQ(SensitiveWords({""}).masked(""), "*");
}

TEST_F(Api, AReplyAfterTheAppsEndTouchesNothing)
{
    world->held["/smallTarget/score/pollMessage"];
    bool hasEnded = false;
    spawn(nullptr, [&] {
        return [](bool& hasEnded) -> Task<> {
            const auto reply = co_await api(ep::pollMessage);
            hasEnded = reply.entity.empty();
        }(hasEnded);
    });
    client.reset();
    world->held.clear();
    for (int i = 0; i < 5; ++i)
        QCoreApplication::processEvents();
    EXPECT_TRUE(hasEnded);
}

} // namespace portal

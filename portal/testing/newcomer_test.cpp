// A newcomer's first day, from the account to the game, on a line that breaks once at every step: he is told, tries
// again, and has everything once.
#include "common/json.h"
#include "portal/api/endpoints/cloud.h"
#include "portal/api/endpoints/points.h"
#include "portal/api/endpoints/social.h"
#include "portal/testing/sample_pages.h"

namespace portal {
namespace {

class Newcomer : public SamplePages, public testing::WithParamInterface<SamplePages::Line> {
public:
    Newcomer()
    {
        for (const char* yes : {"isPermissionGranted", "wechatHasInstalled"})
            host.answers[yes] = true;
        host.answers["getExternalStorageDirectory"] = data.path() + "/external";
        files["http://backend.test/publisher/mobile/fudeng/OemServerList.xml"] =
            R"(<x><config><groupid>11</groupid></config><groups><group id="1"><name>浮灯</name></group></groups>
            <serverlistv2><server id="71" realareaid="71" ip="1" groupid="1" gameinfoid="23">浮灯一区</server></serverlistv2>
            <ips><ip id="1">127.0.0.1:9001</ip></ips></x>)";
    }

    // The line breaks at the request, and is good again once nothing waits any more.
    void breakAt(const QString& request, const std::function<void()>& act)
    {
        SCOPED_TRACE(request.toStdString());
        constexpr int pieceMs = 250;
        bool isTold = false;
        turn = {request, GetParam()};
        act();
        for (int ms = 0; ms < (GetParam() == Line::Silent ? 130000 : 3000); ms += pieceMs) {
            shell->context.clock.advance(pieceMs); // animations stand
            settle();
            isTold |= !toast().isEmpty();
        }
        advance(400);
        EXPECT_EQ(line, GetParam()) << "it was never asked";
        EXPECT_TRUE(isTold);
        EXPECT_FALSE(find("waiting"));
        picture(QString("broken%1%2").arg(int(GetParam())).arg(QString(request).replace('/', '-')));
        line = Line::Good;
    }
    // The same, and then once more.
    void twice(const QString& request, const QString& button)
    {
        breakAt(request, [&] { press(button); });
        press(button);
    }
    template <class T, class... Arguments>
    size_t count(const Endpoint<T>& endpoint, Arguments... arguments)
    {
        size_t found = 0;
        spawn(nullptr, [&] { return countInto(found, endpoint, arguments...); });
        settle();
        return found;
    }

private:
    template <class T, class... Arguments>
    static Task<> countInto(size_t& found, const Endpoint<T>& endpoint, Arguments... arguments)
    {
        const auto reply = co_await api(endpoint, arguments...);
        found = reply.entity.size();
    }
};

TEST_P(Newcomer, HasEverythingOnce)
{
    start("/main_screen");
    open("/register_screen");
    tap("mode");
    type("account", "qingdeng");
    type("password", "lantern9");
    type("again", "lantern9");
    tap("agree");
    twice("/smallTarget/register", "register");
    EXPECT_EQ(text("message"), "注册并登录成功");
    press("main");

    open("/real_name_auth_screen");
    type("name", "青灯");
    type("card", "33010619900101123x");
    twice("/qvx/app/auth/approveTrueName", "submit");
    EXPECT_EQ(text("message"), "提交成功，实名认证中");
    press("main");

    const auto devices = [&] { return count(ep::queryList, List<Num>{0, 1, 2}); };
    EXPECT_EQ(devices(), 0u);
    open("/cloud_device_purchase_screen?pageType=0&gameType=2");
    twice("/qvxApp/space/order/payBefore", "buy");
    press("confirmOrder");
    breakAt("/qvxApp/space/order/pay", [&] { press("second"); });
    press("confirmOrder");
    const Json order = Json::parse(backend->replies["/qvxApp/space/order/pay"].toStdString())["entity"];
    server.Pay({"GET", "/pay/done", "order=" + order["orderNo"].get<std::string>(), {}, {}});
    breakAt("/qvxApp/space/order/status", [&] { back(); });
    press("act");
    EXPECT_EQ(text("result"), "付款成功");
    press("act");
    EXPECT_EQ(devices(), 1u);

    shell->context.clock.hold(QDateTime(QDate::currentDate(), {12, 0})); // the backend's calendar is today's
    open("/bonus_points_page");                                          // a mission takes 100 points
    press("closeSignedIn");
    EXPECT_EQ(text("balance"), "10");
    breakAt("/smallTarget/score/receiveScore", [&] { press("task3"); });
    shell->router->backToMain();
    open("/bonus_points_page");
    if (find("task3"))
        press("task3");
    advance(1500);
    EXPECT_EQ(text("balance"), "110");
    shell->router->backToMain();
    advance(400);
    tap("navigation/mission_lobby");
    advance(500);
    tap("mission0");
    press("join");
    breakAt("/app/task/hall/joinTask", [&] { press("second"); });
    tap("mission0");
    advance(400);
    if (find("join")) {
        press("join");
        press("second");
        EXPECT_EQ(text("resultTitle"), "参与任务成功");
    }
    EXPECT_EQ(count(ep::myTaskList, 1, 1), 1u);
    shell->router->backToMain();

    open("/version_detail_modify_comment_screen", {{"versionId", 101}});
    type("comment", "灯河边的晚风很舒服。");
    tap("star5");
    twice("/smallTarget/app/gameVersionComment/save", "publish");
    EXPECT_EQ(toast(), "发布成功");
    EXPECT_EQ(count(ep::allVersionCommentsList, 1), 1u);

    open("/search_screen");
    type("search", "苇桥一区");
    QMetaObject::invokeMethod(item("searchText"), "edited");
    breakAt("/qvx/app/search/openAreaSearchDetails", [&] { press("submit"); });
    press("重新加载");
    EXPECT_TRUE(find("enter0"));
}

TEST_P(Newcomer, StartsTheGameInTheEnd)
{
    startAs("laobai", "lantern3");
    tap("navigation/playing");
    advance(500);
    for (const char* request :
         {"/qvx/user/checkLoginToken", "/qvx/app/auth/getAccountStatus", "/qvxApp/space/getByGameServer",
          "/smallTarget/gameZone/ad/checkServerStatus", "/smallTarget/gameZone/ad/getGameInfo"}) {
        shell->user.realNameResult.reset();
        breakAt(request, [&] { press("play"); });
        EXPECT_EQ(topRoute(), "/main_screen");
        EXPECT_TRUE(shell->user.isLoggedIn());
    }
    press("play");
    EXPECT_TRUE(find("begun"));
}

INSTANTIATE_TEST_SUITE_P(OnALine, Newcomer,
                         testing::Values(SamplePages::Line::Cut, SamplePages::Line::Silent, SamplePages::Line::Lossy));

} // namespace
} // namespace portal

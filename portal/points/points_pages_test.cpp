// Points, the mall, missions and coupons, against the sample backend, which spends nothing twice.
#include "portal/api/endpoints/cloud.h"
#include "portal/api/endpoints/games.h"
#include "portal/login/user_state.h"
#include "portal/points/coupons.h"
#include "portal/points/lottery.h"
#include "portal/points/mall.h"
#include "portal/points/missions.h"
#include "portal/points/orders.h"
#include "portal/points/records.h"
#include "portal/testing/sample_pages.h"

#include "sample/server/portal_pages.h"

namespace portal {

class PointsPages : public SamplePages {
public:
    template <class Logic>
    Logic* top()
    {
        auto* logic = qobject_cast<Logic*>(shell->router->top()->logic().get());
        EXPECT_TRUE(logic) << topRoute().toStdString();
        return logic;
    }
    RecordListLogic* showPrizes()
    {
        shell->router->show("points/RecordsPage.qml", std::make_shared<RecordListLogic>(RecordListLogic::Prizes));
        advance(400);
        return top<RecordListLogic>();
    }
    static int rowOf(RecordListLogic* list, Num type)
    {
        const auto& rows = list->rows().rows();
        const auto isIt = [&](const RecordRow& row) { return row.record->commodityType == type; };
        return int(std::ranges::find_if(rows, isIt) - rows.begin());
    }
    // The backend does what it is asked, and nobody hears of it.
    void loseAnswers(const QString& path)
    {
        backend->onRequest = [path, pass = backend->onRequest](const HttpRequest& request) {
            pass(request);
            if (request.path.contains(path))
                throw HttpError(HttpErrorKind::ReceiveTimeout, "the answer is lost");
        };
    }
    // As if the user had been in the game, on that server.
    void play(int serverId)
    {
        const Body game{QByteArray::fromStdString(OrderedJson{{"serverId", serverId}, {"groupId", 11}}.dump())};
        spawn(nullptr, [game] { return [](Body game) -> Task<> { co_await api(ep::addPlayed, game); }(game); });
        settle();
    }
};

TEST_F(PointsPages, OpeningTheCentreSignsInOnce)
{
    startAs("ache", "lantern1");
    shell->context.clock.hold(QDateTime::currentDateTime()); // the backend's calendar is today's
    open("/bonus_points_page");
    advance(600);
    picture("signed-in");
    EXPECT_TRUE(find("signedIn"));
    press("closeSignedIn");
    advance(1500);
    EXPECT_EQ(text("balance"), "1270");
    picture("points-centre");
    press("task0");
    EXPECT_EQ(toast(), "已成功领取20积分~");
    advance(1500);
    EXPECT_EQ(text("balance"), "1290");
    open("/integral_detail_screen");
    picture("points-history");
    back();
    back();
    open("/bonus_points_page");
    EXPECT_FALSE(find("signedIn"));
    EXPECT_EQ(asked("/smallTarget/score/signIn"), 1u);
}

TEST_F(PointsPages, WithoutANetworkNobodyIsPoor)
{
    startAs("ache", "lantern1");
    shell->context.clock.hold(QDateTime::currentDateTime()); // the backend's calendar is today's
    online = false;
    open("/bonus_points_page");
    EXPECT_FALSE(find("balance"));
    online = true;
    press("重新加载");
    advance(1500);
    EXPECT_TRUE(find("signedIn"));
    online = false;
    press("closeSignedIn");
    press("task0");
    EXPECT_EQ(toast(), "领取失败，请稍后再试~");
    back();

    open("/integral_mall_screen");
    EXPECT_EQ(text("balance"), "我的积分：--");
    online = true;
    press("重新加载");
    EXPECT_EQ(text("balance"), "我的积分：1270") << "one pull mends both";
    online = false;
    press("refreshBalance");
    EXPECT_EQ(toast(), "加载失败，请检查网络是否正常~");
    EXPECT_EQ(text("balance"), "我的积分：1270");
}

TEST_F(PointsPages, ATapOnASheetIsntOneBesideIt)
{
    startAs("ache", "lantern1");
    open("/integral_mall_screen");
    press("commodity2");
    const auto sheet = shell->router->top();
    tapAt({20, 830});
    advance(400);
    EXPECT_EQ(shell->router->top(), sheet);
    tapAt({195, 60});
    advance(400);
    EXPECT_EQ(topRoute(), "/integral_mall_screen");

    const QString path = "/smallTarget/score/confirmExchangeV2";
    const Answer<bool> arrival;
    backend->held.insert_or_assign(path, arrival);
    for (int i = 0; i < 2; ++i) { // nothing seems to happen, so he looks again
        press("commodity0");
        press("exchange");
        tapAt({195, 60});
        advance(400);
    }
    EXPECT_EQ(asked(path), 1u);
}

TEST_F(PointsPages, AnExchangeLeadsOnToItsClaim)
{
    startAs("ache", "lantern1");
    open("/integral_mall_screen");
    picture("mall");
    press("commodity2");
    picture("commodity");
    tap("exchange");
    tap("exchange"); // quick fingers
    advance(400);
    EXPECT_EQ(asked("/smallTarget/score/confirmExchangeV2"), 1u);
    EXPECT_EQ(text("message"), "兑换成功");
    tap("second");
    advance(400);
    picture("parcel");
    EXPECT_EQ(top<PrizeReceiveLogic>()->form(), PrizeReceiveLogic::Goods);
    press("submit");
    EXPECT_EQ(toast(), "请填写完整收货信息");
    type("name", "阿澈");
    type("phone", "13800000001");
    type("address", "晚汀野灯河边3号");
    press("submit");
    tap("second");
    tap("second");
    advance(600);
    EXPECT_EQ(asked("/smallTarget/score/scoreOrderReceive"), 1u);
    EXPECT_TRUE(find("received"));
    picture("parcel-claimed");
    back();
    EXPECT_EQ(topRoute(), "/integral_mall_screen");
    EXPECT_EQ(text("balance"), "我的积分：360") << "the page below knows too";

    press("commodity1"); // 800 points for a device: too dear now
    EXPECT_TRUE(find("tooDear"));
    EXPECT_FALSE(top<CommoditySheetLogic>()->exchangeable());
}

TEST_F(PointsPages, TheLastAddressComesInUnlessAnotherIsBegun)
{
    startAs("ache", "lantern1");
    const QString path = "/smallTarget/score/getAddress";
    backend->onRequest = [this, path, pass = backend->onRequest](const HttpRequest& request) {
        pass(request);
        if (request.path == path)
            backend->replies[path] = R"({"code": 0, "status": true, "entity":
                {"userName": "阿澈", "phone": "13800000001", "address": "灯河边3号"}})";
    };
    for (const bool isBegun : {false, true}) {
        SCOPED_TRACE(isBegun);
        const Answer<bool> arrival;
        backend->held.insert_or_assign(path, arrival);
        openPrizeReceive({.commodityType = 1, .id = 1}, 2, "我的兑换", {});
        advance(400);
        if (isBegun)
            type("name", "小棠");
        arrival.give(true);
        advance(100);
        EXPECT_EQ(text("nameText"), isBegun ? "小棠" : "阿澈");
        EXPECT_EQ(text("phoneText").isEmpty(), isBegun);
        EXPECT_EQ(text("addressText").isEmpty(), isBegun);
        back();
    }
}

TEST_F(PointsPages, ARefusedExchangeShowsNothingThatDidntHappen)
{
    startAs("ache", "lantern1");
    open("/integral_mall_screen");
    press("commodity3"); // once for each user
    press("exchange");
    EXPECT_EQ(text("message"), "兑换成功");
    press("main");
    EXPECT_EQ(text("balance"), "我的积分：660");
    press("commodity3");
    press("exchange");
    EXPECT_EQ(toast(), "已达到兑换次数上限");
    online = false;
    press("exchange");
    EXPECT_EQ(toast(), "加载失败，请检查网络是否正常~");
    EXPECT_FALSE(find("message"));
    online = true;
    back();
    EXPECT_EQ(text("balance"), "我的积分：660");
}

TEST_F(PointsPages, WhoseAnswerIsLostSeesWhatBecameOfIt)
{
    startAs("ache", "lantern1");
    open("/integral_mall_screen");
    press("commodity1");
    loseAnswers("/confirmExchange");
    loseAnswers("/scoreOrderReceive");
    press("exchange");
    EXPECT_EQ(topRoute(), "/my_exchange_screen") << "not on a sheet that would sell it again";
    EXPECT_EQ(text("act0"), "去领取");
    press("act0");
    press("submit");
    press("second");
    back();
    EXPECT_EQ(text("act0"), "查看");
}

TEST_F(PointsPages, ADeviceIsClaimedAndThere)
{
    startAs("ache", "lantern1");
    RecordListLogic* list = showPrizes();
    picture("prizes");
    const size_t devices = 3;
    const int device = rowOf(list, 5);
    press("act" + QString::number(device));
    press("device0");
    picture("device-claim");
    press("submit");
    press("second");
    EXPECT_TRUE(find("received"));
    advance(2500);
    EXPECT_EQ(topRoute(), "/mall_order_detail_screen") << "the notice leaves by itself";
    picture("order");
    back();
    EXPECT_EQ(list->rows()[device].line, "领取成功");
    bool isThere = false;
    spawn(nullptr, [&] {
        return [](bool& isThere, size_t before) -> Task<> {
            const List<Num> all{0, 1, 2};
            const auto reply = co_await api(ep::queryList, all);
            isThere = reply.entity.size() == before + 1;
        }(isThere, devices);
    });
    settle();
    EXPECT_TRUE(isThere);
}

TEST_F(PointsPages, ACouponIsClaimedInItsRow)
{
    startAs("ache", "lantern1");
    RecordListLogic* list = showPrizes();
    const int coupon = rowOf(list, 6);
    press("act" + QString::number(coupon));
    EXPECT_EQ(text("resultTitle"), "奖励领取成功");
    picture("coupon-claimed");
    press("resultRight");
    const QString end = QDateTime::currentDateTime().addDays(30).toString("yyyy.MM.dd");
    EXPECT_TRUE(top<GameRechargeLogic>()->coupon()["end"].toString().contains(end)) << "it was won for 30 days";
    back();
    EXPECT_EQ(list->rows()[coupon].line, "领取成功");
}

TEST_F(PointsPages, APayoutNeedsANameOfTheMessenger)
{
    startAs("ache", "lantern1");
    RecordListLogic* list = showPrizes();
    const int packet = rowOf(list, 3);
    press("act" + QString::number(packet));
    type("name", "阿澈");
    type("phone", "13800000001");
    type("address", "1ache");
    press("submit");
    EXPECT_TRUE(toast().startsWith("请输入正确的微信号")) << toast().toStdString();
    type("address", "ache_deng");
    press("submit");
    press("second");
    advance(2500);
    back();
    EXPECT_EQ(list->rows()[packet].action, "查看");
}

TEST_F(PointsPages, AMissionPaysWithACouponThatIsSpentOnce)
{
    startAs("ache", "lantern1");
    tap("navigation/mission_lobby");
    advance(600);
    picture("missions");
    const size_t lists = asked("/app/task/hall/list");
    QMetaObject::invokeMethod(item("navigation/mission_lobby"), "doubleTapped");
    advance(1500);
    EXPECT_EQ(asked("/app/task/hall/list"), lists + 1) << "a second tap pulls the list";
    EXPECT_EQ(text("missionState0"), "立即参与");
    press("mission0");
    picture("mission");
    advance(2100);
    tap("join");
    tap("join");
    advance(400);
    picture("mission-price");
    tap("second");
    advance(600);
    EXPECT_EQ(asked("/app/task/hall/joinTask"), 1u);
    EXPECT_EQ(text("resultTitle"), "参与任务成功");
    picture("mission-joined");
    press("resultLeft");
    EXPECT_EQ(topRoute(), "/mission_lobby_mine_page");
    auto* mine = top<MyMissionsLogic>();
    const auto countIn = [&](int tab) {
        return qobject_cast<MissionLobbyMineViewLogic*>(mine->lists()[tab])->rows().count();
    };
    EXPECT_EQ(countIn(0), 1);
    picture("my-missions");
    back();
    EXPECT_EQ(text("missionState0"), "已参与") << "without a reload";

    play(71);
    open("/mission_lobby_mine_page");
    mine = top<MyMissionsLogic>();
    picture("mission-reached");
    press("actMission0");
    EXPECT_EQ(asked("/app/task/hall/receiveTaskAward"), 1u);
    press("resultRight");
    EXPECT_EQ(topRoute(), "/mission_game_coupon_screen");
    auto* coupons = top<CouponListLogic>();
    const int before = coupons->rows().count();
    ASSERT_GE(before, 1);
    picture("coupons");
    const Num coupon = *coupons->rows()[0].coupon->id;
    coupons->use(0);
    advance(400);
    picture("spend-coupon");
    press("use");
    EXPECT_EQ(text("message"), "充值成功，请进入游戏查看");
    press("main");
    EXPECT_EQ(coupons->rows().count(), before - 1);
    openRecharge(coupon, 1);
    advance(400);
    press("use");
    EXPECT_EQ(toast(), "该优惠券已使用");
}

TEST_F(PointsPages, MissionsAndCouponsShowWhatBecameOfThem)
{
    startAs("ache", "lantern1");
    tap("navigation/mission_lobby");
    advance(600);
    press("mission0");
    press("join");
    press("second");
    press("resultLeft");
    EXPECT_EQ(text("actMission0"), "去完成");
    play(71);
    shell->context.events.post(AppResumedEvent{});
    advance(400);
    EXPECT_EQ(text("actMission0"), "领取奖励") << "back from the game";
    loseAnswers("/receiveTaskAward");
    press("actMission0");
    EXPECT_FALSE(find("actMission0")) << "it was received";

    open("/mission_game_coupon_screen");
    auto* coupons = top<CouponListLogic>();
    const int before = coupons->rows().count();
    ASSERT_GE(before, 1);
    coupons->use(0);
    advance(400);
    loseAnswers("/useCoupon");
    press("use");
    back();
    EXPECT_EQ(coupons->rows().count(), before - 1) << "it was spent";
}

TEST_F(PointsPages, AnyServerTakesACouponFromAPrize)
{
    startAs("ache", "lantern1");
    open("/voucher_pack_screen");
    advance(400);
    picture("voucher-pack");
    EXPECT_EQ(text("tabCount0"), "2");
    openRecharge(3901, 3);
    advance(400);
    EXPECT_FALSE(property("use", "enabled").toBool());
    press("chooseServer");
    picture("coupon-servers");
    press("game0");
    const Answer<bool> worth;
    backend->held["/app/task/hall/useCouponDetail"] = worth;
    press("server0.0");
    EXPECT_EQ(text("server"), "浮灯一区");
    EXPECT_FALSE(property("use", "enabled").toBool()) << "what it is worth there isn't shown yet";
    worth.give(true);
    settle();
    press("chooseServer");
    press("game1");
    turn = {"/app/task/hall/useCouponDetail", Line::Cut};
    press("server1.0");
    line = Line::Good;
    EXPECT_EQ(text("server"), "浮灯一区") << "nobody knows what it is worth on the other one";
    press("use");
    press("main");
    EXPECT_EQ(topRoute(), "/voucher_pack_screen");
    EXPECT_EQ(text("tabCount0"), "1");
    open("/voucher_pack_game_coupon_history_screen");
    picture("coupon-history");
}

TEST_F(PointsPages, TheSearchFindsMissionsAndRemembers)
{
    startAs("ache", "lantern1");
    open("/mission_search_page");
    picture("mission-search");
    auto* search = top<MissionSearchLogic>();
    search->type("苇桥");
    advance(800);
    EXPECT_EQ(search->rows().count(), 20);
    search->submit();
    advance(300);
    picture("missions-found");
    search->clear();
    EXPECT_EQ(search->rows().count(), 0);
    EXPECT_EQ(search->history(), QStringList{"苇桥"});
}

TEST_F(PointsPages, ASwipeThatNothingFollowsIsNoTap)
{
    startAs("ache", "lantern1");
    open("/voucher_pack_screen");
    advance(400);
    const QPointF tab = item("tab2")->mapToScene({60, 20});
    drag(tab, tab + QPointF(40, 0));
    advance(400);
    EXPECT_EQ(text("past"), "历史充值券");
    drag(tab, tab + QPointF(6, 0)); // a thumb rolls
    advance(400);
    EXPECT_EQ(text("past"), "历史兑换券");
}

TEST_F(PointsPages, TheLotterysPageAcceptsItsAddress)
{
    startAs("ache", "lantern1");
    shell->context.config.apiBasePath = "http://backend.test/api";
    const auto lottery = std::make_shared<DailyLotteryLogic>();
    const auto page = [&](const QString& address) {
        const QUrl url(address);
        const sample::WebQuery query{"GET", url.path().toStdString(), url.query().toStdString(), {}, ""};
        return sample::PortalPage(query, server.Settings());
    };
    const QString address = lottery->address(844);
    EXPECT_TRUE(address.contains("/qvxIntegral/index.html?")) << address.toStdString();
    EXPECT_EQ(page(address).status, 200);
    EXPECT_EQ(page(QString(address).replace("unixTime=", "unixTime=1")).status, 403);

    shell->router->show("points/LotteryPage.qml", lottery);
    advance(300);
    lottery->hear("prize");
    advance(300);
    EXPECT_EQ(top<RecordListLogic>()->title(), "我的奖品");
    back();
    lottery->hear("integral");
    advance(300);
    EXPECT_EQ(text("message"), "快去做任务赚积分吧");
    press("main");
    lottery->hear("back");
    advance(300);
    EXPECT_EQ(topRoute(), "/main_screen");
}

} // namespace portal

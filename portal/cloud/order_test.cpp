// Buying, renewing and upgrading cloud devices, up to the payment that the sample backend confirms.
#include "portal/app/home/web_page.h"
#include "portal/cloud/cloud_devices.h"
#include "portal/cloud/purchase.h"
#include "portal/login/user_state.h"
#include "portal/testing/sample_pages.h"

namespace portal {

class Orders : public SamplePages {
public:
    Orders()
    {
        openOutside = [this](const QUrl& link) {
            launched += link.toString();
            return hasApps;
        };
    }
    template <class Logic>
    Logic* top()
    {
        auto* logic = qobject_cast<Logic*>(shell->router->top()->logic().get());
        EXPECT_TRUE(logic) << topRoute().toStdString();
        return logic;
    }
    Json lastBody(const QString& path) const
    {
        for (auto request = backend->requests.rbegin(); request != backend->requests.rend(); ++request)
            if (request->path == path)
                return Json::parse(request->body.toStdString());
        return {};
    }
    List<CloudDevice> devices()
    {
        spawn(nullptr, [] { return cloudDevices().load(); });
        settle();
        return cloudDevices().list().value_or(List<CloudDevice>());
    }
    // As the user does on the page that is shown.
    int payOn(const QString& page)
    {
        const QUrl url(page);
        return server.Pay({"GET", "/pay/done", url.query().toStdString(), {}, ""}).status;
    }
    void throughSheet(const QString& channel)
    {
        press(channel);
        press("confirmOrder");
        if (find("second")) // the first order explains itself
            press("second");
    }

    QStringList launched;
    bool hasApps = true;
};

TEST_F(Orders, TwoDevicesAreBoughtAtOnce)
{
    startAs("ache", "lantern1");
    EXPECT_EQ(devices().size(), 3u);
    open("/cloud_device_purchase_screen", {{"pageType", 0}});
    picture("purchase");
    EXPECT_EQ(text("total"), "￥1.90") << "the first package of the first game";
    press("bulk");
    press("buy");
    EXPECT_EQ(toast(), "请选择游戏类型");
    press("type0");
    press("count3"); // there is room for two more
    EXPECT_EQ(top<CloudBulkPurchaseLogic>()->count(), 1);
    press("count2");
    press("buy");
    EXPECT_EQ(toast(), "请选择套餐");
    press("package1");
    EXPECT_EQ(text("total"), "￥19.80");
    picture("bulk");
    press("buy");
    picture("buy-notice");
    press("pay");
    picture("order-sheet");
    EXPECT_EQ(text("money"), "￥19.80");

    press("confirmOrder");
    picture("guarantee");
    tap("second");
    tap("second");
    advance(600);
    EXPECT_EQ(asked("/qvxApp/space/order/pay"), 1u);
    EXPECT_EQ(lastBody("/qvxApp/space/order/pay")["paymentAmount"].dump(), "19.8");
    auto* web = top<InAppWebLogic>();
    payOn(web->property("url").toString());
    web->close();
    shell->router->back(); // once more than needed: it asks whether to leave unpaid, and goes with the sheet
    advance(600);
    EXPECT_EQ(topRoute(), "/cloudDeviceOrderStateScreen");
    EXPECT_EQ(text("result"), "付款成功");
    EXPECT_EQ(text("paid"), "-￥19.80");
    picture("order-paid");
    press("act");
    EXPECT_EQ(topRoute(), "/main_screen");
    EXPECT_EQ(devices().size(), 5u);

    open("/cloud_device_purchase_screen", {{"pageType", 0}});
    press("buy");
    EXPECT_EQ(toast(), "当前云设备数量已达上限~");
    EXPECT_EQ(asked("/qvxApp/space/order/payBefore"), 1u);
}

TEST_F(Orders, AnUnpaidOrderIsPaidLater)
{
    startAs("ache", "lantern1");
    const CloudDevice device = devices().front();
    const QString before = device.expireTime.value_or("");
    open("/cloud_device_purchase_screen", {{"pageType", 1}, {"deviceInfo", toMap(device)}});
    picture("renewal");
    press("buy");
    throughSheet("channel1");
    EXPECT_EQ(launched.size(), 1);
    EXPECT_TRUE(launched.value(0).startsWith("weixin://wap/pay?order=")) << "the other app, with this order";
    advance(2500);
    EXPECT_EQ(asked("/qvxApp/space/order/status"), 3u);
    EXPECT_EQ(text("message"), "尚未查询到支付成功，请重新尝试");
    press("main");
    EXPECT_EQ(text("result"), "支付中...");
    picture("order-open");
    press("payAgain");
    EXPECT_EQ(launched.size(), 2);

    payOn(launched.value(1));
    press("payAgain");
    EXPECT_EQ(launched.size(), 2) << "nobody pays twice";
    EXPECT_EQ(text("result"), "付款成功");
    shell->context.events.post(AppResumedEvent{});
    advance(100);
    EXPECT_EQ(text("result"), "付款成功");
    EXPECT_GT(devices().front().expireTime, before);
}

TEST_F(Orders, WhatIsPaidAtLastIsKnownWithoutAQuestion)
{
    startAs("ache", "lantern1");
    open("/cloud_device_purchase_screen", {{"pageType", 0}, {"gameType", 2}});
    press("buy");
    throughSheet("channel0");
    top<InAppWebLogic>()->close();
    advance(2500);
    press("main");
    press("payAgain");
    auto* web = top<InAppWebLogic>();
    payOn(web->property("url").toString());
    web->close();
    advance(600);
    EXPECT_EQ(text("result"), "付款成功");
}

TEST_F(Orders, WithoutANetworkThePageKeepsItsButtons)
{
    startAs("ache", "lantern1");
    open("/cloud_device_purchase_screen", {{"pageType", 0}, {"gameType", 2}});
    press("buy");
    press("confirmOrder");
    press("second");
    auto* web = top<InAppWebLogic>();
    payOn(web->property("url").toString());
    online = false;
    web->close();
    advance(3500);
    EXPECT_EQ(topRoute(), "/cloudDeviceOrderStateScreen");
    EXPECT_EQ(toast(), "加载失败，请检查网络是否正常~");
    EXPECT_FALSE(find("message"));
    EXPECT_FALSE(find("payAgain")) << "nothing is known of the order yet";
    EXPECT_FALSE(text("advice").contains("重新支付"));
    EXPECT_EQ(text("act"), "已完成支付");
    online = true;
    press("act");
    EXPECT_EQ(text("result"), "付款成功");
}

TEST_F(Orders, AnUpgradeCostsTheDifference)
{
    startAs("ache", "lantern1");
    const CloudDevice device = devices().front();
    open("/cloud_device_upgrade_screen", {{"deviceInfo", toMap(device)}});
    press("buy");
    EXPECT_EQ(toast(), "请选择升级套餐");
    press("package1");
    press("explain");
    picture("upgrade");
    tapAt({10, 400});
    advance(300);
    EXPECT_EQ(text("total"), "￥20.10");
    press("buy");
    picture("upgrade-sheet");
    EXPECT_EQ(lastBody("/qvxApp/space/order/payBefore")["paymentAmount"].dump(), "20.1");
    throughSheet("channel0");
    auto* web = top<InAppWebLogic>();
    payOn(web->property("url").toString());
    web->close();
    advance(600);
    picture("upgrade-paid");
    EXPECT_EQ(devices().front().gameType, 0);
    press("act");

    open("/cloud_device_purchase_screen", {{"pageType", 1}, {"deviceInfo", toMap(device)}}); // from a card that is old
    press("buy");
    EXPECT_EQ(toast(), "该设备有变化，请刷新后重试");
}

TEST_F(Orders, OfTwoOrdersForAnUpgradeOneIsPaid)
{
    startAs("ache", "lantern1");
    const CloudDevice device = devices().front();
    for (int i = 0; i < 2; ++i) { // the first is still open in the other app
        open("/cloud_device_upgrade_screen", {{"deviceInfo", toMap(device)}});
        press("package1");
        press("buy");
        throughSheet("channel1");
        advance(2500);
        press("main");
        back();
    }
    ASSERT_EQ(launched.size(), 2);
    EXPECT_EQ(payOn(launched[1]), 200);
    EXPECT_EQ(payOn(launched[0]), 404);
}

TEST_F(Orders, WhoeverGivesUpSeesNothingOfALateAnswer)
{
    startAs("ache", "lantern1");
    open("/cloud_device_purchase_screen", {{"pageType", 0}});
    press("buy");
    press("leaveOrder");
    EXPECT_EQ(text("message"), "确认放弃本次付款吗？");
    press("main");
    EXPECT_EQ(topRoute(), "/cloud_device_purchase_screen");
    EXPECT_EQ(asked("/qvxApp/space/order/pay"), 0u);
}

TEST_F(Orders, ALinkLeavesThePageOnlyForOtherApps)
{
    start("/main_screen");
    InAppWebLogic page("http://site.test/", true);
    const struct {
        const char* link;
        bool follows;
        const char* launched;
    } cases[]{{"https://site.test/next", true, ""},
              {"about:blank", true, ""},
              {"blob:https://site.test/1", true, ""},
              {"weixin://wap/pay?prepayid=1", false, "weixin://wap/pay?prepayid=1"},
              {"alipays://platformapi/startapp", false, "alipays://platformapi/startapp"},
              {"file:///etc/passwd", false, ""},
              {"qrc:/portal/main.qml", false, ""},
              {"rjbkdownload://https://site.test/a.apk", false, "https://site.test/a.apk"},
              {"rjbkdownload://file:///bin/sh", false, ""}};
    for (const auto& [link, follows, opened] : cases) {
        launched.clear();
        EXPECT_EQ(page.follows(link), follows) << link;
        EXPECT_EQ(launched.join(""), opened) << link;
    }
    for (const char* link : {"file:///bin/sh", "/bin/sh", "weixin://wap/pay", "https://site.test/"})
        EXPECT_EQ(launchExternal(link), QString(link).startsWith("https"))
            << "what operators tell is on the web: " << link;
}

} // namespace portal

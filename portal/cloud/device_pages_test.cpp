// What users do with their cloud devices, against the sample backend.
#include "portal/cloud/cloud_devices.h"
#include "portal/login/user_state.h"
#include "portal/testing/sample_pages.h"

#include <thread>

namespace portal {

class DevicePages : public SamplePages {
public:
    DevicePages()
    {
        host.assets["config.xml"] = "<c><PackageType>2</PackageType><ClientVersion>a</ClientVersion></c>";
        for (const char* yes : {"isPermissionGranted", "wechatHasInstalled", "wechatLogin", "openWeChat"})
            host.answers[yes] = true;
        host.answers["saveImageToGallery"] = QVariantMap{{"isSuccess", true}};
    }
    void showDevices()
    {
        startAs("ache", "lantern1");
        tap("navigation/playing");
        advance(600);
        tap("games1");
        advance(600);
        ASSERT_EQ(cloudDevices().count(), 3u);
    }
};

TEST_F(DevicePages, ANewNameAndANewcomersCardShowAtOnce)
{
    showDevices();
    press("renameDevice");
    item("deviceName")->setProperty("text", "");
    QMetaObject::invokeMethod(item("deviceName"), "edited");
    press("second");
    EXPECT_EQ(toast(), "请输入云设备名称");
    item("deviceName")->setProperty("text", "桥头灯");
    QMetaObject::invokeMethod(item("deviceName"), "edited");
    press("second");
    EXPECT_EQ(text("cloudName"), "桥头灯");

    open("/cloud_game_newcomer_experience_screen");
    picture("newcomer");
    tap("receive");
    tap("receive");
    advance(600);
    EXPECT_EQ(topRoute(), "/main_screen");
    EXPECT_EQ(asked("/qvxApp/space/newUserReceive"), 1u);
    EXPECT_EQ(cloudDevices().count(), 4u);
}

TEST_F(DevicePages, WhoeverHeardNoAnswerGetsNothingTwiceAndLosesNothing)
{
    showDevices();
    open("/cloud_game_newcomer_experience_screen");
    turn = {"/qvxApp/space/newUserReceive", Line::Lossy};
    press("receive");
    line = Line::Good;
    press("receive");
    EXPECT_EQ(toast(), "您已领取过体验卡");

    const auto merge = [this] {
        spawn(nullptr, [] {
            return []() -> Task<> {
                const QDateTime shown = QDateTime::currentDateTime().addSecs(-60); // a minute for the choice
                const QString moment = shown.toString("yyyy-MM-dd HH:mm:ss.zzz");
                const Num target = 801;
                const List<Num> sources{802};
                co_await api(ep::mergeSpaces, moment, target, sources);
            }();
        });
        spawn(nullptr, [] { return cloudDevices().load(); });
        settle();
        return QDateTime::fromString(cloudDevices().find(801)->expireTime.value_or(""), "yyyy-MM-dd HH:mm:ss");
    };
    std::this_thread::sleep_for(std::chrono::milliseconds(1100)); // the backend's time is real
    const QDateTime end = merge();
    EXPECT_GE(QDateTime::currentDateTime().secsTo(end), (72 + 50) * 3600 - 60) << "not an hour less than was shown";
    EXPECT_EQ(cloudDevices().count(), 3u);
    EXPECT_EQ(merge(), end) << "the second time there is nothing to merge";
}

TEST_F(DevicePages, WithoutANetworkAPullSaysSoAndTheDevicesStay)
{
    showDevices();
    online = false;
    drag({195, 250}, {195, 600});
    advance(100);
    EXPECT_EQ(toast(), "加载失败，请检查网络是否正常~");
    EXPECT_EQ(text("refreshText"), "刷新失败");
    advance(1500);
    EXPECT_EQ(cloudDevices().count(), 3u);
    EXPECT_TRUE(find("cloudName"));
    online = true;
    shell->context.events.post(DoubleTapRefreshEvent{2, 4, MainTabKind::PlayGames});
    advance(100);
    EXPECT_EQ(text("refreshText"), "刷新完成") << "as if it had been pulled";
}

TEST_F(DevicePages, ADevicesNewsGoOnOnceTheLineIsBack)
{
    startAs("ache", "lantern1");
    open("/cloud_hang_device_detail_page", {{"id", 803}, {"serverId", 72}});
    online = false;
    advance(60000);
    online = true;
    line = Line::Lossy;
    advance(60000);
    line = Line::Good;
    const QString news = "/qvxApp/space/playerReport/V2/list";
    const size_t before = asked(news);
    advance(10000);
    const size_t now = asked(news);
    EXPECT_GT(now, before);
    files[news] = "?";
    advance(60000);
    EXPECT_EQ(asked(news), now + 4) << "four wrong answers end them";
}

TEST_F(DevicePages, AlertsUnlockOnceTheAccountIsBoundAndFollowed)
{
    startAs("ache", "lantern1");
    const auto know = [this](bool isBound, bool isFollowed) {
        files["/qvx/app/wx/getWxStatus"] =
            QString(R"({"code": 0, "status": true, "entity": {"bindStatus": %1, "subscribe": %2}})")
                .arg(int(isBound))
                .arg(int(isFollowed))
                .toUtf8();
    };
    know(false, false);
    online = false;
    open("/cloud_game_wechat_alert_page");
    EXPECT_EQ(text("step1"), "重新加载") << "who may be bound isn't asked to bind";
    online = true;
    press("step1");
    EXPECT_EQ(text("alert0"), "未解锁");
    picture("alerts");
    press("step1");
    know(true, false);
    files["/qvx/app/wx/bind"] = R"({"code": 0, "status": true, "entity": null})";
    UserInfo next = *userState().user;
    next.userId = next.userId.value_or(0) + 1;
    userState().setSessionUser(next);
    const QVariantMap agreed{{"code", "0"}, {"authCode", "ache"}};
    host.onCall("WechatLoginCallBack", agreed);
    advance(100);
    EXPECT_NE(text("step1"), "已绑定微信") << "the answer was for the last user";
    press("step1");
    host.onCall("WechatLoginCallBack", agreed);
    advance(100);
    EXPECT_EQ(text("step1"), "已绑定微信");
    EXPECT_EQ(text("alert0"), "未解锁");
    press("step2");
    know(true, true);
    shell->context.events.post(AppResumedEvent{});
    advance(100);
    EXPECT_EQ(text("alert0"), "已解锁");
    picture("alerts-unlocked");
}

TEST_F(DevicePages, TheSavedBattleReportIsSharp)
{
    startAs("ache", "lantern1");
    open("/cloud_games_history_page", {{"id", 801}});
    press("run0");
    EXPECT_EQ(topRoute(), "/cloud_game_battle_report_screen");
    picture("battle-report");
    press("share");
    advance(300);
    picture("battle-report-sharing");
    advance(2100);
    tap("saveReport");
    picture("battle-report-saving"); // a frame is drawn
    advance(100);
    EXPECT_EQ(toast(), "保存成功");
    const auto saved =
        std::ranges::find(host.calls, QString("saveImageToGallery"), &std::pair<QString, QVariant>::first);
    ASSERT_NE(saved, host.calls.end());
    const QImage card = QImage::fromData(saved->second.toMap()["imageBytes"].toByteArray());
    EXPECT_EQ(card.width(), 2 * 390);
}

} // namespace portal

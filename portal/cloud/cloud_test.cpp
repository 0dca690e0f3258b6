// Played games and cloud devices, as their tab shows them.
#include "common/json.h"
#include "portal/cloud/cloud_text.h"
#include "portal/cloud/hang_logic.h"
#include "portal/cloud/merge_logic.h"
#include "portal/login/user_state.h"
#include "portal/testing/app_test.h"

namespace portal {

class CloudPages : public AppTest {
public:
    CloudPages()
    {
        answer("/smallTarget/playedList",
               R"([{"serverId": 71, "serverName": "浮灯一区", "groupId": 11, "groupName": "浮灯", "gameInfoId": 23,
                    "mainAgentId": 5, "mainAgentName": "浮灯·初渡版", "oemUrl": "http://files.test/mobile/a/list.xml"},
                   {"serverId": 80, "serverName": "苇桥一区", "groupId": 12, "groupName": "苇桥", "gameInfoId": 13,
                    "mainAgentName": "苇桥·悠闲版", "isSupportCloud": 0, "serverStatus": 2, "gmtModify": "2024-04-30 10:00:00"},
                   {"serverId": 72, "serverName": "浮灯二区", "groupId": 11, "gameInfoId": 23,
                    "oemUrl": "http://files.test/mobile/a/list.xml"}])");
        answer("/qvxApp/space/getByGameServer", "null");
        answer("/qvxApp/space/playerReport/queryNoChange?interval=5", "[]");
        devices("[]");
        host.answers["isPermissionGranted"] = true;
        settings.set("serverListKey", "key");
    }
    void answer(const QString& path, const QByteArray& entity)
    {
        backend->replies[path] = R"({"code":0,"status":true,"entity":)" + entity + "}";
    }
    void devices(const QByteArray& list)
    {
        answer("/qvxApp/space/queryList", list);
        answer("/qvxApp/space/queryBriefList", list);
    }
    // The tab of played games, for a user.
    void begin()
    {
        start("/main_screen");
        UserInfo user;
        user.userName = "ache";
        userState().setSessionUser(user);
        shell->context.events.post(MainTabSwitchEvent{0, MainTabKind::PlayGames, 2});
        advance(600);
    }
    void showCloud()
    {
        tap("games1");
        advance(600);
    }
    size_t asked(const QString& path) const
    {
        return size_t(std::ranges::count(backend->requests, path, &HttpRequest::path));
    }
    Json lastBody(const QString& path) const
    {
        for (auto request = backend->requests.rbegin(); request != backend->requests.rend(); ++request)
            if (request->path == path)
                return Json::parse(request->body.toStdString());
        return {};
    }
};

constexpr auto oneIdle = R"({"spaceInfoId": 1, "spaceName": "灯河一号", "spaceStatus": 0, "gameType": 2,
    "expireTime": "2024-05-03 12:00:00", "canRenew": true, "purchaseType": 1, "startNum": 1})";
constexpr auto otherIdle = R"({"spaceInfoId": 2, "spaceName": "守夜灯", "spaceStatus": 0, "gameType": 0,
    "expireTime": "2024-05-01 12:40:00"})";
constexpr auto oneBusy =
    R"({"spaceInfoId": 3, "spaceName": "晚归灯", "spaceStatus": 1, "gameType": 2, "gameServerId": 90,
    "gameServerName": "晚汀一区", "gameName": "浮灯", "expireTime": "2024-05-09 12:00:00"})";
constexpr auto unfitting =
    R"({"spaceInfoId": 4, "spaceStatus": 0, "gameType": 1, "expireTime": "2024-05-09 12:00:00"})";

TEST_F(CloudPages, CloudPlayLeadsToFiveEnds)
{
    const struct {
        const char* name;
        QByteArray devices;
        const char* shown; // an item of the prompt; none: the game starts at once
        QString text;
    } cases[]{
        {"none", "", "message", "您还未购买云设备"},
        {"busy ones", oneBusy, "message", "当前云设备均在挂机中"},
        {"unfitting ones", unfitting, "message", "您当前的可用云设备不支持云挂机3D游戏"},
        {"two", QByteArray(oneIdle) + "," + otherIdle, "startOnDevice", "启动"},
        {"one", oneIdle, nullptr, ""},
    };
    for (const auto& [name, list, prompt, text] : cases) {
        devices("[" + list + "]");
        begin();
        tap("playOnCloud");
        advance(800);
        picture(QString("cloud-play-") + name);
        EXPECT_EQ(asked("/qvx/user/checkLoginToken"), prompt ? 0u : 1u) << name;
        if (prompt) {
            EXPECT_TRUE(this->text(prompt).startsWith(text)) << name << ": " << this->text(prompt).toStdString();
        }
    }

    devices(QByteArray("[") + oneIdle + "," + otherIdle + "]");
    const Answer<bool> late;
    backend->held["/qvxApp/space/queryBriefList"] = late;
    begin();
    tap("playOnCloud");
    advance(800);
    tap("startOnDevice");
    advance(600);
    EXPECT_TRUE(find("startOnDevice")) << "the user hasn't seen on which";
    late.give(true);
    advance(100);
    tap("startOnDevice");
    advance(600);
    EXPECT_FALSE(find("startOnDevice"));
}

TEST_F(CloudPages, ServersOfAClosedGameCantBeTapped)
{
    begin();
    const QPointF play = item("play")->mapToScene({10, 10});
    tapAt(item("playedGames")->mapToScene({150, 30})); // the first game
    backend->requests.clear();
    tapAt(play); // within the same frame
    advance(800);
    EXPECT_TRUE(backend->requests.empty());
}

TEST_F(CloudPages, AServerThatADevicePlaysAsksFirst)
{
    devices(QByteArray("[") + oneBusy + "]");
    answer("/qvxApp/space/getByGameServer", oneBusy);
    answer("/qvx/user/checkLoginToken", R"({"valid": true})");
    answer("/qvx/app/auth/getAccountStatus", R"({"code": 1})");
    const std::pair<const char*, bool> answers[]{{"ignore", false}, {"look", false}, {"play", true}};
    for (const auto& [button, starts] : answers) {
        begin();
        tap("play");
        advance(800);
        ASSERT_TRUE(find(button));
        picture("cloud-conflict");
        backend->requests.clear();
        tap(button);
        advance(800);
        const auto isList = [](const HttpRequest& request) { return request.path.contains("/mobile/a/list.xml"); };
        EXPECT_EQ(std::ranges::any_of(backend->requests, isList), starts) << button;
    }
}

TEST_F(CloudPages, DevicesFollowWhatHappens)
{
    devices(QByteArray("[") + oneIdle + "," + otherIdle + "," + oneBusy + "]");
    begin();
    showCloud();
    picture("cloud-devices");
    EXPECT_EQ(property("cloudDevices", "visible"), true);
    const auto count = [] { return cloudDevices().count(); };
    EXPECT_EQ(count(), 3u);

    answer("/qvxApp/space/stop?spaceInfoId=3", "null");
    tap("stop");
    advance(400);
    tap("second");
    advance(600);
    EXPECT_FALSE(find("stop")) << "it is idle at once";

    backend->replies.erase("/qvxApp/space/queryList");
    shell->context.events.post(CloudOrderChangedEvent{});
    advance(400);
    EXPECT_EQ(toast(), "加载失败，请检查网络是否正常~");
    EXPECT_EQ(count(), 3u) << "what was known stays";

    advance(41 * 60 * 1000);
    EXPECT_EQ(count(), 2u) << "one's time is over";
}

TEST_F(CloudPages, ADeviceWithoutGainIsToldOfToItsUser)
{
    const QString question = "/qvxApp/space/playerReport/queryNoChange?interval=5";
    devices(QByteArray("[") + oneBusy + "]");
    answer(question, QByteArray("[") + oneBusy + "]");
    answer("/qvxApp/space/playerReport/checkSwitch", "null");
    answer("/qvx/user/checkLoginToken", R"({"valid": true})");
    begin();
    advance(4 * 60 * 1000);
    EXPECT_FALSE(find("noticeText"));
    advance(62 * 1000);
    ASSERT_TRUE(find("noticeText"));
    picture("cloud-no-gain");
    shell->router->open("/setting_screen");
    advance(600);
    tap("noticeText");
    tapAt({20, 70});
    advance(600);
    EXPECT_EQ(topRoute(), "/main_screen") << "the way back is free";
    ASSERT_TRUE(find("noticeText")) << "only its cross closes it";
    EXPECT_EQ(asked("/qvxApp/space/playerReport/checkSwitch"), 0u);
    tap("noticeClose");
    advance(600);
    EXPECT_FALSE(find("noticeText"));
    EXPECT_EQ(lastBody("/qvxApp/space/playerReport/checkSwitch")["spaceInfoId"], 3);

    advance(5 * 60 * 1000);
    ASSERT_TRUE(find("noticeText"));
    tap("noticePlay");
    advance(1500);
    EXPECT_FALSE(find("noticeText"));
    EXPECT_EQ(asked("/qvxApp/space/getByGameServer"), 0u) << "nobody asks about the device that stops";

    begin();
    advance(5 * 60 * 1000);
    ASSERT_TRUE(find("noticeText"));
    userState().clearSession();
    advance(600);
    EXPECT_FALSE(find("noticeText")) << "the device is the last user's";

    begin();
    const Answer<bool> late;
    backend->held[question] = late;
    advance(5 * 60 * 1000);
    userState().clearSession();
    late.give(true);
    advance(600);
    EXPECT_FALSE(find("noticeText")) << "and so is an answer that comes later";
}

TEST_F(CloudPages, TwoDevicesMergeInTime)
{
    QByteArray second = otherIdle;
    second.replace("\"gameType\": 0", "\"gameType\": 2").replace("05-01 12:40", "05-04 12:40");
    devices(QByteArray("[") + oneIdle + "," + second + "," + oneBusy + "]");
    answer("/qvxApp/space/merge", "null");
    begin();
    showCloud();
    picture("cloud-mergeable"); // the icons find their places as they are drawn
    tap("play_games/icon_play_games_merge_device");
    advance(600);
    ASSERT_EQ(topRoute(), "/cloud_merge_device_page");
    tap("merge2"); // it plays
    tap("merge0");
    tap("confirmMerge");
    EXPECT_EQ(toast(), "请选择要合并的云设备");
    tap("merge1");
    tap("confirmMerge");
    advance(300);
    tap("confirmMerge"); // meant for the button that was there
    EXPECT_EQ(asked("/qvxApp/space/merge"), 0u);
    advance(300);
    picture("cloud-merge");
    EXPECT_EQ(text("mergedTime"), "5天");
    tap("target1");
    tap("confirmMerge");
    advance(400);
    const Json body = lastBody("/qvxApp/space/merge");
    EXPECT_EQ(body["targetSpaceInfoId"], 2);
    EXPECT_EQ(body["sourceSpaceInfoIds"], Json::array({1}));
    EXPECT_EQ(topRoute(), "/main_screen");

    advance(2100);
    tap("play_games/icon_play_games_merge_device");
    advance(119 * 1000);
    EXPECT_EQ(topRoute(), "/cloud_merge_device_page");
    advance(3000);
    EXPECT_EQ(topRoute(), "/main_screen");
}

TEST_F(CloudPages, GamesAreChosenAndDeleted)
{
    answer("/smallTarget/deletePlayedByGroupIds", "null");
    begin();
    picture("played-games");
    EXPECT_EQ(text("play"), "开玩");
    tap("play_games/icon_play_games_manage");
    tap("deleteGames");
    EXPECT_EQ(toast(), "请选择游戏");
    tap("selectAll");
    EXPECT_EQ(text("selectAll"), "取消全选");
    tap("tick");
    tap("deleteGames");
    advance(400);
    EXPECT_TRUE(text("message").contains(" 1 个游戏"));
    tap("second");
    advance(400);
    EXPECT_EQ(lastBody("/smallTarget/deletePlayedByGroupIds")["groupIds"].size(), 1u);
    EXPECT_TRUE(find("endEditing")) << "there are others";
    tap("selectAll");
    tap("deleteGames");
    advance(400);
    tap("second");
    advance(400);
    EXPECT_TRUE(find("nothingPlayed"));
    EXPECT_FALSE(find("endEditing"));
}

TEST_F(CloudPages, OfferWhatADeviceCanDo)
{
    const struct {
        const char* device;
        List<Text> actions;
    } cases[]{
        {R"({"canRenew": 1, "startNum": 1, "canUpgrade": 1})", {"renew", "data"}},
        {R"({"canRenew": 1, "purchaseType": 2, "spaceStatus": 1, "canUpgrade": 1})", {"stop", "upgrade"}},
        {R"({"canRenew": "1", "startNum": 2, "spaceStatus": 2, "canUpgrade": 1})", {"renew", "data", "stop"}},
        {R"({"canUpgrade": 1})", {}},
    };
    for (const auto& [device, actions] : cases)
        EXPECT_EQ(cloudActions(fromJsonText<CloudDevice>(device)), actions) << device;
    EXPECT_EQ(durationText(90'061), "1天1小时1分钟");
    EXPECT_EQ(durationText(45, Smallest::Seconds), "0分钟45秒");
    EXPECT_EQ(durationText(3'000, Smallest::Hours), "");
    EXPECT_EQ(playedText(59), "不足1分钟");
}

} // namespace portal

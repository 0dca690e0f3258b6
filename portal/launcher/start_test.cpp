// From the tap on a server to what the host is handed.
#include "common/json.h"
#include "portal/launcher/setting_files.h"
#include "portal/launcher/start_game.h"
#include "portal/login/user_state.h"
#include "portal/testing/app_test.h"

#include "common/file.h"
#include "common/resource_list.h"

namespace portal {

constexpr auto gameFile = R"(<?xml version="1.0" encoding="utf-8"?>
<root><class><group name="ServerList"><data name="m_ServerInfo"><vec value="old"/></data></group>
<group name="website"><data name="m_AreaID" value="9"/><data name="m_QQ" value="1"/></group></class></root>)";

constexpr auto serverList = R"(<list><config><groupid>11</groupid><agentid>5</agentid><qq>800</qq><jvq>
<officialupinfo>{0}/files/full.txt</officialupinfo><updateserver>{0}/files/extra</updateserver></jvq></config>
<groups><group id="1"><name>浮灯</name></group></groups>
<serverlistv2><server id="1" realareaid="7" ip="3" groupid="1" clientverno="0" clientname="浮灯|一区" gameinfoid="23">浮灯一区</server>
<server id="2" realareaid="8" ip="3">分割线</server></serverlistv2>
<ips><ip id="3">10.0.0.1:9001;nowhere</ip></ips></list>)";

class LauncherStart : public AppTest {
public:
    LauncherStart()
    {
        put("mobile/11/list.xml", fmt::format(fmt::runtime(serverList), "http://files.test"));
        put("full.txt", "\r\n");
        put("extra/7/filelistv2.txt", "\r\n");
        put("so.xml", "<so><soVerCode>1</soVerCode></so>");
        settings.set("jvqSoVersionUrls", "http://files.test/files/so.xml");
        settings.set("plainVersionHosts", "files.test");
        settings.set("serverListKey", "key");
        settings.set("gameServerListKey", "key");
        host.answers["getExternalStorageDirectory"] = data.path() + "/external";
        host.answers["isPermissionGranted"] = true;
        host.answers["boostrapCheckNewApk"] = false;
        host.answers["jumpToGame"] = "";
        answer("/qvx/user/checkLoginToken", R"({"valid": true})");
        answer("/qvx/app/auth/getAccountStatus", R"({"code": 1})");
        answer("/smallTarget/gameZone/ad/checkServerStatus", R"({"status": 0})");
        answer("/smallTarget/gameZone/ad/getGameInfo", R"({"gameInfoId": 23})");
        answer("/target/cloud/gameServer/switch", R"({"isSupportCloud": 0})");
        answer("/qvxApp/space/getByGameServer", "null");
        common::ReplaceFile(data.path().toStdString() + "/files/Resource3D/Setting/ServerList.xml", gameFile);
        request.serverId = 7;
        request.groupId = 11;
        request.oemUrl = "http://files.test/files/mobile/11/list.xml";
    }

    // On the publisher's server.
    static QString address(const std::string& path)
    {
        return QString::fromStdString("http://files.test/files/" + path);
    }
    void put(const std::string& path, const std::string& bytes)
    {
        backend->replies[address(path)] = QByteArray::fromStdString(bytes);
    }
    void answer(const QString& path, const QByteArray& entity)
    {
        backend->replies[path] = R"({"code":0,"status":true,"entity":)" + entity + "}";
    }
    void begin()
    {
        start("/main_screen");
        UserInfo user;
        user.userId = 5;
        user.userName = "ache";
        user.loginToken = "secret";
        userState().setSessionUser(user);
    }
    // The workers take their time, and the app's clock goes with them.
    void waitFor(const std::function<bool()>& condition)
    {
        QElapsedTimer patience;
        patience.start();
        for (qint64 told = 0; !condition() && patience.elapsed() < 30000; told = patience.elapsed())
            advance(int(std::clamp<qint64>(patience.elapsed() - told, 1, 16)));
        EXPECT_TRUE(condition()) << toast().toStdString();
    }
    const QVariantMap* handedOver() const
    {
        static QVariantMap start;
        const auto jump = std::ranges::find(host.calls, QString("jumpToGame"), &std::pair<QString, QVariant>::first);
        if (jump == host.calls.end())
            return nullptr;
        start = jump->second.toMap();
        return &start;
    }

    StartRequest request;
};

TEST_F(LauncherStart, ATapLeadsToTheGameOnThatServer)
{
    begin();
    startGame(request);
    startGame(request); // a double tap
    waitFor([&] { return handedOver(); });
    advance(500);
    EXPECT_EQ(topRoute(), "/main_screen");
    EXPECT_EQ(std::ranges::count(host.calls, QString("jumpToGame"), &std::pair<QString, QVariant>::first), 1);
    EXPECT_EQ((*handedOver())["gameType"], "jvq");
    const Json payload = Json::parse((*handedOver())["data"].toString().toStdString());
    EXPECT_EQ(payload["accountInfo"], R"({"user_name":"ache","token":"secret","platform":""})");
    EXPECT_EQ(payload["hookType"], "0");
    EXPECT_EQ(payload["cloudDeviceId"], -1);
    const std::string written =
        common::ReadFile(data.path().toStdString() + "/files/Resource3D/Setting/ServerList.xml").value_or("");
    for (const char* part : {R"(<vec value="浮灯一区|10.0.0.1|9001|7" />)", R"(name="m_AreaID" value="7")",
                             R"(name="m_QQ" value="800")", R"(name="m_IsUmeng" value="true")"})
        EXPECT_NE(written.find(part), std::string::npos) << part << "\n" << written;
    EXPECT_EQ(written.find("nowhere"), std::string::npos);
}

TEST_F(LauncherStart, BackFromAGameThatIsntFollowedTheAppOffersToFollowIt)
{
    host.assets["config.xml"] = "<c><PackageType>2</PackageType><ClientVersion>a</ClientVersion></c>";
    answer("/smallTarget/isCollection", R"({"collectionFlag": false})");
    answer("/smallTarget/collection", "null");
    request.qvxSign = true;
    request.agentName = request.groupName = "浮灯";
    begin();
    startGame(request);
    waitFor([&] { return handedOver(); });
    advance(500);
    EXPECT_FALSE(find("message"));
    shell->context.events.post(AppResumedEvent{});
    advance(400);
    picture("follow-question");
    EXPECT_TRUE(text("message").startsWith("游戏信息是动态展示的")) << text("message").toStdString();
    tap("second");
    advance(400);
    EXPECT_EQ(toast(), "关注成功");
    const Json wish =
        Json::parse(std::ranges::find(backend->requests, QString("/smallTarget/collection"), &HttpRequest::path)
                        ->body.toStdString());
    EXPECT_EQ(wish["groupId"], 11);
}

TEST_F(LauncherStart, BackDuringTheDownloadStartsNothing)
{
    common::ResourceList list(1);
    list[0].path = "/big.bin";
    list[0].size = 100'000;
    put("full.txt", common::ResourceListText(list));
    backend->endless = {address("big.bin")};
    begin();
    startGame(request);
    waitFor([&] { return find("percent") && property("begun", "text").toString() == "1"; });
    picture("download");
    advance(300);
    tap("age");
    advance(400);
    picture("age-tips");
    tap("closeTips");
    advance(400);
    back();
    advance(4000);
    EXPECT_EQ(topRoute(), "/main_screen");
    EXPECT_FALSE(handedOver());
    EXPECT_FALSE(shell->context.gameLoadingOpen);
}

TEST_F(LauncherStart, WhoeverLeftWhileItWaitedIsNotSurprised)
{
    begin();
    const QString slow = "/smallTarget/gameZone/ad/getGameInfo";
    std::vector<bool> results;
    request.onResult = [&](bool isFree) { results.push_back(isFree); };
    const auto startSlowly = [&](const std::function<void()>& meanwhile) {
        backend->held[slow];
        startGame(request);
        advance(2100);
        const Answer<bool> late = std::exchange(backend->held, {}).at(slow);
        meanwhile();
        late.give(true);
        advance(500);
    };
    startSlowly([&] { shell->router->open("/about_screen"); });
    EXPECT_EQ(topRoute(), "/about_screen");
    back();
    startSlowly([&] { shell->context.events.post(SwitchTabEvent{1}); });
    EXPECT_EQ(topRoute(), "/main_screen");
    EXPECT_EQ(results, std::vector({false, false})) << "the buttons are free again";
    startSlowly([&] { startGame(request); });
    waitFor([&] { return handedOver(); });
    EXPECT_EQ(results, std::vector({false, false, true, false})) << "the last one counts";
}

TEST_F(LauncherStart, WhoseSessionEndsMeanwhileLogsInBeforeHisGame)
{
    constexpr auto firstCheck = "/qvx/user/checkLoginToken", duringDownload = "/target/cloud/gameServer/switch";
    const struct {
        const char* told; // with the answer to this
        int userId;       // who logs in then, if anybody
        bool starts;
        bool endsAgain = false; // the new session, too
    } cases[]{{firstCheck, 5, true},
              {duringDownload, 5, true},
              {duringDownload, 6, false},
              {duringDownload, 0, false},
              {duringDownload, 5, true, true}};
    for (const auto& [told, userId, starts, endsAgain] : cases) {
        SCOPED_TRACE(fmt::format("{} {} {}", told, userId, endsAgain));
        host.calls.clear();
        const auto endSession = [&, path = told](const std::function<void()>& step) {
            const QByteArray usual = std::exchange(backend->replies[path], R"({"code": 106, "status": false})");
            step();
            waitFor([&] { return find("message"); });
            backend->replies[path] = usual;
            advance(4000);
            EXPECT_EQ(text("message"), "账号登录已失效，需重新登录");
            EXPECT_FALSE(handedOver());
            tap("main");
            advance(400);
            EXPECT_EQ(topRoute(), "/login_screen");
        };
        const auto logIn = [&, id = userId] {
            answer("/smallTarget/login", fmt::format(R"({{"token": "new", "user": {{"userId": {}}}}})", id).c_str());
            item("accountText")->setProperty("text", "ache");
            item("passwordText")->setProperty("text", "lantern1");
            tapAt(item("agree")->mapToScene({9, 9}));
            advance(2100);
            tap("login");
        };
        begin();
        endSession([&] { startGame(request); });
        if (endsAgain)
            endSession([&, path = told] {
                const Answer<bool> late = backend->held[path];
                logIn();
                advance(400);
                backend->held.clear();
                late.give(true);
            });
        if (userId != 0)
            logIn();
        waitFor([&, id = userId, isWanted = starts] {
            if (id == 0 && topRoute() == "/login_screen")
                back(); // once more when the files are there
            return isWanted ? handedOver() != nullptr : topRoute() == "/main_screen";
        });
        advance(4000);
        EXPECT_EQ(topRoute(), "/main_screen");
        ASSERT_EQ(handedOver() != nullptr, starts);
        EXPECT_TRUE(!starts || (*handedOver())["data"].toString().contains("new"));
    }
}

TEST_F(LauncherStart, AFailureIsToldOnceAndTheRetryWorks)
{
    backend->replies.erase(address("extra/7/filelistv2.txt"));
    begin();
    startGame(request);
    waitFor([&] { return find("message"); });
    EXPECT_TRUE(text("message").endsWith("错误码：23")) << text("message").toStdString();
    put("extra/7/filelistv2.txt", "\r\n");
    advance(300);
    tap("second");
    waitFor([&] { return handedOver(); });

    host.answers["networkKind"] = "none";
    advance(2100);
    startGame(request);
    advance(100);
    EXPECT_EQ(toast(), "当前无网络, 请确保您的网络处于可用状态");
}

TEST_F(LauncherStart, AServerThatOnlyTheZonesKnowIsFound)
{
    request.serverId = 70;
    settings.set("gameServerHost", "http://zones.test");
    backend->replies["http://zones.test/gameserverapi.do"] =
        R"({"code": 0, "msg": "", "data": {"groupId": 11, "zoneId": 70, "mergeToId": 0, "ips": "10.0.0.9:1;10.0.0.8:2",
            "res": "resource2", "userresourceid": 0, "clientverno": "0", "starttime": ""}})";
    answer("/smallTarget/app/group/getOemMegByServerId", "null");
    put("extra/70/filelistv2.txt", "\r\n");
    begin();
    std::optional<FoundServer> found;
    request.onBeforeDownload = [&](const FoundServer& server) { found = server; };
    startGame(request);
    waitFor([&] { return found.has_value(); });
    EXPECT_EQ(found->server->serverId, 70);
    EXPECT_EQ(found->list->ips.at(QString::number(*found->server->ip)).size(), 2);
    EXPECT_EQ(found->list->ips.at("3").value(0), "10.0.0.1:9001") << "others keep their addresses";
}

TEST_F(LauncherStart, ClosedWaysAreToldAndLeadNowhere)
{
    begin();
    const auto tellsOf = [&](const StartRequest& wanted) {
        advance(2100);
        startGame(wanted);
        waitFor([&] { return find("message") || !toast().isEmpty(); });
        const QString told = find("message") ? text("message") : toast();
        advance(300);
        if (find("main"))
            tap("main");
        advance(3000);
        return told;
    };
    StartRequest closed = request;
    closed.available = false;
    EXPECT_EQ(tellsOf(closed), "该区服当前正在维护，请稍后再试或者选择其他区服进行游戏");
    closed = request;
    closed.oemUrl = "http://elsewhere/list.xml";
    EXPECT_EQ(tellsOf(closed), "只可在微端进行游戏");
    answer("/smallTarget/gameZone/ad/checkServerStatus", R"({"status": 3})");
    EXPECT_EQ(tellsOf(request), "区服未启动，请联系游戏客服处理!");
    answer("/smallTarget/gameZone/ad/checkServerStatus", R"({"status": 3, "startTime": "2030-01-01 10:00:00"})");
    EXPECT_EQ(tellsOf(request), "未到开区时间");
    host.answers["isPermissionGranted"] = false;
    host.answers["requestPermission"] = "denied";
    answer("/smallTarget/gameZone/ad/checkServerStatus", R"({"status": 0})");
    EXPECT_EQ(tellsOf(request), "请先确认存储权限");
    host.answers["isPermissionGranted"] = true;
    host.hasOpenGame = true;
    EXPECT_EQ(tellsOf(request), "游戏正在运行，请先退出游戏");
    host.hasOpenGame = false;
    for (const char* path :
         {"/smallTarget/gameZone/ad/getGameInfo", "/qvx/app/auth/getAccountStatus", "/qvx/user/checkLoginToken"}) {
        backend->replies.erase(path);
        userState().realNameResult.reset();
        EXPECT_EQ(tellsOf(request), "加载失败，请检查网络是否正常~") << path;
        EXPECT_TRUE(userState().isLoggedIn()) << "a lost line ends no login";
    }
    backend->replies["/qvx/user/checkLoginToken"] = R"({"code": 9, "status": false, "msg": "登录已失效"})";
    advance(2100);
    startGame(request);
    advance(300);
    EXPECT_EQ(topRoute(), "/login_screen") << "the server's word does";
    back();
    advance(300);
    UserInfo user;
    user.userName = "ache";
    userState().setSessionUser(user);
    answer("/qvx/user/checkLoginToken", R"({"valid": true})");
    answer("/qvx/app/auth/getAccountStatus", R"({"code": 2})");
    EXPECT_EQ(tellsOf(request), "实名认证中，请实名成功后再试");
    EXPECT_FALSE(handedOver());
}

} // namespace portal

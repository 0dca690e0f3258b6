// The page of an agent: its servers, its editions, the group's news.
#include "portal/app/home/web_page.h"
#include "portal/games/agent_detail.h"
#include "portal/games/game_intro.h"
#include "portal/games/game_shown.h"
#include "portal/testing/sample_pages.h"

namespace portal {
namespace {

class Agents : public SamplePages {
public:
    Agents()
    {
        settings.set("serverListKey", "key");
        publish({"灯河", "苇桥", "晚汀"}, 5);
    }
    // Servers are numbered by their group: 301 is the first of the third one.
    void publish(const QStringList& groups, int servers)
    {
        QString xml = "<list><config><groupid>11</groupid><agentid>5</agentid></config><groups>", rows;
        for (const QString& name : groups) {
            const int id = name.contains("灯") ? 1 : name.contains("苇") ? 2 : name.contains("晚") ? 3 : 4;
            xml += QString("<group id=\"%1\"><name>%2</name></group>").arg(id).arg(name);
            for (int i = 1; i <= servers; ++i)
                rows += QString("<server id=\"%1\" realareaid=\"%1\" ip=\"1\" groupid=\"%2\" gameinfoid=\"23\" "
                                "starttime=\"2024-05-01 10:00:00\">%3%4区</server>")
                            .arg(id * 10'000 + i)
                            .arg(id)
                            .arg(name)
                            .arg(i);
        }
        files["http://files.test/mobile/list.xml"] =
            (xml + "</groups><serverlistv2>" + rows + "</serverlistv2></list>").toUtf8();
    }
    std::shared_ptr<AgentDetailLogic> openAgentPage(Num server, PageSource source = PageSource::ADS_ITEM)
    {
        AgentEntry entry;
        entry.agentId = 5;
        entry.groupId = 11;
        entry.groupName = "浮灯·初渡版";
        entry.oemUrl = "http://files.test/mobile/list.xml";
        entry.serverId = server;
        entry.source = source;
        open("/server_detail_screen", entry.arguments());
        advance(300);
        return std::dynamic_pointer_cast<AgentDetailLogic>(shell->router->top()->logic());
    }
    void passTenMinutes()
    {
        shell->context.clock.advance(600'000);
        advance(300);
    }
    bool isInView(const QString& list, const QString& row)
    {
        const QQuickItem *view = item(list), *shown = find(row);
        const double y = shown ? shown->mapToItem(view, QPointF(0, 0)).y() : -1;
        return y >= 0 && y < view->height();
    }
};

TEST_F(Agents, TheServerItWasOpenedForStaysInView)
{
    publish({"灯河", "苇桥", "晚汀"}, 3000);
    start("/main_screen");
    const auto page = openAgentPage(32'000);
    const auto& servers = dynamic_cast<ServerListLogic&>(*page->servers());
    EXPECT_EQ(servers.server(), 1999);
    EXPECT_TRUE(isInView("servers", "server1999"));
    picture("agent-servers");
    for (const QStringList& groups :
         {QStringList{"晚汀", "灯河", "新岛", "苇桥"}, QStringList{"苇桥", "晚汀", "灯河"}}) {
        const int group = servers.group();
        publish(groups, 3000);
        passTenMinutes();
        EXPECT_EQ(servers.group(), group);
        EXPECT_EQ(servers.server(), 1999);
        EXPECT_TRUE(isInView("servers", "server1999"));
    }
    online = false;
    passTenMinutes();
    EXPECT_EQ(servers.server(), 1999) << "without a network the old list stays";
}

TEST_F(Agents, AFailedFirstLoadCanBeRepeated)
{
    const auto kept = std::exchange(files, {});
    start("/main_screen");
    const auto page = openAgentPage(10'003);
    const auto& servers = dynamic_cast<ServerListLogic&>(*page->servers());
    EXPECT_FALSE(servers.loading());
    EXPECT_EQ(servers.status(), PageLogic::Error);
    files = kept;
    tap("重新加载");
    advance(300);
    EXPECT_EQ(servers.server(), 2) << "the first list that arrives shows it";
}

TEST_F(Agents, TabsAndSwipesStayInStep)
{
    start("/main_screen");
    const auto page = openAgentPage(-1);
    tap("edition:初渡版");
    advance(400);
    EXPECT_EQ(page->current(), 1);
    EXPECT_EQ(text("profileTitle").isEmpty(), false);
    picture("agent-edition");
    drag({40, 500}, {360, 500});
    advance(600);
    EXPECT_EQ(page->current(), 0);
    EXPECT_EQ(property("agentPages", "currentIndex"), 0);
    tap("edition:初渡版");
    advance(400);
    tap("toServers");
    advance(400);
    EXPECT_EQ(page->current(), 0);
    const auto second = openAgentPage(-1);
    tap("edition:初渡版");
    advance(400);
    EXPECT_EQ(second->current(), 1);
    EXPECT_EQ(page->current(), 0) << "each page has its own tabs";
}

TEST_F(Agents, ADoubleTapOnTheHomeTabBringsItsNewEditions)
{
    start("/main_screen");
    advance(500);
    tap("edition:双人版");
    advance(400);
    files["/smallTarget/getTemplateConfiguration"] =
        R"({"code": 0, "status": true, "entity": {"homepageConfigBaseVOS": [
        {"editionId": 22, "templateName": "初渡版"}, {"editionId": 24, "templateName": "新月版"}]}})";
    QMetaObject::invokeMethod(item("navigation/home"), "doubleTapped");
    advance(600);
    EXPECT_FALSE(find("edition:双人版"));
    tap("edition:新月版");
    advance(400);
    const auto& last = backend->requests.back();
    EXPECT_TRUE(last.body.contains("24")) << last.path.toStdString() << last.body.toStdString();
    picture("home-editions");
}

TEST_F(Agents, AServerThatIsntOpenYetSaysSo)
{
    host.answers["isPermissionGranted"] = true;
    startAs("laobai", "lantern3");
    openAgentPage(-1);
    files["/smallTarget/gameZone/ad/checkServerStatus"] =
        R"({"code": 0, "status": true, "entity": {"status": 3, "startTime": "2030-01-01 10:00:00"}})";
    press("start0");
    EXPECT_EQ(text("message"), "未到开区时间");
    press("main");
    advance(1000);
    EXPECT_EQ(topRoute(), "/server_detail_screen");
    for (const auto& [method, argument] : host.calls)
        EXPECT_NE(method, "jumpToGame");
}

TEST_F(Agents, TheTradingShopOpensFromThere)
{
    startAs("laobai", "lantern3"); // who has proved his name
    openAgentPage(-1, PageSource::PROFILE);
    press("shop");
    const auto shop = std::dynamic_pointer_cast<InAppWebLogic>(shell->router->top()->logic());
    ASSERT_TRUE(shop);
    EXPECT_TRUE(shop->property("url").toString().contains("sample-access-code"));
}

TEST_F(Agents, FiveQuickTapsShowTheTestServers)
{
    start("/main_screen");
    const auto page = openAgentPage(-1);
    const auto& list = dynamic_cast<ServerListLogic&>(*page->servers());
    const auto rows = [&] { return list.property("servers").value<QObject*>()->property("count").toInt(); };
    const auto tapTimes = [&](int times, int pause) {
        for (int i = 0; i < times; ++i) {
            tap("group0");
            advance(pause);
        }
    };
    tapTimes(4, 100);
    EXPECT_EQ(rows(), 5);
    advance(1000);
    tapTimes(4, 100);
    EXPECT_EQ(rows(), 5) << "a pause begins anew";
    tapTimes(1, 100);
    EXPECT_EQ(rows(), 0);
    tapTimes(5, 100);
    EXPECT_EQ(rows(), 5);
}

TEST_F(Agents, FollowingIsKnownOnEveryPage)
{
    start("/main_screen");
    shell->user.setSessionUser(UserInfo{.userId = 1, .userName = "ache"});
    backend->headers["/smallTarget/collection"] = {};
    const auto first = openAgentPage(-1);
    const auto follow = [](AgentDetailLogic& page) { return page.follow()->property("followed").toBool(); };
    const bool before = follow(*first);
    const auto second = openAgentPage(-1);
    press("follow");
    EXPECT_EQ(toast(), before ? "取消关注成功" : "关注成功");
    EXPECT_EQ(follow(*first), !before);
    EXPECT_EQ(follow(*second), !before);
}

TEST_F(Agents, ANoticeLosesItsMarkOnceItsTabWasTapped)
{
    start("/main_screen");
    openAgentPage(-1, PageSource::PROFILE);
    const auto& news = shell->user.latestNotices;
    press("notices");
    ASSERT_GT(news.size(), 1u);
    picture("game-notices");
    EXPECT_FALSE(find("unread0"));
    EXPECT_TRUE(find("unread1"));
    tap("notice1");
    EXPECT_FALSE(find("unread1"));
    tap("main");
    advance(300);
    press("notices");
    EXPECT_FALSE(find("unread1")) << "for good";
}

TEST_F(Agents, AnAdvertisedServerOpensItsPage)
{
    start("/main_screen");
    AdvertisedGame shown;
    shown.game.groupName = "浮灯·初渡版";
    shown.game.groupId = 11;
    shown.game.gameInfoTypeId = 23;
    shown.game.retroUrl = "1";
    shown.advert.collectionNumber = 12345;
    shown.advert.startTime = "2030-01-01 10:00:00";
    shown.advert.gameServerName = "浮灯一区";
    shown.advert.advertDesc = QString("夜里放灯，白天赶集。").repeated(60);
    shown.advert.giftCodeList =
        List<GiftCode>{{.code = "LANTERN-1", .type = "新手"}, {.code = "LANTERN-2", .type = "节日"}};
    open("/agent_detail_screen", shown.arguments());
    EXPECT_EQ(text("followers"), "1.2 万");
    picture("game-intro");
    tap("copyGift0");
    EXPECT_EQ(toast(), "礼包码复制成功");
    tap("start");
    advance(300);
    EXPECT_EQ(text("message"), "该区服当前正在维护，请稍后再试或者选择其他区服进行游戏")
        << "nobody said that it is open";
}

TEST_F(Agents, TextsSayWhenAServerOpens)
{
    start("/main_screen");
    EXPECT_EQ(formatOpenTime("2024-05-01 10:00:00"), "05-01 10点00分开放");
    EXPECT_EQ(formatOpenTime("2024-05-01 10:00:00", OpenTimeStyle::TimeOnlyToday), "10点00分开放");
    EXPECT_EQ(formatOpenTime("soon", OpenTimeStyle::TimeOnly), "");
}

TEST(GameTexts, OneCodeForEverybodyIsOneRow)
{
    const auto rows = [](const char* first, const char* second) {
        return giftRows(List<GiftCode>{{.code = first, .type = "a"}, {.code = second, .type = "b"}});
    };
    EXPECT_EQ(rows("A", "A").size(), 1);
    EXPECT_EQ(rows("A", "A")[0].toMap()["title"], "通用礼包码");
    EXPECT_EQ(rows("A", "B").size(), 2);
    EXPECT_EQ(rows("A", "B")[1].toMap()["title"], "b");
}

} // namespace
} // namespace portal

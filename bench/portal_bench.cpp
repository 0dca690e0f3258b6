// Scrolling the portal's longest lists, where a frame has 16.7 ms, opening pages, and an hour of a cloud device's feed.
// The processor draws here alone, without a graphics card.
#include "bench/processor_time.h"
#include "bench/ratio.h"
#include "portal/app/core/list_logic.h"
#include "portal/games/agent_detail.h"
#include "portal/games/open_servers.h"
#include "portal/points/missions.h"
#include "portal/service/question_chat.h"
#include "portal/testing/app_test.h"

#include <QGuiApplication>

#include <ctime>
#include <fstream>

namespace {

class App : public portal::AppTest {
public:
    void TestBody() override {}
};

double peakMegabytes()
{
    std::ifstream status("/proc/self/status");
    for (std::string line; std::getline(status, line);)
        if (line.starts_with("VmHWM:"))
            return std::stod(line.substr(6)) / 1024;
    return 0;
}

// A fast flick over and over: 2400 points a second.
void scroll(benchmark::State& state, App& app, const char* name, int rows)
{
    QQuickItem* view = app.item(name);
    if (!view || view->property("count").toInt() != rows) {
        state.SkipWithError("the list isn't whole");
        return;
    }
    const double end = view->property("contentHeight").toDouble() - view->height();
    double at = 0, worst = 0;
    for (auto _ : state) {
        const double before = ProcessorTime();
        at = at + 40 > end ? 0 : at + 40;
        view->setProperty("contentY", at);
        QCoreApplication::processEvents();
        benchmark::DoNotOptimize(app.shell->window.grabWindow());
        worst = std::max(worst, ProcessorTime() - before);
    }
    state.counters["worst_ms"] = worst;
    state.counters["peak_MB"] = peakMegabytes();
}

void ScrollThreeHundredCards(benchmark::State& state)
{
    App app;
    app.start("/main_screen");
    app.shell->context.isLoggedIn = [] { return true; };
    app.shell->router->open("/gallery_list_screen");
    app.advance(1000);
    auto& list = dynamic_cast<portal::ListLogicBase&>(*app.shell->router->top()->logic());
    for (int more = 0; more < 2; ++more) {
        list.loadMore();
        app.advance(500);
    }
    scroll(state, app, "list", 300);
}
BENCHMARK(ScrollThreeHundredCards)->Unit(benchmark::kMillisecond);

// A third of them with a light that passes over them, on a picture that moves.
void ScrollTheHall(benchmark::State& state)
{
    QFile moving(":/qt/qml/portal/assets/images/medal/game/title1/2.gif");
    const QByteArray picture = moving.open(QFile::ReadOnly) ? moving.readAll() : QByteArray();
    QByteArray games = "[";
    for (int i = 1; i <= 300; ++i)
        games +=
            QString(
                "%1{\"id\": %2, \"groupId\": %2, \"groupName\": \"浮灯 %2\", \"gameName\": \"灯河\", \"isNew\": %3, "
                "\"advertSynopsis\": \"夜里放灯，白天赶集\", \"showTime\": \"2024-05-01 1%4:00:00\", "
                "\"gameInfoTypeId\": 23, \"retroUrl\": \"1\", \"isSupportCloud\": 1, "
                "\"propAddress\": \"%5\"}")
                .arg(i > 1 ? "," : "")
                .arg(i)
                .arg(i % 3 ? 0 : 1)
                .arg(i / 50)
                .arg(i % 3 ? "" : QString("http://files.test/%1.gif").arg(i))
                .toUtf8();
    App app;
    for (int i = 3; i <= 300; i += 3)
        app.pictures[QString("http://files.test/%1.gif").arg(i)] = picture;
    app.backend->replies["/smallTarget/gameZone/ad/todayOpenAreaPage"] =
        R"({"code": 0, "status": true, "entity": )" + games + "]}";
    app.start("/main_screen");
    portal::router().show("games/OpenServerPage.qml", std::make_shared<portal::OpenCalendarLogic>());
    app.advance(1000);
    scroll(state, app, "list", 300);
}
BENCHMARK(ScrollTheHall)->Unit(benchmark::kMillisecond);

// One page of 300 rows.
void scrollRows(benchmark::State& state, const char* path, const char* row, const std::function<void()>& open)
{
    QByteArray rows;
    for (int i = 1; i <= 300; ++i)
        rows += (i > 1 ? "," : "") + QByteArray(row).replace("#", QByteArray::number(i));
    App app;
    app.backend->replies[path] = R"({"code": 0, "status": true, "entity": [)" + rows + "]}";
    app.start("/main_screen");
    app.shell->context.isLoggedIn = [] { return true; };
    open();
    app.advance(1000);
    scroll(state, app, "list", 300);
}

void ScrollMissions(benchmark::State& state)
{
    scrollRows(
        state, "/app/task/hall/list",
        R"({"id": #, "agentName": "浮灯·初渡版", "groupName": "浮灯", "serverId": 71, "serverName": "浮灯一区 #",
                   "rewardDetail": "10元优惠券", "rewardNumber": 50, "receivedRewardNumber": 7,
                   "taskExplain": "在晚汀野捉十只扑灯蛾", "labelName": ["复古", "三职业"]})",
        [] { portal::router().show("points/MissionLobbyPage.qml", std::make_shared<portal::MissionLobbyLogic>()); });
}
BENCHMARK(ScrollMissions)->Unit(benchmark::kMillisecond);

void ScrollComments(benchmark::State& state)
{
    scrollRows(
        state, "/smallTarget/app/gameVersionComment/allVersionCommentsList",
        R"({"id": #, "nickName": "小棠 #", "content": "桥头的灯又亮了。夜里在灯河边走一走，听闻先生说书，再去晚汀野捉扑灯蛾。",
                   "score": 4.5, "scoreCode": 5, "likeNumber": #, "versionName": "浮灯·初渡版", "versionId": 101,
                   "contentTimeStr": "昨天", "gameLengthStr": "3小时"})",
        [] { portal::router().open("/user_comment_list_screen"); });
}
BENCHMARK(ScrollComments)->Unit(benchmark::kMillisecond);

void ScrollFollowedGames(benchmark::State& state)
{
    scrollRows(
        state, "/smallTarget/collectionList",
        R"({"id": #, "groupId": #, "groupName": "浮灯 #", "mainAgentId": 5, "oemUrl": "http://files.test/mobile/l.xml",
                   "gmtModify": "2024-05-01 10:00:00", "templateNames": ["复古", "三职业"]})",
        [] { portal::router().open("collection_list_screen"); });
}
BENCHMARK(ScrollFollowedGames)->Unit(benchmark::kMillisecond);

portal::AgentEntry agentWith(App& app, int servers)
{
    QString list = "<l><config><groupid>11</groupid></config><groups><group id=\"1\"><name>浮灯</name></group></groups>"
                   "<serverlistv2>";
    for (int i = 1; i <= servers; ++i)
        list += QString("<server id=\"%1\" realareaid=\"%1\" ip=\"1\" groupid=\"1\" starttime=\"2024-05-01 10:00:00\">"
                        "浮灯%1区</server>")
                    .arg(i);
    app.settings.set("serverListKey", "key");
    app.backend->replies["http://files.test/mobile/list.xml"] = (list + "</serverlistv2></l>").toUtf8();
    portal::AgentEntry entry;
    entry.agentId = 5;
    entry.groupId = 11;
    entry.groupName = "浮灯·初渡版";
    entry.oemUrl = "http://files.test/mobile/list.xml";
    entry.source = portal::PageSource::ADS_ITEM;
    return entry;
}

void ScrollThreeThousandServers(benchmark::State& state)
{
    App app;
    const portal::AgentEntry entry = agentWith(app, 3000);
    app.start("/main_screen");
    portal::openAgent(entry);
    app.advance(1000);
    scroll(state, app, "servers", 3000);
}
BENCHMARK(ScrollThreeThousandServers)->Unit(benchmark::kMillisecond);

// What opening a page costs: until its first picture, and until it has moved in. The fastest of many, since others use
// the processor too.
struct Opening {
    double first = 1e9, whole = 1e9;
};

Opening timeToOpen(App& app, const std::function<void()>& open)
{
    constexpr int times = 25, moveMs = 320, frameMs = 16;
    Opening best;
    for (int i = 0; i < times; ++i) {
        const double before = ProcessorTime();
        open();
        QCoreApplication::processEvents();
        benchmark::DoNotOptimize(app.shell->window.grabWindow());
        best.first = std::min(best.first, ProcessorTime() - before);
        for (int passed = 0; passed < moveMs; passed += frameMs) {
            app.advance(frameMs);
            benchmark::DoNotOptimize(app.shell->window.grabWindow());
        }
        best.whole = std::min(best.whole, ProcessorTime() - before);
        portal::router().top()->close();
        app.advance(400); // it slides out and goes
    }
    return best;
}

void judgeOpenings()
{
    App app;
    const portal::AgentEntry agent = agentWith(app, 40);
    app.backend->onRequest = [&](const portal::HttpRequest& request) { // a failure would take time of its own
        app.backend->replies.try_emplace(request.path, R"({"code": 0, "status": true})");
    };
    app.start("/main_screen");
    const auto show = [](const char* page, const std::shared_ptr<portal::PageLogic>& logic) {
        portal::router().show(page, logic);
    };
    const auto openChat = [&] { show("service/QuestionChatPage.qml", std::make_shared<portal::QuestionLogic>()); };
    const Opening empty = timeToOpen(app, [&] { show("app/views/Page.qml", std::make_shared<portal::PageLogic>()); });
    const auto judge = [](const char* name, const Opening& opening, const Opening& against, double atMost) {
        const double ratio = opening.first / against.first;
        fmt::print(
            "{} {} opens in {:.2f} times the time of an empty one (at most {}): {:.1f} ms, and {:.2f} times until it "
            "stands\n",
            ratio <= atMost ? "good  " : "MISSED", name, ratio, atMost, opening.first, opening.whole / against.whole);
    };
    for (const char* form : {"/login_screen", "/register_screen", "/reset_pwd_screen"})
        judge(form, timeToOpen(app, [&] { portal::router().open(form); }), empty, 2);
    judge("the agent page", timeToOpen(app, [&] { portal::openAgent(agent); }), empty, 3);

    const Opening emptyChat = timeToOpen(app, openChat);
    openChat();
    app.advance(400);
    auto& chat = dynamic_cast<portal::QuestionLogic&>(*portal::router().top()->logic());
    while (chat.entries().size() < 100) {
        chat.askCategory(1 + int(chat.entries().size()) % 3);
        app.advance(200);
    }
    portal::router().top()->close();
    app.advance(400);
    judge("a chat of 100 entries", timeToOpen(app, openChat), emptyChat, 3);
}

double processorSeconds()
{
    return double(std::clock()) / CLOCKS_PER_SEC;
}

// Fifty events in each answer, one answer every six seconds.
void watchADeviceForAnHour()
{
    App app;
    const auto good = [](const QByteArray& entity) {
        return R"({"code": 0, "status": true, "entity": )" + entity + "}";
    };
    app.backend->replies["/qvxApp/space/getById?spaceInfoId=801"] =
        good(R"({"spaceStatus": 1, "expireTime": "2030-01-01 10:00:00", "onHookStartTime": "2024-05-01 10:00:00"})");
    qint64 last = 1'700'000'000'000;
    app.backend->onRequest = [&](const portal::HttpRequest& request) {
        if (!request.path.contains("layer"))
            return;
        QByteArray events;
        for (int i = 0; i < 50; ++i)
            events += QString("%1{\"primaryKey\": %2, \"eventType\": 3, \"eventDesc\": \"在晚汀野打倒了泥壳蟹\", "
                              "\"time\": \"2024-05-01 10:00:00\"}")
                          .arg(i ? "," : "")
                          .arg(++last)
                          .toUtf8();
        app.backend->replies[request.path] =
            good(R"({"map": "晚汀野", "x": 3, "y": 4, "eventList": [)" + events + "]}");
    };
    app.start("/main_screen");
    app.shell->context.isLoggedIn = [] { return true; };
    app.shell->router->open("/cloud_hang_device_detail_page", {.arguments = {{"id", 801}, {"serverId", 71}}});
    app.advance(1000);
    const double before = processorSeconds(), memory = peakMegabytes();
    for (int second = 0; second < 3600; ++second) {
        app.shell->context.clock.advance(1000);
        app.settle();
        app.shell->window.grabWindow();
    }
    const double used = processorSeconds() - before, grown = peakMegabytes() - memory;
    fmt::print(
        "{} an hour of a device's feed takes {:.1f} s of the processor (at most 100) and {:.0f} MB more memory\n",
        used <= 100 && grown < 20 ? "good  " : "MISSED", used, grown);
}

} // namespace

int main(int argc, char** argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    qputenv("QT_QUICK_BACKEND", "software");
    QGuiApplication program(argc, argv);
    judgeOpenings();
    watchADeviceForAnHour();
    return RunWithRatios(argc, argv, {});
}

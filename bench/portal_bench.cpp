// Scrolling the portal's longest lists, where a frame has 16.7 ms, opening pages, and an hour of a cloud device's feed.
// The processor draws here alone, without a graphics card.
#include "bench/ratio.h"
#include "portal/app/core/list_logic.h"
#include "portal/games/agent_detail.h"
#include "portal/games/open_servers.h"
#include "portal/login/login_logic.h"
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
        QElapsedTimer frame;
        frame.start();
        at = at + 40 > end ? 0 : at + 40;
        view->setProperty("contentY", at);
        QCoreApplication::processEvents();
        benchmark::DoNotOptimize(app.shell->window.grabWindow());
        worst = std::max(worst, double(frame.nsecsElapsed()) / 1e6);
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

// A third of them with a light that passes over them.
void ScrollTheHall(benchmark::State& state)
{
    QByteArray games = "[";
    for (int i = 1; i <= 300; ++i)
        games +=
            QString(
                "%1{\"id\": %2, \"groupId\": %2, \"groupName\": \"浮灯 %2\", \"gameName\": \"灯河\", \"isNew\": %3, "
                "\"advertSynopsis\": \"夜里放灯，白天赶集\", \"showTime\": \"2024-05-01 1%4:00:00\", "
                "\"gameInfoTypeId\": 23, \"retroUrl\": \"1\", \"isSupportCloud\": 1}")
                .arg(i > 1 ? "," : "")
                .arg(i)
                .arg(i % 3 ? 0 : 1)
                .arg(i / 50)
                .toUtf8();
    App app;
    app.backend->replies["/smallTarget/gameZone/ad/todayOpenAreaPage"] =
        R"({"code": 0, "status": true, "entity": )" + games + "]}";
    app.start("/main_screen");
    portal::router().show("games/OpenServerPage.qml", std::make_shared<portal::OpenCalendarLogic>());
    app.advance(1000);
    scroll(state, app, "list", 300);
}
BENCHMARK(ScrollTheHall)->Unit(benchmark::kMillisecond);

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

// From the push to the first picture.
void OpenPage(benchmark::State& state, App& app, const char* page, const std::shared_ptr<portal::PageLogic>& logic)
{
    for (auto _ : state) {
        portal::router().show(page, logic);
        QCoreApplication::processEvents();
        benchmark::DoNotOptimize(portal::router().top()->item()->window()->grabWindow());
        state.PauseTiming();
        portal::router().top()->close();
        app.advance(400); // it slides out and goes
        state.ResumeTiming();
    }
}

void OpenEmptyPage(benchmark::State& state)
{
    App app;
    app.start("/main_screen");
    OpenPage(state, app, "app/views/Page.qml", std::make_shared<portal::PageLogic>());
}
BENCHMARK(OpenEmptyPage)->Unit(benchmark::kMillisecond);

void OpenLoginPage(benchmark::State& state)
{
    App app;
    app.start("/main_screen");
    OpenPage(state, app, "login/LoginPage.qml", std::make_shared<portal::LoginLogic>(portal::Arguments{}));
}
BENCHMARK(OpenLoginPage)->Unit(benchmark::kMillisecond);

void OpenAgentPage(benchmark::State& state)
{
    App app;
    const portal::AgentEntry entry = agentWith(app, 40);
    app.start("/main_screen");
    OpenPage(state, app, "games/AgentDetailPage.qml", std::make_shared<portal::AgentDetailLogic>(entry));
}
BENCHMARK(OpenAgentPage)->Unit(benchmark::kMillisecond);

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
    watchADeviceForAnHour();
    return RunWithRatios(argc, argv, {{"OpenLoginPage", "OpenEmptyPage", 2}, {"OpenAgentPage", "OpenEmptyPage", 3}});
}

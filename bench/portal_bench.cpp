// Scrolling the portal's longest lists, where a frame has 16.7 ms, and opening pages. The processor draws here alone,
// without a graphics card.
#include "bench/ratio.h"
#include "portal/app/core/list_logic.h"
#include "portal/login/login_logic.h"
#include "portal/testing/app_test.h"

#include <QGuiApplication>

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
    QQuickItem* view = app.item("list");
    if (view->property("count").toInt() != 300)
        state.SkipWithError("the list isn't whole");
    const double end = view->property("contentHeight").toDouble() - view->height();
    double at = 0, worst = 0;
    for (auto _ : state) {
        QElapsedTimer frame;
        frame.start();
        at = at + 40 > end ? 0 : at + 40; // a fast flick: 2400 points a second
        view->setProperty("contentY", at);
        QCoreApplication::processEvents();
        benchmark::DoNotOptimize(app.shell->window.grabWindow());
        worst = std::max(worst, double(frame.nsecsElapsed()) / 1e6);
    }
    state.counters["worst_ms"] = worst;
    state.counters["peak_MB"] = peakMegabytes();
}
BENCHMARK(ScrollThreeHundredCards)->Unit(benchmark::kMillisecond);

// From the push to the first picture.
void OpenPage(benchmark::State& state, const char* page, const std::shared_ptr<portal::PageLogic>& logic)
{
    for (auto _ : state) {
        portal::router().show(page, logic);
        QCoreApplication::processEvents();
        benchmark::DoNotOptimize(portal::router().top()->item()->window()->grabWindow());
        state.PauseTiming();
        portal::router().top()->close();
        QCoreApplication::processEvents();
        state.ResumeTiming();
    }
}

void OpenEmptyPage(benchmark::State& state)
{
    App app;
    app.start("/main_screen");
    OpenPage(state, "app/views/Page.qml", std::make_shared<portal::PageLogic>());
}
BENCHMARK(OpenEmptyPage)->Unit(benchmark::kMillisecond);

void OpenLoginPage(benchmark::State& state)
{
    App app;
    app.start("/main_screen");
    OpenPage(state, "login/LoginPage.qml", std::make_shared<portal::LoginLogic>(portal::Arguments{}));
}
BENCHMARK(OpenLoginPage)->Unit(benchmark::kMillisecond);

} // namespace

int main(int argc, char** argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    qputenv("QT_QUICK_BACKEND", "software");
    QGuiApplication program(argc, argv);
    return RunWithRatios(argc, argv, {{"OpenLoginPage", "OpenEmptyPage", 2}});
}

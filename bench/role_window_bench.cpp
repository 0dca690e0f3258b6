// What it costs to open the role window with its seven pages, beside as many plain windows.
// Its layouts are those of the sample content, which must be there (tools/content).
#include "bench/desktop.h"
#include "bench/own_folder.h"
#include "bench/ratio.h"
#include "common/cipher_keys.h"
#include "game/gui/gui_form_manager.h"
#include "game/roles/testing/test_town.h"
#include "game/windows/role/role_gui.h"

namespace {

struct Desktop {
    Desktop()
    {
        UIManager::The().Open();
        Pass();
    }
    ~Desktop() { UIManager::The().LifeCycle::Release(); }
    static void Pass()
    {
        TimerManager::Instance().g_curTime += 40;
        TimerManager::Instance().RDAddFrameCount();
        UIManager::The().UpDatedataM();
        UIManager::The().RenderM();
        engine::World::The().Frame();
    }

    TestTown town;
};

// Opened, and drawn for the first time; closing isn't measured.
template <class Open>
void MeasureOpening(benchmark::State& state, Open open)
{
    const Desktop desktop;
    int count = 0;
    for (auto _ : state) {
        RDWndBase* const window = open();
        Desktop::Pass();
        state.PauseTiming();
        count = CountWindows(*window);
        window->CloseM();
        Desktop::Pass();
        state.ResumeTiming();
    }
    state.counters["windows"] = count;
}

void RoleWindow(benchmark::State& state)
{
    MeasureOpening(state, [] { return new RoleGUI("RoleGUI"); });
}
BENCHMARK(RoleWindow)->Unit(benchmark::kMicrosecond);

void PlainWindows(benchmark::State& state)
{
    int count = 0;
    {
        const Desktop desktop;
        count = CountWindows(*new RoleGUI("RoleGUI"));
    }
    MeasureOpening(state, [count] {
        auto* const frame = new RDWndBase("frame", UIManager::The().GetDeskTopM());
        for (int i = 1; i < count; ++i)
            (new RDWndBase("window" + std::to_string(i), frame))->SetSizeM(40, 20);
        return frame;
    });
}
BENCHMARK(PlainWindows)->Unit(benchmark::kMicrosecond);

} // namespace

int main(int argc, char** argv)
{
    const OwnFolder folder; // the town writes there
    if (!FindSampleContent(folder.path))
        return 1;
    PrepareDesktop();
    return RunWithRatios(argc, argv, {{"RoleWindow", "PlainWindows", 3}});
}

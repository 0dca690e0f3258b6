// What a pass over an open list costs, however long it is, and that idle lists, trees and choices cost no memory.
#include "bench/allocations.h"
#include "bench/ratio.h"
#include "engine/core/clock.h"
#include "engine/core/device.h"
#include "engine/core/world.h"
#include "engine/ui/canvas.h"
#include "game/base/timer_manager.h"
#include "game/gui/app_delegate.h"
#include "game/gui/controls/wnd_combo_box.h"
#include "game/gui/controls/wnd_tree.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/index/font_config.h"

#include <benchmark/benchmark.h>

namespace {

template <class Make>
void PassOver(benchmark::State& state, Make make)
{
    UIManager windows;
    windows.Open();
    make(*windows.GetDeskTopM());
    const auto pass = [&] {
        TimerManager::Instance().g_curTime += 40;
        TimerManager::Instance().RDAddFrameCount();
        windows.UpDatedataM();
        windows.RenderM();
    };
    for (int i = 0; i < 12; ++i)
        pass();
    engine::World::The().Frame();
    auto* canvas = windows.GetDeskTopM()->transform->Owner().Get<engine::ui::Canvas>();
    canvas->counts = {};
    const AllocationCount before;
    for (auto _ : state)
        pass();
    state.counters["allocations"] = double(before.Since()) / double(state.iterations());
    engine::World::The().Frame();
    state.counters["meshes"] = canvas->counts.meshes;
}

void PassOverList(benchmark::State& state)
{
    PassOver(state, [&](RDWndBase& desktop) {
        auto* list = new RDWndListBox("List", &desktop, 0, 0, 400, 600);
        list->SetColumnNum(3);
        for (int64_t i = 0; i < state.range(0) * 3; ++i)
            list->ListAddString("第 " + std::to_string(i) + " 格");
    });
}
BENCHMARK(PassOverList)->ArgName("rows")->Arg(100)->Arg(10000)->Unit(benchmark::kMicrosecond);

void PassOverIdleTree(benchmark::State& state)
{
    PassOver(state, [](RDWndBase& desktop) {
        auto* tree = new RDWndTree("Tree", 0, 0, 400, 600, &desktop);
        for (int i = 0; i < 1000; ++i)
            tree->GetRoot()->AddChild(
                RDWndTree::CreateTreeItem(std::to_string(i), "", "", "一处地方", "几句话", true, ""));
        tree->GetRoot()->SetAllStatus(tree_open);
    });
}
BENCHMARK(PassOverIdleTree)->Unit(benchmark::kMicrosecond);

void PassOverIdleChoices(benchmark::State& state)
{
    PassOver(state, [](RDWndBase& desktop) {
        for (int i = 0; i < 100; ++i) {
            auto* box =
                new RDWndComboBox("Box" + std::to_string(i), &desktop, 0, i % 10 * 120, i / 10 * 40, 100, 30, 90);
            for (uint32_t id = 0; id < 5; ++id)
                box->AddString("一种选择", id);
            box->SetCurSelect(1);
        }
    });
}
BENCHMARK(PassOverIdleChoices)->Unit(benchmark::kMicrosecond);

} // namespace

int main(int argc, char** argv)
{
    engine::Clock::SetStep(16);
    engine::Screen::Report({1280, 720}, {1280, 720}, 96);
    AppDelegate::Init();
    FontInfo font;
    font.FontUseName = "system";
    font.FontWidth = 20;
    font.FontHeight = 24;
    FontCfgDataPool::Instance().Add("system", font);
    return RunWithRatios(argc, argv, {{"PassOverList/rows:10000", "PassOverList/rows:100", 1.3}},
                         {{"PassOverList/rows:10000", 0}, {"PassOverIdleTree", 0}, {"PassOverIdleChoices", 0}});
}

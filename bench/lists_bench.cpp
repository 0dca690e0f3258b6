// What a pass over an open list costs, however long it is, and that idle lists, trees and choices cost no memory.
#include "bench/desktop.h"
#include "bench/ratio.h"
#include "game/gui/controls/wnd_combo_box.h"
#include "game/gui/controls/wnd_tree.h"

#include <benchmark/benchmark.h>

namespace {

void PassOverList(benchmark::State& state)
{
    MeasurePasses(state, [&](RDWndBase& desktop) {
        auto* list = new RDWndListBox("List", &desktop, 0, 0, 400, 600);
        list->SetColumnNum(3);
        for (int64_t i = 0; i < state.range(0) * 3; ++i)
            list->ListAddString("第 " + std::to_string(i) + " 格");
    });
}
BENCHMARK(PassOverList)->ArgName("rows")->Arg(100)->Arg(10000)->Unit(benchmark::kMicrosecond);

void PassOverIdleTree(benchmark::State& state)
{
    MeasurePasses(state, [](RDWndBase& desktop) {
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
    MeasurePasses(state, [](RDWndBase& desktop) {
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
    PrepareDesktop();
    return RunWithRatios(argc, argv, {{"PassOverList/rows:10000", "PassOverList/rows:100", 1.3}},
                         {{"PassOverList/rows:10000", 0}, {"PassOverIdleTree", 0}, {"PassOverIdleChoices", 0}});
}

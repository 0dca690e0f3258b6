// What windows without news cost: the two passes of each frame, against a plain walk over as many objects.
#include "bench/allocations.h"
#include "bench/ratio.h"
#include "engine/core/clock.h"
#include "engine/core/device.h"
#include "engine/core/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "game/base/timer_manager.h"
#include "game/gui/app_delegate.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"

#include <benchmark/benchmark.h>

namespace {

constexpr int kWindows = 2000;

// Dialogs with twenty windows each, every one with a picture.
struct Desktop {
    explicit Desktop(int count)
    {
        manager.Open();
        desktop = manager.GetDeskTopM();
        RDWndBase* dialog = nullptr;
        for (int i = 0; i < count; ++i) {
            dialog = i % 20 == 0 ? Add(*desktop, i, 300, 200) : dialog;
            if (i % 20 != 0)
                Add(*dialog, i, 40, 20);
        }
        for (int i = 0; i < 6; ++i)
            Pass();
        for (RDWndBase* window : windows)
            window->ComponentTransform->Owner().Add<engine::ui::Image>();
        engine::World::The().Frame();
        canvas = desktop->transform->Owner().Get<engine::ui::Canvas>();
        canvas->counts = {};
    }

    RDWndBase* Add(RDWndBase& parent, int i, int width, int height)
    {
        auto* window = new RDWndBase("window" + std::to_string(i), &parent);
        window->SetPosM(i % 20 * 30, i / 20 % 20 * 20);
        window->SetSizeM(width, height);
        windows.push_back(window);
        return window;
    }

    void Pass()
    {
        TimerManager::Instance().RDAddFrameCount();
        desktop->UpDatedataM();
        desktop->RenderM();
    }

    UIManager manager;
    RDWndBase* desktop;
    engine::ui::Canvas* canvas;
    std::vector<RDWndBase*> windows;
};

void PassOverIdleWindows(benchmark::State& state)
{
    Desktop desktop(int(state.range(0)));
    const AllocationCount before;
    for (auto _ : state)
        desktop.Pass();
    state.counters["allocations"] = double(before.Since()) / double(state.iterations());
    engine::World::The().Frame();
    state.counters["meshes"] = desktop.canvas->counts.meshes;
    state.counters["boxes"] = desktop.canvas->counts.placedBoxes;
}

struct Plain {
    virtual ~Plain() = default;
    virtual void Update() = 0;
    virtual void Draw() = 0;
    int updates = 0, drawings = 0;
};
// Two kinds, so that the compiler really makes the calls.
template <int Kind>
struct PlainOf : Plain {
    void Update() override { updates += Kind; }
    void Draw() override { drawings += Kind; }
};

void PlainWalk(benchmark::State& state)
{
    std::vector<std::unique_ptr<Plain>> objects;
    for (int i = 0; i < kWindows; ++i)
        if (i % 20 == 0)
            objects.push_back(std::make_unique<PlainOf<1>>());
        else
            objects.push_back(std::make_unique<PlainOf<2>>());
    for (auto _ : state) {
        for (const std::unique_ptr<Plain>& object : objects)
            object->Update();
        for (const std::unique_ptr<Plain>& object : objects)
            object->Draw();
        benchmark::ClobberMemory();
    }
}

BENCHMARK(PassOverIdleWindows)->Arg(500)->Arg(kWindows);
BENCHMARK(PlainWalk);

} // namespace

int main(int argc, char** argv)
{
    engine::Clock::SetStep(16);
    engine::Screen::Report({1280, 720}, {1280, 720}, 96);
    AppDelegate::Init();
    // Three times the plain calls, and up to five on a busy machine, which slows those less.
    // In step with their number, but for the first cache: the marks of 500 windows just fit in.
    return RunWithRatios(
        argc, argv,
        {{"PassOverIdleWindows/2000", "PlainWalk", 6}, {"PassOverIdleWindows/2000", "PassOverIdleWindows/500", 5}},
        {{"PassOverIdleWindows/2000", 0}});
}

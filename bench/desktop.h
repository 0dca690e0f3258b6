// A desktop to measure windows on.
#pragma once

#include "bench/allocations.h"
#include "engine/core/clock.h"
#include "engine/core/device.h"
#include "engine/core/world.h"
#include "engine/ui/canvas.h"
#include "game/base/timer_manager.h"
#include "game/gui/app_delegate.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/testing/system_font.h"
#include "game/gui/ui_manager.h"

#include <benchmark/benchmark.h>

// A screen and a font. Comes first in main.
inline void PrepareDesktop()
{
    engine::Clock::SetStep(16);
    engine::Screen::Report({1280, 720}, {1280, 720}, 96);
    AppDelegate::Init();
    KnowSystemFont();
}

// Measures the passes over the windows that `make` puts on the desktop, once they have settled.
template <class Make>
void MeasurePasses(benchmark::State& state, Make make)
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

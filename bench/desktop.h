// A desktop to measure windows on.
#pragma once

#include "bench/allocations.h"
#include "common/cipher_keys.h"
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
#include <fmt/format.h>

#include <filesystem>

// A screen and a font. Comes first in main.
inline void PrepareDesktop()
{
    engine::Clock::SetStep(16);
    engine::Screen::Report({1280, 720}, {1280, 720}, 96);
    AppDelegate::Init();
    KnowSystemFont();
}

// Where the game finds the sample content, which must be there (tools/content). With `copy` it works on a copy in that
// folder, which may be written to. False, with the reason, when something is missing.
inline bool FindSampleContent(const std::filesystem::path& copy = {})
{
    const auto content = std::filesystem::canonical("/proc/self/exe").parent_path().parent_path() / "content";
    if (!copy.empty()) {
        std::filesystem::remove_all(copy);
        std::filesystem::copy(content / "data", copy, std::filesystem::copy_options::recursive);
    }
    engine::Folders::Set((content / "package").string(), (copy.empty() ? content / "data" : copy).string());
    const std::string error = common::CipherKeys::Load("sample/content/settings/ciphers.cfg");
    if (!error.empty())
        fmt::print("run it from the checkout's folder: {}\n", error);
    return error.empty();
}

inline int CountWindows(const RDWndBase& window)
{
    int count = 1;
    window.ForEachChild([&](const RDWndBase& child) { count += CountWindows(child); });
    return count;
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

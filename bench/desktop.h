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
#include <string>

// A screen and a font. Comes first in main.
inline void PrepareDesktop()
{
    engine::Clock::SetStep(16);
    engine::Screen::Report({1280, 720}, {1280, 720}, 96);
    AppDelegate::Init();
    KnowSystemFont();
}

// The windows of the sample content (tools/content), in a folder of the program's own. False, with a word why, when
// they can't be read.
class SampleContent {
public:
    explicit SampleContent(const std::string& name) : m_data(std::filesystem::temp_directory_path() / name)
    {
        const auto content = std::filesystem::canonical("/proc/self/exe").parent_path().parent_path() / "content";
        std::filesystem::remove_all(m_data);
        std::filesystem::copy(content / "data", m_data, std::filesystem::copy_options::recursive);
        engine::Folders::Set((content / "package").string(), m_data.string());
        m_error = common::CipherKeys::Load("sample/content/settings/ciphers.cfg");
        if (!m_error.empty())
            fmt::print("run it from the checkout's folder: {}\n", m_error);
    }
    ~SampleContent() { std::filesystem::remove_all(m_data); }
    explicit operator bool() const { return m_error.empty(); }

private:
    const std::filesystem::path m_data;
    std::string m_error;
};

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

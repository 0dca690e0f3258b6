// What an interface of many windows costs in a frame.
#include "bench/allocations.h"
#include "bench/ratio.h"
#include "engine/core/clock.h"
#include "engine/core/device.h"
#include "engine/core/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

#include <benchmark/benchmark.h>

namespace {

using namespace engine;

// 5,000 boxes with pictures and captions, as rows of a bag, a shop and their buttons have them.
struct Interface {
    static constexpr int kWindows = 1250;

    Interface()
    {
        Screen::Report({1280, 720}, {1280, 720}, 96);
        ui::Box& root = ui::Create("canvas");
        canvas = root.Owner().Add<ui::Canvas>();
        const std::shared_ptr<Sprite> picture = Sprite::FromTexture(Texture::Create("icons", Picture({64, 64})));
        for (int i = 0; i < kWindows; ++i) {
            ui::Box& window = ui::Create("window", &root);
            window.SetPosition({float(i % 25) * 51, -float(i / 25) * 14.4f});
            window.SetSize({48, 14});
            windows.push_back(&window);
            for (const float x : {1.f, 34.f}) {
                ui::Box& box = ui::Create("icon", &window);
                box.SetPosition({x, -1});
                box.SetSize({12, 12});
                box.Owner().Add<ui::Image>()->SetPicture(picture);
            }
            ui::Box& caption = ui::Create("caption", &window);
            caption.SetPosition({1, 0});
            caption.SetSize({46, 14});
            auto& text = *caption.Owner().Add<ui::Text>();
            text.SetFontSize(10);
            text.SetString(fmt::format("物品{}", i));
            texts.push_back(&text);
        }
        World::The().Frame();
        World::The().Frame();
        canvas->counts = {};
    }
    ~Interface() { World::End(); }

    void Report(benchmark::State& state, const AllocationCount& before) const
    {
        const double frames = double(state.iterations());
        state.counters["allocations"] = double(before.Since()) / frames;
        state.counters["meshes"] = canvas->counts.meshes / frames;
        state.counters["boxes"] = canvas->counts.placedBoxes / frames;
    }

    ui::Canvas* canvas;
    std::vector<ui::Box*> windows;
    std::vector<ui::Text*> texts;
};

void FrameWithoutInterface(benchmark::State& state)
{
    for (auto _ : state)
        World::The().Frame();
    World::End();
}

void FrameOfIdleInterface(benchmark::State& state)
{
    const Interface interface;
    const AllocationCount before;
    for (auto _ : state)
        World::The().Frame();
    interface.Report(state, before);
}

// What a moved box can't avoid: the whole picture's corners go to the driver again.
void MoveVertices(benchmark::State& state)
{
    std::vector<Vertex> from(Interface::kWindows * (2 + 5) * 4), to(from.size());
    for (auto _ : state) {
        for (size_t i = 0; i < from.size(); ++i) {
            to[i] = from[i];
            to[i].position = from[i].position * 2.f + glm::vec2(float(i), 1);
        }
        benchmark::DoNotOptimize(to.data());
        benchmark::ClobberMemory();
    }
}

void MoveOneWindow(benchmark::State& state)
{
    const Interface interface;
    float x = 0;
    const AllocationCount before;
    for (auto _ : state) {
        interface.windows[300]->SetPosition({x = x > 500 ? 0 : x + 1, -100});
        World::The().Frame();
    }
    interface.Report(state, before);
}

void OpenAndCloseOneWindow(benchmark::State& state)
{
    const Interface interface;
    const AllocationCount before;
    for (auto _ : state) {
        GameObject& window = interface.windows[300]->Owner();
        window.SetActive(!window.IsActive());
        World::The().Frame();
    }
    interface.Report(state, before);
}

void ChangeAllTexts(benchmark::State& state)
{
    const Interface interface;
    int round = 0;
    const AllocationCount before;
    for (auto _ : state) {
        ++round;
        for (ui::Text* text : interface.texts)
            text->SetString(round % 2 ? "物品甲乙" : "物品丙丁");
        World::The().Frame();
    }
    interface.Report(state, before);
}

// Boxes are read before each write, thousands of times a frame.
void CompareAndWriteEqualPlaces(benchmark::State& state)
{
    const Interface interface;
    for (auto _ : state)
        for (ui::Box* window : interface.windows)
            window->SetPosition(window->Position());
}

BENCHMARK(FrameWithoutInterface);
BENCHMARK(FrameOfIdleInterface);
BENCHMARK(MoveVertices);
BENCHMARK(MoveOneWindow);
BENCHMARK(OpenAndCloseOneWindow);
BENCHMARK(ChangeAllTexts);
BENCHMARK(CompareAndWriteEqualPlaces);

} // namespace

int main(int argc, char** argv)
{
    Clock::SetStep(16);
    {
        const Interface interface;
        const DrawCounts drawn = interface.canvas->DrawnCounts();
        fmt::print("{} parts go out in {} draw calls\n", drawn.items, drawn.drawCalls);
    }
    return RunWithRatios(argc, argv,
                         {{"FrameOfIdleInterface", "FrameWithoutInterface", 3},
                          {"MoveOneWindow", "MoveVertices", 30},
                          {"OpenAndCloseOneWindow", "MoveVertices", 30}},
                         {{"FrameOfIdleInterface", 0}, {"MoveOneWindow", 0}});
}

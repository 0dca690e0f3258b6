// What drawing costs beside what it must do.
#include "bench/allocations.h"
#include "bench/ratio.h"
#include "engine/gfx/draw_list.h"
#include "engine/gfx/font.h"
#include "engine/gfx/surface.h"

#include <benchmark/benchmark.h>

namespace {

using namespace engine;

std::string Characters500()
{
    std::string text;
    for (int i = 0; i < 50; ++i)
        text += "剑侠 Quest国家";
    return text;
}

// The least that measuring can be: decode, look up, add.
void DecodeAndSumATable(benchmark::State& state)
{
    const std::string text = Characters500();
    std::vector<uint16_t> table(0x10000, 10);
    for (auto _ : state) {
        int width = 0;
        for (size_t i = 0; i < text.size();) {
            uint32_t character = uint8_t(text[i++]);
            if (character >= 0xe0) {
                character = (character & 0xf) << 12 | (text[i] & 0x3fu) << 6 | (text[i + 1] & 0x3fu);
                i += 2;
            }
            width += table[character];
        }
        benchmark::DoNotOptimize(width);
    }
}

void MeasureText(benchmark::State& state)
{
    const std::string text = Characters500();
    FontSize& size = Font::Default()->At(20);
    size.Width(text);
    const AllocationCount before;
    for (auto _ : state)
        benchmark::DoNotOptimize(size.Width(text));
    state.counters["allocations"] = double(before.Since()) / double(state.iterations());
}

constexpr int kCount = 5000;

struct Boxes {
    Mesh mesh;
    DrawList list;
    Boxes() { mesh.AddQuad({0, 0}, {10, 10}, {0, 0}, {1, 1}, {255, 255, 255, 255}); }
    void Fill()
    {
        list.Begin({{0, 0}, {1280, 720}}, {1280, 720});
        for (int i = 0; i < kCount; ++i) {
            DrawItem item{&mesh};
            item.place[2] = {float(i % 100) * 12, float(i / 100) * 14};
            list.Add(item);
        }
    }
};

// The vertices have to be moved and written in any case.
void MoveVertices(benchmark::State& state)
{
    const Boxes boxes;
    std::vector<Vertex> vertices(kCount * 4);
    for (auto _ : state) {
        for (size_t i = 0; i < vertices.size(); ++i) {
            vertices[i] = boxes.mesh.Vertices()[i % 4];
            vertices[i].position += glm::vec2(float(i % 400), float(i / 400));
        }
        benchmark::DoNotOptimize(vertices.data());
    }
}

void FillList(benchmark::State& state)
{
    Boxes boxes;
    boxes.Fill();
    const AllocationCount before;
    for (auto _ : state)
        boxes.Fill();
    state.counters["allocations"] = double(before.Since()) / double(state.iterations());
    state.counters["draw calls"] = boxes.list.Counts().drawCalls;
}

void DrawAgain(benchmark::State& state)
{
    const std::unique_ptr<Surface> surface = Surface::Offscreen({1280, 720});
    Boxes boxes;
    boxes.Fill();
    boxes.list.Draw(surface->Buffer());
    DrawCounts counts;
    for (auto _ : state) {
        counts = boxes.list.Draw(surface->Buffer());
        surface->Present();
    }
    state.counters["draw calls"] = counts.drawCalls;
    state.counters["uploads"] = counts.uploads;
}

BENCHMARK(DecodeAndSumATable);
BENCHMARK(MeasureText);
BENCHMARK(MoveVertices);
BENCHMARK(FillList);
BENCHMARK(DrawAgain);

} // namespace

int main(int argc, char** argv)
{
    return RunWithRatios(argc, argv, {{"MeasureText", "DecodeAndSumATable", 5}, {"FillList", "MoveVertices", 10}},
                         {{"MeasureText", 0}, {"FillList", 1}});
}

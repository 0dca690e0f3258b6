// What the marks of a map cost when all of them have moved, and how long it takes to look at another map. The maps are
// those of the sample content, which must be there (tools/content).
#include "bench/desktop.h"
#include "bench/ratio.h"
#include "game/scene/map_data.h"
#include "game/windows/main/map_places.h"
#include "game/windows/main/map_view.h"

namespace {

constexpr int kMarks = 400;

engine::ui::Box& Host()
{
    auto* control = new RDWndBase("BigMapCtrl", UIManager::The().GetDeskTopM());
    control->SetSizeM(690, 520);
    for (int i = 0; i < 3; ++i) {
        UIManager::The().UpDatedataM();
        UIManager::The().RenderM();
    }
    return *control->transform;
}

void AllMarksAnew(benchmark::State& state)
{
    UIManager windows;
    windows.Open();
    MapView view;
    view.Create(Host());
    int step = 0;
    for (auto _ : state) {
        ++step;
        view.BeginMarks();
        for (int i = 0; i < kMarks; ++i)
            view.AddDot(view.PixelOf({(i + step) % 120, i % 100}) + RDPoint{i % 17, step % 50}, 2, 2,
                        RDColor(0xffff4040));
        view.EndMarks();
        engine::World::The().Frame();
    }
}
BENCHMARK(AllMarksAnew)->Unit(benchmark::kMicrosecond);

class ReadyQuads : public engine::ui::Graphic {
public:
    std::vector<glm::vec2> corners{size_t(kMarks)};
    using Graphic::MeshChanged;

protected:
    void FillMesh(engine::Mesh& mesh) override
    {
        const engine::Pixel colour{255, 64, 64, 255};
        for (const glm::vec2 at : corners) {
            const uint32_t first = uint32_t(mesh.VertexCount());
            for (const glm::vec2 way : {glm::vec2(0, 0), glm::vec2(0, -4), glm::vec2(4, -4), glm::vec2(4, 0)})
                mesh.Add({at + way, {0, 0}, colour});
            mesh.AddTriangle(first, first + 1, first + 2);
            mesh.AddTriangle(first + 2, first + 3, first);
        }
    }
};

void QuadsFromReadyPlaces(benchmark::State& state)
{
    UIManager windows;
    windows.Open();
    auto* quads = engine::ui::Create("Quads", &Host()).Owner().Add<ReadyQuads>();
    for (auto _ : state) {
        quads->MeshChanged();
        engine::World::The().Frame();
    }
}
BENCHMARK(QuadsFromReadyPlaces)->Unit(benchmark::kMicrosecond);

void AnotherMap(benchmark::State& state)
{
    for (auto _ : state) {
        MapLogicData tiles;
        float share = 1;
        MapData::ReadTiles("evening_field", tiles, share);
        tiles.ReverseTileZ();
        benchmark::DoNotOptimize(MapPlaces("evening_field"));
    }
}
BENCHMARK(AnotherMap)->Unit(benchmark::kMicrosecond);

} // namespace

int main(int argc, char** argv)
{
    if (!FindSampleContent())
        return 1;
    PrepareDesktop();
    return RunWithRatios(argc, argv, {{"AllMarksAnew", "QuadsFromReadyPlaces", 2}});
}

// What the main interface costs while nobody does anything, and when a fight sends more numbers than anybody can read.
// Its windows are those of the sample content, which must be there (tools/content).
#include "bench/desktop.h"
#include "bench/own_folder.h"
#include "bench/ratio.h"
#include "game/index/framework_pools.h"
#include "game/resources/bundle_module.h"
#include "game/roles/testing/test_town.h"
#include "game/scene/scene_loader.h"
#include "game/stores/game_data_obsever.h"
#include "game/util/tables/config_file_manager.h"
#include "game/windows/main/game_main_interface.h"

#include <chrono>
#include <thread>

namespace {

struct Hud {
    Hud()
    {
        CloudMode::CloudUnRenderImages = false;
        UIManager::The().Open();
        engine::World::The().Host().StartRoutine(Modules::Bundle()->Start());
        Wait(50);
        new GameMainInterface("GameMainInterface");
        Wait(300); // until all its pictures are there: then nothing moves any more
    }
    ~Hud() { UIManager::The().LifeCycle::Release(); }
    static void Wait(int frames)
    {
        for (int i = 0; i < frames; ++i) {
            engine::World::The().Frame();
            Pass();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }
    static void Pass()
    {
        TimerManager::Instance().g_curTime += 40;
        TimerManager::Instance().RDAddFrameCount();
        UIManager::The().UpDatedataM();
        UIManager::The().RenderM();
    }

    TestTown town;
};

void IdleInterface(benchmark::State& state)
{
    Hud hud;
    const AllocationCount before;
    for (auto _ : state)
        Hud::Pass();
    state.counters["allocations"] = double(before.Since()) / double(state.iterations());
    state.counters["windows"] = CountWindows(*UIManager::The().GetDeskTopM());
}
BENCHMARK(IdleInterface)->Unit(benchmark::kMicrosecond);

// As many as the interface has.
void PlainWindows(benchmark::State& state)
{
    int count = 0;
    {
        const Hud hud;
        count = CountWindows(*UIManager::The().GetDeskTopM());
    }
    MeasurePasses(state, [&](RDWndBase& desktop) {
        RDWndBase* group = nullptr;
        for (int i = 0; i < count; ++i) {
            auto* window = new RDWndBase("window" + std::to_string(i), i % 20 ? group : &desktop);
            window->SetSizeM(40, 20);
            group = i % 20 ? group : window;
        }
    });
}
BENCHMARK(PlainWindows)->Unit(benchmark::kMicrosecond);

void NumbersArrive(benchmark::State& state)
{
    const Hud hud;
    auto& health = TestTown::Me().m_RoleProperty.Property[protocol::role_hp];
    for (auto _ : state) {
        for (int64_t i = 0; i < state.range(0); ++i) {
            health = i % 100;
            GameDataObsever::Instance().RolePropertyUpdata();
        }
        Hud::Pass();
    }
}
BENCHMARK(NumbersArrive)->Arg(1)->Arg(1000)->Unit(benchmark::kMicrosecond);

} // namespace

int main(int argc, char** argv)
{
    const OwnFolder folder; // the town writes its maps there
    if (!FindSampleContent(folder.path))
        return 1;
    PrepareDesktop();
    SceneLoader::LoadingFailed.Fill([] {}); // the town is made up and has no scene
    for (IDataPool* const pool : FrameworkSettingDataPoolsInfo::GetDataPools())
        ConfigFileManager::Instance().Load(*pool, false);
    return RunWithRatios(argc, argv,
                         {{"IdleInterface", "PlainWindows", 1.5}, {"NumbersArrive/1000", "NumbersArrive/1", 1.5}},
                         {{"IdleInterface", 0}});
}

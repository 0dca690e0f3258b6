// A switch that the game asks for in every frame, against a field behind a call; and what a thousand changes in one
// frame cost, against one.
#include "bench/own_folder.h"
#include "bench/ratio.h"
#include "game/settings/basic_setting.h"
#include "game/settings/game_setting_parse.h"

#include "engine/core/device.h"

namespace {

void FieldBehindACall(benchmark::State& state)
{
    for (auto _ : state)
        benchmark::DoNotOptimize(engine::Folders::Data().size());
}
BENCHMARK(FieldBehindACall);

void Switch(benchmark::State& state)
{
    GameSettingParse::Instance().GetGameBasicSetting();
    for (auto _ : state)
        benchmark::DoNotOptimize(GameSettingParse::Instance().GetGameBasicSetting()->m_BasicSettingData[HURTIMAGE]);
}
BENCHMARK(Switch);

void Change(benchmark::State& state)
{
    for (auto _ : state) {
        for (int i = 0; i < state.range(0); ++i)
            GameBasicConfigDataPool::Instance().Turn(HURTIMAGE, i % 2 == 0, true);
        SettingsFile::WriteChanged(); // as each frame's end does it
    }
}
BENCHMARK(Change)->Arg(1)->Arg(1000);

} // namespace

int main(int argc, char** argv)
{
    const OwnFolder folder;
    return RunWithRatios(argc, argv, {{"Switch", "FieldBehindACall", 2}, {"Change/1000", "Change/1", 2}});
}

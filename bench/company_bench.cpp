// What the team costs: whether somebody is in it, asked for everybody around, and its heads while nothing changes.
#include "bench/desktop.h"
#include "bench/ratio.h"
#include "game/roles/testing/test_town.h"
#include "game/stores/team_data.h"
#include "game/windows/main/team_member_window.h"

#include <unordered_set>

namespace {

using namespace protocol;

constexpr uint64_t kAround = 1000, kMates = 10, kFirst = 100;

TEAM_INFO Mates()
{
    TEAM_INFO team;
    team.guid = 1;
    team.members.resize(kMates + 1);
    for (uint64_t i = 0; i <= kMates; ++i) {
        team.members[i].guid = i ? kFirst + i : TestTown::Self;
        team.members[i].name = "芦花" + std::to_string(i);
    }
    return team;
}

void HashLookUps(benchmark::State& state)
{
    std::unordered_set<uint64_t> mates;
    for (uint64_t i = 1; i <= kMates; ++i)
        mates.insert(kFirst + i);
    for (auto _ : state) {
        int count = 0;
        for (uint64_t player = kFirst; player < kFirst + kAround; ++player)
            count += mates.contains(player);
        benchmark::DoNotOptimize(count);
    }
}
BENCHMARK(HashLookUps);

void AskedOfTheTeam(benchmark::State& state)
{
    GameStatus::Instance().m_PlayerSelfID = TestTown::Self;
    TeamDataMgr::Instance().OnRecv_TeamNtf(Mates());
    for (auto _ : state) {
        int count = 0;
        for (uint64_t player = kFirst; player < kFirst + kAround; ++player)
            count += RoleDataManager::IsInTeam(player);
        benchmark::DoNotOptimize(count);
    }
    TeamDataMgr::Instance().ClearTeam();
}
BENCHMARK(AskedOfTheTeam);

// Ten heads with ten states each.
void ShowHeads(RDWndBase& desktop)
{
    constexpr uint16_t kStates = 10;
    GameStatus::Instance().m_PlayerSelfID = TestTown::Self;
    for (uint16_t id = 1; id <= kStates; ++id) {
        BuffDB row;
        row.Id = id;
        row.ClientShow = true;
        BuffDBMgr::Instance().Add(id, row);
    }
    for (uint64_t i = 1; i <= kMates; ++i) {
        Player& mate = TestTown::Come(TestTown::Guest(kFirst + i, uint16_t(10 + i), 10));
        for (uint16_t id = 1; id <= kStates; ++id) {
            RoleBuffState buff;
            buff.BuffID = id;
            mate.AddBuffState(buff);
        }
    }
    LuaManager::Instance().SetLuaGlobal("TeamMemberWindowRows", int(kMates));
    new TeamMemberWindow("Team", &desktop);
    TeamDataMgr::Instance().OnRecv_TeamNtf(Mates());
}

void QuietHeads(benchmark::State& state)
{
    const TestTown town;
    MeasurePasses(state, ShowHeads);
    TeamDataMgr::Instance().ClearTeam();
}
BENCHMARK(QuietHeads)->Unit(benchmark::kMicrosecond);

// As many that do nothing.
void PlainWindows(benchmark::State& state)
{
    int count = 0;
    {
        const TestTown town;
        UIManager windows;
        windows.Open();
        ShowHeads(*windows.GetDeskTopM());
        for (int i = 0; i < 3; ++i)
            windows.UpDatedataM(), TimerManager::Instance().g_curTime += 40;
        count = CountWindows(*windows.GetDeskTopM());
        TeamDataMgr::Instance().ClearTeam();
    }
    MeasurePasses(state, [count](RDWndBase& desktop) {
        RDWndBase* group = nullptr;
        for (int i = 0; i < count; ++i) {
            auto* const window = new RDWndBase("window" + std::to_string(i), i % 20 ? group : &desktop);
            window->SetSizeM(40, 20);
            group = i % 20 ? group : window;
        }
    });
}
BENCHMARK(PlainWindows)->Unit(benchmark::kMicrosecond);

} // namespace

int main(int argc, char** argv)
{
    if (!FindSampleContent())
        return 1;
    PrepareDesktop();
    return RunWithRatios(argc, argv, {{"AskedOfTheTeam", "HashLookUps", 2}, {"QuietHeads", "PlainWindows", 1.5}},
                         {{"QuietHeads", 0}});
}

// What the player's own role costs beside others: its frame, and the assistant that looks for someone to fight.
#include "bench/own_folder.h"
#include "bench/ratio.h"
#include "game/player/testing/test_fight.h"

namespace {

using namespace protocol;

constexpr int kMonsters = 100;

void IdleRole(benchmark::State& state)
{
    TestFight fight;
    Player& other = TestTown::Come(TestTown::Guest(100, 60, 60));
    fight.Me().Pass(1000);
    for (auto _ : state)
        other.Update();
}
BENCHMARK(IdleRole);

void OwnRole(benchmark::State& state)
{
    GameStatus::Instance().m_PlayerSelfID = TestTown::kSelf; // whose settings are there
    TestFight fight;
    fight.Me().Appear(job_warrior, {60, 60});
    fight.Me().Pass(1000);
    for (auto _ : state)
        fight.Me().Update();
    GameStatus::Instance().m_PlayerSelfID = 0;
}
BENCHMARK(OwnRole);

// A hundred that lie round about, none of them near.
void Gather(TestFight& fight)
{
    fight.Me().Appear(job_warrior, {60, 60});
    for (int i = 0; i < kMonsters; ++i)
        fight.Crab(uint64_t(i + 1), 40 + i % 10 * 4, 36 + i / 10 * 5);
    fight.Me().Pass(1000);
}

void Distances(benchmark::State& state)
{
    TestFight fight;
    Gather(fight);
    for (auto _ : state) {
        int nearest = INT32_MAX;
        for (Monster* const monster : TestTown::Roles().GetAllMonsters())
            if (monster->IsAlive())
                nearest = std::min(nearest, monster->GetServerPos().Distance(fight.Me().GetServerPos()));
        benchmark::DoNotOptimize(nearest);
    }
}
BENCHMARK(Distances);

// The dearest part of the assistant's step: it has nobody yet.
void AssistantStep(benchmark::State& state)
{
    TestFight fight;
    Gather(fight);
    const TileArea area = TileArea::Around(fight.Me().GetServerPos(), 50);
    for (auto _ : state)
        benchmark::DoNotOptimize(TestTown::Roles().GetNearestMonster(area, false));
}
BENCHMARK(AssistantStep);

} // namespace

int main(int argc, char** argv)
{
    const OwnFolder folder;
    return RunWithRatios(argc, argv, {{"OwnRole", "IdleRole", 5}, {"AssistantStep", "Distances", 3}});
}

// A crowd that walks, against a plain loop that moves as many records; and what its messages cost, against decoding
// them and calling the scripts.
#include "bench/allocations.h"
#include "bench/own_folder.h"
#include "bench/packages.h"
#include "bench/ratio.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/roles/testing/test_town.h"
#include "sample/server/market_scene.h"

#include <cmath>

namespace {

using namespace protocol;

constexpr int kCrowd = 300;
constexpr const char* kNoEvents = "events = 0 function OnGameLuaEvent() events = events + 1 end";

// Where a walker of that number goes next: round a square, four tiles on each side.
std::pair<int, int> Corner(int walker, int step)
{
    constexpr int kSide = 4;
    const int along = step % kSide, side = step / kSide % 4;
    const int x = side == 0 ? along : side == 1 ? kSide : side == 2 ? kSide - along : 0;
    const int y = side == 0 ? 0 : side == 1 ? along : side == 2 ? kSide : kSide - along;
    return {5 + walker % 20 * 5 + x, 5 + walker / 20 * 5 + y};
}

void PlainWalk(benchmark::State& state)
{
    struct Walker {
        glm::vec3 position, goal;
        int step = 0;
    };
    std::vector<Walker> walkers(kCrowd);
    const std::vector<float> heights(TestTown::kSize * TestTown::kSize, 0.5f);
    for (auto _ : state) {
        const float length = 1000.f / 400 * 0.02f;
        for (int i = 0; i < kCrowd; ++i) {
            Walker& walker = walkers[size_t(i)];
            glm::vec3 way = walker.goal - walker.position;
            way.y = 0;
            const float distance = std::sqrt(glm::dot(way, way));
            if (distance > length) {
                walker.position += way * (length / distance);
            } else {
                walker.position = walker.goal;
                const auto [x, z] = Corner(i, ++walker.step);
                walker.goal = {float(x) + 0.5f, 0, float(z) + 0.5f};
            }
            walker.position.y = heights[size_t(walker.position.x) + size_t(walker.position.z) * TestTown::kSize];
        }
        benchmark::DoNotOptimize(walkers.data());
    }
}
BENCHMARK(PlainWalk);

void RolesWalk(benchmark::State& state)
{
    TestTown town;
    LuaState::DoString(kNoEvents, "bench");
    Managers::Scene()->IsMonsterTakeGrid = true;
    std::vector<Role*> roles;
    std::vector<int> steps(kCrowd);
    for (int i = 0; i < kCrowd; ++i) {
        const auto [x, y] = Corner(i, 0);
        roles.push_back(i % 2 ? static_cast<Role*>(&town.Come(town.Guest(uint64_t(100 + i), uint16_t(x), uint16_t(y))))
                              : &town.Come(town.Creature(uint64_t(100 + i), uint16_t(x), uint16_t(y))));
    }
    const auto frame = [&] {
        for (int i = 0; i < kCrowd; ++i)
            if (!roles[size_t(i)]->IsMoving()) {
                const auto [x, y] = Corner(i, ++steps[size_t(i)]);
                roles[size_t(i)]->OnMoveAckNtf(x, y, move_run, false);
            }
        town.Roles().Update();
        town.Roles().LateUpdate();
    };
    engine::World::The().Frame(); // the clock stands at 20 ms a frame
    for (int i = 0; i < 500; ++i)
        frame();
    const AllocationCount before;
    for (auto _ : state)
        frame();
    state.counters["allocations"] = double(before.Since()) / double(state.iterations());
}
BENCHMARK(RolesWalk);

// ---- Messages

// 3,000 of a lively afternoon, without those that bring new roles.
const std::vector<Package>& Packages()
{
    static const std::vector<Package> packages = [] {
        std::vector<Package> all;
        sample::Market market(200, 300);
        while (all.size() < 3000)
            for (const AnyMessage& message : market.Step())
                all.emplace_back(message);
        all.erase(all.begin() + 3000, all.end());
        return all;
    }();
    return packages;
}

// As in one frame: at its end everyone has gone where he was told.
void Dispatch()
{
    std::string fault;
    for (const Package& package : Packages())
        Handlers::Dispatch(package.module, package.protocol, package.body, fault);
    TestTown::Roles().TakeSteps();
}

void RoleMessages(benchmark::State& state)
{
    TestTown town;
    LuaState::DoString(kNoEvents, "bench");
    for (const AnyMessage& message : sample::Market(200, 300).Show())
        town.Tell(message);
    for (auto _ : state) {
        Dispatch();
        state.PauseTiming(); // blows are seen, and health drops
        TimerManager::Instance().g_curTime += 1000;
        town.Roles().Update();
        state.ResumeTiming();
    }
    state.counters["events"] = LuaState::GetVar<double>("events") / double(state.iterations());
}
BENCHMARK(RoleMessages);

// The same without any role: decoded, and as many calls of an empty function with an id.
void DecodeAndCall(benchmark::State& state)
{
    TestTown town;
    LuaState::DoString(kNoEvents, "bench");
    for (const AnyMessage& message : sample::Market(200, 300).Show())
        town.Tell(message);
    LuaState::SetVar("events", 0);
    Dispatch();
    const int events = LuaState::GetVar<int>("events");
    Handlers::Clear();
    for (const AnyMessage& message : sample::MarketScene().messages)
        if (!Handlers::HasAny(message.GetLayout()))
            Handlers::Add(message.GetLayout(), [](void* decoded) { benchmark::DoNotOptimize(decoded); });
    for (auto _ : state) {
        Dispatch();
        for (int i = 0; i < events; ++i)
            GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_ROLE_TURNDIRECTION, uint64_t(i), 1);
    }
}
BENCHMARK(DecodeAndCall);

} // namespace

int main(int argc, char** argv)
{
    const OwnFolder folder;
    // What a message changes is its role, whose memory comes from further away than all that decoding touches.
    return RunWithRatios(argc, argv, {{"RolesWalk", "PlainWalk", 4}, {"RoleMessages", "DecodeAndCall", 3}},
                         {{"RolesWalk", 0}});
}

// Friend or foe in a castle's war, for everybody in view, against looking his family up in a plain table.
#include "bench/ratio.h"
#include "game/stores/family_data.h"

namespace {

using namespace protocol;

constexpr int kPlayers = 1000, kFamilies = 40;

std::vector<std::string> FamiliesInView()
{
    std::vector<std::string> families;
    for (int i = 0; i < kPlayers; ++i)
        families.push_back("守灯的第" + std::to_string(i % kFamilies) + "家人");
    return families;
}

void PlainLookUps(benchmark::State& state)
{
    const std::vector<std::string> players = FamiliesInView();
    std::unordered_map<std::string, int> table;
    for (const std::string& family : players)
        table[family] = int(table.size());
    for (auto _ : state) {
        int sum = 0;
        for (const std::string& family : players)
            sum += table.find(family)->second;
        benchmark::DoNotOptimize(sum);
    }
}
BENCHMARK(PlainLookUps);

void CastleWarSides(benchmark::State& state)
{
    const std::vector<std::string> players = FamiliesInView();
    FamilyDataMgr& families = FamilyDataMgr::Instance();
    FamilyAllyTableNtf alliances;
    alliances.type = 1;
    for (int i = 0; i < kFamilies; i += 4)
        alliances.table.push_back({players[size_t(i)], players[size_t(i) + 1]});
    families.OnRecv_FamilyAllyTableNtf(alliances);
    CASTLE_INFO castle;
    castle.is_start = 1;
    castle.dst_map = "reed_town";
    castle.own_family = players[0];
    castle.attack_families = players[4] + "&" + players[8];
    CastleNtf ntf;
    ntf.castles = {castle};
    families.OnRecv_CastleWarNtf(ntf);
    const std::string map = "reed_town";
    for (auto _ : state) {
        int sum = 0;
        for (const std::string& family : players)
            sum += families.IsCastleWarRunning(map) ? int(families.GetCastleWarSide(map, players[0], family)) : 0;
        benchmark::DoNotOptimize(sum);
    }
    families.Forget();
}
BENCHMARK(CastleWarSides);

void FamilyWarSides(benchmark::State& state)
{
    const std::vector<std::string> players = FamiliesInView();
    FamilyDataMgr& families = FamilyDataMgr::Instance();
    FamilyAllyAck allies;
    for (u64 i = 0; i < 20; ++i)
        allies.ally.push_back({i, players[size_t(i)]});
    families.OnRecv_FamilyAllyAck(allies);
    for (auto _ : state) {
        int sum = 0;
        for (const std::string& family : players)
            sum += families.IsFamilyWarAlly(family) ? 1 : families.IsFamilyWarEnemy(family) ? 2 : 0;
        benchmark::DoNotOptimize(sum);
    }
    families.Forget();
}
BENCHMARK(FamilyWarSides);

} // namespace

int main(int argc, char** argv)
{
    return RunWithRatios(argc, argv, {{"CastleWarSides", "PlainLookUps", 3}, {"FamilyWarSides", "PlainLookUps", 3}});
}

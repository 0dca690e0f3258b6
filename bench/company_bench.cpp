// What the team costs: whether somebody is in it, asked for everybody around, and its heads while nothing changes.
#include "bench/desktop.h"
#include "bench/own_folder.h"
#include "bench/ratio.h"
#include "game/roles/role_data_manager.h"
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
        team.members[i].guid = i ? kFirst + i : TestTown::kSelf;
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
    GameStatus::Instance().m_PlayerSelfID = TestTown::kSelf;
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
    GameStatus::Instance().m_PlayerSelfID = TestTown::kSelf;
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

// The same pictures and texts, without anybody who looks after them.
void Copy(const RDWndBase& from, RDWndBase& parent)
{
    const std::string name = from.GetIDM() + "Copy";
    const RDSize size = from.GetSizeM();
    RDWndBase* copy = nullptr;
    if (const auto* picture = dynamic_cast<const RDWndImage*>(&from)) {
        auto* const image = new RDWndImage(name, &parent, picture->GetImageID(), 0, 0);
        image->SetFitSize(true);
        copy = image;
    } else if (const auto* button = dynamic_cast<const RDWndButton*>(&from)) {
        copy = new RDWndButton(name, &parent, button->GetImageID(), 0, 0, size.cx, size.cy);
    } else if (dynamic_cast<const RDWndEdit*>(&from)) {
        copy = new RDWndEdit(name, &parent, 0, 0, size.cx, size.cy);
    } else {
        copy = new RDWndBase(name, &parent);
    }
    copy->SetTextM(from.GetTextM());
    copy->SetSizeM(size.cx, size.cy);
    copy->SetPosM(from.GetPosM().x, from.GetPosM().y);
    copy->SetVisibleM(from.GetVisibleM());
    from.ForEachChild([&](const RDWndBase& child) { Copy(child, *copy); });
}

void StillPictures(benchmark::State& state)
{
    const TestTown town;
    MeasurePasses(state, [](RDWndBase& desktop) {
        ShowHeads(desktop);
        for (int i = 0; i < 3; ++i)
            UIManager::The().UpDatedataM(), TimerManager::Instance().g_curTime += 100;
        RDWndBase* const heads = desktop.GetChildM("Team");
        Copy(*heads, desktop);
        heads->CloseM();
    });
    TeamDataMgr::Instance().ClearTeam();
}
BENCHMARK(StillPictures)->Unit(benchmark::kMicrosecond);

} // namespace

int main(int argc, char** argv)
{
    const OwnFolder folder; // the town writes its maps there
    if (!FindSampleContent(folder.path))
        return 1;
    PrepareDesktop();
    return RunWithRatios(argc, argv, {{"AskedOfTheTeam", "HashLookUps", 2}, {"QuietHeads", "StillPictures", 1.5}},
                         {{"QuietHeads", 0}});
}

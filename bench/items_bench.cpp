// What it costs to fill all views of items anew, and what an open bag and warehouse cost while nothing happens.
#include "bench/desktop.h"
#include "bench/ratio.h"
#include "game/data/item_tables.h"
#include "game/gui/gui_form_manager.h"
#include "game/session/game_status.h"
#include "game/stores/gui_data_manager.h"
#include "game/windows/items/package.h"
#include "game/windows/items/ware_house.h"

#include <benchmark/benchmark.h>

using namespace protocol;

namespace {

class Owner : public ItemOwner {
public:
    uint64_t GetID() const override { return 7; }
    int64_t GetProperty(role_attr attribute) const override
    {
        return attribute >= role_bag_size_0 && attribute <= role_warehouse_size ? 40 : 0;
    }
    void SendPkg(const Layout&, const void*) override {}
    bool UseItem(uint64_t, bool) override { return true; }
    void UseSkill(uint16_t) override {}
    void PlayItemSound(int, ITEMSOUNDTYPE) override {}
    std::optional<CoolDown> GetSkillCD(uint16_t) const override { return std::nullopt; }
    uint32_t GetClientSkillCD(const SkillDB&) const override { return 0; }
    uint32_t GetClientSkillChainCD(const SkillDB&) const override { return 0; }
};

// The player's things, on each of his places; the rest lie in the bag with others.
void FillStore(int count)
{
    static Owner owner;
    ItemOwner::Player = &owner;
    GameItemData::Instance().Forget();
    for (int i = 0; i < count; ++i) {
        ITEM_INFO_64 item;
        item.guid = uint64_t(200000 + i);
        item.role = owner.GetID();
        item.id = uint16_t(1 + i % 50);
        item.site = uint16_t(i < 405 ? 1 + i : 22 + i % 200);
        item.amount = 5;
        item.durability = item.max_durability = 9000;
        GameItemData::Instance().AddItem(item);
    }
    GameItemData::Instance().UpdataItemToUI();
}

void RebuildOfViews(benchmark::State& state)
{
    FillStore(1000);
    GameItemData& store = GameItemData::Instance();
    const AllocationCount before;
    for (auto _ : state) {
        store.InvalidateGUIData();
        store.UpdataItemToUI();
    }
    state.counters["allocations"] = double(before.Since()) / double(state.iterations());
}
BENCHMARK(RebuildOfViews)->Unit(benchmark::kMicrosecond);

// What any work on all records has to do: look at each, and at the row of its kind.
void PassOverRecords(benchmark::State& state)
{
    FillStore(1000);
    for (auto _ : state) {
        int64_t sum = 0;
        for (const auto& [guid, item] : GameItemData::Instance().Items())
            if (const ItemDB* const row = ItemDBMgr::Instance().Get(item.id))
                sum += row->Icon + item.site;
        benchmark::DoNotOptimize(sum);
    }
}
BENCHMARK(PassOverRecords)->Unit(benchmark::kMicrosecond);

constexpr int kCells = 200;

void PassOverOpenBags(benchmark::State& state)
{
    GameStatus::Instance().m_EnableUseRemoteWarehouse = true;
    MeasurePasses(state, [](RDWndBase& desktop) {
        FillStore(400);
        GUIFormManager::Instance().ShowClass<Package>();
        GUIFormManager::Instance().ShowClass<WareHouse>();
        for (int i = 0; i < kCells; ++i)
            (new RDWndItemCtrl("Cell" + std::to_string(i), &desktop, 0, 0xffffffff, i % 20 * 60, i / 20 * 60, 56, 56))
                ->SetItemInfo(&GUIDataManager::Instance().m_PackageData.Data[size_t(i)]);
    });
}
BENCHMARK(PassOverOpenBags)->Unit(benchmark::kMicrosecond);

void PassOverPlainWindows(benchmark::State& state)
{
    MeasurePasses(state, [](RDWndBase& desktop) {
        for (int i = 0; i < kCells + 2; ++i) {
            auto* const window = new RDWndBase("Window" + std::to_string(i), &desktop);
            window->SetPosM(i % 20 * 60, i / 20 * 60);
            window->SetSizeM(56, 56);
        }
    });
}
BENCHMARK(PassOverPlainWindows)->Unit(benchmark::kMicrosecond);

} // namespace

int main(int argc, char** argv)
{
    PrepareDesktop();
    for (uint16_t id = 1; id <= 50; ++id) {
        ItemDB row;
        row.Id = id;
        row.Stack = 20;
        ItemDBMgr::Instance().Add(id, row);
    }
    return RunWithRatios(argc, argv,
                         {{"RebuildOfViews", "PassOverRecords", 5}, {"PassOverOpenBags", "PassOverPlainWindows", 1.1}},
                         {{"RebuildOfViews", 0}, {"PassOverOpenBags", 0}});
}

// The item table with 20,000 rows: reading its binary form against a plain loop that reads the same bytes into the same
// structs, what it keeps in memory, a look-up against an array; and masking a line of chat against 20,000 words.
#include "bench/ratio.h"
#include "common/encoding.h"
#include "game/data/item_tables.h"
#include "game/data/prohibited_words.h"
#include "game/util/values/binary.h"

#include <malloc.h>

#include <charconv>

namespace {

// Generated item rows are put into the ItemDBMgr singleton and serialized once into s_binary,
// before main runs. That one string then feeds both readers, the hand-written ReadPlainly and the
// pool's Parse, so their times and memory can be compared. The look-ups set a vector made by
// ReadPlainly against Get on the singleton, and both depend on the ids 1 to kRowCount existing.
// main measures the memory first and then passes the benchmark pairs to RunWithRatios.
constexpr uint16_t kRowCount = 20000;

// Besides returning the bytes, this leaves the rows in the singleton, where ItemById finds them
// later. Fields that aren't set here keep the defaults of ItemDB.
std::string Binary()
{
    ItemDBMgr& items = ItemDBMgr::Instance();
    // The counter has 16 bits, so kRowCount must stay below 65535; at that value id would wrap to
    // 0 and the loop would never end.
    for (uint16_t id = 1; id <= kRowCount; ++id) {
        ItemDB row;
        row.Id = id;
        row.Name = fmt::format("竹节剑 {}", id);
        row.KeyName = fmt::format("bamboo_sword_{}", id);
        row.Desc = "河边的竹子做的，渡口的孩子都有一把。";
        row.Type = item_type_equip;
        row.Icon = 1856000000 + id;
        row.SellPrice = id * 3u;
        // Values run from 0 to 99 and repeat, so id 250 gets 50.
        row.MaxPhyAtk = id % 100;
        items.Add(id, row);
    }
    // The columns are named in the order of the layout. ReadPlainly goes by position and not by
    // name, so its list of fields has to follow the same order.
    std::vector<std::string> columns;
    for (const RecordField& field : ItemDB::Layout().Fields())
        columns.push_back(field.name);
    return items.BinaryTable(columns);
}
const std::string s_binary = Binary();

// Takes one text from the reader for each field. The overloads of One decide by the field's type
// whether the text is kept as it is or parsed as a number.
struct Reading {
    BinaryReader& reader;
    void One(std::string& value) const { value = reader.Text(); }
    template <class Number>
    void One(Number& value) const
    {
        const std::string_view text = reader.Text();
        // An empty text or one that isn't a number leaves value as it was, which for the rows of
        // ReadPlainly is the default of the struct.
        std::from_chars(text.data(), text.data() + text.size(), value);
    }
    // The fold over the comma runs from left to right, so the texts are used up in the order of
    // the arguments: Id takes the first, Name the second, KeyName the third.
    template <class... Values>
    void All(Values&... values) const
    {
        (One(values), ...);
    }
};

// Walks through the table by hand: the number of rows, the number of columns, the column names,
// then the values row by row. It serves as the yardstick for time, for memory and for the
// look-ups.
std::vector<ItemDB> ReadPlainly()
{
    BinaryReader reader(s_binary);
    // The vector gets its full size at once, 20,000 rows here, so no time goes into growing it.
    std::vector<ItemDB> rows(size_t(reader.Read<int32_t>()));
    // The names aren't used, but they have to be read past, or the first row would take them for
    // its values.
    for (int32_t columns = reader.Read<int32_t>(); columns > 0; --columns)
        reader.Text();
    // A field added to ItemDB's layout needs its place in this list too. If one is left out, each
    // later value lands in the wrong field.
    for (ItemDB& row : rows)
        Reading{reader}.All(
            row.Id, row.Name, row.KeyName, row.Type, row.SubType, row.WeaponType, row.JuJuType, row.LogicType,
            row.LogicSubType, row.LS2, row.ShopType, row.SaveLog, row.Color, row.Quality, row.BigIcon, row.TipsIcon,
            row.Icon, row.DropIcon, row.AvatarMan, row.AvatarWomen, row.WingAvatarMan, row.WingAvatarWomen,
            row.ShadowAvatarMan, row.ShadowAvatarWomen, row.Brief, row.Desc, row.NaQiSound, row.FangXiaSound,
            row.ShiYongSound, row.DiaoLuoSound, row.CutSound, row.HitSound, row.SelfWeight, row.Durability,
            row.DurZeroAutoDel, row.Stack, row.BindType, row.Tradable, row.SpeDrop, row.TipDrop, row.TipSell,
            row.Confirmation, row.UseCount, row.UseZeroAutoDel, row.Level, row.Job, row.Gender, row.PhyLimit,
            row.MagLimit, row.TaoLimit, row.Effect, row.Dropable, row.Storable, row.Repairable, row.Sellable,
            row.CanAuction, row.CanPurchase, row.CanShortcut, row.TimeLimit, row.UseAbsTime, row.TimeUpAutoDel,
            row.Track, row.Script, row.Suit, row.Identify, row.CanUnEquip, row.Drillable, row.MaxDrill, row.CanEnhance,
            row.CanRefine, row.RefineCostDur, row.BagSize, row.WarehouseSize, row.SkillId, row.HP, row.MP,
            row.MaxPhyDef, row.MinPhyDef, row.MaxMagDef, row.MinMagDef, row.MaxPhyAtk, row.MinPhyAtk, row.MaxMagAtk,
            row.MinMagAtk, row.MaxTaoAtk, row.MinTaoAtk, row.EA1, row.EA2, row.EA3, row.EA4, row.EA5, row.ED1, row.ED2,
            row.ED3, row.ED4, row.ED5, row.Weight, row.EquipWeight, row.Brawn, row.Hit, row.Miss, row.MagMiss,
            row.Burst, row.LC, row.MoveSpeed, row.AttackSpeed, row.Poison, row.HPRec, row.MPRec, row.Intensity,
            row.SuckHp, row.SuckHpPct, row.SuckMaxHpPct, row.SuckMp, row.SuckMpPct, row.SuckMaxMpPct, row.RefPhy,
            row.RefPhyPct, row.RefMag, row.RefMagPct, row.ImmMag, row.ImmMagPct, row.ImmPhy, row.ImmPhyPct,
            row.IsPhyImm, row.IsMagImm, row.SellPrice, row.BuyPrice, row.Bundle, row.BundleDstId, row.BuffId1,
            row.BuffId2, row.BuffId3, row.BuffId4, row.Rate, row.GemType, row.GemMatch, row.GemAtt1, row.GemAttValue1,
            row.GemWarrior, row.GemMage, row.GemTao, row.GemLevel, row.GemSynthesisLevel, row.GemDigLevel,
            row.SynthesisId, row.WhetherShowinHack, row.WhetherPick, row.WhetherShowinEarth, row.WhetherAcuraTip,
            row.User, row.ItemIdentifier, row.DragType, row.BigIconSize, row.AvatarSize, row.FashionId,
            row.SceneEffectId, row.ForceShowName, row.ModelScale, row.ClientShowHair, row.Attr1, row.Attr2, row.Attr3,
            row.Attr4, row.Attr5, row.Attr6, row.Attr7, row.Attr8, row.Attr9, row.Attr10, row.Attr1Value,
            row.Attr2Value, row.Attr3Value, row.Attr4Value, row.Attr5Value, row.Attr6Value, row.Attr7Value,
            row.Attr8Value, row.Attr9Value, row.Attr10Value, row.UniversalItemForSuit, row.JuJuSubType,
            row.ClothWingMan, row.ClothWingWomen);
    return rows;
}

void PlainLoop(benchmark::State& state)
{
    for (auto _ : state) {
        const std::vector<ItemDB> rows = ReadPlainly();
        // Keeps the compiler from dropping rows nobody reads. They are freed inside the loop, so
        // that is timed as well, as it is for the table below.
        benchmark::DoNotOptimize(rows.data());
    }
}
BENCHMARK(PlainLoop)->Unit(benchmark::kMillisecond);

void ItemTable(benchmark::State& state)
{
    for (auto _ : state) {
        const std::unique_ptr<PoolGeneration> rows = ItemDBMgr::Instance().Parse(PoolForm::Binary, s_binary);
        benchmark::DoNotOptimize(rows.get());
    }
}
BENCHMARK(ItemTable)->Unit(benchmark::kMillisecond);

// ---- Look-ups, in no order

template <class Look>
void LookUp(benchmark::State& state, Look look)
{
    uint32_t id = 1;
    for (auto _ : state) {
        // From 1 the sequence goes to 7919 and then 10561, since 7919 * 7919 = 62710561. It can't
        // get stuck at 0, because 7919 and 20000 share no factor, and the largest product, 19999 *
        // 7919, fits in 32 bits.
        id = id * 7919 % kRowCount;
        // The remainder is 0 to 19999, so adding 1 gives an id that Binary() has added.
        benchmark::DoNotOptimize(look(uint16_t(id + 1)));
    }
}
void ArrayAccess(benchmark::State& state)
{
    const std::vector<ItemDB> rows = ReadPlainly();
    // Ids begin at 1 and positions at 0: id 20000 reads rows[19999].
    LookUp(state, [&](uint16_t id) { return rows[id - 1u].SellPrice; });
}
BENCHMARK(ArrayAccess);
void ItemById(benchmark::State& state)
{
    const ItemDBMgr& items = ItemDBMgr::Instance();
    // The result of Get is used without a null test, which relies on LookUp asking only for ids 1
    // to 20000.
    LookUp(state, [&](uint16_t id) { return items.Get(id)->SellPrice; });
}
BENCHMARK(ItemById);

// ---- Words

constexpr std::string_view kLine = "今晚渡口有人卖竹节剑吗，我在河边等，价钱好说，带上两壶热茶就更好了";

void OnePass(benchmark::State& state)
{
    // One entry for each possible UTF-16 unit, so the index needs no bounds check. All are zero;
    // only the cost of looking counts.
    const std::vector<uint8_t> listed(0x10000);
    for (auto _ : state) {
        const std::u16string text = common::ToUtf16(kLine);
        int found = 0;
        for (const char16_t unit : text)
            found += listed[unit];
        benchmark::DoNotOptimize(found);
    }
}
BENCHMARK(OnePass);
void MaskLine(benchmark::State& state)
{
    ProhibitWordCfgMgr& words = ProhibitWordCfgMgr::Instance();
    // Filled outside the timed loop. The words are 竹0, 坏1, 竹2 and so on: half of them share their
    // first character with the line, yet none occurs in it, as the line has no digits. The library
    // may call this function several times, which adds the same words again.
    for (int i = 0; i < kRowCount; ++i)
        words.AddChatWord(fmt::format("{}{}", i % 2 ? "坏" : "竹", i));
    for (auto _ : state)
        benchmark::DoNotOptimize(words.ReplaceBanChatWord(kLine));
}
BENCHMARK(MaskLine);

// Large blocks, such as a vector of 20,000 rows, can be mapped apart from the heap and are counted
// in hblkhd, so uordblks alone could miss them.
size_t Used()
{
    const struct mallinfo2 now = mallinfo2();
    return now.uordblks + now.hblkhd;
}

// What make() returns is still alive when Used() is asked again, so the difference is what the
// result keeps; temporaries freed within make() drop out. The subtraction is unsigned and expects
// memory in use to have grown.
template <class Make>
double MemoryOf(Make make)
{
    const size_t before = Used();
    const auto made = make();
    return double(Used() - before);
}

} // namespace

int main(int argc, char** argv)
{
    const double plain = MemoryOf(ReadPlainly);
    const double table = MemoryOf([] { return ItemDBMgr::Instance().Parse(PoolForm::Binary, s_binary); });
    // This verdict is only printed; the exit code comes from RunWithRatios.
    fmt::print("{} the table keeps {:.2f} times the memory of its structs (at most 1.5)\n",
               table <= plain * 1.5 ? "good  " : "MISSED", table / plain);
    // The names are those of the benchmark functions above, so renaming a function means changing
    // it here too.
    return RunWithRatios(argc, argv,
                         {{"ItemTable", "PlainLoop", 2}, {"ItemById", "ArrayAccess", 2}, {"MaskLine", "OnePass", 4}});
}

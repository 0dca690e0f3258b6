// A table of 100,000 rows with 10 columns: reading it into a pool, against only parsing the XML, and against a plain
// loop that reads the binary bytes into the same records.
#include "bench/ratio.h"
#include "game/util/tables/data_pools.h"

#include <pugixml.hpp>

#include <charconv>

namespace {

constexpr int kRowCount = 100000;

struct Ware {
    uint32_t ID = 0;
    std::string Name;
    std::string Icon;
    uint8_t Kind = 0;
    uint16_t Level = 0;
    int32_t Price = 0;
    int32_t Weight = 0;
    uint32_t Flags = 0;
    int64_t Owner = 0;
    std::string Text;
    RECORD_FIELDS(Ware, {"ID", &Self::ID}, {"Name", &Self::Name}, {"Icon", &Self::Icon}, {"Kind", &Self::Kind},
                  {"Level", &Self::Level}, {"Price", &Self::Price}, {"Weight", &Self::Weight}, {"Flags", &Self::Flags},
                  {"Owner", &Self::Owner}, {"Text", &Self::Text})
};

struct Wares : MapDataPool<uint32_t, Ware> {
    std::string Path() const override { return "db/ware.xml"; }
    std::string DesName() const override { return "wares"; }
    uint32_t GetKey(const Ware& row) const override { return row.ID; }
};

const Wares& Filled()
{
    static Wares& wares = []() -> Wares& {
        Wares& pool = PoolInstance<Wares>();
        for (uint32_t i = 0; i < kRowCount; ++i)
            pool.Add(i,
                     Ware{i, fmt::format("ware {}", i), fmt::format("{:010}", i * 7919), uint8_t(i), uint16_t(i % 300),
                          int32_t(i * 13), int32_t(i % 977), i * 31, int64_t(i) << 20, "什么都能买到的商店"});
        return pool;
    }();
    return wares;
}

std::vector<std::string> ColumnNames()
{
    std::vector<std::string> names;
    for (const RecordField& field : Ware::Layout().Fields())
        names.push_back(field.name);
    return names;
}

const std::string& Xml()
{
    static const std::string text = Filled().XmlText();
    return text;
}

const std::string& Binary()
{
    static const std::string bytes = Filled().BinaryTable(ColumnNames());
    return bytes;
}

void OnlyParseXml(benchmark::State& state)
{
    for (auto _ : state) {
        std::string text = Xml();
        pugi::xml_document document;
        document.load_buffer_inplace(text.data(), text.size());
        benchmark::DoNotOptimize(document.first_child());
    }
}
BENCHMARK(OnlyParseXml)->Unit(benchmark::kMillisecond);

void PoolFromXml(benchmark::State& state)
{
    for (auto _ : state) {
        std::unique_ptr<PoolGeneration> rows = Filled().Parse(PoolForm::Xml, Xml());
        benchmark::DoNotOptimize(rows.get());
    }
}
BENCHMARK(PoolFromXml)->Unit(benchmark::kMillisecond);

// What a hand-written reader of this one table would do.
void PlainLoop(benchmark::State& state)
{
    for (auto _ : state) {
        std::string bytes = Binary();
        BinaryReader reader(bytes);
        size_t count = size_t(reader.Read<int32_t>());
        for (int32_t columns = reader.Read<int32_t>(); columns > 0; --columns)
            reader.Text();
        std::vector<Ware> rows(count);
        auto number = [&reader](auto& value) {
            std::string_view text = reader.Text();
            std::from_chars(text.data(), text.data() + text.size(), value);
        };
        for (Ware& row : rows) {
            number(row.ID);
            row.Name = reader.Text();
            row.Icon = reader.Text();
            number(row.Kind);
            number(row.Level);
            number(row.Price);
            number(row.Weight);
            number(row.Flags);
            number(row.Owner);
            row.Text = reader.Text();
        }
        benchmark::DoNotOptimize(rows.data());
    }
}
BENCHMARK(PlainLoop)->Unit(benchmark::kMillisecond);

void PoolFromBinary(benchmark::State& state)
{
    for (auto _ : state) {
        std::unique_ptr<PoolGeneration> rows = Filled().Parse(PoolForm::Binary, Binary());
        benchmark::DoNotOptimize(rows.get());
    }
}
BENCHMARK(PoolFromBinary)->Unit(benchmark::kMillisecond);

} // namespace

int main(int argc, char** argv)
{
    Xml();
    Binary(); // made before anything is measured
    return RunWithRatios(argc, argv, {{"PoolFromXml", "OnlyParseXml", 2}, {"PoolFromBinary", "PlainLoop", 2}});
}

#include "game/util/tables/data_pools.h"

#include "common/archive.h"
#include "common/file.h"
#include "engine/assets/bundle_file.h"
#include "game/util/tables/load_manager.h"

#include <gmock/gmock.h>

#include <filesystem>

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

struct Item {
    uint16_t ID = 0;
    uint8_t Level = 0;
    std::string Name;
    int32_t Price = 0;
    RECORD_FIELDS(Item, {"ID", &Self::ID}, {"Level", &Self::Level}, {"Name", &Self::Name},
                  {"Price", &Self::Price, kStrict})
};

struct Items : MapDataPool<uint16_t, Item> {
    std::string Path() const override { return "db/item.xml"; }
    std::string DesName() const override { return "道具表"; }
    uint16_t GetKey(const Item& row) const override { return row.ID; }
    std::optional<std::vector<uint16_t>> GetKeys(const Item& row) const override
    {
        if (row.Name != "twins")
            return std::nullopt;
        return std::vector<uint16_t>{row.ID, uint16_t(row.ID + 1)};
    }
    void OnItemLoadDone(Item& row) override { seen.push_back(row.ID); }
    void OnLoadDone() override { ++done; }
    std::vector<int> seen;
    int done = 0;
};

struct Levels : MapDataPoolEx<uint16_t, uint8_t, Item> {
    std::string Path() const override { return "db/level.xml"; }
    std::string DesName() const override { return "levels"; }
    uint16_t GetKey1(const Item& row) const override { return row.ID; }
    uint8_t GetKey2(const Item& row) const override { return row.Level; }
};

struct Lines : ListDataPool<Item> {
    std::string Path() const override { return "db/lines.xml"; }
    std::string DesName() const override { return "lines"; }
};

constexpr const char* kGood =
    "<root><content ID='1' Name='sword' Price='5'/><other ID='9'/><content ID='2' Name='bow'/></root>";
constexpr const char* kOneBad =
    "<root><content ID='3' Name='axe'/><content ID='4' Price='much'/><content ID='5'/></root>";
constexpr const char* kTwice = "<root><content ID='1' Name='old'/><content ID='1' Name='new'/></root>";

template <class Pool>
std::vector<std::string> Names(const Pool& pool)
{
    std::vector<std::string> names;
    for (const auto& [key, row] : pool.Data())
        names.push_back(row->Name);
    return names;
}

} // namespace

TEST(DataPools, ReloadReplacesOnlyWhatWasReadToItsEnd)
{
    Items pool;
    EXPECT_EQ(pool.FromXml(kGood), "");
    EXPECT_THAT(Names(pool), ElementsAre("sword", "bow"));
    EXPECT_THAT(pool.seen, ElementsAre(1, 2));
    const Item* sword = pool.Get(1);

    std::string binary = pool.BinaryTable({"ID", "Name", "Price"});
    for (const char* broken : {"", "<root><content ID='7'/>", "<root>", "<root><content ID='7'></root>", "no table"})
        EXPECT_NE(pool.FromXml(broken), "") << broken;
    for (size_t length = 0; length < binary.size(); ++length)
        EXPECT_NE(pool.FromBinary(binary.substr(0, length)), "") << length;
    EXPECT_THAT(Names(pool), ElementsAre("sword", "bow"));
    EXPECT_EQ(pool.done, 1);

    // A bad row is skipped and named; the others are live.
    std::string error = pool.FromXml(kOneBad);
    EXPECT_EQ(error, "<content ID=\"4\" Price=\"much\"/>\nPrice: text much can not change to int32_t\ndb/item.xml");
    EXPECT_EQ(pool.Count(), 2);
    EXPECT_TRUE(pool.Has(3));
    EXPECT_FALSE(pool.Has(1));
    EXPECT_EQ(sword->Name, "sword") << "rows outlive a reload";

    EXPECT_EQ(pool.FromXml(kGood, true), "");
    EXPECT_EQ(pool.Count(), 4);
    EXPECT_EQ(pool.FromBinary(std::string(4, '\0')), "");
    EXPECT_EQ(pool.Count(), 4) << "a binary table without rows changes nothing";
    EXPECT_EQ(pool.FromXml("<root/>"), "");
    EXPECT_EQ(pool.Count(), 0);
}

// Wherever the cuts fall, a document gives the same rows and the same errors as in one piece.
TEST(DataPools, LargeDocumentsAreReadInPieces)
{
    std::string many;
    for (int i = 0; i < 40; ++i)
        many += fmt::format("\n  <content ID='{}' Name='row {}'/>", i, i);
    const std::string documents[] = {
        "<?xml version='1.0'?>\n<!-- <content> --><root>" + many + "</root>\n<!-- end -->",
        "<root>" + many + "<!--" + many + "--><content ID='99'/></root>",
        "<root><!--" + many + "--></root>",
        "<root><!--" + many + "--><!-- again -->" + many + "</root>",
        "<root><content ID='1' Name=' <content ID=2/> '/>" + many + "</root>",
        "<root><content ID='1'><content ID='2'/></content>" + many + "</root>",
        "<root>" + many + "</root><root>" + many + "</root>",
        "<root>" + many + "<contents ID='7'/><other/></root>",
        "<root>" + many + "<content ID='50' Price='much'/>" + many + "</root>",
        "<root>" + many + "<content ID='50'>" + many + "</root>",
        "<root>" + many,
        "<root>" + many + "<?xml version='1.0'?>" + many + "</root>",
        "<other>" + many + "</other>",
        "<root><class>" + many + "</class></root>",
    };
    const size_t usual = IDataPool::kPieceSize;
    for (const std::string& document : documents)
        for (const bool isRowWise : {false, true}) {
            const auto read = [&](size_t pieceSize) {
                IDataPool::kPieceSize = pieceSize;
                Items items;
                Levels levels;
                std::string told = isRowWise ? items.FromXmlReader(document) : items.FromXml(document);
                told += isRowWise ? levels.FromXmlReader(document) : levels.FromXml(document);
                return told + items.XmlText() + levels.XmlText();
            };
            const std::string whole = read(document.size());
            for (const size_t pieceSize : {1, 50, 333})
                EXPECT_EQ(read(pieceSize), whole) << pieceSize << ": " << document;
        }
    IDataPool::kPieceSize = usual;
}

TEST(DataPools, ParsingTouchesNothingLive)
{
    Items pool;
    pool.FromXml(kGood);
    std::unique_ptr<PoolGeneration> rows = pool.Parse(PoolForm::Xml, kTwice);
    EXPECT_THAT(Names(pool), ElementsAre("sword", "bow"));
    EXPECT_EQ(pool.Publish(std::move(rows)), "");
    EXPECT_THAT(Names(pool), ElementsAre("new"));
}

TEST(DataPools, RepeatedKeysKeepTheLastRowOrTheFirstPair)
{
    Items one;
    EXPECT_EQ(one.FromXml(kTwice), "");
    EXPECT_EQ(one.Get(1)->Name, "new");
    EXPECT_EQ(one.FromXmlReader(kTwice), "");

    Levels two;
    EXPECT_EQ(two.FromXml(kTwice), "");
    EXPECT_EQ(two.Get(1, 0)->Name, "old");
    EXPECT_THAT(two.FromXmlReader(kTwice), HasSubstr("Key 1 0 is already exist!"));
    two.FromXml("<root><content ID='1' Level='1'/><content ID='1' Level='2'/><content ID='2' Level='1'/></root>");
    EXPECT_EQ(two.Count(), 2);
    EXPECT_TRUE(two.Remove(2, 1));
    EXPECT_TRUE(two.Has(2));
    EXPECT_FALSE(two.Has(2, 1));
    // A bad row ends this kind of load, and the rows before it don't go live.
    EXPECT_NE(two.FromXml(kOneBad), "");
    EXPECT_TRUE(two.Has(1, 2));

    Lines list;
    EXPECT_EQ(list.FromXml(kTwice), "");
    EXPECT_EQ(list.Count(), 2);
    EXPECT_EQ(list.Get(-1), nullptr);
    EXPECT_EQ(list.Get(2), nullptr);
}

TEST(DataPools, RowWithSeveralKeysIsOneRow)
{
    Items pool;
    pool.FromXml("<root><content ID='7' Name='twins'/></root>");
    EXPECT_EQ(pool.Count(), 2);
    EXPECT_EQ(pool.Get(7), pool.Get(8));
    EXPECT_THAT(pool.seen, ElementsAre(7));
}

TEST(DataPools, FilesComeBack)
{
    std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("halvric_pools." + std::to_string(getpid()));
    std::string xml = folder / "t.xml", binary = folder / "t.db";
    Items pool, read;
    pool.FromXml(kGood);
    ASSERT_TRUE(pool.ToXml(xml));
    ASSERT_TRUE(pool.ToBinary({"Name", "ID"}, binary));
    EXPECT_FALSE(pool.ToBinary({}, folder / "none"));

    EXPECT_TRUE(read.TryReadXml(xml, FromXmlType::FromXml, true));
    EXPECT_THAT(Names(read), ElementsAre("sword", "bow"));
    EXPECT_TRUE(read.TryReadXml(binary, FromXmlType::FromBinary, true));
    EXPECT_THAT(Names(read), ElementsAre("sword", "bow"));
    EXPECT_FALSE(read.TryReadXml(folder / "missing", FromXmlType::FromXml, true));
    EXPECT_FALSE(LoadManager::Instance().ForbiddenEnter);

    common::ReplaceFile(xml, "<root>");
    EXPECT_FALSE(read.TryReadXml(xml, FromXmlType::FromXml, false));
    EXPECT_FALSE(LoadManager::Instance().ForbiddenEnter);
    EXPECT_FALSE(read.TryReadXml(xml, FromXmlType::FromXml, true));
    EXPECT_TRUE(LoadManager::Instance().ForbiddenEnter);
    EXPECT_THAT(LoadManager::Instance().ErrorText(),
                HasSubstr("[Read Config Error] DesName: 道具表 \n FilePath: " + xml));
    EXPECT_EQ(read.Count(), 2);
    std::filesystem::remove_all(folder);
}

TEST(DataPools, TablesComeOutOfBundles)
{
    Items pool, read;
    pool.FromXml(kGood);
    common::ZipWriter bundle(0);
    bundle.Add("assets/runtime/db/item.xml.bytes", pool.BinaryTable({"ID", "Name"}));
    bundle.Add("assets/runtime/cut.bytes", pool.BinaryTable({"ID", "Name"}).substr(0, 28));
    const std::string path = std::filesystem::temp_directory_path() / fmt::format("halvric_tables.{}", getpid());
    ASSERT_TRUE(common::ReplaceFile(path, bundle.Finish()));
    std::string error;
    const std::shared_ptr<const engine::BundleFile> file = engine::BundleFile::Open(path, 0, error);
    ASSERT_TRUE(file) << error;

    EXPECT_EQ(read.FromBundle(*file), "");
    EXPECT_THAT(Names(read), ElementsAre("sword", "bow"));
    EXPECT_EQ(read.done, 1);
    EXPECT_EQ(read.FromBundle(*file, "Cut"), "the binary table ends in row 2 of 2");
    EXPECT_EQ(read.FromBundle(*file, "none"), "Load none error, asset not exist");
    EXPECT_EQ(read.Count(), 2);
    std::filesystem::remove(path);
}

TEST(DataPools, EncodingsReadAlike)
{
    Items pool;
    std::string utf8 = "<root><content ID='1' Name='你好'/></root>";
    pool.FromXml(pool.Decode(common::Encode(utf8, common::Encoding::Gb2312)));
    EXPECT_EQ(pool.Get(1)->Name, "你好");
    pool.FromXml(pool.Decode("\xEF\xBB\xBF" + utf8));
    EXPECT_EQ(pool.Get(1)->Name, "你好");
    for (const bool isLittle : {true, false}) {
        std::string utf16;
        for (const char16_t unit : u"\uFEFF" + common::ToUtf16(utf8)) {
            const char high = char(unit >> 8), low = char(unit);
            utf16 += {isLittle ? low : high, isLittle ? high : low};
        }
        pool.Clear();
        EXPECT_EQ(pool.FromXml(pool.Decode(utf16)), "");
        EXPECT_EQ(pool.Get(1)->Name, "你好");
    }
}

TEST(DataPools, RowsMayHaveTypesOfTheirOwn)
{
    struct Magic {
        virtual ~Magic() = default;
        int32_t id = 0;
        BASE_RECORD_FIELDS(Magic, {"Id", &Self::id})
    };
    struct PathMagic : Magic {
        float speed = 0;
        DERIVED_RECORD_FIELDS(PathMagic, Magic, {"Speed", &Self::speed})
    };
    struct Magics : MapDataPool<int32_t, Magic> {
        std::string Path() const override { return "Magic.xml"; }
        std::string DesName() const override { return "magic"; }
        std::string RealType() const override { return "Type"; }
        std::vector<const RecordType*> RealTypes() const override { return {&Magic::Layout(), &PathMagic::Layout()}; }
        int32_t GetKey(const Magic& row) const override { return row.id; }
    };
    Magics pool, read;
    pool.FromXml("<root><content Type='PathMagic' Id='1' Speed='2.5'/><content Id='2'/></root>");
    EXPECT_EQ(read.FromXml(pool.XmlText()), "");
    ASSERT_NE(dynamic_cast<PathMagic*>(read.Get(1)), nullptr);
    EXPECT_EQ(dynamic_cast<PathMagic*>(read.Get(1))->speed, 2.5f);
    EXPECT_EQ(dynamic_cast<PathMagic*>(read.Get(2)), nullptr);
    EXPECT_THAT(read.FromXml("<root><content Type='OtherMagic' Id='3'/><content Id='4'/></root>"),
                HasSubstr("type OtherMagic  not exist!"));
    EXPECT_EQ(read.Count(), 1);
}

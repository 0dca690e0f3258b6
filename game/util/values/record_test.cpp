/*
 * Checks that records come back unchanged from the forms they are written to, and that faulty or
 * missing input is treated as each field asks. The structs here list their members by name through
 * macros, which give each struct a shared Layout(); the tests hand that layout the address of an
 * object to fill or to write. Round trips compare whole objects with ==, while the smaller tests
 * feed hand-made XML or cells and look at single members. Reading XML or text answers an empty
 * string on success and a message otherwise, whereas the binary reader keeps its own failure flag.
 */
#include "game/util/values/record.h"

#include <gtest/gtest.h>
#include <pugixml.hpp>

#include <limits>

namespace {

// The jump to 7 makes the stored value differ from the position in the list, so a reader that
// mixed up the two would be noticed.
enum class Kind : uint8_t { None, Plain, Rare = 7 };

// A record within a record, used alone and in a list. The defaulted comparison goes member by
// member, and Everything's own comparison depends on it.
struct Spot {
    std::string name;
    glm::vec2 at{};
    std::vector<int32_t> turns;
    bool operator==(const Spot&) const = default;
    RECORD_FIELDS(Spot, {"name", &Self::name}, {"at", &Self::at}, {"turns", &Self::turns})
};

// Holds one member for each kind of value under test. A new member needs an entry in the field
// list and a value other than its default in Full(), because a lost field that held its default
// would still compare equal.
struct Everything {
    std::string text;
    bool flag = false;
    char letter = 'a';
    int8_t i8 = 0;
    uint8_t u8 = 0;
    int16_t i16 = 0;
    uint16_t u16 = 0;
    int32_t i32 = 0;
    uint32_t u32 = 0;
    int64_t i64 = 0;
    uint64_t u64 = 0;
    float f32 = 0;
    double f64 = 0;
    Kind kind = Kind::None;
    glm::vec3 place{};
    // The constructor takes w first, so this is the identity rotation.
    glm::quat turn{1, 0, 0, 0};
    engine::Area area;
    engine::Color color;
    engine::Color32 color32;
    engine::AnimationCurve curve;
    engine::Gradient gradient;
    engine::Hash128 hash;
    // Full() sets only the first of these, so one object covers both a present and an absent
    // value.
    std::optional<float> maybe, never;
    std::vector<glm::vec3> path;
    std::map<std::string, int32_t> prices;
    std::string note;
    std::vector<std::string> tags;
    Spot home;
    std::vector<Spot> spots;
    bool operator==(const Everything&) const = default;

    RECORD_FIELDS(Everything, {"text", &Self::text}, {"flag", &Self::flag}, {"letter", &Self::letter},
                  {"i8", &Self::i8}, {"u8", &Self::u8}, {"i16", &Self::i16}, {"u16", &Self::u16}, {"i32", &Self::i32},
                  {"u32", &Self::u32}, {"i64", &Self::i64}, {"u64", &Self::u64}, {"f32", &Self::f32},
                  {"f64", &Self::f64}, {"kind", &Self::kind}, {"place", &Self::place}, {"turn", &Self::turn},
                  {"area", &Self::area}, {"color", &Self::color}, {"color32", &Self::color32}, {"curve", &Self::curve},
                  {"gradient", &Self::gradient}, {"hash", &Self::hash}, {"maybe", &Self::maybe},
                  {"never", &Self::never}, {"path", &Self::path}, {"prices", &Self::prices}, {"+note", &Self::note},
                  {"tags", &Self::tags, Elements}, {"home", &Self::home}, {"spots", &Self::spots})
};

// Picks values that are easily damaged on the way: ends of integer ranges, fractions, empty items
// and characters that need escaping.
Everything Full()
{
    Everything full;
    // Mixes characters beyond ASCII, the ones XML must escape, and a trailing blank and line break
    // that a trimming reader would lose.
    full.text = "铁剑 <\"&'> \n";
    full.flag = true;
    full.letter = 'x';
    full.i8 = -128;
    full.u8 = 255;
    full.i16 = -32768;
    full.u16 = 65535;
    full.i32 = std::numeric_limits<int32_t>::min();
    full.u32 = 4294967295u;
    full.i64 = std::numeric_limits<int64_t>::min();
    full.u64 = std::numeric_limits<uint64_t>::max();
    full.f32 = 0.1f + 0.2f;
    // A third has no finite decimal form, so this only compares equal if enough digits are written
    // to give back the same double.
    full.f64 = 1.0 / 3;
    full.kind = Kind::Rare;
    full.place = {1.5f, -2, 3e10f};
    full.turn = glm::quat(0.5f, 0.1f, 0.2f, 0.3f);
    full.area = {0, 1, 100, 50};
    full.color = {1, 0.5f, 0.25f, 1};
    full.color32 = {255, 0, 7, 128};
    full.curve.keys = {{0, 0, 0, 0}, {1, 1, 2, 3}};
    full.gradient.alphaKeys = {{1, 0}};
    full.gradient.colorKeys = {{{1, 1, 1, 1}, 0}, {{1, 0, 0, 1}, 1}};
    full.hash.bytes[0] = 0xAB;
    full.maybe = 2.5f;
    full.path = {{1, 2, 3}, {4, 5, 6}};
    full.prices = {{"apple", 3}, {"pear", -4}};
    // XML reads a raw line break in an attribute as a blank, so the break survives there only if
    // it is written as an escape.
    full.note = "two\nlines";
    // The empty middle item shows whether a list keeps its length and order when one entry has no
    // content.
    full.tags = {"one", "", "three"};
    full.home = {"home", {1, 2}, {1, 2, 3}};
    full.spots = {{"a", {0, 1}, {}}, {"b", {2, 3}, {4}}};
    return full;
}

} // namespace

TEST(Record, EveryKindOfFieldComesBackFromEveryForm)
{
    const Everything full = Full();
    const RecordType& type = Everything::Layout();

    // The second, default object covers the opposite end: empty texts, empty lists and two absent
    // optionals.
    for (const Everything& given : {full, Everything{}}) {
        pugi::xml_document document;
        type.ToXml(&given, document.append_child("content"));
        // The document goes through its saved text instead of being read from the tree just built,
        // so escaping and parsing are part of the check.
        std::ostringstream file;
        document.save(file);
        pugi::xml_document read;
        ASSERT_TRUE(read.load_string(file.str().c_str()));
        Everything fromXml;
        EXPECT_EQ(type.FromXml(&fromXml, read.first_child()), "");
        EXPECT_EQ(fromXml, given) << file.str();

        BinaryWriter writer;
        type.ToBinary(&given, writer);
        BinaryReader reader(writer.bytes);
        Everything fromBinary;
        type.FromBinary(&fromBinary, reader);
        EXPECT_FALSE(reader.Failed());
        // Nothing may be left over, otherwise reader and writer disagree about the size of some
        // field even if the values happen to match.
        EXPECT_EQ(reader.Left(), 0u);
        Everything filled = given; // the binary form knows no missing values
        // With the full object `maybe` stays 2.5 and the absent `never` is expected as 0; with the
        // default object both are expected as 0.
        filled.maybe = given.maybe.value_or(0);
        filled.never = given.never.value_or(0);
        EXPECT_EQ(fromBinary, filled);
        // Cut anywhere it fails, and reads nothing behind the end.
        for (size_t length = 0; length < writer.bytes.size(); ++length) {
            // The length runs from 0 to one less than the full size, so each shorter beginning of
            // the bytes is tried once.
            std::string cut = writer.bytes.substr(0, length);
            BinaryReader shorter(cut);
            type.FromBinary(&fromBinary, shorter);
            EXPECT_TRUE(shorter.Failed()) << length;
        }
    }

    // The text form has no place for empty items in lists, nor for outer blanks.
    Everything given = full;
    // The comma would split the text in a plain list, so it shows that separators inside a value
    // are kept apart from those between values.
    given.text = "铁剑,two";
    given.tags = {"one", "three"};
    Everything fromText;
    EXPECT_EQ(type.FromString(&fromText, type.ToString(&given)), "");
    EXPECT_EQ(fromText, given) << type.ToString(&given);
}

// Cells of a table carry no names, so the columns are matched to fields once and that list is then
// used for each row.
TEST(Record, CellsAreFoundByColumnName)
{
    struct Row {
        std::string name;
        uint16_t count = 0;
        int32_t kept = 5;
        RECORD_FIELDS(Row, {"Name", &Self::name}, {"Count", &Self::count}, {"Kept", &Self::kept, Missing("9")})
    };
    BinaryWriter writer;
    // Six cells make two rows of three: "-1", "ignored", "sword" and then "12", "", "bow".
    for (const char* cell : {"-1", "ignored", "sword", "12", "", "bow"})
        writer.Text(cell);
    // The order is the table's, not the struct's. "Colour" matches no field, yet its cell has to
    // be consumed in each row, or "Name" would receive the wrong text.
    std::vector<const RecordField*> columns = Row::Layout().Columns({"Count", "Colour", "Name"});
    BinaryReader reader(writer.bytes);
    Row first, second;
    Row::Layout().FromCells(&first, reader, columns);
    Row::Layout().FromCells(&second, reader, columns);
    EXPECT_EQ(first.name, "sword");
    // -1 doesn't fit into uint16_t. The row goes on after it, as the name read from the third cell
    // shows.
    EXPECT_EQ(first.count, 0) << "unreadable cells leave the value";
    EXPECT_EQ(second.name, "bow");
    EXPECT_EQ(second.count, 12);
    // No column is called "Kept", so the member's initial 5 stays and the 9 from Missing is not
    // used.
    EXPECT_EQ(first.kept, 5) << "the default for XML isn't for binary tables";
}

TEST(Record, MissingAndUnreadableValuesFollowTheFieldsRule)
{
    struct Row {
        int32_t plain = 3, given = 0, strict = 0;
        bool truth = false;
        // Shows three rules side by side: a plain field keeps the value it had, Missing names a
        // text to use instead, and kStrict turns an unreadable text into an error.
        RECORD_FIELDS(Row, {"plain", &Self::plain}, {"given", &Self::given, Missing("7")},
                      {"strict", &Self::strict, kStrict}, {"truth", &Self::truth, kStrict})
    };
    // The expected values also fix the order of work: what is present is read first, then the gaps
    // are filled in order of declaration. With strict='abc' the error comes before the gaps, so
    // `given` stays 0. With an empty element `given` already has its 7 when `truth` fails, since
    // an empty text is accepted for a strict number but not for a strict bool.
    struct {
        const char* xml;
        const char* error;
        int32_t plain, given, strict;
    } cases[] = {
        {"<r truth='0'/>", "", 3, 7, 0},
        {"<r truth='1' strict=' 12 ' plain='+4' given='-5'/>", "", 4, -5, 12},
        {"<r truth='TRUE' strict='' plain='x' given='99999999999'/>", "", 3, 7, 0},
        {"<r truth='1' strict='abc'/>", "strict: text abc can not change to int32_t", 3, 0, 0},
        {"<r/>", "truth: text  can not change to bool", 3, 7, 0},
    };
    for (const auto& each : cases) {
        pugi::xml_document document;
        document.load_string(each.xml);
        // A fresh row for each case, because the expected 3 and 0 are the initial values of
        // members that were not written.
        Row row;
        EXPECT_EQ(Row::Layout().FromXml(&row, document.first_child()), each.error) << each.xml;
        EXPECT_EQ(row.plain, each.plain) << each.xml;
        EXPECT_EQ(row.given, each.given) << each.xml;
        EXPECT_EQ(row.strict, each.strict) << each.xml;
    }
}

namespace {

struct SoundSetting {
    int32_t m_Volume = 80;
    // Starts with two items and the test reads three, so a reader that appended instead of
    // replacing would give five.
    std::vector<Truth> m_Switches{true, true};
    std::string m_Last = "none";
    DATA_ROW_FIELDS(SoundSetting, {"Sound/m_Volume", &Self::m_Volume}, {"Sound/m_Switches", &Self::m_Switches},
                    {"m_Last", &Self::m_Last})
};

struct Step {
    float time = 0;
    // Makes the type polymorphic, which the dynamic_cast in the test needs, and lets a Shake be
    // destroyed through a pointer to Step.
    virtual ~Step() = default;
    static std::span<const RecordType* const> Kinds();
    BASE_RECORD_FIELDS(Step, {"time", &Self::time})
};
struct Shake : Step {
    int32_t strength = 0;
    DERIVED_RECORD_FIELDS(Shake, Step, {"strength", &Self::strength})
};
// Defined only here because it needs the complete Shake and its layout.
std::span<const RecordType* const> Step::Kinds()
{
    // The names that a "type" attribute may use come from this list, so a new kind of step has to
    // be added here. The array is static because the returned span only points to it.
    static const RecordType* const kinds[] = {&Step::Layout(), &Shake::Layout()};
    return kinds;
}
struct Dance {
    MixedList<Step> steps;
    RECORD_FIELDS(Dance, {"step", &Self::steps, Elements})
};

} // namespace

TEST(Record, SettingsStandInDataRows)
{
    pugi::xml_document file;
    // The slash in a field's name leads through a group: "Sound/m_Switches" is the row m_Switches
    // in the group Sound. The row "other" belongs to no field and is passed over without an error.
    file.load_string(R"(<class><data name="m_Last" value="老白"/><data name="other" value="1"/>
        <group name="Sound"><data name="m_Switches"><vec value="False"/><vec value="1"/><vec value="0"/></data></group></class>)");
    SoundSetting read;
    EXPECT_EQ(SoundSetting::Layout().FromXml(&read, file.document_element()), "");
    EXPECT_EQ(read.m_Volume, 80) << "what is missing keeps its default";
    EXPECT_EQ(read.m_Switches, (std::vector<Truth>{false, true, false}));
    EXPECT_EQ(read.m_Last, "老白");

    pugi::xml_document written;
    SoundSetting::Layout().ToXml(&read, written.append_child("class"));
    SoundSetting again;
    SoundSetting::Layout().FromXml(&again, written.document_element());
    EXPECT_EQ(again.m_Switches, read.m_Switches);
    EXPECT_EQ(again.m_Last, read.m_Last);
}

TEST(Record, ItemsOfAListNameTheirClass)
{
    pugi::xml_document file;
    // The items stand directly under the parent, one element each, and their attribute decides
    // which class is created.
    file.load_string(R"(<dance><step type="Shake" time="1.5" strength="7"/><step type="Step" time="2"/></dance>)");
    Dance dance;
    ASSERT_EQ(Dance::Layout().FromXml(&dance, file.document_element()), "");
    ASSERT_EQ(dance.steps.size(), 2u);
    // A cast to a reference throws if the item has another class, so a wrong kind fails the test
    // without a check for null.
    EXPECT_EQ(dynamic_cast<Shake&>(*dance.steps[0]).strength, 7);
    EXPECT_EQ(dance.steps[1]->time, 2);

    BinaryWriter bytes;
    Dance::Layout().ToBinary(&dance, bytes);
    BinaryReader reader(bytes.bytes);
    Dance again;
    Dance::Layout().FromBinary(&again, reader);
    ASSERT_EQ(again.steps.size(), 2u);
    // Checks that the binary form keeps the class of an item and also the field inherited from
    // Step.
    EXPECT_EQ(dynamic_cast<Shake&>(*again.steps[0]).time, 1.5f);

    file.load_string(R"(<dance><step type="Jump"/></dance>)");
    // A class that isn't in Kinds() has to give an error, not a skipped item.
    EXPECT_NE(Dance::Layout().FromXml(&dance, file.document_element()), "");
}

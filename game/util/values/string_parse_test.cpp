#include "game/util/values/string_parse.h"

#include "game/util/values/data_serialize_util.h"
#include "game/util/values/number_text.h"
#include "game/util/values/string_ex.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::Pair;

namespace {

template <class T>
std::string Again(std::string_view text)
{
    T value{};
    return StringParseUtility::Parse(text, value) ? StringParseUtility::ToString(value) : "unreadable";
}

} // namespace

TEST(StringParse, ValuesReadAndWriteInTheFlatForm)
{
    struct {
        std::string (*again)(std::string_view);
        const char* text;
        const char* written;
    } cases[] = {
        {Again<glm::vec3>, "(1.5, 2, 3)", "(1.5, 2.0, 3.0)"},
        {Again<glm::vec3>, "1.26,2,-3", "(1.3, 2.0, -3.0)"},
        {Again<glm::vec3>, "1,2", "unreadable"},
        {Again<glm::vec3>, "1,2,x", "unreadable"},
        {Again<glm::vec3>, "1,,3", "unreadable"},
        {Again<glm::quat>, "1,2,3,4", "(1.0, 2.0, 3.0, 4.0)"},
        {Again<engine::Area>, "(0, 0, 100, 50)", "(0,0,100,50)"},
        {Again<engine::Color>, "(1, 0.5, 0)", "(1,0.5,0,1)"},
        {Again<engine::Color>, "RGBA(1, 0, 0, 0.5)", "(1,0,0,0.5)"},
        {Again<engine::Color>, "1,0", "unreadable"},
        {Again<engine::Color32>, "255,0,0", "(255,0,0,255)"},
        {Again<engine::Color32>, "300,0,0", "unreadable"},
        {Again<engine::AnimationCurve>, "(2,(0,0,0,0,0),(2,2,0,1,1))", "(2,(0,0,0,0,0),(2,2,0,1,1))"},
        {Again<engine::AnimationCurve>, "(2,(0,0,0,0,1))", "unreadable"},
        {Again<engine::AnimationCurve>, "(1,(0,0,0,0,1),7)", "unreadable"},
        {Again<engine::AnimationCurve>, "(4000000000,(0,0,0,0,1))", "unreadable"},
        {Again<engine::Gradient>, "(2,(0,1,0,0),(1,0,0,1),2,(0,1),(1,1))", "(2,(0,1,0,0),(1,0,0,1),2,(0,1),(1,1))"},
        {Again<engine::Gradient>, "(1,(0,1,0,0),1,(0,1),9)", "(1,(0,1,0,0),1,(0,1))"},
        {Again<engine::Gradient>, "(2,(0,1,0,0),1,(0,1))", "unreadable"},
        {Again<std::vector<int32_t>>, " (1, 2,3) ", "(1,2,3)"},
        {Again<std::vector<float>>, "1,,3", "(1,0,3)"},
        {Again<std::vector<int32_t>>, "", ""},
        {Again<bool>, "2", "True"},
        {Again<bool>, " TRUE ", "True"},
        {Again<bool>, "yes", "unreadable"},
        {Again<uint8_t>, " +7 ", "7"},
        {Again<uint8_t>, "256", "unreadable"},
        {Again<uint8_t>, "-1", "unreadable"},
        {Again<int64_t>, "-9223372036854775808", "-9223372036854775808"},
        {Again<int64_t>, "9223372036854775808", "unreadable"},
        {Again<int32_t>, "+-1", "unreadable"},
        {Again<float>, ".5", "0.5"},
        {Again<float>, "1e-60", "0"},
        {Again<float>, "1e60", "unreadable"},
        {Again<double>, "0.1", "0.1"},
        {Again<float>, "100000", "100000"},
    };
    for (const auto& each : cases)
        EXPECT_EQ(each.again(each.text), each.written) << each.text;

    glm::quat turn(0, 0, 0, 0);
    EXPECT_FALSE(StringParseUtility::ParseQuaternion("nonsense", turn));
    EXPECT_EQ(turn, glm::quat(1, 0, 0, 0));
    EXPECT_THROW(StringParseUtility::Parse<glm::vec3>("1,2"), std::runtime_error);
    EXPECT_EQ(ConvertUtil::ToInt32(" 42 ") + ConvertUtil::ToInt32("4x") + ConvertUtil::ToInt32("99999999999"), 42);
    EXPECT_EQ(TypeUtility::GetTypeName(*TypeUtility::GetType("int[]")), "int[]");
    EXPECT_EQ(TypeUtility::GetType("integer"), nullptr);
}

TEST(StringParse, NestedFormSplitsAtCommasOutsideBrackets)
{
    struct {
        const char* text;
        std::vector<std::string> items;
    } cases[] = {
        {"a, (b,c) ,d", {"a", "b,c", "d"}},
        {"（1,2）,3", {"（1,2）", "3"}},
        {"a,,b", {"a", ",b"}},
        {",a", {",a"}},
        {"x\r\n,y", {"x\n", "y"}},
        {"", {}},
        {"a),b", {"a),b"}},
    };
    for (const auto& each : cases)
        EXPECT_EQ(DataSerializeUtil::Split(each.text), each.items) << each.text;
    EXPECT_EQ(DataSerializeUtil::TrimItem(" ((1)) "), "(1)");
    EXPECT_EQ(DataSerializeUtil::FromString<glm::vec3>("(1, 2,3)"), glm::vec3(1, 2, 3));

    using Prices = std::map<std::string, int32_t>;
    EXPECT_EQ(DataSerializeUtil::ToString(Prices{{"a", 1}, {"b", 2}}), "(a,1),(b,2)");
    EXPECT_THROW(DataSerializeUtil::FromString<Prices>("(a,1),(b)"), std::runtime_error);
    EXPECT_THROW(DataSerializeUtil::FromString<engine::Color>("1,2,3"), std::runtime_error);
    EXPECT_EQ(DataSerializeUtil::FromString<engine::Color>("1,2,3,4,5"), (engine::Color{1, 2, 3, 4}));
    engine::Gradient gradient{{{1, 0}}, {{{1, 1, 1, 1}, 0}}};
    EXPECT_EQ(DataSerializeUtil::ToString(gradient), "((1,0)),(((1,1,1,1),0))");

    std::vector<std::string> texts;
    DataSerializeUtil::ToStringData<int32_t>(5, texts);
    DataSerializeUtil::ToStringData<int32_t>({}, texts);
    DataSerializeUtil::ToStringData<std::string>("x", texts);
    size_t index = 0;
    EXPECT_EQ(DataSerializeUtil::FromStringData<int32_t>(texts, index), 5);
    EXPECT_EQ(DataSerializeUtil::FromStringData<int32_t>(texts, index), 0);
    EXPECT_EQ(DataSerializeUtil::FromStringData<std::string>(texts, index), "x");
    EXPECT_EQ(index, texts.size());
    EXPECT_EQ(DataSerializeUtil::FromStringData<int32_t>(texts, index), 0) << "behind the end";
}

TEST(StringParse, StringExRoundsAndForgives)
{
    EXPECT_EQ(StringEx::GetValue<int32_t>("2.5"), 2);
    EXPECT_EQ(StringEx::GetValue<int32_t>("3.5"), 4);
    EXPECT_EQ(StringEx::GetValue<int32_t>("1e3"), 1000);
    EXPECT_EQ(StringEx::GetValue<int32_t>("2147483648"), 0);
    EXPECT_EQ(StringEx::GetValue<int32_t>("2147483647"), 2147483647);
    EXPECT_EQ(StringEx::GetValue<int64_t>("9223372036854775808"), 0);
    EXPECT_EQ(StringEx::GetValue<uint8_t>("-1"), 0);
    EXPECT_EQ(StringEx::GetValue<float>("abc"), 0);
    EXPECT_EQ(StringEx::GetValue<glm::vec3>("((1, 2), 3)"), glm::vec3(1, 2, 3));
    EXPECT_EQ(StringEx::GetValue<glm::vec3>("1,2"), glm::vec3(0));
    EXPECT_EQ(StringEx::ConverToString(glm::vec3(1.5f, 0, -2)), "(1.5,0,-2)");
    EXPECT_EQ(StringEx::ConverToString(std::vector<int32_t>{1, 2, 3}), "1,2,3");
    EXPECT_EQ(StringEx::ConverToString(std::map<std::string, int32_t>{{"hp", 100}, {"mp", 50}}), "hp:100,mp:50");
    EXPECT_THAT(StringEx::ParseMap("a:1,a:2,b"), ElementsAre(Pair("a", "1")));
    EXPECT_THAT(StringEx::ParseList(" x , , y "), ElementsAre("x", "", "y"));
    EXPECT_EQ(StringEx::ReplaceFirst("a,b,c", ",", ""), "ab,c");
    engine::Color color;
    EXPECT_TRUE(StringEx::ParseColor("255,0,51,255", color));
    EXPECT_EQ(color, (engine::Color{1, 0, 0.2f, 1}));
    EXPECT_FALSE(StringEx::ParseColor("0,0,0,0", color));
    for (const char* range : {"1~3", "3~1"}) {
        float drawn = StringEx::GetRandom(range);
        EXPECT_GE(drawn, 1);
        EXPECT_LE(drawn, 3);
    }
    EXPECT_EQ(StringEx::GetRandom(" 5 "), 5);
    EXPECT_EQ(StringEx::GetRandom("abc"), 0);
}

TEST(StringParse, BytesAndCharacters)
{
    EXPECT_EQ(StringParseUtility::GetString("\xC4\xE3"), "你");
    EXPECT_EQ(StringParseUtility::GetString("\xE4\xBD"), "浣") << "an unfinished sequence is GB2312";
    std::vector<int8_t> padded = {0x41, 0, 0x42, 0, 0};
    EXPECT_EQ(StringParseUtility::SbytesToStr(padded), std::string("A\0B", 3));
    EXPECT_EQ(StringParseUtility::HexStrToBytes("41f"), "A");
    EXPECT_EQ(StringParseUtility::BytesToHexStr("\xC4\x0A"), "C40A");
    EXPECT_THROW(StringParseUtility::HexStrToBytes("4x"), std::runtime_error);
    EXPECT_EQ(StringParseUtility::Hash("ab"), 3202);
    EXPECT_EQ(StringParseUtility::Hash("😀"), 0xD83D * 32 + 0xDE00) << "counts UTF-16 units";
    EXPECT_TRUE(StringParseUtility::IsStandardFileName("a中文"));
    EXPECT_FALSE(StringParseUtility::IsStandardFileName("中文"));
    EXPECT_FALSE(StringParseUtility::IsStandardFileName("a/b"));
    EXPECT_TRUE(StringParseUtility::IsOnlyContainsChinese("中文"));
    EXPECT_FALSE(StringParseUtility::IsOnlyContainsChinese("中a"));
    EXPECT_TRUE(StringParseUtility::IsBig5Code("中"));
    EXPECT_TRUE(StringParseUtility::IsChineseLetter("😀中", 2));

    std::vector<std::string> marks = {"name", "age"};
    EXPECT_THAT(StringParseUtility::ParseSymbol("[name]Bob[/] [age]30[/]", marks),
                ElementsAre(Pair("name", "Bob"), Pair("age", "30")));
    EXPECT_THAT(StringParseUtility::ParseSymbol("[name][/]", marks), ElementsAre(Pair("", "[name][/]")));

    BinaryWriter writer;
    StringParseUtility::WriteString(writer, "a" + std::string(70000, 'x'));
    std::string wide;
    for (int i = 0; i < 40000; ++i)
        wide += "中";
    StringParseUtility::WriteString(writer, wide, common::Encoding::Gb2312);
    BinaryReader reader(writer.bytes);
    EXPECT_EQ(StringParseUtility::ReadString(reader).size(), 65535u);
    EXPECT_EQ(StringParseUtility::ReadString(reader, common::Encoding::Gb2312).size(), 32767u * 3);
    EXPECT_EQ(reader.Left(), 0u);
}

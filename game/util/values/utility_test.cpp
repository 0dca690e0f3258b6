#include "common/json.h"
#include "game/util/values/utility.h"

#include "game/util/files/crc.h"
#include "game/util/guid_utility.h"
#include "game/util/layer_util.h"
#include "game/util/math_util.h"
#include "game/util/safe_containers.h"
#include "game/util/scene_object_ex.h"
#include "game/util/values/custom_map.h"
#include "game/util/values/json_extension.h"
#include "game/util/values/unicode_manager.h"
#include "game/util/values/word_filter.h"
#include "game/util/values/xml_utility.h"

#include <gmock/gmock.h>

#include <numbers>

using testing::ElementsAre;

TEST(Utility, ReadsLeadingNumbers)
{
    struct {
        const char* text;
        int32_t atoi;
        int64_t atoll;
    } cases[] = {
        {"  -42abc", -42, 0}, {"+5", 5, 5},       {"abc", 0, 0}, {"+", 0, 0},   {"99999999999", 0, 99999999999},
        {"\u300012", 12, 12}, {"12\uFF13", 0, 0}, {"", 0, 0},    {"7 8", 7, 7},
    };
    for (const auto& each : cases) {
        EXPECT_EQ(Utility::Atoi(each.text), each.atoi) << each.text;
        EXPECT_EQ(Utility::Atoll(each.text), each.atoll) << each.text;
    }
    EXPECT_EQ(Utility::String_to_time("01:02:03"), 3723u);
    EXPECT_EQ(Utility::String_to_time("1:2"), 4294967295u);
    EXPECT_EQ(Utility::ParseUInt64("0x1F", 0), 31u);
    EXPECT_EQ(Utility::GUID2Str("32"), "10");
    EXPECT_EQ(Utility::GUID2Str("0"), "0");
    EXPECT_EQ(Utility::Str2GUID(Utility::GUID2Str("18446744073709551615")), 18446744073709551615u);
}

TEST(Utility, SplitsAndCuts)
{
    Utility::Texts pieces = {"kept"};
    Utility::SplitStringBy("a,,b,", pieces, ',');
    EXPECT_THAT(pieces, ElementsAre("kept", "a", "", "b", ""));
    struct {
        const char* text;
        int limit;
        Utility::Texts pieces;
    } cases[] = {
        {"a;b", 0, {"a", "b"}},
        {"a;b;", 0, {"a", "b"}},
        {";a", 0, {"", "a"}},
        {"", 0, {}},
        {";", 0, {""}},
        {";;", 0, {"", ""}},
        {"a;b;c;d", 3, {"a", "b", "c;d"}},
        {"a;b;c;", 2, {"a", "b;c;"}},
    };
    for (const auto& each : cases) {
        EXPECT_EQ(Utility::Split_by_times(each.text, pieces, ';', each.limit), int(each.pieces.size()));
        EXPECT_EQ(pieces, each.pieces) << each.text;
        if (each.limit == 0) {
            Utility::Split_by(each.text, pieces, ';');
            EXPECT_EQ(pieces, each.pieces) << each.text;
        }
    }
    int id = 0;
    EXPECT_EQ(Utility::IsButton("#BUTTON12#Buy", id), 10);
    EXPECT_EQ(id, 12);
    EXPECT_EQ(Utility::IsButton("#BUTTONEND#", id) + Utility::IsButton("#BUTTON#", id) + Utility::IsButton("#", id), 0);
    EXPECT_EQ(Utility::IsButtonEnd("#BUTTONEND#"), 11);
    EXPECT_EQ(Utility::IsButton("#BUTTON12", id), 9) << "never more than there is";
    EXPECT_EQ(Utility::FromBase64String("YQ"), "a");
    EXPECT_EQ(Utility::Base64Decode("abc"), "YWJj");
    EXPECT_EQ(Utility::Strcmp("abc", "ab"), 1);
    EXPECT_EQ(Utility::Strcmp("abc", "abd"), -1);
    EXPECT_EQ(Utility::Replace_all("aXbX", "X", "--"), "a--b--");
    for (auto [text, cut] : {std::pair{"中文字", "中文"}, {"abcd", "abcd"}, {"abcde", "abcd"}, {"a😀b", "a"}}) {
        std::string limited = text;
        Utility::CheckTextLimit(limited, 4);
        EXPECT_EQ(limited, cut);
    }
    EXPECT_TRUE(Utility::IsEmojiCharacter(0x0B) && Utility::IsEmojiCharacter(0xD83D) &&
                Utility::IsEmojiCharacter(0x25B6));
    EXPECT_FALSE(Utility::IsEmojiCharacter('\n') || Utility::IsEmojiCharacter(0x25B5) ||
                 Utility::IsEmojiCharacter('A'));
    EXPECT_TRUE(UnicodeManager::IsGbkValid('A') && UnicodeManager::IsGbkValid(0x4E2D));
    EXPECT_FALSE(UnicodeManager::IsGbkValid(0x3000) || UnicodeManager::IsGbkValid(0xD83D));
}

TEST(Utility, NumbersOfEffectsAndIds)
{
    EXPECT_EQ(uint32_t(MathUtil::RGBAToARGB(MathUtil::RGBA(0x12, 0x34, 0x56, 0x78))), 0x78123456u);
    EXPECT_EQ(MathUtil::Align(5, 4), 8);
    EXPECT_EQ(MathUtil::Align(8, 4), 8);
    EXPECT_EQ(MathUtil::Align(-5, 4), 0);
    EXPECT_EQ(MathUtil::Align(7, 0), 0);
    EXPECT_EQ(MathUtil::HiPart(int32_t(0x8001FFFF)), -32767);
    EXPECT_EQ(MathUtil::LoPart(int32_t(0x8001FFFF)), -1);
    EXPECT_EQ(MathUtil::Lerp({0, 0, 0}, {0, 0, 10}, {5, 5, 5}), 0.5f);
    EXPECT_NEAR(Vec2::Angle({1, 0}, {-1, 0}), std::numbers::pi, 1e-6);
    EXPECT_NEAR(Vector2Extension::Rotate({1, 0}, 90).y, 1, 1e-6);
    engine::AnimationCurve curve{{{0, 0, 0, 0}, {4, 8, 2, 2}}};
    EXPECT_EQ(MathUtil::CurveEvaluate(curve, 1), 8);
    EXPECT_NEAR(MathUtil::CurveEvaluate(curve, 0.5f), 3, 1e-5);
    curve.keys.push_back({8, 1, 0, 0});
    EXPECT_EQ(MathUtil::CurveEvaluate(curve, 1), 1) << "follows the curve as it is now";

    uint64_t monster = (uint64_t(2) << 60) + (uint64_t(2748) << 48) + 5;
    EXPECT_TRUE(GUIDUtility::IS_MONSTER_GUID(monster) && GUIDUtility::IS_ROLE_GUID(monster));
    EXPECT_FALSE(GUIDUtility::IS_PLAYER_GUID(monster) || GUIDUtility::IS_PLAYER_GUID(0));
    EXPECT_TRUE(GUIDUtility::IS_CLIENT_PLAYER_GUID(uint64_t(1) << 60));
    EXPECT_EQ(GUIDUtility::GUID_ZONE_PART(monster), 2748);
    EXPECT_EQ(GUIDUtility::GUID_INC_PART(monster), 5u);
    EXPECT_NE(GUIDUtility::Generate_String_16(), GUIDUtility::Generate_String_16());

    EXPECT_EQ(CRC::CalculateDigest("123456789"), 0xCBF43926u);
    CRC crc;
    crc.Init();
    for (char c : std::string_view("123456789"))
        crc.UpdateByte(uint8_t(c));
    EXPECT_EQ(crc.GetDigest(), 0xCBF43926u);
    EXPECT_EQ(LayerUtil::LayerToMask(37), 0x20);
}

TEST(Utility, JsonValuesOfOtherKinds)
{
    nlohmann::json node = {{"f", 3.9}, {"t", true}, {"s", "12"}, {"l", 5000000000}, {"i", -7}, {"n", nullptr}};
    EXPECT_EQ(JsonExtension::AsInt(node["f"]), 3);
    EXPECT_EQ(JsonExtension::AsInt(node["t"]), 1);
    EXPECT_EQ(JsonExtension::AsInt(node["i"]), -7);
    EXPECT_EQ(JsonExtension::AsInt(node["s"]) + JsonExtension::AsInt(node["l"]) + JsonExtension::AsInt(node["n"]), 0);
    EXPECT_EQ(JsonExtension::AsDouble(node["s"]), 12);
    EXPECT_EQ(JsonExtension::AsString(node["i"]) + JsonExtension::AsString(node["t"]), "true");
    EXPECT_TRUE(JsonExtension::IsMember(node, "f"));
    EXPECT_FALSE(JsonExtension::IsMember(node["f"], "f"));
}

TEST(Utility, ContainersForgiveBadPlaces)
{
    std::vector<int> numbers = {1, 2, 3, 4, 5, 6, 7, 8, 9, 10};
    EXPECT_EQ(SafeOPUtility::SafeGetArray(numbers, -1, 9) + SafeOPUtility::SafeGetArray(numbers, 10, 9), 18);
    int lengths[] = {4, 10};
    EXPECT_THAT(ArrayEx::SplitByLength<int>(numbers, lengths),
                ElementsAre(ElementsAre(1, 2, 3, 4), ElementsAre(5, 6, 7, 8, 9, 10)));
    EXPECT_EQ(ArrayEx::CutHeadByLength(numbers, 20).size(), 10u);
    EXPECT_TRUE(numbers.empty());
    std::vector<std::pair<int, int>> pairs;
    EXPECT_TRUE(SafeOPUtility::SafeAddList(pairs, {1, 2}));
    EXPECT_FALSE(SafeOPUtility::SafeAddList(pairs, {1, 2}));
}

TEST(WordFilter, FindsEveryWordAndMasksIt)
{
    struct {
        std::vector<const char*> words;
        const char* text;
        const char* masked;
        int count;
    } cases[] = {
        {{"abc", "b"}, "abd", "a*d", 1},
        {{"ab", "b"}, "ab", "**", 2},
        {{"aa"}, "aaa", "***", 2},
        {{"Bad"}, "bad Bad", "bad ***", 1},
        {{""}, "abc", "abc", 0},
        {{"坏人"}, "你是坏人吗😀", "你是**吗😀", 1},
        {{"abcd", "bc", "c"}, "xabcx", "xa**x", 2},
        {{"he", "she", "hers"}, "ushers", "u*****", 3},
        {{}, "abc", "abc", 0},
    };
    for (const auto& each : cases) {
        DFA words;
        for (const char* word : each.words)
            words.AddKeyword(word);
        TestDFACallBack counter;
        std::string text = each.text;
        words.Search(text, counter);
        EXPECT_EQ(counter.count, each.count) << each.text;
        EXPECT_EQ(text, each.text);
        words.Search(text);
        EXPECT_EQ(text, each.masked);
        words.ClearKeyword();
        counter.count = 0;
        words.Search(text, counter);
        EXPECT_EQ(counter.count, 0);
    }
}

TEST(CustomMap, BlockOfBytesThereAndBack)
{
    CustomMap map;
    std::string none = "left";
    EXPECT_TRUE(map.ToStream(none));
    EXPECT_EQ(none, "");
    std::string bytes;
    map.SetInt("lv", 5);
    ASSERT_TRUE(map.ToStream(bytes));
    EXPECT_EQ(bytes, std::string("\1\0\2\0\0\0lv\5\0\0\0\0\0", 14));
    map.SetStr("名", "值");
    ASSERT_TRUE(map.ToStream(bytes));
    CustomMap read;
    EXPECT_TRUE(read.FromStream(bytes));
    EXPECT_EQ(read.GetInt("lv"), 5);
    EXPECT_EQ(read.GetStr("名"), "值");
    EXPECT_EQ(read.GetStr("missing"), "");
    for (size_t length = 1; length < bytes.size(); ++length)
        EXPECT_FALSE(read.FromStream(bytes.substr(0, length))) << length;
    EXPECT_EQ(read.GetInt("lv"), 5) << "what stood before the fault stays";

    std::string twice("\2\0\1\0\0\0a\1\0\0\0\1\0\0\0a\2\0\0\0\0\0", 22);
    EXPECT_FALSE(read.FromStream(twice));
    EXPECT_EQ(read.GetInt("a"), 1);

    struct {
        uint16_t num = 9;
        std::vector<uint8_t> buf;
    } info;
    map.SetStr("long", std::string(70000, 'x'));
    EXPECT_FALSE(map.Serialize(info));
    EXPECT_EQ(info.num, 0);
    map.SetStr("long", "short");
    EXPECT_TRUE(map.Serialize(info));
    EXPECT_TRUE(read.Deserialize(info));
    EXPECT_EQ(read.GetStr("long"), "short");
}

TEST(XmlUtility, MissingAndUnreadableValues)
{
    pugi::xml_document document;
    document.load_string("<r a='12' bad='abc' big='99999999999' t='TRUE' c='A' d='7'>own<x>1<y>2</y></x></r>");
    pugi::xml_node xml = document.first_child();
    EXPECT_EQ(XmlUtility::ReadInt32(xml, "a", 5), 12);
    EXPECT_EQ(XmlUtility::ReadInt32(xml, "none", 5), 5);
    EXPECT_EQ(XmlUtility::ReadInt32(xml, "big", 5), 5);
    EXPECT_TRUE(XmlUtility::ReadBoolean(xml, "t", false));
    EXPECT_EQ(XmlUtility::ReadChar(xml, "c", 'z'), 'A');
    EXPECT_EQ(XmlUtility::ReadChar(xml, "d", 'z'), 'z');
    EXPECT_EQ(XmlUtility::ReadString(xml, ""), "own12");
    EXPECT_EQ(XmlUtility::ReadString(xml, "+x/y"), "2");
    EXPECT_EQ(XmlUtil::ReadInt32(xml, "none", 5), 0);
    EXPECT_EQ(XmlUtil::ReadInt32(xml, "bad", 5), 5);
    EXPECT_THROW(XmlUtil::ReadInt32(xml, "bad"), std::runtime_error);
    EXPECT_THROW(XmlUtil::ReadBoolean(xml, "none"), std::runtime_error);
    XmlUtil::Write(xml, "f", 0.1f);
    XmlUtil::Write(xml, "+x", true);
    XmlUtil::Write(xml, "a", "new");
    EXPECT_EQ(XmlUtil::ReadString(xml, "f") + XmlUtil::ReadString(xml, "a"), "0.1new");
    EXPECT_STREQ(xml.last_child().child_value(), "True");
}

TEST(XmlUtility, FileKeepsItsEncoding)
{
    std::string path = testing::TempDir() + "halvric_xml_file." + std::to_string(getpid());
    XmlFile file;
    file.OpenForWrite(path, "root");
    XmlUtil::Write(file.Element(), "name", "你好");
    ASSERT_TRUE(file.Save());
    XmlFile read;
    ASSERT_TRUE(read.Read(path));
    EXPECT_EQ(XmlUtil::ReadString(read.Element(), "name"), "你好");
    read.AppendNode(file.Element());
    EXPECT_EQ(read.GetAttributeValue("root", "name"), "你好");
    EXPECT_TRUE(read.RemoveNode("/root/root"));
    EXPECT_FALSE(read.RemoveNode("/root"));
    std::remove(path.c_str());
    ASSERT_TRUE(read.Read(path));
    EXPECT_FALSE(read.Element());
}

#include "common/encoding.h"

#include <gtest/gtest.h>

using common::Encoding;

TEST(Encoding, DoubleByteTextsReadAsTheSameText)
{
    EXPECT_EQ(common::Decode("\xC4\xE3\xBA\xC3 ok", Encoding::Gb2312), "你好 ok");
    EXPECT_EQ(common::Decode("\xA7\x41\xA6\x6E", Encoding::Big5), "你好");
    EXPECT_EQ(common::Encode("你好 ok", Encoding::Gb2312), "\xC4\xE3\xBA\xC3 ok");
    EXPECT_EQ(common::Encode("你😀", Encoding::Gb2312), "\xC4\xE3?") << "unknown characters become one byte";
    EXPECT_EQ(common::Decode("\xC4", Encoding::Gb2312), "\uFFFD") << "cut inside a character";
}

TEST(Encoding, GuessesUtf8ByItsStructure)
{
    struct {
        const char* bytes;
        bool utf8;
        const char* text;
    } cases[] = {
        {"", true, ""},
        {"plain and long enough", true, "plain and long enough"},
        {"你好", true, "你好"},
        {"\xEF\xBB\xBF你", true, "你"},
        {"\xC4\xE3", false, "你"},
        {"12345678\xC4\xE3", false, "12345678你"},
        {"\xC4\xE3\xE4\xBD", false, "你浣"}, // ends inside what looks like a sequence
        {"\xF8\x88\x80\x80\x80", true, "\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD"},
        {"\xED\xA0\x80", true, "\uFFFD\uFFFD\uFFFD"}, // half of a pair is no character
    };
    for (const auto& each : cases) {
        EXPECT_EQ(common::IsUtf8(each.bytes), each.utf8) << each.text;
        EXPECT_EQ(common::DecodeUnknown(each.bytes), each.text);
    }
}

TEST(Encoding, KnowsEveryCharacterOfTheCodePage)
{
    int known = 0;
    for (char32_t character = 0x80; character < 0x10000; ++character)
        known += common::DoubleByteCode(character, Encoding::Gb2312) > 0xFF;
    EXPECT_EQ(known, 21791);
    EXPECT_EQ(common::DoubleByteCode(0x4E2D, Encoding::Gb2312), 0xD6D0);
    EXPECT_EQ(common::DoubleByteCode(0x1F600, Encoding::Gb2312), 0);
}

TEST(Encoding, CountsAndCutsInUtf16Units)
{
    EXPECT_EQ(common::Utf16Length("a你😀"), 4u);
    EXPECT_EQ(common::ToUtf16("a你😀"), u"a你😀");
    EXPECT_EQ(common::FromUtf16(u"a你😀"), "a你😀");
    EXPECT_EQ(common::FromUtf16(std::u16string(1, char16_t(0xD83D))), "\uFFFD");
    EXPECT_EQ(common::Utf16Prefix("a你😀b", 3), "a你") << "never half a pair";
    EXPECT_EQ(common::Utf16Prefix("a你😀b", 4), "a你😀");
}

#include "common/utf8.h"

#include <gtest/gtest.h>

TEST(Utf8, MalformedBytesBecomeReplacements)
{
    const struct {
        std::string_view text, repaired;
    } cases[] = {
        {"", ""},
        {"plain text longer than a word", "plain text longer than a word"},
        {"龙🐉é", "龙🐉é"},
        {"a\xC3", "a\uFFFD"},
        {"\xE9\xBE", "\uFFFD"},                 // one character cut short
        {"\xC0\x80", "\uFFFD\uFFFD"},           // overlong
        {"\xED\xA0\x80", "\uFFFD\uFFFD\uFFFD"}, // a surrogate
        {"\xF4\x90\x80\x80", "\uFFFD\uFFFD\uFFFD\uFFFD"},
        {"eight letters \xFF and more", "eight letters \uFFFD and more"},
    };
    std::string text = "left over";
    for (const auto& [given, expected] : cases) {
        common::AssignUtf8(text, given);
        EXPECT_EQ(text, expected);
    }
    EXPECT_EQ(common::CutUtf8("a龙b", 3), "a");
    EXPECT_EQ(common::CutUtf8("a龙b", 4), "a龙");
    EXPECT_EQ(common::CutUtf8("a龙b", 9), "a龙b");
}

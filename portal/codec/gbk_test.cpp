#include "portal/codec/gbk.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

namespace portal {

TEST(Gbk, TableHoldsTheCharactersOfTheStandard)
{
    const auto table = gbkCodeTable();
    ASSERT_EQ(table.size(), 32096u);
    EXPECT_EQ(std::ranges::count(table, 0), 8251);
    EXPECT_EQ(std::ranges::count_if(table, [](char16_t c) { return c >= 0xE000 && c <= 0xF8FF; }), 1973);
    EXPECT_EQ(std::set<char16_t>(table.begin(), table.end()).size(), 23845u + 1);
    const std::pair<int, char16_t> rows[] = {
        {0x8140, 0x4E02}, {0x817F, 0},      {0x81FF, 0},      {0x8230, 0},      {0xA1A1, 0x3000}, {0xA1A4, 0x00B7},
        {0xA1AA, 0x2014}, {0xA2E3, 0x20AC}, {0xA3A4, 0xFFE5}, {0xA6D9, 0xE78D}, {0xA8BC, 0xE7C7}, {0xA8BF, 0x01F9},
        {0xA140, 0xE4C6}, {0xA7A0, 0xE765}, {0xAAA1, 0xE000}, {0xAFFE, 0xE233}, {0xB0A1, 0x554A}, {0xD7FA, 0xE810},
        {0xF8A1, 0xE234}, {0xFDFE, 0xE467}, {0xFE50, 0x2E81}, {0xFE51, 0xE816}, {0xFE80, 0x4723}, {0xFE9F, 0x4DAE},
    };
    for (const auto& [code, point] : rows)
        EXPECT_EQ(table[size_t(code - 0x8140)], point) << std::hex << code;
}

TEST(Gbk, ConvertsEveryInputOrThrows)
{
    using namespace std::string_literals;
    const std::pair<std::string, std::string> cases[] = {
        {"", ""},
        {"plain\n", "plain\n"},
        {"\x80", "\xC2\x80"},
        {"\xB0\xA1", "啊"},
        {"\xA1\xA1", "\u3000"},
        {"\xA8\xBC", "\xEE\x9F\x87"},
        {"\xA3\xA4", "\uFFE5"},
        {"\x81\x7F", "\0"s},
        {"\xB0\nx", "\0x"s}, // the line feed belongs to the lead byte
        {"\x81\x30", ""},
        {"\xFE\xA0", ""},
        {"\xFF\x41", ""},
        {"\x82\x30\xA0\x30", "\0\0"s},
    };
    for (const auto& [bytes, text] : cases)
        EXPECT_EQ(gbkToUtf8(bytes), text);
    EXPECT_THROW(gbkToUtf8("a\xB0"), std::out_of_range);
}

} // namespace portal

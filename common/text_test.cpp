#include "common/text.h"

#include <gtest/gtest.h>

using namespace common;

TEST(Text, ValuesGoWhereTheirNumberStands)
{
    struct Case {
        const char *text, *filled;
    };
    for (const auto& [text, filled] : {Case{"{1} of {0}", "b of 7"},
                                       {"{0}{0}", "77"},
                                       {"{2} {x} {", "{2} {x} {"},
                                       {"{{0}}", "{7}"},
                                       {"{-1}{ 0}{0 }", "{-1}{ 0}{0 }"},
                                       {"", ""}})
        EXPECT_EQ(FillText(text, {7, "b"}), filled);
    EXPECT_EQ(FillText("{0} {1}", {0.5, std::string("{0}")}), "0.5 {0}") << "a value isn't filled again";
}

TEST(Text, WholeNumbersAreNothingElse)
{
    EXPECT_EQ(WholeNumber<int>("-12"), -12);
    EXPECT_EQ(WholeNumber<uint8_t>("ff", 16), 255);
    for (const char* text : {"", " 1", "1 ", "+1", "1.5", "300"})
        EXPECT_EQ(WholeNumber<uint8_t>(text), std::nullopt) << text;
    EXPECT_EQ(Split("a,,b", ',').size(), 3u);
    EXPECT_EQ(Trimmed(" \ta b\r\n"), "a b");
}

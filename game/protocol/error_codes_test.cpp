/*
 * Checks that a few listed codes give their exact text, and that 0, -1, 5000 and other codes
 * without one give an empty text.
 */
#include "game/protocol/error_codes.h"

#include <gtest/gtest.h>

TEST(ErrorCodes, Texts)
{
    const std::pair<int, const char*> cases[] = {
        {3, "账号已在线"}, {3001, "元宝不足"}, {3810, "该账号下所属的身份证号，在线玩家账号已达上限。"},
        {0, ""},           {3529, ""},         {63, ""},
        {64, ""},          {3811, ""},         {-1, ""},
        {5000, ""},        {999, ""},
    };
    for (const auto& [code, text] : cases)
        EXPECT_EQ(protocol::CErrInfo::GetErrDesc(code), text) << code;
}

/*
 * Pins the seller check and the price conversion at their edges: each fault of the input, and the
 * last price that fits a field beside the first that doesn't.
 */
#include "game/protocol/role_sale.h"

#include <gtest/gtest.h>

using namespace protocol;

TEST(RoleSale, TheSellerIsRecognised)
{
    const struct {
        const char *code, *lastSix, *number;
        e_Client_Err error;
    } cases[] = {
        {"1234", "12345x", "11010519491231345X", e_Client_Err_IdCardCheck_Match},
        {"1234", "31345x", "11010519491231345X", e_Client_Err_None},
        {"", "31345X", "11010519491231345X", e_Client_Err_CheckVerifyCode_Empty},
        {"1234", "1345X", "11010519491231345X", e_Client_Err_IdCardCheck_Count},
        {"1234", "31345X", "", e_Client_Err_IdCardCheck_Match}, // the server never told a number
    };
    for (const auto& [code, lastSix, number, error] : cases)
        EXPECT_EQ(CheckSeller(code, lastSix, number), error) << lastSix << " of " << number;
}

TEST(RoleSale, PricesDontWrapRound)
{
    // The i32 limit is 2147483647: 21474836 * 100 stays 47 below it, while one more gives
    // 2147483700.
    EXPECT_EQ(InHundredths<i32>(21474836), 2147483600);
    EXPECT_EQ(InHundredths<i32>(21474837), std::nullopt);
    EXPECT_EQ(InHundredths<u32>(42949672), 4294967200u);
    EXPECT_EQ(InHundredths<u32>(42949673), std::nullopt);
    EXPECT_EQ(InHundredths<i32>(0), std::nullopt);
    // The product is about twice INT64_MAX, so even a 64-bit field must refuse it.
    EXPECT_EQ(InHundredths<i64>(INT64_MAX / 50), std::nullopt);
}

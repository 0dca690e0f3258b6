/*
 * Compares page addresses, prices and picture texts with expected results written out in full. The
 * tables of cases print their input when one fails, since the loop alone wouldn't tell which it
 * was.
 */
#include "common/json.h"
#include "game/protocol/treasure_house.h"

#include <gtest/gtest.h>

namespace protocol {
namespace {

TEST(TreasureHouse, PagesByTheirWords)
{
    const CbgVisitor lin{"lin&x=1", "7", "1001", "55"};
    // The name holds '&' and '=' and the ticket '/' and '+', so these addresses match only if both
    // are encoded. Left raw, the name would add a field x of its own.
    const std::string login = "userName=lin%26x%3D1&gameServerId=7&roleGuid=1001&accountId=55&accessCode=t%2F%2B";
    const std::pair<const char*, std::string> cases[] = {
        {"BindPhone", "http://a/#/pages/center/bindPhone?" + login},
        {"ZFT_WITHDRAWAL_SIGN", "http://a/#/?zftPage=intro&" + login},
        {"SellBuy|123", "http://a/#/?" + login + "&goodsId=123"},
        {"SellBuy|1&accountId=2", "http://a/#/?" + login + "&goodsId=1%26accountId%3D2"},
        {"RoleSellDetail|9", "http://a/#/?" + login + "&goodsId=9&type=1"},
        {"CL|", "http://a/#/?" + login},
        {"CL|ZFT_WITHDRAWAL_ILLUS", "http://a/#/?zftPage=signingillus&" + login},
        {"CL|12", "http://a/#/?" + login + "&goodsId=12"},
        {"CL|0", "http://a"},
        {"CL|abc", "http://a"},
        {"Whatever", "http://a"},
        {"Forbidden", ""},
        {"||", ""},
    };
    for (const auto& [params, address] : cases)
        EXPECT_EQ(CbgPageAddress("http://a", params, "t/+", lin), address) << params;
    // One empty field is enough to lose the page, even for words that otherwise have one.
    EXPECT_EQ(CbgPageAddress("http://a", "SellBuy|123", "t", {"lin", "7", "", "55"}), "http://a") << "no role yet";
}

TEST(TreasureHouse, PricesAreReadExactly)
{
    // 42949672.95 is 4294967295 hundredths, the most a u32 holds. One hundredth more must give
    // none and not wrap round to 0.
    const std::pair<const char*, std::optional<u32>> cases[] = {
        {"10", 1000},        {"10.5", 1050}, {"0.05", 5}, {"10.55", 1055}, {"42949672.95", 4294967295},
        {"42949672.96", {}}, {"10.555", {}}, {"10.", {}}, {".5", {}},      {"-1", {}},
        {"1.-5", {}},        {"1e3", {}},    {"", {}}};
    for (const auto& [text, price] : cases)
        EXPECT_EQ(ReadPrice(text), price) << text;
    EXPECT_EQ(PriceText(12345), "123.45元");
    EXPECT_EQ(PriceText(12300), "123元");
    EXPECT_EQ(PriceText(5), "0.05元");
}

TEST(TreasureHouse, PicturesStayOneJsonText)
{
    EXPECT_EQ(CbgPictures("", ""), R"({"tips_url":"", "icons_url":""})");
    EXPECT_EQ(CbgPictures("http://a/1.png", "http://a/2.png"),
              R"({"tips_url":"http://a/1.png", "icons_url":"http://a/2.png"})");
    // Pasted in raw, this would close the string and add a price field. Two fields after parsing,
    // and the same text read back, show that it stayed inside its quotes.
    const std::string nasty = "a\",\"price\":1,\"b\":\"\\";
    // 0xff never occurs in UTF-8, so this call also shows that such a byte neither throws nor
    // spoils the JSON.
    const auto read = nlohmann::json::parse(CbgPictures(nasty, "\xff"));
    EXPECT_EQ(read.size(), 2u);
    EXPECT_EQ(read["tips_url"], nasty);
}

} // namespace
} // namespace protocol

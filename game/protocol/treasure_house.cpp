/*
 * Turns the words of a ticket request into a web address, and converts prices and picture
 * addresses to the text and numbers the market uses. CbgPageAddress splits the words, picks a page
 * by the first of them and joins the visitor's login to it, percent-encoded. ReadPrice and
 * PriceText go opposite ways between yuan and hundredths, in whole numbers throughout, so nothing
 * is rounded. No state is kept between calls.
 */
#include "game/protocol/treasure_house.h"

#include "common/encoding.h"
#include "common/json.h"
#include "common/text.h"
#include "game/util/values/utility.h"

#include <fmt/format.h>

namespace protocol {
namespace {

// Text that isn't a whole number counts as 0, so "abc" is refused just like "0", while "12"
// passes.
bool IsGoodsNumber(std::string_view text)
{
    return common::WholeNumber<int64_t>(text).value_or(0) >= 1;
}

} // namespace

std::string CbgPageAddress(std::string_view entry, std::string_view params, std::string_view ticket,
                           const CbgVisitor& visitor)
{
    Utility::Texts parts;
    Utility::SplitStringBy(params, parts, '|');
    // Empty pieces go before the first is looked at: "||" leaves nothing and gives an empty
    // address, and "CL|" keeps its kind but has no argument.
    Utility::EraseEmptyStr(parts);
    if (parts.empty() || parts[0] == "Forbidden")
        return {};
    const std::string& kind = parts[0];
    const std::string argument = parts.size() > 1 ? parts[1] : "";

    std::string address(entry);
    if (visitor.userName.empty() || visitor.gameServerId.empty() || visitor.roleGuid.empty() ||
        visitor.accountId.empty())
        return address;

    const bool isScript = kind == "CL";
    // CL shares its argument with other uses, so it means goods only with a number of at least 1.
    // "CL|0" matches no branch below and ends at the bare entry.
    const bool isGoods = kind == "SellBuy" || kind == "RoleSellDetail" || (isScript && IsGoodsNumber(argument));
    // Each piece ends in '?' or '&', so that the login fields can follow directly.
    if (kind == "BindPhone")
        address += "/#/pages/center/bindPhone?";
    else if (kind == "ZFT_WITHDRAWAL_SIGN")
        address += "/#/?zftPage=intro&";
    else if (isScript && argument == "ZFT_WITHDRAWAL_ILLUS")
        address += "/#/?zftPage=signingillus&";
    else if (isGoods || (isScript && argument.empty()))
        address += "/#/?";
    else
        return address; // no page of its own

    using common::PercentEncode;
    address += fmt::format("userName={}&gameServerId={}&roleGuid={}&accountId={}&accessCode={}",
                           PercentEncode(visitor.userName), PercentEncode(visitor.gameServerId),
                           PercentEncode(visitor.roleGuid), PercentEncode(visitor.accountId), PercentEncode(ticket));
    if (isGoods)
        address += "&goodsId=" + PercentEncode(argument);
    if (kind == "RoleSellDetail")
        address += "&type=1";
    return address;
}

std::optional<u32> ReadPrice(std::string_view text)
{
    const size_t point = std::min(text.find('.'), text.size());
    // Without a point this is empty, as it is for "10."; the check below tells the two apart by
    // whether a point was found.
    std::string_view fraction = text.substr(std::min(point + 1, text.size()));
    if (fraction.size() > 2 || (point < text.size() && fraction.empty()))
        return {};
    std::string digits(text.substr(0, point));
    if (digits.empty() || digits.front() == '-')
        return {};
    digits += fraction;
    // Two places after the point make the joined digits the hundredths: "10.5" becomes "10", "5"
    // and "0", so 1050. A sign behind the point, as in "1.-5", ends up inside the digits and fails
    // as a number.
    digits.append(2 - fraction.size(), '0');
    return common::WholeNumber<u32>(digits);
}

std::string PriceText(u64 hundredths)
{
    // The two-digit pattern keeps the zero in front: 5 is "0.05元", not "0.5元".
    return hundredths % 100 == 0 ? fmt::format("{}元", hundredths / 100)
                                 : fmt::format("{}.{:02}元", hundredths / 100, hundredths % 100);
}

std::string CbgPictures(std::string_view tipsUrl, std::string_view iconsUrl)
{
    const auto quote = [](std::string_view text) {
        // Bytes that aren't UTF-8 are replaced; by default dump would throw on them. The result
        // brings its own quotation marks, so the pattern below has none.
        return nlohmann::json(text).dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
    };
    return fmt::format("{{\"tips_url\":{}, \"icons_url\":{}}}", quote(tipsUrl), quote(iconsUrl));
}

} // namespace protocol

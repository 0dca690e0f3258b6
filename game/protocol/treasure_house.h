// What the treasure house, the market for money, gets from the client beside plain fields: addresses of its web pages
// and pictures of what is for sale. Prices go through InHundredths (role_sale.h).
#pragma once

#include <string>
#include <string_view>

namespace protocol {

// Who opens a page. Nothing may be missing, else the page asks for the login itself.
struct CbgVisitor {
    std::string userName;
    std::string gameServerId;
    std::string roleGuid;
    std::string accountId;
};

// The page that a ticket was asked for by `params`, "SellBuy|123" say. `entry` is the address of the treasure house's
// pages. Empty when `params` names nothing, or "Forbidden": then the account is barred.
std::string CbgPageAddress(std::string_view entry, std::string_view params, std::string_view ticket,
                           const CbgVisitor& visitor);

// CangBaoGeSellItemReq3.buffer: where the pictures of the item's tip and icon lie. Both may be empty.
std::string CbgPictures(std::string_view tipsUrl, std::string_view iconsUrl);

} // namespace protocol

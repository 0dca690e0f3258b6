// What the treasure house, the market for money, gets from the client beside plain fields: addresses of its web pages
// pictures of what is for sale, and prices. Those of roles are whole: see InHundredths (role_sale.h).
#pragma once

#include "game/protocol/message.h"

#include <optional>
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

// A typed price in hundredths, as all requests of the market carry it: "10.5" is 1050. None for anything but digits
// with at most two behind a point, and beyond what the field holds.
std::optional<u32> ReadPrice(std::string_view text);
// "123.45元", or "123元".
std::string PriceText(u64 hundredths);

// CangBaoGeSellItemReq3.buffer: where the pictures of the item's tip and icon lie. Both may be empty.
std::string CbgPictures(std::string_view tipsUrl, std::string_view iconsUrl);

} // namespace protocol

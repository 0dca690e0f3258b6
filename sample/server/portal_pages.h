// The web pages that the portal shows inside itself.
#pragma once

#include "common/json.h"
#include "sample/server/web_server.h"

#include <string>

namespace sample {

// All of them are light or dark, as the app is. `settings` are those of deployment.json; the lottery's page wants an
// address that was signed with them.
WebAnswer PortalPage(const WebQuery& query, const nlohmann::json& settings, bool dark = false);

// Where an order is paid, and what shows afterwards: what was bought, "" without such an order.
WebAnswer PayPage(const std::string& orderNo, const std::string& what, double amount, bool dark);
WebAnswer PaidPage(const std::string& what, bool dark);

// Whether the app has signed the arguments of the lottery's address, which name whose points it takes.
bool IsUsersLottery(const nlohmann::json& arguments, const nlohmann::json& settings);

// The names and values behind an address' question mark.
nlohmann::json QueryArguments(const std::string& query);
// An SVG with the text as a QR code; "" for a text that has none.
std::string QrPicture(const std::string& text);

} // namespace sample

// How a password travels: never itself, and never the same way twice.
#pragma once

#include <string>
#include <string_view>

namespace protocol {

// What the client keeps for later logins in place of the password: 16 bytes.
std::string InnerLoginDigest(std::string_view account, std::string_view password);

// LoginReq.password: the kept digest under the random key of the connection, 16 bytes.
std::string LoginDigest(std::string_view innerDigest, std::string_view randomKey);

} // namespace protocol

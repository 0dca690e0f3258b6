/*
 * Hashes account and password into an inner digest, then hashes that digest's raw bytes with the
 * connection's key.
 */
#include "game/protocol/login_digest.h"

#include "common/digest.h"
#include "common/letter_case.h"

namespace protocol {
namespace {

std::string Md5(std::string_view bytes)
{
    const std::string digits = common::Md5Hex(bytes);
    std::string digest;
    // Two hex digits make one byte: "0a" becomes char 10, so 32 digits give 16 bytes.
    for (size_t i = 0; i < digits.size(); i += 2)
        digest += char(std::stoi(digits.substr(i, 2), nullptr, 16));
    return digest;
}

} // namespace

std::string InnerLoginDigest(std::string_view account, std::string_view password)
{
    // Only the account is lower-cased; the password's case counts.
    return Md5(common::SmallLetters(std::string(account)).append(password));
}

std::string LoginDigest(std::string_view innerDigest, std::string_view randomKey)
{
    return Md5(std::string(innerDigest).append(randomKey));
}

} // namespace protocol

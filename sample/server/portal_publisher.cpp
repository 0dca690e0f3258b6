#include "sample/server/portal_publisher.h"

#include <openssl/evp.h>

#include <array>
#include <memory>
#include <stdexcept>

namespace sample {
namespace {

using Digest = std::array<unsigned char, EVP_MAX_MD_SIZE>;

Digest DigestOf(std::string_view text, const EVP_MD* kind)
{
    Digest digest{};
    if (EVP_Digest(text.data(), text.size(), digest.data(), nullptr, kind, nullptr) != 1)
        throw std::runtime_error("no digest for the publisher's signature");
    return digest;
}

} // namespace

std::string SignedPackage(std::string_view content)
{
    constexpr size_t kSeedSize = 32;
    constexpr size_t kSha512Size = 64;
    const Digest seed = DigestOf("the sample world's publisher", EVP_sha256());
    const Digest digest = DigestOf(content, EVP_sha512());
    const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(
        EVP_PKEY_new_raw_private_key(EVP_PKEY_ED25519, nullptr, seed.data(), kSeedSize), EVP_PKEY_free);
    const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> signing(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    std::array<unsigned char, 64> signature{};
    size_t size = signature.size();
    if (!key || EVP_DigestSignInit(signing.get(), nullptr, nullptr, nullptr, key.get()) != 1 ||
        EVP_DigestSign(signing.get(), signature.data(), &size, digest.data(), kSha512Size) != 1)
        throw std::runtime_error("the publisher can't sign");
    return std::string(content).append(signature.begin(), signature.end());
}

} // namespace sample

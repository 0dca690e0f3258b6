#include "common/digest.h"

#include "common/file.h"

#include <memory>

#include <openssl/evp.h>
#include <zlib.h>

namespace common {
namespace {

constexpr std::string_view kLowerDigits = "0123456789abcdef", kUpperDigits = "0123456789ABCDEF";

std::string Hex(std::string_view bytes, std::string_view digits)
{
    std::string hex;
    for (const char byte : bytes) {
        hex += digits[uint8_t(byte) >> 4];
        hex += digits[uint8_t(byte) & 15];
    }
    return hex;
}

std::optional<std::string> Md5OfFile(const std::string& path, std::string_view digits)
{
    const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> context(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    EVP_DigestInit_ex(context.get(), EVP_md5(), nullptr);
    if (!ReadBlocks(path, [&](std::string_view block) { EVP_DigestUpdate(context.get(), block.data(), block.size()); }))
        return std::nullopt;
    std::string digest(16, '\0');
    EVP_DigestFinal_ex(context.get(), reinterpret_cast<unsigned char*>(digest.data()), nullptr);
    return Hex(digest, digits);
}

} // namespace

std::string Md5(std::string_view bytes)
{
    std::string digest(16, '\0');
    EVP_Digest(bytes.data(), bytes.size(), reinterpret_cast<unsigned char*>(digest.data()), nullptr, EVP_md5(),
               nullptr);
    return digest;
}

std::string Md5Hex(std::string_view bytes)
{
    return Hex(Md5(bytes), kLowerDigits);
}

std::string Md5HexUpper(std::string_view bytes)
{
    return Hex(Md5(bytes), kUpperDigits);
}

uint32_t Crc32(std::string_view bytes, uint32_t before)
{
    return uint32_t(crc32_z(before, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size()));
}

std::optional<std::string> Md5HexOfFile(const std::string& path)
{
    return Md5OfFile(path, kLowerDigits);
}

std::optional<std::string> Md5HexUpperOfFile(const std::string& path)
{
    return Md5OfFile(path, kUpperDigits);
}

std::optional<uint32_t> Crc32OfFile(const std::string& path)
{
    uint32_t sum = 0;
    if (!ReadBlocks(path, [&](std::string_view block) { sum = Crc32(block, sum); }))
        return std::nullopt;
    return sum;
}

} // namespace common

// Ciphers and digests keyed by texts. AES keys and start values are the MD5 of the texts given; the texts of the game's
// own files are settings (common/cipher_keys.h). Failures throw std::runtime_error. Any thread.
#pragma once

#include "common/encoding.h"

#include <nlohmann/json_fwd.hpp>

#include <optional>
#include <string>
#include <string_view>

class Crypto {
public:
    // Key texts of signed tables and the saved password, and of enciphered bundles.
    static const std::string& Key();
    static const std::string& IvKey();
    static const std::string& BundleKey();
    static const std::string& BundleIvKey();

    static std::string AESEncryptData(std::string_view bytes, std::string_view key, std::string_view iv);
    static std::string AESDecryptData(std::string_view bytes, std::string_view key, std::string_view iv);

    // Text to Base64 text and back.
    static std::string AESEncrypt(std::string_view text, common::Encoding encoding, std::string_view key,
                                  std::string_view iv);
    static std::string AESDecrypt(std::string_view text, common::Encoding encoding, std::string_view key,
                                  std::string_view iv);

    static bool AESEncryptStringToFile(std::string_view text, const std::string& path, std::string_view key,
                                       std::string_view iv);
    static std::string AESDecryptFileToString(const std::string& path, std::string_view key, std::string_view iv);

    // Objects travel as JSON. Null is no object.
    static std::string AESEncryptObject(const nlohmann::json& object, std::string_view key, std::string_view iv);
    static nlohmann::json AESDecryptObject(const std::optional<std::string>& bytes, std::string_view key,
                                           std::string_view iv);
    static void AESEncryptObjectToFile(const std::string& path, const nlohmann::json& object, std::string_view key,
                                       std::string_view iv);
    static nlohmann::json AESDecryptFileToObject(const std::string& path, std::string_view key, std::string_view iv);

    // 32 upper-case hexadecimal digits.
    static std::string MD5Encrypt(std::string_view text);

    // Keys of 8 characters. Triple DES here is three passes over text, each enciphering the Base64 of the one before.
    static std::string DESEncrypt(std::string_view text, std::string_view key);
    static std::string DESDecrypt(std::string_view text, std::string_view key);
    static std::string DES3Encrypt(std::string_view text, std::string_view key1, std::string_view key2,
                                   std::string_view key3);
    static std::string DES3Decrypt(std::string_view text, std::string_view key1, std::string_view key2,
                                   std::string_view key3);
    // Keys of 5 to 16 characters.
    static std::string RC2Encrypt(std::string_view text, std::string_view key);
    static std::string RC2Decrypt(std::string_view text, std::string_view key);
};

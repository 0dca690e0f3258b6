/*
 * Enciphers and deciphers texts, bytes, JSON objects and whole files through the common cipher
 * functions. The AES methods all end in AESEncryptData or AESDecryptData; the others only wrap an
 * encoding, Base64, JSON or a file around these two. DES and RC2 share ShortCipher, which takes
 * the key as given and its start value from the settings. Nothing is kept between calls, so both
 * directions must be given the same texts.
 */
#include "game/util/files/crypto.h"

#include "common/base64.h"
#include "common/cipher.h"
#include "common/cipher_keys.h"
#include "common/digest.h"
#include "common/json.h"
#include "game/util/files/file_or_throw.h"

using common::BlockCipher;

namespace {

void Require(bool good, const char* message)
{
    if (!good)
        throw std::runtime_error(message);
}

// Malformed Base64 throws here, before the dereference and before a cipher sees the bytes.
std::string FromBase64(std::string_view text)
{
    std::optional<std::string> bytes = common::DecodeBase64(text);
    Require(bytes.has_value(), "the text isn't Base64");
    return std::move(*bytes);
}

// Enciphering gives Base64 and deciphering expects it, so the result of one direction is the input
// of the other. Empty texts and keys are refused both ways.
std::string ShortCipher(BlockCipher cipher, std::string_view text, std::string_view key, bool encipher)
{
    Require(!text.empty(), "dt file is null");
    Require(!key.empty(), "dt key is null");
    // The limits count UTF-16 units, not bytes: a key of eight Chinese characters from the basic
    // plane has length 8.
    const size_t length = common::Utf16Length(key);
    if (cipher == BlockCipher::Des)
        Require(length == 8, "密钥必须为8位");
    else
        Require(length >= 5 && length <= 16, "密钥必须为5-16位");
    // One start value serves both DES and RC2, so changing this setting makes older output of
    // either unreadable.
    const std::string& iv = common::CipherKeys::Get("des.iv");
    return encipher ? common::EncodeBase64(common::Encipher(cipher, key, iv, text))
                    : common::Decipher(cipher, key, iv, FromBase64(text));
}

} // namespace

const std::string& Crypto::Key()
{
    return common::CipherKeys::Get("table.key");
}

const std::string& Crypto::IvKey()
{
    return common::CipherKeys::Get("table.iv");
}

const std::string& Crypto::BundleKey()
{
    return common::CipherKeys::Get("bundle.key");
}

const std::string& Crypto::BundleIvKey()
{
    return common::CipherKeys::Get("bundle.iv");
}

std::string Crypto::AESEncryptData(std::string_view bytes, std::string_view key, std::string_view iv)
{
    // MD5 gives 16 bytes for a text of whatever length, which fits both an AES key and the AES
    // block, so key texts need no fixed length.
    Require(!key.empty(), "dt key is null");
    return common::Encipher(BlockCipher::Aes, common::Md5(key), common::Md5(iv), bytes);
}

std::string Crypto::AESDecryptData(std::string_view bytes, std::string_view key, std::string_view iv)
{
    Require(!key.empty(), "dt key is null");
    return common::Decipher(BlockCipher::Aes, common::Md5(key), common::Md5(iv), bytes);
}

std::string Crypto::AESEncrypt(std::string_view text, common::Encoding encoding, std::string_view key,
                               std::string_view iv)
{
    // The text becomes bytes of the encoding, then cipher bytes, then Base64. AESDecrypt undoes
    // these steps in reverse and needs the same encoding.
    Require(!text.empty(), "dt file is null");
    Require(!iv.empty(), "dt key is null");
    return common::EncodeBase64(AESEncryptData(common::Encode(text, encoding), key, iv));
}

std::string Crypto::AESDecrypt(std::string_view text, common::Encoding encoding, std::string_view key,
                               std::string_view iv)
{
    Require(!text.empty(), "dt file is null");
    return common::Decode(AESDecryptData(FromBase64(text), key, iv), encoding);
}

bool Crypto::AESEncryptStringToFile(std::string_view text, const std::string& path, std::string_view key,
                                    std::string_view iv)
{
    // The file holds the bare cipher bytes without Base64, as AESDecryptFileToString expects. The
    // result is true or an exception.
    Require(!text.empty(), "dt file is null");
    WriteOrThrow(path, AESEncryptData(text, key, iv));
    return true;
}

std::string Crypto::AESDecryptFileToString(const std::string& path, std::string_view key, std::string_view iv)
{
    return AESDecryptData(ReadOrThrow(path, "Path is no exists！" + path), key, iv);
}

std::string Crypto::AESEncryptObject(const nlohmann::json& object, std::string_view key, std::string_view iv)
{
    Require(!object.is_null(), "targetObject is error!");
    return AESEncryptData(object.dump(), key, iv);
}

nlohmann::json Crypto::AESDecryptObject(const std::optional<std::string>& bytes, std::string_view key,
                                        std::string_view iv)
{
    // Without bytes the result is a JSON null, which AESEncryptObject refuses to encipher.
    return bytes ? nlohmann::json::parse(AESDecryptData(*bytes, key, iv)) : nlohmann::json();
}

void Crypto::AESEncryptObjectToFile(const std::string& path, const nlohmann::json& object, std::string_view key,
                                    std::string_view iv)
{
    Require(!object.is_null(), "targetObject is error!");
    // Unlike AESEncryptObject, the file form has Base64 between the JSON and the cipher.
    // AESDecryptFileToObject removes that layer, so the two forms can't be exchanged.
    WriteOrThrow(path, AESEncryptData(common::EncodeBase64(object.dump()), key, iv));
}

nlohmann::json Crypto::AESDecryptFileToObject(const std::string& path, std::string_view key, std::string_view iv)
{
    return nlohmann::json::parse(FromBase64(AESDecryptData(ReadOrThrow(path, path + " is no exists!"), key, iv)));
}

std::string Crypto::MD5Encrypt(std::string_view text)
{
    // An empty text throws instead of giving the digest of no bytes.
    Require(!text.empty(), "dt file is null");
    return common::Md5HexUpper(text);
}

std::string Crypto::DESEncrypt(std::string_view text, std::string_view key)
{
    return ShortCipher(BlockCipher::Des, text, key, true);
}

std::string Crypto::DESDecrypt(std::string_view text, std::string_view key)
{
    return ShortCipher(BlockCipher::Des, text, key, false);
}

std::string Crypto::DES3Encrypt(std::string_view text, std::string_view key1, std::string_view key2,
                                std::string_view key3)
{
    // The innermost pass uses key3 and the outermost key1. Each pass returns Base64, so the text
    // grows by at least a third every time.
    return DESEncrypt(DESEncrypt(DESEncrypt(text, key3), key2), key1);
}

std::string Crypto::DES3Decrypt(std::string_view text, std::string_view key1, std::string_view key2,
                                std::string_view key3)
{
    // The outermost layer goes first, so key1 comes first here. Callers pass the three keys in the
    // same order both ways.
    return DESDecrypt(DESDecrypt(DESDecrypt(text, key1), key2), key3);
}

std::string Crypto::RC2Encrypt(std::string_view text, std::string_view key)
{
    return ShortCipher(BlockCipher::Rc2, text, key, true);
}

std::string Crypto::RC2Decrypt(std::string_view text, std::string_view key)
{
    return ShortCipher(BlockCipher::Rc2, text, key, false);
}

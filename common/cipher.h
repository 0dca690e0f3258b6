// Block ciphers in CBC mode with PKCS#7 padding. A wrong key shows only in the padding of the last block: mostly an
// error, rarely wrong bytes.
#pragma once

#include <string>
#include <string_view>

namespace common {

enum class BlockCipher {
    Aes, // key of 16 bytes, start value of 16 bytes
    Des, // 8 and 8
    Rc2, // 5 to 16 and 8; every bit of the key counts
};

// Both throw std::runtime_error with the reason.
std::string Encipher(BlockCipher cipher, std::string_view key, std::string_view iv, std::string_view plain);
std::string Decipher(BlockCipher cipher, std::string_view key, std::string_view iv, std::string_view enciphered);

} // namespace common

// Enciphered texts: the tag "VXK", one version digit, then the payload. Version 0 is the plain text itself, the others
// are the Base64 text of the RC4-enciphered bytes. Which key belongs to a version is the reader's business: files and
// web texts have different ones (common/cipher_keys.h).
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace common {

struct Envelope {
    char version; // as it stands in the text
    std::string_view payload;
};

// None for a text without the tag: it is plain. A bare tag has the version '\0'.
std::optional<Envelope> FindEnvelope(std::string_view text);

// The file envelope, version 1 under the key "file_envelope.key".
std::string SealFileEnvelope(std::string_view bytes, std::string_view key);
// None when the text isn't in a version 1 envelope or its payload is damaged. HasFileEnvelope tells which.
std::optional<std::string> OpenFileEnvelope(std::string_view text, std::string_view key);
bool HasFileEnvelope(std::string_view text);

} // namespace common

#include "common/envelope.h"

#include "common/base64.h"
#include "common/rc4.h"

namespace common {

std::optional<Envelope> FindEnvelope(std::string_view text)
{
    if (!text.starts_with("VXK"))
        return std::nullopt;
    if (text.size() == 3)
        return Envelope{'\0', {}};
    return Envelope{text[3], text.substr(4)};
}

std::string SealFileEnvelope(std::string_view bytes, std::string_view key)
{
    return "VXK1" + EncodeBase64(Rc4(key, std::string(bytes)));
}

bool HasFileEnvelope(std::string_view text)
{
    return text.starts_with("VXK1");
}

std::optional<std::string> OpenFileEnvelope(std::string_view text, std::string_view key)
{
    if (!HasFileEnvelope(text))
        return std::nullopt;
    std::optional<std::string> bytes = DecodeBase64Loosely(text.substr(4));
    if (bytes)
        RC4(key).ProcessBytes(*bytes);
    return bytes;
}

} // namespace common

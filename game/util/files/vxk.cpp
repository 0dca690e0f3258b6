#include "game/util/files/vxk.h"

#include "common/base64.h"
#include "common/cipher_keys.h"
#include "common/envelope.h"
#include "common/rc4.h"

namespace {

const std::string& FileKey()
{
    return common::CipherKeys::Get("file_envelope.key");
}

// None for a version without a key.
const std::string* WebKey(char version)
{
    if (version != '1' && version != '2')
        return nullptr;
    return &common::CipherKeys::Get(version == '1' ? "web_envelope.key1" : "web_envelope.key2");
}

} // namespace

std::string VXK1::CryptDataVXK1(std::string_view bytes)
{
    return common::SealFileEnvelope(bytes, FileKey());
}

std::optional<std::string> VXK1::DecryptDataVXK1(std::string_view text)
{
    if (!common::HasFileEnvelope(text))
        return std::nullopt;
    std::optional<std::string> bytes = common::OpenFileEnvelope(text, FileKey());
    if (!bytes)
        throw std::runtime_error("the VXK1 envelope is damaged");
    return bytes;
}

std::optional<std::string> WebEnvelope::CryptData(std::string_view text, int version, common::Encoding encoding)
{
    if (text.empty())
        return std::nullopt;
    if (version == 0 || (text.size() > 4 && common::FindEnvelope(text)))
        return std::string(text);
    const char digit = char('0' + version);
    const std::string* key = version > 0 && version < 10 ? WebKey(digit) : nullptr;
    if (!key)
        return std::nullopt;
    return std::string("VXK") + digit + common::EncodeBase64(common::Rc4(*key, common::Encode(text, encoding)));
}

std::optional<std::string> WebEnvelope::DecryptData(std::string_view text)
{
    if (text.empty())
        return std::nullopt;
    const std::optional<common::Envelope> envelope = common::FindEnvelope(text);
    if (!envelope)
        return std::string(text);
    if (envelope->version == '0')
        return std::string(envelope->payload);
    const std::string* key = WebKey(envelope->version);
    std::optional<std::string> bytes = key ? common::DecodeBase64(envelope->payload) : std::nullopt;
    if (!bytes)
        return std::nullopt;
    return common::DecodeUnknown(common::Rc4(*key, std::move(*bytes)));
}

std::string OpenConfigurationText(std::string text)
{
    if (!common::FindEnvelope(text))
        return text;
    // The tag is the same for both kinds of keys; the wrong one gives no XML.
    if (const std::optional<std::string> bytes = common::OpenFileEnvelope(text, FileKey())) {
        std::string opened = common::DecodeUnknown(*bytes);
        const size_t first = opened.find_first_not_of(" \t\r\n");
        if (first != opened.npos && opened[first] == '<')
            return opened;
    }
    return WebEnvelope::DecryptData(text).value_or(std::move(text));
}

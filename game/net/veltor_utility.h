// Conversions that peers and content expect of the client. Each answers none, or the empty text, when its input can't
// be converted, and logs that. Any thread.
#pragma once

#include <optional>
#include <string>
#include <string_view>

class VeltorUtility {
public:
    // The cipher of payment requests and keys. What comes out is plain text, so it may travel in any text field. The
    // key may have any length.
    static std::optional<std::string> DoRJEncrypt(std::string_view input, std::string_view key);
    static std::optional<std::string> DoRJDecrypt(std::string_view input, std::string_view key);

    // Samples of 16 bits, the channels' next to each other.
    static std::optional<std::string> PcmToOgg(std::string_view samples, int rate, int channels);
    static std::optional<std::string> OggToWav(std::string_view ogg);

    // The markup that people write in forms, as well-formed XML.
    static std::string ConvertXmlString(std::string_view markup);
};

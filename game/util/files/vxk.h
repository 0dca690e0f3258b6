// The two enveloped forms that begin with "VXK": files, under one key, and web texts, under two others.
#pragma once

#include "common/encoding.h"

#include <optional>
#include <string>
#include <string_view>

// Files: server lists, configuration, tables.
class VXK1 {
public:
    static std::string CryptDataVXK1(std::string_view bytes);
    // None for a text that isn't in the envelope. Throws std::runtime_error for a damaged one.
    static std::optional<std::string> DecryptDataVXK1(std::string_view text);
};

// Web texts, start parameters and configuration texts.
class WebEnvelope {
public:
    // Version 0 is the bare text. None for an empty text or an unknown version; a text that is enveloped already stays
    // as it is.
    static std::optional<std::string> CryptData(std::string_view text, int version, common::Encoding encoding);
    // Texts without the tag pass. None for an empty text, an unknown version or a damaged payload.
    static std::optional<std::string> DecryptData(std::string_view text);
};

// The XML text of a configuration file or server list: plain, or in an envelope under the key of files or of web texts.
// One that doesn't open comes back as it is. Any thread.
std::string OpenConfigurationText(std::string text);

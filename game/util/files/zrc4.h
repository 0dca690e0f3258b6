// The text armour of scripts, layouts, form texts and word lists: blocks of Base64 lines between "--DEBEG--" and
// "--DEEND--" that carry their own RC4 key. Damaged blocks throw std::runtime_error. Main thread only: the random
// source is shared.
#pragma once

#include "common/encoding.h"

#include <optional>
#include <string>
#include <string_view>

class ZRc4 {
public:
    // The container alone, as Base64 without line breaks.
    static std::string Encode(std::string_view bytes);
    static std::string Encode(std::string_view text, common::Encoding encoding);
    // None for a text that is no container.
    static std::optional<std::string> Decode(std::string_view text);
    static std::optional<std::string> Decode(std::string_view text, common::Encoding encoding);

    // A file's bytes as one block. With `check`, none for a file that holds one already.
    static std::optional<std::string> ParseFileEncode(const std::string& file, bool check = false);
    // Every "*.lua" and "*.laye" file in the folder and below, in place.
    static void ParseDirEncode(const std::string& folder);
    // Each region between "--ENBEG--" and "--ENEND--" as a block. Empty for a text without any.
    static std::string ParseDataEncode(std::string_view data, common::Encoding encoding = common::Encoding::Utf8);

    // The content of the first block; bytes without one come back as they are.
    static std::optional<std::string> ParseFileDecode(std::string_view bytes);
    // The bytes as UTF-8 text with every block replaced by its content.
    static std::string ParseDataDecode(std::string_view bytes, common::Encoding encoding = common::Encoding::Utf8);

    // In place, over the whole text.
    static void Rc4Algorithm(std::string_view key, std::string& data);
    // Both ends included, in any order.
    static int GetRandom(int min, int max);
    static std::string_view trim_left(std::string_view text, std::string_view characters = " ");
    static std::string replace_all(std::string_view text, std::string_view old, std::string_view with);
};

class ZRc4Utility {
public:
    // A packed script file: armoured text, or a head that gives a part for 32-bit and one for 64-bit processes. None
    // for a damaged file; the log says why.
    static std::optional<std::string> GetDecodeBytes(std::string_view bytes);
};

#include "game/util/files/zrc4.h"

#include "common/base64.h"
#include "common/file.h"
#include "common/rc4.h"
#include "game/util/files/path_util.h"
#include "game/util/values/binary.h"
#include "game/util/values/utility.h"

#include "engine/core/random.h"
#include "game/base/debug.h"

#include <filesystem>

namespace {

constexpr std::string_view kBlockBegin = "--DEBEG--", kBlockEnd = "--DEEND--";
constexpr std::string_view kRegionBegin = "--ENBEG--", kRegionEnd = "--ENEND--";
constexpr size_t kLineLength = 76;

constexpr char kMagic[] = {char(0xAE), 0, char(0xCC)};
constexpr size_t kHeadSize = 5; // magic, mask, masked key length

std::string Block(std::string_view bytes)
{
    const std::string container = ZRc4::Encode(bytes);
    std::string block(kBlockBegin);
    for (size_t i = 0; i < container.size(); i += kLineLength) {
        block += "\r\n";
        block += std::string_view(container).substr(i, kLineLength);
    }
    block += "\r\n";
    block += kBlockEnd;
    return block;
}

// The Base64 text of what stands between the markers: line breaks and remarks gone, padding back.
std::string ContainerIn(std::string_view block)
{
    std::string text(ZRc4::trim_left(block, "\r\n\t "));
    std::erase_if(text, [](char c) { return c == '\r' || c == '\n'; });
    text.resize(std::min(text.find(" DATA:"), text.size()));
    return common::WithBase64Padding(text);
}

} // namespace

std::string ZRc4::Encode(std::string_view bytes)
{
    const uint8_t mask = uint8_t(GetRandom(128, 255));
    const int keyLength = GetRandom(16, 32);
    BinaryWriter container;
    container.Bytes(std::string_view(kMagic, sizeof kMagic));
    container.Write(mask);
    container.Write(uint8_t(keyLength ^ mask));
    std::string key;
    for (int i = 0; i < keyLength; ++i) {
        key += char(GetRandom(0, 255));
        container.Write(uint8_t(uint8_t(key.back()) ^ mask));
    }
    container.Write(uint8_t(0xCD));
    container.Write(uint8_t(GetRandom(128, 255)));
    container.Write(int32_t(bytes.size()));
    container.Bytes(common::Rc4(key, std::string(bytes)));
    return common::EncodeBase64(container.bytes);
}

std::string ZRc4::Encode(std::string_view text, common::Encoding encoding)
{
    return Encode(common::Encode(text, encoding));
}

std::optional<std::string> ZRc4::Decode(std::string_view text)
{
    if (text.size() <= 3)
        return std::nullopt;
    const std::optional<std::string> bytes = common::DecodeBase64(text);
    if (!bytes)
        throw std::runtime_error("the armoured text isn't Base64");
    BinaryReader reader(*bytes);
    const std::string_view head = reader.Bytes(kHeadSize);
    if (head.empty() || head[0] != kMagic[0])
        return std::nullopt;
    const char mask = head[3];
    std::string key(reader.Bytes(uint8_t(mask ^ head[4])));
    for (char& byte : key)
        byte = char(byte ^ mask);
    reader.Bytes(2);
    const int32_t length = reader.Read<int32_t>();
    const std::string_view data = reader.Bytes(length < 0 ? SIZE_MAX : size_t(length));
    if (reader.Failed() || key.empty())
        throw std::runtime_error("the armoured text is cut or damaged");
    return common::Rc4(key, std::string(data));
}

std::optional<std::string> ZRc4::Decode(std::string_view text, common::Encoding encoding)
{
    std::optional<std::string> bytes = Decode(text);
    if (bytes)
        bytes = common::Decode(*bytes, encoding);
    return bytes;
}

std::optional<std::string> ZRc4::ParseFileEncode(const std::string& file, bool check)
{
    const std::optional<std::string> bytes = common::ReadFile(file);
    if (!bytes)
        throw std::runtime_error(file + " can't be read");
    if (check && bytes->find(kBlockBegin) != bytes->npos)
        return std::nullopt;
    return Block(*bytes);
}

void ZRc4::ParseDirEncode(const std::string& folder)
{
    if (!std::filesystem::is_directory(folder))
        return;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        const std::string extension = entry.path().extension();
        if (!entry.is_regular_file() || (extension != ".lua" && extension != ".laye"))
            continue;
        const std::optional<std::string> armoured = ParseFileEncode(entry.path(), true);
        if (armoured && !common::ReplaceFile(entry.path(), *armoured))
            throw std::runtime_error(entry.path().string() + " can't be written");
    }
}

std::string ZRc4::ParseDataEncode(std::string_view data, common::Encoding encoding)
{
    std::string result;
    size_t start = 0;
    for (size_t begin; (begin = data.find(kRegionBegin, start)) != data.npos;) {
        const size_t content = begin + kRegionBegin.size();
        const size_t end = data.find(kRegionEnd, content);
        if (end == data.npos)
            throw std::runtime_error("a --ENBEG-- has no --ENEND--");
        result += data.substr(start, begin - start);
        result += Block(common::Encode(data.substr(content, end - content), encoding));
        start = end + kRegionEnd.size();
    }
    if (start)
        result += data.substr(start);
    return result;
}

// The markers are plain ASCII, which no multi-byte character of the encodings in use contains, so they are looked for
// before decoding.

std::optional<std::string> ZRc4::ParseFileDecode(std::string_view bytes)
{
    const size_t begin = bytes.find(kBlockBegin);
    if (begin == bytes.npos)
        return std::string(bytes);
    const size_t content = begin + kBlockBegin.size();
    const size_t end = bytes.find(kBlockEnd, content);
    return Decode(end == bytes.npos ? "" : ContainerIn(bytes.substr(content, end - content)));
}

std::string ZRc4::ParseDataDecode(std::string_view bytes, common::Encoding encoding)
{
    std::string text;
    size_t start = 0;
    for (size_t begin; (begin = bytes.find(kBlockBegin, start)) != bytes.npos;) {
        const size_t content = begin + kBlockBegin.size();
        const size_t end = bytes.find(kBlockEnd, content);
        if (end == bytes.npos)
            throw std::runtime_error("a --DEBEG-- has no --DEEND--");
        text += common::Decode(bytes.substr(start, begin - start), encoding);
        text += Decode(ContainerIn(bytes.substr(content, end - content)), encoding).value_or("");
        start = end + kBlockEnd.size();
    }
    text += common::Decode(bytes.substr(start), encoding);
    for (const std::string_view marker : {kRegionBegin, kRegionEnd})
        if (text.find(marker) != text.npos)
            text = replace_all(text, marker, "");
    return text;
}

void ZRc4::Rc4Algorithm(std::string_view key, std::string& data)
{
    common::RC4(key).ProcessBytes(data);
}

int ZRc4::GetRandom(int min, int max)
{
    return engine::Random::Int(std::min(min, max), std::max(min, max));
}

std::string_view ZRc4::trim_left(std::string_view text, std::string_view characters)
{
    return text.substr(std::min(text.find_first_not_of(characters), text.size()));
}

std::string ZRc4::replace_all(std::string_view text, std::string_view old, std::string_view with)
{
    return Utility::Replace_all(text, old, with);
}

std::optional<std::string> ZRc4Utility::GetDecodeBytes(std::string_view bytes)
{
    try {
        BinaryReader reader(bytes);
        const bool isText = reader.Read<int32_t>() != 0;
        if (isText)
            return ZRc4::ParseDataDecode(bytes);
        const int32_t size32 = reader.Read<int32_t>();
        const int32_t size64 = reader.Read<int32_t>();
        const std::string_view part32 = reader.Bytes(size_t(int64_t(size32)));
        const std::string_view part64 = reader.Bytes(size_t(int64_t(size64)));
        if (reader.Failed())
            throw std::runtime_error("the packed script file is cut or damaged");
        return ZRc4::ParseFileDecode(PlatformUtility::IsX64() ? part64 : part32);
    } catch (const std::exception& error) {
        CDebug::LogError("{}", error.what());
        return std::nullopt;
    }
}

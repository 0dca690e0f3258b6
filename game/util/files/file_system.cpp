/*
 * Reads package files, undoes their file form and decodes their text. ReadAllLines builds on
 * ReadAllText and that on ReadAllBytes, which fetches the raw bytes from AndroidAssets and passes
 * them to DecryptBytes. A missing file travels up this chain as an empty optional. ReadXml only
 * chooses which path and form to read.
 */
#include "game/util/files/file_system.h"

#include "common/file.h"
#include "game/util/files/path_util.h"
#include "game/util/files/path_utility.h"
#include "game/util/files/table_files.h"

#include "engine/core/device.h"
#include "game/base/debug.h"

#include <filesystem>

std::optional<std::string> AndroidAssets::ReadAllBytes(std::string_view path)
{
    CDebug::Log("ReadAllBytes Begin:{}", path);
    return common::ReadFile(PathUtility::GetStreamAssetPath(path));
}

std::istringstream AndroidAssets::OpenRead(std::string_view path)
{
    // The whole file is loaded first, so the stream works on memory and holds no file open.
    std::optional<std::string> bytes = ReadAllBytes(path);
    if (!bytes)
        throw std::runtime_error(fmt::format("the package has no file {}", path));
    return std::istringstream(std::move(*bytes));
}

int64_t AndroidAssets::GetFileSize(std::string_view path)
{
    return FileUtility::GetFileLength(PathUtility::GetStreamAssetPath(path));
}

bool AndroidAssets::FileExists(std::string_view path)
{
    return FileUtility::GetInfo(fmt::format("{}/{}", engine::Folders::Data(), path)).has_value();
}

const std::string& FileSystem::GetDataDir()
{
    return engine::Folders::Package();
}

bool FileSystem::FileExists(std::string_view path)
{
    return FileUtility::GetInfo(PathUtility::GetStreamAssetPath(path)).has_value();
}

std::optional<std::string> FileSystem::ReadAllBytes(std::string_view path, eFileFormat format)
{
    return DecryptBytes(AndroidAssets::ReadAllBytes(path), format);
}

std::optional<std::string> FileSystem::DecryptBytes(std::optional<std::string> bytes, eFileFormat format)
{
    if (!bytes)
        return std::nullopt;
    switch (format) {
    case eFileFormat::DBE:
        return SignsDbeFile::Decrypt(*bytes);
    case eFileFormat::VXK1:
        // Bytes that don't open as an envelope are returned unchanged, which is how plain files
        // pass. The DBE case has no such way back to the raw bytes.
        if (std::optional<std::string> plain = DbeFileByVXK1::Decrypt(*bytes))
            return plain;
        return bytes;
    case eFileFormat::None:
        break;
    }
    return bytes;
}

std::optional<std::string> FileSystem::ReadAllText(std::string_view path, eFileFormat format, common::Encoding encoding)
{
    std::optional<std::string> bytes = ReadAllBytes(path, format);
    // Decoding comes after deciphering, because the encoding is that of the plain text.
    if (bytes)
        bytes = common::Decode(std::move(*bytes), encoding);
    return bytes;
}

std::optional<std::vector<std::string>> FileSystem::ReadAllLines(std::string_view path, eFileFormat format,
                                                                 common::Encoding encoding)
{
    const std::optional<std::string> text = ReadAllText(path, format, encoding);
    if (!text)
        return std::nullopt;
    std::vector<std::string> lines;
    // An empty text has no lines, but the loop below would give one empty line.
    if (text->empty())
        return lines;
    // The last line needs no line feed: find then gives npos, which min cuts to the size. Since
    // `start` may equal the size, "a\n" gives "a" and an empty line, while "a\r\nb" gives "a" and
    // "b".
    for (size_t start = 0; start <= text->size();) {
        const size_t end = std::min(text->find('\n', start), text->size());
        std::string_view line = std::string_view(*text).substr(start, end - start);
        while (line.starts_with('\r'))
            line.remove_prefix(1);
        while (line.ends_with('\r'))
            line.remove_suffix(1);
        lines.emplace_back(line);
        start = end + 1;
    }
    return lines;
}

std::optional<std::string> FileSystem::ReadXml(std::string_view path, common::Encoding encoding)
{
    // The server list is settled first, so a signed form of it is not looked for.
    if (PathUtil::Equal(path, "Setting/ServerList.xml"))
        return ReadAllText(path, eFileFormat::VXK1, encoding);
    const std::string signedForm = SignsDbeFile::TranslationDFileExtName(path);
    if (FileExists(signedForm))
        return ReadAllText(signedForm, eFileFormat::DBE, encoding);
    return ReadAllText(path, eFileFormat::None, encoding);
}

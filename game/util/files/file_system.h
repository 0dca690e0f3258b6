// The files inside the application package. They are only read. Missing ones give none. Any thread.
#pragma once

#include "common/encoding.h"

#include <optional>
#include <sstream>
#include <string>
#include <string_view>
#include <vector>

// As they are in the package.
class AndroidAssets {
public:
    static std::optional<std::string> ReadAllBytes(std::string_view path);
    // Throws std::runtime_error for a missing file.
    static std::istringstream OpenRead(std::string_view path);
    static int64_t GetFileSize(std::string_view path);
    // Looks in the writable data folder, not in the package.
    static bool FileExists(std::string_view path);
};

enum class eFileFormat {
    None,
    DBE,  // the signed table form
    VXK1, // the text envelope, or plain
};

// The same with the game's file forms undone.
class FileSystem {
public:
    static std::string_view GetClientFloder() { return "runtime_android"; }
    static const std::string& GetDataDir();
    static std::string GetFullPath(std::string_view path) { return std::string(path); }

    static bool FileExists(std::string_view path);
    static int64_t GetFileSize(std::string_view path) { return AndroidAssets::GetFileSize(path); }
    static std::istringstream OpenRead(std::string_view path) { return AndroidAssets::OpenRead(path); }

    static std::optional<std::string> ReadAllBytes(std::string_view path, eFileFormat format = eFileFormat::None);
    static std::optional<std::string> DecryptBytes(std::optional<std::string> bytes, eFileFormat format);
    static std::optional<std::string> ReadAllText(std::string_view path, eFileFormat format = eFileFormat::None,
                                                  common::Encoding encoding = common::Encoding::Utf8);
    static std::optional<std::vector<std::string>> ReadAllLines(std::string_view path,
                                                                eFileFormat format = eFileFormat::None,
                                                                common::Encoding encoding = common::Encoding::Utf8);
    // The signed form of the file when there is one. The server list may be plain or enveloped.
    static std::optional<std::string> ReadXml(std::string_view path,
                                              common::Encoding encoding = common::Encoding::Utf8);
};

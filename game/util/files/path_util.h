// Names of paths and single files. Missing files are no errors here: they have length 0, check sum 0, no time.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

class PathUtil {
public:
    // "/" for "\", all in lower case.
    static std::string StandardizePath(std::string_view path);
    static char StandardizeChar(char c);
    // Letter case doesn't count, the kind of slash does.
    static bool Equal(std::string_view path1, std::string_view path2);
    static bool EndsWith(std::string_view fullPath, std::string_view subPath);
    static bool Contains(std::string_view fullPath, std::string_view subPath);
    // Up to the last "." and the last "/".
    static std::string RemoveExtension(std::string_view path);
    static std::string GetDirectory(std::string_view path);
};

class FileUtility {
public:
    struct Info {
        std::string FullName;
        int64_t Length;
        int64_t LastWriteTime; // seconds since 1970
    };

    static int32_t GetHash(std::string_view path);
    static std::optional<Info> GetInfo(const std::string& path);
    static int64_t GetFileLength(const std::string& path);
    static std::string GetFileLastWriteTime(const std::string& path); // local, "2024/03/01 18:00:00"
    // An existing target is replaced by a move, and by a copy when `overwrite` says so. A failure throws.
    static void MoveFile(const std::string& oldPath, const std::string& newPath);
    static void CopyFile(const std::string& oldPath, const std::string& newPath, bool overwrite);

    // 32 upper-case digits. An existing file that can't be read throws.
    static std::string GetMD5HashFromFile(const std::string& path);
    static std::string GetMD5HashFromBytes(std::string_view bytes);
    static std::string GetMD5HashFromString(std::string_view text);

    static uint32_t GetCRCFromFile(const std::string& path);
    // Of the name without folder and extension.
    static uint32_t GetCRCFromFileName(std::string_view path);

    static std::string GetMutexNameByFile(std::string_view fullName);
    static std::string GetTempPathByFile(std::string_view fullName);
    // Puts a finished download in place. An existing target stays and the download is dropped.
    static bool MoveDownloadFileSafely(const std::string& from, const std::string& to);
};

class PlatformUtility {
public:
    // The folder name of a platform: "OSX", "Windows", "iOS", "Android", "WebGL", else "Platform".
    static std::string GetPlatformForBundles(std::string_view platform);
    static const std::string& GetPlatformName();
    static bool IsX64() { return sizeof(void*) == 8; }
};

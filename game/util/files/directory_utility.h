// Whole folders. Failures throw std::filesystem::filesystem_error unless said otherwise. Transfers follow the source's
// sub-folders, make the folders they need and leave emptied ones standing.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

class DirectoryUtility {
public:
    using Extensions = std::vector<std::string>; // with their dots

    static bool IsExists(std::string_view path);
    static void CreateFolder(std::string_view path);
    // A failure is only logged.
    static void DeleteFolder(std::string_view path, bool recursive = true);
    // Patterns know "*" and "?".
    static std::vector<std::string> GetFiles(std::string_view path, std::string_view pattern,
                                             bool subFoldersToo = false);

    // Everything but the given extensions.
    static void CopyFolder(std::string_view from, std::string_view to, const Extensions& filterExt = {});
    static void MoveFolder(std::string_view from, std::string_view to, const Extensions& filterExt = {});
    // Only the given extensions.
    static void CopyFolderSpecifiedExt(std::string_view from, std::string_view to, const Extensions& specifiedExt);
    // Only files whose name matches one of the patterns.
    static void MoveFolderByExt(std::string_view from, std::string_view to, const std::vector<std::string>& patterns);

    static int64_t GetDirSize(std::string_view path);
};

// The paths of everything that the game reads or writes at run time. All of it lies under "Resource3D" in the data
// folder. What the current server area replaces lies below "Extra/<area>" there and wins.
#pragma once

#include "game/base/door.h"
#include "game/util/files/path_type.h"

#include <string>
#include <string_view>

class PathUtility {
public:
    enum class DirectoryType { UnKnow, StreamingDir, PersistentDir, PersistentExtraDir, EditorDir };

    // Where resources are downloaded from when the server list names no place. Ends in "Resource3D/".
    static inline std::string downloadURL = "http://127.0.0.1:8090/Resource3D/";

    // Answers the area that the player chose; set by the server list.
    static inline Door<std::string()> areaID{"which area the player is in"};

    static std::string GetResource3DPath(std::string_view path);
    static std::string GetExtraPath(std::string_view path);
    static std::string GetStreamAssetPath(std::string_view path);
    static std::string GetEditortPath(std::string_view path);

    // Where a file of that kind belongs, whether it is there or not.
    static void GetRealPath(std::string_view path, std::string& result, PathType type, bool isExtra);
    // Where it is; UnKnow and an empty path when it is nowhere.
    static DirectoryType GetRealPath(std::string_view path, std::string& result, PathType type);
    // Its copy beside the program in a development tree; empty without one.
    static std::string GetPackagePath(std::string_view path, PathType type);

    // When a part is empty that part is the answer. A second part that begins at the root replaces the first.
    static std::string Combine(std::string_view path1, std::string_view path2, bool lastSpe = false);
    // These only join: they also make addresses.
    static std::string Combine(std::string_view path1, std::string_view path2, std::string_view path3);
    static std::string Combine(std::string_view path1, std::string_view path2, std::string_view path3,
                               std::string_view path4);
    // "/" for "\"; `lastSpe` puts one at the end.
    static std::string FixedPathSeparators(std::string_view path, bool lastSpe = false);
    static std::string FixedPathSeparatorsForPlatform(std::string_view path, bool lastSpe = false);
    static char FixedPathSeparatorsChar(char c);
    // Neither letter case nor the kind of slash counts.
    static bool Equal(std::string_view path1, std::string_view path2);
    static bool Contains(std::string_view fullPath, std::string_view subPath);

    static std::string RemoveExtensionName(std::string_view path);     // a.b.c: a.b
    static std::string RemovePath(std::string_view path);              // a/b.txt: b.txt
    static std::string GetDirectoryNameEx(std::string_view path);      // a/b.txt: a/
    static std::string GetLastDirectoryName(std::string_view path);    // a/b/c.txt: b
    static std::string RemoveLastDirectoryName(std::string_view path); // a/b/c.txt: a/
    // What follows the last "/Assets/".
    static std::string GetRelativePath(std::string_view fullPath, bool containAssets);
    // What follows the working folder's own name.
    static std::string GetRelativePathEx(std::string_view fullPath, bool containAssets);
    // The file that `path2` names when it is read beside `path1`.
    static std::string PathTransToLocalPath(std::string_view path1, std::string_view path2);

    static std::string GetFullPath(std::string_view path, bool lastSpe = false);
    static std::string GetTempPath(); // "null" when there is none
    static std::string GetFileNameWithoutExtension(std::string_view path);
    static std::string GetFileName(std::string_view path);
    static std::string GetDirectoryName(std::string_view path);
    static std::string GetExtension(std::string_view path); // with its dot
    static std::string GetPathRoot(std::string_view path);
    static std::string GetRandomFileName();
    static std::string GetTempFileName(); // of a new empty file
    static bool HasExtension(std::string_view path);
    static bool IsPathRooted(std::string_view path);
};

/*
 * Builds the paths of resources and offers text tools to join paths and take them apart. A
 * resource path arises in two steps: Relative joins the folder of the PathType with the name, then
 * GetExtraPath, GetResource3DPath or GetEditortPath puts it below a root. One GetRealPath only
 * names the place, the other looks on the disk, in the area's folder first. The area is asked anew
 * at each GetExtraPath, so results shouldn't be kept across a change of area. The text tools
 * mostly go through std::filesystem::path or FixedPathSeparators.
 */
#include "game/util/files/path_utility.h"

#include "game/util/files/framework_config.h"
#include "game/util/files/path_util.h"

#include "common/file.h"
#include "engine/core/device.h"

#include <fmt/format.h>

#include <filesystem>
#include <random>

#include <unistd.h>

namespace fs = std::filesystem;

namespace {

// Errors count as "no file", and so do folders.
bool IsFile(const std::string& path)
{
    std::error_code failed;
    return fs::is_regular_file(path, failed);
}

// Below a root: the folder of that kind joined with the file's name.
std::string Relative(std::string_view path, PathType type, bool platformConfigToo = true)
{
    std::string folder(FrameworkConfig::GetFolder(type));
    // PlatformSetting gets the platform's folder in any case, PlatformConfig only when asked: a
    // folder F becomes "F/Android" on Android.
    if (type == PathType::PlatformSetting || (type == PathType::PlatformConfig && platformConfigToo))
        folder += "/" + PlatformUtility::GetPlatformName();
    // The separators of `path` are fixed before the join because std::filesystem doesn't take "\"
    // for a separator on POSIX systems. The outer call does the same for the configured folder. A
    // `path` that begins with "/" would replace the folder.
    return PathUtility::FixedPathSeparators((fs::path(folder) / PathUtility::FixedPathSeparators(path)).string());
}

} // namespace

std::string PathUtility::GetResource3DPath(std::string_view path)
{
    return fmt::format("{}/Resource3D/{}", engine::Folders::Data(), path);
}

std::string PathUtility::GetExtraPath(std::string_view path)
{
    const std::string area = areaID(); // from a file that others write
    // An area such as "../x" would lead out of the extra folder and is replaced by empty text. The
    // two slashes in a row that this leaves are read as one by the file system.
    return GetResource3DPath(
        fmt::format("{}/{}/{}", FrameworkConfig::ExtraDir, common::StaysInFolder(area) ? area : "", path));
}

std::string PathUtility::GetStreamAssetPath(std::string_view path)
{
    return fmt::format("{}/{}", engine::Folders::Package(), path);
}

std::string PathUtility::GetEditortPath(std::string_view path)
{
    // Starts from the parent of the working folder: in "/dev/game" the path "a.txt" gives
    // "/dev/Resource3D/a.txt".
    return fmt::format("{}/Resource3D/{}", fs::current_path().parent_path().string(), path);
}

void PathUtility::GetRealPath(std::string_view path, std::string& result, PathType type, bool isExtra)
{
    const std::string relative = Relative(path, type);
    result = isExtra ? GetExtraPath(relative) : GetResource3DPath(relative);
}

PathUtility::DirectoryType PathUtility::GetRealPath(std::string_view path, std::string& result, PathType type)
{
    const std::string relative = Relative(path, type);
    // `result` serves as the candidate while searching. The area's file is tried first, so it
    // hides a general one of the same name.
    result = GetExtraPath(relative);
    if (IsFile(result))
        return DirectoryType::PersistentExtraDir;
    result = GetResource3DPath(relative);
    if (IsFile(result))
        return DirectoryType::PersistentDir;
    // Without this the caller would be left with the last path tried, which isn't a file.
    result.clear();
    return DirectoryType::UnKnow;
}

std::string PathUtility::GetPackagePath(std::string_view path, PathType type)
{
    // Passing false leaves out the platform's folder for PlatformConfig, unlike in GetRealPath.
    std::string packaged = GetEditortPath(Relative(path, type, false));
    return IsFile(packaged) ? packaged : "";
}

std::string PathUtility::Combine(std::string_view path1, std::string_view path2, bool lastSpe)
{
    if (path1.empty() || path2.empty())
        return "";
    // `lastSpe` applies to both parts: "a" and "b" give "a/b/" with it and "a/b" without. The
    // slash behind the first part isn't doubled by the join.
    return (fs::path(FixedPathSeparators(path1, lastSpe)) / FixedPathSeparators(path2, lastSpe)).string();
}

// Pass the third part as a std::string or string_view: a bare literal converts to bool first and
// picks the overload above.
std::string PathUtility::Combine(std::string_view path1, std::string_view path2, std::string_view path3)
{
    return Combine(path1, path2, path3, "");
}

std::string PathUtility::Combine(std::string_view path1, std::string_view path2, std::string_view path3,
                                 std::string_view path4)
{
    // No separators are put in: "a", "b" and "c" give "abc".
    return fmt::format("{}{}{}{}", path1, path2, path3, path4);
}

std::string PathUtility::FixedPathSeparators(std::string_view path, bool lastSpe)
{
    std::string result(path);
    std::replace(result.begin(), result.end(), '\\', '/');
    // An empty path stays empty; with a slash it would name the root.
    if (lastSpe && !result.empty() && result.back() != '/')
        result += '/';
    return result;
}

std::string PathUtility::FixedPathSeparatorsForPlatform(std::string_view path, bool lastSpe)
{
    return FixedPathSeparators(path, lastSpe);
}

char PathUtility::FixedPathSeparatorsChar(char c)
{
    // Also turns A to Z into lower case, while FixedPathSeparators keeps the letters.
    return PathUtil::StandardizeChar(c);
}

bool PathUtility::Equal(std::string_view path1, std::string_view path2)
{
    return PathUtil::StandardizePath(path1) == PathUtil::StandardizePath(path2);
}

bool PathUtility::Contains(std::string_view fullPath, std::string_view subPath)
{
    if (subPath.empty())
        return fullPath.empty();
    // The slash at both ends makes the last folder match as a whole: "res/uix" doesn't contain
    // "res/ui", since "res/ui/" isn't found in "res/uix/". Letter case counts here.
    return FixedPathSeparators(fullPath, true).find(FixedPathSeparators(subPath, true)) != std::string::npos;
}

std::string PathUtility::RemoveExtensionName(std::string_view path)
{
    return PathUtil::RemoveExtension(path);
}

std::string PathUtility::RemovePath(std::string_view path)
{
    // Without a slash rfind gives npos, and npos + 1 wraps to 0, so the whole text is kept. A path
    // that ends in "/" gives empty text.
    return std::string(path.substr(path.rfind('/') + 1));
}

std::string PathUtility::GetDirectoryNameEx(std::string_view path)
{
    return GetDirectoryName(path) + "/";
}

std::string PathUtility::GetLastDirectoryName(std::string_view path)
{
    return RemovePath(GetDirectoryName(path));
}

std::string PathUtility::RemoveLastDirectoryName(std::string_view path)
{
    std::string folder = GetDirectoryName(path);
    // The slash is kept: "a/b/c.txt" goes to "a/b", then to "a/". A folder without a slash stays,
    // so "b/c.txt" gives "b".
    folder.resize(folder.rfind('/') == folder.npos ? folder.size() : folder.rfind('/') + 1);
    return folder;
}

std::string PathUtility::GetRelativePath(std::string_view fullPath, bool containAssets)
{
    constexpr std::string_view kAssets = "/Assets/";
    const size_t found = fullPath.rfind(kAssets);
    if (found == fullPath.npos)
        return std::string(fullPath);
    // Skipping one character drops only the leading slash: "x/Assets/ui/a.png" gives
    // "Assets/ui/a.png" with `containAssets` and "ui/a.png" without. A path that begins with
    // "Assets/" has no slash before it and comes back whole.
    return std::string(fullPath.substr(found + (containAssets ? 1 : kAssets.size())));
}

std::string PathUtility::GetRelativePathEx(std::string_view fullPath, bool containAssets)
{
    // In the working folder "/home/game" the path "ui/a.png" becomes "/home/game/ui/a.png", and
    // the answer is "game/ui/a.png" or "ui/a.png". A full path without that folder name is
    // returned whole.
    const std::string name = "/" + RemovePath(fs::current_path().string()) + "/";
    const std::string full = GetFullPath(fullPath);
    const size_t found = full.rfind(name);
    return found == full.npos ? full : full.substr(found + (containAssets ? 1 : name.size()));
}

std::string PathUtility::PathTransToLocalPath(std::string_view path1, std::string_view path2)
{
    constexpr std::string_view kScheme = "file://";
    if (path1.starts_with(kScheme))
        path1.remove_prefix(kScheme.size());
    return (fs::path(path1).parent_path() / path2).lexically_normal();
}

std::string PathUtility::GetFullPath(std::string_view path, bool lastSpe)
{
    // "." and ".." are resolved in the text alone: the file needn't exist, and links aren't
    // followed.
    return FixedPathSeparators(fs::absolute(path).lexically_normal().string(), lastSpe);
}

std::string PathUtility::GetTempPath()
{
    std::error_code failed;
    const fs::path folder = fs::temp_directory_path(failed);
    return failed ? "null" : folder.string();
}

std::string PathUtility::GetFileNameWithoutExtension(std::string_view path)
{
    // Only the last extension goes: "a/b.tar.gz" gives "b.tar". A name like ".ini" has no
    // extension and stays whole.
    return fs::path(path).stem();
}

std::string PathUtility::GetFileName(std::string_view path)
{
    return fs::path(path).filename();
}

std::string PathUtility::GetDirectoryName(std::string_view path)
{
    return fs::path(path).parent_path();
}

std::string PathUtility::GetExtension(std::string_view path)
{
    return fs::path(path).extension();
}

std::string PathUtility::GetPathRoot(std::string_view path)
{
    return fs::path(path).root_path();
}

std::string PathUtility::GetRandomFileName()
{
    std::random_device source; // not the game's: names must differ between runs with the same seed
    // The mask keeps the second number within three hex digits, as in "0012ab34.0f7". No file is
    // made, and nobody checks that the name is free.
    return fmt::format("{:08x}.{:03x}", source(), source() & 0xFFF);
}

std::string PathUtility::GetTempFileName()
{
    std::string name = GetTempPath() + "/tmpXXXXXX";
    // mkstemp writes over the six X in place, so `name` must be writable. It creates the file as
    // it picks the name, so no other process can get the same one. The caller has to delete the
    // file.
    const int file = mkstemp(name.data());
    if (file < 0)
        throw std::runtime_error("no temporary file can be made in " + GetTempPath());
    close(file);
    return name;
}

bool PathUtility::HasExtension(std::string_view path)
{
    return fs::path(path).has_extension();
}

bool PathUtility::IsPathRooted(std::string_view path)
{
    return fs::path(path).has_root_directory();
}

/*
 * Lists, copies, moves, deletes and measures folders with std::filesystem. The four copying and
 * moving methods differ only in their file filter and the move flag, and hand both to the
 * recursive Transfer. An exception midway leaves the files already transferred at their new place.
 */
#include "game/util/files/directory_utility.h"

#include "common/stop.h"
#include "game/util/files/path_utility.h"

#include "game/base/debug.h"

#include <fnmatch.h>

#include <filesystem>

namespace fs = std::filesystem;

namespace {

// "*.*" means every file, also those without a dot.
bool Matches(std::string_view pattern, const fs::path& file)
{
    // Only the file name is compared, not its folders. Without flags fnmatch minds upper and lower
    // case and lets "*" match a leading dot.
    return pattern == "*.*" || fnmatch(std::string(pattern).c_str(), file.filename().c_str(), 0) == 0;
}

bool Contains(const DirectoryUtility::Extensions& extensions, const fs::path& file)
{
    // The extension runs from the last dot and is compared exactly: "a.tar.gz" has ".gz", and
    // ".PNG" isn't ".png".
    return std::find(extensions.begin(), extensions.end(), file.extension()) != extensions.end();
}

// `skipped` is the folder that everything goes to: it may lie below the source.
template <class Wanted>
void Transfer(std::string_view from, std::string_view to, bool move, const Wanted& isWanted, fs::path skipped = {})
{
    if (from.empty() || to.empty())
        return;
    const fs::path source = PathUtility::FixedPathSeparators(from), target = PathUtility::FixedPathSeparators(to);
    // The target must exist before canonical, which throws for a missing path. Only the outermost
    // call finds `skipped` empty; deeper calls pass it on.
    fs::create_directories(target);
    if (skipped.empty())
        skipped = fs::canonical(target);
    // The listing is finished before anything changes, because moving files out of a folder during
    // its iteration may or may not show in the iterator.
    std::vector<fs::path> files, folders;
    for (const auto& entry : fs::directory_iterator(source)) {
        if (entry.is_directory())
            folders.push_back(entry.path());
        else if (isWanted(entry.path()))
            files.push_back(entry.path());
    }
    for (const fs::path& file : files) {
        common::GoOnOrThrow();
        const fs::path place = target / file.filename();
        // Copying replaces an existing file. Moving refuses to, and needs the check because rename
        // would replace it silently. Rename also fails between different file systems.
        if (!move)
            fs::copy_file(file, place, fs::copy_options::overwrite_existing);
        else if (fs::exists(place))
            throw fs::filesystem_error("can't move", file, place, std::make_error_code(std::errc::file_exists));
        else
            fs::rename(file, place);
    }
    // Copying "a" to "a/b" finds "b" among the sub-folders of "a"; without this test the copy
    // would descend into its own output. The comparison is by identity on disk, so differently
    // written paths still match.
    for (const fs::path& folder : folders)
        if (!fs::equivalent(folder, skipped))
            Transfer(folder.string(), (target / folder.filename()).string(), move, isWanted, skipped);
}

} // namespace

bool DirectoryUtility::IsExists(std::string_view path)
{
    std::error_code failed;
    return !path.empty() && fs::is_directory(path, failed);
}

void DirectoryUtility::CreateFolder(std::string_view path)
{
    fs::create_directories(PathUtility::GetFullPath(path));
}

void DirectoryUtility::DeleteFolder(std::string_view path, bool recursive)
{
    // A missing path, or one that is a file, is left alone without a log entry.
    if (!IsExists(path))
        return;
    std::error_code failed;
    // Without `recursive` only an empty folder can go; a filled one stays and is logged.
    if (recursive)
        fs::remove_all(path, failed);
    else
        fs::remove(path, failed);
    if (failed)
        CDebug::LogError("{} can't be deleted: {}", path, failed.message());
}

std::vector<std::string> DirectoryUtility::GetFiles(std::string_view path, std::string_view pattern, bool subFoldersToo)
{
    const std::string folder = PathUtility::GetFullPath(PathUtility::FixedPathSeparators(path));
    std::vector<std::string> files;
    const auto take = [&](const fs::directory_entry& entry) {
        if (entry.is_regular_file() && Matches(pattern, entry.path()))
            files.push_back(entry.path());
    };
    // The empty braces make a default iterator, which marks the end of a listing. The order of the
    // files is unspecified.
    if (subFoldersToo)
        std::for_each(fs::recursive_directory_iterator(folder), {}, take);
    else
        std::for_each(fs::directory_iterator(folder), {}, take);
    return files;
}

void DirectoryUtility::CopyFolder(std::string_view from, std::string_view to, const Extensions& filterExt)
{
    Transfer(from, to, false, [&](const fs::path& file) { return !Contains(filterExt, file); });
}

void DirectoryUtility::MoveFolder(std::string_view from, std::string_view to, const Extensions& filterExt)
{
    Transfer(from, to, true, [&](const fs::path& file) { return !Contains(filterExt, file); });
}

void DirectoryUtility::CopyFolderSpecifiedExt(std::string_view from, std::string_view to,
                                              const Extensions& specifiedExt)
{
    // An empty list copies no files, yet the folder tree is still made at the target.
    Transfer(from, to, false, [&](const fs::path& file) { return Contains(specifiedExt, file); });
}

void DirectoryUtility::MoveFolderByExt(std::string_view from, std::string_view to,
                                       const std::vector<std::string>& patterns)
{
    Transfer(from, to, true, [&](const fs::path& file) {
        return std::any_of(patterns.begin(), patterns.end(),
                           [&](const std::string& pattern) { return Matches(pattern, file); });
    });
}

int64_t DirectoryUtility::GetDirSize(std::string_view path)
{
    int64_t size = 0;
    // Links to folders aren't followed, so their content doesn't count.
    for (const auto& entry : fs::recursive_directory_iterator(path))
        if (entry.is_regular_file())
            size += int64_t(entry.file_size());
    return size;
}

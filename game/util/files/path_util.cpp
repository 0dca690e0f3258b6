/*
 * Compares and cuts paths as text, and answers for single files their size, time, digests and
 * derived names. The comparisons fold letters through Lower, and those that also ignore the kind
 * of slash go through StandardizePath. GetInfo decides for length, time, MD5 and CRC whether a
 * file is there; its callers turn an empty answer into 0 or empty text. A file that is there but
 * can't be read is handled apart: MD5 throws, CRC logs and gives 0.
 */
#include "game/util/files/path_util.h"

#include "common/digest.h"

#include "engine/core/device.h"
#include "game/base/debug.h"

#include <fcntl.h>
#include <unistd.h>

#include <chrono>
#include <ctime>
#include <filesystem>
#include <stdexcept>

namespace fs = std::filesystem;

namespace {

// Changes only A to Z, whatever the locale. The bytes of other UTF-8 letters lie outside that
// range and stay as they are.
char Lower(char c)
{
    return c >= 'A' && c <= 'Z' ? char(c + ('a' - 'A')) : c;
}

// Waits until the disk has what the file holds.
bool ReachesDisk(const std::string& path)
{
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    // fsync is reached only with a valid descriptor. The outcome is kept in a variable so that the
    // file is closed whether or not fsync succeeds.
    const bool isKept = file >= 0 && fsync(file) == 0;
    if (file >= 0)
        close(file);
    return isKept;
}

} // namespace

char PathUtil::StandardizeChar(char c)
{
    return c == '\\' ? '/' : Lower(c);
}

std::string PathUtil::StandardizePath(std::string_view path)
{
    std::string result(path);
    std::transform(result.begin(), result.end(), result.begin(), StandardizeChar);
    return result;
}

bool PathUtil::Equal(std::string_view path1, std::string_view path2)
{
    // With both ends given, texts of different length are unequal and nothing is read past the
    // shorter one. "A/b" equals "a/B" but not "a\B".
    return std::equal(path1.begin(), path1.end(), path2.begin(), path2.end(),
                      [](char a, char b) { return Lower(a) == Lower(b); });
}

bool PathUtil::EndsWith(std::string_view fullPath, std::string_view subPath)
{
    // An empty ending would fit any text; here it fits only an empty path. "Res\UI\A.png" ends
    // with "ui/a.PNG".
    return subPath.empty() ? fullPath.empty() : StandardizePath(fullPath).ends_with(StandardizePath(subPath));
}

bool PathUtil::Contains(std::string_view fullPath, std::string_view subPath)
{
    // find would report an empty text at position 0 of any path, hence the same rule as in
    // EndsWith.
    if (subPath.empty())
        return fullPath.empty();
    return StandardizePath(fullPath).find(StandardizePath(subPath)) != std::string::npos;
}

std::string PathUtil::RemoveExtension(std::string_view path)
{
    return std::string(path.substr(0, path.rfind('.')));
}

std::string PathUtil::GetDirectory(std::string_view path)
{
    const size_t slash = path.rfind('/');
    // Without a slash the answer is empty; substr with npos would give back the whole path.
    return std::string(path.substr(0, slash == path.npos ? 0 : slash));
}

int32_t FileUtility::GetHash(std::string_view path)
{
    // std::hash may differ between library implementations, so don't store the value or send it
    // elsewhere. The cast keeps the low 32 bits, and the result can be negative.
    return int32_t(std::hash<std::string_view>()(path));
}

std::optional<FileUtility::Info> FileUtility::GetInfo(const std::string& path)
{
    std::error_code failed;
    // With an error_code this check doesn't throw: a missing path or a folder gives none. A link
    // to a regular file counts as one.
    if (!fs::is_regular_file(path, failed))
        return std::nullopt;
    const auto length = fs::file_size(path, failed);
    const auto written = fs::last_write_time(path, failed);
    if (failed)
        return std::nullopt;
    // The file clock has an epoch of its own; to_sys moves the time to the system clock, which
    // counts from 1970. Fractions of a second are then cut off.
    const auto time = std::chrono::file_clock::to_sys(written).time_since_epoch();
    return Info{fs::absolute(path).lexically_normal(), int64_t(length),
                std::chrono::duration_cast<std::chrono::seconds>(time).count()};
}

int64_t FileUtility::GetFileLength(const std::string& path)
{
    const std::optional<Info> info = GetInfo(path);
    return info ? info->Length : 0;
}

std::string FileUtility::GetFileLastWriteTime(const std::string& path)
{
    const std::optional<Info> info = GetInfo(path);
    if (!info)
        return "";
    const std::time_t time = info->LastWriteTime;
    std::tm parts = {};
    localtime_r(&time, &parts);
    char text[32];
    // strftime returns the number of characters without the closing zero, which is the length the
    // string needs: 19 for a year of four digits.
    return std::string(text, std::strftime(text, sizeof text, "%Y/%m/%d %H:%M:%S", &parts));
}

void FileUtility::MoveFile(const std::string& oldPath, const std::string& newPath)
{
    // A missing source is passed over without an error. Both paths must lie on one file system,
    // since rename can't cross to another and throws.
    if (fs::exists(oldPath))
        fs::rename(oldPath, newPath);
}

void FileUtility::CopyFile(const std::string& oldPath, const std::string& newPath, bool overwrite)
{
    // With copy_options::none an existing target makes copy_file throw.
    if (fs::exists(oldPath))
        fs::copy_file(oldPath, newPath, overwrite ? fs::copy_options::overwrite_existing : fs::copy_options::none);
}

std::string FileUtility::GetMD5HashFromFile(const std::string& path)
{
    // Empty text means that there is no such regular file, so callers can tell it from one that
    // can't be read.
    if (!GetInfo(path))
        return "";
    const std::optional<std::string> digest = common::Md5HexUpperOfFile(path);
    if (!digest)
        throw std::runtime_error("GetMD5HashFromFile() fail,error:" + path + " can't be read");
    return *digest;
}

std::string FileUtility::GetMD5HashFromBytes(std::string_view bytes)
{
    return common::Md5HexUpper(bytes);
}

std::string FileUtility::GetMD5HashFromString(std::string_view text)
{
    return common::Md5HexUpper(text);
}

uint32_t FileUtility::GetCRCFromFile(const std::string& path)
{
    if (!GetInfo(path))
        return 0;
    const std::optional<uint32_t> sum = common::Crc32OfFile(path);
    if (!sum)
        CDebug::LogError("GetCRCFromFile() fail,error:{} can't be read", path);
    return sum.value_or(0);
}

uint32_t FileUtility::GetCRCFromFileName(std::string_view path)
{
    // "ui/Main.bundle" gives the sum of "Main". Files of one name in different folders therefore
    // share a sum, while "main" has another.
    const std::string name = fs::path(path).stem();
    return name.empty() ? 0 : common::Crc32(name);
}

std::string FileUtility::GetMutexNameByFile(std::string_view fullName)
{
    // The digest gives a name of fixed length without slashes. The path is hashed as it is
    // spelled, so two spellings of one file give two names.
    return "Local\\JVQ_mutex_" + common::Md5HexUpper(fullName);
}

std::string FileUtility::GetTempPathByFile(std::string_view fullName)
{
    return std::string(fullName) + ".tmp";
}

bool FileUtility::MoveDownloadFileSafely(const std::string& from, const std::string& to)
{
    try {
        // A target that is already there counts as success, and its content isn't compared with
        // the download. When the disk refuses the download, it stays at `from`.
        if (fs::exists(to))
            fs::remove(from);
        else if (ReachesDisk(from)) // lost power would leave an empty one that counts as good
            fs::rename(from, to);
        else
            throw std::runtime_error("the disk doesn't take " + from);
        return true;
    } catch (const std::exception& error) {
        CDebug::LogError("move file failed, error: {}", error.what());
        return false;
    }
}

std::string PlatformUtility::GetPlatformForBundles(std::string_view platform)
{
    // Compared letter by letter: "ios" isn't "iOS" and gives "Platform".
    for (const std::string_view known : {"OSX", "Windows", "iOS", "Android", "WebGL"})
        if (platform == known)
            return std::string(known);
    return "Platform";
}

const std::string& PlatformUtility::GetPlatformName()
{
    // Asked once, at the first call; the reference stays valid until the program ends.
    static const std::string name = GetPlatformForBundles(engine::Device::Platform());
    return name;
}

/*
 * Packs and unpacks zip archives, zlib streams and LZMA data, in memory or between files. Writers
 * gather their entries in a ZipWriter and write the target only after Finish, so a source that
 * can't be read ends the work before the archive is touched. The conversions in memory of
 * GZipUtility run inside OrLog, and the lookups in an archive run through WalkZip; both turn an
 * exception into a log line. The functions that write or unpack to disk, and those of ZipUtility,
 * let it reach the caller.
 */
#include "game/util/files/gzip_utility.h"

#include "common/archive.h"
#include "common/compression.h"
#include "game/util/files/file_or_throw.h"
#include "game/util/files/zrc4.h"
#include "game/util/values/binary.h"
#include "game/util/values/number_text.h"

#include "game/base/debug.h"

#include <ctime>
#include <filesystem>

namespace fs = std::filesystem;

namespace {

// The result of `run` becomes the filled optional. Only what derives from std::exception is caught
// here.
template <class Run>
std::optional<std::string> OrLog(Run run)
{
    try {
        return run();
    } catch (const std::exception& error) {
        CDebug::LogError("{}", error.what());
        return std::nullopt;
    }
}

// Calls `take` for each file until it answers false. Failures are logged and end the walk.
template <class Take>
void WalkZip(std::string_view zipFile, Take take)
{
    try {
        // Opening stands inside the try too, so an archive that fails to open is logged like a
        // damaged entry, and `take` is never called.
        common::ZipReader zip = common::ZipReader::OpenFile(std::string(Trimmed(zipFile)));
        while (zip.Next() && take(zip)) {
        }
    } catch (const std::exception& error) {
        CDebug::LogError("{}", error.what());
    }
}

// `files` isn't cleared by the callers, so a name that the caller's map already held counts as a
// duplicate as well.
void AddTo(GZipUtility::FileDic& files, std::string_view zipFile, std::string_view name, std::string bytes)
{
    if (!files.try_emplace(std::string(name), std::move(bytes)).second)
        CDebug::LogError("{} has several files named {}; the first is taken", zipFile, name);
}

} // namespace

void GZipUtility::CompressFiles(const std::vector<std::string>& files, const std::string& zipFile)
{
    constexpr std::string_view kRoot = "Resource3D/";
    common::ZipWriter zip;
    for (std::string name : files) {
        // Read before the slashes change: the disk needs the path as it was given, only the
        // entry's name needs "/".
        const std::string bytes = ReadOrThrow(name);
        std::replace(name.begin(), name.end(), '\\', '/');
        const size_t root = name.rfind(kRoot);
        zip.Add(root == name.npos ? fs::path(name).filename().string() : name.substr(root + kRoot.size()), bytes);
    }
    WriteOrThrow(zipFile, zip.Finish());
}

void GZipUtility::CompressionFileOrDir(const std::string& folder, const std::string& zipFile)
{
    // The added slash makes "pack" and "pack/" alike: both normalize to a path with one slash at
    // the end, and parent_path then takes off just that slash.
    const fs::path root = fs::absolute(folder + "/").lexically_normal().parent_path();
    common::ZipWriter zip;
    // Names are relative to the parent of the root: for "/data/pack" the file "/data/pack/x/a.txt"
    // becomes "pack/x/a.txt". Folders get no entry, so empty ones are lost. The time passed is
    // that of packing, not the file's own.
    for (const auto& entry : fs::recursive_directory_iterator(root))
        if (entry.is_regular_file())
            zip.Add(entry.path().lexically_relative(root.parent_path()), ReadOrThrow(entry.path()), std::time(nullptr));
    WriteOrThrow(zipFile, zip.Finish());
}

void GZipUtility::ZipFile(const std::string& file, const std::string& nameInZip, const std::string& zipFile, int level)
{
    const std::string bytes = ReadOrThrow(file);
    common::ZipWriter zip(level);
    zip.Add(nameInZip, bytes, std::time(nullptr));
    WriteOrThrow(zipFile, zip.Finish());
}

std::optional<std::string> GZipUtility::ZlibCompress(std::string_view bytes)
{
    return OrLog([&] { return common::ZlibPack(bytes); });
}

std::optional<std::string> GZipUtility::ZlibUncompress(std::string_view packed)
{
    return OrLog([&] { return common::ZlibUnpack(packed); });
}

std::optional<std::string> GZipUtility::CompressionGZip(std::string_view bytes)
{
    // A zip archive with a single entry. DeCompressionGZip takes no entry name, so reading back
    // doesn't depend on "binaryData".
    return OrLog([&] {
        common::ZipWriter zip;
        zip.Add("binaryData", bytes);
        return zip.Finish();
    });
}

std::optional<std::string> GZipUtility::DeCompressionGZip(std::string_view zip)
{
    return OrLog([&] { return common::JoinZipStream(zip); });
}

std::optional<std::string> GZipUtility::ZipBytes(std::string_view bytes)
{
    const std::optional<std::string> zip = CompressionGZip(bytes);
    if (!zip)
        return std::nullopt;
    // 1000 plain bytes that pack into 300 give the lengths 1000 and 300, then the 300 bytes of the
    // archive. UnZipBytes reads in the same order, so both must change together.
    BinaryWriter frame;
    frame.Write(int32_t(bytes.size()));
    frame.Write(int32_t(zip->size()));
    frame.Bytes(*zip);
    // A member isn't moved by a plain return; without std::move the whole archive would be copied.
    return std::move(frame.bytes);
}

std::optional<std::string> GZipUtility::UnZipBytes(std::string_view frame)
{
    return OrLog([&] {
        BinaryReader reader(frame);
        // The plain length is read only to step over it; it isn't compared with the result.
        reader.Read<int32_t>();
        const std::string_view zip = reader.Bytes(reader.Count(1));
        // Checked before unpacking, so a short frame gets a clear message. The throw ends in
        // OrLog, and the caller gets an empty optional.
        if (reader.Failed())
            throw std::runtime_error("the packed data is cut or damaged");
        return common::JoinZipStream(zip);
    });
}

void GZipUtility::UnzipToDic(std::string_view zipFile, FileDic& files)
{
    // Answering true keeps the walk going to the end. Files added before a failure stay in the
    // map.
    WalkZip(zipFile, [&](common::ZipReader& zip) {
        AddTo(files, zipFile, zip.FileName(), zip.Read());
        return true;
    });
}

void GZipUtility::UnzipToLuaDic(std::string_view zipFile, FileDic& files)
{
    WalkZip(zipFile, [&](common::ZipReader& zip) {
        // The check needs the entry's whole name with its folders, although the map's key is only
        // the file name. A refused or undecodable entry is logged and the walk goes on; an
        // exception ends it.
        if (!common::StaysInFolder(zip.Name()))
            CDebug::LogError("{}: {} leads out of the pack and is left out", zipFile, zip.Name());
        else if (std::optional<std::string> script = ZRc4Utility::GetDecodeBytes(zip.Read()))
            AddTo(files, zipFile, zip.FileName(), std::move(*script));
        else
            CDebug::LogError("{}: {} can't be decoded and is left out", zipFile, zip.Name());
        return true;
    });
}

std::optional<std::string> GZipUtility::GetFileContentFromZip(std::string_view zipFile, std::string_view name)
{
    std::optional<std::string> bytes;
    WalkZip(zipFile, [&](common::ZipReader& zip) {
        if (zip.FileName() == name)
            bytes = zip.Read();
        // Stops at the first match. An empty file still fills the optional, so it differs from a
        // missing one; a missing file and a failed walk look the same.
        return !bytes;
    });
    return bytes;
}

void GZipUtility::UnzipToFolderFromFile(std::string_view zipFile, const std::string& folder)
{
    common::ZipReader zip = common::ZipReader::OpenFile(std::string(Trimmed(zipFile)));
    common::UnpackTo(zip, folder);
}

void GZipUtility::UnzipToFolderFromBytes(std::string_view bytes, const std::string& folder)
{
    common::ZipReader zip = common::ZipReader::OpenBytes(bytes);
    common::UnpackTo(zip, folder);
}

std::string ZipUtility::Compress(std::string_view bytes)
{
    return common::LzmaPack(bytes);
}

std::string ZipUtility::DeCompress(std::string_view packed, uint64_t realSize)
{
    // 0 stands for "not given" and picks the overload without a size, so a real size of 0 can't be
    // passed on.
    return realSize ? common::LzmaUnpack(packed, realSize) : common::LzmaUnpack(packed);
}

void ZipUtility::CompressFile(const std::string& from, const std::string& to)
{
    WriteOrThrow(to, Compress(ReadOrThrow(from)));
}

void ZipUtility::DeCompressFile(const std::string& from, const std::string& to)
{
    WriteOrThrow(to, DeCompress(ReadOrThrow(from)));
}

// Zip archives and zlib streams of the game. What answers an optional logs its failure and gives none; what writes or
// unpacks files throws std::runtime_error.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

class GZipUtility {
public:
    using FileDic = std::map<std::string, std::string, std::less<>>;

    // Entries are named by what follows "Resource3D/" in their path.
    static void CompressFiles(const std::vector<std::string>& files, const std::string& zipFile);
    // Entries begin with the folder's own name.
    static void CompressionFileOrDir(const std::string& folder, const std::string& zipFile);
    static void ZipFile(const std::string& file, const std::string& nameInZip, const std::string& zipFile, int level);

    static std::optional<std::string> ZlibCompress(std::string_view bytes);
    static std::optional<std::string> ZlibUncompress(std::string_view packed);

    // An archive of one entry, and the joined data of all entries of one.
    static std::optional<std::string> CompressionGZip(std::string_view bytes);
    static std::optional<std::string> DeCompressionGZip(std::string_view zip);
    // The same behind two lengths: of the plain bytes and of the archive.
    static std::optional<std::string> ZipBytes(std::string_view bytes);
    static std::optional<std::string> UnZipBytes(std::string_view frame);

    // Every file of an archive by its name without folders. Of two with one name the first stays, and the log tells.
    // After a damaged entry the rest is missing.
    static void UnzipToDic(std::string_view zipFile, FileDic& files);
    // Packed scripts, decoded.
    static void UnzipToLuaDic(std::string_view zipFile, FileDic& files);
    // The first file of that name.
    static std::optional<std::string> GetFileContentFromZip(std::string_view zipFile, std::string_view name);

    // An entry that leads out of the folder ends the unpacking with an error that names it.
    static void UnzipToFolderFromFile(std::string_view zipFile, const std::string& folder);
    static void UnzipToFolderFromBytes(std::string_view zip, const std::string& folder);
};

// The ".lzma" form. Failures throw std::runtime_error.
class ZipUtility {
public:
    static std::string Compress(std::string_view bytes);
    // With `realSize` the packed bytes have no size field.
    static std::string DeCompress(std::string_view packed, uint64_t realSize = 0);
    static void CompressFile(const std::string& from, const std::string& to);
    static void DeCompressFile(const std::string& from, const std::string& to);
};

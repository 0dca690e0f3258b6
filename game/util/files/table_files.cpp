/*
 * Converts tables between plain bytes and three packed forms, in memory and in files.
 * TableFileNames gives the forms their file names through Form::kExtension. SignsDbeFile zips and
 * then encrypts, DbeFileByVXK1 leaves the work to VXK1, and DbeFile uses LZMA and also reads patch
 * files with a head. Reading undoes the steps of writing in reverse, so both sides must change
 * together. Failures come back in several ways, as an exception, an empty optional, false, an
 * empty path or a message, so look at the function before relying on one.
 */
#include "game/util/files/table_files.h"

#include "game/util/files/crypto.h"
#include "game/util/files/file_or_throw.h"
#include "game/util/files/gzip_utility.h"
#include "game/util/files/path_utility.h"
#include "game/util/files/vxk.h"
#include "game/util/values/binary.h"

namespace {

std::string Renamed(std::string_view path, std::string_view extension)
{
    // "a/b.txt" with ".xml" gives "a/b.xml".
    return PathUtility::GetDirectoryNameEx(path) + PathUtility::GetFileNameWithoutExtension(path) +
           std::string(extension);
}

} // namespace

template <class Form>
std::string TableFileNames<Form>::TranslationDFileExtName(std::string_view path)
{
    return Renamed(path, Form::kExtension);
}

template <class Form>
std::string TableFileNames<Form>::TranslationXmlExtName(std::string_view path)
{
    return Renamed(path, ".xml");
}

template <class Form>
bool TableFileNames<Form>::IsDbeFile(std::string_view path)
{
    // The dot and the letter case count in this comparison.
    return PathUtility::GetExtension(path) == Form::kExtension;
}

template <class Form>
std::string TableFileNames<Form>::PathIn(const std::string& folder, std::string_view source)
{
    // Only the name of `source` is used, not its folder: "in/b.xml" with the folder "out" gives
    // "out/b" and the form's extension.
    return folder + "/" + PathUtility::GetFileNameWithoutExtension(source) + std::string(Form::kExtension);
}

// The members are defined in this source file, so other sources can link only the forms
// instantiated here. A new form needs its own line.
template class TableFileNames<SignsDbeFile>;
template class TableFileNames<DbeFileByVXK1>;
template class TableFileNames<DbeFile>;

std::string SignsDbeFile::Encrypt(std::string_view plain)
{
    // Packed before it is encrypted, since encrypted bytes hardly shrink. The frame holds the
    // archive's length, so Decrypt takes just that many bytes and ignores what follows.
    const std::optional<std::string> frame = GZipUtility::ZipBytes(plain);
    if (!frame)
        throw std::runtime_error("the table can't be packed");
    return Crypto::AESEncryptData(*frame, Crypto::Key(), Crypto::IvKey());
}

std::optional<std::string> SignsDbeFile::Decrypt(std::string_view bytes)
{
    return GZipUtility::UnZipBytes(Crypto::AESDecryptData(bytes, Crypto::Key(), Crypto::IvKey()));
}

std::string SignsDbeFile::EncryptToFile(std::string_view plain, std::string_view srcFileName, const std::string& folder)
{
    const std::string path = PathIn(folder, srcFileName);
    // Encrypt runs before the write, so a table that can't be packed leaves an existing file as it
    // was.
    WriteOrThrow(path, Encrypt(plain));
    return path;
}

bool SignsDbeFile::DecryptToFile(std::string_view bytes, const std::string& outputPath)
{
    const std::optional<std::string> plain = Decrypt(bytes);
    // An empty table counts as a failure, and the check stands before ReplaceFile so that an
    // existing output isn't replaced by nothing.
    return plain && !plain->empty() && common::ReplaceFile(outputPath, *plain);
}

std::string DbeFileByVXK1::Encrypt(std::string_view plain)
{
    return VXK1::CryptDataVXK1(plain);
}

std::optional<std::string> DbeFileByVXK1::Decrypt(std::string_view text)
{
    return VXK1::DecryptDataVXK1(text);
}

std::string DbeFileByVXK1::EncryptToFile(std::string_view plain, std::string_view srcFileName,
                                         const std::string& folder)
{
    const std::string path = PathIn(folder, srcFileName);
    WriteOrThrow(path, Encrypt(plain));
    return path;
}

bool DbeFileByVXK1::DecryptToFile(const std::string& path, const std::string& outputPath)
{
    // Takes a path, where SignsDbeFile takes the bytes. A file that can't be read throws, while
    // one that can't be decoded gives false.
    const std::optional<std::string> plain = Decrypt(ReadOrThrow(path));
    return plain && !plain->empty() && common::ReplaceFile(outputPath, *plain);
}

// Answers empty text on success and otherwise a message; input that ends too early throws.
// `results` is set only at the last step, so on an earlier return it keeps what the caller had in
// it.
std::string DbeFile::DecryptDbeData(std::string_view bytes, std::optional<std::string>& results)
{
    constexpr uint16_t kVersion1 = 0x3031, kVersion2 = 0x3032; // "10" and "20"
    constexpr size_t kRestOfHead = 56;                         // sizes and digests that nobody compares

    // The marks and sizes are read in file order: 2 + 2 + 56 = 60 bytes of file head, then 2 + 4 +
    // 2 + 4 + 4 = 16 of the record, so the packed data begin at byte 76.
    BinaryReader reader(bytes);
    const auto fileMark = reader.Read<uint16_t>();
    const auto version = reader.Read<uint16_t>();
    reader.Bytes(kRestOfHead);
    // Tested before the record is read, so a foreign file is reported as such. Input too short for
    // the head goes on to the check below and throws there.
    if (!reader.Failed() && fileMark != PATCHFILEMARK)
        return "不是补丁包文件,PZ标记不匹配!";
    const auto recordMark = reader.Read<uint16_t>();
    const bool isFileBegin = reader.Read<int32_t>() != 0;
    reader.Read<uint16_t>(); // index
    const auto realSize = reader.Read<uint32_t>();
    const auto zipSize = reader.Read<uint32_t>();
    if (reader.Failed())
        throw std::runtime_error("the patch file ends inside its head");
    if (recordMark != PATCHRECORDMARK)
        return "补丁包文件读取错误,记录标记不匹配!";
    if (!isFileBegin)
        return "补丁包文件读取错误,文件开始标志不匹配!";
    if (version == kVersion1)
        return "文件版本错误,(1.0)";
    if (version != kVersion2)
        return fmt::format("文件版本错误,({:#x})", version);
    const std::string_view packed = reader.Bytes(zipSize);
    // `zipSize` comes from the file and may promise more bytes than there are; this stops before
    // cut data are unpacked.
    if (reader.Failed())
        throw std::runtime_error("the patch file ends inside its data");
    results = DeCompress(packed, realSize);
    return results ? "" : "Unkonw error!";
}

std::optional<std::string> DbeFile::DeCompress(std::string_view packed, uint64_t realSize)
{
    try {
        return ZipUtility::DeCompress(packed, realSize);
    } catch (const std::exception&) {
        // The reason is dropped without a log line; callers see only that there is no result.
        return std::nullopt;
    }
}

std::string DbeFile::CompressToFile(std::string_view plain, std::string_view srcFileName, const std::string& folder)
{
    const std::string path = PathIn(folder, srcFileName);
    // A failed write gives an empty path, but an exception from Compress passes through.
    return common::ReplaceFile(path, ZipUtility::Compress(plain)) ? path : "";
}

bool DbeFile::DeCompressToFile(const std::string& path, const std::string& outputPath, uint64_t realSize)
{
    const std::optional<std::string> packed = common::ReadFile(path);
    const std::optional<std::string> plain = packed ? DeCompress(*packed, realSize) : std::nullopt;
    // Unlike the DecryptToFile functions, this one writes an empty result too.
    return plain && common::ReplaceFile(outputPath, *plain);
}

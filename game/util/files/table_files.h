// The protected forms that a table or setting file may ship in, beside or in place of its ".xml":
//
//     SignsDbeFile    .sdbe   packed, then AES under the table key
//     DbeFileByVXK1   .dbe    the text envelope of files
//     DbeFile         .dbe    an LZMA block behind the two heads of a patch file
//
// Damaged files throw std::runtime_error unless a function says otherwise. Any thread.
#pragma once

#include <optional>
#include <string>
#include <string_view>

// How each form is named.
template <class Form>
class TableFileNames {
public:
    static std::string TranslationDFileExtName(std::string_view path); // db/item.xml: db/item.sdbe
    static std::string TranslationXmlExtName(std::string_view path);   // and back
    static bool IsDbeFile(std::string_view path);

protected:
    // The path of the protected file for `source` in a folder.
    static std::string PathIn(const std::string& folder, std::string_view source);
};

class SignsDbeFile : public TableFileNames<SignsDbeFile> {
public:
    static constexpr std::string_view kExtension = ".sdbe";

    static std::string Encrypt(std::string_view plain);
    // None when the packed part is damaged; the log says so.
    static std::optional<std::string> Decrypt(std::string_view bytes);
    // Answers the path written.
    static std::string EncryptToFile(std::string_view plain, std::string_view srcFileName, const std::string& folder);
    static bool DecryptToFile(std::string_view bytes, const std::string& outputPath);
};

class DbeFileByVXK1 : public TableFileNames<DbeFileByVXK1> {
public:
    static constexpr std::string_view kExtension = ".dbe";

    static std::string Encrypt(std::string_view plain);
    // None for a text that isn't in the envelope.
    static std::optional<std::string> Decrypt(std::string_view text);
    static std::string EncryptToFile(std::string_view plain, std::string_view srcFileName, const std::string& folder);
    static bool DecryptToFile(const std::string& path, const std::string& outputPath);
};

class DbeFile : public TableFileNames<DbeFile> {
public:
    static constexpr std::string_view kExtension = ".dbe";
    static constexpr uint16_t MakeWord(int a, int b) { return uint16_t(b * 256 + a % 256); }
    static constexpr uint16_t PATCHFILEMARK = 0x5A50;   // "PZ"
    static constexpr uint16_t PATCHRECORDMARK = 0x5250; // "PR"

    // Opens a patch file. Answers an error text, empty when all went well.
    static std::string DecryptDbeData(std::string_view bytes, std::optional<std::string>& results);
    static std::optional<std::string> DeCompress(std::string_view packed, uint64_t realSize = 0);
    // The ".lzma" form alone, without the heads. Answers the path written, empty after a failure.
    static std::string CompressToFile(std::string_view plain, std::string_view srcFileName, const std::string& folder);
    static bool DeCompressToFile(const std::string& path, const std::string& outputPath, uint64_t realSize = 0);
};

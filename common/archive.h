// Zip archives, in files or in memory. Everything throws std::runtime_error that names the archive's fault.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace common {

// Reads by the archive's directory, entry after entry:
//
//     ZipReader zip = ZipReader::OpenFile(path);
//     while (zip.Next())
//         Use(zip.Name(), zip.Read());
class ZipReader {
public:
    static ZipReader OpenFile(const std::string& path);
    static ZipReader OpenBytes(std::string_view bytes); // which outlive the reader
    ZipReader(ZipReader&&) noexcept;
    ~ZipReader();

    // Goes to the next file; folders are skipped. False after the last.
    bool Next();
    const std::string& Name() const;   // with its folders, as the archive has it
    std::string_view FileName() const; // after the last "/"
    uint64_t Size() const;

    std::string Read();
    void Read(const std::function<void(std::string_view block)>& take);

private:
    struct State;
    explicit ZipReader(std::unique_ptr<State> state);
    std::unique_ptr<State> m_state;
};

// Writes every file below `folder`, which is made when it is missing. An entry whose name leads out of the folder ends
// the unpacking; what came before it stays.
void UnpackTo(ZipReader& zip, const std::string& folder);

// Builds an archive in memory.
class ZipWriter {
public:
    explicit ZipWriter(int level = 6); // 0 to 9; 0 stores
    ~ZipWriter();

    // `time` is in seconds since 1970; zip knows no time before 1980.
    void Add(const std::string& name, std::string_view bytes, int64_t time = 0);
    // The archive's bytes. Nothing can be added after this.
    std::string Finish();

private:
    struct State;
    std::unique_ptr<State> m_state;
};

// The data of all entries joined, read as a stream without the directory at the end.
std::string JoinZipStream(std::string_view zip);

} // namespace common

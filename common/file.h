// Whole files. Failures answer false or none and leave nothing half-written.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

namespace common {

std::optional<std::string> ReadFile(const std::string& path);

// Hands the file over in pieces, for files that needn't stand in memory.
bool ReadBlocks(const std::string& path, const std::function<void(std::string_view block)>& take);

// A file's bytes as the system keeps them: read as they are used, and shared with every process that does the same.
// Empty when it can't be read. It must not shrink meanwhile; files that are replaced by new ones don't.
class MappedFile {
public:
    MappedFile() = default;
    explicit MappedFile(const std::string& path);
    // The same mapping seen through a part of it; beyond the end there is nothing.
    MappedFile Part(size_t from, size_t size) &&;
    MappedFile(MappedFile&& other) noexcept
        : m_all(std::exchange(other.m_all, {})), m_bytes(std::exchange(other.m_bytes, {}))
    {
    }
    MappedFile& operator=(MappedFile&& other) noexcept
    {
        std::swap(m_all, other.m_all);
        std::swap(m_bytes, other.m_bytes);
        return *this;
    }
    ~MappedFile();

    std::string_view Bytes() const { return m_bytes; }

private:
    std::string_view m_all, m_bytes;
};

// Writes beside the target first and renames over it, so a reader sees the old file or the whole new one. Makes the
// folder when it is missing. `mode` are the permissions of the new file.
bool ReplaceFile(const std::string& path, std::string_view bytes, unsigned mode = 0644);

// The same in pieces: the file appears under its name with Commit. Without it nothing stays.
class NewFile {
public:
    explicit NewFile(std::string path, unsigned mode = 0644);
    ~NewFile();
    NewFile(const NewFile&) = delete;
    NewFile& operator=(const NewFile&) = delete;

    bool Write(std::string_view bytes);
    // False when this or anything before failed. `durable` waits until the disk has it.
    bool Commit(bool durable = true);

private:
    std::string m_path, m_temporary;
    int m_file;
    bool m_good;
};

// Waits until the disk has all that was written where the folder lies: for files that need not be durable one by one.
void SyncDisk(const std::string& folder);

// Whether a name from a list, an index or an archive stays below the folder it is joined to: not empty, not absolute,
// no ".." part, whichever kind of slash it uses.
bool StaysInFolder(std::string_view name);

} // namespace common

// The container of assets: some bytes that nobody reads, then an uncompressed zip archive whose entries are the assets
// by name. Opening reads the archive's directory, and an entry's bytes are read when they are asked for. The file isn't
// kept open between. Any thread.
#pragma once

#include "common/file.h"

#include <atomic>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace engine {

class BundleFile {
public:
    // None, with an error that names the file, when it isn't there or is cut or damaged.
    static std::shared_ptr<const BundleFile> Open(const std::string& path, uint64_t offset, std::string& error);

    const std::string& Path() const { return m_path; }
    size_t Count() const { return m_entries.size(); }
    bool Has(std::string_view name) const { return m_entries.contains(name); }
    std::vector<std::string> Names() const; // sorted

    // Checked against the entry's check sum. None with an error that names the file and the entry.
    std::optional<std::string> Read(std::string_view name, std::string& error) const;

    // The same without a copy of its own. Empty with an error.
    common::MappedFile Map(std::string_view name, std::string& error) const;

    // A read has found bytes that aren't what was packed.
    bool IsDamaged() const { return m_isDamaged; }

    // What was read from the file so far.
    uint64_t BytesRead() const { return m_bytesRead; }

private:
    struct Entry {
        uint64_t at; // of the header before its bytes
        uint32_t size;
        uint32_t crc;
    };

    bool ReadDirectory(int file, std::string& why);
    const Entry* Find(std::string_view name, std::string& error) const;
    std::string Damage(std::string_view name) const;
    bool ReadAt(int file, uint64_t at, char* to, size_t size) const;

    std::string m_path;
    uint64_t m_offset = 0;
    uint64_t m_size = 0; // of the archive
    std::string m_directory;
    std::unordered_map<std::string_view, Entry> m_entries; // names lie in the directory
    mutable std::atomic<uint64_t> m_bytesRead{0};
    mutable std::atomic<bool> m_isDamaged{false};
};

} // namespace engine

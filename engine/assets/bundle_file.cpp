#include "engine/assets/bundle_file.h"

#include "common/digest.h"

#include <fmt/format.h>

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cstring>

namespace engine {
namespace {

// Of the zip format: three kinds of records, each with a mark and a fixed part.
constexpr uint32_t kEndMark = 0x06054b50, kDirectoryMark = 0x02014b50, kHeaderMark = 0x04034b50;
constexpr size_t kEndSize = 22, kDirectorySize = 46, kHeaderSize = 30;

template <class Number>
Number NumberAt(const char* bytes, size_t at)
{
    Number number;
    std::memcpy(&number, bytes + at, sizeof number);
    return number;
}

// Of an entry: with its name and what else it carries.
uint64_t WholeHeader(const char* header)
{
    return kHeaderSize + NumberAt<uint16_t>(header, 26) + NumberAt<uint16_t>(header, 28);
}

struct OpenFile {
    explicit OpenFile(const std::string& path) : number(open(path.c_str(), O_RDONLY | O_CLOEXEC)) {}
    ~OpenFile()
    {
        if (number >= 0)
            close(number);
    }
    int number;
};

} // namespace

std::shared_ptr<const BundleFile> BundleFile::Open(const std::string& path, uint64_t offset, std::string& error)
{
    auto bundle = std::make_shared<BundleFile>();
    bundle->m_path = path;
    bundle->m_offset = offset;
    const OpenFile file(path);
    struct stat facts;
    std::string why;
    if (file.number < 0 || fstat(file.number, &facts) != 0 || !S_ISREG(facts.st_mode)) {
        why = std::strerror(errno ? errno : EINVAL);
    } else {
        bundle->m_size = uint64_t(facts.st_size) > offset ? uint64_t(facts.st_size) - offset : 0;
        if (bundle->ReadDirectory(file.number, why))
            return bundle;
    }
    error = fmt::format("bundle {} can't be opened: {}", path, why);
    return nullptr;
}

bool BundleFile::ReadAt(int file, uint64_t at, char* to, size_t size) const
{
    for (size_t done = 0; done < size;) {
        const ssize_t count = pread(file, to + done, size - done, off_t(m_offset + at + done));
        if (count <= 0)
            return false;
        done += size_t(count);
        m_bytesRead += uint64_t(count);
    }
    return true;
}

bool BundleFile::ReadDirectory(int file, std::string& why)
{
    char end[kEndSize];
    if (m_size < kEndSize || !ReadAt(file, m_size - kEndSize, end, kEndSize) ||
        NumberAt<uint32_t>(end, 0) != kEndMark) {
        why = "its end is missing, it seems to be cut";
        return false;
    }
    const size_t count = NumberAt<uint16_t>(end, 10);
    const uint64_t size = NumberAt<uint32_t>(end, 12), from = NumberAt<uint32_t>(end, 16);
    why = "its directory is damaged";
    if (from + size + kEndSize != m_size)
        return false;
    m_directory.resize(size);
    if (!ReadAt(file, from, m_directory.data(), size))
        return false;

    m_entries.reserve(count);
    size_t at = 0;
    for (size_t i = 0; i < count; ++i) {
        if (size - at < kDirectorySize || NumberAt<uint32_t>(m_directory.data(), at) != kDirectoryMark)
            return false;
        const char* record = m_directory.data() + at;
        const size_t nameSize = NumberAt<uint16_t>(record, 28);
        const size_t whole =
            kDirectorySize + nameSize + NumberAt<uint16_t>(record, 30) + NumberAt<uint16_t>(record, 32);
        if (size - at < whole)
            return false;
        const Entry entry{NumberAt<uint32_t>(record, 42), NumberAt<uint32_t>(record, 24),
                          NumberAt<uint32_t>(record, 16)};
        if (NumberAt<uint16_t>(record, 10) != 0 || NumberAt<uint32_t>(record, 20) != entry.size) {
            why = "its entries are compressed";
            return false;
        }
        if (entry.at + kHeaderSize + nameSize + entry.size > from)
            return false;
        m_entries.emplace(std::string_view(record + kDirectorySize, nameSize), entry);
        at += whole;
    }
    return true;
}

const BundleFile::Entry* BundleFile::Find(std::string_view name, std::string& error) const
{
    const auto found = m_entries.find(name);
    if (found != m_entries.end())
        return &found->second;
    error = fmt::format("bundle {} has no {}", m_path, name);
    return nullptr;
}

std::string BundleFile::Damage(std::string_view name) const
{
    m_isDamaged = true;
    return fmt::format("bundle {} is damaged: {} can't be read", m_path, name);
}

std::optional<std::string> BundleFile::Read(std::string_view name, std::string& error) const
{
    const Entry* entry = Find(name, error);
    if (!entry)
        return std::nullopt;
    const OpenFile file(m_path);
    char header[kHeaderSize];
    std::string bytes;
    if (file.number >= 0 && ReadAt(file.number, entry->at, header, kHeaderSize) &&
        NumberAt<uint32_t>(header, 0) == kHeaderMark) {
        bytes.resize(entry->size);
        if (ReadAt(file.number, entry->at + WholeHeader(header), bytes.data(), bytes.size()) &&
            common::Crc32(bytes) == entry->crc)
            return bytes;
    }
    error = Damage(name);
    return std::nullopt;
}

common::MappedFile BundleFile::Map(std::string_view name, std::string& error) const
{
    const Entry* entry = Find(name, error);
    if (!entry)
        return {};
    common::MappedFile file(m_path);
    const uint64_t at = m_offset + entry->at;
    const std::string_view bytes = file.Bytes();
    if (at + kHeaderSize <= bytes.size() && NumberAt<uint32_t>(bytes.data(), at) == kHeaderMark) {
        file = std::move(file).Part(at + WholeHeader(bytes.data() + at), entry->size);
        if (file.Bytes().size() == entry->size && common::Crc32(file.Bytes()) == entry->crc)
            return file;
    }
    error = Damage(name);
    return {};
}

std::vector<std::string> BundleFile::Names() const
{
    std::vector<std::string> names;
    for (const auto& [name, entry] : m_entries)
        names.emplace_back(name);
    std::sort(names.begin(), names.end());
    return names;
}

} // namespace engine

#include "common/file.h"

#include "common/stop.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <filesystem>
#include <utility>

namespace common {

std::optional<std::string> ReadFile(const std::string& path)
{
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0)
        return std::nullopt;
    struct stat facts{};
    std::optional<std::string> bytes;
    if (fstat(file, &facts) == 0 && S_ISREG(facts.st_mode)) {
        bytes.emplace(size_t(facts.st_size), '\0');
        size_t done = 0;
        while (done < bytes->size()) {
            const ssize_t count = read(file, bytes->data() + done, bytes->size() - done);
            if (count <= 0)
                break;
            done += size_t(count);
        }
        if (done < bytes->size())
            bytes.reset();
    }
    close(file);
    return bytes;
}

bool ReadBlocks(const std::string& path, const std::function<void(std::string_view block)>& take)
{
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0)
        return false;
    std::string block(64 * 1024, '\0');
    ssize_t count;
    while ((count = read(file, block.data(), block.size())) > 0 && !ThisThreadsStop().stop_requested())
        take(std::string_view(block).substr(0, size_t(count)));
    close(file);
    return count == 0;
}

MappedFile::MappedFile(const std::string& path)
{
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    struct stat facts{};
    if (file >= 0 && fstat(file, &facts) == 0 && S_ISREG(facts.st_mode) && facts.st_size > 0) {
        void* const bytes = mmap(nullptr, size_t(facts.st_size), PROT_READ, MAP_SHARED, file, 0);
        if (bytes != MAP_FAILED)
            m_bytes = m_all = {static_cast<const char*>(bytes), size_t(facts.st_size)};
    }
    if (file >= 0)
        close(file);
}

MappedFile::~MappedFile()
{
    if (!m_all.empty())
        munmap(const_cast<char*>(m_all.data()), m_all.size());
}

MappedFile MappedFile::Part(size_t from, size_t size) &&
{
    m_bytes = m_bytes.substr(std::min(from, m_bytes.size()), size);
    return std::move(*this);
}

bool ReplaceFile(const std::string& path, std::string_view bytes, unsigned mode)
{
    NewFile file(path, mode);
    file.Write(bytes);
    return file.Commit();
}

NewFile::NewFile(std::string path, unsigned mode) : m_path(std::move(path))
{
    std::error_code failed;
    const std::filesystem::path folder = std::filesystem::path(m_path).parent_path();
    if (!folder.empty())
        std::filesystem::create_directories(folder, failed);
    // A name that no other process and no file of an archive has.
    static std::atomic<unsigned> count = 0;
    m_temporary = m_path + ".new-" + std::to_string(getpid()) + "-" + std::to_string(count++);
    m_file = open(m_temporary.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, mode);
    m_good = m_file >= 0;
}

NewFile::~NewFile()
{
    if (m_file < 0)
        return;
    close(m_file);
    unlink(m_temporary.c_str());
}

bool NewFile::Write(std::string_view bytes)
{
    while (m_good && !bytes.empty()) {
        const ssize_t count = write(m_file, bytes.data(), bytes.size());
        m_good = count > 0;
        if (m_good)
            bytes.remove_prefix(size_t(count));
    }
    return m_good;
}

bool NewFile::Commit(bool durable)
{
    if (m_file < 0)
        return false;
    m_good = (!durable || fsync(m_file) == 0) && m_good;
    m_good = close(std::exchange(m_file, -1)) == 0 && m_good;
    m_good = m_good && rename(m_temporary.c_str(), m_path.c_str()) == 0;
    if (!m_good)
        unlink(m_temporary.c_str());
    return m_good;
}

void SyncDisk(const std::string& folder)
{
    if (const int place = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC); place >= 0) {
        syncfs(place);
        close(place);
    }
}

bool StaysInFolder(std::string_view name)
{
    constexpr std::string_view kSlashes = "/\\";
    if (name.empty() || name.find('\0') != name.npos || kSlashes.find(name[0]) != kSlashes.npos ||
        (name.size() > 1 && name[1] == ':'))
        return false;
    while (!name.empty()) {
        const size_t end = std::min(name.find_first_of(kSlashes), name.size());
        if (name.substr(0, end) == "..")
            return false;
        name.remove_prefix(std::min(end + 1, name.size()));
    }
    return true;
}

} // namespace common

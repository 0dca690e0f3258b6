#include "common/file.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <filesystem>

namespace common {

std::optional<std::string> ReadFile(const std::string& path)
{
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0)
        return std::nullopt;
    struct stat facts {};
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

bool ReplaceFile(const std::string& path, std::string_view bytes, unsigned mode)
{
    std::error_code failed;
    const std::filesystem::path folder = std::filesystem::path(path).parent_path();
    if (!folder.empty())
        std::filesystem::create_directories(folder, failed);
    const std::string temporary = path + ".new";
    unlink(temporary.c_str());
    const int file = open(temporary.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, mode);
    if (file < 0)
        return false;
    bool good = true;
    while (good && !bytes.empty()) {
        const ssize_t count = write(file, bytes.data(), bytes.size());
        good = count > 0;
        if (good)
            bytes.remove_prefix(size_t(count));
    }
    good = fsync(file) == 0 && good;
    good = close(file) == 0 && good;
    good = good && rename(temporary.c_str(), path.c_str()) == 0;
    if (!good)
        unlink(temporary.c_str());
    return good;
}

} // namespace common

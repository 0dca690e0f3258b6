#include "sample/content/files.h"

#include "common/file.h"

#include <stdexcept>

namespace sample {

std::string ReadOrThrow(const std::string& path)
{
    std::optional<std::string> bytes = common::ReadFile(path);
    if (!bytes)
        throw std::runtime_error(path + " can't be read");
    return std::move(*bytes);
}

void WriteOrThrow(const std::string& path, std::string_view bytes)
{
    if (!common::ReplaceFile(path, bytes))
        throw std::runtime_error(path + " can't be written");
}

} // namespace sample

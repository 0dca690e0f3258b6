#include "common/value_file.h"

#include "common/file.h"
#include "common/text.h"

#include <fmt/format.h>

namespace common {

std::string ReadValueFile(const std::string& path, std::map<std::string, std::string, std::less<>>& values)
{
    const std::optional<std::string> text = ReadFile(path);
    if (!text)
        return fmt::format("{} can't be read", path);
    std::map<std::string, std::string, std::less<>> read;
    int number = 0;
    for (const std::string_view piece : Split(*text, '\n')) {
        ++number;
        const std::string_view line = Trimmed(piece);
        if (line.empty() || line.front() == '#')
            continue;
        const size_t equals = line.find('=');
        const std::string_view name = Trimmed(line.substr(0, equals));
        const std::string_view value = equals == line.npos ? "" : Trimmed(line.substr(equals + 1));
        if (name.empty() || value.empty())
            return fmt::format("{} line {}: expected `name = value`", path, number);
        read.insert_or_assign(std::string(name), std::string(value));
    }
    values = std::move(read);
    return {};
}

} // namespace common

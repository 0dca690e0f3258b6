#include "common/cipher_keys.h"

#include "common/file.h"
#include "common/text.h"

#include <map>
#include <stdexcept>

#include <fmt/format.h>

namespace common {
namespace {

using Keys = std::map<std::string, std::string, std::less<>>;

Keys& Loaded()
{
    static Keys keys;
    return keys;
}

} // namespace

std::string CipherKeys::Load(const std::string& path)
{
    const std::optional<std::string> text = ReadFile(path);
    if (!text)
        return fmt::format("The cipher keys can't be read from {}", path);
    Keys keys;
    int number = 0;
    for (std::string_view rest = *text; !rest.empty();) {
        ++number;
        const size_t end = rest.find('\n');
        const std::string_view line = Trimmed(rest.substr(0, end));
        rest.remove_prefix(end == rest.npos ? rest.size() : end + 1);
        if (line.empty() || line.front() == '#')
            continue;
        const size_t equals = line.find('=');
        const std::string_view name = Trimmed(line.substr(0, equals));
        const std::string_view value = equals == line.npos ? "" : Trimmed(line.substr(equals + 1));
        if (name.empty() || value.empty())
            return fmt::format("{} line {}: expected `name = value`", path, number);
        keys.insert_or_assign(std::string(name), std::string(value));
    }
    Loaded() = std::move(keys);
    return {};
}

const std::string& CipherKeys::Get(std::string_view name)
{
    const auto found = Loaded().find(name);
    if (found == Loaded().end())
        throw std::runtime_error(fmt::format("ciphers.cfg has no key \"{}\"", name));
    return found->second;
}

bool CipherKeys::Has(std::string_view name)
{
    return Loaded().contains(name);
}

} // namespace common

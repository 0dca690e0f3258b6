#include "common/cipher_keys.h"

#include "common/value_file.h"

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
    return ReadValueFile(path, Loaded());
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

// The keys of all ciphers. They come from one plain file that ships with the programs, "ciphers.cfg" in the package
// folder, and stand nowhere in the source. Lines are `name = value`; "#" starts a comment line.
//
//     if (const std::string error = common::CipherKeys::Load(folder + "/ciphers.cfg"); !error.empty()) ...
//     common::Rc4(common::CipherKeys::Get("file_envelope.key"), bytes);
#pragma once

#include <string>
#include <string_view>

namespace common {

class CipherKeys {
public:
    // Once, before the first cipher is used and before other threads run. Answers an error text, empty when all went
    // well; on an error the keys stay as they were.
    static std::string Load(const std::string& path);

    // Throws std::runtime_error naming a key that the file doesn't have.
    static const std::string& Get(std::string_view name);
    static bool Has(std::string_view name);
};

} // namespace common

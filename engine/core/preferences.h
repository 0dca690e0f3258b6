// Small values that stay between runs. Main thread only.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

class Preferences {
public:
    static int64_t GetInt(std::string_view key, int64_t otherwise = 0);
    static std::string GetText(std::string_view key, std::string_view otherwise = {});

    static void Set(std::string_view key, int64_t value);
    static void Set(std::string_view key, std::string_view value);
    static void Remove(std::string_view key);

    // Values are written when the program ends; this writes them now. The file is readable by its owner only.
    static bool Save();
};

} // namespace engine

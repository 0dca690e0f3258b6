// Values of JSON that may be of another kind than expected.
#pragma once

#include <nlohmann/json_fwd.hpp>

#include <string>
#include <string_view>

class JsonExtension {
public:
    static bool IsMember(const nlohmann::json& node, std::string_view key);
    // Whole numbers of 32 bits, truth values, and other numbers without their fraction; else 0.
    static int AsInt(const nlohmann::json& node);
    // Numbers, truth values and texts that spell a number; else 0.
    static double AsDouble(const nlohmann::json& node);
    // Texts and truth values; numbers are empty.
    static std::string AsString(const nlohmann::json& node);
};

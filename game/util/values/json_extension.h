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

    // Takes a value of the right kind; whole numbers and truth values count as each other. Any other leaves `into` as
    // it is. Throws for a number that doesn't fit.
    static void Read(const nlohmann::json& node, bool& into);
    static void Read(const nlohmann::json& node, int32_t& into);
    static void Read(const nlohmann::json& node, std::string& into);
};

#include "game/util/values/json_extension.h"

#include "common/json.h"
#include "game/util/values/number_text.h"

bool JsonExtension::IsMember(const nlohmann::json& node, std::string_view key)
{
    return node.is_object() && node.contains(key);
}

int JsonExtension::AsInt(const nlohmann::json& node)
{
    if (node.is_boolean())
        return node.get<bool>();
    if (node.is_number_float()) {
        double value = node.get<double>();
        return value > -2147483649.0 && value < 2147483648.0 ? int(value) : 0;
    }
    if (node.is_number_unsigned())
        return std::in_range<int>(node.get<uint64_t>()) ? node.get<int>() : 0;
    return node.is_number_integer() && std::in_range<int>(node.get<int64_t>()) ? node.get<int>() : 0;
}

double JsonExtension::AsDouble(const nlohmann::json& node)
{
    if (node.is_string())
        return NumberOr(node.get_ref<const std::string&>(), 0.0);
    if (node.is_boolean())
        return node.get<bool>();
    return node.is_number() ? node.get<double>() : 0;
}

std::string JsonExtension::AsString(const nlohmann::json& node)
{
    if (node.is_boolean())
        return node.get<bool>() ? "true" : "false";
    return node.is_string() ? node.get<std::string>() : std::string{};
}

void JsonExtension::Read(const nlohmann::json& node, bool& into)
{
    if (node.is_number_integer())
        into = node != 0;
    else if (node.is_boolean())
        into = node;
}

void JsonExtension::Read(const nlohmann::json& node, int32_t& into)
{
    if (node.is_boolean()) {
        into = node.get<bool>();
    } else if (node.is_number_integer()) {
        if (!std::in_range<int32_t>(node.get<int64_t>()))
            throw std::out_of_range(node.dump() + " is too large");
        into = node;
    }
}

void JsonExtension::Read(const nlohmann::json& node, std::string& into)
{
    if (node.is_string())
        into = node;
}

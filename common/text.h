// The small things that every part does with texts.
#pragma once

#include <charconv>
#include <concepts>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace common {

// Without the white space at both ends.
constexpr std::string_view Trimmed(std::string_view text)
{
    const auto blank = [](char c) { return c == ' ' || (c >= '\t' && c <= '\r'); };
    while (!text.empty() && blank(text.front()))
        text.remove_prefix(1);
    while (!text.empty() && blank(text.back()))
        text.remove_suffix(1);
    return text;
}

// What stands between the separators, empty pieces too. An empty text is one empty piece.
std::vector<std::string_view> Split(std::string_view text, char separator);

// The number that the whole text spells, without blanks or "+"; none when it is anything else or too large. Tables and
// settings allow more: see ParseNumber of game/util/values.
template <class T>
    requires std::is_arithmetic_v<T>
std::optional<T> WholeNumber(std::string_view text, [[maybe_unused]] int base = 10)
{
    T number{};
    const char* const end = text.data() + text.size();
    std::from_chars_result read{};
    if constexpr (std::is_integral_v<T>)
        read = std::from_chars(text.data(), end, number, base);
    else
        read = std::from_chars(text.data(), end, number);
    return read.ec == std::errc() && read.ptr == end ? std::optional(number) : std::nullopt;
}

// One value for a text, in its plain form.
struct Shown {
    std::string text;

    Shown(std::string_view value) : text(value) {}
    Shown(const std::string& value) : text(value) {}
    Shown(const char* value) : text(value) {}
    template <class T>
        requires std::is_arithmetic_v<T>
    Shown(T value) : text(Plain(value))
    {
    }

private:
    template <class T>
    static std::string Plain(T value)
    {
        char digits[32];
        return {digits, std::to_chars(digits, digits + sizeof digits, value).ptr};
    }
};

// Puts the values into a text that comes from data: "{0}" is the first. Whatever else stands in braces, and places
// without a value, stay as they are.
std::string FillText(std::string_view text, std::initializer_list<Shown> values);

} // namespace common

// Numbers as text, the same in every locale.
#pragma once

#include "common/text.h"

#include <charconv>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

using common::Trimmed;

// Allows white space around the number and one sign. False when there is anything else or the number is too large; the
// value stays as it was.
template <class T>
bool ParseNumber(std::string_view text, T& value)
{
    if constexpr (std::is_integral_v<T>) { // up to 9 digits fit without a look at each
        bool minus = std::is_signed_v<T> && text.starts_with('-');
        size_t digits = text.size() - minus;
        uint32_t sum = 0;
        size_t at = minus;
        if (digits > 0 && digits < 10)
            for (; at < text.size() && uint8_t(text[at] - '0') < 10; ++at)
                sum = sum * 10 + uint32_t(text[at] - '0');
        int64_t number = minus ? -int64_t(sum) : int64_t(sum);
        if (digits > 0 && at == text.size() && std::in_range<T>(number)) {
            value = T(number);
            return true;
        }
    }
    const char* from = text.data();
    const char* end = from + text.size();
    T read{};
    std::from_chars_result result = std::from_chars(from, end, read);
    if (result.ec != std::errc{} || result.ptr != end) { // seldom: look closer
        text = Trimmed(text);
        if (text.starts_with('+') && !text.starts_with("+-"))
            text.remove_prefix(1);
        else if (std::is_unsigned_v<T> && text.starts_with('-') && text.find_first_not_of("0", 1) == text.npos)
            text.remove_prefix(1); // minus nothing
        end = text.data() + text.size();
        result = std::from_chars(text.data(), end, read);
        if constexpr (std::is_floating_point_v<T>) {
            // Too small to be told from 0 is no failure.
            size_t exponent = text.find_first_of("eE");
            bool small = exponent != text.npos
                             ? text.substr(exponent).starts_with("e-") || text.substr(exponent).starts_with("E-")
                             : text.find_first_not_of("-0") == text.find('.');
            if (result.ec == std::errc::result_out_of_range && result.ptr == end && small) {
                value = 0;
                return true;
            }
        }
        if (text.empty() || result.ec != std::errc{} || result.ptr != end)
            return false;
    }
    value = read;
    return true;
}

template <class T>
T NumberOr(std::string_view text, T otherwise)
{
    ParseNumber(text, otherwise);
    return otherwise;
}

// Real numbers take the fewest digits that read back to the same value.
template <class T>
void AppendNumber(std::string& text, T value)
{
    char digits[32];
    text.append(digits, std::to_chars(digits, digits + sizeof digits, value).ptr);
}

template <class T>
std::string NumberText(T value)
{
    std::string text;
    AppendNumber(text, value);
    return text;
}

#include "game/base/value.h"

#include <fmt/format.h>

#include <charconv>
#include <cmath>

namespace {

template <class T>
bool Read(std::string_view text, T& result)
{
    const size_t begin = text.find_first_not_of(" \t");
    if (begin == std::string_view::npos)
        return false;
    text = text.substr(begin, text.find_last_not_of(" \t") - begin + 1);
    if (text.front() == '+')
        text.remove_prefix(1);
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), result);
    return error == std::errc() && end == text.data() + text.size();
}

} // namespace

bool Value::ToInt(int64_t& result) const
{
    if (const bool* truth = std::get_if<bool>(&m_value)) {
        result = *truth;
        return true;
    }
    if (const int64_t* number = std::get_if<int64_t>(&m_value)) {
        result = *number;
        return true;
    }
    if (const uint64_t* number = std::get_if<uint64_t>(&m_value)) {
        result = int64_t(*number);
        return result >= 0;
    }
    if (const double* number = std::get_if<double>(&m_value)) {
        const double whole = std::nearbyint(*number); // half to even
        if (!(whole >= -0x1p63 && whole < 0x1p63))
            return false;
        result = int64_t(whole);
        return true;
    }
    const std::string* text = std::get_if<std::string>(&m_value);
    return text && Read(*text, result);
}

bool Value::ToDouble(double& result) const
{
    if (const double* number = std::get_if<double>(&m_value)) {
        result = *number;
        return true;
    }
    if (const uint64_t* number = std::get_if<uint64_t>(&m_value)) {
        result = double(*number);
        return true;
    }
    if (const std::string* text = std::get_if<std::string>(&m_value))
        return Read(*text, result);
    int64_t whole = 0;
    if (!ToInt(whole))
        return false;
    result = double(whole);
    return true;
}

std::string Value::ToText() const
{
    struct Spell {
        std::string operator()(std::monostate) const { return {}; }
        std::string operator()(bool truth) const { return truth ? "True" : "False"; }
        std::string operator()(int64_t number) const { return fmt::to_string(number); }
        std::string operator()(uint64_t number) const { return fmt::to_string(number); }
        std::string operator()(double number) const { return fmt::format("{:.15g}", number); }
        std::string operator()(const std::string& text) const { return text; }
        std::string operator()(const std::any&) const { return {}; }
    };
    return std::visit(Spell(), m_value);
}

bool operator==(const Value& a, const Value& b)
{
    if (a.IsNumber() && b.IsNumber()) {
        const uint64_t* big = std::get_if<uint64_t>(&a.m_value);
        const uint64_t* otherBig = std::get_if<uint64_t>(&b.m_value);
        if (big && otherBig)
            return *big == *otherBig;
        const int64_t* number = std::get_if<int64_t>(&a.m_value);
        const int64_t* other = std::get_if<int64_t>(&b.m_value);
        if (number && other)
            return *number == *other;
        double first = 0;
        double second = 0;
        return a.ToDouble(first) && b.ToDouble(second) && first == second;
    }
    if (a.m_value.index() != b.m_value.index())
        return false;
    if (const std::string* text = std::get_if<std::string>(&a.m_value))
        return *text == std::get<std::string>(b.m_value);
    if (const bool* truth = std::get_if<bool>(&a.m_value))
        return *truth == std::get<bool>(b.m_value);
    return a.IsNone();
}

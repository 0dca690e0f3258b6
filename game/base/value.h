// One value whose kind is known only at run time: an argument of a bus message or of a script call.
#pragma once

#include <any>
#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>

class Value {
public:
    Value() = default;
    Value(std::nullptr_t) {}
    Value(bool value) : m_value(value) {}
    template <std::integral T>
        requires(!std::same_as<T, bool>)
    Value(T value) : m_value(std::is_signed_v<T> || sizeof(T) < 8 ? Held(int64_t(value)) : Held(uint64_t(value)))
    {
    }
    template <class T>
        requires std::is_enum_v<T>
    Value(T value) : Value(std::underlying_type_t<T>(value))
    {
    }
    template <std::floating_point T>
    Value(T value) : m_value(double(value))
    {
    }
    Value(const char* text) : m_value(std::string(text)) {}
    Value(std::string text) : m_value(std::move(text)) {}
    Value(std::string_view text) : m_value(std::string(text)) {}
    // Anything else, kept as it is.
    static Value Object(std::any object)
    {
        Value value;
        value.m_value = std::move(object);
        return value;
    }

    bool IsNone() const { return m_value.index() == 0; }
    bool IsText() const { return std::holds_alternative<std::string>(m_value); }
    bool IsNumber() const { return m_value.index() >= 2 && m_value.index() <= 4; }

    // The number it holds or that its text spells; none when it doesn't fit or isn't one.
    bool ToInt(int64_t& result) const;
    bool ToDouble(double& result) const;
    // Truth values as "True" and "False"; nothing and objects are empty.
    std::string ToText() const;

    // Converted to a truth value, a number or a text; an object only as exactly its type. Throws std::bad_cast.
    template <class T>
    T As() const;

    // Numbers of different kinds are equal when their values are. Objects never are.
    friend bool operator==(const Value& a, const Value& b);

private:
    using Held = std::variant<std::monostate, bool, int64_t, uint64_t, double, std::string, std::any>;
    Held m_value;
};

template <class T>
T Value::As() const
{
    if constexpr (std::is_same_v<T, Value>) {
        return *this;
    } else if constexpr (std::is_same_v<T, std::string>) {
        if (std::holds_alternative<std::any>(m_value))
            throw std::bad_cast();
        return ToText();
    } else if constexpr (std::is_same_v<T, bool>) {
        if (const bool* truth = std::get_if<bool>(&m_value))
            return *truth;
        if (const std::string* text = std::get_if<std::string>(&m_value); text && (*text == "True" || *text == "False"))
            return *text == "True";
        double number = 0;
        if (!ToDouble(number))
            throw std::bad_cast();
        return number != 0;
    } else if constexpr (std::is_same_v<T, uint64_t>) {
        if (const uint64_t* number = std::get_if<uint64_t>(&m_value))
            return *number;
        const int64_t number = As<int64_t>();
        if (number < 0)
            throw std::bad_cast();
        return uint64_t(number);
    } else if constexpr (std::is_enum_v<T>) {
        return T(As<std::underlying_type_t<T>>());
    } else if constexpr (std::is_integral_v<T>) {
        int64_t number = 0;
        if (!ToInt(number) || !std::in_range<T>(number))
            throw std::bad_cast();
        return T(number);
    } else if constexpr (std::is_floating_point_v<T>) {
        double number = 0;
        if (!ToDouble(number))
            throw std::bad_cast();
        return T(number);
    } else {
        const std::any* object = std::get_if<std::any>(&m_value);
        const T* held = object ? std::any_cast<T>(object) : nullptr;
        if (!held)
            throw std::bad_cast();
        return *held;
    }
}

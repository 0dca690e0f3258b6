// How values cross between the game and its scripts.
#pragma once

#include <charconv>
#include <cmath>
#include <concepts>
#include <cstdint>
#include <iterator>
#include <limits>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

struct lua_State;

// What a script did wrong. Thrown by whoever serves a script; it reaches the script as an error of its own.
struct ScriptError : std::runtime_error {
    using runtime_error::runtime_error;
};

// A value that belongs to the scripts, kept alive for the game: a function, say. Counts as none once the scripts have
// ended.
class LuaRef {
public:
    LuaRef() = default;
    static LuaRef Pop(lua_State* L); // takes it off the stack; none for nil
    LuaRef(const LuaRef& other);
    LuaRef(LuaRef&& other) noexcept { swap(other); }
    LuaRef& operator=(LuaRef other) noexcept
    {
        swap(other);
        return *this;
    }
    ~LuaRef();

    explicit operator bool() const;
    void Push(lua_State* L) const; // nil for none

private:
    void swap(LuaRef& other) noexcept
    {
        std::swap(m_ref, other.m_ref);
        std::swap(m_state, other.m_state);
    }

    int m_ref = 0;
    uint32_t m_state = 0; // which of the states that there have been
};

namespace lua {

void Push(lua_State* L, std::nullptr_t);
void Push(lua_State* L, bool value);
void Push(lua_State* L, double value);
void Push(lua_State* L, std::string_view value);

template <class T>
concept Text = std::convertible_to<const T&, std::string_view>;
template <class T>
concept List = !Text<T> && requires(const T& list) {
    std::begin(list);
    std::end(list);
};

// Whole numbers of any width become numbers, which are exact up to 2^53.
template <class T>
void PushValue(lua_State* L, const T& value)
{
    if constexpr (std::is_same_v<T, bool> || std::is_same_v<T, std::nullptr_t>)
        Push(L, value);
    else if constexpr (std::is_enum_v<T>)
        Push(L, double(std::underlying_type_t<T>(value)));
    else if constexpr (std::is_arithmetic_v<T>)
        Push(L, double(value));
    else if constexpr (std::derived_from<T, LuaRef>)
        value.Push(L);
    else if constexpr (std::is_same_v<T, const char*>)
        value ? Push(L, std::string_view(value)) : Push(L, nullptr);
    else if constexpr (Text<T>)
        Push(L, std::string_view(value));
    else if constexpr (requires { value.has_value(); })
        value ? PushValue(L, *value) : Push(L, nullptr);
    else
        static_assert(!sizeof(T), "scripts have no such value");
}

// As events and answers hand values over: 64-bit numbers as decimal text, a list as its elements joined with "#".
template <class T>
void PushParam(lua_State* L, const T& value)
{
    if constexpr (std::integral<T> && sizeof(T) == 8) {
        char digits[20];
        Push(L, std::string_view(digits, std::to_chars(digits, std::end(digits), value).ptr));
    } else if constexpr (List<T>) {
        std::string joined;
        for (const auto& element : value) {
            if (&element != &*std::begin(value))
                joined += '#';
            if constexpr (Text<std::remove_cvref_t<decltype(element)>>)
                joined += std::string_view(element);
            else
                joined += std::to_string(element);
        }
        Push(L, std::string_view(joined));
    } else {
        PushValue(L, value);
    }
}

// The stack's value as exactly its kind; throws ScriptError. `what` begins the message.
double ReadNumber(lua_State* L, int index);
bool ReadBool(lua_State* L, int index);
std::string_view ReadText(lua_State* L, int index); // as long as it stays on the stack; empty for nil
LuaRef ReadTable(lua_State* L, int index);          // none for nil
[[noreturn]] void OutOfRange(double number);

// The kind of value a result or global must have. Numbers are rounded to the nearest, halves to the even one.
template <class T>
T Read(lua_State* L, int index)
{
    if constexpr (std::is_same_v<T, bool>) {
        return ReadBool(L, index);
    } else if constexpr (std::is_enum_v<T>) {
        return T(Read<std::underlying_type_t<T>>(L, index));
    } else if constexpr (std::integral<T>) {
        const double number = std::nearbyint(ReadNumber(L, index));
        // The limits themselves may not be exact, the power of two above them is.
        constexpr double End = 2.0 * double(std::numeric_limits<T>::max() / 2 + 1);
        if (!(number >= double(std::numeric_limits<T>::min()) && number < End))
            OutOfRange(number);
        return T(number);
    } else if constexpr (std::floating_point<T>) {
        return T(ReadNumber(L, index));
    } else if constexpr (std::is_same_v<T, std::string>) {
        return std::string(ReadText(L, index));
    } else {
        static_assert(std::derived_from<T, LuaRef>, "scripts have no such value");
        return T(ReadTable(L, index));
    }
}

// A number, truth value or text as any of them: what settings are read with. None when it can't be one.
std::optional<double> ConvertNumber(lua_State* L, int index);
std::optional<std::string> ConvertText(lua_State* L, int index);

template <class T>
std::optional<T> Convert(lua_State* L, int index)
{
    if constexpr (std::is_same_v<T, std::string>) {
        return ConvertText(L, index);
    } else {
        const std::optional<double> number = ConvertNumber(L, index);
        if (!number)
            return std::nullopt;
        if constexpr (std::is_same_v<T, bool>)
            return *number != 0;
        else if constexpr (std::floating_point<T>)
            return T(*number);
        else {
            const double whole = std::nearbyint(*number);
            constexpr double End = 2.0 * double(std::numeric_limits<T>::max() / 2 + 1);
            if (!(whole >= double(std::numeric_limits<T>::min()) && whole < End))
                return std::nullopt;
            return T(whole);
        }
    }
}

} // namespace lua

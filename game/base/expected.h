// A value, or the text that says why there is none.
#pragma once

#include <stdexcept>
#include <string>
#include <utility>
#include <variant>

struct ExpectedError {
    std::string text;
};

template <class T>
class Expected {
public:
    Expected(T value) : m_held(std::in_place_index<0>, std::move(value)) {}
    Expected(ExpectedError error) : m_held(std::in_place_index<1>, std::move(error)) {}

    bool HasValue() const { return m_held.index() == 0; }
    explicit operator bool() const { return HasValue(); }
    const T& Value() const
    {
        if (!HasValue())
            throw std::logic_error("Expected doesn't have a value.");
        return std::get<0>(m_held);
    }
    // Empty when there is a value.
    std::string Error() const { return HasValue() ? std::string() : std::get<1>(m_held).text; }

private:
    std::variant<T, ExpectedError> m_held;
};

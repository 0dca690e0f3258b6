// The third manner of value texts, which skill paths use: brackets count for nothing, whole numbers are rounded, maps
// are "key:value,key:value". Reading never fails: it logs and answers a zero value.
#pragma once

#include "engine/core/values.h"
#include "game/util/values/string_parse.h"

#include <map>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

// GetValue chooses a Read overload by type and ConverToString a Write overload. Lists and maps
// call back into these for each item, so a bad item is logged and zeroed alone and its neighbours
// are kept.
class StringEx {
public:
    static constexpr std::string_view Spriter1 = ",", Spriter2 = ":", FBracket1 = "(", BBracket1 = ")";

    // An empty text gives the default value without a log entry. Only a Read that answers false is
    // reported and reset; the vector, quaternion and colour overloads answer true in any case, so
    // their partly read values remain.
    template <class T>
    static T GetValue(std::string_view text)
    {
        T value{};
        if (!text.empty() && !Read(text, value)) {
            Complain(text);
            value = T{};
        }
        return value;
    }

    // A value that can't be read leaves what was read before the fault, over zeros.
    static bool ParseVector2(std::string_view text, glm::vec2& value, char separator = ',');
    static bool ParseVector3(std::string_view text, glm::vec3& value, char separator = ',');
    static bool ParseVector4(std::string_view text, glm::vec4& value, char separator = ',');
    // Expects x, y, z, w in that order.
    static bool ParseQuaternion(std::string_view text, glm::quat& value, char separator = ',');
    // Four numbers from 0 to 255 in more than 8 characters.
    static bool ParseColor(std::string_view text, engine::Color& value, char separator = ',');
    // Of two entries with one key the first stays; entries that aren't a pair are skipped.
    static std::map<std::string, std::string> ParseMap(std::string_view text, char keyValue = ':', char entries = ',');
    // Empty items are dropped and the others trimmed, so an item's index can differ from its place
    // in the text.
    static std::vector<std::string> ParseList(std::string_view text, char separator = ',');

    // Anything that converts to a string_view is copied as it is, without quotes or escapes.
    template <class T>
    static std::string ConverToString(const T& value)
    {
        if constexpr (std::is_convertible_v<T, std::string_view>)
            return std::string(std::string_view(value));
        else
            return Write(value);
    }
    // Separators inside items are not marked: a list with the single text "a,b" is joined to
    // "a,b", which ParseList reads as two items.
    template <class List>
    static std::string Join(const List& values, std::string_view separator = ",")
    {
        std::string text;
        bool first = true;
        for (const auto& value : values) {
            text += std::exchange(first, false) ? "" : separator;
            text += ConverToString(value);
        }
        return text;
    }

    // A number, or one drawn from a range like "1~3".
    static float GetRandom(std::string_view text);

    static std::string ReplaceFirst(std::string_view text, std::string_view old, std::string_view replacement,
                                    size_t start = 0);
    static bool HasChinese(std::string_view text);
    // Looks for the plain blank only; tabs and line breaks don't count.
    static bool HasSpace(std::string_view text) { return text.find(' ') != text.npos; }
    static bool IsNullOrEmptyR(std::string_view text) { return text.empty(); }

private:
    static void Complain(std::string_view text);
    static bool ReadNumber(std::string_view text, double& value);
    static double RoundHalfToEven(double value);

    // The comma operator drops the parser's answer and returns true, which keeps GetValue from
    // wiping the components already read.
    static bool Read(std::string_view text, glm::vec2& value) { return ParseVector2(text, value), true; }
    static bool Read(std::string_view text, glm::vec3& value) { return ParseVector3(text, value), true; }
    static bool Read(std::string_view text, glm::vec4& value) { return ParseVector4(text, value), true; }
    static bool Read(std::string_view text, glm::quat& value) { return ParseQuaternion(text, value), true; }
    static bool Read(std::string_view text, engine::Color& value) { return ParseColor(text, value), true; }
    // Each item goes through GetValue, so as whole numbers "1,x,3" becomes 1, 0, 3 with one
    // complaint.
    template <class T>
    static bool Read(std::string_view text, std::vector<T>& value)
    {
        for (const std::string& item : ParseList(text))
            value.push_back(GetValue<T>(item));
        return true;
    }
    // Different key texts can become the same key. The entries arrive sorted by text and the first
    // stays: with whole-number keys "1.2:a,1:b" keeps b, because "1" sorts before "1.2" and both
    // round to 1.
    template <class K, class V>
    static bool Read(std::string_view text, std::map<K, V>& value)
    {
        for (const auto& [key, item] : ParseMap(text))
            value.emplace(GetValue<K>(key), GetValue<V>(item));
        return true;
    }
    template <class T>
    static bool Read(std::string_view text, T& value)
    {
        // Enums are read by number and cast without a check that the number has a name; the name
        // of an enumerator is not accepted.
        if constexpr (std::is_enum_v<T>) {
            std::underlying_type_t<T> number{};
            bool read = Read(text, number);
            value = T(number);
            return read;
        } else if constexpr (std::is_integral_v<T> && !std::is_same_v<T, bool>) {
            // Going through a double admits fractions, and it is exact for whole numbers up to 2
            // to the power of 53.
            double number = 0;
            if (!ReadNumber(text, number))
                return false;
            // Rounding comes before the range check. For uint8_t the upper bound works out as (255
            // / 2 + 1) * 2 = 256, so "255.4" becomes 255 and passes, while "255.5" becomes 256 and
            // is refused. The negated condition below also refuses NaN, for which each comparison
            // is false.
            number = RoundHalfToEven(number);
            // Both limits as doubles: the upper one rounds up for 64 bits, and the value itself must stay below.
            if (!(number >= double(std::numeric_limits<T>::min()) &&
                  number < double(std::numeric_limits<T>::max() / 2 + 1) * 2))
                return false;
            // Converting a double outside the range of T is undefined, so this must stay behind
            // the check.
            value = T(number);
            return true;
        } else {
            // Left for bool, floating point, strings and other types that have a descriptor of
            // their own.
            return TypeOf<T>().fromText(text, &value);
        }
    }

    static std::string Write(const glm::vec2& value);
    static std::string Write(const glm::vec3& value);
    static std::string Write(const glm::vec4& value);
    static std::string Write(const glm::quat& value);
    static std::string Write(const engine::Color& value); // without alpha
    template <class T>
    static std::string Write(const std::vector<T>& value)
    {
        return Join(value);
    }
    // Join visits the pairs in key order and writes each with the overload for pairs, giving
    // "key:value,key:value".
    template <class K, class V>
    static std::string Write(const std::map<K, V>& value)
    {
        return Join(value);
    }
    template <class K, class V>
    static std::string Write(const std::pair<K, V>& value)
    {
        return ConverToString(value.first) + ":" + ConverToString(value.second);
    }
    template <class T>
    static std::string Write(const T& value)
    {
        return StringParseUtility::ToString(value);
    }
};

// Values as texts in the second form that configuration and server data use: components at every comma, brackets around
// the whole only, no nesting. (The first form nests: value_type.h.) One conversion serves both families of names.
#pragma once

#include "common/encoding.h"
#include "engine/core/values.h"
#include "game/util/values/binary.h"
#include "game/util/values/value_type.h"

#include <concepts>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace flat_text {

// clang-format off
#define FLAT_TYPES(X) \
    X(glm::vec2) X(glm::vec3) X(glm::vec4) X(glm::quat) X(engine::Area) X(engine::Color) X(engine::Color32) \
    X(engine::AnimationCurve) X(engine::Gradient)
// clang-format on
#define X(T)                                                                                                           \
    bool Read(std::string_view text, T& value);                                                                        \
    void Write(const T& value, std::string& text);
FLAT_TYPES(X)
#undef X

// The items between the commas, without the brackets and blanks around the whole and the white space around each. None
// for an empty text.
std::vector<std::string_view> Items(std::string_view text, char separator = ',');

template <class T>
concept Structured = requires(std::string_view text, T& value) { Read(text, value); };

template <class T>
bool ReadValue(std::string_view text, T& value);

// An empty item is a zero value.
template <class T>
bool ReadValue(std::string_view text, std::vector<T>& values, char separator = ',')
{
    std::vector<T> read;
    for (std::string_view item : Items(text, separator)) {
        T one{};
        if (!item.empty() && !ReadValue(item, one))
            return false;
        read.push_back(std::move(one));
    }
    values = std::move(read);
    return true;
}

template <class T>
bool ReadValue(std::string_view text, T& value)
{
    if constexpr (Structured<T>)
        return Read(text, value);
    else
        return TypeOf<T>().fromText(text, &value);
}

template <class T>
const char* NameOf()
{
    const char* name = TypeOf<T>().name;
    if constexpr (std::is_same_v<T, glm::vec2>)
        name = "Vector2";
    else if constexpr (std::is_same_v<T, glm::vec3>)
        name = "Vector3";
    else if constexpr (std::is_same_v<T, glm::vec4>)
        name = "Vector4";
    else if constexpr (std::is_same_v<T, glm::quat>)
        name = "Quaternion";
    return std::string_view(name).starts_with("engine::") ? name + 8 : name;
}

} // namespace flat_text

// Reading comes in three manners: `Parse<T>(text)` throws std::runtime_error for an unreadable text, with a default it
// answers that instead, and with a place for the value it tells whether it went well.
class StringParseUtility {
public:
    // ---- Values. An empty text is a zero value.

    template <class T>
    static bool Parse(std::string_view text, T& value)
    {
        if (text.empty()) {
            value = T{};
            return true;
        }
        return flat_text::ReadValue(text, value);
    }
    template <class T>
    static T Parse(std::string_view text)
    {
        T value{};
        if (!Parse(text, value))
            throw std::runtime_error("String " + std::string(text) + " can't convert to " + flat_text::NameOf<T>() +
                                     "!");
        return value;
    }
    template <class T>
    static T Parse(std::string_view text, const T& otherwise)
    {
        T value{};
        return Parse(text, value) ? value : otherwise;
    }
    template <class T>
    static std::vector<T> ParseArray(std::string_view text, char separator = ',')
    {
        std::vector<T> values;
        if (!flat_text::ReadValue(text, values, separator))
            throw std::runtime_error("String " + std::string(text) + " can't convert to an array!");
        return values;
    }

    // These set a fallback and answer false when the text is unreadable, an empty one too.
    static bool ParseVector2(std::string_view text, glm::vec2& value) { return ParseOr(text, value, {0, 0}); }
    static bool ParseVector3(std::string_view text, glm::vec3& value) { return ParseOr(text, value, {0, 0, 0}); }
    static bool ParseVector4(std::string_view text, glm::vec4& value) { return ParseOr(text, value, {0, 0, 0, 0}); }
    static bool ParseRect(std::string_view text, engine::Area& value) { return ParseOr(text, value, {}); }
    static bool ParseQuaternion(std::string_view text, glm::quat& value) { return ParseOr(text, value, {1, 0, 0, 0}); }
    // Three or four numbers from 0 to 1, also as "RGBA(…)".
    static bool ParseColor(std::string_view text, engine::Color& value);
    // The same from 0 to 255.
    static bool ParseColorByte(std::string_view text, engine::Color& value);
    static bool ParseGradient(std::string_view text, engine::Gradient& value) { return ParseOr(text, value, {}); }

    // Lists as "(a,b,c)", an empty one as nothing.
    template <class T>
    static std::string ToString(const T& value)
    {
        std::string text;
        if constexpr (flat_text::Structured<T>)
            flat_text::Write(value, text);
        else
            TypeOf<T>().toText(&value, text);
        return text;
    }
    template <class T>
    static std::string ToString(const std::vector<T>& values)
    {
        return ArrayToString(values);
    }
    template <class List>
    static std::string ArrayToString(const List& values)
    {
        std::string text;
        for (const auto& value : values)
            text += (text.empty() ? "(" : ",") + ToString(value);
        return text.empty() ? text : text + ")";
    }

    static float FloatParse(std::string_view text, float defultValue);
    static int32_t IntParse(std::string_view text, int32_t defultValue);
    static int64_t LongParse(std::string_view text, int64_t defultValue);
    static uint64_t UlongParse(std::string_view text, uint64_t defultValue);
    static float FloatParseListString(std::span<const std::string> texts, int index, float defultValue);
    static int32_t IntParseListString(std::span<const std::string> texts, int index, int32_t defultValue);

    // ---- Bytes

    static std::string GetUTF8String(std::string_view bytes) { return common::Decode(bytes, common::Encoding::Utf8); }
    static std::string GetUTF8StringBytes(std::string_view text) { return std::string(text); }
    // UTF-8 when the bytes have its structure, else GB2312.
    static std::string GetString(std::string_view bytes) { return common::DecodeUnknown(bytes); }
    static bool IsUTF8Bytes(std::string_view bytes) { return common::IsUtf8(bytes); }
    // A text behind its length in 16 bits. Longer ones are cut at a whole character, with an error in the log.
    static std::string ReadString(BinaryReader& reader, common::Encoding encoding = common::Encoding::Utf8);
    static void WriteString(BinaryWriter& writer, std::string_view text,
                            common::Encoding encoding = common::Encoding::Utf8);

    static std::string BytesToHexStr(std::string_view bytes);
    // Throws std::runtime_error. A last odd digit doesn't count.
    static std::string HexStrToBytes(std::string_view text);

    static uint8_t SbyteToByte(int8_t n) { return uint8_t(n); }
    static int8_t ByteToSbyte(uint8_t n) { return int8_t(n); }
    static std::vector<uint8_t> SbytesToBytes(std::span<const int8_t> sbytes) { return {sbytes.begin(), sbytes.end()}; }
    // Without the zeros at the end.
    static std::string SbytesToStr(std::span<const int8_t> sbytes, bool gb2312 = false);
    static std::vector<int8_t> StrToSbytes(std::string_view text, bool gb2312 = false);

    // ---- Texts

    static bool StartsWith(std::string_view text, size_t startIndex, std::string_view prefix);
    // Over UTF-16 units, as data files and scripts count it.
    static int32_t Hash(std::string_view text);
    static bool IsChineseLetter(std::string_view text, size_t index); // of a UTF-16 unit
    static bool IsChina(std::string_view text);
    static bool WordsIScn(std::string_view text);
    static bool IsOnlyContainsChinese(std::string_view text);
    static bool IsGBCode(std::string_view text);
    static bool IsGBKCode(std::string_view text);
    static bool IsBig5Code(std::string_view text);
    static bool IsStandardFileName(std::string_view text);
    static std::string SpaceToNon_BreakingSpace(std::string_view text);
    // The values of "[mark]value[/]"; without any the whole text under no mark.
    static std::vector<std::pair<std::string, std::string>> ParseSymbol(std::string_view text,
                                                                        std::span<const std::string> marks);

private:
    template <class T>
    static bool ParseOr(std::string_view text, T& value, const T& otherwise)
    {
        if (!text.empty() && flat_text::Read(text, value))
            return true;
        value = otherwise;
        return false;
    }
};

// The other family's name for the same.
using StringUtil = StringParseUtility;

// Whole numbers that are 0 when they can't be read.
class ConvertUtil {
public:
    static int32_t ToInt32(std::string_view text) { return StringParseUtility::IntParse(text, 0); }
    static uint32_t ToUInt32(std::string_view text);
    static int64_t ToInt64(std::string_view text) { return StringParseUtility::LongParse(text, 0); }
};

// The value types that data may name, by short name ("int"), engine name ("Vector3") and as array ("int[]").
class TypeUtility {
public:
    // None for an unknown name.
    static const ValueType* GetType(std::string_view name);
    static std::string GetTypeName(const ValueType& type);
    static bool IsPrimitive(std::string_view name);
    static bool IsString(std::string_view name) { return GetType(name) == &TypeOf<std::string>(); }
    static bool IsArray(std::string_view name) { return name.ends_with(']'); }
    static std::string GetElementType(std::string_view name) { return std::string(name.substr(0, name.rfind('['))); }
};

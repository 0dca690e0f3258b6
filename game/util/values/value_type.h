// The value types that records carry, each with its text, XML and binary form. `TypeOf<T>()` knows numbers, truth
// values, texts, enumerations, the engine's vectors, colours, curves and gradients, and optionals, vectors, maps and
// pairs of these.
//
// Texts: components joined by ","; an item with a "," of its own stands in brackets. XML: the components as attributes.
#pragma once

#include "engine/core/values.h"
#include "game/util/values/binary.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace pugi {
class xml_node;
}

class RecordType;
struct ValueType;

// A truth value that lists can hold, since those of bool have no addresses.
struct Truth {
    bool value = false;

    Truth(bool value = false) : value(value) {}
    operator bool() const { return value; }
};

// The items of a list, whatever they are.
struct ListAccess {
    const ValueType& (*item)();
    size_t (*size)(const void* list);
    const void* (*at)(const void* list, size_t index);
    void* (*append)(void* list); // none for lists of a fixed length
    void (*clear)(void* list);
    // Of lists whose items have several record types: none for an unknown name.
    std::pair<const RecordType*, void*> (*appendKind)(void* list, std::string_view name) = nullptr;
    const RecordType& (*kindOf)(const void* item) = nullptr;
};

struct ValueType {
    const char* name;
    // False when the text is no such value; the value stays as it was.
    bool (*fromText)(std::string_view text, void* value);
    // Appends.
    void (*toText)(const void* value, std::string& text);
    // A reader that fails leaves the value as it was.
    void (*fromBinary)(BinaryReader& reader, void* value);
    void (*toBinary)(const void* value, BinaryWriter& writer);
    // A value that has an element of its own. Missing and unreadable attributes read as 0.
    void (*fromXml)(const pugi::xml_node& element, void* value);
    void (*toXml)(const void* value, pugi::xml_node& element);
    // The least it takes in binary form.
    size_t smallest;
    // Set for lists, and for records inside of records.
    const ListAccess* list = nullptr;
    const RecordType& (*record)() = nullptr;
};

template <class T>
const ValueType& TypeOf();

// clang-format off
#define VALUE_TYPES(X) \
    X(bool) X(char) X(int8_t) X(uint8_t) X(int16_t) X(uint16_t) X(int32_t) X(uint32_t) X(int64_t) X(uint64_t) \
    X(float) X(double) X(std::string) X(glm::vec2) X(glm::vec3) X(glm::vec4) X(glm::quat) \
    X(engine::Area) X(engine::Color) X(engine::Color32) X(engine::Keyframe) X(engine::AnimationCurve) \
    X(engine::GradientAlphaKey) X(engine::GradientColorKey) X(engine::Gradient) X(engine::Hash128)
// clang-format on
#define X(T)                                                                                                           \
    template <>                                                                                                        \
    const ValueType& TypeOf<T>();
VALUE_TYPES(X)
#undef X

// ---- Collections and pairs, made from the types they hold.

namespace value_text {
// Items at the commas outside brackets, each without blanks around it and without one pair of brackets. The comma of an
// empty item belongs to the next one; SplitAll keeps empty items instead.
std::vector<std::string> Split(std::string_view text);
std::vector<std::string> SplitAll(std::string_view text);
std::string TrimItem(std::string_view item);
// Appends ",", unless first, and the item, in brackets when it has a "," of its own.
void AppendItem(std::string& text, const std::string& item, bool first);

template <class T>
void AppendValue(std::string& text, const T& value, bool first)
{
    std::string item;
    TypeOf<T>().toText(&value, item);
    AppendItem(text, item, first);
}

// How a collection or a pair is walked, read and written.
template <class T>
struct Forms;

template <class T>
struct Forms<std::vector<T>> {
    static_assert(!std::is_same_v<T, bool>, "its items have no address: use uint8_t");
    using Value = std::vector<T>;
    static constexpr ListAccess list{
        []() -> const ValueType& { return TypeOf<T>(); },
        [](const void* value) { return static_cast<const Value*>(value)->size(); },
        [](const void* value, size_t index) -> const void* { return &(*static_cast<const Value*>(value))[index]; },
        [](void* value) -> void* { return &static_cast<Value*>(value)->emplace_back(); },
        [](void* value) { static_cast<Value*>(value)->clear(); },
    };
    static constexpr const char* name = "list";
    static constexpr size_t smallest = 4;
    static bool FromText(std::string_view text, Value& value)
    {
        Value read;
        for (const std::string& item : Split(text)) {
            T one{};
            if (!TypeOf<T>().fromText(item, &one))
                return false;
            read.push_back(std::move(one));
        }
        value = std::move(read);
        return true;
    }
    static void ToText(const Value& value, std::string& text)
    {
        bool first = true;
        for (const T& one : value)
            AppendValue(text, one, std::exchange(first, false));
    }
    static void FromBinary(BinaryReader& reader, Value& value)
    {
        Value read(reader.Count(TypeOf<T>().smallest));
        for (size_t i = 0; i < read.size() && !reader.Failed(); ++i) {
            T one{};
            TypeOf<T>().fromBinary(reader, &one);
            read[i] = std::move(one);
        }
        if (!reader.Failed())
            value = std::move(read);
    }
    static void ToBinary(const Value& value, BinaryWriter& writer)
    {
        writer.Write(int32_t(value.size()));
        for (const T& one : value)
            TypeOf<T>().toBinary(&one, writer);
    }
};

// As many as there are places. Those that a file doesn't give keep their values, and what it has more is dropped.
template <class T, size_t N>
struct Forms<std::array<T, N>> {
    using Value = std::array<T, N>;
    static constexpr ListAccess list{
        []() -> const ValueType& { return TypeOf<T>(); },
        [](const void*) { return N; },
        [](const void* value, size_t index) -> const void* { return &(*static_cast<const Value*>(value))[index]; },
        nullptr,
        [](void*) {},
    };
    static constexpr const char* name = "fixed list";
    static constexpr size_t smallest = 4;
    static bool FromText(std::string_view text, Value& value)
    {
        Value read = value;
        const std::vector<std::string> items = Split(text);
        for (size_t i = 0; i < std::min(N, items.size()); ++i)
            if (!TypeOf<T>().fromText(items[i], &read[i]))
                return false;
        value = read;
        return true;
    }
    static void ToText(const Value& value, std::string& text)
    {
        for (size_t i = 0; i < N; ++i)
            AppendValue(text, value[i], i == 0);
    }
    static void FromBinary(BinaryReader& reader, Value& value)
    {
        const size_t count = reader.Count(TypeOf<T>().smallest);
        Value read = value;
        T dropped{};
        for (size_t i = 0; i < count && !reader.Failed(); ++i)
            TypeOf<T>().fromBinary(reader, i < N ? &read[i] : &dropped);
        if (!reader.Failed())
            value = read;
    }
    static void ToBinary(const Value& value, BinaryWriter& writer)
    {
        writer.Write(int32_t(N));
        for (const T& one : value)
            TypeOf<T>().toBinary(&one, writer);
    }
};

template <class A, class B>
struct Forms<std::pair<A, B>> {
    using Value = std::pair<A, B>;
    static constexpr const char* name = "pair";
    static constexpr size_t smallest = 2;
    static bool FromText(std::string_view text, Value& value)
    {
        std::vector<std::string> items = Split(text);
        Value read{};
        if (items.size() != 2 || !TypeOf<A>().fromText(items[0], &read.first) ||
            !TypeOf<B>().fromText(items[1], &read.second))
            return false;
        value = std::move(read);
        return true;
    }
    static void ToText(const Value& value, std::string& text)
    {
        AppendValue(text, value.first, true);
        AppendValue(text, value.second, false);
    }
    static void FromBinary(BinaryReader& reader, Value& value)
    {
        Value read{};
        TypeOf<A>().fromBinary(reader, &read.first);
        TypeOf<B>().fromBinary(reader, &read.second);
        if (!reader.Failed())
            value = std::move(read);
    }
    static void ToBinary(const Value& value, BinaryWriter& writer)
    {
        TypeOf<A>().toBinary(&value.first, writer);
        TypeOf<B>().toBinary(&value.second, writer);
    }
};

// A map is the list of its pairs.
template <class K, class V>
struct Forms<std::map<K, V>> {
    using Value = std::map<K, V>;
    using List = std::vector<std::pair<K, V>>;
    static constexpr const char* name = "map";
    static constexpr size_t smallest = 4;
    static bool FromText(std::string_view text, Value& value)
    {
        List list;
        if (!Forms<List>::FromText(text, list))
            return false;
        value = Value(list.begin(), list.end());
        return true;
    }
    static void ToText(const Value& value, std::string& text)
    {
        Forms<List>::ToText(List(value.begin(), value.end()), text);
    }
    static void FromBinary(BinaryReader& reader, Value& value)
    {
        List list;
        Forms<List>::FromBinary(reader, list);
        if (!reader.Failed())
            value = Value(list.begin(), list.end());
    }
    static void ToBinary(const Value& value, BinaryWriter& writer)
    {
        Forms<List>::ToBinary(List(value.begin(), value.end()), writer);
    }
};

// None is an empty text; the binary form knows only values.
template <class T>
struct Forms<std::optional<T>> {
    using Value = std::optional<T>;
    static constexpr const char* name = "optional";
    static constexpr size_t smallest = 1;
    static bool FromText(std::string_view text, Value& value)
    {
        if (text.empty()) {
            value.reset();
            return true;
        }
        T one{};
        if (!TypeOf<T>().fromText(text, &one))
            return false;
        value = std::move(one);
        return true;
    }
    static void ToText(const Value& value, std::string& text)
    {
        if (value)
            TypeOf<T>().toText(&*value, text);
    }
    static void FromBinary(BinaryReader& reader, Value& value)
    {
        Value read;
        TypeOf<T>().fromBinary(reader, &read.emplace());
        if (!reader.Failed())
            value = std::move(read);
    }
    static void ToBinary(const Value& value, BinaryWriter& writer)
    {
        const T one = value.value_or(T{});
        TypeOf<T>().toBinary(&one, writer);
    }
};

template <>
struct Forms<Truth> {
    static constexpr const char* name = "truth value";
    static constexpr size_t smallest = 1;
    static bool FromText(std::string_view text, Truth& value) { return TypeOf<bool>().fromText(text, &value.value); }
    static void ToText(const Truth& value, std::string& text) { TypeOf<bool>().toText(&value.value, text); }
    static void FromBinary(BinaryReader& reader, Truth& value) { TypeOf<bool>().fromBinary(reader, &value.value); }
    static void ToBinary(const Truth& value, BinaryWriter& writer) { TypeOf<bool>().toBinary(&value.value, writer); }
};

// An enumeration is its number.
template <class T>
    requires std::is_enum_v<T>
struct Forms<T> {
    using Number = std::underlying_type_t<T>;
    static constexpr const char* name = "enumeration";
    static constexpr size_t smallest = sizeof(T);
    static bool FromText(std::string_view text, T& value)
    {
        Number number = Number(value);
        bool read = TypeOf<Number>().fromText(text, &number);
        value = T(number);
        return read;
    }
    static void ToText(const T& value, std::string& text)
    {
        Number number = Number(value);
        TypeOf<Number>().toText(&number, text);
    }
    static void FromBinary(BinaryReader& reader, T& value)
    {
        Number number = Number(value);
        TypeOf<Number>().fromBinary(reader, &number);
        value = T(number);
    }
    static void ToBinary(const T& value, BinaryWriter& writer) { writer.Write(Number(value)); }
};

// The text as attribute "value".
void TextFromXml(const ValueType& type, const pugi::xml_node& element, void* value);
void TextToXml(const ValueType& type, const void* value, pugi::xml_node& element);
} // namespace value_text

template <class T>
const ValueType& TypeOf()
{
    using Forms = value_text::Forms<T>;
    static const ValueType type{
        Forms::name,
        [](std::string_view text, void* value) { return Forms::FromText(text, *static_cast<T*>(value)); },
        [](const void* value, std::string& text) { Forms::ToText(*static_cast<const T*>(value), text); },
        [](BinaryReader& reader, void* value) { Forms::FromBinary(reader, *static_cast<T*>(value)); },
        [](const void* value, BinaryWriter& writer) { Forms::ToBinary(*static_cast<const T*>(value), writer); },
        [](const pugi::xml_node& element, void* value) { value_text::TextFromXml(TypeOf<T>(), element, value); },
        [](const void* value, pugi::xml_node& element) { value_text::TextToXml(TypeOf<T>(), value, element); },
        Forms::smallest,
        []() -> const ListAccess* {
            if constexpr (requires { Forms::list; })
                return &Forms::list;
            else
                return nullptr;
        }(),
        []() -> const RecordType& (*)() {
            if constexpr (requires { Forms::record; })
                return Forms::record;
            else
                return nullptr;
        }(),
    };
    return type;
}

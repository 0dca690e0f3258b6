#include "game/util/values/value_type.h"

#include "game/util/values/number_text.h"

#include <pugixml.hpp>

#include <array>
#include <bit>
#include <span>

namespace value_text {

std::string TrimItem(std::string_view item)
{
    size_t first = item.find_first_not_of(' ');
    if (first == item.npos)
        return {};
    item = item.substr(first, item.find_last_not_of(' ') - first + 1);
    if (item.size() > 1 && item.front() == '(' && item.back() == ')')
        item = item.substr(1, item.size() - 2);
    return std::string(item);
}

static std::vector<std::string> SplitItems(std::string_view text, bool keepEmpty)
{
    std::string clean;
    if (text.find('\r') != text.npos) {
        std::copy_if(text.begin(), text.end(), std::back_inserter(clean), [](char c) { return c != '\r'; });
        text = clean;
    }
    std::vector<std::string> items;
    size_t start = 0;
    int depth = 0;
    for (size_t at = 0; at < text.size(); ++at) {
        char c = text[at];
        if (c == '(' || text.substr(at, 3) == "（") {
            ++depth;
        } else if (c == ')' || text.substr(at, 3) == "）") {
            --depth;
        } else if (c == ',' && depth == 0 && (keepEmpty || at > start)) {
            items.push_back(TrimItem(text.substr(start, at - start)));
            start = at + 1;
        }
    }
    if (start < text.size() || (keepEmpty && start > 0))
        items.push_back(TrimItem(text.substr(start)));
    return items;
}

std::vector<std::string> Split(std::string_view text)
{
    return SplitItems(text, false);
}

std::vector<std::string> SplitAll(std::string_view text)
{
    return SplitItems(text, true);
}

void AppendItem(std::string& text, const std::string& item, bool first)
{
    if (!first)
        text += ',';
    bool bracket = item.find(',') != item.npos;
    if (bracket)
        text += '(';
    text += item;
    if (bracket)
        text += ')';
}

void TextFromXml(const ValueType& type, const pugi::xml_node& element, void* value)
{
    type.fromText(element.attribute("value").value(), value);
}

void TextToXml(const ValueType& type, const void* value, pugi::xml_node& element)
{
    std::string text;
    type.toText(value, text);
    element.append_attribute("value") = text.c_str();
}

} // namespace value_text

namespace {

using value_text::AppendItem;
using value_text::Split;

// ---- Single values.

template <class T>
struct Plain {
    static constexpr size_t smallest = sizeof(T);
    static bool FromText(std::string_view text, T& value) { return ParseNumber(text, value); }
    static void ToText(const T& value, std::string& text) { AppendNumber(text, value); }
    static void FromBinary(BinaryReader& reader, T& value)
    {
        T read = reader.Read<T>();
        if (!reader.Failed())
            value = read;
    }
    static void ToBinary(const T& value, BinaryWriter& writer) { writer.Write(value); }
};

template <>
struct Plain<bool> {
    static constexpr size_t smallest = 1;
    static bool FromText(std::string_view text, bool& value)
    {
        if (int32_t number; ParseNumber(text, number)) {
            value = number != 0;
            return true;
        }
        text = Trimmed(text);
        auto is = [text](std::string_view word) {
            return std::equal(text.begin(), text.end(), word.begin(), word.end(),
                              [](char a, char b) { return (a | 0x20) == b; });
        };
        if (!is("true") && !is("false"))
            return false;
        value = is("true");
        return true;
    }
    static void ToText(const bool& value, std::string& text) { text += value ? "True" : "False"; }
    static void FromBinary(BinaryReader& reader, bool& value)
    {
        uint8_t read = reader.Read<uint8_t>();
        if (!reader.Failed())
            value = read != 0;
    }
    static void ToBinary(const bool& value, BinaryWriter& writer) { writer.Write(uint8_t(value)); }
};

template <>
struct Plain<char> {
    static constexpr size_t smallest = 1;
    static bool FromText(std::string_view text, char& value)
    {
        if (text.size() == 1)
            value = text[0];
        return text.size() == 1;
    }
    static void ToText(const char& value, std::string& text) { text += value; }
    static void FromBinary(BinaryReader& reader, char& value)
    {
        char read = reader.Read<char>();
        if (!reader.Failed())
            value = read;
    }
    static void ToBinary(const char& value, BinaryWriter& writer) { writer.Write(value); }
};

template <>
struct Plain<std::string> {
    static constexpr size_t smallest = 1;
    static bool FromText(std::string_view text, std::string& value)
    {
        value.assign(text);
        return true;
    }
    static void ToText(const std::string& value, std::string& text) { text += value; }
    static void FromBinary(BinaryReader& reader, std::string& value)
    {
        std::string_view read = reader.Text();
        if (!reader.Failed())
            value = read;
    }
    static void ToBinary(const std::string& value, BinaryWriter& writer) { writer.Text(value); }
};

// 32 hexadecimal digits.
template <>
struct Plain<engine::Hash128> {
    static constexpr size_t smallest = 1;
    static bool FromText(std::string_view text, engine::Hash128& value)
    {
        engine::Hash128 read;
        if (text.size() != 2 * read.bytes.size())
            return false;
        for (size_t i = 0; i < read.bytes.size(); ++i) {
            const char* digits = text.data() + 2 * i;
            if (std::from_chars(digits, digits + 2, read.bytes[i], 16).ptr != digits + 2)
                return false;
        }
        value = read;
        return true;
    }
    static void ToText(const engine::Hash128& value, std::string& text)
    {
        for (uint8_t byte : value.bytes)
            for (int digit : {byte >> 4, byte & 15})
                text += "0123456789abcdef"[digit];
    }
    static void FromBinary(BinaryReader& reader, engine::Hash128& value)
    {
        if (!FromText(reader.Text(), value))
            reader.Fail();
    }
    static void ToBinary(const engine::Hash128& value, BinaryWriter& writer)
    {
        std::string text;
        ToText(value, text);
        writer.Text(text);
    }
};

// ---- Values made of components.

struct Component {
    const char* name;
    const ValueType* type;
    size_t offset;
};

// A component that files carry and nobody keeps.
constexpr size_t kUnused = size_t(-1);

template <class T, class Part>
Component Of(const char* name, Part T::* member)
{
    return {name, &TypeOf<Part>(), std::bit_cast<size_t>(member)};
}

// The components of T, in the order of all three forms.
template <class T>
std::span<const Component> ComponentsOf();

#define COMPONENTS(T, ...)                                                                                             \
    template <>                                                                                                        \
    std::span<const Component> ComponentsOf<T>()                                                                       \
    {                                                                                                                  \
        using Self = T;                                                                                                \
        static const std::array components{__VA_ARGS__};                                                               \
        return components;                                                                                             \
    }

COMPONENTS(glm::vec2, Of("x", &Self::x), Of("y", &Self::y))
COMPONENTS(glm::vec3, Of("x", &Self::x), Of("y", &Self::y), Of("z", &Self::z))
COMPONENTS(glm::vec4, Of("x", &Self::x), Of("y", &Self::y), Of("z", &Self::z), Of("w", &Self::w))
COMPONENTS(glm::quat, Of("x", &Self::x), Of("y", &Self::y), Of("z", &Self::z), Of("w", &Self::w))
COMPONENTS(engine::Area, Of("x", &Self::x), Of("y", &Self::y), Of("width", &Self::width), Of("height", &Self::height))
COMPONENTS(engine::Color, Of("r", &Self::r), Of("g", &Self::g), Of("b", &Self::b), Of("a", &Self::a))
COMPONENTS(engine::Color32, Of("r", &Self::r), Of("g", &Self::g), Of("b", &Self::b), Of("a", &Self::a))
COMPONENTS(engine::Keyframe, Of("inTangent", &Self::inTangent), Of("outTangent", &Self::outTangent),
           Component{"tangentMode", &TypeOf<int32_t>(), kUnused}, Of("time", &Self::time), Of("value", &Self::value))
COMPONENTS(engine::AnimationCurve, Of("keys", &Self::keys))
COMPONENTS(engine::GradientAlphaKey, Of("alpha", &Self::alpha), Of("time", &Self::time))
COMPONENTS(engine::GradientColorKey, Of("color", &Self::color), Of("time", &Self::time))
COMPONENTS(engine::Gradient, Of("alphaKeys", &Self::alphaKeys), Of("colorKeys", &Self::colorKeys))

template <class T>
struct Composite {
    // Curves and gradients: their key lists always stand in brackets.
    static constexpr bool ofLists = std::is_same_v<T, engine::AnimationCurve> || std::is_same_v<T, engine::Gradient>;
    static inline const int32_t zero = 0;
    static inline thread_local int32_t unused = 0;

    static void* In(T& value, const Component& part)
    {
        return part.offset == kUnused ? static_cast<void*>(&unused) : reinterpret_cast<char*>(&value) + part.offset;
    }
    static const void* In(const T& value, const Component& part)
    {
        return part.offset == kUnused ? static_cast<const void*>(&zero)
                                      : reinterpret_cast<const char*>(&value) + part.offset;
    }

    static bool FromText(std::string_view text, T& value)
    {
        T read{};
        std::span<const Component> parts = ComponentsOf<T>();
        std::vector<std::string> items = Split(text);
        if (items.size() == 1 && parts.size() > 1) // all of it in brackets
            items = Split(items[0]);
        if (!text.empty() && items.size() < parts.size())
            return false;
        for (size_t i = 0; i < parts.size() && !text.empty(); ++i)
            if (!parts[i].type->fromText(items[i], In(read, parts[i])))
                return false;
        value = std::move(read);
        return true;
    }
    static void ToText(const T& value, std::string& text)
    {
        bool first = true;
        for (const Component& part : ComponentsOf<T>()) {
            std::string item;
            part.type->toText(In(value, part), item);
            if (ofLists)
                text += (first ? "(" : ",(") + item + ")";
            else
                AppendItem(text, item, first);
            first = false;
        }
    }
    static void FromBinary(BinaryReader& reader, T& value)
    {
        T read{};
        for (const Component& part : ComponentsOf<T>())
            part.type->fromBinary(reader, In(read, part));
        if (!reader.Failed())
            value = std::move(read);
    }
    static void ToBinary(const T& value, BinaryWriter& writer)
    {
        for (const Component& part : ComponentsOf<T>())
            part.type->toBinary(In(value, part), writer);
    }
    static void FromXml(const pugi::xml_node& element, void* value)
    {
        T read{};
        for (const Component& part : ComponentsOf<T>())
            part.type->fromText(element.attribute(part.name).value(), In(read, part));
        *static_cast<T*>(value) = std::move(read);
    }
    static void ToXml(const void* value, pugi::xml_node& element)
    {
        for (const Component& part : ComponentsOf<T>()) {
            std::string text;
            part.type->toText(In(*static_cast<const T*>(value), part), text);
            element.append_attribute(part.name) = text.c_str();
        }
    }
    static size_t Smallest()
    {
        size_t sum = 0;
        for (const Component& part : ComponentsOf<T>())
            sum += part.type->smallest;
        return sum;
    }
};

template <class T>
constexpr bool kIsComposite =
    !std::is_arithmetic_v<T> && !std::is_same_v<T, std::string> && !std::is_same_v<T, engine::Hash128>;

template <class T>
ValueType Describe(const char* name)
{
    using Forms = std::conditional_t<kIsComposite<T>, Composite<T>, Plain<T>>;
    ValueType type{
        .name = name,
        .fromText = [](std::string_view text, void* value) { return Forms::FromText(text, *static_cast<T*>(value)); },
        .toText = [](const void* value, std::string& text) { Forms::ToText(*static_cast<const T*>(value), text); },
        .fromBinary = [](BinaryReader& reader, void* value) { Forms::FromBinary(reader, *static_cast<T*>(value)); },
        .toBinary = [](const void* value,
                       BinaryWriter& writer) { Forms::ToBinary(*static_cast<const T*>(value), writer); },
        .fromXml = [](const pugi::xml_node& element,
                      void* value) { value_text::TextFromXml(TypeOf<T>(), element, value); },
        .toXml = [](const void* value, pugi::xml_node& element) { value_text::TextToXml(TypeOf<T>(), value, element); },
        .smallest = 1,
    };
    if constexpr (kIsComposite<T>) {
        type.fromXml = Composite<T>::FromXml;
        type.toXml = Composite<T>::ToXml;
        type.smallest = Composite<T>::Smallest();
    } else {
        type.smallest = Plain<T>::smallest;
    }
    return type;
}

} // namespace

#define X(T)                                                                                                           \
    template <>                                                                                                        \
    const ValueType& TypeOf<T>()                                                                                       \
    {                                                                                                                  \
        static const ValueType type = Describe<T>(#T);                                                                 \
        return type;                                                                                                   \
    }
VALUE_TYPES(X)
#undef X

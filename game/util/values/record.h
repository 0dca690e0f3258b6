// A configuration record is a plain struct with one table of its fields. XML, the binary table, text, and access by
// column name follow from it:
//
//     struct BundleCfg {
//         std::string BundlName;
//         uint32_t CRC = 0;
//
//         RECORD_FIELDS(BundleCfg, {"BundlName", &Self::BundlName}, {"CRC", &Self::CRC})
//     };
//
// A name that begins with "+" is a child element; others are attributes. A field may have any type of value_type.h, or
// a vector of one. What a file doesn't give, or gives unreadably, stays as the struct's constructor left it, unless the
// field says otherwise (see FieldRule).
#pragma once

#include "game/util/values/value_type.h"

#include <bit>
#include <concepts>
#include <cstddef>
#include <initializer_list>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace pugi {
class xml_node;
}

struct FieldRule {
    // In an XML row, the text of a missing or unreadable value. Binary rows know no such default.
    const char* missing = nullptr;
    // An unreadable value is an error of its row.
    bool strict = false;
    // A list whose items are child elements of the field's name, each with its text.
    bool elements = false;
    // What scripts get that ask for a column by its number. Hidden ones have none.
    enum Scripts : uint8_t { AsItIs, Truth, Hidden } scripts = AsItIs;
};

// By these short names in a field table.
namespace field_rules {
constexpr FieldRule Missing(const char* text)
{
    return {text};
}
constexpr FieldRule kStrict{.strict = true};
constexpr FieldRule Elements{.elements = true};
} // namespace field_rules

struct RecordField {
    std::string name; // without the "+"
    bool child = false;
    FieldRule rule;
    size_t offset = 0;
    const ValueType* type = nullptr;

    // Its value doesn't fit in one text: it has elements of its own, and stands behind the cells of a binary row.
    bool IsNested() const { return rule.elements || type->record || (type->list && type->list->item().record); }
    void* In(void* record) const { return static_cast<char*>(record) + offset; }
    const void* In(const void* record) const { return static_cast<const char*>(record) + offset; }
};

// A field as it is written in the table of `Record`.
template <class Record>
struct FieldOf : RecordField {
    template <class Value, class Owner>
        requires std::derived_from<Record, Owner>
    FieldOf(std::string_view fieldName, Value Owner::* member, FieldRule fieldRule = {})
    {
        child = fieldName.starts_with('+');
        name = fieldName.substr(child);
        rule = fieldRule;
        Value Record::* exact = member;
        static_assert(sizeof exact == sizeof offset, "a pointer to a data member is its offset");
        offset = std::bit_cast<size_t>(exact);
        type = &TypeOf<Value>();
    }
};

class RecordType {
public:
    template <class Record>
    static RecordType Of(std::string_view name, std::initializer_list<FieldOf<Record>> fields)
    {
        RecordType type;
        type.m_name = name;
        type.m_fields.assign(fields.begin(), fields.end());
        type.m_make = []() -> void* { return new Record; };
        type.Finish();
        return type;
    }
    template <class Record, class Base>
    static RecordType Of(std::string_view name, std::initializer_list<FieldOf<Record>> fields)
    {
        RecordType type = Of<Record>(name, fields);
        const std::vector<RecordField>& inherited = Base::Layout().m_fields;
        type.m_fields.insert(type.m_fields.begin(), inherited.begin(), inherited.end());
        type.Finish();
        return type;
    }

    // In XML each field is a row `<data name="m_Volume" value="80"/>` of a group, lists have `<vec value="…"/>` rows.
    // A field named "Sound/m_Volume" stands in the group of that name, others in the record's own element. "Sound/" is
    // the one row of its group, without a name.
    RecordType InDataRows() &&
    {
        m_inDataRows = true;
        return std::move(*this);
    }

    const std::string& Name() const { return m_name; }
    std::span<const RecordField> Fields() const { return m_fields; }
    // None for an unknown name.
    const RecordField* Find(std::string_view name) const;

    // A new record on the heap, for pools whose rows have several types.
    void* Make() const { return m_make(); }

    // Reading answers an error text, empty for success.
    std::string FromXml(void* record, const pugi::xml_node& element) const;
    void ToXml(const void* record, pugi::xml_node element) const;

    // All fields in order, separated by ",", those with a "," of their own in brackets. Missing ones at the end stay.
    std::string FromString(void* record, std::string_view text) const;
    std::string ToString(const void* record) const;

    // All fields in order in their binary forms, without names.
    void FromBinary(void* record, BinaryReader& reader) const;
    void ToBinary(const void* record, BinaryWriter& writer) const;

    // The rows of a binary table: one text for each column, then the fields that have no text. `Columns` finds the
    // fields once for the whole table; none for a column that nobody knows.
    std::vector<const RecordField*> Columns(const std::vector<std::string>& names) const;
    void FromCells(void* record, BinaryReader& reader, std::span<const RecordField* const> columns) const;
    void ToCells(const void* record, BinaryWriter& writer, std::span<const RecordField* const> columns) const;

private:
    void Finish();
    size_t IndexOf(std::string_view name, size_t guess) const;
    std::string ReadOther(const RecordField& field, void* record, const pugi::xml_node& element) const;
    void FromDataRows(void* record, const pugi::xml_node& element) const;
    void ToDataRows(const void* record, pugi::xml_node element) const;

    std::string m_name;
    std::vector<RecordField> m_fields;
    bool m_onlyAttributes = true; // without any rule
    bool m_inDataRows = false;
    void* (*m_make)() = nullptr;
};

namespace value_text {
// A record as the value of another's field.
template <class T>
    requires requires {
        { T::Layout() } -> std::same_as<const RecordType&>;
    }
struct Forms<T> {
    static constexpr const char* name = "record";
    static constexpr size_t smallest = 1;
    static constexpr const RecordType& (*record)() = &T::Layout;
    static bool FromText(std::string_view text, T& value) { return T::Layout().FromString(&value, text).empty(); }
    static void ToText(const T& value, std::string& text) { text += T::Layout().ToString(&value); }
    static void FromBinary(BinaryReader& reader, T& value) { T::Layout().FromBinary(&value, reader); }
    static void ToBinary(const T& value, BinaryWriter& writer) { T::Layout().ToBinary(&value, writer); }
};
} // namespace value_text

// A list whose items have several record types, all derived from `Base`, which has
//     static std::span<const RecordType* const> Kinds();
// In XML each item names its own in the attribute "type".
template <class Base>
using MixedList = std::vector<std::unique_ptr<Base>>;

namespace value_text {
template <class T>
    requires requires { T::Kinds(); }
struct Forms<MixedList<T>> {
    using Value = MixedList<T>;
    static constexpr ListAccess list{
        []() -> const ValueType& { return TypeOf<T>(); },
        [](const void* value) { return static_cast<const Value*>(value)->size(); },
        [](const void* value, size_t index) -> const void* { return (*static_cast<const Value*>(value))[index].get(); },
        nullptr, // only by kind
        [](void* value) { static_cast<Value*>(value)->clear(); },
        [](void* value, std::string_view kind) -> std::pair<const RecordType*, void*> {
            for (const RecordType* type : T::Kinds())
                if (type->Name() == kind) {
                    auto* made = static_cast<T*>(type->Make());
                    static_cast<Value*>(value)->emplace_back(made);
                    return {type, made};
                }
            return {};
        },
        [](const void* item) -> const RecordType& { return static_cast<const T*>(item)->RealLayout(); },
    };
    static constexpr const char* name = "mixed list";
    static constexpr size_t smallest = 4;
    static bool FromText(std::string_view, Value&) { return false; }
    static void ToText(const Value&, std::string&) {}
    static void FromBinary(BinaryReader& reader, Value& value)
    {
        Value read;
        for (size_t left = reader.Count(1); left > 0 && !reader.Failed(); --left)
            if (const auto [type, item] = list.appendKind(&read, reader.Text()); type)
                type->FromBinary(item, reader);
            else
                reader.Fail();
        if (!reader.Failed())
            value = std::move(read);
    }
    static void ToBinary(const Value& value, BinaryWriter& writer)
    {
        writer.Write(int32_t(value.size()));
        for (const auto& one : value) {
            writer.Text(one->RealLayout().Name());
            one->RealLayout().ToBinary(one.get(), writer);
        }
    }
};
} // namespace value_text

#define RECORD_FIELDS(Type, ...)                                                                                       \
    using Self = Type;                                                                                                 \
    static const RecordType& Layout()                                                                                  \
    {                                                                                                                  \
        using namespace field_rules;                                                                                   \
        static const RecordType type = RecordType::Of<Type>(#Type, {__VA_ARGS__});                                     \
        return type;                                                                                                   \
    }

// The form of the settings files.
#define DATA_ROW_FIELDS(Type, ...)                                                                                     \
    using Self = Type;                                                                                                 \
    static const RecordType& Layout()                                                                                  \
    {                                                                                                                  \
        using namespace field_rules;                                                                                   \
        static const RecordType type = RecordType::Of<Type>(#Type, {__VA_ARGS__}).InDataRows();                        \
        return type;                                                                                                   \
    }

// A record of a pool with several row types. `Base` is the pool's row type, with a virtual destructor; it and each
// derived record say what they are.
#define BASE_RECORD_FIELDS(Type, ...)                                                                                  \
    RECORD_FIELDS(Type, __VA_ARGS__)                                                                                   \
    virtual const RecordType& RealLayout() const                                                                       \
    {                                                                                                                  \
        return Layout();                                                                                               \
    }
#define DERIVED_RECORD_FIELDS(Type, Base, ...)                                                                         \
    using Self = Type;                                                                                                 \
    static const RecordType& Layout()                                                                                  \
    {                                                                                                                  \
        using namespace field_rules;                                                                                   \
        static const RecordType type = RecordType::Of<Type, Base>(#Type, {__VA_ARGS__});                               \
        return type;                                                                                                   \
    }                                                                                                                  \
    const RecordType& RealLayout() const override                                                                      \
    {                                                                                                                  \
        return Layout();                                                                                               \
    }

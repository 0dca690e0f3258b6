// Models are field lists, one field a line or several on one:
//     MODEL(MallCommodity, (Num, id), (Text, name), (Real, scorePrice))
// makes the struct, its JSON reader and writer, its text form and its roles for lists in QML. A field is a
// std::optional, empty when the reply lacks it or has null. A third argument names a JSON key that differs from the
// field's name.
//
//     Num  any JSON number, cut to an integer      Int   an integer, a number with a fraction is an error
//     Real, Flag, Text, TextLists                  List<T>  of any of these or of models
//     IfSet<T>  like T, but not written while it is absent
//     Yes, No   a flag that is true or false while the JSON doesn't say; a plain bool
//     Must<T>   has to be there; a plain member    Lenient  a flag that also takes 1 and "1"; a plain bool
//     Local<T>  the app's own, never in the JSON; a plain member. Position: a local index, -1 at first
#pragma once

#include <QMap>
#include <QString>
#include <QVariant>

#include <nlohmann/json_fwd.hpp>

#include <cstddef>
#include <optional>
#include <span>
#include <stdexcept>
#include <vector>

namespace portal {

using Json = nlohmann::json;                // to read
using OrderedJson = nlohmann::ordered_json; // to write, and where the order of keys counts

using Num = qint64;
using Real = double;
using Flag = bool;
using Text = QString;
template <class T>
using List = std::vector<T>;
using TextLists = QMap<Text, List<Text>>; // an object of lists

struct Int {};
struct Lenient {};
struct Yes {};
struct No {};
template <class T>
struct IfSet {};
template <class T>
struct Must {};
template <class T, int start = 0>
struct Local {};
using Position = Local<Num, -1>;

// A reply that isn't shaped as its model says.
class TypeError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// What can be done with a value of one type, wherever it lies.
struct Kind {
    void (*read)(const Json& value, void* to);
    void (*write)(const void* from, OrderedJson& to);
    QVariant (*shown)(const void* from); // for QML: absent is "", 0 or false
    bool required = false;
    bool local = false;
    bool (*absent)(const void* from) = nullptr; // where absent values aren't written
};

struct Field {
    const char* name; // of the member, which is its role in QML
    const char* key;
    size_t offset;
    const Kind* kind;

    QVariant shown(const void* row) const { return kind->shown(static_cast<const char*>(row) + offset); }
};

struct Fields : std::span<const Field> {
    const char* model;
    template <size_t count>
    constexpr Fields(const char* model, const Field (&fields)[count]) : std::span<const Field>(fields), model(model)
    {
    }
};

// The work on rows of any model.
void readRow(const Json& object, const Fields& fields, void* row);
void writeRow(const void* row, const Fields& fields, OrderedJson& to);
QVariantMap shownRow(const void* row, const Fields& fields);
QString rowText(const void* row, const Fields& fields);

template <class Row>
concept Model = requires { Row::fields(); };

// Reads and writes a row as JSON text. Reading throws TypeError.
QByteArray rowJson(const void* row, const Fields& fields);
void readRowJson(const QByteArray& text, const Fields& fields, void* row);

template <Model Row>
QByteArray toJsonText(const Row& row)
{
    return rowJson(&row, Row::fields());
}
template <Model Row>
Row fromJsonText(const QByteArray& text)
{
    Row row;
    readRowJson(text, Row::fields(), &row);
    return row;
}

// One line for logs: "Name{field: value, ...}", null for absent ones. Tokens and passwords are left out.
template <Model Row>
QString toText(const Row& row)
{
    return rowText(&row, Row::fields());
}

// Everything of a row for QML.
template <Model Row>
QVariantMap toMap(const Row& row)
{
    return shownRow(&row, Row::fields());
}

namespace detail {

extern const Kind numKind, intKind, realKind, flagKind, lenientKind, textKind, textListsKind;

void readList(const Json& array, void* list, void* (*append)(void* list), const Kind& element);
void writeList(size_t count, const void* list, const void* (*at)(const void* list, size_t index), const Kind& element,
               OrderedJson& to);
QVariant shownList(size_t count, const void* list, const void* (*at)(const void* list, size_t index),
                   const Kind& element);

void writeNull(OrderedJson& to);

// A value that is there.
template <class T>
struct ValueKind;
template <>
struct ValueKind<Num> {
    static constexpr const Kind& kind = numKind;
};
template <>
struct ValueKind<Int> {
    static constexpr const Kind& kind = intKind;
};
template <>
struct ValueKind<Real> {
    static constexpr const Kind& kind = realKind;
};
template <>
struct ValueKind<Flag> {
    static constexpr const Kind& kind = flagKind;
};
template <>
struct ValueKind<Text> {
    static constexpr const Kind& kind = textKind;
};
template <>
struct ValueKind<TextLists> {
    static constexpr const Kind& kind = textListsKind;
};

template <Model Row>
struct ValueKind<Row> {
    static constexpr Kind kind{
        [](const Json& value, void* to) { readRow(value, Row::fields(), to); },
        [](const void* from, OrderedJson& to) { writeRow(from, Row::fields(), to); },
        [](const void* from) { return QVariant(shownRow(from, Row::fields())); },
    };
};

template <class T>
struct ValueKind<std::vector<T>> {
    using Rows = std::vector<T>;
    static void* append(void* list) { return &static_cast<Rows*>(list)->emplace_back(); }
    static const void* at(const void* list, size_t index) { return &(*static_cast<const Rows*>(list))[index]; }
    static constexpr Kind kind{
        [](const Json& value, void* to) { readList(value, to, append, ValueKind<T>::kind); },
        [](const void* from, OrderedJson& to) {
            writeList(static_cast<const Rows*>(from)->size(), from, at, ValueKind<T>::kind, to);
        },
        [](const void* from) {
            return shownList(static_cast<const Rows*>(from)->size(), from, at, ValueKind<T>::kind);
        },
    };
};

// How a field of the given type lies in its struct.
template <class T>
struct Member {
    using Type = std::optional<T>;
    static constexpr Kind kind{
        [](const Json& value, void* to) { ValueKind<T>::kind.read(value, &static_cast<Type*>(to)->emplace()); },
        [](const void* from, OrderedJson& to) {
            const Type& value = *static_cast<const Type*>(from);
            value ? ValueKind<T>::kind.write(&*value, to) : writeNull(to);
        },
        [](const void* from) {
            static const T absent{};
            const Type& value = *static_cast<const Type*>(from);
            return ValueKind<T>::kind.shown(value ? &*value : &absent);
        },
    };
};
template <>
struct Member<Int> {
    using Type = std::optional<Num>;
    static constexpr Kind kind{
        [](const Json& value, void* to) { intKind.read(value, &static_cast<Type*>(to)->emplace()); },
        Member<Num>::kind.write,
        Member<Num>::kind.shown,
    };
};
template <>
struct Member<Lenient> {
    using Type = bool;
    static constexpr const Kind& kind = lenientKind;
};
template <>
struct Member<Yes> {
    using Type = bool;
    static constexpr const Kind& kind = flagKind;
};
template <>
struct Member<No> : Member<Yes> {};
template <class T>
struct Member<IfSet<T>> {
    using Type = std::optional<T>;
    static constexpr Kind kind{
        Member<T>::kind.read,
        Member<T>::kind.write,
        Member<T>::kind.shown,
        false,
        false,
        [](const void* from) { return !*static_cast<const Type*>(from); },
    };
};
template <class T>
struct Member<Must<T>> {
    using Type = T;
    static constexpr Kind kind{
        [](const Json& value, void* to) { ValueKind<T>::kind.read(value, to); },
        [](const void* from, OrderedJson& to) { ValueKind<T>::kind.write(from, to); },
        [](const void* from) { return ValueKind<T>::kind.shown(from); },
        true,
    };
};
template <class T, int start>
struct Member<Local<T, start>> {
    using Type = T;
    static constexpr Kind kind{nullptr, nullptr, [](const void* from) { return ValueKind<T>::kind.shown(from); }, false,
                               true};
};

template <class T>
struct Start {
    template <class Type>
    static Type value()
    {
        return Type();
    }
};
template <int start>
struct Start<Local<Num, start>> {
    template <class Type>
    static Type value()
    {
        return start;
    }
};

template <>
struct Start<Yes> {
    template <class Type>
    static Type value()
    {
        return true;
    }
};

constexpr const char* keyOf(const char* name, const char* key = nullptr)
{
    return key ? key : name;
}

} // namespace detail
} // namespace portal

// Walks the list of (Type, name) pairs.
#define PORTAL_E1(...) __VA_ARGS__
#define PORTAL_E2(...)                                                                                                 \
    PORTAL_E1(PORTAL_E1(PORTAL_E1(PORTAL_E1(PORTAL_E1(PORTAL_E1(PORTAL_E1(PORTAL_E1(__VA_ARGS__))))))))
#define PORTAL_EACH(F, ...)                                                                                            \
    PORTAL_E2(PORTAL_E2(PORTAL_E2(PORTAL_E2(PORTAL_E2(PORTAL_E2(PORTAL_E2(PORTAL_E2(PORTAL_EACH_(F, __VA_ARGS__)))))))))
#define PORTAL_EACH_(F, field, ...) F field __VA_OPT__(PORTAL_AGAIN PORTAL_PARENS(F, __VA_ARGS__))
#define PORTAL_AGAIN() PORTAL_EACH_
#define PORTAL_PARENS ()
#define PORTAL_MEMBER(T, name, ...)                                                                                    \
    typename portal::detail::Member<T>::Type name =                                                                    \
        portal::detail::Start<T>::template value<typename portal::detail::Member<T>::Type>();
#define PORTAL_FIELD(T, name, ...)                                                                                     \
    {#name, portal::detail::keyOf(#name __VA_OPT__(, ) __VA_ARGS__), offsetof(Self, name),                             \
     &portal::detail::Member<T>::kind},
#define MODEL(Name, ...)                                                                                               \
    struct Name {                                                                                                      \
        PORTAL_EACH(PORTAL_MEMBER, __VA_ARGS__)                                                                        \
        static const portal::Fields& fields()                                                                          \
        {                                                                                                              \
            using Self = Name;                                                                                         \
            static constexpr portal::Field all[] = {PORTAL_EACH(PORTAL_FIELD, __VA_ARGS__)};                           \
            static constexpr portal::Fields fields(#Name, all);                                                        \
            return fields;                                                                                             \
        }                                                                                                              \
    };

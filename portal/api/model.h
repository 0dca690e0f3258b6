// Models are field lists:
//     MODEL(MallCommodity, (Num, id), (Text, name), (Num, price))
// makes the struct, its JSON reader and its roles for lists in QML. A field is empty when the reply lacks it or has
// null.
#pragma once

#include <QString>
#include <QVariant>

#include <nlohmann/json.hpp>

#include <optional>
#include <vector>

namespace portal {

using Json = nlohmann::json;
using Num = qint64;
using Text = QString;

struct Field {
    const char* name;
    void (*read)(void* row, const Json& value);
    QVariant (*shown)(const void* row); // an absent value shows as "", 0 or false
};

inline void read(const Json& value, Num& to)
{
    to = value.is_number_float() ? Num(value.get<double>()) : value.get<Num>();
}

inline void read(const Json& value, Text& to)
{
    to = Text::fromStdString(value.get<std::string>());
}

template <class Row>
void read(const Json& object, Row& row) requires requires
{
    Row::fields();
}
{
    for (const Field& field : Row::fields())
        if (const auto found = object.find(field.name); found != object.end() && !found->is_null())
            field.read(&row, *found);
}

template <class Row>
void read(const Json& list, std::vector<Row>& to)
{
    for (const Json& entry : list)
        read(entry, to.emplace_back());
}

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
#define PORTAL_MEMBER(Type, name) std::optional<Type> name;
#define PORTAL_FIELD(Type, name)                                                                                       \
    {#name, [](void* row, const portal::Json& value) { read(value, static_cast<Self*>(row)->name.emplace()); },        \
     [](const void* row) { return QVariant::fromValue(static_cast<const Self*>(row)->name.value_or(Type())); }},
#define MODEL(Name, ...)                                                                                               \
    struct Name {                                                                                                      \
        PORTAL_EACH(PORTAL_MEMBER, __VA_ARGS__)                                                                        \
        static const std::vector<portal::Field>& fields()                                                              \
        {                                                                                                              \
            using Self = Name;                                                                                         \
            static const std::vector<portal::Field> all{PORTAL_EACH(PORTAL_FIELD, __VA_ARGS__)};                       \
            return all;                                                                                                \
        }                                                                                                              \
    };

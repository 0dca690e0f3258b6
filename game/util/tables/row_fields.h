// Only for sources that define the fields of rows: from here on TABLE_ROW does it. The headers with the rows stand
// behind this one there, and in front of it wherever else they are needed.
#pragma once

#include "game/util/tables/table_row.h"

constexpr FieldRule RowRule(std::string_view type, const char* otherwise)
{
    FieldRule rule;
    if (type == "flag")
        rule.scripts = FieldRule::Truth;
    if (std::string_view(otherwise) == "hidden")
        rule.scripts = FieldRule::Hidden;
    else if (std::string_view(otherwise) == "strict")
        rule.strict = true;
    else if (*otherwise)
        rule.missing = otherwise;
    return rule;
}

#define ROW_FIELD_A(type, name, ...) {#name, &Self::name, RowRule(#type, #__VA_ARGS__)}, ROW_FIELD_B
#define ROW_FIELD_B(type, name, ...) {#name, &Self::name, RowRule(#type, #__VA_ARGS__)}, ROW_FIELD_A
#define ROW_FIELD_A_END
#define ROW_FIELD_B_END

#undef TABLE_ROW
#define TABLE_ROW(Name, ...)                                                                                           \
    ROW_STRUCT(Name, __VA_ARGS__)                                                                                      \
    const RecordType& Name::Layout()                                                                                   \
    {                                                                                                                  \
        using Self = Name;                                                                                             \
        static const RecordType type = RecordType::Of<Name>(#Name, {ROW_CLOSE(ROW_FIELD_A __VA_ARGS__)});              \
        return type;                                                                                                   \
    }

// A table's one instance, and with which words it is made: its file, its name for people, where its rows lie.
#define TABLE_INSTANCE(Table, ...)                                                                                     \
    Table::Table() : Base(__VA_ARGS__) {}                                                                              \
    POOL_INSTANCE(Table)

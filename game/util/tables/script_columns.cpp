#include "game/util/tables/script_columns.h"

#include "game/util/values/record.h"

namespace {

template <class... Numbers>
Value NumberOf(const RecordField& field, const void* row)
{
    Value value;
    ((field.type == &TypeOf<Numbers>() ? void(value = *static_cast<const Numbers*>(field.In(row))) : void()), ...);
    return value;
}

} // namespace

Value ScriptColumn(const RecordType& type, const void* row, int number)
{
    for (const RecordField& field : type.Fields()) {
        if (field.rule.scripts == FieldRule::Hidden || number-- != 0)
            continue;
        if (field.type == &TypeOf<std::string>())
            return *static_cast<const std::string*>(field.In(row));
        if (field.rule.scripts == FieldRule::Truth)
            return *static_cast<const uint8_t*>(field.In(row)) != 0;
        return NumberOf<int8_t, uint8_t, int16_t, uint16_t, int32_t, uint32_t, int64_t, uint64_t>(field, row);
    }
    return {};
}

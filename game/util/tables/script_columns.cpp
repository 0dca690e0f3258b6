#include "game/util/tables/script_columns.h"

#include "game/util/values/record.h"

#include <unordered_map>
#include <vector>

namespace {

// Scripts read many columns of many rows: the shown ones are found once for each table.
const RecordField* FieldOfNumber(const RecordType& type, int number)
{
    static std::unordered_map<const RecordType*, std::vector<const RecordField*>> s_shown;
    std::vector<const RecordField*>& shown = s_shown[&type];
    if (shown.empty())
        for (const RecordField& field : type.Fields())
            if (field.rule.scripts != FieldRule::Hidden)
                shown.push_back(&field);
    return number >= 0 && size_t(number) < shown.size() ? shown[size_t(number)] : nullptr;
}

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
    const RecordField* const field = FieldOfNumber(type, number);
    if (!field)
        return {};
    if (field->type == &TypeOf<std::string>())
        return *static_cast<const std::string*>(field->In(row));
    if (field->rule.scripts == FieldRule::Truth)
        return *static_cast<const uint8_t*>(field->In(row)) != 0;
    return NumberOf<int8_t, uint8_t, int16_t, uint16_t, int32_t, uint32_t, int64_t, uint64_t>(*field, row);
}

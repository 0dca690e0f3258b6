#include "game/stores/item_json.h"

#include "common/json.h"
#include "game/base/debug.h"
#include "game/protocol/item_extension.h"
#include "game/util/values/custom_map.h"

#include <charconv>
#include <limits>
#include <span>
#include <string>
#include <utility>

using nlohmann::json;
using namespace protocol;

namespace {

// A value that is of the right kind, but doesn't fit: ends the reading.
struct Unreadable {};

template <class Field>
void Store(const json& value, Field& field)
{
    if (!value.is_number_integer())
        throw Unreadable();
    const bool isHuge = value.is_number_unsigned() && value.get<uint64_t>() > uint64_t(INT64_MAX);
    if (isHuge || !std::in_range<Field>(value.get<int64_t>()))
        throw Unreadable();
    field = Field(value.get<int64_t>());
}

// In these texts a whole number is one of 32 bits with a sign; larger ones count as another kind.
const json* FindInteger(const json& object, const char* key)
{
    const auto found = object.find(key);
    if (found == object.end() || !found->is_number_integer())
        return nullptr;
    const bool isHuge = found->is_number_unsigned() && found->get<uint64_t>() > uint64_t(INT32_MAX);
    return isHuge || !std::in_range<int32_t>(found->get<int64_t>()) ? nullptr : &*found;
}

template <class Field>
bool Read(const json& object, const char* key, Field& field)
{
    const json* const value = FindInteger(object, key);
    if (value)
        Store(*value, field);
    return value;
}

const json* FindObject(const json& object, const char* key)
{
    const auto found = object.find(key);
    return found != object.end() && found->is_object() && !found->empty() ? &*found : nullptr;
}

bool ReadGuid(const json& object, u64& guid)
{
    const auto found = object.find("g");
    if (found == object.end() || !found->is_string())
        return false;
    const std::string& digits = found->get_ref<const std::string&>();
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), guid, 16);
    return error == std::errc() && end == digits.data() + digits.size();
}

// Index, attribute, value.
void ReadProperties(const json& object, const char* key, std::span<Property64> properties)
{
    const auto found = object.find(key);
    if (found == object.end() || !found->is_array())
        return;
    for (size_t i = 0; i < std::min(found->size(), properties.size()); ++i) {
        const json& triple = (*found)[i];
        if (!triple.is_array() || triple.empty() || !triple[0].is_number_integer())
            continue;
        size_t place = 0;
        Store(triple[0], place);
        if (place >= properties.size())
            throw Unreadable();
        Store(triple.at(1), properties[place].attr_name);
        Store(triple.at(2), properties[place].attr_value);
    }
}

void ReadEquipment(const json& data, ITEM_INFO_64& item)
{
    Equip64 equip;
    Read(data, "v", equip.Version);
    ReadProperties(data, "q", equip.Quality);
    ReadProperties(data, "idt", equip.Identifies);
    ReadProperties(data, "ext", equip.Ext);
    if (const auto refine = data.find("r"); refine != data.end() && refine->is_array() && !refine->empty())
        if (const json& triple = (*refine)[0]; triple.is_array()) {
            Store(triple.at(0), equip.RefineLevel);
            Store(triple.at(1), equip.RefineData.attr_name);
            Store(triple.at(2), equip.RefineData.attr_value);
        }
    Read(data, "lc", equip.LuckCurse);
    WriteExtension(item, equip);
}

void ReadCustom(const json& data, ITEM_INFO_64& item)
{
    CustomMap values;
    if (const json* const numbers = FindObject(data, "i"))
        for (const auto& [name, value] : numbers->items())
            if (const json* const number = FindInteger(*numbers, name.c_str()))
                values.SetInt(name, number->get<int32_t>());
    if (const json* const texts = FindObject(data, "s"))
        for (const auto& [name, value] : texts->items())
            if (value.is_string())
                values.SetStr(name, value.get_ref<const std::string&>());
    values.Serialize(item.custom);
}

bool ReadItem(const json& data, ITEM_INFO_64& item)
{
    if (!ReadGuid(data, item.guid) || !Read(data, "i", item.id))
        return false;
    const auto name = data.find("n");
    if (name == data.end() || !name->is_string())
        return false;
    item.name = name->get<std::string>();
    if (!Read(data, "s", item.site) || !Read(data, "a", item.amount))
        return false;
    Read(data, "d", item.durability);
    Read(data, "dm", item.max_durability);
    Read(data, "uc", item.use_count);
    Read(data, "b", item.is_bound);
    Read(data, "lf", item.life);
    if (const json* const equip = FindObject(data, "eq"))
        ReadEquipment(*equip, item);
    item.custom = {};
    if (const json* const custom = FindObject(data, "cus"))
        ReadCustom(*custom, item);
    return true;
}

} // namespace

bool GameItemJson::Json2Item(ITEM_INFO_64& item, std::string_view text)
{
    if (text.empty() || text == "{}") {
        CDebug::Log("_JsonItem is null");
        return false;
    }
    const json data = json::parse(text, nullptr, false);
    if (data.is_discarded())
        return false;
    if (!data.is_object()) {
        CDebug::Log("_JsonItem is not object");
        return false;
    }
    try {
        return ReadItem(data, item);
    } catch (const Unreadable&) {
        return false;
    } catch (const json::exception&) { // a triple with too few numbers
        return false;
    }
}

bool GameItemJson::IsJson(std::string_view text)
{
    constexpr std::string_view kBlanks = "\r\n ";
    const size_t begin = text.find_first_not_of(kBlanks);
    if (begin == text.npos)
        return false;
    text = text.substr(begin, text.find_last_not_of(kBlanks) + 1 - begin);
    return text.size() > 1 &&
           ((text.front() == '{' && text.back() == '}') || (text.front() == '[' && text.back() == ']'));
}

bool GameItemJson::TryParse(std::string_view text, json& data)
{
    data = nullptr;
    if (text.ends_with('\0'))
        text.remove_suffix(1);
    if (text == "{}" || !IsJson(text))
        return false;
    json parsed = json::parse(text, nullptr, false);
    if (parsed.is_discarded())
        return false;
    data = std::move(parsed);
    return true;
}

const json* GameItemJson::GetJsonValue(const json& data, std::string_view key)
{
    if (!data.is_object())
        return nullptr;
    const auto found = data.find(key);
    return found == data.end() ? nullptr : &*found;
}

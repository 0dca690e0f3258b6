#include "game/lua/lua_help.h"

#include "common/text.h"

namespace {

uint64_t Guid(const std::string& digits)
{
    return common::WholeNumber<uint64_t>(digits).value_or(0);
}

} // namespace

int LuaHelp::GetCurTipPtr() const
{
    return std::max(LuaManager::Instance().GetLuaGlobal("CurTipPointer", -1), 0);
}

LuaTable LuaHelp::PropMake(std::span<const protocol::Property64> properties)
{
    LuaTable table = LuaTable::New(int(properties.size()));
    int index = 0;
    for (const protocol::Property64& property : properties)
        table.Set(++index, LuaTable::Of(property.attr_name, property.attr_value));
    return table;
}

uint32_t LuaHelp::GetColorByName(std::string_view name) const
{
    constexpr struct {
        std::string_view name;
        const char* key;
        uint32_t color;
    } kColors[] = {
        {"攻城战我方", "CastleWarSelfColor", 0xff2943f3},    {"攻城战敌方", "CastleWarEnemyColor", 0xfff96c0f},
        {"攻城战第三方", "CastleWarOtherColor", 0xff48f91c}, {"行会战我方", "FamilyWarSelfColor", 0xff2943f3},
        {"行会战敌方", "FamilyWarEnemyColor", 0xfff96c0f},   {"行会战第三方", "FamiliyWarOtherColor", 0xff48f91c},
    };
    for (const auto& color : kColors)
        if (color.name == name)
            return LuaManager::Instance().GetLuaGlobal(color.key, color.color);
    return 0xffffffff;
}

int LuaHelp::Length(std::string_view table)
{
    return LuaManager::GetVar<LuaTable>(table).Length();
}

bool LuaHelp::GetEnhanceTypeStr(std::vector<EnhanceType>& types) const
{
    const LuaTable table = LuaManager::GetVar<LuaTable>("EnhanceTypeStr");
    const int count = table.Length();
    if (count == 0)
        return false;
    types.clear();
    for (int i = 1; i <= count; ++i) {
        const LuaTable entry = table.Get<LuaTable>(i);
        types.push_back({entry.Get<std::string>(1), entry.Get<int>(2)});
    }
    return true;
}

bool LuaHelp::GetItemCanEnhanceTypes(std::vector<ItemCanEnhanceType>& types) const
{
    const LuaTable table = LuaManager::GetVar<LuaTable>("ItemCanEnhanceTypes");
    const int count = table.Length();
    if (count == 0)
        return false;
    types.clear();
    for (int i = 1; i <= count; ++i) {
        const LuaTable entry = table.Get<LuaTable>(i), inner = entry.Get<LuaTable>(2);
        if (inner.Length() == 0)
            return false;
        ItemCanEnhanceType& type = types.emplace_back();
        type._TypeID = entry.Get<int>(1);
        for (int k = 1; k <= inner.Length(); ++k)
            type._CanEnhance.push_back(inner.Get<std::string>(k));
    }
    return true;
}

std::vector<uint64_t> LuaHelp::GetItemGUIDByLuaFunc(int itemWindow, std::string_view function) const
{
    std::vector<uint64_t> items;
    const LuaTable table = Ask<LuaTable>(function, itemWindow);
    for (int i = 1; i <= table.Length(); ++i)
        if (table.IsText(i))
            items.push_back(Guid(table.Get<std::string>(i)));
    return items;
}

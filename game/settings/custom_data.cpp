#include "game/settings/custom_data.h"

#include "common/text.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/settings/setting_pool.h"
#include "game/util/files/damaged_file.h"
#include "game/util/files/path_utility.h"

namespace {

struct CustomValue {
    std::string Key, Type, Data;
    RECORD_FIELDS(CustomValue, {"Key", &Self::Key}, {"Type", &Self::Type}, {"Data", &Self::Data})
};

struct CustomFile : SettingPool<CustomValue> {
    CustomFile() : SettingPool("CustomSetting.xml", "自定义数据", PathType::Config, "Root/_CustomData") {}
};

std::string PathOf(uint64_t role)
{
    return PathUtility::GetExtraPath(fmt::format("Config/{}/CustomSetting.xml", role));
}

} // namespace

PlayerSelfCustomData& PlayerSelfCustomData::Own()
{
    static PlayerSelfCustomData* const own = new PlayerSelfCustomData;
    return *own;
}

void PlayerSelfCustomData::Load(uint64_t role)
{
    if (std::exchange(m_Role, role) != role) {
        m_IntData.clear();
        m_StringData.clear();
    }
    CustomFile file;
    if (!file.TryReadXml(PathOf(role), FromXmlType::FromXml, false))
        return SetAsideDamagedFile(PathOf(role));
    for (const CustomValue* row : file.Data()) {
        if (row->Type == "string")
            SetStringData(row->Key, row->Data);
        else if (const auto number = common::WholeNumber<int32_t>(row->Data);
                 number && (row->Type.empty() || row->Type == "int"))
            SetINTData(row->Key, *number);
    }
    GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_CUSTOMDATALOAD);
}

void PlayerSelfCustomData::Save() const
{
    CustomFile file;
    for (const auto& [key, number] : m_IntData)
        file.Add({key, "int", std::to_string(number)});
    for (const auto& [key, text] : m_StringData)
        file.Add({key, "string", text});
    if (!file.ToXml(PathOf(m_Role)))
        CDebug::LogError("{} can't be written: what the scripts keep holds until the game ends", PathOf(m_Role));
}

bool PlayerSelfCustomData::GetINTData(std::string_view key, int32_t& value) const
{
    const auto found = m_IntData.find(key);
    if (found == m_IntData.end())
        return false;
    value = found->second;
    return true;
}

bool PlayerSelfCustomData::GetStringData(std::string_view key, std::string& value) const
{
    const auto found = m_StringData.find(key);
    if (found == m_StringData.end())
        return false;
    value = found->second;
    return true;
}

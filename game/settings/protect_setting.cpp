#include "game/settings/protect_setting.h"

#include "game/lua/lua_manager.h"
#include "game/settings/setting_templates.h"

constinit GameProtectConfigDataPool GameProtectConfigDataPool::s_Instance;
constinit HeroProtectConfigDataPool HeroProtectConfigDataPool::s_Instance;

const RecordType& GameProtectSettingData::Layout()
{
    using Self = GameProtectSettingData;
    static const RecordType type =
        RecordType::Of<Self>("GameProtectSettingData", {{"ProtectData/m_UseHPRate", &Self::m_UseHPRate},
                                                        {"ProtectData/m_Combox0ItemID", &Self::m_Combox0ItemID},
                                                        {"ProtectData/m_Combox1ItemID", &Self::m_Combox1ItemID},
                                                        {"ProtectData/m_Combox2ItemID", &Self::m_Combox2ItemID},
                                                        {"ProtectData/m_Combox3ItemID", &Self::m_Combox3ItemID},
                                                        {"ProtectData/m_Combox4ItemID", &Self::m_Combox4ItemID},
                                                        {"ProtectData/m_Combox5ItemID", &Self::m_Combox5ItemID},
                                                        {"ProtectData/m_Combox6ItemID", &Self::m_Combox6ItemID},
                                                        {"ProtectData/m_Combox7ItemID", &Self::m_Combox7ItemID},
                                                        {"ProtectData/m_Combox8ItemID", &Self::m_Combox8ItemID},
                                                        {"ProtectData/m_Combox9ItemID", &Self::m_Combox9ItemID},
                                                        {"ProtectData/m_HPData", &Self::m_HPData},
                                                        {"ProtectData/m_HPRateData", &Self::m_HPRateData},
                                                        {"ProtectData/m_DelayTime", &Self::m_DelayTime},
                                                        {"ProtectData/m_CheckData", &Self::m_CheckData},
                                                        {"ProtectData/m_SelectDataIndex", &Self::m_SelectDataIndex}})
            .InDataRows();
    return type;
}

std::vector<int32_t>& GameProtectSettingData::Offered(int row)
{
    constexpr std::vector<int32_t> GameProtectSettingData::* kRows[PROTECT_DATA_COUNT] = {
        &GameProtectSettingData::m_Combox0ItemID, &GameProtectSettingData::m_Combox1ItemID,
        &GameProtectSettingData::m_Combox2ItemID, &GameProtectSettingData::m_Combox3ItemID,
        &GameProtectSettingData::m_Combox4ItemID, &GameProtectSettingData::m_Combox5ItemID,
        &GameProtectSettingData::m_Combox6ItemID, &GameProtectSettingData::m_Combox7ItemID,
        &GameProtectSettingData::m_Combox8ItemID, &GameProtectSettingData::m_Combox9ItemID};
    return this->*kRows[row];
}

uint32_t GameProtectSettingData::ChosenItem(int row)
{
    const std::vector<int32_t>& offered = Offered(row);
    const size_t chosen = size_t(row) < m_SelectDataIndex.size() ? size_t(m_SelectDataIndex[size_t(row)]) : 0;
    return chosen < offered.size() ? uint32_t(offered[chosen]) : 0;
}

// The first four rows are for health, four for mana, and the last two for health that was lost to a hit.
SelfProtectData GameProtectSettingData::WorkingRow(int row, uint32_t leastDelay)
{
    const auto at = [row](const auto& list) { return size_t(row) < list.size() ? uint32_t(list[size_t(row)]) : 0; };
    SelfProtectData working;
    working.UseRate = m_UseHPRate;
    const uint32_t item = ChosenItem(row);
    if (item == 0 || at(m_CheckData) == 0)
        return working;
    working.Type = row < 4 ? SelfProtectData::Health : row < 8 ? SelfProtectData::Mana : SelfProtectData::HealthWhenHit;
    working.ItemID = item;
    working.HpData = at(m_HPData);
    working.HPRate = at(m_HPRateData);
    working.DelayData = std::max(at(m_DelayTime), leastDelay);
    return working;
}

namespace {

void FillRows(GameProtectSettingData& record)
{
    const auto grow = [](auto& list, auto value) {
        if (list.size() < GameProtectSettingData::PROTECT_DATA_COUNT)
            list.resize(GameProtectSettingData::PROTECT_DATA_COUNT, value);
    };
    grow(record.m_CheckData, false);
    grow(record.m_DelayTime, 5000);
    grow(record.m_HPData, 500);
    grow(record.m_HPRateData, 50);
    grow(record.m_SelectDataIndex, 0);
}

} // namespace

GameProtectSettingData* GameProtectConfigDataPool::Load()
{
    if (!ChooseRole())
        return nullptr;
    // Scripts may want everyone to start each time with what the content says.
    const bool mayKeep = LuaManager::Instance().GetLuaGlobal("DefaultUseConfigGameProtectSettingData", true);
    return LoadFrom(GameProtectSettingDataPool::Instance().First(), mayKeep);
}

GameProtectSettingData* HeroProtectConfigDataPool::Load()
{
    return ChooseRole() ? LoadFrom(HeroProtectSettingDataPool::Instance().First(), true) : nullptr;
}

GameProtectSettingData* ProtectGroup::LoadFrom(const GameProtectSettingData& first, bool mayKeep)
{
    GameProtectSettingData read;
    const bool isRoles = mayKeep && ReadFile(read);
    if (!isRoles)
        read = first;
    FillRows(read);
    GameProtectSettingData* record = KeepWithCloud(std::move(read));
    if (!isRoles)
        Save();
    return record;
}

#include "game/settings/item_setting.h"

#include "common/text.h"
#include "game/data/item_tables.h"
#include "game/lua/lua_manager.h"
#include "game/settings/setting_templates.h"
#include "game/util/values/number_text.h"

constinit GameItemConfigDataPool GameItemConfigDataPool::s_Instance;

const RecordType& GameItemSettingData::Layout()
{
    using Self = GameItemSettingData;
    static const RecordType type =
        RecordType::Of<Self>("GameItemSettingData",
                             {{"GameItemSettingData/m_CheckInfo", &Self::m_CheckInfo},
                              {"GameItemSettingData/m_PickAllItem", &Self::m_PickAllItem},
                              {"GameItemSettingData/m_ShowAllItemName", &Self::m_ShowAllItemName},
                              {"GameItemSettingData/m_Auto", &Self::m_Auto},
                              {"GameItemSettingData/m_Gold", &Self::m_Gold},
                              {"GameItemSettingData/m_Material", &Self::m_Material},
                              {"GameItemSettingData/m_Other", &Self::m_Other},
                              {"GameItemSettingData/m_Consume", &Self::m_Consume},
                              {"GameItemSettingData/m_Warrior", &Self::m_Warrior},
                              {"GameItemSettingData/m_Mage", &Self::m_Mage},
                              {"GameItemSettingData/m_Tao", &Self::m_Tao},
                              {"GameItemSettingData/m_Level", &Self::m_Level},
                              {"GameItemSettingData/m_ItemColor", &Self::m_ItemColor}})
            .InDataRows();
    return type;
}

bool GameItemSettingData::Takes(const ItemDB& item) const
{
    constexpr uint8_t kMage = 2, kTao = 3;
    switch (item.Type) {
    case item_type_equip:
        // What all jobs wear goes with the warrior's.
        return item.Job > kTao || ((item.Job == kMage  ? m_Mage
                                    : item.Job == kTao ? m_Tao
                                                       : m_Warrior) &&
                                   item.Level >= common::WholeNumber<uint16_t>(m_Level).value_or(0));
    case item_type_consumable:
        return m_Consume;
    case item_type_material:
        return m_Material;
    case item_type_gold:
        return m_Gold;
    default:
        return m_Other;
    }
}

const std::vector<DefaultItemData>& GameItemConfigDataPool::GetDefalultItemSettingData()
{
    if (!m_Defaults)
        m_Defaults = new std::vector<DefaultItemData>;
    if (m_Defaults->empty())
        for (const auto& [id, item] : ItemDBMgr::Instance().Data())
            if (item->WhetherShowinHack)
                m_Defaults->push_back(
                    {item->Name, item->Id, item->WhetherPick, item->WhetherShowinEarth, item->WhetherAcuraTip});
    return *m_Defaults;
}

void GameItemConfigDataPool::Forget()
{
    SettingsGroup::Forget();
    if (m_Defaults)
        m_Defaults->clear();
}

GameItemSettingData* GameItemConfigDataPool::Load()
{
    GameItemSettingData read;
    const bool isPlayers = ReadFile(read);
    if (!isPlayers)
        read = GameItemSettingDataPool::Instance().First();
    GameItemSettingData* record = Keep(std::move(read));
    if (ItemDBMgr::Instance().Count() == 0) { // too early to know what may be chosen
        Forget();
        return record;
    }
    if (!Apply(*record, isPlayers))
        Save();
    ApplyCloud();
    return record;
}

bool GameItemConfigDataPool::Apply(GameItemSettingData& record, bool isPlayers)
{
    const std::vector<std::string_view> colors = common::Split(record.m_ItemColor, '|');
    for (size_t i = 0; i < colors.size(); ++i)
        if (!colors[i].empty())
            DroppedItems::m_ItemDropColorMap[int(i)] = NumberOr<uint32_t>(colors[i], 0);

    const std::vector<DefaultItemData>& items = GetDefalultItemSettingData();
    const bool fits = isPlayers && record.m_CheckInfo.size() == items.size();
    if (!fits) {
        record.m_CheckInfo.clear();
        for (const DefaultItemData& item : items)
            record.m_CheckInfo.push_back(fmt::format("{}|{}|{}", item.HighLevel, item.AutoPick, item.AutoShowName));
        record.m_ShowAllItemName = LuaManager::Instance().GetLuaGlobal("ShowAllItemName", true);
    }
    DroppedItems::m_HighLevelItemMap.clear();
    DroppedItems::m_AutoPickNameMap.clear();
    DroppedItems::m_ShowNameMap.clear();
    for (size_t i = 0; i < items.size(); ++i) {
        const DefaultItemData& item = items[i];
        const std::vector<std::string_view> choices = common::Split(record.m_CheckInfo[i], '|');
        const auto chosen = [&](size_t place, int32_t otherwise) {
            return choices.size() == 3 ? choices[place] == "1" : otherwise != 0;
        };
        const uint32_t id = uint32_t(item.ItemTemplateID);
        DroppedItems::m_HighLevelItemMap[id] = chosen(0, item.HighLevel);
        DroppedItems::m_AutoPickNameMap[id] = chosen(1, item.AutoPick);
        DroppedItems::m_ShowNameMap[id] = chosen(2, item.AutoShowName);
    }
    record.m_Auto = record.m_PickAllItem = true;
    return fits;
}

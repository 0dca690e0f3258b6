// Which things on the ground a player picks up and sees the names of, shared by all roles. The finer rules of
// item_classes.h take its place while the scripts say so.
#pragma once

#include "game/settings/settings_group.h"

#include <map>
#include <unordered_map>
#include <vector>

class RecordType;
struct ItemDB;

struct GameItemSettingData {
    // "valuable|picked up|named" with 1 for yes, for each of the default items in their order.
    std::vector<std::string> m_CheckInfo;
    bool m_PickAllItem = true;
    bool m_ShowAllItemName = true;
    bool m_Auto = true; // nothing is picked up by itself without it
    bool m_Gold = true, m_Material = true, m_Other = true, m_Consume = true;
    bool m_Warrior = true, m_Mage = true, m_Tao = true; // whose equipment
    std::string m_Level = "0";                          // the least of equipment
    std::string m_ItemColor;                            // packed colours with "|" between them, by DropColor
    static const RecordType& Layout();

    bool Takes(const ItemDB& item) const; // by itself, as far as its kind goes
};

enum DropColor : int { DROP_VALUABLE, DROP_AUTO_PICK, DROP_NAMED };

// What the choices come to, by the item's id. Things on the ground look here.
struct DroppedItems {
    static inline std::unordered_map<uint32_t, bool> m_ShowNameMap, m_AutoPickNameMap, m_HighLevelItemMap;
    static inline std::map<int, uint32_t> m_ItemDropColorMap; // packed, by DropColor
};

struct DefaultItemData {
    std::string ItemName;
    int32_t ItemTemplateID = 0;
    int32_t AutoPick = 0, AutoShowName = 0, HighLevel = 0;
};

class GameItemConfigDataPool : public SettingsGroup<GameItemSettingData> {
public:
    static GameItemConfigDataPool& Instance() { return s_Instance; }

    // The items that a player may choose about, as the item table has them.
    const std::vector<DefaultItemData>& GetDefalultItemSettingData();

private:
    constexpr GameItemConfigDataPool() : SettingsGroup("GameItemSettingData.xml", "物品设置", Whose::Area) {}
    GameItemSettingData* Load() override;
    void Forget() override;
    // False when the record had no choices that fit the item table: it has the table's now.
    bool Apply(GameItemSettingData& record, bool isPlayers);

    std::vector<DefaultItemData>* m_Defaults = nullptr;

    static GameItemConfigDataPool s_Instance;
};

// Which things on the ground a role sees the names of, may pick up, and picks up by itself: for classes of items, and
// for single ones. The template says which classes there are and what belongs to them, a role only turns their
// switches.
#pragma once

#include "game/settings/settings_group.h"
#include "game/util/values/keyed_rows.h"
#include "game/util/values/record.h"

#include <vector>

struct ItemPickupConfig {
    std::string m_Name;
    uint16_t m_TemplateId = 0;
    bool m_ShowName = true, m_ManualPickup = true, m_AutoPickup = true;
    std::vector<std::string> m_ClassifyList;

    // For scripts: id, name and the three switches.
    std::string GetString() const;
};

struct ClassificationConfig {
    std::string m_Name;
    bool m_ShowName = true, m_ManualPickup = true, m_AutoPickup = true;
    std::vector<uint16_t> m_ItemList;

    // For scripts: name and the three switches.
    std::string GetString() const;
};

enum EPickupConfig { E_SHOW_NAME, E_MANUAL_PICKUP, E_AUTO_PICKUP };

// The file: names of classes with their switches, then items.
struct ItemClassesFile {
    struct Class {
        std::string name;
        bool show_name = true, manual_pickup = true, auto_pickup = true;
        static const RecordType& Layout();
    };
    struct Item {
        std::string name; // for people
        uint16_t id = 0;
        bool show_name = true, manual_pickup = true, auto_pickup = true;
        std::string classify; // names with "|" between them
        static const RecordType& Layout();
    };
    std::vector<Class> classify;
    std::vector<Item> item;
    static const RecordType& Layout();
};

class GameItemSettingData2 {
public:
    KeyedRows<uint32_t, ItemPickupConfig> m_Items;
    KeyedRows<std::string, ClassificationConfig> m_Classification;
    std::vector<std::string> m_ClassificationIdxList; // as they are shown

    // Items that the item table doesn't have are left out.
    static GameItemSettingData2 FromFile(const ItemClassesFile& file);
    ItemClassesFile ToFile() const;

    // Made when missing. The reference holds until the next one is made.
    ClassificationConfig& GetClassification(std::string_view name);
    ItemPickupConfig& GetItemPickup(uint16_t id);
    void InsertIfNotContains(std::string_view name);

    void SetClassificationInfo(std::string_view name, bool showName, bool manualPickup, bool autoPickup);
    void SetItemInfo(uint32_t templateId, bool showName, bool manualPickup, bool autoPickup);
    // The class has these members from now on, and no others.
    void SetClassificationItems(std::string_view name, const std::vector<uint32_t>& templateIds);

    std::vector<const ClassificationConfig*> GetClassificationInfo() const;
    // None when there is no such class or rule.
    const ClassificationConfig* GetClassificationConfig(std::string_view name) const;
    const ItemPickupConfig* GetItemConfig(uint32_t templateId) const;

    // An item without a rule may be seen and picked up. Else its own switch counts, and one class that it belongs to
    // must allow it.
    bool GetItemAttribute(uint32_t templateId, EPickupConfig attribute) const;

    // Takes classes and members from the template; only the switches of this one stay.
    void MergeInto(const GameItemSettingData2& templates);
};

template <>
std::string SettingsGroup<GameItemSettingData2>::Text() const;

class GameItemConfigData2Pool : public SettingsGroup<GameItemSettingData2> {
public:
    static GameItemConfigData2Pool& Instance() { return s_Instance; }

    // The choices as bytes, to play on elsewhere with them. False when the bytes aren't such; nothing changes then.
    std::string ToBytes() const;
    bool FromBytes(std::string_view bytes);

private:
    constexpr GameItemConfigData2Pool() : SettingsGroup("GameItemSettingData2.xml", "物品设置2", Whose::Role) {}
    GameItemSettingData2* Load() override;

    static GameItemConfigData2Pool s_Instance;
};

// When a role, or its hero, takes which potion.
#pragma once

#include "game/settings/settings_group.h"
#include "game/util/values/value_type.h"

#include <vector>

struct SelfProtectData;

struct GameProtectSettingData {
    static constexpr int PROTECT_DATA_COUNT = 10; // rows

    bool m_UseHPRate = false; // thresholds are percentages
    // The items that each row offers.
    std::vector<int32_t> m_Combox0ItemID, m_Combox1ItemID, m_Combox2ItemID, m_Combox3ItemID, m_Combox4ItemID;
    std::vector<int32_t> m_Combox5ItemID, m_Combox6ItemID, m_Combox7ItemID, m_Combox8ItemID, m_Combox9ItemID;
    // An entry for each row.
    std::vector<int32_t> m_HPData;
    std::vector<int32_t> m_HPRateData;
    std::vector<int32_t> m_DelayTime;       // milliseconds between two uses
    std::vector<Truth> m_CheckData;         // whether it is on
    std::vector<int32_t> m_SelectDataIndex; // in what the row offers
    static const RecordType& Layout();

    std::vector<int32_t>& Offered(int row);
    // The item that the row uses; 0 for none.
    uint32_t ChosenItem(int row);
    // As it works during the game; with fewer milliseconds between two uses than `leastDelay` it takes that.
    SelfProtectData WorkingRow(int row, uint32_t leastDelay);
};

// A row as it works during the game. The player and the hero each make their own from the settings.
struct SelfProtectData {
    enum Kind : int32_t { Off, Health, Mana, HealthWhenHit };

    int32_t Type = Off;
    uint32_t ItemID = 0;
    uint32_t HpData = 0;
    uint32_t HPRate = 0;
    uint32_t DelayData = 0; // milliseconds
    uint32_t UseTime = 0;   // game clock
    bool UseRate = false;
    uint32_t UnpackTick = 0; // game clock of the last try to open a bundle of the item
};

class ProtectGroup : public SettingsGroup<GameProtectSettingData> {
public:
    // Whoever drinks by these rules follows the changed record.
    virtual void Follow() const = 0;

protected:
    using SettingsGroup::SettingsGroup;
    // `first` is what a role begins with, and what it always has unless it may keep its own.
    GameProtectSettingData* LoadFrom(const GameProtectSettingData& first, bool mayKeep);
};

class GameProtectConfigDataPool : public ProtectGroup {
public:
    static GameProtectConfigDataPool& Instance() { return s_Instance; }

    static inline Door<void()> UpdataPlayerProtectData{"potions that the player's role takes by itself"};
    void Follow() const override { UpdataPlayerProtectData(); }

private:
    constexpr GameProtectConfigDataPool() : ProtectGroup("GameProtectSetting.xml", "保护设置", Whose::Role) {}
    GameProtectSettingData* Load() override;

    static GameProtectConfigDataPool s_Instance;
};

class HeroProtectConfigDataPool : public ProtectGroup {
public:
    static HeroProtectConfigDataPool& Instance() { return s_Instance; }

    static inline Door<void()> UpdataHeroProtectData{"potions that the hero takes by himself"};
    void Follow() const override { UpdataHeroProtectData(); }

private:
    constexpr HeroProtectConfigDataPool() : ProtectGroup("HeroProtectSetting.xml", "其他保护设置", Whose::Role) {}
    GameProtectSettingData* Load() override;

    static HeroProtectConfigDataPool s_Instance;
};

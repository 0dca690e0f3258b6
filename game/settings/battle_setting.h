// What a role does by itself in a fight.
#pragma once

#include "game/settings/settings_group.h"

#include <array>
#include <vector>

class RecordType;

// Skills are named by their link ids.
enum AutoSetting : int {
    AUTO_RUSH = 0,
    AUTO_FIRE = 1,       // 59, at most once a second
    KEEP_SHIELD = 2,     // 75
    KEEP_CURSE = 3,      // 46
    AUTO_HIDE = 4,       // 52
    KEEP_PROTECTION = 5, // 47
    AUTO_PRACTICE = 6,   // the practice skill, again and again
    PRACTICE_DELAY = 7,  // at the interval of m_DelayTime, else each second
    SMART_BANYUE = 8,
    AUTO_REDGREEN = 9, // poisons take turns
    AUTO_PURIFY = 10,  // 3130
};

struct GameBattleSettingData {
    std::array<bool, 100> m_BattleSettingData{};
    int32_t m_SelectIndex = 0;                 // the key shown for practice, from F1
    int32_t m_DelayTime = 0;                   // milliseconds
    std::vector<uint16_t> m_AutoLockSKillList; // they choose their target
    bool m_RushUseMouseDir = false;            // the dash goes towards the pointer
    int32_t m_RedGreen = 0;                    // the one kind of poison: 2, 3; 0 leaves it to the switch
    int32_t m_CounterAttackID = 0;
    static const RecordType& Layout();

    // 0: poisons stay; 1: they take turns; 2, 3: always of that kind.
    void SetRedGreenState(int state);
    int GetRedGreenState() const;
};

class GameBattleConfigDataPool : public SettingsGroup<GameBattleSettingData> {
public:
    static GameBattleConfigDataPool& Instance() { return s_Instance; }

private:
    constexpr GameBattleConfigDataPool() : SettingsGroup("GameBattleSettingData.xml", "战斗设置", Whose::Role) {}
    GameBattleSettingData* Load() override;

    static GameBattleConfigDataPool s_Instance;
};

// Further switches of a role, in lists that may grow.
#pragma once

#include "game/settings/settings_group.h"

#include <nlohmann/json_fwd.hpp>

#include <map>
#include <vector>

struct BattleSettingDataExt {
    std::vector<bool> SettingList{false};        // 0: the healing skill is for oneself
    std::map<int32_t, bool> SkillLockTargetList; // by skill, whether it locks its target
};

struct BasicSettingDataExt {
    // 0: the own wings are hidden; 1 and 2: the own name and those of others, where the role data parts them.
    std::vector<bool> SettingList{false, false, false};
};

struct GameSettingDataExt {
    BattleSettingDataExt m_BattleSettingData;
    BasicSettingDataExt m_BasicSettingData;

    // Takes what the text has and leaves the rest. False for a text that is no JSON.
    bool LoadFromString(std::string_view text);
    std::string SaveToString() const;
    void ParseBattleSetting(const nlohmann::json& value);
    void ParseBasicSetting(const nlohmann::json& value);
};

template <>
std::string SettingsGroup<GameSettingDataExt>::Text() const;

class GameConfigDataExtPool : public SettingsGroup<GameSettingDataExt> {
public:
    static GameConfigDataExtPool& Instance() { return s_Instance; }

private:
    constexpr GameConfigDataExtPool() : SettingsGroup("GameSettingDataExt.json", "扩展设置", Whose::Role) {}
    GameSettingDataExt* Load() override;

    static GameConfigDataExtPool s_Instance;
};

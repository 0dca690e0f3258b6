// The quests that a role doesn't want to see beside the map.
#pragma once

#include "game/settings/settings_group.h"

#include <vector>

class RecordType;

struct GameTraceQuestSetting {
    std::vector<int32_t> m_CancelTraceList;
    static const RecordType& Layout();
};

class GameTraceQuestConfigPool : public SettingsGroup<GameTraceQuestSetting> {
public:
    static GameTraceQuestConfigPool& Instance() { return s_Instance; }

private:
    constexpr GameTraceQuestConfigPool() : SettingsGroup("GameTraceQuestSetting.xml", "追踪设置", Whose::Role) {}
    GameTraceQuestSetting* Load() override;

    static GameTraceQuestConfigPool s_Instance;
};

#include "game/settings/trace_quest_setting.h"

#include "game/settings/setting_pool.h"

constinit GameTraceQuestConfigPool GameTraceQuestConfigPool::s_Instance;

const RecordType& GameTraceQuestSetting::Layout()
{
    static const RecordType type =
        RecordType::Of<GameTraceQuestSetting>("GameTraceQuestSetting",
                                              {{"GameTraceQuestSetting/", &GameTraceQuestSetting::m_CancelTraceList}})
            .InDataRows();
    return type;
}

GameTraceQuestSetting* GameTraceQuestConfigPool::Load()
{
    if (!ChooseRole())
        return nullptr;
    GameTraceQuestSetting record;
    ReadFile(record);
    return Keep(std::move(record));
}

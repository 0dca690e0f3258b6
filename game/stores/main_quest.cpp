#include "game/stores/main_quest.h"

#include "game/framework/modules.h"
#include "game/net/net_module.h"
#include "game/stores/quest_data.h"

#include <algorithm>

bool AskForMainQuest()
{
    const auto isMain = [](const QuestTraceData& trace) {
        return QuestTemplate::Instance().Get_config(int(trace.QuestID)).type == quest_type_main;
    };
    const QuestData& quests = QuestData::Instance();
    if (!quests.GetCanAcceptQuestTraceData().empty() || std::ranges::any_of(quests.GetQuestTraceData(), isMain))
        return false;
    Modules::Net()->Send(protocol::QuestQueryCanAccept());
    return true;
}

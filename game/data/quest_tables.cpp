#include "game/util/tables/row_fields.h"

#include "game/data/quest_tables.h"

TABLE_INSTANCE(NpcQuestBindingDBMgr)
TABLE_INSTANCE(AchievementDBMgr)
TABLE_INSTANCE(CampaignDBMgr)
TABLE_INSTANCE(TitleDBMgr)
TABLE_INSTANCE(PromptDBMgr)

const std::string& NpcQuestBindingDBMgr::First(int quest, uint8_t NpcQuestBindingDB::*does) const
{
    static const std::string nobody;
    for (const NpcQuestBindingDB* row : Data())
        if (row->*does == 1 && row->QuestId == quest)
            return row->NpcKeyName;
    return nobody;
}

const std::string& NpcQuestBindingDBMgr::Giver(int quest) const
{
    return First(quest, &NpcQuestBindingDB::Accept);
}

const std::string& NpcQuestBindingDBMgr::Receiver(int quest) const
{
    return First(quest, &NpcQuestBindingDB::Accomplish);
}

#include "game/util/tables/row_fields.h"

#include "game/data/quest_tables.h"

TABLE_INSTANCE(NpcQuestBindingDBMgr, "db/npc_quest_binding.xml", "NPC关联表")
TABLE_INSTANCE(AchievementDBMgr, "db/achievement.xml", "成就表")
TABLE_INSTANCE(CampaignDBMgr, "db/campaign.xml", "活动表")
TABLE_INSTANCE(TitleDBMgr, "db/title.xml", "称号表")
TABLE_INSTANCE(PromptDBMgr, "db/prompt.xml", "提示表")

const std::string& NpcQuestBindingDBMgr::First(int quest, uint8_t NpcQuestBindingDB::* does) const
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

#include "game/data/db_manager.h"

#include "game/data/item_tables.h"
#include "game/data/quest_tables.h"

void DBManager::LoadData()
{
    m_SuitMap.clear();
    for (const auto& [id, item] : ItemDBMgr::Instance().Data())
        if (item->Suit != 0)
            m_SuitMap[item->Suit].push_back(id);
    m_AchieveList.clear();
    for (const auto& [id, row] : AchievementDBMgr::Instance().Data())
        if (row->GloryOpen == 0)
            m_AchieveList[row->Type].push_back(row);
}

const std::vector<uint16_t>* DBManager::GetSuitData(int suit) const
{
    const auto found = m_SuitMap.find(suit);
    return found == m_SuitMap.end() ? nullptr : &found->second;
}

const std::vector<const AchievementDB*>* DBManager::GetAchieveList(int type) const
{
    const auto found = m_AchieveList.find(type);
    return found == m_AchieveList.end() ? nullptr : &found->second;
}

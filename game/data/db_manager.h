// What the game derives from its tables once they are loaded. Tables themselves are reached through their Instance.
#pragma once

#include "game/base/singleton.h"

#include <cstdint>
#include <map>
#include <vector>

struct AchievementDB;

class DBManager : public Singleton<DBManager> {
public:
    // After every load of the tables.
    void LoadData();

    // The ids of a suit's items in the order of their table; none for a suit without items.
    const std::vector<uint16_t>* GetSuitData(int suit) const;
    // By their type, those left out that a player doesn't see.
    const std::map<int, std::vector<const AchievementDB*>>& GetAchieveData() const { return m_AchieveList; }
    const std::vector<const AchievementDB*>* GetAchieveList(int type) const;

private:
    friend class Singleton<DBManager>;
    DBManager() = default;

    std::map<int, std::vector<uint16_t>> m_SuitMap;
    std::map<int, std::vector<const AchievementDB*>> m_AchieveList;
};

// The tables that are read before the game is entered, in their order. A new table joins its list and nothing else.
#pragma once

#include <vector>

class IDataPool;

// Of the game's data: items, skills, maps, …
class DBDataPoolsInfo {
public:
    static const std::vector<IDataPool*>& GetDataPools();
};

// Of settings and what the interface needs.
class GameSettingDataPoolsInfo {
public:
    static const std::vector<IDataPool*>& GetDataPools();
};

// The tables of settings, and of what the interface needs, that are read before the game is entered.
#pragma once

#include <vector>

class IDataPool;

class GameSettingDataPoolsInfo {
public:
    static const std::vector<IDataPool*>& GetDataPools();
};

// What whoever starts the game says about it: the portal writes this file before each start. Main thread only.
#pragma once

#include "game/util/tables/data_pools.h"

#include <string>

struct GameStartSetting {
    int32_t m_ScreenSizeIndex = 0; // in the list of the video settings
    std::string m_Package;         // the application's name on the phone
    DATA_ROW_FIELDS(GameStartSetting, {"m_ScreenSizeIndex", &Self::m_ScreenSizeIndex}, {"m_Package", &Self::m_Package})
};

class GameStartSettingDataPool : public ListDataPool<GameStartSetting> {
public:
    static GameStartSettingDataPool& Instance() { return PoolInstance<GameStartSettingDataPool>(); }
    std::string Path() const override { return "../Resource3D/Setting/GameStartSetting.xml"; }
    std::string DesName() const override { return "游戏参数模板"; }
    std::string ItemName() const override { return "root/class/group"; }
    PathType CfgPathType() const override { return PathType::GameSetting; }

    // Read at the first call. A file that can't be used keeps the player out of the game; without one, defaults hold.
    const GameStartSetting& GetGameStartSetting();
};

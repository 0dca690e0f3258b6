// What whoever starts the game says about it: the portal writes this file before each start; and what the player chose
// on the way in. Main thread only.
#pragma once

#include "game/util/tables/data_pools.h"

#include <string>

struct GameStartSetting {
    int32_t m_ReadResourceType = 0; // kept for others
    bool m_SaveLoginName = true;
    std::string m_LoginName;       // the account that logged in last
    int32_t m_ScreenSizeIndex = 0; // in the list of the video settings
    bool m_IsFullScreen = false;
    bool m_UseSkinFrame = true;
    int32_t AutoLogin = 1;      // kept for others
    bool m_AgreeFreePK = false; // to fights between players anywhere
    std::string m_Package;      // the application's name on the phone
    DATA_ROW_FIELDS(GameStartSetting, {"m_ReadResourceType", &Self::m_ReadResourceType},
                    {"m_SaveLoginName", &Self::m_SaveLoginName}, {"m_LoginName", &Self::m_LoginName},
                    {"m_ScreenSizeIndex", &Self::m_ScreenSizeIndex}, {"m_IsFullScreen", &Self::m_IsFullScreen},
                    {"m_UseSkinFrame", &Self::m_UseSkinFrame}, {"AutoLogin", &Self::AutoLogin},
                    {"m_AgreeFreePK", &Self::m_AgreeFreePK}, {"m_Package", &Self::m_Package})
};

class GameStartSettingDataPool : public ListDataPool<GameStartSetting> {
public:
    static GameStartSettingDataPool& Instance();
    std::string Path() const override { return "../Resource3D/Setting/GameStartSetting.xml"; }
    std::string DesName() const override { return "游戏参数模板"; }
    std::string ItemName() const override { return "root/class/group"; }
    PathType CfgPathType() const override { return PathType::GameSetting; }

    // Read at the first call. A file that can't be used keeps the player out of the game; without one, defaults hold.
    const GameStartSetting& GetGameStartSetting();
};

// The player's own copy. Screen and package follow the template at every start.
class GameStartConfigDataPool : public ListDataPool<GameStartSetting> {
public:
    static GameStartConfigDataPool& Instance();
    std::string Path() const override { return "../Resource3D/Config/GameStartSetting.xml"; }
    std::string DesName() const override { return "游戏参数"; }
    std::string ItemName() const override { return "root/class/group"; }
    PathType CfgPathType() const override { return PathType::Config; }

    // Read at the first call.
    GameStartSetting& GetGameStartSetting();
    void SaveGameStartSetting() const;
};

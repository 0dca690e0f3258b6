#include "game/session/start_setting.h"

#include "game/util/files/path_utility.h"

POOL_INSTANCE(GameStartSettingDataPool)
POOL_INSTANCE(GameStartConfigDataPool)

const GameStartSetting& GameStartSettingDataPool::GetGameStartSetting()
{
    if (Count() == 0 &&
        (!TryReadXml(PathUtility::GetResource3DPath("Setting/GameStartSetting.xml"), FromXmlType::FromXml, true) ||
         Count() == 0))
        Add(GameStartSetting());
    return *Get(0);
}

GameStartSetting& GameStartConfigDataPool::GetGameStartSetting()
{
    if (Count() == 0) {
        const GameStartSetting& start = GameStartSettingDataPool::Instance().GetGameStartSetting();
        if (!ReadOwnFile(PathUtility::GetResource3DPath("Config/GameStartSetting.xml")))
            Add(start);
        Get(0)->m_IsFullScreen = start.m_IsFullScreen;
        Get(0)->m_ScreenSizeIndex = start.m_ScreenSizeIndex;
        Get(0)->m_Package = start.m_Package;
    }
    return *Get(0);
}

void GameStartConfigDataPool::SaveGameStartSetting() const
{
    ToXml(PathUtility::GetResource3DPath("Config/GameStartSetting.xml"));
}

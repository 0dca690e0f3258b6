#include "game/session/start_setting.h"

#include "game/util/files/path_utility.h"

const GameStartSetting& GameStartSettingDataPool::GetGameStartSetting()
{
    if (Count() == 0 &&
        (!TryReadXml(PathUtility::GetResource3DPath("Setting/GameStartSetting.xml"), FromXmlType::FromXml, true) ||
         Count() == 0))
        Add(GameStartSetting());
    return *Get(0);
}

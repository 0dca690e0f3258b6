#include "game/player/around_player.h"

#include "game/settings/basic_setting.h"
#include "game/settings/battle_setting.h"

bool around::IsOn(AutoSetting option)
{
    const GameBattleSettingData* const battle = GameBattleConfigDataPool::Instance().Get();
    return battle && battle->m_BattleSettingData[size_t(option)];
}

bool around::IsOn(BasicSetting option)
{
    const GameBasicSetting* const basic = GameBasicConfigDataPool::Instance().Get();
    return basic && basic->m_BasicSettingData[size_t(option)];
}

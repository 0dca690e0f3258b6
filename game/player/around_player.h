// What the player's parts ask of the world around him again and again.
#pragma once

#include "game/base/now.h"
#include "game/data/skill_tables.h"
#include "game/roles/role_manager.h"
#include "game/scene/game_scene_manager.h"
#include "game/settings/game_setting_parse.h"

namespace around {

inline Map& World()
{
    return Managers::Scene()->Map;
}
inline RoleManager& Roles()
{
    return *Managers::Role();
}
// None for 0 and for an unknown one.
inline const SkillDB* Row(uint16_t skill)
{
    return skill ? SkillDBMgr::Instance().Get(skill) : nullptr;
}
// False as long as there are no settings.
inline bool IsOn(AutoSetting option)
{
    const GameBattleSettingData* const battle = GameSettingParse::Instance().GetGameBattleSettingData();
    return battle && battle->m_BattleSettingData[size_t(option)];
}
inline bool IsOn(BasicSetting option)
{
    const GameBasicSetting* const basic = GameSettingParse::Instance().GetGameBasicSetting();
    return basic && basic->m_BasicSettingData[size_t(option)];
}

} // namespace around

// What the player's parts ask of the world around him again and again.
#pragma once

#include "game/base/now.h"
#include "game/data/skill_tables.h"
#include "game/roles/role_manager.h"
#include "game/scene/game_scene_manager.h"

enum AutoSetting : int;
enum BasicSetting : int;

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
bool IsOn(AutoSetting option);
bool IsOn(BasicSetting option);

} // namespace around

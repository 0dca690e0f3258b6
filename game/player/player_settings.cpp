#include "game/player/player_settings.h"

#include "game/lua/lua_manager.h"

#define READ(type, member, name, missing) member = LuaManager::Instance().GetLuaGlobal<type>(name, missing);

void PlayerSettings::ReadAtStart()
{
    PLAYER_SETTINGS_AT_START(READ)
}

void PlayerSettings::ReadOnMap()
{
    constexpr int32_t kUsualPickInterval = 1000; // milliseconds
    PLAYER_SETTINGS_ON_MAP(READ)
    if (!m_UsePickItemInterval)
        m_PickItemInterval = kUsualPickInterval;
}

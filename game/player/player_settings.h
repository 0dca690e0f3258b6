// How the player's own role is played differs between the game's editions: the scripts say it in their settings.
#pragma once

#include <cstdint>

// type, member, the scripts' name, value when they don't say it

// Read whenever a role begins.
#define PLAYER_SETTINGS_AT_START(X)                                                                                    \
    X(bool, m_SkillMoveAttack, "SkillMoveAttack", false)                                                               \
    X(uint32_t, m_ClickGroudCancelAutoAttacDuration, "ClickGroudCancelAutoAttacDuration", 0)                           \
    X(bool, m_ChiShaAlways, "ChiShaAlways", false)                                                                     \
    X(bool, m_AutoAttacCheckFlySkill, "AutoAttackCheckFlySkill", false)                                                \
    X(bool, m_UseRushBeforeAttack, "UseRushBeforeAttack", false)                                                       \
    X(int32_t, m_HightSelfMagicID, "HightSelfMagicID", 0)                                                              \
    X(bool, m_UsePreStoredSkill, "UsePreStoredSkill", false)                                                           \
    X(bool, m_SmartMove, "SmartMove", false)                                                                           \
    X(bool, m_MageTaoFirstUseSkill, "MageTaoFirstUseSkill", false)                                                     \
    X(bool, m_TouchTaskWndAutoAttack, "TouchTaskWndAutoAttack", true)                                                  \
    X(bool, m_ShowForbidSkillTip, "ShowForbidSkillTip", true)                                                          \
    X(bool, m_LongFireCheckSkillShape, "LongFireCheckSkillShape", false)                                               \
    X(bool, m_CounterAttackCheckAttackMode, "CounterAttackCheckAttackMode", false)                                     \
    X(bool, m_CounterAttackGrayName, "CounterAttackGrayName", false)                                                   \
    X(bool, m_ReturnIfTriggerCombox9, "ReturnIfTriggerComboxR", false)                                                 \
    X(bool, CHECKDRUG_AUTOATTC, "AutoAttcCheckDrug", false)

// Read whenever he comes onto a map.
#define PLAYER_SETTINGS_ON_MAP(X)                                                                                      \
    X(bool, m_AutoSkillLock, "AutoSkillLock", false)                                                                   \
    X(bool, SHOWMONSTERHEADERINFO, "ShowMonsterHeaderInfo", true)                                                      \
    X(float, m_MoveAttackSkillDistancePer, "MoveAttackSkillDistancePer", 0.8f)                                         \
    X(bool, SERVANTISMONSTER, "ServantIsMonster", false)                                                               \
    X(bool, m_UsePickItemInterval, "UsePickItemInterval", false)                                                       \
    X(int32_t, m_PickItemInterval, "PickItemInterval", 0)                                                              \
    X(bool, AUTOFIGHT_ISATTACPLAYER, "AutoFightIsAttacPlayer", false)

struct PlayerSettings {
#define SETTING(type, member, name, missing) type member = missing;
    PLAYER_SETTINGS_AT_START(SETTING)
    PLAYER_SETTINGS_ON_MAP(SETTING)
#undef SETTING

    void ReadAtStart();
    void ReadOnMap();
};

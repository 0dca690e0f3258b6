// Values of the whole process that start-up and login set.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

class GlobalConfig {
public:
    static inline float SkillSpeed = 0;
    static inline bool USE_SRC_FILE_IN_EDITOR = true;
    static inline bool USE_TEST_RESOUCE = false;
    static inline int32_t AgentID = 0;

    // Seconds. Runs on from the value that was set last.
    static uint32_t ServerTime();
    static void SetServerTime(uint32_t seconds);

    static bool IsUseSrcFileInEditor() { return false; }

private:
    static inline uint32_t m_ServerTime = 0;
    static inline double m_ServerStartTime = 0;
};

// How a device in the cloud plays by itself: the "GlobalVar" object of its configuration. What has no value leaves the
// game as it is.
struct GlobalVarConfig {
    bool IsAutoAttac = false;
    std::string CurrentMapKeyName;
    bool AllowAutoPickUpItem = false;
    bool PickUpAllItem = false;
    bool EnableCustomFilterMethods = false;
    bool DisallowRemoteAutoPick = false;
    bool NoPickUpWhenMonstersAround = false;
    int32_t CustomMonsterDistance = 0;
    std::string AutoBattleConfiguration;
    std::optional<std::string> UnAttackMonsterSet; // names with commas between them
    uint16_t MobilePracticeSkillID = 0;
    std::optional<std::vector<int32_t>> AutoUseSkillLinkID;
    std::optional<std::vector<int32_t>> ForbidSkills;
    std::optional<std::array<int32_t, 2>> ForbidUseNormalAttack; // role id, skill id
    int32_t AOEAroundCount = 0;
    uint16_t CounterAttackSkillLinkID = 0;
    int32_t CounterAttackType = 0;
    int32_t CurHeroState = 0;
    std::optional<std::array<int32_t, 2>> AutoAttackSearchPlayer; // flag, value
};

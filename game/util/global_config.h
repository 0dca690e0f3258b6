// Values of the whole process that start-up and login set.
#pragma once

#include <cstdint>
#include <set>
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

// How a device in the cloud plays by itself: the "GlobalVar" object of its configuration.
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
    std::vector<std::string> UnAttackMonsterSet;
    uint16_t MobilePracticeSkillID = 0;
    std::vector<int32_t> AutoUseSkillLinkID;
    std::set<int32_t> ForbidSkills;
    std::vector<int32_t> ForbidUseNormalAttack; // role id, skill id
    int32_t AOEAroundCount = 0;
    uint16_t CounterAttackSkillLinkID = 0;
    int32_t CounterAttackType = 0;
    int32_t CurHeroState = 0;
    std::vector<int32_t> AutoAttackSearchPlayer; // flag, value
    std::vector<uint16_t> AutoSkillList;
    std::vector<int32_t> FirstSkill;
};

// An item that a player got while in a map.
struct ItemInfo {
    std::string name;
    int64_t get_time = 0; // seconds since 1970
};

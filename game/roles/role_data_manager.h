// How roles look and behave differs between the game's editions: the scripts say it in their settings, which are read
// when the world is entered and whenever the scripts were loaded anew. Main thread only.
#pragma once

#include "game/base/door.h"
#include "game/base/owner.h"
#include "game/gui/gui_types.h"

#include "engine/core/values.h"

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

class Role;
class Player;

// type, member, value before the first reading, the scripts' name, value when they don't say it
#define ROLE_DATA_SETTINGS(X)                                                                                          \
    X(int32_t, FAMILYNAME_OFFSET, 0, "PlayerNameType", 0)                                                              \
    X(bool, SHOW_OTHERTLAKSTRING, false, "ShowOtherTalkString", true)                                                  \
    X(std::string, TITILE_FONTTYPE, {}, "TitleFontType", "system")                                                     \
    X(bool, SHOW_ACCOMPANYNAME, false, "ShowAccompanyName", false)                                                     \
    X(bool, SHOW_CAMPCOLOR, false, "UseCampColor", false)                                                              \
    X(uint16_t, MAN_BODYID, 8000, "ManBodyID", 8000)                                                                   \
    X(uint16_t, WOMEN_BODYID, 8500, "WomenBodyID", 8500)                                                               \
    X(bool, ONLY_USEWALK, false, "OnlyWalk", false)                                                                    \
    X(int32_t, TEXT_TITLE_OFFSETY, 0, "TEXT_TITLE_OFFSETY", 0)                                                         \
    X(int32_t, RED_PKDATA, 0, "RedPKData", 200)                                                                        \
    X(int32_t, YELLOW_PKDATA, 0, "YellowPKData", 100)                                                                  \
    X(int32_t, CUSTOM_TEXT_OFFSET, 0, "PlayerCustomTextPosOffset", 0)                                                  \
    X(bool, FIGHTONHORSE, false, "FightOnHorse", false)                                                                \
    X(bool, AlwaysShowMonsterHP, false, "AlwaysShowMonsterHP", false)                                                  \
    X(bool, USENODELAYITEM, false, "UseItemNoDelay", false)                                                            \
    X(int32_t, STALLNAMEOFFSET, 0, "StallNameOffset", 0)                                                               \
    X(bool, USE_MAGICWEAPONAVATAR, false, "UseMagicWeaponAvatar", false)                                               \
    X(std::string, NPC_FONTNAME, {}, "NpcFontName", "system")                                                          \
    X(std::string, ROLE_FONTNAME, {}, "RoleFontName", "ItemName")                                                      \
    X(int32_t, NPC_NAME_VOFFSET, 0, "NpcNameVOffset", 0)                                                               \
    X(int32_t, ARROW_MARK_OFFSET, 35, "RoleMarkYOffset", 35)                                                           \
    X(int32_t, AUTOUSESKILL_CLICKTICK, 0, "AutoUseSkillClickTick", 0)                                                  \
    X(int32_t, SELECT_CORPSE_TYPE, 0, "SelectCorpseType", 0)                                                           \
    X(bool, TOGGLE_OVERLAPPING_SELECTION, false, "ToggleOverlappingSelection", false)                                  \
    X(float, STEALTH_ALPHA, 0.6f, "StealthAlpha", 0.6f)                                                                \
    X(int32_t, HPTEXTOFFSETY, 0, "RoleHpTextOffsetY", 0)                                                               \
    X(int32_t, STALL_OPEN_TYPE, 0, "StallOpenType", 0)                                                                 \
    X(float, MoveActionSpeedRate, 0, "MoveActionSpeedRate", 0)                                                         \
    X(int32_t, BaseMoveActionSpeed, 200, "BaseMoveActionSpeed", 200)                                                   \
    X(bool, SwitchObjectAutoAttack, false, "SwitchObjectAutoAttack", false)                                            \
    X(int32_t, CounterAttackType, 0, "CounterAttackType", 0)                                                           \
    X(bool, CommonAttackSearchPlayer, false, "CommonAttackSearchPlayer", false)                                        \
    X(bool, EnableRushTrail, false, "EnableRushTrail", false)                                                          \
    X(bool, SeparateShowNameSetting, false, "SeparateShowNameSetting", false)                                          \
    X(bool, AutoMoveToSpell, false, "AutoMoveToSpell", false)                                                          \
    X(uint32_t, AttackTargetChaseInterval, 0, "AttackTargetChaseInterval", 0)                                          \
    X(float, SpellActionSpeed, 0, "SpellActionSpeed", 0)

struct RoleDataSettings {
#define SETTING(type, member, atStart, ...) type member = atStart;
    ROLE_DATA_SETTINGS(SETTING)
#undef SETTING
};

class RoleDataManager : public Singleton<RoleDataManager>, public RoleDataSettings {
public:
    // ---- Told by the scripts in another way, or by the servers

    std::string ROLE_HP_FONT = "system"; // else the one of names
    RDColor NPC_NAME_COLOR{255, 255, 255, 255};
    int32_t REDDRUG_SKILLID = 0, MULTIREDDRUG_SKILLID = 0; // of the potion's spell, for one and for many
    std::array<uint32_t, 4> m_QuestHeadImages{0, 1043400000, 1043200000, 1043300000}; // effects, by quest status
    struct VipIcon {
        uint32_t image = 0;
        RDPoint offset;
        float scale = 1;
    };
    std::vector<VipIcon> m_VipIcons;                 // of level 1 and so on
    Owned<Owner::Account, int32_t> rush_speed = 120; // milliseconds for a tile
    engine::Color TEAMCOLOR{0, 0, 0, 0};
    Owned<Owner::Role, std::vector<std::string>> m_ShowMarkRoleVec; // names of marked roles
    bool EnableSkillEffect = true, EnableHurtEffect = true;

    using Uniform = std::array<uint32_t, 9>;                           // a model for each part of an avatar
    std::array<Uniform, 5> UniformAvatarMale{}, UniformAvatarFemale{}; // by job
    Uniform UniformAvatarMonster{};

    // Whether fashion is worn over clothes and over the weapon: as the server says of the player and his hero, and in
    // the window that shows another player's equipment.
    struct FashionSwitches {
        bool clothes = false, weapon = false;
    };
    Owned<Owner::Role, FashionSwitches> m_OwnFashion, m_HeroFashion, m_ViewedFashion;
    // Of a target's bar with several layers: each layer's colour, and that of the part it loses.
    std::vector<std::pair<uint32_t, uint32_t>> m_MultiHPColors;
    std::array<engine::Color, 256> ROLE_BUFF_COLOR_SETTING; // of buffs, by the scripts; white at first

    static constexpr uint16_t GOLD_ITEM_TEMPLATEID = 65531; // and the next ones
    static constexpr int32_t ROLE_WALKSPEED = 440;          // milliseconds for a tile
    static constexpr int32_t OTHER_MOVE_DELAYTICK = -25;
    static constexpr uint16_t COMMON_ATTACK_SKILLID = 25;
    static constexpr int32_t DELAYTIME = 100;      // that every hit waits at least
    static constexpr int32_t ATTR_DELAYTIME = 600; // of health after a hit
    static constexpr int32_t SHIFT_MOTION_TIME = 500;
    static constexpr float MountOffsetY = 1;
    static constexpr const char *StallModelID_W = "0200100173", *StallModelID_M = "0200100174";
    static const std::array<engine::Color, 7> ROLE_BUFF_COLOR;
    static const std::array<engine::Color, 28> HAIRCOLR;

    RoleDataManager() { ROLE_BUFF_COLOR_SETTING.fill(engine::Color::White()); }

    // Reads all settings. One that can't be read is passed over.
    void ReadLuaSettings();
    static bool ClickGroundCanMove();

    uint16_t BareBody(bool isMan) const { return isMan ? MAN_BODYID : WOMEN_BODYID; }
    // Whether the model is a player's body.
    bool IsPlayerBody(uint32_t model) const { return model >= MAN_BODYID && model < MAN_BODYID + 1000u; }

    static bool IsRandomAction(int32_t action);
    static bool IsSkillAction(int32_t action);
    static bool IsHorseAction(int32_t action);
    static bool IsRoleBePhyAttac(int32_t skill); // its hits count as blows
    static bool IsHatID(uint32_t hairStyle);

    // Fixed places of critical hits' pictures and numbers; there are two.
    void SetFixedCriticalHitOffset(uint32_t index, RDPoint picture, RDPoint number);
    bool IsFixedCriticalHitOffset(uint32_t index) const;
    RDPoint GetFixedCriticalHitPicOffset(uint32_t index) const
    {
        return index < 2 ? m_CriticalHit[index][0] : RDPoint();
    }
    RDPoint GetFixedCriticalHitNumOffset(uint32_t index) const
    {
        return index < 2 ? m_CriticalHit[index][1] : RDPoint();
    }

    // The id of the movement for a part of an avatar (0 body, 1 hair), kept for all who ask again.
    const std::string& MotionId(int part, int gender, int action, int job, int random = 0);
    static uint64_t GetMotionKey(int32_t part, int32_t action, int32_t job, int32_t gender, int32_t random);

    // ---- Who may be attacked, by the player's attack mode

    bool canAttackTargetInCurrentMode(const Role* target) const;
    // The player whom the target belongs to, when he is in view, and his id.
    static const Player* getRoleOwner(const Role* target, uint64_t& owner);
    static bool isSameCamp(const Player* one, const Player* other);
    // What teams and families know.
    static inline Door<bool(uint64_t player)> IsInTeam{"whether someone is in the player's team"};
    static inline Door<bool(const std::string& family)> IsFamilyWarAlly{"which families are allies in a war"};

private:
    std::array<std::array<RDPoint, 2>, 2> m_CriticalHit{};
    std::unordered_map<uint64_t, std::string> m_CacheMotionIDList;
};
extern template class Singleton<RoleDataManager>;

// Fights, loots and roams for the player for as long as he lets it. Each frame is one step: whether it may act now,
// what lies on the ground, whom to fight and with what, and where to go when there is nobody.
//
// It never stands still for long without saying why in the log.
#pragma once

#include "game/base/owner.h"
#include "game/roles/role_manager.h"

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

class Monster;
class PlayerSelf;
class Role;
struct SkillDB;

// type, member, the scripts' name, value when they don't say it. Milliseconds and tiles.
#define ASSISTANT_SETTINGS(X)                                                                                          \
    X(bool, m_bAllowAutoBlueRed, "AllowAutoBlueRed", true)                                                             \
    X(bool, m_AutoDrugAllJob, "AutoDrugAllJob", false)                                                                 \
    X(uint32_t, m_RedBlueDrugInterval, "RedBlueDrugInterval", 8000)                                                    \
    X(bool, m_bUseAutoSearchMonsterRect, "UseAutoSearchMonsterRect", false)                                            \
    X(int32_t, m_AutoSearchMonsterRectWidth, "AutoSearchMonsterRectWidth", 1000)                                       \
    X(int32_t, m_AutoSearchMonsterRectHeight, "AutoSearchMonsterRectHeight", 1000)                                     \
    X(bool, m_MageTaoAutoUseSkill, "MageTaoAutoAttkUseSkill", false)                                                   \
    X(uint32_t, m_DelayCoefficient, "AutoAttackDelayCoefficient", 10)                                                  \
    X(int32_t, m_AOEAroundCount, "AOEAroundCount", 2)                                                                  \
    X(int32_t, m_SearchItemDistance, "AutoSearchItemDistance", 8)

struct AssistantSettings {
#define SETTING(type, member, name, missing) type member = missing;
    ASSISTANT_SETTINGS(SETTING)
#undef SETTING
};

class AssistantAI : public AssistantSettings {
public:
    explicit AssistantAI(PlayerSelf& self) : m_Self(self) {}

    void Begin(); // a role's stay
    void SetEnable(bool on);
    bool IsEnabled() const { return m_Enable; }
    void OnJumpMap(); // also told after a cut line: he hunts on where he was
    void Update();    // once a frame

    // Only so far about the place where it begins.
    void SetAutoAttackMonsterDetectionRange(int width, int height);

    // How near monsters may come to those who cast; scripts set it for all roles. 0 lets them come.
    static void SetAISafeDistance(bool on, int distance) { s_safeDistance = on ? distance : 0; }

    // The links of a job's skills that it may use, the best first, for one target or for many. Empty for the usual
    // ones.
    static std::vector<int>* SkillList(int job, bool forMany);

private:
    // ---- A step
    bool MayAct();
    bool IsAtLeisure() const;
    void Step();
    void CheckAutoAttacStatus();
    void AutoAttacMonster();
    bool AutoAttacPlayer(Role& player);
    void FightByClass(Role* target);
    bool StrikeWithWeapon(Role& target); // false where that is forbidden
    void Wait(const char* reason);       // stands still because of that
    bool SearchesAgain(int steps);
    Monster* FindMonster();
    void Choose(Role* role);
    bool HasMonsters() const;
    bool MayLoot() const;

    // ---- Ways
    bool DoPlayerAutoMove();     // to anywhere
    bool KeepsAway(Tile middle); // from monsters that have come too near
    const TileArea& Area();

    // ---- Skills
    std::span<const int> Links(bool forMany) const;
    uint16_t Best(std::span<const int> links, bool isReady) const;
    const SkillDB* Learned(int link) const;
    bool HasThingsFor(const SkillDB& skill) const;
    bool CanCast() const;
    void CastAt(Role& target);
    void Cast(Role& target, uint16_t skill);
    uint16_t PoisonFor(Role& target, uint16_t otherwise);
    bool Summons();
    bool HealsSelf();

    // ---- As the player has arranged it himself
    bool CustomAutoAttackMonster(Monster* monster);
    template <class Use>
    bool First(std::span<const int32_t> links, Use use);
    uint16_t CustomSkillFor(Monster& monster, bool& waits);

    PlayerSelf& m_Self;
    bool m_Enable = false;
    std::optional<TileArea> m_Area;                 // none until it is wanted
    std::string m_AreaMap;                          // where that is
    int m_SearchTimer = 0;                          // steps until monsters are looked for again
    bool m_AutoMoveStart = false;                   // it keeps away in each other step only
    std::optional<uint32_t> m_LastAutoUseSkillTick; // game clock
    const char* m_Reason = "";
    uint32_t m_StillSince = 0; // game clock
    Tile m_StillAt = Tile::invalid;

    static inline Owned<Owner::Role, std::optional<int>> s_safeDistance;
    int m_safeDistance = 1;
    static inline Owned<Owner::Role, std::optional<uint32_t>> LAST_USE_DRUGTICK, LAST_USE_AOETICK; // game clock
};

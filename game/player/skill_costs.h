// What stands between the player and a skill: what it costs, the talisman or poison that it uses up, and maps and
// scripts that forbid it.
#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <vector>

class PlayerSelf;
struct ItemDB;
struct SkillDB;

class SkillCosts {
public:
    explicit SkillCosts(PlayerSelf& self) : m_Self(self) {}

    // Only missing health and mana refuse; whatever else is short is told. `tells` says it to the player.
    bool CheckCostEnough(const SkillDB& skill, bool tells) const;
    bool CheckMPEnough(const SkillDB& skill) const;
    bool CheckEnough(uint16_t skill) const; // mana, and allowed here
    bool CheckSkillCanEnableAndCostEnough(uint16_t skill) const;
    static void DoNeedMP();

    // ---- Talismans (juju_juju) and poisons (juju_poison)

    bool HasJuJu(uint8_t kind) const;
    int GetJuJuCount(uint8_t kind, uint16_t skill) const; // with uses enough for it
    // The right one is worn, or put on from the bag now.
    bool CheckJuJuOnRole(const SkillDB& skill, bool tells);
    // Poisons that take turns need another one than the last.
    bool CheckHasDrugJujuWhenAutoBlueRed() const;
    int m_LastDrugTemplateID = 0; // the poison put on last

    // ---- Where it may not be used

    bool SkillForbidInCurMap(uint16_t skill, bool tells = true) const;
    void SetForbidSkill(uint16_t skill, bool forbid);
    std::string GetForbidSkills() const; // "1,2"
    // What belongs to one role goes with it.
    void Reset();
    bool m_AllowAutoBlueRed = true;

private:
    struct Worn {
        uint64_t guid;
        const ItemDB* row;
        uint16_t uses;
    };
    struct Forbidden {
        std::vector<int> types;
        std::vector<std::string> names;
    };
    std::vector<Worn> Things(uint8_t kind, bool worn) const;
    bool PutOn(const Worn& thing);
    bool IsForbidden(const SkillDB& skill) const;

    PlayerSelf& m_Self;
    mutable std::map<std::string, Forbidden> m_SkillForbidMap; // by map, as the table had it first
    std::set<int> m_ForbidSkills;
    static inline uint32_t LASTHINTTICK = 0;
};

// What the player's role does by itself in a fight: the switch that hands the fight to the assistant, skills that fire
// on their own, and the warrior's strikes that are switched on and off.
#pragma once

#include "game/base/door.h"
#include "game/base/owner.h"
#include "game/player/skill_links.h"

#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

class Aim;
class PlayerSelf;
class Role;

// The pace of one skill that fires by itself.
struct AutoSkillData {
    int Interval = 0;              // milliseconds
    std::optional<uint32_t> Timer; // game clock of the last time
};

class AutoFight {
public:
    explicit AutoFight(PlayerSelf& self) : m_Self(self) {}

    // ---- The fight without the player

    // With `delay` it begins after half a second. On cloud devices only where their owner wants it.
    void SetAutoAttac(bool on, bool delay = false);
    bool IsAutoAttac() const { return m_IsAutoAttac; }
    void SendAutoAttacStatus(bool on);
    void OnAppear(); // on another map it ends
    // The skill bars show whether it is on.
    static inline Door<void()> ChangeSkillPrepareState{"the skill bar's marks"};

    // ---- The server's switches

    static inline Owned<Owner::Account, bool> m_WarriorAutoSkill;    // the thrust from two tiles away
    static inline Owned<Owner::Account, bool> m_IsAutoPlay;          // quests go on by themselves
    static inline Owned<Owner::Account, int> m_AutoPlayWaitInterval; // milliseconds before the next

    // ---- Skills that fire by themselves

    // Refuses silently.
    bool AutoUseSkill(uint16_t skill, bool atOwnPlace = false, Role* target = nullptr);
    // Before each strike at that role, or at the attack object.
    bool AutoUseKaiTianSkill(Role* target = nullptr);
    const std::vector<int>& AutoSkillLinks() const { return m_AutoUseSkillLinkID; }
    void AddAutoSkillLinkID(int link);
    void DelAutoSkillLinkID(int link) { std::erase(m_AutoUseSkillLinkID, link); }
    // Whenever they can.
    void AddAutoSkill(uint16_t skill) { m_AutoSkillList.try_emplace(skill); }
    void RemoveAutoSkill(uint16_t skill) { m_AutoSkillList.erase(skill); }
    void AddAutoSkillInterval(uint16_t skill, int interval);
    // The last of the lock-on skills that was used goes on at whom the player has chosen.
    uint16_t AutoLockSkillId = 0;
    bool AutoLockSkillEnable = false;
    void OnSkillWanted(uint16_t skill);
    bool HealsOnlySelf() const;

    // ---- Strikes that are switched

    std::array<uint8_t, SwitchCount> m_SkillSwitch{};
    void UpdataSwitchSkillStatus(); // as the learned skills have them
    void SetSwitchSkillState(int index, uint8_t on);

    // Heart strikes that the server has granted: one at most.
    int GongShaCount() const { return m_GongShaCount; }
    void AddGongShaCount() { m_GongShaCount = 1; }
    void SubGongShaCount() { m_GongShaCount = 0; }

    // ---- The thrust from two tiles away

    bool GetWarriorAutoSkillEnable() const;
    bool GetWarriorAutoSkill() const;
    bool CheckWarriorMoveSkill(); // where a step ends: true when he strikes from there
    bool CheckSmartCiSha(Role& target);

    // ---- Questions about the surroundings

    bool AroundHasMonster(int distance) const;
    int AroundSpaceGridCount(int distance) const;
    bool CheckCostEnoughForAnySkill(); // a caster's spells can be paid again

    void UpdateStart(); // once a frame
    void KeepUp();      // shields, curses and charges, as the battle settings want them
    void Update();
    void Reset(); // another role

private:
    bool MayStartHere() const;
    const struct SkillDB* Thrust() const;
    bool DoPlayCiShaMove(int x, int z);
    void FireTimedSkills();

    PlayerSelf& m_Self;
    bool m_IsAutoAttac = false;
    std::optional<uint32_t> m_DelayAttack; // game clock of the wish
    std::string m_CurMapKeyNameWhenSetAutoAttac;
    std::map<uint16_t, std::optional<AutoSkillData>> m_AutoSkillList;
    std::vector<int> m_AutoUseSkillLinkID;
    int m_GongShaCount = 0;
    std::optional<uint32_t> m_LastUseFireTick; // game clock
};

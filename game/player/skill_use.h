// The one road from the wish to use a skill to a request: every bar, key, tap, strike and automatic use ends here. A
// skill may have to wait: for the end of a walk, of a blow, or of the skill before it.
#pragma once

#include "game/player/aim.h"

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

class PlayerSelf;
class Role;
struct SkillDB;
namespace protocol {
struct SpellGrid;
}

// What the player didn't order himself is refused without a word.
enum class OrderedBy { Player, Itself };

class SkillUse {
public:
    explicit SkillUse(PlayerSelf& self) : m_Self(self) {}

    // True only when a request went out at once. Without a target it is for whom the player has chosen. The level that
    // he has learned takes the place of another one.
    bool UseSkill(uint16_t skill, bool atOwnPlace = false, Role* target = nullptr, OrderedBy by = OrderedBy::Player);
    bool UseLink(uint16_t link, bool atOwnPlace = false, Role* target = nullptr, OrderedBy by = OrderedBy::Itself);
    bool CheckSkillInCD(uint16_t skill); // also while an answer is awaited

    // ---- Skills that wait

    bool HasMoveEndSpell() const { return m_MoveEndSpellSkill.skill != 0; }
    void UseMoveEndSpell();
    void ForgetMoveEndSpell() { m_MoveEndSpellSkill = {}; }
    bool HasAttackEndSpell() const { return m_AttackEndSpellSkill.skill != 0; }
    void UseAttackEndSpell();
    bool UseCacheSpell(); // false without one
    // The server gives the sign for some: until then he stands ready.
    bool IsReadyToSpell() const { return m_ReadyToSpellSkill.skill != 0; }

    // ---- The walk into range

    bool WalksIntoRange() const { return m_MoveAttackSkillID != 0; }
    // True when he stood still for it: the skill follows after a moment.
    bool OnWalkEnds();
    void CancelSkillMoveAttack();

    // ---- What the server says

    void OnRoleSpellAck(uint16_t skill, bool isRefused);
    void RefreshTarget(std::span<const uint64_t> targets); // of the skill that waits for the sign
    void SetPlayerRestData(uint32_t milliseconds);
    void OnSkillNtf(const SkillDB& skill);      // he stops for it
    static bool IsByItem(const SkillDB& skill); // the server casts these for him

    // ---- Time that must pass

    bool IsStiff() const;
    void SetUseSkillRestTime(uint32_t milliseconds);
    bool IsWaitRush() const { return m_IsWaitRush; }
    void EndRush() { m_IsWaitRush = false; }
    bool HasRushedWithin(uint32_t milliseconds) const;

    // ---- A blow of the attack: it leaves at the pace of the steps

    void SendAttacObj2Sever(const Aim& target, int attackType, uint16_t chargedLink = 0);

    void Update(); // once a frame
    void Reset();  // what was under way is void

    // At whom the skill under way is aimed.
    Aim m_SkillAttacRole;

    // A spell at a tile of the client's. False while the map is loaded: nothing went out then.
    bool SendSpellGridReq(const protocol::SpellGrid& request);
    void SpellOnRole(uint16_t skill, uint64_t role, uint16_t link);

private:
    struct Parked {
        uint16_t skill = 0; // 0 is none
        Aim target;
        OrderedBy by = OrderedBy::Player;
    };

    bool MayUse(const SkillDB& skill, OrderedBy by) const;
    void Flip(const SkillDB& skill);
    Aim ChooseTarget(const SkillDB& skill, Role* target, bool atOwnPlace) const;
    void Use(Parked& parked);
    bool CheckCanUseSkill(const SkillDB& skill, OrderedBy by);
    bool DOUseSkill(const SkillDB& skill, OrderedBy by);
    bool Rush(const SkillDB& skill);
    bool SpellAtTarget(const SkillDB& skill);
    bool SpellAtPlace(const SkillDB& skill);
    std::optional<::Tile> PlaceOf(const SkillDB& skill, bool onGrid);
    void SpellOnGrid(const SkillDB& skill, ::Tile tile, uint64_t target);
    bool CheckSkillMoveAttack(const SkillDB& skill, bool notMove);
    void OnSendSkillReq(const SkillDB* skill);
    void AwaitAnswer(uint16_t skill);
    void UseDelaySkill();
    void Tell(int text, OrderedBy by) const;

    PlayerSelf& m_Self;
    Parked m_MoveEndSpellSkill, m_AttackEndSpellSkill, m_CacheSpellSkill;
    struct {
        uint16_t skill = 0;
        ::Tile tile = ::Tile::invalid;
        std::vector<uint64_t> targets;
    } m_ReadyToSpellSkill;

    uint16_t m_MoveAttackSkillID = 0;
    bool m_MoveAttackFlag = false;                 // on the way
    std::optional<uint32_t> m_MoveAttackSkillTick; // when he arrived
    OrderedBy m_MoveAttackBy = OrderedBy::Player;

    struct Rest {
        uint32_t start = 0, time = 0; // milliseconds
    } m_UseSkillRestTime;
    std::optional<uint32_t> m_WaitSpellAckTick, m_LastUseSkillTimeCL, m_UseRushStartTime;
    uint16_t m_WaitSpellAckSkillID = 0;
    bool m_IsWaitRush = false;
};

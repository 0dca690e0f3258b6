// Whether a skill or a blow reaches someone from where the player stands.
#pragma once

#include "game/player/aim.h"

#include <cstdint>
#include <unordered_map>
#include <vector>

class PlayerSelf;
struct SkillDB;

// Which tiles a skill covers, as steps from the caster.
namespace SkillShapes {
bool Line(::Tile way, int length);
bool Rect(::Tile from, ::Tile to, uint16_t halfWidth, uint16_t halfHeight);
// Rows in front of him, towards `way`; slanted ones widen like a wedge.
bool FrontRect(::Tile way, int rows, int side);
// 0 to 7, clockwise from -z. Another order than that of the facings.
int GetAttackDir(::Tile way);
} // namespace SkillShapes

class SkillReach {
public:
    explicit SkillReach(PlayerSelf& self) : m_Self(self) {}
    void Reset() { m_CustomSkillRange.clear(); }

    // By the skill's shape; the newer test takes the casting distance for shapes around the target.
    bool TestSkillAttacLength(Role* target, const SkillDB& skill) const;
    bool TestSkillAttacLengthNew(Role* target, const SkillDB& skill) const;
    // Within so many tiles; with `line` only straight or slanting.
    bool InAttacLength(const Aim& target, int length, bool line = false) const;
    bool InSkillAttacLength(const Aim& target, uint16_t skill) const; // by its casting distance
    int GetAttackLength() const;                                      // of a blow: 1, or 2 with the thrust
    // Nothing between him and the target stops the skill's bullets.
    bool CheckFlySkillEnable(uint16_t skill, Role* target) const;

private:
    bool Test(Role* target, const SkillDB& skill, bool isNew) const;
    // The scripts know the tiles of some skills.
    bool IsInScriptRange(::Tile way, uint16_t skill) const;

    PlayerSelf& m_Self;
    mutable std::unordered_map<uint16_t, std::vector<::Tile>> m_CustomSkillRange;
};

// How long the skills of one role still rest. Skills of a chain rest together: whoever uses one lets the others wait
// too, for the chain's own time. Milliseconds of the game's clock.
#pragma once

#include "game/base/owner.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <span>
#include <unordered_map>
#include <vector>

struct SkillDB;

class SkillCoolDowns {
public:
    struct Rest {
        uint32_t start, length;
    };
    // None when it never rested.
    std::optional<Rest> Get(uint16_t skill) const;
    // A time that the server set for one rest is over with it.
    bool IsResting(uint16_t skill);

    // `faster` is the role's spell speed in percent, `learned` are its skills.
    void Begin(uint16_t skill, int64_t faster, std::span<const uint16_t> learned);
    // The skill was refused: it and those that only rested with it can be used at once.
    void Clear(uint16_t skill, int64_t faster, std::span<const uint16_t> learned);
    // So much is left of a rest that began elsewhere.
    void Init(uint16_t skill, int64_t faster, uint32_t left);

    static uint32_t Length(const SkillDB& skill, int64_t faster);
    static uint32_t ChainLength(const SkillDB& skill, int64_t faster);

    // Times that the server sets in place of the table's: for the next rest, and for good. For player and hero alike.
    static void SetNext(uint16_t skill, uint32_t length); // an earlier one that still waits wins
    static void SetLasting(uint16_t skill, uint32_t length) { s_lasting[skill] = length; }
    static void ForgetLasting() { s_lasting.clear(); }
    static std::optional<uint32_t> GetLasting(uint16_t skill);

private:
    void Start(const SkillDB& skill, int64_t faster, std::span<const uint16_t> learned, uint32_t from);

    std::unordered_map<uint16_t, Rest> m_rests;
    static inline Owned<Owner::Role, std::unordered_map<uint16_t, uint32_t>> s_next, s_lasting;
};

#include "sample/server/blows.h"

#include "engine/core/random.h"
#include "game/data/creature_tables.h"
#include "game/data/skill_tables.h"

#include <algorithm>

namespace sample {

using engine::Random;

int Blows::LandsAfter(uint16_t skill)
{
    constexpr int kBlow = 600, kBolt = 900, kArm = 2; // the last one in tiles
    const SkillDB* const row = SkillDBMgr::Instance().Get(skill);
    return row && row->MaxCastDistance > kArm ? kBolt : kBlow;
}

bool Blows::Misses(int accuracy, int dodge)
{
    constexpr int kEach = 3, kMost = 60; // percent
    return Random::Int(1, 100) <= std::clamp(kEach * (dodge - accuracy), 0, kMost);
}

int Blows::Through(int damage, std::pair<int, int> armour)
{
    return damage == 0 ? 0 : std::max(damage - Roll(armour), 1);
}

int Blows::Outmatches(const MonsterDB& creature, int level)
{
    constexpr int kWithinReach = 4; // levels
    return std::max(int(creature.Level) - level - kWithinReach, 1);
}

int Blows::Roll(std::pair<int, int> range)
{
    return Random::Int(range.first, std::max(range.first, range.second));
}

} // namespace sample

#include "game/models/animation_type.h"

#include <fmt/format.h>

#include <array>
#include <cctype>
#include <map>

namespace {

constexpr std::array<std::string_view, AVATARACTION_HORSE_MAX> kNames = {"Stand",      "Walk",
                                                                         "Run",        "Hurt",
                                                                         "Die",        "AttackIdle",
                                                                         "Attack",     "Cast",
                                                                         "Critical",   "Dig",
                                                                         "CastII",     "Stand2",
                                                                         "",           "",
                                                                         "",           "",
                                                                         "",           "",
                                                                         "",           "",
                                                                         "HorseStand", "HorseWalk",
                                                                         "HorseRun",   "HorseHurt",
                                                                         "HorseDie",   "HorseAttackIdle",
                                                                         "HorseAttack"};

constexpr std::array<std::string_view, 14> kSpecialNames = {
    "PreviewPos", "Repel",       "Morph",       "Dig",        "Gather",    "Stand0",     "Walk0",
    "Run0",       "PreviewPos0", "HorseStand0", "HorseWalk0", "HorseRun0", "HorseRepel", "ShiftFoward"};

ACTION FindType(std::string_view name)
{
    for (size_t action = kNames.size(); action-- > 0;)
        if (!kNames[action].empty() && name.ends_with(kNames[action]))
            return ACTION(action);
    constexpr std::string_view kSkill = "Skill_";
    const size_t at = name.find(kSkill);
    if (at == std::string_view::npos || name.size() < at + kSkill.size() + 2)
        return AVATARACTION_NUM;
    const char tens = name[at + kSkill.size()], ones = name[at + kSkill.size() + 1];
    if (!std::isdigit(uint8_t(tens)) || !std::isdigit(uint8_t(ones)))
        return AVATARACTION_NUM;
    return ACTION(AVATARACTION_SKILL_01 - 1 + (tens - '0') * 10 + ones - '0');
}

} // namespace

std::string AnimationType::GetName(int action)
{
    if (action >= 0 && action < int(kNames.size()))
        return std::string(kNames[size_t(action)]);
    if (action >= AVATARACTION_EQUIP && action <= AVATARACTION_SHIFTFOWARD)
        return std::string(kSpecialNames[size_t(action - AVATARACTION_EQUIP)]);
    if (action >= AVATARACTION_SKILL_01 && action <= AVATARACTION_SKILL_09)
        return fmt::format("Skill_{:02}", action - AVATARACTION_SKILL_01 + 1);
    if (action >= AVATARACTION_HORSESKILL_01 && action <= AVATARACTION_HORSESKILL_07)
        return fmt::format("HorseSkill_{:02}", action - AVATARACTION_HORSESKILL_01 + 1);
    return {};
}

ACTION AnimationType::GetType(std::string_view name)
{
    static std::map<std::string, ACTION, std::less<>> aniTypeDict;
    const auto known = aniTypeDict.find(name);
    return known != aniTypeDict.end() ? known->second : aniTypeDict.emplace(name, FindType(name)).first->second;
}

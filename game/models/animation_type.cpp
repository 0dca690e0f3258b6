#include "game/models/animation_type.h"

#include <fmt/format.h>

#include <array>
#include <cctype>
#include <map>

namespace {

constexpr std::array<std::string_view, AVATARACTION_HORSE_MAX> Names = {"Stand",      "Walk",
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

constexpr std::array<std::string_view, 14> SpecialNames = {
    "PreviewPos", "Repel",       "Morph",       "Dig",        "Gather",    "Stand0",     "Walk0",
    "Run0",       "PreviewPos0", "HorseStand0", "HorseWalk0", "HorseRun0", "HorseRepel", "ShiftFoward"};

ACTION FindType(std::string_view name)
{
    for (size_t action = Names.size(); action-- > 0;)
        if (!Names[action].empty() && name.ends_with(Names[action]))
            return ACTION(action);
    constexpr std::string_view Skill = "Skill_";
    const size_t at = name.find(Skill);
    if (at == std::string_view::npos || name.size() < at + Skill.size() + 2)
        return AVATARACTION_NUM;
    const char tens = name[at + Skill.size()], ones = name[at + Skill.size() + 1];
    if (!std::isdigit(uint8_t(tens)) || !std::isdigit(uint8_t(ones)))
        return AVATARACTION_NUM;
    return ACTION(AVATARACTION_SKILL_01 - 1 + (tens - '0') * 10 + ones - '0');
}

} // namespace

std::string AnimationType::GetName(int action)
{
    if (action >= 0 && action < int(Names.size()))
        return std::string(Names[size_t(action)]);
    if (action >= AVATARACTION_EQUIP && action <= AVATARACTION_SHIFTFOWARD)
        return std::string(SpecialNames[size_t(action - AVATARACTION_EQUIP)]);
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

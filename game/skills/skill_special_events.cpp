/*
 * Looks the name up in a small fixed table and runs the function beside it; without a match
 * nothing runs and nothing is reported.
 */
#include "game/skills/skill_special_events.h"

#include "game/base/debug.h"

#include <utility>

void SkillSpecialEventFacade::HandleSkillSpeicalEvent(std::string_view name, SkillPlayer& skill)
{
    constexpr std::pair<std::string_view, void (*)(SkillPlayer&)> kEvents[] = {
        {"Test", [](SkillPlayer&) { CDebug::Log("Test!!!!"); }},
        {"BlackDragon", [](SkillPlayer&) {}},
    };
    for (const auto& [known, run] : kEvents)
        if (known == name)
            run(skill);
}

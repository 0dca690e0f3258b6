// What skills do by code: their timelines name it.
#pragma once

#include <string_view>

class SkillPlayer;

class SkillSpecialEventFacade {
public:
    // An unknown name does nothing.
    static void HandleSkillSpeicalEvent(std::string_view name, SkillPlayer& skill);
};

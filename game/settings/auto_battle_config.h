// How a role fights by itself where the server lets players choose: which kinds of skills it uses for what, and when.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

class CustomAutoBattleConfiguration {
public:
    using Skills = std::array<int32_t, 3>; // kinds, the preferred first; 0 for none

    int32_t stuck_times = 0; // how often the role is held up before it uses these; 0: never
    int32_t stuck_current_times = 0;
    Skills move_skills{};
    int32_t restore_hp_warn = 0;  // percent; 0: never
    int32_t restore_interval = 0; // milliseconds
    uint32_t restore_current_tick = 0;
    Skills restore_skills{};
    Skills buff_skills{};
    Skills summon_skills{};
    Skills drug_skills{};        // weaken the target
    int32_t aoe_monster_num = 2; // around the target
    Skills aoe_skills{};
    Skills normal_skills{};

    static CustomAutoBattleConfiguration& Own(); // of the role that plays
    // From the role's file; on a cloud device what the player chose on his phone comes before it.
    static void LoadOwn();

    // With `update` what the text doesn't have stays, else it becomes as at the start. False for a text that is no
    // JSON; nothing changes then, nor for an empty one.
    bool fromJson(std::string_view text, bool update);
    std::string toJson() const;

    // The file of the role that plays.
    void fromFile();
    void toFile() const;
};

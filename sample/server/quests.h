// The quests of the sample town: who gives them, how far a role is, and what it gets.
#pragma once

#include "game/protocol/quest_messages.h"
#include "sample/server/game_server.h"

#include <string_view>
#include <vector>

namespace sample {

struct Quests {
    // What the person has for the role: 1 can be handed in, 2 can be taken, 3 is under way.
    static std::vector<protocol::QUEST_STATE_ITEM> Of(Client& client, std::string_view person);
    // The role has talked to a person, or killed one of that kind.
    static void Met(Client& client, std::string_view person);
    static void Killed(Client& client, uint16_t monster);

    // What some quests teach. Whoever has done it once needn't do it again.
    enum Lesson : uint16_t {
        Refining = 1,
        Points,
        Campaign,
        Market,
        Family,
        Riding,
        Companion,
        Stall,
        Identifying,
        Honing
    };
    static void Learned(Client& client, Lesson lesson);
};

} // namespace sample

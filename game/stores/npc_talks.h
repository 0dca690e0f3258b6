// What people say to the player, on its way from the servers to the window that shows it.
#pragma once

#include "game/base/door.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

struct NpcDB;
struct RichEditScripData;

struct NpcTalks {
    // A quest that the person has something to do with.
    struct Quest {
        std::string info; // its title
        uint16_t id;
        uint8_t state; // 1 can be handed in, 2 can be taken, 3 is under way
        bool operator==(const Quest&) const = default;
    };
    struct Talk {
        int width = 0, height = 0; // of the classic window; 0 is its usual size
        uint64_t npcGuid = 0;      // 0 when nobody in particular speaks
        std::string text;
        std::vector<Quest> quests;
        bool operator==(const Talk&) const = default;
    };
    // Into the one window. False when it can't be opened.
    static inline Door<bool(const Talk& talk)> Show{"the window of talk with people"};
    // Of a quest to take or to hand in, in its own window.
    static inline Door<void(const Quest& quest, uint64_t npcGuid)> ShowQuest{"the window of a person's quest"};

    // What stands over everyone of that row: 2 has a quest to give.
    static inline Door<void(uint16_t npc, int state)> SetQuestMark{"marks of quests over people"};
    // The nearest of that row becomes the one whom the player means.
    static inline Door<void(uint16_t npc)> Select{"choosing a person for the player"};

    // The row of the person in sight; none when it isn't there.
    static inline Door<const NpcDB*(uint64_t guid)> RowOf{"people in the world"};
    // The key name of the person that a link of a rich text leads to; empty for nobody.
    static std::string PersonOf(const RichEditScripData& link);
    static std::string PersonOf(std::string_view link);
    // As if the player had pressed that link.
    static inline Door<void(const std::string& link)> GoTo{"walking to the person of the next quest"};
    // "1#KEYNAME" or "2#MAP#X#Y", as the server's form has it.
    static inline Door<void(const std::string& form)> GoByForm{"walking where the server says"};

    // The player is alive, and still stands with the person that he talked to.
    static inline Door<bool()> CheckShowNPCWndForm{"how far the player is from the person he talks to"};
};

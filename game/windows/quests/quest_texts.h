// What the windows of quests write: goals with their counters, links to people, and rewards. All texts have the codes
// of rich texts.
#pragma once

#include "game/gui/item_gui_data.h"
#include "game/stores/quest_data.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

enum QUEST_OPERATION_TYPE : int { eDEFAULT, eACCEPT_TASK, eUNDELIVERABLE_TASK, eDELIVERABLE_TASK };

// A quest as a window shows it.
struct QuestInfo {
    std::string name, description;
    std::string fromNPC, toNPC, nextFromNPC; // links; empty for nobody
    std::vector<std::string> goals;          // lines, each with its line feed
    // Numbers; empty where there is none.
    std::string exp, ingot, bindIngot, integral, coins, bindGold;
    std::vector<ItemGUILook> rewards, choices; // of the second kind the player takes one

    // For the step of the talk. An unknown one has no description.
    QuestInfo(const QuestHolder& quest, QUEST_OPERATION_TYPE step);
};

struct QuestTexts {
    struct Look {
        std::string_view person, place, counter; // codes of colours
        std::string_view afterCounter;
    };
    static constexpr Look kOnScreen{"#COLORCOLOR_GREENG#", "#COLORCOLOR_GOLD2#", "#COLORCOLOR_GREENG#", " "};
    static constexpr Look kInList{"#COLORCOLOR_WHITE#", "#COLORCOLOR_WHITE#", "#COLORCOLOR_RED#", ""};
    // "收集蛾粉 (1/2)", in one line: links in it know their quest.
    static std::string Trace(std::string_view text, const QuestTraceData& trace, const Look& look = kOnScreen);
    // Line by line, done ones marked. Without a trace nothing is counted yet.
    static std::vector<std::string> Goals(const QuestHolder& quest, const QuestTraceData* trace);
    // What the first link that leads to a goal not reached yet says. Empty when the quest isn't under way, or is ready.
    static std::string NextStop(uint32_t quest);
    // To who has that key name and a place in the world, for that quest.
    static std::string LinkTo(const std::string& keyName, int quest);
};

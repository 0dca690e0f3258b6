// The player's quests: those under way with their goals, those that he may take now, and where the next one leads him.
//
// Windows look whether Version() has changed, and show everything anew then. Main thread only.
#pragma once

#include "game/base/owner.h"
#include "game/data/quest_template.h"
#include "game/protocol/quest_messages.h"

#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

// The numbers of the goals that the servers count; in their order a text names them.
enum quest_goal : int {
    quest_goal_null,
    quest_goal_group_hunting,
    quest_goal_hunting,
    quest_goal_huntlevel,
    quest_goal_group_item,
    quest_goal_item,
    quest_goal_apply_item,
    quest_goal_npc,
};

// What the trace says of one quest.
struct QuestTraceData {
    uint32_t QuestID = 0;
    std::string QuestName;
    std::vector<protocol::QUEST_HUNTING_INFO> GroupHuntings, Huntings;
    std::vector<protocol::QUEST_HUNTLEVEL_INFO> HuntLevels;
    std::vector<protocol::QUEST_ITEM_INFO> GroupItems, CollectItems, ApplyItems;
    std::vector<protocol::QUEST_NPC_INFO> NpcInfo;
    bool IsCanAcceptedType = false; // it can be taken, and isn't yet
};

enum QuestNextAutoMoveType : int {
    NEXT_AUTO_FIND_ROUTE,
    NEXT_AUTO_ACCEPT_QUEST,
    NEXT_AUTO_OPEN_QUEST,
    NEXT_NO_AUTO_MOVE,
};
struct QuestNextAutoMoveData {
    uint32_t NextQuestID = 0;
    std::string NextNPC; // a link of rich texts
    QuestNextAutoMoveType AutoMoveType = NEXT_NO_AUTO_MOVE;
};

class QuestData : public OwnedStore<QuestData, Owner::Role> {
public:
    // ---- What the servers say

    void Add(const protocol::QuestAddNtf& quest);
    void Update(const protocol::QuestUpdateNtf& counter); // of a goal
    void OnQuestReady(uint16_t quest);
    void Remove(uint16_t quest); // handed in, or dropped
    void SetAcceptable(const std::vector<uint16_t>& quests);
    void Forget();

    // ---- What there is. Quests of the main story come first.

    const std::vector<const QuestHolder*>& GetQuestData() const { return m_QuestList; }
    const std::vector<QuestTraceData>& GetQuestTraceData() const { return m_QuestTraceTextList; }
    const std::vector<QuestTraceData>& GetCanAcceptQuestTraceData() const { return m_CanAcceptQuestTraceTextList; }
    const std::vector<uint16_t>& GetEnableAcceptQuestList() const { return m_EnableAcceptQuestList; }
    const QuestTraceData* FindTrace(uint32_t quest) const; // of one under way
    bool IsQuestAcceptable(uint32_t quest) const;
    bool IsQuestReady(uint32_t quest) const { return m_ReadyQuest.contains(uint16_t(quest)); }
    uint32_t Version() const { return m_version; }
    void Changed() { ++m_version; } // how they are shown

    QuestNextAutoMoveData m_NextAutoMoveData;
    void ClearNextAutoMoveData() { m_NextAutoMoveData = {}; }
    // The quest that the player follows in the trace, and the one after it.
    uint32_t m_TaskWindowQuestID = 0, m_TaskWindowNextQuestID = 0;

private:
    std::vector<const QuestHolder*> m_QuestList;
    std::vector<uint16_t> m_EnableAcceptQuestList;
    std::vector<QuestTraceData> m_QuestTraceTextList, m_CanAcceptQuestTraceTextList;
    std::set<uint16_t> m_ReadyQuest;
    uint32_t m_version = 0;
};

// "#MONSTER2#" in a quest's texts: the counter of a goal, by its place among those of its kind.
struct QuestGoalTag {
    quest_goal kind;
    int index;
    size_t length; // with its marks
};
std::optional<QuestGoalTag> ReadQuestGoalTag(std::string_view text);

#include "game/stores/quest_data.h"

#include "game/util/values/utility.h"

#include <algorithm>

using namespace protocol;

namespace {

bool IsMain(uint32_t quest)
{
    return QuestTemplate::Instance().Get_config(int(quest)).type == quest_type_main;
}

template <class List, class Entry>
void Insert(List& list, Entry entry, bool isMain)
{
    list.insert(isMain ? list.begin() : list.end(), std::move(entry));
}

void EraseTrace(std::vector<QuestTraceData>& list, uint32_t quest)
{
    std::erase_if(list, [&](const QuestTraceData& trace) { return trace.QuestID == quest; });
}

template <class List>
void SetCount(List& goals, int index, int32_t value)
{
    if (index >= 0 && size_t(index) < goals.size())
        goals[size_t(index)].count = u16(value);
}

} // namespace

void QuestData::Add(const QuestAddNtf& quest)
{
    ++m_version;
    const QuestHolder& row = QuestTemplate::Instance().Get_config(quest.quest_id);
    const auto known = std::ranges::find(m_QuestList, quest.quest_id, &QuestHolder::id);
    if (known != m_QuestList.end())
        *known = &row;
    else if (row.id != 0)
        Insert(m_QuestList, &row, row.type == quest_type_main);
    std::erase(m_EnableAcceptQuestList, quest.quest_id);
    EraseTrace(m_CanAcceptQuestTraceTextList, quest.quest_id);
    if (FindTrace(quest.quest_id))
        return; // it goes on counting
    QuestTraceData trace;
    trace.QuestID = quest.quest_id;
    trace.QuestName = quest.quest_name;
    trace.GroupHuntings = quest.group_huntings;
    trace.Huntings = quest.huntings;
    trace.HuntLevels = quest.huntlevels;
    trace.GroupItems = quest.group_items;
    trace.CollectItems = quest.collect_items;
    trace.ApplyItems = quest.apply_items;
    trace.NpcInfo = quest.npcs;
    Insert(m_QuestTraceTextList, std::move(trace), row.type == quest_type_main);
}

void QuestData::Update(const QuestUpdateNtf& counter)
{
    const auto trace = std::ranges::find(m_QuestTraceTextList, counter.quest_id, &QuestTraceData::QuestID);
    if (trace == m_QuestTraceTextList.end())
        return;
    ++m_version;
    switch (counter.data_type) {
    case quest_goal_group_hunting:
        return SetCount(trace->GroupHuntings, counter.id, counter.value);
    case quest_goal_hunting:
        return SetCount(trace->Huntings, counter.id, counter.value);
    case quest_goal_huntlevel:
        return SetCount(trace->HuntLevels, counter.id, counter.value);
    case quest_goal_group_item:
        return SetCount(trace->GroupItems, counter.id, counter.value);
    case quest_goal_item:
        return SetCount(trace->CollectItems, counter.id, counter.value);
    case quest_goal_apply_item:
        return SetCount(trace->ApplyItems, counter.id, counter.value);
    case quest_goal_npc:
        return SetCount(trace->NpcInfo, counter.id, counter.value);
    default:
        break;
    }
}

void QuestData::OnQuestReady(uint16_t quest)
{
    ++m_version;
    m_ReadyQuest.insert(quest);
}

void QuestData::Remove(uint16_t quest)
{
    ++m_version;
    m_ReadyQuest.erase(quest);
    std::erase_if(m_QuestList, [&](const QuestHolder* row) { return row->id == quest; });
    EraseTrace(m_QuestTraceTextList, quest);
}

// Only one quest of the main story is offered in the trace, and only while none is under way.
void QuestData::SetAcceptable(const std::vector<uint16_t>& quests)
{
    ++m_version;
    m_EnableAcceptQuestList = quests;
    m_CanAcceptQuestTraceTextList.clear();
    if (std::ranges::any_of(m_QuestTraceTextList, IsMain, &QuestTraceData::QuestID))
        return;
    for (const uint16_t quest : quests)
        if (IsMain(quest) && std::ranges::find(m_CanAcceptQuestTraceTextList, quest, &QuestTraceData::QuestID) ==
                                 m_CanAcceptQuestTraceTextList.end()) {
            QuestTraceData trace;
            trace.QuestID = quest;
            trace.QuestName = QuestTemplate::Instance().Get_config(quest).name;
            trace.IsCanAcceptedType = true;
            Insert(m_CanAcceptQuestTraceTextList, std::move(trace), true);
        }
}

void QuestData::Forget()
{
    const uint32_t next = m_version + 1;
    OwnedStore::Forget();
    m_version = next;
}

const QuestTraceData* QuestData::FindTrace(uint32_t quest) const
{
    const auto trace = std::ranges::find(m_QuestTraceTextList, quest, &QuestTraceData::QuestID);
    return trace == m_QuestTraceTextList.end() ? nullptr : &*trace;
}

bool QuestData::IsQuestAcceptable(uint32_t quest) const
{
    return std::ranges::find(m_EnableAcceptQuestList, quest) != m_EnableAcceptQuestList.end();
}

std::optional<QuestGoalTag> ReadQuestGoalTag(std::string_view text)
{
    // Longer words come before those that they begin with.
    constexpr std::pair<std::string_view, quest_goal> kWords[] = {{"MONSTERGROUP", quest_goal_group_hunting},
                                                                  {"MONSTER", quest_goal_hunting},
                                                                  {"ITEMGROUP", quest_goal_group_item},
                                                                  {"ITEM", quest_goal_item},
                                                                  {"HUNTLEVEL", quest_goal_huntlevel}};
    if (!text.starts_with('#'))
        return std::nullopt;
    const std::string_view tag = text.substr(1, text.find('#', 1) - 1);
    for (const auto& [word, kind] : kWords)
        if (tag.starts_with(word))
            return QuestGoalTag{kind, int(Utility::Atoi(std::string(tag.substr(word.size())))),
                                std::min(tag.size() + 2, text.size())};
    return std::nullopt;
}

#include "game/windows/quests/quest_texts.h"

#include "game/data/creature_tables.h"
#include "game/data/item_tables.h"
#include "game/data/quest_tables.h"
#include "game/gui/controls/rich_text_markup.h"

#include <fmt/format.h>

#include <algorithm>
#include <optional>

namespace {

constexpr std::string_view kLineEnd = "\\n"; // as the files of quests write it

struct Counter {
    int count, required;
};

template <class List>
std::optional<Counter> CounterAt(const List& goals, int index)
{
    if (index < 0 || size_t(index) >= goals.size())
        return std::nullopt;
    if constexpr (requires { goals[0].required; })
        return Counter{goals[size_t(index)].count, goals[size_t(index)].required};
    else
        return Counter{0, goals[size_t(index)].n};
}

std::optional<Counter> CounterOf(const QuestGoalTag& tag, const QuestHolder& quest, const QuestTraceData* trace)
{
    const auto& goals = quest.achievements;
    switch (tag.kind) {
    case quest_goal_group_hunting:
        return trace ? CounterAt(trace->GroupHuntings, tag.index) : CounterAt(goals.group_huntings, tag.index);
    case quest_goal_hunting:
        return trace ? CounterAt(trace->Huntings, tag.index) : CounterAt(goals.huntings, tag.index);
    case quest_goal_group_item:
        return trace ? CounterAt(trace->GroupItems, tag.index) : CounterAt(goals.group_items, tag.index);
    case quest_goal_item:
        return trace ? CounterAt(trace->CollectItems, tag.index) : CounterAt(goals.items, tag.index);
    case quest_goal_huntlevel:
        return trace ? CounterAt(trace->HuntLevels, tag.index) : CounterAt(goals.huntlevels, tag.index);
    default:
        return std::nullopt;
    }
}

std::string Written(const Counter& counter, const QuestTexts::Look& look = QuestTexts::kOnScreen)
{
    return fmt::format("{}({}/{})#COLOREND#{}", look.counter, counter.count, counter.required, look.afterCounter);
}

// A link to a person or a place, and a second one for those who needn't walk.
struct Link {
    std::string_view colour, name;
};

std::optional<Link> LinkAt(std::string_view text, const QuestTexts::Look& look)
{
    if (GUIStringParse::IsLinkControl(text, "NPCLINK"))
        return Link{look.person, "#NPCLINK"};
    if (GUIStringParse::IsLinkControl(text, "LINK"))
        return Link{look.place, "#LINK"};
    return std::nullopt;
}

// People are found by the quest that leads to them.
std::string CodeOf(const Link& link, RichEditScripData& record, std::string_view code, uint32_t quest)
{
    if (link.name != "#NPCLINK")
        return std::string(code);
    record.Set("QUESTID", std::to_string(quest));
    return GUIStringParse::DeParseScriptData(record);
}

std::string WayThere(const Link& link, const RichEditScripData& record, uint32_t quest)
{
    const std::string way = GUIStringParse::GetExtraMoveDataByScript(record, quest);
    return way.empty() ? way : fmt::format(" {}{}{}##COLOREND#", link.colour, link.name, way);
}

// Goes through a text: links and counters are handed over, everything else is copied. Broken codes are copied too.
template <class OnLink, class OnCounter, class OnText>
void Walk(std::string_view text, const QuestHolder& quest, const QuestTraceData* trace, const QuestTexts::Look& look,
          OnLink onLink, OnCounter onCounter, OnText onText)
{
    while (!text.empty()) {
        size_t length = 0;
        if (text.front() == '#') {
            if (const std::optional<Link> link = LinkAt(text, look)) {
                RichEditScripData record;
                length = std::min(GUIStringParse::ParseControlCodeZ(text, record), text.size());
                if (length > 0)
                    onLink(*link, record, text.substr(0, length));
            } else if (const std::optional<QuestGoalTag> tag = ReadQuestGoalTag(text)) {
                length = tag->length;
                if (const std::optional<Counter> counter = CounterOf(*tag, quest, trace))
                    onCounter(*counter);
            }
        }
        if (length == 0)
            length = onText(text);
        text.remove_prefix(length);
    }
}

std::vector<ItemGUILook> LooksOf(const std::vector<QuestIdValuePair>& items)
{
    std::vector<ItemGUILook> looks;
    for (const QuestIdValuePair& item : items) {
        ItemGUILook& look = looks.emplace_back();
        look.Invalidate = true;
        look.ItemID = item.id;
        look.ItemCount = uint32_t(std::max(item.n, 0));
        if (const ItemDB* const row = ItemDBMgr::Instance().Get(uint16_t(item.id)))
            look.ImageID = row->Icon;
    }
    return looks;
}

} // namespace

std::string QuestTexts::Trace(std::string_view text, const QuestTraceData& trace, const Look& look)
{
    std::string written;
    const QuestHolder& quest = QuestTemplate::Instance().Get_config(int(trace.QuestID));
    Walk(
        text, quest, &trace, look,
        [&](const Link& link, RichEditScripData& record, std::string_view code) {
            written += fmt::format("{}{}#COLOREND#", link.colour, CodeOf(link, record, code, trace.QuestID));
            written += WayThere(link, record, trace.QuestID);
        },
        [&](const Counter& counter) { written += Written(counter, look); },
        [&](std::string_view rest) {
            written += rest.front();
            return size_t(1);
        });
    return written;
}

std::vector<std::string> QuestTexts::Goals(const QuestHolder& quest, const QuestTraceData* trace)
{
    constexpr std::string_view kDone = "#COLORCOLOR_DARK# (完成)#COLOREND#";
    const bool isReady = trace && QuestData::Instance().IsQuestReady(quest.id);
    std::vector<std::string> lines;
    std::string line;
    bool isDone = false; // the last goal that was counted
    const auto end = [&] {
        if (isReady || isDone)
            line.insert(std::min(line.rfind('\n'), line.size()), kDone);
        lines.push_back(std::exchange(line, {}) + '\n');
    };
    Walk(
        quest.progressing, quest, trace, kOnScreen,
        [&](const Link& link, RichEditScripData& record, std::string_view code) {
            line += fmt::format(" {}{}#COLOREND#", link.colour, CodeOf(link, record, code, uint32_t(quest.id)));
            if (trace)
                line += WayThere(link, record, trace->QuestID);
        },
        [&](const Counter& counter) {
            line += Written(counter);
            if (trace)
                isDone = counter.count == counter.required;
        },
        [&](std::string_view rest) {
            if (rest.starts_with(kLineEnd) && !line.empty()) {
                end();
                return kLineEnd.size();
            }
            line += rest.front();
            return size_t(1);
        });
    if (!line.empty() || lines.empty())
        end();
    return lines;
}

std::string QuestTexts::NextStop(uint32_t quest)
{
    const QuestTraceData* const trace = QuestData::Instance().FindTrace(quest);
    if (!trace || QuestData::Instance().IsQuestReady(quest))
        return {};
    struct Stop {
        std::string name;
        int counters = 0, reached = 0; // that are written behind it
    };
    std::vector<Stop> stops;
    const QuestHolder& holder = QuestTemplate::Instance().Get_config(int(quest));
    Walk(
        holder.progressing, holder, trace, kOnScreen,
        [&](const Link&, const RichEditScripData& record, std::string_view) { stops.push_back({record.Get("STR")}); },
        [&](const Counter& counter) {
            if (!stops.empty()) {
                ++stops.back().counters;
                stops.back().reached += counter.count >= counter.required;
            }
        },
        [](std::string_view) { return size_t(1); });
    const auto next = std::ranges::find_if(
        stops, [](const Stop& stop) { return stop.counters == 0 || stop.reached < stop.counters; });
    return next == stops.end() ? std::string() : next->name;
}

std::string QuestTexts::LinkTo(const std::string& keyName, int quest)
{
    const NpcGenDB* const place = NpcGenDBMgr::Instance().GetByKeyName(keyName);
    const NpcDB* const row = NpcDBMgr::Instance().GetByKeyName(keyName);
    if (keyName.empty() || !place)
        return {};
    return fmt::format("#NPCLINK<MAP:{},POSX:{},POSY:{},STR:{},NPCKEYNAME:{},QUESTID:{}>#", place->map_name, place->x,
                       place->y, row ? row->Name : keyName, keyName, quest);
}

QuestInfo::QuestInfo(const QuestHolder& quest, QUEST_OPERATION_TYPE step) : name(quest.name)
{
    const std::string* const says[] = {&quest.desc, &quest.dialog_brief, &quest.dialog_await, &quest.dialog_finish};
    if (step >= eDEFAULT && step <= eDELIVERABLE_TASK) {
        const std::string& text = *says[step];
        const bool isLower = step == eDEFAULT && text.starts_with('\n');
        description = fmt::format("{}#COLORCOLOR_BROWN2#{}#COLOREND#\n", isLower ? "\n" : "", text.substr(isLower));
    }
    const NpcQuestBindingDBMgr& people = NpcQuestBindingDBMgr::Instance();
    fromNPC = QuestTexts::LinkTo(people.Giver(quest.id), quest.id);
    toNPC = QuestTexts::LinkTo(people.Receiver(quest.id), quest.id);
    nextFromNPC = QuestTexts::LinkTo(people.Giver(quest.nextid), quest.nextid);
    goals = QuestTexts::Goals(quest, QuestData::Instance().FindTrace(quest.id));
    std::string* const amounts[] = {&exp, &ingot, &bindIngot, &integral, &coins, &bindGold};
    for (const QuestRewardsAttrExt& reward : quest.rewards.attr_exts)
        if (reward.n != 0 && size_t(reward.att) < std::size(amounts))
            *amounts[reward.att] = std::to_string(reward.n);
    rewards = LooksOf(quest.rewards.awards);
    choices = LooksOf(quest.rewards.optionals);
}

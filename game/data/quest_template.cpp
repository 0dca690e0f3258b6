#include "game/data/quest_template.h"

#include "common/archive.h"
#include "common/text.h"
#include "game/base/debug.h"
#include "game/data/creature_tables.h"
#include "game/data/item_tables.h"
#include "game/data/skill_tables.h"
#include "game/util/files/path_utility.h"
#include "game/util/values/utility.h"
#include "game/util/values/xml_utility.h"

#include <pugixml.hpp>

#include <filesystem>

namespace {

using pugi::xml_node;

// Ends its file; the text is the log's.
struct BadQuest : std::runtime_error {
    using std::runtime_error::runtime_error;
};

int Int(const xml_node& xml, const char* name)
{
    return XmlUtility::Read<int32_t>(xml, name);
}
bool Flag(const xml_node& xml, const char* name)
{
    return Int(xml, name) != 0;
}
std::string Text(const xml_node& xml, const char* name)
{
    return XmlUtility::ReadString(xml, name);
}

// All elements of a path such as "items/item".
std::vector<xml_node> All(const xml_node& xml, const char* path)
{
    std::vector<xml_node> found;
    for (const pugi::xpath_node one : xml.select_nodes(path))
        found.push_back(one.node());
    return found;
}

// The id of the row with that key name. `what` begins the message when there is none.
template <class Table>
uint16_t Find(const QuestHolder& quest, const xml_node& xml, const char* attribute, const char* what)
{
    const std::string keyName = Text(xml, attribute);
    if (const auto* row = Table::Instance().GetByKeyName(keyName))
        return row->Id;
    throw BadQuest(fmt::format("{}, id = {}, keyname = {}", what, quest.id, keyName));
}

// `bind` tells whether the file says whether the item must be bound.
template <class Table = ItemDBMgr>
std::vector<QuestIdValuePair> Pairs(const QuestHolder& quest, const xml_node& xml, const char* path, bool bind,
                                    const char* what)
{
    std::vector<QuestIdValuePair> pairs;
    for (const xml_node& one : All(xml, path))
        pairs.push_back({Find<Table>(quest, one, "keyname", what), Int(one, "n"),
                         bind ? bind_require(Int(one, "bind_require")) : bind_require_any});
    return pairs;
}

template <class Table>
std::vector<QuestGroupData> Groups(const QuestHolder& quest, const xml_node& xml, const char* path, const char* member,
                                   bool bind, const char* what)
{
    std::vector<QuestGroupData> groups;
    for (const xml_node& one : All(xml, path)) {
        QuestGroupData& group = groups.emplace_back();
        group.n = Int(one, "n");
        if (bind)
            group.require = bind_require(Int(one, "bind_require"));
        for (const xml_node& each : one.children(member))
            group.ids.insert(Find<Table>(quest, each, "keyname", what));
    }
    return groups;
}

void CheckRange(const char* what, int least, int most)
{
    if (least > most)
        CDebug::Log("invalid {} min_num {} > max_num {}", what, least, most);
}

// ---- The parts of a quest

void ReadTime(QuestHolder& quest, const xml_node& xml)
{
    enum Type { None, EveryWeek = 4, EveryDay = 5 };
    auto& area = quest.requirements.time_area;
    area.type = Int(xml, "type");
    area.enable = Flag(xml, "enable");
    for (const xml_node& section : xml.children("section")) {
        area.start_sections.push_back(Text(section, "start"));
        area.end_sections.push_back(Text(section, "end"));
        const uint32_t start = Utility::String_to_time(area.start_sections.back());
        const uint32_t end = Utility::String_to_time(area.end_sections.back());
        constexpr uint32_t kNoTime = 0xffffffff;
        if (start == kNoTime || end == kNoTime || start >= end)
            throw BadQuest(fmt::format("invalid requirements.time_area.section. Id = {}", quest.id));
        if (area.type == EveryWeek)
            area.sections.push_back({uint32_t(Utility::Atoi(Text(section, "week"))), start, end});
        else if (area.type == EveryDay)
            area.sections.push_back({TimeAreaData::kAnyDay, start, end});
    }
    if (!area.enable || area.type == EveryWeek || area.type == EveryDay)
        return;
    if (area.type != None)
        throw BadQuest(fmt::format("invalid requirements.time_area.type. Id = {}", quest.id));
    area.start_sections.clear();
    area.end_sections.clear();
}

void ReadRequirements(QuestHolder& quest, const xml_node& xml)
{
    auto& needs = quest.requirements;
    if (const xml_node repeat = xml.child("repeat")) {
        needs.repeat_enable = Flag(repeat, "enable");
        needs.times = Int(repeat, "times");
        if (needs.times < 1)
            throw BadQuest(fmt::format("requirements.times <= 0. Id = {}", quest.id));
    }
    if (const xml_node time = xml.child("time"))
        ReadTime(quest, time);
    if (const xml_node level = xml.child("level")) {
        needs.min_level = Int(level, "min_num");
        needs.max_level = Int(level, "max_num");
        needs.level_enabled = needs.min_level != 0;
        CheckRange("level", needs.min_level, needs.max_level);
    }
    for (const xml_node& one : All(xml, "attributes/attribute")) {
        needs.attributes.push_back({Int(one, "att"), Int(one, "n"), Int(one, "more_or_less")});
        if (const int att = needs.attributes.back().att; uint32_t(att) >= uint32_t(protocol::role_attr_max))
            CDebug::Log("invalid attribute.att = {}", att);
    }
    for (const xml_node& group : All(xml, "prologues/group")) {
        std::set<uint16_t>& quests = needs.prologues.emplace_back();
        for (const xml_node& one : group.children("prologue"))
            quests.insert(uint16_t(Int(one, "id")));
    }
    needs.items = Pairs(quest, xml, "items/item", true, "Requirements items error");
    needs.acquire_items = Pairs(quest, xml, "acquire_items/acquire_item", true, "Requirements acquire_items error");
    for (const xml_node& one : All(xml, "jobs/job"))
        needs.jobs.push_back(Int(one, "id"));
    if (const xml_node gender = xml.child("gender")) {
        needs.gender_enabled = Flag(gender, "enable");
        needs.gender = uint8_t(Int(gender, "gender"));
    }
}

void ReadTrophies(QuestHolder& quest, const xml_node& xml)
{
    for (const xml_node& one : All(xml, "trophies/trophy")) {
        const QuestProcessTrophy trophy{Find<MonsterDBMgr>(quest, one, "monster", "trophies monster error"),
                                        Find<ItemDBMgr>(quest, one, "item", "trophies item error"),
                                        Int(one, "min_num"),
                                        Int(one, "max_num"),
                                        Int(one, "limit"),
                                        Int(one, "chance")};
        CheckRange("trophy", trophy.min_num, trophy.max_num);
        if (uint32_t(trophy.chance) > 10000)
            CDebug::Log("trophy.chance = {}", trophy.chance);
        quest.trophies.push_back(trophy);
    }
}

void ReadGoals(QuestHolder& quest, const xml_node& xml)
{
    auto& goals = quest.achievements;
    goals.duration = uint32_t(Int(xml.child("time"), "duration"));
    goals.group_huntings = Groups<MonsterDBMgr>(quest, xml, "group_huntings/group", "group_hunting", false,
                                                "achievements group_huntings error");
    goals.huntings = Pairs<MonsterDBMgr>(quest, xml, "huntings/hunting", false, "achievements huntings error");
    for (const xml_node& one : All(xml, "huntlevels/huntlevel")) {
        goals.huntlevels.push_back({Int(one, "min_num"), Int(one, "max_num"), Int(one, "n")});
        CheckRange("huntlevel", goals.huntlevels.back().min_num, goals.huntlevels.back().max_num);
    }
    goals.group_items =
        Groups<ItemDBMgr>(quest, xml, "group_items/group", "group_item", true, "achievements group_items error");
    goals.items = Pairs(quest, xml, "items/item", true, "achievements item error");
    if (!goals.group_items.empty() && !goals.items.empty())
        throw BadQuest(fmt::format("group_items.size() && config.achievements.items.size(), id = {}.", quest.id));
    goals.apply_items = Pairs(quest, xml, "apply_items/apply_item", false, "achievements apply_items error");
    for (const xml_node& one : All(xml, "npcs/npc")) {
        Find<NpcDBMgr>(quest, one, "keyname", "achievements npcs error");
        goals.npcs.push_back(Text(one, "keyname"));
    }
}

void ReadRewards(QuestHolder& quest, const xml_node& xml)
{
    int att = 0;
    for (const char* name : {"exp", "ingot", "bind_ingot", "integral", "gold", "bind_gold"})
        quest.rewards.attr_exts.push_back({protocol::role_attr_ext(att++), Int(xml, name)});
    quest.rewards.awards = Pairs(quest, xml, "awards/award", true, "rewards awards error");
    quest.rewards.optionals = Pairs(quest, xml, "optionals/optional", true, "rewards optionals error");
    for (const xml_node& one : All(xml, "buffs/buff"))
        quest.rewards.buffs.push_back(
            {Find<BuffDBMgr>(quest, one, "keyname", "rewards buffs error"), Int(one, "manual_time")});
}

std::string InnerText(const xml_node& xml)
{
    std::string text;
    for (const xml_node& part : xml.children())
        text += part.value();
    return text;
}

void ReadTracker(QuestHolder& quest, const xml_node& xml)
{
    const xml_node progressing = xml.child("progressing"), accomplishing = xml.child("accomplishing");
    if (!progressing || !accomplishing)
        throw BadQuest(fmt::format("Load quest failed, Id = {}", quest.id));
    quest.progressing = InnerText(progressing);
    quest.accomplishing = InnerText(accomplishing);
}

void ReadQuest(QuestHolder& quest, const xml_node& xml)
{
    quest.id = uint16_t(Int(xml, "id"));
    quest.name = Text(xml, "name");
    quest.type = quest_type(Int(xml, "type"));
    quest.suggest_level = uint32_t(Int(xml, "suggest_level"));
    quest.visible = Flag(xml, "visible");
    if (const std::string next = Text(xml, "next_id"); !next.empty()) {
        const auto number = common::WholeNumber<uint16_t>(next);
        if (!number)
            throw BadQuest(fmt::format("Load quest failed, Id = {}", quest.id));
        quest.nextid = *number;
    }
    quest.desc = InnerText(xml.child("description"));
    quest.desc.erase(0, quest.desc.find_first_not_of("\r\n\t"));
    const xml_node dialogue = xml.child("dialogue");
    quest.dialog_brief = InnerText(dialogue.child("brief"));
    quest.dialog_await = InnerText(dialogue.child("await"));
    quest.dialog_finish = InnerText(dialogue.child("finish"));
    if (const xml_node part = xml.child("requirements"))
        ReadRequirements(quest, part);
    if (const xml_node part = xml.child("process"))
        ReadTrophies(quest, part);
    if (const xml_node part = xml.child("tracker"))
        ReadTracker(quest, part);
    if (const xml_node part = xml.child("achievements"))
        ReadGoals(quest, part);
    if (const xml_node part = xml.child("rewards"))
        ReadRewards(quest, part);
    quest.autoaccept = Flag(xml.child("auto").child("accept"), "enable");
    quest.autosubmit = Flag(xml.child("auto").child("submit"), "enable");
}

} // namespace

void QuestTemplate::Load()
{
    std::string pack = PathUtility::GetExtraPath("Task.dz");
    if (!std::filesystem::exists(pack))
        pack = PathUtility::GetExtraPath("Task.zip");
    if (!std::filesystem::exists(pack))
        return;
    try {
        common::ZipReader zip = common::ZipReader::OpenFile(pack);
        while (zip.Next()) {
            const std::string name(zip.FileName());
            Parse(name, zip.Read());
        }
    } catch (const std::exception& error) {
        CDebug::LogError("{}: {}", pack, error.what());
    }
}

bool QuestTemplate::Parse(const std::string& name, std::string_view xml)
{
    pugi::xml_document document;
    if (!document.load_buffer(xml.data(), xml.size(), pugi::parse_default, pugi::encoding_utf8)) {
        CDebug::LogError("{} load quest failed!", name);
        return false;
    }
    const xml_node quests = document.child("quests");
    if (!quests)
        return false;
    try {
        for (const xml_node& one : quests.children("quest")) {
            QuestHolder quest;
            try {
                ReadQuest(quest, one);
            } catch (const BadQuest&) {
                m_Quests.try_emplace(quest.id, std::move(quest)); // as far as it can be read
                throw;
            }
            const uint16_t id = quest.id;
            if (!m_Quests.insert_or_assign(id, std::move(quest)).second)
                CDebug::Log("The template of quest already exist!. Id = {}", id);
            CDebug::Log("Load quest, Id = {}.", id);
        }
    } catch (const BadQuest& error) {
        CDebug::LogError("{}: {}", name, error.what());
        return false;
    }
    return true;
}

const QuestHolder& QuestTemplate::Get_config(int id) const
{
    static const QuestHolder unknown;
    const auto found = id == uint16_t(id) ? m_Quests.find(uint16_t(id)) : m_Quests.end();
    return found == m_Quests.end() ? unknown : found->second;
}

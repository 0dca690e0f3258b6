// What each quest says, asks for and gives. The servers run quests and name them by id. The templates come from the
// quest pack "Task.dz" of the area, whose files name items, monsters, people and buffs by their key names: those tables
// are loaded first. Main thread only.
#pragma once

#include "game/base/singleton.h"
#include "game/protocol/game_codes.h"

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

enum quest_type : int { quest_type_null, quest_type_main, quest_type_other, quest_type_max };
// Whether an item must be bound to its owner.
enum bind_require : int { bind_require_false, bind_require_true, bind_require_any, bind_require_max_num };

// When a quest is open. Seconds of the day; any day for a week of kAnyDay.
struct TimeAreaData {
    static constexpr uint32_t kAnyDay = 0xffffffff;
    uint32_t week = kAnyDay, start = 0, end = 0;
};

struct QuestAttribute {
    int att = 0; // a role_attr
    int n = 0;
    int more_or_less = 0;
};
struct QuestIdValuePair {
    uint16_t id = 0; // of an item or a monster
    int n = 0;
    bind_require require = bind_require_any;
};
// Any one of them will do.
struct QuestGroupData {
    std::set<uint16_t> ids;
    int n = 0;
    bind_require require = bind_require_any;
};
struct QuestProcessTrophy {
    uint16_t monster_id = 0, item_id = 0;
    int min_num = 0, max_num = 0, limit = 0, chance = 0; // the chance in ten-thousandths
};
struct QuestHuntLevel {
    int min_num = 0, max_num = 0, n = 0;
};
struct QuestRewardsAttrExt {
    protocol::role_attr_ext att = protocol::role_exp;
    int n = 0;
};
struct QuestRewardsBuff {
    uint16_t buff_id = 0;
    int manual_time = 0;
};

struct QuestHolder {
    uint16_t id = 0;
    uint16_t nextid = 0; // of the chain; 0 for none
    std::string name;
    quest_type type = quest_type_null;
    uint32_t suggest_level = 0;
    std::string progressing, accomplishing; // for the trace of running quests; goals stand in them as markers
    std::string desc;
    std::string dialog_brief, dialog_await, dialog_finish; // what the NPC says: offering, waiting, at the end

    struct {
        bool repeat_enable = false;
        int times = 1;
        struct {
            bool enable = false;
            int type = 0;
            std::vector<std::string> start_sections, end_sections; // as the file has them
            std::vector<TimeAreaData> sections;
        } time_area;
        bool level_enabled = false;
        int min_level = 0, max_level = 0;
        std::vector<QuestAttribute> attributes;
        std::vector<std::set<uint16_t>> prologues; // groups of quests that come before
        std::vector<QuestIdValuePair> items, acquire_items;
        std::vector<int> jobs;
        bool gender_enabled = false;
        uint8_t gender = 0;
    } requirements;

    std::vector<QuestProcessTrophy> trophies;

    struct {
        uint32_t duration = 0;
        std::vector<QuestGroupData> group_huntings;
        std::vector<QuestIdValuePair> huntings;
        std::vector<QuestHuntLevel> huntlevels;
        std::vector<QuestGroupData> group_items; // never together with `items`
        std::vector<QuestIdValuePair> items, apply_items;
        std::vector<std::string> npcs; // key names
    } achievements;

    struct {
        std::vector<QuestRewardsAttrExt> attr_exts; // shown only when n isn't 0
        std::vector<QuestIdValuePair> awards;
        std::vector<QuestIdValuePair> optionals; // one of them
        std::vector<QuestRewardsBuff> buffs;
        // Bag cells that it needs.
        int Get_rewards_sites_n() const { return int(awards.size()) + !optionals.empty(); }
    } rewards;

    bool visible = true; // its dialog opens when the automatic quests get to it
    bool autoaccept = false;
    bool autosubmit = false;
};

class QuestTemplate : public Singleton<QuestTemplate> {
public:
    using Quests = std::map<uint16_t, QuestHolder>;

    // Reads the pack. What it defines replaces what was there; the rest stays.
    void Load();
    // One file of it; the name only serves the log. False when the file ended early.
    bool Parse(const std::string& name, std::string_view xml);

    // An unknown quest has an empty template with the id 0.
    const QuestHolder& Get_config(int id) const;
    bool Has_config(int id) const { return m_Quests.contains(uint16_t(id)) && id == uint16_t(id); }
    const Quests& Get_all() const { return m_Quests; }

private:
    friend class Singleton<QuestTemplate>;
    QuestTemplate() = default;

    Quests m_Quests;
};

// What a role can do, and where it has its skills: on the slots of its bars and on its keys.
#include "sample/server/skills.h"

#include "game/data/skill_tables.h"
#include "game/protocol/skill_messages.h"
#include "sample/server/accounts.h"
#include "sample/server/feature.h"
#include "sample/server/players.h"
#include "sample/server/town.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <utility>

#include "game/protocol/tables.h" // behind all others

namespace protocol {
// clang-format off

RECORD(SampleSkills, (u16,num)(SKILL_INFO2,list,num))
RECORD(SampleSlots, (u8,isArranged)(u16,num)(QUICK_BAR_INFO,info,num)(u16,keys,16))

// clang-format on
} // namespace protocol

namespace sample {
namespace {

using namespace protocol;

constexpr u8 kSkill = 2; // of a slot's types
constexpr size_t kSlots = 30;

// The first level of each, as DB/skill.xml has them.
std::vector<u16> SkillsOf(int job)
{
    switch (job) {
    case 1:
        return {1011, 1021, 1031, 1051};
    case 2:
        return {2011, 2021, 2031, 2041};
    case 3:
        return {3011, 3021, 3031, 3041};
    default:
        return {4011, 4021, 4031, 4041};
    }
}

int JobOf(Client& client)
{
    for (const ROLE_BRIEF_INFO& role : client.OfAccount<SampleAccount>().roles)
        if (role.guid == client.session->role)
            return int(role.job);
    return 1;
}

void OnEnters(Client& client)
{
    const std::vector<u16> skills = SkillsOf(JobOf(client));
    Skills::Teach(client, skills);

    SampleSlots& slots = client.OfRole<SampleSlots>();
    if (!slots.isArranged) {
        slots.isArranged = 1;
        for (size_t i = 0; i < skills.size(); ++i) {
            QUICK_BAR_INFO slot;
            slot.type = kSkill;
            slot.slot = u8(i + 1); // the first is for blows
            slot.id = skills[i];
            slots.info.push_back(slot);
        }
    }
    QuickBarSetNtf bar;
    bar.info = slots.info;
    client.Send(bar);
    ShortcutNtf keys;
    keys.info = slots.keys;
    client.Send(keys);
}

void OnSlot(Client& client, const QuickBarSet& request)
{
    auto& slots = client.OfRole<SampleSlots>().info;
    std::erase_if(slots, [&](const QUICK_BAR_INFO& slot) { return slot.slot == request.slot; });
    if (request.id == 0 || request.slot >= kSlots)
        return;
    QUICK_BAR_INFO slot;
    slot.type = request.type;
    slot.slot = request.slot;
    slot.id = request.id;
    slot.guid = request.guid;
    slots.push_back(slot);
}

void OnSwitch(Client& client, const SkillSwitch& request)
{
    auto& list = client.OfRole<SampleSkills>().list;
    if (const auto skill = std::ranges::find(list, request.id, &SKILL_INFO2::id); skill != list.end())
        skill->active = request.active;
    client.Send(SkillSwitchAck{request.id, request.active});
}

void OnKeys(Client& client, const ShortcutSet& request)
{
    client.OfRole<SampleSlots>().keys = request.info;
}

const Enter s_skills{{.inWorld = {On(OnSlot), On(OnKeys), On(OnSwitch)}, .enters = OnEnters}};

} // namespace

void Skills::Teach(Client& client, const std::vector<u16>& first)
{
    const auto kindOf = [](u16 id) {
        const SkillDB* const row = SkillDBMgr::Instance().Get(id);
        return row ? int(row->Linkage) : -int(id);
    };
    SkillAddAck2 told;
    told.info = client.OfRole<SampleSkills>().list;
    for (const u16 id : first)
        if (std::ranges::none_of(told.info, [&](const auto& skill) { return kindOf(skill.id) == kindOf(id); }))
            told.info.push_back({.id = id, .active = 1});
    client.OfRole<SampleSkills>().list = told.info;
    client.Send(std::move(told));
}

bool Skills::Has(Client& client, u16 id)
{
    return std::ranges::count(client.OfRole<SampleSkills>().list, id, &SKILL_INFO2::id) > 0;
}

void Skills::Practise(Client& client, u16 id)
{
    auto& list = client.OfRole<SampleSkills>().list;
    const auto skill = std::ranges::find(list, id, &SKILL_INFO2::id);
    const SkillDB* const row = SkillDBMgr::Instance().Get(id);
    if (skill == list.end() || !row)
        return;
    const bool isNew = skill->proficiency < row->Proficiency;
    if (isNew)
        client.Send(SkillProficiencyNtf2{id, ++skill->proficiency});
    const SkillDB* const next = SkillDBMgr::Instance().Get(row->NextLevel);
    if (!next || skill->proficiency < row->Proficiency)
        return;
    if (client.Get<Visitor>().look.level < next->RoleLevel) {
        if (isNew)
            Players::Tell(client, fmt::format("{}练熟了，{} 级就能更进一步。", next->Name, next->RoleLevel));
        return;
    }
    *skill = {.id = next->Id, .active = skill->active};
    client.Send(SkillDestroyAck{id});
    SkillAddAck2 told;
    told.info = {*skill};
    client.Send(std::move(told));
    SampleSlots& slots = client.OfRole<SampleSlots>();
    for (QUICK_BAR_INFO& slot : slots.info)
        if (slot.type == kSkill && slot.id == id)
            slot.id = next->Id;
    std::ranges::replace(slots.keys, id, next->Id);
    Players::Tell(client, fmt::format("{}练到了 {} 级。", next->Name, next->Level));
}

} // namespace sample

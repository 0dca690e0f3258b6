// What a role can do, and where it has its skills: on the slots of its bars and on its keys.
#include "sample/server/skills.h"

#include "game/data/skill_tables.h"
#include "sample/server/accounts.h"
#include "sample/server/feature.h"

#include <algorithm>
#include <array>
#include <utility>

#include "game/protocol/tables.h" // behind all others

namespace protocol {
// clang-format off

RECORD(SampleSlots, (u8,isArranged)(u16,num)(QUICK_BAR_INFO,info,num)(u16,keys,16))
RECORD(SampleSwitchedOff, (u16,num)(u16,links,num)) // skills of all levels

// clang-format on
} // namespace protocol

namespace sample {
namespace {

using namespace protocol;

constexpr u8 kSkill = 2; // of a slot's types
constexpr size_t kSlots = 30;

struct Learned {
    std::vector<u16> skills;
};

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
    std::vector<SKILL_INFO2> known;
    for (const u16 id : skills) {
        SKILL_INFO2& skill = known.emplace_back();
        skill.id = id;
    }
    Skills::Teach(client, std::move(known));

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

u16 LinkOf(u16 skill)
{
    const SkillDB* const row = SkillDBMgr::Instance().Get(skill);
    return row ? u16(row->Linkage) : u16();
}

void OnSwitch(Client& client, const SkillSwitch& request)
{
    std::vector<u16>& off = client.OfRole<SampleSwitchedOff>().links;
    std::erase(off, LinkOf(request.id));
    if (!request.active)
        off.push_back(LinkOf(request.id));
    client.Send(SkillSwitchAck{request.id, request.active});
}

void OnKeys(Client& client, const ShortcutSet& request)
{
    client.OfRole<SampleSlots>().keys = request.info;
}

const Enter s_skills{{.inWorld = {On(OnSlot), On(OnKeys), On(OnSwitch)}, .enters = OnEnters}};

} // namespace

void Skills::Teach(Client& client, std::vector<SKILL_INFO2> skills)
{
    std::vector<u16>& learned = client.Get<Learned>().skills;
    learned.clear();
    for (SKILL_INFO2& skill : skills) {
        learned.push_back(skill.id);
        skill.active = !std::ranges::count(client.OfRole<SampleSwitchedOff>().links, LinkOf(skill.id));
    }
    SkillAddAck2 told;
    told.info = std::move(skills);
    client.Send(std::move(told));
}

bool Skills::Has(Client& client, u16 id)
{
    return std::ranges::count(client.Get<Learned>().skills, id) > 0;
}

} // namespace sample

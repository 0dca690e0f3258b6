#include "game/player/skill_cool_downs.h"

#include "game/base/now.h"
#include "game/data/skill_tables.h"

namespace {

constexpr uint32_t kAllowance = 30;     // for the way to the server
constexpr uint32_t kLongAgo = 1u << 31; // the clock may be younger than a rest, and turns over

float Rate(const SkillDB& skill, int64_t faster)
{
    return faster != 0 && faster >= -99 && !skill.UseAttackSpeed ? 100.f / float(faster + 100) : 1.f;
}

std::optional<uint32_t> Find(const std::unordered_map<uint16_t, uint32_t>& times, uint16_t skill)
{
    const auto found = times.find(skill);
    return found == times.end() ? std::nullopt : std::optional(found->second);
}

} // namespace

std::optional<uint32_t> SkillCoolDowns::GetLasting(uint16_t skill)
{
    return Find(s_lasting, skill);
}

uint32_t SkillCoolDowns::Length(const SkillDB& skill, int64_t faster)
{
    const uint32_t usual = skill.ClientCD != 0 ? uint32_t(skill.ClientCD) : skill.CD;
    return uint32_t(Rate(skill, faster) * float(Find(s_next, skill.Id).value_or(GetLasting(skill.Id).value_or(usual))));
}

uint32_t SkillCoolDowns::ChainLength(const SkillDB& skill, int64_t faster)
{
    return uint32_t(Rate(skill, faster) * float(skill.ChainCD));
}

void SkillCoolDowns::SetNext(uint16_t skill, uint32_t length)
{
    s_next.try_emplace(skill, length);
}

std::optional<SkillCoolDowns::Rest> SkillCoolDowns::Get(uint16_t skill) const
{
    const auto found = m_rests.find(skill);
    return found == m_rests.end() ? std::nullopt : std::optional(found->second);
}

bool SkillCoolDowns::IsResting(uint16_t skill)
{
    if (const auto rest = Get(skill); rest && Now() - rest->start < rest->length)
        return true;
    s_next.erase(skill);
    return false;
}

void SkillCoolDowns::Begin(uint16_t id, int64_t faster, std::span<const uint16_t> learned)
{
    if (const SkillDB* const skill = SkillDBMgr::Instance().Get(id))
        Start(*skill, faster, learned, Now());
}

void SkillCoolDowns::Clear(uint16_t id, int64_t faster, std::span<const uint16_t> learned)
{
    if (const SkillDB* const skill = SkillDBMgr::Instance().Get(id))
        Start(*skill, faster, learned, Now() - kLongAgo);
}

void SkillCoolDowns::Start(const SkillDB& skill, int64_t faster, std::span<const uint16_t> learned, uint32_t from)
{
    const uint32_t own = Length(skill, faster) + kAllowance, chain = ChainLength(skill, faster) + kAllowance;
    bool isKnown = false;
    for (const uint16_t id : learned) {
        const SkillDB* const other = SkillDBMgr::Instance().Get(id);
        if (!other || other->Chain != skill.Chain)
            continue;
        isKnown = true;
        if (id == skill.Id) {
            m_rests[id] = {from, own};
            continue;
        }
        const auto rest = Get(id); // a longer one goes on
        if (!rest || int32_t(rest->start + rest->length - Now()) < int32_t(chain))
            m_rests[id] = {from, chain};
    }
    m_rests.try_emplace(skill.Id, Rest{from, 0}).first->second.start = from;
    if (!isKnown)
        m_rests[skill.Id].length = own;
}

void SkillCoolDowns::Init(uint16_t id, int64_t faster, uint32_t left)
{
    const SkillDB* const skill = SkillDBMgr::Instance().Get(id);
    if (!skill || left == 0)
        return;
    const uint32_t length = Length(*skill, faster);
    m_rests[id] = {left + Now() - length, length};
}

#include "game/player/stored_charges.h"

#include "game/data/skill_tables.h"

#include <algorithm>

bool StoredCharges::Expect(const SkillDB& skill)
{
    auto& list = m_PreStoredSkillDataList;
    const auto known = std::ranges::find(list, int(skill.Linkage), &PreStoredSkillData::SkillLink);
    if (known != list.end()) {
        if (known->Count > 0)
            return false;
        list.erase(known);
    }
    const int priority = skill.StoreSkillPriority;
    const auto behind =
        std::ranges::find_if(list, [priority](const auto& other) { return other.SkillPriority < priority; });
    list.insert(behind, {int(skill.Linkage), skill.Id, priority, 0});
    return true;
}

void StoredCharges::AddPreStoredSkillCount(int link)
{
    const auto known = std::ranges::find(m_PreStoredSkillDataList, link, &PreStoredSkillData::SkillLink);
    if (known != m_PreStoredSkillDataList.end())
        ++known->Count;
}

void StoredCharges::SubPreStoredSkillCount(int link)
{
    const auto known = std::ranges::find(m_PreStoredSkillDataList, link, &PreStoredSkillData::SkillLink);
    if (known != m_PreStoredSkillDataList.end() && --known->Count <= 0)
        m_PreStoredSkillDataList.erase(known);
}

void StoredCharges::SubFireCount(uint32_t now)
{
    if (m_FireCount == 1)
        m_FireClear = now;
    m_FireCount = std::max(m_FireCount - 1, 0);
}

// Charges that the server grants a warrior for later strikes: those of stored skills, the best first, and those of the
// fire sword.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

struct SkillDB;

struct PreStoredSkillData {
    int SkillLink = 0;
    uint16_t SkillID = 0;
    int SkillPriority = 0;
    int Count = 0; // granted, not spent
};

class StoredCharges {
public:
    // Before a charge of the skill is asked for. False while one is held.
    bool Expect(const SkillDB& skill);
    void AddPreStoredSkillCount(int link);
    void SubPreStoredSkillCount(int link);
    const std::vector<PreStoredSkillData>& GetPreStoreSkillList() const { return m_PreStoredSkillDataList; }
    void Clear() { m_PreStoredSkillDataList.clear(); }

    bool FireAttackIsReady() const { return m_FireCount > 0; }
    void AddFireCount() { ++m_FireCount; }
    void SubFireCount(uint32_t now);
    // The last one was spent that long ago, in milliseconds.
    bool IsFireSpentFor(uint32_t now, uint32_t time) const { return !m_FireClear || now - *m_FireClear >= time; }
    void ClearFire() { m_FireCount = 0, m_FireClear.reset(); }

private:
    std::vector<PreStoredSkillData> m_PreStoredSkillDataList; // by priority, highest first
    int m_FireCount = 0;
    std::optional<uint32_t> m_FireClear; // game clock
};

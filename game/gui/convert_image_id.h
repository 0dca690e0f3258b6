// Skill icons that a server's scripts show in place of others.
#pragma once

#include <cstdint>
#include <unordered_map>

struct ConvertImageId {
    static inline std::unordered_map<int64_t, int64_t> m_SkillIconImageIDMap;

    static int64_t GetSkillIconImageID(int64_t id)
    {
        const auto found = m_SkillIconImageIDMap.find(id);
        return found == m_SkillIconImageIDMap.end() ? id : found->second;
    }
};

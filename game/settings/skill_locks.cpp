#include "game/settings/skill_locks.h"

#include "game/data/skill_tables.h"
#include "game/session/game_status.h"
#include "game/settings/setting_data_ext.h"

namespace {

const std::vector<int>* SkillsOf(int group)
{
    const auto& groups = GameStatus::Instance().m_SkillLockList;
    const auto found = groups.find(group);
    return found == groups.end() || found->second.empty() ? nullptr : &found->second;
}

bool IsLocked(const GameSettingDataExt& settings, const SkillDB& skill)
{
    const auto& chosen = settings.m_BattleSettingData.SkillLockTargetList;
    const auto found = chosen.find(int32_t(skill.Id));
    return found == chosen.end() ? bool(skill.SkillOnGrid) : found->second;
}

} // namespace

bool SkillLocks::SetSkillLockTargetSetting(int group, int value)
{
    const std::vector<int>* const skills = SkillsOf(group);
    GameSettingDataExt* const settings = GameConfigDataExtPool::Instance().Get();
    if (!skills || !settings)
        return false;
    for (const int id : *skills) {
        SkillDB* const skill = SkillDBMgr::Instance().Get(uint16_t(id));
        if (!skill)
            continue;
        const bool wasLocked = IsLocked(*settings, *skill);
        const bool isLocked = value < 0 ? !wasLocked : value != 0;
        settings->m_BattleSettingData.SkillLockTargetList[int32_t(id)] = isLocked;
        skill->SkillOnGrid = isLocked;
        skill->BeforeCaging = !isLocked;
        if (wasLocked && !isLocked)
            ChangePrepareSkill(uint32_t(id));
    }
    GameConfigDataExtPool::Instance().Save();
    return true;
}

std::optional<bool> SkillLocks::Get(int group)
{
    const std::vector<int>* const skills = SkillsOf(group);
    const GameSettingDataExt* const settings = GameConfigDataExtPool::Instance().Get();
    if (skills && settings)
        for (const int id : *skills)
            if (const SkillDB* const skill = SkillDBMgr::Instance().Get(uint16_t(id)))
                return IsLocked(*settings, *skill);
    return std::nullopt;
}

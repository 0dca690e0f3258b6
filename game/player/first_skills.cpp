#include "game/player/first_skills.h"

#include "game/player/around_player.h"
#include "game/player/player_self.h"

using namespace around;
using namespace protocol;

bool FirstSkills::CheckPreparesSkill(uint16_t id)
{
    const SkillDB* const skill = Row(id);
    if (!skill)
        return false;
    if (skill->UseTwoStage != 2 && !(skill->UseTwoStage == 0 && skill->SkillOnGrid))
        return true;
    PreparedSkill() = PreparedSkill() == skill->Id ? -1 : int(skill->Id);
    return false;
}

void FirstSkills::SetSkillFirstID(int job, uint16_t skill)
{
    if (job == job_mage)
        m_MageFirstSkill = skill;
    else if (job == job_tao)
        m_TaoFirstSkill = skill;
}

uint16_t FirstSkills::Own() const
{
    return m_Self.Job() == job_mage ? m_MageFirstSkill : m_Self.Job() == job_tao ? m_TaoFirstSkill : uint16_t(0);
}

bool FirstSkills::Cast()
{
    const SkillDB* const skill = Row(Own());
    if (!skill || !m_Self.Settings.m_MageTaoFirstUseSkill || m_Self.Auto.IsAutoAttac() ||
        !m_Self.Costs.CheckCostEnough(*skill, false) || m_Self.Spells.CheckSkillInCD(skill->Id) ||
        !m_Self.Spells.UseSkill(skill->Id, false, nullptr, OrderedBy::Itself))
        return false;
    m_BeginMageTaoFirstSkill = true;
    mMageTaoSkillTime = Now();
    const auto rest = m_Self.m_SkillCDs.Get(skill->Id);
    mMageTaoSkillWait = rest ? rest->length : 0;
    return true;
}

bool FirstSkills::CheckFirstUseSkill(Role* tapped)
{
    return tapped && tapped->IsAlive() && m_Self.Targets.CanAttackTarget(tapped) && Cast();
}

bool FirstSkills::CheckMageTaoUseFirstSkill()
{
    if (!m_BeginMageTaoFirstSkill)
        return false;
    const Role* const chosen = Roles().GetCurSelect();
    switch (m_Self.GetCurStatus()) {
    case STATE_IDLE:
    case STATE_IDLE2:
    case STATE_BATIDLE:
    case STATE_SKILL:
    case STATE_SKILLWAIT:
    case STATE_USESKILLWAIT:
    case STATE_USESKILLEND:
    case STATE_SKILLSTIFF:
        if (chosen && chosen->IsAlive())
            break;
        [[fallthrough]];
    default:
        m_BeginMageTaoFirstSkill = false;
        return false;
    }
    return (!mMageTaoSkillTime || Now() - *mMageTaoSkillTime >= mMageTaoSkillWait) && Cast();
}

void FirstSkills::Reset()
{
    PreparedSkill() = -1;
    m_BeginMageTaoFirstSkill = false;
}

// Which skill the assistant takes: by the role's job, or as the player has arranged it himself.
#include "game/data/creature_tables.h"
#include "game/player/around_player.h"
#include "game/player/assistant_ai.h"
#include "game/player/player_self.h"
#include "game/player/skill_links.h"
#include "game/roles/role_data_manager.h"
#include "game/settings/auto_battle_config.h"
#include "game/settings/battle_setting.h"

#include <algorithm>
#include <array>

using namespace around;
using namespace protocol;

namespace {

constexpr int kStorm = 53; // burns on for a while: it is cast again only after a pause
constexpr uint32_t kStormInterval = 8000, kPoisonInterval = 1000; // milliseconds
constexpr int kFirstPoison = 18, kSecondPoison = 19;              // BuffDB::Group

// The best first.
constexpr int kMage[] = {2160, 6, 3}, kMageMany[] = {77, 5, kStorm};
constexpr int kWarlock[] = {HUOFU_SKILLLINK};
constexpr int kArcher[] = {126};
constexpr int kArcherNear = 124, kArcherMany = 114;
// Without the first of these that he has learned, he fights with his weapon.
constexpr int kMageFirst[] = {3, 6}, kWarlockFirst[] = {HUOFU_SKILLLINK, DRUG_SKILLLINK},
              kArcherFirst[] = {kArcherMany, kArcherNear, 126};
constexpr uint16_t kSummons[] = {3140, 95, 51};

struct List {
    std::vector<int> one, many;
} s_mage, s_warlock;

bool HasBuffGroup(const Role& role, int group)
{
    return std::ranges::any_of(role.m_RoleBuffInfo, [group](const RoleBuffState& buff) {
        const BuffDB* const row = BuffDBMgr::Instance().Get(buff.BuffID);
        return row && row->Group == group;
    });
}

bool NeedsPoison(const Role& role, bool wantsBoth)
{
    const bool first = HasBuffGroup(role, kFirstPoison), second = HasBuffGroup(role, kSecondPoison);
    return wantsBoth ? !(first && second) : !first && !second;
}

} // namespace

std::vector<int>* AssistantAI::SkillList(int job, bool forMany)
{
    List* const list = job == job_mage ? &s_mage : job == job_tao ? &s_warlock : nullptr;
    return !list ? nullptr : forMany ? &list->many : &list->one;
}

std::span<const int> AssistantAI::Links(bool forMany) const
{
    const std::vector<int>* const one = SkillList(m_Self.Job(), false);
    if (one && !one->empty())
        return *SkillList(m_Self.Job(), forMany);
    switch (m_Self.Job()) {
    case job_mage:
        return forMany ? std::span<const int>(kMageMany) : kMage;
    case job_tao:
        return forMany ? std::span<const int>() : kWarlock;
    case job_archer:
        return forMany ? std::span<const int>() : kArcher;
    default:
        return {};
    }
}

const SkillDB* AssistantAI::Learned(int link) const
{
    return Row(m_Self.GetSkillIDByLinkID(uint16_t(link)));
}

// Charms and poisons that it uses up.
bool AssistantAI::HasThingsFor(const SkillDB& skill) const
{
    return !m_Self.Settings.CHECKDRUG_AUTOATTC || skill.JuJuType == juju_null ||
           m_Self.Costs.GetJuJuCount(skill.JuJuType, skill.Id) > 0;
}

// The first that he has learned and can pay. With `isReady` one that rests is passed over.
uint16_t AssistantAI::Best(std::span<const int> links, bool isReady) const
{
    for (const int link : links) {
        const SkillDB* const skill = Learned(link);
        if (!skill || !m_Self.Costs.CheckCostEnough(*skill, false) ||
            (isReady && m_Self.Spells.CheckSkillInCD(skill->Id)))
            continue;
        const bool isStormOn = link == kStorm && LAST_USE_AOETICK && Now() - *LAST_USE_AOETICK < kStormInterval;
        if (HasThingsFor(*skill) && !isStormOn)
            return skill->Id;
    }
    return 0;
}

// Else he fights with his weapon. Who keeps away from monsters does so until he can pay again.
bool AssistantAI::CanCast() const
{
    const auto canPay = [this](int link) {
        const SkillDB* const skill = Learned(link);
        return skill && m_Self.Costs.CheckCostEnough(*skill, false);
    };
    const std::vector<int>* const chosen = SkillList(m_Self.Job(), false);
    if (chosen && !chosen->empty())
        return m_safeDistance > 0 || Best(Links(false), false) || Best(Links(true), false);
    const std::span<const int> first = m_Self.Job() == job_mage  ? std::span<const int>(kMageFirst)
                                       : m_Self.Job() == job_tao ? std::span<const int>(kWarlockFirst)
                                                                 : kArcherFirst;
    const auto usable = std::ranges::find_if(first, [this](int link) {
        const SkillDB* const skill = Learned(link);
        return skill && HasThingsFor(*skill);
    });
    if (usable == first.end() || m_Self.Costs.SkillForbidInCurMap(Learned(*usable)->Id, false))
        return false;
    return m_safeDistance > 0 || std::ranges::any_of(first, canPay) || std::ranges::any_of(Links(false), canPay) ||
           std::ranges::any_of(Links(true), canPay);
}

bool AssistantAI::Summons()
{
    return !Roles().GetServant(m_Self.m_RoleProperty.roleName) &&
           std::ranges::any_of(kSummons, [this](uint16_t link) { return m_Self.Spells.UseLink(link); });
}

bool AssistantAI::HealsSelf()
{
    const bool isHurt = m_Self.GetProperty(role_hp) < m_Self.GetProperty(role_max_hp) / 2;
    return isHurt && (m_Self.Spells.UseLink(HUICHUN_SKILLLINK, true) || m_Self.Spells.UseLink(ZHILIAO_SKILLLINK, true));
}

// A poison if he needs one, else the skill that was chosen before.
uint16_t AssistantAI::PoisonFor(Role& target, uint16_t otherwise)
{
    const bool isWarlock = m_Self.Job() == job_tao;
    if (!isWarlock && !m_AutoDrugAllJob)
        return otherwise;
    const bool wantsBoth = m_bAllowAutoBlueRed && IsOn(AUTO_REDGREEN);
    if (!NeedsPoison(target, wantsBoth))
        return otherwise;
    static constexpr int kOne[] = {DRUG_SKILLLINK}, kMany[] = {MULTIDRUG_SKILLLINK};
    const bool isRecent = LAST_USE_DRUGTICK && Now() - *LAST_USE_DRUGTICK < kPoisonInterval;
    const bool takesOne = !isRecent && (m_Self.Job() != job_mage || !target.IsMonster());
    const uint16_t many = Best(kMany, false);
    uint16_t poison = takesOne ? Best(kOne, false) : uint16_t(0);
    if (!poison || (m_Self.Job() == job_warrior && many && Roles().AroundMonsterCount(&target) >= 2))
        poison = many;
    if (!poison)
        return otherwise;
    if (LAST_USE_DRUGTICK && Now() - *LAST_USE_DRUGTICK < m_RedBlueDrugInterval)
        return isWarlock && !otherwise && !m_Self.Settings.CHECKDRUG_AUTOATTC ? poison : otherwise;
    LAST_USE_DRUGTICK = Now();
    return poison;
}

void AssistantAI::CastAt(Role& target)
{
    if (m_Self.Job() == job_mage && !m_Self.IsMagicShieldOnRole() && m_Self.Spells.UseLink(MAGICSHIELD_SKILLLINK, true))
        return;
    if (m_Self.Job() == job_tao)
        HealsSelf();
    uint16_t skill = Best(Links(false), false);
    if (m_Self.Job() == job_archer) {
        static constexpr int kNear[] = {kArcherNear}, kMany[] = {kArcherMany};
        if (const uint16_t near = Best(kNear, true); near && Roles().GetMonsterCountByDistance(&target, 1) >= 1)
            skill = near;
        if (const uint16_t many = Best(kMany, true); many && Roles().GetMonsterCountByDistance(&target, 2) >= 2)
            skill = many;
    } else if (Roles().AroundMonsterCount(&target) >= m_AOEAroundCount) {
        if (const uint16_t many = Best(Links(true), true))
            skill = many;
    }
    Cast(target, PoisonFor(target, skill));
}

// From here, or from where it reaches.
void AssistantAI::Cast(Role& target, uint16_t id)
{
    const SkillDB* const skill = Row(id);
    if (!skill) {
        StrikeWithWeapon(target);
        return;
    }
    const bool isInReach = m_Self.Reach.InSkillAttacLength(&target, id);
    if (isInReach && m_Self.Reach.CheckFlySkillEnable(id, &target)) {
        if (m_Self.Spells.UseSkill(id, false, &target, OrderedBy::Itself)) {
            m_LastAutoUseSkillTick = Now();
            if (skill->Linkage == kStorm)
                LAST_USE_AOETICK = Now();
        } else {
            Wait("the skill can't be used yet");
        }
        return;
    }
    const int distance = isInReach ? std::max(m_safeDistance, 1) : int(skill->MaxCastDistance);
    if (m_Self.CanMove())
        m_Self.MoveTo(target.GetServerPos(), m_Self.GetMoveType(), distance, eMoveToAction::None, 0);
}

// ---- As the player has arranged it

template <class Use>
bool AssistantAI::First(std::span<const int32_t> links, Use use)
{
    return std::ranges::any_of(links, [&](int32_t link) {
        const uint16_t skill = link > 0 ? m_Self.GetSkillIDByLinkID(uint16_t(link)) : uint16_t(0);
        return skill && m_Self.Costs.CheckSkillCanEnableAndCostEnough(skill) && use(*Row(skill));
    });
}

// The best skill for that one: a curse that he hasn't yet, one for many, then the usual ones. 0 while all rest.
uint16_t AssistantAI::CustomSkillFor(Monster& monster, bool& waits)
{
    const CustomAutoBattleConfiguration& own = CustomAutoBattleConfiguration::Own();
    uint16_t chosen = 0;
    const auto take = [&](const SkillDB& skill) {
        if (m_Self.Spells.CheckSkillInCD(skill.Id))
            return false;
        chosen = skill.Id;
        return true;
    };
    const bool wantsBoth = m_bAllowAutoBlueRed && IsOn(AUTO_REDGREEN);
    const bool isCursed = First(own.drug_skills, [&](const SkillDB& skill) {
        if ((!skill.BuffId && !skill.JuJuType) || (skill.BuffId && monster.HasBuff(skill.BuffId)) ||
            (skill.JuJuType && !NeedsPoison(monster, wantsBoth)))
            return false;
        if (NeedsPoison(monster, false))
            m_Self.Costs.m_LastDrugTemplateID = 0;
        return take(skill);
    });
    if (isCursed)
        return chosen;
    if (Roles().AroundMonsterCount(&monster) >= own.aoe_monster_num &&
        First(own.aoe_skills, [&](const SkillDB& skill) { return skill.MaxTarget >= 2 && take(skill); }))
        return chosen;
    if (First(own.normal_skills, [&](const SkillDB& skill) {
            waits = true;
            return take(skill);
        }))
        return chosen;
    return waits ? uint16_t(0) : RoleDataManager::COMMON_ATTACK_SKILLID;
}

bool AssistantAI::CustomAutoAttackMonster(Monster* monster)
{
    CustomAutoBattleConfiguration& own = CustomAutoBattleConfiguration::Own();
    const bool isWarrior = m_Self.Job() == job_warrior;
    if (monster && (monster->HasMaster() || (isWarrior && !Roles().CheckCanReachMonster(monster, true)))) {
        Choose(nullptr);
        monster = nullptr;
    }
    const auto use = [this](bool onSelf) {
        return [this, onSelf](const SkillDB& skill) {
            return m_Self.Spells.UseSkill(skill.Id, onSelf, nullptr, OrderedBy::Itself);
        };
    };
    const auto useMissing = [this](const SkillDB& skill) {
        return !(skill.BuffId && m_Self.HasBuff(skill.BuffId)) &&
               m_Self.Spells.UseSkill(skill.Id, true, nullptr, OrderedBy::Itself);
    };
    if (own.stuck_times > 0 && own.stuck_current_times >= own.stuck_times && First(own.move_skills, use(false))) {
        own.stuck_current_times = 0;
        return true;
    }
    if (!isWarrior && m_safeDistance > 0 && m_Self.Auto.AroundHasMonster(m_safeDistance)) {
        // Mages keep about whom they fight, warlocks about who fights for them.
        Role* const centre = m_Self.Job() == job_mage  ? Roles().GetCurSelect()
                             : m_Self.Job() == job_tao ? Roles().GetServant(m_Self.m_RoleProperty.roleName)
                                                       : nullptr;
        if (m_Self.Auto.AroundSpaceGridCount(1) < 1)
            ++own.stuck_current_times;
        else if (KeepsAway((centre ? *centre : m_Self).GetServerPos()))
            return true;
    }
    const int64_t most = m_Self.GetProperty(role_max_hp);
    const bool isHurt = own.restore_hp_warn > 0 && most > 0 &&
                        double(own.restore_hp_warn) + 1 > double(m_Self.GetProperty(role_hp)) * 100 / double(most) &&
                        Now() - own.restore_current_tick >= uint32_t(std::max(own.restore_interval, 0));
    if (isHurt && First(own.restore_skills, useMissing)) {
        own.restore_current_tick = Now();
        return true;
    }
    if (First(own.buff_skills, useMissing))
        return true;
    if (!Roles().GetServant(m_Self.m_RoleProperty.roleName) && First(own.summon_skills, use(true)))
        return true;

    const auto goElsewhere = [this] {
        DoPlayerAutoMove();
        m_Self.Targets.SetCurSelectRole(nullptr);
        return false;
    };
    if (!monster)
        monster = FindMonster();
    if (!monster)
        return goElsewhere();
    Choose(monster);
    bool waits = false;
    const uint16_t skill = CustomSkillFor(*monster, waits);
    if (skill == RoleDataManager::COMMON_ATTACK_SKILLID)
        return StrikeWithWeapon(*monster) || goElsewhere();
    if (skill)
        Cast(*monster, skill);
    else
        Wait("all its skills rest");
    return true;
}

#include "game/player/skill_use.h"

#include "game/data/language_texts.h"
#include "game/player/around_player.h"
#include "game/player/player_self.h"
#include "game/player/skill_links.h"
#include "game/protocol/combat_messages.h"
#include "game/protocol/skill_messages.h"
#include "game/roles/role_data_manager.h"
#include "game/scene/known_ways.h"
#include "game/scene/search_path.h"
#include "game/settings/battle_setting.h"
#include "game/settings/game_setting_parse.h"
#include "game/stores/prompts.h"
#include "game/util/controller_mgr.h"

#include <algorithm>

using namespace around;
using namespace protocol;

namespace {

constexpr uint32_t kSpellPatience = 3000; // milliseconds until an answer is given up
constexpr uint32_t kBetweenSpells = 100;
constexpr uint32_t kAfterWalk = 200;               // milliseconds that he stands before the skill for which he came
enum : int32_t { kUntilSign = 1, kAfterSign = 2 }; // parts of skills for which the server gives the sign

// The slot of a strike that is switched on and off.
std::optional<int> SwitchOf(const SkillDB& skill)
{
    if (skill.NormalAttackType < normal_attack_self)
        return skill.NormalAttackType;
    if (skill.NormalAttackType != normal_attack_self)
        return std::nullopt;
    return skill.Linkage == PODUN_SKILLLINK  ? std::optional<int>(PODUN_INDEX)
           : skill.Linkage == POJI_SKILLLINK ? std::optional<int>(POJI_INDEX)
                                             : std::nullopt;
}

} // namespace

void SkillUse::Tell(int text, OrderedBy by) const
{
    if (by == OrderedBy::Player)
        Prompts::AddSysMsg(MultiLanguageManager::Instance().GetText(text));
}

// ---- Whether he may at all

bool SkillUse::MayUse(const SkillDB& skill, OrderedBy by) const
{
    constexpr int kRiding = 60, kOpensStall = 58;
    if (!m_Self.IsAlive() || m_Self.IsStruckDown() || (m_MoveAttackSkillID != 0 && m_Self.IsMoving()))
        return false;
    if (!m_Self.MayFightNow()) {
        Tell(kRiding, by);
        return false;
    }
    if (m_Self.GetInStallState())
        return false;
    if (m_Self.m_ReadyToStall) {
        Tell(kOpensStall, by);
        return false;
    }
    return !m_Self.m_InRushState && !m_Self.m_InAttackBackState &&
           (m_Self.m_EnableUseSkill || skill.IgnoreCanNotUseSkill) &&
           !m_Self.Costs.SkillForbidInCurMap(skill.Id, by == OrderedBy::Player);
}

bool SkillUse::CheckSkillInCD(uint16_t skill)
{
    return m_WaitSpellAckTick || m_Self.m_SkillCDs.IsResting(skill);
}

void SkillUse::Flip(const SkillDB& skill)
{
    const std::optional<int> index = SwitchOf(skill);
    if (!index)
        return;
    uint8_t& isOn = m_Self.Auto.m_SkillSwitch[size_t(*index)];
    isOn = !isOn;
    SkillSwitch request;
    request.id = skill.Id;
    request.active = isOn;
    m_Self.SendPkg(request);
}

// ---- The road

bool SkillUse::UseSkill(uint16_t id, bool atOwnPlace, Role* target, OrderedBy by)
{
    constexpr int kNotRiding = 556;
    const SkillDB* skill = Row(id);
    m_Self.Auto.OnSkillWanted(id);
    if (!skill || !MayUse(*skill, by))
        return false;

    const bool isLearned = m_Self.FindSkill(id);
    if (skill->Switch) {
        if (isLearned)
            Flip(*skill);
        return false;
    }
    if (const uint16_t own = isLearned ? id : m_Self.GetSkillIDByLinkID(skill->Linkage); own && own != id)
        if (!(skill = Row(own)))
            return false;
    if (CheckSkillInCD(skill->Id) || !m_Self.Costs.CheckCostEnough(*skill, by == OrderedBy::Player))
        return false;
    if (m_Self.RoleOnHorse() && !skill->OnRidingCanUse) {
        Tell(kNotRiding, by);
        return false;
    }

    if (skill->Linkage == FIRE_SKILLLINK || skill->IsNewStoreSkill) { // the server stores a charge
        if (skill->Linkage == FIRE_SKILLLINK || m_Self.Charges.Expect(*skill)) {
            SpellOnRole(skill->Id, m_Self.DBID, skill->Linkage);
            m_Self.SkillOnCD(skill->Id);
        }
        return false;
    }

    const bool healsSelf = skill->Linkage == ZHILIAO_SKILLLINK && m_Self.Auto.HealsOnlySelf();
    if (!target && !healsSelf)
        target = Roles().GetCurSelect();
    if (atOwnPlace || (target && !target->IsAliveOrAllowSelectCorpse()))
        target = nullptr;
    if (skill->Type == skill_type_joint) {
        m_Self.SendJoinHitReq(skill->Id, target ? target->DBID : 0);
        return true;
    }
    m_SkillAttacRole = ChooseTarget(*skill, target, atOwnPlace);
    if (ControllerMgr::Instance().IsActive() && CheckSkillMoveAttack(*skill, true))
        return false;

    // He may have to finish something first.
    const Parked later{skill->Id, m_SkillAttacRole, by};
    if (m_Self.IsMoving()) {
        m_Self.StopMove(false);
        if (m_SkillAttacRole) {
            m_MoveEndSpellSkill = later;
            if (atOwnPlace)
                m_MoveEndSpellSkill.target = &m_Self;
        }
        return false;
    }
    if (skill->NullAction)
        return DOUseSkill(*skill, by);
    if (m_Self.GetCurStatus() == STATE_SKILL && !m_Self.IsEndFrame()) {
        if (m_CacheSpellSkill.skill == 0)
            m_CacheSpellSkill = later;
        return false;
    }
    if ((m_Self.IsSwinging() && !m_Self.IsEndFrame()) || m_Self.HasSentNow()) {
        m_AttackEndSpellSkill = later;
        m_Self.m_UseSkillDirect = false;
        return false;
    }
    return DOUseSkill(*skill, by);
}

bool SkillUse::UseLink(uint16_t link, bool atOwnPlace, Role* target, OrderedBy by)
{
    const uint16_t skill = m_Self.GetSkillIDByLinkID(link);
    return skill && UseSkill(skill, atOwnPlace, target, by);
}

Aim SkillUse::ChooseTarget(const SkillDB& skill, Role* target, bool atOwnPlace) const
{
    Role* const locked = m_Self.Targets.LockRole();
    if (skill.NeedTargetClient) {
        Role* chosen = target;
        if (!target) {
            if (skill.Type == skill_type_restore || !skill.Direction)
                chosen = &m_Self;
            if (skill.BeforeCaging && locked)
                chosen = locked;
        } else if (skill.Linkage == IVISIABLE_SKILLLINK ||
                   (skill.Type == skill_type_restore && target->IsMonster() && !target->HasMaster())) {
            chosen = &m_Self;
        }
        const bool isForLiving = RoleDataManager::Instance().SELECT_CORPSE_TYPE == 1 && skill.Type != skill_type_relive;
        return chosen && (chosen->IsAlive() || !isForLiving) ? Aim(chosen) : Aim();
    }
    if (!skill.Direction || skill.FireTime != 0)
        return &m_Self;
    if (target)
        return target;
    if (atOwnPlace)
        return &m_Self;
    return skill.BeforeCaging && locked ? Aim(locked) : Aim::Ground(m_Self.FrontTile());
}

bool SkillUse::CheckCanUseSkill(const SkillDB& skill, OrderedBy by)
{
    return m_Self.MayFightNow() && !m_Self.m_InRushState && !m_Self.m_InAttackBackState &&
           (skill.NullAction || !m_LastUseSkillTimeCL || Now() - *m_LastUseSkillTimeCL >= kBetweenSpells) &&
           skill.Type != skill_type_passive && m_Self.Costs.CheckCostEnough(skill, by == OrderedBy::Player) &&
           !CheckSkillInCD(uint16_t(skill.SkillId));
}

bool SkillUse::DOUseSkill(const SkillDB& skill, OrderedBy by)
{
    if (!CheckCanUseSkill(skill, by))
        return false;
    if (skill.Linkage == RUSH_SKILLLINK)
        return Rush(skill);
    if (!m_SkillAttacRole.IsAliveOrAllowSelectCorpse()) {
        m_SkillAttacRole = {};
        return false;
    }
    if ((skill.JuJuType == juju_juju || skill.JuJuType == juju_poison) &&
        !m_Self.Costs.CheckJuJuOnRole(skill, by == OrderedBy::Player))
        return false;
    const bool findsItsPlace = RoleDataManager::Instance().AutoMoveToSpell && skill.SkillOnGrid;
    if (!findsItsPlace && CheckSkillMoveAttack(skill, false)) {
        m_MoveAttackBy = by;
        return false;
    }
    if (skill.Target_Place) {
        Role* const there = m_SkillAttacRole.Who() ? m_SkillAttacRole.Who()
                                                   : Roles().GetAliveRoleOnServerGrid(m_SkillAttacRole.ServerPos());
        if (there && (there->IsMonster() || there->IsPlayer()))
            m_Self.Targets.SetCurSelectRole(there);
    }
    if (!(skill.NeedTargetClient ? SpellAtTarget(skill) : SpellAtPlace(skill)))
        return false;
    m_Self.SkillOnCD(skill.Id);
    return true;
}

bool SkillUse::Rush(const SkillDB& skill)
{
    const GameBattleSettingData* const battle = GameSettingParse::Instance().GetGameBattleSettingData();
    const bool hasPrey = m_Self.Targets.LockRole() && IsOn(AUTO_RUSH);
    ::Tile goal = m_Self.GetServerPos() + Direction8::GetDirectionOffset(m_Self.GetDir());
    if (const ::Tile pointed = Managers::Scene()->GetMouseTile();
        battle && battle->m_RushUseMouseDir && !hasPrey && pointed != ::Tile::invalid)
        goal = pointed;
    SpellOnGrid(skill, goal, 0);
    m_UseRushStartTime = Now();
    m_IsWaitRush = m_WaitSpellAckTick.has_value(); // else it never left
    m_Self.SkillOnCD(skill.Id);
    return true;
}

bool SkillUse::SpellAtTarget(const SkillDB& skill)
{
    const bool fightsSelf = m_SkillAttacRole.Who() == &m_Self && skill.Type == skill_type_fight && !skill.SelfRelease;
    if (m_SkillAttacRole.IsGround() || fightsSelf) // nobody is there for it
        return false;
    SpellOnRole(skill.Id, m_SkillAttacRole.Id(), skill.Linkage);
    SetUseSkillRestTime(skill.ClientStiffCD);
    return true;
}

bool SkillUse::SpellAtPlace(const SkillDB& skill)
{
    Role* const target = m_SkillAttacRole.Who();
    const bool onGrid = skill.SkillOnGrid && !m_Self.Auto.IsAutoAttac();
    if (target == &m_Self && skill.Type == skill_type_fight && !skill.SelfRelease)
        return false; // nobody fights himself
    if (target && target != &m_Self && !onGrid) {
        SpellOnGrid(skill, target->GetServerPos(), target->DBID);
    } else {
        const std::optional<::Tile> place = PlaceOf(skill, onGrid);
        if (!place)
            return false; // he goes there first
        SpellOnGrid(skill, *place, 0);
    }
    SetUseSkillRestTime(skill.ClientStiffCD);
    m_LastUseSkillTimeCL = Now();
    return true;
}

// The tile that a spell at a place is for. None when the player has to go nearer first.
std::optional<::Tile> SkillUse::PlaceOf(const SkillDB& skill, bool onGrid)
{
    ::Tile place = m_SkillAttacRole.Where();
    const ::Tile here = m_Self.GetServerPos();
    if (place == here && skill.Type == skill_type_restore)
        return place;
    if (onGrid) {
        const ::Tile tapped = std::exchange(m_Self.m_LastClickTile, ::Tile::invalid);
        const ::Tile chosen = tapped != ::Tile::invalid ? tapped : Managers::Scene()->GetMouseTile();
        if (chosen != ::Tile::invalid)
            place = chosen;
    }
    if (skill.Shape == shape_type_line) {
        const eDirection8 way =
            skill.MouseTurn && place != here ? Direction8::GetDirectionByOffset(place - here) : m_Self.GetDir();
        return here + Direction8::GetDirectionOffset(way);
    }
    if (onGrid && RoleDataManager::Instance().AutoMoveToSpell &&
        m_Self.Tile.Distance(place) > int(skill.MaxCastDistance)) {
        m_Self.MoveTo(place, move_run, skill.MaxCastDistance, eMoveToAction::None, 0);
        m_MoveAttackSkillID = skill.Id;
        m_MoveAttackFlag = true;
        m_MoveAttackSkillTick.reset();
        m_Self.m_LastClickTile = place;
        return std::nullopt;
    }
    return place;
}

// ---- Requests

bool SkillUse::SendSpellGridReq(const SpellGrid& atClientTile)
{
    if (World().IsLoading())
        return false;
    SpellGrid request = atClientTile;
    request.target_y = u16(World().GetLogicHeight() - 1 - request.target_y);
    m_Self.SendPkg(request);
    return true;
}

void SkillUse::AwaitAnswer(uint16_t skill)
{
    m_WaitSpellAckTick = Now();
    m_WaitSpellAckSkillID = skill;
}

void SkillUse::SpellOnGrid(const SkillDB& skill, ::Tile tile, uint64_t target)
{
    SpellGrid request;
    request.id = skill.Id;
    request.target_x = u16(tile.x);
    request.target_y = u16(tile.z);
    request.ref_target = target;
    if (skill.MouseTurn && tile != m_Self.Tile)
        m_Self.TurnDirToAttacObj(Aim::Ground(tile));
    if (!SendSpellGridReq(request))
        return;
    SkillCast use{.refTarget = target};
    if (skill.SeverDelay) {
        use.part = kUntilSign;
        m_ReadyToSpellSkill = {skill.Id, tile, {}};
        if (const Role* const there = m_SkillAttacRole ? Roles().GetAliveRoleOnServerGrid(tile) : nullptr)
            m_ReadyToSpellSkill.targets = {there->DBID};
        m_Self.m_UseSkillDirect = false;
    } else {
        use.itemID = uint64_t(m_Self.Costs.m_LastDrugTemplateID);
    }
    m_Self.ShowSkill(skill, World().TileToWorld(tile), target ? std::vector<uint64_t>{target} : std::vector<uint64_t>(),
                     use);
    AwaitAnswer(skill.Id);
    OnSendSkillReq(&skill);
}

void SkillUse::SpellOnRole(uint16_t id, uint64_t role, uint16_t link)
{
    const SkillDB* const skill = Row(id);
    SpellTarget request;
    request.id = id;
    request.target = role;
    if (Role* const target = skill ? Roles().FindRole(role) : nullptr) {
        if (target != &m_Self)
            m_Self.TurnDirToAttacObj(target);
        // Else the server names those whom it hits.
        const bool hitsOne = skill->MaxTarget < 2 || !skill->NeedTarget || skill->MaxCastDistance < 2;
        if (!skill->IsNewStoreSkill && skill->Linkage != FIRE_SKILLLINK && hitsOne)
            m_Self.ShowSkill(*skill, target->GetPosition(), {role});
        if (skill->Linkage == ITEM_MOVE_SKILLLINKID || skill->Linkage == move_skilllinkid)
            m_Self.SetCurStatus(STATE_IDLE);
    }
    m_Self.SendPkg(request);
    AwaitAnswer(link == ITEM_MOVE_SKILLLINKID ? m_WaitSpellAckSkillID : id);
    if (link == move_skilllinkid)
        m_Self.m_MoveSkillUseTime = Now();
    OnSendSkillReq(skill);
}

bool SkillUse::IsByItem(const SkillDB& skill)
{
    return skill.Linkage == ITEM_MOVE_SKILLLINKID || skill.Linkage == ITEM_BACKCITY_SKILLLINKID;
}

void SkillUse::OnSkillNtf(const SkillDB& skill)
{
    if (skill.FireTime != 0)
        return;
    if (!IsByItem(skill) || m_UseSkillRestTime.time == 0)
        m_UseSkillRestTime.start = Now();
    m_Self.StopMove(false);
}

void SkillUse::OnSendSkillReq(const SkillDB* skill)
{
    if (!skill)
        return;
    OnSkillNtf(*skill);
    if (skill->Id == DIG_SKILLID || skill->Type == skill_type_passive || skill->Linkage == FIRE_SKILLLINK ||
        skill->Linkage == RUSH_SKILLLINK || skill->IsNewStoreSkill)
        return;
    m_Self.SetCurStatus(STATE_SKILL);
}

// ---- Skills that wait

void SkillUse::Use(Parked& slot)
{
    const Parked parked = std::exchange(slot, {});
    if (!parked.target)
        return;
    m_SkillAttacRole = parked.target;
    UseSkill(parked.skill, parked.target.Who() == &m_Self, nullptr, parked.by);
}

void SkillUse::UseMoveEndSpell()
{
    Parked spell = std::exchange(m_MoveEndSpellSkill, {}); // a stop would forget it
    if (m_Self.IsMoving()) {
        const ::Tile here = m_Self.GetCurGridPos(); // his own is the next one already
        m_Self.SetPositionTile(here.x, here.z, false, false);
    }
    if (spell.target)
        m_Self.Stand();
    Use(spell);
}

void SkillUse::UseAttackEndSpell()
{
    if (Role* const target = m_AttackEndSpellSkill.target.Who())
        m_Self.Attack(target == &m_Self ? Aim() : Aim(target));
    Parked parked = std::exchange(m_AttackEndSpellSkill, {});
    if (parked.skill)
        UseSkill(parked.skill, false, nullptr, parked.by);
}

bool SkillUse::UseCacheSpell()
{
    if (m_CacheSpellSkill.skill == 0)
        return false;
    if (Role* const target = m_CacheSpellSkill.target.Who(); target && target != &m_Self)
        m_Self.Attack(target);
    const Parked parked = std::exchange(m_CacheSpellSkill, {});
    if (parked.target)
        UseSkill(parked.skill, false, nullptr, parked.by);
    return true;
}

// ---- The walk into range

bool SkillUse::CheckSkillMoveAttack(const SkillDB& skill, bool notMove)
{
    constexpr int kFar = 3000; // tiles to look at
    Role* const target = m_SkillAttacRole.Who();
    if (!m_Self.Settings.m_SkillMoveAttack || !target || target == &m_Self)
        return false;
    const ::Tile here = m_Self.GetServerPos(), there = target->GetServerPos();
    const int distance = target->Tile.Distance(here);
    if (distance >= 1 && distance <= skill.MaxCastDistance)
        return false;
    if (notMove)
        return true;
    const int away = std::max(1, int(m_Self.Settings.m_MoveAttackSkillDistancePer * float(skill.MaxCastDistance)));
    const auto ahead =
        int(there == m_Self.Tile ? m_Self.GetDir() : Direction8::GetDirectionByOffset(there - m_Self.Tile));
    ::Tile best = ::Tile::invalid;
    size_t shortest = SIZE_MAX;
    for (int i = 0; i < int(eDirection8::Max); ++i) {
        const ::Tile step = Direction8::GetDirectionOffset(eDirection8((ahead + i) % int(eDirection8::Max)));
        const ::Tile place{there.x + away * step.x, there.z + away * step.z};
        if (World().IsForbid(place))
            continue;
        const size_t length = KnownWays::Instance().Length(m_Self.Tile, place, kFar);
        if (length < shortest) {
            shortest = length;
            best = place;
        }
    }
    m_Self.m_LastClickTile = target->Tile;
    if (best != ::Tile::invalid) {
        m_Self.MoveTo(best, m_Self.GetMoveType(), 0, eMoveToAction::None, 0);
        m_MoveAttackSkillTick.reset();
        m_MoveAttackSkillID = skill.Id;
        m_MoveAttackFlag = true;
    }
    return true;
}

bool SkillUse::OnWalkEnds()
{
    if (!m_MoveAttackFlag || m_MoveAttackSkillID == 0)
        return false;
    m_MoveAttackFlag = false;
    m_MoveAttackSkillTick = Now();
    return true;
}

void SkillUse::CancelSkillMoveAttack()
{
    m_MoveAttackFlag = false;
    m_MoveAttackSkillID = 0;
    m_MoveAttackSkillTick.reset();
}

// ---- Answers

void SkillUse::OnRoleSpellAck(uint16_t id, bool isRefused)
{
    const SkillDB* const skill = Row(id);
    if (id == m_WaitSpellAckSkillID)
        m_WaitSpellAckSkillID = 0;
    m_WaitSpellAckTick.reset();
    if (skill && skill->Linkage == ITEM_MOVE_SKILLLINKID)
        SetPlayerRestData(skill->ClientStiffCD + kBetweenSpells);
    if (skill && skill->Linkage == RUSH_SKILLLINK)
        m_IsWaitRush = false;
    if (isRefused) {
        m_ReadyToSpellSkill = {};
        m_UseSkillRestTime = {};
        if (m_Self.GetCurStatus() == STATE_USESKILLWAIT && !m_Self.IsMoving())
            m_Self.SetCurStatus(STATE_USESKILLEND);
    } else if (skill && skill->SeverDelay) {
        UseDelaySkill();
    }
}

void SkillUse::RefreshTarget(std::span<const uint64_t> targets)
{
    if (m_ReadyToSpellSkill.skill && !targets.empty())
        m_ReadyToSpellSkill.targets.assign(targets.begin(), targets.end());
}

void SkillUse::UseDelaySkill()
{
    const auto ready = std::exchange(m_ReadyToSpellSkill, {});
    std::vector<uint64_t> living;
    for (const uint64_t id : ready.targets)
        if (const Role* const role = Roles().FindRole(id); role && role->IsAlive())
            living.push_back(id);
    const SkillDB* const skill = Row(ready.skill);
    if (skill && (!living.empty() || ready.targets.empty())) // else those for whom it was have fallen
        m_Self.ShowSkill(*skill,
                         World().TileToWorld(living.empty() ? ready.tile : Roles().FindRole(living.front())->Tile),
                         living, {.part = kAfterSign});
}

// ---- Time

bool SkillUse::IsStiff() const
{
    return Now() - m_UseSkillRestTime.start < m_UseSkillRestTime.time || m_Self.RestsFromMining();
}

void SkillUse::SetUseSkillRestTime(uint32_t milliseconds)
{
    constexpr uint32_t kLongest = 1u << 30;
    m_UseSkillRestTime = {Now(), milliseconds == 0 || milliseconds > kLongest ? 0 : milliseconds + kBetweenSpells};
}

void SkillUse::SetPlayerRestData(uint32_t milliseconds)
{
    m_UseSkillRestTime = {Now(), milliseconds};
}

bool SkillUse::HasRushedWithin(uint32_t milliseconds) const
{
    return m_UseRushStartTime && Now() - *m_UseRushStartTime < milliseconds;
}

void SkillUse::Update()
{
    if (m_WaitSpellAckTick && Now() - *m_WaitSpellAckTick > kSpellPatience) {
        m_WaitSpellAckTick.reset();
        m_IsWaitRush = false;
        m_ReadyToSpellSkill = {};
    }
    if (m_MoveAttackSkillTick && Now() - *m_MoveAttackSkillTick > kAfterWalk) {
        const uint16_t skill = std::exchange(m_MoveAttackSkillID, uint16_t(0));
        m_MoveAttackSkillTick.reset();
        if (Role* const target = m_SkillAttacRole.Who())
            m_Self.Targets.SetCurSelectRole(target);
        if (skill)
            UseSkill(skill, false, m_SkillAttacRole.Who(), m_MoveAttackBy);
    }
}

void SkillUse::Reset()
{
    m_ReadyToSpellSkill = {};
    m_MoveEndSpellSkill = m_AttackEndSpellSkill = m_CacheSpellSkill = {};
    m_WaitSpellAckTick.reset();
    m_WaitSpellAckSkillID = 0;
    m_IsWaitRush = false;
    CancelSkillMoveAttack();
}

// ---- Blows

void SkillUse::SendAttacObj2Sever(const Aim& target, int attackType, uint16_t chargedLink)
{
    constexpr uint16_t kBlow = RoleDataManager::COMMON_ATTACK_SKILLID;
    if (!target)
        return;
    const auto learned = [this](uint16_t link) { return m_Self.GetSkillIDByLinkID(link); };
    uint16_t skill = kBlow;
    switch (attackType) {
    case ATTACK_COMMON:
        break;
    case ATTACK_FIRE:
        skill = learned(chargedLink ? chargedLink : uint16_t(FIRE_SKILLLINK));
        break;
    case ATTACK_CHISHA:
        skill = learned(CHISHA_SKILLLINK);
        break;
    case ATTACK_BANYUE:
        skill = learned(BANYUE_SKILLLINK);
        break;
    case ATTACK_GONGSHA:
        skill = learned(GONGSHA_SKILLLINK);
        break;
    case ATTACK_POJI:
        skill = learned(POJI_SKILLLINK);
        break;
    case ATTACK_PODUN:
        skill = learned(PODUN_SKILLLINK);
        break;
    case ATTACK_DIGMINE:
        skill = DIGMINE_SKILLID;
        break;
    default:
        return;
    }
    if (skill && m_Self.Costs.SkillForbidInCurMap(skill, false))
        skill = skill != kBlow && !m_Self.Costs.SkillForbidInCurMap(kBlow, false) ? kBlow : uint16_t(0);
    if (!skill)
        return;
    const ::Tile there = target.ServerPos();
    SpellGrid request;
    request.id = skill;
    request.target_x = u16(there.x);
    request.target_y = u16(there.z);
    request.ref_target = target.Id();
    request.idx = u16(Now());
    m_Self.SendPaced(request);
}

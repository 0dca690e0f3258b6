// How the player's own role fights: it swings as fast as its weapon lets it, and each swing is the best strike that
// skills, switches and charges allow.
#include "game/lua/game_gui_data_bridge.h"
#include "game/models/audio_define.h"
#include "game/player/around_player.h"
#include "game/player/player_self.h"
#include "game/player/skill_links.h"
#include "game/protocol/combat_messages.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_sounds.h"
#include "game/settings/basic_setting.h"
#include "game/settings/battle_setting.h"
#include "game/util/controller_mgr.h"

#include "engine/core/clock.h"

#include <algorithm>

using namespace protocol;

namespace {

constexpr uint32_t kBattleWait = 3000; // milliseconds with the weapon raised

bool IsSwing(ACTION action)
{
    return action == AVATARACTION_PHYATT || action == AVATARACTION_XPATT || action == AVATARACTION_HORSEPHYATT ||
           RoleDataManager::IsSkillAction(action);
}

} // namespace

// A blow, or a skill in its place.
struct PlayerSelf::Strike {
    AttackType type = ATTACK_COMMON;
    const SkillDB* skill = nullptr; // none for the common blow
    Role* towards = nullptr;        // whom he faces, when it isn't the target
    uint16_t charge = 0;            // the link of the charge that it spends
};

// ---- Whom

void PlayerSelf::Attack(const Aim& target)
{
    SetAttacObj(target.Who());
    m_AttackGround = target.IsGround() ? target.Where() : ::Tile::invalid;
    m_HasAttackObject = bool(target);
}

void PlayerSelf::ClearAttacObj()
{
    Targets.ForgetCounterTarget();
    ::Player::ClearAttacObj();
    m_AttackGround = ::Tile::invalid;
    m_HasAttackObject = false;
    Spells.m_SkillAttacRole = {};
}

void PlayerSelf::ClearAllAttacObject()
{
    ClearAttacObj();
    Targets.SetCurSelectRole(nullptr);
}

// Nothing is left of his health, but he falls only when the blow has landed.
bool PlayerSelf::IsStruckDown() const
{
    return GetProperty(role_max_hp) > 0 && GetProperty(role_hp) <= 0;
}

bool PlayerSelf::MayFightNow() const
{
    return !RoleOnHorse() || RoleDataManager::Instance().FIGHTONHORSE || m_FightOnHorse;
}

bool PlayerSelf::IsSwinging() const
{
    return IsSwing(m_CurAction);
}

void PlayerSelf::Stand()
{
    SetCurAction(RidesLoadedMount() && !UseStandActionOnHourse() ? AVATARACTION_HORSESTAND : AVATARACTION_STAND);
}

void PlayerSelf::ShowSkill(const SkillDB& skill, const glm::vec3& place, const std::vector<uint64_t>& targets,
                           const SkillCast& use)
{
    if (World().Data())
        UseSkill(&skill, place, targets, use);
}

void PlayerSelf::SendJoinHitReq(uint16_t skill, uint64_t target)
{
    const uint64_t hero = Managers::Role()->GetPlayerHeroGUID();
    if (hero == 0)
        return;
    JointHit request;
    request.id = skill;
    request.hero = hero;
    request.target = target;
    SendPkg(request);
}

// ---- How far

const SkillDB* PlayerSelf::StrikeSkill(uint16_t link) const
{
    const SkillDB* const skill = around::Row(GetSkillIDByLinkID(link));
    return skill && (!RoleOnHorse() || skill->OnRidingCanUse) ? skill : nullptr;
}

bool PlayerSelf::CheckChiShaEnable(const Aim& target) const
{
    const ::Tile way = target.ServerPos() - RoleStep::Tile;
    const bool isSecond =
        target && (std::abs(way.x) == 2 || way.x == 0) && (std::abs(way.z) == 2 || way.z == 0) && way != ::Tile::zero;
    return isSecond && Auto.m_SkillSwitch[CHISHA_INDEX] && around::Row(GetSkillIDByLinkID(CHISHA_SKILLLINK));
}

int PlayerSelf::CheckLongFireEnable(Role* target) const
{
    const SkillDB* const fire =
        target && Charges.FireAttackIsReady() ? around::Row(GetSkillIDByLinkID(FIRE_SKILLLINK)) : nullptr;
    if (!fire || fire->MaxCastDistance < 2 || !Reach.InAttacLength(target, fire->MaxCastDistance))
        return 0;
    const bool hasShape = Settings.m_LongFireCheckSkillShape;
    return !hasShape || Reach.TestSkillAttacLengthNew(target, *fire) ? fire->MaxCastDistance : 0;
}

PlayerSelf::Stored PlayerSelf::CheckLongPrestoredSkillEnable(const Aim& target) const
{
    if (!Settings.m_UsePreStoredSkill || !target)
        return {};
    for (const PreStoredSkillData& stored : Charges.GetPreStoreSkillList()) {
        const SkillDB* const skill = stored.Count > 0 ? around::Row(stored.SkillID) : nullptr;
        if (!skill || skill->MaxCastDistance < 2 || !Reach.InAttacLength(target, skill->MaxCastDistance))
            continue;
        if (skill->Shape == shape_type_line && !Reach.InAttacLength(target, skill->ShapeParam1, true))
            return {};
        return {skill->MaxCastDistance, skill->Linkage};
    }
    return {};
}

int PlayerSelf::GetBlowReach(Role* target) const
{
    if (const int fire = CheckLongFireEnable(target); fire >= 2)
        return fire;
    if (const Stored stored = CheckLongPrestoredSkillEnable(target); stored.reach > 0)
        return stored.reach;
    return Reach.GetAttackLength();
}

// ---- In the state of attack

void PlayerSelf::AttackProc()
{
    constexpr uint32_t kAskAgain = 5000; // milliseconds
    if (m_Moving || m_InRushState || Spells.IsWaitRush())
        return;
    if (m_IsGhost && BackToServerPos())
        return;
    if (!m_EnableAttack || IsStruckDown() || !MayFightNow()) {
        SetCurStatus(STATE_IDLE);
        return;
    }
    if (!m_MoveRequests.ServerAckSucess() || Auto.AutoUseKaiTianSkill())
        return;
    // A caster who fights with his fists looks now and then whether he can pay a spell again.
    const bool asks = !m_TickCheckCostEnoughForAnySkillInAttackProc ||
                      Now() - *m_TickCheckCostEnoughForAnySkillInAttackProc > kAskAgain;
    if (Auto.IsAutoAttac() && asks) {
        m_TickCheckCostEnoughForAnySkillInAttackProc = Now();
        if (Auto.CheckCostEnoughForAnySkill()) {
            Targets.SetCurSelectRole(nullptr);
            SetCurStatus(STATE_IDLE);
            return;
        }
    }
    if ((IsSwing(m_CurAction) && !IsEndFrame()) || Spells.IsReadyToSpell())
        return;
    if (m_EndAttacTime && Now() - *m_EndAttacTime < m_BaseAttackStillTick + m_CurAttackStillTick) {
        if (!IsEndFrame())
            return;
        if (Spells.HasAttackEndSpell() || !AttackObject()) {
            DoAttacEnd();
            return;
        }
        SetCurAction(RidesLoadedMount() ? AVATARACTION_HORSESTAND : AVATARACTION_ATTSTAND);
        m_BattleIdleStartTime = Now();
        return;
    }
    if (m_CancelAttakProc && IsEndFrame()) {
        m_BattleIdleTime = kBattleWait;
        m_EndAttacTime = m_BattleIdleStartTime = Now();
        SetCurStatus(STATE_BATIDLE);
        ClearAttacObj();
        Commands.StopCommand();
        m_CancelAttakProc = false;
    } else if (m_UseSkillDirect && AttackObject()) {
        Swing();
    } else {
        EndSwing();
    }
}

// The fight goes on with the next swing, unless there is nobody left.
void PlayerSelf::EndSwing()
{
    const Aim target = AttackObject();
    if (std::exchange(m_DisableControllerMove, false) || !target || target.IsGround() || !target.IsAlive()) {
        DoAttacEnd();
        return;
    }
    if (Spells.HasAttackEndSpell())
        Spells.UseAttackEndSpell();
    if (HasJoinHit())
        SetCurStatus(STATE_JOINHIT);
    else
        m_UseSkillDirect = true;
}

// True when something has taken the place of the fight.
bool PlayerSelf::DoAttacEnd()
{
    if (HasJoinHit()) {
        SetCurStatus(STATE_JOINHIT);
        return true;
    }
    if (Spells.HasAttackEndSpell()) {
        Spells.UseAttackEndSpell();
        return true;
    }
    m_BattleIdleTime = kBattleWait;
    m_BattleIdleStartTime = Now();
    SetCurStatus(STATE_BATIDLE);
    if (AttackObject().IsGround())
        Attack({});
    Targets.EndForced();
    return false;
}

// ---- A swing

// None when nobody is in reach.
Aim PlayerSelf::FindStrikeTarget()
{
    Role* const locked = Targets.LockRole();
    if (AttackObject().IsGround() && !locked)
        Attack(Aim::Ground(FrontTile()));
    const Aim prey = AttackObject();
    if (const int fire = Targets.IsForced() ? 0 : CheckLongFireEnable(prey.Who()); fire >= 2) {
        m_CurAttacLength = fire;
        return prey;
    }
    if (Job() == job_warrior && Auto.GetWarriorAutoSkillEnable())
        m_CurAttacLength = 2;
    Aim target = locked ? Aim(locked) : Aim();
    if (Reach.InAttacLength(prey, m_CurAttacLength))
        target = prey;
    if (m_CurAttacLength == 2 && target && !Reach.InAttacLength(target, 1) && !CheckChiShaEnable(target)) {
        m_CurAttacLength = 1;
        target = prey; // he has to go nearer
    }
    if (const Stored stored = CheckLongPrestoredSkillEnable(target); stored.reach > 0)
        m_CurAttacLength = stored.reach;
    return target ? target : prey;
}

void PlayerSelf::Swing()
{
    const Aim target = FindStrikeTarget();
    if (!target) {
        m_BattleIdleStartTime = Now();
        SetCurStatus(STATE_BATIDLE);
        return;
    }
    if (!target.IsAlive() || !IsEndFrame())
        return;
    const int distance = target.ServerPos().Distance(GetCurGridPos());
    const auto rushes = [&] {
        return around::IsOn(AUTO_RUSH) && !target.IsGround() && Spells.UseLink(RUSH_SKILLLINK, false, target.Who());
    };
    if (Settings.m_UseRushBeforeAttack && distance == 1 && rushes())
        return;
    if (BackToServerPos())
        return;
    if (Settings.m_AutoSkillLock && target.Who())
        Targets.SetCurSelectRole(target.Who());
    TurnDirToAttacObj(target);
    m_UseSkillDirect = false;
    if (distance > std::max(m_CurAttacLength, 1)) {
        if (IsArounded()) {
            SetCurStatus(STATE_BATIDLE);
        } else {
            Attack(target);
            Targets.UseCommonAttack();
        }
        return;
    }
    m_CurAttacLength = 1;
    const ::Tile way = target.Where() - RoleStep::Tile;
    Role* const behind =
        way == ::Tile::zero
            ? nullptr
            : Managers::Role()->GetAliveRoleOnServerGrid(
                  target.Where() + Direction8::GetDirectionOffset(Direction8::GetDirectionByOffset(way)));
    const Strike strike = ChooseStrike(target, behind, distance);

    SetCurAction(RidesLoadedMount() ? AVATARACTION_HORSEPHYATT : AVATARACTION_PHYATT);
    const SkillDB* shown = strike.skill;
    if (!shown && around::IsOn(SHOWCHISHAALWAYS) && Auto.m_SkillSwitch[CHISHA_INDEX])
        shown = StrikeSkill(CHISHA_SKILLLINK);
    if (!shown)
        shown = around::Row(RoleDataManager::COMMON_ATTACK_SKILLID);
    if (shown)
        ShowSkill(*shown, World().TileToWorld(target.Where()),
                  target.Who() ? std::vector<uint64_t>{target.Id()} : std::vector<uint64_t>());
    if (strike.towards)
        TurnDirToAttacObj(strike.towards);
    if (strike.type == ATTACK_COMMON)
        RoleSounds::PlayPhyAttacSound(*this);
    else if (strike.type == ATTACK_GONGSHA)
        RoleSounds::PlayGongShaSound(*this);
    m_EndAttacTime = Now();
    const bool thrustsAnyway =
        strike.type == ATTACK_COMMON && Settings.m_ChiShaAlways && shown && shown->Linkage == CHISHA_SKILLLINK;
    Spells.SendAttacObj2Sever(target, thrustsAnyway ? ATTACK_CHISHA : strike.type, strike.charge);
    if (strike.charge) {
        if (strike.charge == FIRE_SKILLLINK)
            Charges.SubFireCount(Now());
        else
            Charges.SubPreStoredSkillCount(strike.charge);
        GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_SKIllAPPLY, int(strike.charge));
    }
    if (!Settings.m_UseRushBeforeAttack)
        rushes();
}

// The first that he can do now: what is charged, the thrust over a tile, what is switched on, the common blow.
PlayerSelf::Strike PlayerSelf::ChooseStrike(const Aim& target, Role* behind, int distance) const
{
    const bool isRole = !target.IsGround(), isForced = Targets.IsForced();
    const auto canPay = [this](const SkillDB* skill, bool tells = false) {
        return skill && Costs.CheckCostEnough(*skill, tells);
    };
    if (const Stored stored = isRole ? CheckLongPrestoredSkillEnable(target) : Stored(); stored.reach > 0) {
        const SkillDB* const skill = StrikeSkill(stored.link);
        return skill ? Strike{ATTACK_FIRE, skill, nullptr, stored.link} : Strike();
    }
    if (isRole && !isForced && CheckLongFireEnable(target.Who()) >= 2) {
        const SkillDB* const fire = StrikeSkill(FIRE_SKILLLINK);
        return fire ? Strike{ATTACK_FIRE, fire, nullptr, FIRE_SKILLLINK} : Strike();
    }
    if (distance == 2) {
        const SkillDB* const thrust = StrikeSkill(CHISHA_SKILLLINK);
        return canPay(thrust) ? Strike{ATTACK_CHISHA, thrust, behind} : Strike();
    }
    if (isRole && !isForced && Charges.FireAttackIsReady()) {
        const SkillDB* const fire = StrikeSkill(FIRE_SKILLLINK);
        return canPay(fire) ? Strike{ATTACK_FIRE, fire, nullptr, FIRE_SKILLLINK} : Strike();
    }
    if (isRole && !isForced && Auto.GongShaCount() > 0 && Auto.m_SkillSwitch[GONGSHA_INDEX]) {
        const SkillDB* const heart = StrikeSkill(GONGSHA_SKILLLINK);
        return canPay(heart, !Auto.IsAutoAttac()) ? Strike{ATTACK_GONGSHA, heart} : Strike();
    }
    return SwitchedStrike(target, behind).value_or(Strike());
}

std::optional<PlayerSelf::Strike> PlayerSelf::SwitchedStrike(const Aim& target, Role* behind) const
{
    const auto strike = [this](AttackType type, uint16_t link, Role* towards = nullptr) {
        const SkillDB* const skill = StrikeSkill(link);
        return skill && Costs.CheckCostEnough(*skill, !Auto.IsAutoAttac()) ? std::optional(Strike{type, skill, towards})
                                                                           : std::nullopt;
    };
    const auto isOn = [this](SkillSwitchIndex index) { return Auto.m_SkillSwitch[size_t(index)] != 0; };
    if (isOn(PODUN_INDEX))
        return strike(ATTACK_PODUN, PODUN_SKILLLINK);
    if (isOn(POJI_INDEX))
        return strike(ATTACK_POJI, POJI_SKILLLINK);
    if (behind && isOn(CHISHA_INDEX))
        return strike(ATTACK_CHISHA, CHISHA_SKILLLINK, behind);
    if (target && !Targets.IsForced() && isOn(BANYUE_INDEX))
        if (const auto sweep = strike(ATTACK_BANYUE, BANYUE_SKILLLINK); sweep && SweepHits(*sweep->skill))
            return sweep;
    return std::nullopt;
}

// Whether the sweep before him, or all about him, finds enough.
bool PlayerSelf::SweepHits(const SkillDB& sweep) const
{
    constexpr int kAllAround = 4;
    const int first = sweep.ShapeParam1 == kAllAround ? -3 : -1, last = sweep.ShapeParam1 == kAllAround ? 4 : 2;
    int victims = 0;
    for (int turn = first; turn <= last; ++turn) {
        const auto direction = eDirection8((int(GetDir()) + turn + 8) % 8);
        const Role* const role =
            Managers::Role()->GetAliveRoleOnServerGrid(RoleStep::Tile + Direction8::GetDirectionOffset(direction));
        victims += role && Targets.CanAttackTarget(role) &&
                   !(role->IsMonster() && (role->IsMyServant() || !role->CanSelect()));
    }
    return victims > (around::IsOn(SMART_BANYUE) ? 1 : 0);
}

// ---- Standing

void PlayerSelf::IdleProc()
{
    constexpr double kAfterStick = 0.1; // seconds
    if (HasJoinHit()) {
        SetCurStatus(STATE_JOINHIT);
        return;
    }
    if (ControllerMgr::Instance().IsActive() && engine::Clock::GameTime() - m_LastControllerTime < kAfterStick)
        return;
    if (!m_IsGhost && !m_Moving && World().IsForbid(RoleStep::Tile) && BackToServerPos())
        return;
    if (m_InRushState || Spells.IsWaitRush() || ProcessAutoMove())
        return;
    if (!IsAlive() && m_CurAction != AVATARACTION_DIE) {
        m_CurState = STATE_DIE;
        return;
    }
    ::Player::IdleProc();
    if (m_FollowRoleID != 0) {
        SetCurStatus(STATE_FOLLOW);
        return;
    }
    if (around::IsOn(AUTO_HIDE) && !m_InInvisiableState)
        Auto.AutoUseSkill(GetSkillIDByLinkID(IVISIABLE_SKILLLINK));
}

void PlayerSelf::BattleIdle()
{
    if (HasJoinHit()) {
        SetCurStatus(STATE_JOINHIT);
        return;
    }
    if (ProcessAutoMove())
        return;
    if (!HasAutoMove())
        DestroyClickMoveEffect();
    if (!m_MoveRequests.ServerAckSucess() && !RoleOnHorse())
        return Keep(AVATARACTION_ATTSTAND);
    BattleIdleProc();
}

// ---- Spells

void PlayerSelf::SkillProc()
{
    if (Spells.IsReadyToSpell() || !IsEndFrame() || Spells.UseCacheSpell())
        return;
    if (m_DigMineTile != ::Tile::invalid && Reach.InAttacLength(Aim::Ground(m_DigMineTile), 1)) { // else he has left it
        SetCurStatus(STATE_DIGMINE);
        return;
    }
    m_BattleIdleStartTime = Now();
    SetCurStatus(STATE_BATIDLE);
    EndUseSkillProc();
}

// A warrior goes back to his blows.
void PlayerSelf::EndUseSkillProc()
{
    if (!IsEndFrame())
        return;
    const Aim prey = AttackObject();
    if (prey.Who() && prey.IsAlive() && Job() == job_warrior)
        return Commands.PushAttackTargetCommand(Targets.GetCommonAttackSkillId(), prey.Id());
    m_BattleIdleStartTime = Now();
    m_BattleIdleTime = kBattleWait;
    SetCurStatus(STATE_BATIDLE);
}

// ---- Hits taken

void PlayerSelf::BeAttack(uint64_t attacker, int64_t hp, int64_t mp, int32_t type, int32_t skill)
{
    ShowHit(attacker, hp, mp, type, false);
    if (hp >= 0 && !(mp < 0 && Managers::Role()->m_ShowMpHurt))
        return;
    if (const Role* const role = Managers::Role()->FindRole(attacker))
        Targets.AddAttacker(*role);
    Potions.SelfOnAttack(attacker);
    PlayPlayerSound(STATE_DAMAGE, attacker, skill);
}

// ---- Each frame

void PlayerSelf::UpdateState()
{
    switch (GetCurStatus()) {
    case STATE_BATIDLE:
        return BattleIdle();
    case STATE_SKILL:
        return SkillProc();
    case STATE_USESKILLWAIT:
        return StopMove(false);
    case STATE_USESKILLEND:
        return EndUseSkillProc();
    case STATE_DIGMINE:
        return DigMineProc();
    case STATE_FOLLOW:
        Targets.SetCurSelectRole(nullptr);
        Commands.StopCommand();
        return FollowProc();
    default:
        return ::Player::UpdateState();
    }
}

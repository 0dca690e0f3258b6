#include "game/player/assistant_ai.h"

#include "game/base/debug.h"
#include "game/lua/lua_manager.h"
#include "game/player/around_player.h"
#include "game/player/player_self.h"
#include "game/player/skill_links.h"
#include "game/roles/role_data_manager.h"
#include "game/session/game_status.h"
#include "game/util/controller_mgr.h"

#include "engine/core/random.h"

#include <algorithm>

using namespace around;
using namespace protocol;

namespace {

constexpr int kWholeMap = 5000;                         // half a side of the area that everything lies in
constexpr int kPauseStanding = 100, kPauseWalking = 30; // steps after a search that found nobody

} // namespace

// ---- Its time

void AssistantAI::Begin()
{
#define READ(type, member, name, missing) member = LuaManager::Instance().GetLuaGlobal<type>(name, missing);
    ASSISTANT_SETTINGS(READ)
#undef READ
    m_Self.Costs.m_AllowAutoBlueRed = m_bAllowAutoBlueRed;
    const bool keepsAway = LuaManager::Instance().GetLuaGlobal("MakeSureSafeDistance", true);
    m_safeDistance = s_safeDistance.value_or(keepsAway ? LuaManager::Instance().GetLuaGlobal("SafeDistance", 1) : 0);
    m_Area.reset();
}

void AssistantAI::SetEnable(bool on)
{
    if (std::exchange(m_Enable, on) == on || !on)
        return;
    m_SearchTimer = 0;
    m_AutoMoveStart = false;
    m_StillSince = Now();
    if (m_bUseAutoSearchMonsterRect)
        m_Area.reset();
    constexpr int kInSight = 15; // tiles
    const Role* const chosen = m_Self.IsPlayerSelf() ? Roles().GetCurSelect() : nullptr;
    if (chosen && chosen->Tile.Distance(m_Self.Tile) > kInSight)
        Choose(nullptr); // else he would run back to whom he fought before he came here
}

void AssistantAI::SetAutoAttackMonsterDetectionRange(int width, int height)
{
    m_bUseAutoSearchMonsterRect = true;
    m_AutoSearchMonsterRectWidth = width;
    m_AutoSearchMonsterRectHeight = height;
    m_Area.reset();
}

void AssistantAI::OnJumpMap()
{
    if (m_AreaMap != World().MapName)
        m_Area.reset();
}

const TileArea& AssistantAI::Area()
{
    if (!m_Area) {
        m_AreaMap = World().MapName;
        const Tile here = m_Self.GetServerPos();
        const int width = m_AutoSearchMonsterRectWidth, height = m_AutoSearchMonsterRectHeight;
        m_Area = m_bUseAutoSearchMonsterRect ? TileArea{here.x - width / 2, here.z - height / 2, width, height}
                                             : TileArea::Around(here, kWholeMap);
    }
    return *m_Area;
}

void AssistantAI::Wait(const char* reason)
{
    m_Reason = reason;
}

void AssistantAI::Update()
{
    constexpr uint32_t kLong = 60'000; // milliseconds
    if (!m_Enable || m_Self.IsDead)
        return;
    if (MayAct())
        Step();
    const bool isBusy =
        m_Self.Tile != m_StillAt || m_Self.GetCurStatus() == STATE_ATTACK || m_Self.GetCurStatus() == STATE_SKILL;
    if (isBusy) {
        m_StillAt = m_Self.Tile;
        m_StillSince = Now();
    } else if (Now() - m_StillSince > kLong) {
        m_StillSince = Now();
        CDebug::Log("The assistant has stood still for a minute: {0}", m_Reason);
    }
}

bool AssistantAI::MayAct()
{
    if (ControllerMgr::Instance().IsActive() || m_Self.Pointer.IsHeld()) {
        m_SearchTimer = 0;
        if (m_bUseAutoSearchMonsterRect)
            m_Area.reset(); // he hunts where he is led to
        Wait("the player leads the role himself");
        return false;
    }
    if (m_Self.GetInStallState() || m_Self.m_IsStone || m_Self.Targets.CounterAttackID() > 1) {
        Wait("the role sells, is a stone, or strikes back");
        return false;
    }
    return true;
}

// ---- A step

void AssistantAI::Choose(Role* role)
{
    m_Self.Targets.SetCurSelectRole(role);
    Roles().SetCurSelect(role);
}

// Counts the steps after a search that found nobody who can be reached.
bool AssistantAI::SearchesAgain(int steps)
{
    if (m_SearchTimer == 0 || GameStatus::Instance().m_ToggleAutoBattleLogic)
        return true;
    if (++m_SearchTimer <= steps) {
        Wait("nobody can be reached from here");
        return false;
    }
    m_SearchTimer = 0;
    return true;
}

bool AssistantAI::HasMonsters() const
{
    return std::ranges::any_of(Roles().GetAllMonsters(), [&](const Monster* monster) {
        return !monster->HasMaster() && !monster->IsAttackByOtherPlayer() && m_Self.Targets.CanAttackTarget(monster);
    });
}

Monster* AssistantAI::FindMonster()
{
    Monster* const monster = Roles().GetNearestMonster(Area(), !m_Self.IsPlayerSelf());
    if (!monster && HasMonsters())
        m_SearchTimer = 1;
    return monster;
}

// No movement has to end first. Whoever has just arrived still has his legs apart, and goes on without a stop.
bool AssistantAI::IsAtLeisure() const
{
    constexpr ACTION kStands[] = {AVATARACTION_STAND, AVATARACTION_ATTSTAND, AVATARACTION_HORSESTAND};
    return std::ranges::find(kStands, m_Self.m_CurAction) != std::end(kStands) ||
           (!m_Self.IsMoving() && m_Self.MovesLegs());
}

void AssistantAI::Step()
{
    const bool isCustom = GameStatus::Instance().m_ToggleAutoBattleLogic;
    Role* target = Roles().GetCurSelect();
    if (target && !RoleDataManager::Instance().canAttackTargetInCurrentMode(target)) {
        Choose(nullptr);
        target = nullptr;
    }
    if (target && !isCustom) {
        if (target->IsMonster() && target->IsMyServant()) {
            Choose(nullptr);
            m_Self.SetCurStatus(STATE_IDLE);
            return m_Self.ClearAttacObj();
        }
        if (m_Self.Job() == job_warrior && m_SearchTimer == 0 && !Roles().CheckCanReachMonster(target, true)) {
            target = FindMonster();
            Choose(target);
            if (!target && m_SearchTimer != 0) {
                DoPlayerAutoMove();
                return;
            }
        }
        if (target && m_Self.Job() == job_warrior && m_AutoDrugAllJob &&
            m_Self.Reach.InSkillAttacLength(target, RoleDataManager::COMMON_ATTACK_SKILLID))
            if (const uint16_t poison = PoisonFor(*target, 0))
                Cast(*target, poison);
    }

    const RoleState state = m_Self.GetCurStatus();
    if (state != STATE_IDLE && state != STATE_BATIDLE) {
        if (m_Self.IsMoving())
            return CheckAutoAttacStatus();
        if (state == STATE_SKILL || !m_Self.Settings.CHECKDRUG_AUTOATTC)
            return Wait("the role is busy");
    }
    if (target && !IsAtLeisure())
        return Wait("a movement isn't over");
    if (state == STATE_BATIDLE && Now() - m_Self.m_BattleIdleStartTime <= 60 * m_DelayCoefficient)
        return Wait("the last blow isn't long ago");
    if (!SearchesAgain(kPauseStanding))
        return;
    if (Roles().m_SearchPlayer) { // whoever is fought already comes first
        Role* const chosen = target ? target : Roles().GetNearestAttackablePlayer();
        if (chosen && !chosen->IsMonster() && AutoAttacPlayer(*chosen))
            return;
    } else if (target && !target->IsMonster() && m_Self.Settings.AUTOFIGHT_ISATTACPLAYER) {
        AutoAttacPlayer(*target);
        return;
    }
    AutoAttacMonster();
}

// On the way to nowhere in particular: something to fight may have come into reach.
void AssistantAI::CheckAutoAttacStatus()
{
    Wait("the role is on its way");
    const Role* const target = Roles().GetCurSelect();
    if ((target && !m_Self.HasAutoMove()) || Roles().IsItemOnGrid(m_Self.AutoMovePos()) ||
        !SearchesAgain(kPauseWalking))
        return;
    const bool isCaster = m_Self.Job() == job_mage || m_Self.Job() == job_tao;
    if (isCaster && m_safeDistance > 0 && m_Self.Auto.AroundHasMonster(m_safeDistance))
        return;
    const bool hasPlayer = Roles().m_SearchPlayer && Roles().GetNearestAttackablePlayer();
    if (!hasPlayer && !FindMonster())
        return;
    m_Self.StopMove(false);
    m_Self.ForgetAutoMove();
}

// The scripts may want no looting beside monsters.
bool AssistantAI::MayLoot() const
{
    const GameStatus& status = GameStatus::Instance();
    const Role* const monster = status.m_NoPickUpWhenMonstersAround ? Roles().GetNearestMonster() : nullptr;
    return !monster || monster->Tile.Distance(m_Self.Tile) > int(status.m_CustomMonsterDistance);
}

void AssistantAI::AutoAttacMonster()
{
    Role* const chosen = Roles().GetCurSelect();
    auto* monster = chosen && chosen->IsMonster() && m_Self.Targets.CanAttackTarget(chosen)
                        ? static_cast<Monster*>(chosen)
                        : nullptr;
    if (!monster && MayLoot() && m_Self.Loot.Fetch(m_SearchItemDistance))
        return Wait("it fetches something from the ground");
    if (GameStatus::Instance().m_ToggleAutoBattleLogic) {
        CustomAutoAttackMonster(monster);
        return;
    }
    if (!monster) {
        monster = FindMonster();
        if (!monster) {
            m_Self.Targets.SetCurSelectRole(nullptr);
            if (!m_Self.IsMoving())
                DoPlayerAutoMove();
            return;
        }
        Choose(monster);
    }
    FightByClass(monster);
}

bool AssistantAI::AutoAttacPlayer(Role& player)
{
    Choose(&player);
    FightByClass(&player);
    return Roles().GetCurSelect();
}

bool AssistantAI::StrikeWithWeapon(Role& target)
{
    Wait("blows are forbidden here");
    if (m_Self.Costs.SkillForbidInCurMap(RoleDataManager::COMMON_ATTACK_SKILLID, false))
        return false;
    Wait("the blow doesn't come about");
    m_Self.Attack(&target);
    m_Self.Targets.UseCommonAttack();
    return true;
}

void AssistantAI::FightByClass(Role* target)
{
    if (!target)
        return;
    if (m_Self.Job() == job_warrior || !CanCast()) {
        if (m_Self.Job() != job_tao || !HealsSelf()) // that needs no charms
            StrikeWithWeapon(*target);
        return;
    }
    const uint32_t delay = 30 * m_DelayCoefficient;
    if (m_Self.Job() == job_tao)
        Summons();
    if (KeepsAway(m_Self.GetServerPos()))
        return;
    Choose(target);
    if (m_MageTaoAutoUseSkill && m_Self.Job() != job_archer && m_Self.Auto.AutoUseKaiTianSkill(target))
        return;
    if (m_LastAutoUseSkillTick && Now() - *m_LastAutoUseSkillTick <= delay)
        return Wait("the last spell isn't long ago");
    CastAt(*target);
}

// ---- Ways

// To any open tile of the area; each is as likely as the others.
bool AssistantAI::DoPlayerAutoMove()
{
    constexpr int kTries = 200;
    Wait("there is nobody to fight, and no way to go");
    if (!m_Self.CanMove())
        return false;
    if (m_Self.HasAutoMove())
        return m_Self.DoAutoMove();
    const Map& map = World();
    const TileArea& area = Area();
    const int x = std::max(area.x, 0), z = std::max(area.z, 0);
    const int width = std::min(area.x + area.width, map.GetLogicWidth()) - x;
    const int height = std::min(area.z + area.height, map.GetLogicHeight()) - z;
    if (width <= 0 || height <= 0)
        return false;
    int at = 0;
    const auto tile = [&] { return Tile{x + at % width, z + at / width}; };
    for (int tries = 0; tries < kTries; ++tries) {
        at = engine::Random::Int(0, width * height - 1);
        if (!map.IsTerrainForbid(tile()))
            return m_Self.AutoMoveTo(tile());
    }
    for (int tries = 0; tries < width * height; ++tries) {
        at = (at + 1) % (width * height);
        if (!map.IsTerrainForbid(tile()))
            return m_Self.AutoMoveTo(tile());
    }
    return false;
}

// Whoever casts steps back from monsters that stand beside him: about that place, to where they are furthest.
bool AssistantAI::KeepsAway(Tile middle)
{
    constexpr int kRadius = 6;
    if (m_safeDistance <= 0 || !m_Self.Auto.AroundHasMonster(m_safeDistance) ||
        m_Self.Auto.AroundSpaceGridCount(1) <= 0)
        return false;
    if (!(m_AutoMoveStart = !m_AutoMoveStart))
        return false;
    if (m_Self.HasAutoMove())
        return true;
    std::vector<Tile> monsters;
    for (Monster* const monster : Roles().GetAllMonsters())
        if (!monster->HasMaster() && monster->IsAlive())
            monsters.push_back(monster->GetServerPos());
    Tile best = Tile::invalid;
    int most = 1;
    for (int z = middle.z - kRadius; z <= middle.z + kRadius; ++z)
        for (int x = middle.x - kRadius; x <= middle.x + kRadius; ++x) {
            const Tile tile{x, z};
            if (World().IsForbid(tile) || !Area().Has(tile)) // nor does he leave where he hunts
                continue;
            int score = 0;
            for (const Tile monster : monsters) {
                const int distance = monster.Distance(tile);
                score += distance > 1 ? distance : -5;
            }
            if (score > most) {
                most = score;
                best = tile;
            }
        }
    return best != Tile::invalid && m_Self.AutoMoveTo(best);
}

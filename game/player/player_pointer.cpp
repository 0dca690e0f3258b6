#include "game/player/player_pointer.h"

#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/gui/window_script.h"
#include "game/player/around_player.h"
#include "game/player/game_proc.h"
#include "game/player/player_self.h"
#include "game/player/under_pointer.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_manager.h"
#include "game/session/game_status.h"
#include "game/settings/basic_setting.h"
#include "game/settings/game_setting_parse.h"
#include "game/util/controller_mgr.h"

#include "engine/core/clock.h"
#include "engine/core/input.h"
#include "engine/gfx/camera.h"

#include <algorithm>
#include <cmath>

using namespace around;
using namespace protocol;
namespace Key = engine::Key;

namespace {

constexpr const char* kCancelWindow = "CancelAutoAttac";

// RoleDataManager::STALL_OPEN_TYPE, how one looks into a stall; others are by both
enum { ByRole, ByTitle };

uint64_t s_runner = 0; // the role that keeps running

bool IsHeldKey(int left, int right)
{
    return engine::Input::IsKeyHeld(left) || engine::Input::IsKeyHeld(right);
}

bool IsControl()
{
    return IsHeldKey(Key::LeftControl, Key::RightControl);
}

bool IsMine(::Tile tile)
{
    return World().IsTileType(tile.x, tile.z, eTilePropType::DickPro);
}

} // namespace

// ---- A tap

void PlayerPointer::Tap(Role* role, ::Tile tile)
{
    if (role == &m_Self)
        role = nullptr;
    const bool isSteered = ControllerMgr::Instance().IsActive();
    const bool isPrey = m_Self.Targets.CanAttackTarget(role);
    if (isSteered)
        m_bLbtnDownFlg = false;
    if (IsPressWalk() && !isSteered && !(FirstSkills::IsPrepared() && (!role || isPrey)) &&
        (!role || role != Roles().GetCurSelect())) {
        m_bLbtnDownFlg = true;
        return Press(role, tile);
    }
    if (m_Self.GetInStallState()) {
        m_Self.Targets.SetCurSelectRole(role);
        return Roles().SetCurSelect(role);
    }
    if (TapStallTitle())
        return;
    m_Self.m_LastClickTile = tile;
    if (FirstSkills::IsPrepared() && (!role || isPrey)) {
        if (role)
            Roles().SetCurSelect(role);
        m_Self.Spells.UseSkill(uint16_t(FirstSkills::PreparedSkill()));
    } else if (role) {
        TapRole(*role);
    } else {
        m_Self.LastTarget = 0;
        m_Self.StopFollow();
        if (Roles().m_ClickGroundCancleObj) {
            Roles().SetCurSelect(nullptr);
            m_Self.Targets.SetCurSelectRole(nullptr);
        }
        if (!CancelsAutoFight() && !m_Self.Auto.IsAutoAttac() && !isSteered && m_Self.GetCurStatus() != STATE_SKILLWAIT)
            TapGround(tile);
    }
}

bool PlayerPointer::TapStallTitle()
{
    if (RoleDataManager::Instance().STALL_OPEN_TYPE == ByRole)
        return false;
    const auto& players = Roles().GetNearbyPlayers();
    const auto keeper = std::ranges::find_if(
        players, [](const Player* player) { return player->GetInStallState() && player->OnStallTitleClick(); });
    if (keeper == players.end())
        return false;
    m_Self.Targets.SetCurSelectRole(*keeper);
    m_Self.OnQueryPlayerStall((*keeper)->DBID, false);
    return true;
}

void PlayerPointer::TapRole(Role& role)
{
    if (m_Self.First.CheckFirstUseSkill(&role))
        return;
    if (m_Self.Targets.CanAttackTarget(&role)) {
        const auto* const player = role.IsMonster() ? nullptr : static_cast<const Player*>(&role);
        if (player && player->GetInStallState()) {
            Roles().SetCurSelect(&role);
            if (RoleDataManager::Instance().STALL_OPEN_TYPE != ByTitle)
                m_Self.OnQueryPlayerStall(role.DBID, false);
            return;
        }
        return m_Self.Targets.MouseAttack(role);
    }
    Roles().SetCurSelect(&role);
    if (!role.IsNpc() && !role.m_IsSelectTalk)
        return;
    if (uint32_t(role.Tile.Distance(m_Self.Tile)) < GameStatus::Instance().m_NPCTalkDistance) {
        m_Self.StopMove(false);
        m_Self.Commands.StopCommand();
        m_Self.ClearAutoMoveData();
        m_Self.DestroyClickMoveEffect();
        m_Self.SelectNPC(role);
    } else {
        m_Self.Commands.PushMoveCommand(role.Tile, 1, eMoveToAction::Talk, role.DBID);
    }
}

void PlayerPointer::TapGround(::Tile tile)
{
    constexpr double kInterval = 0.05; // seconds between two taps on the way
    const double now = engine::Clock::GameTime();
    if (tile != ::Tile::invalid)
        m_Self.LeaveMine();
    if (tile == m_Self.GetCurGridPos())
        return m_Self.Loot.DoPickUpItem(PickUp::Force);
    if (tile == ::Tile::invalid || tile == m_Self.Tile || (m_Self.IsMoving() && now - m_LastMouseMoveTime < kInterval))
        return;
    m_LastMouseMoveTime = now;
    if (World().IsForbid(tile)) {
        if (IsMine(tile) && m_Self.CheckCanDig(tile))
            m_Self.DestroyClickMoveEffect();
        return;
    }
    if (!(m_Self.EnableRun() || m_Self.m_EnableWalk) || m_Self.m_InRushState || !RoleDataManager::ClickGroundCanMove())
        return;
    m_Self.ResetAutoQuestState();
    m_Self.ClearAttacObj();
    m_Self.ClearAutoMoveData();
    m_Self.Loot.Reset();
    // What can't begin now does as soon as he is free.
    if (m_Self.CanMove() && !m_Self.IsStayMove())
        m_Self.Commands.PushMoveCommand(tile);
    else
        m_Self.Commands.StopCommand();
    m_Self.SetGoal(tile);
}

// ---- A press, for those who walk by holding a finger

bool PlayerPointer::IsPressWalk() const
{
    return GameStatus::Instance().m_PressWalk && RoleDataManager::ClickGroundCanMove();
}

void PlayerPointer::Press(Role* role, ::Tile tile)
{
    constexpr uint32_t kInterval = 50, kAgain = 300; // milliseconds
    if (m_MonseLButtonDownTime && Now() - *m_MonseLButtonDownTime < kInterval)
        return;
    m_MonseLButtonDownTime = Now();
    if (m_bRbtnDownFlg && m_ShiftDown)
        return;
    m_Self.StopFollow();
    if (tile == ::Tile::invalid && !role) {
        ClickBlankSpace(false);
        return;
    }
    if (!role && tile == m_Self.GetCurGridPos()) {
        if (m_LastClickTime && Now() - *m_LastClickTime < kAgain)
            return;
        m_LastClickTime = Now();
        m_Self.Loot.DoPickUpItem(PickUp::Force);
        if (m_Self.Targets.m_ClickUnSelect) {
            m_Self.Targets.SetCurSelectRole(nullptr);
            Roles().SetCurSelect(nullptr);
        }
        return;
    }
    m_LastClickTime = Now();
    if (IsControl())
        return PressWithCtrl(role);
    if (role)
        return TapRole(*role);
    if (m_ShiftDown || m_ForceShiftDown)
        return PressWithShift(tile);
    m_Self.Targets.SetCurSelectRole(nullptr);
    m_Self.ClearAttacObj();
    if (IsMine(tile) && m_Self.CheckCanDig(tile))
        return;
    if (m_Self.Commands.IsAttacking() || m_Self.IsMoving()) {
        m_Self.Commands.StopCommand();
        m_Self.StopMove(false);
        m_Self.ClearAutoMoveData();
    } else {
        m_Self.MoveToTile(tile, GameStatus::Instance().m_PressRun);
    }
}

// Strikes the one whom he has locked, or the air.
void PlayerPointer::PressWithShift(::Tile tile)
{
    if (m_Self.IsMoving()) {
        m_Self.StopMove(false);
        m_Self.Commands.StopCommand();
        return m_Self.Targets.SetCurSelectRole(nullptr);
    }
    Role* const locked = m_Self.Targets.LockRole();
    if (!locked || !m_Self.Targets.CanAttackTarget(locked))
        return StrikeTowards(tile);
    const bool onlyGoes = m_UseShifitKey && !locked->IsMonster() && locked->Tile.Distance(m_Self.Tile) > 1;
    if (onlyGoes)
        return m_Self.MoveTo(locked->Tile, move_run, 1, eMoveToAction::None, 0);
    m_Self.Attack(locked);
    m_Self.Targets.UseCommonAttack();
}

void PlayerPointer::StrikeTowards(::Tile tile)
{
    if (tile != m_Self.Tile)
        m_Self.TurnDirToAttacObj(Aim::Ground(tile));
    m_Self.Attack(Aim::Ground(m_Self.FrontTile()));
    m_Self.Targets.UseCommonAttack();
}

// Only chooses.
void PlayerPointer::PressWithCtrl(Role* role)
{
    m_Self.Targets.SetCurSelectRole(nullptr);
    if (!role || !(role->IsPlayer() || role->IsMonster()))
        return;
    m_Self.StopMove(false);
    m_Self.Commands.StopCommand();
    m_Self.Targets.SetCurSelectRole(role);
    Roles().SetCurSelect(role);
}

void PlayerPointer::OnRBtnDown(::Tile tile)
{
    m_bRbtnDownFlg = true;
    if (m_bLbtnDownFlg && !m_ShiftDown && !IsControl() && !IsHeldKey(Key::LeftAlt, Key::RightAlt))
        return;
    if (tile == ::Tile::invalid) {
        ClickBlankSpace(true);
        return;
    }
    if (tile == m_Self.GetCurGridPos() && !m_Self.IsMoving() && m_Self.CanTurn()) {
        m_Self.Commands.StopCommand();
        return m_Self.Turn(eDirection8::Down);
    }
    m_Self.Commands.StopCommand();
    m_Self.ClearAutoMoveData();
    m_Self.Spells.CancelSkillMoveAttack();
    m_Self.MoveToTile(tile, true);
}

bool PlayerPointer::ClickBlankSpace(bool run)
{
    const MainCamera* const scene = MainCamera::Current();
    const engine::Camera* const camera = scene ? scene->camera() : nullptr;
    if (!camera || m_Self.IsMoving())
        return false;
    const glm::vec2 way = engine::Input::PointerPosition() - glm::vec2(camera->ToScreen(m_Self.GetPosition()));
    if (way == glm::vec2(0))
        return false;
    const float turn = glm::radians(scene->RotY());
    const glm::vec2 onGround{way.x * std::cos(turn) + way.y * std::sin(turn),
                             way.y * std::cos(turn) - way.x * std::sin(turn)};
    const ::Tile step = Direction8::GetDirectionOffset(Direction8::GetDirectionByOffset(onGround.x, onGround.y));
    const ::Tile goal = m_Self.Tile + step + (run ? step : ::Tile::zero);
    if (run || !m_ShiftDown)
        m_Self.MoveToTile(goal, run);
    else
        PressWithShift(goal);
    return true;
}

// ---- What the pointer alone has him do

void MouseSelectAndPickUpItem()
{
    PlayerSelf* const self = PlayerSelf::Get();
    if (!self)
        return;
    RoleManager& roles = *Managers::Role();
    self->Loot.DoPickUpItem(PickUp::Force);
    self->Commands.StopCommand();
    Role* const role = roles.FindRoleMouseOn(RoleManager::Toggle);
    Role* const chosen = role && (role->IsPlayer() || role->IsMonster()) && !role->IsPlayerSelf() ? role : nullptr;
    self->Targets.SetCurSelectRole(chosen);
    roles.SetCurSelect(chosen);
}

void SetKeepRunning(bool on)
{
    if (const PlayerSelf* const self = PlayerSelf::Get())
        s_runner = on ? self->DBID : 0;
}

bool GetKeepRunning()
{
    const PlayerSelf* const self = PlayerSelf::Get();
    return self && s_runner && s_runner == self->DBID;
}

// As the right button has him run, but nobody turns about for a pointer beside him.
static void OnKeepRunning(PlayerSelf& self)
{
    const ::Tile tile = Managers::Scene()->MouseOnTile();
    if (tile != ::Tile::invalid && tile.Distance(self.Tile) < 2)
        return;
    self.Pointer.OnRBtnDown(tile);
    self.Pointer.OnRBtnUp();
}

// ---- Frames and keys

void PlayerPointer::Update()
{
    const uint32_t window = m_Self.Settings.m_ClickGroudCancelAutoAttacDuration;
    if (m_LastClickGroudTick && Now() - *m_LastClickGroudTick > window)
        CloseCancelWindow();
    const bool rests = m_Self.GetCurStatus() == STATE_IDLE || m_Self.GetCurStatus() == STATE_BATIDLE;
    if (rests && GetKeepRunning() && !m_bRbtnDownFlg && !m_Self.Auto.IsAutoAttac() &&
        !ControllerMgr::Instance().IsActive() && m_Self.CanMove())
        OnKeepRunning(m_Self);
    if (!m_bLbtnDownFlg)
        return;
    if (engine::Input::Touches().empty() && engine::Input::HeldKeys().empty()) {
        m_bLbtnDownFlg = false;
        return;
    }
    if (IsPressWalk() && rests && !GameProc::Instance().RoleMouseOn())
        ClickBlankSpace(GameStatus::Instance().m_PressRun);
}

void PlayerPointer::OnKey(bool isDown, int key)
{
    if (key == Key::Space && isDown)
        return m_Self.Loot.DoPickUpItem(PickUp::Force);
    if (key != Key::LeftShift && key != Key::RightShift)
        return;
    m_ShiftDown = isDown;
    const Role* const prey = isDown ? nullptr : Roles().FindRole(m_Self.Commands.AttackedRole());
    if (prey && m_UseShifitKey && !prey->IsMonster()) {
        m_Self.StopMove(false);
        m_Self.Commands.StopCommand();
    }
}

// ---- Two taps on the ground end the automatic fight

bool PlayerPointer::CancelsAutoFight()
{
    const uint32_t window = m_Self.Settings.m_ClickGroudCancelAutoAttacDuration;
    if (window == 0 || !m_Self.Auto.IsAutoAttac())
        return false;
    const bool isSecond = m_LastClickGroudTick && Now() - *m_LastClickGroudTick < window;
    if (isSecond) {
        CloseCancelWindow();
        m_Self.Auto.SetAutoAttac(false);
    } else {
        m_LastClickGroudTick = Now();
        if (RDWndBase* const desktop = UIManager::The().GetDeskTopM())
            OpenWindowScript(*desktop, "CancelAutoAttac.lua");
    }
    return true;
}

void PlayerPointer::CloseCancelWindow()
{
    m_LastClickGroudTick.reset();
    RDWndBase* const desktop = UIManager::The().GetDeskTopM();
    if (RDWndBase* const window = desktop ? desktop->FindChildM(kCancelWindow) : nullptr)
        window->CloseM();
}

void PlayerPointer::Reset()
{
    MouseMoveOut();
    if (s_runner == m_Self.DBID)
        s_runner = 0;
    const GameBasicSetting* const basic = GameSettingParse::Instance().GetGameBasicSetting();
    m_UseShifitKey = basic && !basic->m_BasicSettingData[NOSHIFTKEY];
}

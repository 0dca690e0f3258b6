#include "game/player/game_proc.h"

#include "game/base/now.h"
#include "game/data/creature_tables.h"
#include "game/data/skill_tables.h"
#include "game/gui/controls/game_window.h"
#include "game/gui/gui_calls.h"
#include "game/gui/gui_events.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/lua/lua_manager.h"
#include "game/player/player_self.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_manager.h"
#include "game/scene/game_scene_manager.h"
#include "game/scene/main_camera.h"
#include "game/session/game_status.h"
#include "game/settings/battle_setting.h"
#include "game/settings/game_setting_parse.h"
#include "game/settings/hot_key_manager.h"
#include "game/stores/gui_data_manager.h"

#include "engine/core/input.h"

#include <algorithm>

namespace Key = engine::Key;

static const bool s_takesAll = GuiCalls::WndProc.Fill([](int msg, uint32_t flags, float x, float y, int touchID) {
    GameProc::Instance().WndProc(msg, flags, x, y, touchID);
}) && GuiCalls::onClickBackKey.Fill([] {
    GameProc::Instance().onClickBackKey();
}) && UIManager::FrameSteps[UIManager::AfterDrawing].Fill([] { GameProc::Instance().Render(); });

namespace {

bool IsHeld(int left, int right)
{
    return engine::Input::IsKeyHeld(left) || engine::Input::IsKeyHeld(right);
}

bool IsShift(int key)
{
    return key == Key::LeftShift || key == Key::RightShift;
}

bool IsFunctionKey(int key)
{
    return key >= Key::F1 && key < Key::F1 + 12;
}

bool IsSkillFunctionKey(int key)
{
    return key >= Key::F1 && key < Key::F1 + 8;
}

bool IsForSkills(int key)
{
    return IsSkillFunctionKey(key) || GameProc::IsSkillKey(key);
}

bool EndsInAnyCase(int key)
{
    const bool isLetter = key >= 'a' && key <= 'z';
    return (isLetter && HotKeyManager::IsAltHeld()) || IsForSkills(key) || IsShift(key);
}

bool IsPlaying()
{
    return PlayerSelf::Get() != nullptr;
}

Role* TakeRoleUnderPointer()
{
    return Managers::Role()->FindRoleMouseOn(
        RoleDataManager::Instance().TOGGLE_OVERLAPPING_SELECTION ? RoleManager::Toggle : RoleManager::Nearest);
}

} // namespace

// ---- The way to the windows

void GameProc::WndProc(int msg, uint32_t flags, float x, float y, int touchID)
{
    const int key = int(flags);
    const bool isGame = GameStatus::Instance().m_IsEnterGame;
    UIManager& windows = UIManager::The();
    const auto player = windows.HearPlayer(); // hot keys are his, too
    if (msg == MOUSEMOVE || msg == LBUTTONDOWN)
        MouseManager::Instance().SetMousePos(int(x), int(y));
    if (msg == KEYDOWN && isGame && !windows.m_CurKeyFocus.Get() && AskChat(key))
        return;
    // Skills end with their keys, whatever window takes the release.
    const bool isHeard = msg == KEYUP && isGame && EndsInAnyCase(key);
    if (isHeard)
        OnKeyUp(key);
    if (msg == KEYUP && isGame && key == Key::Escape && !windows.HasESCCloseWindow() && !windows.EndTyping())
        OpenSystemMenu();

    const bool endsHold = msg == LBUTTONUP && touchID == m_touchID;
    m_MouseInSence = windows.PostMessageM(msg, flags, x, y, touchID);
    if (!m_MouseInSence) {
        windows.ProcessMouseInput(msg, x, y, touchID);
    } else {
        if (msg == KEYUP && isGame && !isHeard)
            OnKeyUp(key);
        GameMessageProc(msg, flags, {x, y}, touchID);
    }
    if (endsHold) // a window may have taken the release
        ResetTouchID();
    if (msg == LBUTTONUP)
        MouseManager::Instance().SetMouseImageInfo({});
}

// ---- The scene

void GameProc::GameMessageProc(int msg, uint32_t flags, glm::vec2 point, int touchID)
{
    const GameStatus& status = GameStatus::Instance();
    if (!IsForScene(msg, flags, touchID))
        return;
    if (status.m_IsEnterGame)
        TapRoles(msg);
    else if (status.m_ShowSelectRole)
        TapSelectScene(msg, point, touchID);
}

bool GameProc::IsForScene(int msg, uint32_t flags, int touchID)
{
    const bool isGame = GameStatus::Instance().m_IsEnterGame;
    const bool isOwner = touchID == m_touchID;
    switch (msg) {
    case MOUSEWHEEL:
        if (MainCamera* const camera = isGame ? MainCamera::Current() : nullptr; camera && flags != 0)
            camera->Zoom(int32_t(flags) > 0);
        return true;
    case MOUSEMOVE:
        if (!isOwner || (isGame && GuiCalls::IsRockActive()))
            return false;
        if (isGame)
            OnMouseMove();
        return true;
    case LBUTTONDOWN:
        if (m_touchID != kNoTouch && !isOwner)
            return false;
        m_touchID = touchID;
        return !(isGame && IsFullScreenRocker());
    case LBUTTONUP: {
        if (isGame && MouseManager::Instance().GameSenceOnLBtnUp())
            return false;
        if (isGame)
            StopSkillBarAutoSkill();
        const bool isFullScreen = isGame && IsFullScreenRocker();
        const bool endsHold = isOwner || (isFullScreen && GuiCalls::IsRockActive());
        if (endsHold)
            ResetTouchID();
        return endsHold && isFullScreen;
    }
    case RBUTTONDOWN:
        return isOwner;
    case RBUTTONUP:
        if (isOwner)
            ResetTouchID();
        return isOwner;
    case KEYDOWN:
        if (isGame)
            OnKeyDown(int(flags));
        return false;
    default:
        return msg == LBUTTONDBLCLK;
    }
}

void GameProc::TapRoles(int msg)
{
    PlayerSelf* const self = PlayerSelf::Get();
    if (!self)
        return;
    Managers::Scene()->SetMouseOnPosDirty();
    const Tile tile = Managers::Scene()->MouseOnTile();
    if (msg == LBUTTONDOWN || msg == LBUTTONUP) // the latter with sticks that take every touch first
        self->Pointer.Tap(TakeRoleUnderPointer(), tile);
    else if (msg == RBUTTONDOWN)
        self->Pointer.OnRBtnDown(tile);
    else if (msg == RBUTTONUP)
        self->Pointer.OnRBtnUp();
}

std::optional<GameProc::RoleUnderPointer> GameProc::RoleMouseOn() const
{
    using Kind = RoleUnderPointer;
    const Role* const role = TakeRoleUnderPointer();
    if (!role)
        return std::nullopt;
    const auto* const monster = role->IsMonster() ? static_cast<const Monster*>(role) : nullptr;
    return Kind{monster            ? Kind::Monster
                : role->IsPlayer() ? Kind::Player
                                   : Kind::Other,
                role->DBID, monster ? monster->m_TemplateID : 0,
                RoleDataManager::Instance().canAttackTargetInCurrentMode(role)};
}

bool GameProc::MouseOnItem() const
{
    return Managers::Role()->IsItemOnGrid(Managers::Scene()->MouseOnTile());
}

void GameProc::OnMouseMove()
{
    if (PlayerSelf* const self = IsPlaying() && UIManager::The().GetCurMouseInWndM() ? PlayerSelf::Get() : nullptr)
        self->Pointer.MouseMoveOut();
}

// ---- Keys

void GameProc::OnKeyDown(int key)
{
    if (PlayerSelf* const self = IsPlaying() ? PlayerSelf::Get() : nullptr)
        self->Pointer.OnKey(true, key);
    if (IsForSkills(key))
        PressSkillKey(key);
    if (key == Key::Up || key == Key::Down || key == Key::PageUp || key == Key::PageDown)
        ScrollChat(key);
    if (!IsFunctionKey(key)) {
        HotKeyManager::Instance().OnSysKeyDown(key);
        if (!(key >= '0' && key <= '9')) // they are the skills'
            HotKeyManager::Instance().OnChar(key);
        return;
    }
    constexpr uint32_t kRepeatAfter = 1000;
    const bool comesAgain = key == m_LastFireKey && Now() - m_LastFireTick < kRepeatAfter;
    if (comesAgain || HotKeyManager::IsControlHeld() || HotKeyManager::IsAltHeld() ||
        IsHeld(Key::LeftShift, Key::RightShift))
        return;
    m_LastFireKey = key;
    m_LastFireTick = Now();
    HotKeyManager::Instance().OnSysKeyDown(key);
}

void GameProc::OnKeyUp(int key)
{
    if (const auto held = std::ranges::find(m_SkillKeys, key, &SkillKey::key); held != m_SkillKeys.end())
        held->isHeld = false;
    HotKeyManager::Instance().OnSysKeyUp(key);
    if (PlayerSelf* const self = IsPlaying() ? PlayerSelf::Get() : nullptr)
        self->Pointer.OnKey(false, key);
    m_LastFireKey = 0;
}

// ---- Skills

void GameProc::PressSkillKey(int key)
{
    auto known = std::ranges::find(m_SkillKeys, key, &SkillKey::key);
    if (known == m_SkillKeys.end())
        m_SkillKeys.push_back({key, Now()});
    else if (!known->isHeld)
        *known = {key, Now()};
    else
        return;
    FireSkillKey(key, false);
}

void GameProc::FireSkillKey(int key, bool again)
{
    const bool isUsed = UseSkillBarKey(key, again);
    if (!IsSkillFunctionKey(key) || (isUsed && HasOwnSkillKeys()))
        return;
    const auto slot = size_t(key - Key::F1 + (HotKeyManager::IsControlHeld() ? 8 : 0));
    const uint16_t skill = GUIDataManager::Instance().m_SkillHotKey.HotKeySkill[slot];
    PlayerSelf* const self = PlayerSelf::Get();
    if (!self || !self->FindSkill(skill))
        return;
    const SkillDB* const row = SkillDBMgr::Instance().Get(skill);
    if (!(again && row && row->Switch))
        self->UseSkill(skill);
}

void GameProc::Practise()
{
    constexpr uint32_t kShortest = 1000;
    const GameBattleSettingData* const battle = GameSettingParse::Instance().GetGameBattleSettingData();
    if (!battle || !battle->m_BattleSettingData[AUTO_PRACTICE])
        return;
    const uint32_t interval = battle->m_BattleSettingData[PRACTICE_DELAY]
                                  ? std::max(kShortest, uint32_t(std::max(battle->m_DelayTime, 0)))
                                  : kShortest;
    if (Now() - m_LastPracticeTick <= interval)
        return;
    m_LastPracticeTick = Now();
    const int skill = GameStatus::Instance().m_MobilePracticeSkillID;
    // Where he stands: it breaks off no walk, and doesn't say each second what he lacks.
    if (PlayerSelf* const self = PlayerSelf::Get(); self && skill != 0 && !self->IsMoving())
        self->Spells.UseSkill(uint16_t(skill), false, nullptr, OrderedBy::Itself);
}

void GameProc::Render()
{
    constexpr uint32_t kShootsAgainAfter = 50;
    if (!GameStatus::Instance().m_IsEnterGame)
        return;
    if (IsPlaying())
        Practise();
    for (size_t i = 0; i < m_SkillKeys.size(); ++i)
        if (const SkillKey held = m_SkillKeys[i]; held.isHeld && Now() - held.tick > kShootsAgainAfter) {
            m_SkillKeys[i].tick = Now();
            FireSkillKey(held.key, true);
        }
    UpdataMouseStatus();
}

// ---- The pointer's look

void GameProc::UpdataMouseStatus()
{
    MouseManager& mouse = MouseManager::Instance();
    if (!m_MouseInSence) {
        const int status = mouse.GetMouseStatus();
        if (status != MOUSESTATUS_NORMAL && status != MOUSESTATUS_SPLIT && status != MOUSESTATUS_ENHANCE)
            mouse.SetMouseStatus(MOUSESTATUS_NORMAL);
        return;
    }
    const std::optional<RoleUnderPointer> role = RoleMouseOn();
    if (!role) {
        mouse.SetMouseStatus(MouseOnItem() ? MOUSESTATUS_PICKUP : MOUSESTATUS_NORMAL);
    } else if (role->kind == RoleUnderPointer::Monster) {
        if (const MonsterDB* const row = MonsterDBMgr::Instance().Get(role->templateID))
            mouse.SetMouseStatus(!row->CanTalk        ? MOUSESTATUS_ATTACK
                                 : row->ShowIcon == 1 ? MOUSESTATUS_CATCHHORSE
                                                      : MOUSESTATUS_DIALOG);
    } else if (role->kind == RoleUnderPointer::Player) {
        mouse.SetMouseStatus(MOUSESTATUS_DIALOG);
    } else if (role->canBeAttacked) {
        mouse.SetMouseStatus(MOUSESTATUS_ATTACK);
    }
}

// ---- Things that fly to the bag

void GameProc::SetPickupAnimation(int handle, int speed)
{
    m_pickupAnimationDestHandle = handle;
    m_pickupAnimationSpeed = speed;
    if (RoleManager* const roles = Managers::Role())
        roles->m_bPickupAnimation = handle > 0 && speed > 0;
}

void GameProc::PlayPickupAnimation(uint64_t guid)
{
    RoleManager* const roles = Managers::Role();
    if (!roles)
        return;
    auto& taken = roles->GetPickupAnimationCache();
    const auto item = taken.find(guid);
    if (item == taken.end())
        return;
    RoleItem::DrawInfo flying = item->second.seen;
    taken.erase(item);
    const RDWndBase* const bag = UIManager::The().GetWndHandle(m_pickupAnimationDestHandle);
    if (m_pickupAnimationSpeed < 1 || !bag)
        return;
    const RDSize size = bag->GetSizeM();
    const RDPoint centre = bag->GetPosInScreenM(size.cx / 2, size.cy / 2);
    flying.scale *= GameStatus::Instance().m_SenceScale;
    FlyToBag(flying, m_pickupAnimationSpeed, glm::vec2(centre.x, centre.y));
}

// ---- The phone's back key

// Windows close when the key is let go, and in the world it opens the system's menu, where leaving has its button. Only
// where it would do nothing else it leaves.
void GameProc::onClickBackKey()
{
    constexpr uint32_t kTwiceWithin = 2000;
    if (GameStatus::Instance().m_IsEnterGame || UIManager::The().HasESCCloseWindow())
        return m_LastBackPressedTick.reset();
    if (UIManager::The().EndTyping()) // it closes the phone's keyboard first
        return;
    if (!GameStatus::Instance().m_OemPlatform.empty())
        return ThirdExit();
    if (!LuaManager::Instance().GetLuaGlobal("Android_BackPressedTwice", true))
        return;
    if (m_LastBackPressedTick && Now() - *m_LastBackPressedTick < kTwiceWithin) {
        m_LastBackPressedTick.reset();
        return QuitGame();
    }
    m_LastBackPressedTick = Now();
    if (RDWndBase* const desktop = UIManager::The().GetDeskTopM())
        OpenWindowScript(*desktop, "ExitConfirm.lua");
}

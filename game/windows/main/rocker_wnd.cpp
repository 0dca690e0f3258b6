#include "game/windows/main/rocker_wnd.h"

#include "game/base/timer_manager.h"
#include "game/gui/app_delegate.h"
#include "game/gui/controls/game_window.h"
#include "game/gui/gui_calls.h"
#include "game/gui/gui_tuning.h"
#include "game/gui/hud.h"
#include "game/gui/ui_manager.h"
#include "game/lua/lua_manager.h"
#include "game/lua/script_words.h"
#include "game/player/game_proc.h"
#include "game/player/player_self.h"
#include "game/settings/basic_setting.h"
#include "game/settings/game_setting_parse.h"
#include "game/util/controller_mgr.h"
#include "game/windows/main/game_pad.h"
#include "game/windows/main/hud_window.h"

#include <glm/geometric.hpp>

#include <algorithm>
#include <cmath>
#include <cstdlib>

HUD_PART(RockerWnd);
HUD_PART(RockerWnd2);

namespace {

constexpr int kStartWay = 120; // squared: so far a finger goes before a fixed stick moves the player
constexpr int kInnerZone = 225, kOuterZone = 375;

// Of a switch that the player may have set, else the scripts have their say.
bool Setting(int index, bool otherwise)
{
    const GameBasicSetting* settings = GameSettingParse::Instance().GetGameBasicSetting();
    return settings ? settings->m_BasicSettingData[size_t(index)] : otherwise;
}

float ScreenHeight()
{
    return AppDelegate::GetWinSize().y;
}

glm::vec2 FromWindow(RDPoint point)
{
    return {point.x, ScreenHeight() - float(point.y)};
}

bool HasChosenTwo()
{
    const GameBasicSetting* settings = GameSettingParse::Instance().GetGameBasicSetting();
    return settings && settings->m_SettedTwoRocker;
}

} // namespace

// ---- What both sticks do

StickWnd::StickWnd(const std::string& ID, RDWndBase* parent) : RDWndBase(ID, parent) {}

void StickWnd::Start(const RDRect& zone)
{
    m_RockerRect = zone;
    OpenWindowScript(*this, GetIDM());
    const auto data = [this](int index, int64_t otherwise) {
        const int64_t value = GetUserData(index);
        return value ? value : otherwise;
    };
    m_BackImageID = data(2, 1853780001);
    m_RunBackImageID = data(3, 1853780002);
    m_WalkTextImageID = data(4, 1853780003);
    m_RunTextImageID = data(5, 1853780004);
    m_Type = int(GetUserData(6));
    m_IsFixed = ScriptGlobal("RockerIsfixed", true);
    if (ScriptGlobal("ShowRockerFixed", false))
        m_IsFixed = Setting(FIXEDROCKER, m_IsFixed);
    m_IsShowTwoRocker = HasChosenTwo() ? Setting(SHOWTWOROCKER, false) : ScriptGlobal("ShowTwoRocker", false);
    m_TwoRockerPos = ScriptGlobal("TwoRockerPos", 1);
    m_CustomMoveTime = ScriptGlobal("RockerMoveTime", 200);
    m_OnlyWalk = ScriptGlobal("OnlyWalk", false);
    m_MoveCancelAutoAttack = ScriptGlobal("RockerMoveCancelAutoAttack", false);
    m_MoveCancelAutoPickup = ScriptGlobal("RockerMoveCancelAutoPickup", false);
    for (const char* ID : {"Control", "ControlBg", "ControlRing", "TextImage", "Default"})
        if (RDWndBase* part = FindChildM(ID))
            part->SetCanRevMsg(false);
    for (const char* ID : {"Control", "ControlBg", "ControlRing"})
        if (RDWndImage* picture = Picture(ID))
            picture->SetDrawCenter(true);
    SetOffset(int(data(0, 140)), int(data(1, 160)));
}

void StickWnd::SetOffset(int x, int y)
{
    m_OffsetX = x;
    m_OffsetY = y;
    m_DefaultPoint = AppDelegate::GetVisibleOrigin() + glm::vec2(x, y);
    if (m_hold.IsHeld())
        return InActive();
    m_CenterPoint = m_CurrentPoint = m_DefaultPoint;
    SetVisibleAndPos(m_DefaultPoint, false);
}

void StickWnd::SetRockerTypeFixed(bool fixed)
{
    m_IsFixed = fixed;
    InActive();
    OnTypeChanged();
}

void StickWnd::ShowTwoRocker(bool on)
{
    m_IsShowTwoRocker = on;
    SetRockerTypeFixed(Setting(FIXEDROCKER, true));
}

float StickWnd::DistanceFromCorner(int x, int y) const
{
    return glm::length(FromWindow({x, y}));
}

bool StickWnd::IsIn(const RDRect& zone, int x, int y)
{
    return zone.PtInRect(x, int(ScreenHeight()) - y);
}

bool StickWnd::PtInWindowM(int x, int y)
{
    return !m_FullScreenRocker && IsInZone(x, y);
}

// ---- The finger

void StickWnd::Activate(glm::vec2 finger)
{
    m_hold.Take();
    m_CurrentPoint = m_CenterPoint;
    SetVisibleAndPos(finger, true);
}

void StickWnd::InActive()
{
    m_CenterPoint = m_CurrentPoint = m_DefaultPoint;
    m_hold.Release();
    SetVisibleAndPos(m_DefaultPoint, false);
    ShowPace(0);
}

bool StickWnd::OnVisibleM(bool visible)
{
    if (!visible && m_hold.IsHeld())
        InActive();
    return false;
}

// Its memory stays for a while.
void StickWnd::OnDestroy()
{
    m_hold.Release();
    RDWndBase::OnDestroy();
}

bool StickWnd::LButtonDownM(uint32_t, RDPoint point, int)
{
    if (m_hold.IsHeld())
        return false;
    const glm::vec2 finger = FromWindow(point);
    const bool comes = !m_IsFixed || m_FullScreenRocker;
    m_CenterPoint = comes ? finger : m_DefaultPoint;
    Activate(finger);
    m_FirstDown = true;
    m_FirstDownPoint = finger;
    m_LastMoveTime = TimerManager::Instance().g_curTime;
    if (StickHold::IsPlaying()) {
        Steer(finger, !m_IsFixed);
        m_LButtonDown = !m_IsFixed;
        m_CurrentPoint = finger;
    }
    return true;
}

bool StickWnd::LButtonUpM(uint32_t, RDPoint, int)
{
    if (!m_hold.IsHeld())
        return false;
    InActive();
    return true;
}

bool StickWnd::DragM(uint32_t, RDPoint point, int)
{
    if (!m_hold.IsHeld())
        return false;
    const uint32_t since = TimerManager::Instance().g_curTime - m_LastMoveTime;
    if (!m_IsFixed && since < uint32_t(std::max(m_CustomMoveTime, 0)))
        return true;
    if (!StickHold::IsPlaying())
        return true;
    const bool isFirst = std::exchange(m_LButtonDown, false);
    if (isFirst)
        Steer(m_CurrentPoint, true);
    if (isFirst || DropsTarget())
        PlayerSelf::Get()->ClearAttacObj();
    glm::vec2 finger = FromWindow(point);
    const glm::vec2 way = m_FirstDownPoint - finger;
    if (m_IsFixed && m_FirstDown && int(glm::dot(way, way)) >= kStartWay)
        m_FirstDown = false;
    Steer(finger, !m_IsFixed || !m_FirstDown);
    const float radius = float(GetLooks().radius), distance = glm::distance(m_CenterPoint, finger);
    if ((m_IsFixed || m_ForceInRadius) && distance > radius)
        finger = m_CenterPoint + (finger - m_CenterPoint) * (radius / distance);
    m_CurrentPoint = finger;
    StickHold::Interrupt(m_MoveCancelAutoAttack, m_MoveCancelAutoPickup);
    return true;
}

// Distances are those of tiles: the longer of the two sides.
void StickWnd::Steer(glm::vec2 finger, bool counts)
{
    const glm::ivec2 apart = glm::abs(glm::ivec2(m_CenterPoint) - glm::ivec2(finger));
    const int scale = counts ? ScaleAt(std::max(apart.x, apart.y)) : 0;
    ShowPace(scale);
    StickHold::Steer(finger - m_CenterPoint, scale);
}

// ---- The pictures

void StickWnd::ShowPace(int scale)
{
    const bool runs = scale == 2 && !m_OnlyWalk;
    if (RDWndImage* text = Picture("TextImage")) {
        text->SetVisibleM(scale > 0 && !m_OnlyWalk);
        if (const int64_t id = runs ? m_RunTextImageID : m_WalkTextImageID; scale > 0 && text->GetImageID() != id)
            text->SetImageID(id);
    }
    if (RDWndImage* ring = Picture("ControlRing"); ring && !m_hold.IsHeld())
        ring->SetVisibleM(false);
    if (RDWndImage* back = Picture("ControlBg"))
        if (const int64_t id = runs ? m_RunBackImageID : m_BackImageID; back->GetImageID() != id)
            back->SetImageID(id);
}

void StickWnd::PlaceAround(std::string_view ID, glm::vec2 middle, bool shown, bool touched)
{
    RDWndImage* picture = Picture(ID);
    if (!picture)
        return;
    const Looks looks = GetLooks();
    const RDSize size = picture->GetSizeM();
    picture->SetVisibleM(shown);
    picture->SetPosM(int(middle.x) - size.cx / 2, int(ScreenHeight() - middle.y) - size.cy / 2);
    if (!touched && m_Type != 1 && ID != "Control")
        return; // it stays as large and as clear as it was
    picture->SetImageAlpha(touched ? 255 : IdleAlpha());
    if (touched || m_Type == 1)
        picture->SetImageScale(touched ? looks.touched : looks.idle, touched ? looks.touched : looks.idle);
}

void StickWnd::SetVisibleAndPos(glm::vec2 knob, bool touched)
{
    const bool shown = touched || IsShownIdle();
    PlaceAround("Control", knob, shown, touched);
    for (const char* ID : {"ControlBg", "Default"})
        PlaceAround(ID, m_CenterPoint, shown, touched);
    for (const char* ID : {"TextImage", "ControlRing"})
        PlaceAround(ID, m_CenterPoint, shown && m_hold.IsHeld(), touched);
}

void StickWnd::PlaceKnob()
{
    RDWndImage* knob = Picture("Control");
    if (!knob || !knob->GetVisibleM())
        return;
    const RDSize size = knob->GetSizeM();
    knob->SetPosM(int(m_CurrentPoint.x) - size.cx / 2, int(ScreenHeight() - m_CurrentPoint.y) - size.cy / 2);
    const glm::vec2 way = m_CurrentPoint - m_CenterPoint;
    if (RDWndImage* ring = Picture("ControlRing"); ring && way.x != 0)
        ring->SetImageScale(ring->GetScaleM().x, ring->GetScaleM().y, -std::atan2(way.y, way.x));
}

void StickWnd::UpDatedataM()
{
    if (m_hold.IsHeld())
        PlaceKnob();
    RDWndBase::UpDatedataM();
}

// ---- RockerWnd

RockerWnd::RockerWnd(const std::string& ID, RDWndBase* parent)
    : StickWnd(ID, parent), m_RockerRectDef(0, 25, 270, 270), m_CustomRectWidth(270), m_CustomRectHeight(270)
{
    m_MoveRockerInactiveVisible = ScriptGlobal("MoveRockerInactiveVisible", true);
    Start(m_RockerRectDef);
    m_one = {m_OffsetX, m_OffsetY};
    m_two = {GetUserData(7) ? int(GetUserData(7)) : 95, GetUserData(8) ? int(GetUserData(8)) : 164};
    OnTypeChanged();
    m_ForceInRadius = ScriptGlobal("ForceRockerInRadius", false);
    m_FullScreenRocker = ScriptGlobal("IsFullScreenRocker", false);
}

int RockerWnd::ScaleAt(int distance) const
{
    return distance < STAND_DIS ? 0 : distance >= WALK_DIS || m_IsShowTwoRocker ? 2 : 1;
}

StickWnd::Looks RockerWnd::GetLooks() const
{
    const int radius = m_IsShowTwoRocker ? ROCK_RADIUS2 : ROCK_RADIUS;
    return m_IsShowTwoRocker && m_IsFixed ? Looks{radius, 0.65f, 0.45f} : Looks{radius, 1, 0.7f};
}

bool RockerWnd::IsInZone(int x, int y) const
{
    if (GuiTuning::UseNewRockerPosCheck || !m_IsShowTwoRocker || !m_IsFixed)
        return IsIn(m_RockerRect, x, y);
    const float distance = DistanceFromCorner(x, y);
    return m_TwoRockerPos == 1 ? distance <= kInnerZone : distance > kInnerZone && distance <= kOuterZone;
}

void RockerWnd::OnTypeChanged()
{
    const RDPoint offset = m_IsShowTwoRocker && m_IsFixed ? m_two : m_one;
    SetOffset(offset.x, offset.y);
    m_RockerRect = m_IsFixed ? m_RockerRectDef : RDRect(0, 25, m_CustomRectWidth, m_CustomRectHeight);
}

bool RockerWnd::IsShownIdle() const
{
    return m_IsFixed || (m_DefaultAlpha >= 0 && m_MoveRockerInactiveVisible);
}

void RockerWnd::UpdateRockerWndRect(int left, int top, int right, int bottom)
{
    m_RockerRect = m_RockerRectDef =
        right < 1 || bottom < 1 ? RDRect(0, 25, 270, 270) : RDRect(left, top, right, bottom);
}

void RockerWnd::UpdateRockerWndAlpha(int percent)
{
    m_DefaultAlpha = percent >= 1 ? int(float(percent) / 100 * 255) : percent;
    if (!IsActive())
        InActive();
}

void RockerWnd::UpdateDefaultPosX(int x)
{
    if (m_IsFixed && !m_IsShowTwoRocker)
        SetOffset(x, m_OffsetY);
}

void RockerWnd::UpdateDefaultPosY(int y)
{
    if (m_IsFixed && !m_IsShowTwoRocker)
        SetOffset(m_OffsetX, y);
}

void RockerWnd::SetMoveRockerSize(int width, int height)
{
    m_CustomRectWidth = width;
    m_CustomRectHeight = height;
    if (!m_IsFixed)
        m_RockerRect = {0, 25, width, height};
}

// ---- Every touch on the scene may be the stick's

bool RockerWnd::PostFullScreenMessasge(int msg, uint32_t flags, float x, float y, int touchID)
{
    const RDPoint point{int(x), int(y)};
    if (!m_FullScreenRocker)
        return true;
    if (msg == MOUSEMOVE)
        return OnFullScreenMove(flags, point, touchID);
    if (msg == LBUTTONUP)
        return OnFullScreenUp(flags, point, touchID);
    if (msg == LBUTTONDOWN && LButtonDownCheckTouchID(touchID)) {
        m_FullScreenLBtnDown = true;
        m_FullScreenLBtnDownPos = point;
    }
    return true;
}

bool RockerWnd::OnFullScreenMove(uint32_t flags, RDPoint point, int touchID)
{
    if (!CheckTouchID(touchID) || !m_FullScreenLBtnDown)
        return true;
    const RDPoint way = point - m_FullScreenLBtnDownPos;
    if (!IsActive() && way.x * way.x + way.y * way.y >= kStartWay)
        LButtonDownM(flags, point, touchID);
    if (!IsActive())
        return true;
    DragM(flags, point, touchID);
    return false;
}

bool RockerWnd::OnFullScreenUp(uint32_t flags, RDPoint point, int touchID)
{
    if (!CheckTouchID(touchID))
        return true;
    const bool isTaken = std::exchange(m_FullScreenLBtnDown, false) && IsActive();
    LButtonUpM(flags, point, touchID);
    ResetTouchID();
    return !isTaken;
}

// ---- RockerWnd2

RockerWnd2::RockerWnd2(const std::string& ID, RDWndBase* parent) : StickWnd(ID, parent)
{
    Start({200, 225, 270, 270});
    OnTypeChanged();
}

bool RockerWnd2::IsInZone(int x, int y) const
{
    if (GuiTuning::UseNewRockerPosCheck)
        return IsIn(m_RockerRect, x, y);
    const float distance = DistanceFromCorner(x, y);
    return m_TwoRockerPos == 1 ? distance > kInnerZone && distance <= kOuterZone : distance <= kInnerZone;
}

// ---- What the scene asks

namespace {

// Whatever no window wants may drive the stick.
bool OfferToStick(int msg, uint32_t flags, float x, float y, int touchID)
{
    auto* stick = Hud::Find<RockerWnd>("RockerWnd");
    return !stick || msg < MOUSEMOVE || msg > LBUTTONUP || stick->PostFullScreenMessasge(msg, flags, x, y, touchID);
}

bool IsHeld()
{
    const auto* stick = Hud::Find<RockerWnd>("RockerWnd");
    return stick && (stick->IsActive() || stick->IsFullScreenLBtnDown());
}

// Two fingers on the scene are a gesture while no stick is in use.
bool BeginGesture()
{
    RDWndBase* stick = Hud::Find("RockerWnd");
    if (!stick)
        stick = Hud::Find("GamePad");
    if (!stick || ControllerMgr::Instance().Active())
        return false;
    stick->ResetTouchID();
    return true;
}

bool IsFullScreen()
{
    const auto* stick = Hud::Find<RockerWnd>("RockerWnd");
    return stick && stick->IsFullScreenRocker();
}

void Fix(bool on)
{
    if (auto* stick = Hud::Find<RockerWnd>("RockerWnd"))
        stick->SetRockerTypeFixed(on);
    if (auto* pad = Hud::Find<GamePad>("GamePad"))
        pad->SetRockerTypeFixed(on);
}

void ShowTwo(bool on)
{
    for (const char* name : {"RockerWnd", "RockerWnd2"})
        if (auto* stick = Hud::Find<StickWnd>(name))
            stick->ShowTwoRocker(on);
    if (auto* pad = Hud::Find<GamePad>("GamePad"))
        pad->ShowTwoRocker(on);
}

const bool s_fillsIsRockActive =
    (UIManager::LastReceiver = OfferToStick, GuiCalls::IsRockActive.Fill(IsHeld)) &&
    GuiCalls::BeginGesture.Fill(BeginGesture) && GameProc::IsFullScreenRocker.Fill(IsFullScreen) &&
    GameBasicConfigDataPool::FixesRocker.Fill(Fix) && GameBasicConfigDataPool::ShowsTwoRockers.Fill(ShowTwo);

} // namespace

// How presses and keys find their window, and what it makes of them.
//
// Any hook and any listener may close or delete windows, this one too. A deleted one stays readable until the next
// frame, but takes no further part.
#include "game/base/timer_manager.h"
#include "game/gui/ui_manager.h"
#include "game/gui/wnd_base.h"
#include "game/gui/wnd_rare.h"

#include <cstdlib>

bool RDWndBase::PostMessageM(int msg, uint32_t flags, float x, float y, int touchID)
{
    switch (msg) {
    case MOUSEWHEEL: {
        const RDPoint point = ClientPoint(x, y);
        if (!PtInWindowM(point.x, point.y))
            return true;
        const bool passesOn = MouseWheelM(flags, point, touchID);
        RaiseEventM(mouse_wheel, {this, flags, point});
        return passesOn;
    }
    case KEYDOWN:
    case KEYUP:
        RaiseEventM(msg == KEYDOWN ? key_down : key_up, {this, flags, {}});
        if (m_isDeleted || (msg == KEYDOWN ? OnKeyDownM(flags) : OnKeyUpM(flags)))
            return true;
        for (size_t i = 0; i < m_ChildItemList.size(); ++i)
            if (m_ChildItemList[i]->PostMessageM(msg, flags, x, y, touchID))
                break; // in effect the first one, unless its class says otherwise
        return true;
    case CHAR:
        return true;
    default:
        return msg >= MOUSEMOVE && msg <= RBUTTONDBLCLK ? MouseMessageM(msg, flags, x, y, touchID)
                                                        : PostMessageToChildM(msg, flags, x, y, touchID);
    }
}

bool RDWndBase::PostMessageToChildM(int msg, uint32_t flags, float x, float y, int touchID)
{
    for (size_t i = m_ChildItemList.size(); i-- > 0;) {
        if (i >= m_ChildItemList.size())
            continue; // some were deleted
        RDWndBase& child = *m_ChildItemList[i];
        if (child.m_CanReciveMessage && child.m_Visible && child.m_isLive &&
            !child.PostMessageM(msg, flags, x, y, touchID))
            return false;
    }
    return true;
}

bool RDWndBase::MouseMessageM(int msg, uint32_t flags, float x, float y, int touchID)
{
    if (!m_MouseEnabelIN)
        return true;
    UIManager& windows = UIManager::The();
    const RDPoint point = ClientPoint(x, y);
    const bool isInside = m_MouseInClientRect = PtInWindowM(point.x, point.y);
    const bool isPress = msg == LBUTTONDOWN || msg == RBUTTONDOWN;

    if (!isPress && windows.HoldsTouch(*this)) {
        if (!isInside && m_MustInRect)
            return true;
    } else {
        if (!isInside && ClipsPresses())
            return true;
        if (!PostMessageToChildM(msg, flags, x, y, touchID))
            return false;
        if (!isInside || m_isDeleted)
            return true;
    }
    if (isInside && msg == LBUTTONUP && CheckHookDrag())
        return false;

    TrackMouseIn(flags, point);
    const bool isDeskTop = windows.IsDeskTop(*this);
    if (isDeskTop || m_isDeleted)
        return isDeskTop;

    switch (msg) {
    case MOUSEMOVE:
        CheckWindowMove(x, y, touchID);
        if (DoDrag(flags, x, y, touchID))
            return true;
        break;
    case LBUTTONDOWN:
        if (!LButtonDownCheckTouchID(touchID))
            return true;
        LeftButtonDown(flags, point, touchID);
        break;
    case LBUTTONUP:
        if (!m_EnableDragItemIN && touchID != m_touchID)
            return true;
        if (!LeftButtonUp(flags, point, touchID) && !isInside)
            return true;
        break;
    case LBUTTONDBLCLK:
        LButtonDbClickM(flags, point, touchID);
        RaiseEventM(mouse_lbDbClick, {this, flags, point});
        break;
    case RBUTTONDOWN:
        RightButtonDown(flags, point, touchID);
        break;
    case RBUTTONUP:
        RightButtonUp(flags, point, touchID);
        break;
    case RBUTTONDBLCLK:
        RButtonDbClickM(flags, point, touchID);
        RaiseEventM(mouse_rbDbClick, {this, flags, point});
        break;
    default:
        break;
    }
    return !m_CanReciveMessage;
}

// Going from a window into one inside it doesn't leave the outer one.
void RDWndBase::TrackMouseIn(uint32_t flags, RDPoint point)
{
    UIManager& windows = UIManager::The();
    RDWndBase* before = windows.GetCurMouseInWndM(); // none for the desktop too
    if (before == this || (!before && windows.IsDeskTop(*this)))
        return;
    const auto hasOwnTip = [](const RDWndBase& window) { // not those that a control opened for itself
        return window.m_rare && !(window.m_rare->tipInfo.empty() && window.m_rare->tipFunction.empty());
    };
    if (before && hasOwnTip(*before) && windows.HoldsTouch(*before))
        for (const WndRef& tip : before->m_rare->tips) // it may lie under the finger that opened it
            if (tip && (tip.Get() == this || IsHaveFatherM(*tip.Get())))
                return;
    const WndRef left = before;
    if (!before || !IsHaveChildM(*before)) {
        FocusInM(flags, point);
        RaiseEventM(mouse_in, {this, flags, point});
    }
    if (before = left.Get(); before && !IsHaveFatherM(*before)) {
        before->FocusOutM(flags, point);
        before->RaiseEventM(mouse_out, {before, flags, point});
        if (hasOwnTip(*before))
            before->ClearTips();
    }
    if (!m_isDeleted && m_Enable && hasOwnTip(*this))
        CreateTips();
    if (!m_isDeleted)
        windows.SetCurMouseInWndM(this);
}

// ---- Buttons

void RDWndBase::TakeTouches(int kinds)
{
    Own().touches = kinds;
}

namespace {

bool IsSamePlace(RDPoint one, RDPoint other)
{
    constexpr int kSlop = 15;
    return std::abs(one.x - other.x) <= kSlop && std::abs(one.y - other.y) <= kSlop;
}

} // namespace

bool RDWndBase::IsLongTap(RDPoint point) const
{
    constexpr uint32_t kLong = 500; // milliseconds
    return m_rare && (m_rare->touches & LongTap) && IsSamePlace(point, m_rare->pressed) &&
           TimerManager::Instance().g_curTime - m_rare->pressedAt >= kLong;
}

// A third one begins anew.
bool RDWndBase::IsSecondTap(RDPoint point)
{
    constexpr uint32_t kLongest = 400; // milliseconds from tap to tap
    if (!m_rare || !(m_rare->touches & DoubleTap) || !IsSamePlace(point, m_rare->pressed))
        return false;
    const uint32_t now = TimerManager::Instance().g_curTime;
    const bool isSecond = IsSamePlace(point, m_rare->tapped) && now - m_rare->tappedAt <= kLongest;
    m_rare->tapped = isSecond ? RDPoint{RD_INT_INF, RD_INT_INF} : point;
    m_rare->tappedAt = now;
    return isSecond;
}

bool RDWndBase::LButtonDownCheckTouchID(int touchID)
{
    if (m_touchID == -1)
        m_touchID = touchID;
    return m_touchID == touchID;
}

void RDWndBase::LeftButtonDown(uint32_t flags, RDPoint point, int touchID)
{
    UIManager& windows = UIManager::The();
    windows.HoldTouch(touchID, *this);
    m_LBDownPos = point;
    if (m_rare && m_rare->touches) {
        m_rare->pressedAt = TimerManager::Instance().g_curTime;
        m_rare->pressed = point;
    }
    LButtonDownM(flags, point, touchID);
    if (m_MouseInClientRect && !m_isDeleted)
        windows.SetActiveWndM(this);
    RaiseEventM(mouse_lbDown, {this, flags, point});
}

// Answers whether a view of pages above it heard of it.
bool RDWndBase::LeftButtonUp(uint32_t flags, RDPoint point, int touchID)
{
    const bool isInside = m_MouseInClientRect;
    UIManager::The().LetTouchGo(m_touchID);
    const WndRef pages = GetParentPenetratCtrl(PenetratPages);
    const bool isSwipe = pages && pages.Get()->IsSwiped();
    const bool isLong = isInside && !isSwipe && IsLongTap(point);
    LButtonUpM(flags, point, touchID);
    if (isInside && !isSwipe && !isLong && !m_isDeleted) {
        LButtonClickM(flags, point, touchID);
        RaiseEventM(mouse_lbClick, {this, flags, point});
    }
    m_LBUpPos = point;
    if (isLong) {
        RightTap(flags, point, touchID);
    } else {
        RaiseEventM(mouse_lbUp, {this, flags, point});
        if (isInside && !isSwipe && !m_isDeleted && IsSecondTap(point)) {
            LButtonDbClickM(flags, point, touchID);
            RaiseEventM(mouse_lbDbClick, {this, flags, point});
        }
    }
    ResetTouchID();
    m_LBDownPos = {RD_INT_INF, RD_INT_INF};
    UpdateMoveWindowListAlpha(false);
    RDWndBase* view = pages.Get();
    if (view)
        view->LButtonUpM(flags, point, touchID);
    return view;
}

void RDWndBase::RightButtonDown(uint32_t flags, RDPoint point, int touchID)
{
    UIManager::The().HoldTouch(m_touchID, *this);
    m_RBDownPos = point;
    RButtonDownM(flags, point, touchID);
    RaiseEventM(mouse_rbDown, {this, flags, point});
}

void RDWndBase::RightButtonUp(uint32_t flags, RDPoint point, int touchID)
{
    constexpr int kMostMoved = 3;
    UIManager& windows = UIManager::The();
    windows.LetTouchGo(m_touchID);
    const RDPoint moved = point - m_RBDownPos;
    if (std::abs(moved.x) <= kMostMoved && std::abs(moved.y) <= kMostMoved) {
        RightTap(flags, point, touchID);
    } else {
        RButtonUpM(flags, point, touchID);
        RaiseEventM(mouse_rbUp, {this, flags, point});
    }
    ResetTouchID();
    m_RBDownPos = {RD_INT_INF, RD_INT_INF};
}

void RDWndBase::RightTap(uint32_t flags, RDPoint point, int touchID)
{
    RButtonUpM(flags, point, touchID);
    if (!m_isDeleted) {
        UIManager::The().SetActiveWndM(this);
        RButtonClickM(flags, point, touchID);
        RaiseEventM(mouse_rbClick, {this, flags, point});
    }
    RaiseEventM(mouse_rbUp, {this, flags, point});
}

// ---- Further fingers

bool RDWndBase::TouchOnTheScene(int msg, uint32_t flags, float x, float y, int touchID)
{
    if (!m_MouseEnabelIN || !m_CanReciveMessage)
        return true;
    UIManager& windows = UIManager::The();
    if (msg != LBUTTONDOWN && msg != RBUTTONDOWN && windows.HoldsTouch(*this))
        return false;
    const RDPoint point = ClientPoint(x, y);
    const bool isInside = PtInWindowM(point.x, point.y);
    if (!isInside && FlagsMask(flg_wndBase_useBkBuffer))
        return true;
    for (size_t i = m_ChildItemList.size(); i-- > 0;) {
        RDWndBase& child = *m_ChildItemList[i];
        if (child.m_CanReciveMessage && child.m_Visible && child.m_isLive &&
            !child.TouchOnTheScene(msg, flags, x, y, touchID))
            return false;
    }
    return !isInside || windows.IsDeskTop(*this);
}

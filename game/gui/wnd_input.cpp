// How presses and keys find their window.
#include "game/gui/app_delegate.h"
#include "game/gui/ui_manager.h"
#include "game/gui/wnd_base.h"

#include <algorithm>
#include <cstdlib>

bool RDWndBase::PostMessageM(int msg, uint32_t flags, float x, float y, int touchID)
{
    switch (msg) {
    case MOUSEWHEEL: {
        const RDPoint point = ChangeScreenToClientM(int(x), int(y)) - GetWndOffset();
        if (!PtInWindowM(point.x, point.y))
            return true;
        const bool passesOn = MouseWheelM(flags, point, touchID);
        RaiseEventM(mouse_wheel, {this, flags, point});
        return passesOn;
    }
    case KEYDOWN:
    case KEYUP:
        RaiseEventM(msg == KEYDOWN ? key_down : key_up, {this, flags, {}});
        if (!(msg == KEYDOWN ? OnKeyDownM(flags) : OnKeyUpM(flags)))
            for (size_t i = 0; i < m_ChildItemList.size(); ++i)
                if (m_ChildItemList[i]->PostMessageM(msg, flags, x, y, touchID))
                    break;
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
            continue; // a handler deleted some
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
    const RDPoint point = ChangeScreenToClientM(int(x), int(y)) - GetWndOffset();
    const bool isInside = PtInWindowM(point.x, point.y);
    const bool isHolding = msg != LBUTTONDOWN && msg != RBUTTONDOWN && windows.HoldsTouch(*this);
    if (!isHolding) {
        if (!isInside && ClipsPresses())
            return true;
        if (!PostMessageToChildM(msg, flags, x, y, touchID))
            return false;
        if (!isInside || m_ItemGUID == -1)
            return true;
    }

    if (RDWndBase* before = windows.GetCurMouseInWndM(); before != this) {
        if (!before || !before->IsHaveFatherM(*this)) {
            FocusInM(flags, point);
            RaiseEventM(mouse_in, {this, flags, point});
        }
        if (before && !IsHaveFatherM(*before)) {
            before->FocusOutM(flags, point);
            before->RaiseEventM(mouse_out, {before, flags, point});
        }
        windows.SetCurMouseInWndM(this);
    }
    if (windows.IsDeskTop(*this))
        return true;

    switch (msg) {
    case MOUSEMOVE:
        if (DoDrag(flags, x, y, touchID))
            return true;
        break;
    case LBUTTONDOWN:
        if (m_touchID != -1 && m_touchID != touchID)
            return true;
        m_touchID = touchID;
        windows.HoldTouch(touchID, *this);
        m_LBDownPos = point;
        LButtonDownM(flags, point, touchID);
        if (isInside && m_ItemGUID != -1)
            windows.SetActiveWndM(this);
        RaiseEventM(mouse_lbDown, {this, flags, point});
        break;
    case LBUTTONUP:
        if (m_touchID != touchID)
            return true;
        windows.LetTouchGo(touchID);
        LButtonUpM(flags, point, touchID);
        if (isInside) {
            LButtonClickM(flags, point, touchID);
            RaiseEventM(mouse_lbClick, {this, flags, point});
        }
        RaiseEventM(mouse_lbUp, {this, flags, point});
        m_touchID = -1;
        m_LBDownPos = {RD_INT_INF, RD_INT_INF};
        if (!isInside)
            return true;
        break;
    default:
        break;
    }
    return !m_CanReciveMessage;
}

// Moves of the finger that holds the window. A vertical drag within a scrolling window becomes that one's.
bool RDWndBase::DoDrag(uint32_t flags, float x, float y, int touchID)
{
    if (touchID != m_touchID)
        return true;
    const glm::vec2 size = AppDelegate::GetWinSize();
    const RDPoint pointer{int(std::clamp(x, 10.f, size.x - 10)), int(std::clamp(y, 10.f, size.y - 10))};
    const RDPoint point = pointer - GetPosInScreenM();
    DragM(flags, point, touchID);
    RaiseEventM(mouse_move, {this, flags, point});
    if (m_ItemGUID == -1 || std::abs(m_LBDownPos.y - point.y) <= WNDDLG_THRESHOLD)
        return false;
    if (FlagsMask(flg_wndBase_useBkBuffer)) {
        if ((UIType == ENUM_UITYPE_LIST || UIType == ENUM_UITYPE_WND) && PtInWindowM(point.x, point.y)) {
            DragWheelM(flags, point, touchID);
            RaiseEventM(mouse_wheel, {this, flags, point});
        }
        return false;
    }
    RDWndBase* scroller = m_ParentItem;
    while (scroller && !scroller->FlagsMask(flg_wndBase_useBkBuffer))
        scroller = scroller->m_ParentItem;
    if (scroller && scroller->UIType == ENUM_UITYPE_WND)
        HandOver(*scroller, flags, pointer, touchID);
    return false;
}

void RDWndBase::HandOver(RDWndBase& scroller, uint32_t flags, RDPoint pointer, int touchID)
{
    UIManager& windows = UIManager::The();
    const RDPoint press = GetPosInScreenM(m_LBDownPos.x, m_LBDownPos.y) - scroller.GetPosInScreenM();
    windows.LetTouchGo(touchID);
    ItemCtrlLButtonUpM(flags, pointer - GetPosInScreenM(), touchID);
    m_touchID = -1;
    m_LBDownPos = {RD_INT_INF, RD_INT_INF};
    const RDPoint point = pointer - scroller.GetPosInScreenM();
    if (!scroller.PtInWindowM(point.x, point.y) || (scroller.m_touchID != -1 && scroller.m_touchID != touchID))
        return;
    scroller.m_touchID = touchID;
    windows.HoldTouch(touchID, scroller);
    scroller.m_LBDownPos = press;
    scroller.LButtonDownM(flags, press, touchID);
    windows.SetActiveWndM(&scroller);
    scroller.DragWheelM(flags, point, touchID);
    scroller.RaiseEventM(mouse_wheel, {this, flags, point});
}

bool RDWndBase::TouchOnTheScene(int msg, uint32_t flags, float x, float y, int touchID)
{
    if (!m_MouseEnabelIN || !m_CanReciveMessage)
        return true;
    if (msg != LBUTTONDOWN && UIManager::The().HoldsTouch(*this))
        return false;
    const RDPoint point = ChangeScreenToClientM(int(x), int(y)) - GetWndOffset();
    const bool isInside = PtInWindowM(point.x, point.y);
    if (!isInside && ClipsPresses())
        return true;
    for (size_t i = m_ChildItemList.size(); i-- > 0;)
        if (m_ChildItemList[i]->m_Visible && !m_ChildItemList[i]->TouchOnTheScene(msg, flags, x, y, touchID))
            return false;
    return !isInside || UIManager::The().IsDeskTop(*this);
}

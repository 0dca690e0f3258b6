// What windows do with a pressed pointer that moves. The window that holds the finger drags itself, or gives the press
// to one above it that turns, pages or scrolls; from then on that one holds the finger, and no click comes of it.
#include "game/gui/gui_tuning.h"
#include "game/gui/mouse_manager.h"
#include "game/gui/ui_manager.h"
#include "game/gui/wnd_base.h"

#include <glm/vec2.hpp>

#include <algorithm>
#include <cmath>

namespace {

std::vector<WndRef> s_dragHooks; // in the order of registering

glm::vec2 ToVec(RDPoint point)
{
    return {point.x, point.y};
}

// Between two points, as seen from the lower right corner of the screen: the skill wheel sits there.
float AngleFromCorner(glm::vec2 from, glm::vec2 to)
{
    const glm::vec2 corner(RDWndBase::GetDeviceWidth(), RDWndBase::GetDeviceHeight());
    const glm::vec2 a = from - corner, b = to - corner;
    return std::atan2(std::abs(a.x * b.y - a.y * b.x) + 1e-37f, a.x * b.x + a.y * b.y);
}

// From its upper left corner, however far its inside is moved.
bool IsShownAt(RDWndBase& window, RDPoint point)
{
    point = point - window.GetWndOffset();
    return window.PtInWindowM(point.x, point.y);
}

} // namespace

// A pointer at the very edge counts as a little inside.
RDPoint RDWndBase::GetMovePosition(float x, float y) const
{
    constexpr float kMargin = WNDDLG_THRESHOLD;
    const RDWndBase* desktop = RDGetWndDeskTop();
    const RDSize room = desktop ? desktop->GetSizeM() : RDSize{GetDeviceWidth(), GetDeviceHeight()};
    x = std::min(std::max(x, kMargin), float(room.cx) - kMargin);
    y = std::min(std::max(y, kMargin), float(room.cy) - kMargin);
    return ChangeScreenToClientM(int(x), int(y));
}

bool RDWndBase::DoDrag(uint32_t flags, float x, float y, int touchID)
{
    if (touchID != m_touchID || m_isDeleted)
        return true;
    RDWndBase* wheel = GetParentPenetratCtrl(PenetratTurn);
    if (!wheel || m_EventParam == kKeepsItsDrags) {
        OwnDrag(flags, x, y, touchID);
        return !m_isDeleted && DragScroll(flags, x, y, touchID);
    }
    const RDPoint press = GetPosInScreenM(m_LBDownPos.x, m_LBDownPos.y);
    if (AngleFromCorner(ToVec(press), {x, y}) <= MOVE_THRESHOLD)
        return false;
    const WndRef taker = wheel;
    LetPressGo(flags, x, y, touchID);
    wheel = taker.Get();
    if (!wheel)
        return false;
    const RDPoint point = wheel->ChangeScreenToClientM(int(x), int(y));
    const Taken taken = wheel->TakePress(press, flags, point, touchID);
    if (taken == Taken::Yes)
        wheel->DragM(flags, point, touchID);
    return taken == Taken::ByAnother;
}

void RDWndBase::OwnDrag(uint32_t flags, float x, float y, int touchID)
{
    const RDPoint point = GetMovePosition(x, y);
    if (RDWndBase* pages = GetParentPenetratCtrl(PenetratPages)) {
        const RDPoint press = GetPosInScreenM(m_LBDownPos.x, m_LBDownPos.y);
        if (!MouseManager::Instance().HasMouseGUIItemData())
            pages->DoViewPageMouseMove(press.x, press.y, int(x), int(y));
        return;
    }
    if (m_PenetratType == PenetratTurn && AngleFromCorner(ToVec(m_LBDownPos), ToVec(point)) <= MOVE_THRESHOLD)
        return;
    DragM(flags, point, touchID);
    RaiseEventM(mouse_move, {this, flags, point});
}

// A vertical drag scrolls the window, or the one that it lies in.
bool RDWndBase::DragScroll(uint32_t flags, float x, float y, int touchID)
{
    if (m_PenetratType == PenetratTurn || GetParentPenetratCtrl(PenetratTurn))
        return false;
    const RDPoint point = GetMovePosition(x, y);
    if (std::abs(m_LBDownPos.y - point.y) <= WNDDLG_THRESHOLD)
        return false;
    if (FlagsMask(flg_wndBase_useBkBuffer) && !m_IgnoreSelfWheel) {
        constexpr int kScrollers[] = {ENUM_UITYPE_LIST, ENUM_UITYPE_DRAGLIST, ENUM_UITYPE_TREECONTROL, ENUM_UITYPE_WND};
        if (std::ranges::find(kScrollers, UIType) != std::end(kScrollers) && IsShownAt(*this, point)) {
            DragWheelM(flags, point, touchID);
            RaiseEventM(mouse_wheel, {this, flags, point});
        }
        return false;
    }

    const WndRef taker = FindParentFlagUseBkBuffer();
    RDWndBase* scroller = taker.Get();
    if (!scroller || scroller->UIType != ENUM_UITYPE_WND)
        return false;
    const RDPoint press = GetPosInScreenM(m_LBDownPos.x, m_LBDownPos.y);
    LetPressGo(flags, x, y, touchID);
    scroller = taker.Get();
    if (!scroller || MouseManager::Instance().HasMouseGUIItemData())
        return false;
    const RDPoint inside = scroller->ChangeScreenToClientM(int(x), int(y));
    const Taken taken = scroller->TakePress(press, flags, inside, touchID);
    if (taken == Taken::Yes) {
        scroller->DragWheelM(flags, inside, touchID);
        scroller->RaiseEventM(mouse_wheel, {this, flags, inside});
    }
    return taken == Taken::ByAnother;
}

void RDWndBase::LetPressGo(uint32_t flags, float x, float y, int touchID)
{
    UIManager::The().LetTouchGo(m_touchID);
    ItemCtrlLButtonUpM(flags, GetMovePosition(x, y), touchID);
    m_LBDownPos = {RD_INT_INF, RD_INT_INF};
    ResetTouchID();
}

RDWndBase::Taken RDWndBase::TakePress(RDPoint pressOnScreen, uint32_t flags, RDPoint point, int touchID)
{
    if (!IsShownAt(*this, point))
        return Taken::Outside;
    if (!LButtonDownCheckTouchID(touchID))
        return Taken::ByAnother;
    UIManager::The().HoldTouch(touchID, *this);
    m_LBDownPos = ChangeScreenToClientM(pressOnScreen.x, pressOnScreen.y);
    LButtonDownM(flags, m_LBDownPos, touchID);
    if (!m_isDeleted)
        UIManager::The().SetActiveWndM(this);
    return m_isDeleted ? Taken::Outside : Taken::Yes;
}

// ---- Drops

void RDWndBase::RegDragHookWnd(RDWndBase* window)
{
    if (!window || std::exchange(window->m_ItemCtrlCanDrag, true))
        return;
    s_dragHooks.emplace_back(window);
}

void RDWndBase::UnRegDragHookWnd(RDWndBase* window)
{
    if (window && std::exchange(window->m_ItemCtrlCanDrag, false))
        std::erase(s_dragHooks, WndRef(window));
}

// Where nobody above the window takes drops, a dragged thing goes back to where it came from.
bool RDWndBase::CheckHookDrag()
{
    if (s_dragHooks.empty() || UIManager::The().IsDeskTop(*this))
        return false;
    bool isHooked = false;
    for (size_t i = 0; i < s_dragHooks.size(); ++i) {
        RDWndBase* hook = s_dragHooks[i].Get();
        if (!hook || !IsHaveFatherM(*hook))
            continue;
        isHooked = true;
        if (hook->DoHookDrag(*this))
            return true;
    }
    return !isHooked && MouseManager::Instance().RestoreDrag();
}

// ---- Windows that move with the pointer

void RDWndBase::CheckWindowMove(float x, float y, int touchID)
{
    if (!GuiTuning::SupportWindowMove || touchID != m_touchID || m_LBDownPos.x == RD_INT_INF || m_MoveWithMouse != 1 ||
        !IsPointCanDragWindowM(m_LBDownPos))
        return;
    m_Position = m_Position + GetMovePosition(x, y) - m_LBDownPos;
    WindowsMovedM();
    UpdateMoveWindowListAlpha(true);
}

void RDWndBase::DoMouseMove(int, uint32_t flags, float x, float y, int)
{
    const RDPoint point = GetMovePosition(x, y);
    const auto isMovedBy = [this](int button, RDPoint press) {
        return press.x != RD_INT_INF && m_MoveWithMouse == button && IsPointCanDragWindowM(press);
    };
    const bool isLeft = isMovedBy(1, m_LBDownPos);
    if (isLeft || isMovedBy(2, m_RBDownPos)) {
        m_Position = m_Position + point - (isLeft ? m_LBDownPos : m_RBDownPos);
        WindowsMovedM();
    }
    MouseMoveM(flags, point);
    RaiseEventM(mouse_move, {this, flags, point});
}

void RDWndBase::WindowsMovedM()
{
    m_UpdatePosition = true;
    OnWindowMoveM();
    RaiseEventM(wnd_move);
    for (size_t i = m_ChildItemList.size(); i-- > 0;)
        if (i < m_ChildItemList.size())
            m_ChildItemList[i]->WindowsMovedM();
}

// All that can be moved fade while one of them is.
void RDWndBase::UpdateMoveWindowListAlpha(bool transparent)
{
    if (!GuiTuning::SupportWindowMove || !m_ParentItem)
        return;
    for (RDWndBase* sibling : m_ParentItem->m_ChildItemList)
        if (sibling->GetMoveWithLBM())
            sibling->SetMoveWindowOpacity(transparent ? float(GuiTuning::DragWindowAlpha) / 255 : 1);
}

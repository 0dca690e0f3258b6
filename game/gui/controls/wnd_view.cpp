/*
 * Moves a strip of pages sideways behind a window that stays still: m_Position.x is where the
 * strip lies, m_InitPosX where it lies on its first page. A press notes the start, moves drag the
 * strip, and the release picks a page and sets m_TargetPos. UpDatedataM then glides there pass by
 * pass, and reports the page once the strip rests and no button is held.
 */
#include "game/gui/controls/wnd_view.h"

#include "game/base/timer_manager.h"
#include "game/gui/mouse_manager.h"
#include "game/gui/ui_manager.h"

#include <algorithm>
#include <cstdlib>

namespace {

constexpr int kNear = 3;      // that close to its page the strip snaps to it
constexpr int kDecision = 60; // a longer swipe turns the page

} // namespace

RDWndView::RDWndView(std::string ID, RDWndBase* parent, uint32_t flags) : RDWndBase(std::move(ID), parent, flags) {}

void RDWndView::SetPageSize(int width, int)
{
    m_PageSizeX = width;
}

// Later pages lie further left: from 20 with pages 410 wide, index 2 gives 20 - 820 = -800. The
// inner max keeps the clamp's upper bound from falling below 0 when there are no pages.
int RDWndView::GetPageStartX(int index) const
{
    return m_InitPosX - std::clamp(index, 0, std::max(GetPageCount() - 1, 0)) * m_PageSizeX;
}

// Only sets the target; the strip itself moves in the next UpDatedataM.
void RDWndView::SetCurPage(int page)
{
    m_TargetPos = GetPageStartX(std::clamp(page, 1, std::max(GetPageCount(), 1)) - 1);
    m_isGliding = true;
    m_bAnimPos = false;
}

// ---- Places. The window stands still, the strip in it moves.

void RDWndView::SetPosM(int x, int y)
{
    m_InitPosX = x;
    m_Position = {x, y};
    m_UpdatePosition = true;
}

void RDWndView::MoveStrip(int x)
{
    m_Position.x = x;
    m_UpdatePosition = true;
}

void RDWndView::DrawPos()
{
    m_UpdateWndOffset |= m_UpdatePosition;
    RDWndBase::DrawPos();
}

void RDWndView::DrawSize()
{
    if (!FlagsMask(flg_wndBase_useBkBuffer))
        return RDWndBase::DrawSize();
    m_UpdateSize = false;
    const RDSize size = GetMaskSize();
    transform->SetSize({size.cx, size.cy});
}

// Built on m_InitPosX, not m_Position.x, so the mask stays put while the strip slides.
RDPoint RDWndView::GetMaskPosInScreenM()
{
    const RDPoint own{m_InitPosX, m_Position.y};
    const RDWndBase* parent = GetParentM();
    return parent ? parent->GetPosInScreenM() + parent->GetWndOffset() + own : own;
}

bool RDWndView::PtInWindowM(int x, int y)
{
    // x counts from the strip's left edge, so the shift is added to get a place in the window.
    // With the strip at -390 instead of 20, x = 500 becomes 90, which lies inside a page of 410.
    return RDSize{m_PageSizeX, m_UISize.cy}.PointInSize(x + m_Position.x - m_InitPosX, y);
}

// ---- Swipes

bool RDWndView::PostMessageM(int msg, uint32_t flags, float x, float y, int touchID)
{
    if (msg == LBUTTONUP)
        m_MoveStart = false;
    if (msg == LBUTTONDOWN) {
        const RDPoint point = ChangeScreenToClientM(int(x), int(y));
        m_DownInRect = PtInWindowM(point.x, point.y);
        if (m_DownInRect) {
            m_LBDownPos = point;
            m_StartPosX = m_Position.x;
            m_hasSwipe = true;
            // A press stops a running glide, so the strip can be caught halfway and dragged on
            // from there.
            m_isGliding = false;
        }
    }
    return RDWndBase::PostMessageM(msg, flags, x, y, touchID);
}

bool RDWndView::MouseMessageM(int msg, uint32_t flags, float x, float y, int touchID)
{
    const UIManager& windows = UIManager::The();
    if (msg == MOUSEMOVE && m_DownInRect && windows.MounseLBtnDown() && windows.HoldsTouch(*this) &&
        !MouseManager::Instance().HasMouseGUIItemData()) {
        const RDPoint point = ChangeScreenToClientM(int(x), int(y));
        DoViewPageMouseMove(m_LBDownPos.x, m_LBDownPos.y, point.x, point.y);
    }
    return RDWndBase::MouseMessageM(msg, flags, x, y, touchID);
}

// The first point moves along with the strip, so the strip follows the second one.
void RDWndView::DoViewPageMouseMove(int fromX, int, int toX, int)
{
    if (std::abs(m_Position.x - m_StartPosX) >= m_PageSizeX)
        return; // one page in a swipe
    int way = fromX - toX;
    // Up to 25 pixels count as a tap. After that the whole way is applied: from 200 to 170 moves
    // the strip 30 to the left.
    if (!m_MoveStart) {
        if (std::abs(way) <= SCROOL_X)
            return;
        m_MoveStart = true;
    }
    MoveStrip(m_Position.x - way);
}

bool RDWndView::LButtonUpM(uint32_t flags, RDPoint point, int touchID)
{
    m_DownInRect = false;
    Settle();
    return RDWndBase::LButtonUpM(flags, point, touchID);
}

void RDWndView::Settle()
{
    m_MoveStart = false;
    m_isGliding = true;
    // m_hasSwipe stays set until Glide arrives; meanwhile m_isGliding keeps UpDatedataM from
    // settling again.
    m_TargetPos = GetPageStartX(TargetPage());
}

// Finds the page where the swipe began, then goes one on or back if the strip moved more than 60.
// From -390 (index 1), a move of -100 gives 2, -40 gives 1 and 100 gives 0. The result may be one
// past either end; GetPageStartX clamps it.
int RDWndView::TargetPage() const
{
    int page = 0;
    while (page < GetPageCount() - 1 && m_InitPosX - page * m_PageSizeX > m_StartPosX)
        ++page;
    const int moved = m_Position.x - m_StartPosX;
    return std::abs(moved) <= kDecision ? page : moved > 0 ? page - 1 : page + 1;
}

// ---- Gliding

void RDWndView::UpDatedataM()
{
    const uint32_t now = TimerManager::Instance().g_curTime;
    // On the first pass there is no earlier time, so nothing counts as elapsed.
    const uint32_t elapsed = m_OldTime ? now - m_OldTime : 0;
    m_OldTime = now;
    const bool isHeld = UIManager::The().MounseLBtnDown();
    if (m_hasSwipe && !m_isGliding && !isHeld) // its release went elsewhere
        Settle();
    if (m_isGliding)
        Glide(float(elapsed) / 1000);
    if (!m_isGliding && !isHeld)
        TellPage();
    RDWndBase::UpDatedataM();
}

void RDWndView::Glide(float seconds)
{
    const int left = m_TargetPos - m_Position.x;
    if (std::abs(left) < kNear || !std::exchange(m_bAnimPos, true)) {
        MoveStrip(m_TargetPos);
        m_isGliding = m_hasSwipe = false;
        return;
    }
    // The clamp keeps a long pause from carrying the strip past its target. A step that rounds to
    // 0 becomes one pixel, or the glide would never end.
    const int step = int(float(left) * std::clamp(seconds * m_Ratio, 0.f, 1.f));
    MoveStrip(m_Position.x + (step != 0 ? step : left > 0 ? 1 : -1));
}

void RDWndView::TellPage()
{
    if (m_PageSizeX <= 0)
        return;
    // Rounds up, less 25 pixels of slack: at rest on the second page (410 + 410 - 25) / 410 = 1.
    // The max keeps a strip pulled right of its start on index 0.
    const int index = (m_PageSizeX + std::max(0, m_InitPosX - m_Position.x) - SCROOL_X) / m_PageSizeX;
    if (std::exchange(m_CurPageXIndex, index) != index)
        RaiseEventM(rdwndview_page_change, {this, index + 1, {}});
}

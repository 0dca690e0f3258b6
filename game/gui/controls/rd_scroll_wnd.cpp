#include "game/gui/controls/rd_scroll_wnd.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int kBarWidth = 20;

} // namespace

RDScrollWnd::RDScrollWnd(std::string ID, RDWndBase* parent, bool vertical)
    : RDWndBase(std::move(ID), parent), m_Vertical(vertical)
{
    auto* bar = new RDWndScrollBarV(GetIDM() + "_scrollbar", this, 1906300010, 1906300014, 1906300018, 1906300009, 0, 0,
                                    0, 0, vertical);
    bar->SetStep(15);
    bar->SetUseScreenPos(true);
    bar->SetOnScroll([this](EventDataD& data) { ScrollToPercent(int(data.lParam)); });
    bar->SetVisibleM(false);
    m_pScrollbar = bar;
    SetSizeM(0, 0);
    SetFlagsM(flg_wndBase_useBkBuffer);
}

void RDScrollWnd::SetSizeM(int width, int height)
{
    width = std::max(width, kBarWidth);
    height = std::max(height, kBarWidth);
    RDWndBase::SetSizeM(width, height);
    SetWndViewPortSize(width, height);
    if (RDWndScrollBarV* bar = m_pScrollbar.Get()) {
        bar->SetPosM(m_Vertical ? width - kBarWidth : 0, m_Vertical ? 0 : height - kBarWidth);
        bar->SetHeight(m_Vertical ? height : width);
    }
}

void RDScrollWnd::SetScrollBarImage(int64_t up, int64_t mid, int64_t down, int64_t back)
{
    if (RDWndScrollBarV* bar = m_pScrollbar.Get())
        bar->InitialDataM(up, down, mid, back);
}

void RDScrollWnd::SetScrollStep(int step)
{
    if (RDWndScrollBarV* bar = m_pScrollbar.Get())
        bar->SetStep(step);
}

int RDScrollWnd::GetScrollPos() const
{
    const RDWndScrollBarV* bar = m_pScrollbar.Get();
    return bar ? bar->GetCurPos() : 0;
}

void RDScrollWnd::SetScrollPos(int percent)
{
    m_ScrollPos = std::clamp(percent, 0, 100);
}

// ---- The content

void RDScrollWnd::CloseAllChildM()
{
    const WndRef bar = m_pScrollbar;
    std::vector<WndRef> children;
    ForEachChild([&](RDWndBase& child) { children.emplace_back(&child); });
    for (const WndRef& child : children)
        if (RDWndBase* window = child == bar ? nullptr : child.Get())
            window->CloseM();
}

void RDScrollWnd::Clear()
{
    MoveTempChildLstToChildLst();
    CloseAllChildM();
}

void RDScrollWnd::MoveTempChildLstToChildLst()
{
    ForEachChild([this](RDWndBase& child) {
        if (m_pScrollbar != WndRef(&child) && !child.GetIgnoreSelfWheel())
            LeaveWheelTo(child);
    });
    RDWndBase::MoveTempChildLstToChildLst();
}

void RDScrollWnd::LeaveWheelTo(RDWndBase& child)
{
    if (!child.IsLiveM() || !child.IsCanRevMsg())
        return;
    child.SetIgnoreSelfWheel(true);
    child.ForEachChild([this](RDWndBase& inner) { LeaveWheelTo(inner); });
}

void RDScrollWnd::RecvMouseWheelMsgFromParent()
{
    if (RDWndBase* parent = GetParentM())
        parent->SetOnMouseWheel([self = WndRef(this)](EventDataD& data) {
            if (RDWndBase* window = self.Get())
                window->MouseWheelM(uint32_t(data.lParam), data.pos, 0);
        });
}

// How far what is seen of it and in it reaches.
int RDScrollWnd::ExtentOf(const RDWndBase& window, int from) const
{
    const RDSize size = const_cast<RDWndBase&>(window).GetContentSize();
    const int own = m_Vertical ? size.cy : size.cx;
    int extent = from + (own > 0 && own != RD_INT_INF ? own : 0);
    window.ForEachChild([&](RDWndBase& child) {
        if (!child.GetVisibleM() || !child.IsLiveM() || m_pScrollbar == WndRef(&child))
            return;
        const RDPoint place = child.GetPosM();
        extent = std::max(extent, ExtentOf(child, from + (m_Vertical ? place.y : place.x)));
    });
    return extent;
}

void RDScrollWnd::Refresh()
{
    m_extent = ExtentOf(*this, 0);
    ScrollTo(Offset());
    if (m_ScrollPos >= 0)
        ScrollToPercent(std::exchange(m_ScrollPos, -1));
}

// ---- Scrolling

void RDScrollWnd::ScrollTo(int offset)
{
    offset = std::clamp(offset, std::min(-Hidden(), 0), 0);
    SetWndOffset(m_Vertical ? 0 : offset, m_Vertical ? offset : 0);
}

void RDScrollWnd::ScrollToPercent(int percent)
{
    ScrollTo(-int(std::nearbyint(float(percent * std::max(Hidden(), 0)) / 100.f)));
}

bool RDScrollWnd::MouseWheelM(uint32_t flags, RDPoint, int)
{
    const RDWndScrollBarV* bar = m_pScrollbar.Get();
    const int step = bar ? bar->GetStep() : 0;
    ScrollTo(Offset() + (int32_t(flags) < 0 ? -step : step));
    return false;
}

// The content stays under the finger.
bool RDScrollWnd::DragWheelM(uint32_t flags, RDPoint, int)
{
    ScrollTo(Offset() - int32_t(flags));
    return false;
}

void RDScrollWnd::PinBar()
{
    if (RDWndScrollBarV* bar = m_pScrollbar.Get()) {
        const RDPoint place = bar->GetPosM();
        bar->SetPosM(m_Vertical ? place.x : -m_WndOffsetX, m_Vertical ? -m_WndOffsetY : place.y);
    }
}

void RDScrollWnd::UpDatedataM()
{
    if (++m_CurrentFrame > m_FlushFrameCount) {
        m_CurrentFrame = 0;
        Refresh();
    }
    if (RDWndScrollBarV* bar = m_pScrollbar.Get()) {
        const bool scrolls = Hidden() > 0;
        if (bar->GetVisibleM() != scrolls) {
            bar->SetVisibleM(scrolls);
            bar->SetEnableM(scrolls);
        }
        if (scrolls)
            bar->SetCurPosNoEvent(int(std::ceil(float(-Offset()) * 100.f / float(Hidden()))));
        PinBar();
    }
    if (std::exchange(m_WndOffsetOld, GetWndOffset()) != GetWndOffset())
        RaiseEventM(RDScrollWnd_scroll_change);
    RDWndBase::UpDatedataM();
}

void RDScrollWnd::HighDrawM()
{
    PinBar();
    RDWndBase::HighDrawM();
}

// ---- Presses go through where nothing lies

bool RDScrollWnd::HasChildAt(int x, int y) const
{
    bool hasOne = false;
    ForEachChild([&](RDWndBase& child) {
        const RDPoint place = child.GetPosM();
        hasOne = hasOne || (child.GetVisibleM() && child.IsCanRevMsg() && child.PtInWindowM(x - place.x, y - place.y));
    });
    return hasOne;
}

bool RDScrollWnd::MouseMessageM(int msg, uint32_t flags, float x, float y, int touchID)
{
    if (msg == LBUTTONDOWN || msg == RBUTTONDOWN) {
        const RDPoint point = ChangeScreenToClientM(int(x), int(y)) - GetWndOffset();
        if (!HasChildAt(point.x, point.y))
            return true;
    }
    return RDWndBase::MouseMessageM(msg, flags, x, y, touchID);
}

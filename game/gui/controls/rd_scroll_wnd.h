// A window onto content that is larger than itself, with a scroll bar. A wheel or a drag on anything in it scrolls it;
// controls that scroll by themselves leave that to it. Raises RDScrollWnd_scroll_change.
#pragma once

#include "game/gui/controls/wnd_scroll_bar.h"

class RDScrollWnd : public RDWndBase {
public:
    RDScrollWnd(std::string ID, RDWndBase* parent, bool vertical = true);

    void SetScrollPos(int percent); // with the next look at the content
    int GetScrollPos() const;
    int GetTopPos() const { return -m_WndOffsetY; }
    int GetLeftPos() const { return -m_WndOffsetX; }
    void SetScrollStep(int step); // of a wheel's line, and of the bar's buttons
    // It looks at its content again after so many updates.
    void SetScrollWndFlushFrameCount(int count) { m_FlushFrameCount = count; }
    void SetScrollBarImage(int64_t up, int64_t mid, int64_t down, int64_t back);
    void Clear();
    // The wheel over what lies around it counts too.
    void RecvMouseWheelMsgFromParent();

    void SetSizeM(int width, int height) override;
    void CloseAllChildM() override;
    void MoveTempChildLstToChildLst() override;
    void UpDatedataM() override;
    bool MouseMessageM(int msg, uint32_t flags, float x, float y, int touchID) override;
    bool MouseWheelM(uint32_t flags, RDPoint point, int touchID) override;
    bool DragWheelM(uint32_t flags, RDPoint point, int touchID) override;
    bool TakesWheel() const override { return true; }

protected:
    void HighDrawM() override;

private:
    int& Offset() { return m_Vertical ? m_WndOffsetY : m_WndOffsetX; }
    int Length() const { return m_Vertical ? m_UISize.cy : m_UISize.cx; }
    int Hidden() const { return m_extent - Length(); }
    int ExtentOf(const RDWndBase& window, int from) const;
    void LeaveWheelTo(RDWndBase& child);
    void Refresh();
    void ScrollTo(int offset);
    void ScrollToPercent(int percent);
    bool HasChildAt(int x, int y) const;
    void PinBar();

    RefTo<RDWndScrollBarV> m_pScrollbar;
    int m_extent = 0; // of the content, along the bar
    int m_CurrentFrame = 0, m_FlushFrameCount = 6;
    int m_ScrollPos = -1; // waits for the next look
    RDPoint m_WndOffsetOld;
    bool m_Vertical;
};

// Pages side by side, of which one is seen. A swipe drags them along, and at its end they glide to the nearest page
// that it was meant for. Raises rdwndview_page_change with the page's number, from 1.
//
// Its size is that of the whole strip of pages. With SetPenetratType(PenetratPages) swipes may begin on what lies in
// it.
#pragma once

#include "game/gui/wnd_base.h"

class RDWndView : public RDWndBase {
public:
    static constexpr int SCROOL_X = 25; // how far a finger may go before the pages move

    RDWndView(std::string ID, RDWndBase* parent, uint32_t flags = 0);

    void SetPageSize(int width, int /*height*/);
    int GetPageCount() const { return m_PageSizeX > 0 ? m_UISize.cx / m_PageSizeX : 0; }
    void SetCurPage(int page); // from 1; jumps there
    int GetCurPageXIndex() const { return m_CurPageXIndex; }
    // Where the strip lies when that page is seen.
    int GetPageStartX(int index) const;
    // The share of the way that is left which it glides in a second.
    void SetAutoScrollRatio(float ratio) { m_Ratio = ratio; }

    void SetPosM(int x, int y) override;
    RDPoint GetMaskPosInScreenM() override;
    bool PtInWindowM(int x, int y) override;
    bool PostMessageM(int msg, uint32_t flags, float x, float y, int touchID) override;
    bool MouseMessageM(int msg, uint32_t flags, float x, float y, int touchID) override;
    bool LButtonUpM(uint32_t flags, RDPoint point, int touchID) override;
    void DoViewPageMouseMove(int fromX, int fromY, int toX, int toY) override;
    bool IsSwiped() const override { return m_MoveStart; }
    void UpDatedataM() override;

protected:
    RDPoint OwnPlace() const override { return {m_InitPosX, m_Position.y}; }
    RDPoint ContentShift() const override { return {m_Position.x - m_InitPosX, 0}; }
    void DrawPos() override;
    void DrawSize() override;

private:
    int TargetPage() const;
    void MoveStrip(int x);
    void Settle();
    void Glide(float seconds);
    void TellPage();

    int m_InitPosX = 0;  // the strip lies there when its first page is seen
    int m_StartPosX = 0; // where it lay when the swipe began
    int m_TargetPos = 0;
    int m_PageSizeX = 410;
    int m_CurPageXIndex = 0; // as told last
    float m_Ratio = 10;
    uint32_t m_OldTime = 0;
    bool m_hasSwipe = false;  // not settled yet
    bool m_MoveStart = false; // it went far enough
    bool m_isGliding = false;
    bool m_bAnimPos = true; // off: it jumps
    bool m_DownInRect = false;
};

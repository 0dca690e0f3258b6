// A position in a range, moved by a step with a button at each end, or by dragging the thumb between them. Raises
// scroll_change with the position.
//
// Scripts and layouts know it under one name for both directions. Its length is counted along the bar.
#pragma once

#include "game/gui/controls/wnd_button.h"
#include "game/gui/wnd_ref.h"

#include <array>

class RDWndScrollBarV : public RDWndBase {
public:
    // Without buttons or a range.
    RDWndScrollBarV(std::string ID, RDWndBase* parent, bool vertical);
    // From 0 to 100. A picture that isn't known leaves its button out, and without the first one there is no thumb.
    RDWndScrollBarV(std::string ID, RDWndBase* parent, int64_t upImage, int64_t downImage, int64_t thumbImage,
                    int64_t backImage, int x, int y, int length, uint32_t flags, bool vertical);

    // ---- Position

    void SetRangeM(int min, int max); // a position below it is raised, silently
    struct Range {
        int min, max;
    };
    Range GetRengeM() const { return m_range; }
    void SetStep(int step) { m_step = step; }
    int GetStep() const { return m_step; }
    // Clamped to the range.
    void SetCurPos(int pos);
    void SetCurPosNoEvent(int pos);
    int GetCurPos() const { return m_curPos; }
    void SetOnScroll(EventHandler handler) { SetEventM(scroll_change, std::move(handler)); }

    // ---- Looks

    void InitialDataM(int64_t upImage, int64_t downImage, int64_t thumbImage, int64_t backImage);
    struct Images {
        int64_t up, down, thumb, back;
    };
    Images GetImageDataM() const;
    void SetBackImage(int64_t id) { m_ibackImage = id; }
    int64_t GetBackImage() const { return m_ibackImage; }
    // The buttons of a horizontal bar lie on their side.
    void SetRotateWnd(bool on);
    void SetNoUpDownBtn(); // the thumb has the whole length
    void SetThumbBtnOneState();
    // Drags are measured on the screen; for bars that move while they are dragged.
    void SetUseScreenPos(bool on) { m_bUseScreenPos = on; }

    void SetHeight(int length);
    int GetHeight() const { return m_length; }
    void SetLength(int length) { m_iLength = length; } // of the next buttons
    int GetLength() const { return m_iLength; }

    void SetSizeM(int width, int height) override;
    RDSize GetSizeM() const override;
    UIWndProperty GetUIWndProperty() const override;
    void UpdataByProperty(const UIWndProperty& record) override;

private:
    enum Part { Up, Down, Thumb, PartCount };
    void Build();
    void Rebuild();
    void Remove(Part part);
    int SizeAlong(Part part) const;
    int Along(RDPoint point) const { return m_bIsVert ? point.y : point.x; }
    int Track() const { return m_length - SizeAlong(Up) - SizeAlong(Down) - SizeAlong(Thumb); }
    void Step(int step);
    void MoveThumb(bool tells);
    void Drag(RDPoint point);

    std::array<RefTo<RDWndButton>, PartCount> m_button;
    std::array<int64_t, PartCount> m_images{};
    int64_t m_ibackImage = 0; // its width is what the buttons of a vertical bar stand in the middle of
    Range m_range{0, 0};
    int m_curPos = 0, m_oldPos = 0; // the old one was told last
    int m_step = 0;
    int m_length = 0, m_iLength = 0;
    RDPoint m_lDownPos; // in the thumb, or on the screen
    bool m_lButtonDown = false;
    bool m_bIsVert;
    bool m_bRotateWnd = false;
    bool m_bUseScreenPos = false;
};

// The plain container window. With flg_wndBase_useBkBuffer it is a frame through which its content is dragged: it
// glides on after a flick and stops at its ends.
//
// While it scrolls, m_Position is where the content is, and the frame stands still at m_RDPoint.
#pragma once

#include "game/base/door.h"
#include "game/gui/controls/wnd_image.h"

#include <glm/vec2.hpp>

#include <array>
#include <functional>

class RDWndDialog : public RDWndImage {
public:
    RDWndDialog(std::string ID, RDWndBase* parent, int64_t image, int x, int y);

    enum { ScrollVertical, ScrollHorizontal };
    void SetScrollType(int type) { m_ScrollType = type; }
    bool IsHorizontalScroll() const { return m_ScrollType == ScrollHorizontal; }

    // Closes everything inside.
    void Clear();
    void ClearWithoutResetPos();
    // Without events.
    void ScrollToTop();
    void ScrolltoBottom();
    // Moves the content by so much in that time; `eased` slows it down towards the end.
    void StartAutoScroll(float dx, float dy, float seconds, bool eased);

    // How far the visible children reach, measured anew.
    RDSize CalculateUntrimmedSize();

    // Closes when the player goes too far from that character; 0 unbinds.
    void SetBindedNpcTemplateID(int id) { m_BindedNpcTemplateID = id; }
    // Set by the room of the roles.
    static inline Door<bool(int templateId)> CheckNpcInTalkDistance{"how far the person one talks to is"};
    // Bypasses the scroll rules.
    void SetPosBase(int x, int y) { RDWndImage::SetPosM(x, y); }

    void SetPosM(int x, int y) override;
    RDPoint GetMaskPosInScreenM() override;
    bool PtInWindowM(int x, int y) override;
    void CreateRectMask() override;
    bool DragWheelM(uint32_t flags, RDPoint point, int touchID) override;
    bool MouseWheelM(uint32_t flags, RDPoint point, int touchID) override;
    bool TakesWheel() const override { return IsScrolling(); }
    bool MouseMessageM(int msg, uint32_t flags, float x, float y, int touchID) override;
    void UpDatedataM() override;
    UIWndProperty GetUIWndProperty() const override;
    void UpdataByProperty(const UIWndProperty& record) override;

    // How large the content is where the children don't tell; set by tip panels.
    std::function<RDSize()> contentSize;

protected:
    RDPoint OwnPlace() const override { return IsScrolling() ? m_RDPoint : m_Position; }
    RDPoint ContentShift() const override;
    void DrawPos() override;
    void HighDrawM() override;

private:
    bool IsScrolling() const { return FlagsMask(flg_wndBase_useBkBuffer); }
    // Along the scroll's direction.
    int& Along(RDPoint& point) const { return IsHorizontalScroll() ? point.x : point.y; }
    int Length(RDSize size) const { return IsHorizontalScroll() ? size.cx : size.cy; }
    // The places of the content at which its first and its last part are seen. It fits when the last isn't before the
    // first.
    int FirstPlace() { return Along(m_RDPoint); }
    int LastPlace() { return Along(m_RDPoint) + Length(m_UISize) - Length(m_UnTrimmedSize); }
    // Tells where the content comes to, and answers whether that is an end.
    bool RaiseMoved(int to);
    void Drag(int step);

    void HandlePressLogic(RDPoint point);
    void HandleMoveLogic(RDPoint point);
    void HandleReleaseLogic(RDPoint point);
    void GatherTouchMove(RDPoint point);
    glm::vec2 CalculateTouchMoveVelocity() const;
    void StartInertiaScroll(glm::vec2 velocity);
    void ProcessAutoScrolling(float seconds);

    RDPoint m_RDPoint; // of the frame
    RDSize m_UnTrimmedSize;
    int m_ScrollType = ScrollVertical;
    int m_drag = 0;    // since the last pass, along the scroll's direction
    int m_finger = -1; // whose way is followed

    struct Sample {
        glm::vec2 way{0};
        float seconds = 0;
    };
    static constexpr size_t NUMBER_OF_GATHERED_TOUCHES_FOR_MOVE_SPEED = 5;
    std::array<Sample, NUMBER_OF_GATHERED_TOUCHES_FOR_MOVE_SPEED> m_samples; // the last ones
    size_t m_sampleCount = 0;
    uint32_t m_TouchMovePreviousTimestamp = 0;
    RDPoint m_OldPos; // of the pointer

    struct Glide {
        float from = 0, way = 0;
        float seconds = 0, elapsed = 0;
        bool eased = false;
        bool isOn = false;
    } m_glide;
    uint32_t m_TickTime = 0; // 0: no pass yet
    int m_BindedNpcTemplateID = 0;
};

// Cuts its children out in the shape of a picture.
class RDWndClipping : public RDWndBase {
public:
    RDWndClipping(std::string ID, RDWndBase* parent, int64_t image, int x, int y);
    // Shows the picture that cuts.
    void Debug(bool on);
    bool ClipsPresses() const override { return true; }

protected:
    void OnCreate() override;
    void HighDrawM() override;

private:
    TexturePtr m_Texture;
    ImagePart m_mask;
    engine::Ref<engine::ui::ShapeMask> m_shape;
    bool m_Debug = false;
};

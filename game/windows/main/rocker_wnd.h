// The sticks on the screen. A finger in a stick's zone drives it: the way from its centre to the finger is where the
// player goes, and how far that is decides between standing, walking and running. The window only writes ControllerMgr;
// the player's own steps read it.
//
// Scripts of their names build the pictures "Control" (the knob), "ControlBg", "ControlRing", "TextImage" and
// "Default"; what is missing is passed over. Points count from the lower left corner of the screen, y upwards.
#pragma once

#include "game/gui/controls/wnd_image.h"
#include "game/windows/main/stick_hold.h"

#include <glm/vec2.hpp>

#include <string>
#include <string_view>

class StickWnd : public RDWndBase {
public:
    bool IsActive() const { return m_hold.IsHeld(); }
    void SetRockerTypeFixed(bool fixed);
    void ShowTwoRocker(bool on);
    void SetCustomMoveTime(int milliseconds) { m_CustomMoveTime = milliseconds; }

    bool PtInWindowM(int x, int y) override;
    bool LButtonDownM(uint32_t flags, RDPoint point, int touchID) override;
    bool LButtonUpM(uint32_t flags, RDPoint point, int touchID) override;
    bool DragM(uint32_t flags, RDPoint point, int touchID) override;
    bool OnVisibleM(bool visible) override;
    void UpDatedataM() override;

protected:
    void OnDestroy() override;
    // What a stick is by its kind.
    struct Looks {
        int radius; // to which the knob is held
        float touched, idle;
    };
    StickWnd(const std::string& ID, RDWndBase* parent);
    void Start(const RDRect& zone);
    // 0 to stand, 1 to walk, 2 to run.
    virtual int ScaleAt(int distance) const = 0;
    virtual Looks GetLooks() const = 0;
    virtual bool IsInZone(int x, int y) const = 0;
    virtual void OnTypeChanged() = 0;
    virtual bool IsShownIdle() const { return m_IsFixed; }
    virtual int IdleAlpha() const { return 80; }
    virtual bool DropsTarget() const { return false; } // with every move of the finger

    // Back to its idle place; the player stands.
    void InActive();
    void SetVisibleAndPos(glm::vec2 knob, bool touched);
    void SetOffset(int x, int y);
    float DistanceFromCorner(int x, int y) const;
    static bool IsIn(const RDRect& zone, int x, int y);

    RDRect m_RockerRect;
    int m_OffsetX = 0, m_OffsetY = 0; // of the idle centre
    int m_TwoRockerPos = 1;
    bool m_IsFixed = true; // else it comes to where the finger is
    bool m_IsShowTwoRocker = false;
    bool m_ForceInRadius = false;
    bool m_FullScreenRocker = false;

private:
    RDWndImage* Picture(std::string_view ID) const { return Part<RDWndImage>(ID); }
    void Activate(glm::vec2 finger);
    void Steer(glm::vec2 finger, bool counts);
    void ShowPace(int scale);
    void PlaceAround(std::string_view ID, glm::vec2 middle, bool shown, bool touched);
    void PlaceKnob();

    glm::vec2 m_CenterPoint{0}, m_DefaultPoint{0}, m_CurrentPoint{0}, m_FirstDownPoint{0};
    int64_t m_BackImageID = 0, m_RunBackImageID = 0, m_WalkTextImageID = 0, m_RunTextImageID = 0;
    uint32_t m_LastMoveTime = 0; // of the press
    int m_CustomMoveTime = 200;
    int m_Type = 0; // 1: it shrinks while it is idle
    StickHold m_hold;
    bool m_FirstDown = false;   // the finger hasn't gone far enough yet
    bool m_LButtonDown = false; // it came to the finger, which hasn't moved yet
    bool m_OnlyWalk = false;
    bool m_MoveCancelAutoAttack = false, m_MoveCancelAutoPickup = false;
};

class RockerWnd : public StickWnd {
public:
    static constexpr int STAND_DIS = 10;
    static inline int WALK_DIS = 100; // from there on the player runs
    static inline int ROCK_RADIUS = 110;
    static constexpr int ROCK_RADIUS2 = 50; // with two sticks

    RockerWnd(const std::string& ID, RDWndBase* parent);

    void UpdateRockerWndRect(int left, int top, int right, int bottom);
    void UpdateRockerWndAlpha(int percent); // while it is idle
    void UpdateDefaultPosX(int x);
    void UpdateDefaultPosY(int y);
    void SetMoveRockerSize(int width, int height); // the zone of one that comes to the finger

    // For sticks that take every touch which no window wants. True passes it on.
    bool IsFullScreenRocker() const { return m_FullScreenRocker; }
    bool IsFullScreenLBtnDown() const { return m_FullScreenLBtnDown; }
    bool PostFullScreenMessasge(int msg, uint32_t flags, float x, float y, int touchID);

protected:
    int ScaleAt(int distance) const override;
    Looks GetLooks() const override;
    bool IsInZone(int x, int y) const override;
    void OnTypeChanged() override;
    bool IsShownIdle() const override;
    int IdleAlpha() const override { return m_DefaultAlpha < 0 ? 80 : m_DefaultAlpha; }

private:
    bool OnFullScreenMove(uint32_t flags, RDPoint point, int touchID);
    bool OnFullScreenUp(uint32_t flags, RDPoint point, int touchID);

    RDRect m_RockerRectDef;
    RDPoint m_one, m_two; // offsets with one stick and with two
    RDPoint m_FullScreenLBtnDownPos;
    int m_CustomRectWidth, m_CustomRectHeight;
    int m_DefaultAlpha = -1;
    bool m_FullScreenLBtnDown = false;
    bool m_MoveRockerInactiveVisible = true;
};

// The one that only walks, beside the one that runs. Hidden unless there are two.
class RockerWnd2 : public StickWnd {
public:
    RockerWnd2(const std::string& ID, RDWndBase* parent);

protected:
    int ScaleAt(int distance) const override { return distance >= RockerWnd::STAND_DIS; }
    Looks GetLooks() const override { return {50, 0.5f, 0.3f}; }
    bool DropsTarget() const override { return true; }
    bool IsInZone(int x, int y) const override;
    void OnTypeChanged() override { SetVisibleM(m_IsFixed && m_IsShowTwoRocker); }
};

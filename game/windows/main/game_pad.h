// The game pad: sticks that come to the finger, with a pad for walking and one for running. One is shown at a time and
// a button changes them, or both lie inside each other.
#pragma once

#include "game/gui/controls/wnd_button.h"
#include "game/gui/controls/wnd_image.h"
#include "game/windows/main/game_pad_config.h"
#include "game/windows/main/stick_hold.h"

#include <array>
#include <string>

class GamePad;

class GamePadLayout : public RDWndBase {
public:
    GamePadLayout(pad_mode mode, GamePad& pad);

    void UpdateJoystickMode(); // the pad has another mode, or another configuration

    bool PtInWindowM(int x, int y) override;
    bool LButtonDownM(uint32_t flags, RDPoint point, int touchID) override;
    bool DragM(uint32_t flags, RDPoint point, int touchID) override;
    bool LButtonUpM(uint32_t flags, RDPoint point, int touchID) override;
    bool OnVisibleM(bool visible) override;
    void RenderM() override;

protected:
    void OnDestroy() override;

private:
    static constexpr float kNoAngle = 255;

    const PadConfig& Config() const;
    void ResetGamePad();
    void Steer(glm::vec2 finger);
    void PlaceKnob(glm::vec2 point);
    void ShowArrow();
    void ShowZone();
    void Apply(pad_img image);
    static void Place(RDWndImage& picture, glm::vec2 point);

    GamePad& m_pad;
    const pad_mode m_type;
    RefTo<RDWndImage> m_zone;
    std::array<RefTo<RDWndImage>, img_count> m_pictures; // none for the button
    RefTo<RDWndButton> m_button;

    StickHold m_hold;
    glm::vec2 m_CenterPoint{0}, m_knob{0};
    float m_angle = kNoAngle;
    bool m_LButtonDown = false; // it hasn't moved yet
    struct {
        bool runs = false;
        glm::vec2 from{0};
        uint32_t start = 0;
    } m_glide; // of the knob, back to its place
};

class GamePad : public RDWndBase {
public:
    GamePad(const std::string& ID, RDWndBase* parent);

    void ShowTwoRocker(bool on);
    void SetRockerTypeFixed(bool fixed) { m_fixed = fixed; } // from the next touch on
    void ChangeMode();                                       // from walking to running, and back
    bool PtInWindowM(int, int) override { return false; }

    static pad_joystick Joystick() { return m_joystick; }
    static pad_mode Mode() { return m_mode; }
    static bool IsFixed() { return m_fixed; }
    static bool OnlyWalks();

private:
    void OnJoystickUpdate();

    // They outlive the pad, which is made anew with the interface.
    static inline pad_mode m_mode = mode_run;
    static inline pad_joystick m_joystick = joystick_single;
    static inline bool m_fixed = false;
    std::array<RefTo<GamePadLayout>, mode_count> m_pads;
};

// Keys, touches and typed text of the current frame. The mouse is finger 0. Main thread only.
//
// Positions are in pixels of the screen, from its lower left corner, y up.
#pragma once

#include <glm/vec2.hpp>

#include <span>
#include <string>
#include <string_view>

namespace engine {

enum class TouchPhase { Began, Moved, Stationary, Ended, Cancelled };

struct Touch {
    int finger = 0;
    TouchPhase phase = TouchPhase::Stationary;
    glm::vec2 position{0};
    glm::vec2 movement{0}; // since the last frame
};

// The numbers that the game's key tables use. Letters and digits are their ASCII codes, in lower case.
namespace Key {
enum Code : int {
    None = 0,
    Backspace = 8,
    Tab = 9,
    Return = 13,
    Pause = 19,
    Escape = 27,
    Space = 32,
    Delete = 127,
    Keypad0 = 256, // up to Keypad9 = 265
    KeypadPeriod = 266,
    KeypadDivide = 267,
    KeypadMultiply = 268,
    KeypadMinus = 269,
    KeypadPlus = 270,
    KeypadEnter = 271,
    Up = 273,
    Down = 274,
    Right = 275,
    Left = 276,
    Insert = 277,
    Home = 278,
    End = 279,
    PageUp = 280,
    PageDown = 281,
    F1 = 282, // up to F12 = 293
    RightShift = 303,
    LeftShift = 304,
    RightControl = 305,
    LeftControl = 306,
    RightAlt = 307,
    LeftAlt = 308,
    Count = 323,
};
// "a", "F9", "Return", "LeftShift": 0 when there is no such key.
int FromName(std::string_view name);
} // namespace Key

// In the order in which they arrived; text fields live on them.
struct KeyEvent {
    enum Kind { Down, Up, Text, Composition } kind;
    int key = 0;        // Down (also repeated while held) and Up
    bool shift = false; // Down
    bool control = false;
    bool alt = false;
    std::string text; // UTF-8. Text: what was typed. Composition: what an input method is at; empty when it is done
    int caret = 0;    // Composition: in characters of the text
};

class Input {
public:
    // A finger that lifted stays in the list for that frame, as Ended.
    static std::span<const Touch> Touches();
    // Where the touch is that began last: a thumb that rests elsewhere doesn't count. Without any, where the mouse is.
    static glm::vec2 PointerPosition();
    static bool IsHovering(); // it is a mouse, which isn't pressed
    // Lines of the wheel in this frame, away from the user is positive.
    static float Wheel();

    static bool IsKeyHeld(int key);
    static bool IsKeyPressed(int key);  // went down in this frame
    static bool IsKeyReleased(int key); // went up in this frame
    static std::span<const int> HeldKeys();
    static std::span<const KeyEvent> KeyEvents();

    // A phone shows its keyboard while text input is on. Fields switch it on and off; the host may switch it off too,
    // when the player has closed that keyboard.
    static void StartTextInput();
    static void StopTextInput();
    static bool IsTextInputOn();
    // Tells input methods where the caret is.
    static void SetTextInputArea(glm::vec2 from, glm::vec2 to);
    static void TextInputArea(glm::vec2& from, glm::vec2& to);

    // For whoever brings the input, in any order and at any time between frames. Each finger makes one step a frame, so
    // a press and release that arrive together are seen one after the other.
    static void Press(int finger, glm::vec2 position);
    static void Move(int finger, glm::vec2 position);
    static void Release(int finger, glm::vec2 position, bool cancelled = false);
    static void Scroll(float lines);
    static void Send(KeyEvent event);
    // Whether everything sent has been seen by a frame.
    static bool IsDrained();

    static void BeginFrame();
    static void Reset();
};

} // namespace engine

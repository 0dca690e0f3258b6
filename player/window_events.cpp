#include "player/window_events.h"

#include "engine/core/device.h"
#include "engine/core/input.h"
#include "engine/core/world.h"
#include "engine/gfx/surface.h"

#include <SDL.h>

#include <cstdlib>

namespace player {
namespace {

using engine::Input;
using engine::KeyEvent;
using engine::Screen;
using engine::World;

int KeyOf(SDL_Keycode key)
{
    namespace Key = engine::Key;
    static constexpr std::pair<SDL_Keycode, int> kOthers[] = {
        {SDLK_KP_PERIOD, Key::KeypadPeriod},
        {SDLK_KP_DIVIDE, Key::KeypadDivide},
        {SDLK_KP_MULTIPLY, Key::KeypadMultiply},
        {SDLK_KP_MINUS, Key::KeypadMinus},
        {SDLK_KP_PLUS, Key::KeypadPlus},
        {SDLK_KP_ENTER, Key::KeypadEnter},
        {SDLK_UP, Key::Up},
        {SDLK_DOWN, Key::Down},
        {SDLK_LEFT, Key::Left},
        {SDLK_RIGHT, Key::Right},
        {SDLK_INSERT, Key::Insert},
        {SDLK_HOME, Key::Home},
        {SDLK_END, Key::End},
        {SDLK_PAGEUP, Key::PageUp},
        {SDLK_PAGEDOWN, Key::PageDown},
        {SDLK_LSHIFT, Key::LeftShift},
        {SDLK_RSHIFT, Key::RightShift},
        {SDLK_LCTRL, Key::LeftControl},
        {SDLK_RCTRL, Key::RightControl},
        {SDLK_LALT, Key::LeftAlt},
        {SDLK_RALT, Key::RightAlt},
        {SDLK_PAUSE, Key::Pause},
        {SDLK_AC_BACK, Key::Escape},
        {SDLK_KP_0, Key::Keypad0},
    };
    if (key > 0 && key < 128)
        return key;
    if (key >= SDLK_F1 && key <= SDLK_F12)
        return Key::F1 + (key - SDLK_F1);
    if (key >= SDLK_KP_1 && key <= SDLK_KP_9)
        return Key::Keypad0 + 1 + (key - SDLK_KP_1);
    for (const auto& [theirs, ours] : kOthers)
        if (theirs == key)
            return ours;
    return 0;
}

// From window pixels, y down, to screen pixels, y up: the game may draw in another size than the window's.
glm::vec2 ToScreen(SDL_Window* window, float x, float y)
{
    int width = 1, height = 1;
    SDL_GetWindowSize(window, &width, &height);
    const glm::vec2 screen = Screen::Size();
    return {x * screen.x / float(std::max(1, width)), screen.y - y * screen.y / float(std::max(1, height))};
}

// The other way.
glm::vec2 ToWindow(SDL_Window* window, glm::vec2 pixel)
{
    glm::ivec2 size;
    SDL_GetWindowSize(window, &size.x, &size.y);
    const glm::vec2 screen = Screen::Size();
    return glm::vec2(pixel.x, screen.y - pixel.y) * glm::vec2(size) / glm::max(screen, glm::vec2(1));
}

void ReportSize(SDL_Window* window)
{
    int width = 0, height = 0;
    SDL_GetWindowSizeInPixels(window, &width, &height);
    if (width <= 0 || height <= 0)
        return; // minimised
    SDL_DisplayMode display{};
    SDL_GetDesktopDisplayMode(std::max(0, SDL_GetWindowDisplayIndex(window)), &display);
    float dots = 96;
    SDL_GetDisplayDPI(std::max(0, SDL_GetWindowDisplayIndex(window)), &dots, nullptr, nullptr);
    Screen::Report({width, height}, {display.w, display.h}, dots);
}

// From 0 to 1. A machine without one says nothing.
void ReportBattery()
{
    int percent = -1;
    SDL_GetPowerInfo(nullptr, &percent);
    if (percent >= 0)
        engine::Device::SetFact("battery", std::to_string(percent / 100.0));
}

void SendKey(const SDL_KeyboardEvent& event)
{
    const SDL_Keymod modifiers = SDL_Keymod(event.keysym.mod);
    KeyEvent key{event.type == SDL_KEYDOWN ? KeyEvent::Down : KeyEvent::Up, KeyOf(event.keysym.sym)};
    key.shift = modifiers & KMOD_SHIFT;
    key.control = modifiers & KMOD_CTRL;
    key.alt = modifiers & KMOD_ALT;
    if (key.key)
        Input::Send(key);
}

} // namespace

WindowEvents::WindowEvents(SDL_Window* window) : m_window(window)
{
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1"); // the tap that brings the window to the front counts
    SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1"); // else long compositions come in pieces
    SDL_StopTextInput();
    ReportSize(window);
    engine::Screen::toDesktop = [window](glm::vec2 pixel) {
        glm::ivec2 corner;
        SDL_GetWindowPosition(window, &corner.x, &corner.y);
        return glm::vec2(corner) + ToWindow(window, pixel);
    };
    engine::Device::readClipboard = [] {
        char* text = SDL_GetClipboardText();
        const std::string copy = text ? text : "";
        SDL_free(text);
        return copy;
    };
    engine::Device::writeClipboard = [](const std::string& text) { SDL_SetClipboardText(text.c_str()); };
}

void WindowEvents::Pump()
{
    FollowWishes(); // first, so that a letter right after the key that began the typing counts
    constexpr Uint64 kMinute = 60'000;
    if (const Uint64 now = SDL_GetTicks64(); now >= m_batteryDue) {
        m_batteryDue = now + kMinute;
        ReportBattery();
    }
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        switch (event.type) {
        case SDL_QUIT:
            World::The().RequestQuit();
            break;
        case SDL_WINDOWEVENT:
            switch (event.window.event) {
            case SDL_WINDOWEVENT_SIZE_CHANGED:
                ReportSize(m_window);
                break;
            case SDL_WINDOWEVENT_EXPOSED:
                engine::Surface::Changed();
                break;
            case SDL_WINDOWEVENT_FOCUS_GAINED:
                World::The().SetFocus(true);
                IgnoreHeldKeys();
                break;
            case SDL_WINDOWEVENT_FOCUS_LOST:
                World::The().SetFocus(false);
                break;
            case SDL_WINDOWEVENT_MINIMIZED:
                World::The().SetPaused(true);
                break;
            case SDL_WINDOWEVENT_RESTORED:
                World::The().SetPaused(false);
                break;
            default:
                break;
            }
            break;
        case SDL_MOUSEBUTTONDOWN:
            if (event.button.button == SDL_BUTTON_LEFT) {
                m_mouseDown = true;
                Input::Press(0, ToScreen(m_window, float(event.button.x), float(event.button.y)));
            }
            break;
        case SDL_MOUSEBUTTONUP:
            if (event.button.button == SDL_BUTTON_LEFT && std::exchange(m_mouseDown, false))
                Input::Release(0, ToScreen(m_window, float(event.button.x), float(event.button.y)));
            break;
        case SDL_MOUSEMOTION:
            Input::Move(0, ToScreen(m_window, float(event.motion.x), float(event.motion.y)));
            break;
        case SDL_MOUSEWHEEL:
            Input::Scroll(event.wheel.preciseY);
            break;
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP: {
            int width = 0, height = 0;
            SDL_GetWindowSize(m_window, &width, &height);
            const glm::vec2 at = ToScreen(m_window, event.tfinger.x * float(width), event.tfinger.y * float(height));
            const int finger = int(event.tfinger.fingerId % 1000);
            if (event.type == SDL_FINGERDOWN)
                Input::Press(finger, at);
            else if (event.type == SDL_FINGERUP)
                Input::Release(finger, at);
            else
                Input::Move(finger, at);
            break;
        }
        case SDL_KEYDOWN:
            if (!m_ignored.contains(event.key.keysym.scancode))
                SendKey(event.key);
            break;
        case SDL_KEYUP:
            m_ignored.erase(event.key.keysym.scancode);
            SendKey(event.key);
            break;
        case SDL_TEXTINPUT:
            Input::Send({KeyEvent::Text, 0, false, false, false, event.text.text});
            break;
        case SDL_TEXTEDITING:
            Input::Send({KeyEvent::Composition, 0, false, false, false, event.edit.text, event.edit.start});
            break;
        case SDL_TEXTEDITING_EXT:
            Input::Send({KeyEvent::Composition, 0, false, false, false, event.editExt.text, event.editExt.start});
            SDL_free(event.editExt.text);
            break;
        case SDL_APP_LOWMEMORY:
            World::The().TellLowMemory();
            break;
        default:
            break;
        }
    }
}

// SDL tells of them as if they were pressed here: the Enter that closed another window would answer a question.
void WindowEvents::IgnoreHeldKeys()
{
    const Uint8* const isHeld = SDL_GetKeyboardState(nullptr);
    m_ignored.clear();
    for (int key = 0; key < SDL_SCANCODE_LCTRL; ++key) // Control, Shift and Alt count wherever they went down
        if (isHeld[key])
            m_ignored.insert(key);
}

void WindowEvents::FollowWishes()
{
    if (m_textInput && !SDL_IsTextInputActive()) { // the phone's back key has closed its keyboard
        m_textInput = false;
        Input::StopTextInput();
    }
    if (m_textInput != Input::IsTextInputOn()) {
        m_textInput = !m_textInput;
        m_textInput ? SDL_StartTextInput() : SDL_StopTextInput();
    }
    if (m_textInput) {
        glm::vec2 from, to;
        Input::TextInputArea(from, to);
        const glm::ivec2 upper = ToWindow(m_window, {from.x, to.y}), lower = ToWindow(m_window, {to.x, from.y});
        const SDL_Rect area{upper.x, upper.y, lower.x - upper.x, lower.y - upper.y};
        SDL_SetTextInputRect(&area);
    }
    if (m_pointerShown != Screen::showsPointer) {
        m_pointerShown = Screen::showsPointer;
        SDL_ShowCursor(m_pointerShown ? SDL_ENABLE : SDL_DISABLE);
    }
}

} // namespace player

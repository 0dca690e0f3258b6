// Brings what happens to the window into the engine: pointer, keys, typed text, focus, size, closing.
#pragma once

struct SDL_Window;

namespace player {

class WindowEvents {
public:
    explicit WindowEvents(SDL_Window* window);

    // Once a frame, before the world's frame.
    void Pump();

private:
    void FollowWishes();

    SDL_Window* m_window;
    bool m_textInput = false;
    bool m_pointerShown = true;
    bool m_mouseDown = false;
    unsigned long long m_batteryDue = 0; // when it is looked at again
};

} // namespace player

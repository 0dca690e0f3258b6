// Brings what happens to the window into the engine: pointer, keys, typed text, focus, size, closing.
#pragma once

#include <set>

struct SDL_Window;

namespace player {

class WindowEvents {
public:
    explicit WindowEvents(SDL_Window* window);

    // Once a frame, before the world's frame.
    void Pump();

private:
    void FollowWishes();
    void IgnoreHeldKeys();

    SDL_Window* m_window;
    bool m_textInput = false;
    bool m_pointerShown = true;
    bool m_mouseDown = false;
    std::set<int> m_ignored;             // keys that went down in another window, until they are let go
    unsigned long long m_batteryDue = 0; // when it is looked at again
};

} // namespace player

// What the interface asks of higher rooms.
#pragma once

#include "game/base/door.h"

#include <cstdint>

class RDWndBase;

struct GuiCalls {
    static inline Door<void(const char* path)> Play2D{"sounds of windows"};

    // Every message goes there first; it hands it to UIManager::PostMessageM and takes what no window wants. While it
    // is empty the windows have it all.
    static inline Door<void(int msg, uint32_t flags, float x, float y, int touchID)> WndProc{"taps on the scene"};
    static inline Door<void()> onClickBackKey{"the back key"};
    // Closes a box by its answer that changes nothing; false for any other window.
    static inline Door<bool(RDWndBase& window)> SayNo{"boxes that the back key closes"};
    static inline Door<void()> CancelRecord{"recording the voice"};
    // Whether two fingers on the scene are a gesture there: they are where a joystick is shown and no game pad is in
    // use. Its own touch is over then.
    static inline Door<bool()> BeginGesture{"gestures of two fingers on the scene"};
    static inline Door<bool()> IsRockActive{"whether the joystick is held"};

    // What stays on the screen in the world, unless it is there.
    static inline Door<void()> OpenMainInterface{"the main interface"};
};

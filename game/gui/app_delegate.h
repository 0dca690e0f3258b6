// How large the screen is for windows. They are laid out in design units: at least 1280 x 720 of them, in the screen's
// own proportions, counted from the upper left. Everything is also known in pixels. Main thread only.
#pragma once

#include "engine/gfx/rect.h"

#include <glm/vec2.hpp>

#include <array>

class AppDelegate {
public:
    // At start, and when the video settings have changed: takes over what the start settings say.
    static void Init();
    // The screen has another size.
    static void Update();
    // Without a screen (a minimised window) everything stays as it is.
    static void Init(int designWidth, int designHeight, bool fullScreen);
    static void updateWinSize();

    static glm::vec2 GetWinSize() { return _winSizeInPoints; } // units, as all that isn't said to be pixels
    static glm::vec2 GetFrameSize() { return _screenSize; }    // pixels
    static glm::vec2 GetDesignResolutionSize() { return _designResolutionSize; }
    static glm::vec2 GetVisibleSize() { return _screenSize / glm::vec2(scaleX, scaleY); }
    static glm::vec2 GetVisibleOrigin() { return (_winSizeInPoints - GetVisibleSize()) / 2.f; }
    static engine::Rect GetVisibleRect() { return {GetVisibleOrigin(), GetVisibleOrigin() + GetVisibleSize()}; }

    static glm::vec2 ConvertToUI(float x, float y) { return {x / scaleX, y / scaleY}; }
    static glm::vec2 ConvertToGL(float x, float y) { return {x * scaleX, y * scaleY}; }

    static inline float scaleX = 1; // pixels for each unit; both are the same
    static inline float scaleY = 1;
    static inline int HARDWARE_WIDTH = 1136; // pixels
    static inline int HARDWARE_HEIGHT = 720;

    // What the video settings offer; the last is the desktop's own size.
    static constexpr std::array<glm::ivec2, 9> SCREEN_SIZE{{{1024, 768},
                                                            {1280, 1024},
                                                            {1280, 800},
                                                            {1440, 900},
                                                            {1680, 1050},
                                                            {1920, 1080},
                                                            {800, 600},
                                                            {1280, 720},
                                                            {0, 0}}};

private:
    static inline glm::vec2 _winSizeInPoints{0};
    static inline glm::vec2 _screenSize{0};
    static inline glm::vec2 _designResolutionSize{1136, 640};
    static inline bool m_Init = false;
};

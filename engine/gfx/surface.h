// Where the program draws: a window, or memory when there is none. Main thread only.
//
// All drawing of a frame goes to a buffer of Screen::Size() pixels; Present shows it, scaled to the window. So the game
// may choose another size than the window's.
#pragma once

#include "engine/gfx/picture.h"

#include <glm/vec2.hpp>
#include <glm/vec4.hpp>

#include <cstdint>
#include <memory>
#include <string>

struct SDL_Window;

namespace engine {

class RenderTarget;

class Surface {
public:
    // One at a time. None, with a log line, when the machine can't give one. Screen::Size() is `size` then.
    static std::unique_ptr<Surface> Window(const std::string& title, glm::ivec2 size);
    static std::unique_ptr<Surface> Offscreen(glm::ivec2 size); // needs no display server

    // The one that lives, or none: then nothing can be drawn, and textures keep just their sizes.
    static Surface* Current();
    // Counts the surfaces of the run: what the driver held for an earlier one is gone.
    static uint32_t Serial();

    ~Surface();
    Surface(const Surface&) = delete;
    Surface& operator=(const Surface&) = delete;

    // What the frame is drawn into. Empty (black) at the first use in a frame; has a depth and a stencil buffer.
    RenderTarget& Buffer();
    // The same, all in one colour, whatever was drawn before.
    RenderTarget& BufferIn(const glm::vec4& colour);

    // Something would be seen otherwise than before: whoever draws what isn't a camera's own value says so. Frames in
    // which nothing changed aren't drawn, and the last picture stays.
    static void Changed() { s_isChanged = true; }
    // Never while the window is minimised, or while nobody looks.
    bool WantsDrawing() const;
    static inline bool isLookedAt = true; // set by the host program
    // Until told otherwise frames are drawn without their pixels: for those before a picture, in which everything comes
    // to where it would be.
    void LeaveOutPixels(bool leavesOut);
    void HasDrawnAll() { s_isChanged = false; }

    // Ends the frame and shows it, if anything was drawn.
    void Present();
    // The frame under way, or the last one when nothing was drawn since Present.
    Picture ReadPixels();

    // The pointer's own picture in the window, and the pixel of it that points, from the upper left. An empty one
    // brings back the system's.
    void SetPointer(const Picture& picture, glm::ivec2 tip);

    // For whoever handles its events. None without a window. Its pixels may differ from Screen::Size().
    SDL_Window* Handle() const;

    // The longest side that a texture may have.
    int MaxTextureSide() const;

private:
    struct Context;
    explicit Surface(std::unique_ptr<Context> context);
    void KeepPace();
    glm::ivec2 BufferSize() const;

    std::unique_ptr<Context> m_context;
    std::unique_ptr<RenderTarget> m_buffer;
    bool m_hasDrawn = false;
    static inline bool s_isChanged = true;
};

} // namespace engine

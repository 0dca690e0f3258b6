#include "engine/gfx/surface.h"

#include "engine/core/device.h"
#include "engine/core/log.h"
#include "engine/gfx/render_target.h"

#include <SDL.h>
#include <dlfcn.h>
#include <epoxy/egl.h>
#include <epoxy/gl.h>
#include <glm/common.hpp>

namespace engine {

struct Surface::Context {
    SDL_Window* window = nullptr;
    SDL_GLContext sdl = nullptr;
    EGLDisplay display = EGL_NO_DISPLAY;
    EGLContext egl = EGL_NO_CONTEXT;
    int maxTextureSide = 0;
    int swapInterval = -1;
    SDL_Cursor* pointer = nullptr;
    GLsync lastFrame = nullptr;

    ~Context()
    {
        if (lastFrame)
            glDeleteSync(lastFrame);
        if (pointer)
            SDL_FreeCursor(pointer);
        if (sdl)
            SDL_GL_DeleteContext(sdl);
        if (window) {
            SDL_DestroyWindow(window);
            SDL_QuitSubSystem(SDL_INIT_VIDEO);
        }
        if (display != EGL_NO_DISPLAY) {
            eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
            if (egl != EGL_NO_CONTEXT)
                eglDestroyContext(display, egl);
            eglTerminate(display);
        }
    }
};

namespace {

Surface* s_current = nullptr;
uint32_t s_serial = 0;

void KeepDriverLoaded()
{
#ifdef HALVRIC_SANITIZED
    // The software driver never frees some of its own memory. Unloaded, its leaks could no longer be told from ours.
    for (const char* name : {"/usr/lib/x86_64-linux-gnu/dri/swrast_dri.so",
                             "/usr/lib/aarch64-linux-gnu/dri/swrast_dri.so", "libEGL_mesa.so.0"})
        dlopen(name, RTLD_NOW | RTLD_NODELETE);
#endif
}

} // namespace

Surface::Surface(std::unique_ptr<Context> context) : m_context(std::move(context))
{
    s_current = this;
    ++s_serial;
    Changed();
    const std::string driver = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &m_context->maxTextureSide);
    Device::SetFact("graphics", driver);
    LogInfo("drawing with {}, {}", driver, reinterpret_cast<const char*>(glGetString(GL_VERSION)));
}

Surface::~Surface()
{
    m_buffer.reset();
    s_current = nullptr;
}

Surface* Surface::Current()
{
    return s_current;
}

uint32_t Surface::Serial()
{
    return s_serial;
}

std::unique_ptr<Surface> Surface::Window(const std::string& title, glm::ivec2 size)
{
    if (s_current) {
        LogError("window \"{}\": there is a surface already", title);
        return nullptr;
    }
    KeepDriverLoaded();
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
        LogError("no window: {}. Start it on a desktop, or without a window.", SDL_GetError());
        return nullptr;
    }
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    if ((driver == "offscreen" || driver == "dummy") && !SDL_getenv("SDL_VIDEODRIVER")) {
        LogError("there is no display for the window. Start it on a desktop, or without a window.");
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        return nullptr;
    }
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DOUBLEBUFFER, 1);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0); // all drawing goes through a buffer of our own
    auto context = std::make_unique<Context>();
    context->window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x, size.y,
                                       SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!context->window) {
        LogError("no window: {}", SDL_GetError());
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        return nullptr;
    }
    context->sdl = SDL_GL_CreateContext(context->window);
    if (!context->sdl) {
        LogError("the window can't be drawn into (OpenGL ES 3.0 is needed): {}", SDL_GetError());
        return nullptr;
    }
    Screen::Report(size, size, Screen::DotsPerInch());
    return std::unique_ptr<Surface>(new Surface(std::move(context)));
}

std::unique_ptr<Surface> Surface::Offscreen(glm::ivec2 size)
{
    if (s_current) {
        LogError("drawing into memory: there is a surface already");
        return nullptr;
    }
    KeepDriverLoaded();
    auto context = std::make_unique<Context>();
    const auto fail = [](const char* what) {
        LogError("drawing into memory: {} (error {:#x})", what, eglGetError());
        return nullptr;
    };
    context->display = eglGetPlatformDisplayEXT(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
    if (context->display == EGL_NO_DISPLAY || !eglInitialize(context->display, nullptr, nullptr)) {
        context->display = EGL_NO_DISPLAY;
        return fail("the graphics driver doesn't start");
    }
    eglBindAPI(EGL_OPENGL_ES_API);
    const EGLint wanted[] = {EGL_SURFACE_TYPE, EGL_PBUFFER_BIT, EGL_RENDERABLE_TYPE, EGL_OPENGL_ES3_BIT, EGL_NONE};
    EGLConfig config = nullptr;
    EGLint count = 0;
    if (!eglChooseConfig(context->display, wanted, &config, 1, &count) || count < 1)
        return fail("the driver has no OpenGL ES 3.0");
    const EGLint version[] = {EGL_CONTEXT_CLIENT_VERSION, 3, EGL_NONE};
    context->egl = eglCreateContext(context->display, config, EGL_NO_CONTEXT, version);
    if (context->egl == EGL_NO_CONTEXT ||
        !eglMakeCurrent(context->display, EGL_NO_SURFACE, EGL_NO_SURFACE, context->egl))
        return fail("the driver gives no context");
    Screen::Report(size, size, Screen::DotsPerInch());
    return std::unique_ptr<Surface>(new Surface(std::move(context)));
}

glm::ivec2 Surface::BufferSize() const
{
    return glm::clamp(Screen::Size(), 1, m_context->maxTextureSide);
}

RenderTarget& Surface::Buffer()
{
    return m_hasDrawn ? *m_buffer : BufferIn({0, 0, 0, 1});
}

RenderTarget& Surface::BufferIn(const glm::vec4& colour)
{
    const bool isFirst = !std::exchange(m_hasDrawn, true);
    const glm::ivec2 size = BufferSize();
    if (!m_buffer || (isFirst && m_buffer->Size() != size))
        m_buffer = std::make_unique<RenderTarget>(size);
    m_buffer->Clear(colour);
    return *m_buffer;
}

// The driver may take frames faster than it draws them. Then the picture would lag, and the end of the program would
// wait for all of them.
void Surface::KeepPace()
{
    constexpr GLuint64 kSecond = 1'000'000'000;
    if (m_context->lastFrame) {
        glClientWaitSync(m_context->lastFrame, GL_SYNC_FLUSH_COMMANDS_BIT, kSecond);
        glDeleteSync(m_context->lastFrame);
    }
    m_context->lastFrame = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
}

bool Surface::WantsDrawing() const
{
    if (!isLookedAt)
        return false;
    if (m_context->window && SDL_GetWindowFlags(m_context->window) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN))
        return false;
    return s_isChanged || !m_buffer || m_buffer->Size() != BufferSize();
}

void Surface::LeaveOutPixels(bool leavesOut)
{
    if (leavesOut) {
        glEnable(GL_RASTERIZER_DISCARD);
    } else if (glIsEnabled(GL_RASTERIZER_DISCARD)) {
        glDisable(GL_RASTERIZER_DISCARD);
        Changed();
    }
}

void Surface::Present()
{
    if (!m_hasDrawn && m_buffer)
        return;
    const RenderTarget& shown = Buffer();
    KeepPace();
    m_hasDrawn = false;
    if (!m_context->window)
        return;
    if (m_context->swapInterval != Screen::verticalSync) {
        m_context->swapInterval = Screen::verticalSync;
        SDL_GL_SetSwapInterval(m_context->swapInterval);
    }
    glm::ivec2 window;
    SDL_GL_GetDrawableSize(m_context->window, &window.x, &window.y);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, shown.Id());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glDisable(GL_SCISSOR_TEST);
    glBlitFramebuffer(0, 0, shown.Size().x, shown.Size().y, 0, 0, window.x, window.y, GL_COLOR_BUFFER_BIT,
                      shown.Size() == window ? GL_NEAREST : GL_LINEAR);
    SDL_GL_SwapWindow(m_context->window);
}

Picture Surface::ReadPixels()
{
    if (!m_buffer)
        Buffer();
    Picture picture = m_buffer->ReadPixels();
    for (int y = 0; y < picture.Size().y; ++y)
        for (int x = 0; x < picture.Size().x; ++x)
            picture.At(x, y).a = 255;
    return picture;
}

void Surface::SetPointer(const Picture& picture, glm::ivec2 tip)
{
    if (!m_context->window)
        return;
    SDL_Cursor* next = nullptr;
    if (!picture.IsEmpty()) {
        const glm::ivec2 size = picture.Size();
        SDL_Surface* pixels = SDL_CreateRGBSurfaceWithFormatFrom(const_cast<Pixel*>(picture.Row(0)), size.x, size.y, 32,
                                                                 size.x * int(sizeof(Pixel)), SDL_PIXELFORMAT_RGBA32);
        next = SDL_CreateColorCursor(pixels, tip.x, tip.y);
        SDL_FreeSurface(pixels);
        if (!next)
            LogWarning("the pointer's picture can't be shown: {}", SDL_GetError());
    }
    SDL_SetCursor(next ? next : SDL_GetDefaultCursor());
    if (SDL_Cursor* before = std::exchange(m_context->pointer, next))
        SDL_FreeCursor(before);
}

SDL_Window* Surface::Handle() const
{
    return m_context->window;
}

int Surface::MaxTextureSide() const
{
    return m_context->maxTextureSide;
}

} // namespace engine

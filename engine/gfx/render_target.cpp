/*
 * Draws into a texture through an OpenGL frame buffer, reads the result back as a Picture, and
 * lends out targets from a pool. Each target remembers the serial of the surface it was made on,
 * because its OpenGL numbers mean nothing on another one. Made without a surface, a target has a
 * size and a texture object, but nothing in the driver. Nobody returns a target to the pool:
 * reference counts tell when it is free.
 */
#include "engine/gfx/render_target.h"

#include "engine/core/log.h"
#include "engine/gfx/surface.h"

#include <epoxy/gl.h>
#include <glm/common.hpp>

#include <algorithm>

namespace engine {
namespace {

// Counts only targets that nobody holds; those in use may be more.
constexpr size_t kMaxUnused = 8;

struct Pooled {
    std::shared_ptr<RenderTarget> target;
    bool hasDepth;
    uint32_t surface;
};
std::vector<Pooled>& Pool()
{
    static std::vector<Pooled> pool;
    return pool;
}

} // namespace

RenderTarget::RenderTarget(glm::ivec2 size, bool hasDepth)
    : m_size(glm::max(size, 1)), m_texture(new Texture()), m_surface(Surface::Serial())
{
    m_texture->m_name = "render target";
    m_texture->m_size = m_size;
    // ReadPixels relies on the same rule and divides the alpha out again.
    m_texture->m_premultiplied = true;
    const Surface* surface = Surface::Current();
    if (!surface)
        return;
    // Each side is cut by itself, so the proportions may change. The texture has to be told the
    // new size too.
    if (const int most = surface->MaxTextureSide(); m_size.x > most || m_size.y > most) {
        LogError("a target of {} x {} pixels is above the driver's limit of {}: cut", m_size.x, m_size.y, most);
        m_size = glm::min(m_size, most);
        m_texture->m_size = m_size;
    }
    m_texture->m_surface = m_surface;
    glGenTextures(1, &m_texture->m_id);
    glBindTexture(GL_TEXTURE_2D, m_texture->m_id);
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, m_size.x, m_size.y);
    m_texture->ApplySampling();
    glGenFramebuffers(1, &m_id);
    // Stays bound when the constructor is done, so drawing meant for elsewhere needs its own
    // target bound again.
    glBindFramebuffer(GL_FRAMEBUFFER, m_id);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, m_texture->m_id, 0);
    if (hasDepth) {
        glGenRenderbuffers(1, &m_depth);
        glBindRenderbuffer(GL_RENDERBUFFER, m_depth);
        glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, m_size.x, m_size.y);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, m_depth);
    }
    if (const GLenum status = glCheckFramebufferStatus(GL_FRAMEBUFFER); status != GL_FRAMEBUFFER_COMPLETE)
        LogError("a target of {} x {} pixels can't be drawn into ({:#x})", m_size.x, m_size.y, status);
}

RenderTarget::~RenderTarget()
{
    // After a change of surface the same numbers may belong to other objects, which must not be
    // deleted. The texture isn't deleted here, as others may still share it.
    if (!Surface::Current() || Surface::Serial() != m_surface)
        return;
    glDeleteFramebuffers(1, &m_id);
    glDeleteRenderbuffers(1, &m_depth);
}

std::shared_ptr<RenderTarget> RenderTarget::Temporary(glm::ivec2 size, bool hasDepth)
{
    std::vector<Pooled>& pool = Pool();
    // Whoever still shows the picture keeps it: then the target isn't free.
    const auto isFree = [](const Pooled& one) {
        // One count is the pool's hold on the target, the other the target's hold on its own
        // texture.
        return one.target.use_count() == 1 && one.target->m_texture.use_count() == 1;
    };
    // Goes first, so that the search below can't hand out a target of an earlier surface.
    std::erase_if(pool, [](const Pooled& one) { return one.surface != Surface::Serial(); });
    for (const Pooled& one : pool)
        if (isFree(one) && one.hasDepth == hasDepth && one.target->Size() == glm::max(size, 1))
            return one.target;
    // Makes room by dropping the first free one in the pool, the oldest of them.
    if (size_t(std::ranges::count_if(pool, isFree)) >= kMaxUnused)
        pool.erase(std::ranges::find_if(pool, isFree));
    return pool.emplace_back(Pooled{std::make_shared<RenderTarget>(size, hasDepth), hasDepth, Surface::Serial()})
        .target;
}

void RenderTarget::Bind()
{
    glBindFramebuffer(GL_FRAMEBUFFER, m_id);
    glViewport(0, 0, m_size.x, m_size.y);
}

void RenderTarget::Clear(const glm::vec4& colour)
{
    Bind();
    // glClear obeys the scissor and the write masks, so leftovers from earlier drawing would keep
    // parts uncleared. These settings stay as set here.
    glDisable(GL_SCISSOR_TEST);
    glColorMask(true, true, true, true);
    glDepthMask(true);
    glStencilMask(0xff);
    glClearColor(colour.r, colour.g, colour.b, colour.a);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
}

Picture RenderTarget::ReadPixels()
{
    Picture picture(m_size);
    if (!m_id || !Surface::Current())
        return picture;
    // OpenGL delivers the bottom row first, while a Picture starts at the top.
    Picture upsideDown(m_size);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, m_id);
    glPixelStorei(GL_PACK_ALIGNMENT, 4);
    glReadPixels(0, 0, m_size.x, m_size.y, GL_RGBA, GL_UNSIGNED_BYTE, upsideDown.Row(0));
    for (int y = 0; y < m_size.y; ++y) {
        const Pixel* from = upsideDown.Row(m_size.y - 1 - y);
        Pixel* to = picture.Row(y);
        for (int x = 0; x < m_size.x; ++x) {
            Pixel pixel = from[x];
            // A channel of 100 at alpha 128 becomes 100 * 255 / 128 = 199. A channel above its
            // alpha would pass 255 and is held there. Alpha 0 is left alone, as it can't be
            // divided by.
            if (pixel.a && pixel.a != 255) { // the colours come multiplied by alpha
                const auto divide = [&](uint8_t channel) { return uint8_t(std::min(255, channel * 255 / pixel.a)); };
                pixel = {divide(pixel.r), divide(pixel.g), divide(pixel.b), pixel.a};
            }
            to[x] = pixel;
        }
    }
    return picture;
}

} // namespace engine

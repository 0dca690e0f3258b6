// Drawing into a texture: what a camera sees, shown as a picture. Main thread only.
#pragma once

#include "engine/gfx/picture.h"
#include "engine/gfx/texture.h"

#include <glm/vec2.hpp>
#include <glm/vec4.hpp>

#include <memory>

namespace engine {

class RenderTarget {
public:
    // Always with a stencil buffer where there is depth.
    explicit RenderTarget(glm::ivec2 size, bool hasDepth = true);
    ~RenderTarget();
    RenderTarget(const RenderTarget&) = delete;
    RenderTarget& operator=(const RenderTarget&) = delete;

    // From a pool; goes back there when the last owner lets it go. Its old content is still in it.
    static std::shared_ptr<RenderTarget> Temporary(glm::ivec2 size, bool hasDepth = true);

    glm::ivec2 Size() const { return m_size; }
    const std::shared_ptr<Texture>& AsTexture() const { return m_texture; }

    // All drawing goes here until another one is bound.
    void Bind();
    // Colour, depth and stencil.
    void Clear(const glm::vec4& colour = glm::vec4(0));
    Picture ReadPixels();

    // The driver's number of the frame buffer.
    unsigned Id() const { return m_id; }

private:
    glm::ivec2 m_size;
    std::shared_ptr<Texture> m_texture;
    unsigned m_id = 0;
    unsigned m_depth = 0;
    uint32_t m_surface;
};

} // namespace engine

#include "engine/gfx/sprite_picture.h"

#include "engine/gfx/sprite.h"

#include <epoxy/gl.h>
#include <glm/common.hpp>

#include <algorithm>

namespace engine {

Picture PictureOf(const Sprite& sprite)
{
    const unsigned texture = sprite.texture ? sprite.texture->Id() : 0;
    const glm::ivec2 size(sprite.Size()), part(sprite.pixels.Size()), from(sprite.pixels.min);
    if (texture == 0 || size.x <= 0 || size.y <= 0 || part.x <= 0 || part.y <= 0)
        return {};
    GLint before = 0;
    GLuint frame = 0;
    glGetIntegerv(GL_READ_FRAMEBUFFER_BINDING, &before);
    glGenFramebuffers(1, &frame);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, frame);
    glFramebufferTexture2D(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
    Picture read(part), whole(size);
    if (glCheckFramebufferStatus(GL_READ_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE) {
        glPixelStorei(GL_PACK_ALIGNMENT, 4);
        glReadPixels(from.x, from.y, part.x, part.y, GL_RGBA, GL_UNSIGNED_BYTE, read.Row(0));
    }
    glBindFramebuffer(GL_READ_FRAMEBUFFER, GLuint(before));
    glDeleteFramebuffers(1, &frame);
    const glm::ivec2 corner(int(sprite.padding.left), int(sprite.padding.top));
    for (int y = 0; y < std::min(part.y, size.y - corner.y); ++y) // the driver's rows go upwards
        std::copy_n(read.Row(part.y - 1 - y), std::min(part.x, size.x - corner.x), whole.Row(corner.y + y) + corner.x);
    return whole;
}

} // namespace engine

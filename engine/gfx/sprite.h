// A part of a texture that is shown as a picture of its own.
#pragma once

#include "engine/gfx/rect.h"
#include "engine/gfx/texture.h"

#include <glm/vec2.hpp>

#include <memory>
#include <string>

namespace engine {

// Widths along the four sides, in pixels.
struct Edges {
    float left = 0, bottom = 0, right = 0, top = 0;
    friend bool operator==(const Edges&, const Edges&) = default;
};

struct Sprite {
    // The whole texture as one picture.
    static std::shared_ptr<Sprite> FromTexture(std::shared_ptr<Texture> texture, glm::vec2 pivot = glm::vec2(0));

    std::string name;
    std::shared_ptr<Texture> texture;
    Rect pixels;   // in the texture, from its lower left corner
    Edges padding; // fully transparent sides that were cut off when the atlas was packed
    Edges border;  // stay unstretched in a nine-part frame; counted from the edges of the untrimmed picture
    glm::vec2 pivot{0};

    // The untrimmed picture's size.
    glm::vec2 Size() const
    {
        return pixels.Size() + glm::vec2(padding.left + padding.right, padding.bottom + padding.top);
    }
    glm::vec2 TextureSize() const { return texture ? glm::vec2(texture->Size()) : glm::vec2(1); }
    // Texture coordinates of the pixel rectangle.
    Rect OuterUv() const { return {pixels.min / TextureSize(), pixels.max / TextureSize()}; }
    // Those of the rectangle within the border.
    Rect InnerUv() const;
};

} // namespace engine

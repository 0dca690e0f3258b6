#include "engine/gfx/sprite.h"

namespace engine {

std::shared_ptr<Sprite> Sprite::FromTexture(std::shared_ptr<Texture> texture, glm::vec2 pivot)
{
    auto sprite = std::make_shared<Sprite>();
    if (texture) {
        sprite->name = texture->Name();
        sprite->pixels.max = texture->Size();
    }
    sprite->texture = std::move(texture);
    sprite->pivot = pivot;
    return sprite;
}

Rect Sprite::InnerUv() const
{
    // The border counts from the untrimmed edges; what lies in the cut sides isn't in the texture.
    const glm::vec2 lower(std::max(border.left - padding.left, 0.f), std::max(border.bottom - padding.bottom, 0.f));
    const glm::vec2 upper(std::max(border.right - padding.right, 0.f), std::max(border.top - padding.top, 0.f));
    return {(pixels.min + lower) / TextureSize(), (pixels.max - upper) / TextureSize()};
}

} // namespace engine

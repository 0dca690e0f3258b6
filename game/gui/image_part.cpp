#include "game/gui/image_part.h"

void ImagePart::CreateOn(engine::ui::Box& box)
{
    m_image = box.Owner().Add<RJImage>();
    m_image->isPointerTarget = false;
    m_image->SetEnabled(false);
    m_shownId = 0;
}

void ImagePart::Destroy()
{
    if (m_image)
        m_image->Owner().DestroyNow();
    m_image = nullptr;
    m_shownId = 0;
}

bool ImagePart::Show(TexturePtr& pictures, int64_t id)
{
    if (id == m_shownId || !m_image)
        return false;
    std::shared_ptr<engine::Sprite> sprite;
    if (id != 0 && !(sprite = pictures.GetTexture(id)))
        return false;
    ShowSprite(std::move(sprite));
    m_shownId = id;
    return true;
}

void ImagePart::ShowSprite(RJImage::SpritePtr sprite)
{
    m_shownId = 0;
    m_image->SetEnabled(sprite != nullptr);
    m_image->SetPicture(std::move(sprite));
}

void ImagePart::UseSpriteSize() const
{
    if (const RJImage::SpritePtr& sprite = m_image->Picture()) {
        const RDSize size = SizeOf(*sprite);
        Box().SetSize({size.cx, size.cy});
    }
}

RDSize SizeOf(const engine::Sprite& sprite)
{
    return {int(sprite.Size().x + 0.5f), int(sprite.Size().y + 0.5f)};
}

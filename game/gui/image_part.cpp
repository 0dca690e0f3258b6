#include "game/gui/image_part.h"

#include "game/index/resource_index.h"

#include <algorithm>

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

void NineImages::Load(TexturePtr& pictures) const
{
    for (int64_t id : ids)
        pictures.AddImage(id);
}

bool NineImages::Show(ImagePart& part, TexturePtr& pictures)
{
    std::array<RJImage::SpritePtr, 9> sprites;
    int known = 0, loaded = 0;
    for (size_t i = 0; i < sprites.size(); ++i) {
        known += GUIAtlasDataPool::Instance().Has(ids[i]);
        sprites[i] = pictures.GetTexture(ids[i]);
        loaded += sprites[i] != nullptr;
    }
    if (sprites[0] && sprites[1] && sprites[2] && sprites[3] && loaded != m_loaded) {
        m_loaded = loaded;
        part.ShowSprite(sprites[0]);
        part.Image().SetAroundImage(sprites[1], sprites[2], sprites[3], sprites[4], sprites[5], sprites[6], sprites[7],
                                    sprites[8], repeat);
    }
    return loaded >= known;
}

void ImagePart::FitInto(float x, float y, float width, float height) const
{
    if (!HasSprite())
        return;
    UseSpriteSize();
    const glm::vec2 size = glm::max(Box().Size(), glm::vec2(1));
    Box().SetPivot(glm::vec2(0.5f));
    Box().SetScale(glm::vec2(std::min({width / size.x, height / size.y, 1.f})));
    Place(x + width / 2, y + height / 2);
}

RDSize SizeOf(const engine::Sprite& sprite)
{
    return {int(sprite.Size().x + 0.5f), int(sprite.Size().y + 0.5f)};
}

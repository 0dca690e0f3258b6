// Pictures in boxes.
#pragma once

#include "engine/gfx/sprite.h"
#include "engine/ui/graphic.h"

namespace engine::ui {

enum class ImageKind {
    Simple, // stretched to the box
    Sliced, // the picture's border keeps its width
    Tiled,  // repeated from the lower left; with a border, that stays around
    Filled, // a part of it, by the fill
};

enum class ImageFill {
    FromLeft,
    FromRight,
    FromBottom,
    FromTop,
    AroundClockwise, // from the top
    AroundCounterClockwise,
};

// Shows a sprite; without one, its colour.
class Image : public Graphic {
public:
    const std::shared_ptr<Sprite>& Picture() const { return m_picture; }
    void SetPicture(std::shared_ptr<Sprite> picture) { Set(m_picture, picture); }

    ImageKind Kind() const { return m_kind; }
    void SetKind(ImageKind kind) { Set(m_kind, kind); }

    ImageFill Fill() const { return m_fill; }
    void SetFill(ImageFill fill) { Set(m_fill, fill); }
    float FillAmount() const { return m_fillAmount; }
    void SetFillAmount(float amount);

    // Off leaves the inside of a sliced or tiled frame open.
    void SetFillsCentre(bool on) { Set(m_fillsCentre, on); }

protected:
    void FillMesh(engine::Mesh& mesh) override;
    Texture* ShownTexture() override;

    // One quad over the area, less the picture's transparent sides.
    void FillSimple(engine::Mesh& mesh) const;
    // Where the picture is drawn in the area: without its transparent sides.
    Rect DrawnArea(const Sprite& picture) const;

private:
    void FillSliced(engine::Mesh& mesh, const Sprite& picture, bool tiled) const;
    void FillPart(engine::Mesh& mesh, const Sprite& picture) const;

    std::shared_ptr<Sprite> m_picture;
    ImageKind m_kind = ImageKind::Simple;
    ImageFill m_fill = ImageFill::FromLeft;
    float m_fillAmount = 1;
    bool m_fillsCentre = true;
};

// Shows a texture: a loaded picture, or what a camera drew.
class TextureImage : public Graphic {
public:
    const std::shared_ptr<engine::Texture>& Texture() const { return m_texture; }
    void SetTexture(std::shared_ptr<engine::Texture> texture);

protected:
    engine::Texture* ShownTexture() override { return m_texture.get(); }

private:
    std::shared_ptr<engine::Texture> m_texture;
};

} // namespace engine::ui

// One picture that a control draws, on an engine object of its own. It is seen exactly while it has a sprite.
#pragma once

#include "game/gui/gui_types.h"
#include "game/gui/rj_image.h"
#include "game/gui/texture_ptr.h"

#include "engine/core/object.h"

#include <array>
#include <cstdint>
#include <string_view>

class ImagePart {
public:
    // Makes the object, without a picture. No presses are for it.
    void Create(std::string_view name, engine::ui::Box& parent) { CreateOn(engine::ui::Create(name, &parent)); }
    // The same on an object that is there.
    void CreateOn(engine::ui::Box& box);
    void Destroy();
    explicit operator bool() const { return bool(m_image); }

    engine::ui::Box& Box() const { return m_image->Box(); }
    RJImage& Image() const { return *m_image; }

    // Puts the sprite there once it is loaded; until then the previous one stays. 0 takes it away. Answers whether
    // another sprite is shown now.
    bool Show(TexturePtr& pictures, int64_t id);
    bool HasSprite() const { return m_image && m_image->Picture(); }

    // x to the right and y down, from the upper left corner of the parent.
    void Place(float x, float y) const { Box().SetPosition({x, -y}); }
    void UseSpriteSize() const;
    // About the cell's middle, made smaller where it doesn't fit.
    void FitInto(float x, float y, float width, float height) const;
    // A sprite that has no id, or none.
    void ShowSprite(RJImage::SpritePtr sprite);

private:
    engine::Ref<RJImage> m_image;
    int64_t m_shownId = 0;
};

// A frame of nine pictures: the corners from the left upper one on, then middle, upper, lower, left and right edge.
struct NineImages {
    std::array<int64_t, 9> ids{};
    bool repeat = false; // edges and middle are tiled

    // Starts their loading.
    void Load(TexturePtr& pictures) const;
    // Shows it once the corners are there. False while something is still to come.
    bool Show(ImagePart& part, TexturePtr& pictures);

private:
    int m_loaded = -1; // as shown
};

// In whole units.
RDSize SizeOf(const engine::Sprite& sprite);

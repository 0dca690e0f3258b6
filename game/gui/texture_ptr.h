// The pictures that one control shows, by their ids. Asking for one starts its loading; it is there some frames later.
#pragma once

#include "engine/gfx/sprite.h"

#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

class TexturePtr {
public:
    TexturePtr() = default;
    TexturePtr(const TexturePtr&) = delete;
    TexturePtr& operator=(const TexturePtr&) = delete;
    ~TexturePtr() { Clear(); }

    void SetImage(int64_t id);
    void AddImage(int64_t id);
    // None while it is loading, and for an id that there isn't.
    std::shared_ptr<engine::Sprite> GetTexture(int64_t id);
    // Gives everything back.
    void Clear();
    bool IsAminal() const { return false; }

private:
    void ImageBack(int64_t id, std::shared_ptr<engine::Sprite> sprite);

    int64_t m_ImageID = 0;
    std::vector<std::pair<int64_t, std::shared_ptr<engine::Sprite>>> m_cache; // a few
};

// The pictures that one control shows, by their ids. Asking for one starts its loading; it is there some frames later.
// Ids of moving pictures show their frames one after the other.
#pragma once

#include "engine/gfx/sprite.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

class TexturePtr {
public:
    using Sprite = std::shared_ptr<engine::Sprite>;

    TexturePtr() = default;
    TexturePtr(const TexturePtr&) = delete;
    TexturePtr& operator=(const TexturePtr&) = delete;
    ~TexturePtr() { Clear(); }

    // The current picture. Still ones that were set before stay loaded until Clear.
    void SetImage(int64_t id);
    void AddImage(int64_t id);
    void DelImage(int64_t id);
    // None while it is loading, and for an id that there isn't. For every visible picture in every frame, so it costs
    // next to nothing.
    const Sprite& GetTexture(int64_t id);
    bool IsLoading(int64_t id) const; // it was asked for, and may still come
    // Gives everything back. Not `all` keeps the speed of the frames.
    void Clear(bool all = true);

    int64_t GetImageID() const { return m_ImageID; }
    bool IsAminal() const { return m_IsAminal; }                     // it moves
    int GetFrameNum() const { return int(m_UITextureCache.size()); } // pictures that are there or on their way
    uint32_t GetCurCount() const { return m_count; }                 // frames gone by

    static bool CheckImageID(int64_t id); // there is such a picture
    // Milliseconds for each frame; none for a still picture.
    static std::optional<uint32_t> FrameTime(int64_t id);

private:
    struct Entry {
        int64_t id;
        bool isFile; // of the user's own, nothing to give back
        Sprite sprite;
        bool isLoading = false;
    };
    Entry* Find(int64_t id);
    void Load(int64_t id);
    static Sprite LoadFile(int64_t id);
    void UnLoad(const Entry& entry);
    void ImageBack(int64_t id, Sprite sprite);

    std::vector<Entry> m_UITextureCache; // a few, in the order of asking
    int64_t m_ImageID = 0;
    uint32_t m_elapseTime = 0; // milliseconds for each frame
    uint32_t m_oldTime = 0;    // of the last step
    uint32_t m_count = 0;
    bool m_IsAminal = false;
};

// Pictures that the graphics driver holds. Main thread only.
#pragma once

#include "engine/gfx/picture.h"

#include <glm/vec2.hpp>

#include <memory>
#include <string>
#include <string_view>

namespace engine {

class Texture : public std::enable_shared_from_this<Texture> {
public:
    // The name is for log lines. A picture above the driver's limit is halved until it fits, which is told; Size()
    // still answers the picture's own size, so sprites stay right.
    static std::shared_ptr<Texture> Create(std::string name, Picture picture);
    // Decodes PNG or JPEG. What can't be read is told and becomes the placeholder.
    static std::shared_ptr<Texture> FromFile(std::string name, std::string_view bytes);
    // The chequered one that is seen where a picture is missing.
    static const std::shared_ptr<Texture>& Placeholder();
    static const std::shared_ptr<Texture>& White();

    ~Texture();

    const std::string& Name() const { return m_name; }
    glm::ivec2 Size() const { return m_size; }

    // Smooth (between pixels) or in squares; repeated beyond its edges or not. Smooth and not repeated at first.
    void SetSmooth(bool on);
    void SetRepeated(bool on);
    // Smaller copies for what is seen from afar.
    void SetMipmaps(bool on);
    // For weak phones: textures with smaller copies are shown from the first of these on. May change at any time.
    static inline bool halfDetail = false;

    // Replaces the pixels of a rectangle, whose lower left corner is `at`.
    void Update(glm::ivec2 at, const Picture& part);

    // What was drawn into a target comes with its colours already multiplied by alpha.
    bool IsPremultiplied() const { return m_premultiplied; }

    // The driver's number for it; 0 without a surface. Uploads what is still in memory.
    unsigned Id();

private:
    friend class RenderTarget;
    friend class GlyphAtlas;
    Texture() = default;
    bool IsUploaded() const;
    void ApplySampling();
    void MakeMipmaps();

    std::string m_name;
    glm::ivec2 m_size{0};
    Picture m_waiting;           // until there is a surface
    bool m_keepsPicture = false; // for the next surface
    void (*m_beforeUse)(Texture&) = nullptr;
    unsigned m_id = 0;
    uint32_t m_surface = 0; // that the driver's number belongs to
    int m_halvings = 0;
    bool m_smooth = true;
    bool m_repeated = false;
    bool m_hasMipmaps = false;
    bool m_premultiplied = false;
    bool m_hasHalfDetail = false;
};

} // namespace engine

#include "engine/gfx/texture.h"

#include "engine/core/device.h"
#include "engine/core/log.h"
#include "engine/gfx/surface.h"

#include <epoxy/gl.h>

namespace engine {
namespace {

// The driver counts rows from below.
std::vector<Pixel> Flipped(const Picture& picture)
{
    const glm::ivec2 size = picture.Size();
    std::vector<Pixel> pixels(size_t(size.x) * size_t(size.y));
    for (int y = 0; y < size.y; ++y)
        std::copy_n(picture.Row(y), size.x, pixels.data() + size_t(size.y - 1 - y) * size_t(size.x));
    return pixels;
}

// In place: a copy of a large picture costs more than the turning.
void TurnOver(Picture& picture)
{
    const glm::ivec2 size = picture.Size();
    for (int y = 0; y < size.y / 2; ++y)
        std::swap_ranges(picture.Row(y), picture.Row(y) + size.x, picture.Row(size.y - 1 - y));
}

// As the head of a PNG tells it; none for anything else.
glm::ivec2 SizeInHead(std::string_view bytes)
{
    constexpr size_t kWidth = 16, kHeight = 20, kEnd = 24;
    if (bytes.size() < kEnd || !bytes.starts_with("\x89PNG"))
        return {};
    const auto number = [&](size_t at) {
        uint32_t value = 0;
        for (size_t i = 0; i < 4; ++i)
            value = value << 8 | uint8_t(bytes[at + i]);
        return value < 1u << 16 ? int(value) : 0;
    };
    return {number(kWidth), number(kHeight)};
}

} // namespace

std::shared_ptr<Texture> Texture::Create(std::string name, Picture picture)
{
    std::shared_ptr<Texture> texture(new Texture());
    texture->m_name = std::move(name);
    texture->m_size = picture.Size();
    if (!Device::drawsNothing)
        texture->m_waiting = std::move(picture);
    if (Surface::Current())
        texture->Id();
    return texture;
}

std::shared_ptr<Texture> Texture::FromFile(std::string name, std::string_view bytes)
{
    if (const glm::ivec2 size = SizeInHead(bytes); Device::drawsNothing && size.x > 0 && size.y > 0) {
        std::shared_ptr<Texture> unseen(new Texture());
        unseen->m_name = std::move(name);
        unseen->m_size = size;
        return unseen;
    }
    std::string error;
    std::optional<Picture> picture = Picture::Decode(bytes, error);
    if (picture)
        return Create(std::move(name), std::move(*picture));
    LogError("picture \"{}\" can't be read: {}. A chequered one is shown in its place.", name, error);
    return Placeholder();
}

const std::shared_ptr<Texture>& Texture::Placeholder()
{
    static const std::shared_ptr<Texture> placeholder = [] {
        Picture picture(glm::ivec2(64), {255, 0, 255, 255});
        for (int y = 0; y < 64; ++y)
            for (int x = 0; x < 64; ++x)
                if ((x / 8 + y / 8) % 2)
                    picture.At(x, y) = {40, 40, 40, 255};
        std::shared_ptr<Texture> texture(new Texture());
        texture->m_name = "placeholder";
        texture->m_size = picture.Size();
        texture->m_waiting = std::move(picture);
        texture->m_keepsPicture = true;
        return texture;
    }();
    return placeholder;
}

const std::shared_ptr<Texture>& Texture::White()
{
    static const std::shared_ptr<Texture> white = [] {
        std::shared_ptr<Texture> texture(new Texture());
        texture->m_name = "white";
        texture->m_size = glm::ivec2(4);
        texture->m_waiting = Picture(glm::ivec2(4), {255, 255, 255, 255});
        texture->m_keepsPicture = true;
        return texture;
    }();
    return white;
}

Texture::~Texture()
{
    if (IsUploaded())
        glDeleteTextures(1, &m_id);
}

void Texture::SetSmooth(bool on)
{
    m_smooth = on;
    ApplySampling();
}

void Texture::SetRepeated(bool on)
{
    m_repeated = on;
    ApplySampling();
}

void Texture::SetMipmaps(bool on)
{
    if (m_hasMipmaps == on)
        return;
    m_hasMipmaps = on;
    ApplySampling();
    MakeMipmaps();
}

bool Texture::IsUploaded() const
{
    return m_id && Surface::Current() && m_surface == Surface::Serial();
}

void Texture::MakeMipmaps()
{
    if (!m_hasMipmaps || !IsUploaded())
        return;
    glBindTexture(GL_TEXTURE_2D, m_id);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_BASE_LEVEL, 0); // they are made from the full picture
    glGenerateMipmap(GL_TEXTURE_2D);
    ApplySampling();
}

void Texture::ApplySampling()
{
    Surface::Changed();
    if (!IsUploaded())
        return;
    glBindTexture(GL_TEXTURE_2D, m_id);
    const GLint within = m_smooth ? GL_LINEAR : GL_NEAREST;
    const GLint edge = m_repeated ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, m_hasMipmaps ? GL_LINEAR_MIPMAP_LINEAR : within);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, within);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, edge);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, edge);
    m_hasHalfDetail = halfDetail;
    const bool hasCopies = m_hasMipmaps && std::max(m_size.x, m_size.y) > 1;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_BASE_LEVEL, hasCopies && halfDetail ? 1 : 0);
}

void Texture::Update(glm::ivec2 at, const Picture& part)
{
    const glm::ivec2 size = part.Size();
    if (size.x == 0 || size.y == 0)
        return;
    if (at.x < 0 || at.y < 0 || at.x + size.x > m_size.x || at.y + size.y > m_size.y) {
        LogError("picture \"{}\": {} x {} pixels at {}, {} reach over its edge", m_name, size.x, size.y, at.x, at.y);
        return;
    }
    Surface::Changed();
    if (!m_waiting.IsEmpty()) {
        for (int y = 0; y < size.y; ++y)
            std::copy_n(part.Row(y), size.x, m_waiting.Row(m_size.y - at.y - size.y + y) + at.x);
        if (!m_keepsPicture)
            return;
    }
    if (!IsUploaded())
        return;
    Picture smaller = part;
    for (int i = 0; i < m_halvings; ++i)
        smaller = smaller.Half();
    at /= 1 << m_halvings;
    glBindTexture(GL_TEXTURE_2D, m_id);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
    glTexSubImage2D(GL_TEXTURE_2D, 0, at.x, at.y, smaller.Size().x, smaller.Size().y, GL_RGBA, GL_UNSIGNED_BYTE,
                    Flipped(smaller).data());
    MakeMipmaps();
}

unsigned Texture::Id()
{
    const Surface* surface = Surface::Current();
    if (!surface)
        return 0;
    if (m_beforeUse)
        m_beforeUse(*this);
    if (m_surface != Surface::Serial())
        m_id = 0; // went with the surface before
    if (m_id && m_hasMipmaps && m_hasHalfDetail != halfDetail)
        ApplySampling();
    if (m_id || m_waiting.IsEmpty())
        return m_id;

    Picture fitting;
    Picture* shown = &m_waiting;
    m_halvings = 0;
    while (shown->Size().x > surface->MaxTextureSide() || shown->Size().y > surface->MaxTextureSide()) {
        fitting = shown->Half();
        shown = &fitting;
        ++m_halvings;
    }
    if (m_halvings)
        LogWarning("picture \"{}\" has {} x {} pixels, the driver takes {}: shown at {} x {}", m_name, m_size.x,
                   m_size.y, surface->MaxTextureSide(), shown->Size().x, shown->Size().y);
    m_surface = Surface::Serial();
    glGenTextures(1, &m_id);
    ApplySampling();
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
    TurnOver(*shown);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, shown->Size().x, shown->Size().y, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 shown->Row(0));
    MakeMipmaps();
    if (!m_keepsPicture)
        m_waiting = Picture();
    else if (shown == &m_waiting)
        TurnOver(*shown);
    return m_id;
}

} // namespace engine

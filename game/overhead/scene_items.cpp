#include "game/overhead/scene_items.h"

#include "common/text.h"
#include "game/gui/image_part.h"
#include "game/gui/rj_outline.h"
#include "game/index/font_config.h"
#include "game/index/resource_index.h"

#include "engine/gfx/font.h"
#include "engine/ui/text.h"

#include <algorithm>
#include <cmath>

namespace {

const std::shared_ptr<engine::Material>& OutlineMaterial()
{
    static const std::shared_ptr<engine::Material> s_material = engine::Material::Create("UI/TextOutline");
    return s_material;
}

// Draws the same dark line around all texts. It hangs on an object that is never seen.
RJOutline& Glow()
{
    static engine::Ref<RJOutline> s_glow;
    if (!s_glow) {
        engine::GameObject& object = engine::ui::Create("TextGlow").Owner();
        object.KeepAcrossScenes();
        s_glow = object.Add<RJOutline>();
        s_glow->SetColour(RDColor(24, 19, 11, 200).GetColor());
        s_glow->SetOutlineDistance(1); // names stand over bright ground too
    }
    return *s_glow;
}

} // namespace

// ---- SceneImage

void SceneImage::SetImageID(int64_t id)
{
    if (id == m_id)
        return;
    m_id = id;
    m_around = {};
    m_isMade = false;
    m_textures.SetImage(id);
    if (const GUIAtlas* const picture = id ? GUIAtlasDataPool::Instance().Get(id) : nullptr)
        SetSize(picture->Width, picture->Height);
    Changed();
}

void SceneImage::SetAroundImage(const std::array<int64_t, 9>& ids)
{
    m_id = 0;
    m_around = ids;
    m_isMade = false;
    for (const int64_t id : ids)
        m_textures.AddImage(id);
    Changed();
}

void SceneImage::SetColor(const RDColor& colour)
{
    m_isMade &= !Set(m_colour, colour);
}

void SceneImage::SetPercent(float part)
{
    m_isMade &= !Set(m_part, std::clamp(part, 0.f, 1.f));
}

// Answers whether there is something to draw. What is still to come is looked for in the next frame.
bool SceneImage::TakePictures()
{
    const size_t count = m_around[0] ? m_around.size() : m_id ? 1 : 0;
    const size_t needed = std::min<size_t>(count, 4); // edges may be missing
    for (size_t i = 0; i < count; ++i) {
        const int64_t id = m_around[0] ? m_around[i] : m_id;
        const TexturePtr::Sprite& sprite = m_textures.GetTexture(id);
        m_isMade &= sprite == m_sprites[i];
        m_sprites[i] = sprite;
        if (!sprite && TexturePtr::CheckImageID(id))
            Changed();
    }
    return count && std::all_of(m_sprites.begin(), m_sprites.begin() + needed, [](const auto& part) { return part; });
}

void SceneImage::MakeMesh()
{
    m_isMade = true;
    m_madeSize = GetSize();
    m_mesh.Clear();
    const engine::Pixel colour = engine::ToPixel(m_colour.GetColor());
    const glm::vec2 size(m_madeSize.cx, m_madeSize.cy);
    // The part of the sprite from the left, without its transparent sides.
    const auto add = [&](const engine::Sprite& sprite, const engine::Rect& area, float part) {
        const glm::vec2 whole = glm::max(sprite.Size(), glm::vec2(1)), scale = area.Size() / whole;
        const engine::Edges& padding = sprite.padding;
        const engine::Rect uv = sprite.OuterUv();
        const glm::vec2 from = area.min + glm::vec2(padding.left, padding.bottom) * scale;
        const glm::vec2 to = area.max - glm::vec2(padding.right, padding.top) * scale;
        if (to.x > from.x && to.y > from.y && part > 0)
            m_mesh.AddQuad(from, {glm::mix(from.x, to.x, part), to.y}, uv.min,
                           {glm::mix(uv.min.x, uv.max.x, part), uv.max.y}, colour);
    };
    if (!m_around[0])
        return add(*m_sprites[0], {{0, 0}, size}, m_part);

    // Where the columns and rows of the frame begin.
    const glm::vec2 low = glm::min(m_sprites[2]->Size(), size / 2.f), high = glm::min(m_sprites[1]->Size(), size / 2.f);
    const float x[] = {0, low.x, size.x - high.x, size.x}, y[] = {0, low.y, size.y - high.y, size.y};
    constexpr glm::ivec2 kCells[] = {{0, 2}, {2, 2}, {0, 0}, {2, 0}, {1, 1}, {1, 2}, {1, 0}, {0, 1}, {2, 1}};
    for (size_t i = 0; i < m_sprites.size(); ++i)
        if (const glm::ivec2 cell = kCells[i]; m_sprites[i])
            add(*m_sprites[i], {{x[cell.x], y[cell.y]}, {x[cell.x + 1], y[cell.y + 1]}}, 1);
}

void SceneImage::DrawOwn(SceneSheet& sheet, const SceneSheet::Place& place, float alpha)
{
    if ((!m_isMade || m_textures.IsAminal()) && !TakePictures())
        return;
    if (m_textures.IsAminal())
        Changed(); // it goes on
    if (!m_isMade || m_madeSize != GetSize())
        MakeMesh();
    SceneSheet::Place corner = place;
    corner.origin = place(Corner());
    sheet.Draw(m_mesh, {{0, 0}, {m_madeSize.cx, m_madeSize.cy}}, m_sprites[0]->texture.get(), nullptr, corner, alpha,
               false);
}

// ---- SceneText

void SceneText::SetText(std::string_view text)
{
    if (text == m_text)
        return;
    m_text = text;
    Measure();
}

void SceneText::SetCurFont(std::string_view font)
{
    if (font == m_font)
        return;
    m_font = font;
    Measure();
}

void SceneText::SetColor(const RDColor& colour)
{
    m_isMade &= !Set(m_colour, colour);
}

void SceneText::SetUseTextGrow(bool glows)
{
    m_isMade &= !Set(m_glows, glows);
}

void SceneText::Measure()
{
    const FontInfo* const font = FontCfgDataPool::Instance().Get(m_font);
    SetSize(FontCfgDataPool::Instance().GetStrWidth(m_text, m_font),
            font ? font->FontWidth : FontCfgDataPool::defaultSize);
    m_isMade = false;
    Changed();
}

void SceneText::MakeMesh(float pixelsPerUnit)
{
    m_isMade = true;
    m_madeScale = pixelsPerUnit;
    m_madeGlyphs = engine::GlyphAtlas::Version();
    m_mesh.Clear();
    const FontInfo* const info = FontCfgDataPool::Instance().Get(m_font);
    if (const auto firstPicture = info ? common::WholeNumber<int64_t>(info->FontName) : std::nullopt)
        return MakeDigits(*firstPicture);
    m_texture = nullptr;
    engine::Font* const loaded = info ? info->GetFont() : nullptr;
    engine::Font& font = loaded ? *loaded : *engine::Font::Default();
    const int size = info && info->FontWidth > 0 ? info->FontWidth : FontCfgDataPool::defaultSize;
    m_extent = {font.At(size).Width(m_text), font.At(size).LineHeight()};
    engine::ui::AddCharacters(m_mesh, font, size, pixelsPerUnit, {0, 0}, m_text, engine::ToPixel(m_colour.GetColor()));
    if (m_glows)
        Glow().ChangeMesh(m_mesh);
}

// Ten digits, then plus and minus, from that picture on.
void SceneText::MakeDigits(int64_t first)
{
    if (!m_digits)
        m_digits = std::make_unique<TexturePtr>();
    m_extent = {0, 0};
    for (const char character : m_text) {
        const size_t index = std::string_view("0123456789+-").find(character);
        if (index == std::string_view::npos)
            continue;
        const TexturePtr::Sprite& digit = m_digits->GetTexture(first + int64_t(index));
        if (!digit) {
            m_isMade = false;
            Changed(); // it is on its way
            continue;
        }
        const glm::vec2 size = digit->Size(), from(m_extent.x + digit->padding.left, digit->padding.bottom - size.y);
        m_mesh.AddQuad(from, from + digit->pixels.Size(), digit->OuterUv().min, digit->OuterUv().max,
                       engine::ToPixel(m_colour.GetColor()));
        m_extent = {m_extent.x + size.x, std::max(m_extent.y, size.y)};
        m_texture = digit->texture;
    }
}

void SceneText::DrawOwn(SceneSheet& sheet, const SceneSheet::Place& place, float alpha)
{
    if (m_text.empty())
        return;
    if (!m_isMade || m_madeScale != sheet.pixelsPerUnit || m_madeGlyphs != engine::GlyphAtlas::Version())
        MakeMesh(sheet.pixelsPerUnit);
    constexpr float kGlow = 1;
    const glm::vec2 rest = glm::vec2(GetSize().cx, GetSize().cy) - m_extent;
    const glm::vec2 upperLeft =
        Corner() + glm::vec2(std::floor(rest.x * 0.5f * float(m_anchor % 3)),
                             float(GetSize().cy) - std::floor(rest.y * 0.5f * float(m_anchor / 3)));
    SceneSheet::Place corner = place;
    corner.origin = place(upperLeft);
    const bool isPicture = m_texture != nullptr;
    sheet.Draw(m_mesh, {{-kGlow, -m_extent.y - kGlow}, {m_extent.x + kGlow, kGlow}},
               isPicture ? m_texture.get() : engine::GlyphAtlas::Sheet().get(),
               m_glows && !isPicture ? OutlineMaterial().get() : nullptr, corner, alpha, !isPicture);
}

// ---- SceneImageText

SceneImageText::SceneImageText()
{
    Add(m_Hurt);
    Add(m_Num);
    m_Num.SetTextAnchor(1);
    m_Num.SetUseTextGrow(false);
}

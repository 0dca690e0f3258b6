/*
 * Turns pictures into meshes for boxes. FillMesh picks a builder by the kind; it pairs rectangles
 * of the box's area with rectangles of the picture's uv and adds them as quads, or as a fan for
 * the round fills. Setters only store a value and ask for a new mesh or look, so several changes
 * in a row cost one mesh. The texture goes its own way through ShownTexture and has to belong to
 * the picture whose uv the mesh holds.
 */
#include "engine/ui/image.h"

#include <cmath>

namespace engine::ui {
namespace {

// A frame can't have more than this many tiles; larger areas get larger ones.
constexpr float kMostTilesAcross = 128;

// The ends are shares from 0 to 1, counted from the lower left. Places and uv are both cut with
// it, so equal shares fit together: 0.25 to 0.5 of a side from 10 to 30 is 15 to 20.
Rect Part(const Rect& whole, glm::vec2 from, glm::vec2 to)
{
    return {glm::mix(whole.min, whole.max, from), glm::mix(whole.min, whole.max, to)};
}

// Empty places add nothing, so callers needn't look out for borders of no width or a fill of 0.
void AddPiece(Mesh& mesh, const Rect& place, const Rect& uv, Pixel colour)
{
    if (!place.IsEmpty())
        mesh.AddQuad(place.min, place.max, uv.min, uv.max, colour);
}

// Fills the place with pictures of the tile's size from the lower left; the last ones are cut.
void AddTiles(Mesh& mesh, const Rect& place, const Rect& uv, glm::vec2 tile, Pixel colour)
{
    const glm::vec2 size = place.Size();
    if (place.IsEmpty() || tile.x <= 0 || tile.y <= 0)
        return;
    // Keeps the mesh bounded: tiles of 5 on a side of 1280 become 10 wide, as 1280 / 128 is 10.
    tile = glm::max(tile, size / kMostTilesAcross);
    // A rest of less than a hundredth of a unit is a rounding error, no tile.
    for (float y = 0; y < size.y - 0.01f; y += tile.y)
        for (float x = 0; x < size.x - 0.01f; x += tile.x) {
            // The share of the tile that still has room, for each axis. With an area 70 wide and
            // tiles of 32, the third starts at 64 and gets 6 / 32 = 0.1875 of the width and of the
            // uv.
            const glm::vec2 part = glm::min((size - glm::vec2(x, y)) / tile, glm::vec2(1));
            const glm::vec2 at = place.min + glm::vec2(x, y);
            mesh.AddQuad(at, at + tile * part, uv.min, glm::mix(uv.min, uv.max, part), colour);
        }
}

} // namespace

void Image::SetFillAmount(float amount)
{
    // Clamped before it is compared, so 1.5 on a full image changes nothing and costs no mesh.
    Set(m_fillAmount, glm::clamp(amount, 0.f, 1.f));
}

Texture* Image::ShownTexture()
{
    const std::shared_ptr<Sprite>& picture = Picture();
    return picture ? picture->texture.get() : nullptr;
}

Rect Image::DrawnArea(const Sprite& picture) const
{
    const Rect area = Box().Area();
    // Padding is in the picture's pixels; divided by its size it becomes a share and grows with
    // the box. A padding of 2 in a picture of 32 takes 4 units of a box of 64. At least 1 keeps an
    // empty picture from dividing by zero.
    const glm::vec2 size = glm::max(picture.Size(), glm::vec2(1));
    const Edges& padding = picture.padding;
    return Part(area, glm::vec2(padding.left, padding.bottom) / size,
                glm::vec2(1) - glm::vec2(padding.right, padding.top) / size);
}

void Image::FillMesh(engine::Mesh& mesh)
{
    const std::shared_ptr<Sprite> picture = Picture();
    if (!picture) {
        // The fill counts without a picture too: a sprite with no texture makes FillPart cut the
        // plain box.
        if (m_kind == ImageKind::Filled)
            FillPart(mesh, Sprite());
        else
            Graphic::FillMesh(mesh);
        return;
    }
    switch (m_kind) {
    case ImageKind::Simple:
        return FillSimple(mesh);
    case ImageKind::Sliced:
        return FillSliced(mesh, *picture, false);
    case ImageKind::Tiled:
        return FillSliced(mesh, *picture, true);
    case ImageKind::Filled:
        return FillPart(mesh, *picture);
    }
}

void Image::FillSimple(engine::Mesh& mesh) const
{
    const std::shared_ptr<Sprite>& picture = Picture();
    const Rect place = picture ? DrawnArea(*picture) : Box().Area();
    const Rect uv = picture ? picture->OuterUv() : Rect{{0, 0}, {1, 1}};
    mesh.AddQuad(place.min, place.max, uv.min, uv.max, ToPixel(Colour()));
}

// Nine pieces; without a border, the middle one is all there is.
void Image::FillSliced(engine::Mesh& mesh, const Sprite& picture, bool tiled) const
{
    const Pixel colour = ToPixel(Colour());
    const Rect area = Box().Area();
    const glm::vec2 size = area.Size();
    if (size.x <= 0 || size.y <= 0)
        return;

    glm::vec2 low = glm::vec2(picture.border.left, picture.border.bottom);
    glm::vec2 high = glm::vec2(picture.border.right, picture.border.top);
    // Borders that don't fit shrink together, on each axis by itself, so they meet but never
    // overlap. 8 + 8 in a width of 8 gives 0.5, hence 4 each; with room enough it stays 1. The
    // tiny minimum stands in for a sum of zero.
    const glm::vec2 shrink = glm::min(size / glm::max(low + high, glm::vec2(1e-6f)), glm::vec2(1));
    const glm::vec2 paddingLow = glm::vec2(picture.padding.left, picture.padding.bottom) * shrink;
    const glm::vec2 paddingHigh = glm::vec2(picture.padding.right, picture.padding.top) * shrink;
    low *= shrink;
    high *= shrink;

    // A side without a border begins where the picture does.
    const Rect outer = picture.OuterUv();
    const Rect inner = picture.InnerUv();
    // The four lines between which the pieces lie, for x and y. Borders count from the box's edge,
    // padding included: border 8 and padding 2 make a piece from 2 to 8. The larger of both keeps
    // the lines in order when the padding is wider.
    const glm::vec2 stops[4] = {area.min + paddingLow, area.min + glm::max(low, paddingLow),
                                area.max - glm::max(high, paddingHigh), area.max - paddingHigh};
    const glm::vec2 uvs[4] = {outer.min, inner.min, inner.max, outer.max};
    // One tile is as many units wide as the middle has texture pixels.
    const glm::vec2 tile = inner.Size() * picture.TextureSize();

    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column) {
            const bool isCentre = row == 1 && column == 1;
            if (isCentre && !m_fillsCentre)
                continue;
            const Rect place{{stops[column].x, stops[row].y}, {stops[column + 1].x, stops[row + 1].y}};
            const Rect uv{{uvs[column].x, uvs[row].y}, {uvs[column + 1].x, uvs[row + 1].y}};
            // Corners are never repeated. The pieces between them repeat along the edge only;
            // across it the tile is as large as the place, which makes one row. The centre repeats
            // both ways.
            if (!tiled || (row != 1 && column != 1))
                AddPiece(mesh, place, uv, colour);
            else
                AddTiles(mesh, place, uv, {column == 1 ? tile.x : place.Size().x, row == 1 ? tile.y : place.Size().y},
                         colour);
        }
}

void Image::FillPart(engine::Mesh& mesh, const Sprite& picture) const
{
    const Pixel colour = ToPixel(Colour());
    const bool hasPicture = picture.texture != nullptr;
    const Rect place = hasPicture ? DrawnArea(picture) : Box().Area();
    const Rect uv = hasPicture ? picture.OuterUv() : Rect{{0, 0}, {1, 1}};
    // Cuts place and uv alike, so a part shows its share of the picture unsqueezed.
    const auto addPart = [&](glm::vec2 from, glm::vec2 to) {
        AddPiece(mesh, Part(place, from, to), Part(uv, from, to), colour);
    };
    switch (m_fill) {
    case ImageFill::FromLeft:
        return addPart({0, 0}, {m_fillAmount, 1});
    case ImageFill::FromRight:
        return addPart({1 - m_fillAmount, 0}, {1, 1});
    case ImageFill::FromBottom:
        return addPart({0, 0}, {1, m_fillAmount});
    case ImageFill::FromTop:
        return addPart({0, 1 - m_fillAmount}, {1, 1});
    case ImageFill::AroundClockwise:
    case ImageFill::AroundCounterClockwise:
        break;
    }
    if (m_fillAmount <= 0)
        return;
    // The hand would be back at the top here, and one quad does for the whole.
    if (m_fillAmount >= 1)
        return addPart({0, 0}, {1, 1});

    // A fan around the middle, clockwise from the top: it turns at the corners that the hand has passed.
    const float angle = m_fillAmount * 2 * float(M_PI);
    const glm::vec2 hand(std::sin(angle), std::cos(angle));
    // Dividing by the longer side moves the hand's tip from the circle to the edge of a square,
    // then into shares. An amount of 0.25 points right: (1, 0) becomes (1, 0.5).
    const glm::vec2 end = hand / std::max(std::abs(hand.x), std::abs(hand.y)) * 0.5f + 0.5f;
    // Six is the most there can be: the top, four corners and the end.
    glm::vec2 rim[6] = {{0.5f, 1}};
    int count = 1;
    constexpr glm::vec2 kCorners[] = {{1, 1}, {1, 0}, {0, 0}, {0, 1}};
    // Corners lie at 1/8, 3/8, 5/8 and 7/8 of the turn. Exactly on one, the end itself is that
    // corner, so it must not be added here as well.
    for (int i = 0; i < 4; ++i)
        if (m_fillAmount > 0.125f + 0.25f * float(i))
            rim[count++] = kCorners[i];
    rim[count++] = end;

    const uint32_t first = uint32_t(mesh.VertexCount());
    const auto addPoint = [&](glm::vec2 point) {
        // Mirrors the point before place and uv are taken from it: the covered part changes sides,
        // the picture doesn't.
        if (m_fill == ImageFill::AroundCounterClockwise)
            point.x = 1 - point.x;
        mesh.Add({glm::mix(place.min, place.max, point), glm::mix(uv.min, uv.max, point), colour});
    };
    addPoint({0.5f, 0.5f});
    for (int i = 0; i < count; ++i)
        addPoint(rim[i]);
    // Rim point i has the number first + 1 + i. An amount of 0.5 has four rim points, thus three
    // triangles.
    for (uint32_t i = 1; i < uint32_t(count); ++i)
        mesh.AddTriangle(first, first + i, first + i + 1);
}

// ---- TextureImage

void TextureImage::SetTexture(std::shared_ptr<engine::Texture> texture)
{
    if (texture == m_texture)
        return;
    m_texture = std::move(texture);
    // The mesh is the base class's quad and doesn't depend on the texture, so only the look is
    // reported.
    LookChanged();
}

} // namespace engine::ui

#include "game/gui/rj_image.h"

#include <cmath>

using engine::Rect;
using engine::Sprite;
using glm::vec2;

struct RJImage::Piece {
    const Sprite* sprite;
    vec2 corner; // the upper left one
    vec2 size;
    int keep = KeepNone;

    // Where the visible part of the sprite lies when the whole is stretched to the piece, y up.
    Rect Place() const
    {
        const vec2 whole = glm::max(glm::round(sprite->Size()), vec2(1));
        const vec2 from(corner.x, -(corner.y + size.y));
        const engine::Edges& padding = sprite->padding;
        return {from + size * vec2(padding.left, padding.bottom) / whole,
                from + size * (whole - vec2(padding.right, padding.top)) / whole};
    }

    // A smaller piece shows a part of the sprite, a larger one reaches beyond it.
    Rect Uv() const
    {
        Rect uv = sprite->OuterUv();
        const vec2 missing = (sprite->Size() - size) / sprite->TextureSize();
        if (keep & KeepRight)
            uv.min.x += missing.x;
        else if (keep & KeepLeft)
            uv.max.x -= missing.x;
        if (keep & KeepDown)
            uv.max.y -= missing.y;
        else if (keep & KeepUp)
            uv.min.y += missing.y;
        return uv;
    }
};

// ---- What is shown

void RJImage::SetDrawRect(float startX, float startY, float width, float height)
{
    const DrawRect rect{startX, startY, width, height};
    if (rect == m_FillDrawRect)
        return;
    m_FillDrawRect = rect;
    m_isDrawRect = true;
    MeshChanged();
}

void RJImage::SetDrawWhole()
{
    if (!std::exchange(m_isDrawRect, false))
        return;
    m_FillDrawRect = {};
    MeshChanged();
}

void RJImage::SetAroundImage(SpritePtr rightUp, SpritePtr leftDown, SpritePtr rightDown, SpritePtr mid, SpritePtr up,
                             SpritePtr down, SpritePtr left, SpritePtr right, bool repeat)
{
    m_parts = {std::move(rightUp), std::move(leftDown), std::move(rightDown), std::move(mid),
               std::move(up),      std::move(down),     std::move(left),      std::move(right)};
    m_Repeat = repeat;
    m_isAround = true;
    MeshChanged();
}

void RJImage::SetHpImage(SpritePtr fill)
{
    m_parts[Up] = std::move(fill);
    m_isHp = true;
    MeshChanged();
}

void RJImage::SetDrawFlat()
{
    m_isDrawFlat = true;
    MeshChanged();
}

void RJImage::Clear()
{
    m_isDrawRect = m_isHp = m_isAround = m_Repeat = false;
    m_parts = {};
    m_FillDrawRect = {};
    MeshChanged();
}

void RJImage::SetPlain()
{
    m_isDrawFlat = false;
    Clear();
}

void RJImage::FillMesh(engine::Mesh& mesh)
{
    const bool isMade = m_isDrawRect   ? DrawRectMesh(mesh)
                        : m_isAround   ? AroundMesh(mesh)
                        : m_isHp       ? HpMesh(mesh)
                        : m_isDrawFlat ? DrawFlatMesh(mesh)
                                       : false;
    if (!isMade)
        Image::FillMesh(mesh);
}

// ---- The meshes. Each answers false where it can't be made; then the plain picture is drawn.

bool RJImage::DrawRectMesh(engine::Mesh& mesh) const
{
    const SpritePtr& sprite = Picture();
    if (!sprite)
        return false;
    const Rect whole = DrawnArea(*sprite);
    if (whole.IsEmpty())
        return true;
    const vec2 size = sprite->Size();
    const DrawRect& part = m_FillDrawRect;
    const Rect place = whole.Common({{size.x * part.x, -size.y * (part.y + part.h)}, //
                                     {size.x * (part.x + part.w), -size.y * part.y}});
    if (place.IsEmpty())
        return true;
    const Rect uv = sprite->OuterUv();
    const vec2 perPixel = uv.Size() / whole.Size();
    AddQuad(mesh, place, {uv.min + (place.min - whole.min) * perPixel, uv.max - (whole.max - place.max) * perPixel});
    return true;
}

bool RJImage::AroundMesh(engine::Mesh& mesh) const
{
    const SpritePtr& leftUp = Picture();
    const Rect area = Box().Area();
    const vec2 size = area.Size();
    if (!leftUp || size.x == 0 || size.y == 0 || !m_parts[RightUp] || !m_parts[LeftDown] || !m_parts[RightDown])
        return false;

    // Two ends keep their lengths as long as they fit; what is left over goes to the middle.
    struct Division {
        float first, middle, last;
        Division(float first, float last, float length) : first(first), last(last)
        {
            const float ends = first + last;
            middle = std::max(length - ends, 0.f);
            if (length < ends) {
                this->first *= length / ends;
                this->last *= length / ends;
            }
        }
    };
    if (leftUp->Size().x + m_parts[RightUp]->Size().x == 0 || leftUp->Size().y + m_parts[LeftDown]->Size().y == 0)
        return false;
    const Division x(leftUp->Size().x, m_parts[RightUp]->Size().x, size.x);
    const Division y(leftUp->Size().y, m_parts[LeftDown]->Size().y, size.y);

    const float columns[] = {x.first, x.middle, x.last};
    const float rows[] = {y.first, y.middle, y.last};
    const Sprite* const sprites[3][3] = {
        {leftUp.get(), m_parts[Up].get(), m_parts[RightUp].get()},
        {m_parts[Left].get(), m_parts[Mid].get(), m_parts[Right].get()},
        {m_parts[LeftDown].get(), m_parts[Down].get(), m_parts[RightDown].get()},
    };
    constexpr int kKeepOfColumn[] = {KeepLeft, KeepNone, KeepRight};
    constexpr int kKeepOfRow[] = {KeepUp, KeepNone, KeepDown};

    vec2 corner(area.min.x, -area.max.y);
    for (int row = 0; row < 3; corner.y += rows[row++]) {
        corner.x = area.min.x;
        for (int column = 0; column < 3; corner.x += columns[column++]) {
            const Piece piece{
                sprites[row][column], corner, {columns[column], rows[row]}, kKeepOfColumn[column] | kKeepOfRow[row]};
            // One mesh has one texture.
            if (!piece.sprite || piece.size.x == 0 || piece.size.y == 0 || piece.sprite->texture != leftUp->texture)
                continue;
            const bool isCorner = row != 1 && column != 1;
            m_Repeat && !isCorner ? AddRectRepeatSprite(mesh, piece) : AddRectSprite(mesh, piece);
        }
    }
    return true;
}

bool RJImage::HpMesh(engine::Mesh& mesh) const
{
    const SpritePtr& background = Picture();
    const SpritePtr& fill = m_parts[Up];
    if (!background || !fill)
        return false;
    const Rect area = DrawnArea(*background);
    AddQuad(mesh, area, background->OuterUv());

    const vec2 size = glm::round(fill->Size());
    const vec2 from = area.Centre() - size / 2.f;
    Rect uv = fill->OuterUv();
    uv.max.x = glm::mix(uv.min.x, uv.max.x, FillAmount());
    AddQuad(mesh, {from, from + size * vec2(FillAmount(), 1)}, uv);
    return true;
}

// What is left over lies along the upper and the left edge.
bool RJImage::DrawFlatMesh(engine::Mesh& mesh) const
{
    const SpritePtr& sprite = Picture();
    if (!sprite || sprite->Size().x < 1 || sprite->Size().y < 1)
        return false;
    const glm::ivec2 area(Box().Size()), tile(sprite->Size());
    const glm::ivec2 count = area / tile, rest = area % tile;
    const auto add = [&](int x, int y, int w, int h) { AddFlatSprite(mesh, {sprite.get(), vec2(x, y), vec2(w, h)}); };

    if (rest.x > 0 && rest.y > 0)
        add(0, 0, rest.x, rest.y);
    for (int row = 0; rest.x > 0 && row < count.y; ++row)
        add(0, rest.y + row * tile.y, rest.x, tile.y);
    for (int column = 0; rest.y > 0 && column < count.x; ++column)
        add(rest.x + column * tile.x, 0, tile.x, rest.y);
    for (int column = 0; column < count.x; ++column)
        for (int row = 0; row < count.y; ++row)
            add(rest.x + column * tile.x, rest.y + row * tile.y, tile.x, tile.y);
    return true;
}

// ---- The pieces

void RJImage::AddRectSprite(engine::Mesh& mesh, const Piece& piece) const
{
    AddQuad(mesh, piece.Place(), piece.Uv());
}

// Tiles from the lower left. The last ones of a row and a column are squeezed.
void RJImage::AddRectRepeatSprite(engine::Mesh& mesh, const Piece& piece) const
{
    constexpr int kMostTiles = 4096;
    const vec2 tile = piece.sprite->Size();
    if (tile.x < 1 || tile.y < 1)
        return AddRectSprite(mesh, piece);
    const int columns = int(std::ceil(piece.size.x / tile.x)), rows = int(std::ceil(piece.size.y / tile.y));
    if (int64_t(columns) * rows > kMostTiles)
        return AddRectSprite(mesh, piece); // a dot over a whole window looks the same stretched

    const engine::Edges& padding = piece.sprite->padding;
    const vec2 whole = glm::round(tile);
    const vec2 share = (whole - vec2(padding.right, padding.top)) / whole;
    const vec2 from(piece.corner.x, -(piece.corner.y + piece.size.y));
    const Rect uv = piece.Uv();
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column) {
            const vec2 place(column, row);
            vec2 end = (place + 1.f) * whole * share;
            if (column == columns - 1)
                end.x = piece.size.x * share.x;
            if (row == rows - 1)
                end.y = piece.size.y * share.y;
            AddQuad(mesh, {from + vec2(padding.left, padding.bottom) + place * whole * share, from + end}, uv);
        }
}

// A narrower tile shows the sprite's left part, a lower one its upper part.
void RJImage::AddFlatSprite(engine::Mesh& mesh, const Piece& piece) const
{
    Rect uv = piece.sprite->OuterUv();
    const vec2 missing = glm::max(piece.sprite->Size() - piece.size, vec2(0)) / piece.sprite->TextureSize();
    uv.max.x -= missing.x;
    uv.min.y += missing.y;
    AddQuad(mesh, piece.Place(), uv);
}

void RJImage::AddQuad(engine::Mesh& mesh, const Rect& place, const Rect& uv) const
{
    mesh.AddQuad(place.min, place.max, uv.min, uv.max, engine::ToPixel(Colour()));
}

#include "game/windows/main/map_view.h"

#include <algorithm>

namespace {

constexpr int64_t kAround = 2099900000;

engine::ui::Box& Group(const char* name, engine::ui::Box& parent)
{
    return engine::ui::Create(name, &parent);
}

} // namespace

void MapView::Create(engine::ui::Box& host)
{
    m_root = &Group("MapView", host);
    m_around.Create("Around", *m_root);
    m_map.Create("MapImage", *m_root);
    m_dots = Group("MapLayer", *m_root).Owner().Add<MapLayer>();
    m_dots->isPointerTarget = false;
    m_marks = &Group("Marks", *m_root);
    m_words = &Group("Words", *m_root);
}

// ---- The picture

bool MapView::ShowMap(int64_t picture, int tilesX, int tilesY, float share)
{
    m_tiles = {std::max(tilesX, 1), std::max(tilesY, 1)};
    m_share = share;
    const TexturePtr::Sprite sprite = m_textures.GetTexture(picture);
    m_around.Show(m_textures, kAround);
    // Both together: the map's place depends on what lies around it.
    const bool isThere = sprite && !m_textures.IsLoading(kAround);
    m_root->Owner().SetActive(isThere);
    if (!isThere)
        return false;
    if (m_map.Image().Picture() != sprite)
        m_map.ShowSprite(sprite);
    return true;
}

RDSize MapView::PictureSize() const
{
    return m_map.HasSprite() ? SizeOf(*m_map.Image().Picture()) : RDSize();
}

RDSize MapView::AroundSize() const
{
    return m_around.HasSprite() ? SizeOf(*m_around.Image().Picture()) : PictureSize();
}

void MapView::Place(RDPoint corner, RDSize size)
{
    m_corner = corner;
    m_size = size;
    const glm::vec2 shown(size.cx, size.cy), inner = shown * m_share;
    m_perTile = inner / m_tiles;
    m_margin = glm::trunc((shown - inner) / 2.f);
    m_root->SetPosition({corner.x, -corner.y});
    m_map.Box().SetSize(shown);
    const RDSize picture = PictureSize(), around = AroundSize();
    const glm::vec2 scale = shown / glm::max(glm::vec2(picture.cx, picture.cy), glm::vec2(1));
    const glm::vec2 whole = glm::vec2(around.cx, around.cy) * scale;
    m_around.Box().SetSize(whole);
    m_around.Place((shown.x - whole.x) / 2, (shown.y - whole.y) / 2);
}

RDPoint MapView::PixelOf(ServerTile tile) const
{
    const glm::vec2 pixel = m_margin + m_perTile * glm::vec2(tile.x, tile.y);
    return {int(pixel.x), int(pixel.y)};
}

std::optional<ServerTile> MapView::TileAt(RDPoint point) const
{
    if (m_perTile.x <= 0 || m_perTile.y <= 0)
        return std::nullopt;
    const RDPoint pixel = point - m_corner;
    const glm::vec2 tile = glm::floor((glm::vec2(pixel.x, pixel.y) - m_margin) / m_perTile);
    if (tile.x < 0 || tile.y < 0 || tile.x >= m_tiles.x || tile.y >= m_tiles.y)
        return std::nullopt;
    return ServerTile{int(tile.x), int(tile.y)};
}

// ---- Marks

void MapView::BeginMarks()
{
    m_next.clear();
    m_usedPictures = m_usedTexts = 0;
}

void MapView::AddDot(RDPoint middle, int before, int behind, const RDColor& colour)
{
    AddArea({middle.x - before, middle.y - before, middle.x + behind, middle.y + behind}, colour, false);
}

void MapView::AddArea(const RDRect& area, const RDColor& colour, bool isOval)
{
    m_next.push_back({{colour, area}, isOval});
}

std::optional<RDSize> MapView::AddPicture(int64_t id, RDPoint middle, const RDColor& colour, RDSize size)
{
    const TexturePtr::Sprite sprite = m_textures.GetTexture(id);
    if (!sprite)
        return std::nullopt;
    if (m_usedPictures == m_pictures.size()) {
        m_pictures.emplace_back().Create("Mark", *m_marks);
        m_pictures.back().Box().SetPivot(glm::vec2(0.5f));
    }
    ImagePart& part = m_pictures[m_usedPictures++];
    if (part.Image().Picture() != sprite)
        part.ShowSprite(sprite);
    if (size.cx <= 0 || size.cy <= 0)
        size = SizeOf(*sprite);
    part.Image().SetColour(colour.GetColor());
    part.Box().SetSize({size.cx, size.cy});
    part.Place(float(middle.x), float(middle.y));
    return size;
}

int MapView::AddText(const Words& words, RDPoint foot)
{
    if (m_usedTexts == m_texts.size()) {
        m_texts.emplace_back().Create("Words", *m_words);
        m_texts.back().SetOutline(true, 1, RDColor(0xff000000));
    }
    TextPart& text = m_texts[m_usedTexts++];
    text.SetFont(words.font, 0);
    const int full = text.Font() ? text.Font()->GetHeight() : 16;
    text.SetFont(words.font, int(float(full) * words.scale));
    text.SetText(words.text);
    text.SetColour(words.colour);
    const int height = text.Font() ? text.Font()->GetHeight() : int(float(full) * words.scale);
    text.Place(foot.x - text.Width() / 2, foot.y - height);
    return height;
}

void MapView::EndMarks()
{
    for (size_t i = m_usedPictures; i < m_pictures.size(); ++i)
        if (m_pictures[i].HasSprite())
            m_pictures[i].ShowSprite(nullptr);
    for (size_t i = m_usedTexts; i < m_texts.size(); ++i)
        m_texts[i].SetText("");
    if (m_next == m_drawn)
        return;
    m_dots->Clear();
    for (int i = 0; const Mark& mark : m_next)
        mark.isOval ? m_dots->AddOval(mark.dot, i++) : m_dots->Add(mark.dot, i++);
    std::swap(m_next, m_drawn);
}

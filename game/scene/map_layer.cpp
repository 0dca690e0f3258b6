#include "game/scene/map_layer.h"

#include <algorithm>
#include <cmath>

MapLayer::Marks::iterator MapLayer::PlaceOf(Marks& marks, int index)
{
    if (marks.empty() || marks.back().first < index)
        return marks.end();
    return std::ranges::lower_bound(marks, index, {}, &Marks::value_type::first);
}

void MapLayer::Put(Marks& marks, const MapDot& dot, int index)
{
    const auto place = PlaceOf(marks, index);
    if (place != marks.end() && place->first == index)
        place->second = dot;
    else
        marks.emplace(place, index, dot);
    MeshChanged();
}

void MapLayer::Add(const MapDot& dot, int index)
{
    Put(m_DotDic, dot, index);
}

void MapLayer::AddOval(const MapDot& dot, int index)
{
    Put(m_OvalDic, dot, index);
}

bool MapLayer::Remove(int index)
{
    for (Marks* marks : {&m_DotDic, &m_OvalDic})
        if (const auto place = PlaceOf(*marks, index); place != marks->end() && place->first == index) {
            marks->erase(place);
            MeshChanged();
            return true;
        }
    return false;
}

void MapLayer::Clear()
{
    if (m_DotDic.empty() && m_OvalDic.empty())
        return;
    m_DotDic.clear();
    m_OvalDic.clear();
    MeshChanged();
}

int MapLayer::SegmentsOf(int width, int height)
{
    if (width < 2 || height < 2)
        return 0;
    const int reach = std::max(width / 2, height / 2);
    return reach < 50 ? 16 : reach < 100 ? 24 : 36;
}

namespace {

engine::Pixel PixelOf(const RDColor& colour)
{
    const uint32_t argb = colour.Color();
    return {uint8_t(argb >> 16), uint8_t(argb >> 8), uint8_t(argb), uint8_t(argb >> 24)};
}

} // namespace

void MapLayer::FillMesh(engine::Mesh& mesh)
{
    const auto add = [&](engine::Pixel colour, float x, float y) {
        mesh.Add({{x, -y}, {0, 0}, colour});
        return uint32_t(mesh.VertexCount()) - 1;
    };
    for (const auto& [index, oval] : m_OvalDic) {
        const RDRect& box = oval.rect;
        const int segments = SegmentsOf(box.GetWidth(), box.GetHeight());
        const RDPoint centre = box.GetCenter();
        if (segments == 0)
            continue;
        const engine::Pixel colour = PixelOf(oval.color);
        const uint32_t middle = add(colour, float(centre.x), float(centre.y));
        for (int i = 0; i <= segments; ++i) {
            const float turn = 6.2831853f * float(i) / float(segments);
            const uint32_t rim = add(colour, float(box.GetWidth() / 2) * std::cos(turn) + float(centre.x),
                                     float(box.GetHeight() / 2) * std::sin(turn) + float(centre.y));
            if (i > 0)
                mesh.AddTriangle(rim - 1, middle, rim);
        }
    }
    for (const auto& [index, dot] : m_DotDic) {
        const RDRect& box = dot.rect;
        mesh.AddQuad({box.left, -box.bottom}, {box.right, -box.top}, {0, 0}, {0, 0}, PixelOf(dot.color));
    }
}

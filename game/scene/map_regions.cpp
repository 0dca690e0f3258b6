#include "game/scene/map_regions.h"

#include "game/data/map_tables.h"
#include "game/scene/map.h"

#include <algorithm>
#include <unordered_set>
#include <utility>

namespace {

constexpr int32_t kSpacing = 3;       // tiles between the effects of an outline
constexpr int32_t kShowDistance = 20; // tiles
constexpr uint32_t kSafeMagic = 1000, kJumpMagic = 1001, kAthleticsMagic = 1002;

// None for a row with an unknown shape code.
std::optional<SpecialRegion> ShapeOf(const RegionInfoDB& row, int32_t right, int32_t bottom)
{
    enum Code { General, Rectangle, Tip, Round };
    const auto left = int32_t(row.left), top = int32_t(row.top);
    SpecialRegion region;
    switch (row.type) {
    case General:
        region.SetRegion(left, top, right, bottom, int32_t(row.left2), int32_t(row.top2));
        return region;
    case Rectangle:
        region.SetSquareRegion(left, top, right, bottom);
        return region;
    case Tip:
        region.SetDiamondRegion(left, top, int32_t(row.top2));
        return region;
    case Round:
        region.SetOvalRegion(left, top, int32_t(row.oval_a), int32_t(row.oval_b));
        return region;
    default:
        return std::nullopt;
    }
}

std::optional<SpecialRegion> ShapeOf(const RegionInfoDB& row)
{
    return ShapeOf(row, int32_t(row.left + row.width), int32_t(row.top + row.height));
}

template <class Rows>
std::vector<SpecialRegion> ShapesOf(const Rows* rows)
{
    std::vector<SpecialRegion> regions;
    if (rows)
        for (const RegionInfoDB* row : *rows)
            if (const std::optional<SpecialRegion> region = ShapeOf(*row))
                regions.push_back(*region);
    return regions;
}

bool AnyContains(const std::vector<SpecialRegion>& regions, int32_t x, int32_t y, bool proper = false)
{
    return std::ranges::any_of(regions, [&](const SpecialRegion& region) { return region.Contains(x, y, proper); });
}

// Where two regions meet, the first point stays.
void DropRepeated(std::vector<RegionPointData>& points)
{
    std::unordered_set<Tile> seen;
    std::erase_if(points,
                  [&](const RegionPointData& point) { return !seen.insert({point.Point.x, point.Point.y}).second; });
}

} // namespace

// ---- Life

void MapRegions::Clear()
{
    for (std::vector<RegionPointData>* points : {&m_SafePoint, &m_AthleticsPoints}) {
        for (const RegionPointData& point : *points)
            if (point.Effect != 0)
                DestroyEffect(point.Effect);
        points->clear();
    }
    for (const uint64_t effect : m_JumpPointMagicList)
        DestroyEffect(effect);
    m_JumpPointMagicList.clear();
    m_SafeRegionRect.clear();
    m_AthleticsRegion.clear();
    m_ReliveRegionRect.clear();
    m_CurReliveRegion.reset();
}

void MapRegions::Build()
{
    Clear();
    const std::string& map = m_Map.MapName;
    m_ReliveRegionRect = ShapesOf(ReliveRegionConfig::Instance().Get(map));

    const auto outline = [&](const auto* rows, uint32_t magic, std::vector<SpecialRegion>& regions,
                             std::vector<RegionPointData>& points) {
        if (!rows)
            return;
        for (const RegionInfoDB* row : *rows)
            if (const std::optional<SpecialRegion> region = ShapeOf(*row)) {
                regions.push_back(*region);
                AddOutline(*region, row->BorderStyle ? uint32_t(row->BorderStyle) : magic, points);
            }
    };
    outline(SafeRegionConfig::Instance().Get(map), kSafeMagic, m_SafeRegionRect, m_SafePoint);
    if (m_MergeSafeZone)
        MergeSafeRegionPoint();
    DropRepeated(m_SafePoint);
    outline(AthleticsRegionConfig::Instance().Get(map), kAthleticsMagic, m_AthleticsRegion, m_AthleticsPoints);
    DropRepeated(m_AthleticsPoints);
    AddThroughRegion();
}

void MapRegions::AddThroughRegion()
{
    const auto* rows = ThroughRegionConfig::Instance().Get(m_Map.MapName);
    if (!rows)
        return;
    const int32_t width = m_Map.GetLogicWidth(), height = m_Map.GetLogicHeight();
    for (const RegionInfoDB* row : *rows) {
        const std::optional<SpecialRegion> region = ShapeOf(*row, std::min(width - 1, int32_t(row->left + row->width)),
                                                            std::min(height - 1, int32_t(row->top + row->height)));
        if (!region)
            continue;
        for (int32_t y = 0; y < height; ++y)
            for (int32_t x = 0; x < width; ++x)
                if (const Tile tile = m_Map.ToClient({x, y}); region->Contains(x, y) && !m_Map.IsTerrainForbid(tile))
                    m_Map.SetIngroForbidPro(tile, true);
    }
}

// ---- Questions

bool MapRegions::InSafeZone(int32_t x, int32_t y, bool proper) const
{
    return AnyContains(m_SafeRegionRect, x, y, proper);
}

bool MapRegions::InAthleticsZone(int32_t x, int32_t y) const
{
    return AnyContains(m_AthleticsRegion, x, y);
}

bool MapRegions::IsIn(const RegionTable& areas, std::string_view map, int32_t x, int32_t y)
{
    return AnyContains(ShapesOf(areas.Get(map)), x, y);
}

bool MapRegions::InStallRegion(std::string_view map, int32_t x, int32_t y)
{
    return IsIn(StallRegionConfig::Instance(), map, x, y);
}

bool MapRegions::IsInDigRegion(int32_t x, int32_t y) const
{
    return IsIn(DigRegionConfig::Instance(), m_Map.MapName, x, y);
}

// ---- Outlines

void MapRegions::AddPoint(RDPoint point, uint32_t magic, std::vector<RegionPointData>& points, glm::vec2 offset) const
{
    if (!m_Map.IsTerrainForbid(m_Map.ToClient({point.x, point.y})))
        points.push_back({point, magic, offset});
}

void MapRegions::AddOutline(const SpecialRegion& region, uint32_t magic, std::vector<RegionPointData>& points) const
{
    std::visit([&](const auto& shape) { AddOutline(shape, magic, points); }, region.shape);
}

void MapRegions::AddOutline(const Square& square, uint32_t magic, std::vector<RegionPointData>& points) const
{
    const int32_t height = square.bottom - square.top, width = square.right - square.left;
    for (int32_t i = 0; i <= height; ++i)
        if (height <= kSpacing || i % kSpacing == 0) {
            AddPoint({square.left, square.top + i}, magic, points);
            AddPoint({square.right, square.top + i}, magic, points);
        }
    for (int32_t i = 1; i < width; ++i)
        if (width <= kSpacing || i % kSpacing == 0) {
            AddPoint({square.left + i, square.top}, magic, points);
            AddPoint({square.left + i, square.bottom}, magic, points);
        }
}

void MapRegions::AddOutline(const Diamond& diamond, uint32_t magic, std::vector<RegionPointData>& points) const
{
    constexpr int32_t kSmallHeight = 10; // marked on every row
    const int32_t height = diamond.bottom.y - diamond.top.y, half = height / 2;
    for (int32_t i = 0; i <= height; ++i)
        if (i % kSpacing == 0 || height <= kSmallHeight) {
            const int32_t reach = half - std::abs(i - half);
            AddPoint({diamond.top.x + reach, diamond.top.y + i}, magic, points);
            if (i > 0 && i < height)
                AddPoint({diamond.top.x - reach, diamond.top.y + i}, magic, points);
        }
}

// The tiles next to the curve, each moved onto it.
void MapRegions::AddOutline(const Oval& oval, uint32_t magic, std::vector<RegionPointData>& points) const
{
    const float tileSize = m_Map.Data() ? m_Map.Data()->m_TileSize : 1;
    std::vector<RegionPointData> found;
    for (int32_t x = oval.center.x - oval.a; x <= oval.center.x + oval.a; ++x) {
        double low = 0, high = 0;
        oval.IntersectVertical(x, low, high);
        const auto scan = [&](int32_t direction, double edge) {
            for (int32_t y = oval.center.y - direction * oval.b; y != oval.center.y + direction; y += direction)
                if (oval.Contains(x, y, false)) {
                    AddPoint({x, y}, magic, found, {0, -float(edge - y) * tileSize});
                    return;
                }
        };
        scan(1, low);
        scan(-1, high);
    }
    for (int32_t y = oval.center.y - oval.b; y <= oval.center.y + oval.b; ++y) {
        double low = 0, high = 0;
        oval.IntersectHorizontal(y, low, high);
        const auto scan = [&](int32_t direction, double edge) {
            for (int32_t x = oval.center.x - direction * oval.a; x != oval.center.x + direction; x += direction)
                if (oval.Contains(x, y, false)) {
                    AddPoint({x, y}, magic, found, {float(edge - x) * tileSize, 0});
                    return;
                }
        };
        scan(1, low);
        scan(-1, high);
    }
    for (const RegionPointData& point : found)
        if (std::ranges::none_of(points, [&](const RegionPointData& other) {
                return other.Point == point.Point && other.PixelOffset == point.PixelOffset;
            }))
            points.push_back(point);
}

// ---- Touching safe zones show one outline

void MapRegions::MergeSafeRegionPoint()
{
    std::erase_if(m_SafePoint, [&](const RegionPointData& point) {
        const auto [x, y] = point.Point;
        return InSafeZone(x, y, true) ||
               (InSafeZoneComEdge(x, y) && !InSafeZoneNode(x, y) && InSafeZoneComEdgeSide(x, y));
    });
}

// Whether two regions of one kind share an edge there.
bool MapRegions::InSafeZoneComEdge(int32_t x, int32_t y) const
{
    int squares = 0, diamonds = 0, ovals = 0;
    for (const SpecialRegion& region : m_SafeRegionRect)
        if (const auto* square = std::get_if<Square>(&region.shape))
            squares += square->IsPointAtBoundaryAndGetType(x, y);
        else if (const auto* diamond = std::get_if<Diamond>(&region.shape))
            diamonds += diamond->IsPointAtBoundaryAndGetType(x, y);
        else
            ovals += std::get<Oval>(region.shape).IsPointAtBoundary(x, y);
    return std::abs(squares) > 1 || std::abs(diamonds) > 1 || ovals > 1;
}

bool MapRegions::InSafeZoneNode(int32_t x, int32_t y) const
{
    return std::ranges::any_of(m_SafeRegionRect,
                               [&](const SpecialRegion& region) { return region.IsPointAtVertex(x, y); });
}

// Whether both sides of the edge are inside.
bool MapRegions::InSafeZoneComEdgeSide(int32_t x, int32_t y) const
{
    const auto inside = [&](RDPoint a, RDPoint b) { return InSafeZone(a.x, a.y, true) && InSafeZone(b.x, b.y, true); };
    for (const SpecialRegion& region : m_SafeRegionRect) {
        int edge = 0;
        if (const auto* square = std::get_if<Square>(&region.shape))
            edge = square->IsPointAtBoundaryAndGetType(x, y);
        else if (const auto* diamond = std::get_if<Diamond>(&region.shape))
            edge = diamond->IsPointAtBoundary(x, y);
        else if (region.Contains(x, y, true))
            return true;
        if (edge == 1)
            return inside({x - 1, y}, {x + 1, y});
        if (edge == -1)
            return inside({x, y - 1}, {x, y + 1});
    }
    return false;
}

// ---- Effects

void MapRegions::AddEffect()
{
    for (std::vector<RegionPointData>* points : {&m_SafePoint, &m_AthleticsPoints})
        for (RegionPointData& point : *points) {
            const glm::vec3 place = m_Map.TileToWorld(m_Map.ToClient({point.Point.x, point.Point.y}));
            point.Effect =
                PlaceEffect(point.MagicID, place + glm::vec3(point.PixelOffset.x, 0, point.PixelOffset.y), 0);
        }
    AddJumpPointEffect();
}

void MapRegions::AddJumpPointEffect()
{
    for (const uint64_t effect : m_JumpPointMagicList)
        DestroyEffect(effect);
    m_JumpPointMagicList.clear();
    for (const JumpDB* jump : JumpConfig::Instance().Data()) {
        if (jump->from_map != m_Map.MapName || jump->ShowEffect != 1)
            continue;
        const Tile tile = m_Map.ToClient({int32_t(jump->from_left) + int32_t(jump->from_width) / 2,
                                          int32_t(jump->from_top) + int32_t(jump->from_height) / 2});
        // The last digit of the picture's number turns it, in eighths.
        const uint32_t magic = jump->jump_pic ? jump->jump_pic / 10 * 10 : kJumpMagic;
        if (const uint64_t effect = PlaceEffect(magic, m_Map.TileToWorld(tile), float(jump->jump_pic % 10 * 45)))
            m_JumpPointMagicList.push_back(effect);
    }
}

void MapRegions::SetEffectsActive(bool active)
{
    for (const std::vector<RegionPointData>* points : {&m_SafePoint, &m_AthleticsPoints})
        for (const RegionPointData& point : *points)
            if (point.Effect != 0)
                SetEffectActive(point.Effect, active);
}

void MapRegions::ShowNear(Tile player)
{
    if (std::exchange(m_ShownAround, player) == player)
        return;
    for (const std::vector<RegionPointData>* points : {&m_SafePoint, &m_AthleticsPoints})
        for (const RegionPointData& point : *points)
            if (point.Effect != 0)
                SetEffectActive(point.Effect,
                                m_Map.ToClient({point.Point.x, point.Point.y}).Distance(player) < kShowDistance);
}

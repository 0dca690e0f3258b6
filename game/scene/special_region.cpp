/*
 * Decides whether grid points lie inside, on the edge or on a corner of an area. Diamond and Oval
 * boil a point down to one weight, and comparing it with a fixed limit answers both inside and
 * boundary. SpecialRegion holds one shape at a time and passes questions on to it; its setters for
 * diamonds and ovals keep the old shape when the numbers don't fit. CRegion stands apart: a plain
 * 16-bit rectangle that can be cut into pieces.
 */
#include "game/scene/special_region.h"

#include <algorithm>
#include <cmath>
#include <limits>

// ---- Square

bool Square::Contains(int32_t x, int32_t y, bool proper) const
{
    // A square less than two tiles wide or high has no proper inside: between 0 and 1 lies no
    // whole number.
    if (proper)
        return left < x && x < right && top < y && y < bottom;
    return left <= x && x <= right && top <= y && y <= bottom;
}

bool Square::IsPointAtBoundary(int32_t x, int32_t y) const
{
    return IsPointAtBoundaryAndGetType(x, y) != 0;
}

bool Square::IsPointAtVertex(int32_t x, int32_t y) const
{
    return (x == left || x == right) && (y == top || y == bottom);
}

int Square::IsPointAtBoundaryAndGetType(int32_t x, int32_t y) const
{
    if (!Contains(x, y, false))
        return 0;
    // Vertical edges are tested first, which is why corners give 1. In {0, 0, 4, 3}, (4, 3) gives
    // 1 and (2, 3) gives -1.
    if (x == left || x == right)
        return 1;
    return y == top || y == bottom ? -1 : 0;
}

// ---- Diamond

// Up to the radius squared inside, exactly that on the boundary.
int64_t Diamond::Weight(int32_t x, int32_t y) const
{
    // The radius times the steps from the centre, in 64 bits because the products outgrow 32. With
    // top (10, 0) and radius 4 the limit is 16: (12, 5) weighs 8 + 4 = 12 and is inside, (12, 6)
    // weighs 16 and is on the boundary.
    const int64_t r = Radius();
    return std::abs(r * (int64_t(x) - top.x)) + std::abs(r * (int64_t(y) - top.y - r));
}

bool Diamond::Contains(int32_t x, int32_t y, bool proper) const
{
    const int64_t limit = int64_t(Radius()) * Radius();
    return proper ? Weight(x, y) < limit : Weight(x, y) <= limit;
}

bool Diamond::IsPointAtBoundary(int32_t x, int32_t y) const
{
    return Weight(x, y) == int64_t(Radius()) * Radius();
}

bool Diamond::IsPointAtVertex(int32_t x, int32_t y) const
{
    const int32_t r = Radius();
    const RDPoint point{x, y},
        vertices[] = {top, {top.x, top.y + 2 * r}, {top.x - r, top.y + r}, {top.x + r, top.y + r}};
    return std::ranges::find(vertices, point) != std::end(vertices);
}

int Diamond::IsPointAtBoundaryAndGetType(int32_t x, int32_t y) const
{
    if (!IsPointAtBoundary(x, y))
        return 0;
    // Negative where exactly one offset from the centre is negative: upper right or lower left. At
    // a vertex one offset is 0, hence 1.
    return (int64_t(x) - top.x) * (int64_t(y) - top.y - Radius()) < 0 ? -1 : 1;
}

// ---- Oval

double Oval::Weight(int32_t x, int32_t y) const
{
    // 1 on the curve, less inside. Neither half may be 0, as both are divisors.
    const double dx = double(x) - center.x, dy = double(y) - center.y;
    return dx * dx / (double(a) * a) + dy * dy / (double(b) * b);
}

bool Oval::Contains(int32_t x, int32_t y, bool proper) const
{
    return proper ? Weight(x, y) < 1 : Weight(x, y) <= 1;
}

bool Oval::IsPointAtBoundary(int32_t x, int32_t y) const
{
    // The tolerance is so tiny that this amounts to exactly 1. Grid points beside the curve don't
    // count.
    return std::abs(Weight(x, y) - 1) <= std::numeric_limits<double>::denorm_min();
}

namespace {

// One axis is cut at `at`, the other gets the two crossings. With halves 5 and 10 around 0, a cut
// at 3 gives sqrt(1 - 9/25) = 0.8 and so -8 and 8. A tangent gives the same value twice; a miss
// leaves low and high untouched.
bool Intersect(int32_t at, int32_t centre, int32_t half, int32_t otherCentre, int32_t otherHalf, double& low,
               double& high)
{
    const double offset = double(at) - centre;
    if (std::abs(offset) > half)
        return false;
    const double reach = otherHalf * std::sqrt(1 - offset * offset / (double(half) * half));
    low = otherCentre - reach;
    high = otherCentre + reach;
    return true;
}

} // namespace

bool Oval::IntersectVertical(int32_t x, double& y1, double& y2) const
{
    return Intersect(x, center.x, a, center.y, b, y1, y2);
}

bool Oval::IntersectHorizontal(int32_t y, double& x1, double& x2) const
{
    return Intersect(y, center.y, b, center.x, a, x1, x2);
}

// ---- Any of them

bool SpecialRegion::Contains(int32_t x, int32_t y, bool proper) const
{
    return std::visit([&](const auto& one) { return one.Contains(x, y, proper); }, shape);
}

bool SpecialRegion::IsPointAtBoundary(int32_t x, int32_t y) const
{
    return std::visit([&](const auto& one) { return one.IsPointAtBoundary(x, y); }, shape);
}

bool SpecialRegion::IsPointAtVertex(int32_t x, int32_t y) const
{
    if (const auto* oval = std::get_if<Oval>(&shape))
        return oval->IsPointAtBoundary(x, y);
    if (const auto* diamond = std::get_if<Diamond>(&shape))
        return diamond->IsPointAtVertex(x, y);
    return std::get<Square>(shape).IsPointAtVertex(x, y);
}

void SpecialRegion::SetDiamondRegion(int32_t left, int32_t top, int32_t top2)
{
    const auto [upper, lower] = std::minmax(top, top2);
    const int64_t height = int64_t(lower) - upper;
    // An odd height would put the lower vertex off the grid of halves: 5 gives radius 2 and ends
    // at 4. With height 0 every point would weigh 0 and equal the limit.
    if (height > 0 && height % 2 == 0)
        shape = Diamond{{left, upper}, {left, lower}};
}

void SpecialRegion::SetOvalRegion(int32_t x, int32_t y, int32_t a, int32_t b)
{
    if (a != 0 && b != 0)
        shape = Oval{{x, y}, a, b};
}

void SpecialRegion::SetRegion(int32_t left, int32_t top, int32_t right, int32_t bottom, int32_t left2, int32_t top2)
{
    // left2 serves only as a sign here; the diamond takes left, top and top2, and ignores right
    // and bottom.
    if (left2 != 0 || top2 != 0)
        SetDiamondRegion(left, top, top2);
    else
        SetSquareRegion(left, top, right, bottom);
}

// ---- CRegion

CRegion::CRegion(SMapPoint centre, uint16_t radiusX, uint16_t radiusY)
    : m_wMinX(radiusX < centre.x ? uint16_t(centre.x - radiusX) : 0), m_wMaxX(uint16_t(centre.x + radiusX)),
      m_wMinY(radiusY < centre.y ? uint16_t(centre.y - radiusY) : 0), m_wMaxY(uint16_t(centre.y + radiusY))
{
}

CRegion::CRegion(uint16_t minX, uint16_t minY, uint16_t maxX, uint16_t maxY)
    : m_wMinX(minX), m_wMaxX(maxX), m_wMinY(minY), m_wMaxY(maxY)
{
}

bool CRegion::IsInRegion(SMapPoint point) const
{
    return m_wMinX <= point.x && point.x <= m_wMaxX && m_wMinY <= point.y && point.y <= m_wMaxY;
}

std::vector<CRegion> CRegion::GetExRegions(const CRegion& without) const
{
    // Left and right strips take the full height, above and below just the width of the hole, so
    // no point is in two pieces. 0..9 squared without 3..5 squared gives 30 + 40 + 9 + 12 = 91
    // points. Each comparison also keeps its -1 or +1 from wrapping.
    std::vector<CRegion> rest;
    if (m_wMinX < without.m_wMinX)
        rest.emplace_back(m_wMinX, m_wMinY, uint16_t(without.m_wMinX - 1), m_wMaxY);
    if (m_wMaxX > without.m_wMaxX)
        rest.emplace_back(uint16_t(without.m_wMaxX + 1), m_wMinY, m_wMaxX, m_wMaxY);
    if (m_wMinY < without.m_wMinY)
        rest.emplace_back(without.m_wMinX, m_wMinY, without.m_wMaxX, uint16_t(without.m_wMinY - 1));
    if (m_wMaxY > without.m_wMaxY)
        rest.emplace_back(without.m_wMinX, uint16_t(without.m_wMaxY + 1), without.m_wMaxX, m_wMaxY);
    return rest;
}

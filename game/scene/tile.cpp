/*
 * Measures and walks the tile grid and translates between directions, offsets and angles.
 * Distances follow the longer axis, and moves towards a goal scale the shorter axis along with it.
 * The direction lookups share one table in the order of eDirection8, whose last row answers for
 * whatever is no direction. Server directions are worked out apart, since y grows downwards there.
 */
#include "game/scene/tile.h"

#include <algorithm>
#include <cmath>

int32_t Tile::Distance(Tile to) const
{
    return std::max(std::abs(to.x - x), std::abs(to.z - z));
}

float Tile::Length() const
{
    return std::sqrt(float(LengthSq()));
}

Tile Tile::GetTileInDistance(Tile to, int32_t distance) const
{
    if (Distance(to) <= distance)
        return to;
    // The longer axis takes the full distance, the other its share: from (0, 0) to (10, 4) with 5
    // gives (5, 2). Step and whole have the same sign, so the share keeps that of its part. Halves
    // round to even by default: 2.5 becomes 2.
    const Tile way = to - *this;
    const auto share = [](int32_t part, int32_t step, int32_t whole) {
        return int32_t(std::nearbyint(float(part) * float(step) / float(whole)));
    };
    if (std::abs(way.x) < std::abs(way.z)) {
        const int32_t step = way.z > 0 ? distance : -distance;
        return {x + share(way.x, step, way.z), z + step};
    }
    const int32_t step = way.x > 0 ? distance : -distance;
    return {x + step, z + share(way.z, step, way.x)};
}

glm::vec3 GetPosInDistance(const glm::vec3& from, const glm::vec3& to, int32_t distance)
{
    // Compares whole tiles, with fractions cut off, but the point returned below is not rounded.
    if (Tile{int32_t(from.x), int32_t(from.z)}.Distance(to) <= distance)
        return to;
    const float dx = to.x - from.x, dz = to.z - from.z;
    const float sx = float(dx > 0 ? distance : -distance), sz = float(dz > 0 ? distance : -distance);
    if (std::abs(dx) >= std::abs(dz))
        return {from.x + sx, to.y, from.z + dz * sx / dx};
    return {from.x + dx * sz / dz, to.y, from.z + sz};
}

namespace {

using enum eDirection8;

struct DirectionFacts {
    Tile offset;
    eDirection8 opposite;
    float angle;
    glm::vec2 point;
};

constexpr DirectionFacts kFacts[] = {
    {{0, 1}, Down, 0, {0.5f, 1}},     {{1, 1}, LeftDown, 45, {1, 1}},    {{1, 0}, Left, 90, {1, 0.5f}},
    {{1, -1}, LeftUp, 135, {1, 0}},   {{0, -1}, Up, 180, {0.5f, 0}},     {{-1, -1}, RightUp, 225, {0, 0}},
    {{-1, 0}, Right, 270, {0, 0.5f}}, {{-1, 1}, RightDown, 315, {0, 1}}, {{0, 0}, Max, 0, {0, 0}},
};

const DirectionFacts& FactsOf(eDirection8 direction)
{
    // As unsigned, negative values become huge and end at Max too.
    return kFacts[std::min(uint32_t(direction), uint32_t(Max))];
}

// Sectors of 45 degrees, the first from 0.
eDirection8 Sector(float angle)
{
    constexpr eDirection8 kSectors[] = {Right, RightUp, Up, LeftUp, Left, LeftDown, Down, RightDown};
    // Adding 360 to a tiny negative angle can round to 360 itself; that still belongs to the last
    // sector, RightDown.
    return angle >= 0 && angle < 360 ? kSectors[int(angle / 45)] : RightDown;
}

} // namespace

bool Direction8::IsDiagonal(eDirection8 direction)
{
    return uint32_t(direction) >= uint32_t(Max) || int(direction) % 2 == 1;
}

eDirection8 Direction8::GetOppositeDirection(eDirection8 direction)
{
    return FactsOf(direction).opposite;
}

Tile Direction8::GetDirectionOffset(eDirection8 direction)
{
    return FactsOf(direction).offset;
}

float Direction8::GetAngleByDirection(eDirection8 direction)
{
    return FactsOf(direction).angle;
}

glm::vec2 Direction8::GetPointByDirection(eDirection8 direction)
{
    return FactsOf(direction).point;
}

eDirection8 Direction8::GetDirectionByOffset(float x, float z)
{
    constexpr float kFlat = 0.41421356f; // half of a sector above an axis
    const float wide = std::abs(x), high = std::abs(z);
    // (5, 2) is Right, as 2 < 2.07, but (5, 3) is RightUp. No offset at all also counts as Right.
    if (high < wide * kFlat || (wide == 0 && high == 0))
        return x < 0 ? Left : Right;
    if (wide < high * kFlat)
        return z < 0 ? Down : Up;
    return x < 0 ? z < 0 ? LeftDown : LeftUp : z < 0 ? RightDown : RightUp;
}

eDirection8 Direction8::GetDirectionByAngle(float angle)
{
    angle = std::fmod(angle, 360.f);
    return Sector(angle < 0 ? angle + 360 : angle);
}

uint8_t Direction8::GetServerDirection(ServerTile from, ServerTile to)
{
    const int64_t dx = int64_t(to.x) - from.x, dy = int64_t(to.y) - from.y;
    const eDirection8 vertical = dy > 0 ? Down : Up, horizontal = dx < 0 ? Left : Right;
    // Straight when one axis is more than about 2.45 times the other: (2, 5) gives 24 < 25 and so
    // Down, (2, 4) is RightDown. The same tile twice gives Up.
    if (dx == 0 || 6 * dx * dx < dy * dy)
        return uint8_t(vertical);
    if (dy == 0 || 6 * dy * dy < dx * dx)
        return uint8_t(horizontal);
    if (dx < 0)
        return uint8_t(dy > 0 ? LeftDown : LeftUp);
    return uint8_t(dy > 0 ? RightDown : RightUp);
}

const DirOffset DirOffset::DirOffsetData[8] = {{0, -1}, {1, -1}, {1, 0}, {1, 1}, {0, 1}, {-1, 1}, {-1, 0}, {-1, -1}};

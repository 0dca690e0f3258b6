// Areas of a map: squares, diamonds and ovals on the tile grid, in the tables' coordinates (ServerTile).
#pragma once

#include "game/gui/gui_types.h"
#include "game/scene/tile.h"

#include <cstdint>
#include <variant>
#include <vector>

// In all shapes `proper` leaves the boundary out.
struct Square {
    int32_t left = 0, top = 0, right = 0, bottom = 0; // all inside

    bool Contains(int32_t x, int32_t y, bool proper) const;
    bool IsPointAtBoundary(int32_t x, int32_t y) const;
    bool IsPointAtVertex(int32_t x, int32_t y) const;
    // 1 on a vertical edge and its ends, -1 on a horizontal one, 0 elsewhere.
    int IsPointAtBoundaryAndGetType(int32_t x, int32_t y) const;
    friend bool operator==(const Square&, const Square&) = default;
};

// A square on its tip. The lower vertex lies under the upper one.
struct Diamond {
    RDPoint top, bottom;

    int32_t Radius() const { return (bottom.y - top.y) / 2; }
    bool Contains(int32_t x, int32_t y, bool proper) const;
    bool IsPointAtBoundary(int32_t x, int32_t y) const;
    bool IsPointAtVertex(int32_t x, int32_t y) const;
    // -1 on the upper right and lower left edges, 1 on the others and the vertices, 0 elsewhere.
    int IsPointAtBoundaryAndGetType(int32_t x, int32_t y) const;
    friend bool operator==(const Diamond&, const Diamond&) = default;

private:
    int64_t Weight(int32_t x, int32_t y) const;
};

struct Oval {
    RDPoint center;
    int32_t a = 0, b = 0; // half of the width and of the height

    bool Contains(int32_t x, int32_t y, bool proper) const;
    bool IsPointAtBoundary(int32_t x, int32_t y) const;
    // Where the line through x (or y) cuts the curve; false when it doesn't.
    bool IntersectVertical(int32_t x, double& y1, double& y2) const;
    bool IntersectHorizontal(int32_t y, double& x1, double& x2) const;
    friend bool operator==(const Oval&, const Oval&) = default;

private:
    double Weight(int32_t x, int32_t y) const;
};

class SpecialRegion {
public:
    std::variant<Square, Diamond, Oval> shape; // a new one is the tile at (0, 0)

    bool Contains(int32_t x, int32_t y, bool proper = false) const;
    bool IsPointAtBoundary(int32_t x, int32_t y) const;
    bool IsPointAtVertex(int32_t x, int32_t y) const; // of an oval: its boundary

    void SetSquareRegion(int32_t left, int32_t top, int32_t right, int32_t bottom)
    {
        shape = Square{left, top, right, bottom};
    }
    // Unchanged when there is no such diamond or oval.
    void SetDiamondRegion(int32_t left, int32_t top, int32_t top2);
    void SetOvalRegion(int32_t x, int32_t y, int32_t a, int32_t b);
    // A diamond when it has a second point.
    void SetRegion(int32_t left, int32_t top, int32_t right, int32_t bottom, int32_t left2, int32_t top2);

    friend bool operator==(const SpecialRegion&, const SpecialRegion&) = default;
};

// A rectangle of 16-bit points, as skills aim with it. Bounds are inside.
class CRegion {
public:
    uint16_t m_wMinX = 0xfffe, m_wMaxX = 0xffff, m_wMinY = 0xfffe, m_wMaxY = 0xffff;

    CRegion() = default;
    CRegion(SMapPoint centre, uint16_t radiusX, uint16_t radiusY);
    CRegion(uint16_t minX, uint16_t minY, uint16_t maxX, uint16_t maxY);

    bool IsEmpty() const { return m_wMaxX < m_wMinX || m_wMaxY < m_wMinY; }
    bool IsInRegion(SMapPoint point) const;
    int32_t GetSize() const { return (m_wMaxX - m_wMinX + 1) * (m_wMaxY - m_wMinY + 1); }
    // What is left of this rectangle without one that lies in it: left, right, above, below.
    std::vector<CRegion> GetExRegions(const CRegion& without) const;
    friend bool operator==(const CRegion&, const CRegion&) = default;
};

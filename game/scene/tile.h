// The grid that the world is made of, and its eight directions. Two frames are in use, each with a type of its own:
//
//     Tile        the client's: x and z grow with the world's axes. Roles, paths and the logic grid.
//     ServerTile  the servers' and the tables': the same x, but y counts the rows from the map's top.
//
// Map::ToServer and Map::ToClient turn one into the other.
#pragma once

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

#include <cstdint>
#include <functional>

struct ServerTile {
    int32_t x = 0, y = 0;
    friend bool operator==(const ServerTile&, const ServerTile&) = default;
};

struct Tile {
    int32_t x = 0, z = 0;

    static const Tile zero;
    static const Tile invalid; // the answer of every search that finds none

    // In steps: a diagonal one counts as one.
    int32_t Distance(Tile to) const;
    int32_t Distance(const glm::vec3& inTiles) const { return Distance({int32_t(inTiles.x), int32_t(inTiles.z)}); }
    uint32_t LengthSq() const { return uint32_t(x) * uint32_t(x) + uint32_t(z) * uint32_t(z); }
    float Length() const;
    // On the way to `to`, at most so many steps away.
    Tile GetTileInDistance(Tile to, int32_t distance) const;

    friend Tile operator+(Tile a, Tile b) { return {a.x + b.x, a.z + b.z}; }
    friend Tile operator-(Tile a, Tile b) { return {a.x - b.x, a.z - b.z}; }
    friend bool operator==(const Tile&, const Tile&) = default;
};

inline constexpr Tile Tile::zero{0, 0};
inline constexpr Tile Tile::invalid{-1, -1};

template <>
struct std::hash<Tile> {
    size_t operator()(Tile tile) const { return size_t(uint32_t(tile.x)) << 32 | uint32_t(tile.z); }
};

// The same for a place that is given in tiles; y stays.
glm::vec3 GetPosInDistance(const glm::vec3& from, const glm::vec3& to, int32_t distance);

// Clockwise from +z. The servers use the same numbers.
enum class eDirection8 : int32_t { Up, RightUp, Right, RightDown, Down, LeftDown, Left, LeftUp, Max };

// Whatever is no direction counts as Max, which leads nowhere.
class Direction8 {
public:
    static bool IsDiagonal(eDirection8 direction);
    static eDirection8 GetOppositeDirection(eDirection8 direction);
    static Tile GetDirectionOffset(eDirection8 direction);
    static float GetAngleByDirection(eDirection8 direction);     // degrees, clockwise from Up
    static glm::vec2 GetPointByDirection(eDirection8 direction); // on the edge of a tile of size 1

    static eDirection8 GetDirectionByOffset(Tile offset)
    {
        return GetDirectionByOffset(float(offset.x), float(offset.z));
    }
    static eDirection8 GetDirectionByOffset(float x, float z);
    static eDirection8 GetDirectionByAngle(float angle); // degrees, counterclockwise from Right
    // Straight directions win where one axis is far longer than the other.
    static uint8_t GetServerDirection(ServerTile from, ServerTile to);
};

// Steps on the screen, where y grows downwards, by the servers' directions.
struct DirOffset {
    int32_t XOffset, YOffset;
    static const DirOffset DirOffsetData[8];
};

// A point of the old 16-bit regions; 0xffff in either field is none.
struct SMapPoint {
    uint16_t x = 0, y = 0;

    bool IsValid() const { return x != 0xffff && y != 0xffff; }
    void Plus(SMapPoint by) { x = uint16_t(x + by.x), y = uint16_t(y + by.y); }
    void Minus(SMapPoint by) { x = uint16_t(x - by.x), y = uint16_t(y - by.y); }
    friend auto operator<=>(const SMapPoint&, const SMapPoint&) = default;
};

// The special areas of the current map: where it is safe, where one fights, comes back to life or walks through others;
// and the effects that mark their outlines and the ways to other maps. All places are the servers' tiles.
#pragma once

#include "game/base/door.h"
#include "game/scene/special_region.h"

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

class Map;
class RegionTable;
struct RegionInfoDB;

struct RegionPointData {
    RDPoint Point;
    uint32_t MagicID = 0;     // which effect belongs there
    glm::vec2 PixelOffset{0}; // from the middle of the tile, in the world's units
    uint64_t Effect = 0;      // the one that stands there
};

class MapRegions {
public:
    explicit MapRegions(Map& map) : m_Map(map) {}

    // What the effects' room does for the outlines. The numbers are the effects' own; 0 is none.
    static inline Door<uint64_t(uint32_t magic, const glm::vec3& position, float turn)> PlaceEffect{
        "effects on the ground"};
    static inline Door<void(uint64_t effect)> DestroyEffect{"removing effects from the ground"};
    static inline Door<void(uint64_t effect, bool active)> SetEffectActive{"hiding effects on the ground"};

    // On each entry: the old ones go before the map is loaded, the new ones come after.
    void Clear();
    void Build();
    // Once the scene is there.
    void AddEffect();

    bool InSafeZone(int32_t x, int32_t y, bool proper = false) const;
    bool InAthleticsZone(int32_t x, int32_t y) const;
    static bool InStallRegion(std::string_view map, int32_t x, int32_t y);
    // The same for the areas of any kind, also of a map that isn't there.
    static bool IsIn(const RegionTable& areas, std::string_view map, int32_t x, int32_t y);
    bool IsInDigRegion(int32_t x, int32_t y) const;
    const std::vector<SpecialRegion>& ReliveRegions() const { return m_ReliveRegionRect; }
    void SetCurReliveRegion(std::optional<SpecialRegion> region) { m_CurReliveRegion = region; }
    const std::optional<SpecialRegion>& GetCurReliveRegion() const { return m_CurReliveRegion; }

    void SetEffectsActive(bool active);
    // Once a frame: with each of the player's steps only the outlines near him stay.
    void ShowNear(Tile player);

    const std::vector<RegionPointData>& SafePoints() const { return m_SafePoint; }
    const std::vector<RegionPointData>& AthleticsPoints() const { return m_AthleticsPoints; }
    bool m_MergeSafeZone = true;

private:
    void AddThroughRegion();
    void AddJumpPointEffect();
    void AddOutline(const SpecialRegion& region, uint32_t magic, std::vector<RegionPointData>& points) const;
    void AddOutline(const Square& square, uint32_t magic, std::vector<RegionPointData>& points) const;
    void AddOutline(const Diamond& diamond, uint32_t magic, std::vector<RegionPointData>& points) const;
    void AddOutline(const Oval& oval, uint32_t magic, std::vector<RegionPointData>& points) const;
    void AddPoint(RDPoint point, uint32_t magic, std::vector<RegionPointData>& points, glm::vec2 offset = {0, 0}) const;
    void MergeSafeRegionPoint();
    bool InSafeZoneComEdge(int32_t x, int32_t y) const;
    bool InSafeZoneNode(int32_t x, int32_t y) const;
    bool InSafeZoneComEdgeSide(int32_t x, int32_t y) const;

    Map& m_Map;
    std::vector<SpecialRegion> m_SafeRegionRect, m_ReliveRegionRect, m_AthleticsRegion;
    std::vector<RegionPointData> m_SafePoint, m_AthleticsPoints;
    std::optional<SpecialRegion> m_CurReliveRegion;
    std::vector<uint64_t> m_JumpPointMagicList;
    Tile m_ShownAround = Tile::invalid;
};

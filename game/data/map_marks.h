// What the big map draws: every region and every person that stands on a map, made from the tables after each load.
#pragma once

#include "game/base/singleton.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

enum region_type : int32_t;
struct JumpDB;
struct NpcGenDB;
struct RegionInfoDB;

struct MapRegion {
    region_type type{};
    std::string keyname; // its map; of a jump the map where it begins
    const RegionInfoDB* region = nullptr;
    const JumpDB* jump = nullptr; // of a jump only
    bool bSelected = false;
};

class RegionDataMgr : public Singleton<RegionDataMgr> {
public:
    void Load();
    // In the order of the files; of two equal ones the first.
    const std::vector<MapRegion>& GetRegions() const { return m_Regions; }

private:
    friend class Singleton<RegionDataMgr>;
    RegionDataMgr() = default;
    std::vector<MapRegion> m_Regions;
};

class MonsterNPCDataMgr : public Singleton<MonsterNPCDataMgr> {
public:
    void Load();
    // One for each tile.
    const std::vector<const NpcGenDB*>& GetMonsNPCAreas() const { return m_MonsNPCAreas; }
    // Where someone stands on that map; none when he is elsewhere.
    const NpcGenDB* GetMonsNPCArea(std::string_view keyName, std::string_view map) const;

private:
    friend class Singleton<MonsterNPCDataMgr>;
    MonsterNPCDataMgr() = default;
    std::vector<const NpcGenDB*> m_MonsNPCAreas;
};

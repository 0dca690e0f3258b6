// The pack that maps are read from, made of maps that tests and benchmarks invent.
//
//     MapPack pack;
//     pack.Add("town", data);
//     pack.Install();
//     KnowMap(1, "town", "town");
#pragma once

#include "common/archive.h"
#include "common/file.h"
#include "game/data/map_tables.h"
#include "game/scene/map_data.h"
#include "game/util/files/path_utility.h"

#include <string>
#include <string_view>

class MapPack {
public:
    void Add(std::string_view name, std::string_view map, std::string_view logic)
    {
        m_files.Add(std::string(name) + ".map", map);
        m_files.Add(std::string(name) + ".logic", logic);
    }
    void Add(std::string_view name, const MapData& data) { Add(name, data.Bytes(), data.m_LogicData.Bytes()); }
    bool Install() { return common::ReplaceFile(PathUtility::GetResource3DPath("Map.dz"), m_files.Finish()); }

private:
    common::ZipWriter m_files;
};

// Its row in the table of maps.
inline MapDB& KnowMap(uint16_t id, const char* key, const char* logic)
{
    MapDB row;
    row.Id = id;
    row.KeyName = key;
    row.Logic = logic;
    row.Name = key;
    MapDBMgr::Instance().Add(id, row);
    return *MapDBMgr::Instance().Get(id);
}

// Where far ways go along. The grid is the servers', the points are the client's.
inline void AddNavigationPoints(MapData& data)
{
    MapLogicData client = data.m_LogicData;
    client.ReverseTileZ();
    data.m_GuildData.GenerateGuildPoints(client);
}

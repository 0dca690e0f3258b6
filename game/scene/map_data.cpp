#include "game/scene/map_data.h"

#include "common/archive.h"
#include "common/file.h"
#include "common/text.h"
#include "game/base/debug.h"
#include "game/util/dir_cfg.h"
#include "game/util/files/file_system.h"
#include "game/util/files/path_utility.h"
#include "game/util/values/binary.h"

#include "engine/assets/bundle.h"

#include <filesystem>
#include <stdexcept>

// ---- The logic grid

namespace {

constexpr uint32_t kMaterialShift = 28;
constexpr uint32_t kMaterialMask = 0xfu << kMaterialShift;
constexpr uint32_t kBlocked = eTilePropType::Forbid | eTilePropType::MagicForid;

} // namespace

void MapLogicData::Load(std::string_view bytes)
{
    BinaryReader reader(bytes);
    const auto tileX = reader.Read<int32_t>(), tileZ = reader.Read<int32_t>();
    const uint64_t count = uint64_t(uint32_t(tileX)) * uint32_t(tileZ);
    if (reader.Failed() || tileX < 0 || tileZ < 0 || count > reader.Left() / sizeof(uint32_t))
        throw std::runtime_error("the logic grid is cut short");
    MapLogicData read(tileX, tileZ);
    const std::string_view words = reader.Bytes(size_t(count) * sizeof(uint32_t));
    std::memcpy(read.m_Tiles.data(), words.data(), words.size());
    *this = std::move(read);
}

std::string MapLogicData::Bytes() const
{
    BinaryWriter writer;
    writer.Write(m_TileX);
    writer.Write(m_TileZ);
    writer.Bytes({reinterpret_cast<const char*>(m_Tiles.data()), m_Tiles.size() * sizeof(uint32_t)});
    return std::move(writer.bytes);
}

bool MapLogicData::Save(const std::string& path) const
{
    return common::ReplaceFile(path, Bytes());
}

bool MapLogicData::CheckXZError(int32_t tx, int32_t tz) const
{
    if (CheckXZ(tx, tz))
        return true;
    CDebug::LogError("tile ({0},{1}) is error!地图名:{2}", tx, tz, m_MapName);
    return false;
}

uint32_t* MapLogicData::Find(int32_t tx, int32_t tz)
{
    return CheckXZError(tx, tz) ? &m_Tiles[size_t(tx) + size_t(tz) * size_t(m_TileX)] : nullptr;
}

uint32_t MapLogicData::GetTileType(int32_t tx, int32_t tz) const
{
    return CheckXZError(tx, tz) ? At(tx, tz) : kBlocked;
}

eTileMaterial MapLogicData::GetTileMaterial(int32_t tx, int32_t tz) const
{
    return CheckXZError(tx, tz) ? eTileMaterial(At(tx, tz) >> kMaterialShift) : eTileMaterial::None;
}

void MapLogicData::SetTileType(int32_t tx, int32_t tz, uint32_t type)
{
    if (uint32_t* tile = Find(tx, tz))
        *tile = type + (*tile & kMaterialMask);
}

void MapLogicData::AddTileType(int32_t tx, int32_t tz, uint32_t type)
{
    if (uint32_t* tile = Find(tx, tz))
        *tile |= type;
}

void MapLogicData::DelTileType(int32_t tx, int32_t tz, uint32_t type)
{
    if (uint32_t* tile = Find(tx, tz))
        *tile &= ~type;
}

void MapLogicData::SetTileMaterial(int32_t tx, int32_t tz, eTileMaterial material)
{
    if (uint32_t* tile = Find(tx, tz))
        *tile = (*tile & ~kMaterialMask) | uint32_t(material) << kMaterialShift;
}

void MapLogicData::SetTileXZ(int32_t tx, int32_t tz, uint32_t defaultvalue)
{
    std::vector<uint32_t> tiles(size_t(tx) * size_t(tz), defaultvalue);
    for (int32_t z = 0; z < std::min(tz, m_TileZ); ++z)
        std::copy_n(m_Tiles.begin() + z * m_TileX, std::min(tx, m_TileX), tiles.begin() + z * tx);
    m_Tiles = std::move(tiles);
    m_TileX = tx;
    m_TileZ = tz;
}

void MapLogicData::ReverseTileZ()
{
    for (int32_t z = 0; z < m_TileZ / 2; ++z)
        std::swap_ranges(m_Tiles.begin() + z * m_TileX, m_Tiles.begin() + (z + 1) * m_TileX,
                         m_Tiles.begin() + (m_TileZ - 1 - z) * m_TileX);
}

void MapLogicData::CheckGridError(std::string_view mapname)
{
    const auto isOpen = [&](int32_t x, int32_t z) { return !IsForbid({x, z}); };
    for (int32_t z = 0; z < m_TileZ; ++z)
        for (int32_t x = 0; x < m_TileX; ++x) {
            bool isLonely = isOpen(x, z);
            for (int32_t direction = 0; isLonely && direction < 8; ++direction) {
                const Tile next = Tile{x, z} + Direction8::GetDirectionOffset(eDirection8(direction));
                isLonely = !isOpen(next.x, next.z);
            }
            if (!isLonely)
                continue;
            m_Tiles[size_t(x) + size_t(z) * size_t(m_TileX)] = eTilePropType::Forbid;
            CDebug::LogError("有漏刷逻辑格：{}({},{}),工具自动填充为阻挡点,请检查！", mapname, x, m_TileZ - 1 - z);
        }
}

// ---- Navigation points

const GuildPoint* MapGuildData::GetGuildPoint(Tile cell) const
{
    if (cell.x < 0 || cell.z < 0 || cell.x >= m_SizeX || cell.z >= m_SizeZ)
        return nullptr;
    const size_t index = size_t(cell.x) + size_t(cell.z) * size_t(m_SizeX);
    return index < m_GuildPoints.size() && m_GuildPoints[index] ? &*m_GuildPoints[index] : nullptr;
}

namespace {

void ReadGuildData(BinaryReader& reader, MapGuildData& data)
{
    data.m_SizeX = reader.Read<int32_t>();
    data.m_SizeZ = reader.Read<int32_t>();
    constexpr int32_t kLargest = 65536 / MapGuildData::GUILD_POINT_SIZE;
    if (data.m_SizeX < 0 || data.m_SizeZ < 0 || data.m_SizeX > kLargest || data.m_SizeZ > kLargest)
        return reader.Fail();
    data.m_GuildPoints.assign(size_t(data.m_SizeX) * size_t(data.m_SizeZ), std::nullopt);
    for (int32_t count = reader.Read<int32_t>(); count > 0 && !reader.Failed(); --count) {
        const auto index = reader.Read<int32_t>();
        GuildPoint point;
        point.m_Tile = {reader.Read<int32_t>(), reader.Read<int32_t>()};
        for (float& distance : point.m_LinkDistance)
            distance = reader.Read<float>();
        if (index < 0 || size_t(index) >= data.m_GuildPoints.size())
            return reader.Fail();
        data.m_GuildPoints[size_t(index)] = point;
    }
}

void WriteGuildData(BinaryWriter& writer, const MapGuildData& data)
{
    writer.Write(data.m_SizeX);
    writer.Write(data.m_SizeZ);
    writer.Write(
        int32_t(std::ranges::count_if(data.m_GuildPoints, [](const auto& point) { return point.has_value(); })));
    for (size_t i = 0; i < data.m_GuildPoints.size(); ++i) {
        if (!data.m_GuildPoints[i])
            continue;
        writer.Write(int32_t(i));
        writer.Write(data.m_GuildPoints[i]->m_Tile.x);
        writer.Write(data.m_GuildPoints[i]->m_Tile.z);
        for (const float distance : data.m_GuildPoints[i]->m_LinkDistance)
            writer.Write(distance);
    }
}

// ---- Streamed objects

template <int Length>
glm::vec<Length, float> ReadVector(BinaryReader& reader)
{
    glm::vec<Length, float> vector{0};
    for (int i = 0; i < Length; ++i)
        vector[i] = reader.Read<float>();
    return vector;
}

template <int Length>
void WriteVector(BinaryWriter& writer, const glm::vec<Length, float>& vector)
{
    for (int i = 0; i < Length; ++i)
        writer.Write(vector[i]);
}

std::vector<DynamicSceneObj> ReadObjects(BinaryReader& reader)
{
    std::vector<DynamicSceneObj> objects;
    for (int32_t count = reader.Read<int32_t>(); count > 0 && !reader.Failed(); --count) {
        DynamicSceneObj object;
        object.name = reader.Text();
        object.tile = {reader.Read<int32_t>(), reader.Read<int32_t>()};
        object.position = ReadVector<3>(reader);
        object.rotation = ReadVector<3>(reader);
        object.scale = ReadVector<3>(reader);
        object.prefab = reader.Text();
        for (int32_t maps = reader.Read<int32_t>(); maps > 0 && !reader.Failed(); --maps) {
            DynamicSceneObj::LightMap& map = object.lightMaps.emplace_back();
            map.name = reader.Text();
            map.index = reader.Read<int32_t>();
            map.offset = ReadVector<4>(reader);
        }
        objects.push_back(std::move(object));
    }
    return objects;
}

void WriteObjects(BinaryWriter& writer, const std::vector<DynamicSceneObj>& objects)
{
    writer.Write(int32_t(objects.size()));
    for (const DynamicSceneObj& object : objects) {
        writer.Text(object.name);
        writer.Write(object.tile.x);
        writer.Write(object.tile.z);
        WriteVector(writer, object.position);
        WriteVector(writer, object.rotation);
        WriteVector(writer, object.scale);
        writer.Text(object.prefab);
        writer.Write(int32_t(object.lightMaps.size()));
        for (const DynamicSceneObj::LightMap& map : object.lightMaps) {
            writer.Text(map.name);
            writer.Write(map.index);
            WriteVector(writer, map.offset);
        }
    }
}

// The ground's pieces lead the list, named by numbers a thousand apart for each further piece.
uint32_t CountTerrain(const std::vector<DynamicSceneObj>& objects)
{
    uint32_t count = 1;
    if (objects.empty())
        return count;
    const uint32_t base = common::WholeNumber<uint32_t>(objects[0].name).value_or(0);
    for (size_t i = 1; i < objects.size(); ++i) {
        const std::optional<uint32_t> number = common::WholeNumber<uint32_t>(objects[i].name);
        if (!number)
            break;
        count = std::min((*number - base) / 1000 + 1, uint32_t(objects.size()));
    }
    return count;
}

// ---- Sounds and heights

std::vector<MapSoundObj> ReadSounds(BinaryReader& reader)
{
    std::vector<MapSoundObj> sounds;
    for (int32_t count = reader.Read<int32_t>(); count > 0 && !reader.Failed(); --count) {
        MapSoundObj sound;
        sound.SoundName = reader.Text();
        sound.Grid = {reader.Read<int32_t>(), reader.Read<int32_t>()};
        sound.Distance = reader.Read<uint16_t>();
        sound.Loop = reader.Read<uint8_t>() != 0;
        sounds.push_back(std::move(sound));
    }
    return sounds;
}

void WriteSounds(BinaryWriter& writer, const std::vector<MapSoundObj>& sounds)
{
    writer.Write(int32_t(sounds.size()));
    for (const MapSoundObj& sound : sounds) {
        writer.Text(sound.SoundName);
        writer.Write(sound.Grid.x);
        writer.Write(sound.Grid.z);
        writer.Write(sound.Distance);
        writer.Write(uint8_t(sound.Loop));
    }
}

} // namespace

// ---- The whole

namespace {

// What the file begins with.
uint16_t ReadHead(BinaryReader& reader, MapData& read)
{
    const auto version = reader.Read<uint16_t>();
    if (version == 1 || version == MapData::VERSION) {
        read.m_SceneFile = reader.Text();
        if (version == MapData::VERSION && read.m_SceneFile.starts_with('\\'))
            read.m_SceneFile.erase(0, 1);
        read.m_TileSize = reader.Read<float>();
    }
    if (version == MapData::VERSION) {
        read.m_RoleLightName = reader.Text();
        read.m_MinimapSize = reader.Read<float>();
    }
    return version;
}

// False, with a log line that names the missing one.
bool AreThere(std::string_view name, bool hasMap, bool hasLogic)
{
    if (!hasMap)
        CDebug::LogError("Map文件不存在:{}.map", name);
    else if (!hasLogic)
        CDebug::LogError("Logic文件不存在:{}.logic", name);
    return hasMap && hasLogic;
}

bool ReadPack(std::string_view mapName, std::string& map, std::string& logic)
{
    std::string pack = PathUtility::GetResource3DPath("Map.dz");
    if (!std::filesystem::exists(pack))
        pack = PathUtility::GetResource3DPath("Map.zip");
    const std::string mapFile = fmt::format("{}.map", mapName), logicFile = fmt::format("{}.logic", mapName);
    bool hasMap = false, hasLogic = false;
    if (std::filesystem::exists(pack)) {
        common::ZipReader zip = common::ZipReader::OpenFile(pack);
        while (!(hasMap && hasLogic) && zip.Next())
            if (zip.FileName() == mapFile) {
                map = zip.Read();
                hasMap = true;
            } else if (zip.FileName() == logicFile) {
                logic = zip.Read();
                hasLogic = true;
            }
    }
    return AreThere(mapName, hasMap, hasLogic);
}

} // namespace

void MapData::Load(std::string_view bytes)
{
    BinaryReader reader(bytes);
    MapData read;
    const uint16_t version = ReadHead(reader, read);
    if (version == 1 || version == VERSION)
        ReadGuildData(reader, read.m_GuildData);
    if (version == VERSION) {
        read.m_DynamicSceneObjs = ReadObjects(reader);
        read.m_TerrainCount = CountTerrain(read.m_DynamicSceneObjs);
        read.m_Sounds = ReadSounds(reader);
        read.m_LogicHeightList.resize(reader.Count(sizeof(float)));
        for (float& height : read.m_LogicHeightList)
            height = reader.Read<float>();
    }
    if (reader.Failed())
        throw std::runtime_error("the map file is cut short");
    if (!(read.m_TileSize > 0))
        throw std::runtime_error(fmt::format("tiles of size {} can't be", read.m_TileSize));
    read.m_LogicData = std::move(m_LogicData);
    *this = std::move(read);
}

std::string MapData::Bytes() const
{
    BinaryWriter writer;
    writer.Write(VERSION);
    writer.Text(m_SceneFile);
    writer.Write(m_TileSize);
    writer.Text(m_RoleLightName);
    writer.Write(m_MinimapSize);
    WriteGuildData(writer, m_GuildData);
    WriteObjects(writer, m_DynamicSceneObjs);
    WriteSounds(writer, m_Sounds);
    writer.Write(int32_t(m_LogicHeightList.size()));
    for (const float height : m_LogicHeightList)
        writer.Write(height);
    return std::move(writer.bytes);
}

bool MapData::LoadFromZip(std::string_view mapName)
{
    std::string map, logic;
    if (!ReadPack(mapName, map, logic))
        return false;
    Load(map);
    m_LogicData.Load(logic);
    return true;
}

bool MapData::ReadTiles(std::string_view mapName, MapLogicData& tiles, float& share)
{
    std::string map, logic;
    if (!ReadPack(mapName, map, logic))
        return false;
    BinaryReader reader(map);
    MapData head;
    ReadHead(reader, head);
    if (reader.Failed())
        throw std::runtime_error("the map file is cut short");
    share = head.m_MinimapSize;
    tiles.Load(logic);
    return true;
}

bool MapData::LoadFromFile(std::string_view mapName)
{
    const std::optional<std::string> map =
        FileSystem::ReadAllBytes(DirCfg::GetMapPath(mapName) + ".map", eFileFormat::None);
    const std::optional<std::string> logic =
        FileSystem::ReadAllBytes(DirCfg::GetMapPath(mapName) + ".logic", eFileFormat::None);
    if (!AreThere(mapName, map.has_value(), logic.has_value()))
        return false;
    Load(*map);
    m_LogicData.Load(*logic);
    return true;
}

bool MapData::LoadFromBundle(engine::Bundle* bundle, std::string_view mapName)
{
    if (!bundle)
        return false;
    const auto read = [&](const char* kind) {
        std::string error;
        return bundle->Load(fmt::format("Assets/runtime/map/{}.{}.bytes", mapName, kind), engine::AssetKind::Text,
                            error);
    };
    const engine::Asset map = read("map"), logic = read("logic");
    if (!map || !logic)
        return false;
    Load(map.As<engine::TextAsset>()->text);
    m_LogicData.Load(logic.As<engine::TextAsset>()->text);
    return true;
}

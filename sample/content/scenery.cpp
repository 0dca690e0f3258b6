#include "sample/content/scenery.h"

#include "sample/content/commands.h"
#include "sample/content/painter.h"
#include "sample/content/resources.h"
#include "sample/content/terrain.h"
#include "sample/content/things.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <random>
#include <set>

namespace sample {
namespace {

using glm::vec2;
using glm::vec3;

class Placer {
public:
    Placer(const Terrain& terrain, const MapSource& source, MapData& map)
        : m_terrain(terrain), m_source(source), m_map(map)
    {
    }

    // Each kind's model goes into the bundles once.
    template <class Make>
    void Put(int64_t number, Make make, vec2 middle, float turn, float scale = 1, std::optional<float> height = {})
    {
        const std::string id = fmt::format("{:010}", number);
        static std::set<std::string> made;
        if (made.insert(id).second) {
            const std::string bundle = "02/" + id + ".enc";
            Resources::The().AddAsset(bundle, id + ".prefab", Bytes(make()));
            Resources::The().Install(bundle);
        }
        DynamicSceneObj& object = m_map.m_DynamicSceneObjs.emplace_back();
        object.name = fmt::format("thing_{}_{}", id, m_map.m_DynamicSceneObjs.size());
        object.position = {middle.x, height.value_or(m_terrain.Height(middle.x, middle.y)), middle.y};
        object.rotation = {0, turn, 0};
        object.scale = vec3(scale);
        object.tile = m_map.WorldPosToTile(object.position);
        object.prefab = "Assets/Resource3D/ArtResource/Scene/" + id + ".prefab";
    }

    void Put(const MapThing& thing)
    {
        const vec2 middle = vec2(thing.x, m_source.height - thing.y) + vec2(thing.width, -thing.height) / 2.f;
        const float turn = Direction8::GetAngleByDirection(eDirection8(thing.turn));
        const int seed = thing.x * 31 + thing.y * 17;
        switch (thing.kind) {
        case MapThing::House: {
            const bool isTurned = thing.turn == 2 || thing.turn == 6;
            const int width = isTurned ? thing.height : thing.width, depth = isTurned ? thing.width : thing.height;
            Put(200010000 + width * 100 + depth, [=] { return House(width, depth); }, middle, turn, 1, 0.f);
            break;
        }
        case MapThing::Wall: {
            // In pieces, since what stands far from the player isn't there: all of a wall would go by its middle.
            constexpr int kPiece = 9;
            const bool isUpright = thing.height > thing.width;
            const int whole = std::max(thing.width, thing.height), count = (whole + kPiece - 1) / kPiece;
            for (int i = 0; i < count; ++i) {
                const int from = whole * i / count, length = whole * (i + 1) / count - from;
                const float along = float(from) + float(length) / 2 - float(whole) / 2;
                Put(
                    200020000 + length, [=] { return Wall(length); },
                    middle + (isUpright ? vec2(0, along) : vec2(along, 0)), isUpright ? 90.f : 0.f, 1, 0.f);
            }
            break;
        }
        case MapThing::Gate: {
            const int length = std::max(thing.width, thing.height);
            Put(
                200080000 + length, [=] { return Gate(length); }, middle, thing.height > thing.width ? 90.f : 0.f, 1,
                0.f);
            break;
        }
        case MapThing::Tree: {
            const int kind = seed % 7 < 3 ? 3 : seed % 7 - 3;
            Put(
                200030000 + kind, [=] { return Tree(kind); }, middle, float(seed % 360),
                0.85f + 0.35f * float(seed % 13) / 13); // they mustn't hide who fights behind them
            break;
        }
        case MapThing::Lamp:
            Put(200040000, Lamp, middle, m_source.width / 2 > thing.x ? 90.f : 270.f, 1, 0.f);
            break;
        case MapThing::Reeds:
            for (int y = 0; y < thing.height; y += 2)
                for (int x = 0; x < thing.width; x += 2)
                    if (const int kind = (x * 7 + y * 13 + seed) % 5; kind < 3)
                        Put(
                            200050000 + kind, [=] { return Reeds(kind); },
                            vec2(thing.x + x + 1, m_source.height - thing.y - y - 1), float((x * 73 + y * 31) % 360));
            break;
        case MapThing::Stone:
            Put(200060000 + seed % 3, [=] { return Stone(seed % 3); }, middle, float(seed % 360), 1.1f);
            break;
        case MapThing::Bridge:
            Put(
                200070000 + thing.width * 100 + thing.height, [=] { return Bridge(thing.width, thing.height); }, middle,
                0, 1, 0.f);
            break;
        default:
            break; // in the ground
        }
    }

private:
    const Terrain& m_terrain;
    const MapSource& m_source;
    MapData& m_map;
};

void AddGround(const Terrain& terrain, const MapSource& source, MapData& map)
{
    Resources& all = Resources::The();
    const glm::ivec2 pieces = terrain.Pieces();
    const int64_t first = 100000000 + std::stoll(source.scene) * 10;
    const std::string light =
        fmt::format("{}/{}/{}/lightmap-", source.scene.substr(0, 2), source.scene.substr(2, 3), source.scene.substr(5));
    for (int i = 0; i < pieces.x * pieces.y; ++i) {
        const glm::ivec2 piece(i % pieces.x, i / pieces.x);
        const std::string id = fmt::format("{:010}", first + i), bundle = "01/" + id + ".enc";
        std::vector<std::string> drawn;
        all.AddAsset(bundle, id + ".prefab", terrain.Model(piece, drawn));
        all.AddAsset(bundle, fmt::format("{}{}_comp_light", light, i), terrain.LightMap(piece));
        all.AddAsset(bundle, fmt::format("{}{}_comp_dir", light, i),
                     engine::Picture({4, 4}, {128, 255, 128, 255}).EncodePng());
        all.Install(bundle);
        DynamicSceneObj& object = map.m_DynamicSceneObjs.emplace_back();
        // The name of a single piece is its asset's; more of them are numbered.
        object.name = pieces.x * pieces.y == 1 ? id : std::to_string(1000 * (i + 1));
        object.position = {piece.x * Terrain::kPieceSize, 0, piece.y * Terrain::kPieceSize};
        object.prefab = "Assets/Resource3D/ArtResource/Scene/Terrain/" + id + ".prefab";
        for (const std::string& name : drawn)
            object.lightMaps.push_back({name, name == "Terrain" ? i : -1, {1, 1, 0, 0}});
    }
    map.m_TerrainCount = uint32_t(pieces.x * pieces.y);
}

// Meadows around the map, as far as one sees from its edge, below the beds of the rivers that go on there. In small
// pieces, since fog is reckoned at their corners.
Solid Beyond(float width, float height)
{
    constexpr int kPieces = 6;
    constexpr float kStep = 10;
    const auto lines = [](float length) {
        const int inside = int(std::ceil(length / kStep));
        std::vector<float> at;
        for (int i = -kPieces; i <= inside + kPieces; ++i)
            at.push_back(i < 0         ? float(i) * kStep
                         : i <= inside ? length * float(i) / float(inside)
                                       : length + float(i - inside) * kStep);
        return at;
    };
    const std::vector<float> xs = lines(width), zs = lines(height);
    Solid meadow;
    for (const float z : zs)
        for (const float x : xs) {
            engine::ModelVertex& vertex = meadow.vertices.emplace_back();
            vertex.position = {x, -1, z};
            vertex.normal = {0, 1, 0};
            Solid::SetColour(vertex, vec3(0.41f, 0.49f, 0.26f) * (0.9f + 0.2f * Noise(x * 0.13f + z * 0.07f, 4)));
        }
    const uint32_t across = uint32_t(xs.size());
    for (uint32_t z = 0; z + 1 < zs.size(); ++z)
        for (uint32_t x = 0; x + 1 < across; ++x) {
            const uint32_t one = z * across + x, next = one + across;
            if (xs[x] < 0 || xs[x] >= width || zs[z] < 0 || zs[z] >= height)
                meadow.indices.insert(meadow.indices.end(), {one, next, next + 1, one, next + 1, one + 1});
        }
    return meadow;
}

// Lanterns that people let drift, with their light on the water.
void AddLanterns(ModelFile& file, int scene, const MapSource& source)
{
    constexpr float kSurface = -0.2f;
    constexpr int kEvery = 60; // tiles of water for each
    Model lanterns;
    Solid glimmer;
    std::minstd_rand random(12);
    for (const MapThing& water : source.things)
        for (int i = 0; water.kind == MapThing::Water && i < water.width * water.height / kEvery; ++i) {
            const vec2 tile(float(water.x) + 1.5f + float(random() % 1000) / 1000 * float(water.width - 3),
                            float(water.y) + 2.5f + float(random() % 1000) / 1000 * float(water.height - 5));
            if (std::ranges::any_of(source.things, [&](const MapThing& thing) {
                    return thing.kind == MapThing::Bridge && tile.x > float(thing.x) - 1 &&
                           tile.x < float(thing.x + thing.width) + 1;
                }))
                continue;
            const vec3 at(tile.x, kSurface + 0.24f, float(source.height) - tile.y);
            PutLantern(lanterns, at, 0.26f, 6);
            for (const float size : {0.8f, 2.1f})
                AddQuad(glimmer, {at.x, kSurface + 0.06f, at.z}, {size, 0, 0}, {0, 0, size}, {1, 0.58f, 0.24f},
                        size < 1 ? 0.6f : 0.42f);
        }
    const int drifting = file.AddNode("Lanterns", scene);
    file.Extras(drifting) = {{"layer", kSceneObject}, {"shadows", "off"}};
    file.Draw(drifting, lanterns.solid, {.shader = "Scene/rjSceneObj"});
    file.Draw(drifting, lanterns.glowing, {.shader = "Scene/rjSceneObj", .values = {{"_Emission", 1}}});
    file.Draw(drifting, glimmer, {.shader = "World/Soft"});
}

// The frame that everything is put into.
void AddScene(const MapSource& source, int lightMaps)
{
    const bool isField = source.ground == eTileMaterial::Grass && source.scene.ends_with("201");
    ModelFile file;
    const int scene = file.AddNode("Scene");
    file.AddComponent(scene, "SceneryLook",
                      {{"fog", isField ? Json{0.44, 0.55, 0.60} : Json{0.50, 0.52, 0.58}},
                       {"fogRange", {26, 70}},
                       {"sky", {0.56, 0.58, 0.68}},
                       {"ground", {0.40, 0.34, 0.34}},
                       {"lightMaps", lightMaps}});
    const int light = file.AddNode("RealTimeLight", scene, {0, 20, 0}, glm::quat(glm::radians(vec3(40, -30, 0))));
    file.AddComponent(light, "Light",
                      {{"colour", {1.0, 0.84, 0.66}},
                       {"intensity", 0.85},
                       {"layers", (1u << 0) | (1u << 4) | (1u << 21) | (1u << 22) | (1u << 26)}});
    file.Draw(file.AddNode("Beyond", scene), Beyond(float(source.width), float(source.height)),
              {.shader = "Scene/rjSceneObj"});
    AddLanterns(file, scene, source);
    // Fireflies over the whole map.
    const int effects = file.AddNode("SceneEffect");
    const int flies = file.AddNode("Fireflies", effects, {float(source.width) / 2, 1.2f, float(source.height) / 2});
    file.Extras(flies)["layer"] = 1;
    file.AddComponent(flies, "ParticleSystem",
                      {{"rate", 60},
                       {"lifetime", 5},
                       {"speed", 0.25},
                       {"spread", 180},
                       {"room", {float(source.width) / 2, 0.8, float(source.height) / 2}},
                       {"size", 0.13},
                       {"endSize", 0.6},
                       {"most", 400},
                       {"colour", Json::array({{0, 0.8, 1, 0.4, 0},
                                               {0.3, 0.8, 1, 0.45, 0.9},
                                               {0.6, 1, 0.9, 0.4, 0.4},
                                               {0.8, 0.8, 1, 0.4, 0.9},
                                               {1, 0.8, 1, 0.4, 0}})}});
    file.AddNode("ScenePersistent");
    const std::string bundle = "00/" + source.scene + ".enc";
    Resources::The().AddAsset(bundle, source.scene + ".scene", file.Bytes());
    Resources::The().Install(bundle);
}

// For clients that draw nothing: every map is this one.
void AddEmptyScene(const std::string&, const std::string&)
{
    ModelFile file;
    for (const char* const root : {"Scene", "SceneEffect", "ScenePersistent"})
        file.AddNode(root);
    Resources::The().AddAsset("00/0000000998.enc", "0000000998.scene", file.Bytes());
    Resources::The().Install("00/0000000998.enc");
}
const ContentStep s_empty{157, "an empty scene", AddEmptyScene};

} // namespace

void AddScenery(const MapSource& source, MapData& map)
{
    const Terrain terrain(source);
    AddGround(terrain, source, map);
    Placer placer(terrain, source, map);
    for (const MapThing& thing : source.things)
        placer.Put(thing);
    AddScene(source, int(map.m_TerrainCount));
    for (int z = 0; z < source.height; ++z)
        for (int x = 0; x < source.width; ++x) {
            const bool isBridge = std::ranges::any_of(source.things, [&](const MapThing& thing) {
                const int y = source.height - 1 - z;
                return thing.kind == MapThing::Bridge && x >= thing.x && x < thing.x + thing.width && y >= thing.y &&
                       y < thing.y + thing.height;
            });
            map.m_LogicHeightList[size_t(x) + size_t(z) * size_t(source.width)] =
                isBridge ? 0.07f : terrain.Height(float(x) + 0.5f, float(z) + 0.5f);
        }
}

} // namespace sample

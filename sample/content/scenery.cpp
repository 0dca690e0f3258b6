#include "sample/content/scenery.h"

#include "sample/content/commands.h"
#include "sample/content/model_file.h"
#include "sample/content/painter.h"
#include "sample/content/resources.h"
#include "sample/content/terrain.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <random>
#include <set>

namespace sample {
namespace {

using glm::vec2;
using glm::vec3;

constexpr vec3 Timber{0.44f, 0.28f, 0.20f}, Plaster{0.84f, 0.78f, 0.66f}, Tiles{0.27f, 0.36f, 0.42f},
    Brass{0.83f, 0.64f, 0.30f}, Lit{1.0f, 0.80f, 0.46f}, Rock{0.52f, 0.52f, 0.50f};
constexpr int SceneObject = 22;

// What one kind of thing looks like. It stands in the middle of its tiles; its front looks along +z.
struct Model {
    Solid solid, glowing;
    vec3 size{1}; // of what hides the player; 0 hides nobody
    std::vector<vec3> flames = {};
    bool isGround = false; // one walks on it
};

std::string Bytes(const Model& model)
{
    ModelFile file;
    const int root = file.AddNode("Thing");
    file.Extras(root) = {{"layer", model.isGround ? 21 : SceneObject}, {"receivesShadows", model.isGround}};
    file.Draw(root, model.solid, {.shader = "Scene/rjSceneObj"});
    if (!model.glowing.IsEmpty())
        file.Draw(root, model.glowing, {.shader = "Scene/rjSceneObj", .values = {{"_Emission", 1}}});
    if (model.isGround)
        file.AddComponent(root, "Collider", {{"shape", "mesh"}});
    else if (model.size != vec3(0))
        file.AddComponent(root, "Collider",
                          {{"middle", {0, model.size.y / 2, 0}}, {"size", {model.size.x, model.size.y, model.size.z}}});
    for (const vec3& flame : model.flames) {
        const int light = file.AddNode("Flame", root, flame);
        file.Extras(light)["layer"] = 1;
        file.AddComponent(
            light, "ParticleSystem",
            {{"rate", 3},
             {"lifetime", 1.6},
             {"speed", 0.12},
             {"size", 0.9},
             {"endSize", 1.3},
             {"radius", 0.04},
             {"most", 8},
             {"colour", Json::array({{0, 1, 0.62, 0.25, 0}, {0.4, 1, 0.6, 0.25, 0.22}, {1, 1, 0.5, 0.2, 0}})}});
    }
    return file.Bytes();
}

// ---- Houses

// A lantern on a string.
void HangLantern(Model& model, vec3 at, float size)
{
    model.solid.Tube({{at + vec3(0, 0.7f * size, 0), 0.012f, Timber}, {at + vec3(0, 0.32f * size, 0), 0.012f, Timber}},
                     4);
    model.glowing.Tube({{at - vec3(0, 0.26f * size, 0), 0.13f * size, Lit * 0.85f},
                        {at, 0.23f * size, Lit},
                        {at + vec3(0, 0.26f * size, 0), 0.13f * size, Lit * 0.85f}},
                       10);
    for (const float y : {-0.3f, 0.27f})
        model.solid.Tube({{at + vec3(0, y * size, 0), 0.135f * size, Timber},
                          {at + vec3(0, (y + 0.05f) * size, 0), 0.135f * size, Timber}},
                         10);
    model.solid.Tube({{at - vec3(0, 0.3f * size, 0), 0.02f, {0.72f, 0.24f, 0.2f}},
                      {at - vec3(0, 0.62f * size, 0), 0.045f * size, {0.62f, 0.2f, 0.18f}}},
                     6);
    model.flames.push_back(at);
}

// Hipped, with corners that rise and a ridge with a bead at each end.
void AddRoof(Solid& roof, float width, float depth, float from, float height)
{
    constexpr int Steps = 7;
    const float ridge = std::max(0.f, width - depth * 0.8f) / 2;
    const auto at = [&](float x, float z,
                        float up) { // up: 0 at the eaves, 1 at the ridge; x and z from -1 to 1 along a side
        const float corner = std::pow(std::max(std::abs(x), 0.f) * std::max(std::abs(z), 0.f), 6.f);
        const float bow = up * up * 0.55f + up * 0.45f;
        return vec3(x * glm::mix(width / 2, ridge, up), from + height * bow + 0.34f * corner * (1 - up) * (1 - up),
                    z * glm::mix(depth / 2, 0.f, up));
    };
    for (int side = 0; side < 4; ++side) {
        Solid sheet;
        for (int level = 0; level <= Steps; ++level)
            for (int i = 0; i <= 12; ++i) {
                const float along = float(i) / 6 - 1, up = float(level) / Steps;
                const bool isLong = side % 2 == 0;
                const float sign = side < 2 ? 1.f : -1.f;
                engine::ModelVertex& vertex = sheet.vertices.emplace_back();
                vertex.position = isLong ? at(along * sign, sign, up) : at(sign, -along * sign, up);
                Solid::SetColour(vertex, Tiles * (0.8f + 0.12f * float(i % 2) + 0.22f * up));
            }
        for (uint32_t level = 0; level < Steps; ++level)
            for (uint32_t i = 0; i < 12; ++i) {
                const uint32_t a = level * 13 + i, b = a + 13;
                sheet.indices.insert(sheet.indices.end(), {a, b + 1, b, a, a + 1, b + 1});
            }
        for (size_t i = 0; i < sheet.indices.size(); i += 3) {
            const vec3 a = sheet.vertices[sheet.indices[i]].position, b = sheet.vertices[sheet.indices[i + 1]].position,
                       c = sheet.vertices[sheet.indices[i + 2]].position;
            for (size_t k = 0; k < 3; ++k)
                sheet.vertices[sheet.indices[i + k]].normal += glm::cross(b - a, c - a);
        }
        for (engine::ModelVertex& vertex : sheet.vertices)
            vertex.normal = glm::normalize(vertex.normal - vec3(0, 1, 0) + vec3(0, 1e-4f, 0));
        roof.Add(sheet);
    }
    roof.Block({0, from - 0.02f, 0}, {width * 0.9f, 0.1f, depth * 0.9f}, Timber * 0.8f);
    roof.Tube({{{-ridge - 0.25f, from + height + 0.16f, 0}, {0.06f, 0.08f}, Tiles * 0.7f},
               {{-ridge, from + height + 0.03f, 0}, {0.09f, 0.1f}, Tiles * 0.75f},
               {{ridge, from + height + 0.03f, 0}, {0.09f, 0.1f}, Tiles * 0.75f},
               {{ridge + 0.25f, from + height + 0.16f, 0}, {0.06f, 0.08f}, Tiles * 0.7f}},
              8);
}

Model House(int width, int depth)
{
    const float w = float(width) - 0.9f, d = float(depth) - 0.9f, wall = 2.5f;
    Model house;
    Solid& solid = house.solid;
    solid.Block({0, 0.14f, 0}, {w + 0.5f, 0.28f, d + 0.5f}, Rock, {0.98f, 0.97f});
    solid.Block({0, 0.28f + wall / 2, 0}, {w, wall, d}, Plaster);
    solid.Tint([&](const engine::ModelVertex& at) { return vec3(at.position.y < 0.6f ? 0.78f : 1.f); });
    const int bays = std::max(3, int(std::round(w / 1.7f)));
    for (const float front : {-1.f, 1.f})
        for (int i = 0; i <= bays; ++i) {
            const float x = -w / 2 + w * float(i) / float(bays), z = front * d / 2;
            solid.Tube({{{x, 0.2f, z}, 0.1f, Timber * 0.8f}, {{x, 0.3f + wall, z}, 0.1f, Timber}}, 4);
            if (i == bays)
                continue;
            const float middle = x + w / float(bays) / 2, half = w / float(bays) / 2 - 0.16f;
            if (front > 0 && i == bays / 2) { // the door
                solid.Block({middle, 1.3f, z + 0.02f}, {half * 1.9f, 2.0f, 0.08f}, Timber * 0.75f);
                solid.Block({middle, 1.3f, z + 0.07f}, {0.04f, 2.0f, 0.04f}, Timber * 0.5f);
                for (const float side : {-1.f, 1.f})
                    solid.Ball({middle + side * 0.1f, 1.3f, z + 0.09f}, vec3(0.04f), Brass, 6);
                solid.Block({middle, 0.12f, z + 0.6f}, {half * 2.2f, 0.2f, 0.6f}, Rock * 1.1f);
                solid.Block({middle, 2.62f, z + 0.09f}, {half * 1.8f, 0.36f, 0.06f}, {0.24f, 0.2f, 0.2f}); // its sign
            } else { // paper windows, lit from within
                house.glowing.Block({middle, 1.65f, z}, {half * 1.8f, 1.1f, 0.06f}, Lit * (front > 0 ? 0.92f : 0.7f));
                for (int bar = 0; bar < 4; ++bar)
                    solid.Block({middle - half * 0.9f + half * 0.6f * float(bar), 1.65f, z + front * 0.03f},
                                {0.04f, 1.14f, 0.04f}, Timber);
                for (const float y : {1.1f, 1.65f, 2.2f})
                    solid.Block({middle, y, z + front * 0.03f}, {half * 1.84f, 0.05f, 0.05f}, Timber);
            }
        }
    AddRoof(solid, w + 1.7f, d + 1.7f, 0.28f + wall, 1.1f + 0.16f * d);
    for (const float side : {-1.f, 1.f})
        HangLantern(house, {side * std::min(1.6f, w / 3), 2.05f, d / 2 + 0.62f}, 0.8f);
    house.size = {w, 3.6f, d};
    return house;
}

// ---- What grows

void AddCrown(Solid& tree, vec3 middle, float size, vec3 colour, unsigned seed)
{
    std::minstd_rand random(seed);
    const auto part = [&] { return float(random() % 1000) / 1000.f; };
    for (int i = 0; i < 9; ++i) {
        const float turn = 6.28f * part(), out = i ? size * 0.62f : 0;
        const vec3 at = middle + vec3(std::cos(turn) * out, (part() - 0.35f) * size * 0.9f, std::sin(turn) * out);
        const float own = size * (0.42f + 0.25f * part());
        tree.Ball(at, {own, own * 0.78f, own}, colour * (0.86f + 0.3f * part()), 9);
    }
    tree.Tint([&](const engine::ModelVertex& at) {
        const float up = (at.position.y - middle.y) / size;
        return vec3(at.position.y > middle.y - size ? std::clamp(0.92f + 0.26f * up, 0.65f, 1.2f) : 1.f);
    });
}

Model Tree(int kind)
{
    constexpr vec3 Bark(0.38f, 0.29f, 0.23f);
    Model tree;
    Solid& solid = tree.solid;
    tree.size = {0.7f, 3.2f, 0.7f};
    switch (kind) {
    case 0: // willow
        solid.Tube({{{0, -0.1f, 0}, 0.2f, Bark}, {{0.08f, 0.9f, 0}, 0.14f, Bark}, {{0.02f, 2.2f, 0.05f}, 0.1f, Bark}},
                   9);
        AddCrown(solid, {0, 2.75f, 0}, 0.95f, {0.38f, 0.51f, 0.31f}, 3);
        for (int i = 0; i < 72; ++i) { // a veil of twigs around the crown
            const float turn = float(i) * 2.4f, out = 0.62f + 0.34f * float(i % 5) / 4,
                        end = 1.45f + 0.6f * float(i * 7 % 10) / 9;
            const vec3 way(std::cos(turn), 0, std::sin(turn));
            solid.Tube({{way * out * 0.85f + vec3(0, 2.75f, 0), 0.06f, {0.38f, 0.51f, 0.30f}},
                        {way * out + vec3(0, (2.6f + end) / 2, 0), 0.05f, {0.42f, 0.55f, 0.32f}},
                        {way * out * 1.04f + vec3(0, end, 0), 0.01f, {0.52f, 0.62f, 0.38f}}},
                       4);
        }
        break;
    case 1: // maple
        solid.Tube({{{0, -0.1f, 0}, 0.19f, Bark}, {{-0.06f, 1.1f, 0}, 0.12f, Bark}, {{0.1f, 2.1f, 0}, 0.08f, Bark}}, 9);
        solid.Tube({{{-0.04f, 1.2f, 0}, 0.07f, Bark}, {{-0.5f, 2.0f, 0.2f}, 0.04f, Bark}}, 7);
        AddCrown(solid, {0.05f, 2.75f, 0}, 1.05f, {0.80f, 0.44f, 0.24f}, 11);
        break;
    case 2: // pine, in flat clouds
        solid.Tube({{{0, -0.1f, 0}, 0.18f, Bark * 0.9f},
                    {{0.14f, 1.2f, 0.05f}, 0.13f, Bark},
                    {{-0.1f, 2.4f, 0}, 0.09f, Bark},
                    {{0.05f, 3.3f, 0}, 0.05f, Bark}},
                   9);
        for (const auto& [x, y, z, size] : {std::tuple{0.5f, 1.9f, 0.2f, 0.62f},
                                            {-0.55f, 2.4f, -0.1f, 0.66f},
                                            {0.3f, 2.9f, -0.3f, 0.6f},
                                            {0.02f, 3.5f, 0.05f, 0.62f}}) {
            solid.Ball({x, y, z}, {size, size * 0.3f, size * 0.85f}, {0.24f, 0.40f, 0.34f}, 12);
            solid.Ball({x * 0.8f + 0.12f, y + 0.14f, z}, {size * 0.6f, size * 0.22f, size * 0.55f},
                       {0.32f, 0.48f, 0.38f}, 10);
        }
        break;
    default: // broad and green
        solid.Tube({{{0, -0.1f, 0}, 0.24f, Bark}, {{0, 0.5f, 0}, 0.16f, Bark}, {{0.05f, 1.9f, 0}, 0.12f, Bark}}, 9);
        AddCrown(solid, {0, 2.5f, 0}, 0.98f, {0.34f, 0.49f, 0.30f}, 5);
        break;
    }
    return tree;
}

Model Reeds(int kind)
{
    std::minstd_rand random(unsigned(kind + 5));
    const auto part = [&] { return float(random() % 1000) / 1000.f; };
    Model reeds;
    for (int i = 0; i < 16; ++i) {
        const vec3 from((part() - 0.5f) * 1.9f, -0.05f, (part() - 0.5f) * 1.9f),
            lean((part() - 0.5f) * 0.35f, 0, (part() - 0.5f) * 0.35f);
        const float height = 0.7f + part() * 0.7f;
        const vec3 green = glm::mix(vec3(0.46f, 0.56f, 0.30f), vec3(0.74f, 0.70f, 0.42f), part());
        reeds.solid.Tube({{from, 0.022f, green * 0.7f},
                          {from + lean * 0.4f + vec3(0, height * 0.6f, 0), 0.018f, green},
                          {from + lean + vec3(0, height, 0), 0.003f, green * 1.15f}},
                         4);
        if (i % 4 == 0)
            reeds.solid.Tube({{from + lean * 0.9f + vec3(0, height * 0.92f, 0), 0.035f, {0.48f, 0.30f, 0.2f}},
                              {from + lean * 1.05f + vec3(0, height * 1.14f, 0), 0.03f, {0.56f, 0.36f, 0.24f}}},
                             6);
    }
    reeds.size = vec3(0);
    return reeds;
}

// ---- What people put up

Model Lamp()
{
    Model lamp;
    lamp.solid.Block({0, 0.12f, 0}, {0.46f, 0.24f, 0.46f}, Rock, {0.85f, 0.85f});
    lamp.solid.Tube({{{0, 0.2f, 0}, 0.07f, Timber}, {{0, 2.5f, 0}, 0.055f, Timber}}, 8);
    lamp.solid.Tube({{{0, 2.42f, -0.1f}, 0.04f, Timber}, {{0, 2.5f, 0.42f}, 0.03f, Timber}}, 6);
    HangLantern(lamp, {0, 2.0f, 0.38f}, 1);
    lamp.size = {0.3f, 2.5f, 0.3f};
    return lamp;
}

// As long as wanted along x, with a roof of tiles.
Model Wall(int length)
{
    const float l = float(length);
    Model wall;
    wall.solid.Block({0, 0.2f, 0}, {l, 0.4f, 1.5f}, Rock, {1, 0.92f});
    wall.solid.Block({0, 1.2f, 0}, {l, 1.7f, 1.2f}, Plaster * 0.92f, {1, 0.9f});
    wall.solid.Block({0, 2.2f, 0}, {l, 0.36f, 1.7f}, Tiles, {1, 0.25f});
    wall.solid.Tube({{{-l / 2, 2.4f, 0}, 0.1f, Tiles * 0.75f}, {{l / 2, 2.4f, 0}, 0.1f, Tiles * 0.75f}}, 6);
    wall.size = {l, 2.3f, 1.4f};
    return wall;
}

Model Stone(int kind)
{
    Model stone;
    const float lean = float(kind % 3) * 0.05f;
    stone.solid.Ball({0, 0.3f, 0}, {0.46f, 0.42f, 0.4f}, Rock * 0.95f, 8);
    stone.solid.Ball({0.2f + lean, 0.16f, 0.2f}, {0.28f, 0.24f, 0.26f}, Rock * 1.08f, 7);
    stone.solid.Ball({-0.26f, 0.12f, 0.12f - lean}, {0.2f, 0.18f, 0.2f}, Rock * 0.85f, 7);
    stone.solid.Tint(
        [](const engine::ModelVertex& at) { return at.position.y > 0.5f ? vec3(0.82f, 0.98f, 0.72f) : vec3(1); });
    stone.size = vec3(0);
    return stone;
}

// Planks on beams, a rail on both long sides; along z.
Model Bridge(int width, int length)
{
    const float w = float(width), l = float(length);
    Model bridge;
    Solid& solid = bridge.solid;
    std::minstd_rand random(9);
    for (float z = -l / 2 + 0.17f; z < l / 2; z += 0.34f)
        solid.Block({0, 0.02f, z}, {w, 0.1f, 0.31f}, Timber * (1.25f + 0.3f * float(random() % 100) / 100));
    for (const float side : {-1.f, 1.f}) {
        const float x = side * (w / 2 - 0.12f);
        for (float z = -l / 2 + 0.3f; z < l / 2; z += (l - 0.6f) / std::round(l / 2)) {
            solid.Tube({{{x, -1.3f, z}, 0.1f, Timber * 0.6f}, {{x, 1.0f, z}, 0.08f, Timber}}, 8);
            solid.Ball({x, 1.06f, z}, vec3(0.1f), Timber * 1.2f, 8);
        }
        for (const float y : {0.45f, 0.85f})
            solid.Tube({{{x, y, -l / 2}, 0.045f, Timber}, {{x, y, l / 2}, 0.045f, Timber * 1.1f}}, 6);
    }
    bridge.isGround = true;
    return bridge;
}

// ---- Places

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
            Put(
                200010000 + width * 100 + depth, [=] { return House(width, depth); }, middle, turn, 1, 0.f);
            break;
        }
        case MapThing::Wall: {
            const bool isUpright = thing.height > thing.width;
            const int length = std::max(thing.width, thing.height);
            Put(
                200020000 + length, [=] { return Wall(length); }, middle, isUpright ? 90.f : 0.f, 1, 0.f);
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
            Put(
                200060000 + seed % 3, [=] { return Stone(seed % 3); }, middle, float(seed % 360), 1.1f);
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
        object.position = {piece.x * Terrain::PieceSize, 0, piece.y * Terrain::PieceSize};
        object.prefab = "Assets/Resource3D/ArtResource/Scene/Terrain/" + id + ".prefab";
        for (const std::string& name : drawn)
            object.lightMaps.push_back({name, name == "Terrain" ? i : -1, {1, 1, 0, 0}});
    }
    map.m_TerrainCount = uint32_t(pieces.x * pieces.y);
}

// Meadows around the map, as far as one sees from its edge. In small pieces, since fog is reckoned at their corners.
Solid Beyond(float width, float height)
{
    constexpr int Pieces = 6;
    constexpr float Step = 10;
    const auto lines = [](float length) {
        const int inside = int(std::ceil(length / Step));
        std::vector<float> at;
        for (int i = -Pieces; i <= inside + Pieces; ++i)
            at.push_back(i < 0         ? float(i) * Step
                         : i <= inside ? length * float(i) / float(inside)
                                       : length + float(i - inside) * Step);
        return at;
    };
    const std::vector<float> xs = lines(width), zs = lines(height);
    Solid meadow;
    for (const float z : zs)
        for (const float x : xs) {
            engine::ModelVertex& vertex = meadow.vertices.emplace_back();
            vertex.position = {x, -0.04f, z};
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

// A paper lantern between two wooden rims.
void PutLantern(Model& model, vec3 at, float size)
{
    const vec3 up(0, size, 0), rim = Lit * vec3(0.92f, 0.74f, 0.66f);
    model.solid.Tube({{at - up * 0.95f, size * 0.62f, Timber}, {at - up * 0.8f, size * 0.62f, Timber}}, 10);
    model.glowing.Tube({{at - up * 0.8f, size * 0.55f, rim},
                        {at, size * 0.95f, Lit * vec3(0.98f, 0.92f, 0.9f)},
                        {at + up * 0.8f, size * 0.55f, rim}},
                       10);
    model.solid.Tube({{at + up * 0.8f, size * 0.62f, Timber}, {at + up * 0.95f, size * 0.5f, Timber}}, 10);
}

// People let lanterns drift on the river around the terrace.
void LetLanternsDrift(Model& model, float water)
{
    for (int i = 0; i < 30; ++i) {
        const float turn = float(i) * 2.399963f, away = 4.8f + float(i * 7 % 30) * 0.6f;
        PutLantern(model, {std::sin(turn) * away, water + 0.1f, std::cos(turn) * away}, 0.11f);
    }
}

// A round terrace in the evening river, to show figures on.
Model Terrace()
{
    Model stage;
    Solid& solid = stage.solid;
    const vec3 stone(0.50f, 0.49f, 0.47f), joint = stone * 0.62f;
    solid.Tube({{{0, -1.2f, 0}, 3.75f, Rock * 0.45f}, {{0, -0.12f, 0}, 3.62f, Rock * 0.7f}, {{0, 0, 0}, 3.56f, joint}},
               64);
    for (int ring = 1; ring < 7; ++ring)
        for (int i = 0; i < ring * 7; ++i) {
            const float away = float(ring) * 0.52f, width = 6.2831853f * away / float(ring * 7),
                        own = 0.88f + 0.2f * float((i * 7 + ring * 5) % 9) / 9;
            Solid slab;
            slab.Block({0, 0, away}, {width - 0.03f, 0.03f, 0.49f}, stone * own, {0.96f, 0.99f});
            slab.Mould([&](vec3 at) { // bent round the middle
                const float turn = at.x / away;
                return vec3(std::sin(turn) * at.z, at.y, std::cos(turn) * at.z);
            });
            solid.Add(slab, At({0, 0, 0}, 360.f * float(i) / float(ring * 7) + float(ring) * 11));
        }
    solid.Tube({{{0, -0.01f, 0}, 0.25f, Brass * 0.6f}, {{0, 0.014f, 0}, 0.24f, Brass * 0.7f}}, 24);
    solid.Tube({{{0, 0, 0}, 0.21f, stone}, {{0, 0.018f, 0}, 0.2f, stone * 1.1f}}, 24);

    for (int i = 0; i < 6; ++i) {
        const float turn = 1.0471976f * (float(i) + 0.5f);
        const vec3 at(std::sin(turn) * 3.35f, 0, std::cos(turn) * 3.35f);
        solid.Tube({{at, 0.075f, Timber * 0.8f},
                    {at + vec3(0, 0.1f, 0), 0.05f, Timber},
                    {at + vec3(0, 0.72f, 0), 0.045f, Timber}},
                   8);
        PutLantern(stage, at + vec3(0, 0.86f, 0), 0.14f);
        stage.flames.push_back(at + vec3(0, 0.86f, 0));
    }
    stage.isGround = true;
    return stage;
}

void AddStage(const std::string&, const std::string&)
{
    Model stage = Terrace();
    // The water grows as pale as the sky behind it.
    const vec3 water(0.12f, 0.25f, 0.29f), sky(0.305f, 0.374f, 0.455f);
    stage.solid.Tube({{{0, -0.78f, 0}, 60, sky},
                      {{0, -0.72f, 0}, 22, glm::mix(water, sky, 0.75f)},
                      {{0, -0.68f, 0}, 10, water * 1.2f},
                      {{0, -0.66f, 0}, 3.5f, water}},
                     48);
    LetLanternsDrift(stage, -0.66f);
    Resources::The().AddAsset("02/0200090000.enc", "0200090000.prefab", Bytes(stage));
    Resources::The().Install("02/0200090000.enc");
}
const ContentStep s_stage{155, "a stage", AddStage};

// ---- Behind login and choice of roles: the terrace before a town on the other bank, in the evening

constexpr vec3 StagePlace(0, 4, 7.57f); // where the client puts the role, who looks at the smaller z

// A key of a timeline: looks from one place to another.
Json Look(float time, vec3 from, vec3 to)
{
    const vec3 way = glm::normalize(to - from);
    const float pitch = glm::degrees(-std::asin(way.y)), yaw = glm::degrees(std::atan2(way.x, way.z));
    return {time, {from.x, from.y, from.z}, {pitch, yaw, 0}};
}

// Still water as far as the other bank.
void AddWater(ModelFile& file, int scene)
{
    constexpr int Across = 30, Along = 14;
    Solid water;
    for (int z = 0; z <= Along; ++z)
        for (int x = 0; x <= Across; ++x) {
            engine::ModelVertex& vertex = water.vertices.emplace_back();
            vertex.position = {float(x - Across / 2) * 4, 2.75f, float(z) * 3.4f - 12};
            vertex.normal = {0, 1, 0};
            Solid::SetColour(vertex, {0.20f, 0.40f, 0.46f});
            vertex.colour.a = 225;
        }
    for (uint32_t z = 0; z < Along; ++z)
        for (uint32_t x = 0; x < Across; ++x) {
            const uint32_t a = z * (Across + 1) + x, b = a + Across + 1;
            water.indices.insert(water.indices.end(), {a, b, b + 1, a, b + 1, a + 1});
        }
    const int river = file.AddNode("Water", scene);
    file.Extras(river) = {{"layer", 4}, {"shadows", "off"}, {"receivesShadows", true}};
    file.Draw(river, water, {.shader = "Scene/rjWater"});
    file.AddComponent(river, "Sea", {{"waveHeight", 0.05}, {"waveLength", 2.7}, {"waveFrequency", 0.3}});
}

void AddTown(ModelFile& file, int scene)
{
    constexpr float River = 2.75f;
    Model town = Terrace();
    const vec3 shift = StagePlace;
    LetLanternsDrift(town, River - shift.y);
    Model all;
    const auto put = [&](const Model& model, vec3 place, float turn, float scale = 1) {
        const glm::mat4 at = At(place, turn, vec3(scale));
        all.solid.Add(model.solid, at);
        all.glowing.Add(model.glowing, at);
        for (const vec3& flame : model.flames)
            all.flames.emplace_back(at * glm::vec4(flame, 1));
    };
    put(town, shift, 0);
    for (int i = -4; i <= 4; ++i) {
        const float x = float(i) * 8.5f + float((i * 7 + 40) % 5) * 0.6f, z = 36 + float((i * 5 + 40) % 4) * 2.5f;
        put(House(6 + (i + 8) % 3, 5), {x, 3.4f, z}, 180 + float((i * 11 + 44) % 9 - 4), 1.1f);
        put(Lamp(), {x + 3.8f, 3.3f, z - 5.5f}, 180);
        put(Tree((i + 8) % 3), {x - 4, 3.3f, z + 6}, float(i * 50 + 200), 1.3f);
    }
    for (int i = 0; i < 16; ++i) {
        const float side = i % 2 ? 1.f : -1.f;
        put(Reeds(i % 3), {side * (6.5f + float(i * 5 % 7)), 2.75f, 9 + float(i * 7 % 16)}, float(i * 77 % 360), 1.2f);
    }
    all.solid.Block({0, 2.6f, 48}, {120, 1.4f, 34}, vec3(0.46f, 0.50f, 0.36f), {0.98f, 0.92f}); // the other bank
    file.Extras(scene)["receivesShadows"] = true;
    file.Draw(scene, all.solid, {.shader = "Scene/rjSceneObj"});
    file.Draw(scene, all.glowing, {.shader = "Scene/rjSceneObj", .values = {{"_Emission", 1}}});
    AddWater(file, scene);
    for (const vec3& flame : all.flames) {
        const int light = file.AddNode("Flame", scene, flame);
        file.AddComponent(
            light, "ParticleSystem",
            {{"rate", 3},
             {"lifetime", 1.6},
             {"speed", 0.12},
             {"size", 0.9},
             {"endSize", 1.3},
             {"radius", 0.04},
             {"most", 8},
             {"colour", Json::array({{0, 1, 0.62, 0.25, 0}, {0.4, 1, 0.6, 0.25, 0.22}, {1, 1, 0.5, 0.2, 0}})}});
    }
}

void AddLoginScene(const std::string&, const std::string&)
{
    ModelFile file;
    const int scene = file.AddNode("Scene");
    file.AddComponent(scene, "SceneryLook",
                      {{"fog", {0.55, 0.50, 0.58}},
                       {"fogRange", {24, 90}},
                       {"sky", {0.62, 0.58, 0.70}},
                       {"ground", {0.42, 0.36, 0.36}}});
    const int light = file.AddNode("RealTimeLight", scene, {0, 20, 0}, glm::quat(glm::radians(vec3(38, 24, 0))));
    file.AddComponent(light, "Light", {{"colour", {1.0, 0.82, 0.62}}, {"intensity", 1.0}});
    AddTown(file, scene);

    const Json camera = {
        {"fieldOfView", 40}, {"background", {0.55, 0.50, 0.58, 1}}, {"farthest", 140}, {"layers", 0xFFFFFFDFu}};
    const vec3 town(0, 6.4f, 38);
    const int login = file.AddNode("Login");
    const auto addCamera = [&](const char* name, int parent, vec3 place) {
        const int node = file.AddNode(name, parent, place);
        file.Extras(node)["tag"] = "MainCamera"; // taps count where one of these looks
        file.AddComponent(node, "Camera", camera);
    };
    addCamera("LoginCamera", login, {0, 8.2f, -3});
    const int ride = file.AddNode("Timeline_Login");
    file.AddComponent(
        ride, "Timeline",
        {{"duration", 1.6},
         {"tracks",
          Json::array({{{"source", "LoginCamera"},
                        {"keys", Json::array({Look(0, {0, 8.2f, -3}, town),
                                              Look(1.6f, {0, 5.6f, 2.2f}, StagePlace + vec3(0, 1.2f, 0))})}}})}});

    const int stage = file.AddNode("ScenePersistent");
    file.Extras(stage)["active"] = false;
    addCamera("StageCamera", stage, {0, 5.4f, 3});
    // For each role a way of its own, from wherever its entrance begins to the place from which one looks at it.
    Json tracks = Json::array();
    for (int slot = 0; slot < 8; ++slot) {
        const float side = slot % 2 ? 1.f : -1.f;
        const vec3 figure = StagePlace + vec3(0, 1.0f, 0);
        tracks.push_back(
            {{"source", fmt::format("Camera{}", slot + 1)},
             {"object", slot == 0 ? "StageCamera" : ""},
             {"keys", Json::array({Look(0, {side * 3.4f, 4.9f, 4.4f}, figure + vec3(0, 0.4f, 0)),
                                   Look(2.5f, {side * 1.6f, 5.9f, 3.2f}, figure), Look(6, {0, 5.3f, 3.1f}, figure)})}});
    }
    file.AddComponent(file.AddNode("Timeline_Camera"), "Timeline", {{"duration", 20}, {"tracks", tracks}});
    Resources::The().AddAsset("00/0000000000.enc", "0000000000.scene", file.Bytes());
    Resources::The().Install("00/0000000000.enc");
}
const ContentStep s_login{156, "the scene behind the login", AddLoginScene};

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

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

constexpr vec3 kTimber{0.44f, 0.28f, 0.20f}, kPlaster{0.84f, 0.78f, 0.66f}, kTiles{0.42f, 0.47f, 0.48f},
    kBrass{0.83f, 0.64f, 0.30f}, kLit{1.0f, 0.80f, 0.46f}, kRock{0.52f, 0.52f, 0.50f};
constexpr int kSceneObject = 22;

// What one kind of thing looks like. It stands in the middle of its tiles; its front looks along +z.
struct Model {
    Solid solid, glowing, roof; // `roof` is covered with tiles
    vec3 size{1};               // of what hides the player; 0 hides nobody
    std::vector<vec3> flames = {};
    bool isGround = false; // one walks on it
    bool isLeafy = false;  // `solid` has leaves where it has uvs
};

// Rows of round tiles over hollow ones, 2.4 metres of them, with what weather and moss did to them.
const std::string& RoofTiles()
{
    constexpr int kWidth = 256, kHeight = 128, kColumns = 8, kRows = 4;
    static const std::string png = [] {
        engine::Picture picture({kWidth, kHeight});
        for (int y = 0; y < kHeight; ++y)
            for (int x = 0; x < kWidth; ++x) {
                const float column = (float(x) + 0.5f) / kWidth * kColumns,
                            row = (float(kHeight - 1 - y) + 0.5f) / kHeight * kRows;
                const float across = column - std::floor(column) - 0.5f; // of a round tile and the hollow beside it
                const bool isRound = std::abs(across) < 0.29f;
                const float bend = isRound ? across / 0.29f : (across - std::copysign(0.5f, across)) / 0.21f;
                // Each tile lies on the one below, whose upper end is in its shade; round ones end in a bow.
                const float up = row + (isRound ? 0.10f * bend * bend : 0.5f), along = up - std::floor(up);
                const int number = (int(std::floor(up)) % kRows * kColumns + int(std::floor(column))) * 2 + isRound;
                const float own = Noise(float(number) * 3.1f + 0.5f, 21), odd = Noise(float(number) * 5.3f + 0.5f, 22);
                vec3 colour = glm::mix(vec3(0.55f, 0.60f, 0.66f), vec3(0.65f, 0.68f, 0.72f), own);
                if (odd > 0.9f)
                    colour = glm::mix(colour, vec3(0.64f, 0.60f, 0.58f), 0.6f);
                else if (odd < 0.14f)
                    colour = glm::mix(colour, vec3(0.52f, 0.60f, 0.52f), 0.7f);
                colour *= isRound ? 1.14f - 0.40f * bend * bend - 0.14f * bend : 0.52f + 0.16f * bend * bend;
                colour *= (1.10f - 0.22f * along) * (1 - 0.42f * Smooth(0.80f, 0.97f, along));
                const vec3 bytes = glm::clamp(colour, 0.f, 1.f) * 255.f;
                picture.At(x, y) = {uint8_t(bytes.r), uint8_t(bytes.g), uint8_t(bytes.b), 255};
            }
        return picture.EncodePng();
    }();
    return png;
}

// Leaves over each other, 0.7 metres of them, without a colour of their own.
const std::string& Leaves()
{
    constexpr int kSide = 128;
    static const std::string png = [] {
        std::vector<float> light(kSide * kSide, 0.56f);
        std::minstd_rand random(4);
        const auto part = [&] { return float(random() % 1000) / 1000; };
        for (int i = 0; i < 430; ++i) {
            const float turn = 6.28f * part(), length = 6 + 4 * part(), wide = length * 0.46f,
                        own = 0.68f + 0.32f * part();
            const vec2 way(std::cos(turn), std::sin(turn)), middle(part() * kSide, part() * kSide);
            for (float along = -length; along <= length; along += 0.5f)
                for (float across = -wide; across <= wide; across += 0.5f) {
                    const float edge = 1 - along * along / length / length;
                    if (std::abs(across) > wide * edge)
                        continue;
                    const vec2 at = middle + way * along + vec2(-way.y, way.x) * across + float(kSide);
                    light[size_t(int(at.y) % kSide * kSide + int(at.x) % kSide)] = own * (across < 0 ? 1.f : 0.87f);
                }
        }
        engine::Picture picture({kSide, kSide});
        for (int y = 0; y < kSide; ++y)
            for (int x = 0; x < kSide; ++x) {
                const bool isBark = std::min(x, kSide - x) < 5 && std::min(y, kSide - y) < 5; // what has no uvs
                const auto grey = uint8_t(isBark ? 240 : std::min(light[size_t(y * kSide + x)], 1.f) * 255);
                picture.At(x, y) = {grey, grey, grey, 255};
            }
        return picture.EncodePng();
    }();
    return png;
}

std::string Bytes(const Model& model)
{
    ModelFile file;
    const int root = file.AddNode("Thing");
    file.Extras(root) = {{"layer", model.isGround ? 21 : kSceneObject}, {"receivesShadows", model.isGround}};
    file.Draw(root, model.solid, {.shader = "Scene/rjSceneObj", .picture = model.isLeafy ? Leaves() : std::string()});
    if (!model.glowing.IsEmpty())
        file.Draw(root, model.glowing, {.shader = "Scene/rjSceneObj", .values = {{"_Emission", 1}}});
    file.Draw(root, model.roof, {.shader = "Scene/rjSceneObj", .picture = RoofTiles()});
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
    model.solid.Tube(
        {{at + vec3(0, 0.7f * size, 0), 0.012f, kTimber}, {at + vec3(0, 0.32f * size, 0), 0.012f, kTimber}}, 4);
    model.glowing.Tube({{at - vec3(0, 0.26f * size, 0), 0.13f * size, kLit * 0.85f},
                        {at, 0.23f * size, kLit},
                        {at + vec3(0, 0.26f * size, 0), 0.13f * size, kLit * 0.85f}},
                       10);
    for (const float y : {-0.3f, 0.27f})
        model.solid.Tube({{at + vec3(0, y * size, 0), 0.135f * size, kTimber},
                          {at + vec3(0, (y + 0.05f) * size, 0), 0.135f * size, kTimber}},
                         10);
    model.solid.Tube({{at - vec3(0, 0.3f * size, 0), 0.02f, {0.72f, 0.24f, 0.2f}},
                      {at - vec3(0, 0.62f * size, 0), 0.045f * size, {0.62f, 0.2f, 0.18f}}},
                     6);
    model.flames.push_back(at);
}

// Hipped, with corners that rise and ridges of pale clay. `fine` is how many pieces a side has from the eaves up.
void AddRoof(Model& model, vec3 eaves, vec2 size, float height, vec3 tint = vec3(1), int fine = 5)
{
    constexpr float kMetres = 2.4f; // the width of the picture; it is half as high
    const vec3 clay = vec3(0.52f, 0.55f, 0.57f) * (0.5f + 0.5f * tint);
    const float width = size.x, depth = size.y, ridge = std::max(0.f, width - depth * 0.8f) / 2,
                slope = std::hypot(height, depth / 2);
    const auto at = [&](float x, float z, float up) { // up: 0 at the eaves, 1 at the ridge; x and z from -1 to 1
        const float corner = std::pow(std::abs(x * z), 6.f), bow = up * up * 0.55f + up * 0.45f;
        return eaves + vec3(x * glm::mix(width / 2, ridge, up), height * bow + 0.4f * corner * (1 - up) * (1 - up),
                            z * glm::mix(depth / 2, 0.f, up));
    };
    const uint32_t across = uint32_t(fine) * 2;
    for (int side = 0; side < 4; ++side) {
        const bool isLong = side % 2 == 0;
        const float sign = side < 2 ? 1.f : -1.f;
        const auto point = [&](float along, float up) {
            return isLong ? at(along * sign, sign, up) : at(sign, -along * sign, up);
        };
        Solid sheet;
        for (int level = 0; level <= fine; ++level)
            for (uint32_t i = 0; i <= across; ++i) {
                const float along = float(i) * 2 / float(across) - 1, up = float(level) / float(fine);
                engine::ModelVertex& vertex = sheet.vertices.emplace_back();
                vertex.position = point(along, up);
                const float step = 0.02f;
                vertex.normal =
                    glm::normalize(glm::cross(point(along, up + step) - point(along, up - step),
                                              point(along + step, up * 0.9f) - point(along - step, up * 0.9f)));
                if (vertex.normal.y < 0)
                    vertex.normal = -vertex.normal;
                vertex.uv = vec2(isLong ? vertex.position.x : vertex.position.z, up * slope * 2) / kMetres;
                // Damp at the eaves, bleached towards the ridge, with moss where it found a hold.
                const vec3 place = vertex.position;
                const float worn = Noise(place.x * 0.9f + place.z * 0.7f + float(side) * 5, 31),
                            moss = Smooth(0.42f, 0.9f,
                                          Noise(place.x * 0.55f + place.z * 0.8f + float(side) * 9 + 60, 37)) *
                                   Smooth(1.1f, 0.1f, up + 0.5f * worn);
                const vec3 weathered = glm::mix(vec3(0.76f, 0.78f, 0.76f), vec3(0.97f, 0.98f, 0.99f),
                                                std::clamp(up * 1.3f + worn * 0.5f - 0.1f, 0.f, 1.f));
                Solid::SetColour(vertex, tint * glm::mix(weathered, vec3(0.62f, 0.76f, 0.50f), moss * 0.85f));
            }
        for (uint32_t level = 0; level < uint32_t(fine); ++level)
            for (uint32_t i = 0; i < across; ++i) {
                const uint32_t a = level * (across + 1) + i, b = a + across + 1;
                sheet.indices.insert(sheet.indices.end(), {a, b + 1, b, a, a + 1, b + 1});
            }
        model.roof.Add(sheet);
        Solid edge; // the board below the tiles' ends
        for (uint32_t i = 0; i <= across; ++i)
            for (const float down : {0.f, 0.15f}) {
                engine::ModelVertex& vertex = edge.vertices.emplace_back();
                vertex.position = point(float(i) * 2 / float(across) - 1, 0) - vec3(0, down, 0);
                vertex.normal = isLong ? vec3(0, 0, sign) : vec3(sign, 0, 0);
                Solid::SetColour(vertex, down > 0 ? kTimber * 0.7f : clay);
            }
        for (uint32_t i = 0; i < across; ++i)
            edge.indices.insert(edge.indices.end(), {i * 2, i * 2 + 1, i * 2 + 3, i * 2, i * 2 + 3, i * 2 + 2});
        model.solid.Add(edge);
    }
    model.solid.Block(eaves - vec3(0, 0.02f, 0), {width * 0.9f, 0.1f, depth * 0.9f}, kTimber * 0.8f);
    const float thick = fine > 3 ? 0.11f : 0.14f;
    for (const float x : {-1.f, 1.f})
        for (const float z : {-1.f, 1.f}) {
            std::vector<Ring> hip;
            for (const float up :
                 fine > 3 ? std::vector{-0.03f, 0.12f, 0.4f, 0.7f, 1.f} : std::vector{-0.03f, 0.3f, 1.f})
                hip.emplace_back(at(x, z, up) + vec3(0, 0.04f + (up < 0 ? 0.12f : 0.f), 0),
                                 thick * (up < 0 ? 0.7f : 1.f), clay * (0.85f + 0.15f * up));
            model.solid.Tube(hip, fine > 3 ? 5 : 4);
        }
    const vec3 top = eaves + vec3(0, height + 0.08f, 0);
    model.solid.Tube({{top + vec3(-ridge - 0.42f, 0.42f, 0), {0.05f, 0.06f}, clay * 0.8f},
                      {top + vec3(-ridge - 0.2f, 0.1f, 0), {0.15f, 0.14f}, clay},
                      {top + vec3(-ridge, 0.03f, 0), {0.16f, 0.14f}, clay * 1.1f},
                      {top + vec3(ridge, 0.03f, 0), {0.16f, 0.14f}, clay * 1.1f},
                      {top + vec3(ridge + 0.2f, 0.1f, 0), {0.15f, 0.14f}, clay},
                      {top + vec3(ridge + 0.42f, 0.42f, 0), {0.05f, 0.06f}, clay * 0.8f}},
                     6);
}

// No two roofs of a street were laid by the same hands.
vec3 RoofTint(int number)
{
    constexpr vec3 kTints[] = {
        {0.90f, 0.97f, 1.0f}, {1.0f, 0.95f, 0.90f}, {0.88f, 0.96f, 0.90f}, {0.97f, 0.97f, 0.97f}};
    return kTints[(number % 4 + 4) % 4];
}

// Walls with lit windows around them, and a roof: an upper floor, or a house too far away to see more.
void AddFloor(Model& model, vec3 foot, vec3 size, vec2 overhang, float roofHeight, vec3 tint, int fine)
{
    model.solid.Block(foot + vec3(0, size.y / 2, 0), size, kTimber * 1.1f);
    const int windows = std::max(2, int(size.x / 1.3f));
    const float step = size.x / float(windows);
    for (const float front : {-1.f, 1.f}) // from afar one sees only those that look at the smaller z
        for (int i = 0; i < (front > 0 && fine < 3 ? 0 : windows); ++i)
            for (const float leaf : {-0.17f, 0.17f})
                model.glowing.Block(foot + vec3((float(i) + 0.5f + leaf - float(windows) / 2) * step, size.y * 0.5f,
                                                front * size.z / 2),
                                    {step * 0.28f, size.y * 0.5f, 0.06f},
                                    kLit * (0.62f + 0.34f * Noise(float(i) * 2.7f + foot.y + size.x * 5, 17)));
    AddRoof(model, foot + vec3(0, size.y, 0), vec2(size.x, size.z) + overhang, roofHeight, tint, fine);
}

// A narrow side: beams over the plaster, and small windows as far from the corners as from each other.
void AddGable(Model& model, float x, float depth, float foot, float height)
{
    const float out = x < 0 ? -1.f : 1.f;
    const int windows = depth > 5 ? 2 : 1;
    const float step = depth / float(windows + 1);
    model.solid.Block({x, foot + 0.74f, 0}, {0.08f, 0.1f, depth}, kTimber * 0.9f);
    model.solid.Block({x, foot + height - 0.32f, 0}, {0.08f, 0.12f, depth}, kTimber);
    for (int i = 1; i <= windows; ++i) {
        const float z = float(i) * step - depth / 2;
        for (const float side : {-1.f, 1.f})
            model.solid.Block({x, foot + height / 2, z + side * 0.62f}, {0.09f, height, 0.11f}, kTimber * 0.95f);
        model.glowing.Block({x, foot + 1.45f, z}, {0.05f, 0.78f, 0.86f}, kLit * 0.72f);
        for (const float bar : {-0.43f, 0.f, 0.43f})
            model.solid.Block({x + out * 0.02f, foot + 1.45f, z + bar}, {0.05f, 0.8f, 0.04f}, kTimber);
        for (const float bar : {-0.38f, 0.f, 0.38f})
            model.solid.Block({x + out * 0.02f, foot + 1.45f + bar, z}, {0.05f, 0.04f, 0.9f}, kTimber);
    }
}

Model House(int width, int depth, bool isSeenFromBehind = true)
{
    const float w = float(width) - 0.9f, d = float(depth) - 0.9f, wall = 2.5f;
    Model house;
    Solid& solid = house.solid;
    solid.Block({0, 0.14f, 0}, {w + 0.5f, 0.28f, d + 0.5f}, kRock, {0.98f, 0.97f});
    solid.Block({0, 0.28f + wall / 2, 0}, {w, wall, d}, kPlaster);
    solid.Tint([&](const engine::ModelVertex& at) { return vec3(at.position.y < 0.6f ? 0.78f : 1.f); });
    const int bays = std::max(3, int(std::round(w / 1.7f)));
    for (const float front : {-1.f, 1.f})
        for (int i = 0; i <= bays; ++i) {
            const float x = -w / 2 + w * float(i) / float(bays), z = front * d / 2;
            solid.Tube({{{x, 0.2f, z}, 0.1f, kTimber * 0.8f}, {{x, 0.3f + wall, z}, 0.1f, kTimber}}, 4);
            if (i == bays || (front < 0 && !isSeenFromBehind))
                continue;
            const float middle = x + w / float(bays) / 2, half = w / float(bays) / 2 - 0.16f;
            if (front > 0 && i == bays / 2) { // the door
                solid.Block({middle, 1.3f, z + 0.02f}, {half * 1.9f, 2.0f, 0.08f}, kTimber * 0.75f);
                solid.Block({middle, 1.3f, z + 0.07f}, {0.04f, 2.0f, 0.04f}, kTimber * 0.5f);
                for (const float side : {-1.f, 1.f})
                    solid.Ball({middle + side * 0.1f, 1.3f, z + 0.09f}, vec3(0.04f), kBrass, 6);
                solid.Block({middle, 0.12f, z + 0.5f}, {half * 2.2f, 0.2f, 0.6f}, kRock * 1.1f);
                solid.Block({middle, 2.62f, z + 0.09f}, {half * 1.8f, 0.36f, 0.06f}, {0.24f, 0.2f, 0.2f}); // its sign
            } else { // paper windows, lit from within
                house.glowing.Block({middle, 1.65f, z}, {half * 1.8f, 1.1f, 0.06f}, kLit * (front > 0 ? 0.92f : 0.7f));
                for (int bar = 0; bar < 4; ++bar)
                    solid.Block({middle - half * 0.9f + half * 0.6f * float(bar), 1.65f, z + front * 0.03f},
                                {0.04f, 1.14f, 0.04f}, kTimber);
                for (const float y : {1.1f, 1.65f, 2.2f})
                    solid.Block({middle, y, z + front * 0.03f}, {half * 1.84f, 0.05f, 0.05f}, kTimber);
            }
        }
    if (isSeenFromBehind)
        for (const float side : {-1.f, 1.f})
            AddGable(house, side * w / 2, d, 0.28f, wall);
    const vec3 tint = RoofTint(width * 3 + depth);
    const float rise = 1.1f + 0.16f * d;
    AddRoof(house, {0, 0.28f + wall, 0}, {w + 1.7f, d + 1.7f}, rise, tint);
    if (width > 10) // a hall has a second roof above the first
        AddFloor(house, {0, 0.28f + wall + rise * 0.52f, 0}, {w * 0.56f, 1.35f, d * 0.42f}, vec2(1.6f), 1.3f, tint, 4);
    for (const float side : {-1.f, 1.f})
        HangLantern(house, {side * std::min(1.6f, w / 3), 2.05f, d / 2 + 0.62f}, 0.8f);
    house.size = {w, 3.6f, d};
    return house;
}

// A paper lantern between two wooden rims.
void PutLantern(Model& model, vec3 at, float size, int sides = 10)
{
    const vec3 up(0, size, 0), rim = kLit * vec3(0.92f, 0.74f, 0.66f);
    model.solid.Tube({{at - up * 0.95f, size * 0.62f, kTimber}, {at - up * 0.8f, size * 0.62f, kTimber}}, sides);
    model.glowing.Tube({{at - up * 0.8f, size * 0.55f, rim},
                        {at, size * 0.95f, kLit * vec3(0.98f, 0.92f, 0.9f)},
                        {at + up * 0.8f, size * 0.55f, rim}},
                       sides);
    model.solid.Tube({{at + up * 0.8f, size * 0.62f, kTimber}, {at + up * 0.95f, size * 0.5f, kTimber}}, sides);
}

// For pictures and glows: `right` and `up` are half of its size.
void AddQuad(Solid& to, vec3 middle, vec3 right, vec3 up, vec3 colour, float strength = 1)
{
    const uint32_t first = uint32_t(to.vertices.size());
    for (const vec2 corner : {vec2(0, 0), vec2(1, 0), vec2(1, 1), vec2(0, 1)}) {
        engine::ModelVertex& vertex = to.vertices.emplace_back();
        vertex.position = middle + right * (corner.x * 2 - 1) + up * (corner.y * 2 - 1);
        vertex.normal = {0, 0, -1};
        vertex.uv = corner;
        Solid::SetColour(vertex, colour);
        vertex.colour.a = uint8_t(std::clamp(strength, 0.f, 1.f) * 255);
    }
    to.indices.insert(to.indices.end(), {first, first + 2, first + 1, first, first + 3, first + 2});
}

// ---- What grows

// A ball of leaves. The picture is spread from its top, since one looks down on it.
void AddLeaves(Solid& tree, vec3 middle, vec3 size, vec3 colour, int sides)
{
    const size_t first = tree.vertices.size();
    tree.Ball(middle, size, colour * 1.22f, sides);
    for (size_t i = first; i < tree.vertices.size(); ++i) {
        const vec3 way = (tree.vertices[i].position - middle) / size;
        const vec2 out = vec2(way.x, way.z) / std::max(glm::length(vec2(way.x, way.z)), 1e-4f);
        tree.vertices[i].uv =
            out * std::acos(std::clamp(way.y, -1.f, 1.f)) * size.x * 1.4f + vec2(middle.x, middle.z) * 3.f;
    }
}

void AddCrown(Solid& tree, vec3 middle, float size, vec3 colour, unsigned seed)
{
    std::minstd_rand random(seed);
    const auto part = [&] { return float(random() % 1000) / 1000.f; };
    for (int i = 0; i < 9; ++i) {
        const float turn = 6.28f * part(), out = i ? size * 0.62f : 0;
        const vec3 at = middle + vec3(std::cos(turn) * out, (part() - 0.35f) * size * 0.9f, std::sin(turn) * out);
        const float own = size * (0.42f + 0.25f * part());
        AddLeaves(tree, at, {own, own * 0.78f, own}, colour * (0.86f + 0.3f * part()), 9);
    }
    tree.Tint([&](const engine::ModelVertex& at) {
        const float up = (at.position.y - middle.y) / size;
        return vec3(at.position.y > middle.y - size ? std::clamp(0.92f + 0.26f * up, 0.65f, 1.2f) : 1.f);
    });
}

Model Tree(int kind)
{
    constexpr vec3 kBark(0.38f, 0.29f, 0.23f);
    Model tree;
    Solid& solid = tree.solid;
    tree.isLeafy = true;
    tree.size = {0.7f, 3.2f, 0.7f};
    switch (kind) {
    case 0: // willow
        solid.Tube(
            {{{0, -0.1f, 0}, 0.2f, kBark}, {{0.08f, 0.9f, 0}, 0.14f, kBark}, {{0.02f, 2.2f, 0.05f}, 0.1f, kBark}}, 9);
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
        solid.Tube({{{0, -0.1f, 0}, 0.19f, kBark}, {{-0.06f, 1.1f, 0}, 0.12f, kBark}, {{0.1f, 2.1f, 0}, 0.08f, kBark}},
                   9);
        solid.Tube({{{-0.04f, 1.2f, 0}, 0.07f, kBark}, {{-0.5f, 2.0f, 0.2f}, 0.04f, kBark}}, 7);
        AddCrown(solid, {0.05f, 2.75f, 0}, 1.05f, {0.68f, 0.42f, 0.27f}, 11);
        break;
    case 2: // pine, in flat clouds
        solid.Tube({{{0, -0.1f, 0}, 0.18f, kBark * 0.9f},
                    {{0.14f, 1.2f, 0.05f}, 0.13f, kBark},
                    {{-0.1f, 2.4f, 0}, 0.09f, kBark},
                    {{0.05f, 3.3f, 0}, 0.05f, kBark}},
                   9);
        for (const auto& [x, y, z, size] : {std::tuple{0.5f, 1.9f, 0.2f, 0.62f},
                                            {-0.55f, 2.4f, -0.1f, 0.66f},
                                            {0.3f, 2.9f, -0.3f, 0.6f},
                                            {0.02f, 3.5f, 0.05f, 0.62f}}) {
            AddLeaves(solid, {x, y, z}, {size, size * 0.3f, size * 0.85f}, {0.24f, 0.40f, 0.34f}, 12);
            AddLeaves(solid, {x * 0.8f + 0.12f, y + 0.14f, z}, {size * 0.6f, size * 0.22f, size * 0.55f},
                      {0.32f, 0.48f, 0.38f}, 10);
        }
        break;
    default: // broad and green
        solid.Tube({{{0, -0.1f, 0}, 0.24f, kBark}, {{0, 0.5f, 0}, 0.16f, kBark}, {{0.05f, 1.9f, 0}, 0.12f, kBark}}, 9);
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
    lamp.solid.Block({0, 0.12f, 0}, {0.46f, 0.24f, 0.46f}, kRock, {0.85f, 0.85f});
    lamp.solid.Tube({{{0, 0.2f, 0}, 0.07f, kTimber}, {{0, 2.5f, 0}, 0.055f, kTimber}}, 8);
    lamp.solid.Tube({{{0, 2.42f, -0.1f}, 0.04f, kTimber}, {{0, 2.5f, 0.42f}, 0.03f, kTimber}}, 6);
    HangLantern(lamp, {0, 2.0f, 0.38f}, 1);
    lamp.size = {0.3f, 2.5f, 0.3f};
    return lamp;
}

// A piece along x, with a roof of tiles that goes on in the next one.
Model Wall(int length)
{
    const float l = float(length), high = 2.05f, wide = 1.02f, rise = 0.56f;
    Model wall;
    wall.solid.Block({0, 0.25f, 0}, {l, 0.5f, 1.5f}, kRock, {1, 0.92f});
    wall.solid.Block({0, high / 2, 0}, {l, high, 1.1f}, kPlaster * 0.92f);
    for (const float x : {-l / 2 + 0.25f, 0.f})
        wall.solid.Block({x, high / 2, 0}, {0.5f, high, 1.36f}, kRock * 0.95f, {0.9f, 0.94f});
    for (const float side : {-1.f, 1.f}) {
        Solid sheet;
        for (int level = 0; level <= 2; ++level)
            for (int i = 0; i <= length; ++i) {
                const float x = float(i) - l / 2, up = float(level) / 2;
                engine::ModelVertex& vertex = sheet.vertices.emplace_back();
                vertex.position = {x, high - 0.05f + rise * up * (0.8f + 0.2f * up), side * wide * (1 - up)};
                vertex.normal = glm::normalize(vec3(0, wide, side * rise));
                vertex.uv = {std::round(l / 2.4f) * x / l, up};
                const float worn = Noise(x * 0.9f + side * 20, 31);
                Solid::SetColour(vertex, glm::mix(vec3(0.95f, 0.97f, 0.96f), vec3(0.68f, 0.8f, 0.58f),
                                                  worn * (i % length == 0 ? 0 : 0.8f) * (1 - up)));
            }
        for (uint32_t level = 0; level < 2; ++level)
            for (uint32_t i = 0; i < uint32_t(length); ++i) {
                const uint32_t a = level * uint32_t(length + 1) + i, b = a + uint32_t(length) + 1;
                if (side > 0)
                    sheet.indices.insert(sheet.indices.end(), {a, b + 1, b, a, a + 1, b + 1});
                else
                    sheet.indices.insert(sheet.indices.end(), {a, b, b + 1, a, b + 1, a + 1});
            }
        wall.roof.Add(sheet);
        wall.solid.Block({0, high - 0.1f, side * (wide - 0.04f)}, {l, 0.12f, 0.08f}, kTimber * 0.8f);
    }
    wall.solid.Tube({{{-l / 2, high + rise - 0.02f, 0}, 0.13f, kTiles * 1.2f},
                     {{l / 2, high + rise - 0.02f, 0}, 0.13f, kTiles * 1.2f}},
                    6);
    wall.size = {l, 2.3f, 1.4f};
    return wall;
}

// Two lanterns of stone that carry a roof; one walks below it, across x. Its feet stand where walls end.
Model Gate(int length)
{
    const float l = float(length);
    Model gate;
    Solid& solid = gate.solid;
    for (const float side : {-1.f, 1.f}) {
        const float x = side * (l / 2 - 0.6f);
        solid.Block({x, 0.3f, 0}, {1.5f, 0.6f, 1.7f}, kRock, {0.88f, 0.9f});
        solid.Block({x, 1.7f, 0}, {0.9f, 2.3f, 1.1f}, kRock * 1.12f, {0.86f, 0.86f});
        solid.Block({x, 2.93f, 0}, {1.3f, 0.18f, 1.4f}, kRock * 0.95f);
        gate.glowing.Block({x, 3.4f, 0}, {0.82f, 0.76f, 0.92f}, kLit * 0.9f);
        for (const float corner : {-1.f, 1.f})
            for (const float front : {-1.f, 1.f})
                solid.Block({x + corner * 0.42f, 3.4f, front * 0.47f}, {0.16f, 0.78f, 0.16f}, kRock);
        solid.Block({x, 3.92f, 0}, {1.5f, 0.34f, 1.6f}, kRock * 1.05f, {0.5f, 0.5f});
    }
    const float inner = l - 2.6f;
    for (const float y : {2.75f, 3.35f})
        solid.Block({0, y, 0}, {inner + 0.4f, 0.24f, 0.34f}, kTimber);
    for (const float front : {-1.f, 1.f}) // its name
        solid.Block({0, 3.06f, front * 0.2f}, {1.5f, 0.5f, 0.06f}, {0.24f, 0.2f, 0.2f});
    AddRoof(gate, {0, 3.5f, 0}, {inner + 0.5f, 1.7f}, 0.6f, RoofTint(1), 3);
    for (const float side : {-1.f, 1.f})
        HangLantern(gate, {side * inner * 0.32f, 2.25f, 0}, 0.7f);
    gate.size = {l, 4, 1.6f};
    return gate;
}

Model Stone(int kind)
{
    Model stone;
    const float lean = float(kind % 3) * 0.05f;
    stone.solid.Ball({0, 0.3f, 0}, {0.46f, 0.42f, 0.4f}, kRock * 0.95f, 8);
    stone.solid.Ball({0.2f + lean, 0.16f, 0.2f}, {0.28f, 0.24f, 0.26f}, kRock * 1.08f, 7);
    stone.solid.Ball({-0.26f, 0.12f, 0.12f - lean}, {0.2f, 0.18f, 0.2f}, kRock * 0.85f, 7);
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
        solid.Block({0, 0.02f, z}, {w, 0.1f, 0.31f},
                    vec3(0.46f, 0.38f, 0.32f) * (0.9f + 0.3f * float(random() % 100) / 100));
    for (const float side : {-1.f, 1.f}) {
        const float x = side * (w / 2 - 0.12f);
        for (float z = -l / 2 + 0.3f; z < l / 2; z += (l - 0.6f) / std::round(l / 2)) {
            solid.Tube({{{x, -1.3f, z}, 0.1f, kTimber * 0.6f}, {{x, 1.0f, z}, 0.08f, kTimber}}, 8);
            solid.Ball({x, 1.06f, z}, vec3(0.1f), kTimber * 1.2f, 8);
        }
        for (const float z : {-0.5f, 0.f, 0.5f})
            PutLantern(bridge, {x, 1.34f, z * (l - 0.6f)}, 0.24f, 8);
        for (const float y : {0.45f, 0.85f})
            solid.Tube({{{x, y, -l / 2}, 0.045f, kTimber}, {{x, y, l / 2}, 0.045f, kTimber * 1.1f}}, 6);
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
        object.position = {piece.x * Terrain::kPieceSize, 0, piece.y * Terrain::kPieceSize};
        object.prefab = "Assets/Resource3D/ArtResource/Scene/Terrain/" + id + ".prefab";
        for (const std::string& name : drawn)
            object.lightMaps.push_back({name, name == "Terrain" ? i : -1, {1, 1, 0, 0}});
    }
    map.m_TerrainCount = uint32_t(pieces.x * pieces.y);
}

// Meadows around the map, as far as one sees from its edge. In small pieces, since fog is reckoned at their corners.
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
    solid.Tube(
        {{{0, -1.2f, 0}, 3.75f, kRock * 0.45f}, {{0, -0.12f, 0}, 3.62f, kRock * 0.7f}, {{0, 0, 0}, 3.56f, joint}}, 64);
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
    solid.Tube({{{0, -0.01f, 0}, 0.25f, kBrass * 0.6f}, {{0, 0.014f, 0}, 0.24f, kBrass * 0.7f}}, 24);
    solid.Tube({{{0, 0, 0}, 0.21f, stone}, {{0, 0.018f, 0}, 0.2f, stone * 1.1f}}, 24);

    for (int i = 0; i < 6; ++i) {
        const float turn = 1.0471976f * (float(i) + 0.5f);
        const vec3 at(std::sin(turn) * 3.35f, 0, std::cos(turn) * 3.35f);
        solid.Tube({{at, 0.075f, kTimber * 0.8f},
                    {at + vec3(0, 0.1f, 0), 0.05f, kTimber},
                    {at + vec3(0, 0.72f, 0), 0.045f, kTimber}},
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

constexpr vec3 kStagePlace(0, 4, 7.57f); // where the client puts the role, who looks at the smaller z

// A key of a timeline: looks from one place to another.
Json Look(float time, vec3 from, vec3 to)
{
    const vec3 way = glm::normalize(to - from);
    const float pitch = glm::degrees(-std::asin(way.y)), yaw = glm::degrees(std::atan2(way.x, way.z));
    return {time, {from.x, from.y, from.z}, {pitch, yaw, 0}};
}

constexpr float kRiver = 2.75f;
constexpr vec3 kEye(0, 6.5f, -4.2f); // where the one who comes looks from

// Lies beyond everything, and no haze covers it. Drawn when what hides it stands.
struct Look FarAway(int queue, std::string picture = {})
{
    return {.shader = "UI/Unlit/Detail",
            .values = {{"_Emission", 1 / 0.6}, {"_Queue", queue}, {"_ZWrite", 0}},
            .picture = std::move(picture)};
}

vec3 FarPoint(float turn, float up, float away)
{
    const float yaw = glm::radians(turn), pitch = glm::radians(up);
    return kEye + away * vec3(std::sin(yaw) * std::cos(pitch), std::sin(pitch), std::cos(yaw) * std::cos(pitch));
}

// Hills between random heights, which repeat after `round` steps along x.
float Hills(vec2 at, int round, int seed)
{
    const auto line = [&](float y) {
        const float whole = std::floor(at.x), part = Smooth(0, 1, at.x - whole);
        const auto corner = [&](int x) { return Noise(float((x % round + round) % round) + y * 61, seed); };
        return glm::mix(corner(int(whole)), corner(int(whole) + 1), part);
    };
    const float whole = std::floor(at.y);
    return glm::mix(line(whole), line(whole + 1), Smooth(0, 1, at.y - whole));
}

constexpr float kLowSky = -3, kHighSky = 62, kSkyTurn = 100; // degrees of the picture

// The last light of the day under the first of the night, with thin clouds.
std::string EveningSky()
{
    constexpr std::pair<float, vec3> kColours[] = {{-3, {0.80f, 0.57f, 0.50f}}, {1.5f, {0.92f, 0.66f, 0.50f}},
                                                   {5, {0.80f, 0.52f, 0.50f}},  {10, {0.54f, 0.40f, 0.52f}},
                                                   {17, {0.31f, 0.30f, 0.48f}}, {28, {0.16f, 0.21f, 0.39f}},
                                                   {62, {0.06f, 0.10f, 0.22f}}};
    constexpr int kSide = 512; // wide clouds need less across
    engine::Picture picture({kSide, kSide});
    for (int y = 0; y < kSide; ++y)
        for (int x = 0; x < kSide; ++x) {
            const float up = kLowSky + (kHighSky - kLowSky) * (1 - (float(y) + 0.5f) / kSide), turn = float(x) / kSide;
            size_t i = 1;
            while (i + 1 < std::size(kColours) && up > kColours[i].first)
                ++i;
            const auto& [low, lowColour] = kColours[i - 1];
            const auto& [high, highColour] = kColours[i];
            vec3 colour = glm::mix(lowColour, highColour, std::clamp((up - low) / (high - low), 0.f, 1.f));
            // Long streaks, lit from below by what the sun left behind.
            const auto cloud = [&](float lift) {
                const float at = up + lift + 2.2f * Hills({turn * 6, 3}, 6, 41);
                float sum = 0, part = 0.52f;
                for (int layer = 0, round = 5; layer < 5; ++layer, round *= 2, part *= 0.52f)
                    sum += part * Hills({turn * float(round), at * 0.16f * float(1 << layer)}, round, 50 + layer);
                return Smooth(0.47f, 0.74f, sum);
            };
            const float here = cloud(0), below = cloud(-0.9f);
            const float high01 = std::clamp(up / 30, 0.f, 1.f);
            const vec3 shade = glm::mix(vec3(0.62f, 0.42f, 0.48f), vec3(0.20f, 0.23f, 0.38f), high01);
            const vec3 lit = glm::mix(vec3(1.0f, 0.74f, 0.56f), vec3(0.52f, 0.42f, 0.54f), high01);
            const vec3 veil = glm::mix(shade, lit, std::clamp(0.35f + (here - below) * 1.6f, 0.f, 1.f));
            colour = glm::mix(colour, veil, here * 0.62f * Smooth(48, 26, up) * Smooth(0, 4, up));
            const vec3 bytes = glm::clamp(colour, 0.f, 1.f) * 255.f + Noise(float(x * 7 + y * 13), 3);
            picture.At(x, y) = {uint8_t(bytes.r), uint8_t(bytes.g), uint8_t(bytes.b), 255};
        }
    return picture.EncodePng();
}

std::string Moon()
{
    Painter to({256, 256});
    to.Fill(Around(Colour(0xffe9c4, 0.34f), Colour(0xffd9b0, 0), vec2(0), 124));
    to.Fill(Disc(vec2(0), 76), Around(Colour(0xfffaea), Colour(0xfbe3b6), {-20, 24}, 120), 2.5f);
    const std::tuple<vec2, float, float> seas[] = {{{-24, 26}, 24, 0.20f}, {{6, 34}, 17, 0.18f},
                                                   {{26, 10}, 22, 0.17f},  {{-38, -4}, 18, 0.15f},
                                                   {{2, -14}, 14, 0.10f},  {{20, -40}, 12, 0.10f}};
    for (const auto& [at, radius, strength] : seas)
        to.Fill(Common(Disc(at, radius), Disc(vec2(0), 72)), Plain(Colour(0xc9a98c, strength)), 14);
    return to.picture.EncodePng();
}

constexpr float kMoonTurn = 18.2f, kMoonUp = 15.2f;

void AddSky(ModelFile& file, int scene)
{
    constexpr int kAcross = 26, kUp = 7;
    constexpr float kSide = 112, kAway = 200; // degrees to each side, metres
    Solid sky;
    for (int y = 0; y <= kUp; ++y)
        for (int x = 0; x <= kAcross; ++x) {
            const float turn = kSide * (float(x) * 2 / kAcross - 1),
                        up = kLowSky + (kHighSky - kLowSky) * float(y) / kUp;
            engine::ModelVertex& vertex = sky.vertices.emplace_back();
            vertex.position = FarPoint(turn, up, kAway);
            vertex.normal = {0, 0, -1};
            vertex.uv = {turn / kSkyTurn + 0.37f, std::clamp(float(y) / kUp, 0.002f, 0.998f)};
            const float west = std::exp(-std::pow((turn + 14) / 46, 2.f)); // where the sun went down
            Solid::SetColour(vertex, glm::mix(vec3(0.62f, 0.74f, 0.94f), vec3(1), west));
        }
    for (uint32_t y = 0; y < kUp; ++y)
        for (uint32_t x = 0; x < kAcross; ++x) {
            const uint32_t a = y * (kAcross + 1) + x, b = a + kAcross + 1;
            sky.indices.insert(sky.indices.end(), {a, b, b + 1, a, b + 1, a + 1});
        }
    const int far = file.AddNode("Sky", scene);
    file.Extras(far)["shadows"] = "off";
    file.Draw(far, sky, FarAway(2400, EveningSky()));

    Solid moon;
    const float wide = 190 * std::tan(glm::radians(2.5f)) * 128 / 76;
    AddQuad(moon, FarPoint(kMoonTurn, kMoonUp, 190),
            {wide * std::cos(glm::radians(kMoonTurn)), 0, -wide * std::sin(glm::radians(kMoonTurn))}, {0, wide, 0},
            vec3(1));
    file.Draw(far, moon, FarAway(2410, Moon()));

    // Mountains in the haze, one behind the other.
    Solid hills;
    for (const auto& [away, height, colour, seed] :
         {std::tuple{180.f, 7.5f, vec3(0.56f, 0.42f, 0.50f), 71}, {165.f, 5.0f, vec3(0.42f, 0.35f, 0.45f), 83}}) {
        const uint32_t first = uint32_t(hills.vertices.size());
        constexpr uint32_t kSteps = 90;
        for (uint32_t i = 0; i <= kSteps; ++i) {
            const float turn = kSide * (float(i) * 2 / kSteps - 1);
            const float top =
                height * (0.25f + 0.5f * Noise(turn / 17 + 40, seed) + 0.2f * Noise(turn / 6 + 40, seed + 1) +
                          0.08f * Noise(turn / 2.4f + 60, seed + 2));
            for (const float up : {-2.f, top}) {
                engine::ModelVertex& vertex = hills.vertices.emplace_back();
                vertex.position = FarPoint(turn, up, away);
                vertex.normal = {0, 0, -1};
                Solid::SetColour(vertex, up < 0 ? vec3(0.84f, 0.60f, 0.52f) : colour);
            }
            if (i < kSteps) {
                const uint32_t a = first + i * 2;
                hills.indices.insert(hills.indices.end(), {a, a + 1, a + 3, a, a + 3, a + 2});
            }
        }
    }
    file.Draw(far, hills, FarAway(2420));

    Solid stars; // the evening star is the first of them
    for (int i = 0; i < 60; ++i) {
        const float turn = i ? -75 + 150 * Noise(float(i) * 3.7f, 91) : -21.f,
                    up = i ? 17 + 40 * Noise(float(i) * 5.1f, 92) : 18.5f;
        const float size = i ? 0.7f + 1.1f * std::pow(Noise(float(i) * 2.3f, 93), 3.f) : 5.f;
        AddQuad(stars, FarPoint(turn, up, 185), {size, 0, 0}, {0, size, 0}, {1, 0.96f, 0.86f},
                i ? 0.4f + 0.6f * Smooth(17, 40, up) : 1);
    }
    file.Draw(far, stars, {.shader = "World/Star"});
}

// Still water as far as the other bank; the sky's colours lie on it where one looks flat over it.
void AddWater(ModelFile& file, int scene)
{
    constexpr int kAcross = 30, kAlong = 14;
    Solid water;
    for (int z = 0; z <= kAlong; ++z)
        for (int x = 0; x <= kAcross; ++x) {
            engine::ModelVertex& vertex = water.vertices.emplace_back();
            vertex.position = {float(x - kAcross / 2) * 5, kRiver, float(z) * 3.4f - 12};
            vertex.normal = {0, 1, 0};
            const float far = Smooth(6, 36, vertex.position.z);
            Solid::SetColour(vertex, glm::mix(vec3(0.13f, 0.24f, 0.36f), vec3(0.50f, 0.40f, 0.46f), far));
            vertex.colour.a = 240;
        }
    for (uint32_t z = 0; z < kAlong; ++z)
        for (uint32_t x = 0; x < kAcross; ++x) {
            const uint32_t a = z * (kAcross + 1) + x, b = a + kAcross + 1;
            water.indices.insert(water.indices.end(), {a, b, b + 1, a, b + 1, a + 1});
        }
    const int river = file.AddNode("Water", scene);
    file.Extras(river) = {{"layer", 4}, {"shadows", "off"}, {"receivesShadows", true}};
    file.Draw(river, water, {.shader = "Scene/rjWater"});
    file.AddComponent(river, "Sea", {{"waveHeight", 0.05}, {"waveLength", 2.7}, {"waveFrequency", 0.3}});
}

// A light's way over the water towards the eye: short strokes, as ripples break it.
void AddGlimmer(Solid& to, vec3 lamp, float size, vec3 colour, float strength, int seed)
{
    const vec2 from(lamp.x, lamp.z), eye(kEye.x, kEye.z);
    const float up = std::max(lamp.y - kRiver, 0.15f), away = glm::distance(from, eye),
                mirrored = away * up / (up + kEye.y - kRiver);
    const vec2 way = (eye - from) / away;
    const int count = 5 + int(std::min(mirrored, 14.f) / 2);
    for (int i = 0; i < count; ++i) {
        const float part = float(i) / float(count - 1), out = mirrored * (0.45f + 1.25f * part);
        if (out > away * 0.86f)
            break;
        const vec2 at = from + way * out + vec2((Noise(float(i) * 1.7f, seed) - 0.5f) * size * 0.8f, 0);
        const float near = 1 - std::abs(part - 0.4f) * 1.25f,
                    wide = size * (0.7f + 0.6f * Noise(float(i) * 2.9f, seed + 1));
        AddQuad(to, {at.x, kRiver + 0.07f, at.y}, {wide, 0, 0}, {0, 0, 0.16f + mirrored * 0.05f}, colour,
                strength * std::max(near, 0.12f));
    }
}

// Light around what glows.
void AddHalo(Solid& to, vec3 at, float size, float strength)
{
    AddQuad(to, at - vec3(0, 0, 0.3f), {size, 0, 0}, {0, size, 0}, {1, 0.62f, 0.28f}, strength);
}

// Five floors of lights, the last of them a lantern: what boats steer by.
Model Tower()
{
    Model tower;
    tower.solid.Block({0, 0.5f, 0}, {8, 1, 8}, kRock, {0.94f, 0.94f});
    float foot = 1;
    for (int i = 0; i < 5; ++i) {
        const float wide = 5.4f - 0.72f * float(i), high = 2.5f - 0.16f * float(i);
        AddFloor(tower, {0, foot, 0}, {wide, high, wide}, vec2(2.5f - 0.2f * float(i)), i == 4 ? 2.6f : 1.15f,
                 RoofTint(0), 3);
        foot += high + 0.62f;
    }
    tower.solid.Tube({{{0, foot + 1.7f, 0}, 0.12f, kBrass}, {{0, foot + 3.6f, 0}, 0.03f, kBrass}}, 6);
    tower.glowing.Ball({0, foot + 2.3f, 0}, vec3(0.34f), kLit, 8);
    return tower;
}

// On its way home, with a lantern at the bow.
Model Boat()
{
    Model boat;
    const auto hull = [](float x, float wide, float up) { return Ring({x, up, 0}, vec2(0.2f, wide), kTimber * 0.55f); };
    boat.solid.Tube({hull(-2.9f, 0.12f, 0.5f), hull(-1.9f, 0.5f, 0.18f), hull(0, 0.66f, 0.1f), hull(1.9f, 0.5f, 0.18f),
                     hull(2.9f, 0.12f, 0.55f)},
                    8);
    boat.solid.Tube({{{-1.1f, 0.3f, 0}, {0.76f, 0.62f}, {0.62f, 0.50f, 0.34f}},
                     {{-0.1f, 0.34f, 0}, {0.80f, 0.64f}, {0.50f, 0.40f, 0.28f}},
                     {{0.9f, 0.3f, 0}, {0.76f, 0.62f}, {0.64f, 0.52f, 0.36f}}},
                    10);
    boat.solid.Tube(
        {{{-2.0f, 0.2f, 0}, 0.17f, {0.20f, 0.24f, 0.32f}}, {{-2.0f, 0.95f, 0}, 0.13f, {0.24f, 0.28f, 0.36f}}}, 8);
    boat.solid.Ball({-2.0f, 1.1f, 0}, vec3(0.11f), {0.5f, 0.36f, 0.28f}, 8);
    boat.solid.Tube({{{-2.0f, 1.13f, 0}, 0.3f, {0.55f, 0.46f, 0.30f}}, {{-2.0f, 1.32f, 0}, 0.03f, {0.6f, 0.5f, 0.32f}}},
                    10);
    boat.solid.Tube({{{-2.3f, 1.5f, 0.2f}, 0.025f, kTimber}, {{-3.2f, -0.3f, 0.3f}, 0.03f, kTimber}}, 4);
    boat.solid.Tube({{{2.3f, 0.3f, 0}, 0.03f, kTimber}, {{2.5f, 1.25f, 0}, 0.02f, kTimber}}, 4);
    PutLantern(boat, {2.52f, 1.05f, 0}, 0.17f);
    boat.flames.emplace_back(2.52f, 1.05f, 0);
    return boat;
}

void AddTown(ModelFile& file, int scene)
{
    Model stage = Terrace(), town;
    Solid glimmer;
    const auto putInto = [](Model& all, const Model& model, vec3 place, float turn, float scale) {
        const glm::mat4 at = At(place, turn, vec3(scale));
        all.solid.Add(model.solid, at);
        all.glowing.Add(model.glowing, at);
        all.roof.Add(model.roof, at);
        for (const vec3& flame : model.flames)
            all.flames.emplace_back(at * glm::vec4(flame, 1));
    };
    Model near;
    putInto(near, stage, kStagePlace, 0, 1);
    const std::vector<vec3> candles = near.flames;
    const auto put = [&](const Model& model, vec3 place, float turn, float scale = 1) {
        putInto(town, model, place, turn, scale);
    };

    // A street along the water, roofs on the slope behind it, and the tower.
    town.solid.Block({0, 2.5f, 50}, {170, 1.5f, 36}, vec3(0.36f, 0.36f, 0.33f), {0.99f, 0.95f});
    for (const auto& [x, z, wide, high] : {std::tuple{16.f, 66.f, 38.f, 9.f}, {-30.f, 70.f, 40.f, 6.5f}})
        town.solid.Ball({x, 2.5f, z}, {wide, high, 22}, {0.26f, 0.33f, 0.27f}, 20);
    for (int i = -4; i <= 4; ++i) {
        const float x = float(i) * 8.5f + float((i * 7 + 40) % 5) * 0.6f, z = 36 + float((i * 5 + 40) % 4) * 2.2f;
        put(House(6 + (i + 8) % 3, 5, false), {x, 3.25f, z}, 180 + float((i * 11 + 44) % 9 - 4), 1.1f);
        if (i % 2 == 0)
            put(Lamp(), {x + 3.9f, 3.2f, z - 4.6f}, 180);
        put(Tree((i + 8) % 3 + 1), {x - 4.2f, 3.2f, z + 4.5f}, float(i * 50 + 200), 1.35f);
    }
    for (int i = 0; i < 11; ++i) {
        const float x = -46 + float(i) * 8.6f + 3 * Noise(float(i) * 2.3f, 5), z = 50 + 5 * Noise(float(i) * 3.1f, 6);
        const float slope = x > -8 ? 1 - std::pow((x - 16) / 40, 2.f) : 1 - std::pow((x + 30) / 42, 2.f);
        Model far;
        AddFloor(far, {0, 0, 0}, {5.5f + 3 * Noise(float(i) * 1.9f, 7), 2.9f, 4.5f}, vec2(1.7f), 2.1f, RoofTint(i), 2);
        put(far, {x, 3.0f + 4.4f * std::max(slope, 0.f), z}, float((i * 13) % 30) - 15);
    }
    constexpr vec3 kTowerPlace(26, 8.2f, 58);
    put(Tower(), kTowerPlace, 12, 1.15f);
    for (int i = 0; i < 12; ++i) {
        const float side = i % 2 ? 1.f : -1.f;
        put(Reeds(i % 3),
            {side * (6.6f + float(i * 5 % 7) * 0.9f) + (i % 2 ? 2.4f : 0.f), kRiver, 7 + float(i * 7 % 13) * 0.8f},
            float(i * 77 % 360), 1.25f);
    }
    const std::vector<vec3> lamps = town.flames;
    for (const auto& [x, z, turn] : {std::tuple{-10.5f, 20.f, 12.f}, {15.5f, 28.f, 168.f}})
        put(Boat(), {x, kRiver, z}, turn, 1.1f);

    // Lanterns that people let drift, the nearer the larger.
    Model drifting;
    for (int i = 0; i < 34; ++i) {
        const float turn = float(i) * 2.399963f, away = 5 + float(i * 7 % 34) * 0.6f;
        const vec3 at =
            kStagePlace + vec3(std::sin(turn) * away, kRiver - kStagePlace.y + 0.14f, std::cos(turn) * away);
        if (at.z < 2)
            continue;
        PutLantern(drifting, at, 0.15f);
        AddHalo(glimmer, at, 0.55f, 0.5f);
        AddQuad(glimmer, at - vec3(0, 0.08f, 0.12f), {0.75f, 0, 0}, {0, 0, 0.75f}, {1, 0.55f, 0.22f}, 0.55f);
        AddGlimmer(glimmer, at, 0.16f, {1, 0.62f, 0.28f}, 0.7f, i);
    }
    near.solid.Add(drifting.solid);
    near.glowing.Add(drifting.glowing);

    int seed = 100;
    for (const vec3& lamp : town.flames) {
        AddHalo(glimmer, lamp, 1.25f, 0.42f);
        AddGlimmer(glimmer, lamp, 0.42f, {1, 0.60f, 0.26f}, 0.62f, seed += 3);
    }
    for (const vec3& candle : candles)
        AddHalo(glimmer, candle, 0.8f, 0.34f);
    for (int i = 0; i < 5; ++i)
        AddHalo(glimmer, kTowerPlace + vec3(0, 3.4f + 3.1f * float(i), -4), 4.6f - 0.5f * float(i), 0.26f);
    AddGlimmer(glimmer, {kTowerPlace.x * 0.7f, 16, 40}, 1.1f, {1, 0.62f, 0.30f}, 0.34f, 7);
    // The moon's path.
    for (int i = 0; i < 44; ++i) {
        const float out = 9 + 27 * std::pow(float(i) / 43, 1.3f), yaw = glm::radians(kMoonTurn);
        const float wide = 0.35f + 0.045f * out,
                    shift = (Noise(float(i) * 7.7f, 61) - 0.5f) * (0.6f + out * 0.075f) * 1.6f;
        AddQuad(glimmer, {kEye.x + std::sin(yaw) * out + shift, kRiver + 0.08f, kEye.z + std::cos(yaw) * out},
                {wide, 0, 0}, {0, 0, 0.14f + out * 0.013f}, {1, 0.86f, 0.68f},
                0.20f + 0.22f * Noise(float(i) * 3.3f, 62));
    }
    // Haze over the far water.
    for (int i = 0; i < 7; ++i)
        AddQuad(glimmer, {-48 + float(i) * 16, 4.2f, 31.5f}, {16, 0, 0}, {0, 2.3f, 0}, {0.80f, 0.52f, 0.48f}, 0.20f);

    const auto draw = [&](const char* name, const Model& model, int layer) {
        const int node = file.AddNode(name, scene);
        file.Extras(node) = {{"layer", layer}, {"receivesShadows", true}};
        file.Draw(node, model.solid, {.shader = "Scene/rjSceneObj"});
        file.Draw(node, model.glowing, {.shader = "Scene/rjSceneObj", .values = {{"_Emission", 1}}});
        file.Draw(node, model.roof, {.shader = "Scene/rjSceneObj", .picture = RoofTiles()});
    };
    draw("Stage", near, 0);
    draw("Town", town, kSceneObject);
    AddWater(file, scene);
    const int lights = file.AddNode("Glimmer", scene);
    file.Extras(lights)["shadows"] = "off";
    file.Draw(lights, glimmer, {.shader = "World/Soft"});
    for (const vec3& flame : candles) {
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
    const int flies = file.AddNode("Fireflies", scene, {0, kRiver + 0.9f, 14});
    file.AddComponent(
        flies, "ParticleSystem",
        {{"rate", 9},
         {"lifetime", 5},
         {"speed", 0.2},
         {"spread", 180},
         {"room", {13, 0.8, 8}},
         {"size", 0.13},
         {"endSize", 0.6},
         {"most", 50},
         {"colour",
          Json::array(
              {{0, 0.8, 1, 0.4, 0}, {0.3, 0.85, 1, 0.45, 0.9}, {0.6, 1, 0.9, 0.4, 0.4}, {1, 0.8, 1, 0.4, 0}})}});
}

void AddLoginScene(const std::string&, const std::string&)
{
    ModelFile file;
    const int scene = file.AddNode("Scene");
    file.AddComponent(scene, "SceneryLook",
                      {{"fog", {0.52, 0.39, 0.47}},
                       {"fogRange", {24, 130}},
                       {"sky", {0.44, 0.46, 0.62}},
                       {"ground", {0.34, 0.28, 0.32}}});
    // Lamplight on the terrace, from the viewer's left; on the town lies what is left of the day.
    const int light = file.AddNode("RealTimeLight", scene, {0, 20, 0}, glm::quat(glm::radians(vec3(30, 42, 0))));
    file.AddComponent(light, "Light",
                      {{"colour", {1.0, 0.83, 0.64}}, {"intensity", 1.05}, {"layers", ~(1u << kSceneObject)}});
    const int dusk = file.AddNode("Dusk", scene, {0, 20, 0}, glm::quat(glm::radians(vec3(24, 58, 0))));
    file.AddComponent(dusk, "Light",
                      {{"colour", {0.62, 0.44, 0.42}}, {"intensity", 0.5}, {"layers", 1u << kSceneObject}});
    AddSky(file, scene);
    AddTown(file, scene);

    const Json camera = {
        {"fieldOfView", 40}, {"background", {0.16, 0.20, 0.36, 1}}, {"farthest", 260}, {"layers", 0xFFFFFFDFu}};
    const vec3 town(0, 8.9f, 38);
    const int login = file.AddNode("Login");
    const auto addCamera = [&](const char* name, int parent, vec3 place) {
        const int node = file.AddNode(name, parent, place);
        file.Extras(node)["tag"] = "MainCamera"; // taps count where one of these looks
        file.AddComponent(node, "Camera", camera);
    };
    addCamera("LoginCamera", login, kEye);
    const int ride = file.AddNode("Timeline_Login");
    file.AddComponent(
        ride, "Timeline",
        {{"duration", 1.6},
         {"tracks",
          Json::array({{{"source", "LoginCamera"},
                        {"keys", Json::array({Look(0, kEye, town),
                                              Look(1.6f, {0, 5.2f, 2.2f}, kStagePlace + vec3(0, 1.2f, 0))})}}})}});

    const int stage = file.AddNode("ScenePersistent");
    file.Extras(stage)["active"] = false;
    addCamera("StageCamera", stage, {0, 5.2f, 3});
    // For each role a way of its own, from wherever its entrance begins to the place from which one looks at it.
    Json tracks = Json::array();
    for (int slot = 0; slot < 8; ++slot) {
        const float side = slot % 2 ? 1.f : -1.f;
        const vec3 figure = kStagePlace + vec3(0, 1.06f, 0);
        tracks.push_back({{"source", fmt::format("Camera{}", slot + 1)},
                          {"object", slot == 0 ? "StageCamera" : ""},
                          {"keys", Json::array({Look(0, {side * 0.2f, 4.75f, 3.2f}, figure + vec3(0, 0.35f, 0)),
                                                Look(2.5f, {side * 0.15f, 5.3f, 3.1f}, figure),
                                                Look(6, {0, 4.95f, 3.0f}, figure)})}});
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

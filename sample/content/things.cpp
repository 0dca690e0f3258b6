#include "sample/content/things.h"

#include "sample/content/painter.h"

#include <algorithm>
#include <cmath>
#include <random>

namespace sample {

using glm::vec2;
using glm::vec3;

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

namespace {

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

} // namespace

int AddFlame(ModelFile& file, int parent, vec3 at)
{
    const int flame = file.AddNode("Flame", parent, at);
    file.AddComponent(
        flame, "ParticleSystem",
        {{"rate", 3},
         {"lifetime", 1.6},
         {"speed", 0.12},
         {"size", 0.9},
         {"endSize", 1.3},
         {"radius", 0.04},
         {"most", 8},
         {"colour", Json::array({{0, 1, 0.62, 0.25, 0}, {0.4, 1, 0.6, 0.25, 0.22}, {1, 1, 0.5, 0.2, 0}})}});
    return flame;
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
    for (const vec3& flame : model.flames)
        file.Extras(AddFlame(file, root, flame))["layer"] = 1;
    return file.Bytes();
}

// ---- Houses

namespace {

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

} // namespace

vec3 RoofTint(int number)
{
    constexpr vec3 kTints[] = {
        {0.90f, 0.97f, 1.0f}, {1.0f, 0.95f, 0.90f}, {0.88f, 0.96f, 0.90f}, {0.97f, 0.97f, 0.97f}};
    return kTints[(number % 4 + 4) % 4];
}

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

namespace {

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

} // namespace

Model House(int width, int depth, bool isSeenFromBehind)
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

void PutLantern(Model& model, vec3 at, float size, int sides)
{
    const vec3 up(0, size, 0), rim = kLit * vec3(0.92f, 0.74f, 0.66f);
    model.solid.Tube({{at - up * 0.95f, size * 0.62f, kTimber}, {at - up * 0.8f, size * 0.62f, kTimber}}, sides);
    model.glowing.Tube({{at - up * 0.8f, size * 0.55f, rim},
                        {at, size * 0.95f, kLit * vec3(0.98f, 0.92f, 0.9f)},
                        {at + up * 0.8f, size * 0.55f, rim}},
                       sides);
    model.solid.Tube({{at + up * 0.8f, size * 0.62f, kTimber}, {at + up * 0.95f, size * 0.5f, kTimber}}, sides);
}

void AddQuad(Solid& to, vec3 middle, vec3 right, vec3 up, vec3 colour, float strength)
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

namespace {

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

} // namespace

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

} // namespace sample

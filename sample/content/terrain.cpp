#include "sample/content/terrain.h"

#include "sample/content/painter.h"

#include <glm/geometric.hpp>

#include <algorithm>
#include <array>
#include <cmath>

namespace sample {

using engine::Picture;
using engine::Pixel;
using glm::ivec2;
using glm::vec2;
using glm::vec3;

namespace {

constexpr float kDeep = 0.9f, kWaterLevel = -0.24f;
constexpr int kBeyond = 28; // tiles outside the map that one can still see
constexpr int kSquare = 16; // a road that is at least so wide

float Random(int x, int y, int seed)
{
    uint32_t n = uint32_t(x) * 374761393u + uint32_t(y) * 668265263u + uint32_t(seed) * 2246822519u;
    n = (n ^ n >> 13) * 1274126177u;
    return float((n ^ n >> 16) & 0xffff) / 65535.f;
}

// Soft hills between random heights, which repeat after `round` steps.
float Noise(vec2 at, int round, int seed)
{
    const vec2 cell = glm::floor(at), part = at - cell, soft = part * part * (3.f - 2.f * part);
    const auto corner = [&](int x, int y) {
        const int cx = int(cell.x) + x, cy = int(cell.y) + y;
        return Random((cx % round + round) % round, (cy % round + round) % round, seed);
    };
    return glm::mix(glm::mix(corner(0, 0), corner(1, 0), soft.x), glm::mix(corner(0, 1), corner(1, 1), soft.x), soft.y);
}

float Layers(vec2 at, int round, int seed)
{
    return Noise(at, round, seed) * 0.5f + Noise(at * 2.f, round * 2, seed + 1) * 0.3f +
           Noise(at * 4.f, round * 4, seed + 2) * 0.2f;
}

// ---- Pictures that repeat, 512 pixels for some metres

constexpr int kSide = 512;

template <class Paint>
std::string Tiling(Paint paint)
{
    Picture picture({kSide, kSide});
    for (int y = 0; y < kSide; ++y)
        for (int x = 0; x < kSide; ++x) {
            const vec3 colour = glm::clamp(paint(vec2(x, y) / float(kSide)), 0.f, 1.f) * 255.f + 0.5f;
            picture.At(x, y) = {uint8_t(colour.r), uint8_t(colour.g), uint8_t(colour.b), 255};
        }
    return picture.EncodePng();
}

// Blades lie over each other, lighter towards their tips.
std::string Grass()
{
    std::vector<float> light(kSide * kSide, 0.35f);
    for (int i = 0; i < 5200; ++i) {
        const float turn = Random(i, 1, 7) * 6.2831853f, length = 10 + Random(i, 2, 7) * 16,
                    own = 0.42f + Random(i, 5, 7) * 0.5f;
        const vec2 way(std::cos(turn), std::sin(turn)), from(Random(i, 3, 7) * kSide, Random(i, 4, 7) * kSide);
        for (float at = 0; at < length; at += 0.5f)
            for (float across = -1; across <= 1; across += 0.5f) {
                const vec2 point = from + way * at + vec2(-way.y, way.x) * across * (1 - at / length);
                const int x = (int(std::floor(point.x)) % kSide + kSide) % kSide,
                          y = (int(std::floor(point.y)) % kSide + kSide) % kSide;
                light[size_t(y * kSide + x)] = own * (0.6f + 0.5f * at / length);
            }
    }
    return Tiling([&](vec2 at) {
        const float blade = light[size_t(int(at.y * kSide) * kSide + int(at.x * kSide))],
                    patch = Layers(at * 4.f, 4, 3);
        return glm::mix(vec3(0.25f, 0.36f, 0.22f), vec3(0.62f, 0.68f, 0.36f), blade * 0.75f + patch * 0.3f);
    });
}

struct Cell {
    float edge = 9; // how near the border to the next stone is
    ivec2 stone{0};
};

Cell StoneAt(vec2 at, int round, int seed)
{
    const ivec2 cell(glm::floor(at));
    float first = 9, second = 9;
    Cell found;
    for (int y = -1; y <= 1; ++y)
        for (int x = -1; x <= 1; ++x) {
            const ivec2 one = cell + ivec2(x, y), own = ((one % round) + round) % round;
            const vec2 middle =
                vec2(one) + 0.2f + 0.6f * vec2(Random(own.x, own.y, seed), Random(own.x, own.y, seed + 1));
            const vec2 away = glm::abs(at - middle);
            const float distance = std::pow(std::pow(away.x, 3.f) + std::pow(away.y, 3.f), 1 / 3.f); // rather square
            if (distance < first) {
                second = first;
                first = distance;
                found.stone = own;
            } else {
                second = std::min(second, distance);
            }
        }
    found.edge = second - first;
    return found;
}

// Slabs in rows, worn by feet: quiet from above, with moss in some joints.
std::string Paving()
{
    constexpr int kRows = 8, kAcross = 5; // in four metres
    return Tiling([](vec2 at) {
        const vec2 bent = at + 0.006f * vec2(Noise(at * 16.f, 16, 5) - 0.5f, Noise(at * 16.f, 16, 6) - 0.5f);
        const float high = bent.y * kRows;
        const int row = int(std::floor(high));
        const float along =
            bent.x * kAcross + 0.37f * float(((row % kRows) + kRows) % kRows % 3) + (row & 1 ? 0.5f : 0.f);
        const auto joint = [&](int slab) {
            return float(slab) +
                   0.42f * (Random((slab % kAcross + kAcross) % kAcross, (row % kRows + kRows) % kRows, 15) - 0.5f);
        };
        int slab = int(std::floor(along));
        slab += along < joint(slab) ? -1 : along >= joint(slab + 1) ? 1 : 0;
        const vec2 metres(4.f / kAcross, 4.f / kRows);
        const float x = std::min(along - joint(slab), joint(slab + 1) - along) * metres.x,
                    y = std::min(high - float(row), float(row + 1) - high) * metres.y;
        const float round = 0.07f, corner = glm::length(glm::max(vec2(round - x, round - y), 0.f));
        const float edge = round - corner + 0.012f * (Noise(at * 64.f, 64, 8) - 0.5f); // metres to the joint
        const int column = (slab % kAcross + kAcross) % kAcross, line = (row % kRows + kRows) % kRows;
        const float own = Random(column, line, 20), warm = Random(column, line, 21), rough = Layers(at * 24.f, 24, 9);
        vec3 stone = glm::mix(vec3(0.58f, 0.58f, 0.58f), vec3(0.70f, 0.68f, 0.65f), own);
        stone = glm::mix(stone, vec3(0.68f, 0.61f, 0.54f), warm * warm * 0.6f) * (0.86f + 0.24f * rough);
        stone *= 0.93f + 0.1f * std::clamp((edge - 0.02f) / 0.06f, 0.f, 1.f);
        const vec3 moss = glm::mix(vec3(0.42f, 0.41f, 0.38f), vec3(0.40f, 0.45f, 0.31f), Noise(at * 6.f, 6, 12));
        return glm::mix(moss, stone, std::clamp((edge - 0.004f) / 0.018f, 0.f, 1.f));
    });
}

std::string Earth()
{
    return Tiling([](vec2 at) {
        const float rough = Layers(at * 12.f, 12, 31), fine = Noise(at * 96.f, 96, 33);
        const Cell pebble = StoneAt(at * 18.f, 18, 41);
        const vec3 earth = glm::mix(vec3(0.40f, 0.34f, 0.26f), vec3(0.60f, 0.52f, 0.40f), rough * 0.8f + fine * 0.25f);
        const bool isPebble = Random(pebble.stone.x, pebble.stone.y, 43) > 0.86f && pebble.edge > 0.35f;
        return isPebble ? earth * 1.25f : earth;
    });
}

// In the middle of a square: a lotus in a ring of waves, of stones in other colours, worn like those around them.
constexpr float kInlayRadius = 8.6f;

std::string Inlay()
{
    Painter to({kSide, kSide});
    constexpr float kMetre = kSide / 2 / kInlayRadius;
    const auto ring = [](float radius, float width) {
        return Without(Disc(vec2(0), (radius + width / 2) * kMetre), Disc(vec2(0), (radius - width / 2) * kMetre));
    };
    const vec4 slate = Colour(0x4d626c, 0.78f), pale = Colour(0xe6dcc6, 0.85f);
    to.Fill(Disc(vec2(0), 8.4f * kMetre), Plain(Colour(0xb5b6b4, 0.35f)));
    // Waves lie over each other as scales do.
    to.Fill(ring(6.65f, 2.5f), [=](vec2 at) {
        const float size = 0.87f;
        const vec2 place(std::atan2(at.x, at.y) / 6.2831853f * 48, (glm::length(at) / kMetre - 5.4f) / size);
        for (int row = int(std::ceil((place.y - 1) * 2)); row <= int((place.y + 1) * 2) + 1; ++row) {
            const float shift = row & 1 ? 1.f : 0.f, x = place.x - shift, middle = std::round(x / 2) * 2;
            const float out = glm::length(vec2(x - middle, place.y - float(row) / 2));
            if (out >= 1)
                continue;
            const auto line = [&](float at, float width) {
                return std::clamp((width - std::abs(out - at)) * 12 + 0.5f, 0.f, 1.f);
            };
            return glm::mix(slate, pale * vec4(1, 1, 1, 0.62f),
                            std::max({line(0.94f, 0.07f), line(0.58f, 0.06f), line(0, 0.26f)}));
        }
        return slate;
    });
    for (const float radius : {8.3f, 7.98f, 5.32f})
        to.Fill(ring(radius, radius == 7.98f ? 0.1f : 0.2f), Plain(radius == 7.98f ? pale : Colour(0x3c4a52, 0.85f)));
    const auto petals = [&](float away, float length, float width, float turn, vec4 colour) {
        const float bend = (length * length + width * width) / (2 * width);
        for (int i = 0; i < 8; ++i) {
            const Shape petal = Turned(Common(Disc(vec2(bend - width, away) * kMetre, bend * kMetre),
                                              Disc(vec2(width - bend, away) * kMetre, bend * kMetre)),
                                       turn + 45.f * float(i));
            to.Fill(petal, Plain(pale));
            to.Fill(Grow(petal, -0.11f * kMetre),
                    Upward(colour * vec4(0.8f, 0.8f, 0.8f, 1), colour, -5 * kMetre, 5 * kMetre));
        }
    };
    petals(3.3f, 1.75f, 1.15f, 22.5f, Colour(0x9c7268, 0.8f));
    petals(2.35f, 1.7f, 0.95f, 0, Colour(0xb98a78, 0.85f));
    to.Fill(Disc(vec2(0), 1.05f * kMetre), Plain(pale));
    to.Fill(Disc(vec2(0), 0.92f * kMetre), Plain(Colour(0xa88a50, 0.9f)));
    for (int i = 0; i < 7; ++i) {
        const float turn = float(i) * 1.0471976f;
        to.Fill(Disc(i ? vec2(std::sin(turn), std::cos(turn)) * 0.55f * kMetre : vec2(0), 0.13f * kMetre),
                Plain(Colour(0x5d4a2c, 0.9f)));
    }
    Picture quarter({kSide / 2, kSide / 2}); // the upper right one; the others are its mirrors
    for (int y = 0; y < kSide / 2; ++y)
        for (int x = 0; x < kSide / 2; ++x) {
            const vec2 at = vec2(x, y) / float(kSide);
            Pixel& pixel = quarter.At(x, y) = to.picture.At(x + kSide / 2, y);
            pixel.a = uint8_t(float(pixel.a) * (0.32f + 0.42f * Layers(at * 12.f, 12, 71))); // the ground stays quiet
        }
    return quarter.EncodePng();
}

} // namespace

// ---- The map's shape

Terrain::Terrain(const MapSource& map)
    : m_map(map), m_pieces((map.width + kPieceSize - 1) / kPieceSize, (map.height + kPieceSize - 1) / kPieceSize),
      m_kinds(size_t(map.width) * size_t(map.height)), m_heights(size_t(map.width + 1) * size_t(map.height + 1))
{
    for (const MapThing& thing : map.things)
        for (int y = std::max(0, thing.y); y < std::min(map.height, thing.y + thing.height); ++y)
            for (int x = std::max(0, thing.x); x < std::min(map.width, thing.x + thing.width); ++x)
                m_kinds[size_t(x) + size_t(map.height - 1 - y) * size_t(map.width)] |= uint16_t(1 << thing.kind);

    // How far nature is from what people built.
    const auto nearest = [&](int x, int z, int reach, const auto& test) {
        for (int ring = 0; ring <= reach; ++ring)
            for (int i = -ring; i < ring + 1; ++i)
                if (test(x + i, z - ring - 1) || test(x + i, z + ring) || test(x - ring - 1, z + i) ||
                    test(x + ring, z + i))
                    return float(ring);
        return float(reach + 1);
    };
    constexpr float kDry = 0.32f; // then the water ends where its tiles do
    for (int z = 0; z <= map.height; ++z)
        for (int x = 0; x <= map.width; ++x) {
            const float built = nearest(x, z, 7, [&](int tx, int tz) {
                return Has(tx, tz,
                           {MapThing::Road, MapThing::House, MapThing::Wall, MapThing::Lamp, MapThing::Bridge,
                            MapThing::Water, MapThing::Reeds});
            });
            // Banks are round where the tiles have corners. The water goes on beyond the map's edge.
            float wet = 0;
            constexpr float kWeights[] = {1 / 8.f, 3 / 8.f, 3 / 8.f, 1 / 8.f};
            for (int row = 0; row < 4; ++row)
                for (int column = 0; column < 4; ++column)
                    if (Has(std::clamp(x + column - 2, 0, map.width - 1), std::clamp(z + row - 2, 0, map.height - 1),
                            {MapThing::Water}))
                        wet += kWeights[row] * kWeights[column];
            const float wild = std::clamp((built - 1) / 6, 0.f, 1.f);
            const float hill = Layers(vec2(x, z) / 14.f, 64, 50) * 2.2f - 0.5f;
            m_heights[size_t(x) + size_t(z) * size_t(map.width + 1)] =
                wet > kDry ? (kDry - wet) * kDeep / (1 - kDry) : std::max(0.f, hill) * wild * wild;
        }
}

bool Terrain::Has(int x, int z, std::initializer_list<MapThing::Kind> kinds) const
{
    if (x < 0 || z < 0 || x >= m_map.width || z >= m_map.height)
        return false;
    const uint16_t here = m_kinds[size_t(x) + size_t(z) * size_t(m_map.width)];
    return std::ranges::any_of(kinds, [&](MapThing::Kind kind) { return here >> kind & 1; });
}

float Terrain::HeightAt(int x, int z) const
{
    return m_heights[size_t(std::clamp(x, 0, m_map.width)) +
                     size_t(std::clamp(z, 0, m_map.height)) * size_t(m_map.width + 1)];
}

float Terrain::Height(float x, float z) const
{
    const int cx = int(std::floor(x)), cz = int(std::floor(z));
    const float px = x - float(cx), pz = z - float(cz);
    return glm::mix(glm::mix(HeightAt(cx, cz), HeightAt(cx + 1, cz), px),
                    glm::mix(HeightAt(cx, cz + 1), HeightAt(cx + 1, cz + 1), px), pz);
}

// ---- The model

// Of the four tiles around a corner.
float Terrain::CoverOf(MapThing::Kind kind, int x, int z) const
{
    int covered = 0;
    for (const ivec2 tile : {ivec2(x, z), ivec2(x - 1, z), ivec2(x, z - 1), ivec2(x - 1, z - 1)})
        covered += Has(tile.x, tile.y, {kind});
    return float(covered) / 4;
}

// Tiles from there to the map.
float Terrain::Outside(vec2 at) const
{
    const vec2 away = glm::max(glm::max(-at, at - vec2(m_map.width, m_map.height)), vec2(0));
    return glm::length(away);
}

// A sheet over the ground, where it covers anything. It may go on outside the map.
Solid Terrain::Layer(ivec2 piece, float lift, float metres, const std::function<float(int, int)>& cover,
                     int beyond) const
{
    const ivec2 corner = piece * kPieceSize, end = glm::min(corner + kPieceSize, ivec2(m_map.width, m_map.height)),
                from = corner - ivec2(piece.x == 0, piece.y == 0) * beyond,
                to = end + ivec2(end.x == m_map.width, end.y == m_map.height) * beyond, size = to - from + 1;
    Solid sheet;
    std::vector<float> alpha;
    for (int z = from.y; z <= to.y; ++z)
        for (int x = from.x; x <= to.x; ++x) {
            engine::ModelVertex& vertex = sheet.vertices.emplace_back();
            vertex.position = {x - corner.x, HeightAt(x, z) + lift, z - corner.y};
            vertex.normal = glm::normalize(
                vec3(HeightAt(x - 1, z) - HeightAt(x + 1, z), 2, HeightAt(x, z - 1) - HeightAt(x, z + 1)));
            vertex.uv = vec2(x, z) / metres;
            vertex.lightUv = glm::clamp(vec2(x - corner.x, z - corner.y) / float(kPieceSize), 0.f, 1.f);
            alpha.push_back(cover(x, z));
            Solid::SetColour(vertex, vec3(0.84f + 0.28f * Layers(vec2(x, z) / 9.f, 64, 60)));
            vertex.colour.a = uint8_t(alpha.back() * 255);
        }
    for (int z = 0; z + 1 < size.y; ++z)
        for (int x = 0; x + 1 < size.x; ++x) {
            const uint32_t a = uint32_t(x + z * size.x), b = a + uint32_t(size.x);
            if (alpha[a] + alpha[a + 1] + alpha[b] + alpha[b + 1] > 0)
                sheet.indices.insert(sheet.indices.end(), {a, b, a + 1, a + 1, b, b + 1});
        }
    std::vector<engine::ModelVertex> used;
    std::vector<uint32_t> place(sheet.vertices.size(), ~0u);
    for (uint32_t& index : sheet.indices) {
        if (place[index] == ~0u) {
            place[index] = uint32_t(used.size());
            used.push_back(sheet.vertices[index]);
        }
        index = place[index];
    }
    sheet.vertices = std::move(used);
    return sheet;
}

// Squares have a dark border and a paler middle.
vec3 Terrain::StonesAt(vec2 at) const
{
    for (const MapThing& thing : m_map.things) {
        if (thing.kind != MapThing::Road || std::min(thing.width, thing.height) < kSquare)
            continue;
        const vec2 low(thing.x, m_map.height - thing.y - thing.height), high = low + vec2(thing.width, thing.height);
        const vec2 inside = glm::min(at - low, high - at);
        const float edge = std::min(inside.x, inside.y), out = glm::distance(at, (low + high) / 2.f);
        if (edge < 0)
            continue;
        if (edge > 0.5f && edge < 2.5f)
            return {0.82f, 0.83f, 0.88f};
        if (out < 8)
            return {1, 0.97f, 0.92f};
    }
    return vec3(1);
}

std::string Terrain::Model(ivec2 piece, std::vector<std::string>& drawn) const
{
    static const std::string grass = Grass(), paving = Paving(), earth = Earth();
    // The land goes on into the night.
    const auto dusk = [&](const engine::ModelVertex& vertex) {
        const vec2 at = vec2(vertex.position.x, vertex.position.z) + vec2(piece * kPieceSize);
        const float near = std::clamp(1 - Outside(at) / float(kBeyond - 2), 0.f, 1.f);
        return near * near;
    };
    // As at the map's edge, however far from it.
    const auto onwards = [this](MapThing::Kind kind) {
        return [this, kind](int x, int z) {
            const ivec2 inside = glm::clamp(ivec2(x, z), ivec2(1), ivec2(m_map.width, m_map.height) - 1);
            return CoverOf(kind, inside.x, inside.y);
        };
    };
    ModelFile file;
    const int root = file.AddNode("Terrain");
    file.Extras(root) = {{"layer", 21}, {"receivesShadows", true}};
    const auto cover = [&](const Solid& sheet, const char* shader, const std::string& picture) {
        if (sheet.IsEmpty())
            return;
        file.Draw(root, sheet, {.shader = shader, .picture = picture});
        drawn.emplace_back("Terrain");
    };
    const auto isEarth = [&](int x, int z) {
        return std::max(
            {CoverOf(MapThing::Water, x, z), CoverOf(MapThing::Reeds, x, z), 0.8f * CoverOf(MapThing::House, x, z)});
    };
    cover(Layer(piece, 0, 5, [](int, int) { return 1.f; }), "Scene/rjTerrain", grass);
    file.AddComponent(root, "Collider", {{"shape", "mesh"}});
    cover(Layer(piece, 0.012f, 4, isEarth), "Scene/rjGroundCover", earth);
    Solid roads = Layer(piece, 0.02f, 4, onwards(MapThing::Road), kBeyond);
    for (engine::ModelVertex& vertex : roads.vertices) {
        const vec3 plain = vec3(vertex.colour.r, vertex.colour.g, vertex.colour.b) / 255.f;
        Solid::SetColour(vertex,
                         plain * StonesAt(vec2(vertex.position.x, vertex.position.z) + vec2(piece * kPieceSize)));
        vertex.colour.a = uint8_t(float(vertex.colour.a) * dusk(vertex));
    }
    cover(roads, "Scene/rjGroundCover", paving);
    for (const MapThing& thing : m_map.things) {
        const vec2 middle =
            vec2(thing.x, m_map.height - thing.y - thing.height) + vec2(thing.width, thing.height) / 2.f;
        if (thing.kind != MapThing::Road || std::min(thing.width, thing.height) < kSquare ||
            ivec2(middle) / kPieceSize != piece)
            continue;
        Solid sheet;
        for (int i = 0; i < 9; ++i) { // the picture's own corner lies in the middle
            const vec2 way(i % 3 - 1, i / 3 - 1), at = middle + way * kInlayRadius - vec2(piece * kPieceSize);
            engine::ModelVertex& vertex = sheet.vertices.emplace_back();
            vertex.position = {at.x, 0.03f, at.y};
            vertex.normal = {0, 1, 0};
            vertex.uv = glm::mix(vec2(0.002f), vec2(0.998f), glm::abs(way));
            vertex.lightUv = at / float(kPieceSize);
            Solid::SetColour(vertex, vec3(1));
        }
        for (const uint32_t a : {0u, 1u, 3u, 4u})
            sheet.indices.insert(sheet.indices.end(), {a, a + 3, a + 1, a + 1, a + 3, a + 4});
        file.Draw(root, sheet, {.shader = "Scene/rjGroundCover", .values = {{"_Queue", 2020}}, .picture = Inlay()});
        drawn.emplace_back("Terrain");
    }

    Solid around = Layer( // without a step at the map's edge, through which one would see
        piece, 0, 5, [&](int x, int z) { return Outside({x, z}) > 0 ? 1.f : 0.f; }, kBeyond);
    for (engine::ModelVertex& vertex : around.vertices)
        Solid::SetColour(vertex, vec3(0.95f * dusk(vertex)));
    if (!around.IsEmpty()) {
        const int land = file.AddNode("Beyond", root);
        file.Extras(land) = {{"layer", 21}, {"shadows", "off"}};
        file.Draw(land, around, {.shader = "Scene/rjTerrain", .picture = grass});
        drawn.emplace_back("Beyond");
    }

    Solid water =
        Layer(piece, 0, 6, [&](int x, int z) { return onwards(MapThing::Water)(x, z) > 0 ? 1.f : 0.f; }, kBeyond);
    for (engine::ModelVertex& vertex : water.vertices) {
        const float depth = std::clamp(-vertex.position.y / kDeep, 0.f, 1.f);
        vertex.position.y = kWaterLevel;
        vertex.normal = {0, 1, 0};
        Solid::SetColour(vertex, glm::mix(vec3(0.46f, 0.68f, 0.66f), vec3(0.16f, 0.42f, 0.48f), depth) * dusk(vertex));
        vertex.colour.a = uint8_t(150 + 80 * depth);
    }
    if (!water.IsEmpty()) {
        const int river = file.AddNode("Water", root);
        file.Extras(river) = {{"layer", 4}, {"shadows", "off"}, {"receivesShadows", true}};
        file.Draw(river, water, {.shader = "Scene/rjWater"});
        drawn.emplace_back("Water");
        file.AddComponent(river, "Sea", {{"waveHeight", 0.07}, {"waveLength", 2.7}, {"waveFrequency", 0.3}});
    }
    return file.Bytes();
}

// ---- Light

// Houses and trees stand between the ground and the evening sun, which shines from behind the camera's left.
float Terrain::ShadeAt(vec2 at) const
{
    constexpr vec2 kWay(-0.6f, 1.03f); // of a shadow, for each metre of height
    float light = 1;
    for (const MapThing& thing : m_map.things) {
        const float height = thing.kind == MapThing::House  ? 3.6f
                             : thing.kind == MapThing::Wall ? 2.2f
                             : thing.kind == MapThing::Tree ? 3.2f
                                                            : 0;
        if (height == 0)
            continue;
        const vec2 low(thing.x, m_map.height - thing.y - thing.height), high = low + vec2(thing.width, thing.height);
        const vec2 middle = (low + high) / 2.f;
        if (glm::distance(middle, at) > 14)
            continue;
        float shade = 0;
        for (float up = 0; up <= 1; up += 0.125f) {
            const vec2 point = at - kWay * height * up;
            float inside;
            if (thing.kind == MapThing::Tree) {
                inside = up > 0.3f ? 1.5f - glm::distance(point, middle) : 0.3f - glm::distance(point, middle);
            } else {
                const vec2 edge = glm::min(point - low, high - point) + (thing.kind == MapThing::House ? 0.5f : 0.f);
                inside = std::min(edge.x, edge.y);
            }
            shade = std::max(shade, std::clamp(inside / 0.7f + 0.4f, 0.f, 1.f));
        }
        light *= 1 - shade * (thing.kind == MapThing::Tree ? 0.3f : 0.42f);
    }
    return std::max(light, 0.42f);
}

vec3 Terrain::LampLightAt(vec2 at) const
{
    vec3 light(0);
    for (const MapThing& thing : m_map.things) {
        const bool isHouse = thing.kind == MapThing::House;
        if (!isHouse && thing.kind != MapThing::Lamp)
            continue;
        vec2 middle = vec2(thing.x, m_map.height - thing.y) + vec2(thing.width, -thing.height) / 2.f;
        if (isHouse) { // before its door
            const Tile way = Direction8::GetDirectionOffset(eDirection8(thing.turn));
            middle += vec2(way.x, way.z) * (vec2(thing.width, thing.height) / 2.f + 0.8f);
        }
        const float near = std::clamp(1 - glm::distance(middle, at) / (isHouse ? 4.5f : 7.f), 0.f, 1.f);
        light += vec3(1.0f, 0.62f, 0.26f) * near * near * (isHouse ? 0.5f : 0.75f);
    }
    return light;
}

std::string Terrain::LightMap(ivec2 piece) const
{
    constexpr int kPixels = 400;
    Picture picture({kPixels, kPixels});
    for (int y = 0; y < kPixels; ++y)
        for (int x = 0; x < kPixels; ++x) {
            const vec2 at = vec2(piece * kPieceSize) +
                            vec2(float(x) + 0.5f, float(kPixels - 1 - y) + 0.5f) / float(kPixels) * float(kPieceSize);
            const vec3 light = glm::min(vec3(0.5f) * ShadeAt(at) + LampLightAt(at) * 0.5f, vec3(1)) * 255.f;
            picture.At(x, y) = {uint8_t(light.r), uint8_t(light.g), uint8_t(light.b), 255};
        }
    return picture.EncodePng();
}

} // namespace sample

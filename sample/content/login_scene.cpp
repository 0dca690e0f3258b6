// The terrace in the river that figures stand on, and the evening around it behind login and choice of roles.
#include "sample/content/commands.h"
#include "sample/content/painter.h"
#include "sample/content/resources.h"
#include "sample/content/terrain.h"
#include "sample/content/things.h"

#include <algorithm>
#include <cmath>

namespace sample {
namespace {

using glm::vec2;
using glm::vec3;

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
    for (const vec3& flame : candles)
        AddFlame(file, scene, flame);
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

} // namespace
} // namespace sample

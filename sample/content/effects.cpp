// What skills, buffs and places look like: small lights that fly, bands and lines. The configurations in "Magic.xml"
// name them.
#include "sample/content/commands.h"
#include "sample/content/model_file.h"
#include "sample/content/resources.h"

#include <fmt/format.h>

#include <cmath>
#include <functional>

namespace sample {
namespace {

using glm::vec3;

// From bright to gone, by way of the colour.
Json Fade(vec3 colour, float strength = 1)
{
    const vec3 bright = glm::mix(colour, vec3(1), 0.55f);
    return Json::array({{0, bright.x, bright.y, bright.z, strength},
                        {0.35, colour.x, colour.y, colour.z, strength * 0.85f},
                        {1, colour.x * 0.7f, colour.y * 0.6f, colour.z * 0.7f, 0}});
}

// Comes and goes.
Json Swell(vec3 colour, float strength = 1)
{
    return Json::array({{0, colour.x, colour.y, colour.z, 0},
                        {0.25, colour.x, colour.y, colour.z, strength},
                        {0.7, colour.x, colour.y, colour.z, strength * 0.8f},
                        {1, colour.x, colour.y, colour.z, 0}});
}

class Effect {
public:
    Effect() { m_file.Extras(m_root)["layer"] = kLayer; }

    // One or many at the start and none after it.
    void Burst(Json fields, vec3 at = vec3(0), vec3 turn = vec3(0))
    {
        fields["rate"] = 0;
        fields["loop"] = false;
        Add("ParticleSystem", std::move(fields), at, turn);
    }
    void Stream(Json fields, vec3 at = vec3(0), vec3 turn = vec3(0))
    {
        Add("ParticleSystem", std::move(fields), at, turn);
    }
    void Add(const char* type, Json fields, vec3 at = vec3(0), vec3 turn = vec3(0))
    {
        const int node = m_file.AddNode(m_partName.empty() ? fmt::format("Part{}", ++m_parts) : m_partName, m_root, at,
                                        glm::quat(glm::radians(turn)));
        m_file.Extras(node)["layer"] = kLayer;
        m_file.AddComponent(node, type, std::move(fields));
    }
    // Where a path effect runs.
    void Path(const std::vector<vec3>& points)
    {
        const int path = m_file.AddNode("Path0", m_root);
        for (size_t i = 0; i < points.size(); ++i)
            m_file.AddNode(fmt::format("Point{}", i), path, points[i]);
    }

    // ---- What several have in common

    void Sparks(vec3 colour, int count, float speed, vec3 at = vec3(0), float size = 0.07f)
    {
        Burst({{"burst", count},
               {"lifetime", 0.45},
               {"speed", speed},
               {"spread", 180},
               {"radius", 0.08},
               {"gravity", 5},
               {"size", size},
               {"endSize", 0.3},
               {"facing", "way"},
               {"stretch", 3.2},
               {"look", "World/Spark"},
               {"colour", Fade(colour)}},
              at);
    }
    void Flash(vec3 colour, float size, vec3 at = vec3(0), float seconds = 0.28f)
    {
        Burst({{"burst", 1},
               {"lifetime", seconds},
               {"speed", 0},
               {"size", size},
               {"endSize", 0.5},
               {"spin", 70},
               {"look", "World/Star"},
               {"colour", Fade(colour)}},
              at);
    }
    // On the ground, growing.
    void Ring(vec3 colour, float size, float seconds, float growth = 2.6f, vec3 at = {0, 0.06f, 0})
    {
        Burst({{"burst", 1},
               {"lifetime", seconds},
               {"speed", 0},
               {"size", size / growth},
               {"endSize", growth},
               {"facing", "ground"},
               {"look", "World/Ring"},
               {"colour", Fade(colour)}},
              at);
    }
    // A blade's way through the air, before the role. It leans by `lean` degrees.
    void Slash(vec3 colour, float size, float lean, float spin, vec3 at, float seconds = 0.3f, float delay = 0)
    {
        for (const float part : {1.f, 0.86f})
            Burst({{"burst", 1},
                   {"delay", delay + (1 - part) * 0.2f},
                   {"lifetime", seconds},
                   {"speed", 0},
                   {"size", size * part},
                   {"endSize", 1.12},
                   {"inWorld", false},
                   {"facing", "object"},
                   {"angle", -spin * seconds * 0.6f},
                   {"spin", spin},
                   {"look", "World/Slash"},
                   {"colour", Fade(colour, part < 1 ? 0.3f : 0.5f)}},
                  at, {90, 0, lean});
    }

    // A thing that glows by itself.
    void Draw(const Solid& shape)
    {
        const int node = m_file.AddNode("Shape", m_root);
        m_file.Extras(node)["layer"] = kLayer;
        m_file.Draw(node, shape, {.values = {{"_Emission", 1}}});
    }
    void SetName(std::string_view part) { m_partName = part; } // of the next one

    void Install(const char* id) const
    {
        const std::string bundle = fmt::format("{:.2}/{}.enc", id, id);
        Resources::The().AddAsset(bundle, fmt::format("{}.prefab", id), m_file.Bytes());
        Resources::The().Install(bundle);
    }

private:
    static constexpr int kLayer = 1;

    ModelFile m_file;
    int m_root = m_file.AddNode("Effect");
    int m_parts = 0;
    std::string m_partName;
};

constexpr vec3 kLamp{1, 0.66f, 0.28f}, kFirefly{0.62f, 1, 0.34f}, kWater{0.32f, 0.78f, 1}, kMoon{0.62f, 0.80f, 1},
    kFlame{1, 0.42f, 0.12f}, kCurse{0.74f, 0.36f, 1}, kBlood{1, 0.30f, 0.24f}, kMist{0.55f, 0.82f, 0.86f};

void Motes(Effect& effect, vec3 colour, vec3 room, float rate, float size = 0.09f, float speed = 0.5f)
{
    effect.Stream({{"rate", rate},
                   {"lifetime", 1.6},
                   {"speed", speed},
                   {"spread", 12},
                   {"room", {room.x, room.y, room.z}},
                   {"size", size},
                   {"endSize", 0.4},
                   {"colour", Swell(colour)}},
                  {0, room.y, 0});
}

// Over a head: something is to be said, or to be heard.
Solid CallMark(vec3 colour)
{
    Solid mark;
    mark.Tube({{{0, 0.26f, 0}, 0.055f, colour * 0.8f}, {{0, 0.8f, 0}, 0.12f, colour}, {{0, 0.86f, 0}, 0.07f, colour}},
              12);
    mark.Ball({0, 0.09f, 0}, vec3(0.09f), colour * 0.8f, 12);
    return mark;
}
Solid AskMark(vec3 colour)
{
    constexpr float kRadius = 0.19f, kThick = 0.07f;
    Solid mark;
    std::vector<Ring> bow;
    for (int turn = 170; turn >= -90; turn -= 20) { // from the left over the top down to the stem
        const float angle = glm::radians(float(turn));
        bow.emplace_back(vec3(std::cos(angle) * kRadius, 0.62f + std::sin(angle) * kRadius, 0), kThick, colour);
    }
    bow.emplace_back(vec3(-0.02f, 0.27f, 0), kThick * 0.8f, colour * 0.8f);
    mark.Tube(bow, 10);
    mark.Ball({0, 0.09f, 0}, vec3(0.09f), colour * 0.8f, 12);
    return mark;
}

// A ring on the ground that breathes, for what stays.
void Halo(Effect& effect, vec3 colour, float size, float strength = 0.8f)
{
    effect.Stream({{"rate", 1.2},
                   {"lifetime", 1.7},
                   {"burst", 1},
                   {"duration", 100},
                   {"speed", 0},
                   {"size", size},
                   {"endSize", 1.08},
                   {"inWorld", false},
                   {"facing", "ground"},
                   {"look", "World/Ring"},
                   {"colour", Swell(colour, strength)}},
                  {0, 0.06f, 0});
}

void AddEffects(const std::string&, const std::string&)
{
    using Make = std::function<void(Effect&)>;
    // Along the edges of areas, three metres apart: small lights on the ground, as from a string of lanterns.
    const auto place = [](vec3 colour) -> Make {
        return [colour](Effect& effect) {
            for (const auto& [size, strength] : {std::pair(0.36f, 0.9f), {1.5f, 0.34f}})
                effect.Stream({{"rate", 0.5},
                               {"lifetime", 4},
                               {"burst", 1},
                               {"duration", 100},
                               {"speed", 0},
                               {"size", size},
                               {"inWorld", false},
                               {"facing", "ground"},
                               {"look", "World/Soft"},
                               {"colour", Swell(colour, strength)}},
                              {0, 0.08f, 0});
        };
    };
    const auto burst = [](vec3 colour, float size) -> Make {
        return [=](Effect& effect) {
            effect.Flash(colour, size);
            effect.Sparks(colour, 14, 3.4f * size);
        };
    };
    const std::pair<const char*, Make> all[] = {
        // ---- Places
        {"0300001000", place(kLamp)},
        {"0300001001",
         [](Effect& effect) {
             Halo(effect, kWater, 2.2f);
             Motes(effect, kWater, {0.7f, 0.1f, 0.7f}, 26, 0.1f, 1.5f);
         }},
        {"0300001002", place(kBlood)},
        {"0300000202", // whom the player has chosen
         [](Effect& effect) {
             effect.Stream({{"rate", 1},
                            {"burst", 1},
                            {"duration", 1000},
                            {"lifetime", 2},
                            {"speed", 0},
                            {"size", 1.5},
                            {"inWorld", false},
                            {"facing", "ground"},
                            {"spin", 50},
                            {"look", "World/Ring"},
                            {"colour", Swell(kBlood)}},
                           {0, 0.05f, 0});
         }},
        {"0300000203", // where the player goes
         [](Effect& effect) {
             Halo(effect, kLamp, 0.9f, 1);
             Motes(effect, kLamp, {0.12f, 0.05f, 0.12f}, 6, 0.08f, 0.8f);
         }},
        // ---- What stays on roles
        {"0300002001",
         [](Effect& effect) {
             Motes(effect, kLamp, {0.4f, 0.5f, 0.4f}, 9, 0.12f);
             Halo(effect, kLamp, 1.3f, 0.6f);
         }},
        {"0300002002",
         [](Effect& effect) {
             effect.Stream({{"rate", 1.6},
                            {"burst", 1},
                            {"duration", 1000},
                            {"lifetime", 1.3},
                            {"speed", 0},
                            {"size", 2.3},
                            {"endSize", 1.04},
                            {"inWorld", false},
                            {"look", "World/Ring"},
                            {"colour", Swell(kWater, 0.55f)}},
                           {0, 0.1f, 0});
             Motes(effect, kWater, {0.6f, 0.4f, 0.6f}, 6);
         }},
        // ---- Over people: he waits for the player, he has something for him, he has given him something
        {"0300003401", [](Effect& effect) { effect.Draw(AskMark({1, 0.72f, 0.16f})); }},
        {"0300003402", [](Effect& effect) { effect.Draw(CallMark({1, 0.72f, 0.16f})); }},
        {"0300003403", [](Effect& effect) { effect.Draw(AskMark({0.55f, 0.6f, 0.66f})); }},
        {"0300000630",
         [](Effect& effect) {
             Halo(effect, kCurse, 2.4f, 0.7f);
             Motes(effect, kCurse, {0.8f, 0.2f, 0.8f}, 8);
         }},
        {"0300000520", [](Effect& effect) { Motes(effect, kLamp, {0.2f, 0.05f, 0.2f}, 4, 0.08f, 0.25f); }},
        {"0300000430",
         [](Effect& effect) {
             effect.Ring(kLamp, 3.4f, 0.9f);
             effect.Ring(kLamp, 2.2f, 0.7f, 2.2f);
             effect.Flash(kLamp, 2.2f, {0, 1, 0}, 0.5f);
             effect.Burst({{"burst", 50},
                           {"lifetime", 1.3},
                           {"speed", 2.4},
                           {"spread", 12},
                           {"room", {0.5, 0.1, 0.5}},
                           {"size", 0.11},
                           {"endSize", 0.3},
                           {"facing", "way"},
                           {"stretch", 3},
                           {"look", "World/Spark"},
                           {"colour", Fade(kLamp)}});
         }},
        // ---- Blades
        {"0300002101", [](Effect& effect) { effect.Slash(kLamp, 2.7f, -24, -420, {0, 1.0f, 0.25f}); }},
        {"0300002102", // a thrust
         [](Effect& effect) {
             effect.Burst({{"burst", 12},
                           {"lifetime", 0.34},
                           {"speed", 9},
                           {"spread", 4},
                           {"radius", 0.16},
                           {"size", 0.17},
                           {"endSize", 0.4},
                           {"facing", "way"},
                           {"stretch", 6},
                           {"look", "World/Spark"},
                           {"colour", Fade(kWater)}},
                          {0, 1.1f, 0.3f}, {90, 0, 0});
             effect.Slash(kWater, 1.5f, 84, -100, {0, 1.05f, 0.9f}, 0.26f);
         }},
        {"0300002103", // the moon's arc
         [](Effect& effect) {
             effect.Slash(kMoon, 3.6f, 4, -560, {0, 0.9f, 0.2f}, 0.42f);
             effect.Slash(kMoon, 2.8f, -10, 560, {0, 1.1f, 0.2f}, 0.36f, 0.08f);
             effect.Sparks(kMoon, 16, 3.5f, {0, 0.9f, 1.1f});
         }},
        {"0300002105", // in flames
         [](Effect& effect) {
             effect.Slash(kFlame, 3.3f, -62, -460, {0, 1.1f, 0.3f}, 0.4f);
             effect.Burst({{"burst", 34},
                           {"delay", 0.08},
                           {"lifetime", 0.8},
                           {"speed", 1.7},
                           {"spread", 60},
                           {"room", {0.5, 0.2, 0.35}},
                           {"gravity", -2.4},
                           {"size", 0.42},
                           {"endSize", 0.2},
                           {"colour", Fade(kFlame, 0.22f)}},
                          {0, 0.4f, 1.25f});
             effect.Ring(kFlame, 2.4f, 0.5f, 2.6f, {0, 0.07f, 1.25f});
         }},
        // ---- Where something hits
        {"0300002106", burst(kLamp, 1.0f)},
        {"0300002107", burst(kWater, 1.1f)},
        {"0300002108",
         [](Effect& effect) {
             effect.Flash(kFlame, 1.7f);
             effect.Sparks(kFlame, 26, 5, {}, 0.1f);
         }},
        // ---- What flies
        {"0300002011",
         [](Effect& effect) {
             effect.Stream({{"rate", 24},
                            {"burst", 2},
                            {"duration", 100},
                            {"lifetime", 0.22},
                            {"speed", 0},
                            {"size", 0.62},
                            {"endSize", 0.8},
                            {"inWorld", false},
                            {"colour", Fade(kFirefly, 0.75f)}});
             effect.Stream({{"rate", 40},
                            {"lifetime", 0.55},
                            {"duration", 100},
                            {"speed", 0.5},
                            {"spread", 180},
                            {"radius", 0.06},
                            {"size", 0.11},
                            {"endSize", 0.2},
                            {"colour", Fade(kFirefly)}});
         }},
        {"0300002013", // its trail
         [](Effect& effect) {
             effect.Add("TrailRenderer", {{"time", 0.42}, {"width", 0.34}, {"colour", Fade(kFirefly, 0.9f)}});
         }},
        {"0300002012",
         [](Effect& effect) {
             effect.Flash(kFirefly, 1.7f);
             effect.Sparks(kFirefly, 22, 4.4f);
             effect.Burst({{"burst", 12},
                           {"lifetime", 0.8},
                           {"speed", 0.9},
                           {"spread", 180},
                           {"size", 0.14},
                           {"endSize", 0.3},
                           {"colour", Fade(kFirefly)}});
         }},
        {"0300002111", // a paper charm
         [](Effect& effect) {
             effect.Stream({{"rate", 16},
                            {"burst", 2},
                            {"duration", 100},
                            {"lifetime", 0.3},
                            {"speed", 0},
                            {"size", 0.55},
                            {"inWorld", false},
                            {"spin", 600},
                            {"look", "World/Star"},
                            {"colour", Fade(kCurse, 0.9f)}});
             effect.Add("TrailRenderer", {{"time", 0.3}, {"width", 0.22}, {"colour", Fade(kCurse, 0.8f)}});
         }},
        {"0300002112",
         [](Effect& effect) {
             effect.Ring(kCurse, 1.9f, 0.5f, 2.4f, {0, -0.2f, 0});
             effect.Flash(kCurse, 1.5f);
             effect.Burst({{"burst", 20},
                           {"lifetime", 0.9},
                           {"speed", 0.9},
                           {"spread", 70},
                           {"radius", 0.35},
                           {"gravity", -1},
                           {"size", 0.22},
                           {"endSize", 0.3},
                           {"colour", Fade(kCurse)}});
         }},
        // ---- Between two: lamps on a string
        {"0300002021",
         [](Effect& effect) { effect.Add("LineRenderer", {{"width", 0.3}, {"colour", {0.35, 0.62, 1, 0.45}}}); }},
        // ---- On the ground
        {"0300002031",
         [](Effect& effect) {
             Halo(effect, kMist, 4.2f, 0.3f);
             effect.Stream({{"rate", 26},
                            {"burst", 12},
                            {"duration", 100},
                            {"lifetime", 2},
                            {"speed", 0.16},
                            {"spread", 80},
                            {"room", {1.9, 0.1, 1.9}},
                            {"size", 1.5},
                            {"endSize", 1.5},
                            {"colour", Swell(kMist, 0.05f)}},
                           {0, 0.4f, 0});
             Motes(effect, kMist, {1.9f, 0.1f, 1.9f}, 12);
         }},
        {"0300002041", // a wake
         [](Effect& effect) {
             effect.Path({{0, 0.1f, 0}, {0, 0.1f, 2}, {0, 0.1f, 4.4f}});
             effect.Stream({{"rate", 70},
                            {"lifetime", 0.7},
                            {"duration", 100},
                            {"speed", 1.5},
                            {"spread", 42},
                            {"radius", 0.2},
                            {"gravity", 4.5},
                            {"size", 0.2},
                            {"endSize", 0.4},
                            {"most", 90},
                            {"colour", Fade(kWater)}});
             effect.Add("TrailRenderer", {{"time", 0.7}, {"width", 0.5}, {"colour", Fade(kWater, 0.6f)}},
                        {0, 0.05f, 0});
         }},
        // ---- On friends
        {"0300002113",
         [](Effect& effect) {
             effect.Ring(kLamp, 1.9f, 0.8f, 1.6f);
             effect.Burst({{"burst", 30},
                           {"lifetime", 1.2},
                           {"speed", 1.2},
                           {"spread", 10},
                           {"room", {0.45, 0.5, 0.45}},
                           {"size", 0.16},
                           {"endSize", 0.3},
                           {"colour", Fade(kLamp)}},
                          {0, 0.6f, 0});
             effect.Flash(kLamp, 1.4f, {0, 1.5f, 0}, 0.6f);
         }},
        {"0300002114", // someone comes
         [](Effect& effect) {
             effect.Ring(kFirefly, 2.6f, 1);
             effect.Burst({{"burst", 60},
                           {"lifetime", 1.1},
                           {"speed", 3.2},
                           {"spread", 5},
                           {"room", {0.35, 0.1, 0.35}},
                           {"size", 0.13},
                           {"endSize", 0.2},
                           {"facing", "way"},
                           {"stretch", 5},
                           {"look", "World/Spark"},
                           {"colour", Fade(kFirefly)}});
         }},
        // ---- In windows
        {"0300003001", // petals, which the window finds by that name
         [](Effect& effect) {
             effect.SetName("Effect_luoye (1)");
             effect.Stream({{"rate", 0},
                            {"lifetime", 4},
                            {"speed", -0.5},
                            {"spread", 35},
                            {"gravity", 0.28},
                            {"size", 0.3},
                            {"endSize", 0.8},
                            {"spin", 90},
                            {"look", "World/Petal"},
                            {"colour", Swell({1, 0.55f, 0.66f}, 0.95f)}});
         }},
        {"0300003002",
         [](Effect& effect) {
             effect.Burst({{"burst", 1},
                           {"lifetime", 3},
                           {"speed", 0},
                           {"size", 2.4},
                           {"endSize", 1.25},
                           {"look", "World/Heart"},
                           {"colour", Swell({1, 0.36f, 0.46f}, 0.9f)}});
             effect.Sparks({1, 0.5f, 0.6f}, 40, 3, {}, 0.1f);
         }},
        // Light in the hand that casts.
        {"0300002120",
         [](Effect& effect) {
             effect.Burst({{"burst", 14},
                           {"lifetime", 0.42},
                           {"speed", -1.1},
                           {"spread", 180},
                           {"radius", 0.4},
                           {"size", 0.12},
                           {"endSize", 0.5},
                           {"inWorld", false},
                           {"colour", Fade(kWater)}});
             effect.Flash(kWater, 0.9f, {}, 0.45f);
         }},
    };
    for (const auto& [id, make] : all) {
        Effect effect;
        make(effect);
        effect.Install(id);
    }
}
const ContentStep s_effects{156, "effects", AddEffects};

} // namespace
} // namespace sample

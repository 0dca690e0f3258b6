// The creatures of the island, and the bird that carries people.
#include "sample/content/commands.h"
#include "sample/content/model_file.h"
#include "sample/content/painter.h"
#include "sample/content/resources.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

namespace sample {
namespace {

using glm::vec3;

constexpr vec3 kDark{0.13f, 0.11f, 0.12f}, kBrass{0.83f, 0.64f, 0.30f}, kPaper{1, 0.88f, 0.64f},
    kWood{0.46f, 0.31f, 0.20f};

float Wave(float part, float shift = 0)
{
    return std::sin(6.2831853f * (part + shift));
}

// Up within a part of the movement, down in the rest.
float Bump(float part, float from, float peak, float to)
{
    const float at = part < peak ? (part - from) / (peak - from) : (to - part) / (to - peak);
    const float clamped = std::clamp(at, 0.f, 1.f);
    return clamped * clamped * (3 - 2 * clamped);
}

// Every creature moves in its own way; what it does with that is the same for all.
struct Creature {
    int id;
    std::vector<Bone> bones; // the first one carries the whole body
    Solid body, glowing;
    void (*idle)(Pose& pose, float part);
    void (*go)(Pose& pose, float part);     // one round of its steps or wing beats
    void (*strike)(Pose& pose, float much); // 0 at rest, 1 when it hits
    vec3 fallTurn, fallMove;                // how it lies when it is dead
    vec3 size;
    float pace = 0.9f; // seconds of a round while it walks
};

std::vector<Motion> MotionsOf(const Creature& creature)
{
    const char* body = creature.bones[0].name;
    const auto strike = [=](float windUp, float reach) {
        return [=](Pose& pose, float part) {
            creature.idle(pose, 0);
            creature.strike(pose, Bump(part, 0.25f, 0.45f, 0.9f) - windUp * Bump(part, 0, 0.2f, 0.35f));
            pose.moves[body] += vec3(0, 0, reach * Bump(part, 0.2f, 0.45f, 1));
        };
    };
    const auto hurt = [=](Pose& pose, float part) {
        creature.idle(pose, 0);
        pose.moves[body] += vec3(0, 0.05f, -0.18f) * Bump(part, 0, 0.3f, 1);
        pose.turns[body] += vec3(-16, 0, 6) * Bump(part, 0, 0.3f, 1);
    };
    const auto die = [=](Pose& pose, float part) {
        creature.idle(pose, 0);
        const float fall = Bump(part, 0.05f, 0.7f, 9);
        pose.turns[body] += creature.fallTurn * fall;
        pose.moves[body] += creature.fallMove * fall + vec3(0, 0.25f * Bump(part, 0.05f, 0.35f, 0.7f), 0);
    };
    std::vector<Motion> motions = {{"Stand", 2.6f, creature.idle},
                                   {"Stand2", 2.6f, creature.idle},
                                   {"AttackIdle", 1.5f, creature.idle},
                                   {"Walk", creature.pace, creature.go},
                                   {"Run", creature.pace * 0.6f, creature.go},
                                   {"Hurt", 0.45f, hurt},
                                   {"Repel", 0.45f, hurt},
                                   {"Die", 1.1f, die}};
    for (const char* name : {"Attack", "Cast", "Critical", "Skill_01", "Skill_02"})
        motions.push_back({name, 0.8f, strike(0.4f, 0.25f)});
    return motions;
}

void Add(Creature creature)
{
    ModelFile file;
    const int root = file.AddNode("Creature"); // no bone's name: motions find bones by them
    file.Extras(root)["tag"] = "MotionEffect";
    file.AddSkeleton(root, creature.bones);
    file.DrawBent("Skin", root, creature.body, {.shader = "Model/rjMonster", .values = {{"_IsMonster", 1}}});
    if (!creature.glowing.IsEmpty())
        file.DrawBent("Glow", root, creature.glowing, {.shader = "Model/rjMonster", .values = {{"_Emission", 0.9}}});
    for (const Motion& motion : MotionsOf(creature))
        file.AddMotion(motion, creature.bones);
    file.AddComponent(root, "Animation", {{"play", false}});
    file.AddComponent(
        root, "Collider",
        {{"middle", {0, creature.size.y / 2, 0}}, {"size", {creature.size.x, creature.size.y, creature.size.z}}});
    const std::string bundle = fmt::format("{:02}/{:05}.enc", creature.id / 1000, creature.id);
    Resources::The().AddAsset(bundle, fmt::format("{:05}.prefab", creature.id), file.Bytes());
    Resources::The().Install(bundle);
}

void Place(Solid& all, Solid part, const std::vector<Bone>& bones, std::initializer_list<std::string_view> names)
{
    Bend(part, bones, names);
    all.Add(part);
}

void AddEyes(Solid& shape, vec3 middle, float apart, float size)
{
    for (const float side : {-1.f, 1.f}) {
        shape.Ball(middle + vec3(side * apart, 0, 0), vec3(size), kDark, 10);
        shape.Ball(middle + vec3(side * apart * 0.92f, size * 0.35f, size * 0.75f), vec3(size * 0.3f), vec3(1), 6);
    }
}

// ---- 泥壳蟹

Creature Crab(int id, vec3 mud, vec3 belly, vec3 moss)
{
    std::vector<Bone> bones = {{"Body", "", {0, 0.3f, 0}, {0, 0.45f, 0}},
                               {"ClawR", "Body", {0.38f, 0.32f, 0.22f}, {0.5f, 0.34f, 0.6f}},
                               {"ClawL", "Body", {-0.38f, 0.32f, 0.22f}, {-0.5f, 0.34f, 0.6f}}};
    static constexpr const char* kLegs[] = {"LegR1", "LegR2", "LegR3", "LegL1", "LegL2", "LegL3"};
    for (int i = 0; i < 6; ++i) {
        const float side = i < 3 ? 1.f : -1.f, z = 0.18f - 0.22f * float(i % 3);
        bones.push_back({kLegs[i], "Body", {side * 0.4f, 0.3f, z}, {side * 0.78f, 0.02f, z * 1.5f}});
    }
    Solid all, shell, claws;
    shell.Ball({0, 0.36f, 0}, {0.5f, 0.22f, 0.4f}, mud, 18);
    shell.Tint([&](const engine::ModelVertex& at) {
        return at.position.y < 0.34f ? belly / mud : at.position.y > 0.5f ? moss / mud * 1.15f : vec3(1);
    });
    for (const auto& [x, z, size] : {std::tuple{-0.2f, -0.1f, 0.09f},
                                     {0.18f, -0.14f, 0.11f},
                                     {0.02f, 0.12f, 0.08f},
                                     {0.3f, 0.08f, 0.06f},
                                     {-0.3f, 0.1f, 0.06f}})
        shell.Ball({x, 0.545f - std::abs(x) * 0.14f, z}, {size, size * 0.6f, size}, mud * 0.8f, 8);
    for (const float side : {-1.f, 1.f})
        shell.Tube({{{side * 0.12f, 0.42f, 0.33f}, 0.025f, belly}, {{side * 0.14f, 0.6f, 0.4f}, 0.02f, belly}}, 6);
    AddEyes(shell, {0, 0.62f, 0.41f}, 0.14f, 0.045f);
    Place(all, shell, bones, {"Body"});
    for (const float side : {-1.f, 1.f}) {
        Solid claw;
        const float big = side > 0 ? 1.25f : 0.9f;
        claw.Tube({{{side * 0.36f, 0.32f, 0.2f}, 0.06f, mud},
                   {{side * 0.52f, 0.36f, 0.36f}, 0.055f, belly},
                   {{side * 0.5f, 0.36f, 0.46f}, 0.05f * big, belly}},
                  8);
        claw.Ball({side * 0.48f, 0.38f, 0.56f}, vec3(0.13f, 0.1f, 0.15f) * big, {0.80f, 0.42f, 0.28f}, 12);
        for (const float up : {-1.f, 1.f})
            claw.Tube({{{side * 0.48f, 0.38f + up * 0.05f * big, 0.64f}, 0.05f * big, {0.80f, 0.42f, 0.28f}},
                       {{side * 0.42f, 0.38f + up * 0.075f * big, 0.76f}, 0.034f * big, {0.86f, 0.5f, 0.34f}},
                       {{side * 0.34f, 0.38f + up * 0.02f * big, 0.85f}, 0.006f, kDark}},
                      7);
        Place(all, claw, bones, {side > 0 ? "ClawR" : "ClawL"});
    }
    for (int i = 0; i < 6; ++i) {
        const Bone& bone = bones[size_t(3 + i)];
        const vec3 knee = (bone.at + bone.tip) / 2.f + vec3(0, 0.2f, 0);
        Solid leg;
        leg.Tube({{bone.at, 0.045f, mud}, {knee, 0.04f, belly * 0.9f}, {bone.tip, 0.008f, kDark * 2.f}}, 7);
        Place(all, leg, bones, {bone.name});
    }
    return {id,
            bones,
            all,
            {},
            [](Pose& pose, float part) {
                pose.moves["Body"] = {0, 0.012f * Wave(part), 0};
                pose.turns["ClawR"] = {-6 + 5 * Wave(part), -8, 0};
                pose.turns["ClawL"] = {-4 + 5 * Wave(part, 0.3f), 8, 0};
            },
            [](Pose& pose, float part) {
                pose.moves["Body"] = {0, 0.02f * std::abs(Wave(part)), 0};
                pose.turns["Body"] = {0, 0, 3 * Wave(part)};
                for (int i = 0; i < 6; ++i) {
                    const float beat = float(i) * 0.5f + (i > 2 ? 0.25f : 0);
                    pose.turns[kLegs[i]] = {0, 20 * Wave(part, beat),
                                            (i < 3 ? 1.f : -1.f) * 14 * std::max(0.f, Wave(part, beat + 0.25f))};
                }
                pose.turns["ClawR"] = {-12, -8, 0};
                pose.turns["ClawL"] = {-12, 8, 0};
            },
            [](Pose& pose, float much) {
                pose.turns["ClawR"] = {-46 * std::max(0.f, -much) * 2 + 14 * much, -30 * much, 0};
                pose.turns["ClawL"] = {-10, 10 + 18 * much, 0};
                pose.turns["Body"] = {8 * much, -14 * much, 0};
            },
            {0, 0, 172},
            {0, 0.08f, 0},
            {1.2f, 0.8f, 1},
            0.8f};
}
Creature MudCrab()
{
    return Crab(6101, {0.52f, 0.40f, 0.30f}, {0.82f, 0.62f, 0.44f}, {0.38f, 0.48f, 0.30f});
}
Creature IronCrab()
{
    return Crab(6106, {0.27f, 0.31f, 0.37f}, {0.62f, 0.36f, 0.24f}, {0.50f, 0.30f, 0.20f}); // with rust on its back
}

// ---- 扑灯蛾

Creature Moth()
{
    const std::vector<Bone> bones = {{"Body", "", {0, 1.15f, 0}, {0, 1.15f, 0.3f}},
                                     {"WingR", "Body", {0.07f, 1.2f, 0.05f}, {0.7f, 1.2f, 0}},
                                     {"WingL", "Body", {-0.07f, 1.2f, 0.05f}, {-0.7f, 1.2f, 0}},
                                     {"Tail", "Body", {0, 1.12f, -0.1f}, {0, 1.0f, -0.4f}}};
    const vec3 fur(0.86f, 0.76f, 0.62f), wing(0.93f, 0.66f, 0.38f), edge(0.45f, 0.28f, 0.30f);
    Solid all, glowing, body, tail;
    body.Ball({0, 1.17f, 0.05f}, {0.13f, 0.14f, 0.18f}, fur, 14);
    body.Ball({0, 1.2f, 0.24f}, {0.1f, 0.1f, 0.09f}, fur * 0.95f, 12);
    AddEyes(body, {0, 1.22f, 0.31f}, 0.055f, 0.032f);
    for (const float side : {-1.f, 1.f}) {
        body.Tube({{{side * 0.03f, 1.28f, 0.27f}, 0.01f, edge},
                   {{side * 0.1f, 1.42f, 0.36f}, 0.012f, edge},
                   {{side * 0.2f, 1.46f, 0.44f}, 0.005f, edge}},
                  6);
        for (const float z : {0.0f, 0.1f, 0.18f})
            body.Tube({{{side * 0.06f, 1.08f, z}, 0.012f, edge}, {{side * 0.11f, 0.92f, z + 0.04f}, 0.006f, edge}}, 5);
    }
    Place(all, body, bones, {"Body"});
    tail.Tube({{{0, 1.14f, -0.02f}, 0.11f, fur},
               {{0, 1.09f, -0.2f}, 0.1f, fur * 0.85f},
               {{0, 1.02f, -0.36f}, 0.05f, fur * 0.7f},
               {{0, 0.99f, -0.42f}, 0.01f, edge}},
              12);
    Place(all, tail, bones, {"Tail"});
    for (const float side : {-1.f, 1.f}) {
        const auto at = [&](float x, float z) { return vec3(side * x, 1.2f, z); };
        Solid wings, spots;
        wings.Leaf(
            {at(0.06f, 0.05f), at(0.28f, 0.34f), at(0.62f, 0.4f), at(0.76f, 0.26f), at(0.6f, 0.0f), at(0.3f, -0.05f)},
            wing, edge);
        wings.Leaf({at(0.06f, 0), at(0.34f, -0.04f), at(0.52f, -0.2f), at(0.4f, -0.44f), at(0.16f, -0.34f)},
                   wing * 0.9f, edge * 1.2f);
        spots.Ball(at(0.46f, 0.2f), {0.08f, 0.012f, 0.07f}, kPaper, 10);
        spots.Ball(at(0.3f, -0.2f), {0.055f, 0.012f, 0.055f}, kPaper, 10);
        const auto name = side > 0 ? "WingR" : "WingL";
        Place(all, wings, bones, {name});
        Place(glowing, spots, bones, {name});
    }
    static constexpr auto kBeat = [](Pose& pose, float part, float beats, float reach) {
        pose.moves["Body"] = {0, 0.06f * Wave(part) - 0.03f * Wave(part * beats), 0};
        pose.turns["WingR"] = {0, 0, 14 + reach * Wave(part * beats)};
        pose.turns["WingL"] = {0, 0, -14 - reach * Wave(part * beats)};
        pose.turns["Tail"] = {10 * Wave(part * beats, 0.2f), 0, 0};
    };
    return {6102,
            bones,
            all,
            glowing,
            [](Pose& pose, float part) { kBeat(pose, part, 7, 38); },
            [](Pose& pose, float part) {
                kBeat(pose, part, 3, 46);
                pose.turns["Body"] = {14, 0, 0};
            },
            [](Pose& pose, float much) {
                pose.turns["Body"] = {46 * much, 0, 0};
                pose.turns["WingR"] = {0, 0, 52 - 40 * much};
                pose.turns["WingL"] = {0, 0, -52 + 40 * much};
            },
            {0, 60, 160},
            {0, -1.05f, 0},
            {1.2f, 1.1f, 0.9f},
            0.9f};
}

// ---- 苇尾狐

Creature Fox(int id, vec3 fur, vec3 reed)
{
    const std::vector<Bone> bones = {{"Body", "", {0, 0.5f, 0}, {0, 0.52f, 0.3f}},
                                     {"Back", "Body", {0, 0.5f, -0.05f}, {0, 0.5f, -0.34f}},
                                     {"Head", "Body", {0, 0.62f, 0.36f}, {0, 0.72f, 0.6f}},
                                     {"Tail", "Back", {0, 0.54f, -0.36f}, {0, 0.66f, -0.68f}},
                                     {"TailEnd", "Tail", {0, 0.66f, -0.68f}, {0, 0.9f, -0.98f}},
                                     {"FrontR", "Body", {0.1f, 0.42f, 0.26f}, {0.1f, 0.02f, 0.28f}},
                                     {"FrontL", "Body", {-0.1f, 0.42f, 0.26f}, {-0.1f, 0.02f, 0.28f}},
                                     {"HindR", "Back", {0.1f, 0.42f, -0.28f}, {0.1f, 0.02f, -0.3f}},
                                     {"HindL", "Back", {-0.1f, 0.42f, -0.28f}, {-0.1f, 0.02f, -0.3f}}};
    const vec3 white(0.95f, 0.90f, 0.82f);
    Solid all, body, head, tail;
    body.Tube({{{0, 0.52f, -0.4f}, {0.08f, 0.09f}, fur},
               {{0, 0.5f, -0.28f}, {0.135f, 0.15f}, fur},
               {{0, 0.49f, 0}, {0.125f, 0.135f}, fur * 1.05f},
               {{0, 0.51f, 0.26f}, {0.14f, 0.16f}, fur},
               {{0, 0.58f, 0.38f}, {0.095f, 0.11f}, fur * 1.05f}},
              14);
    body.Ball({0, 0.47f, 0.34f}, {0.09f, 0.12f, 0.07f}, white, 12);
    Place(all, body, bones, {"Body", "Back"});
    head.Ball({0, 0.7f, 0.46f}, {0.135f, 0.12f, 0.13f}, fur, 16);
    head.Tube({{{0, 0.675f, 0.54f}, {0.07f, 0.06f}, white},
               {{0, 0.655f, 0.64f}, {0.042f, 0.036f}, white},
               {{0, 0.65f, 0.7f}, 0.018f, kDark}},
              10);
    for (const float side : {-1.f, 1.f}) {
        head.Tube({{{side * 0.075f, 0.79f, 0.42f}, {0.05f, 0.03f}, fur},
                   {{side * 0.1f, 0.9f, 0.4f}, {0.034f, 0.016f}, fur * 0.8f},
                   {{side * 0.11f, 0.96f, 0.4f}, 0.004f, kDark}},
                  6);
        head.Ball({side * 0.1f, 0.67f, 0.5f}, {0.05f, 0.05f, 0.05f}, white, 8);
    }
    AddEyes(head, {0, 0.725f, 0.57f}, 0.062f, 0.02f);
    Place(all, head, bones, {"Head"});
    tail.Tube({{{0, 0.54f, -0.36f}, 0.04f, fur},
               {{0, 0.6f, -0.52f}, 0.08f, fur},
               {{0, 0.68f, -0.7f}, 0.115f, reed},
               {{0, 0.8f, -0.86f}, 0.1f, reed * 1.15f},
               {{0, 0.95f, -1.0f}, 0.01f, white}},
              12);
    for (int i = 0; i < 8; ++i) { // the tail looks like a head of reed
        const float turn = 6.2831853f * float(i) / 8;
        const vec3 out(std::cos(turn), std::sin(turn), 0);
        tail.Tube({{vec3(0, 0.68f, -0.68f) + out * 0.09f, 0.018f, reed},
                   {vec3(0, 0.88f, -0.94f) + out * 0.14f, 0.003f, reed * 1.3f}},
                  4);
    }
    Place(all, tail, bones, {"Tail", "TailEnd"});
    for (const Bone& bone : std::span(bones).subspan(5)) {
        Solid leg;
        leg.Tube({{bone.at + vec3(0, 0.05f, 0), 0.065f, fur},
                  {bone.at + vec3(0, -0.18f, -0.01f), 0.036f, fur * 0.9f},
                  {bone.tip + vec3(0, 0.04f, 0), 0.03f, kDark * 2.f}},
                 8);
        leg.Ball(bone.tip + vec3(0, 0.02f, 0.025f), {0.035f, 0.026f, 0.05f}, kDark * 2.f, 8);
        Place(all, leg, bones, {bone.name});
    }
    return {id,
            bones,
            all,
            {},
            [](Pose& pose, float part) {
                pose.turns["Head"] = {3 * Wave(part), 12 * Wave(part, 0.2f), 0};
                pose.turns["Tail"] = {4 * Wave(part), 16 * Wave(part), 0};
                pose.turns["TailEnd"] = {0, 14 * Wave(part, -0.15f), 0};
            },
            [](Pose& pose, float part) {
                pose.moves["Body"] = {0, 0.04f * std::abs(Wave(part)), 0};
                pose.turns["Body"] = {5 * Wave(part, 0.1f), 0, 0};
                pose.turns["FrontR"] = {-36 * Wave(part), 0, 0};
                pose.turns["FrontL"] = {-36 * Wave(part, 0.4f), 0, 0};
                pose.turns["HindR"] = {-38 * Wave(part, 0.5f), 0, 0};
                pose.turns["HindL"] = {-38 * Wave(part, 0.9f), 0, 0};
                pose.turns["Tail"] = {-14 + 8 * Wave(part), 0, 0};
                pose.turns["Head"] = {-4 * Wave(part), 0, 0};
            },
            [](Pose& pose, float much) {
                pose.turns["Body"] = {-24 * much, 0, 0};
                pose.turns["Head"] = {34 * much, 0, 0};
                pose.turns["FrontR"] = {-50 * much, 0, 0};
                pose.turns["FrontL"] = {-34 * much, 0, 0};
            },
            {0, 0, 88},
            {0, -0.36f, 0},
            {0.7f, 1, 1.4f},
            0.7f};
}

Creature ReedFox()
{
    return Fox(6103, {0.82f, 0.50f, 0.27f}, {0.72f, 0.66f, 0.36f});
}
Creature MistFox()
{
    return Fox(6107, {0.62f, 0.70f, 0.76f}, {0.86f, 0.92f, 0.95f});
}

// ---- 沉钟龟

Creature Turtle()
{
    const std::vector<Bone> bones = {{"Body", "", {0, 0.5f, 0}, {0, 0.9f, 0}},
                                     {"Head", "Body", {0, 0.62f, 0.85f}, {0, 0.8f, 1.3f}},
                                     {"FrontR", "Body", {0.6f, 0.45f, 0.5f}, {0.85f, 0.05f, 0.7f}},
                                     {"FrontL", "Body", {-0.6f, 0.45f, 0.5f}, {-0.85f, 0.05f, 0.7f}},
                                     {"HindR", "Body", {0.6f, 0.45f, -0.5f}, {0.85f, 0.05f, -0.65f}},
                                     {"HindL", "Body", {-0.6f, 0.45f, -0.5f}, {-0.85f, 0.05f, -0.65f}}};
    const vec3 skin(0.42f, 0.52f, 0.46f), shell(0.30f, 0.40f, 0.42f), bronze(0.52f, 0.56f, 0.40f);
    Solid all, body, head, glowing, mark;
    body.Ball({0, 0.55f, 0}, {0.95f, 0.42f, 1.05f}, shell, 20);
    body.Tint([&](const engine::ModelVertex& at) { return at.position.y < 0.5f ? vec3(1.7f, 1.5f, 1.2f) : vec3(1); });
    // The sunken bell grew onto its back.
    body.Tube({{{0, 0.78f, -0.05f}, 0.72f, bronze * 0.7f},
               {{0, 0.86f, -0.05f}, 0.72f, bronze},
               {{0, 1.02f, -0.05f}, 0.62f, bronze * 0.85f},
               {{0, 1.42f, -0.05f}, 0.5f, bronze},
               {{0, 1.62f, -0.05f}, 0.34f, bronze * 1.1f},
               {{0, 1.7f, -0.05f}, 0.08f, bronze * 1.15f}},
              20);
    body.Tube({{{0, 1.14f, -0.05f}, 0.602f, kBrass}, {{0, 1.19f, -0.05f}, 0.59f, kBrass}}, 20);
    body.Tube({{{-0.1f, 1.68f, -0.05f}, 0.04f, kBrass},
               {{-0.07f, 1.82f, -0.05f}, 0.04f, kBrass},
               {{0.07f, 1.82f, -0.05f}, 0.04f, kBrass},
               {{0.1f, 1.68f, -0.05f}, 0.04f, kBrass}},
              8);
    Place(all, body, bones, {"Body"});
    for (int i = 0; i < 8; ++i) {
        const float turn = 6.2831853f * float(i) / 8;
        mark.Ball({std::cos(turn) * 0.545f, 1.3f, std::sin(turn) * 0.545f - 0.05f}, vec3(0.05f), {0.55f, 0.95f, 0.85f},
                  8);
    }
    Place(glowing, mark, bones, {"Body"});
    head.Tube({{{0, 0.56f, 0.75f}, 0.2f, skin}, {{0, 0.7f, 1.05f}, 0.17f, skin}, {{0, 0.8f, 1.2f}, 0.2f, skin}}, 14);
    head.Ball({0, 0.82f, 1.28f}, {0.23f, 0.2f, 0.26f}, skin * 1.05f, 16);
    head.Tube({{{0, 0.76f, 1.42f}, {0.15f, 0.1f}, {0.78f, 0.7f, 0.5f}},
               {{0, 0.72f, 1.58f}, {0.05f, 0.05f}, {0.7f, 0.6f, 0.42f}}},
              10);
    AddEyes(head, {0, 0.9f, 1.44f}, 0.14f, 0.045f);
    Place(all, head, bones, {"Head"});
    for (const Bone& bone : std::span(bones).subspan(2)) {
        Solid leg;
        leg.Tube({{bone.at, 0.2f, skin},
                  {(bone.at + bone.tip) / 2.f + vec3(0, 0.06f, 0), 0.19f, skin * 0.95f},
                  {bone.tip, 0.2f, skin * 0.8f}},
                 10);
        Place(all, leg, bones, {bone.name});
    }
    return {6104,
            bones,
            all,
            glowing,
            [](Pose& pose, float part) {
                pose.turns["Head"] = {4 * Wave(part), 8 * Wave(part, 0.2f), 0};
                pose.moves["Body"] = {0, 0.015f * Wave(part), 0};
            },
            [](Pose& pose, float part) {
                pose.turns["Body"] = {0, 3 * Wave(part), 3 * Wave(part, 0.25f)};
                pose.moves["Body"] = {0, 0.03f * std::abs(Wave(part)), 0};
                pose.turns["FrontR"] = {-20 * Wave(part), 14 * Wave(part), 0};
                pose.turns["HindL"] = {-20 * Wave(part), 14 * Wave(part), 0};
                pose.turns["FrontL"] = {20 * Wave(part), 14 * Wave(part), 0};
                pose.turns["HindR"] = {20 * Wave(part), 14 * Wave(part), 0};
                pose.turns["Head"] = {0, -8 * Wave(part), 0};
            },
            [](Pose& pose, float much) {
                pose.turns["Head"] = {-26 * much, 0, 0};
                pose.moves["Head"] = {0, 0.05f * much, 0.35f * much};
                pose.turns["Body"] = {-10 * much, 0, 0};
            },
            {0, 0, 176},
            {0, 0.6f, 0},
            {2, 1.8f, 2.4f},
            1.6f};
}

// ---- 灯灵

Creature Sprite()
{
    const std::vector<Bone> bones = {{"Body", "", {0, 1.0f, 0}, {0, 1.4f, 0}},
                                     {"ArmR", "Body", {0.24f, 1.12f, 0}, {0.44f, 0.98f, 0.08f}},
                                     {"ArmL", "Body", {-0.24f, 1.12f, 0}, {-0.44f, 0.98f, 0.08f}},
                                     {"Tassel", "Body", {0, 0.82f, 0}, {0, 0.48f, 0}}};
    Solid all, glowing, frame, paper, tassel;
    paper.Tube({{{0, 0.88f, 0}, 0.17f, kPaper * 0.9f},
                {{0, 1.0f, 0}, 0.25f, kPaper},
                {{0, 1.16f, 0}, 0.27f, {1, 0.8f, 0.5f}},
                {{0, 1.32f, 0}, 0.23f, kPaper},
                {{0, 1.4f, 0}, 0.16f, kPaper * 0.9f}},
               14);
    Place(glowing, paper, bones, {"Body"});
    for (const float y : {0.85f, 1.4f})
        frame.Tube({{{0, y, 0}, 0.18f, kWood}, {{0, y + 0.05f, 0}, 0.18f, kWood * 1.2f}}, 14);
    frame.Tube({{{0, 1.44f, 0}, 0.03f, kBrass}, {{0, 1.56f, 0}, 0.015f, kBrass}}, 8);
    AddEyes(frame, {0, 1.17f, 0.245f}, 0.09f, 0.034f);
    Place(all, frame, bones, {"Body"});
    for (const float side : {-1.f, 1.f}) {
        Solid arm;
        arm.Tube({{{side * 0.23f, 1.13f, 0}, 0.035f, {1, 0.74f, 0.42f}},
                  {{side * 0.42f, 1.0f, 0.07f}, 0.045f, {1, 0.8f, 0.5f}}},
                 8);
        Place(glowing, arm, bones, {side > 0 ? "ArmR" : "ArmL"});
    }
    tassel.Tube({{{0, 0.86f, 0}, 0.02f, kBrass},
                 {{0, 0.74f, 0}, 0.045f, {0.78f, 0.26f, 0.22f}},
                 {{0, 0.48f, 0}, 0.07f, {0.66f, 0.2f, 0.2f}}},
                10);
    Place(all, tassel, bones, {"Tassel"});
    static constexpr auto kFloat = [](Pose& pose, float part, float lean) {
        pose.moves["Body"] = {0, 0.07f * Wave(part), 0};
        pose.turns["Body"] = {lean, 6 * Wave(part), 0};
        pose.turns["Tassel"] = {lean + 10 * Wave(part, -0.2f), 0, 0};
        pose.turns["ArmR"] = {0, 0, 14 * Wave(part)};
        pose.turns["ArmL"] = {0, 0, -14 * Wave(part)};
    };
    return {6105,
            bones,
            all,
            glowing,
            [](Pose& pose, float part) { kFloat(pose, part, 0); },
            [](Pose& pose, float part) { kFloat(pose, part, 18); },
            [](Pose& pose, float much) {
                pose.turns["ArmR"] = {0, -40 * much, 70 * much};
                pose.turns["ArmL"] = {0, 40 * much, -70 * much};
                pose.turns["Body"] = {20 * much, 0, 0};
            },
            {80, 0, 30},
            {0, -0.75f, 0},
            {0.9f, 1.6f, 0.9f},
            1};
}

// ---- 白鹭, to ride on

Creature Egret()
{
    const std::vector<Bone> bones = {{"Body", "", {0, 1.0f, 0}, {0, 1.05f, 0.4f}},
                                     {"Neck", "Body", {0, 1.15f, 0.5f}, {0, 1.7f, 0.75f}},
                                     {"Head", "Neck", {0, 1.75f, 0.74f}, {0, 1.8f, 1.1f}},
                                     {"WingR", "Body", {0.32f, 1.12f, 0.2f}, {0.4f, 1.0f, -0.6f}},
                                     {"WingL", "Body", {-0.32f, 1.12f, 0.2f}, {-0.4f, 1.0f, -0.6f}},
                                     {"LegR", "Body", {0.16f, 0.82f, 0}, {0.16f, 0.45f, -0.08f}},
                                     {"ShinR", "LegR", {0.16f, 0.45f, -0.08f}, {0.16f, 0.02f, 0}},
                                     {"LegL", "Body", {-0.16f, 0.82f, 0}, {-0.16f, 0.45f, -0.08f}},
                                     {"ShinL", "LegL", {-0.16f, 0.45f, -0.08f}, {-0.16f, 0.02f, 0}},
                                     {"Seat", "Body", {0, 1.3f, -0.02f}, {0, 1.3f, -0.02f}, true}};
    const vec3 white(0.95f, 0.95f, 0.92f), grey(0.74f, 0.80f, 0.82f), leg(0.34f, 0.36f, 0.34f);
    Solid all, body, neck, head;
    body.Tube({{{0, 1.0f, -0.85f}, {0.05f, 0.03f}, grey},
               {{0, 1.02f, -0.6f}, {0.2f, 0.14f}, grey},
               {{0, 1.02f, -0.2f}, {0.33f, 0.27f}, white},
               {{0, 1.03f, 0.2f}, {0.32f, 0.27f}, white},
               {{0, 1.1f, 0.5f}, {0.16f, 0.16f}, white}},
              16);
    body.Block({0, 1.3f, -0.02f}, {0.4f, 0.06f, 0.5f}, {0.70f, 0.34f, 0.28f}, {0.9f, 0.9f}); // the saddle
    body.Tube({{{0, 1.32f, -0.26f}, {0.2f, 0.04f}, kWood}, {{0, 1.44f, -0.3f}, {0.14f, 0.03f}, kWood * 1.2f}}, 10);
    Place(all, body, bones, {"Body"});
    neck.Tube({{{0, 1.1f, 0.44f}, 0.15f, white},
               {{0, 1.28f, 0.66f}, 0.085f, white},
               {{0, 1.5f, 0.66f}, 0.07f, white},
               {{0, 1.7f, 0.7f}, 0.07f, white},
               {{0, 1.78f, 0.76f}, 0.07f, white}},
              12);
    Place(all, neck, bones, {"Neck"});
    head.Ball({0, 1.8f, 0.8f}, {0.085f, 0.085f, 0.12f}, white, 12);
    head.Tube({{{0, 1.79f, 0.88f}, {0.03f, 0.03f}, kBrass}, {{0, 1.76f, 1.24f}, 0.006f, kDark}}, 8);
    for (const float side : {-1.f, 0.f, 1.f})
        head.Tube({{{side * 0.02f, 1.86f, 0.74f}, 0.012f, white},
                   {{side * 0.06f, 1.9f, 0.6f}, 0.01f, grey},
                   {{side * 0.09f, 1.82f, 0.46f}, 0.003f, grey}},
                  5);
    AddEyes(head, {0, 1.82f, 0.87f}, 0.062f, 0.018f);
    Place(all, head, bones, {"Head"});
    for (const float side : {-1.f, 1.f}) {
        Solid wing, limb;
        for (int i = 0; i < 4; ++i)
            wing.Tube(
                {{{side * 0.3f, 1.16f - float(i) * 0.07f, 0.28f}, {0.04f, 0.08f}, white},
                 {{side * 0.37f, 1.08f - float(i) * 0.07f, -0.2f}, {0.03f, 0.08f}, white * (1 - 0.04f * float(i))},
                 {{side * (0.34f - 0.03f * float(i)), 1.04f - float(i) * 0.04f, -0.7f - float(i) * 0.05f},
                  {0.01f, 0.03f},
                  grey}},
                8);
        Place(all, wing, bones, {side > 0 ? "WingR" : "WingL"});
        limb.Tube({{{side * 0.16f, 0.9f, 0}, 0.1f, white},
                   {{side * 0.16f, 0.66f, -0.04f}, 0.05f, white},
                   {{side * 0.16f, 0.45f, -0.08f}, 0.028f, leg},
                   {{side * 0.16f, 0.03f, 0}, 0.022f, leg}},
                  8);
        for (const float toe : {-0.6f, 0.f, 0.6f})
            limb.Tube({{{side * 0.16f, 0.03f, 0}, 0.02f, leg},
                       {{side * 0.16f + std::sin(toe) * 0.2f, 0.015f, std::cos(toe) * 0.2f}, 0.008f, leg}},
                      5);
        if (side > 0)
            Place(all, limb, bones, {"LegR", "ShinR"});
        else
            Place(all, limb, bones, {"LegL", "ShinL"});
    }
    return {5001,
            bones,
            all,
            {},
            [](Pose& pose, float part) {
                pose.moves["Body"] = {0, 0.01f * Wave(part), 0};
                pose.turns["Neck"] = {2 * Wave(part), 4 * Wave(part, 0.2f), 0};
                pose.turns["Head"] = {-2 * Wave(part), 10 * Wave(part, 0.1f), 0};
            },
            [](Pose& pose, float part) {
                pose.moves["Body"] = {0, 0.05f * std::abs(Wave(part)), 0};
                pose.turns["Neck"] = {10 + 7 * Wave(part * 2), 0, 0};
                pose.turns["Head"] = {-10 - 7 * Wave(part * 2), 0, 0};
                pose.turns["LegR"] = {-34 * Wave(part), 0, 0};
                pose.turns["LegL"] = {34 * Wave(part), 0, 0};
                pose.turns["ShinR"] = {14 + 34 * std::max(0.f, Wave(part, 0.25f)), 0, 0};
                pose.turns["ShinL"] = {14 + 34 * std::max(0.f, -Wave(part, 0.25f)), 0, 0};
                pose.turns["WingR"] = {0, 0, 5 + 5 * Wave(part * 2)};
                pose.turns["WingL"] = {0, 0, -5 - 5 * Wave(part * 2)};
            },
            [](Pose& pose, float much) {
                pose.turns["Neck"] = {46 * much, 0, 0};
                pose.turns["Head"] = {-20 * much, 0, 0};
                pose.turns["WingR"] = {0, 0, 40 * std::abs(much)};
                pose.turns["WingL"] = {0, 0, -40 * std::abs(much)};
            },
            {0, 0, 80},
            {0, -0.7f, 0},
            {1, 2, 1.8f},
            0.9f};
}

// ---- Their faces, for the panel of whoever is chosen

// What a camera at that place sees, as wide as `width` metres.
struct View {
    vec3 middle, turn;
    float width;
};

Painter Portrait(const Creature& creature, const View& view)
{
    constexpr int kSide = 256; // four times as large, which makes soft edges
    constexpr float kHalf = kSide / 2.f;
    Painter to({kSide, kSide});
    const Shape tile = Block(vec2(0), vec2(kHalf - 4), 36);
    to.Fill(tile, Upward(Colour(0x6d4c22), Colour(0xf6e3ad), -kHalf, kHalf));
    to.Fill(Grow(tile, -8), Around(Colour(0x6f93a0), Colour(0x14232f), {0, 24}, 150));
    const Shape inside = Grow(tile, -8);
    std::vector<float> nearest(kSide * kSide, -1e9f);
    const glm::mat3 turn = glm::mat3_cast(glm::quat(glm::radians(view.turn)));
    for (const Solid* const solid : {&creature.body, &creature.glowing})
        for (size_t i = 0; i < solid->indices.size(); i += 3) {
            vec3 corners[3], colours[3];
            for (size_t k = 0; k < 3; ++k) {
                const engine::ModelVertex& vertex = solid->vertices[solid->indices[i + k]];
                corners[k] = turn * (vertex.position - view.middle) * (kSide / view.width);
                corners[k].x *= -1; // it looks at us
                const float light = glm::dot(turn * vertex.normal, glm::normalize(vec3(0.5f, 0.9f, 0.7f)));
                colours[k] = Solid::ColourOf(vertex) * (solid == &creature.body ? 0.75f + 0.45f * light : 1.1f);
            }
            const auto& [a, b, c] = corners;
            const auto cross = [](vec2 one, vec2 other) { return one.x * other.y - one.y * other.x; };
            const float area = cross(b - a, c - a);
            const vec2 low = glm::max(vec2(glm::min(a, glm::min(b, c))), -kHalf),
                       high = glm::min(vec2(glm::max(a, glm::max(b, c))), kHalf - 1);
            for (float y = std::floor(low.y) + 0.5f; area < 0 && y <= high.y; ++y)
                for (float x = std::floor(low.x) + 0.5f; x <= high.x; ++x) {
                    const vec2 at(x, y);
                    const vec3 parts = vec3(cross(vec2(b) - at, vec2(c) - at), cross(vec2(c) - at, vec2(a) - at),
                                            cross(vec2(a) - at, vec2(b) - at)) /
                                       area;
                    const int column = int(x + kHalf), row = int(kHalf - y);
                    float& depth = nearest[size_t(row * kSide + column)];
                    const float own = glm::dot(parts, vec3(a.z, b.z, c.z));
                    if (glm::min(parts.x, glm::min(parts.y, parts.z)) < 0 || own <= depth || inside(at) > 0)
                        continue;
                    depth = own;
                    const vec3 colour = glm::clamp(glm::mat3(colours[0], colours[1], colours[2]) * parts, 0.f, 1.f);
                    to.picture.At(column, row) = {uint8_t(colour.r * 255), uint8_t(colour.g * 255),
                                                  uint8_t(colour.b * 255), 255};
                }
        }
    to.picture = to.picture.Half().Half();
    return to;
}

void AddCreatures(const std::string&, const std::string&)
{
    constexpr std::pair<Creature (*)(), View> kWild[] = {
        {MudCrab, {{0, 0.42f, 0.2f}, {20, 12, 0}, 1.7f}}, {Moth, {{0, 1.2f, 0.05f}, {50, 20, 0}, 1.6f}},
        {ReedFox, {{0, 0.76f, 0.5f}, {8, 28, 0}, 0.56f}}, {Turtle, {{0, 0.95f, 0.6f}, {10, 18, 0}, 2.2f}},
        {Sprite, {{0, 1.14f, 0}, {5, 20, 0}, 1.05f}},     {IronCrab, {{0, 0.42f, 0.2f}, {20, 12, 0}, 1.7f}},
        {MistFox, {{0, 0.76f, 0.5f}, {8, 28, 0}, 0.56f}}};
    Paintings faces;
    for (const auto& [make, view] : kWild) {
        const Creature creature = make();
        faces.emplace(1899200000 + creature.id, Portrait(creature, view));
        Add(creature);
    }
    Add(Egret());
    Resources::The().InstallPictures(SpritesOf(std::move(faces)));
}
const ContentStep s_creatures{152, "creatures", AddCreatures};

} // namespace
} // namespace sample

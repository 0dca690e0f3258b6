// The people of the island: bodies, what they wear and carry, and how they move. A body is bent by its bones; hair,
// weapons and wings are models of their own that hang on them.
#include "sample/content/commands.h"
#include "sample/content/model_file.h"
#include "sample/content/resources.h"

#include <fmt/format.h>

#include <cmath>

namespace sample {
namespace {

using glm::vec2;
using glm::vec3;

constexpr Bone kBones[] = {
    {"Hips", "", {0, 0.95f, 0}, {0, 1.05f, 0}},
    {"Spine", "Hips", {0, 1.05f, 0}, {0, 1.25f, 0}},
    {"Chest", "Spine", {0, 1.25f, 0}, {0, 1.42f, 0}},
    {"Head", "Chest", {0, 1.48f, 0}, {0, 1.76f, 0}},
    {"Hair", "Head", {0, 1.64f, 0}, {0, 1.64f, 0}, true},
    {"Wing", "Chest", {0, 1.34f, -0.15f}, {0, 1.34f, -0.15f}, true},
    {"ArmR", "Chest", {0.2f, 1.4f, 0}, {0.27f, 1.16f, 0}},
    {"ForearmR", "ArmR", {0.27f, 1.16f, 0}, {0.3f, 0.94f, 0.02f}},
    {"Rhand", "ForearmR", {0.31f, 0.88f, 0.03f}, {0.31f, 0.88f, 0.03f}, true},
    {"ArmL", "Chest", {-0.2f, 1.4f, 0}, {-0.27f, 1.16f, 0}},
    {"ForearmL", "ArmL", {-0.27f, 1.16f, 0}, {-0.3f, 0.94f, 0.02f}},
    {"Lhand", "ForearmL", {-0.31f, 0.88f, 0.03f}, {-0.31f, 0.88f, 0.03f}, true},
    {"LegR", "Hips", {0.1f, 0.92f, 0}, {0.11f, 0.5f, 0}},
    {"ShinR", "LegR", {0.11f, 0.5f, 0}, {0.11f, 0.1f, -0.02f}},
    {"FootR", "ShinR", {0.11f, 0.08f, -0.02f}, {0.11f, 0.04f, 0.14f}},
    {"LegL", "Hips", {-0.1f, 0.92f, 0}, {-0.11f, 0.5f, 0}},
    {"ShinL", "LegL", {-0.11f, 0.5f, 0}, {-0.11f, 0.1f, -0.02f}},
    {"FootL", "ShinL", {-0.11f, 0.08f, -0.02f}, {-0.11f, 0.04f, 0.14f}},
};

// ---- Bodies

struct Outfit {
    vec3 cloth, trim, trousers;
    bool hasSkirt = true;
    bool hasPlates = false;
    vec3 skin{0.93f, 0.76f, 0.62f};
};

constexpr vec3 kDark{0.16f, 0.13f, 0.14f}, kStraw{0.80f, 0.69f, 0.42f}, kBrass{0.83f, 0.64f, 0.30f},
    kWood{0.52f, 0.36f, 0.23f}, kPaper{0.98f, 0.90f, 0.72f}, kSteel{0.74f, 0.79f, 0.82f};

// ---- The head. Its middle is a little above the bone that hair hangs on.

constexpr vec3 kHeadAt{0, 1.655f, 0}, kHeadSize{0.134f, 0.162f, 0.142f};

// From a point of the unit ball: narrow towards the chin, which comes forward.
vec3 OnHead(vec3 ball)
{
    const float low = std::max(0.f, -ball.y), narrow = 1 - 0.4f * std::pow(low, 1.7f);
    return kHeadAt +
           kHeadSize * vec3(ball.x * narrow, ball.y, ball.z * (ball.z > 0 ? 0.95f : 1) * narrow + 0.14f * low);
}

// The point of the face that lies so far to the side of its middle, and above it.
vec3 OnFace(float x, float y)
{
    const float up = y / kHeadSize.y, low = std::max(0.f, -up), narrow = 1 - 0.4f * std::pow(low, 1.7f);
    const float side = x / kHeadSize.x / narrow;
    return OnHead({side, up, std::sqrt(std::max(0.f, 1 - side * side - up * up))});
}

// Looks along +z. `side` is where the temple is.
Solid Eye(float side, bool isWoman)
{
    const float tall = isWoman ? 1.14f : 0.94f;
    const vec3 lash = kDark * 0.9f;
    Solid eye, iris;
    eye.Ball({0, 0, -0.002f}, {0.027f, 0.025f * tall, 0.009f}, {0.97f, 0.95f, 0.92f}, 10);
    iris.Ball({-side * 0.003f, -0.001f, 0.0035f}, {0.018f, 0.022f * tall, 0.0062f}, {0.17f, 0.15f, 0.17f}, 10);
    iris.Tint([](const engine::ModelVertex& at) { return at.position.y < -0.006f ? vec3(2.6f, 2.2f, 1.9f) : vec3(1); });
    eye.Add(iris);
    eye.Ball({0.006f, 0.009f * tall, 0.0095f}, {0.0052f, 0.0062f, 0.002f}, vec3(1), 6);
    eye.Tube({{{-side * 0.028f, 0.010f * tall, 0.003f}, {0.002f, 0.004f}, lash},
              {{-side * 0.012f, 0.0255f * tall, 0.006f}, {0.0042f, 0.005f}, lash},
              {{side * 0.012f, 0.0265f * tall, 0.006f}, {0.0052f, 0.005f}, lash},
              {{side * 0.033f, 0.013f * tall, 0.001f}, {0.003f, 0.004f}, lash}},
             6);
    eye.Tube({{{-side * 0.02f, 0.0435f, 0.001f}, {0.0028f, 0.004f}, lash * 1.5f},
              {{side * 0.006f, 0.0495f, 0.001f}, {isWoman ? 0.003f : 0.0045f, 0.004f}, lash * 1.5f},
              {{side * 0.031f, 0.0425f, -0.004f}, {0.0016f, 0.004f}, lash * 1.5f}},
             6);
    return eye;
}

void AddHead(Solid& body, const Outfit& outfit, bool isWoman)
{
    const vec3 skin = outfit.skin;
    Solid head;
    head.Ball({0, 0, 0}, vec3(1), skin, 20);
    head.Mould(OnHead);
    head.Tube({{{0, 1.42f, 0}, 0.052f, skin * 0.86f}, {{0, 1.55f, 0.005f}, 0.046f, skin * 0.8f}}, 10);
    for (const float side : {-1.f, 1.f}) {
        head.Ball(kHeadAt + vec3(side * 0.132f, -0.014f, -0.006f), {0.016f, 0.032f, 0.024f}, skin * 0.95f, 8);
        head.Add(Eye(side, isWoman), At(OnFace(side * 0.053f, -0.016f), side * 19));
        Solid cheek;
        cheek.Ball({0, 0, -0.0025f}, {0.021f, 0.012f, 0.004f}, skin * vec3(1.03f, 0.88f, 0.86f), 8);
        head.Add(cheek, At(OnFace(side * 0.076f, -0.058f), side * 32));
    }
    head.Ball(OnFace(0, -0.05f) - vec3(0, 0, 0.004f), {0.010f, 0.013f, 0.012f}, skin * 0.99f, 8);
    const vec3 mouth = OnFace(0, -0.092f), lips = isWoman ? vec3(0.82f, 0.36f, 0.34f) : vec3(0.66f, 0.38f, 0.33f);
    head.Tube({{mouth + vec3(-0.018f, 0.0025f, -0.003f), {0.0015f, 0.003f}, lips},
               {mouth + vec3(0, -0.0025f, 0), {0.0038f, 0.0035f}, lips},
               {mouth + vec3(0.018f, 0.0025f, -0.003f), {0.0015f, 0.003f}, lips}},
              6);
    Bend(head, kBones, {"Head"});
    body.Add(head);
}

// ---- From the neck down

struct Build {
    float shoulder, waist;
};
constexpr Build kMan{0.19f, 0.136f}, kWoman{0.162f, 0.11f};

std::vector<Ring> Torso(const Build& build, const Outfit& outfit)
{
    const auto [shoulder, waist] = build;
    return {{{0, 0.9f, 0}, {0.15f, 0.115f}, outfit.cloth * 0.85f},
            {{0, 1.04f, 0}, {waist, 0.1f}, outfit.cloth * 0.88f},
            {{0, 1.18f, 0}, {shoulder * 0.87f, 0.113f}, outfit.cloth * 0.97f},
            {{0, 1.3f, 0}, {shoulder * 0.98f, 0.12f}, outfit.cloth},
            {{0, 1.385f, 0}, {shoulder * 0.92f, 0.106f}, outfit.cloth * 1.04f},
            {{0, 1.435f, 0}, {shoulder * 0.6f, 0.08f}, outfit.cloth * 1.04f},
            {{0, 1.47f, 0}, {0.062f, 0.062f}, outfit.trim * 0.9f}};
}

// The point of the chest there.
vec3 OnChest(const std::vector<Ring>& torso, float x, float y)
{
    size_t above = 1;
    while (above + 1 < torso.size() && torso[above].middle.y < y)
        ++above;
    const Ring &low = torso[above - 1], &high = torso[above];
    const vec2 size = glm::mix(low.size, high.size, (y - low.middle.y) / (high.middle.y - low.middle.y));
    return {x, y, size.y * std::sqrt(std::max(0.f, 1 - x * x / size.x / size.x))};
}

void AddTorso(Solid& body, const Outfit& outfit, const Build& build)
{
    const std::vector<Ring> rings = Torso(build, outfit);
    Solid torso;
    torso.Tube(rings, 20);
    // One half of the coat lies over the other, and a sash with its knot holds it.
    const auto hem = [&](vec2 from, vec2 to, float above) {
        std::vector<Ring> band;
        for (int i = 0; i <= 6; ++i) {
            const vec2 at = glm::mix(from, to, float(i) / 6);
            band.push_back({OnChest(rings, at.x, at.y) + vec3(0, 0, above), {0.019f, 0.009f}, outfit.trim});
        }
        torso.Tube(band, 6);
    };
    hem({0.058f, 1.455f}, {0.0f, 1.3f}, 0);
    hem({-0.058f, 1.455f}, {0.075f, 1.08f}, 0.004f);
    const float sash = build.waist + 0.014f;
    torso.Tube({{{0, 0.982f, 0}, {sash + 0.022f, 0.132f}, outfit.trim * 0.8f},
                {{0, 1.035f, 0}, {sash, 0.113f}, outfit.trim},
                {{0, 1.075f, 0}, {sash + 0.004f, 0.113f}, outfit.trim * 0.9f}},
               20);
    torso.Ball({0.05f, 1.035f, 0.112f}, {0.028f, 0.026f, 0.02f}, outfit.trim * 1.1f, 8);
    Bend(torso, kBones, {"Hips", "Spine", "Chest"});
    body.Add(torso);

    if (!outfit.hasPlates)
        return;
    const vec3 reed(0.60f, 0.50f, 0.31f);
    Solid plates;
    for (int row = 0; row < 3; ++row) {
        const float low = 1.12f + float(row) * 0.08f;
        plates.Tube({{{0, low, 0}, {build.shoulder * 0.98f + 0.022f, 0.145f}, reed * 0.62f},
                     {{0, low + 0.012f, 0}, {build.shoulder * 0.98f + 0.022f, 0.145f}, reed * 1.15f},
                     {{0, low + 0.07f, 0}, {build.shoulder * 0.96f + 0.008f, 0.13f}, reed * 0.85f},
                     {{0, low + 0.085f, 0}, {build.shoulder * 0.96f + 0.002f, 0.124f}, reed * 0.5f}},
                    20);
    }
    for (const float side : {-1.f, 1.f}) {
        plates.Ball({side * (build.shoulder + 0.02f), 1.385f, 0}, {0.08f, 0.058f, 0.092f}, reed * 1.1f, 12);
        plates.Ball({side * (build.shoulder + 0.045f), 1.34f, 0}, {0.068f, 0.043f, 0.086f}, reed * 0.7f, 12);
    }
    Bend(plates, kBones, {"Spine", "Chest"});
    body.Add(plates);
}

void AddArm(Solid& body, const Outfit& outfit, const Build& build, float side)
{
    Solid arm; // a wide sleeve, with the forearm in it
    arm.Ball({side * build.shoulder * 0.86f, 1.352f, 0}, {0.062f, 0.056f, 0.064f}, outfit.cloth * 1.04f, 14);
    arm.Tube({{{side * build.shoulder * 0.98f, 1.352f, 0}, {0.05f, 0.06f}, outfit.cloth * 1.03f},
              {{side * 0.222f, 1.28f, 0}, {0.053f, 0.062f}, outfit.cloth},
              {{side * 0.264f, 1.16f, 0.004f}, {0.055f, 0.065f}, outfit.cloth * 0.96f},
              {{side * 0.286f, 1.05f, 0.01f}, {0.064f, 0.078f}, outfit.cloth * 0.94f},
              {{side * 0.294f, 1.0f, 0.013f}, {0.069f, 0.085f}, outfit.cloth * 0.9f},
              {{side * 0.295f, 0.996f, 0.013f}, {0.072f, 0.088f}, outfit.trim},
              {{side * 0.3f, 0.968f, 0.014f}, {0.074f, 0.09f}, outfit.trim * 0.95f}},
             14);
    arm.Tube({{{side * 0.295f, 1.03f, 0.012f}, 0.034f, outfit.skin * 0.8f},
              {{side * 0.306f, 0.92f, 0.022f}, 0.027f, outfit.skin}},
             8);
    arm.Ball({side * 0.31f, 0.88f, 0.03f}, {0.027f, 0.046f, 0.038f}, outfit.skin, 10);
    arm.Ball({side * 0.292f, 0.888f, 0.058f}, {0.013f, 0.028f, 0.014f}, outfit.skin, 8);
    if (side > 0)
        Bend(arm, kBones, {"ArmR", "ForearmR"});
    else
        Bend(arm, kBones, {"ArmL", "ForearmL"});
    body.Add(arm);
}

void AddLeg(Solid& body, const Outfit& outfit, float side)
{
    const vec3 boot(0.30f, 0.22f, 0.19f);
    Solid leg;
    leg.Tube({{{side * 0.08f, 0.94f, 0}, 0.088f, outfit.trousers},
              {{side * 0.1f, 0.7f, 0}, 0.078f, outfit.trousers},
              {{side * 0.11f, 0.5f, 0.005f}, 0.063f, outfit.trousers * 0.95f},
              {{side * 0.11f, 0.32f, -0.01f}, 0.064f, outfit.trousers * 0.9f},
              {{side * 0.11f, 0.22f, -0.012f}, 0.05f, outfit.trousers * 0.8f}},
             12);
    leg.Tube({{{side * 0.11f, 0.29f, -0.012f}, 0.066f, boot * 1.3f},
              {{side * 0.11f, 0.262f, -0.012f}, 0.064f, boot * 1.3f},
              {{side * 0.11f, 0.258f, -0.012f}, 0.06f, boot},
              {{side * 0.11f, 0.14f, -0.016f}, 0.046f, boot},
              {{side * 0.11f, 0.05f, -0.018f}, 0.048f, boot * 0.9f}},
             12);
    Solid foot;
    foot.Ball({side * 0.112f, 0.05f, 0.045f}, {0.05f, 0.05f, 0.108f}, boot, 12);
    foot.Mould([](vec3 at) { return vec3(at.x, std::max(at.y, 0.012f), at.z); }); // flat below
    leg.Add(foot);
    if (side > 0)
        Bend(leg, kBones, {"LegR", "ShinR", "FootR"});
    else
        Bend(leg, kBones, {"LegL", "ShinL", "FootL"});
    body.Add(leg);
}

// The coat below the sash. It falls in folds.
void AddSkirt(Solid& body, const Outfit& outfit, const Build& build, bool isWoman)
{
    constexpr float kTop = 1.04f;
    constexpr int kFolds = 7;
    const float hem = isWoman ? 0.24f : 0.54f;
    Solid skirt;
    skirt.Tube({{{0, kTop, 0}, {build.waist + 0.004f, 0.105f}, outfit.cloth * 0.9f},
                {{0, 0.9f, 0}, {0.178f, 0.15f}, outfit.cloth * 0.96f},
                {{0, (0.9f + hem) / 2, 0}, {0.205f, 0.182f}, outfit.cloth * 0.88f},
                {{0, hem + 0.045f, 0}, {0.232f, 0.212f}, outfit.cloth * 0.78f},
                {{0, hem + 0.041f, 0}, {0.236f, 0.216f}, outfit.trim * 0.95f},
                {{0, hem, 0}, {0.24f, 0.22f}, outfit.trim * 0.85f}},
               kFolds * 4);
    skirt.Mould([&](vec3 at) {
        const float down = (kTop - at.y) / (kTop - hem), fold = std::cos(std::atan2(at.x, at.z) * float(kFolds));
        const float wide = 1 + 0.055f * down * fold;
        return vec3(at.x * wide, at.y, at.z * wide);
    });
    if (isWoman)
        Bend(skirt, kBones, {"Hips", "LegR", "LegL", "ShinR", "ShinL"});
    else
        Bend(skirt, kBones, {"Hips", "LegR", "LegL"});
    body.Add(skirt);
}

Solid Shape(const Outfit& outfit, bool isWoman)
{
    Solid body;
    const Build& build = isWoman ? kWoman : kMan;
    AddHead(body, outfit, isWoman);
    AddTorso(body, outfit, build);
    for (const float side : {-1.f, 1.f}) {
        AddArm(body, outfit, build, side);
        AddLeg(body, outfit, side);
    }
    if (outfit.hasSkirt)
        AddSkirt(body, outfit, build, isWoman);
    return body;
}

// `headTurn` in degrees, for those who look aside.
std::string Body(const Outfit& outfit, bool isWoman, float headTurn)
{
    const Solid body = Shape(outfit, isWoman);
    ModelFile file;
    const int root = file.AddNode("Body");
    file.Extras(root)["tag"] = "MotionEffect";
    file.AddSkeleton(root, kBones);
    file.AddNode("camera", root, {0, 1.45f, 1.5f}, glm::quat(0, 0, 1, 0)); // looks into the face
    file.DrawBent("Skin", root, body, {.shader = "Model/rjPlayer"});
    file.AddComponent(root, "Animation");
    if (headTurn != 0)
        file.AddComponent(root, "RotateHead", {{"Head", "Head"}, {"Rotation", {6, headTurn, 0}}});
    return file.Bytes();
}

// ---- What hangs on the bones

// A bone of their own lets outlines and after-images take them for a part of the body.
std::string Part(const Solid& shape, const Solid& glowing = {})
{
    static constexpr Bone kHold[] = {{"Hold", "", {0, 0, 0}, {0, 0, 0.1f}}};
    ModelFile file;
    const int root = file.AddNode("Part");
    file.AddSkeleton(root, kHold);
    const auto draw = [&](const char* name, Solid thing, const Look& look) {
        Bend(thing, kHold, {"Hold"});
        file.DrawBent(name, root, thing, look);
    };
    draw("Skin", shape, {.shader = "Model/rjPlayerParts"});
    if (!glowing.IsEmpty())
        draw("Glow", glowing, {.shader = "Model/rjPlayerParts", .values = {{"_Emission", 1}}});
    return file.Bytes();
}

// The hair's own space begins at its bone.
constexpr vec3 kHairAt{0, 1.64f, 0};

// What grows on the head, and leaves the face free.
Solid Scalp(vec3 colour)
{
    Solid scalp;
    scalp.Ball({0, 0, 0}, vec3(1), colour, 20);
    scalp.Tint([](const engine::ModelVertex& at) {
        const bool shines = std::abs(at.position.y - 0.62f) < 0.13f;
        return vec3(shines ? 1.5f : at.position.y < 0 ? 0.85f : 1.f);
    });
    scalp.Mould([](vec3 ball) {
        const float front = glm::smoothstep(0.3f, 0.55f, ball.z) * glm::smoothstep(0.62f, 0.45f, ball.y);
        const float nape = glm::smoothstep(-0.5f, -0.85f, ball.y);
        return OnHead(ball * glm::mix(1.1f, 0.8f, std::max(front, nape))) - kHairAt;
    });
    return scalp;
}

Solid Hair(int style, vec3 colour)
{
    Solid hair = Scalp(colour);
    const auto lock = [&](vec3 from, vec3 over, vec3 to, vec2 width) {
        hair.Tube({{from, width * 0.8f, colour}, {over, width, colour * 1.1f}, {to, width * 0.15f, colour * 0.9f}}, 8);
    };
    // The fringe lies on the forehead, longer towards the temples.
    const auto onForehead = [](float x, float y) {
        const vec3 at = OnFace(x, y) - kHeadAt;
        return at * 1.07f + kHeadAt - kHairAt;
    };
    for (const auto& [x, tip] : {std::pair{-0.098f, -0.012f},
                                 {-0.066f, 0.034f},
                                 {-0.03f, 0.05f},
                                 {0.012f, 0.043f},
                                 {0.05f, 0.04f},
                                 {0.084f, 0.016f},
                                 {0.106f, -0.02f}})
        lock(onForehead(x * 0.55f, 0.118f), onForehead(x * 0.9f, 0.08f), onForehead(x * 1.08f, tip), {0.025f, 0.012f});
    const float beside = style == 2 ? -0.24f : style == 3 ? -0.13f : -0.07f;
    for (const float side : {-1.f, 1.f}) // in front of the ears
        lock({side * 0.13f, 0.07f, 0.05f}, {side * 0.138f, beside * 0.4f, 0.055f}, {side * 0.122f, beside, 0.06f},
             {0.018f, 0.026f});
    const vec3 ribbon(0.80f, 0.30f, 0.25f);
    switch (style) {
    case 0: // short
        for (const float x : {-0.07f, -0.025f, 0.025f, 0.07f})
            lock({x, 0.0f, -0.125f}, {x * 1.05f, -0.07f, -0.135f}, {x * 1.1f, -0.125f, -0.12f}, {0.03f, 0.02f});
        break;
    case 1: // a knot with a pin
        hair.Tube({{{0, 0.175f, -0.035f}, 0.036f, ribbon}, {{0, 0.2f, -0.04f}, 0.034f, ribbon}}, 10);
        hair.Ball({0, 0.235f, -0.045f}, {0.05f, 0.048f, 0.05f}, colour * 1.15f, 12);
        hair.Tube({{{-0.1f, 0.226f, -0.045f}, 0.007f, kBrass}, {{0.1f, 0.236f, -0.045f}, 0.007f, kBrass}}, 6);
        break;
    case 2: // long, down the back
        for (const float x : {-0.085f, -0.03f, 0.03f, 0.085f})
            hair.Tube({{{x * 0.9f, 0.03f, -0.115f}, {0.042f, 0.035f}, colour},
                       {{x * 1.15f, -0.16f, -0.16f}, {0.042f, 0.036f}, colour * 1.08f},
                       {{x * 1.1f, -0.36f, -0.175f}, {0.036f, 0.03f}, colour},
                       {{x * 0.8f, -0.52f, -0.165f}, {0.006f, 0.006f}, colour * 0.85f}},
                      8);
        hair.Tube({{{-0.1f, 0.1f, -0.098f}, 0.01f, ribbon}, {{0.1f, 0.1f, -0.098f}, 0.01f, ribbon}}, 6);
        break;
    default: // two knots with ribbons
        for (const float side : {-1.f, 1.f}) {
            hair.Ball({side * 0.115f, 0.165f, -0.03f}, {0.054f, 0.052f, 0.054f}, colour * 1.12f, 12);
            hair.Ball({side * 0.095f, 0.135f, -0.015f}, {0.042f, 0.02f, 0.042f}, ribbon, 10);
            lock({side * 0.135f, 0.12f, -0.035f}, {side * 0.185f, 0.0f, -0.045f}, {side * 0.165f, -0.17f, -0.03f},
                 {0.014f, 0.014f});
        }
        break;
    }
    return hair;
}

Solid Hat()
{
    Solid hat = Hair(0, kDark);
    hat.Tube({{{0, 0.088f, -0.01f}, 0.29f, kStraw * 0.5f},
              {{0, 0.094f, -0.01f}, 0.31f, kStraw * 0.9f},
              {{0, 0.104f, -0.01f}, 0.305f, kStraw},
              {{0, 0.18f, -0.01f}, 0.175f, kStraw * 0.94f},
              {{0, 0.262f, -0.01f}, 0.05f, kStraw * 1.06f},
              {{0, 0.285f, -0.01f}, 0.012f, kStraw * 1.1f}},
             24);
    hat.Tube({{{0, 0.178f, -0.01f}, 0.182f, kDark * 2.2f}, {{0, 0.192f, -0.01f}, 0.16f, kDark * 2.2f}}, 24);
    return hat;
}

// Weapons lie in the hand and point forward.
Solid BambooSword()
{
    Solid sword;
    sword.Tube({{{0, 0, -0.12f}, 0.017f, kWood * 0.7f}, {{0, 0, 0.08f}, 0.017f, kWood * 0.8f}}, 8);
    sword.Tube({{{0, 0, 0.08f}, {0.05f, 0.03f}, kBrass}, {{0, 0, 0.1f}, {0.05f, 0.03f}, kBrass}}, 10);
    const vec3 bamboo(0.60f, 0.72f, 0.42f);
    for (int i = 0; i < 4; ++i) {
        const float from = 0.1f + float(i) * 0.19f;
        sword.Tube({{{0, 0, from}, {0.012f, 0.03f}, bamboo * 0.8f},
                    {{0, 0, from + 0.02f}, {0.01f, 0.027f}, bamboo},
                    {{0, 0, from + 0.19f}, {0.009f, i == 3 ? 0.002f : 0.025f}, bamboo * 1.1f}},
                   6);
    }
    return sword;
}

Solid IronOar()
{
    Solid oar;
    oar.Tube({{{0, 0, -0.55f}, 0.02f, kWood * 0.8f}, {{0, 0, 0.55f}, 0.022f, kWood}}, 8);
    oar.Tube({{{0, 0, 0.5f}, {0.02f, 0.03f}, kWood * 0.9f},
              {{0, 0, 0.66f}, {0.016f, 0.095f}, kSteel * 0.75f},
              {{0, 0, 1.0f}, {0.014f, 0.11f}, kSteel},
              {{0, 0, 1.08f}, {0.004f, 0.07f}, kSteel * 1.1f}},
             8);
    for (const float at : {-0.4f, 0.0f, 0.44f})
        oar.Tube({{{0, 0, at}, 0.027f, kBrass}, {{0, 0, at + 0.05f}, 0.027f, kBrass * 0.9f}}, 8);
    return oar;
}

Solid IronPick()
{
    Solid pick;
    pick.Tube({{{0, 0, -0.3f}, 0.02f, kWood * 0.8f}, {{0, 0, 0.58f}, 0.022f, kWood}}, 8);
    pick.Tube({{{0, -0.3f, 0.4f}, 0.004f, kSteel * 1.1f},
               {{0, -0.16f, 0.48f}, 0.024f, kSteel},
               {{0, 0, 0.51f}, 0.036f, kSteel * 0.75f},
               {{0, 0.16f, 0.48f}, 0.024f, kSteel},
               {{0, 0.3f, 0.4f}, 0.004f, kSteel * 1.1f}},
              8);
    return pick;
}

Solid Staff(Solid& glowing)
{
    Solid staff;
    staff.Tube({{{0, 0, -0.6f}, 0.014f, kWood * 0.8f},
                {{0, 0.01f, 0.0f}, 0.018f, kWood},
                {{0, 0, 0.6f}, 0.02f, kWood * 1.1f},
                {{0, 0.06f, 0.74f}, 0.018f, kWood},
                {{0, 0.02f, 0.86f}, 0.008f, kWood}},
               8);
    glowing.Ball({0, -0.015f, 0.74f}, {0.05f, 0.065f, 0.05f}, {0.72f, 1.0f, 0.66f}, 6);
    return staff;
}

Solid BambooBow()
{
    constexpr float kHalf = 0.62f, kBend = 0.2f;
    const vec3 bamboo(0.74f, 0.56f, 0.32f);
    const auto at = [](float part) { return vec3(0, -kBend * part * part, kHalf * part); };
    Solid bow;
    for (const float way : {-1.f, 1.f})
        for (int i = 0; i < 6; ++i) {
            const float from = float(i) / 6, to = float(i + 1) / 6;
            const vec3 low = at(way * (way < 0 ? to : from)), high = at(way * (way < 0 ? from : to));
            bow.Tube({{low, 0.021f - 0.012f * (way < 0 ? to : from), bamboo * (i % 2 ? 0.85f : 1.f)},
                      {high, 0.021f - 0.012f * (way < 0 ? from : to), bamboo * (i % 2 ? 0.85f : 1.f)}},
                     6);
        }
    bow.Tube({{{0, 0, -0.07f}, 0.027f, kDark * 2.f}, {{0, 0, 0.07f}, 0.027f, kDark * 2.f}}, 8);
    bow.Tube({{at(-1), 0.004f, kStraw}, {at(1), 0.004f, kStraw}}, 4);
    return bow;
}

Solid Shield()
{
    Solid shield;
    shield.Tube({{{-0.05f, 0, 0.02f}, 0.27f, kWood * 0.7f},
                 {{-0.075f, 0, 0.02f}, 0.24f, kWood},
                 {{-0.09f, 0, 0.02f}, 0.05f, kBrass}},
                16);
    return shield;
}

// Two pairs of paper wings, as of a lantern that learnt to fly.
Solid Wings(Solid& glowing)
{
    Solid wings;
    for (const float side : {-1.f, 1.f}) {
        const auto at = [&](float x, float y, float z) { return vec3(side * x, y, z); };
        glowing.Leaf({at(0.03f, 0, 0), at(0.2f, 0.34f, -0.12f), at(0.52f, 0.5f, -0.24f), at(0.72f, 0.4f, -0.3f),
                      at(0.62f, 0.12f, -0.24f), at(0.3f, -0.02f, -0.12f)},
                     {1, 0.78f, 0.45f}, kPaper);
        glowing.Leaf({at(0.03f, -0.03f, 0), at(0.3f, -0.04f, -0.12f), at(0.5f, -0.14f, -0.2f), at(0.44f, -0.4f, -0.2f),
                      at(0.2f, -0.32f, -0.1f)},
                     {1, 0.72f, 0.4f}, kPaper * 0.95f);
        wings.Tube({{at(0, 0, 0), 0.012f, kWood},
                    {at(0.2f, 0.34f, -0.115f), 0.01f, kWood},
                    {at(0.72f, 0.4f, -0.295f), 0.005f, kWood}},
                   6);
        wings.Tube({{at(0, -0.02f, 0), 0.01f, kWood}, {at(0.5f, -0.14f, -0.195f), 0.005f, kWood}}, 6);
    }
    return wings;
}

// ---- Movements

float Wave(float part, float shift = 0)
{
    return std::sin(6.2831853f * (part + shift));
}

// There and back: quick at first, slow at the end.
float Swing(float part, float from, float to)
{
    const float at = std::clamp((part - from) / (to - from), 0.f, 1.f);
    return at * at * (3 - 2 * at);
}

void Arms(Pose& pose, vec3 right, vec3 left, float elbowR, float elbowL)
{
    pose.turns["ArmR"] = right;
    pose.turns["ArmL"] = left;
    pose.turns["ForearmR"] = {-elbowR, 0, 0};
    pose.turns["ForearmL"] = {-elbowL, 0, 0};
}

void Stand(Pose& pose, float part)
{
    const float breath = Wave(part);
    pose.turns["Spine"] = {1 + breath, 0, 0};
    pose.turns["Head"] = {-1 - breath, Wave(part, 0.2f) * 3, 0};
    pose.moves["Hips"] = {0, breath * 0.004f, 0};
    Arms(pose, {-2 + breath, 0, -5 + breath}, {2 - breath, 0, 5 - breath}, 16, 12);
    pose.turns["Rhand"] = {52, 0, 0}; // what it holds points to the ground
    pose.turns["LegR"] = {-3, 8, 2};
    pose.turns["LegL"] = {2, -8, -2};
    pose.turns["ShinR"] = {4, 0, 0};
}

void Look(Pose& pose, float part) // around, and a stretch
{
    Stand(pose, part);
    const float turn = Swing(part, 0.1f, 0.3f) - 2 * Swing(part, 0.4f, 0.6f) + Swing(part, 0.75f, 0.95f);
    pose.turns["Head"] = {-2, turn * 40, 0};
    pose.turns["Chest"] = {0, turn * 14, 0};
}

void Stride(Pose& pose, float part, float leg, float arm, float lean, float lift)
{
    const float step = Wave(part), follow = Wave(part, -0.25f);
    pose.turns["LegR"] = {-leg * step, 0, 0};
    pose.turns["LegL"] = {leg * step, 0, 0};
    pose.turns["ShinR"] = {leg * (0.55f + 0.75f * std::max(0.f, -follow)), 0, 0};
    pose.turns["ShinL"] = {leg * (0.55f + 0.75f * std::max(0.f, follow)), 0, 0};
    pose.turns["FootR"] = {leg * 0.3f * step, 0, 0};
    pose.turns["FootL"] = {-leg * 0.3f * step, 0, 0};
    pose.turns["Hips"] = {lean * 0.4f, -7 * step, 0};
    pose.turns["Spine"] = {lean * 0.6f, 10 * step, 0};
    pose.turns["Head"] = {-lean * 0.7f, -4 * step, 0};
    pose.moves["Hips"] = {0, lift * std::abs(Wave(part, 0.125f)) - lift, 0};
    Arms(pose, {arm * step, 0, 2}, {-arm * step, 0, -2}, 18 + arm * 0.5f, 18 + arm * 0.5f);
    pose.turns["Rhand"] = {46, 0, 0};
}

void Walk(Pose& pose, float part)
{
    Stride(pose, part, 26, 22, 3, 0.02f);
}

void Run(Pose& pose, float part)
{
    Stride(pose, part, 46, 42, 14, 0.06f);
}

void Guard(Pose& pose, float part)
{
    const float breath = Wave(part);
    pose.moves["Hips"] = {0, -0.05f + breath * 0.006f, 0};
    pose.turns["Hips"] = {0, -22, 0};
    pose.turns["Spine"] = {8 + breath, 8, 0};
    pose.turns["Head"] = {-6, 14, 0};
    pose.turns["LegR"] = {12, 0, 6};
    pose.turns["LegL"] = {-26, 0, -6};
    pose.turns["ShinR"] = {14, 0, 0};
    pose.turns["ShinL"] = {24, 0, 0};
    Arms(pose, {-26 + breath * 2, 0, 16}, {-34, 0, -10}, 62, 74);
}

// Lifts the weapon and brings it down; `side` decides from where.
void Strike(Pose& pose, float part, float side)
{
    Guard(pose, 0);
    const float up = Swing(part, 0, 0.35f) * (1 - Swing(part, 0.35f, 0.5f)),
                down = Swing(part, 0.35f, 0.52f) * (1 - Swing(part, 0.65f, 1));
    pose.turns["Hips"] = {10 * down, -22 + 18 * up * side - 34 * down * side * -1, 0};
    pose.turns["Spine"] = {8 - 16 * up + 24 * down, 20 * up * side - 40 * down * side, 0};
    pose.turns["ArmR"] = {-26 - 130 * up - 44 * down, 0, 16 + 30 * up * side - 26 * down * side};
    pose.turns["ForearmR"] = {-62 + 6 * up + 46 * down, 0, 0};
    pose.turns["LegL"] = {-26 - 16 * down, 0, -6};
    pose.moves["Hips"] = {0, -0.05f - 0.07f * down, 0.1f * down};
}

void Attack(Pose& pose, float part)
{
    Strike(pose, part, 1);
}

void AttackAcross(Pose& pose, float part)
{
    Strike(pose, part, -1);
}

void Cast(Pose& pose, float part)
{
    Guard(pose, 0);
    const float up = Swing(part, 0, 0.4f) * (1 - Swing(part, 0.7f, 1)),
                out = Swing(part, 0.4f, 0.55f) * (1 - Swing(part, 0.7f, 1));
    pose.turns["Spine"] = {8 - 14 * up + 18 * out, 0, 0};
    pose.turns["Hips"] = {0, -22 + 22 * up, 0};
    Arms(pose, {-26 - 110 * up + 40 * out, 0, 16 + 18 * up - 20 * out},
         {-34 - 100 * up + 44 * out, 0, -10 - 18 * up + 20 * out}, 62 - 20 * up - 26 * out, 74 - 30 * up - 30 * out);
}

void Spin(Pose& pose, float part)
{
    Strike(pose, part, 1);
    pose.turns["Hips"].y = -22 + 360 * Swing(part, 0.2f, 0.7f);
    pose.turns["ArmR"] = {-88, 0, 40};
}

void Hurt(Pose& pose, float part)
{
    Guard(pose, 0);
    const float back = Swing(part, 0, 0.3f) * (1 - Swing(part, 0.4f, 1));
    pose.turns["Spine"] = {8 - 34 * back, 20 * back, 0};
    pose.turns["Head"] = {-6 - 14 * back, 14, 12 * back};
    pose.moves["Hips"] = {0, -0.05f, -0.08f * back};
}

void Die(Pose& pose, float part)
{
    const float knees = Swing(part, 0, 0.4f), fall = Swing(part, 0.3f, 0.85f);
    pose.moves["Hips"] = {0, -0.34f * knees - 0.47f * fall, -0.1f * knees - 0.25f * fall};
    pose.turns["Hips"] = {-88 * fall, 0, 8 * fall};
    pose.turns["Spine"] = {22 * knees * (1 - fall), 0, 0};
    pose.turns["Head"] = {20 * knees - 16 * fall, 26 * fall, 0};
    pose.turns["LegR"] = {-62 * knees * (1 - fall) - 8 * fall, 0, 12 * fall};
    pose.turns["LegL"] = {-62 * knees * (1 - fall) - 22 * fall, 0, -8 * fall};
    pose.turns["ShinR"] = {96 * knees * (1 - fall) + 8 * fall, 0, 0};
    pose.turns["ShinL"] = {96 * knees * (1 - fall) + 30 * fall, 0, 0};
    Arms(pose, {-20 * knees, 0, 10 + 50 * fall}, {-20 * knees, 0, -10 - 62 * fall}, 20, 26);
}

void Dig(Pose& pose, float part)
{
    const float up = Swing(part, 0, 0.45f) * (1 - Swing(part, 0.45f, 0.6f)),
                down = Swing(part, 0.45f, 0.6f) * (1 - Swing(part, 0.7f, 1));
    Guard(pose, 0);
    pose.turns["Spine"] = {16 - 20 * up + 36 * down, 0, 0};
    Arms(pose, {-50 - 90 * up + 6 * down, 0, -4}, {-50 - 90 * up + 6 * down, 0, 4}, 40 - 20 * down, 40 - 20 * down);
}

void Gather(Pose& pose, float part)
{
    pose.moves["Hips"] = {0, -0.42f, 0};
    for (const char* leg : {"LegR", "LegL"})
        pose.turns[leg] = {-84, 0, 0};
    for (const char* shin : {"ShinR", "ShinL"})
        pose.turns[shin] = {118, 0, 0};
    pose.turns["Hips"] = {16, 0, 0};
    pose.turns["Spine"] = {24, 0, 0};
    Arms(pose, {-52 + 10 * Wave(part), 0, 0}, {-52 - 10 * Wave(part), 0, 0}, 22, 22);
}

void Greet(Pose& pose, float part) // shows what one wears
{
    Stand(pose, part);
    const float turn = Swing(part, 0.05f, 0.4f) * (1 - Swing(part, 0.75f, 1));
    pose.turns["Chest"] = {0, -12 * turn, 0};
    pose.turns["ArmR"] = {-60 * turn, 0, 6};
    pose.turns["ForearmR"] = {-14 - 66 * turn, 0, 0};
}

void Dash(Pose& pose, float part)
{
    Stride(pose, 0.25f, 52, 20, 26, 0);
    pose.turns["ArmR"] = {46 + 4 * Wave(part), 0, 20};
    pose.turns["ArmL"] = {46 - 4 * Wave(part), 0, -20};
}

// Legs around what one sits on; the rest of the body does what it would on its feet.
void Sit(Pose& pose)
{
    for (const float side : {-1.f, 1.f}) {
        pose.turns[side > 0 ? "LegR" : "LegL"] = {-64, 0, side * 34};
        pose.turns[side > 0 ? "ShinR" : "ShinL"] = {72, 0, 0};
        pose.turns[side > 0 ? "FootR" : "FootL"] = {-8, 0, 0};
    }
    pose.turns["Hips"] = {};
    // The seat holds the model's origin, so the hips come down onto it.
    pose.moves["Hips"] = {0, -0.88f, 0};
}

template <void (*OnFoot)(Pose&, float)>
void Riding(Pose& pose, float part)
{
    OnFoot(pose, part);
    Sit(pose);
}

void Ride(Pose& pose, float part, float beat, float lean)
{
    Stand(pose, 0);
    Sit(pose);
    pose.moves["Hips"].y += beat * std::abs(Wave(part));
    pose.turns["Spine"] = {lean + beat * 60 * Wave(part), 0, 0};
    Arms(pose, {-34, 0, -4}, {-34, 0, 4}, 46, 46);
    pose.turns["Rhand"] = {};
}

// The saddle goes down with the animal, and he with it.
void FallInSaddle(Pose& pose, float part)
{
    const float down = Swing(part, 0, 0.6f);
    Stand(pose, 0);
    Sit(pose);
    pose.turns["Spine"] = {52 * down, 0, 0};
    pose.turns["Head"] = {30 * down, 18 * down, 0};
    Arms(pose, {-34 - 30 * down, 0, -4}, {-34 - 30 * down, 0, 4}, 46 - 30 * down, 46 - 30 * down);
}

// Which actions play it; the first one's number names the file.
struct Action {
    Motion motion;
    std::vector<int> actions;
    const char* variant = "01";
};

const std::vector<Action>& Actions()
{
    static const std::vector<Action> all = {
        {{"Stand", 3.2f, Stand}, {0, 105}},
        {{"Walk", 1.0f, Walk, {{0.2f, "PlaySound", 2}, {0.7f, "PlaySound", 2}}}, {1, 106}},
        {{"Run", 0.62f, Run, {{0.2f, "PlaySound", 1}, {0.7f, "PlaySound", 1}}}, {2, 107}},
        {{"Hurt", 0.45f, Hurt}, {3, 101}},
        {{"Die", 1.3f, Die}, {4}},
        {{"AttackIdle", 1.8f, Guard}, {5}},
        {{"Attack", 0.8f, Attack}, {6, 1000, 1002, 1004, 1006, 1008}},
        {{"AttackAcross", 0.8f, AttackAcross}, {6}, "02"},
        {{"Cast", 0.9f, Cast}, {7, 10, 102}},
        {{"Critical", 0.9f, Spin}, {8, 1001, 1003, 1005, 1007}},
        {{"Dig", 1.1f, Dig}, {9, 103}},
        {{"Stand2", 3.6f, Look}, {11}},
        {{"Gather", 1.6f, Gather}, {104}},
        {{"PreviewPos", 3.4f, Greet}, {100, 108}},
        {{"ShiftFoward", 0.5f, Dash}, {113}},
        {{"HorseStand", 3.2f, [](Pose& pose, float part) { Ride(pose, part / 2, 0.006f, 2); }}, {20, 109}},
        {{"HorseWalk", 1.0f, [](Pose& pose, float part) { Ride(pose, part, 0.02f, 4); }, {{0.1f, "PlaySound", 2}}},
         {21, 110}},
        {{"HorseRun", 0.62f, [](Pose& pose, float part) { Ride(pose, part, 0.05f, 14); }, {{0.1f, "PlaySound", 1}}},
         {22, 111}},
        {{"HorseHurt", 0.45f, Riding<Hurt>}, {23, 112}},
        {{"HorseDie", 1.3f, FallInSaddle}, {24}},
        {{"HorseAttackIdle", 1.8f, Riding<Guard>}, {25}},
        {{"HorseAttack", 0.8f, Riding<Attack>}, {26, 2000, 2001, 2002, 2003, 2004, 2005, 2006}},
        {{"HorseAttackAcross", 0.8f, Riding<AttackAcross>}, {26}, "02"},
    };
    return all;
}

// ---- Into the bundles

// What newcomers wear, by day and at the choice of roles.
constexpr Outfit kHemp{{0.72f, 0.66f, 0.53f}, {0.33f, 0.45f, 0.45f}, {0.44f, 0.41f, 0.38f}};
constexpr Outfit kHempOfWomen{{0.80f, 0.70f, 0.58f}, {0.66f, 0.34f, 0.30f}, {0.5f, 0.46f, 0.44f}};
constexpr vec3 kBlackHair(0.17f, 0.14f, 0.16f), kBrownHair(0.32f, 0.21f, 0.15f);

void AddModel(int id, const std::string& bytes)
{
    Resources::The().AddAsset(fmt::format("{:02}/{:05}.enc", id / 1000, id), fmt::format("{:05}.prefab", id), bytes);
    Resources::The().Install(fmt::format("{:02}/{:05}.enc", id / 1000, id));
}

void AddPeople(const std::string&, const std::string&)
{
    Resources& all = Resources::The();
    const Outfit Bare{{0.72f, 0.68f, 0.60f}, {0.50f, 0.42f, 0.35f}, {0.50f, 0.45f, 0.40f}, false};
    const Outfit Reed{{0.30f, 0.52f, 0.50f}, {0.84f, 0.66f, 0.34f}, {0.27f, 0.31f, 0.36f}, true, true};
    const auto coat = [](vec3 cloth, vec3 trim) { return Outfit{cloth, trim, cloth * 0.6f}; };
    const std::pair<int, Outfit> bodies[] = {
        {8000, Bare},
        {8001, kHemp},
        {8002, Reed},
        {8011, coat({0.36f, 0.30f, 0.42f}, kBrass)},
        {8012, {{0.45f, 0.28f, 0.22f}, kDark * 1.5f, {0.3f, 0.26f, 0.26f}, false}},
        {8013, coat({0.32f, 0.42f, 0.52f}, {0.75f, 0.72f, 0.62f})},
        {8014, {{0.34f, 0.50f, 0.54f}, kStraw, {0.36f, 0.36f, 0.36f}, false}},
        {8015, coat({0.60f, 0.62f, 0.56f}, {0.35f, 0.35f, 0.38f})},
        {8016, coat({0.46f, 0.40f, 0.28f}, {0.70f, 0.60f, 0.44f})},
        {8017, coat({0.62f, 0.36f, 0.26f}, {0.24f, 0.26f, 0.32f})},
        {8018, coat({0.22f, 0.28f, 0.38f}, {0.84f, 0.56f, 0.26f})},
        {8019, coat({0.86f, 0.55f, 0.42f}, {0.95f, 0.86f, 0.66f})},
        {8500, Bare},
        {8501, kHempOfWomen},
        {8502, {{0.36f, 0.58f, 0.54f}, {0.90f, 0.74f, 0.44f}, {0.3f, 0.36f, 0.38f}, true, true}},
        {8511, coat({0.56f, 0.70f, 0.56f}, {0.92f, 0.88f, 0.74f})},
        {8512, coat({0.50f, 0.34f, 0.40f}, {0.78f, 0.68f, 0.50f})},
        {8513, coat({0.42f, 0.66f, 0.72f}, {0.96f, 0.80f, 0.62f})},
    };
    for (const auto& [id, outfit] : bodies) {
        constexpr int kHunter = 8016; // has an eye on the reeds, whoever talks to him
        AddModel(id, Body(outfit, id >= 8500, id == kHunter ? 32.f : 0.f));
        for (const char* where : {"h", "b"}) // in windows
            all.AddName(fmt::format("{:05}.prefab", id), fmt::format("{:05}_{}.prefab", id, where));
    }

    const vec3 ashen(0.36f, 0.33f, 0.32f);
    const std::pair<int, Solid> heads[] = {{7000, Hair(0, ashen)},
                                           {7001, Hair(0, kBlackHair)},
                                           {7002, Hair(1, kBlackHair)},
                                           {7300, Hair(2, kBlackHair)},
                                           {7301, Hair(2, kBrownHair)},
                                           {7302, Hair(3, kBlackHair)},
                                           {7501, Hat()}};
    for (const auto& [id, hair] : heads)
        AddModel(id, Part(hair));
    Solid stone, paper;
    const Solid staff = Staff(stone), wings = Wings(paper);
    AddModel(6001, Part(BambooSword()));
    AddModel(6002, Part(IronOar()));
    AddModel(6003, Part(staff, stone));
    AddModel(6004, Part(Shield()));
    AddModel(6005, Part(BambooBow()));
    AddModel(6006, Part(IronPick()));
    AddModel(9001, Part(wings, paper));
}
const ContentStep s_people{150, "people", AddPeople};

// ---- Behind the choice of roles

// Whole figures with an entrance: each comes from the back of the stage, shows what it can, and rests.
struct Figure {
    const char* asset;
    float rests; // seconds: from when on it only stands
    bool isWoman;
    Solid weapon;
    void (*shows)(Pose& pose, float part);
    bool isArcherToo = false; // mages share their figure with them: the game shows the one of the two that is meant
};

void AddFigure(const Figure& figure)
{
    ModelFile file;
    const int root = file.AddNode("Figure");
    const int walker = file.AddNode("Walker", root);
    file.AddSkeleton(walker, kBones);
    const auto draw = [&](const char* name, const Solid& weapon) {
        Solid shape = Shape(figure.isWoman ? kHempOfWomen : kHemp, figure.isWoman);
        const auto carry = [&](const Solid& thing, glm::vec3 at, const char* bone) {
            Solid placed;
            placed.Add(thing, At(at));
            Bend(placed, kBones, {bone});
            shape.Add(placed);
        };
        carry(figure.isWoman ? Hair(2, kBrownHair) : Hair(1, kBlackHair), {0, 1.64f, 0}, "Head");
        carry(weapon, {0.31f, 0.88f, 0.03f}, "ForearmR");
        file.DrawBent(name, walker, shape, {.shader = "Model/rjPlayer", .more = {"Game/CastShadow"}});
    };
    draw(figure.isArcherToo ? "Job2" : "Skin", figure.weapon);
    if (figure.isArcherToo) {
        Solid bow; // its bend is seen from the front
        bow.Add(BambooBow(), glm::rotate(glm::mat4(1), glm::radians(90.f), {0, 0, 1}));
        draw("Job4", bow);
    }
    file.AddComponent(root, "Animation");
    file.AddMotion({"Stand", 3.2f, Stand}, kBones);
    file.AddMotion({"Walk", 1.0f, Walk}, kBones);
    file.AddMotion({"Show", 0.9f, figure.shows}, kBones);
    file.AddMotion({"Greet", 3.4f, Greet}, kBones);
    const float arrives = 3, greets = figure.rests - 3.4f;
    file.AddComponent(
        root, "Timeline",
        {{"duration", figure.rests + 4},
         {"tracks",
          Json::array({{{"source", "Way"},
                        {"object", "Walker"},
                        {"keys", Json::array({{0, {0, 0, -2.6}, {0, 0, 0}}, {arrives, {0, 0, 0}, {0, 0, 0}}})}},
                       {{"source", "Body"},
                        {"object", "Figure"},
                        {"motions", Json::array({{0, "Walk"},
                                                 {arrives, "Show"},
                                                 {arrives + 0.9, "Stand"},
                                                 {greets, "Greet"},
                                                 {figure.rests, "Stand"}})}}})}});
    const std::string bundle = fmt::format("08/{}.enc", figure.asset);
    Resources::The().AddAsset(bundle, fmt::format("{}.prefab", figure.asset), file.Bytes());
    Resources::The().Install(bundle);
}

void AddFigures(const std::string&, const std::string&)
{
    Solid glow;
    const Solid staff = Staff(glow);
    Solid wand = staff;
    wand.Add(glow);
    const Figure figures[] = {
        {"08100_b", 200 / 30.f, false, IronOar(), Spin}, {"08207_b", 12, false, wand, Cast, true},
        {"08306_b", 16, false, BambooSword(), Cast},     {"08603_b", 352 / 30.f, true, BambooSword(), Spin},
        {"08701_b", 380 / 30.f, true, wand, Cast, true}, {"08804_b", 16, true, BambooSword(), Cast}};
    for (const Figure& figure : figures)
        AddFigure(figure);
}

// ---- Who sells by the street stands behind a table

void Sell(Pose& pose, float part) // with a hand for each who passes
{
    Stand(pose, part);
    const float calls = Swing(part, 0.3f, 0.42f) * (1 - Swing(part, 0.62f, 0.75f));
    pose.turns["Chest"] = {2, 14 * Wave(part, 0.1f), 0};
    Arms(pose, {-24 - 58 * calls, 0, 6 * calls}, {-26, 0, 2}, 34 + 26 * calls + 10 * calls * Wave(part * 6), 30);
    pose.turns.erase("Rhand");
}

Solid StallTable(vec3 cloth)
{
    constexpr vec3 kCeladon{0.56f, 0.72f, 0.64f}, kRed{0.72f, 0.26f, 0.22f};
    constexpr float kTop = 0.86f, Z = 0.62f;
    Solid stall;
    for (const float x : {-0.72f, 0.72f})
        for (const float z : {Z - 0.24f, Z + 0.24f})
            stall.Tube({{{x, 0, z}, 0.03f, kWood * 0.7f}, {{x, kTop, z}, 0.03f, kWood}}, 4);
    stall.Block({0, kTop, Z}, {1.62f, 0.05f, 0.66f}, kWood);
    stall.Block({0, kTop + 0.03f, Z}, {1.3f, 0.02f, 0.69f}, cloth * 1.1f);
    stall.Block({0, kTop - 0.24f, Z + 0.345f}, {1.3f, 0.54f, 0.015f}, cloth);
    stall.Block({0, kTop - 0.47f, Z + 0.35f}, {1.3f, 0.06f, 0.015f}, kBrass);
    // From left to right: bolts of silk, a pot with its lid, a box of scrolls, apples.
    for (const auto& [x, y, colour] :
         {std::tuple{-0.55f, 0.09f, kRed}, {-0.42f, 0.09f, kCeladon}, {-0.485f, 0.2f, vec3(0.34f, 0.42f, 0.58f)}})
        stall.Tube({{{x, kTop + y, Z - 0.22f}, 0.06f, colour * 0.85f}, {{x, kTop + y, Z + 0.22f}, 0.06f, colour}}, 10);
    stall.Tube({{{-0.16f, kTop + 0.04f, Z}, 0.07f, kCeladon * 0.8f},
                {{-0.16f, kTop + 0.15f, Z}, 0.12f, kCeladon},
                {{-0.16f, kTop + 0.25f, Z}, 0.06f, kCeladon},
                {{-0.16f, kTop + 0.27f, Z}, 0.075f, kCeladon * 1.2f}},
               12);
    stall.Block({0.16f, kTop + 0.09f, Z}, {0.26f, 0.12f, 0.3f}, kWood * 0.8f);
    for (const float x : {0.09f, 0.16f, 0.23f})
        stall.Tube(
            {{{x, kTop + 0.17f, Z - 0.18f}, 0.03f, kPaper * 0.9f}, {{x, kTop + 0.17f, Z + 0.18f}, 0.03f, kPaper}}, 8);
    stall.Tube({{{0.52f, kTop + 0.04f, Z}, 0.1f, kStraw * 0.7f}, {{0.52f, kTop + 0.12f, Z}, 0.17f, kStraw}}, 12);
    for (const vec3 apple : {vec3(-0.07f, 0.14f, 0.04f), {0.06f, 0.14f, 0.06f}, {0, 0.14f, -0.08f}, {0, 0.22f, 0}})
        stall.Ball(vec3(0.52f, kTop, Z) + apple, vec3(0.062f), kRed * 1.15f, 8);
    // A pole at one side, with the lantern that says he is open.
    stall.Tube({{{0.84f, 0, Z - 0.3f}, 0.03f, kWood * 0.7f}, {{0.84f, 2.05f, Z - 0.3f}, 0.024f, kWood}}, 6);
    stall.Tube({{{0.84f, 1.98f, Z - 0.34f}, 0.018f, kWood}, {{0.84f, 2.02f, Z + 0.06f}, 0.014f, kWood}}, 6);
    return stall;
}

void AddStall(const char* id, const Outfit& outfit, bool isWoman, const Solid& hair, vec3 cloth)
{
    ModelFile file;
    const int root = file.AddNode("Stall");
    file.AddSkeleton(root, kBones);
    Solid seller = Shape(outfit, isWoman), head;
    head.Add(hair, At(kHairAt));
    Bend(head, kBones, {"Head"});
    seller.Add(head);
    file.DrawBent("Skin", root, seller, {.shader = "Model/rjPlayer", .more = {"Game/CastShadow"}});
    file.AddComponent(root, "Animation", {{"wrap", 2}});
    file.AddMotion({"Sell", 6.4f, Sell}, kBones);

    const int table = file.AddNode("Table", root);
    const vec3 lantern(0.84f, 1.78f, 0.66f);
    Solid paper;
    paper.Tube({{lantern - vec3(0, 0.15f, 0), 0.08f, kPaper * 0.85f},
                {lantern, 0.14f, kPaper},
                {lantern + vec3(0, 0.15f, 0), 0.08f, kPaper * 0.85f}},
               10);
    file.Draw(table, StallTable(cloth), {.more = {"Game/CastShadow"}});
    file.Draw(table, paper, {.values = {{"_Emission", 1}}});
    const std::string bundle = fmt::format("02/{}.enc", id);
    Resources::The().AddAsset(bundle, fmt::format("{}.prefab", id), file.Bytes());
    Resources::The().Install(bundle);
}

void AddStalls(const std::string&, const std::string&)
{
    const vec3 black(0.17f, 0.14f, 0.16f);
    AddStall("0200100173", {{0.80f, 0.52f, 0.42f}, {0.96f, 0.88f, 0.70f}, {0.4f, 0.34f, 0.34f}}, true, Hair(3, black),
             {0.30f, 0.48f, 0.52f});
    AddStall("0200100174", {{0.40f, 0.46f, 0.40f}, kStraw, {0.3f, 0.32f, 0.32f}}, false, Hair(1, black),
             {0.56f, 0.28f, 0.25f});
}

// Part, gender, action, job, variant.
std::string MotionId(int gender, int action, int job, const char* variant)
{
    return fmt::format("1{}{:04}{:02}{}", gender, action, job, variant);
}

void AddMotions(const std::string&, const std::string&)
{
    constexpr const char* kBundle = "motion/body.enc";
    Resources& all = Resources::The();
    for (const Action& action : Actions()) {
        ModelFile file;
        file.AddSkeleton(file.AddNode("Body"), kBones);
        file.AddMotion(action.motion, kBones);
        const std::string first = MotionId(1, action.actions[0], 1, action.variant) + ".anim";
        all.AddAsset(kBundle, first, file.Bytes());
        for (const int number : action.actions)
            for (const int gender : {1, 2})
                for (const int job : {1, 2, 3, 4})
                    if (const std::string id = MotionId(gender, number, job, action.variant) + ".anim"; id != first)
                        all.AddName(first, id);
    }
    all.Install(kBundle);
}
const ContentStep s_motions{151, "movements", AddMotions};
const ContentStep s_figures{152, "figures for the choice of roles", AddFigures};
const ContentStep s_stalls{153, "stalls", AddStalls};

} // namespace
} // namespace sample

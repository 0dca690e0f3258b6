// What moving and drawing many models costs, and rays onto the ground.
#include "bench/allocations.h"
#include "bench/ratio.h"
#include "sample/content/model_file.h"

#include "engine/core/clock.h"
#include "engine/core/world.h"
#include "engine/gfx/camera.h"
#include "engine/world/animation.h"
#include "engine/world/collider.h"
#include "engine/world/gltf_tree.h"
#include "engine/world/world_painter.h"

#include <benchmark/benchmark.h>
#include <glm/gtc/matrix_transform.hpp>

#include <cmath>

namespace {

using namespace engine;

constexpr int kJoints = 20;

// A tail of twenty bones.
const std::vector<sample::Bone>& Bones()
{
    static const std::vector<sample::Bone> bones = [] {
        static std::array<std::string, kJoints> names;
        std::vector<sample::Bone> all;
        for (int i = 0; i < kJoints; ++i) {
            names[size_t(i)] = "Joint" + std::to_string(i);
            const float y = float(i) * 0.1f;
            all.push_back(
                {names[size_t(i)].c_str(), i ? names[size_t(i) - 1].c_str() : "", {0, y, 0}, {0, y + 0.1f, 0}});
        }
        return all;
    }();
    return bones;
}

const GltfTree& Tail()
{
    static const GltfTree tree = [] {
        sample::ModelFile file;
        const int root = file.AddNode("Tail");
        file.AddSkeleton(root, Bones());
        sample::Solid shape;
        shape.Tube({{{0, 0, 0}, 0.1f, glm::vec3(1)}, {{0, 1, 0}, 0.2f, glm::vec3(1)}, {{0, 2, 0}, 0.1f, glm::vec3(1)}});
        Bend(shape, Bones(), {Bones()[0].name, Bones()[10].name, Bones()[19].name});
        file.DrawBent("Skin", root, shape, {});
        for (const float pace : {1.f, 2.f})
            file.AddMotion({pace == 1 ? "Stand" : "Run", 1,
                            [pace](sample::Pose& pose, float part) {
                                for (const sample::Bone& bone : Bones())
                                    pose.turns[bone.name] = {10 * std::sin(part * 6.283f * pace), 5 * part * (1 - part),
                                                             0};
                            }},
                           Bones());
        GltfTree read;
        std::string why;
        if (!read.Read(file.Bytes(), why))
            throw std::runtime_error(why);
        return read;
    }();
    return tree;
}

std::vector<Animation*> MakeTails(int count)
{
    World::End();
    Clock::SetStep(33);
    std::vector<Animation*> tails;
    for (int i = 0; i < count; ++i) {
        GameObject* tail = Tail().Make(Tail().roots[0], nullptr);
        tail->Place().SetPosition({float(i % 20) * 2 - 19, 0, float(i / 20) * 2});
        tails.push_back(tail->Get<Animation>());
        for (const Animation::State& state : tails.back()->States())
            state->wrapMode = WrapMode::Loop;
    }
    return tails;
}

// ---- Moving

// Two movements in flat arrays: blended, made into matrices, and multiplied down the tail.
void PlainLoop(benchmark::State& state)
{
    constexpr size_t kFrames = 31;
    std::vector<BonePose> poses(kFrames * kJoints * 2);
    for (size_t i = 0; i < poses.size(); ++i)
        poses[i].rotation = glm::angleAxis(float(i % 7) * 0.02f, glm::vec3(1, 0, 0));
    const std::vector<glm::mat4> toBones(kJoints, glm::mat4(1));
    std::vector<glm::mat4> places(kJoints);
    std::vector<glm::vec4> rows(kJoints * 3);
    float time = 0;
    for (auto _ : state) {
        time = std::fmod(time + 0.033f, 1.f);
        const float at = time * 30, part = at - std::floor(at);
        const BonePose* from = poses.data() + size_t(at) * kJoints;
        const BonePose* other = from + kFrames * kJoints;
        for (int model = 0; model < 100; ++model) {
            for (size_t i = 0; i < kJoints; ++i) {
                const auto between = [&](const BonePose* frame) {
                    const BonePose &a = frame[i], &b = frame[std::min(i + kJoints, kFrames * kJoints - 1)];
                    return BonePose{glm::mix(a.position, b.position, part),
                                    glm::normalize(a.rotation * (1 - part) + b.rotation * part),
                                    glm::mix(a.scale, b.scale, part)};
                };
                const BonePose one = between(from), two = between(other);
                const glm::quat turn = glm::normalize(one.rotation * 0.5f + two.rotation * 0.5f);
                glm::mat4 place = glm::mat4_cast(turn);
                const glm::vec3 scale = (one.scale + two.scale) * 0.5f;
                place[0] *= scale.x, place[1] *= scale.y, place[2] *= scale.z;
                place[3] = glm::vec4((one.position + two.position) * 0.5f, 1);
                places[i] = i ? places[i - 1] * place : place;
                const glm::mat4 bent = glm::transpose(places[i] * toBones[i]);
                for (size_t r = 0; r < 3; ++r)
                    rows[i * 3 + r] = bent[int(r)];
            }
            benchmark::DoNotOptimize(rows.data());
        }
    }
}

void Move100Models(benchmark::State& state)
{
    const std::vector<Animation*> tails = MakeTails(100);
    std::vector<ModelRenderer*> renderers;
    for (Animation* tail : tails) {
        tail->Owner().GetAll(renderers);
        tail->Play("Stand");
    }
    World::The().Frame();
    std::vector<glm::vec4> rows;
    for (auto _ : state) {
        for (Animation* tail : tails) // always between two movements
            for (const Animation::State& one : tail->States()) {
                one->enabled = true;
                one->weight = 0.5f;
            }
        World::The().Frame();
        for (const ModelRenderer* renderer : renderers) {
            renderer->ReadBones(rows);
            benchmark::DoNotOptimize(rows.data());
        }
    }
}

// ---- Drawing

void Crowd(benchmark::State& state, bool isBehind)
{
    const std::unique_ptr<Surface> surface = Surface::Offscreen({320, 180});
    const std::vector<Animation*> tails = MakeTails(300);
    for (Animation* tail : tails)
        tail->Play("Stand");
    for (int i = 0; i < 2000; ++i) {
        GameObject* thing = GameObject::Create("Thing");
        thing->Place().SetPosition({float(i % 50) - 25, 0, float(i / 50)});
        auto* renderer = thing->Add<ModelRenderer>();
        renderer->SetMesh(ModelMesh::Plane());
        static const std::shared_ptr<Material> material = Material::Create("Scene/rjSceneObj");
        renderer->SetMaterials({material});
    }
    GameObject* eye = GameObject::Create("Eye");
    eye->tag = "MainCamera";
    eye->Add<Camera>();
    eye->Place().SetPosition({0, 10, -20});
    eye->Place().SetEulerDegrees({20, isBehind ? 180.f : 0, 0});
    const auto frame = [&] {
        World::The().Frame();
        surface->Present();
    };
    for (int i = 0; i < 40; ++i)
        frame();
    const AllocationCount before;
    for (auto _ : state)
        frame();
    state.counters["allocations"] = double(before.Since()) / double(state.iterations());
    state.counters["drawn"] = double(WorldPainter::DrawnCount());
    World::End();
}
void IdleCrowd(benchmark::State& state)
{
    Crowd(state, false);
}
void IdleCrowdBehindTheCamera(benchmark::State& state)
{
    Crowd(state, true);
}

// ---- Rays

void RayDown(benchmark::State& state, int side)
{
    World::End();
    std::vector<ModelVertex> vertices;
    std::vector<uint32_t> indices;
    for (int z = 0; z <= side; ++z)
        for (int x = 0; x <= side; ++x)
            vertices.push_back(
                {.position = {float(x), std::sin(float(x) * 0.3f) + std::cos(float(z) * 0.2f), float(z)}});
    for (int z = 0; z < side; ++z)
        for (int x = 0; x < side; ++x) {
            const uint32_t at = uint32_t(x + z * (side + 1)), above = at + uint32_t(side) + 1;
            indices.insert(indices.end(), {at, above, above + 1});
            if (side > 1)
                indices.insert(indices.end(), {at, above + 1, at + 1});
        }
    auto* ground = GameObject::Create("Ground")->Add<Collider>();
    ground->shape = Collider::Shape::Mesh;
    ground->mesh = std::make_shared<ModelMesh>(std::move(vertices), std::move(indices));
    Rays::Cast({0, 100, 0}, {0, -1, 0}, 200, 1); // the first one sorts the triangles
    int hits = 0, rays = 0;
    for (auto _ : state) {
        const float at = float(++rays % 97) / 97 * float(side);
        hits += Rays::Cast({at * 0.49f, 100, at * 0.98f}, {0, -1, 0}, 200, 1).has_value();
    }
    if (hits < rays * 9 / 10)
        state.SkipWithError("rays miss the ground");
    World::End();
}
void RayOntoATriangle(benchmark::State& state)
{
    RayDown(state, 1);
}
void RayOnto100000Triangles(benchmark::State& state)
{
    RayDown(state, 224);
}

BENCHMARK(PlainLoop);
BENCHMARK(Move100Models);
BENCHMARK(IdleCrowd);
BENCHMARK(IdleCrowdBehindTheCamera);
BENCHMARK(RayOntoATriangle);
BENCHMARK(RayOnto100000Triangles);

} // namespace

int main(int argc, char** argv)
{
    return RunWithRatios(argc, argv,
                         {{"Move100Models", "PlainLoop", 3},
                          {"IdleCrowdBehindTheCamera", "IdleCrowd", 0.5},
                          {"RayOnto100000Triangles", "RayOntoATriangle", 40}},
                         {{"IdleCrowd", 0}, {"IdleCrowdBehindTheCamera", 0}});
}

// Models out of files, good and damaged; movements; rays; and what a camera draws of all that.
#include "engine/world/animation.h"
#include "engine/world/collider.h"
#include "engine/world/gltf_tree.h"
#include "engine/world/scenery.h"
#include "engine/world/world_painter.h"
#include "sample/content/coarser.h"
#include "sample/content/model_file.h"

#include "engine/core/clock.h"
#include "engine/core/world.h"
#include "engine/gfx/camera.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace engine;
using glm::vec3;

namespace {

constexpr sample::Bone kBones[] = {{"Root", "", {0, 0, 0}, {0, 1, 0}}, {"Tip", "Root", {0, 1, 0}, {0, 2, 0}, true}};

std::string Reed()
{
    sample::ModelFile file;
    const int root = file.AddNode("Reed");
    file.AddSkeleton(root, kBones);
    sample::Solid shape;
    shape.Tube({{{0, 0, 0}, 0.2f, vec3(1)}, {{0, 2, 0}, 0.2f, vec3(1)}}, 4);
    Bend(shape, kBones, {"Root", "Tip"});
    file.DrawBent("Skin", root, shape, {});
    file.AddMotion({"Bow",
                    1,
                    [](sample::Pose& pose, float part) { pose.turns["Tip"] = {90 * part, 0, 0}; },
                    {{0.5f, "Rustle", 3}}},
                   kBones);
    file.AddComponent(root, "Collider", {{"size", {1, 2, 1}}});
    return file.Bytes();
}

class ModelFiles : public testing::Test {
protected:
    ModelFiles() { Clock::SetStep(100); }
    ~ModelFiles() override { World::End(); }

    static GameObject* Make(const std::string& bytes)
    {
        GltfTree tree;
        std::string why;
        EXPECT_TRUE(tree.Read(bytes, why)) << why;
        return tree.Make(tree.roots.at(0), nullptr);
    }
};

TEST_F(ModelFiles, BringAllThatHangsOnThem)
{
    GameObject* reed = Make(Reed());
    ASSERT_TRUE(reed->Get<Animation>() && reed->Get<Collider>());
    std::vector<ModelRenderer*> renderers;
    reed->GetAll(renderers);
    ASSERT_EQ(renderers.size(), 1u);
    EXPECT_TRUE(renderers[0]->IsSkinned());
    EXPECT_NEAR(renderers[0]->Mesh()->Highest().y, 2, 0.01f);
    EXPECT_EQ(reed->Find("Tip", true)->tag, "Bone");
}

// What was cut off or changed on its way is refused or harmless, never read beyond its end.
TEST_F(ModelFiles, DamageIsNoticed)
{
    const std::string whole = Reed();
    const auto tryOut = [](const std::string& bytes) {
        GltfTree tree;
        std::string why;
        if (!tree.Read(bytes, why)) {
            EXPECT_NE(why, "");
            return;
        }
        for (const int root : tree.roots)
            tree.Make(root, nullptr)->DestroyNow();
    };
    for (size_t size = 0; size < whole.size(); size += 1 + size / 40) {
        GltfTree tree;
        std::string why;
        EXPECT_FALSE(tree.Read(whole.substr(0, size), why)) << size;
    }
    for (size_t at = 0; at < whole.size(); at += 1 + at / 60)
        for (const int change : {1, 0x10, 0x80}) {
            std::string changed = whole;
            changed[at] = char(changed[at] ^ change);
            tryOut(changed);
        }
    // Other words in its text, and the heads put right.
    const auto replace = [&](size_t from, size_t size, std::string_view word) {
        std::string text = whole;
        text.replace(from, size, word);
        for (const size_t at : {size_t(8), size_t(12)}) {
            uint32_t value;
            std::memcpy(&value, &text[at], 4);
            value += uint32_t(word.size()) - uint32_t(size);
            std::memcpy(&text[at], &value, 4);
        }
        SCOPED_TRACE(text.substr(from < 20 ? 0 : from - 20, 40));
        tryOut(text);
    };
    for (const char* number : {"-1", "999999999", "1e300", "null", "\"x\""})
        for (const char* member : {"\"count\":", "\"byteOffset\":", "\"byteLength\":", "\"bufferView\":", "\"mesh\":",
                                   "\"skin\":", "\"input\":", "\"node\":", "\"material\":"}) {
            const size_t from = whole.find(member) + std::string_view(member).size();
            if (from >= std::string_view(member).size())
                replace(from, whole.find_first_of(",}", from) - from, number);
        }
    for (const std::string_view vector : {"\"VEC2\"", "\"VEC3\"", "\"VEC4\""}) // fewer numbers than are asked for
        for (size_t at = whole.find(vector); at != whole.npos; at = whole.find(vector, at + 1))
            replace(at, vector.size(), "\"SCALAR\"");
}

TEST_F(ModelFiles, MovementsTurnBonesAndTellTheirEvents)
{
    GameObject* reed = Make(Reed());
    Animation* animation = reed->Get<Animation>();
    std::vector<int> heard;
    animation->onEvent = [&](std::string_view function, int number) {
        EXPECT_EQ(function, "Rustle");
        heard.push_back(number);
    };
    const auto bow = [&] {
        return 2 * glm::degrees(std::acos(std::min(1.f, std::abs(reed->Find("Tip", true)->Place().Rotation().w))));
    };
    const auto frames = [](int count) {
        for (int i = 0; i < count; ++i)
            World::The().Frame();
    };
    frames(1);
    animation->Stop();
    animation->Find("Bow")->wrapMode = WrapMode::Once;
    animation->Play("Bow");
    frames(5);
    EXPECT_NEAR(bow(), 45, 3);
    EXPECT_TRUE(heard.empty() || heard.size() == 1);
    frames(7);
    EXPECT_FALSE(animation->IsPlaying());
    EXPECT_EQ(heard, std::vector{3});

    heard.clear();
    animation->Find("Bow")->wrapMode = WrapMode::Loop;
    animation->Play("Bow");
    frames(35);
    EXPECT_TRUE(animation->IsPlaying("Bow"));
    EXPECT_TRUE(heard.size() == 3 || heard.size() == 4) << heard.size();
    heard.clear();
    constexpr float kMonth = 30 * 24 * 3600;
    animation->Find("Bow")->time = kMonth;
    frames(35);
    EXPECT_TRUE(heard.size() == 3 || heard.size() == 4) << heard.size();

    animation->Find("Bow")->wrapMode = WrapMode::ClampForever;
    frames(20);
    EXPECT_NEAR(bow(), 90, 1);
    // Its events may do anything.
    animation->onEvent = [&](std::string_view, int) { reed->DestroyNow(); };
    animation->Stop();
    animation->Play("Bow");
    frames(10);
}

TEST_F(ModelFiles, RaysMeetWhatIsThere)
{
    const auto put = [](vec3 at, int layer, auto change) {
        GameObject* object = GameObject::Create("Thing");
        object->layer = layer;
        object->Place().SetPosition(at);
        change(*object->Add<Collider>());
        return object;
    };
    put({10, 0, 0}, 1, [](Collider& box) { box.size = {2, 2, 2}; });
    GameObject* post = put({20, 0, 0}, 2, [](Collider& capsule) { capsule.shape = Collider::Shape::Capsule; });
    put({30, 0, 0}, 3, [](Collider& ground) {
        ground.shape = Collider::Shape::Mesh;
        ground.mesh = ModelMesh::Plane();
    });
    const auto hit = [](vec3 from, vec3 way, uint32_t layers) {
        const auto found = Rays::Cast(from, way, 100, layers);
        return found ? found->distance : -1;
    };
    constexpr vec3 kDown(0, -1, 0), kRight(1, 0, 0);
    struct Case {
        const char* name;
        vec3 from, way;
        uint32_t layers;
        float distance;
    };
    for (const Case& one : {Case{"a box from above", {10, 5, 0}, kDown, ~0u, 4},
                            {"past it", {12, 5, 0}, kDown, ~0u, -1},
                            {"on its edge", {11, 5, 0}, kDown, ~0u, 4},
                            {"the first of a row", {0, 0, 0}, kRight, ~0u, 9},
                            {"only one layer", {0, 0, 0}, kRight, 1 << 2, 19.5f},
                            {"a round end", {20, 5, 0}, kDown, ~0u, 4},
                            {"the ground", {33, 5, 2}, kDown, ~0u, 5},
                            {"its middle line", {30, 5, 0}, kDown, ~0u, 5},
                            {"its edge", {35, 5, 0}, kDown, ~0u, 5},
                            {"the ground from below", {33, -5, 2}, -kDown, ~0u, -1}})
        EXPECT_NEAR(hit(one.from, one.way, one.layers), one.distance, 0.001f) << one.name;
    std::vector<Rays::Hit> hits;
    Rays::CastAll({0, 0, 0}, kRight, 100, ~0u, hits);
    EXPECT_EQ(hits.size(), 2u);
    post->SetActive(false);
    EXPECT_EQ(hit({0, 0, 0}, kRight, 1 << 2), -1);
}

// A ray falls onto every spot of a hilly ground, also where its triangles and their boxes meet.
TEST_F(ModelFiles, TheGroundHasNoHoles)
{
    constexpr int kSide = 40;
    std::vector<ModelVertex> vertices;
    std::vector<uint32_t> indices;
    for (int z = 0; z <= kSide; ++z)
        for (int x = 0; x <= kSide; ++x)
            vertices.push_back({.position = {float(x), std::sin(float(x + z)), float(z)}});
    for (uint32_t z = 0; z < kSide; ++z)
        for (uint32_t x = 0; x < kSide; ++x) {
            const uint32_t at = x + z * (kSide + 1), above = at + kSide + 1;
            indices.insert(indices.end(), {at, above, above + 1, at, above + 1, at + 1});
        }
    const ModelMesh ground(std::move(vertices), std::move(indices));
    int missed = 0, apart = 0;
    for (int z = 0; z <= kSide * 4; ++z)
        for (int x = 0; x <= kSide * 4; ++x) {
            const vec3 above(float(x) / 4, 50, float(z) / 4);
            const std::optional<float> upright = ground.Hit(above, {0, -1, 0}, 100);
            missed += !upright;
            const bool isWithin = x > 0 && x < kSide * 4 && z > 0 && z < kSide * 4;
            if (isWithin) // the same ground for one that leans a little
                apart += std::abs(ground.Hit(above, {1e-6f, -1, 0}, 100).value_or(0) - upright.value_or(0)) > 0.001f;
        }
    EXPECT_EQ(missed, 0);
    EXPECT_EQ(apart, 0);
}

TEST_F(ModelFiles, OnlyWhatTheCameraSeesIsDrawn)
{
    const std::unique_ptr<Surface> surface = Surface::Offscreen({64, 64});
    ASSERT_TRUE(surface);
    GameObject* reed = Make(Reed());
    GameObject* eye = GameObject::Create("Eye");
    eye->tag = "MainCamera";
    eye->Add<Camera>()->background = {0, 0, 0, 1};
    eye->Place().SetPosition({0, 1, -5});
    const auto picture = [&] {
        World::The().Frame();
        Picture seen = surface->ReadPixels();
        surface->Present();
        return seen;
    };
    EXPECT_GT(picture().At(32, 32).g, 40);
    EXPECT_EQ(WorldPainter::DrawnCount(), 1u);
    reed->Place().SetPosition({0, 0, -20});
    EXPECT_EQ(picture().At(32, 32).g, 0);
    EXPECT_EQ(WorldPainter::DrawnCount(), 0u);
    reed->Place().SetPosition({0, 0, 0});
    eye->Get<Camera>()->layers = 2;
    EXPECT_EQ(picture().At(32, 32).g, 0);
}

// They are drawn by one call, each where it is and as its own bones bend it.
TEST_F(ModelFiles, AlikeStandEachInItsPlace)
{
    const std::unique_ptr<Surface> surface = Surface::Offscreen({90, 30});
    ASSERT_TRUE(surface);
    GltfTree tree;
    std::string why;
    ASSERT_TRUE(tree.Read(Reed(), why)) << why;
    std::vector<GameObject*> reeds;
    for (const float x : {-4.f, 0.f, 4.f}) {
        reeds.push_back(tree.Make(tree.roots.at(0), nullptr));
        reeds.back()->Place().SetPosition({x, 0, 0});
        reeds.back()->Get<Animation>()->Stop();
    }
    GameObject* eye = GameObject::Create("Eye");
    eye->tag = "MainCamera";
    eye->Place().SetPosition({0, 1, -5});
    Camera* const camera = eye->Add<Camera>();
    camera->isOrthographic = true;
    camera->halfHeight = 2;
    camera->background = {0, 0, 0, 1};
    const auto seen = [&](int x, int y) { return surface->ReadPixels().At(x, y).g > 40; };
    const auto draw = [&] {
        World::The().Frame();
        surface->Present();
    };
    draw();
    for (const int x : {15, 45, 75})
        EXPECT_TRUE(seen(x, 10)) << x;
    EXPECT_FALSE(seen(30, 10));
    EXPECT_FALSE(seen(45, 25));

    reeds[1]->Find("Tip", true)->Place().SetPosition({0, -1, 0}); // it hangs down
    reeds[2]->Place().SetPosition({2, 0, 0});
    draw();
    EXPECT_TRUE(seen(15, 10));
    EXPECT_FALSE(seen(45, 10));
    EXPECT_FALSE(seen(75, 10));
    EXPECT_TRUE(seen(60, 10));
}

// Each camera has the shadows that fall into its own picture, whoever else looks on.
TEST_F(ModelFiles, ThrowTheirShadowsForEachCamera)
{
    const std::unique_ptr<Surface> surface = Surface::Offscreen({60, 60});
    ASSERT_TRUE(surface);
    Scenery::The().Reset();
    auto* const ground = GameObject::Create("Ground")->Add<ModelRenderer>();
    ground->SetMesh(ModelMesh::Plane());
    ground->SetMaterials({Material::Create("Scene/rjTerrain")});
    ground->receivesShadows = true;
    GameObject* const sun = GameObject::Create("Sun");
    sun->Place().SetEulerDegrees({45, 90, 0}); // shadows fall along +x
    sun->Add<Light>();
    GameObject* const reed = Make(Reed());
    reed->Get<Animation>()->Stop();
    std::vector<ModelRenderer*> renderers;
    reed->GetAll(renderers);
    renderers.at(0)->AddMaterial(Material::Create("Game/CastShadow"));
    const auto look = [](vec3 from, int order) {
        GameObject* const eye = GameObject::Create("Eye");
        eye->Place().SetPosition(from);
        eye->Place().SetEulerDegrees({90, 0, 0}); // down
        Camera* const camera = eye->Add<Camera>();
        camera->isOrthographic = true;
        camera->halfHeight = 3;
        camera->order = order;
        return camera;
    };
    const auto brightness = [&](int x) {
        World::The().Frame();
        surface->Present();
        return int(surface->ReadPixels().At(x, 30).g);
    };
    look({0, 10, 0}, 0);
    const int shaded = brightness(42), lit = brightness(18);
    EXPECT_LT(shaded, lit * 9 / 10);
    look({100, 10, 0}, -1)->target = RenderTarget::Temporary({60, 60}); // comes first and sees nobody
    EXPECT_EQ(brightness(42), shaded);
}

TEST_F(ModelFiles, FarOnesHaveFewerTriangles)
{
    sample::Solid ball;
    ball.Ball({0, 1, 0}, vec3(0.5f), vec3(1), 30);
    size_t last = ball.indices.size();
    for (const float size : {0.01f, 0.05f}) {
        const std::vector<uint32_t> coarse = sample::Coarser(ball, size, false);
        EXPECT_LT(coarse.size(), last * 2 / 3) << size;
        last = coarse.size();
        vec3 lowest(9), highest(-9);
        for (const uint32_t corner : coarse) {
            lowest = glm::min(lowest, ball.vertices[corner].position);
            highest = glm::max(highest, ball.vertices[corner].position);
        }
        for (int axis = 0; axis < 3; ++axis)
            EXPECT_NEAR(highest[axis] - lowest[axis], 1, size * 3) << size;
    }

    std::vector<ModelRenderer*> renderers;
    Make(Reed())->GetAll(renderers);
    ModelMesh& mesh = *renderers.at(0)->Mesh();
    EXPECT_EQ(&MeshLevels::For(mesh, 0), &mesh);
    EXPECT_LE(MeshLevels::For(mesh, 0.01f).Indices().size(), mesh.Indices().size());
    EXPECT_LT(MeshLevels::For(mesh, 1).Indices().size(), mesh.Indices().size());
}

} // namespace

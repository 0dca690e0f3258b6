/*
 * Checks that ToScreen and Ray undo each other in both projections, and that a frame is drawn only
 * after a change. The first test needs just a reported screen size; the second draws into an
 * offscreen surface and counts how often an OverAll part runs. Each ends the world it filled,
 * since the world is shared.
 */
#include "engine/gfx/camera.h"

#include "engine/core/device.h"
#include "engine/core/world.h"
#include "engine/gfx/surface.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

TEST(CameraTest, WorldAndScreenAgree)
{
    Screen::Report({400, 200}, {400, 200}, 96);
    GameObject* object = GameObject::Create("eye");
    object->Place().SetPosition({10, 5, -20});
    auto* camera = object->Add<Camera>();
    for (const bool isOrthographic : {false, true}) {
        camera->isOrthographic = isOrthographic;
        object->Place().SetEulerDegrees({0, 0, 0});
        // The point lies 20 straight ahead, so it falls in the middle of 400 x 200 pixels.
        const glm::vec3 ahead = camera->ToScreen({10, 5, 0});
        EXPECT_LT(glm::length(ahead - glm::vec3(200, 100, 20)), 0.01f);
        EXPECT_GT(camera->ToScreen({11, 5, 0}).x, 200);
        EXPECT_GT(camera->ToScreen({10, 6, 0}).y, 100);
        EXPECT_LT(camera->ToScreen({10, 5, -30}).z, 0);

        object->Place().SetEulerDegrees({30, 50, 0});
        const glm::vec3 point = object->Place().WorldPosition() + object->Place().Forward() * 12.f + glm::vec3(1, 2, 0);
        const glm::vec3 pixel = camera->ToScreen(point);
        glm::vec3 from, way;
        camera->Ray(glm::vec2(pixel), from, way);
        EXPECT_LT(glm::length(glm::cross(point - from, way)), 0.01f); // the point lies on the ray
        EXPECT_GT(glm::dot(point - from, way), 0);
    }
    World::End();
}

TEST(CameraTest, FramesInWhichNothingChangedAreNotDrawn)
{
    const std::unique_ptr<Surface> surface = Surface::Offscreen({64, 32});
    ASSERT_TRUE(surface);
    int drawn = 0;
    // Must stay in a variable: the part is drawn only as long as this pointer lives.
    const FrameParts::Part part = FrameParts::OverAll([&](RenderTarget&) { ++drawn; });
    auto* camera = GameObject::Create("eye")->Add<Camera>();
    const auto frames = [&] {
        // Three frames for each change: a count of 1 means that one drew and the change was then
        // used up.
        drawn = 0;
        for (int i = 0; i < 3; ++i) {
            World::The().Frame();
            surface->Present();
        }
        return drawn;
    };
    EXPECT_EQ(frames(), 1);
    EXPECT_EQ(frames(), 0);
    camera->background = {1, 0, 0, 1};
    EXPECT_EQ(frames(), 1);
    EXPECT_EQ(surface->ReadPixels().At(5, 5).r, 255);
    camera->Owner().Place().SetPosition({1, 0, 0});
    EXPECT_EQ(frames(), 1);
    Surface::Changed();
    EXPECT_EQ(frames(), 1);
    Screen::Report({40, 20}, {40, 20}, 96);
    EXPECT_EQ(frames(), 1);
    World::End();
}

} // namespace

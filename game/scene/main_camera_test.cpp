// The camera behind someone who stands where the test wants him.
#include "game/scene/main_camera.h"

#include "game/base/timer_manager.h"
#include "game/scene/scene_player.h"
#include "game/util/layer_util.h"

#include "engine/core/clock.h"
#include "engine/core/world.h"
#include "engine/world/collider.h"

#include <gtest/gtest.h>

using engine::GameObject;
using glm::vec3;

namespace {

class Cameras : public testing::Test, ScenePlayer {
protected:
    Cameras()
    {
        engine::Clock::SetStep(20);
        EnterScene();
        m_camera->InitCamera();
        m_camera->SetOffsetByRotation({40, 0, 0}, 20);
        Frames(1);
    }
    ~Cameras() override
    {
        m_camera->Destroy();
        engine::World::End();
    }

    vec3 ScenePosition() const override { return m_position; }
    Tile SceneTile() const override { return {int32_t(m_position.x), int32_t(m_position.z)}; }
    bool IsMoving() const override { return false; }

    void Frames(int count)
    {
        for (int i = 0; i < count; ++i) {
            TimerManager::Instance().g_curTime += 20;
            engine::World::The().Frame();
            m_camera->Update();
            m_camera->LateUpdate();
        }
    }
    vec3 Offset() const { return m_camera->Position() - m_position; }

    const DoorFilled<void(int32_t)> m_saves{MainCamera::SaveZoomLevel, [this](int32_t level) { m_saved = level; }};
    const DoorFilled<void()> m_heads{MainCamera::RefreshHeadInfo, [this] { ++m_headsMoved; }};
    vec3 m_position{50, 2, 50};
    int m_saved = 0, m_headsMoved = 0;
    NodeRef<MainCamera> m_camera = Node::Make<MainCamera>();
};

void ExpectNear(const vec3& a, const vec3& b, float most = 0.01f)
{
    EXPECT_LT(glm::distance(a, b), most) << a.x << " " << a.y << " " << a.z;
}

TEST_F(Cameras, LooksFromAboveAndBehind)
{
    ExpectNear(Offset(), {0, 12.856f, -15.321f});
    m_position = {60, 2, 55};
    m_headsMoved = 0;
    Frames(3);
    ExpectNear(Offset(), {0, 12.856f, -15.321f});
    EXPECT_EQ(m_headsMoved, 1);
    EXPECT_FALSE(m_camera->IsUpdateCamera());
    m_camera->SetOffsetByRotation({40, 90, 0}, 20);
    Frames(1);
    ExpectNear(Offset(), {-15.321f, 12.856f, 0});

    m_camera->SetUseMouseRotate(true, 20, 60, -45, 45);
    m_camera->SetOffsetByRotation({80, 90, 0}, 20);
    EXPECT_EQ(m_camera->GetEuler(), vec3(60, 45, 0));
}

TEST_F(Cameras, GlidesBetweenItsLevels)
{
    for (const auto& [level, kept, distance] : {std::tuple{-1, -1, 25.f}, {2, 2, 10.f}, {9, 2, 10.f}, {-7, -1, 25.f}}) {
        m_camera->SetZoomLevel(level);
        EXPECT_EQ(m_saved, kept);
        Frames(200);
        EXPECT_NEAR(glm::length(Offset()), distance, 0.15f) << level;
    }
    m_camera->Zoom(false);
    EXPECT_EQ(m_camera->ZoomLevel(), -1);
    for (int i = 0; i < 3; ++i)
        m_camera->ZoomIn();
    EXPECT_EQ(m_camera->ZoomLevel(), 2);
    m_camera->ZoomIn();
    EXPECT_EQ(m_camera->ZoomLevel(), -1) << "from the nearest to the farthest";
}

TEST_F(Cameras, ShakesToAndFroUntilItIsWeak)
{
    const vec3 rest = Offset();
    std::vector<float> kicks;
    m_camera->StartShake(40, 10, 50);
    for (int i = 0; i < 30; ++i) {
        Frames(1);
        if (const vec3 kick = Offset() - rest; glm::length(kick) > 0.01f) {
            EXPECT_NEAR(kick.x, -kick.z, 0.001f);
            kicks.push_back(std::round(kick.x * 10) / 10);
        }
    }
    EXPECT_EQ(kicks, (std::vector<float>{0.4f, -0.3f, 0.2f}));
}

TEST_F(Cameras, ReturnsFromAPlaceItWasSentTo)
{
    m_camera->SetCameraTargetPos({80, 2, 50});
    Frames(1);
    EXPECT_NEAR(Offset().x, 30, 0.01f);
    m_camera->SetCameraTargetPos(vec3(0));
    Frames(1);
    EXPECT_NEAR(Offset().x, 24, 0.01f);
    Frames(60);
    EXPECT_EQ(Offset().x, 0);
}

TEST_F(Cameras, SeesWhetherSceneryHidesThePlayer)
{
    GameObject* wall = GameObject::Create("Wall");
    wall->layer = int(eLayer::SceneObj);
    wall->Place().SetPosition({50, 4, 47});
    wall->Add<engine::Collider>()->size = {6, 8, 1};
    for (const auto& [x, isHidden] : {std::pair{50.f, true}, {70.f, false}, {50.f, true}}) {
        m_position.x = x; // he may have jumped there
        Frames(13);
        EXPECT_EQ(m_camera->GetOcclude(), isHidden) << x;
    }
    EXPECT_NEAR(m_camera->GetOccludeHitPoint().z, 46.5f, 0.1f);
}

} // namespace

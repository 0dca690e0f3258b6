#include "game/scene/main_camera.h"

#include "game/base/timer_manager.h"
#include "game/lua/lua_manager.h"
#include "game/scene/scene_player.h"
#include "game/session/cloud_mode.h"
#include "game/util/layer_util.h"

#include "engine/assets/scenes.h"
#include "engine/core/clock.h"
#include "engine/core/world.h"
#include "engine/world/collider.h"

#include <glm/geometric.hpp>

#include <algorithm>
#include <cmath>

using engine::GameObject;
using glm::vec3;

namespace {

constexpr float kZoomStep = 5, kLookAtStep = 0.5f; // for each level
constexpr float kLightTurn = -30;

vec3 Turned(const vec3& euler, const vec3& way)
{
    const vec3 angle = glm::radians(euler);
    return glm::angleAxis(angle.y, vec3(0, 1, 0)) * glm::angleAxis(angle.x, vec3(1, 0, 0)) *
           glm::angleAxis(angle.z, vec3(0, 0, 1)) * way;
}

} // namespace

MainCamera::MainCamera()
{
    s_current = this;
}

MainCamera::~MainCamera()
{
    if (s_current == this)
        s_current = nullptr;
}

// ---- Beginning

void MainCamera::InitCamera()
{
    if (m_camera)
        return;
    CreateObj("SceneCamera", nullptr, true);
    go()->tag = "MainCamera";
    m_camera = go()->Add<engine::Camera>();
    m_camera->layers = ~uint32_t(LayerUtil::MAIN_CAMERA_OFF_MASK);
    m_camera->background = {0, 0, 0, 1};
    m_camera->fieldOfView = m_Fov;
    m_AudioListener = go()->Add<engine::AudioListener>();
    if (!CloudMode::CloudUnRenderImages) {
        m_ImageEffect = go()->Add<engine::ImageEffects>();
        m_ImageEffect->smoothsEdges = true;
        m_ImageEffect->bloom = 0.6f;
        m_ImageEffect->sharpen = 0.35f;
        m_ImageEffect->saturation = 1.2f;
        m_ImageEffect->dither = true;
    }
    m_RoleLight = GameObject::Create("RoleDirectionalLight");
    m_RoleLight->KeepAcrossScenes();
    engine::Light* light = m_RoleLight->Add<engine::Light>();
    light->intensity = 1.4f;
    light->layers = uint32_t(LayerUtil::LayerToMask(
        {eLayer::Role, eLayer::Player, eLayer::Corpse, eLayer::PlayerSelf, eLayer::ShadowReceiver}));
}

void MainCamera::StartUp()
{
    InitCamera();
    LuaManager& scripts = LuaManager::Instance();
    m_CameraOffsetZ = scripts.GetLuaGlobal("CameraOffsetZ", 0.f);
    m_CameraZoomLevel = scripts.GetLuaGlobal("CameraZoomLevel", false);
    if (m_CameraZoomLevel) {
        m_ZoomLevel = std::clamp(SavedZoomLevel(), ZoomMinLevel, ZoomMaxLevel);
        SaveZoomLevel(m_ZoomLevel);
    }
    SetOffsetByRotation({float(scripts.GetLuaGlobal("CameraRotationOffsetX", 40)), 0, 0}, 20);
    SetFov(30);
}

void MainCamera::OnEnterGame()
{
    m_TargetPos = m_CurrentTarget = vec3(0);
    m_StartShake = false;
}

void MainCamera::OnLevelWasLoaded()
{
    std::vector<engine::Camera*> cameras;
    for (const GameObject* root : engine::Scenes::RootsOf(engine::Scenes::Current()))
        root->GetAll(cameras);
    for (engine::Camera* camera : cameras)
        if (camera->Owner().layer != int(eLayer::UI))
            camera->Owner().SetActive(false);
}

// ---- Where it looks from

void MainCamera::SetUseMouseRotate(bool on, float minX, float maxX, float minY, float maxY)
{
    m_UseMouseRotate = on;
    m_RotMin = {minX, minY};
    m_RotMax = {maxX, maxY};
}

void MainCamera::SetFov(float degrees)
{
    m_Fov = degrees;
    if (m_camera)
        m_camera->fieldOfView = degrees;
}

void MainCamera::SetOffsetByRotation(vec3 euler, float distance)
{
    if (m_UseMouseRotate) {
        euler.x = std::max(m_RotMin.x, std::min(euler.x, m_RotMax.x));
        euler.y = std::max(m_RotMin.y, std::min(euler.y, m_RotMax.y));
    }
    m_Euler = euler;
    m_CameraOffset = m_OriginCameraOffset = Turned(euler, {0, 0, distance});
    SetFov(m_Fov);
    if (m_RoleLight)
        m_RoleLight->Place().SetEulerDegrees({euler.x, euler.y + kLightTurn, 0});
    if (m_CameraZoomLevel || m_UseMouseRotate) {
        const float zoomed = glm::length(m_OriginCameraOffset) - kZoomStep * float(m_ZoomLevel);
        m_CameraOffset = Turned(euler, {0, 0, zoomed});
        UpdateZoomData(zoomed);
    }
}

void MainCamera::UpdateZoomData(float distance)
{
    if (distance == 0)
        distance = glm::length(m_OriginCameraOffset) - kZoomStep * float(m_ZoomLevel);
    m_MoveDst = glm::normalize(m_CameraOffset) * distance;
    m_DesLookAt = {0, kLookAtStep * float(m_ZoomLevel), 0};
}

void MainCamera::SetZoomLevel(int32_t level)
{
    m_ZoomLevel = std::max(ZoomMinLevel, std::min(level, ZoomMaxLevel));
    UpdateZoomData(0);
    SaveZoomLevel(m_ZoomLevel);
}

void MainCamera::ApplySavedZoom()
{
    if (m_CameraZoomLevel)
        m_ZoomLevel = SavedZoomLevel();
}

void MainCamera::ZoomIn()
{
    ApplySavedZoom();
    m_ZoomLevel = m_ZoomLevel >= ZoomMaxLevel ? ZoomMinLevel : m_ZoomLevel + 1;
    if (m_CameraZoomLevel)
        SaveZoomLevel(m_ZoomLevel);
    UpdateZoomData(0);
}

void MainCamera::Zoom(bool nearer)
{
    ApplySavedZoom();
    if (CheckZoomLevel(nearer))
        m_ZoomLevel += nearer ? 1 : -1;
    if (m_CameraZoomLevel)
        SaveZoomLevel(m_ZoomLevel);
    UpdateZoomData(0);
}

// ---- Each frame

void MainCamera::Update()
{
    const ScenePlayer* player = ScenePlayer::Self();
    if (!m_camera || !player)
        return;
    if (m_MoveDst != vec3(0)) {
        m_CameraOffset += (m_MoveDst - m_CameraOffset) * 0.08f;
        const vec3 left = m_MoveDst - m_CameraOffset;
        if (glm::dot(left, left) <= 0.01f)
            m_MoveDst = vec3(0);
    }
    engine::Scenery::The().shadows.middle = player->ScenePosition();
    // Also while he stands: scenery comes later than he does.
    if (const double now = engine::Clock::GameTime(); now - m_RayCastTimer > 0.2) {
        TestBehindWall();
        m_RayCastTimer = now;
    }
}

void MainCamera::TestBehindWall()
{
    const ScenePlayer* player = ScenePlayer::Self();
    if (!m_camera || !player || CloudMode::CloudUnRenderImages)
        return;
    vec3 from, way;
    m_camera->Ray(glm::vec2(m_camera->ToScreen(player->ScenePosition())), from, way);
    static std::vector<engine::Rays::Hit> hits;
    engine::Rays::CastAll(from, way, 100,
                          uint32_t(LayerUtil::LayerToMask({eLayer::SceneObj, eLayer::SceneObjRealTime})), hits);
    const auto hit =
        std::ranges::find_if(hits, [&](const auto& one) { return one.point.y > player->ScenePosition().y; });
    m_Occlude = hit != hits.end();
    if (m_Occlude)
        m_OccludeHitPoint = hit->point;
}

// The player, a place that is looked at for a while, or on the way back from there.
vec3 MainCamera::Target(const vec3& player)
{
    if (m_TargetPos != vec3(0))
        return m_CurrentTarget = m_TargetPos;
    if (m_CurrentTarget == vec3(0))
        return player;
    const vec3 left = glm::abs(player - m_CurrentTarget);
    if (std::max({left.x, left.y, left.z}) > 0.01f)
        return m_CurrentTarget += (player - m_CurrentTarget) * 0.2f;
    m_CurrentTarget = vec3(0);
    return player;
}

void MainCamera::StartShake(int32_t power, int32_t cut, int32_t onceDuration)
{
    m_ShakePower = power;
    m_ShakeCut = cut;
    m_OnceShakeDuration = onceDuration;
    if (power == 0)
        return;
    m_StartShake = true;
    m_LastShakeTime = TimerManager::Instance().g_curTime;
}

void MainCamera::Shake(vec3& position, vec3& target)
{
    const uint32_t now = TimerManager::Instance().g_curTime;
    if (!m_StartShake || now - m_LastShakeTime < uint32_t(std::max(0, m_OnceShakeDuration)))
        return;
    m_LastShakeTime = now;
    if (std::abs(m_ShakePower) <= m_ShakeCut) {
        StartShake(0, 0, 0);
        m_StartShake = false;
        return;
    }
    const vec3 kick(float(m_ShakePower) / 100, 0, float(-m_ShakePower) / 100);
    position += kick;
    target += kick;
    m_ShakePower = m_ShakePower > 0 ? m_ShakeCut - m_ShakePower : -m_ShakePower - m_ShakeCut;
}

void MainCamera::LateUpdate()
{
    const ScenePlayer* player = ScenePlayer::Self();
    if (!go() || !player)
        return;
    vec3 target = Target(player->ScenePosition());
    if (m_CameraOffsetZ != 0) {
        const vec3 way = glm::normalize(m_OriginCameraOffset) * m_CameraOffsetZ;
        target -= vec3(way.x, 0, way.z);
    }
    vec3 position = target - m_CameraOffset;
    Shake(position, target);
    if (m_NowLookAt != m_DesLookAt) {
        m_NowLookAt += (m_DesLookAt - m_NowLookAt) * 0.05f;
        if (glm::distance(m_NowLookAt, m_DesLookAt) < 1e-4f)
            m_NowLookAt = m_DesLookAt;
    }
    LookFrom(position, target + m_NowLookAt);
    if (position != m_LastPos) {
        m_LastPos = position;
        RefreshHeadInfo();
    }
}

void MainCamera::LookFrom(const vec3& position, const vec3& target)
{
    engine::Transform& place = go()->Place();
    place.SetPosition(position);
    m_UpdateLookAt = target != m_OldLookAt;
    m_OldLookAt = target;
    place.LookAt(target);
    const vec3 shaken = m_EnableShake ? position + ShakeOffset : position;
    if (shaken != position)
        place.SetPosition(shaken);
    m_UpdatePosition = shaken != m_OldPosition;
    m_OldPosition = shaken;
}

// ---- The picture

void MainCamera::SetGray(bool on)
{
    if (m_ImageEffect)
        m_ImageEffect->grey = on;
}

void MainCamera::SetBrightness(float brightness)
{
    if (m_ImageEffect)
        m_ImageEffect->brightness = brightness;
}

float MainCamera::GetBrightness() const
{
    return m_ImageEffect ? m_ImageEffect->brightness : 0;
}

void MainCamera::SetDarkMask(bool on)
{
    m_IsDark = on;
    if (m_ImageEffect)
        m_ImageEffect->dark = on ? m_DarkRange : 0;
}

void MainCamera::SetDarkMaskRange(float range)
{
    m_DarkRange = std::clamp(range, 0.f, 100.f);
    SetDarkMask(m_IsDark);
}

void MainCamera::EnableAudioListener(bool on)
{
    if (m_AudioListener)
        m_AudioListener->SetEnabled(on);
}

void MainCamera::EnableSceneCamera(bool on)
{
    if (m_camera)
        m_camera->SetEnabled(on);
}

// The camera of the game world: it follows the local player from above, glides between zoom levels, shakes, looks
// whether scenery hides the player, and carries the image effects, the listener's ears and the light of the roles. Main
// thread only.
#pragma once

#include "game/base/door.h"
#include "game/framework/go_node.h"

#include "engine/audio/audio_listener.h"
#include "engine/gfx/camera.h"
#include "engine/world/image_effects.h"
#include "engine/world/scenery.h"

#include <cstdint>

class MainCamera : public GONode {
public:
    MainCamera();
    ~MainCamera() override;
    // The one that was made last; none before.
    static MainCamera* Current() { return s_current; }

    // Once. Then the look that the scripts' settings ask for.
    void InitCamera();
    void StartUp();
    void OnEnterGame();
    void OnLevelWasLoaded(); // switches off the cameras that came with a scene
    void Update() override;
    void LateUpdate() override;

    engine::Camera* camera() const { return m_camera.Get(); }

    // ---- Where it looks from

    // Degrees of pitch and yaw; the distance holds at zoom level 0.
    void SetOffsetByRotation(glm::vec3 euler, float distance);
    const glm::vec3& GetEuler() const { return m_Euler; }
    float RotY() const { return m_Euler.y; } // turns directions on the screen into those of the world
    void SetUseMouseRotate(bool on, float minX, float maxX, float minY, float maxY);
    bool UseMouseRotate() const { return m_UseMouseRotate; }
    const glm::vec3& CameraOffset() const { return m_CameraOffset; }
    float Fov() const { return m_Fov; }
    void SetFov(float degrees);

    // A higher level is nearer.
    int32_t ZoomLevel() const { return m_ZoomLevel; }
    void SetZoomLevel(int32_t level);
    int32_t ZoomMaxLevel = 2, ZoomMinLevel = -1;
    void ZoomIn(); // from the nearest back to the farthest
    void Zoom(bool nearer);
    bool CheckZoomLevel(bool nearer) const { return nearer ? m_ZoomLevel < ZoomMaxLevel : m_ZoomLevel > ZoomMinLevel; }

    // Looks there in place of the player; zero is the player again.
    void SetCameraTargetPos(const glm::vec3& target) { m_TargetPos = target; }
    const glm::vec3& TargetPos() const { return m_TargetPos; }
    bool IsUpdateCamera() const { return m_UpdatePosition || m_UpdateLookAt; } // it moved in the last frame

    // ---- Shaking

    // Hundredths of a metre, less by `cut` with each kick; milliseconds between two.
    void StartShake(int32_t power, int32_t cut, int32_t onceDuration);
    glm::vec3 ShakeOffset{0}; // of effects, while they may
    void SetEnableShake(bool on) { m_EnableShake = on; }

    // ---- What hides the player

    void TestBehindWall();
    bool GetOcclude() const { return m_Occlude; }
    const glm::vec3& GetOccludeHitPoint() const { return m_OccludeHitPoint; }

    // ---- The picture

    void SetShadowQuality(bool high) { engine::Scenery::The().shadows.fine = high; }
    void SetGray(bool on);
    void SetBrightness(float brightness);
    float GetBrightness() const;
    void SetDarkMask(bool on);
    void SetDarkMaskRange(float range); // 0 to 100
    engine::ImageEffects* Effects() const { return m_ImageEffect.Get(); }
    void EnableAudioListener(bool on);
    void EnableSceneCamera(bool on);

    static inline Door<void()> RefreshHeadInfo{"names over heads that follow the camera"};
    // The zoom level among the saved settings.
    static inline Door<int32_t()> SavedZoomLevel{"the saved zoom level"};
    static inline Door<void(int32_t level)> SaveZoomLevel{"saving the zoom level"};

private:
    void UpdateZoomData(float distance);
    void ApplySavedZoom();
    glm::vec3 Target(const glm::vec3& player);
    void Shake(glm::vec3& position, glm::vec3& target);
    void LookFrom(const glm::vec3& position, const glm::vec3& target);

    static inline MainCamera* s_current = nullptr;

    engine::Ref<engine::Camera> m_camera;
    engine::Ref<engine::AudioListener> m_AudioListener;
    engine::Ref<engine::ImageEffects> m_ImageEffect;
    engine::Ref<engine::GameObject> m_RoleLight;

    int32_t m_ZoomLevel = 0;
    bool m_CameraZoomLevel = false; // levels are saved, and hold at once
    float m_Fov = 35;
    glm::vec3 m_Euler{0};
    bool m_UseMouseRotate = false;
    glm::vec2 m_RotMin{0}, m_RotMax{0};
    glm::vec3 m_OriginCameraOffset{0}, m_CameraOffset{-328, -220, 328.1f};
    glm::vec3 m_MoveDst{0}; // the offset that it glides to; zero when it is there
    glm::vec3 m_NowLookAt{0}, m_DesLookAt{0};
    float m_CameraOffsetZ = 0;
    glm::vec3 m_TargetPos{0}, m_CurrentTarget{0};

    int32_t m_ShakePower = 0, m_ShakeCut = 0, m_OnceShakeDuration = 0;
    uint32_t m_LastShakeTime = 0;
    bool m_StartShake = false, m_EnableShake = true;

    double m_RayCastTimer = 0;
    bool m_Occlude = false;
    glm::vec3 m_OccludeHitPoint{0};

    glm::vec3 m_LastPos{0}, m_OldPosition{0}, m_OldLookAt{0};
    bool m_UpdatePosition = true, m_UpdateLookAt = true;
    float m_DarkRange = 70;
    bool m_IsDark = false;
};

// The scene behind login and choice of roles: a picture that moves while the player logs in, and a stage on which one
// role at a time is shown and turned by dragging. The windows for choosing and making roles stay hidden until it is
// there. Main thread only.
#pragma once

#include "game/base/singleton.h"

#include "engine/core/game_object.h"
#include "engine/core/routine.h"

#include <array>
#include <functional>
#include <optional>
#include <string>

namespace engine {
class Timeline;
}

class SelectRoleSceneManager : public Singleton<SelectRoleSceneManager> {
public:
    // ---- The scene

    // `call` learns the scene's name and 2 for a failure; then it can be entered. False when the scene is there
    // already.
    bool LoadSelectRoleScene(std::function<void(const std::string& scene, int result)> call);
    // Replaces whatever scene there is, and calls when that is done. False for a failed one.
    static bool EnterScene(const std::string& scene, int result, std::function<void()> entered);
    bool IsSelectRoleSceneAvailable() const;

    void Show(); // the stage, and the open role window
    void Hide(); // for the choice of servers
    void Close();
    void Release(); // the world is entered

    // ---- The role on the stage

    void SetRole(int job, int gender);                         // 1 to 4, 1 or 2
    void SetShowIdle(bool showIdle) { m_ShowIdle = showIdle; } // models don't begin with their entrance
    // Whether the pointer turns the role.
    bool MouseMessageM(int message, int x);

private:
    struct Model {
        engine::Ref<engine::GameObject> object;
        bool isLoading = false;
    };

    void Start(engine::Routine step);
    engine::Routine ShowStep();
    engine::Routine HideStep();
    void InitSceneInfo();
    void SetLoginSceneActive(bool active) const;
    static void ShowWindows(bool show);
    static void Rewind(engine::Timeline* timeline);

    void LoadAvatar();
    void OnModelLoaded(std::string id, engine::GameObject* object);
    bool ShowRole();
    void HideAllRole();
    void DropModels();
    engine::GameObject* Current() const;

    bool Use3DSelectRole = true, Use3DLogin = true; // what the scene has
    bool m_InitSceneInfo = false;
    std::string m_SceneName;
    bool m_SceneLoaded = false;
    bool m_IsActive = false;
    bool m_NeedPlayLoginAnimation = true;
    engine::RoutineId m_step = 0; // the last one that was started

    std::array<Model, 8> m_RoleList;
    std::optional<int> m_CurSelectIndex;
    int m_Job = 0, m_Gender = 0; // what is shown
    bool m_ShowIdle = false;
    float m_Rotation = 180; // degrees
    bool m_DownIn = false;
    int m_DownPos = 0;
    float m_DownRotation = 0;
};

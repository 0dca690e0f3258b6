#include "game/windows/main/stick_hold.h"

#include "game/framework/managers.h"
#include "game/player/player_controls.h"
#include "game/roles/role_manager.h"
#include "game/scene/game_scene_manager.h"
#include "game/session/game_status.h"
#include "game/util/controller_mgr.h"

#include <glm/trigonometric.hpp>

#include <cmath>

void StickHold::Take()
{
    m_isHeld = true;
    ControllerMgr::Instance().SetScale(0);
    ControllerMgr::Instance().SetActive(true);
    if (IsPlaying())
        PlayerControls::EnableController();
}

void StickHold::Release()
{
    if (m_isHeld)
        ControllerMgr::Instance().SetActive(false);
    m_isHeld = false;
}

void StickHold::Steer(glm::vec2 way, int scale)
{
    const MainCamera* camera = Managers::Scene() ? Managers::Scene()->MainCamera() : nullptr;
    if (const float yaw = camera ? camera->RotY() : 0; yaw != 0) {
        const float c = std::cos(glm::radians(-yaw)), s = std::sin(glm::radians(-yaw));
        way = {way.x * c - way.y * s, way.x * s + way.y * c};
    }
    ControllerMgr::Instance().SetScale(scale);
    ControllerMgr::Instance().SetDir(way);
}

void StickHold::Interrupt(bool fight, bool pickUp)
{
    if (fight && PlayerControls::IsAutoAttac())
        PlayerControls::SetAutoAttac(false);
    if (fight)
        PlayerControls::CancelSkillMoveAttack();
    if (pickUp)
        PlayerControls::CancelAutoPickUpItem();
}

bool StickHold::IsPlaying()
{
    const RoleManager* roles = Managers::Role();
    return GameStatus::Instance().m_IsEnterGame && roles && roles->GetPlayerSelf();
}

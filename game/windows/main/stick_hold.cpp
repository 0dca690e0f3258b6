#include "game/windows/main/stick_hold.h"

#include "game/player/player_controls.h"
#include "game/player/player_self.h"
#include "game/scene/main_camera.h"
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
        PlayerSelf::Get()->EnableController();
}

void StickHold::Release()
{
    if (m_isHeld)
        ControllerMgr::Instance().SetActive(false);
    m_isHeld = false;
}

void StickHold::Steer(glm::vec2 way, int scale)
{
    const MainCamera* camera = MainCamera::Current();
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
    return GameStatus::Instance().m_IsEnterGame && PlayerSelf::Get();
}

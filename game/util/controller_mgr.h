// The stick on the screen that walks the player. Windows and game pads write it; the player's own steps read it.
#pragma once

#include "game/base/door.h"
#include "game/base/singleton.h"

#include <glm/vec2.hpp>

class ControllerMgr : public Singleton<ControllerMgr> {
public:
    // Runs at each switch: taking the stick ends the automatic skill.
    static inline Door<void()> stopAutoSkill{"ending the automatic skill when the stick is taken"};

    bool Active() const { return m_Active; }
    void SetActive(bool active)
    {
        m_Active = active;
        stopAutoSkill();
    }
    const glm::vec2& Dir() const { return m_Dir; }
    void SetDir(const glm::vec2& direction) { m_Dir = direction; }
    int GetMoveScale() const { return m_MoveScale; }
    void SetScale(int scale) { m_MoveScale = scale; }

    // Whether it moves the player right now.
    bool IsActive() const { return m_Active && m_Dir != glm::vec2(0) && m_MoveScale > 0; }

private:
    friend class Singleton<ControllerMgr>;
    ControllerMgr() = default;

    bool m_Active = false;
    glm::vec2 m_Dir{0};
    int m_MoveScale = 0;
};

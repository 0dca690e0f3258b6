// The numbers and labels that float over a role that was hit, healed or missed.
#pragma once

#include "game/overhead/hurt_type.h"

#include <glm/vec3.hpp>

#include <cstdint>
#include <memory>
#include <vector>

class HurtInfo;
class Role;

class RoleHurtNumbers {
public:
    RoleHurtNumbers();
    ~RoleHurtNumbers();

    // It drifts into the direction, 0 to 7 on the screen; -1 rises.
    void Add(int64_t number, HurtType type, int direction);
    void Draw(const Role& role, const glm::vec3& head, uint32_t now); // once a frame
    void Hide();
    const std::vector<std::unique_ptr<HurtInfo>>& List() const { return m_HurtInfoLst; } // the oldest first

private:
    std::vector<std::unique_ptr<HurtInfo>> m_HurtInfoLst;
};

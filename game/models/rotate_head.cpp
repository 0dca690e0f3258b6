#include "game/models/rotate_head.h"

#include "common/json.h"
#include "engine/core/clock.h"
#include "engine/core/scene_file.h"

#include <algorithm>
#include <utility>

ENGINE_COMPONENT(RotateHead)

bool RotateHead::SetField(std::string_view name, const nlohmann::json& value)
{
    if (name == "Head")
        m_Bone = value.get<std::string>();
    else if (name == "Rotation")
        m_Rotation = glm::quat(
            glm::radians(glm::vec3(value.at(0).get<float>(), value.at(1).get<float>(), value.at(2).get<float>())));
    else if (name == "Damping")
        m_Damping = value.get<float>();
    else
        return false;
    return true;
}

void RotateHead::OnLateFrame()
{
    if (const std::string bone = std::exchange(m_Bone, {}); !bone.empty())
        m_Head = Owner().Find(bone, true);
    if (!m_Head)
        return;
    if (m_CurRotation != m_Rotation) {
        const float part = std::min(float(engine::Clock::GameFrameTime()) * m_Damping, 1.f);
        const glm::quat near = glm::dot(m_CurRotation, m_Rotation) < 0 ? -m_Rotation : m_Rotation;
        m_CurRotation = part < 1 ? glm::normalize(m_CurRotation * (1 - part) + near * part) : m_Rotation;
    }
    engine::Transform& place = m_Head->Place();
    if (place.Rotation() != m_Turned)
        m_Moved = place.Rotation();
    place.SetRotation(m_Moved * m_CurRotation);
    m_Turned = place.Rotation();
}

// On a model: turns its head further than the movements do, who looks aside while he walks. The turn is approached
// smoothly. Main thread only.
#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/game_object.h"

class RotateHead : public engine::Behaviour {
public:
    glm::quat m_Rotation{1, 0, 0, 0}; // the further turn
    float m_Damping = 10;             // parts of the way in a second

    void SetHead(engine::GameObject* head) { m_Head = head; }

    // "Head" names the bone, "Rotation" is in degrees, "Damping" a number.
    bool SetField(std::string_view name, const nlohmann::json& value) override;
    void OnLateFrame() override;

private:
    engine::Ref<engine::GameObject> m_Head;
    glm::quat m_CurRotation{1, 0, 0, 0};
    // Of the head: as the movements left it, and as it was turned. They don't move it in each frame.
    glm::quat m_Moved{1, 0, 0, 0}, m_Turned{0, 0, 0, 0};
    std::string m_Bone; // until the model is whole
};

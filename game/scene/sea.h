// On a water's mesh: it heaves in rings around a point. Main thread only.
#pragma once

#include "engine/core/behaviour.h"

#include <glm/vec3.hpp>

class Sea : public engine::Behaviour {
public:
    glm::vec3 waveSource1{2, 0, 2}; // as seen from the water
    float waveFrequency = 0.05f;
    float waveHeight = 0.2f;
    float waveLength = 1;

    void OnEnable() override;
    void OnFrame() override;
    // By the fields' names.
    bool SetField(std::string_view name, const nlohmann::json& value) override;
};

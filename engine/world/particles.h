// Small pictures that fly, and lines through points. Main thread only.
#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/random.h"
#include "engine/core/values.h"
#include "engine/gfx/material.h"

#include <glm/vec3.hpp>

#include <memory>
#include <vector>

namespace engine {

class ParticleSystem final : public Behaviour {
public:
    float delay = 0, duration = 1; // seconds
    bool loop = true;
    bool playsByItself = true;
    float rate = 10; // in a second
    int burst = 0;   // at once, at the start
    float lifetime = 1;
    float speed = 1; // along the object's +y, within `spread` degrees
    float spread = 20;
    float radius = 0;  // of the ball that they come from
    glm::vec3 room{0}; // half of the box that they come from, in place of the ball
    float gravity = 0; // downwards, in metres by second squared
    float size = 0.2f; // at birth; at the end it is `endSize` of that
    float endSize = 1;
    int most = 200;
    bool inWorld = true;                // they stay behind when the object moves
    Gradient colour;                    // over the lifetime
    std::shared_ptr<Material> material; // without one: a soft glow

    void Play();
    // Those that fly end their lives.
    void StopEmitting();
    void Clear();
    bool IsAlive() const { return m_isPlaying || !m_particles.empty(); }
    // For all below an object, inactive ones included.
    static void ReplayAll(GameObject& object);
    // Multiplies the time of it.
    float playbackSpeed = 1;

    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;
    // By the fields' names; "colour" is a list of [time, r, g, b, a], "room" of three numbers.
    bool SetField(std::string_view name, const nlohmann::json& value) override;

    // For the room that draws.
    struct Particle {
        glm::vec3 position, velocity;
        float age = 0, lifetime = 1, turn = 0;
    };
    static const std::vector<ParticleSystem*>& All();
    const std::vector<Particle>& Particles() const { return m_particles; }

private:
    void Emit(int count);

    std::vector<Particle> m_particles;
    std::shared_ptr<void> m_part;
    bool m_isPlaying = false;
    float m_time = 0, m_due = 0;
};

// A band through points, which always shows its broad side.
class LineRenderer final : public Component {
public:
    std::vector<glm::vec3> points; // as seen from the object
    float width = 0.1f;
    glm::vec4 colour{1};
    std::shared_ptr<Material> material;

    static const std::vector<LineRenderer*>& All();
    void OnEnable() override;
    void OnDisable() override;

private:
    std::shared_ptr<void> m_part;
};

} // namespace engine

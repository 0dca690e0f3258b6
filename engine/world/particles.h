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

// What a system does. Copies of an effect begin with the same one.
struct ParticleSettings {
    float delay = 0, duration = 1; // seconds
    bool loop = true;
    bool playsByItself = true;
    float rate = 10;                     // in a second
    int burst = 0;                       // at once, at the start
    float lifetime = 1, shortest = 0.7f; // the longest, and what part of it others have at least
    float speed = 1;                     // along the object's +y, within `spread` degrees
    float spread = 20;
    float radius = 0;  // of the ball that they come from
    glm::vec3 room{0}; // half of the box that they come from, in place of the ball
    float gravity = 0; // downwards, in metres by second squared
    float size = 0.2f; // at birth; at the end it is `endSize` of that
    float endSize = 1;
    int most = 200;
    bool inWorld = true; // they stay behind when the object moves
    // How they lie: towards the camera, on the ground, as the object does, or long along their way.
    enum class Facing : uint8_t { Camera, Ground, Object, Way } facing = Facing::Camera;
    float angle = 0, spin = 0;              // degrees, and in a second; not for Way
    float stretch = 1;                      // length by width, along the way
    std::shared_ptr<const Gradient> colour; // over the lifetime; white without one
    std::shared_ptr<Material> material;     // without one: a soft glow
    float playbackSpeed = 1;                // multiplies the time of it
};

class ParticleSystem final : public Behaviour, public ParticleSettings {
public:
    void Play();
    // Those that fly end their lives.
    void StopEmitting();
    void Clear();
    bool IsAlive() const { return m_isPlaying || !m_particles.empty(); }
    // For all below an object, inactive ones included.
    static void ReplayAll(GameObject& object);

    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;
    // By the fields' names; "colour" is a list of [time, r, g, b, a], "room" of three numbers, "facing" a word, and
    // "look" the name of a shader in place of the material.
    bool SetField(std::string_view name, const nlohmann::json& value) override;

    // For the room that draws.
    struct Particle {
        glm::vec3 position, velocity;
        float age = 0, lifetime = 1, turn = 0;
    };
    static const std::vector<ParticleSystem*>& All();
    const RecycledList<Particle>& Particles() const { return m_particles; }

private:
    void Emit(int count);

    RecycledList<Particle> m_particles;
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
    // "width", "colour" (four numbers), "look" (a shader).
    bool SetField(std::string_view name, const nlohmann::json& value) override;

private:
    std::shared_ptr<void> m_part;
};

// A band behind an object that moves: it fades and grows thin with its age.
class TrailRenderer final : public Behaviour {
public:
    float time = 0.4f; // seconds that it is seen
    float width = 0.2f;
    Gradient colour; // over its age
    std::shared_ptr<Material> material;

    struct Point {
        glm::vec3 position{0};
        float age = 0;
    };
    static const std::vector<TrailRenderer*>& All();
    const std::vector<Point>& Points() const { return m_points; } // oldest first

    void OnEnable() override;
    void OnDisable() override;
    void OnLateFrame() override;
    // "time", "width", "colour" as that of particles, "look" (a shader).
    bool SetField(std::string_view name, const nlohmann::json& value) override;

private:
    std::vector<Point> m_points;
    std::shared_ptr<void> m_part;
};

} // namespace engine

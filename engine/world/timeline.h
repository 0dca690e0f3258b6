// Moves objects together along a time of its own: camera rides, entrances.
//
//     {"type": "Timeline", "fields": {"duration": 12, "tracks": [
//         {"source": "Camera1", "object": "Camera", "keys": [[0, [0, 2, -6], [10, 0, 0]], [3, [0, 1, -3], [0, 0, 0]]]},
//         {"source": "Body", "object": "Figure", "motions": [[0, "Bow"], [2.5, "Stand"]]}]}}
//
// A key is a time, a place relative to the parent, and angles in degrees. After its end a timeline stands still, and
// motions that repeat go on. Main thread only.
#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/game_object.h"

#include <glm/vec3.hpp>

#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Timeline final : public Behaviour {
public:
    struct Key {
        float time = 0;
        glm::vec3 position{0}, angles{0};
    };
    struct Motion {
        float time = 0;
        std::string name; // of the object's Animation
    };
    struct Track {
        std::string source;       // to find it by
        Ref<GameObject> object{}; // what it moves, or nothing
        std::vector<Key> keys{};
        std::vector<Motion> motions{};
    };

    double time = 0;
    double duration = 0;
    bool playsByItself = false;
    std::vector<Track> tracks;

    void Play();
    void Stop() { m_isPlaying = false; }
    bool IsPlaying() const { return m_isPlaying; }
    // Places everything as it is at this time.
    void Evaluate() { Apply(false); }

    void OnWake() override;
    void OnFrame() override;
    bool SetField(std::string_view name, const nlohmann::json& value) override;

private:
    void Apply(bool isPlaying) const; // a motion that runs already goes on by itself
    static void Place(const Track& track, float time);
    static void Move(const Track& track, float time, bool isPlaying);

    std::vector<std::string> m_names; // of the tracks' objects, until it wakes
    bool m_isPlaying = false;
};

} // namespace engine

// A movement of a model: places of its bones over time, by the bones' names. Shared by all who play it, and never
// changed once it is there.
#pragma once

#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>

#include <memory>
#include <string>
#include <vector>

namespace engine {

// As stored and asked for by number.
enum class WrapMode : int { Default = 0, Once = 1, Loop = 2, PingPong = 4, ClampForever = 8 };

struct BonePose {
    glm::vec3 position{0};
    glm::quat rotation{1, 0, 0, 0};
    glm::vec3 scale{1};
};

class AnimationClip {
public:
    static constexpr float kFramesPerSecond = 30; // the poses are stored at this rate, whatever the file's keys are

    struct Track {
        std::string bone;
        bool moves = false, turns = false, scales = false; // else that part of its pose stays with the model
    };
    struct Event {
        float time = 0;
        std::string function;
        int number = 0;
    };

    AnimationClip(std::string name, float length, std::vector<Track> tracks, std::vector<BonePose> poses,
                  std::vector<Event> events = {});

    // The first movement of a binary glTF. Any thread. None with a text that says what is wrong.
    static std::shared_ptr<AnimationClip> FromFile(std::string name, std::string bytes, std::string& why);

    const std::string& Name() const { return m_name; }
    float Length() const { return m_length; } // seconds
    const std::vector<Track>& Tracks() const { return m_tracks; }
    const std::vector<Event>& Events() const { return m_events; } // by time
    // One for each track, between the stored ones.
    void Sample(float time, std::vector<BonePose>& poses) const;

private:
    std::string m_name;
    float m_length;
    std::vector<Track> m_tracks;
    std::vector<BonePose> m_poses; // of the first frame, of the second …
    std::vector<Event> m_events;
    size_t m_frames;
};

} // namespace engine

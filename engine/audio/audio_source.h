// Plays one sound at a time, the same on both sides or from where its object is. Without a loudspeaker it is silent and
// takes as long, by the program's own clock. Main thread only.
#pragma once

#include "engine/audio/audio_clip.h"
#include "engine/core/behaviour.h"

#include <glm/gtc/quaternion.hpp>

#include <memory>
#include <optional>

namespace engine {

class AudioSource : public Component {
public:
    const std::shared_ptr<AudioClip>& Clip() const { return m_clip; }
    void SetClip(std::shared_ptr<AudioClip> clip); // ends what plays

    void Play(); // from the beginning
    void Stop();
    bool IsPlaying() const;

    void SetVolume(float volume); // 0 to 1
    void SetMute(bool on);
    void SetLoop(bool on);
    // Heard from its object's place: full beside the listener, and no more at that distance. 0 has no place.
    void SetReach(float metres);
    // 0 to 1: what is left of it at the listener.
    float Heard() const;

    void OnDisable() override { Stop(); }
    void OnDestroy() override;

private:
    friend class AudioClip;
    friend class AudioListener;
    static void PlaceAll(const glm::vec3& listener, const glm::quat& facing);
    void ApplyPlace();
    static void Forget(unsigned buffer);
    void ApplyVolume();
    bool StartSource();

    std::shared_ptr<AudioClip> m_clip;
    unsigned m_source = 0; // the sound system's number for it
    float m_volume = 1;
    bool m_isMute = false;
    bool m_loops = false;
    float m_reach = 0;
    std::optional<double> m_silentSince; // plays to nobody
};

} // namespace engine

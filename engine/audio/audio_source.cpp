#include "engine/audio/audio_source.h"

#include "engine/audio/audio_listener.h"
#include "engine/core/clock.h"
#include "engine/core/game_object.h"
#include "engine/core/log.h"

#include <AL/al.h>
#include <AL/alc.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <vector>

namespace engine {
namespace {

constexpr float kFull = 1; // metres: no nearer sound is louder

class Output {
public:
    static bool IsThere()
    {
        static Output output;
        return output.m_context;
    }

private:
    // Without one the sound system would still mix everything, on a thread of its own.
    static bool HasLoudspeaker()
    {
        if (const char* drivers = std::getenv("ALSOFT_DRIVERS"); drivers && std::string_view(drivers) == "null")
            return false;
        const char* folder = std::getenv("XDG_RUNTIME_DIR");
        return std::filesystem::exists("/dev/snd") || std::getenv("PULSE_SERVER") ||
               (folder && std::filesystem::exists(std::string(folder) + "/pulse/native"));
    }

    Output()
    {
        if (!HasLoudspeaker()) {
            LogInfo("there is no loudspeaker; everything is silent");
            return;
        }
        m_device = alcOpenDevice(nullptr);
        m_context = m_device ? alcCreateContext(m_device, nullptr) : nullptr;
        if (m_context && alcMakeContextCurrent(m_context)) {
            alDistanceModel(AL_LINEAR_DISTANCE_CLAMPED);
            LogInfo("sound: {}", alcGetString(m_device, ALC_DEVICE_SPECIFIER));
        } else
            LogWarning("there is no sound system; everything is silent");
    }
    ~Output()
    {
        if (m_context) {
            alcMakeContextCurrent(nullptr);
            alcDestroyContext(m_context);
        }
        if (m_device)
            alcCloseDevice(m_device);
    }

    ALCdevice* m_device = nullptr;
    ALCcontext* m_context = nullptr;
};

std::vector<AudioSource*>& Placed()
{
    static auto* all = new std::vector<AudioSource*>;
    return *all;
}

} // namespace

void AudioSource::SetReach(float metres)
{
    const bool wasPlaced = m_reach > 0;
    m_reach = metres;
    if (m_reach > 0 && !wasPlaced)
        Placed().push_back(this);
    else if (m_reach <= 0 && wasPlaced)
        std::erase(Placed(), this);
    ApplyPlace();
}

void AudioSource::ApplyPlace()
{
    if (!m_source)
        return;
    const glm::vec3 place = m_reach > 0 ? Owner().Place().WorldPosition() : glm::vec3(0);
    alSourcei(m_source, AL_SOURCE_RELATIVE, m_reach > 0 ? AL_FALSE : AL_TRUE);
    alSource3f(m_source, AL_POSITION, place.x, place.y, -place.z);
    alSourcef(m_source, AL_REFERENCE_DISTANCE, kFull);
    alSourcef(m_source, AL_MAX_DISTANCE, std::max(m_reach, kFull));
    alSourcef(m_source, AL_ROLLOFF_FACTOR, m_reach > 0 ? 1 : 0);
}

float AudioSource::Heard() const
{
    const AudioListener* const ears = AudioListener::Current();
    const float loud = m_isMute ? 0 : m_volume;
    if (m_reach <= kFull || !ears)
        return loud;
    const float away = glm::distance(Owner().Place().WorldPosition(), ears->Owner().Place().WorldPosition());
    return loud * std::clamp((m_reach - away) / (m_reach - kFull), 0.f, 1.f);
}

void AudioSource::PlaceAll(const glm::vec3& listener, const glm::quat& facing)
{
    if (!Output::IsThere())
        return;
    const glm::vec3 forward = facing * glm::vec3(0, 0, 1), up = facing * glm::vec3(0, 1, 0);
    const ALfloat turn[] = {forward.x, forward.y, -forward.z, up.x, up.y, -up.z};
    alListenerfv(AL_ORIENTATION, turn);
    alListener3f(AL_POSITION, listener.x, listener.y, -listener.z); // the sound system's z points the other way
    for (AudioSource* source : Placed())
        source->ApplyPlace();
}

void AudioSource::SetClip(std::shared_ptr<AudioClip> clip)
{
    if (clip == m_clip)
        return;
    Stop();
    m_clip = std::move(clip);
}

bool AudioSource::StartSource()
{
    if (m_source || !Output::IsThere())
        return m_source;
    alGenSources(1, &m_source);
    if (alGetError() != AL_NO_ERROR) { // too many at once: this one isn't heard
        m_source = 0;
        return false;
    }
    ApplyPlace();
    return true;
}

void AudioSource::Play()
{
    if (!m_clip || !IsLive())
        return;
    LogDebug("{} is heard at {:.0f} %", m_clip->Name(), 100 * Heard());
    if (!StartSource()) {
        m_silentSince = Clock::Now();
        return;
    }
    if (!m_clip->m_buffer) {
        const std::vector<int16_t>& samples = m_clip->Samples();
        alGenBuffers(1, &m_clip->m_buffer);
        alBufferData(m_clip->m_buffer, m_clip->Channels() == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, samples.data(),
                     ALsizei(samples.size() * sizeof samples[0]), m_clip->Rate());
    }
    m_silentSince.reset(); // the last time too many may have been playing
    alSourceStop(m_source);
    alSourcei(m_source, AL_BUFFER, ALint(m_clip->m_buffer));
    alSourcei(m_source, AL_LOOPING, m_loops);
    ApplyVolume();
    alSourcePlay(m_source);
}

void AudioSource::Stop()
{
    m_silentSince.reset();
    if (!m_source)
        return;
    alSourceStop(m_source);
    alSourcei(m_source, AL_BUFFER, 0);
}

bool AudioSource::IsPlaying() const
{
    if (m_silentSince)
        return m_loops || Clock::Now() < *m_silentSince + m_clip->Seconds();
    ALint state = AL_STOPPED;
    if (m_source)
        alGetSourcei(m_source, AL_SOURCE_STATE, &state);
    return state == AL_PLAYING;
}

void AudioSource::SetVolume(float volume)
{
    m_volume = volume;
    ApplyVolume();
}

void AudioSource::SetMute(bool on)
{
    m_isMute = on;
    ApplyVolume();
}

void AudioSource::SetLoop(bool on)
{
    m_loops = on;
    if (m_source)
        alSourcei(m_source, AL_LOOPING, on);
}

void AudioSource::ApplyVolume()
{
    if (m_source)
        alSourcef(m_source, AL_GAIN, m_isMute ? 0 : m_volume);
}

void AudioSource::OnDestroy()
{
    SetReach(0);
    Stop();
    if (m_source)
        alDeleteSources(1, &m_source);
    m_source = 0;
    m_clip = nullptr;
}

void AudioSource::Forget(unsigned buffer)
{
    alDeleteBuffers(1, &buffer);
}

} // namespace engine

#include "engine/audio/microphone.h"

#include "common/file.h"
#include "engine/audio/audio_clip.h"
#include "engine/core/clock.h"
#include "engine/core/device.h"
#include "engine/core/log.h"

#include <AL/al.h>
#include <AL/alc.h>

#include <algorithm>

namespace engine {
namespace {

class DeviceMicrophone final : public Microphone {
public:
    DeviceMicrophone(ALCdevice* device, int rate) : Microphone(rate), m_device(device) { alcCaptureStart(device); }
    ~DeviceMicrophone() override
    {
        alcCaptureStop(m_device);
        alcCaptureCloseDevice(m_device);
    }

private:
    void Read(std::vector<int16_t>& heard) override
    {
        ALCint count = 0;
        alcGetIntegerv(m_device, ALC_CAPTURE_SAMPLES, 1, &count);
        heard.resize(size_t(std::max(0, count)));
        if (count > 0)
            alcCaptureSamples(m_device, heard.data(), count);
    }

    ALCdevice* m_device;
};

// Speaks the file once, then is silent, as fast as the clock goes.
class FileMicrophone final : public Microphone {
public:
    FileMicrophone(std::shared_ptr<AudioClip> clip, int rate)
        : Microphone(rate), m_clip(std::move(clip)), m_rate(rate), m_start(Clock::Now())
    {
    }

private:
    void Read(std::vector<int16_t>& heard) override
    {
        const size_t end = size_t(std::max(0.0, Clock::Now() - m_start) * m_rate);
        const std::vector<int16_t>& samples = m_clip->Samples();
        for (; m_at < end; ++m_at) {
            const size_t source = size_t(double(m_at) * m_clip->Rate() / m_rate) * size_t(m_clip->Channels());
            heard.push_back(source < samples.size() ? samples[source] : int16_t(0));
        }
    }

    std::shared_ptr<AudioClip> m_clip;
    int m_rate;
    double m_start;
    size_t m_at = 0;
};

} // namespace

std::vector<std::string> Microphone::Devices()
{
    if (const std::string file = Device::Fact("microphone"); !file.empty())
        return {file};
    std::vector<std::string> names;
    const ALCchar* list = alcGetString(nullptr, ALC_CAPTURE_DEVICE_SPECIFIER);
    for (; list && *list; list += names.back().size() + 1)
        names.emplace_back(list);
    return names;
}

std::shared_ptr<Microphone> Microphone::Start(std::string_view device, int rate)
{
    if (const std::string file = Device::Fact("microphone"); !file.empty()) {
        const std::optional<std::string> bytes = common::ReadFile(file);
        std::string why = "it can't be read";
        std::shared_ptr<AudioClip> clip = bytes ? AudioClip::FromFile(file, *bytes, why) : nullptr;
        if (clip)
            return std::make_shared<FileMicrophone>(std::move(clip), rate);
        LogError("{} can't speak for a microphone: {}", file, why);
        return nullptr;
    }
    const std::string name(device);
    ALCdevice* opened =
        alcCaptureOpenDevice(name.empty() ? nullptr : name.c_str(), ALCuint(rate), AL_FORMAT_MONO16, rate);
    return opened ? std::make_shared<DeviceMicrophone>(opened, rate) : nullptr;
}

size_t Microphone::Position()
{
    m_heard.clear();
    Read(m_heard);
    for (const int16_t sample : m_heard) {
        m_ring[m_position] = float(sample) / 32768.f;
        m_position = (m_position + 1) % m_ring.size();
    }
    return m_position;
}

} // namespace engine

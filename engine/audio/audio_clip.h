// Sounds in memory. Any thread.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class AudioClip {
public:
    // Ogg Vorbis or WAV (8 or 16 bits), seen by the first bytes. None with a text that says what is wrong.
    static std::shared_ptr<AudioClip> FromFile(std::string name, std::string_view bytes, std::string& why);
    static std::shared_ptr<AudioClip> FromSamples(std::string name, int rate, int channels,
                                                  std::vector<int16_t> samples);

    ~AudioClip();

    const std::string& Name() const { return m_name; }
    int Rate() const { return m_rate; } // a second
    int Channels() const { return m_channels; }
    const std::vector<int16_t>& Samples() const { return m_samples; } // of all channels in turn
    double Seconds() const { return double(m_samples.size()) / m_channels / m_rate; }

private:
    friend class AudioSource;

    std::string m_name;
    int m_rate = 44100;
    int m_channels = 1;
    std::vector<int16_t> m_samples;
    unsigned m_buffer = 0; // the sound system's number for it
};

} // namespace engine

// Records into a ring of one second, over and over. In place of a device a WAV file may speak: Device's fact
// "microphone" names it. Main thread only.
//
//     std::shared_ptr<Microphone> microphone = Microphone::Start("", 16000);   // none without a device
//     size_t position = microphone->Position();                               // in the ring, where it writes next
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Microphone {
public:
    static std::vector<std::string> Devices();
    // An empty name is the usual device. It records until the answer is given up.
    static std::shared_ptr<Microphone> Start(std::string_view device, int rate);

    virtual ~Microphone() = default;

    // Takes what has been heard since the last time.
    size_t Position();
    const std::vector<float>& Ring() const { return m_ring; } // -1 to 1

protected:
    explicit Microphone(int rate) : m_ring(size_t(rate)) {}
    virtual void Read(std::vector<int16_t>& heard) = 0; // all that is new

private:
    std::vector<float> m_ring;
    std::vector<int16_t> m_heard;
    size_t m_position = 0;
};

} // namespace engine

#include "common/rc4.h"

#include <stdexcept>
#include <utility>

namespace common {

void RC4::SetKey(std::string_view key)
{
    m_workingKey = key;
    if (key.empty())
        throw std::invalid_argument("RC4 needs a key");
    m_x = m_y = 0;
    for (int i = 0; i < 256; ++i)
        m_engineState[i] = uint8_t(i);
    uint8_t j = 0;
    for (size_t i = 0; i < 256; ++i) {
        j = uint8_t(j + uint8_t(key[i % key.size()]) + m_engineState[i]);
        std::swap(m_engineState[i], m_engineState[j]);
    }
}

uint8_t RC4::ReturnByte(uint8_t input)
{
    Run(&input, &input, 1);
    return input;
}

// The generator's place stays in registers: that is twice as fast.
void RC4::Run(const uint8_t* from, uint8_t* to, size_t length)
{
    if (m_workingKey.empty())
        throw std::logic_error("RC4 has no key yet");
    uint8_t x = m_x, y = m_y;
    uint8_t* const state = m_engineState;
    for (size_t i = 0; i < length; ++i) {
        x = uint8_t(x + 1);
        const uint8_t a = state[x];
        y = uint8_t(y + a);
        const uint8_t b = state[y];
        state[x] = b;
        state[y] = a;
        to[i] = from[i] ^ state[uint8_t(a + b)];
    }
    m_x = x;
    m_y = y;
}

void RC4::ProcessBytes(std::span<const uint8_t> input, size_t inOff, size_t length, std::span<uint8_t> output,
                       size_t outOff)
{
    if (inOff > input.size() || length > input.size() - inOff)
        throw std::out_of_range("input buffer too short");
    if (outOff > output.size() || length > output.size() - outOff)
        throw std::out_of_range("output buffer too short");
    Run(input.data() + inOff, output.data() + outOff, length);
}

void RC4::ProcessBytes(std::string& bytes)
{
    const auto data = reinterpret_cast<uint8_t*>(bytes.data());
    Run(data, data, bytes.size());
}

std::string Rc4(std::string_view key, std::string bytes)
{
    RC4(key).ProcessBytes(bytes);
    return bytes;
}

} // namespace common

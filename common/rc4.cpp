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
    if (m_workingKey.empty())
        throw std::logic_error("RC4 has no key yet");
    m_x = uint8_t(m_x + 1);
    m_y = uint8_t(m_y + m_engineState[m_x]);
    std::swap(m_engineState[m_x], m_engineState[m_y]);
    return input ^ m_engineState[uint8_t(m_engineState[m_x] + m_engineState[m_y])];
}

void RC4::ProcessBytes(std::span<const uint8_t> input, size_t inOff, size_t length, std::span<uint8_t> output,
                       size_t outOff)
{
    if (inOff > input.size() || length > input.size() - inOff)
        throw std::out_of_range("input buffer too short");
    if (outOff > output.size() || length > output.size() - outOff)
        throw std::out_of_range("output buffer too short");
    for (size_t i = 0; i < length; ++i)
        output[outOff + i] = ReturnByte(input[inOff + i]);
}

void RC4::ProcessBytes(std::string& bytes)
{
    for (char& byte : bytes)
        byte = char(ReturnByte(uint8_t(byte)));
}

std::string Rc4(std::string_view key, std::string bytes)
{
    RC4(key).ProcessBytes(bytes);
    return bytes;
}

} // namespace common

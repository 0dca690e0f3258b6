// The RC4 stream cipher. Enciphering and deciphering are the same step under a freshly keyed object.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace common {

class RC4 {
public:
    RC4() = default;
    explicit RC4(std::string_view key) { SetKey(key); }

    // Starts the stream over. An empty key throws and leaves the object without a key.
    void SetKey(std::string_view key);
    void Reset() { SetKey(std::string(m_workingKey)); }

    // `input` and `output` may be the same buffer. A range that doesn't fit throws before any byte is touched.
    void ProcessBytes(std::span<const uint8_t> input, size_t inOff, size_t length, std::span<uint8_t> output,
                      size_t outOff);
    void ProcessBytes(std::string& bytes); // in place
    uint8_t ReturnByte(uint8_t input);

private:
    void Run(const uint8_t* from, uint8_t* to, size_t length);

    uint8_t m_engineState[256] = {};
    uint8_t m_x = 0;
    uint8_t m_y = 0;
    std::string m_workingKey;
};

// One whole message under one key.
std::string Rc4(std::string_view key, std::string bytes);

} // namespace common

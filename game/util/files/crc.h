// The CRC-32 of zip files, which also names bundles and checks them.
#pragma once

#include <cstdint>
#include <string_view>

class CRC {
public:
    void Init() { m_value = 0; }
    void UpdateByte(uint8_t byte);
    void Update(std::string_view data);
    uint32_t GetDigest() const { return m_value; }

    static uint32_t CalculateDigest(std::string_view data);
    static bool VerifyDigest(uint32_t digest, std::string_view data) { return CalculateDigest(data) == digest; }

private:
    uint32_t m_value = 0;
};

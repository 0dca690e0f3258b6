#include "game/util/guid_utility.h"

#include "engine/core/clock.h"

#include <fmt/format.h>

#include <array>
#include <cstring>
#include <random>

namespace {

std::array<uint8_t, 16> Uuid()
{
    std::random_device source;
    std::array<uint8_t, 16> bytes;
    for (size_t i = 0; i < bytes.size(); i += 4) {
        uint32_t word = source();
        std::memcpy(&bytes[i], &word, 4);
    }
    bytes[7] = (bytes[7] & 0x0F) | 0x40; // random kind, in the byte order of the platform's own form
    bytes[8] = (bytes[8] & 0x3F) | 0x80;
    return bytes;
}

} // namespace

uint64_t GUIDUtility::Generate_uInt64()
{
    uint64_t value;
    std::memcpy(&value, Uuid().data(), sizeof value);
    return value;
}

int32_t GUIDUtility::Generate_Int()
{
    uint32_t hash = 2166136261u;
    for (uint8_t byte : Uuid())
        hash = (hash ^ byte) * 16777619u;
    return int32_t(hash);
}

std::string GUIDUtility::Generate_String_16()
{
    uint64_t product = 1;
    for (uint8_t byte : Uuid())
        product *= uint64_t(byte) + 1;
    constexpr uint64_t kTicksBefore1970 = 621355968000000000;
    uint64_t now = kTicksBefore1970 + uint64_t(engine::Clock::UtcMilliseconds()) * 10000;
    return fmt::format("{:x}", product - now);
}

// The one random source of the game. Not for secrets.
#pragma once

#include <cstdint>
#include <random>

namespace engine {

class Random {
public:
    static void Seed(uint32_t seed) { Source().seed(seed); }
    // Both ends included.
    static int Int(int from, int to) { return std::uniform_int_distribution<int>(from, to)(Source()); }
    static float Float(float from, float to)
    {
        return from + (to - from) * float(Source()() / double(std::mt19937::max()));
    }
    static std::mt19937& Source()
    {
        static std::mt19937 source{std::random_device{}()};
        return source;
    }
};

} // namespace engine

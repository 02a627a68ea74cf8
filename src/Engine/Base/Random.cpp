/*
 * Turns a 128-bit state into integers and floats: Seed fills both words, Next advances them, and
 * the other methods cut their results from its upper bits.
 */
#include "Engine/Base/Random.h"

#include <bit>
#include <random>

namespace Engine {

Random& Random::Shared() {
    static Random random((uint64_t(std::random_device()()) << 32) | std::random_device()());
    return random;
}

void Random::Seed(uint64_t seed) {
    // Scrambles the seed, so that neighbouring seeds give unrelated numbers.
    for (uint64_t& word : state) {
        uint64_t z = (seed += 0x9E3779B97F4A7C15ull);
        z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9ull;
        z = (z ^ (z >> 27)) * 0x94D049BB133111EBull;
        word = z ^ (z >> 31);
    }
}

uint64_t Random::Next() {
    uint64_t a = state[0], b = state[1], result = a + b;
    b ^= a;
    state[0] = std::rotl(a, 24) ^ b ^ (b << 16);
    state[1] = std::rotl(b, 37);
    return result;
}

double Random::NextDouble() { return static_cast<double>(Next() >> 11) * 0x1p-53; }
float Random::NextFloat(float min, float max) {
    // Dividing by 2^24 - 1 instead of 2^24 lets the factor reach 1, so max can occur.
    return min + (max - min) * (static_cast<float>(Next() >> 40) / static_cast<float>((1 << 24) - 1));
}
int Random::NextInt(int min, int max) {
    if (min >= max) return min;
    uint64_t range = uint64_t(int64_t(max) - min);
    // Scales 32 random bits to the range without a division: with range 6, 2^31 gives 3.
    return static_cast<int>(min + int64_t((Next() >> 32) * range >> 32));
}

} // namespace Engine

#pragma once
// Random number generator (xorshift) for the game's rules. Each thread has its own stream, without locks. `Seed` makes
// a run reproducible, for example in tests.

#include "Engine/Base/Math.h"

#include <bit>

namespace Foundation {

// A 32-bit xorshift stream. `Draw` returns the current state, then advances it; the state is never 0.
class RandomStream {
public:
    constexpr explicit RandomStream(uint32_t state = 1) : state(state ? state : 1) {}
    // Returns the same stream for the same index in every run, for results that must not depend on the order of draws,
    // such as the positions of a wave.
    static RandomStream FromIndex(uint32_t index);

    constexpr uint32_t Draw() {
        uint32_t drawn = state;
        state ^= state << 13;
        state ^= state >> 17;
        state ^= state << 5;
        return drawn;
    }
    constexpr uint32_t State() const { return state; }

    // Ranges include the lower bound and exclude the upper one. Only `Range` accepts an empty range.
    bool NextBool() { return Draw() & 1; }
    std::array<bool, 4> NextBool4(); // one draw; each true when its bit is 0
    int32_t NextInt() { return static_cast<int32_t>(Draw() ^ 0x80000000u); }
    int32_t NextInt(int32_t max) { return static_cast<int32_t>((uint64_t(Draw()) * uint32_t(max)) >> 32); }
    int32_t NextInt(int32_t min, int32_t max) {
        return static_cast<int32_t>(uint32_t(min) +
                                    uint32_t((uint64_t(Draw()) * (uint32_t(max) - uint32_t(min))) >> 32));
    }
    uint32_t NextUInt() { return Draw() - 1; }
    uint32_t NextUInt(uint32_t max) { return uint32_t((uint64_t(Draw()) * max) >> 32); }
    uint32_t NextUInt(uint32_t min, uint32_t max) { return min + NextUInt(max - min); }
    float NextFloat() { return std::bit_cast<float>(0x3F800000u | Draw() >> 9) - 1; }
    float NextFloat(float max) { return NextFloat() * max; }
    float NextFloat(float min, float max) { return NextFloat() * (max - min) + min; }
    double NextDouble();
    double NextDouble(double min, double max) { return NextDouble() * (max - min) + min; }
    Vector2 NextFloat2(Vector2 min, Vector2 max);
    Vector3 NextFloat3(Vector3 min, Vector3 max);
    Vector2 NextFloat2Direction();
    Vector3 NextFloat3Direction();
    Quaternion NextQuaternionRotation();
    int32_t Range(int32_t min, int32_t max) { return min >= max ? min : NextInt(min, max); }
    float Range(float min, float max) { return min >= max ? min : NextFloat(min, max); }

private:
    uint32_t state;
};

namespace GlobalRandom {

void Seed(uint32_t seed); // reseeds the streams of all threads
RandomStream& Thread();   // the stream of the calling thread

inline int32_t Range(int32_t min, int32_t max) { return Thread().Range(min, max); }
inline float Range(float min, float max) { return Thread().Range(min, max); }
inline int32_t NextInt(int32_t min, int32_t max) { return Thread().NextInt(min, max); }
inline float NextFloat() { return Thread().NextFloat(); }
inline float NextFloat(float min, float max) { return Thread().NextFloat(min, max); }
inline bool NextBool() { return Thread().NextBool(); }

} // namespace GlobalRandom
} // namespace Foundation

#pragma once
// Random numbers for the rules of play. Every thread draws from a stream of its own, without locks; all streams are
// seeded once a run, or by a test that wants the same battle twice.

#include "Engine/Base/Math.h"

#include <bit>

namespace Foundation {

// One 32-bit xorshift stream. A draw gives the state as it is and then moves on; the state is never 0.
class RandomStream {
public:
    constexpr explicit RandomStream(uint32_t state = 1) : state(state ? state : 1) {}
    // The same numbers for the same index in every run, and others for its neighbours: for what must not depend on who
    // draws first, such as the places of a wave.
    static RandomStream FromIndex(uint32_t index);

    constexpr uint32_t Draw() {
        uint32_t drawn = state;
        state ^= state << 13;
        state ^= state >> 17;
        state ^= state << 5;
        return drawn;
    }
    constexpr uint32_t State() const { return state; }

    // Ranges hold their lower bound and not the upper one. Only Range asks whether there is anything between them.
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

void Seed(uint32_t seed); // all streams anew
RandomStream& Thread();   // the calling thread's own

inline int32_t Range(int32_t min, int32_t max) { return Thread().Range(min, max); }
inline float Range(float min, float max) { return Thread().Range(min, max); }
inline int32_t NextInt(int32_t min, int32_t max) { return Thread().NextInt(min, max); }
inline float NextFloat() { return Thread().NextFloat(); }
inline float NextFloat(float min, float max) { return Thread().NextFloat(min, max); }
inline bool NextBool() { return Thread().NextBool(); }

} // namespace GlobalRandom
} // namespace Foundation

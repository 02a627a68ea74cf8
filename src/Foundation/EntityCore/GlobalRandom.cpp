/*
 * Shapes raw 32-bit draws into vectors, directions and rotations, and gives each thread its own
 * stream. Seed raises a shared number; Thread compares it with the one its thread saw last and
 * builds a new stream if they differ.
 */
#include "Foundation/EntityCore/GlobalRandom.h"

#include <atomic>
#include <random>

namespace Foundation {

RandomStream RandomStream::FromIndex(uint32_t index) {
    // Hashes the index, so that neighbouring indices start from very different states. Index
    // 0xFFFFFFFF wraps to 61 and hashes to 0, which the constructor turns into 1.
    uint32_t h = index + 62;
    h = (h ^ 61) ^ (h >> 16);
    h *= 9;
    h ^= h >> 4;
    h *= 668265261u;
    h ^= h >> 15;
    RandomStream stream(h);
    // Draw returns the state before advancing it, so the first value would be the bare hash.
    stream.Draw();
    return stream;
}

std::array<bool, 4> RandomStream::NextBool4() {
    uint32_t drawn = Draw();
    return {!(drawn & 1), !(drawn & 2), !(drawn & 4), !(drawn & 8)};
}

double RandomStream::NextDouble() {
    uint64_t high = Draw(), low = Draw();
    // Fills the 52 fraction bits of a double in [1, 2), with the two draws overlapping in 12 bits;
    // subtracting 1 gives [0, 1).
    return std::bit_cast<double>(0x3FF0000000000000ull | ((high << 20) ^ low)) - 1;
}

Vector2 RandomStream::NextFloat2(Vector2 min, Vector2 max) {
    float x = NextFloat(min.x, max.x);
    return {x, NextFloat(min.y, max.y)};
}

Vector3 RandomStream::NextFloat3(Vector3 min, Vector3 max) {
    float x = NextFloat(min.x, max.x), y = NextFloat(min.y, max.y);
    return {x, y, NextFloat(min.z, max.z)};
}

Vector2 RandomStream::NextFloat2Direction() {
    float angle = NextFloat() * Pi * 2;
    return {std::cos(angle), std::sin(angle)};
}

Vector3 RandomStream::NextFloat3Direction() {
    float z = NextFloat() * 2 - 1, angle = NextFloat() * Pi * 2;
    // The radius of the unit sphere at height z: 0.8 for z = 0.6. The max guards the root against
    // rounding below 0.
    float radius = std::sqrt(std::max(1 - z * z, 0.0f));
    return {radius * std::cos(angle), radius * std::sin(angle), z};
}

Quaternion RandomStream::NextQuaternionRotation() {
    float t = 2 * Pi * NextFloat(), p = 2 * Pi * NextFloat(), u = NextFloat();
    float i = std::sqrt(1 - u), j = std::sqrt(u);
    Quaternion q{i * std::sin(t), i * std::cos(t), j * std::sin(p), j * std::cos(p)};
    // q and -q are the same rotation; the one with w not negative is returned.
    return q.w < 0 ? Quaternion{-q.x, -q.y, -q.z, -q.w} : q;
}

namespace {
std::atomic<uint32_t> seed = std::random_device()() % 2147483647u;
std::atomic<uint32_t> seeding = 1; // number of the current seed; streams of older seeds are seeded again
std::atomic<uint32_t> threads = 0; // that have a stream of the current seed
} // namespace

void GlobalRandom::Seed(uint32_t value) {
    seed = value;
    threads = 0;
    // Raised last, so a thread that sees the new number also reads the new seed.
    ++seeding;
    Thread(); // the calling thread gets the first stream, whatever other threads have drawn before
}

RandomStream& GlobalRandom::Thread() {
    thread_local uint32_t seen = 0;
    thread_local RandomStream stream;
    if (uint32_t now = seeding; seen != now) {
        seen = now;
        stream = RandomStream::FromIndex(seed + threads++); // decorrelates the streams of the threads
    }
    return stream;
}

} // namespace Foundation

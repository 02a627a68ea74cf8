// Loudness of all sounds in assets/sounds, measured as in ITU-R BS.1770 (LUFS, mono).

#include "Engine/Audio/Score.h"
#include "Engine/Data/Files.h"
#include "Engine/Scene/Assets.h"
#include <future>
#include <gtest/gtest.h>
#include <numbers>
#include <thread>

namespace Engine {
namespace {

// Second-order filter. Both constructors map an analog prototype to `SampleRate`.
class Filter {
public:
    static Filter HighShelf() { // the head's influence: 4 dB more above 1.7 kHz
        constexpr double high = 1.58489, middle = 1.25872, quality = 0.70718;
        // All coefficients are divided by norm, so the feedback form needs no factor for the
        // output itself.
        const double k = Warp(1681.974), norm = 1 + k / quality + k * k;
        return {(high + middle * k / quality + k * k) / norm, 2 * (k * k - high) / norm,
                (high - middle * k / quality + k * k) / norm, 2 * (k * k - 1) / norm, (1 - k / quality + k * k) / norm};
    }
    static Filter HighPass() { // low frequencies are hardly heard
        constexpr double quality = 0.50033;
        const double k = Warp(38.13547), norm = 1 + k / quality + k * k;
        // The numerator 1, -2, 1 adds up to zero, so a constant offset is removed entirely. It is
        // not divided by norm, which leaves high frequencies a gain of norm, slightly above one.
        return {1, -2, 1, 2 * (k * k - 1) / norm, (1 - k / quality + k * k) / norm};
    }
    // Keeps its past in s1 and s2, so each signal needs a filter of its own, fed in sample order.
    // s1 must be updated first, as it needs the old s2.
    double operator()(double in) {
        const double out = b0 * in + s1;
        s1 = b1 * in - a1 * out + s2;
        s2 = b2 * in - a2 * out;
        return out;
    }

private:
    Filter(double b0, double b1, double b2, double a1, double a2) : b0(b0), b1(b1), b2(b2), a1(a1), a2(a2) {}
    // Mapping an analog filter to samples bends the frequency axis; the tangent makes the given
    // frequency land where it should.
    static double Warp(double frequency) { return std::tan(std::numbers::pi * frequency / SampleRate); }

    double b0, b1, b2, a1, a2, s1 = 0, s2 = 0;
};

struct Loudness {
    // Filters the samples once and keeps running sums of their squares, so the power of a block is
    // one subtraction, however many blocks overlap. The extra first entry stays 0.
    explicit Loudness(const std::vector<int16_t>& samples) : sums(samples.size() + 1) {
        Filter shelf = Filter::HighShelf(), pass = Filter::HighPass();
        for (size_t i = 0; i < samples.size(); ++i) {
            const double heard = pass(shelf(samples[i] / 32768.0));
            sums[i + 1] = sums[i] + heard * heard;
            IsClipped |= std::abs(samples[i]) >= 32767;
        }
    }

    // Averages powers, not decibels, in two passes. With as many blocks at -20 as at -50, the
    // first pass gives about -23, so the second drops those below -33 and returns -20.
    double Whole() const { // average of 0.4 s blocks without those 10 LU below the average
        const auto average = [this](double least) {
            double sum = 0, count = 0;
            for (double power : Blocks(0.4, 0.1)) {
                if (ToLufs(power) >= least) sum += power, ++count;
            }
            // If no block passes, the sum is 0 and the divisor 1, which gives the floor of ToLufs.
            return ToLufs(sum / std::max(count, 1.0));
        };
        return average(average(-70) - 10);
    }
    double LoudestTenth() const { return ToLufs(std::ranges::max(Blocks(0.1, 0.01))); }

    bool IsClipped = false;

private:
    // The lower bound keeps the logarithm finite: silence gives about -120.7.
    static double ToLufs(double power) { return -0.691 + 10 * std::log10(std::max(power, 1e-12)); }
    std::vector<double> Blocks(double seconds, double step) const { // average power of each
        const auto size = static_cast<size_t>(seconds * SampleRate), next = static_cast<size_t>(step * SampleRate);
        std::vector<double> blocks;
        // The first block is taken even if the sound is shorter. It is still divided by the full
        // size, as if silence followed: 0.05 s of sound in a 0.1 s block counts 3 dB less.
        for (size_t i = 0; i == 0 || i + size < sums.size(); i += next)
            blocks.push_back((sums[std::min(i + size, sums.size() - 1)] - sums[i]) / static_cast<double>(size));
        return blocks;
    }

    std::vector<double> sums; // of the squares before each sample
};

// Empty when the sound is as loud as docs/look.md says.
std::string Fault(const std::string& file) {
    const std::string name = file.substr(file.find_last_of('/') + 1);
    const Score score = ParseScore(Assets::ReadText(file), file);
    const Loudness loudness(Render(score));
    const bool isMusic = name.find("music") != name.npos || name.find("bgm") != name.npos;
    // One-shots are judged by their loudest tenth of a second, since their fading would pull down
    // an average.
    const float lufs = static_cast<float>(score.Loops ? loudness.Whole() : loudness.LoudestTenth());
    // The order matters: music is picked by name before loops, so looping music is not held to the
    // much quieter range of other loops. Both limits are inclusive.
    const auto [least, most] = isMusic                    ? std::pair(-21, -19)
                               : score.Loops              ? std::pair(-34, -32)
                               : name.starts_with("step") ? std::pair(-26, -23)
                                                          : std::pair(-19, -14);
    if (loudness.IsClipped) return name + " is clipped";
    if (lufs >= least && lufs <= most) return {};
    return Format("{0} has {1:0.0} LUFS instead of {2} to {3}", name, lufs, least, most);
}

TEST(Loudness, OfAllSoundsIsAsMeant) {
    const std::vector<std::string> files = ListFiles(Assets::Folder(), ".sound");
    // Shared by the workers; each increment hands out an index once, so no file is measured twice.
    std::atomic<size_t> next = 0;
    auto measure = [&] {
        for (size_t i; (i = next++) < files.size();) EXPECT_EQ(Fault(files[i]), "");
    };
    std::vector<std::future<void>> workers;
    for (unsigned i = 0; i < std::thread::hardware_concurrency(); ++i)
        workers.push_back(std::async(std::launch::async, measure));
    // Waits for the worker and rethrows what it threw, such as a parse error.
    for (auto& worker : workers) worker.get();
    // With a wrong or empty folder the test would otherwise pass without measuring anything.
    EXPECT_GT(files.size(), 100u);
}

} // namespace
} // namespace Engine

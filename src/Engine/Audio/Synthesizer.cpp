// Synthesiser: renders a Score to samples. Oscillators, plucked strings, echo and reverb.

#include "Engine/Audio/Score.h"
#include "Engine/Base/Math.h"
#include "Engine/Base/Random.h"
#include <bit>

namespace Engine {

namespace {

// ADSR envelope. `length` is the time for which the note is held.
float Envelope(const Score::Voice& voice, float time, float length) {
    // Level while the note is held: a straight rise to 1, then an exponential fall to Sustain.
    // After Decay seconds e^-4, about 2 %, of the way is left. An Attack of 0 skips the first
    // branch and so its division.
    auto held = [&](float at) {
        if (at < voice.Attack) return at / voice.Attack;
        float fall = voice.Decay > 0 ? std::exp(-4 * (at - voice.Attack) / voice.Decay) : 0;
        return voice.Sustain + (1 - voice.Sustain) * fall;
    };
    if (time < length) return held(time);
    // The release scales the level reached at `length`, so a note that ends during its attack or
    // decay fades without a jump.
    float left = voice.Release > 0 ? 1 - (time - length) / voice.Release : 0;
    return left > 0 ? held(length) * left : 0;
}

// One period of a band-limited waveform: `overtones` keeps out those that would alias.
class WaveTable {
public:
    WaveTable(EWave wave, int overtones) {
        constexpr float flute[] = {1, 0.3f, 0.12f, 0.04f}, box[] = {1, 0.12f, 0.02f},
                        clarinet[] = {1, 0.03f, 0.42f, 0.05f, 0.2f, 0.05f, 0.08f, 0.03f, 0.03f},
                        accordion[] = {1, 0.6f, 0.5f, 0.3f, 0.25f, 0.16f, 0.12f, 0.08f, 0.06f, 0.04f};
        auto add = [&](int tone, float strength) {
            // Reading the sine `tone` times as fast, modulo Size, gives an overtone that closes
            // exactly at the end of the period.
            for (size_t i = 0; i < Size; ++i) values[i] += strength * Sine()[i * static_cast<size_t>(tone) % Size];
        };
        auto addAll = [&](std::span<const float> strengths) {
            // The power covers all strengths, also those left out at high pitches, so the
            // fundamental is equally strong at every pitch.
            float power = 0;
            for (float strength : strengths) power += strength * strength;
            for (int i = 0; i < std::min(overtones, static_cast<int>(strengths.size())); ++i)
                add(i + 1, strengths[static_cast<size_t>(i)] / std::sqrt(power));
        };
        switch (wave) {
        case EWave::Triangle:
            for (int i = 1; i <= overtones; i += 2) add(i, (i % 4 == 1 ? 0.81f : -0.81f) / static_cast<float>(i * i));
            break;
        case EWave::Square:
            for (int i = 1; i <= overtones; i += 2) add(i, 0.76f / static_cast<float>(i));
            break;
        case EWave::Saw:
            for (int i = 1; i <= overtones; ++i) add(i, 0.38f / static_cast<float>(i));
            break;
        case EWave::Bell:
            for (size_t i = 0; i < Size; ++i) {
                float phase = static_cast<float>(i) / Size;
                // Phase modulation at 3.5 times the pitch. sin(7 * Pi) is 0 at the end of the
                // period, so the wave still meets its beginning.
                values[i] = std::sin(2 * Pi * phase + 1.4f * std::sin(7 * Pi * phase));
            }
            break;
        case EWave::Flute: addAll(flute); break;
        case EWave::Clarinet: addAll(clarinet); break;
        case EWave::Accordion: addAll(accordion); break;
        case EWave::Box: addAll(box); break;
        // Sine, and also Noise and Air, whose oscillator returns before it reads the table.
        default: add(1, 1);
        }
        // The extra entry lets At() interpolate after the last value without a wrap: phase 0.9995
        // reads entries 1023 and 1024.
        values[Size] = values[0];
    }

    float At(float phase) const { // [0, 1)
        float place = phase * Size;
        size_t at = static_cast<size_t>(place);
        return Lerp(values[at], values[at + 1], place - static_cast<float>(at));
    }

private:
    static constexpr size_t Size = 1024;
    static const std::array<float, Size>& Sine() {
        // Built on first use; the language guards the initialisation of statics, which matters as
        // rendering runs on other threads.
        static const auto sine = [] {
            std::array<float, Size> values;
            for (size_t i = 0; i < Size; ++i) values[i] = std::sin(2 * Pi * static_cast<float>(i) / Size);
            return values;
        }();
        return sine;
    }
    std::array<float, Size + 1> values = {};
};

// Cache of the wave tables that a score uses.
class WaveTables {
public:
    const WaveTable& For(EWave wave, float frequency) {
        // 440 Hz allows 36 overtones, rounded down to 32, the highest at 14080 Hz. Powers of two
        // leave at most eight tables for each wave. Oscillators keep references to them, which
        // stay valid because a std::map doesn't move its elements when it grows.
        uint32_t overtones = std::bit_floor(static_cast<uint32_t>(std::clamp(16000 / frequency, 1.0f, 255.0f)));
        return tables.try_emplace({wave, overtones}, wave, static_cast<int>(overtones)).first->second;
    }

private:
    std::map<std::pair<EWave, uint32_t>, WaveTable> tables;
};

// Plucked string (Karplus–Strong): a burst of noise circulates in a delay line and is low-pass filtered on the way.
class PluckedString {
public:
    PluckedString(const Score::Voice& voice, const Score::Note& note, Random& random) {
        // The delay line has a whole number of samples, and the averaging filter delays by half a sample. Reading it a
        // little faster or slower gives the exact pitch.
        float period = std::clamp(SampleRate / std::max(note.Frequency, 20.0f), 4.0f, 4000.0f);
        // 440 Hz has a period of 100.23 samples: 101 are stored, and step is 100.5 / 100.23, about
        // 1.003.
        loop.resize(static_cast<size_t>(period) + 1);
        float size = static_cast<float>(loop.size()), keep = 0.35f + voice.Soft * 0.6f, mean = 0, power = 0;
        step = (size - 0.5f) / period;
        for (float& sample : loop) {
            last = Lerp(random.NextFloat(-1, 1), last, keep);
            sample = last;
            mean += sample / size;
        }
        // A constant offset would pass the averaging filter almost undamped and linger, so the
        // mean is taken out.
        for (float& sample : loop) {
            sample -= mean;
            power += sample * sample / size;
        }
        // Normalises the loudness, which depends on the noise.
        float scale = 1.4f * std::sqrt((1 - keep) / (1 + keep) / 3 / std::max(power, 1e-6f));
        for (float& sample : loop) sample *= scale;
        last = 0;
    }

    // Play() calls this on each source. A string keeps its pitch, so slide and vibrato don't
    // affect it.
    void Turn(float) {}
    float Next() {
        for (ahead += step; ahead >= 1; --ahead) {
            size_t next = at + 1 == loop.size() ? 0 : at + 1;
            last = value;
            value = loop[at];
            // Averaging neighbours dulls the high overtones first; 2 * 0.498 = 0.996 also lets the
            // lowest tones die away, round by round.
            loop[at] = (value + loop[next]) * 0.498f;
            at = next;
        }
        return Lerp(last, value, ahead);
    }

private:
    std::vector<float> loop;
    float step = 1, last = 0, value = 0, ahead = 1;
    size_t at = 0;
};

// All other waveforms: wave tables and noise.
class Oscillator {
public:
    Oscillator(const Score::Voice& voice, const Score::Note& note, const WaveTable& table, Random& random)
        : voice(voice), note(note), table(table), random(random), keep(voice.Soft * 0.97f) {}

    void Turn(float time) {
        // The slide reaches its full width at the end of the held note and stays there during the
        // release. Vibrato, at 5.5 Hz, grows over the first quarter of a second.
        float halfTones = voice.Slide * std::min(time / std::max(note.Length, 0.001f), 1.0f);
        if (voice.Vibrato != 0) halfTones += voice.Vibrato * std::sin(time * 2 * Pi * 5.5f) * std::min(time * 4, 1.0f);
        step = std::min(note.Frequency / SampleRate * (halfTones == 0 ? 1 : std::exp2(halfTones / 12)), 1.0f);
        // Air and Box use the second oscillator's fields for themselves, which is why Wide has no
        // effect on them.
        if (voice.Wave == EWave::Air) {
            float tone = std::min(step, 0.2f);
            otherStep = 2 * std::sin(Pi * tone);
            volume = 0.28f / std::sqrt(tone);  // equally loud at every pitch
        } else if (voice.Wave == EWave::Box) { // music box: the steel tongue adds a short high tone
            otherStep = std::min(step * 4.02f, 0.5f);
            otherVolume = 0.35f * std::exp(-30 * time);
        } else if (voice.Wide != 0) {
            otherStep = std::min(step * wideRatio, 1.0f);
            volume = 0.8f;
            otherVolume = 0.4f;
        }
    }

    float Next() {
        phase += step;
        if (phase >= 1) {
            phase -= 1;
            // One random value per period: low noise rumbles, high noise hisses.
            if (voice.Wave == EWave::Noise) noise = random.NextFloat(-1, 1);
        }
        if (voice.Wave == EWave::Noise) return smooth = Lerp(noise, smooth, keep);
        if (voice.Wave == EWave::Air) { // resonant filter at the frequency of the note
            // Here `noise` and `other` are the filter's low-pass and band-pass state, not a random
            // value and a phase. The `other / 2` damps the resonance.
            noise += otherStep * other;
            other += otherStep * (random.NextFloat(-1, 1) - noise - other / 2);
            return smooth = Lerp(other * volume, smooth, keep);
        }
        float now = table.At(phase);
        if (otherVolume > 0) {
            other += otherStep;
            if (other >= 1) other -= 1;
            now = now * volume + table.At(other) * otherVolume;
        }
        if (voice.Breath > 0) {
            noise = Lerp(random.NextFloat(-1, 1), noise, 0.75f);
            now += noise * voice.Breath;
        }
        return smooth = Lerp(now, smooth, keep);
    }

private:
    const Score::Voice& voice;
    const Score::Note& note;
    const WaveTable& table;
    Random& random;
    const float keep, wideRatio = std::exp2(voice.Wide / 12);
    float phase = 0, step = 0, volume = 1, other = 0, otherStep = 0, otherVolume = 0, noise = 0, smooth = 0;
};

// Adds a note to the mix. Pitch and volume are updated every 16 samples.
template<class Source>
void Play(Source source, const Score::Voice& voice, const Score::Note& note, std::span<float> mix, bool loops) {
    constexpr size_t piece = 16;
    size_t length = static_cast<size_t>((note.Length + voice.Release) * SampleRate);
    size_t at = static_cast<size_t>(note.Start * SampleRate);
    float volume = 0;
    for (size_t done = 0; done < length; done += piece) {
        float time = static_cast<float>(done) / SampleRate;
        // Takes the envelope at the middle of the piece, 8 samples on.
        float next = note.Volume * voice.Volume * Envelope(voice, time + piece / 2.0f / SampleRate, note.Length);
        source.Turn(time);
        for (size_t i = 0; i < piece; ++i, ++at) {
            // Past the end, a loop carries the tail over to its beginning, where it sounds on the
            // next round; otherwise the rest is cut.
            if (at >= mix.size()) {
                if (!loops) return;
                at %= mix.size();
            }
            // Smooths the steps between pieces: after 16 samples 0.8^16, about 3 %, of the
            // difference remains.
            volume += (next - volume) * 0.2f;
            mix[at] += source.Next() * volume;
        }
    }
}

// Echo and reverb (feedback delay network, 8 lines).
class Reverb {
public:
    explicit Reverb(const Score& score)
        : echoVolume(score.EchoVolume), roomVolume(score.RoomVolume),
          echo(std::max<size_t>(static_cast<size_t>(score.EchoTime * SampleRate), 1)) {
        constexpr size_t lengths[] = {809, 1033, 1289, 1531, 1801, 2063, 2339, 2633};
        // Each round multiplies the echo by its strength; this is the time until 0.001 of it
        // remains. An echo of 0.3 s at 0.25 takes about 5 rounds, 1.5 s.
        if (echoVolume > 0) memory += score.EchoTime * std::log(0.001f) / std::log(echoVolume);
        if (roomVolume == 0) return;
        memory += score.RoomTime;
        for (size_t i = 0; i < walls.size(); ++i) {
            walls[i].Line.resize(lengths[i]);
            // Longer lines keep less in each round, so that all fade to 0.001 in RoomTime: for 1.5
            // s the factors run from 0.92 to 0.76.
            walls[i].Keep = std::pow(0.001f, static_cast<float>(lengths[i]) / SampleRate / score.RoomTime);
        }
    }

    size_t Memory() const { return static_cast<size_t>(memory * SampleRate); } // samples until the echoes have faded

    float Next(float in) {
        if (echoVolume > 0) {
            float& old = echo[echoAt];
            in = old = in + old * echoVolume;
            if (++echoAt == echo.size()) echoAt = 0;
        }
        if (roomVolume == 0) return in;
        low = Lerp(in, low, 0.97f); // keeps the bass out of the reverb
        float sum = 0, heard = 0, sign = 1;
        for (Wall& wall : walls) {
            wall.Smooth = Lerp(wall.Line[wall.At], wall.Smooth, 0.45f);
            sum += wall.Smooth;
            heard += wall.Smooth * sign;
            sign = -sign;
        }
        for (Wall& wall : walls) {
            // Every line receives its own output minus a quarter of the sum of all eight. This mix
            // preserves energy, so only Keep and the smoothing make the reverb fade. It needs the
            // full sum, hence the two loops.
            wall.Line[wall.At] = in - low + (wall.Smooth - sum / 4) * wall.Keep;
            if (++wall.At == wall.Line.size()) wall.At = 0;
        }
        return in + heard * roomVolume;
    }

private:
    struct Wall {
        std::vector<float> Line;
        size_t At = 0;
        float Keep = 0, Smooth = 0;
    };
    float echoVolume, roomVolume, memory = 0, low = 0;
    std::vector<float> echo;
    size_t echoAt = 0;
    std::array<Wall, 8> walls;
};

} // namespace

std::vector<int16_t> Render(const Score& score) {
    size_t length = std::max<size_t>(static_cast<size_t>(score.Length() * SampleRate), 1);
    std::vector<float> mix(length);
    WaveTables tables;
    Random random(7); // fixed seed, so the noise is the same each time
    for (const Score::Note& note : score.Notes) {
        const Score::Voice& voice = score.Voices[note.Voice];
        if (voice.Wave == EWave::Pluck) {
            Play(PluckedString(voice, note, random), voice, note, mix, score.Loops);
        } else {
            const WaveTable& table = tables.For(voice.Wave, note.Frequency);
            Play(Oscillator(voice, note, table, random), voice, note, mix, score.Loops);
        }
    }
    Reverb place(score);
    if (score.Loops) { // fills the echo and reverb lines with the end of the loop
        // `from` is chosen so that the last sample fed is the last of the loop: with length 1000
        // and memory 2300 it is 700, and 700 + 2300 = 3000.
        size_t memory = place.Memory(), from = length - memory % length;
        for (size_t i = 0; i < memory; ++i) place.Next(mix[(from + i) % length]);
    }
    std::vector<int16_t> samples(length);
    for (size_t i = 0; i < length; ++i)
        samples[i] = static_cast<int16_t>(std::tanh(place.Next(mix[i]) * score.Volume) * 32000);
    return samples;
}

} // namespace Engine

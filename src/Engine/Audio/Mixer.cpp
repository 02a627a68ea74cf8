/*
 * Mixes voices block by block: Add() resamples each voice into `mix` and reports when it can be
 * dropped, then Limit() scales the sum to stay within Loudest. Change(), Seek() and Stop() edit a
 * voice by its number and ignore an unknown one, 0 included. Nothing locks here, so callers on
 * several threads must share a mutex.
 */
#include "Engine/Audio/Mixer.h"

namespace Engine {

int Mixer::Play(const Sound& sound, float fromSecond) {
    constexpr double together = 0.06 * SampleRate;
    sound.Clip->Prepare();
    // 60 ms are 2646 samples. A voice that began at 0 and still waits for its samples counts, too.
    bool isEcho = !sound.Loop && std::ranges::any_of(voices, [&](const Voice& voice) {
        return voice.Sound.Clip == sound.Clip && !voice.Stopping && voice.Position < together;
    });
    if (isEcho) return 0;
    voices.push_back({++lastNumber, sound, static_cast<double>(fromSecond) * SampleRate, sound.Volume, false});
    return lastNumber;
}

Mixer::Voice* Mixer::Find(int number) {
    auto found = std::ranges::find(voices, number, &Voice::Number);
    return found == voices.end() ? nullptr : &*found;
}

void Mixer::Change(int number, const Sound& sound) {
    Voice* voice = Find(number);
    if (!voice) return;
    voice->Sound.Volume = sound.Volume;
    voice->Sound.Pitch = sound.Pitch;
    voice->Sound.Loop = sound.Loop;
    voice->Sound.Paused = sound.Paused;
}

void Mixer::Seek(int number, float second) {
    if (Voice* voice = Find(number)) voice->Position = static_cast<double>(second) * SampleRate;
}

void Mixer::Stop(int number) {
    if (Voice* voice = Find(number)) voice->Stopping = true;
}

std::span<const float> Mixer::Mix(size_t count) {
    mix.assign(count, 0);
    if (!isPaused) std::erase_if(voices, [this](Voice& voice) { return !Add(voice); });
    Limit();
    return mix;
}

// False when the voice has ended.
bool Mixer::Add(Voice& voice) {
    const std::vector<int16_t>* samples = voice.Sound.Clip->Samples();
    if (!samples) return !voice.Stopping;
    bool silent = voice.Stopping || voice.Sound.Paused;
    if (silent && voice.Heard == 0) return !voice.Stopping;
    // Heard moves in a straight line to its goal over the block, so changes of volume, pauses and
    // stops don't click.
    float goal = silent ? 0 : voice.Sound.Volume, step = (goal - voice.Heard) / static_cast<float>(mix.size());
    double speed = std::abs(voice.Sound.Pitch), length = static_cast<double>(samples->size());
    for (float& value : mix) {
        if (voice.Position >= length) {
            if (!voice.Sound.Loop) return false;
            voice.Position = std::fmod(voice.Position, length);
        }
        size_t at = static_cast<size_t>(voice.Position), next = at + 1 < samples->size() ? at + 1
                                                                : voice.Sound.Loop       ? 0
                                                                                         : at;
        float part = static_cast<float>(voice.Position - static_cast<double>(at));
        value += (static_cast<float>((*samples)[at]) * (1 - part) + static_cast<float>((*samples)[next]) * part) *
                 voice.Heard;
        voice.Heard += step;
        voice.Position += speed;
    }
    // Rounding may leave Heard slightly off; the exact 0 is what lets a paused voice return early
    // in the next block.
    voice.Heard = goal;
    return !voice.Stopping;
}

// Look-ahead limiter: the gain falls within the 3 ms before a peak and recovers within 0.5 s.
void Mixer::Limit() {
    constexpr float back = 1 / (0.003f * SampleRate), again = 1 / (0.5f * SampleRate);
    gains.resize(mix.size());
    float next = 1;
    // Runs backwards so that a peak lowers the gain before it: for a sample of 60000 the gain is
    // 0.5 there and about 0.508 one sample earlier.
    for (size_t i = mix.size(); i-- > 0;) {
        float most = std::abs(mix[i]) > Loudest ? Loudest / std::abs(mix[i]) : 1;
        next = gains[i] = std::min(most, next + back);
    }
    for (size_t i = 0; i < mix.size(); ++i) {
        // `gain` outlives the block, so a recovery carries on in the next one.
        gain = std::min(gains[i], gain + again);
        mix[i] *= gain;
    }
}

} // namespace Engine
